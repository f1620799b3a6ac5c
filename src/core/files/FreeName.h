// Names for new files.
#pragma once

#include "core/files/Path.h"

// The path itself, or where something is there, "name 2.ext" and so on. The name must have an extension.
inline CZR_Path ZR_FindFreeName(const CZR_Path& wanted) {
  CZR_Path path = wanted;
  for (int copy = 2; path.FileExists(); ++copy)
    path.ReplaceFilename(ZR_FormatText("%s %d.%s", wanted.GetStem(), copy, wanted.GetExtension()));
  return path;
}

// Makes a file name of any title: "Cards 5/7" becomes "Cards 5-7", since a name must not lead into another folder.
inline CZR_String ZR_AsFileName(std::string_view name) {
  CZR_String plain(name);
  plain.ReplaceAll("/", "-");
  return plain;
}
