// In files a letter's outline is stretched to its fixed size and shifted by its line's justification, and its matrix is
// what follows its own turn. Undo and autosave have outline and matrix as the letter has them.
#include "project/elements/TextElements.h"

#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObjectPath.h"
#include "document/objects/VyrnObjectShape.h"
#include "project/elements/Geometry.h"
#include "project/elements/ObjectAttributes.h"
#include "project/elements/ObjectTree.h"
#include "text/TextLayout.h"
#include "text/VyrnFontList.h"

namespace {

using enum Format;
using Glyph = CZR_VyrnObjectGlyph;

constexpr std::string_view kTextNames[] = {"group_text", "group_text_vert", "group_text_path", "group_text_arch"};
constexpr std::string_view kGlyphTypes[] = {"h", "v", "p", "a"};  // as TextKind; arches from version 4 on
constexpr std::string_view kFixedSizes[] = {"n", "f", "p"};
constexpr std::string_view kJustifications[] = {"l", "c", "r", "f"};
constexpr std::string_view kAdjustments[] = {"char_word", "word", "char_width", "char_size"};
constexpr std::string_view kWidthModes[] = {"custom", "longest"};
constexpr std::string_view kLastLines[] = {"f", "l", "c", "r"};
constexpr std::string_view kArchTypes[] = {"ob", "ib", "ot", "it"};
constexpr std::string_view kSources[] = {"", "sys", "file", "digi"};

// Whether some fields are listed, that is read or written. They belong to `formats`; when they differ from their
// defaults, other versions get them as well, whose readers skip them.
template <class Fields>
bool IsListed(const Fields& fields, Format formats, bool differ) {
  return Fields::kReads || fields.Has(formats) || differ;
}

template <class Fields, class Settings>
void TextFields(Fields& fields, Settings& settings, bool isArch) {
  if (IsListed(fields, kFrom4, settings.justify != Justify::Left || settings.lineSpacing != 0 || isArch)) {
    fields("justify", settings.justify, Words(kJustifications));
    fields("lspace", settings.lineSpacing);
  }
  if (IsListed(fields, Exact, isArch)) {
    fields("arch_tp", settings.arch.type, Words(kArchTypes));
    fields("arch_radius", settings.arch.radius);
    fields("arch_angle", settings.arch.angle);
  }
  if (IsListed(fields, Exact, settings.full != CZR_VyrnTextJustifySettings{})) {
    fields("justify_adjust", settings.full.adjustMethod, Words(kAdjustments));
    fields("justify_width_mode", settings.full.widthMode, Words(kWidthModes));
    fields("justify_last_line", settings.full.lastLineMode, Words(kLastLines));
    fields("justify_width", settings.full.width);
  }
  if (fields.IsExact()) fields("start_length", settings.startOffset);
}

// The attributes of a letter's element, as undo or a file has them.
struct GlyphRecord {
  std::uint16_t character = 0;
  std::int64_t line = 1;
  LetterStyle style{};
  LetterMetrics metrics{};  // in files: inches at the letter's size, and boxes in the units of its outline
  double em = 1024;         // the size of the letter, in the units of its outline
  // What a file's outline includes: where justification begins the line, and the letter's fixed size, which first
  // multiplies it by `stretch` and then moves it down by `stretchShift`.
  Point shift{}, stretch{1, 1};
  double stretchShift = 0;
  int kind = 0;  // TextKind
  bool isBeyondPath = false;
};

template <class Fields, class Record>
void GlyphFields(Fields& fields, Record& glyph) {
  auto& [ascent, descent, leading, leftBearing, rightBearing, advance, ink, box, fixed] = glyph.metrics;
  fields("glyph_id", glyph.character);
  if (fields.Has(kFrom3 & ~Exact)) fields("line", glyph.line);
  fields("ascent", ascent);
  fields("descent", descent);
  fields("leading", leading);
  fields("left_bearing", leftBearing);
  fields("right_bearing", rightBearing);
  fields("advance_width", advance);
  fields("font_size", glyph.style.size);
  fields("font_tracking", glyph.style.tracking);
  fields("font_voffset", glyph.style.vOffset);
  fields("font_width", glyph.style.width);
  fields("font_rotate", glyph.style.rotate);
  fields("font_skew", glyph.style.skew);
  fields("em", glyph.em);
  fields("em_xmin", ink.left);
  fields("em_xmax", ink.right);
  fields("em_ymin", ink.top);
  fields("em_ymax", ink.bottom);
  if (fields.IsExact()) {
    fields("box_xmin", box.left);
    fields("box_xmax", box.right);
    fields("box_ymin", box.top);
    fields("box_ymax", box.bottom);
    if (Fields::kReads || glyph.isBeyondPath) fields("beyond", glyph.isBeyondPath);
    if (Fields::kReads || fixed.height > 0) {
      fields("fix_foot", fixed.foot);
      fields("fix_height", fixed.height);
    }
    return fields("fixsm", glyph.style.fixedSize, Words(kFixedSizes));
  }
  if (IsListed(fields, kFrom4, glyph.shift.x != 0)) {
    fields("justx", glyph.shift.x);
    fields("justy", glyph.shift.y);
  }
  if (IsListed(fields, kFrom5, glyph.style.fixedSize != FixedSize::None)) {
    fields("fixsm", glyph.style.fixedSize, Words(kFixedSizes));
    fields("fixsx", glyph.stretch.x);
    fields("fixsy", glyph.stretch.y);
    fields("fixty", glyph.stretchShift);
  }
  // Before version 4 there is no word for a letter on an arch: it is written empty, and read as a straight one.
  fields("glyph_type", glyph.kind, Words(kGlyphTypes).first(fields.Has(kFrom4) ? 4 : 3));
}

// Converts between ems and inches. The advance has a factor of its own, as in files it includes the tracking.
void ScaleMetrics(LetterMetrics& metrics, double factor, double advanceFactor) {
  for (double* length :
       {&metrics.ascent, &metrics.descent, &metrics.leading, &metrics.leftBearing, &metrics.rightBearing}) {
    *length *= factor;
  }
  metrics.advance *= advanceFactor;
}

// Before version 4 there are no arches: their letters are written as straight ones, with all of the arch in the matrix.
TextKind KindInFile(TextKind kind, Format format) {
  return kind == TextKind::Arch && !HasAny(format, kFrom4) ? TextKind::Straight : kind;
}

// Whether a letter's place on its path is in its glyph matrix, as in the oldest versions.
bool UsesGlyphMatrix(TextKind kind, Format format) { return kind == TextKind::OnPath && HasAny(format, kOld); }

CZR_Matrix ThenShifted(CZR_Matrix matrix, Point shift) {
  matrix.Translate(shift.x, shift.y);
  return matrix;
}

class GlyphWriter {
 public:
  GlyphWriter(FieldWriter& fields, TextKind kind) : m_fields(fields), m_writer(fields.GetWriter()), m_kind(kind) {}

