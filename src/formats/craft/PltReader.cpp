// Plot files for cutting plotters: the strokes of the pen, a shape a page, a group a tool.
#include <charconv>

#include "document/objects/VyrnObject.h"
#include "formats/craft/Readers.h"
#include "formats/craft/ShapeBuilder.h"
#include "geometry/PageUnits.h"
#include "pathops/PlainShapes.h"

namespace {

constexpr double kUnitsPerStep = kUnitsPerInch / 1016;
constexpr std::string_view kSeparators = " ;\t\r\n";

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
    const bool isShort = command.size() == 1;  // then a digit follows
    if (!m_rest.starts_with(command) || (isShort && (m_rest.size() < 2 || !ZR_IsDigits(m_rest.substr(1, 1)))))
      return false;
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
    if (Take("PU") || Take("U")) return MovePen(false);
    if (Take("PD") || Take("D")) return MovePen(true);
    if (Take("TB")) return BeginSection();
    const std::string_view word = m_rest.substr(0, m_rest.find_first_of(kSeparators));
    m_rest.remove_prefix(word.size());
    if (word.starts_with("PG")) EndShape();
    if (word.starts_with("TC")) BeginTool(word);
  }

  void MovePen(bool isDown) {
    const std::vector<double> numbers = TakeNumbers();
    for (std::size_t i = 0; i + 1 < numbers.size(); i += 2) {
      const Point to{numbers[i], numbers[i + 1]}, offset{m_offset, 0};
      if (isDown && !m_isDrawing) m_strokes.push_back({m_pen + offset});
      if (isDown) m_strokes.back().push_back(to + offset);
      m_pen = to;
      m_isDrawing = isDown;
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
    for (const std::vector<Point>& stroke : std::exchange(m_strokes, {}))
      m_out.AddPolyline(stroke, PathEnd::CloseIfMeeting);
    m_out.EndShape();
    m_isDrawing = false;
  }

  std::string_view m_rest;
  ShapeBuilder& m_out;
  std::vector<std::vector<Point>> m_strokes;  // of the shape to come
  Point m_pen{};
  double m_offset = 0;
  int m_sections = 0;
  bool m_isDrawing = false, m_hasTool = false;
};

}  // namespace

ObjectPtr ZR_ReadPlt(std::string_view file, CZR_VyrnObjectImporter& importer) {
  ShapeBuilder out(importer, ObjectKind::Group, CZR_Matrix::Stretching(kUnitsPerStep, -kUnitsPerStep));
  PltReader(file, out).Read();
  ObjectPtr object = ZR_UnwrapLoneMember(out.Finish());
  if (object) object->SetPosition(0, 0);
  return object;
}
