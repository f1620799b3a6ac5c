// The window of a slow start: the product, and what is being loaded.
#pragma once

#include "app/dialogs/ProductView.h"
#include "ui/Dialog.h"

class CZR_XAppSplashScreen : public CZR_Dialog {
 public:
  // Shows the text at once, before the caller goes on; 0: the last text stays. A start that is over before anybody
  // could read it opens no window.
  void SetMessageById(TextId text);
  bool OnClose() override { return true; }  // stays until the program is ready

 private:
  void InitControls() override { AttachControls({{"uPic"_code, &m_product}}); }

  ProductView m_product{};
  const std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
};
