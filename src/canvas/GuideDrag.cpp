/*
 * Lets the user pull guide lines out of the rulers, move them, and drop them back there to remove
 * them. Begin picks a line or prepares a new one, Move places it, and Drop or Cancel ends the
 * drag. Between these calls the mat's drag kind tells whether a line is still to be made, the
 * page's currentGuide which one moves, and m_before where it was.
 */
#include "canvas/GuideDrag.h"

#include "canvas/VyrnControlMatUI.h"
#include "core/settings/groups/ViewSettings.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "workspace/VyrnWorkspaceUI.h"

using Drag = CZR_VyrnDragState;

CZR_VyrnPage* GuideDrag::GetPage() const { return m_mat.GetWorkspace().GetCurrentPage(); }

// Relies on the order of the kinds: those of guide lines start at NewHorizontalGuide, and whatever
// follows it counts as one.
bool GuideDrag::IsDragging() const { return m_mat.GetDrag().GetKind() >= Drag::NewHorizontalGuide; }

bool GuideDrag::Begin(Point at) {
  constexpr double kRuler = MatGeometry::kRulerSize;
  // The corner where the rulers meet counts as part of the left one.
  const bool isLeft = at.x < kRuler, isTop = !isLeft && at.y < kRuler;
  if (!ZR_Settings<ViewSettings>().show_rulers || (!isLeft && !isTop)) return false;
  CZR_VyrnPage* const page = GetPage();
  if (!page || !page->showGuides) return true;

  CZR_VyrnSnapGuides& guides = page->GetSnapGuides();
  const MatGeometry& geometry = m_mat.GetGeometry();
  const Point inches = geometry.ViewToDoc(at);
  // A press on the left ruler takes a horizontal guide line, which crosses it; where there is none, a new vertical one.
  const auto direction = isLeft ? CZR_VyrnGuideline::Horizontal : CZR_VyrnGuideline::Vertical;
  CZR_VyrnGuideline* const picked = guides.FindGuideAt(direction, inches, geometry.GetZoom());
  if (picked && picked->locked) return true;
  guides.currentGuide = picked;
  m_press = at;
  // An empty m_before marks a new line, which Cancel removes instead of moving it back.
  m_before = picked ? std::optional(picked->at) : std::nullopt;
  const Drag::Kind kindIfPicked = isLeft ? Drag::HorizontalGuide : Drag::VerticalGuide;
  const Drag::Kind kindIfNew = isLeft ? Drag::NewVerticalGuide : Drag::NewHorizontalGuide;
  m_mat.BeginTracking(picked ? kindIfPicked : kindIfNew, inches);
  return true;
}

void GuideDrag::Move(Point at) {
  CZR_VyrnPage* const page = GetPage();
  if (!page) return;
  CZR_VyrnSnapGuides& guides = page->GetSnapGuides();
  const Point inches = m_mat.GetGeometry().ViewToDoc(at);
  const int kind = m_mat.GetDrag().GetKind();
  if (kind == Drag::NewHorizontalGuide || kind == Drag::NewVerticalGuide) {
    constexpr double kLeast = 2;  // points: a click, whose hand shakes a little, makes no guide line
    const bool isVertical = kind == Drag::NewVerticalGuide;
    // Only the way out of the ruler counts: pressed at x = 5, a new vertical line appears at 8,
    // not at 7.
    if ((isVertical ? at.x - m_press.x : at.y - m_press.y) <= kLeast) return;
    guides.currentGuide = guides.AddGuide(
        {.direction = isVertical ? CZR_VyrnGuideline::Vertical : CZR_VyrnGuideline::Horizontal, .at = inches});
    // Now the line exists, so the kind changes; otherwise the next Move would add another.
    m_mat.BeginTracking(isVertical ? Drag::VerticalGuide : Drag::HorizontalGuide, inches);
  }
  if (guides.currentGuide) guides.currentGuide->at = inches;
  m_mat.RedrawOverlay();
}

void GuideDrag::Drop(Point at) {
  CZR_VyrnPage* const page = GetPage();
  CZR_VyrnGuideline* const guide = page ? page->GetSnapGuides().currentGuide : nullptr;
  if (guide) {
    constexpr double kRuler = MatGeometry::kRulerSize;
    guide->at = m_mat.GetGeometry().ViewToDoc(at);
    const bool isBack = guide->direction == CZR_VyrnGuideline::Vertical ? at.x < kRuler : at.y < kRuler;
    if (isBack) page->GetSnapGuides().RemoveGuide(*guide);
    page->GetSnapGuides().currentGuide = nullptr;
    // A press let go at the same point does not count as a change.
    if (at != m_press) ZR_MarkChanged(page->GetDocument());
    m_mat.GetWorkspace().Changed(Change::Mat);
  }
  m_mat.EndTracking(true);
}

void GuideDrag::Cancel() {
  CZR_VyrnPage* const page = GetPage();
  if (CZR_VyrnGuideline* const guide = page ? page->GetSnapGuides().currentGuide : nullptr) {
    if (m_before)
      guide->at = *m_before;
    else
      page->GetSnapGuides().RemoveGuide(*guide);
    page->GetSnapGuides().currentGuide = nullptr;
  }
  m_mat.EndTracking(true);
}
