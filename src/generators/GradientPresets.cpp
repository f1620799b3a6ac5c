#include "generators/GradientPresets.h"

#include "core/files/FreeName.h"

GradientPresets::GradientPresets(const CZR_Path& folder) : m_folder(folder), m_presets(2) {
  m_presets[0].gradient.m_strName = "BW Linear";
  m_presets[1].gradient.m_strName = "BW Radial";
  m_presets[1].gradient.m_nType = CZR_VyrnGradient::kRadial;
  CZR_PathList files = folder.GetChildPaths();
  ZR_SortByFileName(files);
  for (const CZR_Path& file : files) {
    CZR_VyrnGradient gradient;
    if (ZR_IsEqualNoCase(file.GetExtension(), "grad") && gradient.LoadFromFile(file) && !gradient.GetStops().empty())
      m_presets.push_back({gradient, file});
  }
}

bool GradientPresets::IsNameFree(std::string_view name) const {
  return std::ranges::none_of(m_presets, [name](const GradientPreset& preset) {
    return !preset.file.IsEmpty() && ZR_IsEqualNoCase(preset.gradient.m_strName, name);
  });
}

// Any name will do: its file lies in the folder, and replaces no other.
WriteResult GradientPresets::Add(CZR_VyrnGradient gradient, std::string_view name) {
  gradient.m_strName = CZR_String(name);
  const CZR_Path file = ZR_FindFreeName(CZR_Path().SetInFolder(ZR_AsFileName(name) + ".grad", m_folder));
  m_folder.CreateFolder();
  const WriteResult result = gradient.SaveToFile(file);
  if (result) m_presets.push_back({std::move(gradient), file});
  return result;
}

bool GradientPresets::Remove(std::size_t index) {
  if (index >= m_presets.size() || m_presets[index].file.IsEmpty() || !m_presets[index].file.DeleteFile()) return false;
  m_presets.erase(m_presets.begin() + long(index));
  return true;
}
