#include "cutting/models/VyrnCutter.h"

#include "core/files/FreeName.h"
#include "core/files/VyrnAppFolders.h"
#include "core/xml/XmlReader.h"
#include "core/xml/XmlWriter.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"

CZR_VyrnCutterSettings* CZR_VyrnCutter::State::Find(std::string_view name) {
  const auto found = std::ranges::find(settings, name, &CZR_VyrnCutterSettings::GetName);
  return found == settings.end() ? nullptr : &*found;
}

static CZR_String DescribeModel(const CZR_VyrnCutterSettings& settings) {
  CZR_XmlWriterMemory writer;
  writer.Open({.bWriteHeader = false});
  settings.WriteModelXml(writer);
  return writer.GetText();
}

CZR_String CZR_VyrnCutter::State::Describe(std::size_t index) const {
  CZR_VyrnCutterSettings its = settings[index];
  if (!kept.empty()) its.TakeCutValues(kept[index]);
  return DescribeModel(its);
}

std::vector<CZR_String> CZR_VyrnCutter::State::DescribeAll() const {
  std::vector<CZR_String> all;
  for (std::size_t i = 0; i < settings.size(); ++i) all.push_back(Describe(i));
  return all;
}

CZR_VyrnCutter::State& CZR_VyrnCutter::Need() const {
  if (m_state) return *m_state;
  m_state = State{m_brand.firstModel};
  for (const CutterModel& model : m_brand.models) {
    if (!m_state->Find(model.GetFileName())) m_state->settings.emplace_back(model).LoadPresets(GetPresetFolder());
  }
  LoadPrefs();
  m_state->saved = m_state->DescribeAll();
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

CZR_VyrnCutterSettings& CZR_VyrnCutter::GetSettings() const { return *Need().Find(GetModel().GetFileName()); }

CZR_String CZR_VyrnCutter::GetPlanKey() const { return CZR_String(m_brand.shortName) + "/" + GetModel().GetFileName(); }

void CZR_VyrnCutter::BeginEdit() {
  State& state = Need();
  TakeFromOthers();
  state.kept = state.settings;
}

CZR_VyrnCutterSettings& CZR_VyrnCutter::GetKeptSettings() const {
  CZR_VyrnCutterSettings& settings = GetSettings();
  return m_state->kept.empty() ? settings : m_state->kept[std::size_t(&settings - m_state->settings.data())];
}

void CZR_VyrnCutter::KeepEdit(const CZR_VyrnCutterSettings& settings) {
  CZR_VyrnCutterSettings& kept = GetKeptSettings();
  kept.TakeCutValues(settings);
  kept.hasCut = true;
}

void CZR_VyrnCutter::ChangeForGood(const std::function<void(CZR_VyrnCutterSettings&)>& change) {
  change(GetSettings());
  if (&GetKeptSettings() != &GetSettings()) change(GetKeptSettings());
}

void CZR_VyrnCutter::EndEdit() {
  for (std::size_t i = 0; i < m_state->kept.size(); ++i) m_state->settings[i].TakeCutValues(m_state->kept[i]);
  m_state->kept.clear();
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

void CZR_VyrnCutter::ReadPrefs(const std::function<void(CZR_XmlElement)>& read) const {
  CZR_XmlReader reader;
  if (!reader.ParseFile(GetPrefsFile())) return;
  for (const CZR_XmlElement prefs : reader.GetRootElement().GetChildren()) {
    if (prefs.GetName() == "cutter_prefs" && prefs.GetAttribute("c").GetText() == m_brand.shortName) return read(prefs);
  }
}

void CZR_VyrnCutter::LoadPrefs() const {
  ReadPrefs([this](CZR_XmlElement prefs) {
    m_state->model = FindModelIndex(prefs.GetAttribute("m").GetText()).value_or(m_state->model);
    for (const CZR_XmlElement model : prefs.GetChildren()) {
      CZR_VyrnCutterSettings* const settings = m_state->Find(model.GetAttribute("n").GetText());
      if (settings && model.GetName() == "model") settings->ReadModelXml(model);
    }
  });
}

void CZR_VyrnCutter::TakeFromOthers() const {
  ReadPrefs([this](CZR_XmlElement prefs) {
    for (const CZR_XmlElement model : prefs.GetChildren()) {
      const CZR_VyrnCutterSettings* const settings = m_state->Find(model.GetAttribute("n").GetText());
      if (settings && model.GetName() == "model")
        TakeFromOthers(std::size_t(settings - m_state->settings.data()), model);
    }
  });
}

// A cut that is being prepared keeps what its windows have changed.
void CZR_VyrnCutter::TakeFromOthers(std::size_t index, CZR_XmlElement model) const {
  State& state = *m_state;
  CZR_VyrnCutterSettings& settings = state.settings[index];
  if (state.Describe(index) != state.saved[index]) return;  // changed here
  const CZR_VyrnCutterSettings edited = settings;
  if (!state.kept.empty()) settings.TakeCutValues(state.kept[index]);
  settings.ReadModelXml(model);
  if (DescribeModel(settings) != state.saved[index] && settings.SavePresets(GetPresetFolder())) {
    settings.LoadPresets(GetPresetFolder());  // it may name new ones
    settings.ReadModelXml(model);
  }
  state.saved[index] = DescribeModel(settings);
  if (state.kept.empty()) return;
  state.kept[index] = settings;
  settings.TakeCutValues(edited);
}

WriteResult CZR_VyrnCutter::SavePrefs() const {
  if (!m_state) return {};
  TakeFromOthers();
  std::vector<CZR_String> all = m_state->DescribeAll();
  CZR_XmlWriterMemory prefs;
  prefs.Open({.bWriteHeader = false});
  prefs.WriteText("<cutter_prefs").WriteAttribute("c", CZR_String(m_brand.shortName));
  prefs.WriteAttribute("m", GetModelName()).WriteText(">\n");
  for (const CZR_String& model : all) prefs.WriteText(model);
  prefs.WriteText("</cutter_prefs>");
  // Where nothing can be written, only what was changed is lost, and told.
  const std::optional<Bytes> saved = GetPrefsFile().ReadWholeFile();
  if (!saved || ZR_AsText(*saved).find(prefs.GetText()) == std::string_view::npos) {
    CZR_XmlWriter writer;
    if (const WriteResult opened = writer.Open(GetPrefsFile()); !opened) return opened;
    if (const WriteResult written = writer.WriteText(prefs.GetText()).Close(); !written) return written;
  }
  m_state->saved = std::move(all);
  return {};
}

WriteResult CZR_VyrnCutter::SavePresets() const {
  WriteResult all;
  if (!m_state) return all;
  for (CZR_VyrnCutterSettings& settings : m_state->settings) {
    if (const WriteResult result = settings.SavePresets(GetPresetFolder()); !result) all = result;
  }
  return all;
}
