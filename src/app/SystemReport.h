// A text file on the desktop that tells the support of machine, settings and devices. It holds no password or account.
#pragma once

class CZR_VyrnWorkspaceDialog;

void ZR_WriteSystemInfoFile(CZR_VyrnWorkspaceDialog& window);
