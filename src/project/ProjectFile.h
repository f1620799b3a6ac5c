// Project files: the version goes by the ending when one is written, and by what is in it when one is read.
#pragma once

#include "core/files/WriteResult.h"
#include "document/VyrnDocument.h"
#include "document/cut/VyrnSpoolData.h"
#include "project/Format.h"

class CZR_ImagePng;
class CZR_VyrnProgress;
class CZR_VyrnObjectImage;
class XmlStream;

enum class ProjectError : int {
  None = 0,
  Unreadable = 1,       // no XML, or no project, or a newer one than this program knows
  NotWritten = 7,       // the old file, if there was one, is as it was
  UnknownExtension = 8  // no project is written under it
};

enum class ReadFlags : unsigned {
  None = 0,
  IntoOpenDocument = 1,  // adds pages and objects; the mat stays
  ReplaceEmptyPage = 8,  // with that: the document's only page, when nothing is on it
};
enum class WriteFlags : unsigned {
  None = 0,       // the preview is the current page on its mat
  Thumbnail = 1,  // it shows the objects of the first page instead
  NoNotes = 2,
  NoPreview = 4,
  LinkImages = 8,  // from version 5 on: a picture that is as its file has it is not embedded
  Recovered = 16,  // with the document's name and its own file
};

// The document is complete; otherwise an open one is as it was, and another has no pages.
class CZR_VyrnVyrpReader {
 public:
  // With progress, Cancel ends it like a damaged file. A document that no window has may be read on any thread.
  bool Read(const CZR_Path& path, CZR_VyrnDocument& document, ReadFlags flags = ReadFlags::None,
            CZR_VyrnProgress* progress = nullptr);
  // The same into an open document, in two steps: the first one on any thread, while nobody changes the document.
  bool ReadToJoin(const CZR_Path& path, const CZR_VyrnDocument& open, CZR_VyrnProgress* progress = nullptr);
  void Join(CZR_VyrnDocument& open, ReadFlags flags);
  bool WasMirrored() const {
    return m_wasMirrored;
  }  // how the joined project was cut; its pages take the open one's plan
  ProjectError GetError() const { return m_error; }
  // What the document lacks of the file: elements of kinds that this program does not know, and damaged ones. Saving
  // over the file would lose them.
  int GetLeftOut() const { return m_leftOut; }
  // In the document, with the placeholder: their files were not found, or lie outside the folder of a project that was
  // not saved on this computer.
  std::span<CZR_VyrnObjectImage* const> GetMissingImages() const { return m_missingImages; }
  // Those whose disks did not answer at once: once they do, the project is read again.
  const CZR_PathList& GetSilentPictures() const { return m_silent; }

 private:
  bool ReadFile(const CZR_Path& path, CZR_VyrnDocument& document, const CZR_VyrnDocument* open,
                CZR_VyrnProgress* progress);
  void ReadContent(const CZR_Path& path, CZR_VyrnDocument& document, const CZR_VyrnDocument* open, XmlStream& file);

  std::unique_ptr<CZR_VyrnDocument> m_joining{};  // read, and not joined yet
  Format m_format = Format::V5;
  ProjectError m_error = ProjectError::None;
  int m_leftOut = 0;
  bool m_wasMirrored = false;
  std::vector<CZR_VyrnObjectImage*> m_missingImages;
  CZR_PathList m_silent;
};

// On any thread while nobody changes the document. The file is there whole, or as it was before.
class CZR_VyrnVyrpWriter {
 public:
  // spool: for a program that is to cut the file at once.
  // With progress, Cancel leaves the old file.
  WriteResult Write(const CZR_Path& path, const CZR_VyrnDocument& document, WriteFlags flags = WriteFlags::None,
                    const CZR_VyrnSpoolData* spool = nullptr, CZR_VyrnProgress* progress = nullptr);
  ProjectError GetError() const { return m_error; }
  // The name of one whose pixels cannot be had any more, for which nothing was written.
  const std::optional<CZR_String>& GetLostPicture() const { return m_lostPicture; }

 private:
  ProjectError m_error = ProjectError::None;
  std::optional<CZR_String> m_lostPicture;
};

// One element of a project of any version, found without reading the rest. False: there is none.
class CZR_VyrnVyrp {
 public:
  static bool ProbeFile(const CZR_Path& path);  // whether it is a project
  static bool ReadPreview(const CZR_Path& path, CZR_ImagePng& image);
  // Also writes the pages into a folder, of which "index.html" is the first.
  static bool ReadProjectHelp(const CZR_Path& path, const CZR_Path& folder, CZR_VyrnProjectHelp& help);
  // What Recovered has written, into the document. False, and unchanged: there is none.
  static bool ReadOrigin(const CZR_Path& path, CZR_VyrnDocument& document);
  static CZR_String ReadOriginalName(const CZR_Path& path);  // the document's; empty: there is none

  // For programs beside this one, which itself asks for neither.
  static bool ReadSpoolData(const CZR_Path& path, CZR_VyrnSpoolData& spool);
  // Another program of the maker writes a header that is no XML. False: it is not that one, and the file is untouched.
  static bool RepairForeignHeader(const CZR_Path& path);
};
