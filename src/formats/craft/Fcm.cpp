// Cut files of ScanNCut machines: pieces of paths, and a small picture. All lengths are hundredths of a millimetre;
// points count from the centre of their piece.
#include <numeric>
#include <ranges>

#include "core/files/AtomicFile.h"
#include "core/io/BitStreamLittleEndian.h"
#include "core/text/Unicode.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/VyrnPageThumbnail.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "formats/craft/CutOutlines.h"
#include "formats/craft/Readers.h"
#include "formats/craft/RecordReader.h"
#include "formats/craft/Writers.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "pathops/Inputs.h"
#include "raster/codecs/ImageFormats.h"

namespace {

constexpr double kStepsPerUnit = 2540 / kUnitsPerInch;  // hundredths of a millimetre
const CZR_Matrix kToUnits = CZR_Matrix::Scaling(1 / kStepsPerUnit, 1 / kStepsPerUnit);
enum PathFlags : unsigned { kIsOpen = 1, kIsCut = 2, kIsDrawn = 4, kIsCircle = 0x10 };
constexpr unsigned kIsCutAroundPrint = kIsCut | kIsDrawn;  // no pen draws it
enum GroupType : unsigned { kLines, kCurves };

class FcmReader : RecordReader {
 public:
  FcmReader(std::string_view file, ShapeBuilder& out) : RecordReader(file, out) {}

  void Read() {
    const CZR_String magic = m_in.ReadChars(4);
    if (magic != "#FCM" && magic != "#VCM") return m_out.Fail();
    SkipInts(5);  // the version, a number, the size of what follows, and the design's short name
    for (int i = 0; i < 3; ++i) SkipBytes(2L * m_in.ReadUInt8());  // the names of design and author, the copyright
    SkipBytes(2), SkipBytes(m_in.ReadInt32());                     // the picture's size, the picture
    SkipInts(2), SkipBytes(m_in.ReadInt32());                      // the mat, and the marks of a printed sheet
    const long pieces = long(ReadCount(4));
    SkipInts(1 + pieces), SkipBytes(2L * m_in.ReadInt32());  // where the pieces lie, and their numbers
    for (long i = 0; i < pieces && GoesOn(); ++i) ReadPiece();
    GoesOn();
  }

 private:
  Point ReadPoint() { return {double(m_in.ReadInt32()), double(m_in.ReadInt32())}; }

  void ReadPiece() {
    SkipInts(5);  // among them the piece's size
    std::array<double, 6> map{};
    for (double& number : map) number = m_in.ReadFloat();
    const auto [a, b, c, d, x, y] = map;
    const bool isFlat = a * d == b * c;
    const CZR_Matrix placed = isFlat ? CZR_Matrix::Translation(x, y) : CZR_Matrix::Affine(a, b, c, d, x, y);
    m_out.SetMatrix(CZR_Matrix::Multiply(placed, kToUnits));
    SkipInts(5);  // the last one is the piece's name
    m_isDrawn = false;
    m_out.BeginGroup();
    m_out.BeginShape();
    for (std::size_t left = ReadCount(24); left > 0 && GoesOn(); --left) ReadPath();
    m_out.EndGroup();
  }

  // A path is closed if its ends meet.
  void ReadPath() {
    SkipInts(2);  // the first one is the size of the record
    const unsigned flags = m_in.ReadUInt32();
    const long groups = m_in.ReadInt32(), circles = m_in.ReadInt32();
    const double radius = m_in.ReadInt32();
    SetDrawn((flags & (kIsCut | kIsDrawn)) == kIsDrawn);
    if (flags & kIsCircle) {
      for (std::size_t left = m_out.CheckCount(m_in, circles, 8); left > 0; --left)
        m_out.AddEllipse(ReadPoint(), {radius, radius});
      return;
    }
    m_out.MoveTo(ReadPoint());
    for (std::size_t left = m_out.CheckCount(m_in, groups, 8); left > 0 && GoesOn(); --left) ReadGroup();
  }

  // Begins a new shape where the piece changes between the knife and the pen.
  void SetDrawn(bool isDrawn) {
    if (std::exchange(m_isDrawn, isDrawn) != isDrawn) {
      m_out.DropEmptyShape();
      m_out.BeginShape();
    }
    if (isDrawn) ZR_SetDraw(*m_out.GetShape());
  }

