// Pages of layers of shapes, whose outlines are lists of typed points. Inches, y downward.
#include "formats/craft/VyrnObjectImporterMtc.h"

#include "core/text/Unicode.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObject.h"
#include "document/style/VyrnStrokePattern.h"
#include "formats/craft/RecordReader.h"
#include "geometry/PageUnits.h"
#include "raster/Picture.h"

namespace {

// What the header of a version has around its texts, in bytes that are of no use here.
struct HeaderLayout {
  int lastVersion;  // that has this header
  int beforeText;   // bytes
  bool hasText, hasTextures;
  int atEnd;         // bytes
  bool countsPages;  // else there is one
};
constexpr HeaderLayout kHeaders[] = {{2, 32, true, false, 0, false}, {3, 40, true, false, 8, false},
                                     {4, 44, true, false, 8, true},  {5, 144, false, false, 8, true},
                                     {6, 116, true, true, 8, true},  {255, 132, true, true, 8, true}};

class MtcReader : RecordReader {
 public:
  MtcReader(std::string_view file, ShapeBuilder& out) : RecordReader(file, out) {}

  // Gives the number of pages.
  long ReadHeader() {
    constexpr long kMostPages = 100, kNameBytes = 64;
    if (m_in.ReadChars(3) != "MTC") m_out.Fail();
    m_version = m_in.ReadUInt8();
    const HeaderLayout& layout = *std::ranges::lower_bound(kHeaders, m_version, {}, &HeaderLayout::lastVersion);
    if (m_version >= 7) SkipBytes(12), ReadText();
    SkipBytes(layout.beforeText);
    if (layout.hasText) ReadText(true), SkipInts(7);
    SkipBytes(kNameBytes);
    if (layout.hasTextures) {  // the shapes bring theirs again
      SkipInts(1);
      for (std::size_t left = ReadCount(8); left > 0 && GoesOn(); --left) ReadText(), SkipBytes(m_in.ReadInt32());
    }
    SkipBytes(layout.atEnd);
    const long pages = layout.countsPages ? m_in.ReadInt32() : 1;
    if (pages < 0 || pages > kMostPages) m_out.Fail();
    return GoesOn() ? pages : 0;
  }

  // Reads all pages, but draws only the wanted one: nothing says where a page begins, and the later ones show whether
  // the file is whole.
  void ReadPage(long wanted) {
    const long pages = ReadHeader();
    for (long page = 0; page < pages && GoesOn(); ++page) {
      m_isWanted = page == wanted;
      if (m_version == 0 || m_version >= 4) SkipInts(1), ReadText(), SkipInts(1);
      for (std::size_t left = ReadCount(20); left > 0 && GoesOn(); --left) {
        if (m_version == 1 || m_version == 2)
          ReadItem();
        else
          ReadLayer();
      }
    }
    GoesOn();
  }

 private:
  Point ReadPoint() { return {m_in.ReadFloat(), m_in.ReadFloat()}; }

  CZR_String ReadText(bool mayBeLong = false) {
    SkipBytes(3);
    long count = m_in.ReadUInt8();
    if (mayBeLong && count == 0xFF) count = m_in.ReadUInt16();
    std::u16string text(m_out.CheckCount(m_in, count, 2), 0);
    for (char16_t& unit : text) unit = m_in.ReadUInt16();
    // A name that cannot be converted is still one.
    const CZR_String converted = ZR_Utf16ToUtf8(text.c_str());
    return converted.empty() && !text.empty() ? "?" : converted;
  }

  // Versions 1 and 2 state the box of each shape, as it lies when it is turned, before its outline. Version 1 may have
  // several outlines in one box.
  void ReadItem() {
    SkipBytes(2);
    const Point corner = ReadPoint(), size = ReadPoint();
    SkipInts(8);
    const double angle = m_in.ReadFloat();
    SkipInts(1);
    const long number = m_in.ReadInt32();
    const std::size_t shapes = m_version == 1 ? m_out.CheckCount(m_in, number, 16) : 1;
    if (shapes > 1) m_out.BeginGroup();
    CZR_VyrnObject* item = ReadShapes(shapes);
    if (shapes > 1) item = m_out.EndGroup();
    if (!item) return;
    if (m_version == 2) {  // where version 1 has an angle, if any, is not known
      if (std::isfinite(angle))
        ZR_Rotate(*item, angle);
      else
        m_out.Fail();
    }
    m_out.Fit(*item, {corner.x, corner.y, corner.x + std::max(size.x, 0.0), corner.y + std::max(size.y, 0.0)});
  }

  void ReadLayer() {
    const bool isVisible = m_in.ReadInt32() != 0;
    SkipInts(1);
    const CZR_String name = ReadText();
    SkipInts(1);
    const std::size_t shapes = m_out.CheckCount(m_in, std::max(0, m_in.ReadInt32()), 4);
    const bool isGroup = m_isWanted && shapes > 0 && name != "Default Layer";
    if (isGroup) m_out.BeginGroup(name);
    ReadShapes(shapes);
    if (CZR_VyrnObject* const layer = isGroup ? m_out.EndGroup() : nullptr) layer->SetVisible(isVisible);
  }

