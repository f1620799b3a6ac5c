/*
 * Turns files that the user picks into designs ready to be written to the library. FromFile reads
 * the source into members and a preview, ZR_TellTitlesApart makes the titles short and distinct,
 * ZR_CheckImportList finds what still hinders the import, and Export writes the design file.
 * Titles are compared by the file names they lead to, since two designs with one name would share
 * a target.
 */
#include "library/ImportList.h"

#include "draw/DrawContext.h"
#include "formats/base/Formats.h"
#include "library/VyrnMyLibraryManager.h"
#include "raster/codecs/ImageFormats.h"
#include "text/FontSample.h"

namespace {

using Item = CZR_VyrnPublishItem;
constexpr long kSide = 256;  // of previews
constexpr const char* kPreviewMember = "preview.png";
constexpr std::size_t kLongestTitle = 30;  // letters

// Makes the item a design of that kind, with one member. False: there are no bytes for it.
bool Take(Item& item, Design::Kind kind, const CZR_String& member, std::optional<Bytes> bytes) {
  if (!bytes) return false;
  item.design.kind = kind;
  item.design.items = {{.member = member}};
  item.members[member] = std::move(*bytes);
  return true;
}

CZR_Image DrawPreview(const std::function<void(CZR_DrawContext&)>& draw) {
  CZR_DrawContext context;
  context.CreateSurface(kSide, kSide, SurfaceKind::Rgb);
  context.FillAll(0xFFFFFF);
  draw(context);
  return context.CreateImage();
}

// A page above 0 imports just that page, 0 leaves the choice to Import. The note is made after the
// import, from the report that the importer has gathered by then.
bool ReadDrawing(Item& item, CZR_VyrnProgress* progress, long page) {
  const Importer* const row = ZR_FindImporter(item.source);
  if (!row) return false;
  const std::unique_ptr<CZR_VyrnObjectImporter> importer = row->make();
  importer->m_progress = progress;
  const ObjectPtr object = page > 0 ? importer->ImportPage(item.source, page, ImportFlags::None)
                                    : importer->Import(item.source, ImportFlags::None);
  if (!object) return false;
  item.note = ZR_DescribeImport(item.source, importer->m_report);
  item.preview = DrawPreview([&](CZR_DrawContext& context) {
    ZR_DrawDesign(*object, context, {2, 2, kSide - 2, kSide - 2});
  });
  return Take(item, Design::Cut, kObjectMember, ZR_EncodeDesignObject(*object));
}

bool ReadFont(Item& item) {
  CZR_VyrnFontRef font;
  if (!font.SetFontFile(item.source)) return false;
  item.preview = DrawPreview([&](CZR_DrawContext& context) {
    // The sample fills the middle third of the preview, from 85 to 170 of 256.
    ZR_DrawFontSample(context, font, {4, kSide / 3, kSide - 4, kSide * 2 / 3}, CZR_Color());
  });
  return Take(item, Design::Font, "font.ttf", item.source.ReadWholeFile());
}

// Decoding shows whether the file is a picture at all. The design gets the original bytes, so the
// member keeps the source's extension.
bool ReadPicture(Item& item) {
  std::optional<Bytes> bytes = item.source.ReadWholeFile();
  const std::optional<CZR_Image> image = bytes ? ZR_DecodeImage(*bytes) : std::nullopt;
  if (!image) return false;
  item.preview = image->ResizedCopy(kSide, kSide, true);
  return Take(item, Design::Pattern, "picture." + item.source.GetExtension(), std::move(bytes));
}

// Counts UTF-8 characters, not bytes. Bytes of the form 10xxxxxx continue a character and pass
// without being counted, so none is cut in half: "éa" cut to one letter keeps both bytes of "é".
CZR_String Shortened(const CZR_String& title, std::size_t letters) {
  const auto begins = [](char byte) { return (byte & 0xC0) != 0x80; };
  auto end = title.begin();
  while (end != title.end() && (!begins(*end) || letters-- > 0)) ++end;
  return CZR_String(std::string(title.begin(), end));
}

// The design's file name in small letters: two designs must not have the same.
CZR_String NameOf(const Item& item) {
  // Taken from the file name, so that titles such as "a/b" and "a_b", which give the same file,
  // count as equal. Without the ending, equal titles of different kinds do so too.
  CZR_String name = CZR_Path(item.GetFileName()).GetStem();
  name.MakeLower();
  return name;
}

}  // namespace

