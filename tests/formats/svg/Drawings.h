// Small drawings, and what becomes of them.
#pragma once

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "document/objects/ObjectFamily.h"
#include "formats/svg/VyrnObjectImporterSvg.h"

inline std::string Svg(std::string_view body, std::string_view attributes = "") {
  return fmt::format("<svg xmlns='http://www.w3.org/2000/svg' xmlns:xlink='http://www.w3.org/1999/xlink' {}>{}</svg>",
                     attributes, body);
}

// A user unit is one of the page's.
inline constexpr ImportFlags kAsWritten = ImportFlags::Dpi96 | ImportFlags::KeepPlace;

inline ObjectPtr Read(std::string_view body, std::string_view attributes = "") {
  return CZR_VyrnObjectImporterSvg().ImportData(Svg(body, attributes), kAsWritten);
}

inline std::vector<CZR_VyrnObject*> Leaves(const ObjectPtr& root) {
  std::vector<CZR_VyrnObject*> leaves;
  if (root) ZR_CollectLeaves(*root, leaves, false, false);
  return leaves;
}
