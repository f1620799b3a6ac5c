#include "tools/VyrnToolUI_Text.h"

#include "canvas/VyrnControlMatUI.h"
#include "core/MessageBox.h"
#include "core/platform/Clipboard.h"
#include "core/text/Unicode.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectHit.h"
#include "document/picking/NearInk.h"
#include "draw/DrawContext.h"
#include "geometry/PageUnits.h"
#include "text/SelectionText.h"
#include "text/Typing.h"
#include "tools/Tools.h"
#include "tools/VyrnPropTextInputDialog.h"
#include "ui/Arrows.h"
#include "workspace/CommandCodes.h"
#include "workspace/ToolIds.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kNeedsPathTitle{3182};
constexpr TextId kNeedsPath{3183};
constexpr TextId kTooLong{19020}, kRunsLeft{19101};
}  // namespace Text

namespace {

double GetReach(const CZR_VyrnControlMatUI& mat) { return 5 / mat.GetGeometry().GetZoom(); }  // five points

// Gives what is selected with a text: one on a path is selected together with its path.
CZR_VyrnObject& WholeOf(CZR_VyrnObjectGroupText& text) {
  return ZR_GetTextAndPath(*text.GetParent()).text ? *text.GetParent() : text;
}

// Finds the path for a new text: the frontmost outline at that point, also within groups.
CZR_VyrnObject* FindOutlineAt(CZR_VyrnPage& page, Point at, double reach) {
  CZR_VyrnObject* const hit = page.FindObjectAtPoint(at, reach);
  if (!hit || !hit->IsGroup()) return hit;
  CZR_VyrnObject* found = nullptr;
  hit->Walk([&](CZR_VyrnObject& part) {
    if (!part.IsGroup() && ZR_IsPickedAt(part, at, reach)) found = &part;
  });
  return found;
}

// Where the word before the caret begins, or the one after it.
std::size_t FindNextWord(const CZR_VyrnObjectGroupText& text, bool isBack) {
  const std::u16string letters = text.GetText();
  const auto isBlank = [&letters](std::size_t i) { return letters[i] == u' ' || letters[i] == u'\n'; };
  std::size_t at = std::min(text.GetCursor().caret, letters.size());
  if (isBack) {
    while (at > 0 && isBlank(at - 1)) --at;
    while (at > 0 && !isBlank(at - 1)) --at;
  } else {
    while (at < letters.size() && !isBlank(at)) ++at;
    while (at < letters.size() && isBlank(at)) ++at;
  }
  return at;
}

// Moves the caret by an arrow key, Home or End. With Ctrl it goes by words, and to the ends of the whole text.
void MoveByKey(CZR_VyrnObjectGroupText& text, Key key, bool hasCtrl) {
  const bool isBack = key == Key::Left || key == Key::Up;
  if (key == Key::Home || key == Key::End) {
    if (hasCtrl)
      text.SetCaret(key == Key::Home ? 0 : text.GetLetterCount());
    else
      text.MoveCursorToEdge(key == Key::End);
  } else if (key == Key::Up || key == Key::Down) {
    text.MoveCursorByLine(isBack ? -1 : 1);
  } else if (hasCtrl) {
    text.SetCaret(FindNextWord(text, isBack));
  } else {
    text.MoveCursorBy(isBack ? -1 : 1);
  }
}

}  // namespace

int ZR_GetTextTool(TextKind kind) {
  constexpr int kTools[] = {ToolId::Text, ToolId::VerticalText, ToolId::PathText, ToolId::ArchText};
  return kTools[int(kind)];
}

// A click on a letter finds its text, even below the empty lines of another one. Where several are hit alike, the
// selected text comes first, then the frontmost one.
CZR_VyrnObjectGroupText* ZR_FindTextAt(CZR_VyrnControlMatUI& mat, Point at) {
  enum Hit { None, InFrame, InLines, OnInk };  // the later, the better
  CZR_VyrnPage& page = *mat.GetWorkspace().GetCurrentPage();
  CZR_VyrnObjectGroupText* const selected = ZR_GetSingleText(page.GetSelection());
  const auto hitOf = [&](CZR_VyrnObjectGroupText& text) {
    const CZR_VyrnObject& whole = WholeOf(text);
    if (ZR_IsPickedAt(whole, at, GetReach(mat)) || ZR_IsNearInk(whole, at, GetReach(mat))) return OnInk;
    if (text.FindPlaceAt(at * kUnitsPerInch)) return InLines;
    return &text == selected && ZR_HitTestPoint(text, at, {}) ? InFrame : None;
  };
  std::pair best(None, false);  // how well the text is hit, and whether it is the selected one
  CZR_VyrnObjectGroupText* found = nullptr;
  page.GetRoot().Walk([&](CZR_VyrnObject& object) {
    if (!object.IsGroup() || !object.IsVisible() || object.IsLocked()) return false;
    if (!object.IsText()) return true;
    CZR_VyrnObjectGroupText& text = *ZR_AsTextObject(&object);
    const std::pair hit(hitOf(text), &text == selected);
    if (hit.first == None || hit < best) return false;
    best = hit;
    found = &text;
    return false;
  });
  return found;
}

