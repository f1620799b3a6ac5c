// Joins a project, which was read as a document of its own, to an open document.
#pragma once

#include "document/VyrnDocument.h"
#include "project/Format.h"

enum class EmptyPage { Stays, GivesWay };  // whether the document's only page is replaced if it is empty

// Moves the pages of the project to the document, where they are added as new ones. Only the first page may do
// otherwise:
// - with GivesWay, and always in version 3, it takes the place of the document's only page, if that is empty;
// - with Stays, from version 4 on, its objects go onto the current page.
void ZR_JoinDocument(CZR_VyrnDocument& document, CZR_VyrnDocument& project, Format format, EmptyPage emptyPage);
