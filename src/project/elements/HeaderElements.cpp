/*
 * Writes and reads the elements that describe a document as a whole: its notes, its help, where a
 * recovered document came from, and its spool data. Where one template serves both directions, it
 * takes a FieldWriter or a FieldReader, so names and order are listed once. Notes and help fill
 * the same record, and reading the notes resets it, so the notes have to be read before the help.
 */
#include "project/elements/HeaderElements.h"

#include <algorithm>

#include "core/io/BitReaderLittleEndian.h"
#include "core/io/BitStreamLittleEndian.h"
#include "document/undo/UndoManager.h"

namespace {

using enum Format;

// A word's place is the number of its value, so the order here has to follow the enumeration.
constexpr std::string_view kCutKinds[] = {"cut", "print2cut", "pattern", "font", "draw"};
constexpr std::string_view kHelpKinds[] = {"none", "text", "html"};

template <class Fields, class Help>
void NoteFields(Fields& fields, Help& help) {
  fields("title", help.title);
  fields("author", help.author);
  fields("email", help.email);
  fields("website", help.website);
  fields("notes", help.notes);
  // Reading looks for the id in each format; writing leaves it out unless it is above 0 and the
  // format is V5.
  if (Fields::kReads || (fields.Has(V5) && help.id > 0)) fields("id", help.id);
  // In V2 the fields below are neither written nor read, so after reading they keep the values of
  // the reset.
  if (fields.Has(V2)) return;
  fields("category", help.category);
  constexpr std::string_view kKeywords[] = {"keyword1", "keyword2", "keyword3", "keyword4"};
  for (int i = 0; i < 4; ++i) fields(kKeywords[i], help.keywords[i]);
  fields("description", help.description);
  fields("cut_type", help.cutKind, Words(kCutKinds));
  fields("help", help.helpKind, Words(kHelpKinds));
}

// The number of files, the size of what follows, and each file with its name.
Bytes PackFiles(std::span<const CZR_VyrnProjectHelp::File> files) {
  // Built apart from the package, because its size has to be written in front of it.
  CZR_BitStreamLittleEndian content;
  // The count has 16 bits. Files after the first 65535 are dropped, so that the count still agrees
  // with the content.
  files = files.first(std::min(files.size(), std::size_t{0xFFFF}));
  for (const CZR_VyrnProjectHelp::File& file : files) {
    content.WriteString8(file.name);
    content.WriteUInt32(std::uint32_t(file.data.size()));
    content.WriteBytes(ZR_AsText(file.data));
  }
  CZR_BitStreamLittleEndian package;
  package.WriteUInt16(std::uint16_t(files.size()));
  package.WriteUInt32(std::uint32_t(content.GetSize()));
  package.WriteBytes(ZR_AsText(content.GetByteVector()));
  return package.GetByteVector();
}

std::vector<CZR_VyrnProjectHelp::File> UnpackFiles(const Bytes& package) {
  std::vector<CZR_VyrnProjectHelp::File> files;
  CZR_BitReaderLittleEndian reader(ZR_AsText(package));
  const int count = reader.ReadUInt16();
  // Read only to move on to the first file; the loop relies on the count and on each file's own
  // size.
  reader.ReadUInt32();  // the size of all that follows
  for (int i = 0; i < count; ++i) {
    CZR_VyrnProjectHelp::File file;
    // A name without folders, so that whoever writes the file into a folder stays there.
    file.name = CZR_Path(reader.ReadString8()).GetFilename();
    // A backslash that is still in the name would separate folders on Windows: "a\b" becomes
    // "a_b".
    std::ranges::replace(file.name, '\\', '_');
    file.data = reader.ReadBytes(reader.ReadUInt32());
    // Tested after name and data, so a file that is cut short is left out while those before it
    // are kept.
    if (reader.Failed()) break;
    // These names stand for no file. The entry's data has been read by now, so the next entry is
    // still found.
    if (!file.name.empty() && file.name != "." && file.name != "..") files.push_back(std::move(file));
  }
  return files;
}

template <class Fields, class Spool>
void RegMarkFields(Fields& fields, Spool& spool) {
  fields("directcut_regmark_l", spool.regMarkMargins.left);
  fields("directcut_regmark_t", spool.regMarkMargins.top);
  fields("directcut_regmark_r", spool.regMarkMargins.right);
  fields("directcut_regmark_b", spool.regMarkMargins.bottom);
  fields("directcut_regmark_segx", spool.useSegmentX);
  fields("directcut_regmark_segx_step", spool.segmentX);
  fields("directcut_regmark_segy", spool.useSegmentY);
  fields("directcut_regmark_segy_step", spool.segmentY);
}

}  // namespace

