#include "project/VyrnObjectExporterVyrn2.h"

#include "core/color/Random.h"
#include "core/crypto/Digest.h"
#include "core/crypto/SealedData.h"
#include "core/io/BitStreamLittleEndian.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObjectShape.h"
#include "output/VyrnOutputPrep.h"
#include "project/elements/DocumentElements.h"
#include "project/elements/Geometry.h"

namespace {

using Objects = std::vector<CZR_VyrnObject*>;

// Numbers that the file has in clear, under these names. The program of version 2 makes the key from them in the same
// way, so no formula here may change.
struct HeaderNumbers {
  HeaderNumbers(std::size_t objects, std::size_t nameLength)
      : f(ZR_RandRange(9999, 1000)),
        c(ZR_RandRange(9999, 1000)),
        i(objects + (f & 0x3FF)),
        x(f + c / 2 + nameLength),
        y(i + f / 2 + x),
        j((i + y) / 2 & 0xFFFF) {}

  SealingKey MakeKey() const {
    using Exporter = CZR_VyrnObjectExporterVyrn2;
    const auto joined = [](unsigned long a, unsigned long b) { return std::to_string(a) + std::to_string(b); };
    const auto asText = [](const auto& bytes) {
      return std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    };
    const SealingKey first = ZR_DeriveKey(joined(x, y), joined(f, i), Exporter::kFirstIterations);
    return ZR_DeriveKey(asText(ZR_Sha256Digest(asText(first))), joined(x, f), Exporter::kSecondIterations);
  }

  unsigned long f, c, i, x, y, j;
};

Objects Prepare(const CZR_VyrnPage& page, CZR_VyrnOutputPrep& prep) {
  Objects objects;
  ZR_CollectVisibleObjects(const_cast<CZR_VyrnPage&>(page).GetRoot(), objects, false);
  std::erase_if(objects, [](const CZR_VyrnObject* object) { return ZR_CarriesText(*object); });
  prep.PrependUnique(objects);
  prep.Process({.crop = false});
  objects.clear();
  prep.CollectPaths(objects, OutputFilter::NoOnlyCut);
  return objects;
}

// The form has neither matrices nor styles.
void CopySeenOutline(const CZR_VyrnObject& object, CZR_VyrnObject& target) {
  std::vector<CutPath> paths;
  object.GetRenderPathList(RenderFlags::All).AddPathsTo(paths, ZR_IsBlackout(object, RenderFlags::All));
  target.ClearPaths();
  for (const CutPath& each : paths) target.GetPathList().AddPathCopy(*each.path, PathCopy::ResetOriginals);
}

// Each shape has a layer of its own. What is written without a value of the object is the same in all such files.
void WriteLayer(const CZR_VyrnObject& object, const CZR_VyrnObject& outline, long id, FieldWriter& fields) {
  CZR_XmlWriter& writer = fields.GetWriter();
  const CZR_String& name = object.GetOwn(Attributes::Name);
  const CZR_Color& color = object.GetOwn(Attributes::FillColor);
  writer.WriteText("<layer");
  fields("id", id);
  fields("stype", "shape");
  fields("name", name);
  fields("color", Packed(color));
  writer.WriteText(R"( selected="false" visible="true" locked="true" expanded="false" >)")
      .WriteText("\n<objects>\n<shape");
  fields("id", id);
  fields("name", name);
  fields("library", object.GetOwn(Attributes::Library));
  fields("fill_type", "color");
  fields("fill_color", Packed(color));
  writer.WriteText(R"( cutdraw_type="cut" style="normal" selected="false" visible="true" locked="true" weld="false")");
  writer.WriteText(R"( perm_group="false" path_object="false" rotate_type="angle" >)").WriteText("\n");
  ZR_WriteMatrixElement("transform", {}, fields);
  ZR_WritePathList(outline, fields);
  writer.WriteText("</shape>\n</objects>\n</layer>\n");
}

std::string WritePlainPage(const CZR_VyrnPage& page, const Objects& objects) {
  CZR_XmlWriterMemory writer;
  writer.Open();
  FieldWriter fields(writer, Format::V2);
  writer.WriteText("<pages current=\"0\">\n<page id=\"1\"");
  fields("name", page.GetName());
  fields("color", Packed(page.GetColor()));
  writer.WriteText(" >\n<layers>\n");
  CZR_VyrnObjectShape outline;
  for (long id = 0; const CZR_VyrnObject* object : objects) {
    CopySeenOutline(*object, outline);
    if (!outline.GetPathList().GetPaths().empty()) WriteLayer(*object, outline, ++id, fields);
  }
  writer.WriteText("</layers>\n</page>\n</pages>\n");
  writer.Close();
  return writer.GetText();
}

Bytes Encipher(std::string_view text, const SealingKey& key) {
  CZR_BitStreamLittleEndian stream;
  stream.WriteBytes(text);
  stream.AppendRandomFiller(256);  // the reader takes only the first "d1" bytes
  return ZR_EncryptData(key, ZR_AsText(stream.GetByteVector()));
}

}  // namespace

// The page is a text of its own, which is enciphered and becomes a single attribute of the file ("d2"). Its key is made
// of numbers that stand elsewhere in the file. What is written as a plain text is the same in all such files.
WriteResult CZR_VyrnObjectExporterVyrn2::Export(const CZR_VyrnPage& page, const CZR_Path& path) {
  CZR_XmlWriter writer;
  if (const WriteResult opened = writer.Open(path); !opened) return opened;
  CZR_VyrnOutputPrep prep;
  const Objects objects = Prepare(page, prep);
  const HeaderNumbers numbers(objects.size(), page.GetName().size());
  const std::string plain = WritePlainPage(page, objects);
  const CZR_VyrnDocument& document = page.GetDocument();

  FieldWriter fields(writer, Format::V2);
  writer.WriteText("<zandrel version_major=\"2\" version_minor=\"44\">\n<vyrn2_data");
  fields("mat_w", document.GetMat().GetMatSize().x);
  fields("mat_h", document.GetMat().GetMatSize().y);
  ZR_WriteOrientationAndUnit(document, fields);
  fields("mat_f", numbers.f);
  fields("mat_c", numbers.c);
  writer.WriteText(" cut_machine=\"cricut\" tool_type=\"arrow\" >\n<page_data");
  fields("name", page.GetName());
  fields("i", numbers.i);
  fields("j", numbers.j);
  fields("x", numbers.x);
  fields("y", numbers.y);
  writer.WriteText(" />\n<layers_data");
  fields("d1", plain.size());
  fields("d2", Encipher(plain, numbers.MakeKey()));
  writer.WriteText(" />\n</vyrn2_data>\n</zandrel>\n");
  return writer.Close();
}
