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
constexpr TextId kArtworkOnMarks{27036}, kMoveBy{27037}, kMarksOf{27038};
}  // namespace Text

namespace {

constexpr Code kMoveDesign = "bMov"_code, kSmallerMarks = "bMks"_code;

// A line for each edge of the printable area that the marks cross; empty: they fit.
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

// What the window offers to do. A text is empty if that does not help.
struct MarksRemedies {
  CZR_String way{};   // how far the design must be moved
  CZR_String size{};  // the size of smaller marks
};

class MarksWarning : public FieldsDialog {
 public:
  MarksWarning(const CZR_String& problems, const MarksRemedies& remedies)
      : m_problems(problems), m_remedies(remedies) {}
  Code Run() { return DoModal("CZRNS_VyrnWarnRegMarksOutBoundsWindowController"); }

 private:
  void InitControls() override {
    AddText("sTxt"_code, [this] { return m_problems; });
    ShowWhen("xSet"_code, [] {
      const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
      return cutter && ZR_HasCutDialog(*cutter, CutDialog::Settings) &&
             HasAny(cutter->GetTraits().dialogGroups, DialogGroups::Marks);
    });
    AddText(kMoveDesign, [this] { return ZR_FormatText(CZR_String(Text::kMoveBy), m_remedies.way); });
    AddText(kSmallerMarks, [this] { return ZR_FormatText(CZR_String(Text::kMarksOf), m_remedies.size); });
    ShowWhen(kMoveDesign, [this] { return !m_remedies.way.empty(); });
    ShowWhen(kSmallerMarks, [this] { return !m_remedies.size.empty(); });
  }
  bool OnCommand(Code command) override {
    if (command != kMoveDesign && command != kSmallerMarks) return FieldsDialog::OnCommand(command);
    EndDialog(command);
    return true;
  }

  const CZR_String& m_problems;
  const MarksRemedies& m_remedies;
};

// Moves all objects of the page, as they belong together.
void MoveDesign(EditScope& edit, CZR_VyrnPage& page, Point inches) {
  for (const ObjectPtr& object : page.GetRoot().GetChildren()) {
    if (object->IsEmpty()) continue;
    edit.GetAction().RecordTransforms(*object);
    const Point to = object->GetPosition() + inches;
    object->SetPosition(to.x, to.y);
  }
}

struct Problems {
  CZR_DoubleRect overhang{};  // inches past each edge of what is printed
  bool isHidden = false;

  bool AreNone() const { return overhang == CZR_DoubleRect() && !isHidden; }
  CZR_String Say(Unit unit) const {
    CZR_String text;
    if (overhang != CZR_DoubleRect())
      text = ZR_FormatText(CZR_String(Text::kDoNotFit), DescribeOverhang(overhang, unit));
    if (isHidden) text += (text.empty() ? "" : "\n\n") + CZR_String(Text::kArtworkOnMarks);
    return text;
  }
};

// None: the user has cancelled the search.
std::optional<Problems> FindProblems(const BuiltMarks& marks, const CZR_DoubleRect& printable,
                                     CZR_VyrnWorkspaceUI& workspace, bool onlySelected) {
  Problems found;
  if (!marks.isFixedSheet) found.overhang = marks.GetOverhang(printable);
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  const MarkKind foundBy = cutter ? cutter->GetSettings().GetMarkKind() : MarkKind::ByCutter;
  if (!ZR_RunStoppable([&] { found.isHidden = ZR_HasPrintOnMarks(page, marks, foundBy, onlySelected); }))
    return std::nullopt;
  return found;
}

// True: marks that are built now would fit, and no artwork would hide them.
bool AreSound(const CZR_VyrnCutter& cutter, const CZR_DoubleRect& printable, CZR_VyrnWorkspaceUI& workspace,
              bool onlySelected) {
  const std::optional<BuiltMarks> marks = ZR_BuildPageMarks(cutter, *workspace.GetCurrentPage(), onlySelected);
  if (!marks) return false;
  const std::optional<Problems> problems = FindProblems(*marks, printable, workspace, onlySelected);
  return problems && problems->AreNone();
}

// Moves the design on trial. A photograph that reaches beyond the cut lines may still lie on the marks afterwards.
bool HelpsToMove(Point inches, const CZR_VyrnCutter& cutter, const CZR_DoubleRect& printable,
                 CZR_VyrnWorkspaceUI& workspace, bool onlySelected) {
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  EditScope trial(page.GetDocument(), CZR_String(Text::kMove));
  MoveDesign(trial, page, inches);
  return AreSound(cutter, printable, workspace, onlySelected);
}

// How many inches to move the design. None: the marks fit nowhere, or the user has cancelled the search.
std::optional<Point> FindWay(const CZR_VyrnCutter& cutter, const CZR_DoubleRect& printable,
                             CZR_VyrnWorkspaceUI& workspace, bool onlySelected) {
  const std::optional<Point> way = ZR_FindWayToMarks(cutter, *workspace.GetCurrentPage(), onlySelected);
  return way && HelpsToMove(*way, cutter, printable, workspace, onlySelected) ? way : std::nullopt;
}

// The largest size of marks, in whole millimetres, for which there is room, perhaps after moving the design. None:
// smaller marks do not help. Only that size is checked for artwork on the marks, which takes long on a large page.
std::optional<double> FindSizeThatFits(CZR_VyrnCutter& cutter, const CZR_DoubleRect& printable,
                                       CZR_VyrnWorkspaceUI& workspace, bool onlySelected) {
  CZR_VyrnRegMarks& marks = *cutter.GetSettings().GetRegMarks();
  const CZR_VyrnRegMarks own = marks;
  if (marks.GetLayout().tie == MarkTie::SizeIsFixed) return std::nullopt;
  const auto haveRoom = [&] {
    CZR_VyrnPage& page = *workspace.GetCurrentPage();
    const std::optional<BuiltMarks> built = ZR_BuildPageMarks(cutter, page, onlySelected);
    return (built && built->GetOverhang(printable) == CZR_DoubleRect()) ||
           ZR_FindWayToMarks(cutter, page, onlySelected);
  };
  std::optional<double> found;
  for (double size = std::ceil(own.GetValues().size) - 1; !found && size >= marks.GetLayout().size.least; --size) {
    marks.SetSize(size);
    if (haveRoom()) found = size;
  }
  const bool helps = found && (AreSound(cutter, printable, workspace, onlySelected) ||
                               FindWay(cutter, printable, workspace, onlySelected));
  marks = own;
  return helps ? found : std::nullopt;
}

// How far the design must go to each side.
CZR_String SayWay(Point way, Unit unit) {
  const Point length{std::abs(way.x), std::abs(way.y)};
  return std::min(length.x, length.y) > 0 ? ZR_SaySize(length.x, length.y, unit)
                                          : ZR_SayLength(std::max(length.x, length.y), unit);
}

}  // namespace

