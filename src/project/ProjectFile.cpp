#include "project/ProjectFile.h"

#include <algorithm>

#include "core/files/RelativePath.h"
#include "core/text/Ascii.h"
#include "core/threads/Job.h"
#include "core/threads/Stopping.h"
#include "core/xml/XmlReaderSAX.h"
#include "core/xml/XmlStream.h"
#include "document/VyrnPage.h"
#include "document/VyrnPageThumbnail.h"
#include "document/cut/CutPlan.h"
#include "draw/Image.h"
#include "project/Joining.h"
#include "project/OwnProjects.h"
#include "project/VyrnProjectPreviewRenderer.h"
#include "project/elements/DocumentElements.h"
#include "project/elements/HeaderElements.h"
#include "project/elements/ImageElement.h"
#include "raster/VyrnObjectImage.h"
#include "raster/codecs/ImageFormats.h"

namespace {

constexpr std::string_view kRoot = "zandrel";
constexpr long kPreviewSize = 240;  // pixels

struct Version {
  std::string_view extension;
  Format format;
};
constexpr Version kWritten[] = {
    {"vyrp2", Format::V2}, {"vyrp3", Format::V3}, {"vyrp4", Format::V4}, {"vyrp5", Format::V5}};
// Versions are told by the first element. The ending may be that of another version.
constexpr Version kRead[] = {{"cricut_data", Format::V1}, {"vyrn_data", Format::V2},  {"vyrn2_data", Format::V3Old},
                             {"vyrn3_data", Format::V3},  {"vyrn4_data", Format::V4}, {"vyrn5_data", Format::V5}};

const Version* Find(std::span<const Version> versions, std::string_view name) {
  const auto found = std::ranges::find(versions, name, &Version::extension);
  return found == versions.end() ? nullptr : &*found;
}

// Versions 2 and 3, and 5 and 6, share a data root.
Format FormatOf(const Version& version, std::string_view extension) {
  if (version.format == Format::V3Old && extension == "vyrp2") return Format::V2;
  if (version.format == Format::V5 && extension == "vyrp6") return Format::V6;
  return version.format;
}

std::optional<Bytes> MakeThumbnail(const CZR_VyrnDocument& document) {
  CZR_DrawContext context;
  if (!context.CreateSurface(kPreviewSize, kPreviewSize, SurfaceKind::Argb)) return std::nullopt;
  CZR_VyrnPageThumbnail().Draw(document, 0, context);
  return context.CreateImage().EncodePng();
}

std::optional<Bytes> MakePreview(const CZR_VyrnDocument& document) {
  CZR_VyrnProjectPreviewRenderer renderer;
  renderer.Render(document);
  if (const CZR_VyrnPage* page = document.GetCurrentPage()) renderer.DrawPage(*page);
  return renderer.EncodePng(kPreviewSize, kPreviewSize);
}

void WritePreview(const CZR_VyrnDocument& document, WriteFlags flags, CZR_XmlWriter& writer,
                  const CZR_VyrnProgress* progress) {
  std::optional<StopScope> scope;
  if (progress) scope.emplace([progress] { return progress->IsCancelled(); });
  const std::optional<Bytes> preview =
      HasAny(flags, WriteFlags::Thumbnail) ? MakeThumbnail(document) : MakePreview(document);
  if (preview) writer.WriteText("<preview").WriteAttribute("data", *preview).WriteText(" />\n");
}

// Finds an element that stands before the drawing. The drawing may have a hundred megabytes, and is not read.
const CZR_XmlSAXElement* FindHeader(CZR_XmlReaderSAX& file, const CZR_Path& path, std::string_view name) {
  if (!file.ParseFile(path)) return nullptr;
  while (const CZR_XmlSAXElement* const element = file.NextElement()) {
    if (element->GetName() == name) return element;
    if (Find(kRead, element->GetName())) return nullptr;
  }
  return nullptr;
}

// The header element of that name, as a document of its own.
bool ExtractElement(const CZR_Path& path, std::string_view name, CZR_XmlReader& reader) {
  CZR_XmlReaderSAX file;
  const CZR_XmlSAXElement* const found = FindHeader(file, path, name);
  if (!found) return false;
  CZR_XmlWriterMemory writer;
  writer.Open({.bWriteHeader = false});
  writer.WriteText("<").WriteText(name);
  for (const auto& [attribute, value] : found->GetAttributes()) writer.WriteAttribute(attribute, value);
  writer.WriteText("/>");
  writer.Close();
  return reader.ParseMemory(writer.GetText());
}

struct Content {
  CZR_XmlElement notes, help, data;
  Format format = Format::V5;
};

// Finds the parts of a project. The name of the data's element tells the version; the data are the last part.
bool FindContent(CZR_XmlElement wrapper, std::string_view extension, Content& content) {
  for (const CZR_XmlElement root : wrapper.GetChildren()) {
    if (root.GetName() != kRoot) continue;
    for (const CZR_XmlElement child : root.GetChildren()) {
      const std::string_view name = child.GetName();
      if (name == "project_notes") content.notes = child;
      if (name == "project_help") content.help = child;
      const Version* const version = Find(kRead, name);
      if (!version) continue;
      content.data = child;
      content.format = FormatOf(*version, extension);
      return true;
    }
  }
  return false;
}

CZR_String PageOfText(std::string_view text) {
  CZR_XmlWriterMemory page;
  page.Open({.bWriteHeader = false});
  page.WriteText("<!DOCTYPE html>\n<html><head><meta charset=\"utf-8\"></head><body style=\"white-space: pre-wrap\">");
  page.WriteValue(text).WriteText("</body></html>");
  page.Close();
  return page.GetText();
}

std::vector<CZR_VyrnObjectImage*> FindImages(CZR_VyrnDocument& document, const std::unordered_set<std::int64_t>& ids) {
  std::vector<CZR_VyrnObjectImage*> images;
  for (const auto& page : document.GetPages()) {
    page->GetRoot().Walk([&](CZR_VyrnObject& object) {
      CZR_VyrnObjectImage* const image = ZR_AsImage(object);
      // A printed sheet may lack a picture that the page has, by the same id.
      if (image && image->IsMissing() && ids.contains(image->GetId())) images.push_back(image);
    });
  }
  return images;
}

// Notes that the project was saved on this computer: when it is opened again, it may read linked pictures outside of
// its folder. If a picture is missing now, that is not noted, as somebody else may have linked it.
void NoteIfItLinks(const CZR_Path& path, const CZR_VyrnDocument& document) {
  bool links = false, lacksAny = false;
  for (const auto& page : document.GetPages()) {
    page->GetRoot().Walk([&](const CZR_VyrnObject& object) {
      const CZR_VyrnObjectImage* const image = ZR_AsImage(object);
      if (!image || image->GetSource().file.IsEmpty()) return;
      if (image->IsMissing())
        lacksAny = true;
      else
        links = links || !ZR_IsFileBelow(image->GetSource().file, path.GetFolder());
    });
  }
  if (links && !lacksAny) ZR_NoteOwnProject(path);
}

void Report(CZR_VyrnProgress* progress, std::uintmax_t done, std::uintmax_t of) {
  if (!progress) return;
  if (progress->IsCancelled()) throw WorkStopped();
  progress->SetProgress(long(done), long(of));
}

}  // namespace

