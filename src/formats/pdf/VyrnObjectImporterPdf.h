// Imports a page of a PDF file as shapes, clips, gradients and images. It becomes as large as what is drawn
// on it, whatever the paper.
#pragma once

#include "formats/base/VyrnObjectImporter.h"
#include "formats/pdf/PdfAccess.h"

class CZR_VyrnObjectImporterPdf : public CZR_VyrnObjectImporter {
 public:
  long GetPageCount(const CZR_Path& path) override;  // 0: m_report says why
  ObjectPtr Import(const CZR_Path& path, ImportFlags flags) override { return ImportPage(path, 0, flags); }
  // ImportFlags: with Preview, images are left out; with AsPicture, all that is drawn becomes one image.
  ObjectPtr ImportPage(const CZR_Path& path, long page, ImportFlags flags) override;

 private:
  std::optional<pdf::Document> m_document;  // read when it is first needed
};
