// The shapes of marks: building, drawing, and comparing them with what was measured.
#include "cutting/marks/MarkFrame.h"
#include "document/ObjectsBounds.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectShape.h"
#include "draw/DrawContext.h"
#include "geometry/PageUnits.h"

namespace {

constexpr Corner kCorners[] = {TopLeft, TopRight, BottomRight, BottomLeft};
constexpr std::uint32_t kBlack = 0, kGrey = 0x999999;

bool IsLeft(Corner corner) { return corner == TopLeft || corner == BottomLeft; }
bool IsTop(Corner corner) { return corner == TopLeft || corner == TopRight; }
double FromMillimetres(double mm) { return mm / 25.4 * kUnitsPerInch; }

// For each corner. Null: it has no mark.
using Labels = std::array<const char*, 4>;

Labels LabelsOf(MarkPlacement placement, bool isVertical) {
  switch (placement) {
    case MarkPlacement::ThreeTop:
      return isVertical ? Labels{"1", "2", "3", nullptr} : Labels{"2", "3", nullptr, "1"};
    case MarkPlacement::ThreeTopBackwards:
      return isVertical ? Labels{"3", "2", "1", nullptr} : Labels{"2", "1", nullptr, "3"};
    case MarkPlacement::ThreeBottom:
      return isVertical ? Labels{"", nullptr, "", ""} : Labels{nullptr, "", "", ""};
    default:
      return {"", "", "", ""};
  }
}

// Two arms along the edges, which keep clear of the dot on the corner.
ObjectPtr MakeCornerMark(Corner corner, Point at, const MarkValues& values) {
  constexpr double kGap = 6;
  constexpr Point kDot[] = {{-0.5, -0.5}, {0.5, -0.5}, {0.5, 0.5}, {-0.5, 0.5}};
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  CZR_VyrnPathList& paths = shape->GetPathList();
  for (const Point along : {Point{IsLeft(corner) ? 1. : -1., 0}, Point{0, IsTop(corner) ? 1. : -1.}}) {
    const Point from = at + along * kGap, to = at + along * (FromMillimetres(values.size) - kGap);
    paths.MoveTo(PathEnd::Open, from.x, from.y);
    paths.LineTo(to.x, to.y);
  }
  paths.MoveTo(PathEnd::Open, at.x + kDot[0].x, at.y + kDot[0].y);
  for (int i = 1; i <= 8; ++i) paths.LineTo(at.x + kDot[i % 4].x, at.y + kDot[i % 4].y);
  paths.EndPath(PathEnd::Open);
  paths.UpdateBoundsAndNotify();
  shape->SetFillColor(CZR_Color());
  shape->SetStrokeColor(CZR_Color());
  shape->SetStrokeWidth(FromMillimetres(values.thickness));
  return shape;
}

void AddLine(CZR_DrawContext& context, Point fromInches, Point toInches) {
  context.MoveTo(fromInches.x * kUnitsPerInch, fromInches.y * kUnitsPerInch);
  context.LineTo(toInches.x * kUnitsPerInch, toInches.y * kUnitsPerInch);
}

}  // namespace

std::optional<BuiltMarks> CZR_VyrnRegMarks::BuildMarkShapes(CZR_VyrnPage& page, const MarkSetting& setting) const {
  const std::optional<Corners> at = ZR_FindMarkCorners(page, m_values, setting);
  if (!at) return std::nullopt;
  const bool arePagesOwn = page.GetRegMarks().kind == PageRegMarks::Corners;
  const Labels labels = LabelsOf(arePagesOwn ? MarkPlacement::Four : m_values.placement,
                                 page.GetDocument().GetMat().GetOrientation() == DocumentMat::Vertical);
  BuiltMarks built{.rectangle = {(*at)[TopLeft].x, (*at)[TopLeft].y, (*at)[TopRight].x, (*at)[BottomLeft].y},
                   .stepsPerInch = setting.stepsPerInch,
                   .correction = arePagesOwn ? CorrectionKind::FourMarks : CorrectionKind::ThreeMarks};
  for (const Corner corner : kCorners) {
    const Point inches = (*at)[corner];
    built.expected[corner] = {inches.x * setting.stepsPerInch.x, inches.y * setting.stepsPerInch.y};
    if (!labels[corner]) continue;
    built.shapes.push_back(MakeCornerMark(corner, inches * kUnitsPerInch, m_values));
    built.corners.push_back(
        {corner, ZR_ScaleRect(built.shapes.back()->GetBounds(), 1 / kUnitsPerInch), labels[corner]});
  }
  return built;
}

