// The window in which a page's tiles are laid out.
#pragma once

#include "canvas/preview/KeptPreview.h"
#include "cutting/jobs/TilingEdits.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlEditBoxMeasure.h"
#include "ui/controls/HtmlView.h"

class CZR_VyrnWorkspaceUI;

// After an edit the dialog gets its code.
class CZR_VyrnControlTilePreview : public LinePreview {
 public:
  explicit CZR_VyrnControlTilePreview(CZR_VyrnTilingData& tiling) : m_tiling(tiling) {}
  void Refresh();  // the tiles have changed

  std::optional<TileLine> tool = TileLine{};  // none: it removes tiles

 private:
  Guide OnPress(Point inches) override;
  void OnRelease(Point inches) override;
  void OnHover(Point inches) override;
  void DrawLive(CZR_DrawContext& context) override;
  std::optional<CZR_VyrnTilingEdge> FindEdge(Point inches) const;

  CZR_VyrnTilingData& m_tiling;
  std::optional<CZR_VyrnTilingEdge> m_edge;  // the dragged one
  std::optional<CZR_DoubleRect> m_area;
};

// It works on a copy of the current page's tiling, which OK and Export give to the page.
class CZR_VyrnTilingDialog : public CZR_Dialog {
 public:
  // During a cut the current page must stay the same: no pages can be made then.
  explicit CZR_VyrnTilingDialog(CZR_VyrnWorkspaceUI& workspace, bool isDuringCut = false);
  bool Run();  // false: cancelled

  bool OnCommand(Code command) override;

 private:
  struct AxisControls {
    CZR_VyrnTilingData::Axis& axis;
    CZR_ControlDropList mode{};
    CZR_ControlEditBoxMeasure value{}, overlap{};
    CZR_ControlCheckBox overlaps{};
  };

  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override;
  void OnEditEnd(CZR_Control& control) override;
  void ShowAxis(AxisControls& its);
  void SetAxis(CZR_VyrnTilingData::Axis& axis, const CZR_VyrnTilingData::Axis& next);
  void SetTool(Code button);
  void Reset();

  CZR_VyrnWorkspaceUI& m_workspace;
  CZR_VyrnPage& m_page;
  const Unit m_unit;
  const bool m_isDuringCut;
  CZR_VyrnTilingData m_tiling;
  AxisControls m_columns{m_tiling.columns}, m_rows{m_tiling.rows};
  CZR_VyrnControlTilePreview m_preview{m_tiling};
  std::array<CZR_ControlButtonSticky, 5> m_tools;
  CZR_ControlButton m_toPages;
  HtmlView m_hints;
};
