// The boxes that the dialogs for tags, for importing and for sharing have in common.
#pragma once

#include "library/Tags.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlStaticText.h"

class TagFieldsDialog : public CZR_Dialog {
 protected:
  explicit TagFieldsDialog(CategoryList list) : m_categories(ZR_FillCategoryList(list)) {}

  void InitControls() override {
    AttachControls(
        {{"sSrc"_code, &m_source}, {"eTit"_code, &m_title}, {"mCat"_code, &m_category}, {"eDes"_code, &m_description}});
    for (Code i = 0; i < kKeywordBoxes; ++i) AttachControls({{"eKy1"_code + i, &m_keywords[i]}});
    m_category.SetItems(m_categories);
  }
  CZR_String GetCategory() const {  // empty: none
    return m_category.GetCurSel() > 0 ? m_categories[std::size_t(m_category.GetCurSel())] : CZR_String();
  }
  void ShowCategory(std::string_view category) { m_category.SetCurSel(ZR_FindCategoryIndex(m_categories, category)); }
  void EnableFields(bool enable) {
    m_title.Enable(enable);
    m_category.Enable(enable);
    m_description.Enable(enable);
    for (CZR_ControlEditBox& box : m_keywords) box.Enable(enable);
  }

  const std::vector<CZR_String> m_categories;
  CZR_ControlStaticText m_source;
  CZR_ControlEditBox m_title, m_description;
  CZR_ControlDropList m_category;
  std::array<CZR_ControlEditBox, kKeywordBoxes> m_keywords;
};