  void ReadGroup() {
    const unsigned type = m_in.ReadUInt32();
    if (type > kCurves) return m_out.Fail();
    for (std::size_t left = ReadCount(type == kCurves ? 24 : 8); left > 0; --left) {
      if (type == kLines) {
        m_out.LineTo(ReadPoint());
      } else {
        const Point points[] = {ReadPoint(), ReadPoint(), ReadPoint()};
        m_out.CurveTo(points[0], points[1], points[2]);
      }
    }
  }

  bool m_isDrawn = false;
};

// A piece that is one shape needs no group.
void OpenSmallGroups(CZR_VyrnObject& design) {
  std::vector<ObjectPtr> pieces = design.RemoveAllChildren(Leaving::InPlace);
  for (ObjectPtr& piece : pieces) {
    if (piece->GetChildren().size() == 1) piece = piece->RemoveChild(*piece->GetChild(0));
  }
  design.AddChildren(std::move(pieces));
}

bool IsDrawn(const CZR_VyrnObject* shape) { return shape->GetCutDrawType().value == CutDrawType::Draw; }

// Whether a piece hides another one. Most machines write the sheet last, which then lies on all that is cut out of it.
bool CoverEachOther(ObjectSpan pieces) {
  constexpr int kMostSheets = 100;  // only the largest pieces are looked at, as there may be very many
  std::vector<std::size_t> largestFirst(pieces.size());
  std::iota(largestFirst.begin(), largestFirst.end(), 0);
  std::ranges::stable_sort(largestFirst, std::greater(), [&](std::size_t i) {
    return pieces[i]->GetBounds().Width() * pieces[i]->GetBounds().Height();
  });
  return std::ranges::any_of(largestFirst | std::views::take(kMostSheets), [&](std::size_t sheet) {
    const CZR_VyrnPathList& area = pieces[sheet]->GetPathList();
    return std::ranges::any_of(pieces.first(sheet), [&](const CZR_VyrnObject* behind) {
      const Point middle = behind->GetBounds().Center();
      return pieces[sheet]->GetBounds().Contains(behind->GetBounds()) && area.HitTest(middle, 0);
    });
  });
}

// Shapes that are cut have a fill, which can hide drawn lines and other pieces behind them. Then all shapes get a line
// in place of the fill. Their order stays: the pen must come first, as nothing can be drawn on a loose piece.
void ShowLines(const ObjectList& shapes) {
  if (std::ranges::none_of(shapes, IsDrawn) && !CoverEachOther(shapes)) return;
  for (CZR_VyrnObject* const shape : shapes) {
    shape->SetFillType(FillType::None);
    shape->SetStrokeType(StrokeType::Color);
    shape->SetStrokeColor(IsDrawn(shape) ? CZR_Color() : shape->GetOwn(Attributes::FillColor));
  }
}

class Stream : public CZR_BitStreamLittleEndian {
 public:
  template <class... Numbers>
  void WriteInts(Numbers... numbers) {
    (WriteUInt32(std::uint32_t(numbers)), ...);
  }
  std::string_view GetText() { return ZR_AsText(GetByteVector()); }
  void WriteWithSize(std::string_view bytes) {
    WriteInts(bytes.size());
    WriteBytes(bytes);
  }
};

class PieceWriter {
 public:
  PieceWriter(ObjectSpan objects, const CZR_Matrix& toMat)
      : m_toMat(toMat), m_box(ZR_MapBox(toMat, ZR_BoundsOfPaths(ZR_GetCutOutlines(objects)))) {
    for (CZR_VyrnObject* const object : objects) {
      for (const CutPath& outline : ZR_GetCutOutlines({&object, 1})) Add(*object, *outline.path);
    }
  }

  // Numbers count from 1. All plain numbers here are the same in each file.
  void WriteTo(Stream& out, std::size_t number) {
    constexpr double kRounding = 1e-6;  // so that a whole number stays one when it is cut off
    const Point center = m_box.Center() * kStepsPerUnit;
    out.WriteInts(0, 0, m_box.Width() * kStepsPerUnit + kRounding, m_box.Height() * kStepsPerUnit + kRounding, 1);
    for (const double cell : {1.0, 0.0, 0.0, 1.0, center.x, center.y}) out.WriteFloat(float(cell));  // a matrix
    out.WriteInts(0, 0, 4, 4);
    out.WriteUInt8(1);
    // The piece's name: A01 to A99, then B00 and so on.
    out.WriteUInt8(std::uint8_t('A' + number / 100));
    out.WriteBytes(ZR_FormatText("%02d", number % 100));
    out.WriteInts(m_count);
    out.WriteBytes(m_paths.GetText());
  }

