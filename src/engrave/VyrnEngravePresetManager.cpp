#include "engrave/VyrnEngravePresetManager.h"

#include <filesystem>
#include <map>

#include "core/files/VyrnAppFolders.h"
#include "core/text/Ascii.h"
#include "cutting/models/VyrnCutter.h"
#include "document/DocumentMat.h"
#include "document/cut/CutPlan.h"
#include "engrave/PresetFile.h"

namespace Text {
constexpr TextId kWorkingPreset{1339};
}

namespace fs = std::filesystem;
using Manager = CZR_VyrnEngravePresetManager;

namespace {

constexpr std::uintmax_t kLargestFile = 1 << 20;  // a hundred times what is written
constexpr std::string_view kChosen = "CHOSEN=";   // in front of a preset's text, whose readers pass it over

// It names one thing in a folder.
CZR_String WithoutSlashes(std::string_view name) {
  CZR_String plain(name);
  plain.ReplaceAll("/", "-");
  return plain;
}

CZR_Path GetLastFile(const EngraverModel& model) {
  return CZR_Path().SetInFolder("Last job " + WithoutSlashes(model.name) + ".GL", GetAppFolders()[AppFolder::Prefs]);
}

bool IsReflected(const CutMirror& mirror) { return mirror.x != mirror.y; }

}  // namespace

Manager::CZR_VyrnEngravePresetManager(const EngraverModel& model) : m_model(model) {
  CZR_VyrnEngravePreset original{.fieldX = model.GetBed().x, .fieldY = model.GetBed().y};
  ZR_LimitPreset(original, model);
  m_entries = {{"< Original Settings >", original}, {CZR_String(Text::kWorkingPreset), original}};
}

std::vector<CZR_String> Manager::ListNames() const {
  std::vector<CZR_String> names;
  for (const Entry& entry : m_entries) names.push_back(entry.name);
  return names;
}

void Manager::SelectAt(std::size_t index) { m_current = index < m_entries.size() ? index : kWorking; }

bool Manager::Edit(const std::function<void(CZR_VyrnEngravePreset&)>& change) {
  CZR_VyrnEngravePreset changed = GetCurrent();
  change(changed);
  ZR_LimitPreset(changed, m_model);
  if (changed == GetCurrent()) return false;
  m_entries[m_current = kWorking].preset = changed;
  return true;
}

CZR_VyrnEngravePreset Manager::GetCurrentFor(const CutPlan& plan) const {
  CZR_VyrnEngravePreset preset = GetCurrent();
  preset.mirror = IsReflected(plan.mirror) || (IsUserPresetCurrent() && preset.mirror);
  preset.rotary = plan.laser.rotary.has_value();
  if (const auto& round = plan.laser.rotary)
    std::tie(preset.rotaryDiameter, preset.rotaryOffset) = std::tie(round->diameter, round->offset);
  ZR_LimitPreset(preset, m_model);
  return preset;
}

void Manager::SetField(Point inches) {
  m_entries[m_current].preset.fieldX = inches.x;
  m_entries[m_current].preset.fieldY = inches.y;
}

Manager::FileProblem Manager::Read(const CZR_Path& file, CZR_VyrnEngravePreset& preset) const {
  std::error_code error;
  const std::uintmax_t size = fs::file_size(file.GetPath().c_str(), error);
  if (!error && size > kLargestFile) return FileProblem::NoPreset;
  const std::optional<Bytes> bytes = error ? std::nullopt : file.ReadWholeFile();
  if (!bytes) return FileProblem::Unreadable;
  const std::optional<CZR_VyrnEngravePreset> read = ZR_ReadPresetText(ZR_AsText(*bytes), m_model);
  if (!read) return FileProblem::NoPreset;
  preset = *read;
  return FileProblem::None;
}

bool Manager::LoadFolder(const CZR_Path& folder) {
  m_folder = folder;
  m_entries.resize(kWorking + 1);
  m_current = std::min(m_current, kWorking);
  std::error_code error;
  fs::recursive_directory_iterator each(folder.GetPath().c_str(), fs::directory_options::skip_permission_denied, error);
  for (; !error && each != end(each); each.increment(error)) {
    const CZR_Path file(each->path().native());
    Entry entry{file.GetStem(), {}, file};
    if (ZR_IsEqualNoCase(file.GetExtension(), "GL") && Read(file, entry.preset) == FileProblem::None) Insert(entry);
  }
  return folder.IsDirectory();
}

