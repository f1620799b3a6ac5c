#include "app/dialogs/VyrnOptionsDialog.h"

#include "app/Help.h"
#include "core/MessageBox.h"
#include "core/settings/RoundLengths.h"
#include "core/settings/VyrnAppSettings.h"
#include "online/dialogs/Store.h"
#include "ui/OptionsPane.h"
#include "ui/controls/ControlEditBox.h"
#include "ui/controls/ControlTab.h"
#include "ui/windows/FileDialog.h"

namespace Text {
constexpr TextId kDefaults{1019}, kRestoreDefaults{1020}, kChooseLibraryFolder{1029}, kChooseArtworkFolder{1030};
constexpr TextId kSvg72{22000}, kSvg90{22001}, kSvg96{22002}, kSvg100{22003}, kSvg300{22004};
}  // namespace Text

namespace {

constexpr Code kRestoreDefaults = "bDef"_code;

class CZR_VyrnOptionsGeneralPane : public OptionsPane {
 public:
  using OptionsPane::OptionsPane;

  bool OnCommand(Code command) override {
    if (command == m_libraryButton.GetCode()) return ChooseFolder(Text::kChooseLibraryFolder, m_library);
    if (command == m_artworkButton.GetCode()) return ChooseFolder(Text::kChooseArtworkFolder, m_artwork);
    if (command == m_updates.GetCode()) {
      ZR_CheckForUpdates();
      return true;
    }
    return OptionsPane::OnCommand(command);
  }

 private:
  bool ChooseFolder(TextId title, CZR_String& folder) {
    const CZR_PathList chosen = ZR_ChooseFolder({.title = CZR_String(title), .folder = CZR_Path(folder)}).paths;
    if (!chosen.empty()) folder = chosen.front().GetPath();
    UpdateControlsFromData();
    return true;
  }

  void UpdateControlsFromData() override {
    OptionsPane::UpdateControlsFromData();
    m_libraryButton.SetToolTip(m_library);
    m_artworkButton.SetToolTip(m_artwork);
  }

  void InitControls() override {
    AttachControls({{"bLib"_code, &m_libraryButton}, {"bArt"_code, &m_artworkButton}, {"bUpd"_code, &m_updates}});
    m_updates.Show(ZR_HasUpdates());
    AddList("mDpi"_code, Bind<SvgDpi>(&Settings::svg_dpi),
            {Text::kSvg72, Text::kSvg90, Text::kSvg96, Text::kSvg100, Text::kSvg300});
    AddChecks({{"cMsz"_code, &Settings::remember_last_mat_size},
               {"cAft"_code, &Settings::auto_scale_mat_to_fit_window},
               {"cAsw"_code, &Settings::auto_prop_tabs},
               {"cEmI"_code, &Settings::embed_image_vyrp},
               {"cSfs"_code, &Settings::show_font_menu_sample}});
  }

  CZR_Control m_libraryButton, m_artworkButton, m_updates;
  CZR_String& m_library = Bind<CZR_String>(&Settings::user_library_path);
  CZR_String& m_artwork = Bind<CZR_String>(&Settings::user_art_path);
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
    AddCheck("cFpr"_code, BindOpposite(&Settings::keep_proportions_free_transform));
    AddNumber("eAng"_code, Bind<double>(&Settings::angle_constrain), {.min = 0, .max = 360, .step = 5});
    AttachControls({{"eSmp"_code, &m_thresholdBox}});
    m_thresholdBox.SetFilter(EditFilter::Digits);
    m_thresholdBox.AddSpinArrows(0, 100, 1);
    const double perInch = ZR_GetUnitInfo(GetUnit()).perInch;
    const FieldRange range{
        .min = 0, .max = GetUnit() == Unit::Inch ? 20 : 200 / perInch, .step = GetUnit() == Unit::Millimetre ? 1 : 0.1};
    AddLength("eNud"_code, BindLength(&Settings::nudge_increment), range);
    AddLength("eArr"_code, BindLength(&Settings::arrow_key_increment), range);
    AddLength("eShz"_code, BindLength(&Settings::default_shadow_size), range);
  }

  FieldValue BindLength(double Settings::*setting) {
    double& inches = Bind<double>(setting);
    const auto get = [this, setting, &inches] { return ZR_GetLength(setting, inches, GetUnit()); };
    return {get, [setting, &inches](double typed) {
              inches = ZR_AsChosen(setting, typed);
              return true;
            }};
  }

  // A new shadow layer begins with the size of the last one. A new default replaces that, too.
  void Store(Settings& settings) const override {
    const double before = settings.default_shadow_size;
    OptionsPane::Store(settings);
    if (settings.default_shadow_size != before) settings.shadow_layer_size = 0;
  }

  void UpdateControlsFromData() override {
    OptionsPane::UpdateControlsFromData();
    m_thresholdBox.SetInt(m_threshold);
  }

  void OnEditEnd(CZR_Control& control) override {
    if (&control == &m_thresholdBox) m_threshold = m_thresholdBox.GetInt().value_or(0);
    OptionsPane::OnEditEnd(control);
  }

  CZR_ControlEditBox m_thresholdBox;
  long& m_threshold = Bind<long>(&Settings::auto_simplify_thresh);
};

template <class Pane>
std::unique_ptr<OptionsPane> Make(Unit unit) {
  return std::make_unique<Pane>(unit);
}

// A tab has the title of its layout.
constexpr struct {
  std::unique_ptr<OptionsPane> (*make)(Unit);
  const char* layout;
} kTabs[] = {
    {Make<CZR_VyrnOptionsGeneralPane>, "CZRNS_VyrnOptionsGeneralViewController"},
    {Make<CZR_VyrnOptionsEditPane>, "CZRNS_VyrnOptionsEditViewController"},
    {ZR_MakeStorePane, "CZRNS_VyrnOptionsFenmarViewController"},
};

class CZR_VyrnOptionsDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnOptionsDialog(Unit unit) : m_unit(unit) {}

  bool OnCommand(Code command) override {
    if (command != kRestoreDefaults) return CZR_Dialog::OnCommand(command);
    const CZR_MessageBox question{.flags = ZR_MB_YESNO | ZR_MB_ICONWARNING,
                                  .title = CZR_String(Text::kDefaults),
                                  .text = CZR_String(Text::kRestoreDefaults)};
    if (question.Show() == Answer::kOk) LoadPanes(AppSettingsValues());
    return true;
  }

 private:
  void InitControls() override { AttachControls({{"tbPf"_code, &m_tabs}}); }
  void SetupControls() override {
    for (const auto& tab : kTabs) m_tabs.AddTab(*m_panes.emplace_back(tab.make(m_unit)), tab.layout);
    m_tabs.SelectTab(0);
  }
  void UpdateControlsFromData() override { LoadPanes(ZR_AppSettings()); }
  bool UpdateDataFromControls() override {
    for (const auto& pane : m_panes) pane->Store(ZR_AppSettings());
    return true;
  }
  void LoadPanes(const AppSettingsValues& settings) {
    for (const auto& pane : m_panes) pane->Load(settings);
  }

  CZR_ControlTab m_tabs;
  Unit m_unit;
  std::vector<std::unique_ptr<OptionsPane>> m_panes;
};

}  // namespace

bool ZR_AskForOptions(Unit unit) {
  return CZR_VyrnOptionsDialog(unit).DoModal("CZRNS_VyrnOptionsWindowController") == Answer::kOk;
}
