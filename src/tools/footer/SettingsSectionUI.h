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
  Setting setting{};                // shown in percent by a slider
  FieldRange range{};               // the arrows' limits are as shown; a refused value gives way to the old one
  std::span<const TextId> items{};  // for a choice
  const char* icon = nullptr;       // for a button
  Code command = 0;                 // what the button sends to the main window
};

class SettingsSectionUI : public CZR_VyrnFooterSectionUI {
 public:
  SettingsSectionUI(CZR_VyrnWorkspaceUI& workspace, std::span<const SectionRow> rows)
      : CZR_VyrnFooterSectionUI(workspace), m_rows(rows) {}
  bool OnCommand(Code command) override;

 protected:
  void InitControls() override;
  void OnValueChanged(Code code) override;  // tells the tool

 private:
  void AddRow(const SectionRow& row);
  const SectionRow* FindRow(Code code) const;

  std::span<const SectionRow> m_rows;
  std::list<CZR_ControlButton> m_buttons{};
};
