// Random sequences of all commands that edit, and of drags, on the sample page: each is undone and redone whole.
// ZR_SEQUENCES=2000 tries that many, from the one that ZR_FIRST_SEQUENCE names.
#include <random>

#include "app/MenuBar.h"
#include "canvas/SelectionEdits.h"
#include "document/Report.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/VyrnAutosave.h"
#include "tests/document/undo/History.h"
#include "tests/every/Looks.h"

namespace {

std::vector<const Command*> ListEditingCommands() {
  constexpr std::string_view kMenus[] = {"Edit", "Object", "Path", "Text", "Effects"};
  const std::vector<const Command*> built = ZR_CommandsToTry();
  std::vector<const Command*> commands;
  CZR_String menu;
  for (const MenuRow& item : ZR_MenuRows()) {
    if (item.depth == 0) (menu = item.text).ReplaceAll("&", "");
    const auto row = std::ranges::find(built, item.code, &Command::code);
    if (row == built.end() || !std::ranges::count(kMenus, std::string_view(menu))) continue;
    if (!IsNoStep(**row) && !IsAmong(**row, {"undV"_code, "redV"_code, "pref"_code})) commands.push_back(*row);
  }
  for (const Code page : {"mPgn"_code, "mPgd"_code}) commands.push_back(ZR_FindCommand(page));
  return commands;
}

class Sequence {
 public:
  explicit Sequence(unsigned seed) : m_random(seed) {}

  void Run(std::size_t length, std::span<const Command* const> commands) {
    constexpr std::size_t kLongestReport = 500'000;  // copies of copies soon fill the mat
    std::string report = Report();
    for (int tries = 0; tries < 100 && m_steps.size() < length && report.size() < kLongestReport; ++tries) {
      const CZR_UndoAction_Vyrn* const last = m_history.GetUndoAction();
      SelectSome();
      const std::string name = Pick(4) == 0 ? Drag() : Choose(*commands[Pick(commands.size())]);
      const std::string before = std::exchange(report, Report());
      if (m_history.GetUndoAction() == last) continue;
      m_steps.push_back({name, before, report});
      m_names += " " + name;
    }
  }

  const std::string& GetNames() const { return m_names; }

  void UndoAndRedoAll() {
    SCOPED_TRACE(m_names);
    for (auto step = m_steps.rbegin(); step != m_steps.rend(); ++step) {
      ASSERT_TRUE(m_history.Undo());
      ASSERT_TRUE(AreAlike(step->before, Report(), kUndoRounds)) << "undoing " << step->name;
    }
    for (const Step& step : m_steps) {
      ASSERT_TRUE(m_history.Redo());
      ASSERT_TRUE(AreAlike(step.after, Report(), kUndoRounds)) << "redoing " << step.name;
    }
  }

 private:
  struct Step {
    std::string name, before, after;
  };
  std::size_t Pick(std::size_t count) { return m_random() % count; }

  // A folder that opened to show what came into it stays open.
  std::string Report() {
    CZR_String report(m_program.Report());
    report.ReplaceAll(" Expanded=true", "");
    return std::string(std::string_view(report));
  }

  void SelectSome() {
    CZR_VyrnPage& page = *m_document.GetCurrentPage();
    std::vector<CZR_VyrnObject*> all;
    page.GetRoot().Walk([&all](CZR_VyrnObject& object) {
      if (!object.IsRoot()) all.push_back(&object);
      return object.IsRoot() || object.IsContainer();
    });
    page.GetSelection().Clear();
    for (std::size_t n = all.empty() ? 0 : 1 + Pick(3); n > 0; --n) page.GetSelection().Add(*all[Pick(all.size())]);
  }

  std::string Choose(const Command& command) {
    if (m_program.IsEnabled(command)) m_program.Run("answer ok\ncommand " + std::to_string(command.code));
    return ZR_NameOf(command);
  }

  std::string Drag() {
    const double amount = 0.5 + double(Pick(100)) / 97;
    const CZR_Matrix changes[] = {CZR_Matrix::Translation(amount * 50, 20), CZR_Matrix::Scaling(amount, 1.1),
                                  CZR_Matrix::Rotation(amount * 20)};
    const std::size_t kind = Pick(std::size(changes));
    ZR_TransformSelection(m_document, {.change = changes[kind]}, TextId{4901},
                          Pick(4) == 0 ? Transformed::Copies : Transformed{});
    return "drag" + std::to_string(kind);
  }

  Program& m_program = Program::Get();
  std::mt19937 m_random;
  CZR_VyrnDocument& m_document = *m_program.GetWindow().GetDocument();
  CZR_UndoManager_Vyrn& m_history = m_document.GetUndoManager();
  std::vector<Step> m_steps;
  std::string m_names;
};

}  // namespace

TEST(EverySequence, IsUndoneAndRedoneWhole) {
  const char* const wanted = std::getenv("ZR_FIRST_SEQUENCE");
  const unsigned first = wanted ? unsigned(std::atoi(wanted)) : 1;
  const std::vector<const Command*> commands = ListEditingCommands();
  for (unsigned seed = first; seed < first + CountSequences(3); ++seed) {
    SCOPED_TRACE("sequence " + std::to_string(seed));
    Program::Get().OpenSample({"ring"});
    Program::Get().Run("command copy");
    Sequence sequence(seed);
    sequence.Run(8, commands);
    sequence.UndoAndRedoAll();
  }
}

TEST(EverySequence, LeavesWhatIsKept) {
  Program& program = Program::Get();
  program.Run("cutter KOV Ostrel");
  const char* const wanted = std::getenv("ZR_FIRST_SEQUENCE");
  const unsigned first = wanted ? unsigned(std::atoi(wanted)) : 1;
  const std::vector<const Command*> commands = ListEditingCommands();
  for (unsigned seed = first; seed < first + CountSequences(3); ++seed) {
    program.OpenSample({"ring"});
    program.Run("command copy");
    Sequence sequence(seed);
    sequence.Run(4, commands);
    SCOPED_TRACE("sequence " + std::to_string(seed) + ":" + sequence.GetNames());
    ExpectKept(program);
  }
}
