#include "core/xml/OwnFile.h"

#include <libxml/parser.h>

#include "core/MessageBox.h"
#include "core/threads/MainQueue.h"

namespace Text {
constexpr TextId kOwnFileIsDamaged{10585};
}  // namespace Text

// Keeps a copy of a damaged file, and tells the user where. The same damage is told once, though the file is read again
// and again until it is replaced.
static void KeepAsItIs(const CZR_Path& file, std::string_view content) {
  const CZR_Path copy(file.GetPath() + ".damaged");
  const std::optional<Bytes> last = copy.ReadWholeFile();
  if ((last && ZR_AsText(*last) == content) || !copy.WriteWholeFile(content)) return;
  ZR_PostToMain([=] { ZR_MessageBoxById(Text::kOwnFileIsDamaged, file.GetPath(), copy.GetFilename()); });
}

// Leaves out what cannot be read, and closes what is open. Empty: nothing can be read.
static std::string Mend(std::string_view text) {
  constexpr int kOptions = XML_PARSE_RECOVER | XML_PARSE_NOERROR | XML_PARSE_NOWARNING | XML_PARSE_NONET;
  text = text.substr(0, text.rfind('>') + 1);  // half a tag might have half a value
  xmlDoc* const document = xmlReadMemory(text.data(), int(text.size()), nullptr, nullptr, kOptions);
  xmlChar* mended = nullptr;
  int size = 0;
  if (document && xmlDocGetRootElement(document)) xmlDocDumpMemoryEnc(document, &mended, &size, "UTF-8");
  std::string whole(reinterpret_cast<const char*>(mended), std::size_t(size));
  xmlFree(mended);
  xmlFreeDoc(document);
  return whole;
}

bool ZR_ReadOwnFile(const CZR_Path& file, CZR_XmlReader& reader) {
  if (reader.ParseFile(file)) return true;
  const std::optional<Bytes> bytes = file.ReadWholeFile();
  if (!bytes) return false;
  const std::string_view content = ZR_AsText(*bytes);
  KeepAsItIs(file, content);
  return reader.ParseMemory(Mend(content));
}
