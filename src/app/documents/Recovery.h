// Documents that a program left behind which was killed.
#pragma once

class CZR_VyrnDocument;
class CZR_VyrnWorkspaceDialog;

// At start: asks for them, if there are any, and rebuilds and shows them, deletes them for good, or leaves them for
// later.
void ZR_OfferRecovery(CZR_VyrnWorkspaceDialog& window);
void ZR_ShowRecoveredDocuments(CZR_VyrnWorkspaceDialog& window);  // those that are not open
void ZR_ForgetRecovered(CZR_VyrnDocument& saved);                 // its rebuilt project goes to the trash
