// Drawings, pictures and fonts become design files in the user's own folders, with their tags.
#include <numeric>

#include "core/resources/Resources.h"
#include "core/settings/groups/GeneralSettings.h"
#include "core/text/SharedTexts.h"
#include "core/threads/Job.h"
#include "formats/base/Formats.h"
#include "library/ImportList.h"
#include "library/dialogs/Dialogs.h"
#include "library/dialogs/Texts.h"
#include "online/dialogs/TagFieldsDialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlImage.h"
#include "ui/controls/ControlListView.h"
#include "ui/windows/FileDialog.h"

namespace Text {
constexpr TextId kNoCategory{3101}, kBadTitles{3103}, kNoItems{3115};
constexpr TextId kImportPatternsTitle{29040}, kReadingFiles{29041}, kSeveralItems{29042}, kRemove{29043};
constexpr TextId kReallyRemove{29044}, kRemoveAll{29045}, kReallyRemoveAll{29046};
constexpr TextId kNotReadable{29048};
}  // namespace Text

namespace {

constexpr Code kItems = "lvFl"_code, kReplace = "bRep"_code, kAddFiles = "bAdf"_code, kRemove = "bRem"_code,
               kRemoveAll = "bRma"_code, kCategory = "mCat"_code;
using Item = CZR_VyrnPublishItem;
using Items = std::vector<const Item*>;

// Asks which designs may replace files that are there already, and leaves only these in the list.
class CZR_VyrnPublishReplaceDialog : public CZR_Dialog {
 public:
  // Keeps a reference, so the caller finds its own list shortened after the dialog has closed.
  explicit CZR_VyrnPublishReplaceDialog(Items& items) : m_items(items) {}

  bool OnCommand(Code command) override {
    if (command != kReplace) return CZR_Dialog::OnCommand(command);
    // From the last row up: each row's value is an index into the list, and the rows were added in
    // rising order. Erasing item 4 before item 1 leaves index 1 correct, while the other way round
    // 4 would mean the next item.
    for (int row = m_list.GetRowCount() - 1; row >= 0; --row) {
      const CZR_ListViewRow& listed = *m_list.GetRow(row);
      if (!*listed.cells[0].check) m_items.erase(m_items.begin() + long(listed.value));
    }
    EndDialog(Answer::kOk);
    return true;
  }

 private:
  void InitControls() override {
    AttachControls({{kItems, &m_list}});
    m_list.SetColumns({{"", 40}, {CZR_String(Text::kTitle), 380}});
    for (std::size_t i = 0; i < m_items.size(); ++i) {
      // An item whose file does not exist yet gets no row, so it cannot be unchecked and stays in
      // the list.
      if (m_items[i]->GetTarget().FileExists())
        m_list.InsertRow({{{.check = true}, {m_items[i]->design.tags.title}}, i});
    }
    // With nothing to replace, the dialog counts as confirmed without a question.
    if (m_list.GetRowCount() == 0) EndDialog(Answer::kOk);
  }

  Items& m_items;
  CZR_ControlListView m_list;
};

// Holds the list of designs to import and edits their tags. Row n of m_list shows m_items[n], and
// m_selected holds the row numbers that the boxes stand for. Select moves from the items to the
// boxes, and OnEditEnd and Set go back. On confirmation UpdateDataFromControls checks the items,
// asks about existing files and has RunImport write the rest.
class CZR_VyrnImportShapesDialog : public TagFieldsDialog {
 public:
  explicit CZR_VyrnImportShapesDialog(bool offersPictures)
      : TagFieldsDialog(offersPictures ? CategoryList::Short : CategoryList::Store), m_offersPictures(offersPictures) {}

  bool OnCommand(Code command) override {
    switch (command) {
      case kItems:
        Select(m_list.GetSelectedItems());
        return true;
      case kAddFiles:
        AddFiles();
        return true;
      case kRemove:
        Remove(m_selected, Text::kRemove, Text::kReallyRemove);
        return true;
      case kRemoveAll:
        Remove(RowsFrom(0), Text::kRemoveAll, Text::kReallyRemoveAll);
        return true;
      case kCategory:
        // An empty choice is not stored, so items with different categories keep their own.
        if (!GetCategory().empty()) Set(TagField(&Tags::category), GetCategory());
        return true;
    }
    return CZR_Dialog::OnCommand(command);
  }