  void Write(const Glyph& letter, std::int64_t line, double lineStart) {
    const GlyphRecord record = MakeRecord(letter, line, lineStart);
    m_writer.WriteText("<glyph ");
    ZR_WriteObjectAttributes(letter, m_fields);
    GlyphFields(m_fields, record);
    m_writer.WriteText(" >\n");
    WriteFont(record.style.font);
    if (m_fields.IsExact()) {
      ZR_WriteTransform(letter, m_fields);
      if (letter.IsBeyondPath())
        ZR_WritePathList(CopyOutline(letter), m_fields);
      else
        ZR_WritePathList(letter, m_fields);
      ZR_WriteObjectRecords(letter, m_fields);
    } else {
      WriteForFile(letter, record.shift);
    }
    m_writer.WriteText("</glyph>\n");
  }

 private:
  GlyphRecord MakeRecord(const Glyph& letter, std::int64_t line, double lineStart) const {
    const LetterStyle& style = letter.GetLetterStyle();
    GlyphRecord record{letter.GetCharacter(), line, style, letter.GetMetrics(), Glyph::kEm};
    record.isBeyondPath = letter.IsBeyondPath();
    if (m_fields.IsExact()) return record;
    ScaleMetrics(record.metrics, style.size, 1);  // to inches; the advance follows
    record.metrics.advance = m_kind == TextKind::Vertical ? style.size * style.tracking : letter.GetAdvance();
    record.shift.x = lineStart * Glyph::kEm / style.size;
    record.stretch = letter.GetFixedStretch();
    record.stretchShift = letter.GetFixing().TransformPoint({}).y;
    record.kind = int(m_kind);
    return record;
  }

