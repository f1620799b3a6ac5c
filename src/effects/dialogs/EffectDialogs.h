// The two kinds of dialogs for effects. Rows in EffectRows.cpp give each effect its fields and its function.
#pragma once

#include "effects/Shadows.h"
#include "effects/VyrnFx.h"
#include "effects/dialogs/VyrnFxDialog.h"

// Replaces the selection by its warped shapes.
class WarpDialog : public CZR_VyrnFxDialog {
 public:
  // `box` is that of the objects that are bent.
  struct Effect {
    std::function<void(FieldsDialog& dialog, const CZR_DoubleRect& box)> addFields;
    std::function<Warp(const CZR_DoubleRect& box)> make;
    std::function<void()> remember{};  // keeps the values for the next time, once the user has confirmed them
  };
  WarpDialog(CZR_VyrnWorkspaceUI& workspace, Effect effect, std::string_view editName);

 private:
  void InitControls() override;
  void UpdatePreview() override;
  void OnValuesConfirmed() override;
  bool Prepare() override;
  bool Apply() override;
  Fx::Fault Compute() { return m_fx.Compute(m_effect.make(m_fx.GetSourceBounds())); }

  Effect m_effect;
  CZR_VyrnFx m_fx;
};

// Puts a new object, such as a shadow, behind the selection.
class BackdropDialog : public CZR_VyrnFxDialog {
 public:
  struct Effect {
    std::function<void(FieldsDialog& dialog)> addFields;
    std::function<Backdrop(Foreground& foreground, Purpose purpose)> make;
    OverlayList shown = OverlayList::Under;
  };
  BackdropDialog(CZR_VyrnWorkspaceUI& workspace, Effect effect, std::string_view editName);

 protected:
  void InitControls() override;
  bool Prepare() override;
  bool Apply() override;

  Effect m_effect;
  ObjectPtr m_result;

 private:
  void UpdatePreview() override;

  Foreground m_foreground;
};

// The extrusion: it previews as soon as it opens, does not select its result, and closes when nothing is selected.
class CZR_VyrnFxExtrudeDialog : public BackdropDialog {
 public:
  CZR_VyrnFxExtrudeDialog(CZR_VyrnWorkspaceUI& workspace, Effect effect);

 private:
  void InitControls() override;
  bool Prepare() override;
  bool Apply() override;

  bool m_previews = true;
};
