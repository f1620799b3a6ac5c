// Edits the tags of one design. Those of designs from the store, or from the program, are only shown.
#include "library/dialogs/Dialogs.h"
#include "library/dialogs/Texts.h"
#include "online/dialogs/TagFieldsDialog.h"
#include "ui/controls/ControlButton.h"

namespace Text {
constexpr TextId kBadArtist{3110}, kBadTitle{3111}, kTagsNotSaved{3113}, kBadDescription{3140};
}

namespace {

class CZR_VyrnMyLibraryTagsDialog : public TagFieldsDialog {
 public:
  // A design that was imported under a category of the longer list keeps it.
  CZR_VyrnMyLibraryTagsDialog(CZR_VyrnMyLibraryManager& manager, CZR_VyrnFileEntry& entry)
      : TagFieldsDialog(entry.kind == EntryKind::Design ? CategoryList::Store : CategoryList::Short),
        m_manager(manager),
        m_entry(entry) {}

 private:
  void InitControls() override {
    TagFieldsDialog::InitControls();
    AttachControls({{"eArt"_code, &m_artist}, {Answer::kOk, &m_ok}});
  }

  void UpdateControlsFromData() override {
    const Tags& tags = m_entry.design.tags;
    m_source.SetText(m_entry.path.GetPath());
    m_title.SetText(tags.title);
    m_artist.SetText(tags.artist);
    m_description.SetText(tags.description);
    ShowCategory(tags.category);
    for (std::size_t i = 0; i < kKeywordBoxes; ++i) m_keywords[i].SetText(tags.GetKeyword(i));
    EnableFields(m_entry.CanTag());
    m_artist.Enable(m_entry.CanTag());
    m_ok.Enable(m_entry.CanTag());
    m_keywords[0].SetFocus();
  }

  bool UpdateDataFromControls() override {
    Tags tags{m_title.GetText(), m_artist.GetText(), GetCategory(), m_description.GetText()};
    for (const CZR_ControlEditBox& box : m_keywords) tags.AddKeyword(box.GetText());
    // Keywords beyond the boxes stay as they are, and so does a category that is not in the list.
    const Tags& before = m_entry.design.tags;
    for (std::size_t i = kKeywordBoxes; i < before.keywords.size(); ++i) tags.AddKeyword(before.keywords[i]);
    const bool isListed = ZR_FindCategoryIndex(m_categories, before.category) > 0;
    if (tags.category.empty() && !isListed) tags.category = before.category;
    constexpr std::size_t kLongestName = 64, kLongestDescription = 255;  // bytes
    if (tags.title.empty() || tags.title.size() > kLongestName) return ZR_RefuseValue(Text::kBadTitle);
    if (tags.artist.size() > kLongestName) return ZR_RefuseValue(Text::kBadArtist);
    if (tags.description.size() > kLongestDescription) return ZR_RefuseValue(Text::kBadDescription);
    const WriteResult result = m_manager.SetTags(m_entry, tags);
    if (result.error == kTakesNoTags.error)
      ZR_MessageBoxById(Text::kTagsNotSaved);
    else if (!result)
      ZR_TellNotWritten(m_entry.path, result);
    return bool(result);
  }

  CZR_VyrnMyLibraryManager& m_manager;
  CZR_VyrnFileEntry& m_entry;
  CZR_ControlEditBox m_artist;
  CZR_ControlButton m_ok;
};

}  // namespace

bool ZR_RunTagsDialog(CZR_VyrnMyLibraryManager& manager, CZR_VyrnFileEntry& entry) {
  return CZR_VyrnMyLibraryTagsDialog(manager, entry).DoModal("IDD_MY_LIBRARY_TAGS") == Answer::kOk;
}
