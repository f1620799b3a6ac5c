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
constexpr std::string_view kSeparators = " ;\t\r\n\3";  // plots may begin with the end of a label

// A number whose digits are letters, the lowest digit first. The letter of the last digit comes from a range of its
// own.
class PackedNumber {
 public:
  void UseSevenBits() { m_base = 32; }

  // Gives the number once its last letter is added.
  std::optional<double> Add(std::uint8_t letter) {
    constexpr int kFirstDigit = 63;
    const int digit = letter - kFirstDigit, last = m_base == 64 ? 128 : 32;
    if (digit < 0 || digit % last >= m_base || digit >= last + m_base) return std::nullopt;
    m_value += digit % last * m_place;
    m_place *= m_base;
    if (digit < last) return std::nullopt;
    const double value = m_value;
    m_value = 0;
    m_place = 1;
    return std::fmod(value, 2) == 0 ? value / 2 : (1 - value) / 2;  // odd numbers stand for values below zero
  }

 private:
  int m_base = 64;
  double m_value = 0, m_place = 1;
};

class PltReader {
 public:
  PltReader(std::string_view file, ShapeBuilder& out) : m_rest(file), m_out(out) {}

  void Read() {
    constexpr int kMostSections = 2;  // the third "TB" ends the drawing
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
    const bool isShort = command.size() == 1;  // other words begin with "D", too, but have no number after it
    if (isShort && (next == m_rest.npos || !ZR_IsDigits(m_rest.substr(next, 1)))) return false;
    m_rest.remove_prefix(command.size());
    return true;
  }

  std::vector<double> TakeNumbers() {
    std::vector<double> numbers;
    for (double number = 0; SkipAll(", +\t\r\n"); numbers.push_back(number)) {
      if (m_rest.find_first_of("0123456789-.") != 0) break;  // from_chars would read "IN" as infinity
      const auto [end, error] = std::from_chars(m_rest.begin(), m_rest.end(), number, std::chars_format::fixed);
      if (error != std::errc()) break;
      m_rest = {end, m_rest.end()};
    }
    return numbers;
  }

  struct Command {
    std::string_view name;
    void (*run)(PltReader& reader);
  };

  void ReadCommand() {
    // The flags: for pens, whether they are down; for all others, whether points are counted from the pen.
    static constexpr Command kCommands[] = {
        {"PU", [](PltReader& reader) { reader.SetPen(false); }},
        {"U", [](PltReader& reader) { reader.SetPen(false); }},
        {"PD", [](PltReader& reader) { reader.SetPen(true); }},
        {"D", [](PltReader& reader) { reader.SetPen(true); }},
        {"PA", [](PltReader& reader) { reader.BeginMoves(false); }},
        {"PR", [](PltReader& reader) { reader.BeginMoves(true); }},
        {"AA", [](PltReader& reader) { reader.DrawArc(false); }},
        {"AR", [](PltReader& reader) { reader.DrawArc(true); }},
        {"AT", [](PltReader& reader) { reader.DrawArcThrough(false); }},
        {"RT", [](PltReader& reader) { reader.DrawArcThrough(true); }},
        {"BZ", [](PltReader& reader) { reader.DrawCurves(false); }},
        {"BR", [](PltReader& reader) { reader.DrawCurves(true); }},
        {"EA", [](PltReader& reader) { reader.DrawRectangle(false); }},
        {"ER", [](PltReader& reader) { reader.DrawRectangle(true); }},
        {"PE", [](PltReader& reader) { reader.DrawPacked(); }},
        {"CI", [](PltReader& reader) { reader.DrawCircle(); }},
        {"LB", [](PltReader& reader) { reader.PassLabel(); }},
        {"SP", [](PltReader& reader) { reader.ChoosePen(); }},
        {"IP", [](PltReader& reader) { reader.SetScale(reader.m_scale, reader.TakeNumbers()); }},
        {"SC", [](PltReader& reader) { reader.SetScale(reader.TakeNumbers(), reader.m_corners); }},
        {"IN", [](PltReader& reader) { reader.Reset(); }},
        {"DF", [](PltReader& reader) { reader.Reset(); }},
        {"DT", [](PltReader& reader) { reader.ReadLabelEnd(); }},
        {"TB", [](PltReader& reader) { reader.BeginSection(); }},
    };
    for (const Command& command : kCommands) {
      if (Take(command.name)) return command.run(*this);
    }
    if (PassPlain()) return;
    // All else is passed up to the next separator. "PG" ends a page. "TC" begins a tool, which is named after the word.
    const std::string_view word = m_rest.substr(0, m_rest.find_first_of(kSeparators));
    m_rest.remove_prefix(word.size());
    if (word.starts_with("PG")) EndShape();
    if (word.starts_with("TC")) BeginTool(word);
  }

