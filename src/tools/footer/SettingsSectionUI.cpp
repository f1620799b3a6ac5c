#include "tools/footer/SettingsSectionUI.h"

#include "canvas/VyrnControlMatUI.h"
#include "core/settings/RoundLengths.h"
#include "core/settings/groups/ToolSettings.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace {

FieldValue ValueOf(const SectionRow::Setting& setting, double shownFactor = 1) {
  return std::visit(
      [shownFactor]<class T>(T ToolSettings::*member) {
        return FieldValue([=] { return double(ZR_Settings<ToolSettings>().*member) * shownFactor; },
                          [=](double shown) {
                            ZR_Settings<ToolSettings>().*member = T(shown / shownFactor);
                            return true;
                          });
      },
      setting);
}

FieldValue LengthOf(const SectionRow::Setting& setting, Unit unit) {
  double ToolSettings::*const length = std::get<double ToolSettings::*>(setting);
  return {[=] { return ZR_GetLength(length, unit); },
          [=](double inches) {
            ZR_Settings<ToolSettings>().*length = ZR_AsChosen(length, inches);
            return true;
          }};
}

}  // namespace

void SettingsSectionUI::InitControls() {
  for (const SectionRow& row : m_rows) AddRow(row);
}

void SettingsSectionUI::AddRow(const SectionRow& row) {
  FieldRange range = row.range;
  range.reverts = true;
  switch (row.kind) {
    case SectionRow::Number:
      return AddNumber(row.code, ValueOf(row.setting), range);
    case SectionRow::Length:
      // The field wants inches. The row has `most` in inches, too, but min and max in the shown unit.
      range.min /= ZR_GetUnitInfo(GetUnit()).perInch;
      range.max = std::min(range.max / ZR_GetUnitInfo(GetUnit()).perInch, range.most);
      return AddLength(row.code, LengthOf(row.setting, GetUnit()), range);
    case SectionRow::Percent:
      return AddPercent(row.code, ValueOf(row.setting), range);
    case SectionRow::Slider:
      return AddSlider(row.code, ValueOf(row.setting, 100), long(range.min), long(range.max));
    case SectionRow::Check:
      return AddCheck(row.code, ZR_Settings<ToolSettings>().*std::get<bool ToolSettings::*>(row.setting));
    case SectionRow::Choice:
      return std::visit(
          [&](auto member) {
            AddList(row.code, ZR_Settings<ToolSettings>().*member, {row.items.begin(), row.items.end()});
          },
          row.setting);
    case SectionRow::Button:
      AttachControls({{row.code, &m_buttons.emplace_back()}});
      return m_buttons.back().SetImage(row.icon);
  }
}

const SectionRow* SettingsSectionUI::FindRow(Code code) const {
  const auto row = std::ranges::find(m_rows, code, &SectionRow::code);
  return row == m_rows.end() ? nullptr : &*row;
}

void SettingsSectionUI::OnValueChanged(Code) {
  if (CZR_VyrnToolUI* const tool = m_workspace.GetMatView().GetCurrentTool()) tool->ApplyOptions();
  UpdateControlsFromData();
}

bool SettingsSectionUI::OnCommand(Code command) {
  const SectionRow* const row = FindRow(command);
  const bool isServed = row && row->command ? m_workspace.OnCommand(row->command) : FieldsDialog::OnCommand(command);
  // After a click the next Return or letter is for the tool, unless the control is one to type in.
  constexpr SectionRow::Kind kClicked[] = {SectionRow::Check, SectionRow::Choice, SectionRow::Button};
  if (row && std::ranges::count(kClicked, row->kind) > 0) m_workspace.GetMatView().SetFocus();
  return isServed;
}
