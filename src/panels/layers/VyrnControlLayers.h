// The list of the current page's objects: the user selects, hides, locks, opens and drags them there.
#pragma once

#include <optional>

#include "core/events/Event.h"
#include "panels/layers/LayerPictures.h"
#include "ui/controls/ControlScrollView.h"

class CZR_VyrnWorkspaceUI;

class CZR_VyrnControlLayers : public CZR_ControlScrollViewContent {
 public:
  explicit CZR_VyrnControlLayers(CZR_VyrnWorkspaceUI& workspace) : m_workspace(workspace) {}

  void UpdateRows();  // call it after any change; if the tree has changed, a drag ends
  void CancelDrag();
  TZR_Event<CZR_VyrnControlLayers&> m_OnClickBesideRows, m_OnContextMenu;

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool IsOpaque() const override { return true; }
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent& event) override;
  // Keys go to the mat, as if it had the focus.
  bool WantsKey(const KeyEvent& event) override;
  bool OnKeyDown(const KeyEvent& event) override;
  bool OnKeyUp(const KeyEvent& event) override;

 private:
  struct Source {  // what the rows were made from
    std::int64_t document = 0, page = 0;
    std::uint64_t stamp = 0;
    friend bool operator==(const Source&, const Source&) = default;
  };
  struct Press {
    std::int64_t id;
    Point at;
    bool hasSelected;                     // the press has selected the object: the release does not deselect it
    std::optional<LayerMarker> marker{};  // none: the pointer has not moved far enough for a drag
    bool isScrolling = false;
  };

  LayerRows GetRowsIn(long top, long bottom) const;
  void AskForMenu(CZR_VyrnObject* object);
  void PressColumns(CZR_VyrnObject& object, Point at);
  void PressName(CZR_VyrnObject& object, const LayerRow& row, const MouseEvent& event);
  void SelectSpanTo(CZR_VyrnObject& object);
  void ScrollWhileOutside();

  CZR_VyrnWorkspaceUI& m_workspace;
  Source m_source;
  std::vector<LayerRow> m_rows;
  LayerPictures m_pictures;
  std::optional<Press> m_press;
  std::int64_t m_spanStart = -1;  // the row that was last pressed without Shift: a press with Shift selects from there
};

// The titles of the list's columns.
class CZR_VyrnControlLayerHeader : public CZR_Control, public ViewClient {
 public:
  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool WantsFocus() const override { return false; }
};
