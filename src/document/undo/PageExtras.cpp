#include "document/undo/PageExtras.h"

#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"

PageExtras::PageExtras(const CZR_VyrnPage& page)
    : guides(page.GetSnapGuides().CopyGuides()), tiling(page.tiling), showsGuides(page.showGuides) {}

void PageExtras::GiveTo(CZR_VyrnPage& page) const {
  page.GetSnapGuides().ClearGuides();
  for (const CZR_VyrnGuideline& guide : guides) page.GetSnapGuides().AddGuide(guide);
  page.tiling = tiling;
  page.showGuides = showsGuides;
}

KeptExtras::KeptExtras(const CZR_VyrnPage& page) : m_extras(page), m_printed(page.printed) {
  if (page.GetScanBackground()) m_scan = page.GetScanBackground()->Duplicate(DuplicateFlags::Geometry);
}

void KeptExtras::GiveTo(CZR_VyrnPage& page) {
  m_extras.GiveTo(page);
  page.printed = std::move(m_printed);
  if (m_scan) m_scan->UpdateTransform();
  page.SetScanBackground(std::move(m_scan));
}
