// What a new document begins with.
#pragma once

#include "core/Unit.h"
#include "core/text/String.h"
#include "document/DocumentMat.h"

struct NewProject {
  // With the mat that was used last, if the settings say so, or else with the usual one.
  static NewProject FromSettings();

  CZR_String name{};  // empty: the next untitled one
  DocumentMat mat{};
  Unit unit = Unit::Inch;
};

class CZR_VyrnDocument;
// The mat for the next project: as wide and as high on the screen as this document's. Which side goes into the cutter
// first is as the user chose last, since this document's mat may have been turned for one job.
DocumentMat ZR_GetMatForNext(const CZR_VyrnDocument& document);
void ZR_KeepOrientation(DocumentMat::Orientation chosen);  // for the next projects, but those for lasers

class CZR_VyrnWorkspaceDialog;
void ZR_AskForNewProject(CZR_VyrnWorkspaceDialog& window);
