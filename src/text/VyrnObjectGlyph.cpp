/*
 * Turns characters into outlines and works out the matrix that brings each one into its text. A
 * letter takes its outline and metrics from the font once, at kEm units an em, and later settings
 * change only its matrix. GetFixing, GetShaping and GetUpright build on one another in that order,
 * and Place stores the matrix that the text makes from them. Restore and the style setters only
 * mark effect results as outdated; Place rebuilds them, so a changed letter must be placed again.
 */
#include "text/VyrnObjectGlyph.h"

#include <hb.h>

#include <cmath>

#include "core/text/Unicode.h"
#include "text/ComposeLetters.h"

namespace {

bool IsCurved(TextKind kind) { return kind == TextKind::OnPath || kind == TextKind::Arch; }

// Upright strokes lean by one angle, level ones by the other. If both would come to lie in one line, the matrix had no
// inverse, so a small angle is left between them.
CZR_Matrix Turning(double rotate, double skew, Point center) {
  // The determinant is the cosine of rotate - skew, which is 0 at a difference of 90 or 270.
  // Rotate 90 with skew 0 leaves a remainder of 0, so skew becomes 0.0002.
  if (std::abs(std::remainder(rotate - skew - 90, 180)) < 1e-4) skew += 2e-4;
  const CZR_Matrix upright = CZR_Matrix::Rotation(-rotate), level = CZR_Matrix::Rotation(-skew);
  CZR_Matrix turn = CZR_Matrix::Translation(-center.x, -center.y);
  // Each rotation gives one half of the matrix. With equal angles both halves fit together into a
  // plain turn about the center, which GetUpright uses with 90 and 90.
  turn.Concat(CZR_Matrix::Affine(upright.m[0][0], level.m[0][1], upright.m[1][0], level.m[1][1], center.x, center.y));
  return turn;
}

// Brackets, dashes and the stroke that lengthens a vowel follow the line: in a column they are turned to the right.
bool FollowsTheLine(char16_t character) {
  constexpr std::u16string_view kAll = u"ー〜～〈〉《》「」『』【】〔〕〖〗〘〙（）［］｛｝｟｠－＝：｜";
  return kAll.find(character) != kAll.npos;
}

bool IsLetterOrDigit(char16_t character) {
  const auto kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), character);
  // The ranges rely on the order of HarfBuzz's enumeration. Modifier letters stand between the
  // lowercase and the other letters there and are left out, so they count as marks.
  return (kind >= HB_UNICODE_GENERAL_CATEGORY_OTHER_LETTER && kind <= HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER) ||
         (kind >= HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER && kind <= HB_UNICODE_GENERAL_CATEGORY_OTHER_NUMBER) ||
         kind == HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER;
}

double FindBaseline(const CZR_VyrnFontRef& font) {
  const auto [ascent, descent, leading] = font.GetMetrics(1);
  const bool isFile = font.GetSource() == CZR_VyrnFontRef::Source::File;
  // In a font from a file, ascent, descent and gap add up to 1, so the gap goes above the
  // baseline. With 0.7, 0.2 and 0.1 the baseline is at 0.8 * 96 = 76.8, not at 67.2.
  return (isFile ? 1 - std::abs(descent) : ascent) * CZR_VyrnObjectGlyph::kEm;
}

// A box in place of a letter that no font has, where the font has no glyph for that. Gives the letter's advance.
double AddBox(FontFace::Contours contours, double baseline, CZR_VyrnPathList& outline) {
  constexpr double kEm = CZR_VyrnObjectGlyph::kEm, kWidth = 0.6 * kEm, kHeight = 0.7 * kEm, kLine = 0.05 * kEm;
  const CZR_DoubleRect box{kLine, baseline - kHeight, kWidth - kLine, baseline};
  outline.AddRect(box);
  // Closed outlines get a second rectangle 4.8 units inside the first, as the inner edge of a
  // frame. A font of single lines needs just the one.
  if (contours == FontFace::Contours::Closed)
    outline.AddRect({box.left + kLine, box.top + kLine, box.right - kLine, box.bottom - kLine});
  outline.RecomputeBounds();
  return kWidth;
}

}  // namespace

bool ZR_IsBeyondPath(const CZR_VyrnObject& object) {
  return object.GetKind() == ObjectKind::Glyph && static_cast<const CZR_VyrnObjectGlyph&>(object).IsBeyondPath();
}

