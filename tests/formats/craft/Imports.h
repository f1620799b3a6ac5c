// Files through the rows of the importers' table, and what came of them in a few words.
#pragma once

#include <gmock/gmock.h>

#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "formats/base/Formats.h"
#include "formats/craft/CraftFormats.h"
#include "geometry/Lines.h"
#include "tests/core/Outside.h"
#include "tests/raster/Pictures.h"

struct Imported {
  ObjectPtr object;
  ImportReport report;
};

inline Imported Import(const CZR_Path& file, long page = 0) {
  ZR_AddCraftFormats();
  const std::unique_ptr<CZR_VyrnObjectImporter> importer = ZR_FindImporter(file)->make();
  ObjectPtr object = importer->ImportPage(file, page, ImportFlags::None);
  // The report is copied out because the importer is destroyed on return.
  return {std::move(object), importer->m_report};
}

inline Imported Import(std::string_view name, std::string_view bytes, long page = 0) {
  const CZR_Path file = TestFile(name);
  std::remove(file.GetPath().c_str());  // writing over a file waits for the disk
  // The stream is a temporary, so it is flushed and closed at the end of this statement, before
  // Import opens the file.
  std::ofstream(file.GetPath(), std::ios::binary) << bytes;
  return Import(file, page);
}

// ZR_SEEDS=FOLDER keeps the samples, for the fuzzer.
inline void ExpectNeverWholeWhenCut(const std::string& name, std::string_view file, std::size_t step = 1) {
  if (const char* const seeds = std::getenv("ZR_SEEDS")) std::ofstream(seeds + ("/" + name), std::ios::binary) << file;
  // Tries 0, step, twice the step and so on below the full size: 100 bytes with a step of 37 are
  // cut to 0, 37 and 74. Each try writes and imports a file, so large samples want a larger step.
  // A failed ASSERT leaves this function but not the test that called it.
  for (std::size_t length = 0; length < file.size(); length += step)
    ASSERT_EQ(Import(name, file.substr(0, length)).report.problem, Text::kFileDamaged) << name << " of " << length;
}

inline std::string Rounded(Point units, double perInch) {
  // Adding 0.0 turns a negative zero into a plain one; otherwise -0.001 would round to "-0" and
  // differ from the expected "0".
  const auto round = [&](double value) { return std::round(value / 96 * perInch * 100) / 100 + 0.0; };
  return ZR_FormatText("%g,%g", round(units.x), round(units.y));
}

// Groups in brackets, shapes parted by "; ", sub-paths by " | "; "~" before the end of a curve, "z" for closed.
inline std::string Describe(const CZR_VyrnObject* object, double perInch = 1) {
  // Lets a failed import be passed straight in and compared like any other result.
  if (!object) return "nothing";
  const CZR_DoubleRect box = object->GetBounds();
  // Pictures and texts are told by their boxes and return early, before their children or paths
  // could be listed.
  if (object->GetKind() == ObjectKind::Image)
    return "picture " + Rounded({box.left, box.top}, perInch) + " " + Rounded({box.right, box.bottom}, perInch);
  if (object->IsText()) return "text " + Rounded({box.left, box.top}, perInch);
  std::string text;
  for (const ObjectPtr& child : object->GetChildren())
    text += (text.empty() ? "" : "; ") + Describe(child.get(), perInch);
  for (const auto& path : object->GetPathList().GetPaths()) {
    text += (text.empty() ? "" : " | ") + Rounded(path->GetFirstPoint()->position, perInch);
    // Only end points are written, so control points go unchecked. A closed path repeats its first
    // point before the "z", as its last segment is listed too.
    for (const PathSegment& segment : path->GetSegments())
      text += (segment.IsCurve() ? " ~" : " ") + Rounded(segment.end->position, perInch);
    if (path->IsClosed()) text += " z";
  }
  return object->IsGroup() ? "[" + text + "]" : text;
}

using Lines = std::vector<std::vector<Point>>;  // in inches

inline Lines LinesOf(const CZR_VyrnObject& object) {
  Lines lines;
  object.Walk([&](const CZR_VyrnObject& each) {
    ZR_VisitDrawnPaths(each, [&](const CZR_VyrnPath& path) {
      // Curves become short straight pieces, measured in units; the division by 96 turns them into
      // inches.
      lines.push_back(path.Flatten({.step = 1.5, .apart = 0}));
      for (Point& point : lines.back()) point = point * (1. / 96);
    });
  });
  return lines;
}

// Every point of either lies that near to a line of the other.
inline testing::AssertionResult AreAlike(const Lines& first, const Lines& second, double within) {
  // Both directions are needed: looking one way only would miss a line that the second has and the
  // first lacks.
  for (const auto& [points, lines] : {std::pair(&first, &second), std::pair(&second, &first)}) {
    std::vector<std::pair<Point, Point>> segments;
    for (const auto& line : *lines) {
      for (std::size_t i = 1; i < line.size(); ++i) segments.push_back({line[i - 1], line[i]});
    }
    const long count = std::ssize(segments);
    long last = 0;  // the search spreads from there
    for (const Point point : *points | std::views::join) {
      long tried = 0, at = 0;
      for (; tried < count; ++tried) {
        // Tries last, then one after, one before, two after, two before and so on, since
        // neighbouring points mostly lie near the same segment. Adding count keeps the sum from
        // being negative before the remainder. With no segments at all the loop does not run and
        // the first point fails.
        at = (last + count + (tried % 2 ? (tried + 1) / 2 : -tried / 2)) % count;
        if (ZR_DistanceToSegment(point, segments[at].first, segments[at].second) < within) break;
      }
      if (tried == count)
        return testing::AssertionFailure()
               << "only the " << (points == &first ? "first" : "second") << " has " << point.x << ", " << point.y;
      last = at;
    }
  }
  return testing::AssertionSuccess();
}
