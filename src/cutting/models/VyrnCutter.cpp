#include "cutting/models/VyrnCutter.h"

#include "core/files/FreeName.h"
#include "core/files/VyrnAppFolders.h"
#include "core/xml/OwnFile.h"
#include "cutting/models/PresetFile.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"

CZR_VyrnCutter::Kept* CZR_VyrnCutter::State::Find(std::string_view name) {
  const auto found = std::ranges::find(models, name, [](const Kept& kept) { return kept.settings.GetName(); });
  return found == models.end() ? nullptr : &*found;
}

static CZR_String DescribeModel(const CZR_VyrnCutterSettings& settings) {
  return ZR_MakeElement([&settings](CZR_XmlWriter& writer) { settings.WriteModelXml(writer); });
}

CZR_String CZR_VyrnCutter::Kept::Describe() const {
  CZR_VyrnCutterSettings kept = settings;
  if (before) kept.TakeCutValues(*before);
  return DescribeModel(kept);
}

CZR_VyrnCutter::State& CZR_VyrnCutter::Need() const {
  if (m_state) return *m_state;
  m_state = State{m_brand.firstModel};
  for (const CutterModel& model : m_brand.models) {
    if (m_state->Find(model.GetFileName())) continue;
    m_state->models.push_back({CZR_VyrnCutterSettings(model)});
    m_state->models.back().settings.LoadPresets(GetPresetFolder());
  }
  const CZR_String chosen = ReadPrefs([](Kept& kept, CZR_XmlElement model) { kept.settings.ReadModelXml(model); });
  m_state->model = FindModelIndex(chosen).value_or(m_state->model);
  for (Kept& kept : m_state->models) kept.saved = kept.Describe();
  return *m_state;
}

std::vector<CZR_String> CZR_VyrnCutter::ListModels() const {
  std::vector<CZR_String> names;
  for (const CutterModel& model : m_brand.models) names.emplace_back(model.name);
  return names;
}

std::optional<std::size_t> CZR_VyrnCutter::FindModelIndex(std::string_view name) const {
  const std::span<const CutterModel> models = m_brand.models;
  auto found = std::ranges::find(models, name, &CutterModel::name);
  if (found == models.end()) found = std::ranges::find(models, name, &CutterModel::GetFileName);
  return found == models.end() ? std::nullopt : std::optional(std::size_t(found - models.begin()));
}

bool CZR_VyrnCutter::SetModelIndex(std::size_t index) {
  if (index >= m_brand.models.size()) return false;
  Need().model = index;
  return true;
}

bool CZR_VyrnCutter::SelectModelByName(std::string_view name) {
  const std::optional<std::size_t> index = FindModelIndex(name);
  return index && SetModelIndex(*index);
}

std::vector<UsbId> CZR_VyrnCutter::ListUsbIds() const {
  std::vector<UsbId> ids(GetModel().usbIds.begin(), GetModel().usbIds.end());
  ids.insert(ids.end(), m_brand.usbIds.begin(), m_brand.usbIds.end());
  return ids;
}

Support CZR_VyrnCutter::GetSupport() const {
  switch (GetTraits().device) {
    case DeviceKind::None:
      return Support::None;
    case DeviceKind::PlainHpgl:
      return Support::PlainHpgl;
    case DeviceKind::Brother:
      return Support::FileOnly;
    default:
      return Support::Full;
  }
}

CZR_VyrnCutterSettings& CZR_VyrnCutter::GetSettings() const { return GetChosen().settings; }

CZR_String CZR_VyrnCutter::GetPlanKey() const { return CZR_String(m_brand.shortName) + "/" + GetModel().GetFileName(); }

void CZR_VyrnCutter::BeginEdit() {
  State& state = Need();
  TakeFromOthers();
  for (Kept& kept : state.models) kept.before = kept.settings;
}

CZR_VyrnCutterSettings& CZR_VyrnCutter::GetKeptSettings() const {
  Kept& kept = GetChosen();
  return kept.before ? *kept.before : kept.settings;
}

void CZR_VyrnCutter::KeepEdit(const CZR_VyrnCutterSettings& settings) {
  CZR_VyrnCutterSettings& kept = GetKeptSettings();
  kept.TakeCutValues(settings);
  kept.hasCut = true;
}

void CZR_VyrnCutter::ChangeForGood(const std::function<void(CZR_VyrnCutterSettings&)>& change) {
  Kept& kept = GetChosen();
  change(kept.settings);
  if (kept.before) change(*kept.before);
}

void CZR_VyrnCutter::EndEdit() {
  for (Kept& kept : m_state->models) {
    if (kept.before) kept.settings.TakeCutValues(*kept.before);
    kept.before.reset();
  }
}

CutFrame CZR_VyrnCutter::MakeFrame(const DocumentMat& mat, const RegMarkCorrection& correction) const {
  const Steps steps = GetSettings().GetStepsPerInch(mat.GetOrientation() == DocumentMat::Vertical);
  return {.stepsPerInch = {double(steps.x), double(steps.y)},
          .mat = mat.GetMatSize(),
          .isTurned = (mat.GetOrientation() == DocumentMat::Vertical) != GetTraits().takesMatSideways,
          .correction = correction,
          .axes = GetTraits().axes,
          .perspective = GetTraits().mapsInPerspective ? correction.perspective : std::nullopt};
}