LetterPtr CZR_VyrnObjectGlyph::CreateFromText(char16_t character, const LetterStyle& style) {
  auto letter = std::make_unique<CZR_VyrnObjectGlyph>();
  letter->m_character = character;
  // The character must be set before this, since TakeOutline reads it. TakeFixedHeight comes after
  // it, because TakeOutline replaces all metrics.
  if (!letter->TakeOutline(style.font)) return nullptr;
  letter->TakeFixedHeight(style);
  letter->Restore(character, style, letter->m_metrics);
  if (character > ' ') letter->SetOwn(Attributes::Name, ZR_Utf16ToUtf8({&character, 1}));
  return letter;
}

void CZR_VyrnObjectGlyph::Restore(char16_t character, const LetterStyle& style, const LetterMetrics& metrics) {
  m_character = character;
  m_style = style;
  m_metrics = metrics;
  m_needsResults = true;
  SetOwn(Attributes::RotateType, style.rotateType);
  // CanBeFilled asks the font in m_style, so the style must be stored first.
  if (!CanBeFilled()) SetOwn(Attributes::FillType, FillType::None);
}

// Line breaks and tabs are as wide as a blank. A letter that the font lacks is another font's, in lines of this one.
bool CZR_VyrnObjectGlyph::TakeOutline(const CZR_VyrnFontRef& font) {
  const FontFace* const face = font.GetFace();
  if (!face) return false;
  const auto [ascent, descent, leading] = font.GetMetrics(1);
  const bool isFile = font.GetSource() == CZR_VyrnFontRef::Source::File;
  const double baseline = FindBaseline(font);
  const auto contours = font.IsOpenPath() ? FontFace::Contours::Open : FontFace::Contours::Closed;
  CZR_VyrnPathList outline;
  const FontFace& shown = IsWhiteSpace() ? *face : face->ForCodePoint(m_character);
  auto glyph = shown.AddOutline(IsWhiteSpace() ? u' ' : m_character,
                                &shown == face ? contours : FontFace::Contours::Closed, kEm, {0, baseline}, outline);
  // Up to here nothing in the letter has changed. SetLetterStyle relies on this to keep the old
  // outline when a font fails.
  if (!glyph) return false;
  // A glyph that is there but empty, such as a no-break space, gets no box.
  if (outline.GetPaths().empty() && !IsWhiteSpace() && !shown.HasGlyph(m_character))
    glyph = {.advance = AddBox(contours, baseline, outline)};
  if (IsWhiteSpace()) outline.Clear();
  m_metrics = {.ascent = ascent,
               .descent = std::abs(descent),
               .leading = leading,
               .leftBearing = isFile ? glyph->leftBearing / kEm : 0,  // files have it for loaded fonts alone
               .advance = glyph->advance / kEm,
               .ink = outline.GetCurveBounds(),
               .box = {0, 0, glyph->advance, (ascent + std::abs(descent)) * kEm}};
  if (outline.GetPaths().empty()) m_metrics.ink = {0, 0, glyph->advance, ascent * kEm};
  // The new outline goes into the letter's own list, so a withheld one is out of date. The next
  // layout decides again whether the path has room.
  m_withheld.reset();
  ClearPaths();
  outline.MovePathsTo(GetPathList());
  SetOwn(Attributes::Library, font.GetName());  // where the outline comes from
  return true;
}

// Other characters do not become as high as a letter: the apostrophe in O'NEILL would be a block, and the O in JÖRG
// smaller than its neighbors.
void CZR_VyrnObjectGlyph::TakeFixedHeight(const LetterStyle& style) {
  // A height of 0 makes GetFixedHeight use the letter's own ink. It stays so for plain letters and
  // digits, and for fonts without an H.
  m_metrics.fixed = {};
  const FontFace* const face = style.fixedSize == FixedSize::None ? nullptr : style.font.GetFace();
  const bool isAsHighAsOthers = IsLetterOrDigit(m_character) && ZR_WithoutAccents(m_character) == m_character;
  if (!face || isAsHighAsOthers || !face->HasGlyph('H')) return;
  CZR_VyrnPathList capital;
  const double baseline = FindBaseline(style.font);
  face->AddOutline('H', FontFace::Contours::Closed, kEm, {0, baseline}, capital);
  // Y grows downward. With the baseline at 76.8 and the top of the H at 9.6, the height is 67.2,
  // and GetFixedStretch enlarges by 96 / 67.2, about 1.43.
  m_metrics.fixed = {baseline, baseline - capital.GetCurveBounds().top};
}