 private:
  using Field = std::function<CZR_String&(Item&)>;
  // Turns a tag into a function that reaches the text inside an item, so tags and keywords can
  // share Set and GetCommon. The stated return type matters: without it the lambda would return a
  // copy, and Set could not change the item.
  static Field TagField(CZR_String Tags::*tag) {
    return [tag](Item& item) -> CZR_String& { return item.design.tags.*tag; };
  }

  void InitControls() override {
    TagFieldsDialog::InitControls();
    AttachControls({{kItems, &m_list}, {kRemove, &m_remove}, {kRemoveAll, &m_removeAll}, {"uPrv"_code, &m_preview}});
    m_list.SetColumns({{CZR_String(Text::kTitle), 280},
                       {CZR_String(Text::kTypeColumn), 120},
                       {CZR_String(Text::kCategoryColumn), 160}});
    m_preview.SetBackgroundColor(CZR_Color(StandardColor::White));
    m_boxes = {{&m_title, TagField(&Tags::title)}, {&m_description, TagField(&Tags::description)}};
    // The index is captured by value, as each function is called long after the loop has ended.
    for (std::size_t i = 0; i < kKeywordBoxes; ++i)
      m_boxes[&m_keywords[i]] = [i](Item& item) -> CZR_String& { return item.keywords[i]; };
    if (m_offersPictures) SetTitle(CZR_String(Text::kImportPatternsTitle));
    // Comes last, since it goes through m_boxes to empty the fields and also sets the buttons.
    Select({});
  }

  // Stores a text only after the user has typed it: an untouched box changes none of the selected items.
  void OnEditEnd(CZR_Control& box) override {
    if (const auto found = m_boxes.find(&box); found != m_boxes.end()) Set(found->second, box.GetText());
  }

  void Set(const Field& field, const CZR_String& text) {
    for (const int row : m_selected) {
      field(m_items[std::size_t(row)]) = text;
      const CZR_ListViewRow shown = RowOf(m_items[std::size_t(row)]);
      // Only title and category are refreshed, because the type in column 1 does not depend on any
      // editable text.
      for (const int column : {0, 2}) m_list.SetCell(row, column, shown.cells[std::size_t(column)]);
    }
  }

  CZR_String GetCommon(const Field& field) {  // empty: the selected rows differ
    // Equal texts collapse into one value: "Rose" twice gives "Rose", while "Rose" and "Tulip"
    // give an empty text, as does an empty selection.
    std::set<CZR_String> values;
    for (const int row : m_selected) values.insert(field(m_items[std::size_t(row)]));
    return values.size() == 1 ? *values.begin() : CZR_String();
  }

  static CZR_ListViewRow RowOf(const Item& item) {
    // Indexed by the design's kind, so the order must follow the values of that enum.
    constexpr const char* kTypes[] = {"Cut", "Pattern", "Font"};
    return {{{item.design.tags.title}, {ZR_TranslateText(kTypes[item.design.kind])}, {item.design.tags.category}}};
  }

  std::vector<int> RowsFrom(std::size_t first) const {
    // The start may equal the number of items, which gives no rows, but must not exceed it, or the
    // unsigned difference wraps round. With 5 items and a start of 3 the rows are 3 and 4.
    std::vector<int> rows(m_items.size() - first);
    std::iota(rows.begin(), rows.end(), int(first));
    return rows;
  }

  void Select(std::vector<int> rows) {
    GetNative().FinishEdit();  // stores what was typed for the rows selected before
    m_selected = std::move(rows);
    const Item* const single = m_selected.size() == 1 ? &m_items[std::size_t(m_selected.front())] : nullptr;
    for (const auto& [box, field] : m_boxes) box->SetText(GetCommon(field));
    ShowCategory(GetCommon(TagField(&Tags::category)));
    EnableFields(!m_selected.empty());
    // The title is open for a single item only, because two items with the same title are refused
    // at the end.
    m_title.Enable(single);
    m_source.SetText(single               ? single->source.GetFilename()
                     : m_selected.empty() ? CZR_String()
                                          : CZR_String(Text::kSeveralItems));
    if (single)
      m_preview.SetImage(single->preview);
    else
      m_preview.Clear();
    m_remove.Enable(!m_selected.empty());
    m_removeAll.Enable(!m_items.empty());
  }

