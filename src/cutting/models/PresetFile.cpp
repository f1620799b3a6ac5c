#include "cutting/models/PresetFile.h"

#include "document/cut/VyrnCutMaterialPreset.h"

bool ZR_ReadPresetFile(const CZR_Path& file, std::string_view list, const std::function<void(CZR_XmlElement)>& read) {
  CZR_XmlReader reader;
  if (!reader.ParseFile(file)) return false;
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

bool ZR_WritePresetFile(const CZR_Path& file, std::string_view list, const std::function<void(CZR_XmlWriter&)>& write) {
  CZR_XmlWriter writer;
  if (!file.GetFolder().CreateFolder() || !writer.Open(file)) return false;
  writer.WriteText("<").WriteText(list).WriteText(" name=\"\" >\n");
  write(writer);
  return writer.WriteText("</").WriteText(list).WriteText(">").Close();
}

int ZR_ReadPresetType(CZR_XmlElement preset) {
  return preset.GetAttribute("type").GetText() == "draw" ? CZR_VyrnCutMaterialPreset::Draw
                                                         : CZR_VyrnCutMaterialPreset::Cut;
}

void ZR_WritePresetType(CZR_XmlWriter& writer, int type) {
  writer.WriteText(type == CZR_VyrnCutMaterialPreset::Draw ? R"( type="draw")" : R"( type="cut")");
}
