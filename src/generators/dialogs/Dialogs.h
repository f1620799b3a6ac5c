// Opens the generators' dialogs, for the current page and its selection.
#pragma once

class CZR_VyrnWorkspaceUI;

void ZR_RunRhinestoneDialog(CZR_VyrnWorkspaceUI& workspace);
void ZR_RunLatticeDialog(CZR_VyrnWorkspaceUI& workspace);
void ZR_RunLineFillDialog(CZR_VyrnWorkspaceUI& workspace);
void ZR_RunGradientDialog(CZR_VyrnWorkspaceUI& workspace);

void ZR_RunShadowLayerDialog(CZR_VyrnWorkspaceUI& workspace);
void ZR_RunDuplicateDialog(CZR_VyrnWorkspaceUI& workspace);
void ZR_RunRotatedDuplicateDialog(CZR_VyrnWorkspaceUI& workspace);
void ZR_RunObjectOnPathDialog(CZR_VyrnWorkspaceUI& workspace);
void ZR_RunMirrorDialog(CZR_VyrnWorkspaceUI& workspace);

void ZR_RunPuzzleDialog(CZR_VyrnWorkspaceUI& workspace);
void ZR_RunQrCodeDialog(CZR_VyrnWorkspaceUI& workspace);
void ZR_RunBarCodeDialog(CZR_VyrnWorkspaceUI& workspace);
