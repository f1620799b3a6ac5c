// Brings back the documents of a program that crashed or was killed.
#pragma once

class CZR_VyrnDocument;
class CZR_VyrnWorkspaceDialog;

// At start, asks what to do with such documents, if there are any: rebuild and show them, delete them
// for good, or decide later.
void ZR_OfferRecovery(CZR_VyrnWorkspaceDialog& window);
void ZR_ShowRecoveredDocuments(CZR_VyrnWorkspaceDialog& window);  // shows recovered documents that are not open yet
// The document has a file of its own now: the rebuilt one goes to the trash.
void ZR_ForgetRecovered(CZR_VyrnDocument& saved);
