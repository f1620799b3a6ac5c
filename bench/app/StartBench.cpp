// From the program's start to its first paint with nothing left to do, beside a bare Qt program with the same menu bar.
// Each start is a process of its own: this file again, with the name of what it is to show.
#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include <QEvent>
#include <QMainWindow>
#include <QMenuBar>
#include <QTemporaryDir>
#include <QTimer>

#include "app/MenuBar.h"
#include "app/documents/RecentFiles.h"
#include "app/start/AppDelegate.h"
#include "core/codec/Base64.h"
#include "draw/Image.h"
#include "ui/qt/Application.h"
#include "ui/qt/RunningProgram.h"

namespace {

// Ends the process as soon as the window was painted and the queue is empty.
class EndWhenIdle : public QObject {
 public:
  explicit EndWhenIdle(QWidget& window) { window.installEventFilter(this); }

 private:
  bool eventFilter(QObject*, QEvent* event) override {
    if (event->type() == QEvent::Paint) Wait(3);  // what runs now may post more
    return false;
  }
  static void Wait(int rounds) {
    if (rounds == 0) _exit(0);
    QTimer::singleShot(0, qApp, [rounds] { Wait(rounds - 1); });
  }
};

int RunProgram(int argc, char** argv) {
  Application application(argc, argv);
  AppDelegate delegate(QApplication::quit);
  if (!delegate.Start()) return 1;
  const RunningProgram running([](const CZR_PathList&) {});
  const EndWhenIdle end(*delegate.GetWindow().GetNative().GetWidget());
  return QApplication::exec();
}

int RunBare(int argc, char** argv) {
  QApplication application(argc, argv);
  QMainWindow window;
  std::vector<QMenu*> menus;
  const std::span<const MenuRow> rows = ZR_MenuRows();
  for (std::size_t i = 0; i < rows.size(); ++i) {
    const MenuRow& row = rows[i];
    menus.resize(std::size_t(row.depth));
    const bool isMenu = i + 1 < rows.size() && rows[i + 1].depth > row.depth;
    const QString text = row.text ? row.text : "Text";
    if (isMenu) {
      menus.push_back(row.depth == 0 ? window.menuBar()->addMenu(text) : menus.back()->addMenu(text));
    } else if (row.code == 0) {
      menus.back()->addSeparator();
    } else {
      menus.back()->addAction(text)->setShortcuts(QKeySequence::listFromString(row.shortcut));
    }
  }
  window.resize(1400, 1000);
  window.show();
  const EndWhenIdle end(window);
  return QApplication::exec();
}

void Start(const char* what) {
  const pid_t child = fork();
  if (child == 0) {
    execl("/proc/self/exe", "zandrel", what, nullptr);
    _exit(127);
  }
  int status = 0;
  if (waitpid(child, &status, 0) != child || status != 0) std::abort();
}

void BM_Program(benchmark::State& state) {
  for (auto _ : state) Start("program");
}
// The welcome view with ten recent projects of 50 MB.
void BM_ProgramWithRecent(benchmark::State& state) {
  const std::string head =
      "<xml><zandrel><preview data=\"" + ZR_Base64Encode(ZR_AsText(*CZR_Image(240, 240, 24).EncodePng())) + "\"/>";
  for (int i = 0; i < 10; ++i) {
    const CZR_Path project = CZR_Path().SetInDocuments(ZR_FormatText("%d.vyrp5", i));
    if (!project.FileExists()) project.WriteWholeFile(head + std::string(50'000'000, ' '));
    ZR_RecentFiles().Add(project);
  }
  for (auto _ : state) Start("program");
}
void BM_BareQt(benchmark::State& state) {
  for (auto _ : state) Start("bare");
}
BENCHMARK(BM_BareQt)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(20)->Repetitions(3);
BENCHMARK(BM_Program)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(20)->Repetitions(3);
BENCHMARK(BM_ProgramWithRecent)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(20)->Repetitions(3);

}  // namespace

int main(int argc, char** argv) {
  const std::string_view what = argc == 2 ? argv[1] : "";
  if (what == "program") return RunProgram(argc, argv);
  if (what == "bare") return RunBare(argc, argv);
  const QTemporaryDir home;  // as a user whose folders are there already
  qputenv("HOME", home.path().toUtf8());
  for (const char* folder : {"CONFIG", "DATA", "STATE", "CACHE"})
    qputenv((std::string("XDG_") + folder + "_HOME").c_str(), home.filePath(folder).toUtf8());
  qputenv("XDG_RUNTIME_DIR", home.path().toUtf8());
  Start("program");
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
