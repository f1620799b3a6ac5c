// The engrave presets of one model, as one list: the built-in one, the working one, then the user's from Z to A.
#pragma once

#include <functional>

#include "core/files/Path.h"
#include "engrave/VyrnEngravePreset.h"

class CZR_VyrnCutter;
class DocumentMat;
struct CutPlan;

class CZR_VyrnEngravePresetManager {
 public:
  static constexpr std::size_t kWorking = 1;
  enum class FileProblem { None, Unreadable, NoPreset, Unwritable };

  explicit CZR_VyrnEngravePresetManager(const EngraverModel& model);

  const EngraverModel& GetModel() const { return m_model; }
  std::vector<CZR_String> ListNames() const;
  const CZR_VyrnEngravePreset& GetCurrent() const { return m_entries[m_current].preset; }
  std::size_t GetCurrentIndex() const { return m_current; }
  bool IsUserPresetCurrent() const { return m_current > kWorking; }
  void SelectAt(std::size_t index);  // the working one, where there is none

  // The current values, changed and limited, become the working preset, and that the current one. False: they are
  // the same, and the choice stays.
  bool Edit(const std::function<void(CZR_VyrnEngravePreset&)>& change);
  // The current values as that plan needs them: on a flat piece or its round one, and mirrored if that is ticked
  // for it, or in a preset of the user's.
  CZR_VyrnEngravePreset GetCurrentFor(const CutPlan& plan) const;
  void SetField(Point inches);  // of the current one, which stays so: it follows the document's mat

  // In place of the user's presets, with those of the folders in it. New ones go there. False: it does not exist.
  bool LoadFolder(const CZR_Path& folder);
  std::optional<std::size_t> FindUserPreset(std::string_view name) const;  // case does not count
  // These give the user a preset, in place of one of that name, and make it current; or they change nothing.
  bool SaveCurrentAs(std::string_view name) { return Store(name, GetCurrent()); }
  FileProblem Import(const CZR_Path& file);  // under its own name, with a number if another one has that
  bool DeleteCurrent();                      // with its file. False: it is not the user's, or the file stays

  // What the last job was done with, for the next start.
  bool StoreLast(const CZR_Path& file) const;
  void RestoreLast(const CZR_Path& file);

 private:
  struct Entry {
    CZR_String name;
    CZR_VyrnEngravePreset preset;
    CZR_Path file{};
  };

  FileProblem Read(const CZR_Path& file, CZR_VyrnEngravePreset& preset) const;
  bool Store(std::string_view name, CZR_VyrnEngravePreset preset);
  std::size_t Insert(Entry entry);

  const EngraverModel& m_model;
  std::vector<Entry> m_entries;
  std::size_t m_current = kWorking;
  CZR_Path m_folder{};
};

// Of an engraver's chosen model. Its folder, and what was last done with it, is read when it is first asked for.
CZR_VyrnEngravePresetManager& ZR_GetEngravePresets(const CZR_VyrnCutter& engraver);
bool ZR_StoreLastEngravePreset(const CZR_VyrnCutter& engraver);
void ZR_KeepInPlan(const CZR_VyrnEngravePreset& preset, const DocumentMat& mat, CutPlan& plan);  // see GetCurrentFor
