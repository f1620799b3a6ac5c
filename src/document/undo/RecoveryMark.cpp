#include "document/undo/RecoveryMark.h"

#include "core/xml/XmlReader.h"

static CZR_Path MarkOf(const CZR_Path& folder) { return CZR_Path().SetInFolder("recovering", folder); }

void ZR_BeginRecovery(const CZR_Path& folder) {
  if (folder.FileExists()) MarkOf(folder).WriteWholeFile("");
}

void ZR_EndRecovery(const CZR_Path& folder) {
  if (MarkOf(folder).FileExists()) MarkOf(folder).DeleteFile();
}

std::optional<FailedRecovery> ZR_FindFailedRecovery(const CZR_Path& folder) {
  if (!MarkOf(folder).FileExists()) return std::nullopt;
  FailedRecovery failed;
  CZR_XmlReader reader;
  if (!reader.ParseFile(CZR_Path().SetInFolder("autosave", folder))) return failed;
  for (const CZR_XmlElement& index : reader.GetRootElement().GetChildren()) {
    failed.name = index.GetAttribute("name").GetText();
    failed.file = index.GetAttribute("file").GetPath();
  }
  if (!failed.file.FileExists()) failed.file = {};
  return failed;
}
