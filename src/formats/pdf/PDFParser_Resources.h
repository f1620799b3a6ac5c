// Finds what the names in a page's content stand for.
#pragma once

#include "formats/pdf/PdfAccess.h"

namespace pdf {

struct CZR_PDFParser_Resources {
  // Category: "Font", for example. The innermost resource of that name counts.
  Object Find(std::string_view category, std::string_view name) const {
    for (auto scope = scopes.rbegin(); scope != scopes.rend() && !name.empty(); ++scope) {
      if (const Object found = (*scope)[category][name]) return found;
    }
    return {};
  }

  std::vector<Object> scopes{};  // those of the page, and of the forms that are being drawn
};

}  // namespace pdf
