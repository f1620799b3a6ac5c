// The layers of a drawing: what is shown, in which colour, and with which dashes.
#pragma once

#include <unordered_map>

#include "core/color/Color.h"
#include "core/text/String.h"
#include "formats/craft/dxf/DxfTags.h"

using DxfLinetype = std::vector<double>;  // dashes, and below 0 gaps; a dot has no length. Empty: solid

struct DxfLayer {
  CZR_String name{};  // empty: the standard one
  CZR_Color color{};  // black, if the file says white: its paper is black
  bool isFrozen = false;
  bool isHidden = false;  // frozen, off, or kept out of plots
  CZR_String linetype{};
};

// How an entity is shown. The members of a block may take this from the entity that inserts the block.
struct DxfLook {
  DxfLayer layer{};
  CZR_Color color{};
  bool isHidden = false;                  // by itself or by its layer
  bool isInvisible = false;               // by itself
  const DxfLinetype* linetype = nullptr;  // null: solid
};

// The name of a layer or block as people read it. Empty: no person has given it.
CZR_String ZR_GetDxfTitle(const DxfRecord& record, int code);

class DxfLayers {
 public:
  void Add(const DxfRecord& layer);
  void AddLinetype(const DxfRecord& linetype);
  // `block`: null outside of blocks.
  DxfLook GetLook(const DxfRecord& entity, const DxfLook* block) const;

 private:
  const DxfLinetype* FindLinetype(const CZR_String& name) const;

  std::unordered_map<CZR_String, DxfLayer> m_layers;
  std::unordered_map<CZR_String, DxfLinetype> m_linetypes;
};
