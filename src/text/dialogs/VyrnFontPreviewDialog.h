// The selected text in every font, as a grid to choose one from.
#pragma once

#include <map>
#include <set>

#include "document/objects/ObjectPtr.h"
#include "text/VyrnFontList.h"
#include "ui/Dialog.h"
#include "ui/controls/CellGrid.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlSlider.h"

class CZR_VyrnWorkspaceUI;

// A click on a cell selects its font, or deselects it, and reaches the dialog as a command.
class CZR_VyrnControlFontPreview : public CellGrid {
 public:
  // `model`: a text, or its group with a path; null: the cells stay empty. It must outlive the control.
  CZR_VyrnControlFontPreview(CZR_VyrnFontList::Fonts fonts, const CZR_VyrnObject* model);

  void SetZoom(double zoom);
  void SetSelectionOnly(bool isOn);
  void ClearSelection();
  const CZR_VyrnFontRef* GetSingleSelectedFont() const;  // null: none or several are selected

  bool IsOpaque() const override { return true; }
  void OnMouseDown(const MouseEvent& event) override;
  void OnSize(long, long) override { Layout(); }

 private:
  struct Grid {
    long left = 0, width = 0, height = 0;  // the place and size of the first cell
    long pitch = 1, rowPitch = 1, columns = 1;
  };
  void OnInit() override { Layout(); }
  void Layout();
  long CountCells() const override { return std::ssize(m_shown); }
  CZR_Rect GetCell(long index) const override;
  void PaintCells(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void PaintCell(CZR_DrawContext& context, std::size_t font, const CZR_Rect& cell);
  const CZR_VyrnObject& GetEntry(std::size_t font);

  const CZR_VyrnFontList::Fonts m_fonts;
  const CZR_VyrnObject* const m_model;
  double m_zoom = 1;
  bool m_selectionOnly = false;
  std::set<std::size_t> m_selection;
  std::vector<std::size_t> m_shown;
  Grid m_grid;
  std::map<std::size_t, ObjectPtr> m_entries;  // each is made when it is first seen
};

class CZR_VyrnFontPreviewDialog : public CZR_Dialog {
 public:
  static void Run(CZR_VyrnWorkspaceUI& workspace);  // a page must be open
  bool OnCommand(Code command) override;

 private:
  explicit CZR_VyrnFontPreviewDialog(const CZR_VyrnObject* model) : m_grid(ZR_FontList().GetList(), model) {}
  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override { m_apply.Enable(m_grid.GetSingleSelectedFont()); }
  bool UpdateDataFromControls() override { return m_grid.GetSingleSelectedFont(); }

  CZR_VyrnControlFontPreview m_grid;
  CZR_ControlSlider m_zoom;
  CZR_ControlCheckBox m_selectionOnly;
  CZR_ControlButton m_apply;
};
