// Pages and objects as undo and autosave keep them; main() and tests put it into ZR_DocumentHooks().codec.
#pragma once

#include "document/undo/PageCodec.h"

class CZR_VyrnDocument;

std::unique_ptr<PageCodec> ZR_MakePageCodec(CZR_VyrnDocument& document);
