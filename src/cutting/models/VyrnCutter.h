// A brand of cutters, as the user has it: the chosen model, and the settings of each one. They are made, and their
// files are read, when it is first used.
#pragma once

#include <functional>

#include "core/xml/XmlReader.h"
#include "cutting/models/CutFrame.h"
#include "cutting/models/VyrnCutterSettings.h"
#include "document/DocumentMat.h"
#include "document/cut/CutPlan.h"

// How far the program can drive a model.
enum class Support { Full, PlainHpgl, FileOnly, None };

class CZR_VyrnCutter {
 public:
  explicit CZR_VyrnCutter(const CutterBrand& brand) : m_brand(brand) {}

  const CutterBrand& GetBrand() const { return m_brand; }
  CZR_String GetCompanyName() const { return m_brand.company; }

  std::size_t GetModelIndex() const { return Need().model; }  // among the brand's models
  const CutterModel& GetModel() const { return m_brand.models[GetModelIndex()]; }
  const ModelTraits& GetTraits() const { return *GetModel().traits; }
  CZR_String GetModelName() const { return GetModel().name; }
  std::vector<CZR_String> ListModels() const;
  // False: the brand has no such model, and the cutter stays with its own.
  bool SetModelIndex(std::size_t index);
  bool SelectModelByName(std::string_view name);  // as users read it, or as files have it
  std::vector<UsbId> ListUsbIds() const;          // the model's, then the brand's
  Support GetSupport() const;

  CZR_VyrnCutterSettings& GetSettings() const;  // of the chosen model
  CZR_String GetPlanKey() const;                // names the model in projects, which keep its values

  // While a cut is prepared, its windows change the settings in place (see CutEdit.h). Their changes are saved only
  // after KeepEdit; EndEdit puts back all others.
  void BeginEdit();
  void KeepEdit(const CZR_VyrnCutterSettings& settings);  // of the chosen model, as they were confirmed for a job
  void EndEdit();
  // The settings from before the edit; without an edit, the present ones.
  CZR_VyrnCutterSettings& GetKeptSettings() const;
  // What a window confirms by its own OK is not put back.
  void ChangeForGood(const std::function<void(CZR_VyrnCutterSettings&)>& change);
  CutFrame MakeFrame(const DocumentMat& mat, const RegMarkCorrection& correction = {}) const;
  CutterFrame Describe() const;  // what a document's mat shows of the cutter, and is limited by
  // None: the model has no marks, or the page nothing that they could go around. The printer's area is in inches.
  std::optional<BuiltMarks> BuildMarks(CZR_VyrnPage& page, MarkSetting paper = {}) const;

  // The preferences, and the presets that have changed. One that was never used has nothing to save. Other copies of
  // the program may have them, too: what those have set for a model since is taken over, unless it was changed here.
  WriteResult SavePrefs() const;
  WriteResult SavePresets() const;
  CZR_Path GetPrefsFile() const;
  CZR_Path GetPresetFolder() const;

 private:
  // The settings of a model, or of all that have the same name in files.
  struct Kept {
    CZR_VyrnCutterSettings settings;
    std::optional<CZR_VyrnCutterSettings> before{};  // the settings from before the edit, while there is one
    CZR_String saved{};                              // as the file had them last

    CZR_String Describe() const;  // as the file is to have them
  };
  struct State {
    std::size_t model = 0;
    std::vector<Kept> models{};

    Kept* Find(std::string_view name);
  };

  State& Need() const;
  Kept& GetChosen() const { return *Need().Find(GetModel().GetFileName()); }
  // Calls `read` for each model in the file. Gives the name of the chosen one.
  CZR_String ReadPrefs(const std::function<void(Kept& kept, CZR_XmlElement element)>& read) const;
  void TakeFromOthers() const;
  std::optional<std::size_t> FindModelIndex(std::string_view name) const;

  const CutterBrand& m_brand;
  mutable std::optional<State> m_state;
};
