// Rectangles, rounded rectangles and ellipses: only their outlines.
#pragma once

#include "core/settings/VyrnAppSettings.h"
#include "tools/VyrnToolUI_Shape.h"

class CZR_VyrnToolUI_ShapeRect : public ShapeTool {
 public:
  using ShapeTool::ShapeTool;
  void AddOutline(CZR_VyrnPathList& outline, const CZR_DoubleRect& box) const override { outline.AddRect(box); }
};

class CZR_VyrnToolUI_ShapeRectRounded : public ShapeTool {
 public:
  using ShapeTool::ShapeTool;
  void ApplyOptions() override { RebuildLast(); }
  void AddOutline(CZR_VyrnPathList& outline, const CZR_DoubleRect& box) const override {
    // The setting is read at every call, not kept in the tool, so an outline built after the
    // option has changed gets the new radius: 0.25 gives 24. Both directions get the same value,
    // which makes each corner a quarter circle.
    const double radius = ZR_AppSettings().shape_rrect_radius * 96;
    outline.AddRoundedRect(box, radius, radius);
  }
};

class CZR_VyrnToolUI_ShapeCircle : public ShapeTool {
 public:
  using ShapeTool::ShapeTool;
  void AddOutline(CZR_VyrnPathList& outline, const CZR_DoubleRect& box) const override { outline.AddEllipse(box); }
};
