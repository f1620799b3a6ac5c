#include "canvas/mat/PrintArea.h"

#include "document/VyrnDocument.h"
#include "draw/DrawContext.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "print/Printer.h"

namespace Text {
constexpr TextId kPrintArea{1155};
}

PrintArea PrintArea::On(const CZR_VyrnDocument& document) {
  const PageFormat format = ZR_GetPageFormat(document);
  return {ZR_ScaledBox(format.GetPrintableOnMat(document.GetMat()), kUnitsPerInch),
          CZR_String(ZR_Trim(format.printer + " " + CZR_String(Text::kPrintArea)))};
}

void PrintArea::Draw(CZR_DrawContext& context) const {
  context.Save();
  context.SetGray(0);
  context.SelectFont({.size = 16});
  context.DrawText(label, rect.left + 2, rect.top - 2);
  context.SetLineWidth(2);
  context.SetDash(std::array{2.0, 2.0});
  context.AddRectangle(rect);
  context.Stroke();
  context.Restore();
}
