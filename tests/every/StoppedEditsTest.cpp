// Edits are jobs. Wherever Cancel stops it, the page is as it was.
#include <gmock/gmock.h>

#include <filesystem>

#include "core/files/Path.h"
#include "core/platform/Platform.h"
#include "core/threads/UnseenJobWindow.h"
#include "tests/every/Expectations.h"
#include "tests/every/Program.h"

namespace {

// Cancel is pressed when the jobs of a command have asked for it that many times.
class Impatient : public UnseenJobWindow {
 public:
  explicit Impatient(std::atomic<int>& patience) : UnseenJobWindow(Input::Held), m_patience(patience) {}
  bool IsCancelled() const override { return m_patience-- <= 0 && (m_hasTold = true); }
  bool HasToldOfCancel() const override { return m_hasTold; }

 private:
  std::atomic<int>& m_patience;
  mutable std::atomic<bool> m_hasTold = false;
};

// There is no memory once, when the jobs of a command have asked for Cancel that many times.
class Exhausted : public UnseenJobWindow {
 public:
  explicit Exhausted(std::atomic<int>& patience) : UnseenJobWindow(Input::Held), m_patience(patience) {}
  bool IsCancelled() const override { return m_patience-- == 0 ? throw std::bad_alloc() : false; }

 private:
  std::atomic<int>& m_patience;
};

class StoppedWork : public testing::Test {
 protected:
  StoppedWork() { UseWindows<Impatient>(); }
  template <class Window>
  void UseWindows() {
    ZR_Platform().jobWindow = [this](std::string_view) { return std::make_unique<Window>(m_patience); };
  }
  ~StoppedWork() override { ZR_Platform().jobWindow = m_window; }

  Program& m_program = Program::Get();  // first: it brings a window of its own for jobs
  std::atomic<int> m_patience = 0;
  const decltype(Platform::jobWindow) m_window = ZR_Platform().jobWindow;
};
// Those of texts alone, and the others.
bool IsOfTexts(std::string_view line) { return line.find("mTs") != line.npos || line.find("mTA") != line.npos; }

class StoppedEdits : public StoppedWork, public testing::WithParamInterface<std::string> {};

constexpr const char* kImport = "open tests/driver/fixtures/flowers.svg";

}  // namespace

TEST_P(StoppedEdits, LeaveThePageAsItWas) {
  bool isStopped = true;
  for (int asked = 0; isStopped; asked = 2 * asked + 1) {
    SCOPED_TRACE(asked);
    m_patience = 1 << 30;
    m_program.OpenSample(IsOfTexts(GetParam()) ? Program::Selection{"text"} : Program::Selection{});
    const std::string before = m_program.Report();
    m_patience = asked;
    m_program.Run("answer ok\n" + GetParam());
    isStopped = m_patience < 0;
    m_patience = 1 << 30;
    if (!isStopped) {
      EXPECT_NE(m_program.Report(), before);
      continue;
    }
    EXPECT_TRUE(AreAlike(before, m_program.Report(), kUndoRounds));
    EXPECT_FALSE(m_program.GetWindow().CountState().canUndo);
  }
}
// The user presses OK again: what the dialog still knows must be there.
TEST_P(StoppedEdits, CanBeTriedAgainWhenThereWasTooLittleMemory) {
  static constexpr int kAmple = 1 << 30;
  UseWindows<Exhausted>();
  const auto run = [this](int asked) {
    m_patience = kAmple;
    m_program.OpenSample({});
    m_patience = asked;
    m_program.Run("answer ok\nanswer ok\nanswer ok\n" + GetParam());
    return asked - m_patience.exchange(kAmple);
  };
  m_program.OpenSample({});
  const std::string before = m_program.Report();
  const int all = run(kAmple);
  for (int fromEnd = 1; fromEnd <= all; fromEnd *= 2) {
    SCOPED_TRACE(fromEnd);
    run(all - fromEnd);
    if (m_program.GetWindow().CountState().canUndo) m_program.Run("command undV");  // the second time it was done
    EXPECT_TRUE(AreAlike(before, m_program.Report(), kUndoRounds));
  }
}

static std::vector<std::string> ListEdits() {
  std::vector<std::string> lines{kImport};
  for (const char* const code :
       {"mNsp", "mN2p", "mNtx", "mObb", "mNrv", "mNun", "mObg", "mObu", "mOth", "mLyc", "cut ", "mOAr", "mOTc", "mORe",
        "mOSy", "mOKn", "mOLt", "mNof", "mNsm", "mOsh", "mO3d", "mOcs", "mOds", "mOlf", "mOlL", "mTs2", "mTAr"})
    lines.push_back("command \"" + std::string(code) + "\"");
  return lines;
}
INSTANTIATE_TEST_SUITE_P(Commands, StoppedEdits, testing::ValuesIn(ListEdits()));

