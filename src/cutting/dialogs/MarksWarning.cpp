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

// The current page, and how its marks are checked. The user may cancel a search, which then has found nothing.
class MarkedPage {
 public:
  MarkedPage(CZR_VyrnWorkspaceUI& workspace, const CZR_DoubleRect& printable, bool onlySelected)
      : m_workspace(workspace), m_printable(printable), m_onlySelected(onlySelected) {}

  CZR_VyrnPage& Get() const { return *m_workspace.GetCurrentPage(); }
  std::optional<BuiltMarks> BuildMarks(const CZR_VyrnCutter& cutter) const {
    return ZR_BuildPageMarks(cutter, Get(), m_onlySelected);
  }
  std::optional<Problems> FindProblems(const BuiltMarks& marks) const;
  bool IsSound(const CZR_VyrnCutter& cutter) const;  // marks that are built now would fit, and nothing hides them
  std::optional<Point> FindWay(const CZR_VyrnCutter& cutter) const;
  std::optional<double> FindSizeThatFits(CZR_VyrnCutter& cutter) const;

 private:
  bool HelpsToMove(Point inches, const CZR_VyrnCutter& cutter) const;
  bool HasRoomForMarks(const CZR_VyrnCutter& cutter) const;

  CZR_VyrnWorkspaceUI& m_workspace;
  const CZR_DoubleRect m_printable;  // inches, on the mat
  const bool m_onlySelected;
};

std::optional<Problems> MarkedPage::FindProblems(const BuiltMarks& marks) const {
  Problems found;
  if (!marks.isFixedSheet) found.overhang = marks.GetOverhang(m_printable);
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  const MarkKind foundBy = cutter ? cutter->GetSettings().GetMarkKind() : MarkKind::ByCutter;
  if (!ZR_RunStoppable([&] { found.isHidden = ZR_HasPrintOnMarks(Get(), marks, foundBy, m_onlySelected); }))
    return std::nullopt;
  return found;
}

bool MarkedPage::IsSound(const CZR_VyrnCutter& cutter) const {
  const std::optional<BuiltMarks> marks = BuildMarks(cutter);
  if (!marks) return false;
  const std::optional<Problems> problems = FindProblems(*marks);
  return problems && problems->AreNone();
}

// Moves the design on trial. A photograph that reaches beyond the cut lines may still lie on the marks afterwards.
bool MarkedPage::HelpsToMove(Point inches, const CZR_VyrnCutter& cutter) const {
  EditScope trial(Get().GetDocument(), CZR_String(Text::kMove));
  MoveDesign(trial, Get(), inches);
  return IsSound(cutter);
}

// How many inches to move the design. None: the marks fit nowhere.
std::optional<Point> MarkedPage::FindWay(const CZR_VyrnCutter& cutter) const {
  const std::optional<Point> way = ZR_FindWayToMarks(cutter, Get(), m_onlySelected);
  return way && HelpsToMove(*way, cutter) ? way : std::nullopt;
}

bool MarkedPage::HasRoomForMarks(const CZR_VyrnCutter& cutter) const {
  const std::optional<BuiltMarks> marks = BuildMarks(cutter);
  return (marks && marks->GetOverhang(m_printable) == CZR_DoubleRect()) ||
         ZR_FindWayToMarks(cutter, Get(), m_onlySelected);
}

// The largest size of marks, in whole millimetres, for which there is room, perhaps after moving the design. None:
// smaller marks do not help. Only that size is checked for artwork on the marks, which takes long on a large page.
std::optional<double> MarkedPage::FindSizeThatFits(CZR_VyrnCutter& cutter) const {
  CZR_VyrnRegMarks& marks = *cutter.GetSettings().GetRegMarks();
  const CZR_VyrnRegMarks own = marks;
  if (marks.GetLayout().tie == MarkTie::SizeIsFixed) return std::nullopt;
  std::optional<double> found;
  for (double size = std::ceil(own.GetValues().size) - 1; !found && size >= marks.GetLayout().size.least; --size) {
    marks.SetSize(size);
    if (HasRoomForMarks(cutter)) found = size;
  }
  const bool helps = found && (IsSound(cutter) || FindWay(cutter));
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
  const MarkedPage page(workspace, printable, onlySelected);
  std::optional<Problems> problems = page.FindProblems(marks);
  if (!problems) return AboutMarks::Stop;
  if (problems->AreNone()) return AboutMarks::GoOn;
  const Unit unit = ZR_GetDisplayUnit(workspace);
  CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  std::optional<Point> way = cutter ? page.FindWay(*cutter) : std::nullopt;
  const std::optional<double> size = cutter && !way ? page.FindSizeThatFits(*cutter) : std::nullopt;
  MarksRemedies remedies;
  if (size) remedies.size = ZR_SayLength(*size / ZR_GetUnitInfo(Unit::Millimetre).perInch, unit);
  if (way) {
    remedies.way = SayWay(*way, unit);
    // The marks may stand elsewhere once the design has moved: the text tells how far it must move.
    if (problems->overhang != CZR_DoubleRect())
      problems->overhang = {std::max(way->x, 0.), std::max(way->y, 0.), std::max(-way->x, 0.), std::max(-way->y, 0.)};
  }
  const Code answer = MarksWarning(problems->Say(unit), remedies).Run();
  if (answer == Answer::kOk) return AboutMarks::GoOn;
  if (answer != kMoveDesign && answer != kSmallerMarks) return AboutMarks::Stop;

  if (answer == kSmallerMarks) {
    cutter->ChangeForGood([&size](CZR_VyrnCutterSettings& settings) { settings.GetRegMarks()->SetSize(*size); });
    cutter->SavePrefs();
    if (!page.IsSound(*cutter)) way = page.FindWay(*cutter);
  }
  if (way) {
    EditScope edit(page.Get().GetDocument(), CZR_String(Text::kMove));
    MoveDesign(edit, page.Get(), *way);
    edit.Commit();
  }
  // If there are no marks any more, nothing is asked: the caller builds them anew, too, and goes on without them.
  const std::optional<BuiltMarks> anew = page.BuildMarks(*cutter);
  if (anew && ZR_AskAboutMarks(*anew, printable, workspace, onlySelected) == AboutMarks::Stop) return AboutMarks::Stop;
  return AboutMarks::Moved;
}
