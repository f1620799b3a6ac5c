#include "app/dialogs/VyrnOptionsDialog.h"

#include "core/MessageBox.h"
#include "core/settings/VyrnAppSettings.h"
#include "ui/ControlTab.h"
#include "ui/FieldsDialog.h"

namespace Text {
constexpr TextId kDefaults{1019}, kRestoreDefaults{1020};
constexpr TextId kSvg72{22000}, kSvg90{22001}, kSvg96{22002}, kSvg100{22003}, kSvg300{22004};
}  // namespace Text

namespace {

using Settings = AppSettingsValues;

// What a pane shows are its own values: it takes them from a record of settings, and gives them to one.
class OptionsPane : public FieldsDialog {
 public:
  using FieldsDialog::FieldsDialog;

  void Load(const Settings& settings) {
    for (Option& option : m_options) option.load(settings);
    UpdateControlsFromData();
  }
  void Store(Settings& settings) const {
    for (const Option& option : m_options) option.store(settings);
  }

 protected:
  // The value that a control shows for that setting.
  template <class Shown, class Stored>
  Shown& Bind(Stored Settings::*setting, bool isOpposite = false) {
    const auto shown = std::make_shared<Shown>();
    m_options.push_back(
        {[=](const Settings& settings) { *shown = Shown(isOpposite ? !(settings.*setting) : settings.*setting); },
         [=](Settings& settings) { settings.*setting = Stored(isOpposite ? !*shown : *shown); }});
    return *shown;
  }
  void AddChecks(std::initializer_list<std::pair<Code, bool Settings::*>> rows) {
    for (const auto& [code, setting] : rows) AddCheck(code, Bind<bool>(setting));
  }

 private:
  struct Option {
    std::function<void(const Settings&)> load;
    std::function<void(Settings&)> store;
  };
  std::vector<Option> m_options;
};

class CZR_VyrnOptionsGeneralPane : public OptionsPane {
  void InitControls() override {
    AddList("mDpi"_code, Bind<int>(&Settings::svg_dpi),
            {Text::kSvg72, Text::kSvg90, Text::kSvg96, Text::kSvg100, Text::kSvg300});
    AddChecks({{"cMsz"_code, &Settings::remember_last_mat_size},
               {"cAft"_code, &Settings::auto_scale_mat_to_fit_window},
               {"cMvs"_code, &Settings::keep_mat_visible},
               {"cAsw"_code, &Settings::auto_prop_tabs},
               {"cFnt"_code, &Settings::warn_too_many_fonts},
               {"cEmI"_code, &Settings::embed_image_vyrp},
               {"cSfs"_code, &Settings::show_font_menu_sample}});
  }
};

class CZR_VyrnOptionsEditPane : public OptionsPane {
 public:
  using OptionsPane::OptionsPane;

 private:
  void InitControls() override {
    AddChecks({{"cDrg"_code, &Settings::keep_drag_objects_on_mat},
               {"cKpr"_code, &Settings::keep_proportions_by_default},
               {"cSmp"_code, &Settings::auto_simplify},
               {"cFop"_code, &Settings::fill_closed_only}});
    AddCheck("cFpr"_code, Bind<bool>(&Settings::keep_proportions_free_transform, true));
    AddNumber("eAng"_code, Bind<double>(&Settings::angle_constrain), {.min = 0, .max = 360, .step = 5});
    AddNumber("eSmp"_code, Bind<double>(&Settings::auto_simplify_thresh),
              {.min = 0, .decimals = 0, .most = 1e9, .reverts = true});
    const double perInch = ZR_GetUnitInfo(GetUnit()).perInch;
    const FieldRange range{
        .min = 0, .max = GetUnit() == Unit::Inch ? 20 : 200 / perInch, .step = GetUnit() == Unit::Millimetre ? 1 : 0.1};
    AddLength("eNud"_code, Bind<double>(&Settings::nudge_increment), range);
    AddLength("eArr"_code, Bind<double>(&Settings::arrow_key_increment), range);
    AddLength("eShz"_code, Bind<double>(&Settings::default_shadow_size), range);
  }
};

class CZR_VyrnOptionsDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnOptionsDialog(Unit unit) : m_edit(unit) {}

  bool OnCommand(Code command) override {
    if (command != "bDef"_code) return CZR_Dialog::OnCommand(command);
    const CZR_MessageBox question{.flags = ZR_MB_YESNO | ZR_MB_ICONWARNING,
                                  .title = CZR_String(Text::kDefaults),
                                  .text = CZR_String(Text::kRestoreDefaults)};
    if (question.Show() == "ok  "_code) LoadPanes(Settings());
    return true;
  }

 private:
  void InitControls() override { AttachControls({{"tbPf"_code, &m_tabs}}); }
  void SetupControls() override {
    m_tabs.AddTab(m_general, "CZRNS_VyrnOptionsGeneralViewController");
    m_tabs.AddTab(m_edit, "CZRNS_VyrnOptionsEditViewController");
    m_tabs.SelectTab(0);
  }
  void UpdateControlsFromData() override { LoadPanes(ZR_AppSettings()); }
  bool UpdateDataFromControls() override {
    for (const OptionsPane* pane : m_panes) pane->Store(ZR_AppSettings());
    return true;
  }
  void LoadPanes(const Settings& settings) {
    for (OptionsPane* pane : m_panes) pane->Load(settings);
  }

  CZR_ControlTab m_tabs;
  CZR_VyrnOptionsGeneralPane m_general;
  CZR_VyrnOptionsEditPane m_edit;
  const std::array<OptionsPane*, 2> m_panes{&m_general, &m_edit};
};

}  // namespace

bool ZR_AskForOptions(Unit unit) {
  return CZR_VyrnOptionsDialog(unit).DoModal("CZRNS_VyrnOptionsWindowController") == "ok  "_code;
}
