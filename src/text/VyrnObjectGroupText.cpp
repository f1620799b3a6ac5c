#include "text/VyrnObjectGroupText.h"

#include <algorithm>
#include <cmath>

#include "core/text/Unicode.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/VyrnObjectPath.h"
#include "draw/VyrnGradient.h"
#include "geometry/Lines.h"
#include "text/TextLayout.h"

// A text that has lost its path keeps its curve until the next edit. Layout then makes a straight line of it, which
// begins at its first letter, because the frame is turned to that here.
static void AlignFrameIfPathIsLost(CZR_VyrnObjectGroupText& text) {
  if (text.IsTextOnPath() && !(text.GetParent() && ZR_GetTextAndPath(*text.GetParent()).path))
    text.AlignFrameToLetters();
}

CZR_VyrnObjectGroupText* ZR_AsTextObject(CZR_VyrnObject* object) {
  if (object && !object->IsText()) object = ZR_GetTextAndPath(*object).text;
  return static_cast<CZR_VyrnObjectGroupText*>(object);
}

ObjectPtr CZR_VyrnObjectGroupText::CreateInstance() const {
  return std::make_unique<CZR_VyrnObjectGroupText>(m_textKind, m_settings);
}

ObjectPtr CZR_VyrnObjectGroupText::Duplicate(DuplicateFlags what, CopyFlags properties) const {
  ObjectPtr copy = CZR_VyrnObjectGroup::Duplicate(what, properties);
  ZR_ForEachAttribute([&](const auto& attribute) {  // what a text keeps, and a group leaves to its members
    if (attribute.group != attribute.text && HasAny(attribute.copied, properties | CopyFlags::Always)) {
      copy->SetOwn(attribute, GetOwn(attribute));
    }
  });
  return copy;
}

void CZR_VyrnObjectGroupText::CopyPropertiesTo(CZR_VyrnObject& target, CopyFlags flags) const {
  CZR_VyrnObject::CopyPropertiesTo(target, flags);
  if (!target.IsText()) return;
  CZR_VyrnObjectGroupText& text = *ZR_AsTextObject(&target);
  TextSettings settings = m_settings;
  // The target keeps its place on its path, and the type of its arch.
  settings.startOffset = text.m_settings.startOffset;
  settings.arch.type = text.m_settings.arch.type;
  if (m_textKind != TextKind::Arch) settings.arch = text.m_settings.arch;
  text.SetSettings(settings);
}

bool CZR_VyrnObjectGroupText::SetSettings(const TextSettings& settings) {
  TextSettings next = settings;
  next.arch.angle = std::fmod(next.arch.angle, 360);
  if (!next.IsValid()) return false;
  if (next == m_settings) return true;
  AlignFrameIfPathIsLost(*this);
  m_settings = next;
  SetModified();
  Layout();
  return true;
}

void CZR_VyrnObjectGroupText::Restore(TextKind kind, const TextSettings& settings) {
  m_textKind = kind;
  m_settings = settings;
}

double CZR_VyrnObjectGroupText::GetEnlargement() const {
  constexpr double kRounded = 1e-4;  // by the six digits of a file
  const CZR_Matrix matrix = GetAccumulatedMatrix();
  const Point across = matrix.TransformVector({1, 0}), down = matrix.TransformVector({0, 1});
  const double height = std::abs(ZR_Cross(across, down)) / ZR_Length(across);
  return height > kRounded && std::abs(height - 1) > kRounded ? height : 1;
}

std::optional<CZR_VyrnObjectPath> CZR_VyrnObjectGroupText::GetCarrier() const {
  const CZR_VyrnObject* const path = GetParent() ? ZR_GetTextAndPath(*GetParent()).path : nullptr;
  if (!path) return std::nullopt;
  return CZR_VyrnObjectPath(path->GetPathList(),
                            CZR_Matrix::Multiply(path->GetTransform(), GetTransform().GetInverse()));
}

std::u16string CZR_VyrnObjectGroupText::GetText(LetterRange range) const {
  std::u16string text;
  for (const CZR_VyrnObjectGlyph& letter : GetLetters(range)) text += letter.GetCharacter();
  return text;
}

std::vector<ObjectPtr> CZR_VyrnObjectGroupText::ReplaceLetters(LetterRange range, std::vector<ObjectPtr> letters) {
  AlignFrameIfPathIsLost(*this);
  std::vector<CZR_VyrnObject*> leaving;
  for (CZR_VyrnObjectGlyph& letter : GetLetters(range)) leaving.push_back(&letter);
  std::vector<ObjectPtr> old = RemoveChildren(leaving, Leaving::WithOwnMatrix);
  const std::size_t behind = range.first + letters.size();
  InsertChildren(std::move(letters), range.first);
  if (!old.empty()) m_wasEmptied = GetLetterCount() == 0;
  if (!old.empty() && m_wasEmptied) {
    // The next letters will look as the first of these did: the text itself now keeps the values for which its letters
    // answer otherwise.
    ZR_ForEachAttribute([&](const auto& attribute) {
      if (attribute.text == Answers::Members || attribute.text == Answers::Both)
        SetOwn(attribute, old.front()->GetOwn(attribute));
    });
  }
  SetCaret(behind);
  Layout();
  return old;
}