  void WriteFont(const CZR_VyrnFontRef& font) {
    m_writer.WriteText("<font");
    m_fields("src", int(font.GetSource()), Words(kSources));
    m_fields("name", font.GetName());
    m_fields("bold", font.bold);
    m_fields("italic", font.italic);
    m_writer.WriteText(" >\n</font>\n");
  }

  // Makes m_part a copy of the letter's outline. Even a letter that is not shown, as its path is too short, has one.
  CZR_VyrnObject& CopyOutline(const Glyph& letter) {
    if (!m_part) m_part = std::make_unique<CZR_VyrnObjectShape>();
    m_part->SetId(letter.GetId());
    m_part->GetPathList().Clear();
    m_part->GetPathList().AddPathCopies(letter.GetOutline());
    return *m_part;
  }

  // In files the outline includes the fixed size and the shift to the start of its line. The matrix lacks the shaping
  // (turn and skew), which other programs compute from the letter's style.
  void WriteForFile(const Glyph& letter, Point shift) {
    const TextKind kind = KindInFile(m_kind, m_fields.GetFormat());
    const double size = letter.GetLetterStyle().size;
    const CZR_Matrix shaping = ThenShifted(letter.GetShaping(kind), shift);
    CZR_Matrix matrix = CZR_Matrix::Multiply(shaping.GetInverse(), letter.GetTransform());
    // Other programs expect this matrix. It has always held the letter's size, and on paths in the oldest versions also
    // its place.
    ZR_WriteMatrixElement("transform_glypho",
                          UsesGlyphMatrix(kind, m_fields.GetFormat()) ? matrix : CZR_Matrix::Scaling(size, size),
                          m_fields);
    // On an arch, the matrix is in two parts: the letter in a straight line, and from there to the arch.
    if (kind == TextKind::Arch) {
      const CZR_Matrix upright = CZR_Matrix::Affine(size, 0, 0, size, 0, -letter.GetAscent() * Glyph::kEm);
      ZR_WriteMatrixElement("transform_pathr", CZR_Matrix::Multiply(matrix, upright.GetInverse()), m_fields);
      matrix = upright;
    }
    // The outline is written first, and then the box around it, each with the matrix.
    CopyOutline(letter);
    const auto writePart = [&] {
      m_part->GetPathList().TransformOriginals(ThenShifted(letter.GetFixing(), shift));
      ZR_WriteMatrixElement("transform", matrix, m_fields);
      ZR_WritePathList(*m_part, m_fields);
      m_part->GetPathList().Clear();
    };
    writePart();
    ZR_WriteObjectRecords(letter, m_fields);
    m_writer.WriteText("<hilite_box ");
    ZR_WriteObjectAttributes(*m_part, m_fields);
    m_writer.WriteText(" >\n");
    m_part->GetPathList().AddRect(letter.GetMetrics().box);
    writePart();
    m_writer.WriteText("</hilite_box>\n");
  }

