// What the user gets of a document: its objects, their picture and the cutter's bytes.
#pragma once

#include <regex>
#include <set>

#include "core/text/Numbers.h"
#include "document/Report.h"
#include "document/VyrnPage.h"
#include "document/VyrnPageThumbnail.h"
#include "document/undo/UndoManager.h"
#include "document/undo/VyrnAutosave.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "tests/every/Expectations.h"
#include "tests/every/Program.h"

inline CZR_Image Paint(const CZR_VyrnDocument& document) {
  CZR_DrawContext context;
  context.CreateSurface(480, 480, SurfaceKind::Argb);
  const auto current =
      std::ranges::find(document.GetPages(), document.GetCurrentPage(), &std::unique_ptr<CZR_VyrnPage>::get);
  CZR_VyrnPageThumbnail().Draw(document, std::size_t(current - document.GetPages().begin()), context);
  return context.CreateImage();
}

// The last digits of a position move the edge of a shape by a shade.
inline testing::AssertionResult LookAlike(const CZR_Image& a, const CZR_Image& b) {
  constexpr int kShade = 48;
  constexpr long kMost = 24;  // pixels: a corner may be drawn to another one
  long others = 0;
  for (std::size_t i = 0; i < a.GetPixels().size(); i += 4) {
    int most = 0;
    for (std::size_t n = i; n < i + 4; ++n) most = std::max(most, std::abs(int(a.GetPixels()[n]) - b.GetPixels()[n]));
    others += most > kShade;
  }
  if (others <= kMost) return testing::AssertionSuccess();
  return testing::AssertionFailure() << others << " pixels of the picture differ";
}

struct Look {
  std::string report;
  CZR_Image picture;
  std::string cut;
};

inline Look TakeLook(Program& program) {
  const CZR_Path plot(std::string(std::getenv("HOME")) + "/look.plt");
  plot.DeleteFile();  // an empty page writes none
  program.Run("cut ~/look.plt");
  const std::optional<Bytes> cut = plot.ReadWholeFile();
  return {program.Report(), Paint(*program.GetWindow().GetDocument()),
          cut ? std::string(ZR_AsText(*cut)) : std::string()};
}

// Where the cutter's tool has been down, in squares of a fraction of a millimetre. Closed outlines may begin elsewhere.
inline std::set<std::pair<long, long>> CutSquares(const std::string& plot) {
  constexpr double kSquare = 16;  // steps
  std::set<std::pair<long, long>> squares;
  Point last;
  for (const CZR_String& command : CZR_String(plot).Split(";")) {
    const std::string_view text = command;
    const std::size_t pen = std::min(text.find("PU"), text.find("PD")),
                      comma = text.find(',', std::min(pen, text.size()));
    if (comma == text.npos) continue;
    const Point next{double(ZR_StringToLong(text.substr(pen + 2))), double(ZR_StringToLong(text.substr(comma + 1)))};
    const Point way = next - last;
    const int parts = text[pen + 1] == 'D' ? int(std::hypot(way.x, way.y) * 2 / kSquare) + 1 : 0;
    for (int i = 0; i < parts; ++i) {
      const Point at = (last + way * (double(i) / parts)) * (1 / kSquare);
      squares.emplace(std::lround(at.x), std::lround(at.y));
    }
    last = next;
  }
  return squares;
}

inline testing::AssertionResult CutAlike(const std::string& a, const std::string& b) {
  constexpr long kMost = 40;  // squares: an outline is cut on a little behind its start
  const auto first = CutSquares(a), second = CutSquares(b);
  const auto countOthers = [](const auto& all, const auto& known) {
    return std::ranges::count_if(all, [&](const auto& square) {
      for (const long x : {-1, 0, 1}) {
        for (const long y : {-1, 0, 1}) {
          if (known.contains({square.first + x, square.second + y})) return false;
        }
      }
      return true;
    });
  };
  const long lost = countOthers(first, second), added = countOthers(second, first);
  if (lost <= kMost && added <= kMost) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "of the cut " << lost << " squares are lost, and " << added << " are new";
}

inline void ExpectSameLook(const Look& was, const Look& is, double within, const char* when) {
  EXPECT_TRUE(AreAlike(was.report, is.report, within)) << when;
  EXPECT_TRUE(LookAlike(was.picture, is.picture)) << when;
  EXPECT_TRUE(CutAlike(was.cut, is.cut)) << when;
}

// What files need not keep: a folder that is shown open, and where the last turn had its centre.
inline std::string WithoutPassingThings(const std::string& report) {
  static const std::regex kPassing(" Expanded=true| RotationCenter=[^ ]*");
  return std::regex_replace(report, kPassing, "");
}

// By recovery, by its file and by the clipboard, whatever was done to it before.
inline void ExpectKept(Program& program) {
  Look edited = TakeLook(program);
  edited.report = WithoutPassingThings(edited.report);
  CZR_VyrnDocument recovered;
  ASSERT_TRUE(
      CZR_VyrnAutosave::RebuildDocument(recovered, program.GetWindow().GetDocument()->GetUndoManager().GetFolder()));
  EXPECT_TRUE(
      AreAlike(edited.report, WithoutPassingThings(ZR_ReportDocument(recovered, ReportIds::Hidden)), kUndoRounds))
      << "recovered";
  EXPECT_TRUE(LookAlike(edited.picture, Paint(recovered))) << "recovered";

  program.Run("save ~/kept.vyrp5\ncommand clos\nopen ~/kept.vyrp5");
  Look opened = TakeLook(program);
  opened.report = WithoutPassingThings(opened.report);
  ExpectSameLook(edited, opened, kFilesRound, "after saving and opening");
  program.Run("command sall");
  if (opened.cut.empty()) return;  // nothing to be copied
  program.Run("command copy\ncommand new \ncommand mPst");
  const Look pasted = TakeLook(program);
  EXPECT_TRUE(LookAlike(opened.picture, pasted.picture)) << "after pasting";
  EXPECT_TRUE(CutAlike(opened.cut, pasted.cut)) << "after pasting";
}
