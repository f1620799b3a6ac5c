// Shows what the laser will do: the job's raster at the page's resolution, and on it the lines that are cut, each in
// the colour of its pen.
#pragma once

#include "cutting/dialogs/cut/VyrnControlCutPreview.h"
#include "draw/DrawContext.h"
#include "engrave/EngraveJob.h"

class CZR_VyrnControlCutEngravePreview : public CZR_VyrnControlCutPreview {
 public:
  CZR_VyrnControlCutEngravePreview(const CZR_VyrnCutter& cutter, const CZR_VyrnDocument& document, Unit unit)
      : CZR_VyrnControlCutPreview(cutter, document, unit), m_laser(cutter), m_shownMat(document.GetMat()) {}

  // The job's objects must last until the next one is set. It is shown by RenderEngraveImage.
  void SetJob(const CZR_VyrnCutJob& job, const CZR_VyrnCutOrderOptions& order);
  void RenderEngraveImage(const CZR_VyrnEngravePreset& preset);  // does nothing if the picture would be the same
  const std::optional<EngraveJob>& GetEngraving() const { return m_engraving; }

 private:
  void DrawJob(CZR_DrawContext& context, const CZR_DoubleRect& seen) const override;
  std::optional<CZR_DoubleRect> FindReach() const override;
  void RenderRaster();
  void MoveJob();
  void FindExtraCut(const CZR_VyrnEngravePreset& preset);

  const CZR_VyrnCutter& m_laser;
  const DocumentMat& m_shownMat;
  CZR_VyrnCutJob m_cutJob;
  CutObjects m_all;  // the job's objects, whose bounds place it; DrawJob draws what m_engraving takes of them
  CZR_VyrnCutOrderOptions m_order;
  std::optional<EngraveJob> m_engraving;
  struct ExtraCut {
    std::size_t pen;
    Point from, to;  // units
  };
  std::optional<ExtraCut> m_extraCut;  // after the last line
  CZR_Rect m_area;                     // pixels of the field
  mutable CZR_DrawContext m_ink;       // the engraved pixels of m_area
};