std::size_t Manager::Insert(Entry entry) {
  const auto isLess = [name = ZR_Lower(entry.name)](const Entry& other) { return ZR_Lower(other.name) < name; };
  const auto place = std::find_if(m_entries.begin() + kWorking + 1, m_entries.end(), isLess);
  const auto index = std::size_t(place - m_entries.begin());
  m_entries.insert(place, std::move(entry));
  return index;
}

std::optional<std::size_t> Manager::FindUserPreset(std::string_view name) const {
  for (std::size_t i = kWorking + 1; i < m_entries.size(); ++i) {
    if (ZR_IsEqualNoCase(m_entries[i].name, WithoutSlashes(name))) return i;
  }
  return std::nullopt;
}

bool Manager::Store(std::string_view name, CZR_VyrnEngravePreset preset) {
  const std::optional<std::size_t> old = FindUserPreset(name);
  const CZR_String plain = WithoutSlashes(name);
  const CZR_Path file = old ? m_entries[*old].file : CZR_Path().SetInFolder(plain + ".GL", m_folder);
  std::error_code error;
  fs::create_directories(m_folder.GetPath().c_str(), error);
  if (error || !file.WriteWholeFile(ZR_WritePresetText(preset, m_model))) return false;
  m_current = old ? *old : Insert({plain, preset, file});
  m_entries[m_current].preset = preset;
  return true;
}

Manager::FileProblem Manager::Import(const CZR_Path& file) {
  CZR_VyrnEngravePreset preset;
  if (const FileProblem problem = Read(file, preset); problem != FileProblem::None) return problem;
  CZR_String name = file.GetStem();
  for (int number = 2; const std::optional<std::size_t> other = FindUserPreset(name); ++number) {
    if (m_entries[*other].file == file) {
      m_entries[m_current = *other].preset = preset;
      return FileProblem::None;
    }
    name = ZR_FormatText("%s %d", file.GetStem(), number);
  }
  return Store(name, preset) ? FileProblem::None : FileProblem::Unwritable;
}

bool Manager::DeleteCurrent() {
  if (!IsUserPresetCurrent() || !m_entries[m_current].file.DeleteFile()) return false;
  m_entries.erase(m_entries.begin() + long(std::exchange(m_current, kWorking)));
  return true;
}

bool Manager::StoreLast(const CZR_Path& file) const {
  const Entry& current = m_entries[m_current];
  return file.WriteWholeFile(ZR_FormatText("%s%s\n", kChosen, current.name) +
                             ZR_WritePresetText(current.preset, m_model));
}

// Its values are the working ones, also where its preset is there no more.
void Manager::RestoreLast(const CZR_Path& file) {
  CZR_VyrnEngravePreset preset;
  if (Read(file, preset) != FileProblem::None) return;
  m_entries[m_current = kWorking].preset = preset;
  const std::optional<Bytes> bytes = file.ReadWholeFile();
  const std::string_view text = bytes ? ZR_AsText(*bytes) : std::string_view(), line = text.substr(0, text.find('\n'));
  if (!line.starts_with(kChosen)) return;
  const auto chosen = std::ranges::find(m_entries, line.substr(kChosen.size()), &Entry::name);
  if (chosen != m_entries.end()) m_current = std::size_t(chosen - m_entries.begin());
}

void ZR_KeepInPlan(const CZR_VyrnEngravePreset& preset, const DocumentMat& mat, CutPlan& plan) {
  const bool isVertical = mat.GetOrientation() == DocumentMat::Vertical;
  if (IsReflected(plan.mirror) != preset.mirror) {  // it mirrors along its own x
    bool& box = isVertical ? plan.mirror.x : plan.mirror.y;
    box = !box;
  }
  plan.laser.rotary.reset();
  if (preset.rotary) plan.laser.rotary = {preset.rotaryDiameter, preset.rotaryOffset};
}

bool ZR_StoreLastEngravePreset(const CZR_VyrnCutter& engraver) {
  const Manager& presets = ZR_GetEngravePresets(engraver);
  return presets.StoreLast(GetLastFile(presets.GetModel()));
}

Manager& ZR_GetEngravePresets(const CZR_VyrnCutter& engraver) {
  static std::map<std::size_t, Manager> managers;
  const EngraverModel& model = *engraver.GetModel().engraver;
  const auto [found, isNew] = managers.try_emplace(engraver.GetModelIndex(), model);
  if (isNew) {
    found->second.LoadFolder(
        CZR_Path().SetInFolder(WithoutSlashes(model.name), GetAppFolders()[AppFolder::EngravePresets]));
    found->second.RestoreLast(GetLastFile(model));
  }
  return found->second;
}
