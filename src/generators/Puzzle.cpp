#include "generators/Puzzle.h"

#include <random>

#include "document/objects/VyrnObject.h"
#include "generators/GeneratedEffect.h"
#include "geometry/Segments.h"
#include "pathops/Inputs.h"

namespace Text {
constexpr TextId kPiecesTooSmall{23001};
}

namespace {

constexpr double kUsualVariance = 10;
constexpr double kSmallestPiece = 4;                         // units
constexpr double kJitter = 0.05, kWave = 0.15, kKnob = 0.3;  // of a piece's size

class Puzzle {
 public:
  Puzzle(unsigned seed, double variance) : m_random(seed), m_liveliness(2 / (1 + kUsualVariance / variance)) {}

  // The positions of the lines between the pieces, and of both borders.
  std::vector<double> MakePositions(double length, std::int64_t pieces) {
    const double piece = length / double(pieces);
    std::vector<double> positions{0};
    for (std::int64_t i = 1; i < pieces; ++i) positions.push_back(std::trunc(double(i) * piece + Any(kJitter * piece)));
    positions.push_back(length);
    return positions;
  }

  // The lines run downwards; the matrix turns them.
  void AddLines(CZR_VyrnPathList& paths, std::span<const double> xs, std::span<const double> ys,
                const CZR_Matrix& turn) {
    const double width = xs.back() / double(xs.size() - 1);
    for (const double x : xs.subspan(1, xs.size() - 2)) {
      OutlineSegments line;
      for (std::size_t row = 1; row < ys.size(); ++row) AddEdge(line, x, ys[row - 1], ys[row], width);
      std::unique_ptr<CZR_VyrnPath> path = ZR_MakePath(line);
      path->TransformFromOriginals(turn);
      path->CommitPositions();
      paths.AddPath(std::move(path));
    }
  }

 private:
  // A random whole number from -usual to usual, or for a large variance up to twice as far from 0.
  double Any(double usual) {
    const double most = usual * m_liveliness;
    return double(m_random() % (2 * unsigned(most) + 1)) - std::trunc(most);
  }

  // One edge of a piece is a wave, whose middle half is replaced by the knob. This points against the wave.
  void AddEdge(OutlineSegments& line, double x, double top, double bottom, double width) {
    const double handle = 0.2 * (bottom - top);
    const Point middle{x + Any(kWave * width), (top + bottom) / 2}, along{0, handle};
    CZR_CubicBezier first = CZR_CubicBezier{{x, top}, {x, top + handle}, middle - along, middle}.Split(0.5).first;
    CZR_CubicBezier last = CZR_CubicBezier{middle, middle + along, {x, bottom - handle}, {x, bottom}}.Split(0.5).second;
    const Point from = first.end, to = last.start, tip = middle + Point{middle.x >= x ? -kKnob : kKnob, 0} * width;
    const double neck = ZR_Distance(from, to), lean = Any(5);
    // A handle at one end of the neck stands about 0.4 of the way from its other end to the tip. Those at the tip stand
    // about a neck's width above and below it.
    const CZR_CubicBezier out{from, ZR_Lerp(to, tip, Any(10) / 100 + 0.4),
                              tip + Point{lean, -(Any(15) / 100 + 1) * neck}, tip};
    const CZR_CubicBezier back{tip, tip + Point{-lean, (Any(15) / 100 + 1) * neck},
                               ZR_Lerp(from, tip, Any(10) / 100 + 0.4), to};
    first.control2 = ZR_PointAlong(out.control1, from, from, ZR_Distance(first.control2, from));
    last.control1 = ZR_PointAlong(back.control2, to, to, ZR_Distance(last.control1, to));
    for (const CZR_CubicBezier& curve : {first, out, back, last}) line.push_back({curve, true});
  }

  std::mt19937 m_random;
  double m_liveliness;  // 0 to 2; 1 for the usual variance
};

}  // namespace

Generated ZR_BuildPuzzle(const CZR_VyrnPuzzleSettings& settings, unsigned seed) {
  const double width = settings.m_dWidth * kUnitsPerInch, height = settings.m_dHeight * kUnitsPerInch;
  const auto [fewest, most] = std::minmax(settings.m_nRows, settings.m_nColumns);
  if (most > settings.kMostPieces || std::max(settings.m_dWidth, settings.m_dHeight) > kLongestSetting)
    return Text::kTooMuch;
  if (fewest < 1 ||
      !(std::min(width / double(settings.m_nColumns), height / double(settings.m_nRows)) >= kSmallestPiece))
    return Text::kPiecesTooSmall;
  ObjectPtr shape = ZR_NewShape();
  CZR_VyrnPathList& paths = shape->GetPathList();
  const double radius = settings.m_dCornerRadius * kUnitsPerInch;
  if (radius > 0)
    paths.AddRoundedRect({0, 0, width, height}, radius, radius);
  else
    paths.AddRect({0, 0, width, height});
  Puzzle puzzle(seed, settings.variance);
  const std::vector<double> xs = puzzle.MakePositions(width, settings.m_nColumns);
  const std::vector<double> ys = puzzle.MakePositions(height, settings.m_nRows);
  puzzle.AddLines(paths, xs, ys, {});
  const CZR_Matrix swapsXAndY = CZR_Matrix::Affine(0, 1, 1, 0, 0, 0);
  puzzle.AddLines(paths, ys, xs, swapsXAndY);
  shape->SetStrokeColor(CZR_Color(StandardColor::Black));
  shape->SetFillColor(CZR_Color(StandardColor::White));
  shape->SetFillType(FillType::None);
  shape->UpdateTransform();
  return shape;
}
