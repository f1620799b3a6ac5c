// Drawings of Funtime: an archive of tagged objects, whose classes are named where they first occur. Inches, y upward.
#include "document/objects/Copies.h"
#include "document/objects/ObjectShaping.h"
#include "formats/craft/Readers.h"
#include "formats/craft/RecordReader.h"
#include "geometry/Arc.h"
#include "geometry/PageUnits.h"
#include "raster/Picture.h"
#include "text/VyrnObjectGlyph.h"

namespace {

// The order counts: a value serves as index into kClassNames, into the table of readers in
// ReadObjects and into m_schemas.
enum Kind { kPicture, kPath, kCircle, kEllipse, kBitmap, kDrillMark, kTextLine };
constexpr std::array<std::string_view, 7> kClassNames{"EPicture", "EPath",        "ECircle",  "EEllipse",
                                                      "EBitmap",  "CPointDrille", "ETextLine"};

// For each version of the format, how many 32-bit values to skip at which places.
struct Schema {
  struct AroundStyle {
    int before, after;
  };
  int number;
  int beforeBounds, afterDrillMark;
  AroundStyle path, circle, ellipse;
};
constexpr int kOldest = 100, kNewest = 108;
// ReadTag wants an exact match, so a version between the rows, such as 105, ends the reading and
// does not take the nearest row.
constexpr Schema kSchemas[] = {{kOldest, 5, 0, {5, 2}, {5, 1}, {5, 1}},
                               {104, 6, 5, {5, 23}, {6, 21}, {5, 21}},
                               {107, 6, 5, {6, 23}, {6, 21}, {6, 22}},
                               {kNewest, 6, 5, {6, 23}, {6, 21}, {6, 22}}};

constexpr int kPatternKind = 5;  // of a fill

struct Fill {
  int kind = 0;  // only patterns are told from colours
  CZR_Color color{};
  std::optional<CZR_Image> pattern{};  // an empty image: the pattern cannot be shown
};

class WpcReader : RecordReader {
 public:
  WpcReader(std::string_view file, ShapeBuilder& out) : RecordReader(file, out) {}

  void Read() {
    SkipHeader();
    ReadObjects(m_in.ReadUInt16());
    // With fewer bytes than this after the last object, the file was cut off. That is noted in the
    // report, not passed to Fail.
    constexpr std::size_t kTrailerBytes = 8;
    if (GoesOn() && m_in.GetRemaining() < kTrailerBytes) m_out.GetReport().problem = Text::kFileDamaged;
  }

 private:
  // The header has texts of any length and a list, so it must be read to find its end.
  void SkipHeader() {
    SkipInts(2), m_in.ReadString8(), SkipInts(1);
    SkipInts(1), SkipDoubles(2), SkipBytes(1), SkipInts(1);
    const long entries = 1L - m_in.ReadInt32();  // 1 says that there are none, 0 one, -1 two
    SkipInts(1);
    // An entry takes 22 bytes at least: 8 + 4 + 8 for its numbers and one for the length of each
    // of its two texts.
    for (std::size_t left = m_out.CheckCount(m_in, entries, 22); left > 0; --left)
      SkipDoubles(1), SkipInts(1), m_in.ReadString8(), m_in.ReadString8(), SkipDoubles(1);
    SkipBytes(1), SkipDoubles(1), m_in.ReadString8(), m_in.ReadString8(), SkipBytes(5), m_in.ReadString8();
    SkipInts(7), SkipBytes(3);
  }

  // Braces evaluate from left to right, so x is read before y. As arguments in parentheses, the
  // two reads could change places.
  Point ReadPoint() { return {m_in.ReadDouble(), m_in.ReadDouble()}; }

