// What a DXF file draws, sorted: entities, the blocks that they insert, and the layers and styles that they name.
#pragma once

#include <optional>

#include "formats/craft/dxf/DxfLayers.h"
#include "formats/craft/dxf/VyrnObjectImporterDxf.h"

struct DxfBlock {
  Point base{};
  std::span<const DxfRecord> entities{};
  std::optional<double> objects{};  // how many objects an insert of the block makes at most, once they are counted
};

struct DxfDrawing {
  explicit DxfDrawing(std::span<const DxfRecord> records);  // which must outlive it

  std::optional<DxfUnit> unit{};  // as the file states
  double dashScale = 1;
  bool takesHatches = false;  // most lie in lines that are drawn as well, and would be cut twice
  std::span<const DxfRecord> entities{};
  std::unordered_map<std::string_view, DxfBlock> blocks{};
  std::unordered_map<std::string_view, double> arrowSizes{};  // by dimension style
  DxfLayers layers{};

 private:
  void ReadHeader(const DxfRecord& header);
};

inline constexpr double kUsualDxfArrow = 0.18;  // the size of arrowheads without a style
