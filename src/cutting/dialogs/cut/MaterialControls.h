// The pane in which a tool's values are set: presets, blade, speeds, forces, passes. The model says which rows it has.
#pragma once

#include <deque>

#include "core/events/Event.h"
#include "cutting/dialogs/CutSession.h"
#include "cutting/dialogs/presets/ToolValues.h"
#include "cutting/models/VyrnCutter.h"
#include "ui/FieldsDialog.h"
#include "ui/controls/ControlEditBox.h"
#include "ui/controls/ControlSlider.h"

// Every change goes into the tool at once: the one that is selected in the settings, unless SetToolData gives another.
class MaterialControls : public FieldsDialog {
 public:
  using Tool = CZR_VyrnCutterSettingsToolData;
  struct Options {
    bool readOnly = false;
    bool toolLocked = false;              // its slot, its kind, and which lines it takes
    bool isPreset = false;                // speed and force can be set even if the jobs do not send them
    const CutSession* session = nullptr;  // with it, the user is told if the project has another material
  };

  MaterialControls(CZR_VyrnCutter& cutter, Options options) : m_cutter(cutter), m_options(options) {}
  bool Create(CZR_Dialog& parent, Code place);  // a widget with a layout

  void SetToolData(Tool& tool);  // edits this tool in place from now on, and none of the settings'
  Tool& GetToolData() const { return m_other ? *m_other : GetSettings().GetTool(GetSettings().GetToolIndex()); }
  void Reload() { UpdateControlsFromData(); }    // the model, its presets or the tool were changed elsewhere
  CZR_String Summarize(const Tool& tool) const;  // "Copy Paper, force 10"; empty: the user sets that on the cutter

  TZR_Event<MaterialControls&> m_OnChange;

  bool OnCommand(Code command) override;

 private:
  struct SliderRow;
  struct ListRow;
  struct Slider {
    const SliderRow& row;
    CZR_Control label{};
    CZR_ControlEditBox text{};
    CZR_ControlSlider slider{};
    CZR_ControlStepper stepper{};
  };
  struct List {
    const ListRow& row;
    CZR_Control label{};
  };

  void InitControls() override;
  void UpdateControlsFromData() override;
  void OnValueChanged(Code) override;
  void OnEditEnd(CZR_Control& control) override;

  CZR_VyrnCutterSettings& GetSettings() const { return m_cutter.GetSettings(); }
  ToolEditor Edit() const { return {GetSettings(), GetToolData()}; }
  bool Has(ModelFlags flags) const { return HasAny(m_cutter.GetTraits().flags, flags); }
  bool Offers(PresetValues bits) const { return HasAny(ZR_GetOfferedValues(m_cutter.GetTraits()), bits); }
  const ValueScale& GetScale(const SliderRow& row) const;
  bool IsSimple(const SliderRow& row) const { return GetSettings().useSimpleSpeed && !GetScale(row).simple.empty(); }

  void AddNotes();
  void AddToolChoices();
  void AddPresetLists();
  void AddPresetButtons();
  void AddValueList(const ListRow& row);
  void AddBladeLength(BladeLength which, Code label, Code box, Code list, double mostByArrows);
  bool IsShown(const ListRow& row) const;
  std::vector<TextId> ListActions() const;
  int GetAction() const;  // the index of the tool's action in that list
  bool AsksForPenAndBlade() const { return HasAny(m_cutter.GetTraits().flags2, ModelFlags2::MixedJobs); }  // by itself
  bool DrawsAndCuts() const;  // first with a pen in the tool's place, then with the blade
  bool HasLinesToDraw() const;
  CZR_String Describe(const Tool& tool, const Tool& other) const;
  std::vector<long> ListSlotsInUse() const;                  // by the drawing
  const CZR_VyrnCutterSettings* GetProjectSettings() const;  // null: it was not cut with this model
  CZR_String CompareMaterials() const;
  void ShowSlider(Slider& controls);
  SliderRange GetRange(const SliderRow& row) const;
  CZR_String FormatPosition(const SliderRow& row, long position) const;
  void TakeTyped(Slider& controls);

  bool TakeSlider(Code command);
  void SelectTool(long slot, ToolKind kind);
  void SelectAction(TextId action);
  void SelectMaterial(const CZR_VyrnCutMaterialPreset& preset);
  void SelectBlade(const CZR_VyrnBladePreset& blade);
  void TakeOtherMaterial();
  void AddMaterialPreset();
  void AddBladePreset();
  void RemovePreset(bool isBlade);

  CZR_VyrnCutter& m_cutter;
  const Options m_options;
  Tool* m_other = nullptr;

  std::deque<Slider> m_sliders;
  std::deque<List> m_lists;
};