 private:
  struct Group {
    GroupType type;
    std::vector<Point> points{};
  };

  void Add(const CZR_VyrnObject& object, const CZR_VyrnPath& path) {
    const CutDrawType type = object.GetOwn(Attributes::CutDrawType);
    const unsigned use = type == CutDrawType::Draw          ? kIsDrawn
                         : type == CutDrawType::PrintCutCut ? kIsCutAroundPrint
                                                            : kIsCut;
    const unsigned flags = path.IsClosed() ? use : use | kIsOpen;
    if (ZR_GetEffectLook(object) == EffectLook::Stones) return AddCircle(flags, path.GetCurveBounds());
    if (path.pierce) {  // each hole is a line without a length
      for (const CZR_VyrnPathPoint* hole : path.GetPoints())
        AddPath(flags, hole->position, {{kLines, {hole->position}}});
      return;
    }
    std::vector<Group> groups;
    for (const PathSegment& segment : path.GetSegments()) {
      const GroupType kind = segment.IsCurve() ? kCurves : kLines;
      if (groups.empty() || groups.back().type != kind) groups.push_back({kind});
      for (const CZR_VyrnPathPoint* node : {segment.control1, segment.control2, segment.end}) {
        if (node) groups.back().points.push_back(node->position);
      }
    }
    AddPath(flags, path.GetFirstPoint()->position, groups);
  }

  void AddCircle(unsigned flags, const CZR_DoubleRect& box) {
    Stream record;
    constexpr int kGroups = 0, kCircles = 1;
    record.WriteInts(4, flags | kIsCircle, kGroups, kCircles, std::lround(box.Width() / 2 * kStepsPerUnit));
    WritePoint(record, box.Center());
    AddRecord(record);
  }

  void AddPath(unsigned flags, Point start, const std::vector<Group>& groups) {
    constexpr unsigned kClosedMark = 63 << 24;  // where a circle has its radius
    constexpr int kCircles = 0;
    Stream record;
    record.WriteInts(4, flags, groups.size(), kCircles, flags & kIsOpen ? 0 : kClosedMark);
    WritePoint(record, start);
    for (const auto& [type, points] : groups) {
      record.WriteInts(type, points.size() / (type == kCurves ? 3 : 1));
      for (const Point point : points) WritePoint(record, point);
    }
    AddRecord(record);
  }

  void WritePoint(Stream& record, Point point) const {
    const Point steps = (m_toMat.TransformPoint(point) - m_box.Center()) * kStepsPerUnit;
    record.WriteInts(std::lround(steps.x), std::lround(steps.y));
  }

  void AddRecord(Stream& record) {
    m_paths.WriteWithSize(record.GetText());
    ++m_count;
  }

