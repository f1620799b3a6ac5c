// The section with the layers list, its two buttons and its menu.
#pragma once

#include "panels/VyrnPropertiesSectionUI4.h"
#include "panels/layers/VyrnControlLayers.h"
#include "ui/controls/ControlButtonMenu.h"

class CZR_VyrnPropertiesSectionUI4Layers : public CZR_VyrnPropertiesSectionUI4 {
 public:
  using CZR_VyrnPropertiesSectionUI4::CZR_VyrnPropertiesSectionUI4;
  bool OnCommand(Code command) override;
  void FinishDrag() override { m_list.CancelDrag(); }
  // True once after a click beside the rows. It selects nothing, and the side bar then keeps this section instead of
  // turning to the one for "nothing selected".
  bool TakeClickBesideRows() { return std::exchange(m_wasClickedBesideRows, false); }

 private:
  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override;
  void FillMenu(CZR_Menu& menu) const;

  CZR_VyrnControlLayerHeader m_header;
  CZR_VyrnControlLayers m_list{m_workspace};
  CZR_ControlButton m_newFolder, m_delete;
  CZR_VyrnMenuButton m_menu;
  bool m_wasClickedBesideRows = false;
};