  // Reads the tag before an object, which tells its class. The first object of a class brings the class's name and
  // version; later ones only refer to it by a number. Classes and objects are numbered in one sequence.
  std::optional<Kind> ReadTag() {
    constexpr int kNewClass = 0xFFFF, kIndexBits = 0x7FFF;
    const int tag = m_in.ReadUInt16();
    // Counted for each tag, even one that is not understood, as the numbers of later classes
    // depend on it.
    ++m_objects;
    if (tag != kNewClass) {
      const auto known = m_classes.find(tag & kIndexBits);
      return known == m_classes.end() ? std::nullopt : std::optional(known->second);
    }
    const Schema* const schema = std::ranges::find(kSchemas, m_in.ReadUInt16(), &Schema::number);
    const auto name = std::ranges::find(kClassNames, std::string_view(m_in.ReadString16()));
    // The length of an unknown object cannot be told, so nothing after it could be found. The
    // caller ends the reading.
    if (schema == std::end(kSchemas) || name == kClassNames.end()) return {};
    const auto kind = Kind(name - kClassNames.begin());
    // A class takes the number just before that of its first object. The first object of a file
    // gives 0 + 1 = 1 to its class and is itself 2; if the next one brings a new class, that gets
    // 1 + 2 = 3. A later tag 0x8001 then means class 1. If a name comes again, its schema is
    // replaced, but no new number is given.
    if (!std::exchange(m_schemas[kind], schema)) m_classes.emplace(m_classes.size() + m_objects, kind);
    return kind;
  }

  // Pictures call this again for their members. The numbering lives in the reader and not in the
  // call, so it runs on through all levels, and a picture is counted before what it holds.
  void ReadObjects(long count) {
    using ReadObject = void (WpcReader::*)(const Schema&);
    constexpr ReadObject kByKind[] = {&WpcReader::ReadPicture, &WpcReader::ReadPath,   &WpcReader::ReadCircle,
                                      &WpcReader::ReadEllipse, &WpcReader::ReadBitmap, &WpcReader::ReadDrillMark,
                                      &WpcReader::ReadTextLine};
    for (; count > 0 && GoesOn(); --count) {
      const std::optional<Kind> kind = ReadTag();
      if (!kind) return m_out.Fail();
      (this->*kByKind[*kind])(*m_schemas[*kind]);
    }
  }

  // The corners are passed on in the order of the file. ReadPicture, ReadPath and ReadTextLine
  // call this only to get past the bytes.
  CZR_DoubleRect ReadBounds(const Schema& schema) {
    SkipInts(schema.beforeBounds), SkipBytes(1);
    const Point first = ReadPoint(), second = ReadPoint();
    SkipBytes(1);
    return {first.x, first.y, second.x, second.y};
  }

  Fill ReadStyle(Schema::AroundStyle around) {
    SkipInts(around.before);
    // Again the braces fix the order: the kind comes before the color.
    Fill fill{m_in.ReadInt32(), CZR_Color(m_in.ReadUInt32())};
    SkipInts(1);
    if (m_in.ReadInt32() != 0) {
      SkipInts(2), SkipBytes(16L * m_in.ReadUInt16()), SkipInts(1);
      const int kind = m_in.ReadInt32();
      SkipInts(1);
      // This kind belongs to the optional block and is another number than fill.kind. It decides
      // whether pixels follow in the file, while fill.kind decides in SetFill whether the color is
      // shown.
      if (kind == kPatternKind) fill.pattern = ReadPattern();
    }
    SkipInts(around.after);
    return fill;
  }

  // The rows are read even if the depth is not 24 bits, as the rest of the object comes after
  // them. Such a pattern gives an empty image, for which SetFill passes on a null picture.
  CZR_Image ReadPattern() {
    SkipInts(3);
    const long width = m_in.ReadInt32(), height = m_in.ReadInt32(), bits = m_in.ReadInt32();
    SkipInts(3);
    Bytes pixels;
    for (std::size_t left = m_out.CheckCount(m_in, height, 2); left > 0; --left) {
      const Bytes row = m_in.ReadBytes(m_in.ReadUInt16() / 3 * 3);
      pixels.insert(pixels.end(), row.begin(), row.end());
    }
    const bool isSensible = GoesOn() && bits == 24 && width * height <= std::ssize(pixels);
    return isSensible ? ZR_FromWindowsPixels(pixels, width, height, 3, 3 * width) : CZR_Image();
  }

  void ReadPicture(const Schema& schema) {
    // Only pictures of the newest version end the reading; the other classes have a usable row for
    // it.
    if (schema.number == kNewest) return m_out.Fail();
    if (schema.number != kOldest)
      SkipInts(3), m_in.ReadString8(), SkipInts(2), SkipBytes(1), SkipInts(3), m_in.ReadString8();
    SkipInts(2);
    m_out.BeginGroup();
    // The members stand between the picture's head and its bounds, so the bounds can only be read
    // after them. EndGroup follows even when a member failed, which keeps the groups paired.
    ReadObjects(m_in.ReadInt32());
    m_out.EndGroup();
    ReadBounds(schema);
  }

