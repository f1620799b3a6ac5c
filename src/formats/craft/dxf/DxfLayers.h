// The layers of a drawing: what is shown, and in which colour.
#pragma once

#include <unordered_map>

#include "core/color/Color.h"
#include "core/text/String.h"
#include "formats/craft/dxf/DxfTags.h"

struct DxfLayer {
  CZR_Color color{};  // black, if the file says white: its paper is black
  bool isFrozen = false;
  bool isHidden = false;  // frozen, off, or kept out of plots
};

// What an entity has, or what the members of a block take from the insert.
struct DxfLook {
  DxfLayer layer{};
  CZR_Color color{};
  bool isHidden = false;
};

class DxfLayers {
 public:
  void Add(const DxfRecord& layer);
  // `block`: null outside of blocks.
  DxfLook GetLook(const DxfRecord& entity, const DxfLook* block) const;

 private:
  std::unordered_map<CZR_String, DxfLayer> m_layers;
};