ObjectPtr CZR_VyrnObjectGlyph::Duplicate(DuplicateFlags what, CopyFlags properties) const {
  ObjectPtr copy = CZR_VyrnObject::Duplicate(what, properties);
  auto& letter = static_cast<CZR_VyrnObjectGlyph&>(*copy);
  letter.Restore(m_character, m_style, m_metrics);
  // Restore has just set this flag, so the true state is copied after it.
  letter.m_needsResults = m_needsResults;
  // While a letter is beyond its path, its own path list is empty, and the outline has to be
  // copied from here.
  if (m_withheld && HasAny(what, DuplicateFlags::Geometry)) {
    letter.m_withheld = std::make_unique<CZR_VyrnPathList>();
    letter.m_withheld->AddPathCopies(*m_withheld);
  }
  return copy;
}

void CZR_VyrnObjectGlyph::SetBeyondPath(bool isBeyond) {
  // Without this check, a second call with true would replace the withheld outline by an empty
  // list, and one with false would use a null pointer.
  if (isBeyond == IsBeyondPath()) return;
  if (isBeyond) {
    m_withheld = std::make_unique<CZR_VyrnPathList>();
    GetPathList().MovePathsTo(*m_withheld);
  } else {
    std::exchange(m_withheld, nullptr)->MovePathsTo(GetPathList());
  }
  m_needsResults = true;
  SetModified();
}

void CZR_VyrnObjectGlyph::BakeTransform() {
  // Within a text the outline must stay at kEm units, because layout computes the whole matrix
  // from that size.
  if (!GetParent() || !GetParent()->IsText()) CZR_VyrnObject::BakeTransform();
}

bool CZR_VyrnObjectGlyph::HasSameOutline(const CZR_VyrnObjectGlyph& other) const {
  // Compares path by path and point by point, also for letters beyond their path. Two letters
  // without outlines, such as a blank and a line break, are the same.
  return std::ranges::equal(GetOutline().GetPaths(), other.GetOutline().GetPaths(), [](const auto& a, const auto& b) {
    return std::ranges::equal(a->GetPoints(), b->GetPoints(), {}, &CZR_VyrnPathPoint::original,
                              &CZR_VyrnPathPoint::original);
  });
}

bool CZR_VyrnObjectGlyph::SetLetterStyle(const LetterStyle& style) {
  LetterStyle next = style;
  // If the font fails, the other settings of the new style still apply.
  if (next.font != m_style.font && !TakeOutline(next.font)) next.font = m_style.font;
  if (next == m_style) return false;
  // TakeOutline has cleared the fixed height. The new style is passed on, since m_style is still
  // the old one.
  if (next.font != m_style.font || next.fixedSize != m_style.fixedSize) TakeFixedHeight(next);
  // This must be read before Restore, which removes the fill for a font of single lines. A letter
  // that had no fill before does not get lines it never showed.
  const bool wasFilled = GetOwn(Attributes::FillType) != FillType::None;
  Restore(m_character, next, m_metrics);
  if (wasFilled) ShowSingleLines();
  SetModified();
  return true;
}

void CZR_VyrnObjectGlyph::ShowSingleLines() {
  if (CanBeFilled() || GetOwn(Attributes::StrokeType) != StrokeType::None) return;
  SetStrokeType(StrokeType::Color);
  SetStrokeColor(GetOwn(Attributes::FillColor));
}

void CZR_VyrnObjectGlyph::TakeLookOf(const CZR_VyrnObject& model) {
  ZR_ForEachAttribute([&](const auto& attribute) {
    const bool isItsOwn = attribute.text == Answers::Itself;
    if (!isItsOwn) SetOwn(attribute, model.GetOwn(attribute));
  });
  // The model may have brought a fill or a rotate type that does not suit this letter. Restore
  // sets both again from its own style.
  Restore(m_character, m_style, m_metrics);
}

double CZR_VyrnObjectGlyph::GetInkWidth() const {
  if (GetOutline().GetPaths().empty()) return 0;
  return m_metrics.ink.Width() / kEm * m_style.size * m_style.width * GetFixedStretch().x;
}

double CZR_VyrnObjectGlyph::GetInkCenter() const {
  return (GetAdvance() + (std::abs(m_metrics.leftBearing) - std::abs(m_metrics.rightBearing)) * m_style.size) / 2;
}

FixedHeight CZR_VyrnObjectGlyph::GetFixedHeight() const {
  const auto& [ink, fixed] = std::tie(m_metrics.ink, m_metrics.fixed);
  return fixed.height > 0 ? fixed : FixedHeight{ink.bottom, ink.Height()};
}

Point CZR_VyrnObjectGlyph::GetFixedStretch() const {
  constexpr double kFlat = 0.01;
  const CZR_DoubleRect& ink = m_metrics.ink;
  // Blanks and flat outlines are not stretched. This also keeps the division below from a height
  // of 0.
  const bool hasArea = !GetOutline().GetPaths().empty() && ink.Width() > kFlat && ink.Height() > kFlat;
  if (m_style.fixedSize == FixedSize::None || !hasArea) return {1, 1};
  // Ink 48 units high gives a factor of 2: {2, 2} if proportional, otherwise {1, 2}.
  const double factor = kEm / GetFixedHeight().height;
  return {m_style.fixedSize == FixedSize::Proportional ? factor : 1, factor};
}

