// The top of a page's tree. It is never drawn, selected, hidden or locked itself.
#pragma once

#include "document/objects/VyrnObject.h"

class CZR_VyrnObjectRoot : public CZR_VyrnObject {
 public:
  explicit CZR_VyrnObjectRoot(CZR_VyrnPage* page = nullptr) : CZR_VyrnObject(ObjectKind::Root), m_page(page) {
    SetId(0);
  }
  CZR_VyrnPage* GetOwnerPage() const { return m_page; }
  bool IsGroup() const override { return true; }
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectRoot>(); }

 private:
  CZR_VyrnPage* m_page;
};
