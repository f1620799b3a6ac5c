/*
 * Builds library entries from files, pictures and folders, and turns an entry back into objects,
 * pictures, thumbnails and help pages on request. FromFile picks a reader by the file's ending;
 * the reader sets the kind and tags, and may turn the entry into a folder of bundle members. An
 * entry keeps a description of the design, not its drawing, so later calls open its path again
 * unless a picture is held in m_picture. The folder key and the index type tie an entry to its
 * rows in the databases.
 */
#include "library/VyrnFileEntry.h"

#include <sys/stat.h>

#include "core/FileTypes.h"
#include "core/text/Ascii.h"
#include "core/time/Date.h"
#include "document/VyrnProjectHelp.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "formats/base/Formats.h"
#include "library/FileTags.h"
#include "project/ProjectFile.h"
#include "raster/codecs/ImageFormats.h"

namespace {

using Entry = CZR_VyrnFileEntry;

// In the order of EntryKind. Where `listed` is empty, the list shows the file's ending.
struct KindRow {
  std::string_view listed, indexed;
};
constexpr KindRow kKinds[] = {{"", "bin"},
                              {"", "svg"},
                              {"", "vyrp"},
                              {"vyrn", "vyrn"},
                              {"", "vyrnpat"},
                              {"pattern", "vyrnpat"},
                              {"vyrnmat", "vyrnmat"},
                              {"", "vyrnfont"}};
// Indexed by the number of a design's kind, so the order must follow that of the kinds in Design.
constexpr EntryKind kKindOfDesign[] = {EntryKind::Design, EntryKind::Pattern, EntryKind::Font, EntryKind::Mat};
// In the databases the keys stand for folders below the program's resource folder. Rows written
// under a key are no longer found if the key changes here.
constexpr std::pair<std::string_view, std::string_view> kKeys[] = {
    {"<lib>", "Library"}, {"<pat>", "Patterns"}, {"<mat>", "Mats"}};

bool ReadSvg(Entry& entry) {
  const std::optional<Tags> tags = ZR_ReadSvgTags(entry.path);
  if (!tags) return false;
  entry.kind = EntryKind::Svg;
  entry.design.tags = *tags;
  if (tags->title.empty()) entry.design.tags.title = entry.path.GetStem();
  return true;
}

bool ReadProject(Entry& entry) {
  const std::optional<ProjectNotes> notes = ZR_ReadProjectTags(entry.path);
  if (!notes) return false;
  entry.kind = EntryKind::Project;
  // This replaces the design as a whole, so a title taken from the file's name has to be set after
  // it.
  entry.design = {.id = notes->id, .tags = notes->tags};
  entry.hasInstructions = notes->hasHelp;
  if (notes->tags.title.empty()) entry.design.tags.title = entry.path.GetFilename();
  return true;
}

bool ReadDesignFile(Entry& entry) {
  std::vector<Design> designs = ZR_ReadDesigns(entry.path);
  // Kind and help are read before the design is moved into the entry, since nothing can be relied
  // on in a design that has been moved from.
  const auto take = [](Entry& into, Design& design) {
    into.kind = kKindOfDesign[design.kind];
    into.hasInstructions = !design.help.empty();
    into.design = std::move(design);
  };
  if (designs.empty()) return false;
  if (designs.size() == 1) {
    take(entry, designs.front());
    return true;
  }
  // The copy is made before any member is added: it hands on path, date and isBuiltIn, while a
  // copy taken within the loop would also carry the members before it. A bundle of three gives
  // three entries with one path and empty `files`.
  const Entry blank = entry;
  for (Design& design : designs) {
    Entry& member = *entry.files.emplace_back(std::make_shared<Entry>(blank));
    member.isMember = true;
    take(member, design);
  }
  entry.folderKind = FolderKind::Bundle;
  entry.design.tags.title = entry.path.GetStem();
  return true;
}

std::optional<CZR_Image> ReadPreview(const Entry& entry) {
  if (entry.kind == EntryKind::Project) {
    CZR_ImagePng image;
    return CZR_VyrnVyrp::ReadPreview(entry.path, image) ? std::optional<CZR_Image>(std::move(image)) : std::nullopt;
  }
  // A pattern without a preview shows its first item, the picture itself, and then the size limit
  // is not asked. This needs the pattern to have at least one item.
  const bool isItsOwn = entry.kind == EntryKind::Pattern && entry.design.preview.empty();
  const auto bytes = ZR_ReadDesignMember(entry.path, isItsOwn ? entry.design.items[0].member : entry.design.preview);
  if (!bytes || (!isItsOwn && ZR_IsTooLargeForPreview(*bytes))) return std::nullopt;
  return ZR_DecodeImage(*bytes);
}

// Scales the box to fit into the rectangle, and centres it there.
CZR_Matrix Fit(const CZR_DoubleRect& box, const CZR_DoubleRect& rect) {
  // The smaller ratio lets both sides fit: a box of 200 by 100 in a square of 100 gives min(0.5,
  // 1) = 0.5. The lower bound of 1e-3 keeps a straight line, which has no width or no height, from
  // causing a division by zero.
  const double scale =
      std::min(rect.Width() / std::max(box.Width(), 1e-3), rect.Height() / std::max(box.Height(), 1e-3));
  const Point shift = rect.Center() - box.Center() * scale;
  return CZR_Matrix::Affine(scale, 0, 0, scale, shift.x, shift.y);
}

}  // namespace

