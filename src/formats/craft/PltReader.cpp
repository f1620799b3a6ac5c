// Plot files for cutting plotters: the strokes of the pen, a shape a page and pen, a group a tool.
#include <charconv>
#include <cmath>
#include <numbers>

#include "document/objects/VyrnObject.h"
#include "formats/craft/Readers.h"
#include "formats/craft/ShapeBuilder.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "pathops/PlainShapes.h"

namespace {

constexpr double kUnitsPerStep = kUnitsPerInch / 1016;
constexpr char kUsualLabelEnd = 3;
constexpr std::string_view kSeparators = " ;\t\r\n\3";  // the last ends labels

class PltReader {
 public:
  PltReader(std::string_view file, ShapeBuilder& out) : m_rest(file), m_out(out) {}

  void Read() {
    constexpr int kMostSections = 2;
    while (m_sections <= kMostSections && !m_out.HasStopped() && SkipAll(kSeparators)) ReadCommand();
    EndShape();
    if (m_hasTool) m_out.EndGroup();
  }

 private:
  bool SkipAll(std::string_view characters) {
    m_rest.remove_prefix(std::min(m_rest.find_first_not_of(characters), m_rest.size()));
    return !m_rest.empty();
  }

  bool Take(std::string_view command) {
    if (!m_rest.starts_with(command)) return false;
    const std::size_t next = m_rest.find_first_not_of(' ', command.size());
    const bool isShort = command.size() == 1;  // then a number follows
    if (isShort && (next == m_rest.npos || !ZR_IsDigits(m_rest.substr(next, 1)))) return false;
    m_rest.remove_prefix(command.size());
    return true;
  }

  std::vector<double> TakeNumbers() {
    std::vector<double> numbers;
    for (double number = 0; SkipAll(", +\t\r\n"); numbers.push_back(number)) {
      if (m_rest.find_first_of("0123456789-.") != 0) break;  // "IN" begins no infinity
      const auto [end, error] = std::from_chars(m_rest.begin(), m_rest.end(), number, std::chars_format::fixed);
      if (error != std::errc()) break;
      m_rest = {end, m_rest.end()};
    }
    return numbers;
  }

  void ReadCommand() {
    if (Take("PU") || Take("U")) return SetPen(false);
    if (Take("PD") || Take("D")) return SetPen(true);
    if (Take("PA")) return MovePen(m_isRelative = false);
    if (Take("PR")) return MovePen(m_isRelative = true);
    if (Take("AA")) return DrawArc(false);
    if (Take("AR")) return DrawArc(true);
    if (Take("AT")) return DrawArcThrough(false);
    if (Take("RT")) return DrawArcThrough(true);
    if (Take("BZ")) return DrawCurves(false);
    if (Take("BR")) return DrawCurves(true);
    if (Take("EA")) return DrawRectangle(false);
    if (Take("ER")) return DrawRectangle(true);
    if (Take("PE")) return DrawPacked();
    if (Take("CI")) return DrawCircle();
    if (Take("LB")) return PassLabel();
    if (Take("SP")) return ChoosePen();
    if (Take("IP")) return SetScale(m_scale, TakeNumbers());
    if (Take("SC")) return SetScale(TakeNumbers(), m_corners);
    if (Take("IN") || Take("DF")) return Reset();
    if (Take("DT")) return ReadLabelEnd();
    if (Take("TB")) return BeginSection();
    if (PassPlain()) return;
    const std::string_view word = m_rest.substr(0, m_rest.find_first_of(kSeparators));
    m_rest.remove_prefix(word.size());
    if (word.starts_with("PG")) EndShape();
    if (word.starts_with("TC")) BeginTool(word);
  }

  // As a plotter is when it is switched on.
  void Reset() {
    m_isDown = m_isRelative = false;
    m_labelEnd = kUsualLabelEnd;
    SetScale({}, {});
  }

