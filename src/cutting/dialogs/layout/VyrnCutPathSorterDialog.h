// The window in which the order of a job's paths is chosen, and watched before they are cut.
#pragma once

#include "canvas/preview/KeptPreview.h"
#include "cutting/jobs/JobLook.h"
#include "cutting/jobs/VyrnCutPathSorter.h"
#include "ui/FieldsDialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlListView.h"
#include "ui/controls/ControlSlider.h"

// The job as everywhere, and over it the steps that were shown: what is done is broader.
class CZR_VyrnControlCutPathSorterPreview : public KeptPreview {
 public:
  enum State { Chosen, HalfMoved, Moved, Begun, Cut };
  struct Step {
    std::size_t path;
    State state;
  };

  // They stay until others are given. The head starts at the origin; units.
  void SetPaths(std::span<const OrderedPath> paths, JobLook look, Point origin, const std::optional<CZR_Rect>& tile);
  void ShowStep(std::optional<Step> step, bool forgetsOthers);

 private:
  void DrawKept(CZR_DrawContext& picture) override;
  void DrawLive(CZR_DrawContext& context) override;
  void DrawStep(Step step);

  std::span<const OrderedPath> m_paths;
  JobLook m_look;
  Point m_origin;
  CZR_DrawContext m_trail;
  std::vector<Step> m_steps;
  std::size_t m_drawn = 0;  // how many steps the trail has
};

// The jobs are built. OK gives the options to their plan.
class CZR_VyrnCutPathSorterDialog : public FieldsDialog {
 public:
  CZR_VyrnCutPathSorterDialog(const CZR_VyrnDocument& document, const CZR_VyrnCutter& cutter, CZR_VyrnCutJobList& jobs,
                              CZR_VyrnCutPathSorter::Test scores = {});
  bool Run();

  bool OnCommand(Code command) override;

 private:
  enum class Play { Stopped, Playing, Paused };

  void InitControls() override;
  void SetupControls() override;
  void OnValueChanged(Code code) override;
  void Resort();
  void Rewind();
  void SetPlay(Play play);
  void OnTimer();
  void ShowSliderStep(bool forgetsOthers);
  long GetStepsPerPath() const { return m_showsMoves ? 4 : 2; }

  const CZR_VyrnDocument& m_document;
  const CZR_VyrnCutter& m_cutter;
  CZR_VyrnCutJobList& m_jobs;
  const CZR_VyrnCutPathSorter::Test m_scores;
  CZR_VyrnCutOrderOptions m_options;
  std::vector<OrderedPath> m_paths;
  CZR_VyrnCutOrderOptions::Sort m_sort;
  int m_speed = 1;
  bool m_showsMoves = true;
  Play m_play = Play::Stopped;
  std::chrono::milliseconds m_interval{};
  TimerId m_timer = 0;

  CZR_ControlDropList m_job;
  CZR_ControlListView m_list;
  CZR_ControlButton m_playButton;
  CZR_ControlSlider m_slider;
  CZR_VyrnControlCutPathSorterPreview m_preview;
};
