#include "core/MessageBox.h"

#include "core/platform/Platform.h"
#include "core/threads/MainQueue.h"

Code CZR_MessageBox::Show() const {
  const auto& show = ZR_Platform().messageBox;
  Code answer = Answer::kCancel;
  if (show) ZR_CallOnMain([&] { answer = show(*this); });  // a worker may ask, too
  return answer;
}
