// The builder's patterns: tiles side by side, which the shape clips. Where that is too much, their mean colour.
#include <cmath>

#include "document/objects/ObjectCollect.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/verbs/Grouping.h"
#include "draw/DrawContext.h"
#include "formats/svg/SvgBuilder.h"
#include "geometry/Boxes.h"

namespace zrsvgparser {

namespace {

constexpr double kMostTiles = 10'000;

// The box of the objects, in the coordinates of `space`.
CZR_DoubleRect BoxIn(const SvgSpace& space, std::span<const ObjectPtr> objects, bool withStrokes) {
  std::optional<CZR_DoubleRect> all;
  const CZR_Matrix inverse = space.matrix.GetInverse();
  const double scale = space.GetScale();
  for (const ObjectPtr& object : objects) {
    object->Walk([&](const CZR_VyrnObject& each) {
      if (each.GetPathList().GetPaths().empty()) return;
      CZR_VyrnPathList outline;
      outline.AddPathCopies(each.GetPathList(), PathCopy::ResetOriginals);
      outline.TransformOriginals(inverse);
      const double half =
          withStrokes && ZR_HasVisibleStroke(each) ? each.GetOwn(Attributes::StrokeWidth) / scale / 2 : 0;
      const CZR_DoubleRect box = ZR_Inset(outline.GetCurveBounds(), -half);
      all = all.value_or(box);
      all->Include(box);
    });
  }
  return all.value_or(CZR_DoubleRect{});
}

ObjectPtr MakeFrame(const CZR_DoubleRect& box, const CZR_Matrix& matrix) {
  ObjectPtr frame = std::make_unique<CZR_VyrnObjectShape>();
  frame->GetPathList().AddRect(box);
  frame->GetPathList().TransformOriginals(matrix);
  frame->RecomputeBoundsFromPaths();
  frame->SetOwn(Attributes::StrokeType, StrokeType::None);
  return frame;
}

}  // namespace

SvgBuilder::Objects SvgBuilder::FillTile(const Tile& tile, Point shift) {
  State moved = tile.space;
  moved.Enter(CZR_Matrix::Translation(tile.box.left + shift.x, tile.box.top + shift.y));
  moved.Enter(tile.toContent);
  Objects members;
  Inside(*tile.content, [&] { AddChildren(*tile.content, moved, members); });
  return members;
}

// A pattern states its place and size in user units, or as shares of the box of the shape that it fills. So may it
// state the coordinates of what is drawn in a tile.
std::optional<SvgBuilder::Tile> SvgBuilder::MakeTile(const ObjectPtr& shape, const SvgNode& pattern,
                                                     const State& user) {
  const std::vector<const SvgNode*> chain = FollowLinks(pattern);
  const auto filled = std::ranges::find_if(chain, &SvgNode::firstChild);
  if (filled == chain.end()) return std::nullopt;
  Tile tile{.space = GetStateInside(**filled, user), .content = *filled};
  tile.space.Enter(SvgParseTransform(SvgInherit(chain, "patternTransform")));

  const CZR_Matrix fromUnitBox = FromUnitBox({&shape, 1}, user);
  // The place and the size of the shape's box.
  const Point corner = fromUnitBox.TransformPoint({}), whole = fromUnitBox.TransformVector({1, 1});
  const bool isOfUser = SvgInherit(chain, "patternUnits") == kOfUser;
  const auto read = [&](std::string_view name, Axis axis) {
    const SvgLength length = Scanner(SvgInherit(chain, name)).Length().value_or(SvgLength{});
    return length.Resolve(isOfUser ? user.viewport : Viewport{{1, 1}, user.viewport.dpi}, axis);
  };
  Point at{read("x", Axis::X), read("y", Axis::Y)}, size{read("width", Axis::X), read("height", Axis::Y)};
  if (!isOfUser) {
    at = {corner.x + at.x * whole.x, corner.y + at.y * whole.y};
    size = {size.x * whole.x, size.y * whole.y};
  }
  tile.box = {at.x, at.y, at.x + size.x, at.y + size.y};
  if (!(size.x > 0 && size.y > 0) || !std::isnormal(tile.space.matrix.GetDeterminant())) return std::nullopt;
  if (const auto box = SvgParseViewBox(SvgInherit(chain, "viewBox"))) {
    tile.toContent = SvgFitViewBox(*box, {0, 0, size.x, size.y}, SvgInherit(chain, "preserveAspectRatio"));
    tile.space.viewport.size = {box->Width(), box->Height()};
  } else if (SvgInherit(chain, "patternContentUnits") == kOfBox) {
    tile.toContent = CZR_Matrix::Scaling(whole.x, whole.y);
    tile.space.viewport.size = {1, 1};
  }
  const long before = m_budget;
  tile.members = FillTile(tile, {});
  tile.cost = before - m_budget;
  if (tile.members.empty()) return std::nullopt;
  return tile;
}

// Draws the first tile, and gives the mean colour of its pixels.
SvgColor SvgBuilder::GetMeanColor(const ObjectPtr& shape, const SvgNode& pattern, const State& user) {
  constexpr long kSide = 64;
  std::optional<Tile> tile = MakeTile(shape, pattern, user);
  CZR_DrawContext context;
  if (!tile || !context.CreateSurface(kSide, kSide, SurfaceKind::Argb)) return {0, 0};
  context.Scale(kSide / tile->box.Width(), kSide / tile->box.Height());
  context.Translate(-tile->box.left, -tile->box.top);
  context.Transform(tile->space.matrix.GetInverse());
  for (const ObjectPtr& member : tile->members) {
    ZR_DrawTree(*member, context, DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members);
  }
  context.Flush();
  double sums[4] = {};  // of blue, green, red and alpha; the colours are multiplied by alpha
  for (long y = 0; y < kSide; ++y) {
    const std::uint8_t* const row = context.GetPixelData() + y * context.GetStride();
    for (long i = 0; i < 4 * kSide; ++i) sums[i % 4] += row[i];
  }
  const auto mean = [&](double sum) { return unsigned(sums[3] > 0 ? std::lround(255 * sum / sums[3]) : 0); };
  return {mean(sums[2]) << 16 | mean(sums[1]) << 8 | mean(sums[0]), sums[3] / (255 * kSide * kSide)};
}

static void FillPlainly(CZR_VyrnObject& shape, const SvgColor& color) {
  shape.SetOwn(Attributes::FillColor, {int(color.rgb >> 16), int(color.rgb >> 8 & 0xFF), int(color.rgb & 0xFF)});
  shape.SetOwn(Attributes::FillAlpha, shape.GetOwn(Attributes::FillAlpha) * color.alpha);
}

// Moves the shape's stroke to a shape of its own. Only that one is cut. Null: there is no stroke.
static ObjectPtr TakeStroke(CZR_VyrnObject& shape) {
  if (!ZR_HasVisibleStroke(shape)) return nullptr;
  ObjectPtr line = shape.Duplicate(DuplicateFlags::Geometry);
  line->SetOwn(Attributes::FillType, FillType::None);
  shape.SetOwn(Attributes::CutDrawType, CutDrawType::PrintCutPrint);
  shape.SetOwn(Attributes::StrokeType, StrokeType::None);
  shape.SetOwn(Attributes::DashPattern, nullptr);
  return line;
}

namespace {

// The tiles that cover an area. Columns and rows are counted from the tile whose box the pattern states.
struct TileGrid {
  TileGrid(const CZR_DoubleRect& area, const CZR_DoubleRect& tile) {
    constexpr double kTouch = 1e-6;  // a tile that only touches the area is none of them
    firstColumn = std::floor((area.left - tile.left) / tile.Width() + kTouch);
    lastColumn = std::ceil((area.right - tile.left) / tile.Width() - kTouch) - 1;
    firstRow = std::floor((area.top - tile.top) / tile.Height() + kTouch);
    lastRow = std::ceil((area.bottom - tile.top) / tile.Height() - kTouch) - 1;
  }
  double Count() const { return std::max(1.0, lastColumn - firstColumn + 1) * std::max(1.0, lastRow - firstRow + 1); }

