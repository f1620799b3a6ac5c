// All that a cut changes beside the drawing, as one edit: begun with it, and shared by its windows. They change the
// cutter's settings and the mat in place, and a copy of the project's plan. Left without Commit, all is as before.
#pragma once

#include "cutting/models/VyrnCutter.h"
#include "document/cut/VyrnTilingData.h"

class CZR_VyrnDocument;
class CZR_VyrnPage;

class CutEdit {
 public:
  // The plan becomes the copy. What the project was last cut with is laid over the cutter's own values.
  CutEdit(CZR_VyrnDocument& document, CZR_VyrnCutter& cutter, CutPlan& plan);
  CutEdit(const CutEdit&) = delete;
  CutEdit& operator=(const CutEdit&) = delete;
  ~CutEdit();

  void OnModelChosen();
  // For this job alone: the project keeps its mat. True: that is another side than before.
  bool FeedByOtherSide(bool isOther);
  bool IsFedByOtherSide() const { return m_isFedByOtherSide; }
  // The chosen model as the project was last cut with it. Null: it was not.
  const CZR_VyrnCutterSettings* GetProjectSettings() const;
  // A job is about to be sent with these settings: until it is out, only the copy for recovery has its plan.
  void NoteForRecovery(const CZR_VyrnCutterSettings& settings);
  // The user goes back to the drawing for the sake of a job with these settings: its choices are proposed again.
  void HoldBack(const CZR_VyrnCutterSettings& settings) const;
  // A job was sent or saved with these settings, or stopped before: they are the project's and the cutter's from now
  // on.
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
  // What the document had when this began, or keeps since then.
  DocumentMat m_mat;
  bool m_isFedByOtherSide = false;
  CutMirror m_mirror{};  // that was proposed
  std::map<const CZR_VyrnPage*, CZR_VyrnTilingData> m_tiles{};
  std::map<CZR_String, CZR_VyrnCutterSettings> m_projects{};  // by the models that were chosen meanwhile
};
