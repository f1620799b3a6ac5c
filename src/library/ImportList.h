// Files on their way into the library: each becomes a design file of its kind.
#pragma once

#include "draw/Image.h"
#include "library/DesignFile.h"

class CZR_VyrnProgress;

struct CZR_VyrnPublishItem {
  // A drawing, a picture or a font, titled after its file. None: it cannot be read, or that page is empty.
  static std::optional<CZR_VyrnPublishItem> FromFile(const CZR_Path& file, CZR_VyrnProgress* progress = nullptr,
                                                     long page = 0);
  static long CountPages(const CZR_Path& file);  // at least one

  CZR_Path source{};
  Design design{};
  std::array<CZR_String, kKeywordBoxes> keywords{};  // as the dialog has them, with gaps
  DesignMembers members{};
  CZR_Image preview{};
  CZR_String note{};  // what was left out; empty: nothing

  CZR_String GetFileName() const;
  CZR_Path GetTarget() const;                                               // in the user's own folder for its kind
  WriteResult Export(const CZR_Path& file, std::string_view artist) const;  // on any thread
};

using ImportList = std::vector<CZR_VyrnPublishItem>;

// Those from that one on are titled after their files: shorter where that is too long, and numbered where equal ones
// are.
void ZR_TellTitlesApart(ImportList& items, std::size_t first);

enum class ImportFault { None, NoItems, NoTitle, LongTitle, NoCategory, SameTitles };
struct ImportCheck {
  ImportFault fault = ImportFault::None;
  std::size_t item = 0;  // the first that has it
};
ImportCheck ZR_CheckImportList(const ImportList& items);
