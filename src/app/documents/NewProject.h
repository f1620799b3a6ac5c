// What a new document begins with.
#pragma once

#include "core/Unit.h"
#include "core/text/String.h"
#include "document/DocumentMat.h"

struct NewProject {
  // On the mat used last, if the user wants that.
  static NewProject FromSettings();

  CZR_String name{};  // empty: the next untitled one
  DocumentMat mat{};
  Unit unit = Unit::Inch;
};

class CZR_VyrnWorkspaceDialog;
void ZR_AskForNewProject(CZR_VyrnWorkspaceDialog& window);
