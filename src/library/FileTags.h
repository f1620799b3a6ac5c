// Tags inside SVG files and projects. Writing replaces one element and leaves every other byte as it was.
#pragma once

#include <optional>

#include "core/events/Event.h"
#include "core/files/FileStamp.h"
#include "core/files/Path.h"
#include "library/Tags.h"

// Plain or compressed; what the file does not say is empty. None: it is no SVG. On any thread.
std::optional<Tags> ZR_ReadSvgTags(const CZR_Path& file);

struct ProjectNotes {
  Tags tags{};
  std::int64_t id = 0;
  bool hasHelp = false;
};
std::optional<ProjectNotes> ZR_ReadProjectTags(const CZR_Path& file);  // none: it is no project

// Failed: the file is as it was.
WriteResult ZR_WriteSvgTags(const CZR_Path& file, const Tags& tags);
struct TaggedProject {
  CZR_Path file{};
  FileStamp before{};  // the file's
};
TZR_Event<const TaggedProject&>& ZR_OnProjectTagged();  // after the next one: the project may be open
WriteResult ZR_WriteProjectTags(const CZR_Path& file, const Tags& tags);
