#include "formats/dialogs/VyrnImportDxfDialog.h"

#include "core/settings/VyrnAppSettings.h"
#include "core/threads/Job.h"
#include "document/objects/VyrnObject.h"

namespace Text {
constexpr TextId kAutomatic{26020}, kEnglish{26021}, kMetric{26022};
constexpr TextId kReadingDrawing{26023};
}  // namespace Text

using Dialog = CZR_VyrnImportDxfDialog;

bool Dialog::Ask(CZR_VyrnObjectImporterDxf& importer) {
  ReadDrawing();
  if (!m_statesUnits && ZR_AppSettings().import_dxf_units != int(DxfUnits::Automatic)) {
    m_chosen = DxfUnits(ZR_AppSettings().import_dxf_units);
    ReadDrawing();
  }
  if (DoModal("CZRNS_VyrnImportDXFWindowController") != "ok  "_code) return false;
  importer.SetUnits(m_chosen);
  importer.SetScale(ZR_AppSettings().GetDxfImportFactor());
  return true;
}

void Dialog::InitControls() {
  AttachControls({{"mUni"_code, &m_units},
                  {"mScl"_code, &m_scale},
                  {"sSz0"_code, &m_size},
                  {"sSz1"_code, &m_scaledSize},
                  {"cPrv"_code, &m_wantsPreview},
                  {"uPrv"_code, &m_preview}});
  m_units.SetItems({CZR_String(Text::kAutomatic), CZR_String(Text::kEnglish), CZR_String(Text::kMetric)});
  m_scale.SetItems({"10:1", "8:1", "4:1", "2:1", "1:1", "1:2", "1:4", "1:8", "1:10"});
}

void Dialog::UpdateControlsFromData() {
  m_units.SetCurSel(int(m_chosen));
  m_scale.SetCurSel(int(ZR_AppSettings().import_dxf_scale));
  ShowDrawing();
}

bool Dialog::OnCommand(Code command) {
  CZR_VyrnAppSettings& settings = ZR_AppSettings();
  if (command == "cPrv"_code) {
    ShowDrawing();
  } else if (command == "mUni"_code) {
    if (std::exchange(m_chosen, DxfUnits(m_units.GetCurSel())) == m_chosen) return true;
    if (!m_statesUnits) settings.import_dxf_units = int(m_chosen);
    m_preview.SetObjects({});
    ReadDrawing();
    ShowDrawing();
  } else if (command == "mScl"_code) {
    settings.import_dxf_scale = m_scale.GetCurSel();
    if (!m_drawing) ReadDrawing();  // it may have been too large
    ShowDrawing();
  } else {
    return CZR_Dialog::OnCommand(command);
  }
  return true;
}

void Dialog::ReadDrawing() {
  const double scale = ZR_AppSettings().GetDxfImportFactor();
  CZR_VyrnObjectImporterDxf importer;
  importer.SetUnits(m_chosen);
  importer.SetScale(scale);
  ObjectPtr drawing;
  ZR_RunJob(CZR_String(Text::kReadingDrawing), [&](CZR_VyrnProgress& progress) {
    importer.m_progress = &progress;
    return bool(drawing = importer.Import(m_file, ImportFlags::Preview));
  });
  m_drawing = std::move(drawing);
  m_statesUnits = importer.StatesUnits();
  m_problem = importer.m_report.problem == TextId{} ? CZR_String() : CZR_String(importer.m_report.problem);
  if (m_drawing) m_drawn = m_drawing->GetSize() * (1 / scale);
}

void Dialog::ShowDrawing() {
  const auto describe = [this](double factor) {
    const Point size = m_drawn * factor;
    return ZR_FormatText("%.2f x %.2f \" (%.2f x %.2f mm)", size.x, size.y, size.x * 25.4, size.y * 25.4);
  };
  m_size.SetText(m_drawing ? describe(1) : m_problem);
  m_scaledSize.SetText(m_drawing ? describe(ZR_AppSettings().GetDxfImportFactor()) : "");
  m_preview.SetObjects({});
  if (m_drawing && m_wantsPreview.GetCheck())
    m_preview.SetObjects({m_drawing.get()}, PreviewLook::kFilled | DrawFlags::Hairline);
}