  // Commands may follow each other without anything between them. These draw nothing, or what is not known here.
  bool PassPlain() {
    constexpr std::string_view kSettings[] = {"IW", "VS", "FS", "AS", "PW", "PT", "LT", "LA", "CA",
                                              "CS", "SA", "SS", "SI", "SR", "SL", "DI", "DR", "ES",
                                              "WU", "RO", "PS", "PM", "FT", "TR", "UC"};
    constexpr std::string_view kDrawings[] = {"RA", "RR", "EW", "WG", "EP", "FP"};
    const bool isDrawing = std::ranges::count(kDrawings, m_rest.substr(0, 2)) > 0;
    if (!isDrawing && std::ranges::count(kSettings, m_rest.substr(0, 2)) == 0) return false;
    m_out.GetReport().others += isDrawing;
    m_rest.remove_prefix(2);
    TakeNumbers();
    return true;
  }

  // The pen stays where it is. A range counts between the corners that the file has named: the plotter's are not known.
  void SetScale(std::vector<double> scale, std::vector<double> corners) {
    constexpr double kEven = 1, kFactors = 2;
    const Point at = InSteps(m_pen);
    m_scale = std::move(scale);
    m_corners = std::move(corners);
    m_step = {1, 1};
    m_origin = {};
    const double kind = m_scale.size() > 4 ? m_scale[4] : 0;
    const bool hasCorners = m_corners.size() >= 4;
    if (m_scale.size() >= 4 && (kind == kFactors || hasCorners)) {
      const Point least{m_scale[0], m_scale[2]}, first = hasCorners ? Point{m_corners[0], m_corners[1]} : Point{};
      Point step{m_scale[1], m_scale[3]};
      if (kind != kFactors) {
        const Point range = step - least, room = Point{m_corners[2], m_corners[3]} - first;
        step = {room.x / range.x, room.y / range.y};
      }
      if (kind == kEven) {
        const double size = std::min(std::abs(step.x), std::abs(step.y));
        step = {std::copysign(size, step.x), std::copysign(size, step.y)};
      }
      if (std::isnormal(step.x) && std::isnormal(step.y)) {
        m_step = step;
        m_origin = first - Point{least.x * step.x, least.y * step.y};
      }
    }
    const Point way = at - m_origin;
    m_pen = {way.x / m_step.x, way.y / m_step.y};
  }
  Point InSteps(Point at) const { return m_origin + Point{at.x * m_step.x, at.y * m_step.y}; }

  void ReadLabelEnd() {
    m_labelEnd = m_rest.empty() || m_rest[0] == ';' ? kUsualLabelEnd : m_rest[0];
    m_rest.remove_prefix(std::min(m_rest.find(';'), m_rest.size()));
  }

  void PassLabel() {
    m_rest.remove_prefix(std::min(m_rest.find(m_labelEnd), m_rest.size()));
    m_rest.remove_prefix(!m_rest.empty());
    ++m_out.GetReport().texts;
  }

  // One may draw what another, or a knife, cuts: each has shapes of its own, which are lines and hide no others.
  void ChoosePen() {
    const std::vector<double> numbers = TakeNumbers();
    const double pen = numbers.empty() ? 0 : numbers[0];
    if (pen == 0 || pen == m_chosen) return;  // 0 puts it away
    if (!m_strokes.empty()) {
      m_hasPens = true;
      EndShape();
    }
    m_chosen = pen;
  }

  void ShowPen(CZR_VyrnObject& shape) const {
    const CZR_Color colors[] = {{0, 0, 0},   {255, 0, 0},   {0, 160, 0},  {255, 160, 0},
                                {0, 0, 255}, {200, 0, 200}, {0, 160, 200}};
    shape.SetOwn(Attributes::FillType, FillType::None);
    if (m_chosen >= 1 && m_chosen <= double(std::size(colors)))
      shape.SetOwn(Attributes::StrokeColor, colors[std::size_t(m_chosen) - 1]);
  }

  void SetPen(bool isDown) {
    if (m_isDown && !isDown && m_isUnused) m_strokes.push_back({InSteps(m_pen) + Point{m_offset, 0}});  // a dot
    m_isUnused = isDown && (m_isUnused || !m_isDown);
    m_isDown = isDown;
    MovePen(m_isRelative);
  }

  void MovePen(bool isRelative) {
    const std::vector<double> numbers = TakeNumbers();
    for (std::size_t i = 0; i + 1 < numbers.size(); i += 2)
      MoveTo(Point{numbers[i], numbers[i + 1]} + (isRelative ? m_pen : Point{}));
  }

