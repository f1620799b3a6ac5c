// Named gradients: two are built in, and the user's are files, one for each.
#pragma once

#include "core/files/WriteResult.h"
#include "draw/VyrnGradient.h"

struct GradientPreset {
  CZR_VyrnGradient gradient;
  CZR_Path file{};  // empty: it is built in
};

class GradientPresets {
 public:
  explicit GradientPresets(const CZR_Path& folder);  // reads the user's from the folder

  const std::vector<GradientPreset>& GetAll() const { return m_presets; }
  bool IsNameFree(std::string_view name) const;  // upper and lower case are the same; names of built-in ones are free
  // If these fail, the file could not be written or deleted, and the list is as it was.
  WriteResult Add(CZR_VyrnGradient gradient, std::string_view name);
  bool Remove(std::size_t index);

 private:
  CZR_Path m_folder;
  std::vector<GradientPreset> m_presets;
};
