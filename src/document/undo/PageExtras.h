// Values of a page that no edit changes: undo leaves them as they are, and no action records them.
#pragma once

#include <memory>
#include <vector>

#include "document/cut/VyrnTilingData.h"
#include "document/objects/ObjectPtr.h"
#include "document/picking/VyrnSnapGuides.h"

class CZR_VyrnPage;
struct PrintedSheet;

struct PageExtras {
  explicit PageExtras(const CZR_VyrnPage& page);
  void GiveTo(CZR_VyrnPage& page) const;

  std::vector<CZR_VyrnGuideline> guides;
  CZR_VyrnTilingData tiling;
  bool showsGuides;
  friend bool operator==(const PageExtras&, const PageExtras&) = default;
};

// The extras of a page that an edit removes or replaces, with the picture of its mat and its printed sheet.
class KeptExtras {
 public:
  explicit KeptExtras(const CZR_VyrnPage& page);
  void GiveTo(CZR_VyrnPage& page);  // call it only once

 private:
  PageExtras m_extras;
  ObjectPtr m_scan;
  std::shared_ptr<const PrintedSheet> m_printed;
};
