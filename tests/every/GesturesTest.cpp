// Random gestures with all tools on the sample page, with keys, commands, undo and changes of page, document and tool
// in the middle of them. ZR_SEQUENCES=50 tries that many runs of 500, from the one that ZR_FIRST_SEQUENCE names.
#include <QWidget>
#include <random>

#include "core/settings/groups/ArrangeSettings.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/selection/Editable.h"
#include "tests/document/undo/History.h"
#include "tests/every/Looks.h"
#include "tools/Tools.h"

namespace {

class Gestures {
 public:
  explicit Gestures(unsigned seed) : m_random(seed) {}

  void Run(int count) {
    for (; count > 0; --count) {
      if (Pick(3) == 0) ChooseTool();
      const unsigned modifiers = Pick(4) == 0 ? PickOf({kShift, kCommand, kOption}) : 0;
      Point at = PickPoint();
      Send(&CZR_VyrnControlMatUI::OnMouseDown, at, modifiers, Pick(8) == 0 ? 2 : 1);
      for (std::size_t moves = Pick(4); moves > 0; --moves) {
        Send(&CZR_VyrnControlMatUI::OnMouseMove, at = PickPoint(), modifiers);
        if (Pick(12) == 0) Disturb();
      }
      if (Pick(8) == 0) m_mat.GetDialog()->GetNative().GetWidget()->grab();
      Send(&CZR_VyrnControlMatUI::OnMouseUp, at, modifiers);
      if (Pick(3) == 0) Disturb();
      m_mat.RestoreBaseTool();
    }
    m_mat.FinishToolActions();
  }

 private:
  std::size_t Pick(std::size_t count) { return m_random() % count; }
  template <class T>
  T PickOf(std::initializer_list<T> all) {
    return all.begin()[Pick(all.size())];
  }
  void ChooseTool() {
    m_window.SelectTool(Pick(3) == 0 ? PickOf({1, 9, 10}) : ZR_GetTools()[Pick(ZR_GetTools().size())].id);
  }

  // Often where a tool finds something: on a node, between two, or on a corner of the selection.
  Point PickPoint() {
    CZR_VyrnPage& page = *m_window.GetCurrentPage();
    CZR_VyrnObject* const root = &page.GetRoot();
    const std::vector<CZR_VyrnObject*> shapes = ZR_GetNodeObjects({&root, 1});
    const CZR_VyrnPath* const path = shapes.empty() ? nullptr : shapes[Pick(shapes.size())]->GetPathList().GetPath(0);
    const std::size_t kind = Pick(6);
    if (kind == 0) return page.GetSelection().GetPosition();
    if (kind > 2 || !path || path->GetPointCount() < 2) return {double(Pick(700)) / 97, double(Pick(600)) / 97};
    const auto nodes = path->GetPoints().subspan(Pick(path->GetPointCount() - 1));
    return (nodes[0]->position + nodes[kind - 1]->position) * (0.5 / 96);
  }

  void Send(void (CZR_VyrnControlMatUI::*handler)(const MouseEvent&), Point at, unsigned modifiers, int clicks = 1) {
    const MatGeometry& geometry = m_mat.GetGeometry();
    (m_mat.*
     handler)({.at = geometry.DocToView(at) + geometry.GetScrollPosition(), .modifiers = modifiers, .clicks = clicks});
  }

  void Disturb() {
    switch (Pick(8)) {
      case 0:
        return ChooseTool();
      case 1:
        m_program.Run(PickOf({"save ~/gestures.vyrp5", "command mZmf", "answer ok\ncommand mPgn\ncommand undV"}));
        return;
      case 2:
        m_program.Run("command new");
        return m_window.CloseDocument();
      case 3:
      case 4:
        m_program.Run(std::string("command ") +
                      PickOf({"undV", "undV", "redV", "sall", "mN2C", "mN2P", "mN2S", "mN2E", "mOlL", "mODx", "mOth",
                              "mOaB", "mSfl", "mNrv", "mNcl", "mNjn", "mObg", "mNtx"}));
        return;
      default:
        m_mat.OnKeyDown(
            {.key = PickOf({Key::Escape, Key::Escape, Key::Return, Key::Return, Key::Delete, Key::Left, Key::Down})});
    }
  }