  void MoveTo(Point to) {
    const Point offset{m_offset, 0};
    if (m_isDown && !m_isDrawing) m_strokes.push_back({InSteps(m_pen) + offset});
    if (m_isDown) m_strokes.back().push_back(InSteps(to) + offset);
    m_isUnused = m_isUnused && !m_isDown;
    m_pen = to;
    m_isDrawing = m_isDown;
  }

  void DrawArc(bool isRelative) {
    const std::vector<double> numbers = TakeNumbers();
    if (numbers.size() >= 3) Turn(Point{numbers[0], numbers[1]} + (isRelative ? m_pen : Point{}), numbers[2]);
  }

  // From the pen through a point to another.
  void DrawArcThrough(bool isRelative) {
    const std::vector<double> numbers = TakeNumbers();
    if (numbers.size() < 4) return;
    const Point from = isRelative ? m_pen : Point{}, middle = Point{numbers[0], numbers[1]} + from - m_pen,
                end = Point{numbers[2], numbers[3]} + from - m_pen;
    const double side = 2 * ZR_Cross(middle, end), a = ZR_Dot(middle, middle), b = ZR_Dot(end, end);
    if (end == Point{}) return Turn(m_pen + middle * 0.5, 360);
    if (side == 0) return MoveTo(m_pen + end);
    const Point center{(end.y * a - middle.y * b) / side, (middle.x * b - end.x * a) / side};
    const Point first = center * -1, last = end - center;
    const double angle = std::atan2(ZR_Cross(first, last), ZR_Dot(first, last)) * 180 / std::numbers::pi;
    Turn(m_pen + center, angle + (side > 0 && angle < 0 ? 360 : side < 0 && angle > 0 ? -360 : 0));
  }

  void DrawCurves(bool isRelative) {
    constexpr int kSteps = 30;
    const std::vector<double> numbers = TakeNumbers();
    for (std::size_t i = 0; i + 5 < numbers.size(); i += 6) {
      const auto point = [&, from = isRelative ? m_pen : Point{}](std::size_t n) {
        return Point{numbers[i + n], numbers[i + n + 1]} + from;
      };
      const CZR_CubicBezier curve{m_pen, point(0), point(2), point(4)};
      for (int step = 1; step <= kSteps; ++step) MoveTo(curve.PointAt(double(step) / kSteps));
    }
  }

  // From the pen, which comes back, to the other corner.
  void DrawRectangle(bool isRelative) {
    const std::vector<double> numbers = TakeNumbers();
    if (numbers.size() < 2) return;
    const Point from = m_pen, to = Point{numbers[0], numbers[1]} + (isRelative ? m_pen : Point{});
    const bool wasDown = std::exchange(m_isDown, true);
    m_isDrawing = false;
    for (const Point corner : {Point{to.x, from.y}, to, Point{from.x, to.y}, from}) MoveTo(corner);
    m_isDrawing = false;
    m_isDown = wasDown;
  }

  // Numbers of digits from the least on, in bytes that say which is the last; among them, marks for what follows.
  void DrawPacked() {
    std::string_view bytes = m_rest.substr(0, m_rest.find(';'));
    m_rest.remove_prefix(bytes.size());
    constexpr int kFirstDigit = 63;
    int base = 64;
    double value = 0, place = 1, fraction = 1;
    std::vector<double> pair;
    bool isUp = false, isAbsolute = false, isPen = false, isFraction = false;
    for (const std::uint8_t byte : bytes) {
      if (byte == '7') base = 32;
      if (byte == ':') isPen = true;
      if (byte == '>') isFraction = true;
      if (byte == '<') isUp = true;
      if (byte == '=') isAbsolute = true;
      const int digit = byte - kFirstDigit, last = base == 64 ? 128 : 32;
      if (digit < 0 || digit % last >= base || digit >= last + base) continue;
      value += digit % last * place;
      place *= base;
      if (digit < last) continue;
      const double number = std::fmod(value, 2) == 0 ? value / 2 : (1 - value) / 2;
      value = 0, place = 1;
      if (std::exchange(isPen, false)) continue;
      if (std::exchange(isFraction, false)) {
        fraction = std::exp2(-std::clamp(number, -30., 30.));
        continue;
      }
      pair.push_back(number * fraction);
      if (pair.size() < 2) continue;
      m_isDown = !std::exchange(isUp, false);
      MoveTo(Point{pair[0], pair[1]} + (std::exchange(isAbsolute, false) ? Point{} : m_pen));
      pair.clear();
    }
  }

