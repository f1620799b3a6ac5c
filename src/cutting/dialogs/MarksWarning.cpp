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
constexpr TextId kArtworkOnMarks{27036};
}  // namespace Text

namespace {

// Empty: they fit.
CZR_String DescribeOverhang(const CZR_DoubleRect& past, Unit unit) {
  constexpr double kLeast = 0.005;  // inches: by so much are papers rounded; no printer is truer
  CZR_String lines;
  for (const auto& [inches, text] : {std::pair(past.left, Text::kPastLeft),
                                     {past.top, Text::kPastTop},
                                     {past.right, Text::kPastRight},
                                     {past.bottom, Text::kPastBottom}}) {
    if (inches > kLeast) lines += "\n" + ZR_FormatText(CZR_String(text), ZR_SayLength(inches, unit));
  }
  return lines;
}

class MarksWarning : public CZR_Dialog {
 public:
  MarksWarning(const CZR_String& problems, bool fitInside) : m_problems(problems), m_fitInside(fitInside) {}
  Code Run() { return DoModal("CZRNS_VyrnWarnRegMarksOutBoundsWindowController"); }

 private:
  void InitControls() override {
    AttachControls({{"sTxt"_code, &m_text}, {"xSet"_code, &m_settings}, {"bIns"_code, &m_inside}});
    m_text.SetText(m_problems);
    m_inside.Show(m_fitInside);
    const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
    m_settings.Show(!m_fitInside && cutter && ZR_HasCutDialog(*cutter, CutDialog::Settings) &&
                    HasAny(cutter->GetTraits().dialogGroups, DialogGroups::Marks));
  }
  bool OnCommand(Code command) override {
    if (command != "bIns"_code) return CZR_Dialog::OnCommand(command);
    EndDialog(command);
    return true;
  }

  const CZR_String& m_problems;
  const bool m_fitInside;
  CZR_Control m_text, m_settings, m_inside;
};

// Empty: the marks will be found. None: the user has cancelled the search.
std::optional<CZR_String> FindProblems(const BuiltMarks& marks, const CZR_DoubleRect& printable,
                                       CZR_VyrnWorkspaceUI& workspace, bool onlySelected) {
  CZR_String found;
  const Unit unit = ZR_GetDisplayUnit(workspace);
  const CZR_String overhang = marks.isFixedSheet ? "" : DescribeOverhang(marks.GetOverhang(printable), unit);
  if (!overhang.empty()) found = ZR_FormatText(CZR_String(Text::kDoNotFit), overhang);

  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  const MarkKind foundBy = cutter ? cutter->GetSettings().GetMarkKind() : MarkKind::ByCutter;
  bool isHidden = false;
  CZR_VyrnObject* const all = &page.GetRoot();
  if (!ZR_RunForNodes({&all, 1}, [&] { isHidden = ZR_HasPrintOnMarks(page, marks, foundBy, onlySelected); }))
    return std::nullopt;
  if (isHidden) found += (found.empty() ? "" : "\n\n") + CZR_String(Text::kArtworkOnMarks);
  return found;
}

}  // namespace

bool ZR_AgreesToMarks(const BuiltMarks& marks, const CZR_DoubleRect& printable, CZR_VyrnWorkspaceUI& workspace) {
  const std::optional<CZR_String> problems = FindProblems(marks, printable, workspace, false);
  return problems && (problems->empty() || MarksWarning(*problems, false).Run() == "ok  "_code);
}

bool ZR_AgreesToNewMarks(const std::function<std::optional<BuiltMarks>()>& build, const CZR_DoubleRect& printable,
                         CZR_VyrnWorkspaceUI& workspace, bool onlySelected) {
  using enum MarkOffsetType;
  const std::optional<BuiltMarks> marks = build();
  if (!marks) return true;
  const std::optional<CZR_String> problems = FindProblems(*marks, printable, workspace, onlySelected);
  if (!problems || problems->empty()) return problems.has_value();

  CZR_VyrnCutter& cutter = *ZR_UserCutters().GetCurrent();
  CZR_VyrnRegMarks& its = *cutter.GetSettings().GetRegMarks();
  bool fitInside = false;
  if (its.GetValues().offsetType == AroundArtwork) {
    its.SetOffsetType(InsidePage);
    if (const std::optional<BuiltMarks> inside = build(); inside && inside->rectangle.Contains(marks->area)) {
      const std::optional<CZR_String> left = FindProblems(*inside, printable, workspace, onlySelected);
      fitInside = left && left->empty();
    }
    its.SetOffsetType(AroundArtwork);
  }
  const Code answer = MarksWarning(*problems, fitInside).Run();
  if (answer != "bIns"_code) return answer == "ok  "_code;
  its.SetOffsetType(InsidePage);
  workspace.Changed(Change::Settings);
  return true;
}
