// Lines and columns.
#include "text/TextLayout.h"

#include "geometry/PageUnits.h"

namespace {

CZR_Matrix StandingAt(const CZR_VyrnObjectGlyph& letter, TextKind kind, Point inches) {
  CZR_Matrix matrix = letter.GetUpright(kind);
  matrix.Translate(inches.x * kUnitsPerInch, inches.y * kUnitsPerInch);
  return matrix;
}

double GetLongest(std::span<const TextLine> lines) {
  return lines.empty() ? 0 : std::ranges::max(lines, {}, &TextLine::width).width;
}

double GetJustifiedWidth(const TextSettings& settings, std::span<const TextLine> lines) {
  const bool isCustom =
      settings.justify == Justify::Full && settings.full.widthMode == CZR_VyrnTextJustifySettings::Custom;
  return isCustom ? settings.full.width : GetLongest(lines);
}

// A line is as high as its tallest letter.
std::vector<CZR_Matrix> PlaceInLines(const CZR_VyrnObjectGroupText& text) {
  const TextSettings& settings = text.GetSettings();
  const std::vector<TextLine> lines = ZR_GetLines(text);
  const double width = GetJustifiedWidth(settings, lines);
  std::vector<CZR_Matrix> matrices;
  matrices.reserve(text.GetLetterCount());
  double top = 0;
  for (const TextLine& line : lines) {
    const auto letters = text.GetLetters(line.letters);
    const CZR_VyrnObjectGlyph& tallest = *std::ranges::max_element(letters, {}, &CZR_VyrnObjectGlyph::GetLineHeight);
    if (matrices.empty()) top = -tallest.GetAscent();  // the first baseline is at 0
    const ExtraSpace extra = settings.justify == Justify::Full ? ZR_GetExtraSpace(text, line, width) : ExtraSpace{};
    Point at{ZR_GetLineStart(settings.justify, line.width, width), top + tallest.GetAscent()};
    for (const CZR_VyrnObjectGlyph& letter : letters) {
      matrices.push_back(StandingAt(letter, TextKind::Straight, at));
      at.x += letter.GetAdvance() + (letter.GetCharacter() == ' ' ? extra.afterBlank : extra.afterLetter);
    }
    top += tallest.GetLineHeight() + settings.lineSpacing;
  }
  return matrices;
}

// Each letter takes an em, and what a fixed size adds to its height; the middle of its ink lies on the axis.
std::vector<CZR_Matrix> PlaceInColumn(const CZR_VyrnObjectGroupText& text) {
  std::vector<CZR_Matrix> matrices;
  matrices.reserve(text.GetLetterCount());
  double top = 0;
  for (const CZR_VyrnObjectGlyph& letter : text.GetLetters()) {
    const LetterStyle& style = letter.GetLetterStyle();
    const CZR_DoubleRect& ink = letter.GetMetrics().ink;
    const Point stretch = letter.GetFixedStretch();
    const double inches = style.size / CZR_VyrnObjectGlyph::kEm;
    top += (ink.top - letter.GetFixing().TransformPoint({0, ink.top}).y) * inches;
    const double center = (ink.left + ink.Width() * stretch.x * style.width / 2) * inches;
    matrices.push_back(StandingAt(letter, TextKind::Vertical, {-center, top + letter.GetAscent()}));
    top += style.size * style.tracking;
  }
  return matrices;
}

}  // namespace

std::vector<TextLine> ZR_GetLines(const CZR_VyrnObjectGroupText& text) {
  std::vector<TextLine> lines;
  bool begins = true;
  double advance = 0;
  std::size_t index = 0;
  for (const CZR_VyrnObjectGlyph& letter : text.GetLetters()) {
    if (begins) {
      lines.push_back({{index, index}});
      advance = 0;
    }
    lines.back().letters.end = ++index;
    begins = letter.IsLineBreak();
    if (begins) continue;
    lines.back().width = advance + letter.GetInkWidth();
    advance += letter.GetAdvance();
  }
  return lines;
}

double ZR_GetJustifiedWidth(const CZR_VyrnObjectGroupText& text) {
  return GetJustifiedWidth(text.GetSettings(), ZR_GetLines(text));
}

void ZR_KeepAnchored(CZR_VyrnObjectGroupText& text, const std::function<void()>& change) {
  const Justify justify = text.GetSettings().justify;
  const double share = justify == Justify::Center  ? 0.5
                       : justify == Justify::Right ? 1
                                                   : 0;  // how much of a change of width goes to the left
  if (text.GetTextKind() != TextKind::Straight || share == 0) return change();
  const double before = ZR_GetJustifiedWidth(text);
  change();
  const double inches = (before - ZR_GetJustifiedWidth(text)) * share;
  const CZR_Matrix toPage = text.GetAccumulatedMatrix();
  const Point way = toPage.TransformPoint({inches * kUnitsPerInch, 0}) - toPage.TransformPoint({});
  if (way != Point{}) text.Transform(CZR_Matrix::Translation(way.x, way.y), TransformFlags::Store);
}

double ZR_GetLineStart(Justify justify, double lineWidth, double justifiedWidth) {
  if (justify == Justify::Center) return (justifiedWidth - lineWidth) / 2;
  return justify == Justify::Right ? justifiedWidth - lineWidth : 0;
}

std::vector<CZR_Matrix> ZR_PlaceLetters(const CZR_VyrnObjectGroupText& text) {
  switch (text.GetTextKind()) {
    case TextKind::Vertical:
      return PlaceInColumn(text);
    case TextKind::OnPath:
      return ZR_PlaceOnPath(text);
    case TextKind::Arch:
      return ZR_PlaceOnArch(text);
    case TextKind::Straight:
      break;
  }
  return PlaceInLines(text);
}
