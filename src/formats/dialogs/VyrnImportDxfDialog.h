// Asks for the unit and the scale of a CAD drawing. A preview tells its size.
#pragma once

#include "canvas/preview/VyrnControlObjectPreview.h"
#include "formats/craft/dxf/VyrnObjectImporterDxf.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlStaticText.h"

class CZR_VyrnImportDxfDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnImportDxfDialog(CZR_Path file) : m_file(std::move(file)) {}

  bool Ask(CZR_VyrnObjectImporterDxf& importer);  // true: the importer is set up, for this file only
  bool OnCommand(Code command) override;

 protected:
  void InitControls() override;
  void UpdateControlsFromData() override;

 private:
  void ReadDrawing();
  void ShowDrawing();

  const CZR_Path m_file;
  DxfUnits m_chosen = DxfUnits::Automatic;  // Automatic: the unit that the file states, unless the user has chosen one
  CZR_String m_unit;                        // the name of the unit that the file states
  double m_factor = 1;                      // on the mat, by the drawing's scale
  ImportPlace m_place{};
  ObjectPtr m_drawing;  // null: it could not be read
  Point m_drawn{};      // its size in inches, before it is scaled
  CZR_String m_problem;

  CZR_ControlDropList m_units, m_scale;
  CZR_ControlStaticText m_size, m_scaledSize;
  CZR_ControlCheckBox m_wantsPreview;
  CZR_VyrnControlObjectPreview m_preview;
};
