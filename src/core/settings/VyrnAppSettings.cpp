#include "core/settings/VyrnAppSettings.h"

#include <algorithm>
#include <utility>

#include "core/platform/Platform.h"
#include "core/settings/Secrets.h"
#include "core/settings/SharedSettings.h"

namespace {
using Choices = std::initializer_list<std::string_view>;
constexpr long kFirstWorkspace = 100;  // layouts with smaller numbers are built in

// Reading and writing go through the same lists of keys.
struct Reader {
  const CZR_PrefsManager& prefs;

  template <class T>
  void Value(std::string_view key, T& value) const {
    if constexpr (std::is_enum_v<T>) {
      long number = 0;
      if (prefs.Get(key, number)) value = static_cast<T>(number);
    } else {
      prefs.Get(key, value);
    }
  }
  void Value(std::string_view key, Unit& unit) const {
    CZR_String name;
    if (prefs.Get(key, name)) unit = ZR_UnitFromName(name).value_or(unit);
  }
  template <class T>
  void Choice(std::string_view key, T& value, Choices texts) const {
    CZR_String text;
    if (!prefs.Get(key, text)) return;
    const auto found = std::ranges::find(texts, text);
    if (found != texts.end()) value = static_cast<T>(found - texts.begin());
  }
  void Packed(std::string_view key, CZR_Color& color) const {
    long packed = 0;
    if (prefs.Get(key, packed)) color.SetPacked(static_cast<unsigned>(packed));
  }
};

struct Writer {
  CZR_PrefsManager& prefs;