  // Sets all as it is in a plotter that is switched on.
  void Reset() {
    m_isDown = m_isRelative = false;
    m_labelEnd = kUsualLabelEnd;
    SetScale({}, {});
  }

  // Passes commands that draw nothing, and those that draw what is not read, which are counted. They must be known by
  // their names, as commands may follow each other without anything between them.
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

  // Sets the numbers of "SC" and "IP", which make the plot's own units. The pen stays where it is.
  void SetScale(std::vector<double> scale, std::vector<double> corners) {
    const Point at = InSteps(m_pen);
    m_scale = std::move(scale);
    m_corners = std::move(corners);
    m_unit = {1, 1};
    m_origin = {};
    FindUnits();
    const Point fromOrigin = at - m_origin;
    m_pen = {fromOrigin.x / m_unit.x, fromOrigin.y / m_unit.y};
  }

  // The numbers of "SC" are the lowest and the highest x, the same of y, and its kind. These divide the room between
  // the plotter's corners, and count only if the file names the corners ("IP"), as each plotter has others. The kind
  // kEven makes the units of both axes equally long. With kFactors, the highest values are no positions but the lengths
  // of a unit in steps.
  void FindUnits() {
    constexpr double kEven = 1, kFactors = 2;
    const double kind = m_scale.size() > 4 ? m_scale[4] : 0;
    const bool hasCorners = m_corners.size() >= 4;
    if (m_scale.size() < 4 || (kind != kFactors && !hasCorners)) return;
    const Point lowest{m_scale[0], m_scale[2]}, highest{m_scale[1], m_scale[3]};
    const Point corner = hasCorners ? Point{m_corners[0], m_corners[1]} : Point{};
    Point unit = highest;
    if (kind != kFactors) {
      const Point range = highest - lowest, room = Point{m_corners[2], m_corners[3]} - corner;
      unit = {room.x / range.x, room.y / range.y};
    }
    if (kind == kEven) {
      const double size = std::min(std::abs(unit.x), std::abs(unit.y));
      unit = {std::copysign(size, unit.x), std::copysign(size, unit.y)};
    }
    if (!std::isnormal(unit.x) || !std::isnormal(unit.y)) return;
    m_unit = unit;
    m_origin = corner - Point{lowest.x * unit.x, lowest.y * unit.y};
  }
  Point InSteps(Point at) const { return m_origin + Point{at.x * m_unit.x, at.y * m_unit.y}; }

  void ReadLabelEnd() {
    m_labelEnd = m_rest.empty() || m_rest[0] == ';' ? kUsualLabelEnd : m_rest[0];
    m_rest.remove_prefix(std::min(m_rest.find(';'), m_rest.size()));
  }

  void PassLabel() {
    m_rest.remove_prefix(std::min(m_rest.find(m_labelEnd), m_rest.size()));
    m_rest.remove_prefix(!m_rest.empty());
    ++m_out.GetReport().texts;
  }

  // Each pen has shapes of its own, as one pen may draw what another one, or a knife, cuts. They have no fill, so that
  // none hides what another has drawn.
  void ChoosePen() {
    const std::vector<double> numbers = TakeNumbers();
    const double pen = numbers.empty() ? 0 : numbers[0];
    if (pen == 0 || pen == m_chosen) return;  // 0 puts the pen away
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
    MovePen();
  }

  void BeginMoves(bool areRelative) {
    m_isRelative = areRelative;
    MovePen();
  }