void ZR_WriteProjectNotes(const CZR_VyrnProjectHelp& help, FieldWriter& fields) {
  fields.GetWriter().WriteText("<project_notes");
  NoteFields(fields, help);
  fields.GetWriter().WriteText(" />\n");
}

void ZR_ReadProjectNotes(CZR_VyrnProjectHelp& help, CZR_XmlElement element, Format format) {
  // Clears the help text and the help files too, not only the fields that are read here.
  help = CZR_VyrnProjectHelp();
  FieldReader fields(element, format);
  NoteFields(fields, help);
}

void ZR_WriteProjectHelp(const CZR_VyrnProjectHelp& help, FieldWriter& fields) {
  // Without help there is no element at all, and the kind "none" is left to the notes.
  if (help.helpKind == CZR_VyrnProjectHelp::None) return;
  fields.GetWriter().WriteText("<project_help");
  fields("type", help.helpKind, Words(kHelpKinds));
  if (help.helpKind == CZR_VyrnProjectHelp::Text) fields("txt", help.helpText);
  if (help.helpKind == CZR_VyrnProjectHelp::Html) fields("data", PackFiles(help.helpFiles));
  fields.GetWriter().WriteText(" />\n");
}

void ZR_ReadProjectHelp(CZR_VyrnProjectHelp& help, CZR_XmlElement element) {
  FieldReader fields(element, V5);
  // Has to come first, as the kind decides which attribute holds the content. If the type is
  // missing or unknown, the kind that the record already has, such as the one from the notes,
  // decides.
  fields("type", help.helpKind, Words(kHelpKinds));
  if (help.helpKind == CZR_VyrnProjectHelp::Text) fields("txt", help.helpText);
  if (help.helpKind == CZR_VyrnProjectHelp::Html) help.helpFiles = UnpackFiles(fields.Find("data").GetBase64());
}

template <class Fields, class Name, class File, class Stamp>
static void OriginFields(Fields& fields, Name& name, File& file, Stamp& stamp) {
  fields("name", name);
  fields("file", file);
  fields("size", stamp.size);
  fields("time", stamp.time);
}

void ZR_WriteOrigin(const CZR_VyrnDocument& document, FieldWriter& fields) {
  fields.GetWriter().WriteText("<recovered");
  // The cast only serves to reach the undo manager; the stamp is not changed through it.
  const FileStamp& stamp = const_cast<CZR_VyrnDocument&>(document).GetUndoManager().fileStamp;
  OriginFields(fields, document.GetName(), document.GetFilePath(), stamp);
  fields.GetWriter().WriteText(" />\n");
}

void ZR_ReadOrigin(CZR_VyrnDocument& document, CZR_XmlElement element) {
  FieldReader fields(element, V5);
  // Name and path are set through the document's methods, so they are read into locals first, and
  // a missing one is set as empty. The stamp is filled in place: a missing size or time leaves the
  // old value.
  CZR_String name;
  CZR_Path file;
  OriginFields(fields, name, file, document.GetUndoManager().fileStamp);
  document.SetFilePath(file);
  document.SetName(name);
}

void ZR_WriteSpoolData(const CZR_VyrnSpoolData& spool, FieldWriter& fields) {
  fields.GetWriter().WriteText("<spool_data");
  fields("name", spool.name);
  fields("app", spool.application);
  fields("directcut", spool.cutsDirectly);
  // The margins and segments are written only when there are marks. The flag may follow them,
  // since reading finds attributes by name.
  if (spool.hasRegMarks) RegMarkFields(fields, spool);
  fields("regmark", spool.hasRegMarks);
  fields("cutter", spool.cutter);
  fields("model", spool.model);
  fields.GetWriter().WriteText(" />\n");
}

bool ZR_ReadSpoolData(CZR_VyrnSpoolData& spool, CZR_XmlElement element) {
  spool = {};
  FieldReader fields(element, V5);
  bool isWhole = true;
  // After the first missing text, the later ones are not read either. Without "cutter", the name
  // is filled in, but model and application stay as reset, and the result is false.
  const auto required = [&](std::string_view name, CZR_String& text) {
    isWhole = isWhole && fields.Find(name);
    if (isWhole) fields(name, text);
  };
  required("name", spool.name);
  required("cutter", spool.cutter);
  required("model", spool.model);
  required("app", spool.application);
  fields("directcut", spool.cutsDirectly);
  fields("regmark", spool.hasRegMarks);
  // Read whatever the flag says; attributes that are not there leave the reset values.
  RegMarkFields(fields, spool);
  return isWhole;
}
