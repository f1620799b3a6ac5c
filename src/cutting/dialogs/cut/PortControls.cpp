#include "cutting/dialogs/cut/PortControls.h"

#include "cutting/devices/Devices.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "cutting/transports/Ports.h"
#include "ui/FieldsDialog.h"
#include "ui/windows/VyrnRenameDialog.h"

namespace Text {
constexpr TextId kAnyPort{1106}, kNoQueue{20104}, kPort{1358}, kTesting{20101}, kSearching{20102}, kHasNoTest{20103};
constexpr TextId kOtherPort{20120}, kOtherPortTitle{20121}, kDeviceFile{20122}, kNoDeviceFile{20123};
}  // namespace Text

namespace {

constexpr std::pair<PortKind, const char*> kKinds[] = {
    {PortKind::AirPrint, "Air Print"},
    {PortKind::Bluetooth, "Bluetooth"},
    {PortKind::BluetoothLE, "Bluetooth LE"},
    {PortKind::File, "File"},
    {PortKind::LocalNetwork, "Local Network"},
    {PortKind::Parallel, "Parallel (LPT)"},
    {PortKind::Printer, "Printer"},
    {PortKind::LocalServer, "Zaza DEVO Rudeze"},
    {PortKind::Serial, "Serial (COM)"},
    {PortKind::Tcp, "TCP/IP (Wi-Fi)"},
    {PortKind::Usb, "USB"},
    {PortKind::UsbReal, "USB Real"},
};

bool IsRadio(PortKind kind) { return kind == PortKind::Bluetooth || kind == PortKind::BluetoothLE; }

// The path of a link or a pseudo-terminal, which are in no list, can be typed for these.
bool TakesDeviceFile(PortKind kind) { return kind == PortKind::Serial || kind == PortKind::Usb; }

std::vector<CZR_String> ListLabels(const std::vector<CZR_VyrnDevicePort>& ports) {
  std::vector<CZR_String> labels;
  for (const CZR_VyrnDevicePort& port : ports) labels.push_back(port.GetLabel());
  return labels;
}

std::optional<CZR_String> AskForDeviceFile(const CZR_VyrnDevicePort& chosen) {
  const auto accepts = [](const CZR_String& typed) {
    const bool isPath = ZR_Trim(typed).starts_with('/');
    if (!isPath) ZR_TellOfCutter(Text::kNoDeviceFile);
    return isPath;
  };
  const std::optional<CZR_String> typed = CZR_VyrnRenameDialog::Ask(
      {Text::kOtherPortTitle, Text::kDeviceFile, chosen.path.starts_with('/') ? chosen.path : "/dev/", accepts});
  return typed ? std::optional(CZR_String(ZR_Trim(*typed))) : std::nullopt;
}

class WhichPortDialog : public FieldsDialog {
 public:
  explicit WhichPortDialog(const std::vector<CZR_VyrnDevicePort>& ports) : m_ports(ports) {}
  std::optional<CZR_VyrnDevicePort> Ask() {
    if (DoModal("CZRNS_VyrnWhichPortWindowController") != Answer::kOk) return std::nullopt;
    return m_ports.at(std::size_t(m_chosen));
  }

 private:
  void InitControls() override {
    AddList("mPrt"_code, m_chosen, [this] { return ListLabels(m_ports); });
    EnableWhen(Answer::kOk, [this] { return m_chosen >= 0; });
  }

  const std::vector<CZR_VyrnDevicePort>& m_ports;
  int m_chosen = -1;  // none at first: a Return that was pressed by mistake starts no machine
};

bool ConfirmTest(const CZR_VyrnCutter& cutter) {
  const bool burns = cutter.GetBrand().IsLaser();
  return CZR_Dialog().DoModal(burns ? "CZRNS_VyrnTestLaserConnectionWindowController"
                                    : "CZRNS_VyrnTestConnectionWindowController") == Answer::kOk;
}

}  // namespace

std::optional<CZR_VyrnDevicePort> ZR_AskWhichPort(const std::vector<CZR_VyrnDevicePort>& ports) {
  return WhichPortDialog(ports).Ask();
}

bool PortControls::Create(CZR_Dialog& parent, Code place) {
  return CreateView("CZRNS_VyrnPortControlsViewController", parent, place);
}

void PortControls::InitControls() {
  AttachControls({{"sCnT"_code, &m_kindLabel},
                  {"mCnT"_code, &m_kind},
                  {"sPrt"_code, &m_portLabel},
                  {"mPrt"_code, &m_port},
                  {"ePrt"_code, &m_address},
                  {"bRfh"_code, &m_reload},
                  {"bTst"_code, &m_test}});
}

void PortControls::Reload() {
  CZR_VyrnCutterSettings& settings = m_cutter.GetSettings();
  const ModelTraits& traits = settings.GetTraits();
  std::vector<CZR_String> names;
  m_kinds.clear();
  for (const auto& [kind, name] : kKinds) {
    // A kind that was chosen for another model stays to be seen.
    if (!ZR_HasPortKind(traits.portKinds, kind) && kind != settings.portKind) continue;
    m_kinds.push_back(kind);
    names.emplace_back(name);
  }
  m_kind.SetItems(names);
  m_kind.SetCurSel(int(std::ranges::find(m_kinds, settings.portKind) - m_kinds.begin()));
  m_kindLabel.Show(HasAny(traits.flags, ModelFlags::PortKindList));
  m_kind.Show(HasAny(traits.flags, ModelFlags::PortKindList));
  m_test.Show(!HasAny(traits.flags2, ModelFlags2::NoDirectOutput));
  ShowPorts(Search::IfQuick);
}

