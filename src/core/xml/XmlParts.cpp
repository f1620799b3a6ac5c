#include "core/xml/XmlParts.h"

#include <algorithm>
#include <vector>

#include "core/threads/Parallel.h"

void ZR_WriteInParallel(CZR_XmlWriter& writer, std::size_t count,
                        const std::function<void(CZR_XmlWriter& writer, std::size_t i)>& write) {
  constexpr std::size_t kPart = 256, kPartsAtOnce = 64;  // more would be in memory as a whole
  for (std::size_t i = 0; count <= kPart && i < count; ++i) write(writer, i);
  for (std::size_t from = 0; count > kPart && from < count;) {
    const std::size_t end = std::min(count, from + kPart * kPartsAtOnce);
    std::vector<std::string> parts((end - from + kPart - 1) / kPart);
    ZR_RunInParallel(parts.size(), [&](std::size_t part) {
      CZR_XmlWriterMemory text;
      text.Open({.bWriteHeader = false});
      const std::size_t first = from + part * kPart;
      for (std::size_t i = first; i < std::min(end, first + kPart); ++i) write(text, i);
      parts[part] = text.GetText();
    });
    for (const std::string& part : parts) writer.WriteText(part);
    from = end;
  }
}
