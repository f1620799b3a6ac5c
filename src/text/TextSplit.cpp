/*
 * Cuts a text into pieces and builds a text object for each, so that the letters keep their
 * places. The ranges of letters are found first; then one pass over them adds up the advances
 * before each piece, from which a piece on a curve gets its new start. A piece is a childless copy
 * of the text, filled with copies of its letters; on a path it is wrapped in a copy of the group
 * and the path. The folder of pieces enters the document last, and the source text stays there.
 */
#include "text/TextSplit.h"

#include <cmath>

#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "geometry/PageUnits.h"
#include "text/TextLayout.h"

namespace {

// Blanks and breaks between the pieces belong to none of them.
std::vector<LetterRange> FindPieces(const CZR_VyrnObjectGroupText& text, TextPieces pieces) {
  std::vector<LetterRange> ranges;
  for (std::size_t i = 0; i < text.GetLetterCount(); ++i) {
    const CZR_VyrnObjectGlyph& letter = text.GetLetter(i);
    if (pieces == TextPieces::Lines ? letter.IsLineBreak() : letter.IsWhiteSpace()) continue;
    // A skipped blank leaves a gap between the last range's end and i, and so begins a new piece:
    // "ab cd" gives the words {0, 2} and {3, 5}.
    if (pieces == TextPieces::Letters || ranges.empty() || ranges.back().end != i) ranges.push_back({i, i});
    ++ranges.back().end;
  }
  // Lines keep their blanks, so a line of blanks alone has become a range by now and is dropped.
  std::erase_if(ranges, [&text](LetterRange range) {
    return std::ranges::all_of(text.GetLetters(range), &CZR_VyrnObjectGlyph::IsWhiteSpace);
  });
  return ranges;
}

// Makes a text of some letters, with the settings of the whole text. On a curve it begins where its first letter stood,
// `advance` inches into the text.
ObjectPtr MakePiece(const CZR_VyrnObjectGroupText& text, LetterRange range, double advance, double archWidth) {
  ObjectPtr copy;
  text.WithoutChildren([&] { copy = text.Duplicate(DuplicateFlags::Geometry); });
  CZR_VyrnObjectGroupText& piece = *ZR_AsTextObject(copy.get());
  TextSettings settings{.lineSpacing = text.GetSettings().lineSpacing, .arch = text.GetSettings().arch};
  const TextKind kind = text.GetTextKind();
  if (kind == TextKind::Straight && text.GetSettings().justify != Justify::Full)
    settings.justify = text.GetSettings().justify;
  if (kind == TextKind::OnPath) settings.startOffset = text.GetSettings().startOffset + advance * kUnitsPerInch;
  // fmod brings the angle within one turn and keeps its sign: 370 becomes 10, and -370 becomes
  // -10.
  if (kind == TextKind::Arch) settings.arch.angle = std::fmod(ZR_GetArchAngleAt(text, advance, archWidth), 360);
  piece.Restore(kind, settings);
  for (const CZR_VyrnObjectGlyph& letter : text.GetLetters(range))
    piece.AddChild(letter.Duplicate(DuplicateFlags::Geometry));
  if (kind == TextKind::Straight || kind == TextKind::Vertical) piece.AlignFrameToLetters();
  piece.UpdateAutoName();
  return copy;
}

ObjectPtr WithCopyOfPath(const CZR_VyrnObject& group, ObjectPtr text) {
  ObjectPtr copy;
  group.WithoutChildren([&] { copy = group.Duplicate(DuplicateFlags::Geometry); });
  copy->AddChild(std::move(text));
  copy->AddChild(ZR_GetTextAndPath(group).path->Duplicate(DuplicateFlags::Geometry));
  return copy;
}

}  // namespace

CZR_VyrnObject* ZR_SplitText(CZR_VyrnObject& object, TextPieces pieces) {
  CZR_VyrnObjectGroupText* const text = ZR_AsTextObject(&object);
  if (!text || !text->GetPage()) return nullptr;
  const bool isCurved = text->IsTextOnPath() || text->GetTextKind() == TextKind::Arch;
  const std::vector<LetterRange> ranges = FindPieces(*text, pieces);
  if (ranges.size() < 2 || (isCurved && pieces == TextPieces::Lines)) return nullptr;
  CZR_VyrnObject& whole = ZR_GetTextAndPath(*text->GetParent()).text ? *text->GetParent() : *text;

  auto folder = std::make_unique<CZR_VyrnObjectGroupFolder>();
  folder->SetName("<Text Folder>");
  const double archWidth = ZR_GetArchLineWidth(*text);
  double advance = 0;
  std::size_t passed = 0;
  for (const LetterRange range : ranges) {
    // `passed` runs on from piece to piece, so blanks between pieces count too: for {0, 2} and {3,
    // 5} the second advance sums letters 0 to 2.
    for (; passed < range.first; ++passed) advance += text->GetLetter(passed).GetAdvance();
    ObjectPtr piece = MakePiece(*text, range, advance, archWidth);
    folder->AddChild(&whole == text ? std::move(piece) : WithCopyOfPath(whole, std::move(piece)));
  }
  CZR_VyrnObject& parent = *whole.GetParent();
  CZR_VyrnObject* const added = parent.InsertChild(std::move(folder), *parent.IndexOfChild(whole));
  added->UpdateTransform();
  return added;
}
