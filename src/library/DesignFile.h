// A design file is a zip archive, known by its content whatever its ending. "design.xml" lists one design, or several
// for a bundle, and names the other members. Those that come with the program lie unpacked, as folders.
#pragma once

#include <map>
#include <optional>

#include "core/files/Path.h"
#include "core/files/WriteResult.h"
#include "document/objects/ObjectPtr.h"
#include "library/Tags.h"

struct Design {
  enum Kind { Cut, Pattern, Font, Mat };
  struct Item {
    CZR_String name{}, member{};  // a project or SVG; of a pattern a picture, of a font its file
  };
  Kind kind = Cut;
  std::int64_t id = 0;  // in the store; 0: the user's own
  Tags tags{};
  std::vector<Item> items{};       // at least one; the views of a mat template
  CZR_String preview{};            // a PNG member, if any
  std::vector<CZR_String> help{};  // members, with an "index.html"

  std::string_view GetEnding() const;  // of a file of that kind
};

using DesignMembers = std::map<CZR_String, Bytes>;

std::vector<Design> ZR_ReadDesigns(const CZR_Path& file);  // none: not one of ours. On any thread
std::optional<Bytes> ZR_ReadDesignMember(const CZR_Path& file, std::string_view member);
ObjectPtr ZR_ReadDesignObject(const CZR_Path& file, const Design::Item& item);  // null: it cannot be read
bool ZR_ExtractDesignHelp(const CZR_Path& file, const Design& design, const CZR_Path& folder);
bool ZR_ExtractDesignFonts(const CZR_Path& file);  // beside it, where the list of fonts finds them

// Whole, or the old file stays.
WriteResult ZR_WriteDesignFile(const CZR_Path& file, const Design& design, const DesignMembers& members);
WriteResult ZR_WriteDesignTags(const CZR_Path& file, const Tags& tags);  // a bundle takes none

inline constexpr const char* kObjectMember = "design.vyrp5";
std::optional<Bytes> ZR_EncodeDesignObject(const CZR_VyrnObject& object);  // as that member
