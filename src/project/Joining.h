// A project that was read on its own joins an open document.
#pragma once

#include "document/VyrnDocument.h"
#include "project/Format.h"

enum class EmptyPage { Stays, GivesWay };  // the document's only page, when nothing is on it

// Takes the pages of the project, and leaves it without them.
void ZR_JoinDocument(CZR_VyrnDocument& document, CZR_VyrnDocument& project, Format format, EmptyPage emptyPage);
