#include "cutting/dialogs/MarksWarning.h"

#include "cutting/dialogs/CutSession.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnPage.h"
#include "ui/Dialog.h"
#include "workspace/DisplayUnit.h"
#include "workspace/LargeWork.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kDoNotFit{27031}, kPastLeft{27032}, kPastTop{27033}, kPastRight{27034}, kPastBottom{27035};
constexpr TextId kArtworkOnMarks{27036};
}  // namespace Text

namespace {

// Empty: they fit.
CZR_String DescribeOverhang(const CZR_DoubleRect& past, const UnitInfo& unit) {
  constexpr double kLeast = 0.002;  // inches: no printer is truer
  CZR_String lines;
  for (const auto& [inches, text] : {std::pair(past.left, Text::kPastLeft),
                                     {past.top, Text::kPastTop},
                                     {past.right, Text::kPastRight},
                                     {past.bottom, Text::kPastBottom}}) {
    if (inches > kLeast) lines += "\n" + ZR_FormatText(CZR_String(text), inches * unit.perInch, unit.name);
  }
  return lines;
}

class MarksWarning : public CZR_Dialog {
 public:
  explicit MarksWarning(const CZR_String& problems) : m_problems(problems) {}
  bool Run() { return DoModal("CZRNS_VyrnWarnRegMarksOutBoundsWindowController") == "ok  "_code; }

 private:
  void InitControls() override {
    AttachControls({{"sTxt"_code, &m_text}, {"xSet"_code, &m_settings}});
    m_text.SetText(m_problems);
    const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
    m_settings.Show(cutter && ZR_HasCutDialog(*cutter, CutDialog::Settings) &&
                    HasAny(cutter->GetTraits().dialogGroups, DialogGroups::Marks));
  }

  const CZR_String m_problems;
  CZR_Control m_text, m_settings;
};

}  // namespace

bool ZR_AgreesToMarks(const BuiltMarks& marks, const CZR_DoubleRect& printable, CZR_VyrnWorkspaceUI& workspace,
                      bool onlySelected) {
  CZR_String problems;
  const UnitInfo& unit = ZR_GetUnitInfo(ZR_GetDisplayUnit(workspace));
  const CZR_String overhang = marks.isFixedSheet ? "" : DescribeOverhang(marks.GetOverhang(printable), unit);
  if (!overhang.empty()) problems = ZR_FormatText(CZR_String(Text::kDoNotFit), overhang);

  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  const MarkKind foundBy = cutter ? cutter->GetSettings().GetMarkKind() : MarkKind::ByCutter;
  bool isHidden = false;
  CZR_VyrnObject* const all = &page.GetRoot();
  if (!ZR_RunForNodes({&all, 1}, [&] { isHidden = ZR_HasPrintOnMarks(page, marks, foundBy, onlySelected); }))
    return false;
  if (isHidden) problems += (problems.empty() ? "" : "\n\n") + CZR_String(Text::kArtworkOnMarks);
  return problems.empty() || MarksWarning(problems).Run();
}
