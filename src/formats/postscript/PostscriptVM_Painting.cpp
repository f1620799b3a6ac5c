// How the virtual machine paints its path.
#include "draw/VyrnGradient.h"
#include "formats/postscript/PostscriptVM.h"
#include "formats/postscript/operators/Operators.h"

namespace postscript {

namespace {

constexpr std::size_t kStepsPerPath = 64;

CZR_Color ToColor(const Rgb& color) {
  const auto channel = [](double share) { return share > 0 ? int(std::min(share, 1.0) * 255) : 0; };
  return {channel(color.red), channel(color.green), channel(color.blue)};
}

// The colour of lines. They can have no gradient, so they get the colour of its middle.
CZR_Color GetStrokeColor(const GraphicsState& state) {
  if (!state.pattern || !state.pattern->gradient) return ToColor(state.strokeColor);
  CZR_VyrnGradient gradient = *state.pattern->gradient;
  return gradient.GetStops()[gradient.InsertStopAt(0.5)].m_color;
}

}  // namespace

CZR_Color VM::GetFillColor() const { return ToColor(graphics.fillColor); }

void VM::AddPath(const Paint* fill, const Paint* stroke) {
  const PaintedPath& path = graphics.path;
  if (!m_compound) {
    if (fill || stroke) page.Add(graphics.place, path, fill, stroke);
    return;
  }
  if (m_compound->path.IsEmpty()) m_compound->place = graphics.place;
  if (fill) m_compound->fill = *fill;
  if (stroke) m_compound->stroke = *stroke;
  m_compound->path.Append(path);
  Hold(4 * path.GetNodes().size_bytes());
}

// A pattern is a gradient, or tiles. Tiles are painted here, within the path; the rest is left to AddPath.
void VM::PaintPath(bool fills, bool strokes, bool isEvenOdd) {
  PaintedPath& path = graphics.path;
  strokes = strokes && !graphics.isBare;
  const bool isPainted = (fills || strokes) && !graphics.isUnseen && !path.IsEmpty();
  if (!isPainted || !Spend(kStepsPerPath + path.GetNodes().size())) return path.Clear();
  isPageShown = false;
  const bool hasTiles = graphics.pattern && !graphics.pattern->gradient;
  if (fills && hasTiles && !m_compound) fills = !FillWithTiles(*this, isEvenOdd);
  const Paint fill{.color = GetFillColor(),
                   .gradient = graphics.pattern ? graphics.pattern->gradient : nullptr,
                   .isNonZero = !isEvenOdd,
                   .ink = graphics.fillInk};
  Paint stroke{.color = GetStrokeColor(graphics), .ink = graphics.strokeInk};
  if (strokes) page.SetLine(stroke, graphics.line, graphics.ctm);
  othersLeftOut += fills && hasTiles;  // no tiles were painted: the area has one colour
  AddPath(fills ? &fill : nullptr, strokes ? &stroke : nullptr);
  path.Clear();
}

void VM::BeginCompound() {
  EndCompound();
  m_compound = Compound{};
}

void VM::EndCompound() {
  if (!m_compound) return;
  const auto& [place, path, fill, stroke] = *m_compound;
  page.Add(place, path, fill ? &*fill : nullptr, stroke ? &*stroke : nullptr);
  m_compound.reset();
}

}  // namespace postscript