CutterFrame CZR_VyrnCutter::Describe() const {
  return {.margins = m_brand.margins,
          .originCorner = GetTraits().originCorner,
          .name = m_brand.shortName,
          .modelName = GetModelName()};
}

std::optional<BuiltMarks> CZR_VyrnCutter::BuildMarks(CZR_VyrnPage& page, MarkSetting paper) const {
  const CZR_VyrnCutterSettings& settings = GetSettings();
  if (!settings.GetRegMarks()) return std::nullopt;
  const bool isVertical = page.GetDocument().GetMat().GetOrientation() == DocumentMat::Vertical;
  const Steps steps = settings.GetStepsPerInch(isVertical);
  paper.stepsPerInch = {double(steps.x), double(steps.y)};
  return settings.GetRegMarks()->BuildMarkShapes(page, paper);
}

CZR_Path CZR_VyrnCutter::GetPrefsFile() const {
  const CZR_String name = ZR_AsFileName(m_brand.prefsName ? m_brand.prefsName : m_brand.company);
  return CZR_Path().SetInFolder(name + ".dat", GetAppFolders()[AppFolder::Prefs]);
}

CZR_Path CZR_VyrnCutter::GetPresetFolder() const {
  return CZR_Path().SetInFolder(m_brand.shortName, GetAppFolders()[AppFolder::Presets]);
}

CZR_String CZR_VyrnCutter::ReadPrefs(const std::function<void(Kept& kept, CZR_XmlElement element)>& read) const {
  CZR_XmlReader reader;
  if (!ZR_ReadOwnFile(GetPrefsFile(), reader)) return {};
  for (const CZR_XmlElement prefs : reader.GetRootElement().GetChildren()) {
    if (prefs.GetName() != "cutter_prefs" || prefs.GetAttribute("c").GetText() != m_brand.shortName) continue;
    for (const CZR_XmlElement model : prefs.GetChildren()) {
      Kept* const kept = m_state->Find(model.GetAttribute("n").GetText());
      if (kept && model.GetName() == "model") read(*kept, model);
    }
    return prefs.GetAttribute("m").GetText();
  }
  return {};
}

// Takes over what other copies of the program have saved for each model, unless its settings were changed here since
// the file was read or written. While a cut is prepared, what the file has becomes the state from before the edit, and
// the changes of the cut's windows are put on top of it again.
void CZR_VyrnCutter::TakeFromOthers() const {
  ReadPrefs([this](Kept& kept, CZR_XmlElement model) {
    if (kept.Describe() != kept.saved) return;
    CZR_VyrnCutterSettings& settings = kept.settings;
    const CZR_VyrnCutterSettings edited = settings;  // with the changes of the cut's windows
    if (kept.before) settings.TakeCutValues(*kept.before);
    settings.ReadModelXml(model);
    // The file may name presets that another copy has made. They are loaded, and it is read again, to find them. The
    // presets made here are saved first, as those of the folder replace them.
    if (DescribeModel(settings) != kept.saved && settings.SavePresets(GetPresetFolder())) {
      settings.LoadPresets(GetPresetFolder());
      settings.ReadModelXml(model);
    }
    kept.saved = DescribeModel(settings);
    if (!kept.before) return;
    kept.before = settings;
    settings.TakeCutValues(edited);
  });
}

WriteResult CZR_VyrnCutter::SavePrefs() const {
  if (!m_state) return {};
  TakeFromOthers();
  const std::string prefs = ZR_MakeElement([this](CZR_XmlWriter& writer) {
    writer.WriteText("<cutter_prefs").WriteAttribute("c", CZR_String(m_brand.shortName));
    writer.WriteAttribute("m", GetModelName()).WriteText(">\n");
    for (const Kept& kept : m_state->models) writer.WriteText(kept.Describe());
    writer.WriteText("</cutter_prefs>");
  });
  // The file is written only if something has changed, so that a read-only folder is reported only if something is
  // lost.
  const std::optional<Bytes> saved = GetPrefsFile().ReadWholeFile();
  if (!saved || ZR_AsText(*saved).find(prefs) == std::string_view::npos) {
    CZR_XmlWriter writer;
    if (const WriteResult opened = writer.Open(GetPrefsFile()); !opened) return opened;
    if (const WriteResult written = writer.WriteText(prefs).Close(); !written) return written;
  }
  for (Kept& kept : m_state->models) kept.saved = kept.Describe();
  return {};
}

WriteResult CZR_VyrnCutter::SavePresets() const {
  WriteResult all;
  if (!m_state) return all;
  for (Kept& kept : m_state->models) {
    if (const WriteResult result = kept.settings.SavePresets(GetPresetFolder()); !result) all = result;
  }
  return all;
}
