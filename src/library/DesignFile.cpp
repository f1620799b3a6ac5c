#include "library/DesignFile.h"

#include "core/files/RelativePath.h"
#include "core/files/ZipArchive.h"
#include "core/text/Numbers.h"
#include "core/xml/XmlReader.h"
#include "core/xml/XmlWriter.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "formats/svg/VyrnObjectImporterSvg.h"
#include "project/ProjectFile.h"

namespace {

constexpr const char* kList = "design.xml";
// A small archive may unpack to any size, and the lists of a folder are read on all cores at once.
constexpr std::size_t kMostBytes = 256'000'000;  // of a member; and of all that are copied out together
constexpr std::size_t kMostOfList = 2'000'000;

struct KindRow {
  std::string_view name, ending;
};
constexpr KindRow kKinds[] = {{"cut", "vyrn"}, {"pattern", "vyrnpat"}, {"font", "vyrnfont"}, {"mat", "vyrnmat"}};

// A folder of its own for as long as it lives.
struct Scratch {
  Scratch() {
    static std::atomic<int> count = 0;
    folder.SetInTemporaryFolder(ZR_FormatText("design%d", ++count)).CreateFolder();
  }
  Scratch(const Scratch&) = delete;
  ~Scratch() { folder.DeleteFolder(true); }
  CZR_Path operator/(std::string_view name) const { return CZR_Path().SetInFolder(name, folder); }
  CZR_Path folder;
};

std::optional<Design> ReadDesign(CZR_XmlElement element) {
  const auto text = [](CZR_XmlElement of, std::string_view name) { return of.GetAttribute(name).GetText(); };
  const auto* const kind = std::ranges::find(kKinds, std::string_view(text(element, "kind")), &KindRow::name);
  if (kind == std::end(kKinds)) return {};
  Design design{.kind = Design::Kind(kind - kKinds),
                .id = std::max(ZR_StringToLong(text(element, "id")), 0L),
                .tags = {text(element, "title"), text(element, "artist"), text(element, "category"),
                         text(element, "description")},
                .preview = text(element, "preview")};
  for (const CZR_XmlElement child : element.GetChildren()) {
    if (child.GetName() == "kw") design.tags.AddKeyword(text(child, "val"));
    if (child.GetName() == "item") design.items.push_back({text(child, "name"), text(child, "member")});
    if (child.GetName() == "help") design.help.push_back(text(child, "member"));
  }
  return design.items.empty() ? std::nullopt : std::optional(std::move(design));
}

std::string WriteList(const Design& design) {
  CZR_XmlWriterMemory writer;
  writer.Open({.bXmlDeclaration = true});
  writer.WriteText("<designs>\n<design")
      .WriteAttribute("id", design.id)
      .WriteAttribute("kind", kKinds[design.kind].name)
      .WriteAttribute("title", design.tags.title)
      .WriteAttribute("artist", design.tags.artist)
      .WriteAttribute("category", design.tags.category)
      .WriteAttribute("description", design.tags.description)
      .WriteAttribute("preview", design.preview)
      .WriteText(">\n");
  for (const CZR_String& word : design.tags.keywords)
    writer.WriteText("<kw").WriteAttribute("val", word).WriteText("/>\n");
  for (const auto& [name, member] : design.items)
    writer.WriteText("<item").WriteAttribute("name", name).WriteAttribute("member", member).WriteText("/>\n");
  for (const CZR_String& page : design.help) writer.WriteText("<help").WriteAttribute("member", page).WriteText("/>\n");
  writer.WriteText("</design>\n</designs>\n");
  writer.Close();
  return writer.GetText();
}

// All objects on the first page of a project.
ObjectPtr ReadProject(const Bytes& bytes, std::string_view name) {
  const Scratch scratch;
  CZR_VyrnDocument document;
  const CZR_Path file = scratch / name;
  if (!file.WriteWholeFile(ZR_AsText(bytes)) || !CZR_VyrnVyrpReader().Read(file, document) || !document.GetPage(0))
    return nullptr;
  std::vector<ObjectPtr> objects;
  for (const ObjectPtr& object : document.GetPage(0)->GetRoot().GetChildren())
    objects.push_back(object->Duplicate(DuplicateFlags::Geometry));
  if (objects.size() < 2) return objects.empty() ? nullptr : std::move(objects.front());
  ObjectPtr folder = std::make_unique<CZR_VyrnObjectGroupFolder>();
  folder->AddChildren(std::move(objects));
  return folder;
}

// Takes its size from `bytesLeft`. None: it is larger.
std::optional<Bytes> ReadMember(const CZR_Path& file, std::string_view member, std::size_t& bytesLeft) {
  if (!ZR_IsPlainName(member)) return {};
  if (file.IsDirectory()) return CZR_Path().SetInFolder(member, file).ReadWholeFile();
  std::optional<Bytes> bytes = ZR_ReadArchiveMember(file, member, bytesLeft);
  if (bytes) bytesLeft -= bytes->size();
  return bytes;
}

bool CopyMember(const CZR_Path& file, std::string_view member, const CZR_Path& target, std::size_t& bytesLeft) {
  const std::optional<Bytes> bytes = ReadMember(file, member, bytesLeft);
  return bytes && target.WriteWholeFile(ZR_AsText(*bytes));
}

}  // namespace