  void FillItemList(const std::vector<int>& selected) {
    std::vector<CZR_ListViewRow> rows;
    std::ranges::transform(m_items, std::back_inserter(rows), RowOf);
    // Emptied before the rows change: Select finishes a pending edit, and with the old numbers its
    // text could reach a different item or one that is gone.
    m_selected.clear();
    m_list.SetRows(std::move(rows));
    m_list.SelectRows(selected);
    Select(selected);
  }

  CZR_FileFilterList GetFilters() const {
    CZR_FileFilterList filters;
    const std::vector<std::string_view> pictures{"*.bmp", "*.gif", "*.jpg", "*.png", "*.jpeg", "*.tiff", "*.tif"};
    if (m_offersPictures) {
      filters.AddFilterPatterns("All Images", pictures);
      constexpr std::size_t kOfferedAlone = 4;  // the first ones
      for (const std::string_view pattern : std::span(pictures).first(kOfferedAlone)) filters.AddFilter(pattern);
    } else {
      std::vector<CZR_String> drawings{"*.svg", "*.svgz", "*.pdf", "*.eps", "*.ai"};
      for (const auto& [ending, importer] : ZR_Importers()) {
        const CZR_String pattern = "*." + ending;
        // Keeps a pattern from being listed twice, and leaves pictures out of the drawings even
        // where an importer exists for them.
        const bool isListed = std::ranges::count(drawings, pattern) + std::ranges::count(pictures, pattern) > 0;
        // Formats with a question are left out, as nobody is asked here. Pictures have a list of their own, for
        // patterns.
        if (!isListed && !importer.onlyAdvises && !importer.ask) drawings.push_back(pattern);
      }
      for (const CZR_String& pattern : drawings) filters.AddFilter(pattern);
      constexpr long kFirst = 0;
      filters.AddAllReadable(kFirst);
    }
    filters.AddAllFiles();
    return filters;
  }

  void AddFiles() {
    CZR_PathList files = ZR_OpenFiles({.folder = CZR_Path(ZR_Settings<GeneralSettings>().user_art_path),
                                       .filters = GetFilters(),
                                       .multiple = true})
                             .paths;
    if (files.empty()) return;
    ZR_SortByFileName(files);
    // Marks where the new items begin. Titles, selection and notes below are handled from here on.
    const std::size_t first = m_items.size();
    CZR_String unread;
    const JobEnd end = ZR_RunJob(CZR_String(Text::kReadingFiles), [&](CZR_VyrnProgress& progress) {
      for (std::size_t i = 0; i < files.size() && !progress.IsCancelled(); ++i) {
        progress.SetProgress(long(i), std::ssize(files));
        progress.SetStatus(files[i].GetFilename());
        const std::size_t before = m_items.size();
        // Each page can become an item of its own, so one file may add several rows.
        for (long page = 0, pages = Item::CountPages(files[i]); page < pages && !progress.IsCancelled(); ++page) {
          if (std::optional<Item> item = Item::FromFile(files[i], &progress, page)) m_items.push_back(std::move(*item));
        }
        // A file counts as unread only if none of its pages gave an item; one bad page among good
        // ones is passed over.
        if (m_items.size() == before) unread += "\n" + files[i].GetFilename();
      }
      return true;
    });
    // Also runs after a cancel, so items read until then remain in the list.
    ZR_TellTitlesApart(m_items, first);
    FillItemList(RowsFrom(first));
    std::vector<CZR_String> notes;
    for (std::size_t i = first; i < m_items.size(); ++i) notes.push_back(m_items[i].note);
    // Removing neighbours is enough, since the pages of a file follow one another: A, A, B becomes
    // A, B.
    notes.erase(std::ranges::unique(notes).begin(), notes.end());  // of a file's pages
    ZR_TellImports(notes);
    // After a cancel the last file may be listed merely because it was interrupted, so the names
    // are shown only for a finished job.
    if (end == JobEnd::Done && !unread.empty()) ZR_MessageBoxById(Text::kNotReadable, unread);
  }

