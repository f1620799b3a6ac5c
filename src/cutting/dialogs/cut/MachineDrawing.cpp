#include "cutting/dialogs/cut/MachineDrawing.h"

#include <cmath>

#include "cutting/models/EngraverModel.h"
#include "cutting/models/VyrnCutter.h"
#include "ui/Theme.h"

struct MachineDrawing::Look {
  double left, right, depth;  // of the housings
  double railAt, rail;        // where it begins, and how deep it is
  std::uint32_t color;
  int buttons;
};

namespace {

using Look = MachineDrawing::Look;

constexpr Look kUsual{2.2, 3.2, 4.2, 0.6, 1.3, 0xD8D4D0, 4};
constexpr Look kKov{2.6, 3.6, 4.6, 0, 1.5, 0x8C6E4A, 5};
constexpr Look kLisk{1.6, 1.6, 3.4, 0, 1.8, 0xF0ECE8, 0};
constexpr Look kEngraver{1.2, 2, 0, 0, 1, 0x2C2824, 0};
constexpr const Look* kLooks[] = {nullptr, &kUsual, &kKov, &kLisk, &kEngraver};  // as Housing has them

void FillRounded(CZR_DrawContext& context, const CZR_DoubleRect& rect, double radius, std::uint32_t color,
                 double alpha) {
  ZR_AddRoundRect(context, rect, radius);
  context.SetColorAlpha(color, alpha);
  context.Fill();
}

}  // namespace

MachineDrawing::MachineDrawing(const CZR_VyrnCutter& cutter, Point media, bool isVertical)
    : m_look(kLooks[std::size_t(cutter.GetBrand().housing)]),
      m_media(media),
      m_isVertical(isVertical),
      m_isAtFarEdge(cutter.GetTraits().originCorner != 0) {
  if (m_look == &kEngraver) m_bed = cutter.GetModel().engraver->GetBed() + Point{1, 2};
}

double MachineDrawing::GetDepth() const { return m_bed ? m_look->rail + m_bed->y : m_look->depth; }

double MachineDrawing::GetRailLength() const {
  if (m_bed) return m_bed->x;
  const double across = m_isVertical ? m_media.x : m_media.y;
  return std::max(std::floor((across + 11) / 12), 1.) * 12 + 1;
}

// Half an inch from the origin's side.
double MachineDrawing::GetRailStart() const {
  const double across = m_isVertical ? m_media.x : m_media.y;
  return m_isVertical == m_isAtFarEdge ? across + 0.5 - GetRailLength() : -0.5;
}

CZR_DoubleRect MachineDrawing::Place(const CZR_DoubleRect& rect) const {
  const double start = GetRailStart(), feed = m_isVertical ? m_media.y : m_media.x;
  const double edge = m_look->railAt + m_look->rail + (m_bed ? 0.5 : 0);  // where the material begins
  const double near = m_isAtFarEdge ? feed + edge - rect.bottom : rect.top - edge, far = near + rect.Height();
  if (m_isVertical) return {start + rect.left, near, start + rect.right, far};
  return {near, start + rect.left, far, start + rect.right};
}

void MachineDrawing::Draw(CZR_DrawContext& context, double inch) const {
  if (!m_look) return DrawArrows(context, inch);
  const Look& look = *m_look;
  context.FillRect(Place({0, 0.1, GetRailLength(), GetDepth() - 0.1}), 0x505050);
  const double length = GetRailLength(), middle = look.railAt + look.rail / 2;
  FillRounded(context, Place({0, look.railAt, length, look.railAt + look.rail}), 0.05, look.color, 0.4);
  FillRounded(context, Place({-look.left, 0, 0, GetDepth()}), 0.3, look.color, 0.8);
  FillRounded(context, Place({length, 0, length + look.right, GetDepth()}), 0.3, look.color, 0.8);
  for (int i = 0; i < look.buttons; ++i) {
    FillRounded(context, Place(ZR_SquareAround({length - 1.7 - 0.6 * i, middle}, 0.4)), 0.1, 0xFFFFFF, 0.4);
  }
  if (!m_bed) return DrawArrows(context, inch);
  FillRounded(context, Place({length + 0.3, GetDepth() - 5.5, length + look.right - 0.3, GetDepth() - 4}), 0.1,
              0xFFFFFF, 0.5);  // its keys
}

// From the material into the cutter; they keep their size in the view.
void MachineDrawing::DrawArrows(CZR_DrawContext& context, double inch) const {
  const double size = 10 / inch, pitch = 18 / inch, outwards = m_isAtFarEdge ? 1 : -1;
  const double across = m_isVertical ? m_media.x : m_media.y, feed = m_isVertical ? m_media.y : m_media.x;
  const double base = (m_isAtFarEdge ? feed : 0) + outwards * 4 / inch;
  const auto at = [this](double along, double out) { return m_isVertical ? Point{along, out} : Point{out, along}; };
  for (double along = 0; along + pitch <= across; along += pitch) {
    const Point a = at(along, base), b = at(along + size, base), tip = at(along + size / 2, base + outwards * size);
    context.MoveTo(a.x, a.y);
    context.LineTo(b.x, b.y);
    context.LineTo(tip.x, tip.y);
    context.ClosePath();
  }
  context.SetColor(0x98551E);
  context.Fill(true);
  context.SetColor(0xFFFFFF);
  context.SetLineWidth(1 / inch);
  context.Stroke();
}