// Eraser, knife, stencil bridge, crop and eyedropper.
INSTANTIATE_TEST_SUITE_P(Tools, StoppedEdits,
                         testing::Values("tool 17\npress 1.2 0.5\ndrag 1.5 2.5\nrelease 1.5 2.5\ntool 0",
                                         "tool 11\npress 1.2 0.5\ndrag 1.5 2.5\nrelease 1.5 2.5\ntool 0",
                                         "tool 28\npress 1.2 0.5\ndrag 1.5 2.5\nrelease 1.5 2.5\ntool 0",
                                         "tool 20\npress 1.2 1.2\ndrag 2 1.8\nrelease 2 1.8\nkey Return\ntool 0",
                                         "tool 13\npress 1.2 1.2\nrelease 1.2 1.2\ntool 0", "command mFgr"));

// Types, deleting and the arrow keys.
INSTANTIATE_TEST_SUITE_P(Nodes, StoppedEdits,
                         testing::Values("tool 1\ncommand sall\ncommand mN2S\ntool 0",
                                         "tool 1\ncommand sall\ncommand mLyd\ntool 0",
                                         "tool 1\npress 0 0\nrelease 0 0\ncommand sall\nkey Right\ntool 0"));

TEST_F(StoppedWork, AnImportLeavesNoDocumentOfItsOwn) {
  bool isStopped = true;
  for (int asked = 0; isStopped; ++asked) {
    SCOPED_TRACE(asked);
    m_program.CloseAll();
    m_patience = asked;
    m_program.Run(kImport);
    isStopped = m_patience < 0;
    m_patience = 1 << 30;
    EXPECT_EQ(m_program.GetWindow().GetDocument() == nullptr, isStopped);
  }
}

TEST_F(StoppedWork, AnExportLeavesTheFormerFile) {
  const std::filesystem::path folder = std::filesystem::path(getenv("HOME")) / "exports";
  std::filesystem::create_directory(folder);
  for (const char* const ending : {"svg", "pdf", "eps", "plt", "nc", "fcm", "png", "vyrp5"}) {
    const CZR_Path file((folder / ending).replace_extension(ending).string());
    const std::string line = (file.GetExtension() == "vyrp5" ? "save " : "export ") + file.GetPath();
    bool isStopped = true;
    for (int asked = 0; isStopped; asked = 2 * asked + 1) {
      SCOPED_TRACE(CZR_Path(file).GetFilename() + " " + std::to_string(asked));
      ASSERT_TRUE(file.WriteWholeFile("the former one"));
      m_patience = 1 << 30;
      m_program.OpenSample({});
      m_patience = asked;
      const std::string told = m_program.Run(line);
      isStopped = m_patience < 0;
      m_patience = 1 << 30;
      EXPECT_EQ(ZR_AsText(*file.ReadWholeFile()) == "the former one", isStopped);
      EXPECT_EQ(told, isStopped ? "failed: " + line + "\n" : "");  // who cancels knows
    }
  }
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 8) << "something is left over";
}

TEST_F(StoppedWork, ACutThatIsStoppedWhileItIsPreparedSendsNothing) {
  m_patience = 1 << 30;
  m_program.OpenSample({});
  m_patience = 0;
  const std::string told = m_program.Run("cutter \"Plotter Generic\" HPGL\nanswer ok\ncut ~/stopped.plt");
  m_patience = 1 << 30;
  EXPECT_EQ(told, "failed: cut ~/stopped.plt\n");
  const auto isThere = [](const char* name) {
    return std::filesystem::exists(std::filesystem::path(getenv("HOME")) / name);
  };
  EXPECT_THAT(m_program.Run("answer ok\ncut ~/whole.plt"), testing::HasSubstr("has been saved"));
  EXPECT_TRUE(isThere("whole.plt"));
  EXPECT_FALSE(isThere("stopped.plt"));
}

// Its preview is worked out as a job. Who does not wait for it leaves the window, and can cut later.
TEST_F(StoppedWork, ACutWhosePreviewIsCancelledCanBeTriedAgain) {
  m_patience = 1 << 30;
  m_program.OpenSample({});
  m_program.Run("cutter \"Plotter Generic\" HPGL");
  const std::string before = m_program.Report();
  bool isStopped = true;
  for (int asked = 0; isStopped; asked = 2 * asked + 1) {
    SCOPED_TRACE(asked);
    m_patience = asked;
    const std::string said = m_program.Run("answer not!\ncommand mCut");
    isStopped = m_patience < 0;
    m_patience = 1 << 30;
    EXPECT_TRUE(isStopped || said.find("dialog \"Cut\": not!") != said.npos) << said;
    EXPECT_EQ(m_program.Report(), before);
  }
}

// It needs no preview first, whose Cancel would not stop it.
TEST_F(StoppedWork, ReturnAfterTypingStartsTheEditItself) {
  m_program.OpenSample({});
  const std::string before = m_program.Report();
  int jobs = 0, impatientWith = 0;
  ZR_Platform().jobWindow = [&](std::string_view) {
    m_patience = ++jobs == impatientWith ? 0 : 1 << 30;
    return std::make_unique<Impatient>(m_patience);
  };
  m_program.Run("answer not!\ncommand mNof");
  impatientWith = 2 * jobs + 1;  // the first after those with which the window opens again
  m_program.Run("keys eSiz \"Ctrl+A 0 . 5 Return\"\nanswer not!\ncommand mNof");
  EXPECT_EQ(jobs, impatientWith);
  EXPECT_EQ(m_program.Report(), before);
}