  double firstColumn, lastColumn, firstRow, lastRow;
};

}  // namespace

// Adds the pattern's tiles, clipped by the shape, and in front of them the shape's stroke. If there were too many
// tiles, the shape is filled with their mean colour.
void SvgBuilder::AddWithPattern(ObjectPtr shape, const State& user, Objects& out) {
  const SvgNode& pattern = *user.style.fill.server;
  std::optional<Tile> tile = MakeTile(shape, pattern, user);
  if (!tile) {
    SetPlainFill(*shape, user);
    return out.push_back(std::move(shape));
  }
  tile->space.opacity = user.opacity * user.style.fillOpacity;
  const CZR_DoubleRect& box = tile->box;
  const TileGrid grid(BoxIn(tile->space, {&shape, 1}, false), box);
  const double count = grid.Count();
  if (!(count <= kMostTiles && count * double(tile->cost) < double(m_budget) / 2)) {
    FillPlainly(*shape, GetMeanColor(shape, pattern, user));
    LeaveOut(pattern, Text::kGradientsAndPatterns);
    return out.push_back(std::move(shape));
  }
  // What is drawn beyond a tile's edge must not lie on the next tile.
  const double slack = 1e-3 * std::max(box.Width(), box.Height());
  const bool clipsTiles = count > 1 && !ZR_Inset(box, -slack).Contains(BoxIn(tile->space, tile->members, true));
  Objects tiles;
  for (double row = grid.firstRow; row <= grid.lastRow; ++row) {
    for (double column = grid.firstColumn; column <= grid.lastColumn; ++column) {
      const Point shift{column * box.Width(), row * box.Height()};
      Objects members = FillTile(*tile, shift);
      if (clipsTiles) {
        members.push_back(MakeFrame(ZR_MovedBox(box, shift), tile->space.matrix));
        members.back()->SetOwn(Attributes::CutDrawType, CutDrawType::PrintCutPrint);  // a tile's edge is no line
      }
      tiles.push_back(MakeGroup(pattern.Get("id"), std::move(members), user));
      if (clipsTiles) tiles.back()->SetOwn(Attributes::ClipMode, ClipMode::Path);
    }
  }
  ObjectPtr line = TakeStroke(*shape);
  shape->GetPathList().CloseAllPaths();
  tiles.push_back(std::move(shape));
  out.push_back(MakeGroup({}, std::move(tiles), user));
  out.back()->SetOwn(Attributes::ClipMode, ClipMode::Path);
  if (line) out.push_back(std::move(line));
}

// Clips only if something lies beyond the viewport's edge: most files draw within it.
void SvgBuilder::ClipToViewport(const CZR_DoubleRect& area, const State& outer, Objects& members) {
  const double slack = 1e-2 * std::max(area.Width(), area.Height());
  const bool isArea = area.Width() > 0 && area.Height() > 0 && std::isnormal(outer.matrix.GetDeterminant());
  long points = 0;
  for (const ObjectPtr& member : members) points += long(ZR_CountOutline(*member, true).points);
  if (!isArea || members.empty() || !Spend(points)) return;
  if (ZR_Inset(area, -slack).Contains(BoxIn(outer, members, false))) return;
  members.push_back(MakeFrame(area, outer.matrix));
  ObjectPtr clipped = MakeGroup("<clipped>", std::move(members), outer);
  clipped->SetOwn(Attributes::ClipMode, ClipMode::Path);
  members.clear();
  members.push_back(std::move(clipped));
}

}  // namespace zrsvgparser
