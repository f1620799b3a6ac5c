// Choosing files and folders. Each call is back when the user has chosen or cancelled.
#pragma once

#include <functional>

#include "core/files/Path.h"
#include "ui/windows/FileFilterList.h"

class CZR_Image;

struct CZR_FileDialogParams {
  CZR_String title{}, name{};  // an empty title: the usual one. `name` is proposed for a file to be saved
  CZR_Path folder{};           // empty: where the last file was chosen, at first the documents
  CZR_FileFilterList filters{};
  bool multiple = false;
  CZR_String prompt{};  // the text of the button that confirms; empty: the usual one
  // Makes a picture of the selected file, which fits a square of so many pixels; empty: the file has none.
  std::function<CZR_Image(const CZR_Path& file, long side)> preview{};
};

struct CZR_FileDialogResult {
  CZR_PathList paths{};  // none: cancelled
  int filter = 0;        // the format that was chosen last
};

CZR_FileDialogResult ZR_OpenFiles(const CZR_FileDialogParams& params);
CZR_FileDialogResult ZR_SaveFile(const CZR_FileDialogParams& params);  // the path has an ending of the chosen format
CZR_FileDialogResult ZR_ChooseFolder(const CZR_FileDialogParams& params);
