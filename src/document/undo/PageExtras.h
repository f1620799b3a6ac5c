// What belongs to a page but is no edit: undoing one leaves it as it is, and no action tells of it.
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

// Those of a page that is taken away or replaced, with the picture of its mat, and its printed sheet.
class KeptExtras {
 public:
  explicit KeptExtras(const CZR_VyrnPage& page);
  void GiveTo(CZR_VyrnPage& page);  // once

 private:
  PageExtras m_extras;
  ObjectPtr m_scan;
  std::shared_ptr<const PrintedSheet> m_printed;
};
