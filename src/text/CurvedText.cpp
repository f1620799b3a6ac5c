// Letters along a path and around a circle: each is turned to the direction at the middle of its ink.
#include <numbers>

#include "document/objects/VyrnObjectPath.h"
#include "geometry/PageUnits.h"
#include "text/TextLayout.h"

namespace {

constexpr double kDegrees = 180 / std::numbers::pi;

// A text that has lost its path runs to the right.
CZR_VyrnObjectPath::Place GetPlace(const std::optional<CZR_VyrnObjectPath>& carrier, double distance) {
  return carrier ? carrier->GetPointAtDistance(distance) : CZR_VyrnObjectPath::Place{{distance, 0}, {1, 0}};
}

CZR_Matrix Towards(const CZR_VyrnObjectPath::Place& place) {
  const auto [at, direction] = place;
  return CZR_Matrix::Affine(direction.x, direction.y, -direction.y, direction.x, at.x, at.y);
}

// A turn along an arch, whose circle touches the x axis at the origin.
CZR_Matrix AlongArch(const ArchSettings& arch, double degrees) {
  const double radius = arch.radius * kUnitsPerInch;
  CZR_Matrix matrix;
  if (arch.type == ArchType::CenterBelow) {
    matrix.RotateAbout(-degrees, {0, radius});
  } else if (arch.type == ArchType::CenterAbove) {
    matrix.RotateAbout(degrees, {0, -radius});
  } else {  // of the types that only files have, the line is straight
    matrix.Translate(degrees / kDegrees * radius, 0);
  }
  return matrix;
}

// Calls visit(letter, center, distance) for each letter: its middle, as a distance from the letter's origin, and along
// the path.
template <class Visit>
void ForEachOnPath(const CZR_VyrnObjectGroupText& text, Visit visit) {
  double start = text.GetSettings().startOffset;
  for (const CZR_VyrnObjectGlyph& letter : text.GetLetters()) {
    const double center = letter.GetInkCenter() * kUnitsPerInch;
    visit(letter, center, start + center);
    start += letter.GetAdvance() * kUnitsPerInch;
  }
}

}  // namespace

std::vector<CZR_Matrix> ZR_PlaceOnPath(const CZR_VyrnObjectGroupText& text) {
  const std::optional<CZR_VyrnObjectPath> carrier = text.GetCarrier();
  std::vector<CZR_Matrix> matrices;
  matrices.reserve(text.GetLetterCount());
  ForEachOnPath(text, [&](const CZR_VyrnObjectGlyph& letter, double center, double distance) {
    CZR_Matrix matrix = letter.GetUpright(TextKind::OnPath);
    // The middle comes to the place on the path, less the blank before the ink: saved texts have always stood so.
    matrix.Translate(-center - letter.GetMetrics().ink.left * letter.GetLetterStyle().size, 0);
    matrices.push_back(CZR_Matrix::Multiply(matrix, Towards(GetPlace(carrier, distance))));
  });
  return matrices;
}

std::size_t ZR_CountWithinPath(const CZR_VyrnObjectGroupText& text) {
  const std::optional<CZR_VyrnObjectPath> carrier = text.IsTextOnPath() ? text.GetCarrier() : std::nullopt;
  if (!carrier || !carrier->HasLength()) return text.GetLetterCount();
  constexpr double kSlack = 0.01;
  const double end = carrier->GetLength() + (carrier->IsClosed() ? text.GetSettings().startOffset + kSlack : 0);
  std::size_t count = 0;
  bool isWithin = true;
  ForEachOnPath(text, [&](const CZR_VyrnObjectGlyph& letter, double center, double distance) {
    // The last letter on an open path may stand out over its end by a half. On a closed path it would run into the
    // first.
    const double width = std::min(letter.GetInkWidth(), letter.GetAdvance()) * kUnitsPerInch;
    isWithin = isWithin && (carrier->IsClosed() ? distance - center + width : distance) <= end;
    count += isWithin;
  });
  return count;
}

double ZR_GetArchLineWidth(const CZR_VyrnObjectGroupText& text) {
  std::optional<double> left;
  double right = 0, advance = 0;
  for (const CZR_VyrnObjectGlyph& letter : text.GetLetters()) {
    if (const double width = letter.GetInkWidth(); width > 0) {
      const LetterStyle& style = letter.GetLetterStyle();
      const double from = advance + letter.GetMetrics().ink.left / CZR_VyrnObjectGlyph::kEm * style.size * style.width;
      left = std::min(left.value_or(from), from);
      right = std::max(right, from + width);
    }
    advance += letter.GetAdvance();
  }
  return right - left.value_or(0);
}

double ZR_GetArchAngleAt(const CZR_VyrnObjectGroupText& text, double inches, double lineWidth) {
  const TextSettings& settings = text.GetSettings();
  return settings.arch.angle +
         (ZR_GetLineStart(settings.justify, lineWidth, 0) + inches) / settings.arch.radius * kDegrees;
}

std::vector<CZR_Matrix> ZR_PlaceOnArch(const CZR_VyrnObjectGroupText& text) {
  const double width = ZR_GetArchLineWidth(text);
  std::vector<CZR_Matrix> matrices;
  matrices.reserve(text.GetLetterCount());
  double advance = 0;
  for (const CZR_VyrnObjectGlyph& letter : text.GetLetters()) {
    const double center = letter.GetInkCenter();
    CZR_Matrix matrix = letter.GetUpright(TextKind::Arch);
    matrix.Translate(-center * kUnitsPerInch, 0);
    matrix.Concat(AlongArch(text.GetSettings().arch, ZR_GetArchAngleAt(text, advance + center, width)));
    matrices.push_back(matrix);
    advance += letter.GetAdvance();
  }
  return matrices;
}

CZR_Matrix ZR_GetStartOfCurve(const CZR_VyrnObjectGroupText& text) {
  const TextSettings& settings = text.GetSettings();
  if (text.GetTextKind() == TextKind::Arch) return AlongArch(settings.arch, settings.arch.angle);
  return text.IsTextOnPath() ? Towards(GetPlace(text.GetCarrier(), settings.startOffset)) : CZR_Matrix{};
}
