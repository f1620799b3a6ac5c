// A printed sheet is cut as it was printed, by its marks. Main thread.
#pragma once

#include "document/cut/PrintedSheet.h"
#include "print/PageMarks.h"

using SheetPtr = std::shared_ptr<const PrintedSheet>;
SheetPtr ZR_GetLastPrint(const CZR_VyrnDocument& document);  // of its current page. Null: none with marks

// Keeps the page as it is now printed, or written to a file to be printed, in place of its last print.
void ZR_KeepPrint(CZR_VyrnPage& page, const CZR_VyrnCutter& cutter, const BuiltMarks& marks, bool onlySelected = false);

enum class SincePrint { Same, Changed, ForOther };  // ForOther: for another cutter or mat, so the marks are built anew
// Whether the page would be cut as the sheet is. What is only printed may differ.
SincePrint ZR_CompareWithPrint(const PrintedSheet& sheet, const CZR_VyrnPage& page, const CZR_VyrnCutter& cutter);
// Whether it would be printed as the sheet was: outlines, their places and colors. Another picture in the same place is
// not told apart.
bool ZR_LooksAsPrinted(const PrintedSheet& sheet, const CZR_VyrnPage& page);

// While it lives, the cutter is set for the marks of that sheet, if the sheet was printed for it.
class PrintedMarks {
 public:
  // Without a `sheet` (null), the marks are as they would be printed now.
  PrintedMarks(CZR_VyrnCutter& cutter, CZR_VyrnPage& page, SheetPtr sheet, bool onlySelected);
  PrintedMarks(const PrintedMarks&) = delete;
  PrintedMarks& operator=(const PrintedMarks&) = delete;
  ~PrintedMarks();

  bool AreOfPrint() const { return m_own.has_value(); }  // false: the marks are as they would be printed now
  std::optional<BuiltMarks> Build() const;  // none: the cutter has no marks, or the page no artwork for them

 private:
  const CZR_VyrnCutter& m_cutter;
  CZR_VyrnPage& m_page;
  const SheetPtr m_sheet;
  CZR_VyrnCutterSettings& m_settings;
  const bool m_isOfSelection;
  std::optional<CZR_VyrnRegMarks> m_own;  // the cutter's own marks, while those of the print are in its settings
};