  template <class T>
  void Value(std::string_view key, const T& value) const {
    if constexpr (std::is_enum_v<T>)
      prefs.Set(key, static_cast<long>(value));
    else
      prefs.Set(key, value);
  }
  void Value(std::string_view key, const Unit& unit) const { prefs.Set(key, ZR_GetUnitInfo(unit).name); }
  void Choice(std::string_view key, auto value, Choices texts) const {
    const long index = static_cast<long>(value);
    if (index >= 0 && index < std::ssize(texts)) prefs.Set(key, texts.begin()[index]);
  }
  void Packed(std::string_view key, const CZR_Color& color) const { prefs.Set(key, color.GetPacked()); }
};

void VisitFrame(const auto& access, const std::string& start, auto& frame) {
  access.Value(start + "x", frame.x);
  access.Value(start + "y", frame.y);
  access.Value(start + "w", frame.width);
  access.Value(start + "h", frame.height);
}

// Hands each setting, with its key, to a Reader or a Writer.
void VisitValues(const auto& access, auto& settings) {
  // An older key: the present one is read later, and wins.
  access.Value("fx_auto_update_preview", settings.fx_auto_update);
#define BOOL(key, standard) access.Value(#key, settings.key);
#define INTEGER(key, standard) access.Value(#key, settings.key);
#define REAL(key, standard) access.Value(#key, settings.key);
#define TEXT(key, standard) access.Value(#key, settings.key);
#define CHOICE(key, standard, ...) access.Choice(#key, settings.key, {__VA_ARGS__});
#define PACKED(key, standard) access.Packed(#key, settings.key);
#define UNIT(key, standard) access.Value(#key, settings.key);
#include "core/settings/AppSettingsKeys.inc"
#include "core/settings/groups/ArrangeKeys.inc"
#include "core/settings/groups/ColorKeys.inc"
#include "core/settings/groups/FileKeys.inc"
#include "core/settings/groups/GeneralKeys.inc"
#include "core/settings/groups/MatKeys.inc"
#include "core/settings/groups/OutlineKeys.inc"
#include "core/settings/groups/PageKeys.inc"
#include "core/settings/groups/PreviewKeys.inc"
#include "core/settings/groups/ToolKeys.inc"
#include "core/settings/groups/ViewKeys.inc"
#include "core/settings/groups/WindowKeys.inc"
  VisitFrame(access, "lstwnd_shape_", settings.lstwnd_shape);
  VisitFrame(access, "lstwnd_work_", settings.lstwnd_work);
}

constexpr const char* kPanels[] = {"doc", "pos", "appearance", "style", "text", "layers", "hints"};
static_assert(std::size(kPanels) == CZR_VyrnWorkspaceLayout::PanelCount);

// The same for a saved workspace. `start` begins its keys: "w0_".
void VisitLayout(const auto& access, const std::string& start, auto& layout) {
  access.Value(start + "name", layout.name);
  access.Value(start + "matUnits", layout.matUnits);
  access.Choice(start + "matOrientation", layout.matOrientation, {"h", "v"});
  access.Value(start + "matWU", layout.matWidth);
  access.Value(start + "matHU", layout.matHeight);
  VisitFrame(access, start + "shapes", layout.shapes);
  access.Value(start + "shapesVisible", layout.shapesShown);
  VisitFrame(access, start + "main", layout.main);
  access.Value(start + "mainmax", layout.mainMaximised);
  for (std::size_t i = 0; i < layout.splits.size(); ++i) {
    access.Value(start + "propi" + std::to_string(i), layout.splits[i].position);
    access.Value(start + "proph" + std::to_string(i), layout.splits[i].height);
  }
  for (std::size_t i = 0; i < layout.panels.size(); ++i) {
    access.Value(start + "pop_prop_" + kPanels[i], layout.panels[i].shown);
    VisitFrame(access, start + "pop_prop_" + kPanels[i], layout.panels[i].frame);
  }
}

std::string GetLayoutKey(std::size_t index) { return "w" + std::to_string(index) + "_"; }
std::string GetFontKey(std::size_t index) { return "favfont" + std::to_string(index); }

// A damaged count must not cost memory: there is a key for each split.
std::vector<CZR_VyrnWorkspaceLayout::Split> MakeSplits(const CZR_PrefsManager& prefs, const std::string& start) {
  long count = 0;
  prefs.Get(start + "propsplits", count);
  std::vector<CZR_VyrnWorkspaceLayout::Split> splits;
  while (std::ssize(splits) < count && prefs.HasKey(start + "propi" + std::to_string(splits.size()))) {
    splits.emplace_back();
  }
  return splits;
}

std::vector<CZR_VyrnWorkspaceLayout> LoadLayouts(const CZR_PrefsManager& prefs) {
  std::vector<CZR_VyrnWorkspaceLayout> layouts;
  while (prefs.HasKey(GetLayoutKey(layouts.size()) + "name")) {
    const std::string start = GetLayoutKey(layouts.size());
    CZR_VyrnWorkspaceLayout& layout = layouts.emplace_back();
    layout.splits = MakeSplits(prefs, start);
    VisitLayout(Reader{prefs}, start, layout);
  }
  return layouts;
}

// Writes all layouts in place of the old ones, since the others move up when one is deleted.
void StoreLayouts(CZR_PrefsManager& prefs, const std::vector<CZR_VyrnWorkspaceLayout>& layouts) {
  for (std::size_t i = 0; prefs.HasKey(GetLayoutKey(i) + "name"); ++i) prefs.RemoveGroup(GetLayoutKey(i));
  for (std::size_t i = 0; i < layouts.size(); ++i) {
    prefs.Set(GetLayoutKey(i) + "propsplits", layouts[i].splits.size());
    VisitLayout(Writer{prefs}, GetLayoutKey(i), layouts[i]);
  }
}

std::vector<CZR_String> LoadFonts(const CZR_PrefsManager& prefs) {
  std::vector<CZR_String> fonts;
  for (CZR_String font; prefs.Get(GetFontKey(fonts.size()), font);) fonts.push_back(font);
  return fonts;
}

void StoreFonts(CZR_PrefsManager& prefs, const std::vector<CZR_String>& fonts) {
  prefs.RemoveGroup("favfont");
  for (std::size_t i = 0; i < fonts.size(); ++i) prefs.Set(GetFontKey(i), fonts[i]);
}

// The sections' lists, too.
constexpr PrefsList kLists[] = {{"total_workspaces", "w"},
                                {"favorite_fonts", "favfont"},
                                {"total_cutters", "cutter"},
                                {"custom_mat_sz", "custom_mat_"}};

CZR_Path GetSettingsFile() {
  const CZR_Path file = CZR_Path().SetInPreferences("zandrel/settings");
  ZR_BeginWithMachineSettings(file);
  return file;
}
}  // namespace

CZR_VyrnAppSettings& ZR_AppSettings() {
  static CZR_VyrnAppSettings settings(GetSettingsFile());
  return settings;
}

template <class Group>
Group& ZR_Settings() {
  return ZR_AppSettings();
}
template AppSettingsValues& ZR_Settings();
template ArrangeSettings& ZR_Settings();
template ColorSettings& ZR_Settings();
template FileSettings& ZR_Settings();
template GeneralSettings& ZR_Settings();
template LanguageSettings& ZR_Settings();
template MatSettings& ZR_Settings();
template OutlineSettings& ZR_Settings();
template PageSettings& ZR_Settings();
template PreviewSettings& ZR_Settings();
template AccountSettings& ZR_Settings();
template ToolSettings& ZR_Settings();
template ViewSettings& ZR_Settings();
template WindowSettings& ZR_Settings();

bool ZR_StoreSettings() { return bool(ZR_AppSettings().Save()); }

// Defaults do not count as changes, or they would replace what other running programs have saved.
CZR_VyrnAppSettings::CZR_VyrnAppSettings(const CZR_Path& file) : m_prefs(file, kLists) {
  m_prefs.Load();
  m_prefs.Get("lang_code", lang_code);
  Store();
  m_prefs.MarkUnchanged();
}

