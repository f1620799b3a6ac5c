// Joins a project, which was read as a document of its own, to an open document.
#pragma once

#include "document/VyrnDocument.h"
#include "project/Format.h"

enum class EmptyPage { Stays, GivesWay };  // whether the document's only page is replaced if it is empty

// Moves the pages of the project to the document. By the format and `emptyPage`, the first one may take the place of an
// empty page, or what is on it goes onto the current page.
void ZR_JoinDocument(CZR_VyrnDocument& document, CZR_VyrnDocument& project, Format format, EmptyPage emptyPage);
