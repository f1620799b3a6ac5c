#include "formats/base/Formats.h"

#include "core/FileTypes.h"

namespace {

class FunctionImporter : public CZR_VyrnObjectImporter {
 public:
  explicit FunctionImporter(ImportFunction read) : m_read(std::move(read)) {}
  ObjectPtr Import(const CZR_Path& path, ImportFlags flags) override { return m_read(path, flags, *this); }

 private:
  ImportFunction m_read;
};

template <class Row>
const Row* Find(const std::map<CZR_String, Row>& rows, const CZR_Path& file) {
  const FileType* const type = ZR_FindFileType(file.GetExtension());
  const auto found = type ? rows.find(CZR_String(type->ending)) : rows.end();
  return found == rows.end() ? nullptr : &found->second;
}

}  // namespace

std::map<CZR_String, Importer>& ZR_Importers() {
  static std::map<CZR_String, Importer> importers;
  return importers;
}

std::map<CZR_String, Exporter>& ZR_Exporters() {
  static std::map<CZR_String, Exporter> exporters;
  return exporters;
}

const Importer* ZR_FindImporter(const CZR_Path& file) { return Find(ZR_Importers(), file); }
const Exporter* ZR_FindExporter(const CZR_Path& file) { return Find(ZR_Exporters(), file); }

Importer ZR_ImporterOf(ImportFunction read) {
  return {.make = [read = std::move(read)] { return std::make_unique<FunctionImporter>(read); }};
}
