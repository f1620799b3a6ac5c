// PDF files written by hand, and what becomes of them.
#pragma once

#include "formats/pdf/VyrnObjectImporterPdf.h"
#include "tests/formats/postscript/Programs.h"

inline std::string Stream(std::string_view entries, std::string_view bytes) {
  return fmt::format("<< {} /Length {} >>\nstream\n{}\nendstream", entries, bytes.size(), bytes);
}
inline std::string Form(std::string_view entries, std::string_view content) {
  return Stream(fmt::format("/Subtype /Form {}", entries), content);
}

// A page of three inches.
struct Page {
  std::string content{}, resources{};
  std::vector<std::string> objects{};  // numbered from 5
  std::string contentEntries{};
  std::string box = "[0 0 216 216]";

  std::string ToFile() const {
    std::vector<std::string> all{
        "<< /Type /Catalog /Pages 2 0 R >>",
        fmt::format("<< /Type /Pages /Kids [3 0 R] /Count 1 /Resources << {} >> >>", resources),
        fmt::format("<< /Type /Page /Parent 2 0 R /MediaBox {} /Contents 4 0 R >>", box),
        Stream(contentEntries, content)};
    all.insert(all.end(), objects.begin(), objects.end());
    std::string file = "%PDF-1.4\n", table = fmt::format("xref\n0 {}\n0000000000 65535 f \n", all.size() + 1);
    for (std::size_t i = 0; i < all.size(); ++i) {
      table += fmt::format("{:010} 00000 n \n", file.size());
      file += fmt::format("{} 0 obj\n{}\nendobj\n", i + 1, all[i]);
    }
    return fmt::format("{}{}trailer\n<< /Size {} /Root 1 0 R >>\nstartxref\n{}\n%%EOF\n", file, table, all.size() + 1,
                       file.size());
  }
};

struct ImportedPdf {
  explicit ImportedPdf(const CZR_Path& file, ImportFlags flags = {}, CZR_VyrnProgress* progress = nullptr) {
    CZR_VyrnObjectImporterPdf importer;
    importer.m_progress = progress;
    group = importer.Import(file, flags);
    report = importer.m_report;
  }
  explicit ImportedPdf(const Page& page, ImportFlags flags = {}, CZR_VyrnProgress* progress = nullptr)
      : ImportedPdf(Written("page.pdf", page.ToFile()), flags, progress) {}

  ObjectPtr group;
  ImportReport report;
};

inline CZR_Image DrawByPoppler(const CZR_Path& pdf) {
  Call({"pdftocairo", "-png", "-singlefile", "-r", "96", pdf.GetPath(), Scratch("rendered").GetPath()});
  return ZR_DecodePng(Scratch("rendered.png").ReadWholeFile().value()).value();
}
