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
// The last project's mat as it is seen, but turned as the user chose last: a mat that was turned for one job says
// nothing about the next project.
DocumentMat ZR_GetMatForNext(const CZR_VyrnDocument& document);

class CZR_VyrnWorkspaceDialog;
void ZR_AskForNewProject(CZR_VyrnWorkspaceDialog& window);
