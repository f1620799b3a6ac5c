// Pages of a document that come, go and are copied, each as an edit.
#pragma once

class CZR_VyrnDocument;

void ZR_AddPage(CZR_VyrnDocument& document);     // at the end; it is shown
void ZR_DeletePage(CZR_VyrnDocument& document);  // the current one; an empty one follows the last
void ZR_DuplicatePage(CZR_VyrnDocument& document);
