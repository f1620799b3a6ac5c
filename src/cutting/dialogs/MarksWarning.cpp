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

struct Problems {
  CZR_String text{};
  bool areOfMarks = false;
};

class MarksWarning : public CZR_Dialog {
 public:
  MarksWarning(const Problems& problems, bool fitInside) : m_problems(problems), m_fitInside(fitInside) {}
  Code Run() { return DoModal("CZRNS_VyrnWarnRegMarksOutBoundsWindowController"); }

 private:
  void InitControls() override {
    AttachControls({{"sTxt"_code, &m_text}, {"xSet"_code, &m_settings}, {"bIns"_code, &m_inside}});
    m_text.SetText(m_problems.text);
    m_inside.Show(m_fitInside);
    const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
    m_settings.Show(!m_fitInside && m_problems.areOfMarks && cutter && ZR_HasCutDialog(*cutter, CutDialog::Settings) &&
                    HasAny(cutter->GetTraits().dialogGroups, DialogGroups::Marks));
  }
  bool OnCommand(Code command) override {
    if (command != "bIns"_code) return CZR_Dialog::OnCommand(command);
    EndDialog(command);
    return true;
  }

  const Problems& m_problems;
  const bool m_fitInside;
  CZR_Control m_text, m_settings, m_inside;
};

// None: the user has cancelled the search.
std::optional<Problems> FindProblems(const BuiltMarks& marks, const CZR_DoubleRect& printable,
                                     CZR_VyrnWorkspaceUI& workspace, bool onlySelected) {
  Problems found;
  const auto add = [&found](const CZR_String& text) { found.text += (found.text.empty() ? "" : "\n\n") + text; };
  const UnitInfo& unit = ZR_GetUnitInfo(ZR_GetDisplayUnit(workspace));
  const CZR_String overhang = marks.isFixedSheet ? "" : DescribeOverhang(marks.GetOverhang(printable), unit);
  if (!overhang.empty()) add(ZR_FormatText(CZR_String(Text::kDoNotFit), overhang));

  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  const MarkKind foundBy = cutter ? cutter->GetSettings().GetMarkKind() : MarkKind::ByCutter;
  bool isHidden = false;
  CZR_VyrnObject* const all = &page.GetRoot();
  if (!ZR_RunForNodes({&all, 1}, [&] { isHidden = ZR_HasPrintOnMarks(page, marks, foundBy, onlySelected); }))
    return std::nullopt;
  if (isHidden) add(CZR_String(Text::kArtworkOnMarks));
  found.areOfMarks = !found.text.empty();
  if (const long count = CountUnprinted(page, onlySelected)) add(ZR_FormatText(CZR_String(Text::kNotPrinted), count));
  return found;
}

}  // namespace

bool ZR_AgreesToMarks(const BuiltMarks& marks, const CZR_DoubleRect& printable, CZR_VyrnWorkspaceUI& workspace) {
  const std::optional<Problems> problems = FindProblems(marks, printable, workspace, false);
  return problems && (problems->text.empty() || MarksWarning(*problems, false).Run() == "ok  "_code);
}

bool ZR_AgreesToNewMarks(const std::function<std::optional<BuiltMarks>()>& build, const CZR_DoubleRect& printable,
                         CZR_VyrnWorkspaceUI& workspace, bool onlySelected) {
  using enum MarkOffsetType;
  const std::optional<BuiltMarks> marks = build();
  if (!marks) return true;
  const std::optional<Problems> problems = FindProblems(*marks, printable, workspace, onlySelected);
  if (!problems || problems->text.empty()) return problems.has_value();

  CZR_VyrnCutter& cutter = *ZR_UserCutters().GetCurrent();
  CZR_VyrnRegMarks& its = *cutter.GetSettings().GetRegMarks();
  bool fitInside = false;
  if (problems->areOfMarks && its.GetValues().offsetType == AroundArtwork) {
    its.SetOffsetType(InsidePage);
    if (const std::optional<BuiltMarks> inside = build(); inside && inside->rectangle.Contains(marks->area)) {
      const std::optional<Problems> left = FindProblems(*inside, printable, workspace, onlySelected);
      fitInside = left && !left->areOfMarks;
    }
    its.SetOffsetType(AroundArtwork);
  }
  const Code answer = MarksWarning(*problems, fitInside).Run();
  if (answer != "bIns"_code) return answer == "ok  "_code;
  its.SetOffsetType(InsidePage);
  workspace.Changed(Change::Settings);
  return true;
}
