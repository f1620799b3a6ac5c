// Files that the user is adding to the library. Each becomes a design file of its kind.
#pragma once

#include "draw/Image.h"
#include "library/DesignFile.h"

class CZR_VyrnProgress;

struct CZR_VyrnPublishItem {
  // Reads a drawing, a picture or a font, and gives it the file's name as title. None: the file cannot be
  // read, or that page is empty.
  static std::optional<CZR_VyrnPublishItem> FromFile(const CZR_Path& file, CZR_VyrnProgress* progress = nullptr,
                                                     long page = 0);
  static long CountPages(const CZR_Path& file);  // at least one

  CZR_Path source{};
  Design design{};
  std::array<CZR_String, kKeywordBoxes> keywords{};  // as in the dialog's boxes; some may be empty
  DesignMembers members{};
  CZR_Image preview{};
  CZR_String note{};  // what was left out of the drawing; empty: nothing

  CZR_String GetFileName() const;
  CZR_Path GetTarget() const;                                               // in the user's own folder for such designs
  WriteResult Export(const CZR_Path& file, std::string_view artist) const;  // on any thread
};

using ImportList = std::vector<CZR_VyrnPublishItem>;

// Changes titles that come from file names, from the item `first` on: long ones are cut, and equal ones get numbers.
void ZR_TellTitlesApart(ImportList& items, std::size_t first);

enum class ImportFault { None, NoItems, NoTitle, LongTitle, NoCategory, SameTitles };
struct ImportCheck {
  ImportFault fault = ImportFault::None;
  std::size_t item = 0;  // the first item with that fault
};
ImportCheck ZR_CheckImportList(const ImportList& items);
