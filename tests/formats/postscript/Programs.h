// Small programs, what becomes of them, and Ghostscript as their judge.
#pragma once

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "core/platform/RunProgram.h"
#include "document/objects/TreeDrawing.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "formats/postscript/VyrnObjectImporterPs.h"

inline CZR_Path Scratch(std::string_view name, std::string_view content = "") {
  const CZR_Path file = CZR_Path().SetInTemporaryFolder(name);
  file.WriteWholeFile(content);
  return file;
}
inline CZR_Path Fixture(const std::string& name) { return CZR_Path(ZR_FIXTURES "/" + name); }
inline std::string TextOf(const CZR_Path& file) { return std::string(ZR_AsText(file.ReadWholeFile().value())); }

inline std::string Call(const std::vector<CZR_String>& arguments) {
  const ProgramResult result = ZR_RunProgram(arguments, std::chrono::seconds(120)).value();
  EXPECT_EQ(result.status, 0) << result.output;
  return result.output;
}

inline std::string Ghostscript(std::vector<CZR_String> arguments) {
  arguments.insert(arguments.begin(), {"gs", "-q", "-dSAFER", "-dBATCH", "-dNOPAUSE"});
  return Call(arguments);
}

// Of its ink, in points; the top is below.
inline CZR_DoubleRect MeasureByGhostscript(const CZR_Path& file) {
  const std::string said = Ghostscript({"-sDEVICE=bbox", "-r400", file.GetPath()});
  CZR_DoubleRect box;
  std::sscanf(said.c_str(), "%%%%BoundingBox: %*d %*d %*d %*d %%%%HiResBoundingBox: %lf %lf %lf %lf", &box.left,
              &box.top, &box.right, &box.bottom);
  return box;
}

inline constexpr long kSide = 288;  // of the pictures that are compared: three inches

// From a point of the file to the right and down. It must have nothing to say.
inline CZR_Image DrawByGhostscript(const CZR_Path& file, Point corner) {
  const CZR_Path png = Scratch("judged.png");
  EXPECT_EQ(Ghostscript({"-sDEVICE=png16m", "-r384", "-dDownScaleFactor=4", "-dUseFastColor", "-dNOEPS",
                         fmt::format("-g{0}x{0}", 4 * kSide), "-sOutputFile=" + png.GetPath(), "-c",
                         fmt::format("{} {} translate", -corner.x, kSide * 0.75 - corner.y), "-f", file.GetPath()}),
            "");
  return ZR_DecodePng(png.ReadWholeFile().value()).value();
}

inline CZR_Image Draw(const CZR_VyrnObject& object, Point corner = {}) {
  CZR_DrawContext context;
  context.CreateSurface(kSide, kSide, SurfaceKind::Rgb);
  context.FillAll(0xFFFFFFu);
  context.Translate(-corner.x, -corner.y);
  ZR_DrawTree(object, context, DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members | DrawFlags::PreviewFill,
              {.previewFill = 1});
  return context.CreateImage();
}

// The pixels that are clearly unlike.
inline long CountDifferences(const CZR_Image& first, const CZR_Image& second) {
  long count = 0;
  for (long at = 0; at < kSide * kSide; ++at) {
    const ZR_RGBA a(*first.GetPixel(at % kSide, at / kSide)), b(*second.GetPixel(at % kSide, at / kSide));
    count += std::max({std::abs(a.red - b.red), std::abs(a.green - b.green), std::abs(a.blue - b.blue)}) > 72;
  }
  return count;
}

inline std::vector<CZR_VyrnObject*> GetLeaves(CZR_VyrnObject& root) {
  std::vector<CZR_VyrnObject*> leaves;
  root.CollectLeaves(leaves, false, false);
  return leaves;
}

struct Imported {
  explicit Imported(std::string_view file, CZR_VyrnProgress* progress = nullptr) {
    CZR_VyrnObjectImporterPs importer;
    importer.m_progress = progress;
    group = importer.ImportData(file, CZR_Path("drawing.eps"));
    report = importer.m_report;
  }
  ObjectPtr group;
  ImportReport report;
};

inline std::string Eps(std::string_view body) { return fmt::format("%!PS-Adobe-3.0 EPSF-3.0\n{}\n%%EOF\n", body); }
