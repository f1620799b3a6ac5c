// The pane in which a cutter's connection is chosen and tried.
#pragma once

#include "core/events/Event.h"
#include "cutting/models/VyrnCutter.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"

// Asks for one of several ports that the cutter can be at, when a job is about to begin; none: cancelled.
std::optional<CZR_VyrnDevicePort> ZR_AskWhichPort(const std::vector<CZR_VyrnDevicePort>& ports);

// Every choice is in the cutter's settings at once. A port that was chosen stays in the list while it is unplugged.
class PortControls : public CZR_Dialog {
 public:
  explicit PortControls(CZR_VyrnCutter& cutter) : m_cutter(cutter) {}
  bool Create(CZR_Dialog& parent, Code place);  // a widget with a layout
  void Reload();                                // the cutter has another model

  TZR_Event<PortControls&> m_OnNeedsPort;  // before a test or a change of port: others close the connection

  bool OnCommand(Code command) override;

 private:
  enum class Search { No, IfQuick, Yes };

  void InitControls() override;
  void UpdateControlsFromData() override { Reload(); }
  void OnEditEnd(CZR_Control& control) override;
  void ShowPorts(Search search);
  void ListPorts(const CZR_VyrnDevicePort& chosen, Search search);
  std::vector<CZR_VyrnDevicePort> FindPorts(Search search) const;
  void ChoosePort(std::size_t item);
  void TestConnection();

  CZR_VyrnCutter& m_cutter;
  std::vector<PortKind> m_kinds;
  std::array<std::vector<CZR_VyrnDevicePort>, kPortKindCount> m_found;

  CZR_Control m_kindLabel, m_portLabel;
  CZR_ControlDropList m_kind, m_port;
  CZR_ControlEditBox m_address;
  CZR_ControlButton m_reload, m_test;
};
