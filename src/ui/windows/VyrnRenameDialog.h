// Asks for a name, of whatever it may be.
#pragma once

#include <functional>
#include <optional>

#include "ui/Dialog.h"
#include "ui/controls/ControlEditBox.h"
#include "ui/controls/ControlStaticText.h"

struct CZR_VyrnRenameRequest {
  TextId title{}, label{};
  CZR_String name{};                                      // the proposed one
  std::function<bool(const CZR_String& name)> accepts{};  // false keeps the dialog open; it tells the user why
};

class CZR_VyrnRenameDialog : public CZR_Dialog {
 public:
  static std::optional<CZR_String> Ask(CZR_VyrnRenameRequest request);  // none: cancelled

 private:
  explicit CZR_VyrnRenameDialog(CZR_VyrnRenameRequest request) : m_request(std::move(request)) {}
  void InitControls() override { AttachControls({{"sNam"_code, &m_label}, {"eNam"_code, &m_name}}); }
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;

  CZR_VyrnRenameRequest m_request;
  CZR_ControlStaticText m_label;
  CZR_ControlEditBox m_name;
};