std::vector<CZR_VyrnDevicePort> PortControls::FindPorts(Search search) const {
  const PortKind kind = m_cutter.GetSettings().portKind;
  const std::vector<UsbId> ids = m_cutter.ListUsbIds();
  if (kind == PortKind::LocalServer) return {{kind, "127.0.0.1", "Server (127.0.0.1 : 9101", 9101}};
  if (!IsRadio(kind) && kind != PortKind::AirPrint) return ZR_ListPorts(kind, ids);
  if (search != Search::Yes) return {};
  FoundPorts found;
  ZR_RunJob(IsRadio(kind) ? CZR_String("Bluetooth Scanning...") : CZR_String(Text::kSearching),
            [&](CZR_VyrnProgress& progress) {
              found = ZR_SearchPorts(kind, progress);
              return true;
            });
  if (found.problem != PortProblem::None) ZR_ReportDeviceError(DeviceError::NotFound, {found.problem});
  return found.ports;
}

void PortControls::ShowPorts(Search search) {
  CZR_VyrnCutterSettings& settings = m_cutter.GetSettings();
  if (settings.GetPort().IsChosen()) {  // the device may have got another node since
    const std::vector<CZR_VyrnDevicePort> meant = ZR_FindMeantPorts(settings.GetPort(), {});
    if (meant.size() == 1) settings.ApplyConnection(meant.front());
  }
  const bool hasPort = HasAny(m_cutter.GetTraits().flags, ModelFlags::PortChooser);
  const bool isTyped = settings.GetPort().kind == PortKind::Tcp;
  m_portLabel.SetText(isTyped ? CZR_String("IP:") : CZR_String(Text::kPort));
  m_portLabel.Show(hasPort);
  m_address.Show(hasPort && isTyped);
  m_port.Show(hasPort && !isTyped);
  m_reload.Show(hasPort && !isTyped);
  if (isTyped) m_address.SetText(settings.GetPort().path);
  if (hasPort && !isTyped) ListPorts(settings.GetPort(), search);
}

void PortControls::ListPorts(const CZR_VyrnDevicePort& chosen, Search search) {
  std::vector<CZR_VyrnDevicePort>& ports = m_found[std::size_t(chosen.kind)];
  if (search != Search::No) ports = FindPorts(search);
  const bool isRadio = IsRadio(chosen.kind);
  const auto isChosen = [&](const CZR_VyrnDevicePort& port) {
    return chosen.IsChosen() && port.IsSame(chosen) && (isRadio || port.name == chosen.name);
  };
  if (chosen.IsChosen() && std::ranges::none_of(ports, isChosen)) ports.push_back(chosen);
  std::vector<CZR_String> labels = ListLabels(ports);
  const bool lacksQueue = chosen.kind == PortKind::Printer && ports.empty();
  labels.insert(labels.begin(), CZR_String(lacksQueue ? Text::kNoQueue : Text::kAnyPort));
  if (TakesDeviceFile(chosen.kind)) labels.emplace_back(Text::kOtherPort);
  m_port.SetItems(labels);
  m_port.SetCurSel(chosen.IsChosen() ? int(std::ranges::find_if(ports, isChosen) - ports.begin()) + 1 : 0);
}

void PortControls::ChoosePort(std::size_t item) {
  CZR_VyrnCutterSettings& settings = m_cutter.GetSettings();
  const std::vector<CZR_VyrnDevicePort>& ports = m_found[std::size_t(settings.portKind)];
  if (item <= ports.size())
    return settings.ApplyConnection(item > 0 ? ports[item - 1] : CZR_VyrnDevicePort{settings.portKind});
  if (const auto path = AskForDeviceFile(settings.GetPort())) settings.ApplyConnection({settings.portKind, *path});
  ShowPorts(Search::No);
}

bool PortControls::OnCommand(Code command) {
  CZR_VyrnCutterSettings& settings = m_cutter.GetSettings();
  if (command == m_reload.GetCode()) {
    ShowPorts(Search::Yes);
    return true;
  }
  const bool choosesKind = command == m_kind.GetCode(), choosesPort = command == m_port.GetCode();
  if (!choosesKind && !choosesPort && command != m_test.GetCode()) return false;
  m_OnNeedsPort.Fire(*this);
  if (choosesKind) {
    settings.portKind = m_kinds.at(std::size_t(m_kind.GetCurSel()));
    ShowPorts(m_found[std::size_t(settings.portKind)].empty() ? Search::Yes : Search::No);
  } else if (choosesPort) {
    ChoosePort(std::size_t(m_port.GetCurSel()));
  } else if (ConfirmTest(m_cutter)) {
    TestConnection();
  }
  return true;
}

void PortControls::OnEditEnd(CZR_Control&) {
  CZR_VyrnDevicePort port = m_cutter.GetSettings().GetPort(PortKind::Tcp);
  const CZR_String typed(ZR_Trim(m_address.GetText()));
  if (!typed.empty() && std::exchange(port.path, typed) != typed) {
    m_OnNeedsPort.Fire(*this);
    m_cutter.GetSettings().ApplyConnection(port);
  }
  m_address.SetText(port.path);
}

void PortControls::TestConnection() {
  const std::unique_ptr<CZR_VyrnDevice> device = ZR_CreateDevice(m_cutter);
  if (!device) return ZR_TellOfCutter(Text::kCannotDrive);
  const JobEnd end = ZR_RunJob(CZR_String(Text::kTesting),
                               [&](CZR_VyrnProgress& progress) { return device->TestConnection(progress); });
  if (end != JobEnd::Failed) return;
  if (device->GetError())
    ZR_ReportDeviceError(device->GetError(), device->GetPortProblem());
  else
    ZR_TellOfCutter(Text::kHasNoTest);
}