  FieldWriter& m_fields;
  CZR_XmlWriter& m_writer;
  TextKind m_kind;
  ObjectPtr m_part;  // the outline, or the box, as the file has it
};

// A font that is not installed keeps its name and its source. Fonts of the store are never installed.
CZR_VyrnFontRef FindFont(CZR_VyrnFontRef::Source source, const CZR_String& name, CZR_VyrnVyrpState& state) {
  if (source == CZR_VyrnFontRef::Source::Store) return {source, name};
  const auto [known, isNew] = state.fonts.try_emplace(name);
  if (isNew) known->second = ZR_FontList().FindForText(source, name).value_or(CZR_VyrnFontRef(source, name));
  return known->second;
}

// `name`: for the oldest letters, which have no element for their font.
CZR_VyrnFontRef ReadFont(CZR_XmlElement element, CZR_String name, CZR_VyrnVyrpState& state) {
  int source = int(CZR_VyrnFontRef::Source::System);
  bool bold = false, italic = false;
  if (element) {
    FieldReader fields(element, state.format);
    source = int(CZR_VyrnFontRef::Source::None);
    fields("src", source, Words(kSources));
    fields("name", name);
    fields("bold", bold);
    fields("italic", italic);
  }
  CZR_VyrnFontRef font = FindFont(CZR_VyrnFontRef::Source(source), name, state);
  font.bold = bold;
  font.italic = italic;
  return font;
}

// Values that the text's settings would refuse become those of a new letter.
LetterStyle Checked(const LetterStyle& read) {
  const CZR_VyrnTextStyle wanted(read);
  CZR_VyrnTextStyle style({.font = read.font, .rotateType = RotateType::Skew});
  for (const TextSettingRow& row : ZR_TextSettingRows()) {
    if (row.setting != TextSetting::RotateType) style.Set(row.setting, wanted.Get(row.setting));
  }
  style.rotateType = read.rotateType == RotateType::Skew ? RotateType::Skew : RotateType::Angle;
  return style;
}

// `matrix` only scales and shifts: a box stays one.
CZR_DoubleRect Mapped(const CZR_DoubleRect& box, const CZR_Matrix& matrix) {
  const Point from = matrix.TransformPoint({box.left, box.top}), to = matrix.TransformPoint({box.right, box.bottom});
  return {from.x, from.y, to.x, to.y};
}

// Finds the height that a letter of fixed size was stretched to, if it is not that of its own outline. Older projects
// have an apostrophe as high as a letter: it stays so until its font or its fixed size is changed.
FixedHeight FindFixedHeight(const GlyphRecord& record, const CZR_DoubleRect& ink, double unit) {
  constexpr double kNear = 0.01, kFar = 1e4;
  // The foot is where the letter stays while it is stretched: foot = foot * stretch + stretchShift.
  const double stretch = record.stretch.y, foot = record.stretchShift * unit / (1 - stretch);
  if (record.style.fixedSize == FixedSize::None || !(stretch > kNear) || !(std::abs(foot) < kFar)) return {};
  const FixedHeight found{foot, Glyph::kEm / stretch};
  const bool isOfInk = std::abs(found.foot - ink.bottom) < kNear && std::abs(found.height - ink.Height()) < kNear;
  return isOfInk ? FixedHeight{} : found;
}

struct GlyphChildren {
  CZR_XmlElement font, glyphMatrix, archMatrix, box;
};

std::optional<CZR_DoubleRect> ReadBox(CZR_XmlElement element, Format format) {
  if (!element) return std::nullopt;
  CZR_VyrnObjectShape box;
  for (const CZR_XmlElement child : element.GetChildren()) {
    if (child.GetName() == "path_list" || child.GetName() == "outlines") ZR_ReadPathList(box, child, format);
  }
  if (box.GetPathList().GetPointCount() < 4) return std::nullopt;
  return box.GetPathList().GetOriginalBounds();
}

// Converts a letter from the form that files have. However odd its numbers are, the letter is seen as in the file: what
// is taken out of the outline goes into the matrix.
void TakeFromFile(Glyph& letter, GlyphRecord record, const GlyphChildren& children, Format format) {
  constexpr double kLeastEm = 1e-3, kMostEm = 1e6, kWidest = 1e4;
  // First the metrics. Files may count other units to an em than letters here do.
  const double unit = record.em >= kLeastEm && record.em <= kMostEm ? Glyph::kEm / record.em : 1;
  const CZR_Matrix toOurUnits = CZR_Matrix::Scaling(unit, unit);
  const LetterStyle style = Checked(record.style);
  LetterMetrics& metrics = record.metrics;
  if (metrics.ink == CZR_DoubleRect{}) metrics.ink = letter.GetPathList().GetOriginalBounds();
  metrics.ink = Mapped(metrics.ink, toOurUnits);
  metrics.fixed = FindFixedHeight(record, metrics.ink, unit);
  letter.Restore(record.character, style, metrics);  // GetFixedStretch and GetFixing need it already
  ScaleMetrics(metrics, 1 / style.size, 1 / (style.size * style.tracking * letter.GetFixedStretch().x));
  if (!(std::abs(metrics.advance) <= kWidest)) metrics.advance = 1;

  // Then the outline and the box, without the fixed size and the shift.
  const Point shift = record.shift * unit;
  const CZR_Matrix toOwn = CZR_Matrix::Multiply(toOurUnits, ThenShifted(letter.GetFixing(), shift).GetInverse());
  letter.GetPathList().TransformOriginals(toOwn);
  const std::optional<CZR_DoubleRect> box = ReadBox(children.box, format);
  metrics.box =
      box ? Mapped(*box, toOwn)
          : CZR_DoubleRect{0, 0, metrics.advance * Glyph::kEm, (metrics.ascent + metrics.descent) * Glyph::kEm};
  letter.Restore(record.character, style, metrics);

  // At last the matrix, which the file has without the letter's shaping.
  CZR_Matrix matrix = ThenShifted(letter.GetShaping(TextKind(record.kind)), shift);
  matrix.Concat(toOurUnits.GetInverse());
  if (children.archMatrix) matrix.Concat(ZR_ReadMatrixElement(children.archMatrix, {}, format));
  const bool isReplaced = children.glyphMatrix && UsesGlyphMatrix(TextKind(record.kind), format);
  matrix.Concat(isReplaced ? ZR_ReadMatrixElement(children.glyphMatrix, {}, format) : letter.GetTransform());
  letter.SetMatrix(matrix, TransformFlags::Store | TransformFlags::MatrixOnly);
  // From version 4 on, a letter's name has always been dropped if it has more than 10 bytes.
  if (HasAny(format, kFrom4) && letter.GetOwn(Attributes::Name).size() > 10) letter.SetOwn(Attributes::Name, {});
}

// A group that lacks its text or its path gives its members to its parent.
void SettleGroupPath(CZR_VyrnObject& group) {
  if (CZR_VyrnObjectGroupText* const text = ZR_AsTextObject(&group)) {
    if (text->GetCarrier()->HasLength()) text->Layout();
    return;
  }
  std::vector<ObjectPtr> members = group.RemoveAllChildren(Leaving::WithOwnMatrix);
  for (const ObjectPtr& member : members) member->ApplyMatrix(group.GetTransform(), TransformFlags::MatrixOnly);
  CZR_VyrnObject& parent = *group.GetParent();
  parent.InsertChildren(std::move(members), *parent.IndexOfChild(group));
  ZR_RemoveFromParent(group);
}

}  // namespace

