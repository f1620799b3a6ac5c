// What a new document begins with.
#pragma once

#include "core/Unit.h"
#include "core/text/String.h"
#include "document/DocumentMat.h"

struct NewProject {
  // On the mat used last, if the user wants that. Each cutter has its own: on that of a wide one, a small one would cut
  // beside its bed.
  static NewProject FromSettings();

  CZR_String name{};  // empty: the next untitled one
  DocumentMat mat{};
  Unit unit = Unit::Inch;
};

class CZR_VyrnWorkspaceDialog;
void ZR_AskForNewProject(CZR_VyrnWorkspaceDialog& window);

class CZR_VyrnDocument;
CZR_String ZR_NameCutterOfMat(const CZR_VyrnDocument& document);  // as in CutPlan::materials; empty: it is for any
