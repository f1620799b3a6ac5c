#include "document/undo/RecoveryMark.h"

#include "core/xml/XmlReader.h"
#include "document/undo/UndoFolder.h"

static CZR_Path MarkOf(const CZR_Path& folder) { return CZR_Path().SetInFolder("recovering", folder); }
static CZR_Path NoteOf(const CZR_Path& folder) { return CZR_Path().SetInFolder("rebuilt", folder); }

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
  if (!reader.ParseFile(CZR_Path().SetInFolder(kRecoveryIndex, folder))) return failed;
  for (const CZR_XmlElement& index : reader.GetRootElement().GetChildren()) {
    failed.name = index.GetAttribute("name").GetText();
    failed.file = index.GetAttribute("file").GetPath();
  }
  if (!failed.file.FileExists()) failed.file = {};
  return failed;
}

void ZR_NoteRebuilt(const CZR_Path& folder, const CZR_Path& project) {
  if (ZR_MakeUndoFolder(folder)) NoteOf(folder).WriteWholeFile(project.GetPath());
}

CZR_Path ZR_GetRebuilt(const CZR_Path& folder) {
  const std::optional<Bytes> note = NoteOf(folder).FileExists() ? NoteOf(folder).ReadWholeFile() : std::nullopt;
  return note ? CZR_Path(CZR_String(ZR_AsText(*note))) : CZR_Path();
}
