/*
 * Lets the user pick a unit and a scale while seeing what they do to the drawing. The file is read
 * once before the window opens, and again after each change of unit or scale, always as a preview
 * with an importer of its own. Reading fills the drawing, its unscaled size and any problem;
 * showing then puts these into the controls. The caller's importer gets the chosen unit and scale
 * only on OK.
 */
#include "formats/dialogs/VyrnImportDxfDialog.h"

#include "core/text/Lengths.h"
#include "core/threads/Job.h"
#include "document/objects/VyrnObject.h"

namespace Text {
constexpr TextId kAutomatic{26020}, kEnglish{26021}, kMetric{26022};
constexpr TextId kReadingDrawing{26023};
}  // namespace Text

using Dialog = CZR_VyrnImportDxfDialog;

struct DrawnScale {
  const char* name;
  double factor;
};
// The first scales are those of models: of buildings, their sites, and railways (N, TT, H0, 00 and 0).
static constexpr DrawnScale kScales[] = {{"500:1", 0.002},  {"200:1", 0.005},  {"160:1", 1 / 160.}, {"120:1", 1 / 120.},
                                         {"100:1", 0.01},   {"87:1", 1 / 87.}, {"76:1", 1 / 76.},   {"50:1", 0.02},
                                         {"45:1", 1 / 45.}, {"25:1", 0.04},    {"20:1", 0.05},      {"10:1", 0.1},
                                         {"8:1", 0.125},    {"4:1", 0.25},     {"2:1", 0.5},        {"1:1", 1},
                                         {"1:2", 2},        {"1:4", 4},        {"1:8", 8},          {"1:10", 10}};

// The exact comparison of doubles works because the factor is either the initial 1, found at index
// 15 as "1:1", or was copied from this same table. Any other factor would give an index one past
// the end.
static int PlaceOf(double factor) { return int(std::ranges::find(kScales, factor, &DrawnScale::factor) - kScales); }

bool Dialog::Ask(CZR_VyrnObjectImporterDxf& importer) {
  m_place = importer.m_place;
  ReadDrawing();
  if (DoModal("CZRNS_VyrnImportDXFWindowController") != Answer::kOk) return false;
  importer.SetUnits(m_chosen);
  importer.SetScale(m_factor);
  return true;
}

void Dialog::InitControls() {
  AttachControls({{"mUni"_code, &m_units},
                  {"mScl"_code, &m_scale},
                  {"sSz0"_code, &m_size},
                  {"sSz1"_code, &m_scaledSize},
                  {"cPrv"_code, &m_wantsPreview},
                  {"uPrv"_code, &m_preview}});
  std::vector<CZR_String> scales;
  for (const DrawnScale& scale : kScales) scales.emplace_back(scale.name);
  m_scale.SetItems(scales);
}

void Dialog::UpdateControlsFromData() {
  m_scale.SetCurSel(PlaceOf(m_factor));
  ShowDrawing();
}

bool Dialog::OnCommand(Code command) {
  if (command == m_wantsPreview.GetCode()) {
    ShowDrawing();
  } else if (command == m_units.GetCode()) {
    // The position in the list is used as the enum value, so the items in ShowDrawing must keep
    // the order of DxfUnits.
    const DxfUnits chosen = DxfUnits(m_units.GetCurSel());
    if (chosen == m_chosen) return true;
    m_chosen = chosen;
    ReadDrawing();
    ShowDrawing();
  } else if (command == m_scale.GetCode()) {
    m_factor = kScales[m_scale.GetCurSel()].factor;
    ReadDrawing();  // again: with the old scale the drawing may have been too large to be read
    ShowDrawing();
  } else {
    return CZR_Dialog::OnCommand(command);
  }
  return true;
}

void Dialog::ReadDrawing() {
  CZR_VyrnObjectImporterDxf importer;
  importer.SetUnits(m_chosen);
  importer.SetScale(m_factor);
  importer.m_place = m_place;
  ObjectPtr drawing;
  ZR_RunJob(CZR_String(Text::kReadingDrawing), [&](CZR_VyrnProgress& progress) {
    importer.m_progress = &progress;
    drawing = importer.Import(m_file, ImportFlags::Preview);
    return drawing != nullptr;
  });
  // The preview was given a bare pointer to the drawing replaced here, so once the window is open
  // ShowDrawing must follow every reading.
  m_drawing = std::move(drawing);
  // Only an automatic reading updates the name, so the first list entry keeps naming the file's
  // own unit after the user picks another.
  if (m_chosen == DxfUnits::Automatic) m_unit = importer.GetUnit().name;
  m_problem = importer.m_report.problem == TextId{} ? CZR_String() : CZR_String(importer.m_report.problem);
  // Takes the scale out again: at 87:1, a drawing imported 10 inches wide is kept as 870.
  if (m_drawing) m_drawn = m_drawing->GetSize() * (1 / m_factor);
}

void Dialog::ShowDrawing() {
  // The first item contains the name of the unit, which is known only after reading, so the items
  // are rebuilt and the selection is set again.
  m_units.SetItems(
      {ZR_FormatText(CZR_String(Text::kAutomatic), m_unit), CZR_String(Text::kEnglish), CZR_String(Text::kMetric)});
  m_units.SetCurSel(int(m_chosen));
  const auto describe = [this](double factor) {
    const Point size = m_drawn * factor;
    return ZR_FormatText("%s (%s)", ZR_SaySize(size.x, size.y, Unit::Inch),
                         ZR_SaySize(size.x, size.y, Unit::Millimetre));
  };
  m_size.SetText(m_drawing ? describe(1) : m_problem);
  m_scaledSize.SetText(m_drawing ? describe(m_factor) : "");
  m_preview.SetObjects({});
  if (m_drawing && m_wantsPreview.GetCheck())
    m_preview.SetObjects({m_drawing.get()}, PreviewLook::kFilled | DrawFlags::Hairline);
}