bool ZR_AcceptsText(std::string_view utf8) {
  constexpr std::size_t kLongest = 50'000;  // bytes; each letter becomes an object: this many take two seconds
  if (utf8.size() > kLongest) {
    ZR_MessageBoxById(Text::kTooLong, utf8.size() / 1000, kLongest / 1000);
    return false;
  }
  const auto runsLeft = [](char16_t letter) {  // Hebrew to Arabic Extended, and the forms of both
    return (letter >= 0x590 && letter < 0x900) || (letter >= 0xFB1D && letter < 0xFE00) ||
           (letter >= 0xFE70 && letter < 0xFEFF);
  };
  static bool wasTold = false;
  if (!wasTold && std::ranges::any_of(ZR_Utf8ToUtf16(ZR_ValidUtf8(utf8)), runsLeft)) {
    wasTold = true;
    CZR_MessageBox{ZR_MB_OK | ZR_MB_ICONINFO, CZR_String(Text::kProduct), CZR_String(Text::kRunsLeft)}.Show();
  }
  return true;
}

void ZR_TypeOnMat(CZR_VyrnWorkspaceUI& workspace, std::string_view utf8, TextKind kind) {
  if (!ZR_AcceptsText(utf8)) return;
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  if (!page.GetSelection().textEditActive && !ZR_GetSingleText(page.GetSelection())) {
    const MatGeometry& geometry = workspace.GetMatView().GetGeometry();
    Point& at = page.GetDocument().insertionPoint;
    if (at.y < ZR_TextStyle().size) at.y += ZR_TextStyle().size;  // the letters stand on it, and must be on the mat
    if (!geometry.IsPointInView(at)) at = geometry.GetDefaultPlacePoint();
  }
  ZR_TypeText(page, utf8, kind);
}

CZR_VyrnObjectGroupText* CZR_VyrnToolUI_Text::GetText() const {
  return GetPage() ? ZR_GetSingleText(GetPage()->GetSelection()) : nullptr;
}

CZR_VyrnToolUI* CZR_VyrnToolUI_Text::HandOver(const CZR_VyrnObjectGroupText& text) {
  if (text.GetTextKind() == m_kind) return nullptr;
  m_mat.GetWorkspace().SelectTool(ZR_GetTextTool(text.GetTextKind()));
  return m_mat.GetCurrentTool();
}

void CZR_VyrnToolUI_Text::BeginEditing() { m_isEditing = GetPage()->GetSelection().textEditActive = true; }

void CZR_VyrnToolUI_Text::Edit(CZR_VyrnObjectGroupText& text) {
  BeginEditing();
  if (&text == GetText()) return;
  if (CZR_VyrnObjectGroupText* const last = GetText()) last->SetCaret(0);
  GetPage()->GetSelection().Clear();
  GetPage()->GetSelection().Add(WholeOf(text));
}

void CZR_VyrnToolUI_Text::OnCaretMoved() {
  ZR_GatherTextStyle(GetPage()->GetSelection());
  OnRefresh();
  m_mat.GetWorkspace().Changed(Change::Selection);
}

bool CZR_VyrnToolUI_Text::OnMouseDown(const ToolEvent& event) {
  CZR_VyrnObjectGroupText* const text = ZR_FindTextAt(m_mat, event.doc);
  if (!text) {
    BeginNewText(event);
    return true;
  }
  if (CZR_VyrnToolUI* const other = HandOver(*text)) return other->OnMouseDown(event);
  Edit(*text);
  text->SetCaret(text->FindNearestPlace(event.doc * kUnitsPerInch));
  if (event.clicks == 3 && !ZR_TypesInDialog()) {  // the dialog opens when a drag ends
    text->SelectLine();
    OnCaretMoved();
    return true;
  }
  m_isPressed = true;
  m_mat.BeginTracking(CZR_VyrnDragState::Letters, event.doc);
  OnCaretMoved();
  return true;
}

