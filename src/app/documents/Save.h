// Saving the current document as a project.
#pragma once

class CZR_VyrnWorkspaceDialog;

// Both are over when they return. False: the user has cancelled, or nothing could be written, which he was told.
bool ZR_Save(CZR_VyrnWorkspaceDialog& window);  // one that has no file of today's format yet is saved as
bool ZR_SaveAs(CZR_VyrnWorkspaceDialog& window);
