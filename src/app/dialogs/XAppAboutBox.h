// The about box: a click anywhere closes it.
#pragma once

#include "app/dialogs/ProductView.h"
#include "ui/Dialog.h"

class CZR_XAppAboutBox : public CZR_Dialog {
 public:
  void Run() { DoModal("CZRNS_VyrnAboutBoxWindowController"); }

 private:
  void InitControls() override {
    AttachControls({{"uPic"_code, &m_product}});
    m_product.m_OnClick.Add([this](int) { EndDialog(Answer::kOk); });
  }

  ProductView m_product{};
};
