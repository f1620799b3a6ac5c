/*
 * Reads tags from SVG files and projects, and writes them by splicing one element into the file's
 * text instead of writing a parsed document back. For writing, ReadText unpacks the file, Search
 * finds byte offsets in the text, ReplaceElement exchanges or inserts the element there, and
 * WriteText packs the result again if it was packed. SVG tags are read through the same Search,
 * project tags through CZR_XmlReaderSAX.
 */
#include "library/FileTags.h"

#include <expat.h>
#include <utf8.h>
#include <zlib.h>

#include <memory>
#include <numeric>

#include "core/files/AtomicFile.h"
#include "core/text/Numbers.h"
#include "core/text/Unicode.h"
#include "core/xml/XmlReaderSAX.h"
#include "project/ProjectFile.h"

namespace {

using Pairs = std::vector<std::pair<std::string, std::string>>;

struct FileText {
  std::string text{};
  // Lets WriteText give the file back in the form it had.
  bool wasPacked = false;
};

// zlib passes a file that is not gzip through unchanged, so one loop serves both forms. None if
// the file cannot be opened, is damaged or exceeds the limit.
std::optional<FileText> ReadText(const CZR_Path& path) {
  // A small file may unpack to any size, and a whole folder of them is read to list it.
  constexpr std::size_t kAlways = 4 << 20, kMostGrowth = 50, kMostBytes = 256 << 20;
  const std::unique_ptr<gzFile_s, decltype(&gzclose)> file(gzopen(path.GetPath().c_str(), "rb"), gzclose);
  if (!file) return {};
  FileText read;
  char part[1 << 16];
  int length = 0, error = Z_OK;
  // The limit grows with the packed bytes used so far: after 100 KiB it is 4096 + 5000 = 9096 KiB.
  // For a plain file only kMostBytes matters, as its text is no longer than what was read.
  const auto limit = [&] { return std::min(kAlways + std::size_t(gzoffset(file.get())) * kMostGrowth, kMostBytes); };
  while ((length = gzread(file.get(), part, sizeof part)) > 0 && read.text.size() < limit())
    read.text.append(part, std::size_t(length));
  // A gzip file that breaks off does not make gzread return -1; it shows only as an error here. If
  // the limit ended the loop, length is still above 0, and the text is refused as well.
  gzerror(file.get(), &error);
  read.wasPacked = !gzdirect(file.get());
  return length == 0 && error == Z_OK ? std::optional(std::move(read)) : std::nullopt;
}

WriteResult WriteText(const CZR_Path& path, const FileText& file) {
  if (!file.wasPacked) return ZR_WriteFile(path, file.text);
  constexpr int kAsGzip = MAX_WBITS + 16, kUsualMemory = 8;
  z_stream stream{};
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kAsGzip, kUsualMemory, Z_DEFAULT_STRATEGY) != Z_OK)
    return WriteResult::kNotMade;
  // deflateBound gives room for the worst case, so a single call with Z_FINISH can do all the
  // work. Any result but Z_STREAM_END is therefore a failure, and the file is not touched.
  Bytes packed(deflateBound(&stream, file.text.size()));
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(file.text.data()));
  stream.avail_in = uInt(file.text.size());
  stream.next_out = packed.data();
  stream.avail_out = uInt(packed.size());
  const bool isWhole = deflate(&stream, Z_FINISH) == Z_STREAM_END;
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return isWhole ? ZR_WriteFile(path, ZR_AsText(packed)) : WriteResult::kNotMade;
}

// The first child of that name, of the first element named `parent`; without such a name, of the root.
struct Place {
  std::string_view parent, name;
  bool isFirst;  // a new element becomes the parent's first child; false: its last one
};
// The last value matters only if the element is new; one that exists is replaced where it stands.
constexpr Place kSvgTags{{}, "vyrn_meta", false}, kProjectNotes{"zandrel", "project_notes", true};

// Finds where the element of a Place stands in a text.
class Search {
 public:
  // The whole search runs in the constructor, and the public fields hold its result. With
  // onlyParent it stops after the parent's start tag, which expat reports as an error:
  // isWellFormed is then false, though `parent` and `inside` are valid.
  Search(std::string_view text, const Place& place, bool onlyParent) : m_place(place), m_onlyParent(onlyParent) {
    if (!m_parser) return;
    XML_SetUserData(m_parser.get(), this);
    XML_UseForeignDTD(m_parser.get(), XML_TRUE);  // entities that nobody has declared are then no fault
    // In an encoding that expat does not know, each byte counts as a character: names of elements are ASCII in all.
    XML_SetUnknownEncodingHandler(
        m_parser.get(),
        [](void*, const XML_Char*, XML_Encoding* encoding) -> int {
          std::iota(std::begin(encoding->map), std::end(encoding->map), 0);
          return XML_STATUS_OK;
        },
        nullptr);
    XML_SetElementHandler(
        m_parser.get(),
        [](void* self, const char* element, const char** pairs) { static_cast<Search*>(self)->Start(element, pairs); },
        [](void* self, const char*) { static_cast<Search*>(self)->End(); });
    // The text is handed over in one piece, so expat's byte indexes are offsets into it.
    isWellFormed = XML_Parse(m_parser.get(), text.data(), int(text.size()), XML_TRUE) == XML_STATUS_OK;
  }

