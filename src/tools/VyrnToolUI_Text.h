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
  CZR_VyrnObjectGroupText* GetText() const;  // the selected text; undo may have replaced it since the last call
  // Switches to the tool for the text's kind; null: that is this tool.
  CZR_VyrnToolUI* HandOver(const CZR_VyrnObjectGroupText& text);
  void BeginEditing();
  void Edit(CZR_VyrnObjectGroupText& text);
  void BeginNewText(const ToolEvent& event);
  void OnCaretMoved();
  void Type(std::string_view utf8, TextKind kind);
  void MoveCaret(Key key, unsigned modifiers);
  void DeleteAtCaret(bool isBack, bool isWord);  // or the selected letters, if there are any
  void Copy(const CZR_VyrnObjectGroupText& text) const;

  const TextKind m_kind;
  bool m_isEditing = false;
  bool m_isPressed = false;  // the press has placed the caret: a drag selects letters
};

// The frontmost text at a point (inches): one with a letter's box or outline there, also within groups. The selected
// text comes first, and is found anywhere in its box if no other is there.
CZR_VyrnObjectGroupText* ZR_FindTextAt(CZR_VyrnControlMatUI& mat, Point at);
int ZR_GetTextTool(TextKind kind);

// False: the text is so long that it must be a log or an export; the user has been told so. With the first Hebrew or
// Arabic text, it also tells the user that these do not run from right to left here.
bool ZR_AcceptsText(std::string_view utf8);
void ZR_TypeOnMat(CZR_VyrnWorkspaceUI& workspace, std::string_view utf8, TextKind kind);
