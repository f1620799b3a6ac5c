#include "cutting/dialogs/cut/MachineDrawing.h"

#include <cmath>

#include "cutting/models/EngraverModel.h"
#include "cutting/models/VyrnCutter.h"
#include "ui/Theme.h"

namespace {

// How the machines of a family are drawn. Lengths are inches.
struct Look {
  double left, right, depth;  // of the housings
  double railAt, rail;        // where the rail begins, and how deep it is
  std::uint32_t color;        // 0xBBGGRR
  int buttons;
};

constexpr Look kUsual{2.2, 3.2, 4.2, 0.6, 1.3, 0xD8D4D0, 4};
constexpr Look kKov{2.6, 3.6, 4.6, 0, 1.5, 0x8C6E4A, 5};
constexpr Look kLisk{1.6, 1.6, 3.4, 0, 1.8, 0xF0ECE8, 0};
constexpr Look kEngraver{1.2, 2, 0, 0, 1, 0x2C2824, 0};
constexpr const Look* kLooks[] = {nullptr, &kUsual, &kKov, &kLisk, &kEngraver};  // in the order of Housing

void FillRounded(CZR_DrawContext& context, const CZR_DoubleRect& rect, double radius, std::uint32_t color,
                 double alpha) {
  ZR_AddRoundRect(context, rect, radius);
  context.SetColorAlpha(color, alpha);
  context.Fill();
}

struct Machine {
  double GetRailLength() const { return bed ? bed->x : std::max(std::floor((across + 11) / 12), 1.) * 12 + 1; }
  double GetDepth() const { return bed ? look->rail + bed->y : look->depth; }
  CZR_DoubleRect Place(const CZR_DoubleRect& rect) const;
  void Draw(CZR_DrawContext& context) const;
  void DrawArrows(CZR_DrawContext& context, double inch) const;

  const Look* look;          // null: the family has no picture
  std::optional<Point> bed;  // only of an engraver, whose housing goes around it
  double across, feed;       // the material's sides
  bool isVertical, isAtFarEdge;
};

// The rectangle's x runs along the rail, from half an inch beside the origin's side, and its y from the rail's outer
// edge inwards.
CZR_DoubleRect Machine::Place(const CZR_DoubleRect& rect) const {
  const double start = isVertical == isAtFarEdge ? across + 0.5 - GetRailLength() : -0.5;
  const double edge = look->railAt + look->rail + (bed ? 0.5 : 0);  // where the material begins
  const double near = isAtFarEdge ? feed + edge - rect.bottom : rect.top - edge, far = near + rect.Height();
  if (isVertical) return {start + rect.left, near, start + rect.right, far};
  return {near, start + rect.left, far, start + rect.right};
}

void Machine::Draw(CZR_DrawContext& context) const {
  const double length = GetRailLength(), depth = GetDepth(), middle = look->railAt + look->rail / 2;
  context.FillRect(Place({0, 0.1, length, depth - 0.1}), 0x505050);
  FillRounded(context, Place({0, look->railAt, length, look->railAt + look->rail}), 0.05, look->color, 0.4);
  FillRounded(context, Place({-look->left, 0, 0, depth}), 0.3, look->color, 0.8);
  FillRounded(context, Place({length, 0, length + look->right, depth}), 0.3, look->color, 0.8);
  for (int i = 0; i < look->buttons; ++i) {
    FillRounded(context, Place(ZR_SquareAround({length - 1.7 - 0.6 * i, middle}, 0.4)), 0.1, 0xFFFFFF, 0.4);
  }
  if (bed)  // the cutter's keys
    FillRounded(context, Place({length + 0.3, depth - 5.5, length + look->right - 0.3, depth - 4}), 0.1, 0xFFFFFF, 0.5);
}

// The arrows lead from the material into the cutter, and keep their size in the view.
void Machine::DrawArrows(CZR_DrawContext& context, double inch) const {
  const double size = 10 / inch, pitch = 18 / inch, outwards = isAtFarEdge ? 1 : -1;
  const double base = (isAtFarEdge ? feed : 0) + outwards * 4 / inch;
  const auto at = [this](double along, double out) { return isVertical ? Point{along, out} : Point{out, along}; };
  for (double along = 0; along + pitch <= across; along += pitch) {
    const Point a = at(along, base), b = at(along + size, base), tip = at(along + size / 2, base + outwards * size);
    context.MoveTo(a.x, a.y);
    context.LineTo(b.x, b.y);
    context.LineTo(tip.x, tip.y);
    context.ClosePath();
  }
  context.SetColor(0x98551E);  // dark blue: packed colors are 0xBBGGRR
  context.Fill(true);
  context.SetColor(0xFFFFFF);
  context.SetLineWidth(1 / inch);
  context.Stroke();
}

}  // namespace

void ZR_DrawMachine(CZR_DrawContext& context, const CZR_VyrnCutter& cutter, Point media, bool isVertical, double inch) {
  Machine machine{.look = kLooks[std::size_t(cutter.GetBrand().housing)],
                  .bed = {},
                  .across = isVertical ? media.x : media.y,
                  .feed = isVertical ? media.y : media.x,
                  .isVertical = isVertical,
                  .isAtFarEdge = cutter.GetTraits().originCorner != 0};
  if (machine.look == &kEngraver) machine.bed = cutter.GetModel().engraver->GetBed() + Point{1, 2};
  if (machine.look) machine.Draw(context);
  if (!machine.bed) machine.DrawArrows(context, inch);
}
