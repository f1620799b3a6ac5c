// The window of a model's own settings. Its model says which rows it has; it edits a copy, which OK keeps and saves.
#pragma once

#include "cutting/models/VyrnCutter.h"
#include "ui/FieldsDialog.h"
#include "ui/controls/ControlEditBox.h"

class CZR_VyrnDocument;

class CZR_VyrnCutterSettingsDialog : public FieldsDialog {
 public:
  // The document tells how the mat lies on which the cutter is calibrated; null: none is open, and it stands upright.
  CZR_VyrnCutterSettingsDialog(CZR_VyrnCutter& cutter, const CZR_VyrnDocument* document, Unit unit);
  Code Run();

  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;
  void OnEditEnd(CZR_Control& control) override;
  void OnValueChanged(Code) override { UpdateControlsFromData(); }
  void OnValueRefused(Code code) override;

  bool Has(DialogGroups groups) const { return HasAny(m_edit.GetTraits().dialogGroups, groups); }
  void ShowFor(DialogGroups groups, std::initializer_list<Code> codes);
  template <class Value>
  void AddChoice(Code code, const std::vector<std::pair<Value, CZR_String>>& items, std::function<Value()> get,
                 std::function<void(Value)> set);

  void AddCalibration();
  void AddMeasuredAxis(Code length, Code steps, double Point::*axis);
  void AddStepSizes();
  void AddConnection();
  void AddTools();
  void AddMotion();
  void TakeTestLine();
  double GetUnitsPerInch() const { return ZR_GetUnitInfo(Unit(m_resolutionUnit)).perInch; }
  bool Calibrate(double line, Point measured);
  Point GetCalibratedSteps() const;
  void SetStepSize(long steps);
  void SetLanguage(CommandLanguage language);
  void ResetToDefaults();
  void TakeTypedValues();
  bool IsMatVertical() const;
  void KeepBlade(const CZR_VyrnCutterSettingsToolData& tool);

  // CutterSettingsMarks.cpp
  void AddMarks();
  void AddMarkLayouts(CZR_VyrnRegMarks& marks);
  void AddMarkSizes(CZR_VyrnRegMarks& marks);
  void AddMarkSegments(CZR_VyrnRegMarks& marks);
  bool StoreMarkName();

  CZR_VyrnCutter& m_cutter;
  const CZR_VyrnDocument* const m_document;
  CZR_VyrnCutterSettings m_edit;
  // As they were typed: OK stores them.
  Point m_originOffset;       // millimetres
  Point m_stepsPerInch;       // when the test line was cut
  double m_testLine = 0;      // inches: how long that line was to be
  Point m_measured;           // inches: how long it is along each axis
  int m_resolutionUnit;       // inch, mm, steps
  bool m_hasRefused = false;  // a value, just now

  CZR_ControlEditBox m_markName;
};

template <class Value>
void CZR_VyrnCutterSettingsDialog::AddChoice(Code code, const std::vector<std::pair<Value, CZR_String>>& items,
                                             std::function<Value()> get, std::function<void(Value)> set) {
  std::vector<CZR_String> texts;
  for (const auto& item : items) texts.push_back(item.second);
  const auto find = [items, get] {
    const auto found = std::ranges::find(items, get(), &std::pair<Value, CZR_String>::first);
    return found == items.end() ? 0 : int(found - items.begin());
  };
  AddList(code, {find, [items, set](int item) { set(items[std::size_t(item)].first); }}, [texts] { return texts; });
}