void CZR_VyrnRegMarks::DrawCrossMark(CZR_DrawContext& context, Point inches) const {
  constexpr double kGap = 0.07, kDot = 0.02;
  context.Save();
  for (const Point along : {Point{1, 0}, Point{-1, 0}, Point{0, 1}, Point{0, -1}}) {
    AddLine(context, inches + along * kGap, inches + along * (kGap + m_values.size / 25.4 / 2));
  }
  context.Stroke();
  const auto whole = [](double at) { return std::trunc(at * kUnitsPerInch); };
  context.FillRect({whole(inches.x - kDot), whole(inches.y - kDot), whole(inches.x + kDot), whole(inches.y + kDot)},
                   kBlack);
  context.Restore();
}

void BuiltMarks::Draw(CZR_DrawContext& context, bool forPrint) const {
  context.Save();
  for (const ObjectPtr& shape : shapes) {
    const CZR_VyrnPath* const first = shape->GetPathList().GetPath(0);
    const bool isFilled = forPrint && first && first->IsClosed();
    shape->Draw(context, isFilled ? DrawFlags::Stroke | DrawFlags::Fill : DrawFlags::Stroke, {});
  }
  context.SetColor(forPrint ? kGrey : kBlack);
  for (const auto& [corner, box, label] : corners) {
    const Point at{IsLeft(corner) ? box.left - 0.15 : box.right + 0.1, IsTop(corner) ? box.top + 0.1 : box.bottom};
    context.DrawText(label, std::trunc(at.x * kUnitsPerInch), std::trunc(at.y * kUnitsPerInch));
  }
  context.Restore();
}

void BuiltMarks::DrawGuideLines(CZR_DrawContext& context, int orientation) const {
  const auto [left, top, right, bottom] = rectangle;
  context.Save();
  context.SetColor(kBlack);
  context.SetLineWidth(1);
  if (orientation == DocumentMat::Horizontal) {
    AddLine(context, {left - 2, bottom}, {left - 2, bottom - 1});
    AddLine(context, {right + 2, top}, {right + 2, top + 1});
  } else {
    AddLine(context, {left, top - 2}, {left + 1, top - 2});
    AddLine(context, {right, bottom + 2}, {right - 1, bottom + 2});
  }
  context.Stroke();
  context.Restore();
}

bool BuiltMarks::CheckFits(const CZR_DoubleRect& printable) const {
  return std::ranges::all_of(corners, [&](const CornerMark& mark) {
    return (IsLeft(mark.corner) ? mark.box.left >= printable.left : mark.box.right <= printable.right) &&
           (IsTop(mark.corner) ? mark.box.top >= printable.top : mark.box.bottom <= printable.bottom);
  });
}

std::optional<RegMarkCorrection> BuiltMarks::CorrectPoint(Corners measured) const {
  for (const Corner corner : kCorners) {
    if (corners.size() != 3 || std::ranges::count(corners, corner, &CornerMark::corner) != 0) continue;
    measured[corner] = measured[(corner + 1) % 4] + measured[(corner + 3) % 4] - measured[(corner + 2) % 4];
  }
  const auto inInches = [this](Corners steps) {
    for (Point& at : steps) at = {at.x / stepsPerInch.x, at.y / stepsPerInch.y};
    return steps;
  };
  return ZR_Correct(correction, inInches(expected), inInches(measured));
}