void ZR_WriteText(const CZR_VyrnObject& object, FieldWriter& fields) {
  const auto& text = static_cast<const CZR_VyrnObjectGroupText&>(object);
  const TextKind kind = text.GetTextKind();
  const std::string_view name = kTextNames[int(KindInFile(kind, fields.GetFormat()))];
  CZR_XmlWriter& writer = fields.GetWriter();
  writer.WriteText("<").WriteText(name).WriteText(" ");
  ZR_WriteObjectAttributes(text, fields);
  TextFields(fields, text.GetSettings(), kind == TextKind::Arch);
  writer.WriteText(" >\n");
  ZR_WriteTransform(text, fields);
  ZR_WriteObjectRecords(text, fields);
  GlyphWriter glyphs(fields, kind);
  const bool hasLines = kind == TextKind::Straight;  // others are a single line, and justified along their curve
  const double width = ZR_GetJustifiedWidth(text);
  std::int64_t number = 0;
  for (const TextLine& line : ZR_GetLines(text)) {
    const double start = hasLines ? ZR_GetLineStart(text.GetSettings().justify, line.width, width) : 0;
    number = hasLines ? number + 1 : 1;
    for (const Glyph& letter : text.GetLetters(line.letters)) glyphs.Write(letter, number, start);
  }
  writer.WriteText("</").WriteText(name).WriteText(">\n");
}