void CZR_VyrnAppSettings::AddSection(SettingsSection& section) { m_sections.push_back(&section); }

void CZR_VyrnAppSettings::Load() {
  m_prefs.Load();
  VisitValues(Reader{m_prefs}, *this);
  for (WindowFrame* frame : {&lstwnd_shape, &lstwnd_work}) {
    if (frame->width <= 0 || frame->height <= 0) *frame = {};
  }
  scale_stroke = false;  // is never kept
  favorite_fonts = LoadFonts(m_prefs);
  workspaces = LoadLayouts(m_prefs);
  if (const CZR_String password = ZR_GetSecret(m_prefs, "wi_val", ZR_GetSettingsKey()); !password.empty()) {
    wi_val = password;
  }
  share_accounts = ZR_LoadShareAccounts(m_prefs);
  for (SettingsSection* section : m_sections) section->Load(m_prefs);
  Store();  // what the file lacks is no change either, as in the constructor
  m_prefs.MarkUnchanged();
}

WriteResult CZR_VyrnAppSettings::Save() {
  Store();
  m_prefs.Set("lang_code", lang_code);
  for (SettingsSection* section : m_sections) section->Save(m_prefs);
  return m_prefs.Save();
}

void CZR_VyrnAppSettings::Store() {
  VisitValues(Writer{m_prefs}, std::as_const(*this));
  ZR_SetSecret(m_prefs, "wi_val", wi_val, ZR_GetSettingsKey());
  ZR_StoreShareAccounts(m_prefs, share_accounts);
  StoreFonts(m_prefs, favorite_fonts);
  StoreLayouts(m_prefs, workspaces);
}

void CZR_VyrnAppSettings::LoadDefaults() {
  AppSettingsValues defaults;
  defaults.workspaces = std::move(workspaces);
  static_cast<AppSettingsValues&>(*this) = std::move(defaults);
  if (ZR_Platform().forgetRecentProjects) ZR_Platform().forgetRecentProjects();
}

void LanguageSettings::ReadSetupLanguageFile(const CZR_Path& file) {
  constexpr std::size_t kLongestCode = 10;
  if (!file.FileExists()) return;
  if (const auto bytes = file.ReadWholeFile()) {
    const std::string_view text = ZR_AsText(*bytes).substr(0, kLongestCode);
    lang_code = CZR_String(text.substr(0, text.find(';')));
    lang_code.ReplaceAll("_", "-");
    lang_code.MakeUpper();
  }
  file.DeleteFile();
}

CZR_Path LanguageSettings::GetHelpFilePath(std::string_view name, const CZR_Path& folder) const {
  CZR_Path path;
  if (!lang_code.empty() && lang_code != "EN") {
    path.SetInFolder(std::string(name) + "_" + lang_code + ".html", folder);
    if (path.FileExists()) return path;
  }
  return path.SetInFolder(std::string(name) + ".html", folder);
}

CZR_VyrnWorkspaceLayout* WindowSettings::FindWorkspaceLayout(std::string_view name) {
  const auto found = std::ranges::find_if(
      workspaces, [name](const CZR_VyrnWorkspaceLayout& layout) { return ZR_IsEqualNoCase(layout.name, name); });
  return found == workspaces.end() ? nullptr : &*found;
}

void WindowSettings::AddWorkspaceLayout(const CZR_VyrnWorkspaceLayout& layout) {
  if (CZR_VyrnWorkspaceLayout* old = FindWorkspaceLayout(layout.name)) {
    *old = layout;
    return;
  }
  current_workspace = kFirstWorkspace + std::ssize(workspaces);
  workspaces.push_back(layout);
}

void WindowSettings::RemoveWorkspaceLayout(std::size_t index) {
  if (index >= workspaces.size()) return;
  workspaces.erase(workspaces.begin() + static_cast<std::ptrdiff_t>(index));
  const long removed = kFirstWorkspace + static_cast<long>(index);
  if (current_workspace == removed) current_workspace = WindowSettings().current_workspace;
  if (current_workspace > removed) --current_workspace;
}

double OutlineSettings::GetWeldTolerance() const {
  return auto_simplify ? double(std::max(auto_simplify_thresh, 1L)) / 100 : 0;
}

long FileSettings::GetSvgDpi() const {
  switch (svg_dpi) {
    case SvgDpi::Dpi90:
      return 90;
    case SvgDpi::Dpi96:
      return 96;
    case SvgDpi::Dpi100:
      return 100;
    case SvgDpi::Dpi300:
      return 300;
    case SvgDpi::Dpi72:
      break;
  }
  return 72;  // also for a number that no choice has
}
