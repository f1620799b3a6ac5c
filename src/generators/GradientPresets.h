// Gradients by name: two that are built in, and the user's, a file each.
#pragma once

#include "core/files/WriteResult.h"
#include "draw/VyrnGradient.h"

struct GradientPreset {
  CZR_VyrnGradient gradient;
  CZR_Path file{};  // empty: it is built in
};

class GradientPresets {
 public:
  explicit GradientPresets(const CZR_Path& folder);  // reads what is in it

  const std::vector<GradientPreset>& GetAll() const { return m_presets; }
  bool IsNameFree(std::string_view name) const;  // case does not count, nor do those that are built in
  // Its file cannot be written, or deleted: the list is as it was.
  WriteResult Add(CZR_VyrnGradient gradient, std::string_view name);
  bool Remove(std::size_t index);

 private:
  CZR_Path m_folder;
  std::vector<GradientPreset> m_presets;
};
