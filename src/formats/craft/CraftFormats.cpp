#include "formats/craft/CraftFormats.h"

#include "document/objects/VyrnObject.h"
#include "formats/base/Formats.h"
#include "formats/craft/CutOutlines.h"
#include "formats/craft/Readers.h"
#include "formats/craft/VyrnObjectImporterMtc.h"
#include "formats/craft/Writers.h"
#include "formats/craft/dxf/VyrnObjectImporterDxf.h"
#include "formats/craft/embroidery/Stitches.h"

namespace Text {
constexpr TextId kSaveAsDxf{26000};
constexpr TextId kSaveAsOtherStitches{26001};
}  // namespace Text

namespace {

enum class NamedBy { Content, File };
Importer RowOf(std::function<ObjectPtr(std::string_view, CZR_VyrnObjectImporter&)> read,
               NamedBy named = NamedBy::Content) {
  return ZR_ImporterOf([=](const CZR_Path& file, ImportFlags, CZR_VyrnObjectImporter& importer) -> ObjectPtr {
    const std::optional<Bytes> bytes = file.ReadWholeFile();
    ObjectPtr object = bytes ? read(ZR_AsText(*bytes), importer) : nullptr;
    if (object && named == NamedBy::File) object->SetName(file.GetFilename());
    return object;
  });
}

Importer Refusal(TextId advice) {
  Importer row = ZR_ImporterOf([advice](const CZR_Path&, ImportFlags, CZR_VyrnObjectImporter& importer) {
    importer.m_report.problem = advice;
    return ObjectPtr();
  });
  row.onlyAdvises = true;
  return row;
}

}  // namespace

void ZR_AddCraftFormats() {
  auto& importers = ZR_Importers();
  importers["dxf"].make = std::make_unique<CZR_VyrnObjectImporterDxf>;
  importers["mtc"].make = std::make_unique<CZR_VyrnObjectImporterMtc>;
  importers["mds"] = ZR_ImporterOf(ZR_ReadMds);
  importers["plt"] = RowOf(ZR_ReadPlt, NamedBy::File);
  importers["gsd"] = RowOf(ZR_ReadGsd, NamedBy::File);
  importers["fcm"] = RowOf(ZR_ReadFcm);
  importers["wpc"] = RowOf(ZR_ReadWpc);
  for (const EmbroideryFormat& format : ZR_EmbroideryFormats())
    importers[CZR_String(format.ending)] = RowOf(std::bind_front(ZR_ReadEmbroidery, format), NamedBy::File);
  importers["dwg"] = Refusal(Text::kSaveAsDxf);
  importers["xxx"] = Refusal(Text::kSaveAsOtherStitches);

  ZR_Exporters()["plt"].write = ZR_WritePlt;
  ZR_Exporters()["nc"].write = ZR_WriteGCode;
  ZR_Exporters()["fcm"].write = ZR_WriteFcm;
  for (const char* ending : {"plt", "nc", "fcm"}) ZR_Exporters()[ending].findsCuts = ZR_HasAnythingToCut;
}
