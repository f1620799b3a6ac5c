// A pane of the footer that is a row of settings and buttons.
#pragma once

#include <list>
#include <span>
#include <variant>

#include "tools/footer/VyrnFooterSectionUI.h"
#include "ui/controls/ControlButton.h"

struct ToolSettings;
enum class DropperSample;
enum class TipShape;

struct SectionRow {
  enum Kind { Number, Length, Percent, Slider, Check, Choice, Button };
  using Setting = std::variant<double ToolSettings::*, long ToolSettings::*, bool ToolSettings::*,
                               TipShape ToolSettings::*, DropperSample ToolSettings::*>;

  Code code;
  Kind kind;
  Setting setting{};                // a slider shows it in percent
  FieldRange range{};               // the arrows' limits are as they are shown; what is refused gives way to the value
  std::span<const TextId> items{};  // of a choice
  const char* icon = nullptr;       // of a button,
  Code command = 0;                 // and what it sends to the main window
};

class SettingsSectionUI : public CZR_VyrnFooterSectionUI {
 public:
  SettingsSectionUI(CZR_VyrnWorkspaceUI& workspace, std::span<const SectionRow> rows)
      : CZR_VyrnFooterSectionUI(workspace), m_rows(rows) {}
  bool OnCommand(Code command) override;

 protected:
  void InitControls() override;
  void OnValueChanged(Code code) override;  // the tool hears of it

 private:
  void AddRow(const SectionRow& row);
  const SectionRow* FindRow(Code code) const;

  std::span<const SectionRow> m_rows;
  std::list<CZR_ControlButton> m_buttons{};
};
