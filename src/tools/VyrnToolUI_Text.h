// Typing on the mat: one tool for each kind of text. A click on a text of another kind chooses the tool of that one.
#pragma once

#include "canvas/VyrnToolUI.h"
#include "text/VyrnTextStyle.h"

class CZR_VyrnObjectGroupText;
class CZR_VyrnPage;
class CZR_VyrnWorkspaceUI;

class CZR_VyrnToolUI_Text : public CZR_VyrnToolUI {
 public:
  CZR_VyrnToolUI_Text(CZR_VyrnControlMatUI& mat, TextKind kind) : CZR_VyrnToolUI(mat), m_kind(kind) {}

  bool OnMouseDown(const ToolEvent& event) override;
  bool OnMouseDragged(const ToolEvent& event) override;
  bool OnMouseUp(const ToolEvent& event) override;
  bool OnDoubleClick(const ToolEvent& event) override;
  bool OnKeyDown(const KeyEvent& event) override;
  bool OnCommand(Code command) override;
  bool GoesOnAfter(Code command) const override;
  bool Cancel() override;
  void Deactivate() override;
  void OnSuspend() override;
  void OnResume() override { OnRefresh(); }
  void OnRefresh() override;
  void DrawOverlay(CZR_DrawContext& context) const override;

 private:
  CZR_VyrnObjectGroupText* GetText() const;  // the selected one; undo may have replaced it since the last call
  CZR_VyrnToolUI* HandOver(const CZR_VyrnObjectGroupText& text);  // to the tool of its kind; null: that is this one
  void BeginEditing();
  void Edit(CZR_VyrnObjectGroupText& text);
  void BeginNewText(const ToolEvent& event);
  void OnCaretMoved();
  void Type(std::string_view utf8, TextKind kind);
  void MoveCaret(Key key, unsigned modifiers);
  void DeleteAtCaret(bool isBack, bool isWord);  // or the selected letters, where there are any
  void Copy(const CZR_VyrnObjectGroupText& text) const;

  const TextKind m_kind;
  bool m_isEditing = false;
  bool m_isPressed = false;  // and has placed the caret
};

// The frontmost text with a letter's box or its outline at a point (inches), also within groups. The selected one comes
// first, and is found anywhere in its own box when no other is there.
CZR_VyrnObjectGroupText* ZR_FindTextAt(CZR_VyrnControlMatUI& mat, Point at);
int ZR_GetTextTool(TextKind kind);

// As ZR_TypeText; a new text begins where it can be seen.
// False: a whole log, or an export. The user is told so, and once that what runs from right to left does not here.
bool ZR_AcceptsText(std::string_view utf8);
void ZR_TypeOnMat(CZR_VyrnWorkspaceUI& workspace, std::string_view utf8, TextKind kind);
