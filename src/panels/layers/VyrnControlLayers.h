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

  void UpdateRows();  // after any change; one of the tree ends a drag
  void CancelDrag();
  TZR_Event<CZR_VyrnControlLayers&> m_OnClickBesideRows, m_OnContextMenu;

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool IsOpaque() const override { return true; }
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent& event) override;
  // The keys are the mat's.
  bool WantsKey(const KeyEvent& event) override;
  bool OnKeyDown(const KeyEvent& event) override;
  bool OnKeyUp(const KeyEvent& event) override;

 private:
  struct Source {  // of the rows
    std::int64_t document = 0, page = 0;
    std::uint64_t stamp = 0;
    friend bool operator==(const Source&, const Source&) = default;
  };
  struct Press {
    std::int64_t id;
    Point at;
    bool hasSelected;                     // the object was not selected before
    std::optional<LayerMarker> marker{};  // once it is a drag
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
  std::int64_t m_spanStart = -1;  // the row that was last pressed without Shift
};

// Names the columns.
class CZR_VyrnControlLayerHeader : public CZR_Control, public ViewClient {
 public:
  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool WantsFocus() const override { return false; }
};