bool CZR_VyrnVyrpReader::Read(const CZR_Path& path, CZR_VyrnDocument& document, ReadFlags flags,
                              CZR_VyrnProgress* progress) {
  if (HasAny(flags, ReadFlags::IntoOpenDocument)) {
    if (!ReadToJoin(path, document, progress)) return false;
    Join(document, flags);
    return true;
  }
  if (ReadFile(path, document, nullptr, progress)) return true;
  document.InitDefaults();
  document.projectHelp = CZR_VyrnProjectHelp();
  return false;
}

bool CZR_VyrnVyrpReader::ReadToJoin(const CZR_Path& path, const CZR_VyrnDocument& open, CZR_VyrnProgress* progress) {
  m_joining = std::make_unique<CZR_VyrnDocument>();
  m_joining->pageNameSuffix = ZR_FormatText(" (%s)", path.GetStem());
  return ReadFile(path, *m_joining, &open, progress);
}

void CZR_VyrnVyrpReader::Join(CZR_VyrnDocument& open, ReadFlags flags) {
  const EmptyPage emptyPage = HasAny(flags, ReadFlags::ReplaceEmptyPage) ? EmptyPage::GivesWay : EmptyPage::Stays;
  m_wasMirrored = m_joining->GetCutPlan().mirror != CutMirror();
  ZR_JoinDocument(open, *m_joining, m_format, emptyPage);
  m_joining.reset();
}

