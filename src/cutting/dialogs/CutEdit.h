// All that a cut changes apart from the drawing, as one edit that its windows share. They change the cutter's settings,
// the mat and the tiles in place, and a copy of the project's plan. Without Commit, the destructor puts all of it back.
#pragma once

#include "cutting/models/VyrnCutter.h"
#include "document/cut/VyrnTilingData.h"

class CZR_VyrnDocument;
class CZR_VyrnPage;

class CutEdit {
 public:
  // `plan` becomes a copy of the project's. The values that the project was last cut with replace the cutter's own.
  CutEdit(CZR_VyrnDocument& document, CZR_VyrnCutter& cutter, CutPlan& plan);
  CutEdit(const CutEdit&) = delete;
  CutEdit& operator=(const CutEdit&) = delete;
  ~CutEdit();

  // Called when the user has chosen another model of the cutter: that gets the values that it last cut the project
  // with.
  void OnModelChosen();
  // Turns the mat for this cut alone: the project keeps its own. True: the side has changed.
  bool FeedByOtherSide(bool isOther);
  bool IsFedByOtherSide() const { return m_isFedByOtherSide; }
  // The settings with which the chosen model has last cut the project. Null: it never has.
  const CZR_VyrnCutterSettings* GetProjectSettings() const;
  // Called before a job is sent with these settings: only the copy for recovery gets the plan, until the job is out.
  void NoteForRecovery(const CZR_VyrnCutterSettings& settings);
  // The user goes back to mend the drawing: the next cut proposes the same choices again.
  void HoldBack(const CZR_VyrnCutterSettings& settings) const;
  // The project and the cutter keep these settings: a job was sent or saved with them, or the user has stopped before
  // the first job, which is Sent::Nothing.
  enum class Sent { Nothing, Job };
  void Commit(const CZR_VyrnCutterSettings& settings, Sent sent = Sent::Job);

 private:
  void PutBackMat();
  void KeepMat();
  PlanKey KeyOf(const CZR_VyrnPage& page) const;
  void TakeValuesOfPage();
  void KeepValuesOfPages();
  bool HasOtherMaterial(const CZR_VyrnCutterSettings& settings) const;
  void KeepMaterial(const CZR_VyrnCutterSettings& settings);
  bool IsInTiles(const CZR_VyrnPage& page) const;
  bool KeepTiles(Sent sent);  // true: the page's tiles are others than before

  CZR_VyrnDocument& m_document;
  CZR_VyrnCutter& m_cutter;
  CutPlan& m_plan;
  // The document's own values, which the destructor puts back.
  DocumentMat m_mat;
  bool m_isFedByOtherSide = false;
  CutMirror m_mirror{};  // the proposed one
  std::map<const CZR_VyrnPage*, CZR_VyrnTilingData> m_tiles{};
  std::map<CZR_String, CZR_VyrnCutterSettings> m_projects{};  // see GetProjectSettings; by the models' keys
};