  // Gives the last shape; none on pages that are not wanted.
  CZR_VyrnObject* ReadShapes(std::size_t count) {
    CZR_VyrnObject* shape = nullptr;
    for (; count > 0 && GoesOn(); --count) {
      CZR_String name;
      if (m_version >= 3) {
        name = ReadText();
        SkipInts(3);
      }
      const CZR_Color color(m_version == 0 ? 0 : m_in.ReadUInt32());
      SkipInts(m_version >= 3 ? 1 : m_version == 0 ? 0 : m_version + 1);
      if (m_isWanted) {
        shape = &m_out.BeginShape();
        shape->SetName(name);
        shape->SetFillColor(color);
      }
      ReadOutline();
      if (m_version >= 4) ReadTexture(shape);
      if (m_version >= 6) ReadDashes(shape);
    }
    return shape;
  }

  // Each point has a type. Only one of its higher bits counts, which closes a figure.
  void ReadOutline() {
    enum Type { kStart = 0, kLine = 1, kCurve = 3, kKindBits = 7, kCloses = 0x80 };
    const Bytes types = m_in.ReadBytes(ReadCount(9));  // the points follow, of 8 bytes each
    if (!m_isWanted) return SkipBytes(8 * std::ssize(types));
    for (std::size_t i = 0; i < types.size(); ++i) {
      const int kind = types[i] & kKindBits;
      const Point point = ReadPoint();
      if (kind == kStart) {
        m_out.MoveTo(point);
      } else if (kind == kLine) {
        m_out.LineTo(point);
      } else if (kind == kCurve && i + 2 < types.size()) {
        const Point control = ReadPoint();
        m_out.CurveTo(point, control, ReadPoint());
        i += 2;
      } else {
        return m_out.Fail();
      }
      if (types[i] & kCloses) m_out.EndPath(PathEnd::Close);
    }
    m_out.EndPath(PathEnd::Open);
    m_out.EndShape();
  }

  void ReadTexture(CZR_VyrnObject* shape) {
    SkipInts(1);
    const double scale = m_in.ReadFloat();
    SkipInts(1);
    if (ReadText().empty()) return SkipInts(4);
    SkipInts(1);
    const Point offset = ReadPoint();
    Bytes file = m_in.ReadBytes(ReadCount(1));
    if (!shape || file.empty()) return;
    if (!ZR_FillWithPattern(*shape, Picture::FromBytes(std::move(file)), scale, offset * scale))
      ++m_out.GetReport().others;
  }

  // A pattern has at most ten lengths here; the rest of a longer one is left out.
  void ReadDashes(CZR_VyrnObject* shape) {
    constexpr int kMostStored = 49;
    SkipInts(5);
    const int count = m_in.ReadInt32();
    if (count < 1 || count > kMostStored) return;
    CZR_VyrnStrokePattern::Lengths lengths{};
    for (int i = 0; i < count; ++i) {
      const double length = std::max(1.0, m_in.ReadFloat() * kUnitsPerInch);
      if (i < std::ssize(lengths)) lengths[i] = length;
    }
    if (shape) shape->SetDashPattern(std::make_shared<CZR_VyrnStrokePattern>(lengths, true));
  }

  int m_version = 0;
  bool m_isWanted = false;
};

// The file lists objects from front to back, a group from back to front.
void ReverseMembers(CZR_VyrnObject& group) {
  std::vector<ObjectPtr> members = group.RemoveAllChildren(Leaving::WithOwnMatrix);
  std::ranges::reverse(members);
  group.AddChildren(std::move(members));
}

}  // namespace

long CZR_VyrnObjectImporterMtc::GetPageCount(const CZR_Path& path) {
  const Bytes bytes = path.ReadWholeFile().value_or(Bytes());
  ShapeBuilder unused(*this, ObjectKind::Group, {});
  return MtcReader(ZR_AsText(bytes), unused).ReadHeader();
}

ObjectPtr CZR_VyrnObjectImporterMtc::ImportPage(const CZR_Path& path, long page, ImportFlags) {
  m_report = {};
  const std::optional<Bytes> bytes = path.ReadWholeFile();
  if (!bytes) return nullptr;
  ShapeBuilder out(*this, ObjectKind::Group, CZR_Matrix::Scaling(kUnitsPerInch, kUnitsPerInch));
  MtcReader(ZR_AsText(*bytes), out).ReadPage(page);
  ObjectPtr group = out.Finish();
  if (!group) return nullptr;
  group->Walk([](CZR_VyrnObject& each) {
    if (each.IsGroup()) ReverseMembers(each);
  });
  group->ApplyMatrix({}, TransformFlags::Bake);
  group->SetName(path.GetStem());
  return group;
}
