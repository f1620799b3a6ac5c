// The engrave presets of one model, as one list: the built-in one, the working one, then the user's from A to Z. A
// window has a list of its own: what is set there counts for nobody else.
#pragma once

#include <functional>

#include "core/files/Path.h"
#include "core/files/WriteResult.h"
#include "engrave/LaserPlan.h"

class CZR_VyrnEngravePresetManager {
 public:
  static constexpr std::size_t kWorking = 1;
  enum class FileProblem { None, Unreadable, NoPreset, Unwritable };

  explicit CZR_VyrnEngravePresetManager(const EngraverModel& model);
  // Loads the user's presets for the engraver's model, and chooses the one in the plan.
  CZR_VyrnEngravePresetManager(const CZR_VyrnCutter& engraver, const CutPlan& plan);

  const EngraverModel& GetModel() const { return *m_model; }
  std::vector<CZR_String> ListNames() const;
  const CZR_VyrnEngravePreset& GetCurrent() const { return m_values; }
  std::size_t GetCurrentIndex() const { return m_current; }
  bool IsUserPresetCurrent() const { return m_current > kWorking; }
  void SelectAt(std::size_t index);  // past the end: the working one

  // Changes and limits the current values. They are the working preset then, unless only the placement is another.
  // False: they are the same.
  bool Edit(const std::function<void(CZR_VyrnEngravePreset&)>& change);
  void SetField(Point inches);  // of the current values; the choice stays: it follows the document's mat

  // Takes a plan's values, and selects the user's preset that they came from. If that burns otherwise by now, they are
  // the working preset, which keeps the name.
  void Choose(const ChosenPreset& chosen);
  ChosenPreset GetChosen() const;
  void TakeMaterial(const ChosenPreset& other);  // takes the other preset's values, but for where the piece lies

  // Replaces the user's presets by those in the folder and below it. New ones are saved there. False: it does not
  // exist.
  bool LoadFolder(const CZR_Path& folder);
  std::optional<std::size_t> FindUserPreset(std::string_view name) const;  // case does not count
  std::optional<ChosenPreset> GetUserPreset(std::string_view name) const;  // as it is now, but not mirrored
  // These save a preset for the user, in place of one of that name, and make it current. If they fail, nothing changes.
  WriteResult SaveCurrentAs(std::string_view name) { return Store(name, GetCurrent()); }
  // Under its own name, with a number if another one has that. `written`: why it is Unwritable.
  FileProblem Import(const CZR_Path& file, WriteResult& written);
  bool DeleteCurrent();  // with its file. False: it is not the user's, or the file stays

 private:
  struct Entry {
    CZR_String name;
    CZR_VyrnEngravePreset preset;
    CZR_Path file{};
  };

  FileProblem Read(const CZR_Path& file, CZR_VyrnEngravePreset& preset) const;
  WriteResult Store(std::string_view name, CZR_VyrnEngravePreset preset);
  std::size_t Insert(Entry entry);

  const EngraverModel* m_model;
  std::vector<Entry> m_entries;
  std::size_t m_current = kWorking;
  CZR_String m_plannedName{};  // the name of the preset in the plan whose values are the working ones
  CZR_VyrnEngravePreset m_values;
  CZR_Path m_folder{};
};
