// A cutter, a page, and what comes of cutting it. No pause takes any time.
#pragma once

#include <gmock/gmock.h>

#include <sstream>

#include "core/platform/RunProgram.h"
#include "cutting/devices/Devices.h"
#include "cutting/models/CutterCatalogue.h"
#include "geometry/Lines.h"
#include "tests/cutting/Designs.h"
#include "tests/cutting/StandIns.h"

inline const CutterBrand& BrandNamed(std::string_view shortName) {
  const auto all = ZR_GetCatalogue(InstallerBundle::None);
  return (*std::ranges::find(all, shortName, [](const auto* each) { return each->GetBrand().shortName; }))->GetBrand();
}

// For devices whatever their brands are.
struct OneModelBrand {
  ModelTraits traits;
  CutterModel model{.name = "Model", .traits = &traits};
  CutterBrand brand{"Maker", "maker", 1, 1, {&model, 1}, {MatLook::Plain}};
};

struct Workshop : Design {
  explicit Workshop(const CutterBrand& brand = BrandNamed("plottergeneric"), std::size_t model = SIZE_MAX,
                    bool isOnMat = true)
      : cutter(brand), isChosen(cutter.SetModelIndex(model)) {
    if (device) device->SetOpener([this] { return wire.Open(); });
    if (isOnMat) settings.cutMode = settings.GetCutMode(true);  // on rolls, too; else each job decides
    jobs.offersCopies = true;
  }
  ~Workshop() { ZR_DeviceSleeper() = sleeper; }

  void UseBlade(double offset, double overcut) {
    settings.GetTool(0).bladeOffset = offset;
    settings.GetTool(0).overcut = overcut;
  }
  CutRequest Request(const JobOptions& options = {}) {
    jobs.PrepareFromDocument(page);
    jobs.BuildJobs(options, cutter);
    jobs.BuildJobsForPage(page);
    return {document, jobs};
  }
  std::string Cut(const CutRequest& request) {
    wire.bytes.clear();
    EXPECT_TRUE(device->CutJob(request, watcher)) << device->GetError();
    return wire.bytes;
  }
  std::string Cut() { return Cut(Request()); }

  CZR_VyrnCutter cutter;
  bool isChosen;  // else it has the brand's first model
  CZR_VyrnCutterSettings& settings = cutter.GetSettings();
  std::unique_ptr<CZR_VyrnDevice> device = ZR_CreateDevice(cutter);
  CZR_VyrnCutJobList jobs;
  Wire wire;
  Watcher watcher;
  std::vector<long> pauses;
  Sleeper sleeper = std::exchange(ZR_DeviceSleeper(), [this](auto time) { pauses.push_back(time.count()); });
};

// The runs with the tool down, in steps.
inline std::vector<Polyline> Strokes(const std::string& hpgl) {
  std::vector<Polyline> strokes;
  for (const CZR_String& command : CZR_String(hpgl).Split(";")) {
    char pen = 0;
    Point at;
    if (std::sscanf(command.c_str(), "P%c%lf,%lf", &pen, &at.x, &at.y) != 3) continue;
    if (pen == 'U') strokes.emplace_back();
    strokes.back().push_back(at);
  }
  std::erase_if(strokes, [](const Polyline& stroke) { return stroke.size() < 2; });
  return strokes;
}

inline CZR_DoubleRect BoxOf(const Polyline& points) {
  CZR_DoubleRect box{points[0].x, points[0].y, points[0].x, points[0].y};
  for (const Point at : points) box.Include(at);
  return box;
}

inline double LengthOf(const std::vector<Polyline>& strokes) {
  double length = 0;
  for (const Polyline& stroke : strokes) {
    for (std::size_t i = 1; i < stroke.size(); ++i) length += ZR_Distance(stroke[i - 1], stroke[i]);
  }
  return length;
}

inline double DistanceToOutline(Point at, const Polyline& outline) {
  double least = INFINITY;
  for (std::size_t i = 0; i < outline.size(); ++i) {
    least = std::min(least, ZR_DistanceToSegment(at, outline[i], outline[(i + 1) % outline.size()]));
  }
  return least;
}

// Each is within that distance of the other's outline.
inline void ExpectSameOutline(const Polyline& a, const Polyline& b, double within) {
  for (const Point at : a) ASSERT_LE(DistanceToOutline(at, b), within) << at.x << ", " << at.y;
  for (const Point at : b) ASSERT_LE(DistanceToOutline(at, a), within) << at.x << ", " << at.y;
}

// Where a 12 inch vertical mat has these inches, seen from a cutter with 1016 steps.
inline Polyline OnDevice(Polyline inches) {
  for (Point& at : inches) at = Point{12 - at.y, 12 - at.x} * 1016;
  return inches;
}

// As another program reads it: in steps, from the lower left corner of what is drawn.
inline std::vector<Polyline> ReadBack(const CZR_Path& file) {
  const auto result =
      ZR_RunProgram({"hp2xx", "-t", "-q", "-m", "gpt", "-f", "-", file.GetPath()}, std::chrono::seconds(60));
  std::vector<Polyline> strokes;
  std::istringstream lines(result.value().output);
  bool isLifted = false;
  for (std::string line; std::getline(lines, line);) {
    isLifted = isLifted || line == "#PU";
    Point at;
    if (std::sscanf(line.c_str(), "%lf %lf", &at.x, &at.y) != 2) continue;
    // It breaks long lines up.
    if (std::exchange(isLifted, false) && (strokes.empty() || strokes.back().back() != at * 40)) strokes.emplace_back();
    strokes.back().push_back(at * 40);
  }
  std::erase_if(strokes, [](const Polyline& stroke) { return stroke.size() < 2; });
  return strokes;
}
