#include "project/elements/PatternElement.h"

#include "core/crypto/Digest.h"
#include "document/objects/VyrnObject.h"
#include "generators/VyrnPatternFill.h"
#include "project/elements/ImageElement.h"

namespace {

constexpr std::string_view kSourceKinds[] = {"library", "file", "vyrnpat"};
constexpr std::string_view kOffsetKinds[] = {"none", "row", "column"};

template <class Fields, class Layout>
void LayoutFields(Fields& fields, Layout& layout) {
  if (Fields::kReads || fields.Has(kFrom6) || layout.pan != Point{}) {  // programs that do not know it pass over it
    fields("pan_x", layout.pan.x);
    fields("pan_y", layout.pan.y);
  }
  fields("origin_x", layout.origin.x);
  fields("origin_y", layout.origin.y);
  fields("width", layout.size.x);
  fields("height", layout.size.y);
  if constexpr (Fields::kReads) {
    const CZR_String kind = fields.Find("offset_type").GetText();  // this word has always been read in capitals, too
    for (int i = 0; i < int(std::size(kOffsetKinds)); ++i)
      if (ZR_IsEqualNoCase(kind, kOffsetKinds[i])) layout.offsetKind = PatternOffset(i);
  } else {
    fields("offset_type", layout.offsetKind, Words(kOffsetKinds));
  }
  fields("offset", layout.offset);
  fields("rotate", layout.rotation);
  fields("skew", layout.skew);
  fields("transform_sync", layout.transformSync);
  fields("mirror_h", layout.mirrorH);
  fields("mirror_v", layout.mirrorV);
}

// A picture's id is made from its data. Other programs name their working copies after the ids, so different pictures
// must have different ones.
void WriteData(const Picture& picture, const CZR_VyrnObject& object, FieldWriter& fields) {
  const std::optional<Bytes> kept = picture.ReadBytes();
  if (!kept) throw PictureIsLost{object.GetName().value};
  const Bytes& bytes = *kept;
  const std::size_t hash = std::hash<std::string_view>()(ZR_AsText(bytes));
  fields("img_w", picture.GetWidth());
  fields("img_h", picture.GetHeight());
  fields("img_dpix", picture.GetResolution().x);
  fields("img_dpiy", picture.GetResolution().y);
  fields("img_data_id", hash % 999999 + 1);  // from 1 to 999999
  fields("img_data_id2", (hash >> 32) % 999999 + 1);
  fields("img_th_w", picture.GetWidth());
  fields("img_th_h", picture.GetHeight());
  fields("img_data_type", picture.IsJpeg() ? "jpg" : "png");
  fields("img_data_sz", bytes.size());
  fields("img_data", bytes);
}

// The files that an element names are only ever read.
PicturePtr ReadPicture(FieldReader& fields, CZR_VyrnVyrpState& state) {
  if (fields.IsExact()) return Picture::FromWorkingFile(fields.Find("img_src_tmp").GetPath());
  const CZR_String text = fields.Find("img_data").GetText();
  PicturePtr picture = fields.Find("img_src") ? ZR_ReadBarePixels(fields) : state.SharePicture(ZR_Sha256Hex(text), [&] {
    return Picture::FromBytes(ZR_Base64Decode(text));
  });
  for (const std::string_view name : {"img_src_tmp", "img_srci", "img_src2", "img_src"}) {
    if (!picture) picture = state.ReadPicture(fields.Find(name).GetPath());
  }
  return picture;
}

}  // namespace

void ZR_WritePatternFill(const CZR_VyrnObject& object, FieldWriter& fields) {
  const CZR_VyrnPatternFill* const pattern = CZR_VyrnPatternFill::Of(object);
  if (!pattern) return;
  fields.GetWriter().WriteText("<pattern_fill");
  fields("img_src2", pattern->GetSource().file);
  if (fields.IsExact()) fields("img_src_tmp", pattern->GetPicture()->GetFile());
  fields("src_type", pattern->GetSource().kind, Words(kSourceKinds));
  LayoutFields(fields, pattern->GetLayout());
  if (!fields.IsExact()) WriteData(*pattern->GetPicture(), object, fields);
  fields.GetWriter().WriteText(" />\n");
}

bool ZR_ReadPatternFill(CZR_VyrnObject& object, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  FieldReader fields(element, state.format);
  CZR_VyrnPatternFill::Source source{};
  fields(fields.Find("img_src") ? "img_src" : "img_src2", source.file);
  fields("src_type", source.kind, Words(kSourceKinds));
  PatternLayout layout;
  LayoutFields(fields, layout);
  const PatternPtr pattern = CZR_VyrnPatternFill::FromPicture(ReadPicture(fields, state), layout, source);
  object.SetOwn(Attributes::PatternFill, pattern);
  return pattern || fields.IsExact();  // a step of undo is worth more than a lost picture
}