bool CZR_VyrnVyrpReader::ReadFile(const CZR_Path& path, CZR_VyrnDocument& document, const CZR_VyrnDocument* open,
                                  CZR_VyrnProgress* progress) {
  m_error = ProjectError::Unreadable;
  m_leftOut = 0;
  m_missingImages.clear();
  m_silent.clear();
  try {
    XmlStream file(path, [progress](std::uintmax_t done, std::uintmax_t of) { Report(progress, done, of); });
    ReadContent(path, document, open, file);
    return m_error == ProjectError::None;
  } catch (const XmlIsDamaged&) {
  } catch (const WorkStopped&) {
  }
  m_error = ProjectError::Unreadable;
  return false;
}

void CZR_VyrnVyrpReader::ReadContent(const CZR_Path& path, CZR_VyrnDocument& document, const CZR_VyrnDocument* open,
                                     XmlStream& file) {
  Content content;
  if (!FindContent(file.GetRootElement(), ZR_Lower(path.GetExtension()), content)) return;
  CZR_VyrnVyrpState state(content.format);
  state.file = path;
  state.intoOpenDocument = open;
  state.scoresToDashes = content.format != Format::V5;  // those of version 6 have always become dashes, too
  if (open) {
    for (const auto& page : open->GetPages()) state.ReserveIds(page->GetRoot());
  } else {
    ZR_ReadProjectNotes(document.projectHelp, content.notes, content.format);
    if (content.help) ZR_ReadProjectHelp(document.projectHelp, content.help);
  }
  ZR_ReadDocumentData(document, content.data, state);
  file.ReadToEnd();
  m_format = content.format;
  m_leftOut = state.leftOut;
  m_silent = std::move(state.silent);
  if (!state.missingImages.empty()) m_missingImages = FindImages(document, state.missingImages);
  m_error = ProjectError::None;
}

WriteResult CZR_VyrnVyrpWriter::Write(const CZR_Path& path, const CZR_VyrnDocument& document, WriteFlags flags,
                                      const CZR_VyrnSpoolData* spool, CZR_VyrnProgress* progress) {
  const Version* const version = Find(kWritten, ZR_Lower(path.GetExtension()));
  m_error = version ? ProjectError::NotWritten : ProjectError::UnknownExtension;
  if (!version) return {EINVAL};
  CZR_XmlWriter writer;
  if (const WriteResult opened = writer.Open(path); !opened) return opened;

  FieldWriter fields(writer, version->format);
  fields.file = path;
  if (progress) {
    std::uintmax_t all = 0;
    for (const auto& page : document.GetPages()) page->GetRoot().Walk([&all](const CZR_VyrnObject&) { ++all; });
    fields.onObject = [=, done = std::uintmax_t{}]() mutable { Report(progress, done++, all); };
  }
  fields.linksImages = HasAny(flags, WriteFlags::LinkImages);
  const bool hasNotes = !HasAny(flags, WriteFlags::NoNotes);
  // The same in files of all versions, and read by nobody: the version is told by the name of the data's element.
  writer.WriteText("<zandrel version_major=\"2\" version_minor=\"24\" product=\"morrowline\">\n");
  if (spool) ZR_WriteSpoolData(*spool, fields);
  if (HasAny(flags, WriteFlags::Recovered)) ZR_WriteOrigin(document, fields);
  if (hasNotes) ZR_WriteProjectNotes(document.projectHelp, fields);
  try {
    if (!HasAny(flags, WriteFlags::NoPreview)) WritePreview(document, flags, writer, progress);
    if (hasNotes && version->format != Format::V2) ZR_WriteProjectHelp(document.projectHelp, fields);
    ZR_WriteDocumentData(document, fields);
  } catch (const WorkStopped&) {
    return WriteResult::kCancelled;
  } catch (const PictureIsLost& lost) {
    m_lostPicture = lost.name;
    return WriteResult::kNotMade;
  }
  writer.WriteText("</zandrel>\n");
  const WriteResult result = writer.Close();
  if (!result) return result;
  if (fields.linksImages) NoteIfItLinks(path, document);
  m_error = ProjectError::None;
  return {};
}