// The left of the ink stays, and the bottom of a letter's or the baseline.
CZR_Matrix CZR_VyrnObjectGlyph::GetFixing() const {
  const auto [x, y] = GetFixedStretch();
  // The shift undoes what scaling does to the fixed point: with the left at 4 and x = 2, 8 - 4 is
  // 4 again.
  return CZR_Matrix::Affine(x, 0, 0, y, m_metrics.ink.left * (1 - x), GetFixedHeight().foot * (1 - y));
}

CZR_Matrix CZR_VyrnObjectGlyph::GetShaping(TextKind kind) const {
  CZR_Matrix matrix = GetFixing();
  // On curves the width comes before the turn, so GetUpright leaves it out. The offset is in
  // inches and is divided by the size, which is multiplied in later: 0.1 at size 0.5 is 19.2 units
  // here and 9.6 in the text.
  if (IsCurved(kind))
    matrix.Concat(CZR_Matrix::Affine(m_style.width, 0, 0, 1, 0, -m_style.vOffset * kEm / m_style.size));
  if (m_style.rotate == 0 && m_style.skew == 0) return matrix;
  const Point foot{m_metrics.ink.left, m_metrics.ascent * kEm};
  matrix.Concat(Turning(m_style.rotate, m_style.skew, kind == TextKind::OnPath ? foot : m_metrics.ink.Center()));
  return matrix;
}

CZR_Matrix CZR_VyrnObjectGlyph::GetUpright(TextKind kind) const {
  const double size = m_style.size, width = IsCurved(kind) ? 1 : m_style.width;
  // Keeps the left of the ink in place when the width changes. With left 8, size 0.5 and width
  // 1.5, scaling gives 6, and the shift of -2 brings it to 4, as at width 1.
  Point at{m_metrics.ink.left * (1 - width) * size, -GetAscent() * kEm};
  if (kind == TextKind::Straight) at.y -= m_style.vOffset * kEm;
  if (kind == TextKind::Vertical) at.x += m_style.vOffset * kEm;
  CZR_Matrix shaping = GetShaping(kind);
  if (kind == TextKind::Vertical && FollowsTheLine(m_character))
    shaping.Concat(Turning(90, 90, shaping.TransformPoint(m_metrics.ink.Center())));
  return CZR_Matrix::Multiply(shaping, CZR_Matrix::Affine(size * width, 0, 0, size, at.x, at.y));
}

void CZR_VyrnObjectGlyph::Place(const CZR_Matrix& matrix) {
  if (matrix == GetTransform() && !m_needsResults) return;
  // Vectors ignore the translation, so only a turn or a change of scale counts. It has to be
  // compared before SetMatrix replaces the old transform.
  const auto keeps = [&](Point axis) { return matrix.TransformVector(axis) == GetTransform().TransformVector(axis); };
  const bool hasResults = GetEffectObject() || GetStyleObject();  // results do not turn or stretch with the letter
  if (hasResults && !(keeps({1, 0}) && keeps({0, 1}))) m_needsResults = true;
  SetMatrix(matrix, TransformFlags::Store);
  // Results are built after the matrix is stored, so that they match the new shape.
  if (std::exchange(m_needsResults, false)) BuildResults();
  SetModified();
}

CZR_VyrnObjectHiliteBox CZR_VyrnObjectGlyph::GetHiliteBox() const {
  // Four corners are given instead of a rectangle, since the letter or its parents may be turned.
  // The cell comes from the advance, so blanks have one too.
  const CZR_Matrix matrix = GetAccumulatedMatrix();
  const auto [left, top, right, bottom] = m_metrics.box;
  return {matrix.TransformPoint({left, top}), matrix.TransformPoint({right, top}),
          matrix.TransformPoint({right, bottom}), matrix.TransformPoint({left, bottom})};
}

CZR_Color CZR_VyrnObjectGlyph::GetHiliteColor() const {
  const unsigned fill = GetOwn(Attributes::FillColor).GetPacked();
  // All three color bytes must reach 171, so their order does not matter: 255, 255 and 170 is not
  // pale.
  const bool isPale = (fill & 255) >= 171 && (fill >> 8 & 255) >= 171 && (fill >> 16 & 255) >= 171;
  return CZR_Color(isPale ? 0xFF8932u : 0xFFD5B5u);
}
