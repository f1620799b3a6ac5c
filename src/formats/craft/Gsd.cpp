// Drawings of Graphtec's print-and-cut program: a stream of commands with typed arguments. Millimetres, y upward.
#include <deque>
#include <numbers>

#include "core/io/BitReaderLittleEndian.h"
#include "draw/Image.h"
#include "formats/craft/Readers.h"
#include "formats/craft/ShapeBuilder.h"
#include "geometry/Arc.h"
#include "geometry/BSpline.h"
#include "geometry/PageUnits.h"
#include "pathops/PlainShapes.h"
#include "text/Typing.h"

namespace {

constexpr std::string_view kMagic = "GRAPHTEC PRT&CUT";
constexpr long kHeaderBytes = 128;
constexpr double kMmPerInch = 25.4;

enum Group { kPage = 3, kShapes = 4, kPaint = 5, kEnd = 16 };
enum class Kind : long { Line, Polyline, Arc = 4, Spline, Text, Rect, Image, RoundedRect };
enum ShapeOp {
  kBeginShape = 0,
  kBeginRecord = 1,
  kStrokeColor = 4,
  kPoint = 10,
  kVertexCount = 11,
  kVertex = 12,
  kControlPoint = 14,
  kKnotCount = 17,
  kKnot = 18,
  kAngle = 20,
  kRatio = 21,
  kClosed = 22,
  kCellSize = 32,
  kLetters = 34,
  kFontName = 35,
  kEndText = 38,
  kImageSize = 48,
  kPixels = 50,
  kEndImage = 53,
};

// What the commands have said of a shape so far. Each kind of shape heeds its own commands.
struct Record {
  std::optional<Kind> kind{};
  std::vector<Point> points{};  // the second point of an arc is its radii
  long remaining = 0;           // vertices or knots
  bool isClosed = false;
  std::vector<double> angles{};
  double ratio = 1;
  BSpline spline{};
  Point size{};
  CZR_String letters{}, font{};
};

// Takes the first argument of a command. One that is missing counts as 0.
template <class T>
T Pop(std::deque<T>& queue) {
  if (queue.empty()) return 0;
  const T first = queue.front();
  queue.pop_front();
  return first;
}

class GsdReader {
 public:
  GsdReader(std::string_view file, ShapeBuilder& out) : m_in(file), m_out(out) {}

  // Each command has an operation, its group, and arguments. Gives false when the end mark is missing.
  bool Run() {
    constexpr int kPageSize = 3, kFillName = 5, kFillColor = 16;
    if (!m_in.Skip(kHeaderBytes)) return false;
    while (!m_out.HasStopped()) {
      const int op = m_in.ReadUInt8(), group = m_in.ReadUInt8();
      if (group == kEnd) return true;
      ReadArguments();
      if (m_in.Failed()) break;
      if (group == kShapes) HandleCommand(op);
      if (group == kPage && op == kPageSize) m_pageHeight = PopPair().y;
      if (group == kPaint && op == kFillName) m_in.ReadString8();  // which is no argument
      if (group == kPaint && op == kFillColor && m_out.GetShape()) m_out.GetShape()->SetFillColor(PopColor());
    }
    return false;
  }

 private:
  // Arguments are of one type, which comes first. Then follow their count and they themselves.
  void ReadArguments() {
    enum Type { kOneByte, kBytes, kWords, kIntegers, kReals, kText };
    m_integers.clear();
    m_reals.clear();
    const int type = m_in.ReadUInt8();
    if (type == kText) m_text = m_in.ReadString8();
    if (type >= kText) return;
    for (int count = type == kOneByte ? 1 : m_in.ReadUInt8(); count > 0; --count) {
      if (type == kReals) {
        m_reals.push_back(m_in.ReadDouble());
      } else {
        m_integers.push_back(type == kIntegers ? m_in.ReadInt32()
                             : type == kWords  ? m_in.ReadUInt16()
                                               : m_in.ReadUInt8());
      }
    }
  }

  CZR_Color PopColor() { return CZR_Color(unsigned(Pop(m_integers))); }
  Point PopPair() { return {Pop(m_reals), Pop(m_reals)}; }
  Point PopPoint() { return {Pop(m_reals), m_pageHeight - Pop(m_reals)}; }
  PathEnd GetEnd() const { return m_record.isClosed ? PathEnd::Close : PathEnd::CloseIfMeeting; }

  void HandleCommand(int op) {
    if (m_record.kind == Kind::Image) return HandleImage(op);
    if (op == kBeginRecord) m_record = {.kind = Kind(Pop(m_integers))};
    if (op == kBeginShape) {
      m_out.DropEmptyShape();
      m_out.BeginShape();
    }
    if (!m_record.kind) return;
    if (op == kStrokeColor && m_out.GetShape()) m_out.GetShape()->SetStrokeColor(PopColor());
    if (op == kClosed) m_record.isClosed = Pop(m_integers) != 0;
    std::vector<Point>& points = m_record.points;
    if (op == kPoint) points.push_back(m_record.kind == Kind::Arc && !points.empty() ? PopPair() : PopPoint());
    HandleByKind(op);
  }

  void HandleByKind(int op) {
    const std::vector<Point>& points = m_record.points;
    switch (*m_record.kind) {
      case Kind::Line:
        if (op == kPoint && points.size() >= 2) m_out.AddPolyline(std::span(points).last(2), PathEnd::CloseIfMeeting);
        return;
      case Kind::Rect:
      case Kind::RoundedRect:  // where the file keeps the radius is not known here
        if (op == kPoint && points.size() == 4) m_out.AddPolyline(points, PathEnd::Close);
        return;
      case Kind::Polyline:
        return HandlePolyline(op);
      case Kind::Arc:
        return HandleArc(op);
      case Kind::Spline:
        return HandleSpline(op);
      case Kind::Text:
        return HandleText(op);
      case Kind::Image:
        return;
    }
  }

