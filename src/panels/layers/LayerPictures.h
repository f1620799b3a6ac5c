// The small pictures of the layers list. Each is drawn again when its object has changed.
#pragma once

#include <unordered_map>

#include "draw/DrawContext.h"
#include "panels/layers/LayerRows.h"

class CZR_VyrnObject;

class LayerPictures {
 public:
  static constexpr long kSize = 26;

  void DrawPreview(CZR_DrawContext& context, const CZR_VyrnObject& object, double x, double y);
  void KeepOnly(LayerRows rows);
  std::size_t GetCount() const { return m_pictures.size(); }

 private:
  struct Picture {
    CZR_DrawContext surface{};
    std::uint64_t stamp = 0;
    CZR_DoubleRect bounds{};  // a change of a group above turns the object without changing its stamp
  };
  std::unordered_map<std::int64_t, Picture> m_pictures;
};