  // The rows are taken by value because the caller may pass m_selected, which is cleared before
  // they are used. They must be in rising order.
  void Remove(std::vector<int> rows, TextId title, TextId question) {
    const CZR_String text =
        title == Text::kRemove ? CZR_String(ZR_FormatText(CZR_String(question), rows.size())) : CZR_String(question);
    if (CZR_MessageBox{ZR_MB_OKCANCEL | ZR_MB_ICONWARNING, CZR_String(title), text}.Show() != Answer::kOk) return;
    m_selected.clear();
    // Erased from the back, so the remaining numbers stay right: for rows 1 and 3, erasing 1 first
    // would turn item 3 into item 2.
    for (const int row : rows | std::views::reverse) m_items.erase(m_items.begin() + row);
    FillItemList(m_items.empty() ? std::vector<int>() : std::vector{0});
  }

  bool UpdateDataFromControls() override {
    const auto [fault, row] = ZR_CheckImportList(m_items);
    // Shows the faulty item before the message appears. An empty list is a fault as well, but has
    // no row to go to.
    if (fault != ImportFault::None && !m_items.empty()) {
      m_list.SelectRows({int(row)});
      Select({int(row)});
    }
    switch (fault) {
      case ImportFault::NoItems:
        ZR_MessageBoxById(Text::kNoItems);
        return false;
      case ImportFault::NoTitle:
        return ZR_RefuseValue(Text::kNoTitle);
      case ImportFault::NoCategory:
        return ZR_RefuseValue(Text::kNoCategory);
      case ImportFault::LongTitle:
      case ImportFault::SameTitles:
        return ZR_RefuseValue(Text::kBadTitles);
      case ImportFault::None:
        break;
    }
    Items wanted;
    // These are pointers into m_items, which must not change until RunImport is done. The replace
    // dialog drops pointers from this list and leaves the items alone.
    for (const Item& item : m_items) wanted.push_back(&item);
    return CZR_VyrnPublishReplaceDialog(wanted).DoModal("CZRNS_VyrnPublishReplaceWindowController") == Answer::kOk &&
           RunImport(wanted);
  }

  // Writes the items in order and stops at the first failure or a cancel. The lists of files and
  // libraries run parallel to the items, so one index serves all three.
  static bool RunImport(const Items& items) {
    using Manager = CZR_VyrnMyLibraryManager;
    CZR_PathList files;
    std::vector<Manager*> libraries;
    for (const Item* const item : items) {
      files.push_back(item->GetTarget());
      libraries.push_back(&ZR_Library(*ZR_FindLibraryFor(files.back())));
    }
    std::map<Manager*, CZR_PathList> changed;
    // Counts finished files and is also the index of the current one. If the third of five fails,
    // it stays at 2: files 0 and 1 are written, and files[2] is the one to report.
    std::size_t written = 0;
    WriteResult result;
    const JobEnd end = ZR_RunJob(CZR_String(Text::kWritingDesigns), [&](CZR_VyrnProgress& progress) {
      while (written < items.size() && !progress.IsCancelled()) {
        constexpr const char* kArtist = "Me";  // as the library has always called its user
        result = items[written]->Export(files[written], kArtist);
        if (!result) break;
        progress.SetProgress(long(++written), std::ssize(items));
      }
      // What was written before a cancel or failure is registered too. Grouping by library adds
      // its files in one call.
      for (std::size_t i = 0; i < written; ++i) changed[libraries[i]].push_back(files[i]);
      for (const auto& [library, added] : changed) library->AddFiles(added);
      return written == items.size();
    });
    // Sent after the job and once for each changed library, however many files it received.
    for (Manager* const library : changed | std::views::keys) library->m_OnChange.Fire(library->GetOwnFolder());
    // A cancel also makes the job's function return false, but it ends without a message.
    if (end == JobEnd::Failed) ZR_TellNotWritten(files[written], result);
    return end == JobEnd::Done;
  }

  const bool m_offersPictures;
  ImportList m_items;
  // Row numbers, equal to indexes in m_items; they become invalid when items are erased.
  std::vector<int> m_selected;
  std::map<CZR_Control*, Field> m_boxes;
  CZR_ControlListView m_list;
  CZR_ControlButton m_remove, m_removeAll;
  CZR_ControlImage m_preview;
};

}  // namespace

void ZR_RunImportDialog(Design::Kind offered) {
  // Only patterns bring the picture formats and the short category list; for every other kind,
  // drawings are offered.
  CZR_VyrnImportShapesDialog(offered == Design::Pattern).DoModal("IDD_IMPORT_SHAPES");
}