  void MovePen() {
    const std::vector<double> numbers = TakeNumbers();
    for (std::size_t i = 0; i + 1 < numbers.size(); i += 2)
      MoveTo(Point{numbers[i], numbers[i + 1]} + (m_isRelative ? m_pen : Point{}));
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

  // An arc from the pen through a point to another one.
  void DrawArcThrough(bool isRelative) {
    const std::vector<double> numbers = TakeNumbers();
    if (numbers.size() < 4) return;
    const Point from = isRelative ? m_pen : Point{}, middle = Point{numbers[0], numbers[1]} + from - m_pen,
                end = Point{numbers[2], numbers[3]} + from - m_pen;
    if (end == Point{}) return Turn(m_pen + middle * 0.5, 360);
    const double side = 2 * ZR_Cross(middle, end);  // above 0: the arc turns to the left
    if (side == 0) return MoveTo(m_pen + end);
    // The center is as far from the pen, which is at 0,0 here, as from the other two points.
    const double a = ZR_Dot(middle, middle), b = ZR_Dot(end, end);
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

  // A rectangle from the pen, which comes back, to the opposite corner.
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

  // "PE" packs points into letters. Some letters are marks, which say what the next number or point is. A pen's number
  // is passed over.
  void DrawPacked() {
    const std::string_view bytes = m_rest.substr(0, m_rest.find(';'));
    m_rest.remove_prefix(bytes.size());
    PackedNumber number;
    double fraction = 1;
    std::vector<double> pair;
    bool isUp = false, isAbsolute = false, isPen = false, isFraction = false;
    for (const std::uint8_t byte : bytes) {
      if (byte == '7') number.UseSevenBits();
      if (byte == ':') isPen = true;
      if (byte == '>') isFraction = true;
      if (byte == '<') isUp = true;
      if (byte == '=') isAbsolute = true;
      const std::optional<double> value = number.Add(byte);
      if (!value) continue;
      if (isPen) {
        isPen = false;
      } else if (isFraction) {
        isFraction = false;
        fraction = std::exp2(-std::clamp(*value, -30., 30.));
      } else {
        pair.push_back(*value * fraction);
      }
      if (pair.size() < 2) continue;
      m_isDown = !isUp;
      MoveTo(Point{pair[0], pair[1]} + (isAbsolute ? Point{} : m_pen));
      isUp = isAbsolute = false;
      pair.clear();
    }
  }

  // A circle around the pen, which comes back to the middle.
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

  // Draws an arc around the center, in straight steps.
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

  // Sections of a plot ("TB") are laid side by side.
  void BeginSection() {
    constexpr double kGap = 100 / kUnitsPerStep;
    const std::vector<double> numbers = TakeNumbers();  // the third one is how far the section lies from the last
    if (m_sections++ > 0) m_offset += (numbers.size() > 2 ? numbers[2] : 0) + kGap;
  }

  // A group for each tool ("TC"). What was drawn before the first one belongs to it.
  void BeginTool(std::string_view name) {
    constexpr std::size_t kLongestName = 95;
    if (std::exchange(m_hasTool, true)) {
      EndShape();
      m_out.EndGroup();
    }
    m_out.BeginGroup(ZR_FromWindowsText(name.substr(0, kLongestName)));
  }

  void EndShape() {
    constexpr Point kDot{4, 0};  // a tenth of a millimetre: a line without length is neither seen nor cut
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
  std::vector<double> m_scale, m_corners;     // the numbers of the commands SC and IP, as the file has them
  Point m_unit{1, 1}, m_origin{};             // the size of a unit, and the place of 0,0, in the plotter's steps
  Point m_pen{};                              // in units
  double m_offset = 0;                        // steps: of the present section to the right
  double m_chosen = 1;                        // the number of the pen
  int m_sections = 0;
  bool m_isDown = false, m_isRelative = false;
  bool m_isUnused = false;  // the pen has come down, and drawn nothing since
  char m_labelEnd = kUsualLabelEnd;
  bool m_isDrawing = false;  // the pen has drawn since it came down
  bool m_hasTool = false;    // the group of a tool is open
  bool m_hasPens = false;    // more than one pen has drawn
};

}  // namespace

ObjectPtr ZR_ReadPlt(std::string_view file, CZR_VyrnObjectImporter& importer) {
  ShapeBuilder out(importer, ObjectKind::Group, CZR_Matrix::Scaling(kUnitsPerStep, -kUnitsPerStep));
  PltReader(file, out).Read();
  ObjectPtr object = ZR_UnwrapLoneMember(out.Finish());
  if (object) object->SetPosition(0, 0);
  return object;
}
