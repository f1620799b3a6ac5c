#include "canvas/render/Lines.h"

#include "draw/DrawContext.h"

// Draws only the visible part, and starts it at a whole period: the dashes stay where they are when the view is
// scrolled.
void ZR_DrawDashedLine(CZR_DrawContext& context, Point from, Point to, const CZR_DoubleRect& visible) {
  constexpr double kPeriod = 4;  // two points drawn, two left out
  const bool isUpright = from.x == to.x;
  const double at = std::floor(isUpright ? from.x : from.y) + 0.5;
  const double first = isUpright ? visible.top : visible.left, last = isUpright ? visible.bottom : visible.right;
  double begin = std::floor(isUpright ? from.y : from.x);
  const double end = std::min(isUpright ? to.y : to.x, last + kPeriod);
  if (begin < first) begin += std::floor((first - begin) / kPeriod) * kPeriod;
  if (!(begin < end) || at < (isUpright ? visible.left : visible.top) - 1 ||
      at > (isUpright ? visible.right : visible.bottom) + 1)
    return;
  context.SetLineWidth(1);
  context.SetDashStyle(1);
  context.MoveTo(isUpright ? at : begin, isUpright ? begin : at);
  context.LineTo(isUpright ? at : end, isUpright ? end : at);
  context.Stroke();
  context.SetDashStyle(0);
}

void ZR_DrawDashedRect(CZR_DrawContext& context, const CZR_DoubleRect& rect, const CZR_DoubleRect& visible) {
  ZR_DrawDashedLine(context, {rect.left, rect.top}, {rect.right, rect.top}, visible);
  ZR_DrawDashedLine(context, {rect.left, rect.bottom}, {rect.right, rect.bottom}, visible);
  ZR_DrawDashedLine(context, {rect.left, rect.top}, {rect.left, rect.bottom}, visible);
  ZR_DrawDashedLine(context, {rect.right, rect.top}, {rect.right, rect.bottom}, visible);
}
