#include "trace/dialogs/VyrnControlAutotrace4Palette.h"

#include "draw/DrawContext.h"

namespace {

constexpr long kSwatch = 32;
constexpr unsigned kWhite = 0xFFFFFF, kRed = 0x0000FF;

void StrikeThrough(CZR_DrawContext& context, const CZR_DoubleRect& swatch, double shift, unsigned color) {
  context.SetColor(color);
  context.MoveTo(swatch.left + shift, swatch.top);
  context.LineTo(swatch.right, swatch.bottom - shift);
  context.Stroke();
}

}  // namespace

long CZR_VyrnControlAutotrace4Palette::CountColumns() const { return std::max(GetVisibleRect().Width() / kSwatch, 1L); }

void CZR_VyrnControlAutotrace4Palette::FitContent() {
  SetContentSize(0, (CountCells() + CountColumns() - 1) / CountColumns() * kSwatch);
}

void CZR_VyrnControlAutotrace4Palette::Refresh() {
  FitContent();
  ScrollTo(0, 0);
  Redraw();
}

CZR_Rect CZR_VyrnControlAutotrace4Palette::GetCell(long index) const {
  const long x = index % CountColumns() * kSwatch, y = index / CountColumns() * kSwatch;
  return {x, y, x + kSwatch, y + kSwatch};
}

void CZR_VyrnControlAutotrace4Palette::PaintCells(CZR_DrawContext& context, const CZR_Rect& dirty) {
  context.FillRect(dirty, kWhite);
  for (long index = 0; index < CountCells(); ++index) {
    const CZR_Rect swatch = GetCell(index);
    context.FillRect(swatch, m_run.GetBitmap().GetPalette()[index].ToPacked());
    if (!m_run.GetSettings().m_abColorEnabled[index]) {
      context.SetLineWidth(1);
      StrikeThrough(context, swatch, 2, kWhite);
      StrikeThrough(context, swatch, 0, kRed);
    }
    context.DrawBevelFrame(swatch);
  }
}

void CZR_VyrnControlAutotrace4Palette::OnMouseDown(const MouseEvent& event) {
  const long column = long(event.at.x) / kSwatch, index = column + long(event.at.y) / kSwatch * CountColumns();
  if (column >= CountColumns() || index < 0 || index >= CountCells()) return;
  bool& enabled = m_run.GetSettings().m_abColorEnabled[index];
  enabled = !enabled;
  Redraw();
}
