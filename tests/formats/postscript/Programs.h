// Small programs, what becomes of them, and Ghostscript as their judge.
#pragma once

#include "formats/postscript/VyrnObjectImporterPs.h"
#include "tests/core/Outside.h"
#include "tests/formats/svg/ExportedPage.h"

inline CZR_Path Written(std::string_view name, std::string_view content) {
  const CZR_Path file = Scratch(name);
  file.WriteWholeFile(content);
  return file;
}
inline CZR_Path Fixture(const std::string& name) { return CZR_Path(ZR_FIXTURES "/" + name); }

inline std::string Ghostscript(std::vector<CZR_String> arguments) {
  arguments.insert(arguments.begin(), {"gs", "-q", "-dSAFER", "-dBATCH", "-dNOPAUSE"});
  const ProgramResult result = ZR_RunProgram(arguments, std::chrono::seconds(120)).value();
  EXPECT_EQ(result.status, 0) << result.output;
  return result.output;
}

// Of its ink, in points; the top is below.
inline CZR_DoubleRect MeasureByGhostscript(const CZR_Path& file) {
  const std::string said = Ghostscript({"-sDEVICE=bbox", "-r720", file.GetPath()});
  CZR_DoubleRect box;
  std::sscanf(said.c_str(), "%%%%BoundingBox: %*d %*d %*d %*d %%%%HiResBoundingBox: %lf %lf %lf %lf", &box.left,
              &box.top, &box.right, &box.bottom);
  return box;
}

inline constexpr long kSide = 288;  // of the pictures that are compared: three inches

// From a point of the file to the right and down. It must have nothing to say.
inline CZR_Image DrawByGhostscript(const CZR_Path& file, Point corner) {
  const CZR_Path png = Scratch("judged.png");
  EXPECT_EQ(Ghostscript({"-sDEVICE=png16m", "-r384", "-dDownScaleFactor=4", "-dNOEPS",
                         fmt::format("-g{0}x{0}", 4 * kSide), "-sOutputFile=" + png.GetPath(), "-c",
                         fmt::format("{} {} translate", -corner.x, kSide * 0.75 - corner.y), "-f", file.GetPath()}),
            "");
  return ZR_DecodePng(png.ReadWholeFile().value()).value();
}

inline CZR_Image DrawFrom(const CZR_VyrnObject& object, Point corner = {}) {
  CZR_DrawContext context;
  context.CreateSurface(kSide, kSide, SurfaceKind::Rgb);
  context.FillAll(0xFFFFFFu);
  context.Translate(-corner.x, -corner.y);
  ZR_DrawTree(object, context, DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members | DrawFlags::PreviewFill,
              {.previewFill = 1});
  return context.CreateImage();
}

inline constexpr int kEdges = 72;  // how far the two differ where they smooth an edge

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
