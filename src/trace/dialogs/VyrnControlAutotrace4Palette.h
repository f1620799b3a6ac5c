// The colours of a colour trace as swatches; a click switches one off or on.
#pragma once

#include "trace/TraceRun.h"
#include "ui/ControlScrollView.h"

class CZR_VyrnControlAutotrace4Palette : public CZR_ControlScrollViewContent {
 public:
  explicit CZR_VyrnControlAutotrace4Palette(TraceRun& run) : m_run(run) {}

  void Refresh();  // there are new colours

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void OnMouseDown(const MouseEvent& event) override;
  void OnSize(long, long) override { FitContent(); }
  bool WantsFocus() const override { return false; }

 private:
  long CountColors() const { return long(m_run.GetBitmap().GetPalette().size()); }
  long CountColumns() const;
  void FitContent();

  TraceRun& m_run;
};
