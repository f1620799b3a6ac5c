// The tools for shapes. Each adds only its outline, by its settings; ShapeTool does the rest.
#pragma once

#include "core/settings/groups/ToolSettings.h"
#include "geometry/PageUnits.h"
#include "tools/ShapeOutlines.h"
#include "tools/VyrnToolUI_Shape.h"

class CZR_VyrnToolUI_ShapeRect : public ShapeTool {
 public:
  using ShapeTool::ShapeTool;
  void AddOutline(CZR_VyrnPathList& outline, const ShapeDrag& drag) const override {
    outline.AddRect(drag.GetBox(ZR_Settings<ToolSettings>().draw_shape_constain));
  }
};

class CZR_VyrnToolUI_ShapeRectRounded : public ShapeTool {
 public:
  using ShapeTool::ShapeTool;
  void AddOutline(CZR_VyrnPathList& outline, const ShapeDrag& drag) const override {
    const CZR_DoubleRect box = drag.GetBox(ZR_Settings<ToolSettings>().draw_shape_constain);
    const double radius =
        std::min({GetLength(&ToolSettings::shape_rrect_radius) * kUnitsPerInch, box.Width() / 2, box.Height() / 2});
    outline.AddRoundedRect(box, radius, radius);
  }
};

class CZR_VyrnToolUI_ShapeCircle : public ShapeTool {
 public:
  using ShapeTool::ShapeTool;
  void AddOutline(CZR_VyrnPathList& outline, const ShapeDrag& drag) const override {
    outline.AddEllipse(drag.GetBox(ZR_Settings<ToolSettings>().draw_shape_constain));
  }
};

class CZR_VyrnToolUI_ShapeTriangle : public ShapeTool {
 public:
  using ShapeTool::ShapeTool;
  void AddOutline(CZR_VyrnPathList& outline, const ShapeDrag& drag) const override {
    ZR_AddTriangle(outline, drag.GetBox());
  }
};

class CZR_VyrnToolUI_ShapePolygon : public ShapeTool {
 public:
  using ShapeTool::ShapeTool;
  bool IsRegular() const override { return true; }
  void AddOutline(CZR_VyrnPathList& outline, const ShapeDrag& drag) const override {
    ZR_AddPolygon(outline, drag.from, drag.to, ZR_Settings<ToolSettings>().shape_poly_corners);
  }
};

class CZR_VyrnToolUI_ShapeStar : public ShapeTool {
 public:
  using ShapeTool::ShapeTool;
  bool IsRegular() const override { return true; }
  void AddOutline(CZR_VyrnPathList& outline, const ShapeDrag& drag) const override {
    ZR_AddStar(outline, drag.from, drag.to, ZR_Settings<ToolSettings>().shape_star_pts,
               ZR_Settings<ToolSettings>().shape_star_radius);
  }
};

class CZR_VyrnToolUI_ShapeSpiral : public ShapeTool {
 public:
  using ShapeTool::ShapeTool;
  bool IsRegular() const override { return true; }
  void AddOutline(CZR_VyrnPathList& outline, const ShapeDrag& drag) const override {
    const ToolSettings& settings = ZR_Settings<ToolSettings>();
    const Spiral spiral{settings.spiral_turns, settings.spiral_divergence, settings.spiral_inner_radius * kUnitsPerInch,
                        settings.spiral_clockwise};
    ZR_AddSpiral(outline, drag.from, drag.to, spiral, drag.isFinal);
  }
  void ApplyLook(CZR_VyrnObject& shape, const CZR_VyrnObjectStyle& look) const override { look.ApplyAsLineTo(shape); }
};

class CZR_VyrnToolUI_ShapeArrow : public ShapeTool {
 public:
  using ShapeTool::ShapeTool;
  void AddOutline(CZR_VyrnPathList& outline, const ShapeDrag& drag) const override {
    // Signed: to the top left, an arrow with Shift has always been as long as the shorter way.
    const double side = std::max(drag.to.x - drag.from.x, drag.to.y - drag.from.y);
    ZR_AddArrow(outline, drag.from, drag.hasShift ? drag.from + Point{side, side} : drag.to);
  }
  // This has always been the only shape that a click draws.
  std::optional<Point> GetClickSize() const override { return Point{kUnitsPerInch, kUnitsPerInch}; }
};
