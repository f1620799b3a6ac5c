// The store's pages. A link to an order downloads it; one that leaves the store opens in the user's browser.
#include "core/MessageBox.h"
#include "core/threads/Job.h"
#include "online/dialogs/Store.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/HtmlView.h"

namespace Text {
constexpr TextId kOpeningStore{29112}, kStoreSilent{29113};
}

namespace {

constexpr Code kHome = "bHom"_code;
constexpr std::size_t kMostBytes = 32'000'000;  // of a page, and of all its pictures

class CZR_VyrnStoreDialog : public CZR_Dialog {
 public:
  bool GoHome() { return Navigate(m_account.Resolve("store?v=2")); }
  bool IsOfCurrentAccount() const {
    const CZR_VyrnOnlineAccount now = CZR_VyrnOnlineAccount::FromSettings();
    return now.storeAddress == m_account.storeAddress && now.user == m_account.user;
  }

  bool OnCommand(Code command) override {
    if (command == kHome) {
      GoHome();
      return true;
    }
    if (command != m_back.GetCode()) return CZR_Dialog::OnCommand(command);
    m_history.pop_back();
    ShowPage();
    return true;
  }

 private:
  struct Visit {
    CZR_String address;
    HtmlView::Page page;
  };

  void InitControls() override {
    AttachControls({{"uWeb"_code, &m_view}, {"bBck"_code, &m_back}});
    m_view.m_OnLink.Add(
        [this](const CZR_String& link) { Navigate(m_account.Resolve(link, m_history.back().address)); });
  }

  // Only the way to the first page asks for the result. False: there is nothing for which the window would be opened.
  bool Navigate(const CZR_String& address) {
    if (!m_account.IsOfStore(address)) return CZR_Url(address).IsWeb() && CZR_Url(address).Launch();
    std::optional<Bytes> answer;
    const JobEnd end = ZR_RunJob(CZR_String(Text::kOpeningStore), [&](CZR_VyrnProgress& progress) {
      answer = m_account.Get(address, kMostBytes, &progress);
      return answer.has_value();
    });
    if (end == JobEnd::Failed) ZR_MessageBoxById(Text::kStoreSilent);
    if (end != JobEnd::Done) return false;
    // Some links lead to designs to be downloaded, in place of a page.
    if (const std::optional<Order> order = ZR_ReadOrder(ZR_AsText(*answer))) {
      ZR_Download(*order);
      if (CZR_VyrnOnlineAccount::FromSettings().storeAddress == m_account.storeAddress)
        m_account = CZR_VyrnOnlineAccount::FromSettings();  // the user may have signed in for it
      return false;
    }
    m_history.push_back({address, HtmlView::Page(std::move(*answer))});
    FetchPictures(m_history.back());
    ShowPage();
    return true;
  }

  // The page does without those that fail, or that the user does not wait for.
  void FetchPictures(Visit& visit) const {
    if (visit.page.pictures.empty()) return;
    ZR_RunJob(CZR_String(Text::kOpeningStore), [&](CZR_VyrnProgress& progress) {
      std::size_t bytesLeft = kMostBytes;
      for (auto& [link, bytes] : visit.page.pictures) {
        if (progress.IsCancelled()) break;
        bytes = m_account.Get(m_account.Resolve(link, visit.address), bytesLeft, &progress).value_or(Bytes());
        bytesLeft -= bytes.size();
      }
      return true;
    });
  }

  void ShowPage() {
    m_view.SetPage(m_history.back().page);
    m_back.Enable(m_history.size() > 1);
  }

  CZR_VyrnOnlineAccount m_account = CZR_VyrnOnlineAccount::FromSettings();
  std::vector<Visit> m_history;
  HtmlView m_view;
  CZR_ControlButton m_back;
};

std::unique_ptr<CZR_VyrnStoreDialog> g_window;

}  // namespace

bool ZR_IsStoreWindowShown() { return g_window && g_window->IsVisible(); }

void ZR_ToggleStoreWindow() {
  if (g_window && (g_window->IsVisible() || g_window->IsOfCurrentAccount()))
    return g_window->Show(!g_window->IsVisible());
  if (!ZR_NeedStore()) return;
  g_window = std::make_unique<CZR_VyrnStoreDialog>();
  if (g_window->CreateWindow("CZRNS_VyrnStoreWindowController") && g_window->GoHome())
    g_window->Show(true);
  else
    g_window.reset();
}

void ZR_CloseStoreWindow() { g_window.reset(); }
