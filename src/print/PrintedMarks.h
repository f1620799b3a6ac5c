// The marks that a page was printed with: its sheet is cut by them until the page is printed again. Main thread.
#pragma once

#include "document/cut/PrintedSheet.h"
#include "print/PageMarks.h"

void ZR_KeepPrint(CZR_VyrnPage& page, const CZR_VyrnCutter& cutter, const BuiltMarks& marks, bool onlySelected = false);
// Beside a print, which may still come to the cutter.
void ZR_KeepExported(CZR_VyrnPage& page, const CZR_VyrnCutter& cutter, const BuiltMarks& marks,
                     bool onlySelected = false);

struct ChangesSincePrint {
  bool isForOther = false;  // another cutter or mat: the marks are built anew
  // Names of objects: those that lie elsewhere now, that have another size, and that are not on the sheet.
  std::vector<CZR_String> moved{}, altered{}, missing{};
};
// None: there are none, or nothing was printed.
std::optional<ChangesSincePrint> ZR_FindChangesSincePrint(const CZR_VyrnPage& page, const CZR_VyrnCutter& cutter);
std::optional<ChangesSincePrint> ZR_FindChangesSince(const PrintedSheet& sheet, const CZR_VyrnPage& page,
                                                     const CZR_VyrnCutter& cutter);

// While it lives, the cutter is set for the marks of the page's print, as far as there is one for it.
class PrintedMarks {
 public:
  PrintedMarks(CZR_VyrnCutter& cutter, CZR_VyrnPage& page, bool onlySelected);
  PrintedMarks(const PrintedMarks&) = delete;
  PrintedMarks& operator=(const PrintedMarks&) = delete;
  ~PrintedMarks();

  bool AreOfPrint() const { return m_own.has_value(); }  // else as they would be printed now
  std::optional<BuiltMarks> Build() const;

 private:
  const CZR_VyrnCutter& m_cutter;
  CZR_VyrnPage& m_page;
  CZR_VyrnCutterSettings& m_settings;
  const bool m_isOfSelection;
  std::optional<CZR_VyrnRegMarks> m_own;  // of the cutter, meanwhile
};