std::string_view Design::GetEnding() const { return kKinds[kind].ending; }

std::optional<Bytes> ZR_ReadDesignMember(const CZR_Path& file, std::string_view member) {
  std::size_t bytesLeft = kMostBytes;
  return ReadMember(file, member, bytesLeft);
}

std::vector<Design> ZR_ReadDesigns(const CZR_Path& file) {
  std::size_t bytesLeft = kMostOfList;
  const std::optional<Bytes> list = ReadMember(file, kList, bytesLeft);
  CZR_XmlReader reader;
  if (!list || !reader.ParseMemory(ZR_AsText(*list))) return {};
  std::vector<Design> designs;
  for (const CZR_XmlElement element : reader.GetRootElement().GetChildren()) {
    std::optional<Design> design = element.GetName() == "design" ? ReadDesign(element) : std::nullopt;
    if (!design) continue;
    if (design->tags.title.empty()) design->tags.title = file.GetStem();
    designs.push_back(std::move(*design));
  }
  return designs;
}

ObjectPtr ZR_ReadDesignObject(const CZR_Path& file, const Design::Item& item) {
  const std::optional<Bytes> bytes = ZR_ReadDesignMember(file, item.member);
  if (!bytes) return nullptr;
  if (CZR_Path(item.member).GetExtension().starts_with("vyrp")) return ReadProject(*bytes, item.member);
  return CZR_VyrnObjectImporterSvg().ImportData(ZR_AsText(*bytes), ImportFlags::Dpi96);
}

bool ZR_ExtractDesignHelp(const CZR_Path& file, const Design& design, const CZR_Path& folder) {
  std::size_t bytesLeft = kMostBytes;
  return std::ranges::all_of(design.help, [&](const CZR_String& page) {
    return CopyMember(file, page, CZR_Path().SetInFolder(page, folder), bytesLeft);
  });
}

bool ZR_ExtractDesignFonts(const CZR_Path& file) {
  int count = 0;
  std::size_t bytesLeft = kMostBytes;
  for (const Design& design : ZR_ReadDesigns(file)) {
    if (design.kind != Design::Font) continue;
    for (const Design::Item& item : design.items) {
      const CZR_String ending = CZR_Path(item.member).GetExtension();
      if (ending != "ttf" && ending != "otf" && ending != "opf") return false;
      const CZR_String name = file.GetStem() + (count++ ? ZR_FormatText(" %d.", count) : ".") + ending;
      if (!CopyMember(file, item.member, CZR_Path(file).ReplaceFilename(name), bytesLeft)) return false;
    }
  }
  return true;
}

WriteResult ZR_WriteDesignFile(const CZR_Path& file, const Design& design, const DesignMembers& members) {
  const Scratch scratch;
  CZR_PathList files{scratch / kList};
  WriteResult result = ZR_WriteFile(files.front(), WriteList(design));
  for (const auto& [name, bytes] : members)
    if (result) result = ZR_WriteFile(files.emplace_back(scratch / name), ZR_AsText(bytes));
  return result ? ZR_ZipFiles(files, file) : result;
}

WriteResult ZR_WriteDesignTags(const CZR_Path& file, const Tags& tags) {
  std::vector<Design> designs = ZR_ReadDesigns(file);
  if (designs.size() != 1) return kTakesNoTags;
  DesignMembers members;
  std::size_t bytesLeft = kMostBytes;
  for (const CZR_String& name : ZR_ListArchive(file)) {
    std::optional<Bytes> bytes = ReadMember(file, name, bytesLeft);
    if (!bytes) return kTakesNoTags;
    if (name != kList) members[name] = std::move(*bytes);
  }
  designs.front().tags = tags;
  return ZR_WriteDesignFile(file, designs.front(), members);
}

std::optional<Bytes> ZR_EncodeDesignObject(const CZR_VyrnObject& object) {
  const Scratch scratch;
  CZR_VyrnDocument document;
  document.InitDefaults();
  document.AddPage(std::make_unique<CZR_VyrnPage>(document)).AddObject(object.Duplicate(DuplicateFlags::Geometry));
  const CZR_Path file = scratch / kObjectMember;
  if (!CZR_VyrnVyrpWriter().Write(file, document, WriteFlags::NoNotes | WriteFlags::NoPreview)) return {};
  return file.ReadWholeFile();
}
