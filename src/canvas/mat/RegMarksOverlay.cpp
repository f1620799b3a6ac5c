#include "canvas/mat/RegMarksOverlay.h"

#include "canvas/MatGeometry.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "draw/DrawContext.h"
#include "print/PageMarks.h"

struct RegMarksOverlay::Kept {
  struct Causes {  // all that the marks depend on
    const CZR_VyrnPage* page;
    std::uint64_t lastChange;  // of any document
    CZR_VyrnRegMarks settings;
    Point paper;
    CZR_DoubleRect printable;
    friend bool operator==(const Causes&, const Causes&) = default;
  };
  Causes causes;
  std::optional<BuiltMarks> marks;
};

void RegMarksOverlay::Draw(CZR_DrawContext& context, const MatGeometry& geometry, CZR_VyrnPage& page) const {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  if (!cutter || !cutter->GetSettings().GetRegMarks()) return;
  const CZR_VyrnCutterSettings& settings = cutter->GetSettings();
  const MarkSetting paper = ZR_GetMarkPaper(page.GetDocument());
  const Kept::Causes causes{&page, ZR_LastChange(), *settings.GetRegMarks(), paper.paper, paper.printable};
  if (!m_kept || m_kept->causes != causes) m_kept = std::make_shared<Kept>(causes, ZR_BuildPageMarks(*cutter, page));
  if (!m_kept->marks) return;
  context.Save();
  context.Translate(geometry.DocToView({}).x, geometry.DocToView({}).y);
  context.Scale(geometry.GetZoom(), geometry.GetZoom());
  context.SetScale(geometry.GetZoom());
  m_kept->marks->Draw(context, false);
  context.SetScale(1);
  context.Restore();
}