EntryPtr Entry::FromFile(const CZR_Path& file) {
  struct stat status {};
  if (stat(file.GetPath().c_str(), &status) != 0 || !(S_ISREG(status.st_mode) || S_ISDIR(status.st_mode)))
    return nullptr;
  CZR_Date day;
  day.FromTimeT(status.st_mtime);
  const auto entry = std::make_shared<Entry>();
  // These fields must be set before the reader runs: it opens entry.path, and ReadDesignFile
  // copies them into the members of a bundle.
  entry->path = file;
  entry->date = ZR_FormatText("%04d-%02d-%02d", day.year, day.month, day.day);
  entry->isBuiltIn = S_ISDIR(status.st_mode);  // the program's own designs are folders, all others are files
  const CZR_String ending = ZR_Lower(file.GetExtension());
  const FileType* const type = ZR_FindFileType(ending);
  // Whatever is neither SVG nor a project goes to the design reader, even an unknown ending, for
  // which `type` is null.
  const auto read = ending == "svg" || ending == "svgz"       ? ReadSvg
                    : type && type->kind == FileKind::Project ? ReadProject
                                                              : ReadDesignFile;
  return read(*entry) ? entry : nullptr;
}

EntryPtr Entry::FromPicture(PicturePtr picture, const CZR_Path& source) {
  const auto entry = std::make_shared<Entry>();
  entry->kind = EntryKind::PatternImage;
  entry->path = source;
  entry->design.tags.title = source.GetFilename();
  entry->m_picture = std::move(picture);
  return entry;
}

EntryPtr Entry::MakeFolder(FolderKind kind, const CZR_Path& path, std::string_view title) {
  const auto folder = std::make_shared<Entry>();
  folder->folderKind = kind;
  folder->path = path;
  folder->design.tags.title = title.empty() ? path.GetFilename() : CZR_String(title);
  return folder;
}

CZR_String Entry::GetTypeText() const {
  const std::string_view text = kKinds[int(kind)].listed;
  return text.empty() ? ZR_Lower(path.GetExtension()) : CZR_String(text);
}

// The index looks up newer and older designs apart, so the ending decides between two types. The
// names must agree with kTypes in the index.
std::string_view Entry::GetIndexType() const {
  return kind == EntryKind::Design && ZR_Lower(path.GetExtension()) == "vyrn2" ? "vyrn2" : kKinds[int(kind)].indexed;
}

CZR_String Entry::GetFolderKey() const {
  const CZR_Path folder = path.GetFolder();
  for (const auto& row : kKeys) {
    if (isBuiltIn && folder == ZR_GetFolderOfKey(row.first)) return CZR_String(row.first);
  }
  return folder.GetPath();
}

CZR_Path ZR_GetFolderOfKey(std::string_view key) {
  for (const auto& [folderKey, name] : kKeys) {
    if (folderKey == key) return CZR_Path().SetInFolder(name, CZR_Path().SetToResourceFolder());
  }
  return CZR_Path(key);
}

// An SVG file fills the report and ignores `item`; a design file or mat picks the item and leaves
// the report as it was. Other kinds, and an item past the end, give null.
ObjectPtr Entry::MakeObject(std::size_t item, ImportReport* report) const {
  if (kind == EntryKind::Svg) {
    const auto importer = ZR_Importers().at("svg").make();
    ObjectPtr object = importer->Import(path, ImportFlags::None);
    if (report) *report = importer->m_report;
    return object;
  }
  if ((kind != EntryKind::Design && kind != EntryKind::Mat) || item >= design.items.size()) return nullptr;
  ObjectPtr object = ZR_ReadDesignObject(path, design.items[item]);
  // A single figure needs no folder around it.
  if (object && object->GetKind() == ObjectKind::Folder && object->GetChildren().size() == 1)
    object = object->RemoveChild(*object->GetChild(0));
  if (object) object->SetName(GetTitle());
  return object;
}