  Program& m_program = Program::Get();
  CZR_VyrnWorkspaceDialog& m_window = m_program.GetWindow();
  CZR_VyrnControlMatUI& m_mat = m_window.GetMatView();
  std::mt19937 m_random;
};

}  // namespace

TEST(EveryTool, LeavesAHistoryThatIsUndoneAndRedoneWhole) {
  Program& program = Program::Get();
  const char* const wanted = std::getenv("ZR_FIRST_SEQUENCE");
  const unsigned first = wanted ? unsigned(std::atoi(wanted)) : 1, count = CountSequences(0);
  for (unsigned seed = first; seed < first + std::max(count, 1u); ++seed) {
    SCOPED_TRACE("sequence " + std::to_string(seed));
    program.OpenSample({"member", "box"});
    CZR_UndoManager_Vyrn& history = program.GetWindow().GetDocument()->GetUndoManager();
    history.SetLevels(10'000);
    const std::string before = program.Report();
    program.Run("section 3\nset mSty 1\nsection 0\ncommand mDsl");  // shadows, also in a turned group
    Gestures(seed).Run(count ? 500 : 80);
    const std::string after = program.Report();
    int steps = 0;
    for (; history.CanUndo(); ++steps) ASSERT_TRUE(history.Undo());
    EXPECT_TRUE(AreAlike(before, program.Report(), kUndoRounds));
    for (; steps > 0; --steps) ASSERT_TRUE(history.Redo());
    EXPECT_TRUE(AreAlike(after, program.Report(), kUndoRounds));
  }
  program.Run("tool 0");
}

TEST(EveryTool, LeavesWhatIsKept) {
  Program& program = Program::Get();
  program.Run("cutter KOV Ostrel");
  const char* const wanted = std::getenv("ZR_FIRST_SEQUENCE");
  const unsigned first = wanted ? unsigned(std::atoi(wanted)) : 1;
  for (unsigned seed = first; seed < first + CountSequences(3); ++seed) {
    SCOPED_TRACE("sequence " + std::to_string(seed));
    program.OpenSample({"member", "box"});
    Gestures(seed).Run(12);
    ExpectKept(program);
  }
  program.Run("tool 0");
}

TEST(EveryTransformDialog, ActsOnceAndOnlyWhenAskedTo) {
  Program& program = Program::Get();
  const struct {
    std::string command, apply, typing;
  } dialogs[] = {{"mOtm", "bOma", "set eOmx 3.3"}, {"mOtr", "bOra", "set eOra 30"}, {"mOts", "bOsa", "set eOsw 3.3"}};
  for (const auto& dialog : dialogs) {
    for (const Program::Selection& selection : {Program::Selection{}, {"member"}}) {
      SCOPED_TRACE(dialog.command);
      const auto run = [&](const std::string& steps) {
        ZR_Settings<ArrangeSettings>().last_rotate_angle = 0;
        program.Run(steps + "\ncommand " + dialog.command);
        return program.Report();
      };
      const std::string twice = dialog.typing + "\nclick " + dialog.apply + "\nclick " + dialog.apply;
      program.OpenSample(selection);
      const std::string before = program.Report();
      EXPECT_EQ(run("answer ok"), before);
      EXPECT_EQ(run(twice + "\nanswer not!"), before);
      EXPECT_FALSE(program.GetWindow().GetDocument()->GetUndoManager().CanUndo());
      const std::string once = run(dialog.typing + "\nanswer ok");
      EXPECT_NE(once, before);
      program.Run("command undV");
      EXPECT_EQ(program.Report(), before);
      EXPECT_EQ(run(twice + "\nanswer ok"), once);
    }
  }
  ZR_Settings<ArrangeSettings>().last_rotate_angle = 0;
}