  void ReadPath(const Schema& schema) {
    enum Command { kMove, kLine, kCurve, kArc };
    ReadBounds(schema);
    const Fill fill = ReadStyle(schema.path);
    // All commands come first and then all points, with no link between them but their order. A
    // move, a line and a curve use up 1 + 1 + 3 = 5 points.
    std::vector<std::uint32_t> commands(ReadCount(4));
    for (std::uint32_t& command : commands) command = m_in.ReadUInt32();
    std::vector<Point> points(ReadCount(16));
    for (Point& point : points) point = ReadPoint();

    CZR_VyrnObject& shape = m_out.BeginShape();
    std::span<const Point> rest = points;
    for (const std::uint32_t command : commands) {
      const std::size_t taken = command < kCurve ? 1 : 3;
      // Checked before any point is touched, as the file may name more commands than its points
      // can serve.
      if (command > kArc || rest.size() < taken) return m_out.Fail();
      if (command == kMove) m_out.MoveTo(rest[0]);
      if (command == kLine) m_out.LineTo(rest[0]);
      if (command == kCurve) m_out.CurveTo(rest[0], rest[1], rest[2]);
      // Of an arc: the center, a pair whose first number is 0 or 1 for the way round, and the end.
      if (command == kArc) ArcTo(ZR_Distance(m_out.GetPen(), rest[0]), rest[1].x <= 0.5, rest[2]);
      rest = rest.subspan(taken);
    }
    m_out.EndShape();
    SetFill(shape, fill);
  }

  // The pen must still stand at the start of the arc, since the file gives only its center and
  // end.
  void ArcTo(double radius, bool isRising, Point to) {
    m_out.AddCurves(ZR_ArcToCubics({.from = m_out.GetPen(), .to = to, .radii = {radius, radius}, .rising = isRising}));
  }

  void SetFill(CZR_VyrnObject& shape, const Fill& fill) {
    shape.SetFillColor(fill.color);
    // The color gives way to the pattern. If no pattern was read, the shape stays without a fill.
    if (fill.kind == kPatternKind) shape.SetFillType(FillType::None);
    if (!fill.pattern) return;
    const PicturePtr picture = fill.pattern->IsEmpty() ? nullptr : Picture::FromImage(*fill.pattern);
    if (!ZR_FillWithPattern(shape, picture, 1, {})) ++m_out.GetReport().others;
  }

  // Reads what circles and ellipses share and begins the shape, so that the callers only add the
  // outline. They hand in `around`, as the two can differ: in version 107, 21 values follow the
  // style of a circle and 22 that of an ellipse.
  CZR_DoubleRect ReadRound(const Schema& schema, Schema::AroundStyle around) {
    const CZR_DoubleRect box = ReadBounds(schema);
    ReadStyle(around), SkipInts(1), SkipDoubles(4);
    m_out.BeginShape();
    return box;
  }

  void ReadCircle(const Schema& schema) {
    const CZR_DoubleRect box = ReadRound(schema, schema.circle);
    // Only the width counts: a box from 1 to 3 gives a radius of 1, whatever its height.
    m_out.AddEllipse(box.Center(), Point{box.Width(), box.Width()} * 0.5);
  }

  void ReadEllipse(const Schema& schema) {
    const CZR_DoubleRect box = ReadRound(schema, schema.ellipse);
    m_out.AddEllipse(box.Center(), Point{box.Width(), box.Height()} * 0.5);
  }

  void ReadDrillMark(const Schema& schema) {
    const auto [left, top, right, bottom] = ReadBounds(schema);
    SkipInts(schema.afterDrillMark);
    m_out.BeginShape();
    // One shape of three paths: the box and its two diagonals.
    m_out.AddPolyline({{{left, top}, {right, top}, {right, bottom}, {left, bottom}}}, PathEnd::Close);
    m_out.AddPolyline({{Point{left, top}, Point{right, bottom}}}, PathEnd::Open);
    m_out.AddPolyline({{Point{right, top}, Point{left, bottom}}}, PathEnd::Open);
  }