  void HandlePolyline(int op) {
    if (op == kVertexCount) m_record.remaining = Pop(m_integers);
    if (op != kVertex) return;
    m_out.LineTo(PopPoint());
    if (--m_record.remaining == 0) m_out.EndPath(GetEnd());
  }

  // An open arc is a part of a circle, whatever its second radius.
  void HandleArc(int op) {
    constexpr double kTurn = 2 * std::numbers::pi;
    if (op == kAngle) m_record.angles.push_back(Pop(m_reals));
    if (op == kRatio) m_record.ratio = Pop(m_reals);
    if (op != kClosed || m_record.points.size() < 2) return;
    const Point center = m_record.points[0], radii = m_record.points[1];
    if (m_record.isClosed) return m_out.AddEllipse(center, {radii.x, (radii.y ? radii.y : radii.x) * m_record.ratio});
    if (m_record.angles.size() < 2) return;
    const double start = m_record.angles[0], end = m_record.angles[1];
    const double sweep = end < start ? kTurn - std::min(start - end, kTurn) : end - start;
    m_out.EndPath(PathEnd::CloseIfMeeting);
    // Angles count with y upward, but PopPoint has turned it over: so one radius is below 0.
    if (sweep > 1e-5) m_out.AddCurves(ZR_ArcToCubics({center, {radii.x, -radii.x}}, start, sweep));
    m_out.EndPath(PathEnd::Open);
  }

  void HandleSpline(int op) {
    BSpline& spline = m_record.spline;
    if (op == kControlPoint) spline.points.push_back(PopPoint());
    if (op == kKnotCount) m_record.remaining = Pop(m_integers);
    if (op != kKnot) return;
    spline.knots.push_back(Pop(m_reals));
    if (--m_record.remaining != 0) return;
    spline.knots.resize(std::min(spline.knots.size(), spline.points.size() + 4));  // a cubic one has no more
    const std::vector<Point> nodes = ZR_SplineToCubics(std::exchange(spline, {}));
    if (nodes.empty()) {
      ++m_out.GetReport().others;
      return;
    }
    m_out.MoveTo(nodes[0]);
    for (std::size_t i = 1; i < nodes.size(); i += 3) m_out.CurveTo(nodes[i], nodes[i + 1], nodes[i + 2]);
    m_out.EndPath(GetEnd());
  }

  void HandleText(int op) {
    if (op == kCellSize) m_record.size = PopPair();
    if (op == kLetters) m_record.letters = ZR_FromWindowsText(m_text);
    if (op == kFontName) m_record.font = ZR_FromWindowsText(m_text);
    if (op != kEndText) return;
    m_out.DropEmptyShape();
    CZR_VyrnTextStyle style;
    style.font.SetSystemFont(m_record.font);
    const bool isSensible = !m_record.points.empty() && style.Set(TextSetting::Size, m_record.size.y / kMmPerInch);
    ObjectPtr text = isSensible ? ZR_MakeText(m_record.letters, style, TextKind::Straight) : nullptr;
    if (!text) {
      ++m_out.GetReport().texts;
      return;
    }
    // A box without a size only moves the text.
    const Point corner = m_record.points[0] - Point{0, m_record.size.y};
    m_out.Fit(m_out.Add(std::move(text)), {corner.x, corner.y, corner.x, corner.y});
  }

  void HandleImage(int op) {
    if (op == kPoint) m_record.points = {PopPoint()};
    if (op == kImageSize) m_record.size = PopPair();
    if (op == kEndImage) m_record = {};
    if (op != kPixels) return;
    const long width = m_in.ReadInt32(), height = m_in.ReadInt32(), bits = m_in.ReadInt32();
    m_in.ReadUInt16();  // not used
    if (width < 1 || bits < 1) return m_out.Fail();
    const long rowBytes = (width * bits + 31) / 32 * 4;  // rows are filled up to four bytes
    const Bytes rows = m_in.ReadBytes(m_out.CheckCount(m_in, height, rowBytes) * rowBytes);
    const auto [left, bottom] = m_record.points.empty() ? Point{} : m_record.points[0];
    const bool hasColors = !rows.empty() && (bits == 24 || bits == 32);  // pictures with fewer bits lack their palette
    m_out.AddPicture(hasColors ? ZR_FromWindowsPixels(rows, width, height, bits / 8, rowBytes) : CZR_Image(),
                     {left, bottom - m_record.size.y, left + m_record.size.x, bottom});
  }

  CZR_BitReaderLittleEndian m_in;
  ShapeBuilder& m_out;
  std::deque<long> m_integers;
  std::deque<double> m_reals;
  CZR_String m_text;
  double m_pageHeight = 1;
  Record m_record;
};

}  // namespace

ObjectPtr ZR_ReadGsd(std::string_view file, CZR_VyrnObjectImporter& importer) {
  constexpr double kScale = kUnitsPerInch / kMmPerInch;
  ShapeBuilder out(importer, ObjectKind::Folder, CZR_Matrix::Scaling(kScale, kScale));
  if (!file.starts_with(kMagic)) out.Fail();
  if (!GsdReader(file, out).Run() && !out.HasStopped()) out.GetReport().problem = Text::kFileDamaged;
  out.DropEmptyShape();
  ObjectPtr folder = out.Finish();
  if (folder) CZR_VyrnObjectImporter::MergeNestedShapes(*folder);
  return ZR_UnwrapLoneMember(std::move(folder));
}
