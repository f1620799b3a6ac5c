// The dialogs that lay a photograph on the page, true to size. The workspace has a page.
#pragma once

#include "document/objects/ObjectPtr.h"
#include "draw/Image.h"

class CZR_VyrnWorkspaceUI;

void ZR_RunScanCutDialog(CZR_VyrnWorkspaceUI& workspace);   // of any mat, whose corners the user shows
void ZR_RunKovIScanDialog(CZR_VyrnWorkspaceUI& workspace);  // of KOV's sheet

struct Photograph {
  CZR_String name;
  CZR_Image image;
};
std::optional<Photograph> ZR_ChoosePhotograph();  // none: cancelled, or the user has been told that it is no picture

// For both dialogs: the photograph as a picture that fills that part of the page. Null: it cannot be kept as a JPEG.
ObjectPtr ZR_MakeScanObject(const CZR_Image& image, std::string_view name, const CZR_DoubleRect& inches);