bool CZR_VyrnVyrp::ProbeFile(const CZR_Path& path) {
  CZR_XmlReaderSAX reader;
  return reader.ParseFile(path) && reader.FindElement(kRoot);
}

bool CZR_VyrnVyrp::ReadPreview(const CZR_Path& path, CZR_ImagePng& image) {
  CZR_XmlReaderSAX reader;
  const CZR_XmlSAXElement* const preview = FindHeader(reader, path, "preview");
  if (!preview) return false;
  const Bytes png = preview->GetBase64Attribute("data");
  return !ZR_IsTooLargeForPreview(png) && image.Decode(png);
}

bool CZR_VyrnVyrp::ReadProjectHelp(const CZR_Path& path, const CZR_Path& folder, CZR_VyrnProjectHelp& help) {
  CZR_XmlReader element;
  if (!ExtractElement(path, "project_help", element)) return false;
  ZR_ReadProjectHelp(help, element.GetRootElement());
  std::vector<CZR_VyrnProjectHelp::File> files = help.helpFiles;
  if (help.helpKind == CZR_VyrnProjectHelp::Text) files = {{"index.html", ZR_AsBytes(PageOfText(help.helpText))}};
  return std::ranges::all_of(files, [&folder](const CZR_VyrnProjectHelp::File& file) {
    return CZR_Path().SetInFolder(file.name, folder).WriteWholeFile(ZR_AsText(file.data));
  });
}

bool CZR_VyrnVyrp::ReadOrigin(const CZR_Path& path, CZR_VyrnDocument& document) {
  CZR_XmlReader element;
  if (!ExtractElement(path, "recovered", element)) return false;
  ZR_ReadOrigin(document, element.GetRootElement());
  return true;
}

CZR_String CZR_VyrnVyrp::ReadOriginalName(const CZR_Path& path) {
  CZR_XmlReader element;
  return ExtractElement(path, "recovered", element) ? element.GetRootElement().GetAttribute("name").GetText()
                                                    : CZR_String();
}

bool CZR_VyrnVyrp::ReadSpoolData(const CZR_Path& path, CZR_VyrnSpoolData& spool) {
  CZR_XmlReader element;
  return ExtractElement(path, "spool_data", element) && ZR_ReadSpoolData(spool, element.GetRootElement());
}

bool CZR_VyrnVyrp::RepairForeignHeader(const CZR_Path& path) {
  constexpr std::size_t kLongestLine = 512;
  const std::optional<Bytes> bytes = path.ReadWholeFile();
  if (!bytes) return false;
  const std::string_view text = ZR_AsText(*bytes);
  const std::size_t first = text.find('\n');
  const std::size_t second = first == text.npos ? first : text.find('\n', first + 1);
  if (second == text.npos || first > kLongestLine || second - first > kLongestLine) return false;
  if (text.substr(first, second - first).find("\"dunx\"\"") == text.npos) return false;
  std::string repaired = "<xml version=\"1.0\">\n<zandrel version_major=\"1\" version_minor=\"0\" product=\"dunx\">\n";
  repaired += text.substr(second + 1);
  return path.WriteWholeFile(repaired);
}
