/*
 * Keeps a list of presets and, apart from it, the current values, which may differ from the
 * selected entry in their placement. Edits and plans change the current values, and the working
 * entry takes them once they no longer burn like a listed preset. Saving and deleting touch the
 * file first and the list afterwards, then select an entry anew, because indices shift. A folder
 * has to be loaded before anything is saved, as new files go there.
 */
#include "engrave/VyrnEngravePresetManager.h"

#include <filesystem>

#include "core/files/AtomicFile.h"
#include "core/files/FreeName.h"
#include "core/files/VyrnAppFolders.h"
#include "core/text/Ascii.h"
#include "cutting/models/VyrnCutter.h"
#include "engrave/PresetFile.h"

namespace Text {
constexpr TextId kWorkingPreset{1339};
}

namespace fs = std::filesystem;
using Manager = CZR_VyrnEngravePresetManager;

namespace {

constexpr std::uintmax_t kLargestFile = 1 << 20;  // a hundred times what is written

}  // namespace

Manager::CZR_VyrnEngravePresetManager(const EngraverModel& model)
    : m_model(&model), m_values{.fieldX = model.GetBed().x, .fieldY = model.GetBed().y} {
  // Limited before the entries are made, so that both begin with values that suit the model.
  ZR_LimitPreset(m_values, model);
  m_entries = {{"< Original Settings >", m_values}, {CZR_String(Text::kWorkingPreset), m_values}};
}

Manager::CZR_VyrnEngravePresetManager(const CZR_VyrnCutter& engraver, const CutPlan& plan)
    : CZR_VyrnEngravePresetManager(*engraver.GetModel().engraver) {
  // Must come before Choose, which looks for the plan's preset among the loaded entries.
  LoadFolder(CZR_Path().SetInFolder(ZR_AsFileName(m_model->name), GetAppFolders()[AppFolder::EngravePresets]));
  const ChosenPreset chosen = ZR_GetLaserPreset(plan, engraver);
  Choose(chosen);
  if (plan.materials.contains(engraver.GetPlanKey())) return;
  // A new project takes the user's preset as it is now, not as it was in the engraver's last job.
  if (const std::optional<ChosenPreset> now = GetUserPreset(chosen.name)) TakeMaterial(*now);
}

std::vector<CZR_String> Manager::ListNames() const {
  std::vector<CZR_String> names;
  for (const Entry& entry : m_entries) names.push_back(entry.name);
  return names;
}

// Keeps `immediate`: no preset decides whether the laser starts by itself.
void Manager::SelectAt(std::size_t index) {
  m_current = index < m_entries.size() ? index : kWorking;
  m_plannedName = {};
  const bool isImmediate = m_values.immediate;
  m_values = m_entries[m_current].preset;
  m_values.immediate = isImmediate;
}

bool Manager::Edit(const std::function<void(CZR_VyrnEngravePreset&)>& change) {
  CZR_VyrnEngravePreset changed = m_values;
  change(changed);
  // Limits come before the comparison: a change that they undo counts as none.
  ZR_LimitPreset(changed, *m_model);
  if (changed == m_values) return false;
  if (!ZR_BurnsAlike(changed, m_values, *m_model)) {
    m_current = kWorking;
    m_plannedName = {};
  }
  m_values = changed;
  // The working entry follows each edit, so that it still has these values after another preset
  // was selected.
  if (m_current == kWorking) m_entries[kWorking].preset = m_values;
  return true;
}

void Manager::SetField(Point inches) {
  // Changes neither the entry nor the selection, so the next SelectAt brings back the entry's own
  // field.
  m_values.fieldX = inches.x;
  m_values.fieldY = inches.y;
}

void Manager::Choose(const ChosenPreset& chosen) {
  const auto found = std::ranges::find(m_entries, chosen.name, &Entry::name);
  const bool isKnown = found != m_entries.end() && ZR_BurnsAlike(found->preset, chosen.values, *m_model);
  m_current = isKnown ? std::size_t(found - m_entries.begin()) : kWorking;
  m_plannedName = chosen.name;
  // Taken from the plan even if the preset is known, since the placement may be another than in
  // the entry.
  m_values = chosen.values;
  if (!isKnown) m_entries[kWorking].preset = m_values;
}

ChosenPreset Manager::GetChosen() const {
  // For working values this is the plan's name, not the entry's title. It is empty after SelectAt,
  // or after an edit that burns otherwise.
  return {m_current == kWorking ? m_plannedName : m_entries[m_current].name, m_values};
}

void Manager::TakeMaterial(const ChosenPreset& other) {
  ChosenPreset chosen = other;
  // Placement does not decide whether presets burn alike, so Choose can still select the user's
  // preset after this.
  ZR_PlaceAlike(m_values, chosen.values);
  Choose(chosen);
}

