// All that is set for one model. To keep its state, copy it; copies share the presets that the user adds and deletes.
#pragma once

#include "core/Unit.h"
#include "cutting/marks/VyrnRegMarks.h"
#include "cutting/models/CutterModel.h"
#include "cutting/models/VyrnCutMaterialPresetManager.h"
#include "cutting/models/VyrnCutterSettingsToolData.h"

class CZR_VyrnCutterSettings : public CutterValues {
 public:
  using Tool = CZR_VyrnCutterSettingsToolData;

  explicit CZR_VyrnCutterSettings(const CutterModel& model);

  std::string_view GetName() const { return m_model->GetFileName(); }
  const ModelTraits& GetTraits() const { return *m_model->traits; }
  void ResetToDefaults();  // what the window of the settings shows
  // On a roll a job begins at the origin, until the user chooses otherwise. Tiles and prints lie as on the mat, where
  // they meet what is there already.
  CutMode GetCutMode(bool meetsOthers) const {
    return cutMode.value_or(meetsOthers ? *GetTraits().defaults.cutMode : CutMode::Origin);
  }
  bool CanScore() const;
  const Dialect& GetDialect() const;  // of the chosen language
  MarkKind GetMarkKind() const;       // with the placement that is chosen
  long GetDeepestDepth() const { return std::max(kDeepest - toolSurfaceHeight, 1L); }
  bool hasCut = false;  // it has the values of the last job

  // Lengths, by the steps an inch.
  void SetResolution(long steps);
  Steps GetStepsPerInch(bool isMatVertical) const;  // along the width and the height of such a mat
  double ToDeviceX(Unit unit, double length) const {
    return length / ZR_GetUnitInfo(unit).perInch * double(stepsPerInch.x);
  }
  double ToDeviceY(Unit unit, double length) const {
    return length / ZR_GetUnitInfo(unit).perInch * double(stepsPerInch.y);
  }
  double FromDeviceX(Unit unit, double steps) const { return steps / ToDeviceX(unit, 1); }
  double FromDeviceY(Unit unit, double steps) const { return steps / ToDeviceY(unit, 1); }
  long GetCurveStep() const;
  long GetJogStep(JogStep step) const;
  Steps headOrigin{};  // where the user has put the origin: added to every point, and not saved

  // Ports: each kind keeps its choice.
  const CZR_VyrnDevicePort& GetPort(PortKind kind) const { return m_ports[std::size_t(kind)]; }
  const CZR_VyrnDevicePort& GetPort() const { return GetPort(portKind); }
  void ApplyConnection(const CZR_VyrnDevicePort& port) { m_ports[std::size_t(port.kind)] = port; }

  CZR_String camera{};  // on this computer, that looks at the marks; empty: none
  CZR_VyrnRegMarks* GetRegMarks() { return m_marks ? &*m_marks : nullptr; }  // null: the model has none
  const CZR_VyrnRegMarks* GetRegMarks() const { return m_marks ? &*m_marks : nullptr; }

  // Tools. A slot has one to cut and one to draw, and uses one of them; a slot that there is not stands for the first.
  long GetToolCount() const { return long(m_slots.size()); }
  long ToSlot(long tool) const { return tool >= 0 && tool < GetToolCount() ? tool : 0; }
  Tool& GetTool(long slot, ToolKind kind) { return SlotAt(slot).tools[kind != ToolKind::Cut]; }
  const Tool& GetTool(long slot, ToolKind kind) const {
    return const_cast<CZR_VyrnCutterSettings*>(this)->GetTool(slot, kind);
  }
  Tool& GetTool(long slot) { return GetTool(slot, GetToolKind(slot)); }
  const Tool& GetTool(long slot) const { return GetTool(slot, GetToolKind(slot)); }
  ToolKind GetToolKind(long slot) const { return m_slots[std::size_t(ToSlot(slot))].kind; }
  void SetToolKind(long slot, ToolKind kind) { SlotAt(slot).kind = kind; }
  std::vector<CZR_String> ListToolSlots() const;
  long GetToolIndex() const { return m_toolIndex; }  // the slot that dialogs show
  bool SelectTool(long slot);                        // false: there is none

  // Presets. A tool whose preset is gone has the custom entry of its kind.
  CZR_VyrnCutMaterialPresetManager& GetMaterialPresets() { return m_materials; }
  const CZR_VyrnCutMaterialPresetManager& GetMaterialPresets() const { return m_materials; }
  CZR_VyrnBladePresetManager& GetBladePresets() { return m_blades; }
  const CZR_VyrnBladePresetManager& GetBladePresets() const { return m_blades; }
  const CZR_VyrnCutMaterialPreset& GetMaterialPreset(const Tool& tool) const;
  const CZR_VyrnBladePreset& GetBladePreset(const Tool& tool) const;
  void SetMaterialPreset(Tool& tool, const CZR_VyrnCutMaterialPreset& preset) const;  // with the blade that it names
  // The tool as it works on objects with that preset. If this computer lacks the preset, or it is a custom entry, the
  // tool has its present values.
  Tool GetToolWith(long slot, const CZR_VyrnCutMaterialPreset& preset) const;
  void KeepCustomValues(const Tool& tool);           // custom entries that the tool has take its values
  bool DeleteMaterialPreset(std::string_view name);  // tools that had it keep their values, as custom ones
  bool DeleteBladePreset(std::string_view name);
  void ForgetMissingPresets();                 // tools that name one have their values as custom ones
  std::vector<CZR_String> ListBlades() const;  // a text for each of GetBladePresets().List()

  void LoadPresets(const CZR_Path& folder);
  WriteResult SavePresets(const CZR_Path& folder);

  // Takes all that the windows of a cut change. Other values have windows of their own.
  void TakeCutValues(const CZR_VyrnCutterSettings& from);

  // What is cut with, as projects keep it: an element with the cut mode, and the tools with their presets and values.
  // What is in their holders is the cutter's matter, unless a preset says so.
  CZR_String DescribeMaterial() const;
  void TakeMaterial(const CZR_String& material);  // within the model's ranges
  // A single tool, with what is in its holder; the usual one gives what the text lacks.
  static CZR_String DescribeTool(const Tool& tool);
  Tool ParseTool(const CZR_String& text, const Tool& usual) const;

  // In SettingsXml.cpp. A value that is missing, damaged or out of range stays as it is.
  void WriteModelXml(CZR_XmlWriter& writer) const;
  void ReadModelXml(const CZR_XmlElement& model);

 private:
  struct Slot {
    std::array<Tool, 2> tools;
    ToolKind kind;
  };

  Slot& SlotAt(long slot) { return m_slots[std::size_t(ToSlot(slot))]; }
  void AddDefaultPresets();
  void ResetMarkPlacement();
  Tool MakeTool(long slot, ToolKind kind) const;
  void Limit(Tool& tool, const Tool& usual, bool wasCutHere) const;
  SliderRange GetRange(ToolRange range) const;
  long GetLeastSpeed() const { return std::min(m_model->speeds.least, 1L); }
  Tool ReadWork(CZR_XmlElement element, const Tool& usual) const;
  CZR_Path GetPresetFile(const char* kind, const CZR_Path& folder) const;

  const CutterModel* m_model;
  std::array<CZR_VyrnDevicePort, kPortKindCount> m_ports;
  std::optional<CZR_VyrnRegMarks> m_marks;
  std::vector<Slot> m_slots;
  long m_toolIndex = 0;
  CZR_VyrnCutMaterialPresetManager m_materials;
  CZR_VyrnBladePresetManager m_blades{BladeValues::Offset | BladeValues::Overcut};
};