void CZR_VyrnToolUI_Text::BeginNewText(const ToolEvent& event) {
  CZR_VyrnPage& page = *GetPage();
  Deactivate();  // ends the text that was typed until now
  ZR_RemoveEmptyTexts(page);
  if (m_kind == TextKind::OnPath) {
    CZR_VyrnObject* const path = FindOutlineAt(page, event.doc, GetReach(m_mat));
    if (!path || !ZR_AttachTextToPath(page, *path, event.doc)) {
      CZR_MessageBox{ZR_MB_OK | ZR_MB_ICONINFO, CZR_String(Text::kNeedsPathTitle), CZR_String(Text::kNeedsPath)}.Show();
      return;
    }
  } else {
    page.GetSelection().Clear();
    page.GetDocument().insertionPoint = event.doc;
  }
  BeginEditing();
  m_isPressed = true;
  OnCaretMoved();
}

bool CZR_VyrnToolUI_Text::OnMouseDragged(const ToolEvent& event) {
  if (m_mat.GetDrag().GetKind() != CZR_VyrnDragState::Letters) {
    const CZR_VyrnObjectGroupText* const below = ZR_FindTextAt(m_mat, event.doc);
    m_mat.ShowCursor(ZR_FindTool(ZR_GetTextTool(below ? below->GetTextKind() : m_kind))->cursor);
  } else if (CZR_VyrnObjectGroupText* const text = GetText()) {
    text->SetCursor({text->GetCursor().anchor, text->FindNearestPlace(event.doc * kUnitsPerInch)});
    OnRefresh();
  }
  return true;
}

bool CZR_VyrnToolUI_Text::OnMouseUp(const ToolEvent& event) {
  if (!std::exchange(m_isPressed, false) || !GetPage()) return true;
  OnMouseDragged(event);
  m_mat.EndTracking(false);
  OnCaretMoved();
  if (ZR_TypesInDialog()) CZR_VyrnPropTextInputDialog::Run(m_mat.GetWorkspace(), m_kind);
  return true;
}

bool CZR_VyrnToolUI_Text::OnDoubleClick(const ToolEvent& event) {
  CZR_VyrnObjectGroupText* const text = ZR_FindTextAt(m_mat, event.doc);
  if (!text || ZR_TypesInDialog()) return false;
  if (CZR_VyrnToolUI* const other = HandOver(*text)) return other->OnDoubleClick(event);
  Edit(*text);
  text->SetCaret(text->FindNearestPlace(event.doc * kUnitsPerInch));
  text->SelectWord();
  OnCaretMoved();
  return true;
}

void CZR_VyrnToolUI_Text::Type(std::string_view utf8, TextKind kind) {
  ZR_TypeOnMat(m_mat.GetWorkspace(), utf8, kind);
  if (!GetText()) return;
  BeginEditing();
  OnRefresh();
}

// Shift selects the letters between the old place and the new one.
void CZR_VyrnToolUI_Text::MoveCaret(Key key, unsigned modifiers) {
  CZR_VyrnObjectGroupText* const text = GetText();
  if (!text) return;
  BeginEditing();
  const bool selects = modifiers & kShift;
  const std::size_t anchor = text->GetCursor().anchor;
  if (selects) text->SetCaret(text->GetCursor().caret);
  MoveByKey(*text, key, modifiers & kCommand);
  if (selects) text->SetCursor({anchor, text->GetCursor().caret});
  OnCaretMoved();
}

void CZR_VyrnToolUI_Text::DeleteAtCaret(bool isBack, bool isWord) {
  CZR_VyrnObjectGroupText* const text = GetText();
  if (!text) return;
  BeginEditing();
  const bool hasSelection = text->GetSelection().GetCount() > 0;
  if (isWord && !hasSelection) text->SetCursor({text->GetCursor().anchor, FindNextWord(*text, isBack)});
  ZR_DeleteTextAtCursor(*GetPage(), isBack);
  OnCaretMoved();
}

bool CZR_VyrnToolUI_Text::OnKeyDown(const KeyEvent& event) {
  if (!GetPage()) return false;
  if (ZR_GetArrowDirection(event.key) || event.key == Key::Home || event.key == Key::End) {
    MoveCaret(event.key, event.modifiers);
    return true;
  }
  switch (event.key) {
    // Shift and Ctrl together put the selection tool over this one, until a key is released.
    case Key::Shift:
    case Key::Command:
      return event.modifiers & (event.key == Key::Shift ? kCommand : kShift) && m_mat.UseTool(ToolId::Arrow);
    case Key::Return:
      Type("\n", TextKind::Straight);  // a text that begins with Return has always been a straight one
      return true;
    case Key::Delete:
    case Key::Backspace:
      DeleteAtCaret(event.key == Key::Backspace, event.modifiers & kCommand);
      return true;
    default:
      if (event.text.empty() || event.modifiers & (kCommand | kOption)) return false;
      Type(event.text, m_kind);
      return true;
  }
}

