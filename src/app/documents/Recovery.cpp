#include "app/documents/Recovery.h"

#include <spdlog/spdlog.h>

#include "app/VyrnWorkspaceDialog.h"
#include "app/documents/OpenClose.h"
#include "app/documents/Texts.h"
#include "app/welcome/VyrnRecoveredDocsUI.h"
#include "core/MessageBox.h"
#include "core/threads/Job.h"
#include "document/undo/UndoFolder.h"
#include "document/undo/VyrnAutosave.h"

// Thousands of objects take seconds.
static bool Rebuild(const CZR_PathList& folders) {
  if (folders.empty()) return false;
  RecoveredDocuments recovered;
  ZR_RunJob(CZR_String(Text::kRecovering), [&](CZR_VyrnProgress&) {
    recovered = CZR_VyrnAutosave::BuildRecoveredDocuments(folders);
    return true;
  });
  const std::size_t missing = folders.size() - recovered.projects.size();
  if (missing > 0) ZR_MessageBoxById(Text::kCannotRecover, missing);
  if (!recovered.remains.empty()) ZR_MessageBoxById(Text::kPartsNotRecovered, recovered.remains.front().GetPath());
  return !recovered.projects.empty();
}

static void Choose(CZR_VyrnWorkspaceDialog& window) {
  if (const std::optional<CZR_Path> project = ZR_ChooseRecoveredDocument()) ZR_OpenRecovered(window, *project);
}

// Also those of which the user said "Later".
void ZR_ShowRecoveredDocuments(CZR_VyrnWorkspaceDialog& window) {
  Rebuild(CZR_VyrnAutosave::FindRecoverable());
  Choose(window);
}

static bool MayDelete() {
  const CZR_MessageBox box{.flags = ZR_MB_YESNO | ZR_MB_ICONWARNING,
                           .title = CZR_String(Text::kRecoverDocuments),
                           .text = CZR_String(Text::kAskDeleteRecovered)};
  return box.Show() == "ok  "_code;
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
  if (answer == "ok  "_code && Rebuild(folders)) Choose(window);
  if (answer != "No!!"_code) return;
  if (!MayDelete()) return ZR_OfferRecovery(window);  // it is the neighbour of "Later"
  for (const CZR_Path& folder : folders) ZR_DeleteUndoFolder(folder);
}
