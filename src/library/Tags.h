// Tags describe a design for browsing and searching; one of them is its category.
#pragma once

#include <cerrno>
#include <vector>

#include "core/files/WriteResult.h"
#include "core/text/String.h"

struct Tags {
  CZR_String title{}, artist{}, category{}, description{};
  std::vector<CZR_String> keywords{};  // without empty ones

  void AddKeyword(std::string_view keyword);
  CZR_String GetKeyword(std::size_t index) const { return index < keywords.size() ? keywords[index] : CZR_String(); }
  CZR_String GetKeywordsText() const;  // joined by spaces
  friend bool operator==(const Tags&, const Tags&) = default;
};

inline constexpr WriteResult kTakesNoTags{EBADMSG};  // the file is damaged, or has no place for them

inline constexpr std::size_t kKeywordBoxes = 4;  // the number of boxes in the dialogs, and of keywords in a project

enum class CategoryList { Store, Short };
// The names are English, as files have them. The first stands for no category.
std::vector<CZR_String> ZR_FillCategoryList(CategoryList which);
int ZR_FindCategoryIndex(const std::vector<CZR_String>& list, std::string_view category);  // 0: it is not there