PicturePtr Entry::MakePicture() const {
  if (kind != EntryKind::Pattern) return m_picture;
  std::optional<Bytes> bytes = ZR_ReadDesignMember(path, design.items.front().member);
  return bytes ? Picture::FromBytes(std::move(*bytes)) : nullptr;
}

// Tries the picture in memory first, then the stored preview, and makes the whole object only if
// both are missing. If that fails too, nothing is drawn.
void Entry::DrawThumbnail(CZR_DrawContext& context, const CZR_Rect& rect) const {
  if (m_picture)
    m_picture->Paint(context, Fit(CZR_Rect{0, 0, m_picture->GetWidth(), m_picture->GetHeight()}, rect));
  else if (const std::optional<CZR_Image> preview = ReadPreview(*this))
    ZR_DrawFittedImage(*preview, context, rect);
  else if (const ObjectPtr object = MakeObject())
    ZR_DrawDesign(*object, context, rect);
}

// Slow are drawings, which must be imported, and pictures that did not come with the program: they may be huge.
Painter Entry::GetSlowThumbnail() const {
  const bool hasForeignPicture = !isBuiltIn && !m_picture && (kind == EntryKind::Project || !design.items.empty());
  // The painter owns a copy of the entry, because this one may be gone when it runs.
  if (hasForeignPicture)
    return [entry = std::make_shared<Entry>(*this)](auto& context, auto& rect) { entry->DrawThumbnail(context, rect); };
  if (kind != EntryKind::Svg) return {};
  // std::function can hold only what can be copied, hence the shared pointer to the importer.
  return [importer = std::shared_ptr(ZR_Importers().at("svg").make()), file = path](auto& context, auto& rect) {
    if (const ObjectPtr object = importer->Import(file, ImportFlags::Preview)) ZR_DrawDesign(*object, context, rect);
  };
}

bool Entry::ExtractInstructions(const CZR_Path& folder) const {
  CZR_VyrnProjectHelp help{.title = GetTitle()};
  return hasInstructions && (kind == EntryKind::Project ? CZR_VyrnVyrp::ReadProjectHelp(path, folder, help)
                                                        : ZR_ExtractDesignHelp(path, design, folder));
}

WriteResult Entry::WriteMetadata(const Tags& tags) {
  const auto write = kind == EntryKind::Svg       ? ZR_WriteSvgTags
                     : kind == EntryKind::Project ? ZR_WriteProjectTags
                                                  : ZR_WriteDesignTags;
  // The entry takes the tags after the file has them, so the two still agree when writing fails.
  // The index is not touched here; the manager's SetTags does that.
  const WriteResult result = CanTag() ? write(path, tags) : kTakesNoTags;
  if (result) design.tags = tags;
  return result;
}

void ZR_DrawDesign(const CZR_VyrnObject& object, CZR_DrawContext& context, const CZR_Rect& rect) {
  const CZR_Matrix fit = Fit(ZR_GetPaintedBox(object), rect);
  const double before = context.GetScale();
  context.Save();
  context.Transform(fit);
  // Fit scales both directions alike, so one number describes it. At a scale of 0.5 the line width
  // is set to 2, which is 1 again after the transformation.
  context.SetScale(fit.m[0][0]);
  context.SetLineWidth(1 / fit.m[0][0]);
  // Outlines are drawn first, so that a white figure can be seen; a coloured one covers those inside it. A picture
  // would get a frame by them.
  bool hasPicture = false;
  object.Walk([&hasPicture](const CZR_VyrnObject& part) { hasPicture |= part.GetKind() == ObjectKind::Image; });
  constexpr DrawFlags kDrawn = DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members | DrawFlags::Hairline;
  if (!hasPicture) ZR_DrawTree(object, context, kDrawn | DrawFlags::OutlineAll);
  ZR_DrawTree(object, context, kDrawn);
  context.SetScale(before);
  context.Restore();
}

void ZR_DrawFittedImage(const CZR_Image& image, CZR_DrawContext& context, const CZR_Rect& rect) {
  const CZR_DoubleRect box = image.GetRect();
  const CZR_Matrix fit = Fit(box, rect);
  // Two opposite corners are enough, as the matrix does not turn. An image of 200 by 100 in a
  // square of 100 goes from (0, 25) to (100, 75).
  const Point from = fit.TransformPoint({}), to = fit.TransformPoint({box.right, box.bottom});
  context.DrawImage(image, {from.x, from.y, to.x, to.y});
}
