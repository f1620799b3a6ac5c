// Lists designs that the store has for the user and that are missing here, and the downloads.
#include "core/MessageBox.h"
#include "core/resources/Resources.h"
#include "core/text/SharedTexts.h"
#include "core/threads/Job.h"
#include "online/VyrnDownloadManager.h"
#include "online/dialogs/Store.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlListView.h"

namespace Text {
constexpr TextId kKind{1224}, kSize{1225}, kSyncFailed{3178}, kAskingStore{29105}, kStatus{29106};
constexpr TextId kWaiting{29107}, kFetched{29108}, kNotFetched{29109};
constexpr TextId kDownloadsFailed{29110}, kUnknownOrder{29111};
}  // namespace Text

namespace {

using Item = CZR_VyrnDownloadManagerItem;
using State = CZR_VyrnDownloadManager::State;
constexpr TextId kStates[] = {Text::kWaiting, Text::kFetched, Text::kNotFetched};

std::vector<ZR_LVITEM> CellsOf(const Item& item) {
  constexpr std::pair<std::string_view, const char*> kKinds[] = {
      {"vyrn", "Cut"},      {"vyrn2", "Cut"},     {"vyrp3", "Project"}, {"vyrp4", "Project"},
      {"vyrp5", "Project"}, {"vyrp6", "Project"}, {"vyrnfont", "Font"}, {"vyrnpat", "Pattern"}};
  const auto* const kind =
      std::ranges::find_if(kKinds, [&](const auto& row) { return ZR_IsEqualNoCase(row.first, item.type); });
  const double bytes = double(item.size);
  const std::string size = bytes == 0        ? "NA"
                           : bytes < 1024000 ? ZR_FormatText("%.2f kb", bytes / 1024)
                                             : ZR_FormatText("%.2f MB", bytes / 1024000);
  return {{item.name}, {ZR_TranslateText(kind == std::end(kKinds) ? "NA" : kind->second)}, {size}};
}

class CZR_VyrnMissingDesignsDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnMissingDesignsDialog(Order& order) : m_order(order) {}  // keeps those that are wanted

  bool OnCommand(Code command) override {
    if (command == m_all.GetCode()) {
      FillList();
      return true;
    }
    if (command != m_download.GetCode()) return CZR_Dialog::OnCommand(command);
    Order wanted;
    for (int row = 0; row < m_list.GetRowCount(); ++row) {
      if (*m_list.GetRow(row)->cells[0].check) wanted.push_back(m_order[std::size_t(row)]);
    }
    m_order = std::move(wanted);
    EndDialog(Answer::kOk);
    return true;
  }

 private:
  void InitControls() override {
    AttachControls({{"lvFl"_code, &m_list}, {"cCka"_code, &m_all}, {"bDwn"_code, &m_download}});
    m_list.SetColumns(
        {{"", 40}, {CZR_String(Text::kTitle), 280}, {CZR_String(Text::kKind), 150}, {CZR_String(Text::kSize), 150}});
    m_all.SetCheck(true);
    m_all.Enable(!m_order.empty());
    m_download.Enable(!m_order.empty());
    FillList();
  }
  void FillList() {
    std::vector<CZR_ListViewRow> rows;
    for (const Item& item : m_order) {
      std::vector<ZR_LVITEM>& cells = rows.emplace_back(CellsOf(item)).cells;
      cells.insert(cells.begin(), {.check = m_all.GetCheck()});
    }
    m_list.SetRows(std::move(rows));
  }

  Order& m_order;
  CZR_ControlListView m_list;
  CZR_ControlCheckBox m_all;
  CZR_ControlButton m_download;
};

void RunDownloads() {
  if (!ZR_NeedSignIn()) return;
  if (const int failed = ZR_Downloads().Run(CZR_VyrnOnlineAccount::FromSettings()))
    ZR_MessageBoxById(Text::kDownloadsFailed, failed);
}

class CZR_VyrnDownloadManagerDialog : public CZR_Dialog {
  void InitControls() override {
    AttachControls({{"lvFl"_code, &m_list}, {"bDwn"_code, &m_download}, {"bClr"_code, &m_clear}});
    m_list.SetColumns({{CZR_String(Text::kTitle), 280},
                       {CZR_String(Text::kKind), 100},
                       {CZR_String(Text::kSize), 110},
                       {CZR_String(Text::kStatus), 110}});
  }
  void UpdateControlsFromData() override {
    std::vector<CZR_ListViewRow> rows;
    std::size_t done = 0;
    for (const auto& [item, state] : ZR_Downloads().GetDownloads()) {
      rows.emplace_back(CellsOf(item)).cells.push_back({CZR_String(kStates[int(state)])});
      done += state == State::Done;
    }
    m_download.Enable(done < rows.size());
    m_clear.Enable(done > 0);
    m_list.SetRows(std::move(rows));
  }
  bool OnCommand(Code command) override {
    if (command == m_download.GetCode())
      RunDownloads();
    else if (command == m_clear.GetCode())
      ZR_Downloads().RemoveDone();
    else
      return CZR_Dialog::OnCommand(command);
    UpdateControlsFromData();
    return true;
  }

  CZR_ControlListView m_list;
  CZR_ControlButton m_download, m_clear;
};

}  // namespace

void ZR_ShowDownloadManager() {
  if (ZR_NeedStore()) CZR_VyrnDownloadManagerDialog().DoModal("CZRNS_VyrnDownloadManagerWindowController");
}

void ZR_Download(const Order& order) {
  if (order.empty()) return;
  ZR_Downloads().Add(order);
  RunDownloads();
  ZR_ShowDownloadManager();
}

bool ZR_OpenOrderFile(const CZR_Path& file) {
  const std::optional<Order> order = ZR_ReadOrder(ZR_AsText(file.ReadWholeFile().value_or(Bytes())));
  if (!order) {
    ZR_MessageBoxById(Text::kUnknownOrder, file.GetFilename());
    return false;
  }
  if (!ZR_NeedStore()) return false;
  ZR_Download(*order);
  return true;
}

void ZR_ShowMissingDesigns(unsigned scope) {
  if (!ZR_NeedSignIn()) return;
  const CZR_VyrnOnlineAccount account = CZR_VyrnOnlineAccount::FromSettings();
  const LibraryFileIds held = ZR_GetHeldIds(~0u);
  std::optional<Order> order;
  const JobEnd end = ZR_RunJob(CZR_String(Text::kAskingStore), [&](CZR_VyrnProgress& progress) {
    order = account.CheckSync(scope, held, &progress);
    return order.has_value();
  });
  if (end == JobEnd::Failed && !CZR_VyrnOnlineAccount::FromSettings().IsSignedIn()) return ZR_ShowMissingDesigns(scope);
  if (end == JobEnd::Failed) ZR_MessageBoxById(Text::kSyncFailed);
  if (end == JobEnd::Done &&
      CZR_VyrnMissingDesignsDialog(*order).DoModal("CZRNS_VyrnMissingDesignsWindowController") == Answer::kOk)
    ZR_Download(*order);
}
