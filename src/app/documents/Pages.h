// Pages of a document that come, go and are copied, each as an edit.
#pragma once

#include <string_view>

class CZR_VyrnDocument;
class CZR_VyrnWorkspaceDialog;

void ZR_AddPage(CZR_VyrnDocument& document, std::string_view name);  // at the end; it is shown
void ZR_DeletePage(CZR_VyrnDocument& document);                      // the current one; an empty one follows the last
void ZR_DuplicatePage(CZR_VyrnDocument& document);
void ZR_CopyPageToNewDocument(CZR_VyrnWorkspaceDialog& window);         // the current one; the old document keeps it
void ZR_RenamePage(CZR_VyrnDocument& document, std::string_view name);  // the current one
