#include "print/Printer.h"

#include "core/settings/VyrnAppSettings.h"

PageFormat ZR_PageFormat() {
  const AppSettingsValues& kept = ZR_AppSettings();
  const PageFormat format{
      .printer = kept.page_printer,
      .paperName = kept.page_paper,
      .paper = {kept.page_width, kept.page_height},
      .printable = {kept.page_margin_left, kept.page_margin_top, kept.page_width - kept.page_margin_right,
                    kept.page_height - kept.page_margin_bottom},
      .landscape = kept.page_landscape};
  const bool isSound = format.printable.Width() > 0 && format.printable.Height() > 0 &&
                       CZR_DoubleRect{0, 0, format.paper.x, format.paper.y}.Contains(format.printable);
  return isSound ? format : PageFormat{};
}

void ZR_SetPageFormat(const PageFormat& format) {
  AppSettingsValues& kept = ZR_AppSettings();
  kept.page_printer = format.printer;
  kept.page_paper = format.paperName;
  kept.page_landscape = format.landscape;
  kept.page_width = format.paper.x;
  kept.page_height = format.paper.y;
  kept.page_margin_left = format.printable.left;
  kept.page_margin_top = format.printable.top;
  kept.page_margin_right = format.paper.x - format.printable.right;
  kept.page_margin_bottom = format.paper.y - format.printable.bottom;
}
