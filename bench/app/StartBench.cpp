// From the program's start to its first paint with nothing left to do, beside a bare Qt program with the same menu bar.
// Each start is a process of its own: this file again, or one that links nothing but Qt.
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <QTemporaryDir>
#include <filesystem>

#include "app/MenuBar.h"
#include "app/documents/VyrnRecentFiles.h"
#include "app/start/AppDelegate.h"
#include "bench/EndWhenIdle.h"
#include "core/codec/Base64.h"
#include "draw/Image.h"
#include "ui/qt/Application.h"
#include "ui/qt/RunningProgram.h"

namespace {

// Measures whole process starts by running programs as children and waiting for them to end. main
// has two roles: with the single argument "program" it becomes the program under test through
// RunProgram, otherwise it prepares a fresh home folder and runs the benchmarks. Start forks and
// executes, and the child ends itself through EndWhenIdle, so a measured time reaches from fork to
// exit. The bare program gets the menu rows as text from DescribeMenus, so that both build a menu
// bar of the same shape.
int RunProgram(int argc, char** argv) {
  Application application(argc, argv);
  AppDelegate delegate(QApplication::quit);
  if (!delegate.Start()) return 1;
  const RunningProgram running([](const CZR_PathList&) {});
  const EndWhenIdle end(*delegate.GetWindow().GetNative().GetWidget());
  return QApplication::exec();
}

// For bench/BareQt.cpp.
std::string DescribeMenus() {
  std::string lines;
  const std::span<const MenuRow> rows = ZR_MenuRows();
  for (std::size_t i = 0; i < rows.size(); ++i) {
    const MenuRow& row = rows[i];
    // A row is a menu when the next one lies deeper: of the depths 0, 1, 1 only the first is. The
    // last row has no next one and so is no menu.
    const bool isMenu = i + 1 < rows.size() && rows[i + 1].depth > row.depth;
    const char* const kind = isMenu ? "menu" : row.code == 0 ? "line" : "item";
    lines += fmt::format("{}\t{}\t{}\t{}\n", row.depth, kind, row.text ? row.text : "Text", row.shortcut);
  }
  return lines;
}

void Start(const char* program, const char* argument) {
  const pid_t child = fork();
  if (child == 0) {
    execl(program, "zandrel", argument, nullptr);
    // Reached only when execl failed. _exit skips the exit handlers copied from the parent, and
    // 127 makes the parent abort.
    _exit(127);
  }
  int status = 0;
  if (waitpid(child, &status, 0) != child || status != 0) std::abort();
}
void StartProgram() { Start("/proc/self/exe", "program"); }

void BM_Program(benchmark::State& state) {
  for (auto _ : state) StartProgram();
}
// The welcome view with ten recent projects of 50 MB.
void BM_ProgramWithRecent(benchmark::State& state) {
  const std::string head =
      "<xml><zandrel><preview data=\"" + ZR_Base64Encode(ZR_AsText(*CZR_Image(240, 240, 24).EncodePng())) + "\"/>";
  for (int i = 0; i < 10; ++i) {
    const CZR_Path project = CZR_Path().SetInDocuments(ZR_FormatText("%d.vyrp5", i));
    // Benchmark functions are called again for each repetition, so files that exist are kept.
    if (!project.FileExists()) project.WriteWholeFile(head + std::string(50'000'000, ' '));
    ZR_RecentFiles().Add(project);
  }
  for (auto _ : state) StartProgram();
}
void BM_BareQt(benchmark::State& state) {
  const std::string bare = std::filesystem::read_symlink("/proc/self/exe").replace_filename("bare_qt");
  const std::string menus = DescribeMenus();
  for (auto _ : state) Start(bare.c_str(), menus.c_str());
}
// Real time, because the work is done in child processes and not on this process's own CPU clock.
BENCHMARK(BM_BareQt)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(20)->Repetitions(3);
BENCHMARK(BM_Program)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(20)->Repetitions(3);
// Registered last, since its recent files stay in the home folder and would show up in the starts
// of BM_Program.
BENCHMARK(BM_ProgramWithRecent)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(20)->Repetitions(3);

}  // namespace

int main(int argc, char** argv) {
  if (argc == 2 && std::string_view(argv[1]) == "program") return RunProgram(argc, argv);
  // The children inherit these variables, so they must be set before the first start.
  const QTemporaryDir home;  // as a user whose folders are there already
  qputenv("HOME", home.path().toUtf8());
  for (const char* folder : {"CONFIG", "DATA", "STATE", "CACHE"})
    qputenv((std::string("XDG_") + folder + "_HOME").c_str(), home.filePath(folder).toUtf8());
  qputenv("XDG_RUNTIME_DIR", home.path().toUtf8());
  StartProgram();
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
