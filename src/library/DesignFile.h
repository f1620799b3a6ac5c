// Design files of the library. Each is a zip archive, recognised by its content, not by its ending. In it "design.xml"
// describes one design, or several for a bundle, and names the other members. The program's own designs are not
// packed: they are folders.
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
    CZR_String name{}, member{};  // a project or SVG file; for a pattern a picture, for a font its file
  };
  Kind kind = Cut;
  std::int64_t id = 0;  // its number in the store; 0: the user's own
  Tags tags{};
  std::vector<Item> items{};       // at least one; a mat template has one for each view
  CZR_String preview{};            // the name of a PNG member; empty: none
  std::vector<CZR_String> help{};  // names of members, "index.html" among them

  std::string_view GetEnding() const;  // the ending of files of that kind
};

using DesignMembers = std::map<CZR_String, Bytes>;

std::vector<Design> ZR_ReadDesigns(const CZR_Path& file);  // none: it is no design file. On any thread
std::optional<Bytes> ZR_ReadDesignMember(const CZR_Path& file, std::string_view member);
ObjectPtr ZR_ReadDesignObject(const CZR_Path& file, const Design::Item& item);  // null: it cannot be read
bool ZR_ExtractDesignHelp(const CZR_Path& file, const Design& design, const CZR_Path& folder);
bool ZR_ExtractDesignFonts(const CZR_Path& file);  // to the file's folder, where the list of fonts finds them

// These write the whole file; if that fails, the old one stays.
WriteResult ZR_WriteDesignFile(const CZR_Path& file, const Design& design, const DesignMembers& members);
WriteResult ZR_WriteDesignTags(const CZR_Path& file, const Tags& tags);  // not for bundles, which have no tags

inline constexpr const char* kObjectMember = "design.vyrp5";
std::optional<Bytes> ZR_EncodeDesignObject(const CZR_VyrnObject& object);  // as the content of that member