std::optional<Item> Item::FromFile(const CZR_Path& file, CZR_VyrnProgress* progress, long page) {
  Item item{.source = file, .design = {.tags = {.title = file.GetStem()}, .preview = kPreviewMember}};
  const bool isFont = ZR_IsEqualNoCase(file.GetExtension(), "ttf");
  // A picture is tried before a drawing; ReadPicture leaves the item unchanged if it fails. The
  // page matters only to drawings.
  if (!(isFont ? ReadFont(item) : ReadPicture(item) || ReadDrawing(item, progress, page))) return {};
  item.members[kPreviewMember] = item.preview.EncodePng().value_or(Bytes());
  return item;
}

long Item::CountPages(const CZR_Path& file) {
  const Importer* const row = ZR_FindImporter(file);
  // At least 1 even if the importer counts none, so a loop over the pages runs once and FromFile
  // can report the failure.
  return row ? std::max(1L, row->make()->GetPageCount(file)) : 1;
}

CZR_String Item::GetFileName() const {
  CZR_String name = design.tags.title + "." + std::string(design.GetEnding());
  // A slash in the title would otherwise name a folder.
  std::ranges::replace(name, '/', '_');
  std::ranges::replace(name, '\\', '_');
  if (name.starts_with('.')) name.front() = '_';  // or it would be hidden
  return name;
}

CZR_Path Item::GetTarget() const {
  const CZR_String name = GetFileName();
  // The name alone selects the library, so the ending of each kind must belong to one.
  return CZR_Path().SetInFolder(name, ZR_Library(*ZR_FindLibraryFor(CZR_Path(name))).GetOwnFolder());
}

WriteResult Item::Export(const CZR_Path& file, std::string_view artist) const {
  // Keywords are added to a copy, so a second export does not double them.
  Design whole = design;
  whole.tags.artist = CZR_String(artist);
  for (const CZR_String& keyword : keywords) whole.tags.AddKeyword(keyword);
  return ZR_WriteDesignFile(file, whole, members);
}

// Items before `first` keep their titles, but their names are collected so that the later ones
// avoid them.
void ZR_TellTitlesApart(ImportList& items, std::size_t first) {
  std::set<CZR_String> names;
  for (std::size_t i = 0; i < items.size(); ++i) {
    CZR_String& title = items[i].design.tags.title;
    if (i >= first) {
      const CZR_String whole = title;
      title = Shortened(whole, kLongestTitle);
      for (int n = 2; names.contains(NameOf(items[i])); ++n) {
        const std::string number = " " + std::to_string(n);
        // Cut from the whole title each time, so numbers do not pile up: three files "Rose" become
        // "Rose", "Rose 2" and "Rose 3". For " 2" 28 letters are left, which keeps the total
        // within 30.
        title = Shortened(whole, kLongestTitle - number.size()) + number;
      }
    }
    names.insert(NameOf(items[i]));
  }
}

ImportCheck ZR_CheckImportList(const ImportList& items) {
  if (items.empty()) return {ImportFault::NoItems};
  std::set<CZR_String> names;
  for (std::size_t i = 0; i < items.size(); ++i) {
    const Tags& tags = items[i].design.tags;
    if (tags.title.empty()) return {ImportFault::NoTitle, i};
    if (Shortened(tags.title, kLongestTitle) != tags.title) return {ImportFault::LongTitle, i};
    if (tags.category.empty()) return {ImportFault::NoCategory, i};
    // Of two equal names the later item is reported.
    if (!names.insert(NameOf(items[i])).second) return {ImportFault::SameTitles, i};
  }
  return {};
}
