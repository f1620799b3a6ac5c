#include "cutting/dialogs/MarksWarning.h"

#include "core/text/SharedTexts.h"
#include "cutting/dialogs/CutSession.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/EditScope.h"
#include "geometry/Lines.h"
#include "print/PageMarks.h"
#include "ui/FieldsDialog.h"
#include "workspace/DisplayUnit.h"
#include "workspace/LargeWork.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kDoNotFit{27031}, kPastLeft{27032}, kPastTop{27033}, kPastRight{27034}, kPastBottom{27035};
constexpr TextId kArtworkOnMarks{27036}, kMoveBy{27037};
}  // namespace Text

namespace {

// Empty: they fit.
CZR_String DescribeOverhang(const CZR_DoubleRect& past, Unit unit) {
  CZR_String lines;
  for (const auto& [inches, text] : {std::pair(past.left, Text::kPastLeft),
                                     {past.top, Text::kPastTop},
                                     {past.right, Text::kPastRight},
                                     {past.bottom, Text::kPastBottom}}) {
    if (inches > 0) lines += "\n" + ZR_FormatText(CZR_String(text), ZR_SayLength(inches, unit));
  }
  return lines;
}

class MarksWarning : public FieldsDialog {
 public:
  MarksWarning(const CZR_String& problems, const CZR_String& way) : m_problems(problems), m_way(way) {}
  Code Run() { return DoModal("CZRNS_VyrnWarnRegMarksOutBoundsWindowController"); }

 private:
  void InitControls() override {
    AddText("sTxt"_code, [this] { return m_problems; });
    ShowWhen("xSet"_code, [] {
      const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
      return cutter && ZR_HasCutDialog(*cutter, CutDialog::Settings) &&
             HasAny(cutter->GetTraits().dialogGroups, DialogGroups::Marks);
    });
    AddText("bMov"_code, [this] { return ZR_FormatText(CZR_String(Text::kMoveBy), m_way); });
    ShowWhen("bMov"_code, [this] { return !m_way.empty(); });
  }
  bool OnCommand(Code command) override {
    return command == "bMov"_code ? (EndDialog(command), true) : FieldsDialog::OnCommand(command);
  }

  const CZR_String &m_problems, &m_way;  // how far the design must be moved; empty: that does not help
};

// All of the page, as its parts belong together.
void MoveDesign(EditScope& edit, CZR_VyrnPage& page, Point inches) {
  for (const ObjectPtr& object : page.GetRoot().GetChildren()) {
    if (object->IsEmpty()) continue;
    edit.GetAction().RecordTransforms(*object);
    const Point to = object->GetPosition() + inches;
    object->SetPosition(to.x, to.y);
  }
}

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

// Photographs reach beyond what is cut, and may lie on the marks wherever the design is: so it is tried, and put back.
bool HelpsToMove(Point inches, const CZR_VyrnCutter& cutter, const CZR_DoubleRect& printable,
                 CZR_VyrnWorkspaceUI& workspace, bool onlySelected) {
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  EditScope trial(page.GetDocument(), CZR_String(Text::kMove));
  MoveDesign(trial, page, inches);
  const std::optional<BuiltMarks> marks = ZR_BuildPageMarks(cutter, page, onlySelected);
  const std::optional<CZR_String> problems =
      marks ? FindProblems(*marks, printable, workspace, onlySelected) : std::nullopt;
  return problems && problems->empty();
}

}  // namespace

AboutMarks ZR_AskAboutMarks(const BuiltMarks& marks, const CZR_DoubleRect& printable, CZR_VyrnWorkspaceUI& workspace,
                            bool onlySelected) {
  const std::optional<CZR_String> problems = FindProblems(marks, printable, workspace, onlySelected);
  if (!problems) return AboutMarks::Stop;
  if (problems->empty()) return AboutMarks::GoOn;
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  std::optional<Point> way = cutter ? ZR_FindWayToMarks(*cutter, page, onlySelected) : std::nullopt;
  if (way && !HelpsToMove(*way, *cutter, printable, workspace, onlySelected)) way.reset();
  const CZR_String length = way ? ZR_SayLength(ZR_Distance({}, *way), ZR_GetDisplayUnit(workspace)) : CZR_String();
  const Code answer = MarksWarning(*problems, length).Run();
  if (answer != "bMov"_code) return answer == "ok  "_code ? AboutMarks::GoOn : AboutMarks::Stop;
  EditScope edit(page.GetDocument(), CZR_String(Text::kMove));
  MoveDesign(edit, page, *way);
  edit.Commit();
  const std::optional<BuiltMarks> anew = ZR_BuildPageMarks(*cutter, page, onlySelected);
  const bool isSound = !anew || ZR_AskAboutMarks(*anew, printable, workspace, onlySelected) != AboutMarks::Stop;
  return isSound ? AboutMarks::Moved : AboutMarks::Stop;
}
