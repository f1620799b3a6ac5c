// The windows that stop a cut before one of its jobs, so that pen, blade or material can be changed.
#pragma once

#include <functional>

#include "canvas/preview/VyrnControlObjectPreview.h"
#include "cutting/dialogs/cut/MaterialControls.h"
#include "cutting/dialogs/cut/VyrnControlCutPreview.h"
#include "cutting/jobs/VyrnCutJobList.h"
#include "ui/controls/ControlImage.h"

// A prompt names the job and its pen, and edits copies of its tools: the job gets them when the user goes on.
class JobPrompt : public FieldsDialog {
 public:
  bool OnCommand(Code command) override;

 protected:
  // `index` is that of a job in the list.
  JobPrompt(CZR_VyrnCutter& cutter, CZR_VyrnCutJobList& jobs, std::size_t index);
  void InitControls() override;
  bool UpdateDataFromControls() override;
  virtual CZR_String SayWhatIsNext() const;

  CZR_VyrnCutter& m_cutter;
  CZR_VyrnCutJobList& m_jobs;
  CZR_VyrnCutJob& m_job;
  const std::size_t m_index;
  CZR_VyrnControlObjectPreview m_thumbnail;

 private:
  void AddPen();

  decltype(CZR_VyrnCutJob::tools) m_tools;
  MaterialControls m_material;
  int m_slot = 0;  // whose tool is shown, of two
  CZR_ControlImage m_penColor;
};

// The prompt before one of several jobs, with a preview. It ends with CutAnswer::kCutJob, kSkipJob or kStop. `moveMat`
// loads the job's mat, on cutters without a key for it. `isFollowing`: the cutter may be busy with the job before.
class CZR_VyrnCutColorJobDialog4 : public JobPrompt {
 public:
  CZR_VyrnCutColorJobDialog4(const CZR_VyrnDocument& document, CZR_VyrnCutter& cutter, CZR_VyrnCutJobList& jobs,
                             std::size_t index, bool isFollowing = false, std::function<void()> moveMat = {});
  Code Run() { return DoModal("CZRNS_VyrnCutColorJobWindowController"); }
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void OnSize(long width, long height) override { m_preview.OnSize(width, height); }
  bool NeedsItsFilm() const;
  CZR_String SayWhatIsNext() const override;
  CZR_String SayWhatToPutIn() const;

  const bool m_isFollowing;
  std::function<void()> m_moveMat;
  CZR_ControlImage m_film;
  CZR_VyrnControlCutPreview m_preview;
};

// Asks the user to put in the job's pen or, if it has none, the blade. It ends with OK, Cancel or, for a pen,
// CutAnswer::kSkipJob. After OK the cutter's tool has the job's values, too.
class InsertToolDialog : public JobPrompt {
 public:
  InsertToolDialog(CZR_VyrnCutter& cutter, CZR_VyrnCutJobList& jobs, std::size_t index)
      : JobPrompt(cutter, jobs, index) {}
  Code Run();

 private:
  void InitControls() override;

  CZR_ControlImage m_picture;
};
