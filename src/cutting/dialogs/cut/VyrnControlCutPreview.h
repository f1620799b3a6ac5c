// The material in its cutter, and on it the job, where it will be cut. In the layout: a view in a QScrollArea.
#pragma once

#include "core/Unit.h"
#include "core/events/Event.h"
#include "cutting/jobs/CopyGrid.h"
#include "cutting/jobs/JobLook.h"
#include "cutting/models/VyrnCutter.h"
#include "document/VyrnDocument.h"
#include "ui/controls/ControlScrollView.h"

struct CZR_VyrnControlCutPreviewData {
  JobLook look{};  // its objects last until others are given
  CopyGrid copies{};
  std::optional<CZR_DoubleRect> bounds{};  // the bounds that the objects are placed by; none: their own
  std::optional<CZR_DoubleRect> sheet{};   // inches: the paper on the mat
  CutMode mode = CutMode::Wysiwyg;
  CutMirror mirror{};
  std::optional<Point> mirrorMiddle{};  // none: that of the bounds
  Point offset{};                       // units of the page: where else than on the mat it will be cut
};

// Where a job lies on the material: units from the top left corner of that.
struct JobOnMedia {
  Point media{};            // inches, as it is shown
  CZR_DoubleRect bounds{};  // of the first copy
  CZR_Matrix first{};       // from the page
  long columns = 1, rows = 1;
  Point columnStep{}, rowStep{};

  // Finds the job of objects whose bounds on the page are `onPage`.
  static JobOnMedia Find(const CZR_VyrnCutter& cutter, const DocumentMat& mat, const CZR_DoubleRect& onPage,
                         const CopyGrid& copies, CutMirror mirror, Point mirrorMiddle, CutMode mode);
  friend bool operator==(const JobOnMedia&, const JobOnMedia&) = default;
};

class CZR_VyrnControlCutPreview : public CZR_ControlScrollViewContent {
 public:
  // The cutter and the document must outlive the preview.
  CZR_VyrnControlCutPreview(const CZR_VyrnCutter& cutter, const CZR_VyrnDocument& document, Unit unit);

  // Call it also after the model, the cut mode or a mirror has changed.
  void SetData(CZR_VyrnControlCutPreviewData data);
  void Mark(CutObjects doubtful);  // marks these objects, in place of the doubtful ones that the data had
  const JobOnMedia& GetJob() const { return m_job; }
  bool OnZoomCommand(Code command);  // "bZmi", "bZmo", "bZms" (to the job), "bZmf" (to the material)
  double GetZoom() const { return m_zoom; }
  // Inches count from the material's top left corner. In the pick mode they are also those of the page.
  Point MediaToView(Point inches) const;
  Point ViewToMedia(Point view) const;

  void SetPickMode(bool picks);  // a click fires m_OnPick in place of moving the view
  bool IsPickMode() const { return m_picks; }
  TZR_Event<Point> m_OnPick;  // inches on the page

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent&) override { m_grabbed.reset(); }
  void OnSize(long width, long height) override;  // its window calls that, too: a view that scrolls keeps its size
  bool WantsFocus() const override { return false; }

 protected:
  // Draws the job in the page's units, once for each copy. `seen` is the part of the page that is in view.
  virtual void DrawJob(CZR_DrawContext& context, const CZR_DoubleRect& seen) const { m_data.look.Draw(context, seen); }
  // The part of the material that the machine reaches, in units; none: all of it. The rest is hatched.
  virtual std::optional<CZR_DoubleRect> FindReach() const { return {}; }

 private:
  void Place();
  void Begin();
  Point GetOrigin() const;  // of the material, in the view
  Point GetMiddle() const;
  CZR_DoubleRect GetContent() const;       // inches: what one can scroll to
  void ZoomTo(double zoom, Point center);  // that point of the material, in inches, comes to the middle
  void ZoomToFit(const CZR_DoubleRect& inches);
  void DrawSheet(CZR_DrawContext& context, const CZR_DoubleRect& inches) const;
  void DrawCopies(CZR_DrawContext& context, const CZR_DoubleRect& dirty) const;
  void DrawCopy(CZR_DrawContext& context, Point origin, const CZR_DoubleRect& dirty) const;
  void HatchBeyond(CZR_DrawContext& context, const CZR_DoubleRect& reach, const CZR_DoubleRect& dirty) const;

  const CZR_VyrnCutter& m_cutter;
  const CZR_VyrnDocument& m_document;
  const Unit m_unit;
  CZR_VyrnControlCutPreviewData m_data;
  JobOnMedia m_job;
  std::size_t m_model = 0;
  double m_zoom = 1;
  bool m_isAsBegun = true;  // the user has not zoomed
  bool m_followsSize = false;
  // All of the material is in view, and stays so when the view's size changes: there are no scroll bars.
  bool m_showsAllOfMedia = true;
  bool m_picks = false, m_isPanning = false;
  std::optional<Point> m_grabbed;
};
