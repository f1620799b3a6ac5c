#include "cutting/dialogs/MarksWarning.h"

#include "cutting/dialogs/CutSession.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "ui/Dialog.h"
#include "workspace/DisplayUnit.h"
#include "workspace/LargeWork.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kDoNotFit{27031}, kPastLeft{27032}, kPastTop{27033}, kPastRight{27034}, kPastBottom{27035};
constexpr TextId kArtworkOnMarks{27036}, kNotPrinted{27041};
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

// Patterns and gradients that are seen on the mat, though their shapes are only cut.
long CountUnprinted(const CZR_VyrnPage& page, bool onlySelected) {
  long count = 0;
  page.GetRoot().Walk([&](const CZR_VyrnObject& object) {
    if (!object.IsVisible()) return false;
    const FillType fill = object.GetFillType().value;
    count += !object.IsGroup() && (!onlySelected || object.IsSelected()) &&
             object.GetCutDrawType().value == CutDrawType::PrintCutCut &&
             (fill == FillType::Pattern || fill == FillType::Gradient);
    return true;
  });
  return count;
}

class MarksWarning : public CZR_Dialog {
 public:
  MarksWarning(const CZR_String& problems, bool areOfMarks) : m_problems(problems), m_areOfMarks(areOfMarks) {}
  bool Run() { return DoModal("CZRNS_VyrnWarnRegMarksOutBoundsWindowController") == "ok  "_code; }

 private:
  void InitControls() override {
    AttachControls({{"sTxt"_code, &m_text}, {"xSet"_code, &m_settings}});
    m_text.SetText(m_problems);
    const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
    m_settings.Show(m_areOfMarks && cutter && ZR_HasCutDialog(*cutter, CutDialog::Settings) &&
                    HasAny(cutter->GetTraits().dialogGroups, DialogGroups::Marks));
  }

  const CZR_String m_problems;
  const bool m_areOfMarks;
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
  const bool areOfMarks = !problems.empty();
  if (const long count = CountUnprinted(page, onlySelected))
    problems += (problems.empty() ? "" : "\n\n") + ZR_FormatText(CZR_String(Text::kNotPrinted), count);
  return problems.empty() || MarksWarning(problems, areOfMarks).Run();
}