// Sets `preset` only if the result is None. The size is asked first, so that a huge file is never
// loaded; one of exactly 1 << 20 bytes still passes.
Manager::FileProblem Manager::Read(const CZR_Path& file, CZR_VyrnEngravePreset& preset) const {
  std::error_code error;
  const std::uintmax_t size = fs::file_size(file.GetPath().c_str(), error);
  if (!error && size > kLargestFile) return FileProblem::NoPreset;
  const std::optional<Bytes> bytes = error ? std::nullopt : file.ReadWholeFile();
  if (!bytes) return FileProblem::Unreadable;
  const std::optional<CZR_VyrnEngravePreset> read = ZR_ReadPresetText(ZR_AsText(*bytes), *m_model);
  if (!read) return FileProblem::NoPreset;
  preset = *read;
  return FileProblem::None;
}

bool Manager::LoadFolder(const CZR_Path& folder) {
  m_folder = folder;
  m_entries.resize(kWorking + 1);
  // The user's entries are gone by now, so an index to one of them falls back to the working
  // preset. The current values stay.
  m_current = std::min(m_current, kWorking);
  std::error_code error;
  fs::recursive_directory_iterator each(folder.GetPath().c_str(), fs::directory_options::skip_permission_denied, error);
  // An error ends the walk without an exception, and what was found until then stays in the list.
  for (; !error && each != end(each); each.increment(error)) {
    const CZR_Path file(each->path().native());
    Entry entry{file.GetStem(), {}, file};
    if (ZR_IsEqualNoCase(file.GetExtension(), "GL") && Read(file, entry.preset) == FileProblem::None) Insert(entry);
  }
  return folder.IsDirectory();
}

// Goes behind entries of the same name, whatever their case: "Beta" among Alpha, beta and Cork
// gets index 4. It does not adjust m_current, so a caller must select anew if that may lie at or
// behind the place.
std::size_t Manager::Insert(Entry entry) {
  const auto isLater = [name = ZR_Lower(entry.name)](const Entry& other) { return name < ZR_Lower(other.name); };
  const auto place = std::find_if(m_entries.begin() + kWorking + 1, m_entries.end(), isLater);
  const auto index = std::size_t(place - m_entries.begin());
  m_entries.insert(place, std::move(entry));
  return index;
}

std::optional<ChosenPreset> Manager::GetUserPreset(std::string_view name) const {
  const std::optional<std::size_t> place = FindUserPreset(name);
  if (!place) return std::nullopt;
  ChosenPreset preset{m_entries[*place].name, m_entries[*place].preset};
  preset.values.mirror = false;
  return preset;
}

std::optional<std::size_t> Manager::FindUserPreset(std::string_view name) const {
  // Begins behind the two fixed entries, so no name can lead to overwriting those. The name is
  // first made one for a file, as Store does with it.
  for (std::size_t i = kWorking + 1; i < m_entries.size(); ++i) {
    if (ZR_IsEqualNoCase(m_entries[i].name, ZR_AsFileName(name))) return i;
  }
  return std::nullopt;
}

WriteResult Manager::Store(std::string_view name, CZR_VyrnEngravePreset preset) {
  const std::optional<std::size_t> old = FindUserPreset(name);
  const CZR_String plain = ZR_AsFileName(name);
  // A known preset keeps its file, which may lie in a folder below, and its spelling: saving "oak"
  // over "Oak" leaves "Oak".
  const CZR_Path file = old ? m_entries[*old].file : CZR_Path().SetInFolder(plain + ".GL", m_folder);
  std::error_code error;
  fs::create_directories(m_folder.GetPath().c_str(), error);
  if (error) return {error.value()};
  // The list changes only after the file is written, so a failure leaves both the entries and the
  // selection as they were.
  if (const WriteResult result = ZR_WriteFile(file, ZR_WritePresetText(preset, *m_model)); !result) return result;
  const std::size_t place = old ? *old : Insert({plain, preset, file});
  m_entries[place].preset = preset;
  SelectAt(place);
  return {};
}

Manager::FileProblem Manager::Import(const CZR_Path& file, WriteResult& written) {
  CZR_VyrnEngravePreset preset;
  if (const FileProblem problem = Read(file, preset); problem != FileProblem::None) return problem;
  CZR_String name = file.GetStem();
  // Tries "Oak", then "Oak 2", "Oak 3" and so on, until no user preset has the name.
  for (int number = 2; const std::optional<std::size_t> other = FindUserPreset(name); ++number) {
    // The file is already one of the list's: its entry is refreshed, and no copy is written.
    if (m_entries[*other].file == file) {
      m_entries[*other].preset = preset;
      SelectAt(*other);
      return FileProblem::None;
    }
    name = ZR_FormatText("%s %d", file.GetStem(), number);
  }
  written = Store(name, preset);
  return written ? FileProblem::None : FileProblem::Unwritable;
}

bool Manager::DeleteCurrent() {
  // The entry goes only if its file could be deleted; otherwise the next LoadFolder would bring it
  // back.
  if (!IsUserPresetCurrent() || !m_entries[m_current].file.DeleteFile()) return false;
  m_entries.erase(m_entries.begin() + long(m_current));
  // The old index now means the next entry or the end, so the working preset and its values take
  // over.
  SelectAt(kWorking);
  return true;
}