  // Three bytes a pixel, whatever depth it names. Nothing is known of how compressed ones are packed.
  void ReadBitmap(const Schema& schema) {
    SkipBytes(1), SkipInts(2), m_in.ReadString8(), SkipBytes(1), SkipInts(24);
    const long width = m_in.ReadInt32(), height = m_in.ReadInt32();
    SkipInts(7);
    const bool isCompressed = m_in.ReadInt32() != 0;
    SkipInts(2);
    CZR_Image image;
    if (isCompressed) {
      SkipInts(1), SkipBytes(m_in.ReadInt32());
    } else if (const std::size_t pixels = m_out.CheckCount(m_in, width * height, 3)) {
      image = ZR_FromWindowsPixels(m_in.ReadBytes(3 * pixels), width, height, 3, 3 * width);
    }
    // Here the bounds come last. They are read as an argument of AddPicture, so their bytes are
    // used up even if the image is empty.
    SkipInts(2);
    // ZR_ReadWpc flips the whole drawing in the end. Flipped twice, the picture stands upright.
    if (CZR_VyrnObject* const picture = m_out.AddPicture(image, ReadBounds(schema))) ZR_FlipVertical(*picture);
  }

  void SkipFont() {
    SkipInts(8);
    while (m_in.ReadUInt8() != 0) continue;
    SkipBytes(1), SkipInts(6);
  }

  void ReadTextLine(const Schema& schema) {
    ReadBounds(schema), ReadStyle(schema.path), SkipInts(10), SkipBytes(1), SkipFont();
    m_out.BeginGroup();
    bool isWhole = true;
    // `&=` calls ReadLetter even after a letter was missing; `&&` would leave the remaining
    // letters unread and the reader in the wrong place. Letters have no tags, so they do not count
    // in m_objects.
    for (std::size_t left = ReadCount(1); left > 0 && GoesOn(); --left) isWhole &= ReadLetter();
    m_out.EndGroup();
    // Counted once for a line, however many of its letters are missing.
    if (!isWhole) ++m_out.GetReport().texts;
    SkipInts(10), m_in.ReadString8(), SkipInts(6), SkipBytes(1);
  }

  // Adds a letter as its outline, which fills the letter's box. Gives false when no such font is there, or it lacks the
  // letter.
  bool ReadLetter() {
    SkipInts(1), SkipFont();
    const CZR_String font = ZR_FromWindowsText(m_in.ReadString8());
    SkipInts(7), SkipBytes(1);
    const auto character = char16_t(m_in.ReadInt32());
    SkipInts(4);
    CZR_DoubleRect box;
    constexpr double kPerInch = 10000;
    // The sides are whole ten-thousandths of an inch, in the order of this list: 25000 is 2.5
    // inches.
    for (double* const side : {&box.left, &box.top, &box.right, &box.bottom}) *side = m_in.ReadInt32() / kPerInch;
    // The record is read to its end before anything is drawn, so the early return below leaves the
    // reader at the next letter.
    SkipInts(51), SkipDoubles(8), SkipInts(3);

    LetterStyle style;
    const LetterPtr letter =
        style.font.SetSystemFont(font) ? CZR_VyrnObjectGlyph::CreateFromText(character, style) : nullptr;
    // A letter without an outline, such as a space, adds nothing but counts as found. Only a null
    // one is reported as missing.
    if (!letter || letter->IsEmpty()) return letter != nullptr;
    ObjectPtr outline = ZR_CreateOutlineObject(*letter, RenderFlags::All);
    ZR_FlipVertical(*outline);  // as ZR_ReadWpc flips the whole drawing in the end
    m_out.Fit(m_out.Add(std::move(outline)), box);
    return true;
  }

  // Null until the class is first named. ReadObjects need not check, as ReadTag gives a kind only
  // once its entry is set.
  std::array<const Schema*, kClassNames.size()> m_schemas{};
  std::map<std::size_t, Kind> m_classes;
  std::size_t m_objects = 0;
};

}  // namespace

ObjectPtr ZR_ReadWpc(std::string_view file, CZR_VyrnObjectImporter& importer) {
  ShapeBuilder out(importer, ObjectKind::Group, CZR_Matrix::Scaling(kUnitsPerInch, kUnitsPerInch));
  WpcReader(file, out).Read();
  ObjectPtr group = out.Finish();
  if (!group) return nullptr;
  const CZR_DoubleRect box = group->GetBounds();
  // Mirrors the drawing within its own height and moves its left edge to 0. With left 2, top 1 and
  // bottom 5, y = 1 becomes 6 - 1 = 5, y = 5 becomes 1, and x = 2 becomes 0.
  group->ApplyMatrix(CZR_Matrix::Affine(1, 0, 0, -1, -box.left, box.top + box.bottom), TransformFlags::Bake);
  return group;
}