  bool isWellFormed = false;
  std::string parent;
  // Offsets count bytes. 0 can mean "not found" because a start tag lies before each of these
  // places.
  std::size_t inside = 0, parentEnd = 0;  // after the parent's start tag; before its end tag
  std::size_t from = 0, to = 0;           // the child's place in the text; 0: there is none
  Pairs attributes;
  std::vector<std::string> keywords;  // the values of <keywords><kw val="…"/></keywords> in it

 private:
  std::size_t Here() const { return std::size_t(XML_GetCurrentByteIndex(m_parser.get())); }
  std::size_t After() const { return Here() + std::size_t(XML_GetCurrentByteCount(m_parser.get())); }

  void Start(std::string_view element, const char** pairs) {
    const bool mayBeParent = !inside && (m_place.parent.empty() || element == m_place.parent);  // the first one is
    // Depth is counted from the parent, not from the root, so elements outside it must not change
    // it. In an SVG file svg is 1, vyrn_meta 2, keywords 3 and kw 4.
    if (m_depth == 0 && !mayBeParent) return;
    if (++m_depth == 1) {
      parent = element;
      inside = After();
      if (m_onlyParent) XML_StopParser(m_parser.get(), XML_FALSE);
    } else if (m_depth == 2 && !from && element == m_place.name) {
      from = Here();
      for (; *pairs; pairs += 2) attributes.emplace_back(pairs[0], pairs[1]);
    } else if (m_depth == 4 && from && !to && element == "kw") {
      AddKeyword(pairs);
    }
  }

  void AddKeyword(const char** pairs) {
    for (; *pairs; pairs += 2) {
      if (std::string_view(pairs[0]) == "val") keywords.push_back(pairs[1]);
    }
  }

  void End() {
    // m_depth is still that of the element being closed, so this must come before the decrement
    // below. For an empty element such as <a/>, expat reports the end behind the tag with a length
    // of 0, and After() is right for both forms.
    if (m_depth == 2 && from && !to) to = After();
    if (m_depth > 0 && --m_depth == 0) parentEnd = Here();
  }

  const std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> m_parser{XML_ParserCreate(nullptr),
                                                                              XML_ParserFree};
  const Place m_place;
  const bool m_onlyParent;
  int m_depth = 0;  // 1: in the parent; 2: in one of its children; 4: in a keyword of that
};

// Attributes as XML in plain ASCII, which suits whatever encoding the file declares.
std::string Write(const Pairs& attributes) {
  std::string text;
  for (const auto& [name, value] : attributes) {
    text += " " + name + "=\"";
    // The unchecked decoder below relies on valid UTF-8.
    const CZR_String valid = ZR_ValidUtf8(value);
    for (auto at = valid.begin(); at != valid.end();) {
      const char32_t c = utf8::unchecked::next(at);
      // Other allowed characters become numeric references: "&" gives &#38; and "é" gives &#233;.
      // Tabs and line breaks need this too, or a parser would read them as spaces. Control
      // characters that XML 1.0 forbids are dropped.
      const bool isPlain = c >= ' ' && c < 127 && c != '<' && c != '&' && c != '"';
      const bool isAllowed = (c >= ' ' && c != 0xFFFE && c != 0xFFFF) || c == '\t' || c == '\n' || c == '\r';
      if (isAllowed) text += isPlain ? std::string(1, char(c)) : ZR_FormatText("&#%u;", unsigned(c));
    }
    text += '"';
  }
  return text;
}

// `make` gets the attributes of the element that is there.
WriteResult ReplaceElement(const CZR_Path& path, const Place& place, const std::function<std::string(Pairs)>& make) {
  std::optional<FileText> file = ReadText(path);
  if (!file || file->text.find('\0') != std::string::npos) return kTakesNoTags;  // UTF-16, which is not supported
  std::string& text = file->text;
  const Search found(text, place, false);
  // After a syntax error the offsets may be incomplete, so such a file is refused and not spliced.
  if (!found.isWellFormed || !found.inside) return kTakesNoTags;
  const std::string element = make(found.attributes);
  // `inside` is just behind the ">" of the start tag, so a "/" two bytes before it marks an empty
  // parent. In <svg/> `inside` is 6 and the slash is at 4; the two bytes "/>" give way to ">", the
  // element and </svg>.
  if (found.from)
    text.replace(found.from, found.to - found.from, element);
  else if (text[found.inside - 2] == '/')  // the parent is empty, as <svg/>, and gets an end tag
    text.replace(found.inside - 2, 2, ">" + element + "</" + found.parent + ">");
  else
    text.insert(place.isFirst ? found.inside : found.parentEnd, element);
  return WriteText(path, *file);
}

