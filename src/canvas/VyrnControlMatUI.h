// The mat view: the current page on its cutting mat.
//
// Only Paint draws. Mat and objects are kept in tiles; rulers, frames and a tool's feedback are drawn over them each
// time, and are stored nowhere.
#pragma once

#include "canvas/VyrnControlMatScrollView.h"
#include "canvas/VyrnToolUI.h"
#include "canvas/mat/StyledMat.h"
#include "canvas/render/PageRenderer.h"
#include "canvas/render/TileCache.h"

class CZR_VyrnDocument;
class CZR_VyrnWorkspaceUI;

class CZR_VyrnControlMatUI : public CZR_VyrnControlMatScrollView {
 public:
  explicit CZR_VyrnControlMatUI(CZR_VyrnWorkspaceUI& workspace) : m_workspace(workspace) {}

  CZR_VyrnWorkspaceUI& GetWorkspace() const { return m_workspace; }

  // After any change, also of the document, the page or the settings: new tiles only where something looks different.
  void Refresh();
  void RedrawOverlay() { Redraw(); }  // feedback moved: paint, draw no tile

  // It gets the input and draws its feedback. Not owned; null: none.
  void SetCurrentTool(CZR_VyrnToolUI* tool);
  CZR_VyrnToolUI* GetCurrentTool() const { return m_tool; }
  ToolEvent MakeToolEvent(const MouseEvent& event) const;
  Point GetPointer() const { return m_pointer; }  // where the mouse was last, in view points

  enum class SelectionLook { Hidden, Frame, Grips };
  void ShowSelection(SelectionLook look);
  void ShowDraggedOnRulers(bool shown) { m_marksDragged = shown; }  // while the selection is moved or transformed

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool IsOpaque() const override { return true; }
  void OnSize(long width, long height) override;
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent& event) override;
  void OnWheel(const MouseEvent& event) override;
  bool OnKeyDown(const KeyEvent& event) override;
  bool OnDrop(const DropEvent& event) override;

 private:
  void OnInit() override { Refresh(); }
  MatScene MakeScene(const CZR_VyrnDocument& document) const;
  void UpdateTiles(const CZR_VyrnDocument& document);
  void DrawTile(CZR_DrawContext& context, const CZR_DoubleRect& part) const;
  void DrawOverlays(CZR_DrawContext& context) const;

  CZR_VyrnWorkspaceUI& m_workspace;
  CZR_VyrnToolUI* m_tool = nullptr;
  Point m_pointer{};
  SelectionLook m_selectionLook = SelectionLook::Grips;
  bool m_marksDragged = false;
  std::int64_t m_document = 0;  // whose zoom and scroll position these are

  TileCache m_tiles;
  MatScene m_scene{};  // as it is in the tiles
  PageRenderer m_page;
};
