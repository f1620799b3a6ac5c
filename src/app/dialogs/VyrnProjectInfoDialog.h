// What a project says of itself, and the colours, fonts and stones that it uses.
#pragma once

class CZR_VyrnDocument;

void ZR_ShowProjectInfo(CZR_VyrnDocument& document);  // changed notes are unsaved changes, but nothing to undo
