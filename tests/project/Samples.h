// Documents that hold everything that files and undo must keep.
#pragma once

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"

ObjectPtr MakeShape(double x, double y);
CZR_VyrnPage& AddFullPage(CZR_VyrnDocument& document);
