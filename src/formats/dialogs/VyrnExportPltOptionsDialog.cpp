/*
 * Lets the user choose how a page is written as a plot file. The corner is loaded from the file
 * settings before the window opens and stored again only after OK, so cancelling leaves the stored
 * one as it was. The other choices start from what the dialog object holds.
 */
#include "formats/dialogs/VyrnExportPltOptionsDialog.h"

#include "core/settings/groups/FileSettings.h"

namespace Text {
constexpr TextId kTopLeft{26010}, kTopRight{26011}, kBottomLeft{26012}, kBottomRight{26013};
constexpr TextId kLow{26014}, kNormal{26015}, kHigh{26016};
}  // namespace Text

std::optional<PlotOptions> CZR_VyrnExportPltOptionsDialog::Ask() {
  m_options.origin = PlotOptions::Origin(ZR_Settings<FileSettings>().export_plt_origin);
  if (DoModal("CZRNS_VyrnExportPltOptionsWindowController") != Answer::kOk) return std::nullopt;
  ZR_Settings<FileSettings>().export_plt_origin = PlotOrigin(m_options.origin);
  return m_options;
}

void CZR_VyrnExportPltOptionsDialog::InitControls() {
  // Adds the check box bound to the caller's bool, which this override would otherwise drop.
  ExportLinesDialog::InitControls();
  const auto range = [](double least, double most, double step, int decimals) {
    return FieldRange{.min = least, .max = most, .step = step, .decimals = decimals, .least = least, .most = most};
  };
  AddList("mOri"_code, m_options.origin, {Text::kTopLeft, Text::kTopRight, Text::kBottomLeft, Text::kBottomRight});
  AddNumber("eUni"_code, m_options.units, range(1, 100000, 1, 0));
  AddList("mRes"_code, m_options.resolution, {Text::kLow, Text::kNormal, Text::kHigh});
  AddNumber("ePnw"_code, m_options.penWidth, range(0, 1000, 0.05, 3));
  AddNumber("ePnv"_code, m_options.penVelocity, range(0, 10000, 1, 0));
}
