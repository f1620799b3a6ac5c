#include "app/documents/Recovery.h"

#include <spdlog/spdlog.h>

#include "app/VyrnWorkspaceDialog.h"
#include "app/documents/OpenClose.h"
#include "app/documents/Texts.h"
#include "app/welcome/VyrnRecoveredDocsUI.h"
#include "core/MessageBox.h"
#include "document/undo/UndoFolder.h"
#include "document/undo/VyrnAutosave.h"

void ZR_ShowRecoveredDocuments(CZR_VyrnWorkspaceDialog& window) {
  if (const std::optional<CZR_Path> project = ZR_ChooseRecoveredDocument()) ZR_OpenRecovered(window, *project);
}

void ZR_OfferRecovery(CZR_VyrnWorkspaceDialog& window) {
  const CZR_PathList folders = CZR_VyrnAutosave::FindRecoverable();
  spdlog::info("Documents to be recovered: {}", folders.size());
  if (folders.empty()) return;
  const CZR_MessageBox box{.flags = ZR_MB_YESNOCANCEL | ZR_MB_ICONWARNING,
                           .title = CZR_String(Text::kRecoverDocuments),
                           .text = CZR_String(Text::kAskRecover),
                           .ok = CZR_String(Text::kRecover),
                           .no = CZR_String(Text::kDeleteRecovered),
                           .cancel = CZR_String(Text::kLater)};
  const Code answer = box.Show();
  if (answer == "ok  "_code) {
    const CZR_PathList projects = CZR_VyrnAutosave::BuildRecoveredDocuments(folders);
    if (projects.size() < folders.size()) ZR_MessageBoxById(Text::kCannotRecover, folders.size() - projects.size());
    if (!projects.empty()) ZR_ShowRecoveredDocuments(window);
  }
  if (answer == "No!!"_code) {
    for (const CZR_Path& folder : folders) ZR_DeleteUndoFolder(folder);
  }
}