void ZR_WriteGlyph(const CZR_VyrnObject& letter, FieldWriter& fields) {
  GlyphWriter(fields, TextKind::Straight).Write(static_cast<const Glyph&>(letter), 1, 0);
}

void ZR_ReadText(CZR_VyrnObject& object, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  FieldReader fields(element, state.format);
  auto kind = TextKind(std::ranges::find(kTextNames, element.GetName()) - kTextNames);
  if (kind == TextKind::Straight && !fields.Has(kFrom4) && fields.Find("arch_radius")) kind = TextKind::Arch;
  TextSettings standard;
  if (kind == TextKind::Arch) standard = {.justify = Justify::Center, .arch = {.radius = 2}};
  TextSettings settings = standard;
  TextFields(fields, settings, kind == TextKind::Arch);
  settings.arch.angle = std::fmod(settings.arch.angle, 360);
  if (!TextSettings{.arch = settings.arch}.IsValid()) settings.arch.radius = standard.arch.radius;
  if (!TextSettings{.full = settings.full}.IsValid()) settings.full.width = standard.full.width;
  ZR_AsTextObject(&object)->Restore(kind, settings.IsValid() ? settings : standard);
}

void ZR_ReadGlyph(CZR_VyrnObject& object, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  auto& letter = static_cast<Glyph&>(object);
  GlyphRecord record;
  FieldReader fields(element, state.format);
  GlyphFields(fields, record);
  GlyphChildren children;
  for (const CZR_XmlElement child : element.GetChildren()) {
    if (child.GetName() == "font") children.font = child;
    if (child.GetName() == "transform_glypho") children.glyphMatrix = child;
    if (child.GetName() == "transform_pathr") children.archMatrix = child;
    if (child.GetName() == "hilite_box") children.box = child;
  }
  // The oldest letters have their font's name in the attribute "library".
  record.style.font = ReadFont(children.font, letter.GetOwn(Attributes::Library), state);
  record.style.rotateType = letter.GetOwn(Attributes::RotateType);
  if (fields.IsExact()) {
    letter.Restore(record.character, record.style, record.metrics);
    return letter.SetBeyondPath(record.isBeyondPath);
  }
  TakeFromFile(letter, std::move(record), children, state.format);
}

void ZR_WriteStartLength(const CZR_VyrnObject& group, FieldWriter& fields) {
  const CZR_VyrnObjectGroupText* const text = ZR_AsTextObject(ZR_GetTextAndPath(group).text);
  if (text && !fields.IsExact()) fields("start_length", text->GetSettings().startOffset);
}

void ZR_ReadStartLength(CZR_VyrnObject& group, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  CZR_VyrnObjectGroupText* const text = ZR_AsTextObject(ZR_GetTextAndPath(group).text);
  if (!text) return;
  TextSettings settings = text->GetSettings();
  FieldReader(element, state.format)("start_length", settings.startOffset);
  if (settings.IsValid()) text->Restore(TextKind::OnPath, settings);
}

void ZR_SettleTexts(CZR_VyrnObject& root) {
  std::vector<CZR_VyrnObject*> groups, empty;
  root.Walk([&](CZR_VyrnObject& object) {
    if (object.GetKind() == ObjectKind::GroupPath) groups.push_back(&object);
    if (!object.IsText()) return true;                                         // look at what is below it, too
    if (ZR_GetTextAndPath(*object.GetParent()).text == &object) return false;  // its group is settled below
    if (object.GetChildren().empty()) empty.push_back(&object);
    if (!object.IsTextOnPath()) ZR_AsTextObject(&object)->AlignFrameToLetters();
    return false;
  });
  ZR_ForEachParent(empty,
                   [](CZR_VyrnObject& parent, auto texts) { parent.RemoveChildren(texts, Leaving::WithOwnMatrix); });
  for (CZR_VyrnObject* group : groups) SettleGroupPath(*group);
}