void CZR_VyrnObjectGroupText::Restyle(LetterRange range, const std::function<void(LetterStyle&)>& change) {
  AlignFrameIfPathIsLost(*this);
  ZR_KeepAnchored(*this, [&] {
    bool changed = false;
    for (CZR_VyrnObjectGlyph& letter : GetLetters(range)) {
      LetterStyle style = letter.GetLetterStyle();
      change(style);
      changed |= letter.SetLetterStyle(style);
    }
    if (changed) Layout();
  });
}

std::size_t CZR_VyrnObjectGroupText::CountBeyondPath() const {
  return std::size_t(std::ranges::count_if(
      GetLetters(), [](const auto& letter) { return letter.IsBeyondPath() && !letter.IsWhiteSpace(); }));
}

void CZR_VyrnObjectGroupText::UpdateAutoName() {
  std::u16string name = GetText({0, std::min<std::size_t>(GetLetterCount(), 8)});
  const auto isGap = [](char16_t letter) { return letter <= ' ' || (letter >= '~' && letter <= 0xA0); };
  std::ranges::replace_if(name, isGap, u'_');
  SetName(ZR_Utf16ToUtf8(name));
}

void CZR_VyrnObjectGroupText::Layout() {
  if (m_textKind == TextKind::Straight && m_settings.justify == Justify::Full) {
    if (const double width = ZR_GetJustifiedWidth(*this); width >= 0.001) m_settings.full.width = width;
    ZR_StretchLetters(*this);
  }
  const std::vector<CZR_Matrix> matrices = ZR_PlaceLetters(*this);
  const std::size_t within = ZR_CountWithinPath(*this);
  for (std::size_t i = 0; i < matrices.size(); ++i) {
    GetLetter(i).SetBeyondPath(i >= within);
    GetLetter(i).Place(matrices[i]);
  }
}

bool CZR_VyrnObjectGroupText::IsLaidOut() const {
  return std::ranges::equal(ZR_PlaceLetters(*this), GetLetters(), {}, {}, &CZR_VyrnObject::GetTransform);
}

void CZR_VyrnObjectGroupText::AlignFrameToLetters() {
  constexpr double kRounded = 1e-4, kRoundedPlace = 0.02;  // by the six digits of a file
  if (GetLetterCount() == 0) return;
  const CZR_Matrix wanted = ZR_PlaceLetters(*this).front(), &actual = GetLetter(0).GetTransform();
  // `frame` leads from where Layout would put the first letter to where it is. The text's matrix takes that over, and
  // `back` takes it out of the letters' matrices, so that nothing moves.
  CZR_Matrix frame = CZR_Matrix::Multiply(wanted.GetInverse(), actual), back = frame;
  const bool isOnlyMoved = ZR_IsNear(frame.TransformVector({1, 0}), {1, 0}, kRounded) &&
                           ZR_IsNear(frame.TransformVector({0, 1}), {0, 1}, kRounded);
  if (isOnlyMoved || !back.Invert()) {  // no inverse: letters without width or height cannot tell more than a place
    const Point by = actual.TransformPoint({}) - wanted.TransformPoint({});
    if (ZR_IsNear(by, {}, kRoundedPlace)) return;
    frame = CZR_Matrix::Translation(by.x, by.y);
    back = frame.GetInverse();
  }
  constexpr TransformFlags kQuietly = TransformFlags::Store | TransformFlags::MatrixOnly;
  SetMatrix(CZR_Matrix::Multiply(frame, GetTransform()), kQuietly);
  for (CZR_VyrnObjectGlyph& letter : GetLetters()) {
    letter.SetMatrix(CZR_Matrix::Multiply(letter.GetTransform(), back), kQuietly);
    if (!letter.GetOwn(Attributes::Gradient)) continue;
    const auto gradient = std::make_shared<CZR_VyrnGradient>(*letter.GetOwn(Attributes::Gradient));
    gradient->Transform(back, true);
    letter.SetOwn(Attributes::Gradient, gradient);
  }
}

// A break goes before the word that reaches beyond the width. It is for a text of one line: breaks that are there have
// always counted as blanks.
void CZR_VyrnObjectGroupText::WrapToWidth(double inches) {
  std::vector<PlacedChild> breaks;
  std::size_t wordStart = 0, lineStart = 0;
  double line = 0, word = 0;  // how wide both are so far
  for (std::size_t i = 0; i < GetLetterCount(); ++i) {
    const CZR_VyrnObjectGlyph& letter = GetLetter(i);
    if (i > 0 && !letter.IsWhiteSpace() && GetLetter(i - 1).IsWhiteSpace()) {
      wordStart = i;
      word = 0;
    }
    const Point across = letter.GetTransform().TransformVector({letter.GetMetrics().box.Width(), 0});
    word += ZR_Length(across) / CZR_VyrnObjectGlyph::kEm;
    line += ZR_Length(across) / CZR_VyrnObjectGlyph::kEm;
    if (line <= inches) continue;
    line = word;
    if (std::exchange(lineStart, wordStart) == wordStart) continue;  // the word begins this line already
    LetterPtr lineBreak = CZR_VyrnObjectGlyph::CreateFromText('\n', GetLetter(wordStart).GetLetterStyle());
    if (!lineBreak) continue;
    lineBreak->TakeLookOf(GetLetter(wordStart));
    breaks.push_back({wordStart + breaks.size(), std::move(lineBreak)});
  }
  if (breaks.empty()) return;
  const std::size_t behind = breaks.back().index + 1;
  PutBackChildren(std::move(breaks));
  SetCaret(behind);
  Layout();
}
