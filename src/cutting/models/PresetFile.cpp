#include "cutting/models/PresetFile.h"

#include <filesystem>

#include "core/files/FileLock.h"
#include "core/settings/MergeLists.h"
#include "core/xml/OwnFile.h"
#include "document/cut/VyrnCutMaterialPreset.h"

bool ZR_ReadPresetFile(const CZR_Path& file, std::string_view list, const std::function<void(CZR_XmlElement)>& read) {
  CZR_XmlReader reader;
  if (!ZR_ReadOwnFile(file, reader)) return false;
  bool isFound = false;
  for (const CZR_XmlElement presets : reader.GetRootElement().GetChildren()) {
    if (presets.GetName() != list) continue;
    isFound = true;
    for (const CZR_XmlElement preset : presets.GetChildren()) {
      if (preset.GetName() == "preset" && !preset.GetAttribute("name").GetText().empty()) read(preset);
    }
  }
  return isFound;
}

std::string ZR_MakeElement(const std::function<void(CZR_XmlWriter&)>& write) {
  CZR_XmlWriterMemory writer;
  writer.Open({.bWriteHeader = false});
  write(writer);
  return writer.GetText();
}

// Ours come first: of two with one name the first one keeps it, and our tools use ours.
WriteResult ZR_MergeIntoPresetFile(const CZR_Path& file, std::string_view list, PresetElements& saved,
                                   PresetElements ours, const std::function<std::string(CZR_XmlElement)>& read) {
  std::error_code error;
  std::filesystem::create_directory(file.GetFolder().GetPath().c_str(), error);
  if (error) return {error.value()};
  const FileLock lock(file);
  PresetElements theirs;
  const bool isThere = ZR_ReadPresetFile(file, list, [&](CZR_XmlElement element) { theirs.push_back(read(element)); });
  CZR_XmlWriter writer;
  if (const WriteResult opened = writer.Open(file); !opened) return opened;
  writer.WriteText("<").WriteText(list).WriteText(" name=\"\" >\n");
  for (const std::string& preset : isThere ? ZR_MergeLists(saved, theirs, ours) : ours) writer.WriteText(preset);
  const WriteResult result = writer.WriteText("</").WriteText(list).WriteText(">").Close();
  if (result) saved = std::move(ours);
  return result;
}

ToolKind ZR_ReadPresetType(CZR_XmlElement preset) {
  return preset.GetAttribute("type").GetText() == "draw" ? ToolKind::Draw : ToolKind::Cut;
}

void ZR_WritePresetType(CZR_XmlWriter& writer, ToolKind type) {
  writer.WriteText(type == ToolKind::Draw ? R"( type="draw")" : R"( type="cut")");
}
