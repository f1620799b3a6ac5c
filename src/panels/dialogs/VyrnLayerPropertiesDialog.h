// Name, layer colour, visibility and lock of objects. Only what the user changes is set.
#pragma once

#include "ui/Dialog.h"
#include "ui/color/ControlColorButton.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlEditBox.h"

class CZR_VyrnDocument;
class CZR_VyrnObject;

class CZR_VyrnLayerPropertiesDialog : public CZR_Dialog {
 public:
  // Objects of the document's current page.
  static void Run(CZR_VyrnDocument& document, std::vector<CZR_VyrnObject*> objects);

 private:
  CZR_VyrnLayerPropertiesDialog(CZR_VyrnDocument& document, std::vector<CZR_VyrnObject*> objects)
      : m_document(document), m_objects(std::move(objects)) {}
  void InitControls() override;
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;

  CZR_VyrnDocument& m_document;
  const std::vector<CZR_VyrnObject*> m_objects;
  CZR_ControlEditBox m_name;
  CZR_ControlColorButton m_color;
  CZR_ControlCheckBox m_show, m_lock;
};