// With no letters selected and the caret at the text's start, the whole text is copied.
void CZR_VyrnToolUI_Text::Copy(const CZR_VyrnObjectGroupText& text) const {
  const LetterRange range = text.GetSelection().end == 0 ? text.GetAll() : text.GetSelection();
  if (range.GetCount() > 0) ZR_Clipboard().SetText(ZR_Utf16ToUtf8(text.GetText(range)));
}

bool CZR_VyrnToolUI_Text::OnCommand(Code command) {
  if (command == CommandCode::kPaste && ZR_Clipboard().GetContent() == CZR_Clipboard::Content::Text) {
    Type(ZR_Clipboard().GetText().value_or(""), m_kind);
    return true;
  }
  CZR_VyrnObjectGroupText* const text = GetText();
  if (!text) return false;
  if (command == CommandCode::kCopy) {  // always the letters: the selection tool copies the text as an object
    Copy(*text);
    return true;
  }
  if (m_isEditing && command == CommandCode::kSelectAll) {
    text->SelectAll();
    OnCaretMoved();
    return true;
  }
  // Cut without selected letters does nothing: the window's own command would take the whole text.
  if (m_isEditing && command == CommandCode::kCut && text->GetSelection().GetCount() == 0) return true;
  if (text->GetSelection().GetCount() == 0 || (command != CommandCode::kCut && command != CommandCode::kDelete))
    return false;
  if (command == CommandCode::kCut) Copy(*text);
  DeleteAtCaret(false, false);
  return true;
}

bool CZR_VyrnToolUI_Text::GoesOnAfter(Code command) const {
  return command == CommandCode::kUndo || command == CommandCode::kRedo;
}

bool CZR_VyrnToolUI_Text::Cancel() {
  m_isPressed = false;
  if (m_mat.GetDrag().IsDragging()) {
    m_mat.EndTracking(false);
  } else {
    m_mat.GetWorkspace().SelectTool(ToolId::Arrow);
  }
  return true;
}

void CZR_VyrnToolUI_Text::Deactivate() {
  if (!std::exchange(m_isEditing, false)) return;
  OnSuspend();
  CZR_VyrnPage* const page = GetPage();
  if (!page) return;
  if (CZR_VyrnObjectGroupText* const text = GetText()) text->SetCaret(text->GetCursor().caret);
  ZR_RemoveEmptyTexts(*page);
  page->GetSelection().textEditActive = false;
  m_mat.GetWorkspace().Changed(Change::Selection);
}

void CZR_VyrnToolUI_Text::OnSuspend() { m_mat.GetTextCaret().Show(false, nullptr); }

void CZR_VyrnToolUI_Text::OnRefresh() {
  CZR_VyrnPage* const page = GetPage();
  if (!m_isEditing || !page) return;
  BeginEditing();  // undo may have replaced the page
  const double size = ZR_TextStyle().size;
  const CZR_VyrnObjectGroupText* const text = GetText();
  const auto [from, to] = text ? text->GetCursorRect(size) : ZR_GetNewCaret(m_kind, size);
  const Point at = text ? Point{} : page->GetDocument().insertionPoint * kUnitsPerInch;
  m_mat.GetTextCaret().Show(text || m_kind != TextKind::OnPath, m_mat.GetDialog());
  m_mat.GetTextCaret().SetLine(from + at, to + at);
}

// Selected letters are marked by half-transparent boxes. Those of one colour are filled together, or they would be
// darker where they overlap.
void CZR_VyrnToolUI_Text::DrawOverlay(CZR_DrawContext& context) const {
  const CZR_VyrnObjectGroupText* const text = m_isEditing ? GetText() : nullptr;
  if (!text) return;
  const MatGeometry& geometry = m_mat.GetGeometry();
  const CZR_DoubleRect seen = geometry.GetVisibleInches();
  context.SetFillRule(0);  // by winding
  std::optional<CZR_Color> color;
  for (const CZR_VyrnObjectGlyph& letter : text->GetLetters(text->GetSelection())) {
    const auto [a, b, c, d] = letter.GetHiliteBox();
    const Point corners[] = {a * (1 / kUnitsPerInch), b * (1 / kUnitsPerInch), c * (1 / kUnitsPerInch),
                             d * (1 / kUnitsPerInch)};
    CZR_DoubleRect box{corners[0].x, corners[0].y, corners[0].x, corners[0].y};
    for (const Point corner : corners) box.Include(corner);
    if (!box.Overlaps(seen)) continue;
    if (color != letter.GetHiliteColor()) {
      context.Fill();
      context.SetColorAlpha(color.emplace(letter.GetHiliteColor()), 0.55);
    }
    const Point last = geometry.DocToView(corners[3]);
    context.MoveTo(last.x, last.y);
    for (const Point corner : corners) context.LineTo(geometry.DocToView(corner).x, geometry.DocToView(corner).y);
  }
  context.Fill();
}
