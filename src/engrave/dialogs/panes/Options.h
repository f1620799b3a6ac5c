// The panes that are little more than their rows.
#pragma once

#include "engrave/dialogs/EngravePane.h"

// Placement, corrections, and how the raster is sent.
class CZR_VyrnEngraveSettingsPane_Advanced : public EngravePane {
 public:
  using EngravePane::EngravePane;

 private:
  void InitControls() override;
  void ShowRules() override;
};

// The field, which is the document's mat, and the rotary attachment.
class CZR_VyrnEngraveSettingsPane_Paper : public EngravePane {
 public:
  using EngravePane::EngravePane;

 private:
  void InitControls() override;
  void ShowRules() override;
  void FitFieldToRotary(Preset& preset) const;
};

// How greys become dots.
class CZR_VyrnEngraveSettingsPane_Raster : public EngravePane {
 public:
  using EngravePane::EngravePane;

 private:
  void InitControls() override;
  void ShowRules() override;
};

// How steep the shoulders of a stamp are, with a drawing of their profile.
class CZR_VyrnEngraveSettingsPane_Stamp : public EngravePane {
 public:
  using EngravePane::EngravePane;

 private:
  class Profile : public CZR_Control, public ViewClient {
   public:
    void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
    bool WantsFocus() const override { return false; }

    std::array<long, 16> levels{};
  };

  void InitControls() override;
  void ShowRules() override;

  Profile m_profile;
};