// The result points into `attributes` and must not outlive them. A missing attribute and an empty
// one look the same.
std::string_view Get(const Pairs& attributes, std::string_view name) {
  const auto found = std::ranges::find(attributes, name, &Pairs::value_type::first);
  return found == attributes.end() ? std::string_view() : found->second;
}

// `artist` is the name of the attribute, not its value: "artist" in SVG files, "author" in
// projects.
Tags TagsOf(const Pairs& attributes, std::string_view artist) {
  const auto get = [&](std::string_view name) { return CZR_String(Get(attributes, name)); };
  return {get("title"), get(artist), get("category"), get("description")};
}

Pairs AttributesOf(const Tags& tags, const char* artist) {
  return {{"title", tags.title}, {artist, tags.artist}, {"category", tags.category}, {"description", tags.description}};
}

std::string KeywordName(std::size_t index) { return ZR_FormatText("keyword%d", int(index) + 1); }

}  // namespace

std::optional<Tags> ZR_ReadSvgTags(const CZR_Path& path) {
  const std::optional<FileText> file = ReadText(path);
  if (!file) return {};
  // If the name occurs nowhere in the text there are no tags to find, and the start of the root is
  // enough to tell whether this is an SVG file.
  const Search found(file->text, kSvgTags, file->text.find(kSvgTags.name) == std::string::npos);
  // The parser does not resolve namespaces, so a root with a prefix, as in "x:svg", is accepted by
  // its ending. isWellFormed is not asked: tags found before a syntax error still count.
  if (found.parent != "svg" && !found.parent.ends_with(":svg")) return {};
  Tags tags = TagsOf(found.attributes, "artist");
  for (const std::string& keyword : found.keywords) tags.AddKeyword(keyword);
  return tags;
}

// The old attributes are ignored: the element is built from `tags` alone, unlike that of a
// project.
WriteResult ZR_WriteSvgTags(const CZR_Path& file, const Tags& tags) {
  return ReplaceElement(file, kSvgTags, [&](const Pairs&) {
    std::string text = "<vyrn_meta" + Write(AttributesOf(tags, "artist")) + "><keywords>";
    for (const CZR_String& keyword : tags.keywords) text += "<kw" + Write({{"val", keyword}}) + "/>";
    return text + "</keywords></vyrn_meta>";
  });
}

std::optional<ProjectNotes> ZR_ReadProjectTags(const CZR_Path& file) {
  CZR_XmlReaderSAX reader;
  const CZR_XmlSAXElement* const element = reader.ParseFile(file) ? reader.FindElement("project_notes") : nullptr;
  // Without the element, ProbeFile decides between a project that has no tags yet and a file that
  // is no project.
  if (!element) return CZR_VyrnVyrp::ProbeFile(file) ? std::optional(ProjectNotes()) : std::nullopt;
  const Pairs& attributes = element->GetAttributes();
  const auto help = std::ranges::find(attributes, "help", &Pairs::value_type::first);
  ProjectNotes notes{.tags = TagsOf(attributes, "author"),
                     .id = std::int64_t(ZR_ParseULong(Get(attributes, "id"))),
                     .hasHelp = help != attributes.end() && help->second != "none"};
  // AddKeyword skips empty values, so gaps close up: keyword1 and keyword3 become the first and
  // second keyword.
  for (std::size_t i = 0; i < kKeywordBoxes; ++i) notes.tags.AddKeyword(Get(attributes, KeywordName(i)));
  return notes;
}

TZR_Event<const TaggedProject&>& ZR_OnProjectTagged() {
  static TZR_Event<const TaggedProject&> event;
  return event;
}

WriteResult ZR_WriteProjectTags(const CZR_Path& file, const Tags& tags) {
  // Taken before the write changes the file, so that a listener can compare it with the stamp of
  // the state it knows.
  const FileStamp stamp = ZR_GetFileStamp(file);
  const WriteResult result = ReplaceElement(file, kProjectNotes, [&](const Pairs& before) {
    Pairs attributes = AttributesOf(tags, "author");
    for (std::size_t i = 0; i < kKeywordBoxes; ++i) attributes.emplace_back(KeywordName(i), tags.GetKeyword(i));
    // Attributes that are not tags, such as id and help, are carried over. The new ones are
    // already in the list, so an old title cannot come back.
    for (const auto& other : before) {
      if (!std::ranges::count(attributes, other.first, &Pairs::value_type::first)) attributes.push_back(other);
    }
    return "<project_notes" + Write(attributes) + " />";
  });
  if (result) ZR_OnProjectTagged().Fire({file, stamp});
  return result;
}