// The window offers to move the design, or to take smaller marks. After either, the marks are built and checked anew.
AboutMarks ZR_AskAboutMarks(const BuiltMarks& marks, const CZR_DoubleRect& printable, CZR_VyrnWorkspaceUI& workspace,
                            bool onlySelected) {
  std::optional<Problems> problems = FindProblems(marks, printable, workspace, onlySelected);
  if (!problems) return AboutMarks::Stop;
  if (problems->AreNone()) return AboutMarks::GoOn;
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  const Unit unit = ZR_GetDisplayUnit(workspace);
  CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  std::optional<Point> way = cutter ? FindWay(*cutter, printable, workspace, onlySelected) : std::nullopt;
  const std::optional<double> size =
      cutter && !way ? FindSizeThatFits(*cutter, printable, workspace, onlySelected) : std::nullopt;
  MarksRemedies remedies;
  if (size) remedies.size = ZR_SayLength(*size / ZR_GetUnitInfo(Unit::Millimetre).perInch, unit);
  if (way) {
    remedies.way = SayWay(*way, unit);
    // The marks may stand elsewhere once the design has moved: the text tells how far it must move.
    if (problems->overhang != CZR_DoubleRect())
      problems->overhang = {std::max(way->x, 0.), std::max(way->y, 0.), std::max(-way->x, 0.), std::max(-way->y, 0.)};
  }
  const Code answer = MarksWarning(problems->Say(unit), remedies).Run();
  if (answer != kMoveDesign && answer != kSmallerMarks)
    return answer == Answer::kOk ? AboutMarks::GoOn : AboutMarks::Stop;
  if (answer == kSmallerMarks) {
    cutter->ChangeForGood([&size](CZR_VyrnCutterSettings& settings) { settings.GetRegMarks()->SetSize(*size); });
    cutter->SavePrefs();
    if (!AreSound(*cutter, printable, workspace, onlySelected))
      way = FindWay(*cutter, printable, workspace, onlySelected);
  }
  if (way) {
    EditScope edit(page.GetDocument(), CZR_String(Text::kMove));
    MoveDesign(edit, page, *way);
    edit.Commit();
  }
  const std::optional<BuiltMarks> anew = ZR_BuildPageMarks(*cutter, page, onlySelected);
  const bool isSound = !anew || ZR_AskAboutMarks(*anew, printable, workspace, onlySelected) != AboutMarks::Stop;
  return isSound ? AboutMarks::Moved : AboutMarks::Stop;
}
