// The mat view: the current page on its cutting mat.
//
// Only Paint draws. Mat and objects are kept in tiles; rulers, frames and a tool's feedback are drawn over them each
// time, and are stored nowhere.
#pragma once

#include <unordered_map>

#include "canvas/Grips.h"
#include "canvas/GuideDrag.h"
#include "canvas/TextCaret.h"
#include "canvas/ToolStack.h"
#include "canvas/VyrnControlMatScrollView.h"
#include "canvas/VyrnDragState.h"
#include "canvas/mat/RegMarksOverlay.h"
#include "canvas/mat/StyledMat.h"
#include "canvas/render/PageRenderer.h"
#include "canvas/render/TileCache.h"
#include "core/events/Event.h"

class CZR_VyrnDocument;
class CZR_VyrnWorkspaceUI;
class OutputPreview;

class CZR_VyrnControlMatUI : public CZR_VyrnControlMatScrollView {
 public:
  explicit CZR_VyrnControlMatUI(CZR_VyrnWorkspaceUI& workspace);
  ~CZR_VyrnControlMatUI() override;

  CZR_VyrnWorkspaceUI& GetWorkspace() const { return m_workspace; }

  void FitMat();  // shows the whole mat; by a setting, also after each resize until the user zooms

  void StepAside();  // fits a fitted mat anew, after the library window has opened or closed over the view
  std::function<long()> findCovered{};  // the right edge, on the screen, of the library window that lies over the view

  // After any change, also of the document, the page or the settings: new tiles only where something looks different.
  void Refresh();
  void RedrawOverlay() { Redraw(); }                     // draws only a tool's feedback anew, and no tile
  void FillWithBareMat(CZR_DrawContext& context) const;  // fills the path, in view points, with the mat without objects

  // Objects that a tool or dialog previews; they belong to no page. They must not change while they are shown.
  void AddOverlayObject(ObjectPtr object, OverlayList list);
  void ClearOverlayObjects();

  // Shows the page as it will be cut, in place of its objects, until Escape or a click with a tool that would edit.
  void ShowOutputPreview();
  void EndPreview();
  bool IsPreviewing() const { return m_preview != nullptr; }
  TZR_Event<bool> m_OnPreview{};  // true: a preview has begun; false: it has ended

  void MakeRoom();  // scroll bars reach what lies beside the mat

  // Tools (MatInput.cpp). The current one gets the input and draws its feedback.
  void SetTools(std::vector<ToolStack::Tool> tools);  // the first is the current one
  void SetTool(int id);  // the user has chosen that tool. A number that no tool has changes nothing
  bool UseTool(int id);  // puts a tool over the chosen one, until a key or the mouse is released
  void RestoreBaseTool();
  void FinishToolActions(Code command = 0);  // before a command, and before another page or document is shown
  const ToolStack& GetTools() const { return m_tools; }
  TZR_Event<int> m_OnTool{};        // another tool is the current one, be it only while a key is held
  TZR_Event<int> m_OnToolValues{};  // what the footer shows of the tool has changed; always 0
  CZR_VyrnToolUI* GetCurrentTool() const { return m_tools.GetCurrent(); }
  void ShowCursor(MatCursor cursor);

  // Drags. One that is lost, or interrupted by a command, ends as Escape would end it.
  void BeginTracking(CZR_VyrnDragState::Kind kind, Point start);  // inches
  void EndTracking(bool restoreBaseTool);
  void CancelTracking();
  CZR_VyrnDragState& GetDrag() { return m_drag; }
  double GetPaintTime() const { return m_paintTime; }  // seconds that the last paint took; 0: none yet in this drag

  ToolEvent MakeToolEvent(const MouseEvent& event) const;
  bool IsSpaceDown() const { return m_isSpaceDown; }  // pressed during a drag

  enum class SelectionLook { Hidden, Frame, Grips };
  void ShowSelection(SelectionLook look);
  void SetGripMode(GripMode mode);
  GripMode GetGripMode() const { return m_gripMode; }
  // Tells the rulers where the selection is while it is dragged; none: it lies where its objects are.
  void ShowDraggedOnRulers(const std::optional<CZR_DoubleRect>& inches) { m_dragged = inches; }
  TZR_Event<const std::optional<CZR_DoubleRect>&> m_OnDrag{};  // the selection's box at each step of a drag; none: over
  // Shows the numbers of what is dragged or drawn until that is over: all of them in the status line, in place of the
  // selection's, and beside the pointer the one that changes.
  enum class Changing { Place, Size, Angle };
  void ShowNumbers(const CZR_DoubleRect& inches, Changing what, double clockwise = 0);
  TextCaret& GetTextCaret() { return m_caret; }

  // A menu was asked for with the right button, on selected objects or on the bare mat.
  enum class ContextMenu { Objects, Mat };
  TZR_Event<ContextMenu> m_OnContextMenu{};

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool IsOpaque() const override { return true; }
  void OnSize(long width, long height) override;
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent& event) override;
  bool OnWheel(const MouseEvent& event) override;
  bool WantsKey(const KeyEvent& event) override;
  bool OnKeyDown(const KeyEvent& event) override;
  bool OnKeyUp(const KeyEvent& event) override;
  void OnMouseLeave() override;
  void OnFocusLost() override;
  std::optional<CZR_Rect> GetTypingPlace() const override;
  bool OnDrop(const DropEvent& event) override;

 private:
  void OnInit() override;
  CZR_DoubleRect GetReach() const override;
  bool IsFitted(const CZR_VyrnDocument& document) const;
  void OnToolChanged();
  void TrackPointer(Point at);
  void TellSelection();
  MatScene MakeScene(const CZR_VyrnDocument& document) const;
  void UpdateTiles(const CZR_VyrnDocument& document);
  void DrawTile(CZR_DrawContext& context, const CZR_DoubleRect& part) const;
  void DrawGrips(CZR_DrawContext& context, const CZR_DoubleRect& frame) const;
  void DrawOverlays(CZR_DrawContext& context) const;

  CZR_VyrnWorkspaceUI& m_workspace;
  ToolStack m_tools;
  CZR_VyrnDragState m_drag;
  GuideDrag m_guideDrag{*this};
  TextCaret m_caret{[this] { RedrawOverlay(); }};
  Point m_pointer{};
  bool m_isSpaceDown = false;
  MatCursor m_cursor{};
  SelectionLook m_selectionLook = SelectionLook::Grips;
  GripMode m_gripMode = GripMode::Basic;
  std::optional<CZR_DoubleRect> m_dragged{};
  double m_paintTime = 0;
  std::string m_numbers{};                              // the text beside the pointer
  std::int64_t m_document = 0;                          // the document whose zoom and scroll position the view has
  std::unordered_map<std::int64_t, double> m_fitted{};  // the zoom at which each document's mat filled the view

  TileCache m_tiles;
  MatScene m_scene{};  // what the mat in the tiles was drawn from
  PageRenderer m_page;
  std::unique_ptr<OutputPreview> m_preview;
  RegMarksOverlay m_marks;
};
