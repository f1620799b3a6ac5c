// A page of a PDF file as shapes, clips, gradients and images. What is drawn decides its size, not the paper.
#pragma once

#include "formats/base/VyrnObjectImporter.h"
#include "formats/pdf/PdfAccess.h"

class CZR_VyrnObjectImporterPdf : public CZR_VyrnObjectImporter {
 public:
  long GetPageCount(const CZR_Path& path) override;  // 0: see m_report
  ObjectPtr Import(const CZR_Path& path, ImportFlags flags) override { return ImportPage(path, 0, flags); }
  // Preview leaves the images out; AsPicture gives one image of all that is drawn.
  ObjectPtr ImportPage(const CZR_Path& path, long page, ImportFlags flags) override;

 private:
  std::optional<pdf::Document> m_document;  // its one file, read when first needed
};
