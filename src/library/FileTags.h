// Reads and writes tags in SVG files and projects. Writing replaces one element, and leaves every other byte as it was.
#pragma once

#include <optional>

#include "core/events/Event.h"
#include "core/files/FileStamp.h"
#include "core/files/Path.h"
#include "library/Tags.h"

// Reads a plain or compressed SVG file. Tags that it lacks are empty; none: it is no SVG file. On any thread.
std::optional<Tags> ZR_ReadSvgTags(const CZR_Path& file);

struct ProjectNotes {
  Tags tags{};
  std::int64_t id = 0;
  bool hasHelp = false;
};
std::optional<ProjectNotes> ZR_ReadProjectTags(const CZR_Path& file);  // none: it is no project

// If these fail, the file is as it was.
WriteResult ZR_WriteSvgTags(const CZR_Path& file, const Tags& tags);
struct TaggedProject {
  CZR_Path file{};
  FileStamp before{};  // the file's stamp before the tags were written
};
TZR_Event<const TaggedProject&>& ZR_OnProjectTagged();  // fired by the function below: the project may be open
WriteResult ZR_WriteProjectTags(const CZR_Path& file, const Tags& tags);
