// The caret of a text, what is selected in it, and which place a point means.
#include <hb.h>

#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "text/TextLayout.h"

namespace {

CaretLine Mapped(const CaretLine& line, const CZR_Matrix& matrix) {
  return {matrix.TransformPoint(line.from), matrix.TransformPoint(line.to)};
}

// The line at which the cursor stands before or behind a letter, in the text's frame. Across a column it is an em long.
CaretLine GetEdge(const CZR_VyrnObjectGlyph& letter, TextKind kind, bool leading) {
  const CZR_DoubleRect& box = letter.GetMetrics().box;
  if (kind != TextKind::Vertical) {
    const double x = leading ? box.left : box.right;
    return Mapped({{x, box.top}, {x, box.bottom}}, letter.GetTransform());
  }
  const Point middle = letter.GetTransform().TransformPoint({box.Center().x, leading ? box.top : box.bottom});
  const Point half{letter.GetLetterStyle().size * kUnitsPerInch / 2, 0};
  return {middle - half, middle + half};
}

}  // namespace

void CZR_VyrnObjectGroupText::SetCursor(TextCursor cursor) {
  m_cursor = {std::min(cursor.anchor, GetLetterCount()), std::min(cursor.caret, GetLetterCount())};
}

LetterRange CZR_VyrnObjectGroupText::GetSelection() const {
  const auto [first, end] = std::minmax(m_cursor.anchor, m_cursor.caret);
  return {std::min(first, GetLetterCount()), std::min(end, GetLetterCount())};
}

void CZR_VyrnObjectGroupText::SelectWord() {
  const std::u16string text = GetText();
  const auto isOfWord = [](char16_t letter) {
    const auto kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), letter);
    const bool isApostrophe = letter == '\'' || letter == 0x2019;
    return isApostrophe ||
           (kind >= HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER && kind <= HB_UNICODE_GENERAL_CATEGORY_OTHER_NUMBER);
  };
  const auto caret = text.begin() + std::ptrdiff_t(std::min(m_cursor.caret, text.size()));
  const auto first = std::find_if_not(std::reverse_iterator(caret), text.rend(), isOfWord).base();
  const auto end = std::find_if_not(caret, text.end(), isOfWord);
  SetCursor({std::size_t(first - text.begin()), std::size_t(end - text.begin())});
}

void CZR_VyrnObjectGroupText::SelectLine() {
  MoveCursorToEdge(false);
  const std::size_t first = m_cursor.caret;
  MoveCursorToEdge(true);
  SetCursor({first, m_cursor.caret});
}

void CZR_VyrnObjectGroupText::MoveCursorBy(int letters) {
  const LetterRange selected = GetSelection();
  if (selected.GetCount() > 0) return SetCaret(letters < 0 ? selected.first : selected.end);
  SetCaret(
      static_cast<std::size_t>(std::max(static_cast<std::ptrdiff_t>(selected.first) + letters, std::ptrdiff_t{0})));
}

void CZR_VyrnObjectGroupText::MoveCursorToEdge(bool toEnd) {
  const std::u16string text = m_textKind == TextKind::Straight ? GetText() : std::u16string(GetLetterCount(), u' ');
  const std::size_t from = std::min(m_cursor.caret, text.size());
  SetCaret(toEnd ? std::min(text.find(u'\n', from), text.size()) : from == 0 ? 0 : text.rfind(u'\n', from - 1) + 1);
}

void CZR_VyrnObjectGroupText::MoveCursorByLine(int lines) {
  const std::u16string text = m_textKind == TextKind::Straight ? GetText() : std::u16string(GetLetterCount(), u' ');
  const auto startOf = [&](std::size_t place) { return place == 0 ? 0 : text.rfind(u'\n', place - 1) + 1; };
  const auto endOf = [&](std::size_t place) { return std::min(text.find(u'\n', place), text.size()); };
  const std::size_t from = std::min(m_cursor.caret, text.size()), edge = lines < 0 ? startOf(from) : endOf(from);
  if (edge == (lines < 0 ? 0 : text.size())) return SetCaret(edge);
  const std::size_t there = lines < 0 ? edge - 1 : edge + 1;
  const double x = GetCaretAt(from).to.x;
  SetCaret(std::ranges::min(std::views::iota(startOf(there), endOf(there) + 1), {},
                            [&](std::size_t place) { return std::abs(GetCaretAt(place).to.x - x); }));
}

std::optional<std::size_t> CZR_VyrnObjectGroupText::FindPlaceAt(Point at) const {
  at = GetAccumulatedMatrix().GetInverse().TransformPoint(at);
  for (std::size_t i = 0; i < GetLetterCount(); ++i) {
    const CZR_VyrnObjectGlyph& letter = GetLetter(i);
    const CZR_DoubleRect& box = letter.GetMetrics().box;
    const Point within = letter.GetTransform().GetInverse().TransformPoint(at);
    if (!box.Contains(within)) continue;
    // A caret behind the line break would be in the next line.
    if (letter.IsLineBreak() && m_textKind == TextKind::Straight) return i;
    return i + (m_textKind == TextKind::Vertical ? within.y > box.Center().y : within.x > box.Center().x);
  }
  return std::nullopt;
}

std::size_t CZR_VyrnObjectGroupText::FindNearestPlace(Point at) const {
  if (const auto place = FindPlaceAt(at); place || GetLetterCount() == 0) return place.value_or(0);
  at = GetAccumulatedMatrix().GetInverse().TransformPoint(at);
  return std::ranges::min(std::views::iota(std::size_t{0}, GetLetterCount() + 1), {}, [&](std::size_t place) {
    const auto [from, to] = GetCaretAt(place);
    const Point away = at - ZR_ClosestPointOnSegment(at, from, to);
    constexpr double kLineFirst = 1000;  // beside a short line, that line is meant
    return m_textKind == TextKind::Straight ? std::abs(away.x) + kLineFirst * std::abs(away.y) : ZR_Length(away);
  });
}

CaretLine CZR_VyrnObjectGroupText::GetCaretAt(std::size_t place) const {
  const bool isLast = place >= GetLetterCount();
  const CZR_VyrnObjectGlyph* const before = place > 0 ? &GetLetter(std::min(place, GetLetterCount()) - 1) : nullptr;
  const bool beginsLine = m_textKind == TextKind::Straight && before && before->IsLineBreak();
  if (!isLast && (!before || beginsLine || m_textKind != TextKind::Straight)) {
    return GetEdge(GetLetter(place), m_textKind, true);
  }
  const CaretLine edge = GetEdge(*before, m_textKind, false);
  if (!beginsLine) return edge;
  const double x = ZR_GetLineStart(m_settings.justify, 0, ZR_GetJustifiedWidth(*this)) * kUnitsPerInch;
  const double down = (before->GetLineHeight() + m_settings.lineSpacing) * kUnitsPerInch;
  return {{x, edge.from.y + down}, {x, edge.to.y + down}};
}

CaretLine CZR_VyrnObjectGroupText::GetCursorRect(double emptySize) const {
  if (GetLetterCount() > 0) return Mapped(GetCaretAt(m_cursor.caret), GetAccumulatedMatrix());
  return Mapped(ZR_GetNewCaret(m_textKind, emptySize / GetEnlargement()),
                CZR_Matrix::Multiply(ZR_GetStartOfCurve(*this), GetAccumulatedMatrix()));
}

CaretLine ZR_GetNewCaret(TextKind kind, double size) {
  const double length = size * kUnitsPerInch;
  return kind == TextKind::Vertical ? CaretLine{{-length / 2, 0}, {length / 2, 0}} : CaretLine{{0, -length}, {0, 0}};
}
