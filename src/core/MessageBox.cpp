#include "core/MessageBox.h"

#include "core/platform/Platform.h"

Code CZR_MessageBox::Show() const {
  const auto& show = ZR_Platform().messageBox;
  return show ? show(*this) : "not!"_code;
}