  CZR_Matrix m_toMat;
  CZR_DoubleRect m_box;
  Stream m_paths;
  std::size_t m_count = 0;
};

std::optional<Bytes> MakePreview(const CZR_VyrnObject& design, bool isTurned) {
  constexpr long kWidth = 92, kHeight = 100;
  CZR_DrawContext context;
  if (!context.CreateSurface(isTurned ? kHeight : kWidth, isTurned ? kWidth : kHeight, SurfaceKind::Rgb)) return {};
  CZR_VyrnPageThumbnail{.hasFrame = false, .margin = 21, .objectColor = CZR_Color()}.Draw(&design, context);
  CZR_Image picture = context.CreateImage();
  if (isTurned) picture.Rotate(90);
  return ZR_EncodeImage(picture, ImageFormat::MonoBmp);
}

// Numbers and letters that stand here without a name are the same in every file.
void WriteHeader(Stream& out, const CZR_String& name, const Bytes& preview) {
  constexpr std::size_t kShortName = 8, kLongestName = 255;
  const std::u16string letters = ZR_Utf8ToUtf16(name).substr(0, kLongestName);
  Stream block;
  block.WriteBytes((name + std::string(kShortName, '\0')).substr(0, kShortName));
  block.WriteUInt8(std::uint8_t(letters.size()));
  for (const char16_t letter : letters) block.WriteUInt16(letter);
  // An author and a copyright of one blank each, and two bytes for the picture's size.
  for (const std::uint16_t pair : {0x2001, 0x0100, 0x0020, 0x0303}) block.WriteUInt16(pair);
  block.WriteWithSize(ZR_AsText(preview));
  block.WriteBytes("1WEB");
  block.WriteInts(200);
  out.WriteBytes("#FCM0100");
  out.WriteInts(400000001);
  out.WriteWithSize(block.GetText());
}

constexpr double kLongFrom = 12.01;  // inches: there are two mats, of 12 x 12 and 12 x 24

// `pieces`: the objects of each piece; pieces without an outline are left out. `mat`: in inches. A long mat that lies
// across is turned upright.
WriteResult WriteFcm(const CZR_Path& path, const CZR_VyrnObject& design, Point mat,
                     const std::vector<std::vector<CZR_VyrnObject*>>& pieces) {
  const bool isTurned = mat.x > kLongFrom && mat.x > mat.y;
  const CZR_Matrix toMat = isTurned ? CZR_Matrix::Affine(0, 1, -1, 0, mat.y * kUnitsPerInch, 0) : CZR_Matrix();
  const std::optional<Bytes> preview = MakePreview(design, isTurned);
  if (!preview) return WriteResult::kNotMade;
  Stream records;
  std::vector<std::size_t> ends;  // of the pieces' records
  for (const std::vector<CZR_VyrnObject*>& objects : pieces) {
    if (ZR_GetCutOutlines(objects).empty()) continue;
    PieceWriter(objects, toMat).WriteTo(records, ends.size() + 1);
    ends.push_back(records.GetSize());
  }
  Stream out;
  WriteHeader(out, ZR_ValidUtf8(path.GetStem()), *preview);
  const bool isLong = std::max(mat.y, isTurned ? mat.x : 0) > kLongFrom;
  // 16 bytes about the mat: its kind, width and length, and a number that is always 700.
  out.WriteInts(16, isLong ? 1 : 0, 29667, isLong ? 60360 : 29880, 700);
  // The list of pieces: their number, where the first one begins, and where each ends.
  constexpr int kFirstBegins = 0;
  out.WriteInts(ends.size(), kFirstBegins);
  for (const std::size_t end : ends) out.WriteInts(end);
  out.WriteInts(ends.size());
  for (std::size_t i = 0; i < ends.size(); ++i) out.WriteUInt16(std::uint16_t(i));
  out.WriteBytes(records.GetText());
  return ZR_WriteFile(path, out.GetText());
}

}  // namespace

ObjectPtr ZR_ReadFcm(std::string_view file, CZR_VyrnObjectImporter& importer) {
  ShapeBuilder out(importer, ObjectKind::Folder, kToUnits);
  FcmReader(file, out).Read();
  ObjectPtr design = out.Finish();
  if (!design) return design;
  // A design that was laid on no mat begins in the corner, give or take a millimetre.
  constexpr double kCorner = kUnitsPerInch / 25.4;
  importer.m_report.isOnMat = std::max(design->GetBounds().left, design->GetBounds().top) > kCorner;
  OpenSmallGroups(*design);
  ShowLines(ZR_GetLeaves(ZR_GetMembers(*design)));
  return design;
}

WriteResult ZR_WriteFcm(const CZR_VyrnPage& page, const CZR_Path& file, const ExportAnswers&) {
  const ObjectList tops = ZR_ListPieces(page.GetRoot());
  std::vector<std::vector<CZR_VyrnObject*>> pieces(tops.size());
  const CutDrawing drawing(page, CutDrawing::Pieces::Movable);
  // An object that is cut belongs to the last top that comes before it in the tree.
  for (CZR_VyrnObject* const object : drawing.GetObjects()) {
    const auto next = std::ranges::upper_bound(tops, object->GetTreeOrder(), {}, &CZR_VyrnObject::GetTreeOrder);
    pieces[next - tops.begin() - 1].push_back(object);
  }
  return WriteFcm(file, page.GetRoot(), page.GetDocument().GetMat().GetOrientedMatSize(), pieces);
}

bool ZR_WriteAsFcm(CZR_VyrnObject& object, const CZR_Path& file) {
  object.SetPosition(0, 0);
  std::vector<CZR_VyrnObject*> cuttable, seen;
  ZR_CollectCuttable(object, cuttable);
  CZR_VyrnOutputPrep prep;  // many drawings lie in a clip, which hides parts of them
  prep.PrependUnique(cuttable);
  prep.Process({.weld = false, .crop = false, .dash = false});
  prep.CollectPaths(seen);
  return !ZR_GetCutOutlines(seen).empty() && WriteFcm(file, object, {0, object.GetHeight()}, {seen});
}
