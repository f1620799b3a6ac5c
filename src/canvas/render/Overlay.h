// What is drawn over the objects at every paint, in view points: guide lines, the frames of tools, and the outlines of
// what is being dragged.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "canvas/MatGeometry.h"
#include "canvas/render/TileCache.h"
#include "geometry/Matrix.h"

class CZR_Icon;
class CZR_VyrnObject;
class CZR_VyrnSnapGuides;
struct CZR_VyrnSnapResult;

// After this call the context takes units of the page.
void ZR_ApplyViewTransform(CZR_DrawContext& context, const MatGeometry& geometry);

// Draws a line one point wide through points in inches.
void ZR_DrawPolyline(CZR_DrawContext& context, const MatGeometry& geometry, std::span<const Point> points,
                     unsigned color);
void ZR_DrawRubberBand(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_DoubleRect& inches);

void ZR_DrawGuides(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_VyrnSnapGuides& guides);

// Draws the lines that a box (inches) has snapped to. Each spans the box and what it has snapped to.
void ZR_DrawSnapLines(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_VyrnSnapResult& lines,
                      const CZR_DoubleRect& box);

// Draws a label beside the pointer: below it, or above where there is no room.
void ZR_DrawPointerLabel(CZR_DrawContext& context, const MatGeometry& geometry, Point pointer, std::string_view text);

// The colour of hairlines around the object below the pointer, and of a shape that is being drawn.
inline constexpr unsigned kFeedbackBlue = 0xFF7800;  // 0xBBGGRR
void ZR_DrawObjectOutline(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_VyrnObject& object,
                          unsigned color = kFeedbackBlue);

// Eight grips, from the top left corner on clockwise: small squares on the frame, or icons around it.
enum class GripStyle { Squares, Icons };
std::array<Point, 8> ZR_GetHandlePlaces(const CZR_DoubleRect& frame);  // corners and middles of the sides
using GripBoxes = std::array<CZR_DoubleRect, 8>;
GripBoxes ZR_GetGripBoxes(const CZR_DoubleRect& frame, GripStyle style);
// The selection's box in the view; a line, which has no width or height, gets a little, so that it can be gripped.
CZR_DoubleRect ZR_GetSelectionFrame(const MatGeometry& geometry, const CZR_DoubleRect& inches);
void ZR_DrawSelectionFrame(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_DoubleRect& frame);
void ZR_DrawGrips(CZR_DrawContext& context, const CZR_DoubleRect& frame);  // squares
void ZR_DrawGrips(CZR_DrawContext& context, const CZR_DoubleRect& frame, std::span<const CZR_Icon, 8> icons);

// The handles of a distort or crop frame: squares of that size; the active one (from 1; 0: none) is blue.
struct Handles {
  double size = 8;
  int active = 0;
};
void ZR_DrawDistortFrame(CZR_DrawContext& context, const MatGeometry& geometry, std::span<const Point, 4> corners,
                         Handles handles);  // inches
// Draws the frame of what a picture keeps, and dims what is cut off.
void ZR_DrawCropFrame(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_DoubleRect& inches,
                      Handles handles);

// The outlines of objects while the pointer drags them. They are drawn once; a move only shifts that picture.
class DragPicture {
 public:
  // The objects must not change while the picture is used.
  explicit DragPicture(std::span<const CZR_VyrnObject* const> objects);
  void Draw(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_Matrix& change);  // units

 private:
  void Add(const CZR_VyrnObject& object);
  void DrawMoved(CZR_DrawContext& context, const CZR_DoubleRect& view, Point origin, double zoom);
  void DrawOutlines(CZR_DrawContext& context, double zoom, const CZR_DoubleRect& area) const;

  // The members in place of their groups: each tile draws only what it shows.
  std::vector<const CZR_VyrnObject*> m_objects;
  CZR_DoubleRect m_box{};  // units, around all of them
  TileCache m_tiles;
  double m_zoom = 0;
};

// The outline of the object below the pointer, which may be a drawing of thousands of shapes. It is drawn anew when the
// page has changed.
class HoverPicture {
 public:
  void Draw(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_VyrnObject& object);

 private:
  std::optional<DragPicture> m_picture{};
  std::int64_t m_object = -1;
  std::uint64_t m_stamp = 0;  // the stamp of the object's page
};
