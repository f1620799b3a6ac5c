// A folder of many drawings of 20 KB: opened beside bare Expat and SQLite, and scrolled. Run it by tests/isolated.
#include <benchmark/benchmark.h>
#include <expat.h>
#include <malloc.h>

#include <QApplication>
#include <QTimer>
#include <QWidget>
#include <fstream>

#include "core/files/VyrnAppFolders.h"
#include "library/dialogs/BrowserTab.h"
#include "ui/qt/Application.h"

namespace {

// Measures how long the browser takes to open a folder of SVG drawings and to scroll through its
// thumbnails. MakeFolder writes the drawings once, and later calls find them in place. Browser is
// a real window, shown and painted, so the rows include the work of the widgets. The floor reads
// and parses the same files and stores their names in a table. The rows need the Application that
// main makes before it runs them.
CZR_Path MakeFolder(long files) {
  GetAppFolders().CreateFolders();
  const CZR_Path folder = CZR_Path().SetInFolder(std::to_string(files), GetAppFolders()[AppFolder::MyDesigns]);
  // An existing folder is used as it stands, so a change to the drawing below shows only after the
  // old folder is deleted.
  if (folder.FileExists() || !folder.CreateFolder()) return folder;
  std::string text = "<svg xmlns='http://www.w3.org/2000/svg'>";
  for (int i = 0; text.size() < 20'000; ++i)
    text += ZR_FormatText("<path fill='#%06x' d='M%d.25 %d.5c10.5 0 20.25 10.5 20.25 20.75s-9.5 20-20 20z'/>", i * 9973,
                          i * 37 % 400, i * 53 % 400);
  text += "<vyrn_meta artist='Ann'/></svg>";  // so all of it is read
  for (long i = 0; i < files; ++i) std::ofstream(ZR_FormatText("%s/%d.svg", folder.GetPath(), i)) << text;
  return folder;
}

struct Browser : BrowserTab {
  Browser() : BrowserTab(Library::Designs, {}) {
    CreateWindow(kLayout);
    SetWindowRect({0, 0, 700, 300});
    Show(true);
    QApplication::processEvents();
  }
  // repaint() paints before it returns, where update() would only queue the painting, perhaps
  // beyond the timed step.
  void Paint() { GetNative().FindWidget("uThm"_code)->parentWidget()->repaint(); }
  void WaitForThumbnails() {
    Paint();
    // Handles events for a full second, whether or not the thumbnails are done sooner;
    // processEvents() would return once nothing is pending.
    QEventLoop loop;
    QTimer::singleShot(1000, &loop, &QEventLoop::quit);
    loop.exec();
  }
};

void BM_OpenFolder(benchmark::State& state) {
  const CZR_Path folder = MakeFolder(5000);
  Browser browser;
  for (auto _ : state) {
    browser.Reload(folder);
    browser.Paint();
  }
}
// Processor time of the whole process counts the work of other threads too.
BENCHMARK(BM_OpenFolder)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

void BM_OpenFolderFloor(benchmark::State& state) {
  const CZR_PathList files = MakeFolder(5000).GetChildPaths();
  Database database;
  database.Open(CZR_Path().SetInTemporaryFolder("floor.dat"), "files", "CREATE TABLE files (name PRIMARY KEY)");
  for (auto _ : state) {
    // One transaction spans the inserts of a round; without it SQLite would commit after each
    // file.
    const Database::Transaction step(database);
    for (const CZR_Path& file : files) {
      const Bytes bytes = *file.ReadWholeFile();
      const XML_Parser parser = XML_ParserCreate(nullptr);
      XML_Parse(parser, ZR_AsText(bytes).data(), int(bytes.size()), true);
      XML_ParserFree(parser);
      // From the second round on the names are already in the table, and a plain INSERT would
      // break the primary key.
      database.Run("INSERT OR REPLACE INTO files VALUES (?)", {file.GetPath()});
    }
  }
}
BENCHMARK(BM_OpenFolderFloor)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

// A row further each time, through all of them.
void BM_ScrollARow(benchmark::State& state) {
  const CZR_Path folder = MakeFolder(state.range(0));
  Browser browser;
  browser.Reload(folder);
  browser.WaitForThumbnails();
  GridTab::Grid& grid = browser.GetThumbnails();
  const double atFirst = double(mallinfo2().uordblks);
  const long last = grid.GetClientRect().Height() - grid.GetVisibleRect().Height();
  long top = 0, step = 50;
  for (auto _ : state) {
    // Turns round at either end. With a last position of 120 the tops run 50, 100, 50, 0, 50.
    if (top + step > last || top + step < 0) step = -step;
    grid.ScrollTo(0, top += step);
    browser.Paint();
    QApplication::processEvents();  // takes in the thumbnails that are ready
  }
  browser.WaitForThumbnails();
  // Heap in use now against that before scrolling: 1.5 means half as much again is held.
  state.counters["memory, of that at first"] = double(mallinfo2().uordblks) / atFirst;
}
BENCHMARK(BM_ScrollARow)->Arg(100)->Arg(5000)->Iterations(560)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
  // Takes the benchmark flags out of argv first, so that the Application sees just the rest.
  benchmark::Initialize(&argc, argv);
  const Application application(argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
