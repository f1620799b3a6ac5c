// Choosing files and folders. Each call is back when the user has chosen or cancelled.
#pragma once

#include <functional>

#include "core/files/Path.h"
#include "ui/windows/FileFilterList.h"

class CZR_Image;

struct CZR_FileDialogParams {
  CZR_String title{}, name{};  // an empty title has its usual text; the name is that of a file to be saved
  CZR_Path folder{};           // empty: where the last file was chosen, at first the documents
  CZR_FileFilterList filters{};
  bool multiple = false;
  CZR_String prompt{};  // what the button says that confirms; empty: as usual
  // Of the file that is marked, to fit a square of so many pixels; an empty picture: it has none.
  std::function<CZR_Image(const CZR_Path& file, long side)> preview{};
};

struct CZR_FileDialogResult {
  CZR_PathList paths{};  // none: cancelled
  int filter = 0;        // the format that was chosen last
};

CZR_FileDialogResult ZR_OpenFiles(const CZR_FileDialogParams& params);
CZR_FileDialogResult ZR_SaveFile(const CZR_FileDialogParams& params);  // with an ending of the chosen format
CZR_FileDialogResult ZR_ChooseFolder(const CZR_FileDialogParams& params);