  // Around the pen, which comes back to where it was.
  void DrawCircle() {
    const std::vector<double> numbers = TakeNumbers();
    if (numbers.empty()) return;
    const Point center = m_pen;
    const bool wasDown = std::exchange(m_isDown, false);
    MoveTo(center + Point{numbers[0], 0});
    m_isDown = true;
    Turn(center, 360);
    m_isDown = false;
    MoveTo(center);
    m_isDown = wasDown;
  }

  void Turn(Point center, double degrees) {
    constexpr double kStep = 2, kMost = 360;
    const Point arm = m_pen - center;
    degrees = std::clamp(degrees, -kMost, kMost);
    const int steps = std::max(1, int(std::ceil(std::abs(degrees) / kStep)));
    for (int i = 1; i <= steps; ++i) {
      const double angle = degrees * i / steps * std::numbers::pi / 180;
      MoveTo(center + Point{arm.x * std::cos(angle) - arm.y * std::sin(angle),
                            arm.x * std::sin(angle) + arm.y * std::cos(angle)});
    }
  }

  // Each lies beside the one before it.
  void BeginSection() {
    constexpr double kGap = 100 / kUnitsPerStep;
    const std::vector<double> numbers = TakeNumbers();
    if (m_sections++ > 0) m_offset += (numbers.size() > 2 ? numbers[2] : 0) + kGap;
  }

  // What was drawn before the first one belongs to that.
  void BeginTool(std::string_view name) {
    constexpr std::size_t kLongestName = 95;
    if (std::exchange(m_hasTool, true)) {
      EndShape();
      m_out.EndGroup();
    }
    m_out.BeginGroup(ZR_FromWindowsText(name.substr(0, kLongestName)));
  }

  void EndShape() {
    constexpr Point kDot{4, 0};  // a tenth of a millimetre: what has no length is neither seen nor cut
    for (std::vector<Point>& stroke : std::exchange(m_strokes, {})) {
      const bool isDot = std::ranges::all_of(stroke, [&](Point at) { return at == stroke.front(); });
      if (isDot) stroke = {stroke.front(), stroke.front() + kDot};
      m_out.AddPolyline(stroke, isDot ? PathEnd::Open : PathEnd::CloseIfMeeting);
    }
    if (m_hasPens && m_out.GetShape()) ShowPen(*m_out.GetShape());
    m_out.EndShape();
    m_isDrawing = false;
  }

  std::string_view m_rest;
  ShapeBuilder& m_out;
  std::vector<std::vector<Point>> m_strokes;  // of the shape to come
  std::vector<double> m_scale, m_corners;     // as they were said
  Point m_step{1, 1}, m_origin{};             // of a unit, and of 0, in the plotter's steps
  Point m_pen{};                              // in units
  double m_offset = 0;
  double m_chosen = 1;  // pen
  int m_sections = 0;
  bool m_isDown = false, m_isRelative = false;
  bool m_isUnused = false;  // the pen has come down, and drawn nothing since
  char m_labelEnd = kUsualLabelEnd;
  bool m_isDrawing = false, m_hasTool = false;  // the pen has drawn since it came down; a tool has a group
  bool m_hasPens = false;                       // more than one has drawn
};

}  // namespace

ObjectPtr ZR_ReadPlt(std::string_view file, CZR_VyrnObjectImporter& importer) {
  ShapeBuilder out(importer, ObjectKind::Group, CZR_Matrix::Stretching(kUnitsPerStep, -kUnitsPerStep));
  PltReader(file, out).Read();
  ObjectPtr object = ZR_UnwrapLoneMember(out.Finish());
  if (object) object->SetPosition(0, 0);
  return object;
}
