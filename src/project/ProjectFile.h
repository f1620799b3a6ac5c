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

enum class ProjectError {
  None,
  Unreadable,       // no XML, or no project, or a newer one than this program knows
  NotWritten,       // the old file, if there was one, is as it was; the WriteResult says why
  UnknownExtension  // no project is written under it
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

// Reads a project into a document. If that fails, an open document is as it was, and a new one has no pages.
class CZR_VyrnVyrpReader {
 public:
  // `progress` lets the user cancel, which ends reading as a damaged file does. If no window shows the
  // document, any thread may read it.
  bool Read(const CZR_Path& path, CZR_VyrnDocument& document, ReadFlags flags = ReadFlags::None,
            CZR_VyrnProgress* progress = nullptr);
  // The same into an open document, in two steps: the first one on any thread, while nobody changes the document.
  bool ReadToJoin(const CZR_Path& path, const CZR_VyrnDocument& open, CZR_VyrnProgress* progress = nullptr);
  void Join(CZR_VyrnDocument& open, ReadFlags flags);
  // How the joined project was cut: its pages take the open one's plan.
  bool WasMirrored() const { return m_wasMirrored; }
  ProjectError GetError() const { return m_error; }
  // The number of elements that the document lacks: kinds that this program does not know, and damaged ones. Saving the
  // document in the file's place would lose them.
  int GetLeftOut() const { return m_leftOut; }
  // Image objects that show the placeholder, since their files were not found, or lie outside the folder of a project
  // that was not saved on this computer.
  std::span<CZR_VyrnObjectImage* const> GetMissingImages() const { return m_missingImages; }
  // Pictures whose disks did not answer at once. When they do, the project is read again.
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

// Writes a document, on any thread, while nobody changes it. Either the whole file is written, or the old one stays.
class CZR_VyrnVyrpWriter {
 public:
  // spool: for a program that is to cut the file at once.
  // With progress, Cancel leaves the old file.
  WriteResult Write(const CZR_Path& path, const CZR_VyrnDocument& document, WriteFlags flags = WriteFlags::None,
                    const CZR_VyrnSpoolData* spool = nullptr, CZR_VyrnProgress* progress = nullptr);
  ProjectError GetError() const { return m_error; }
  // The name of a picture whose pixels are lost; nothing was written because of it.
  const std::optional<CZR_String>& GetLostPicture() const { return m_lostPicture; }

 private:
  ProjectError m_error = ProjectError::None;
  std::optional<CZR_String> m_lostPicture;
};

// Reads one element of a project of any version, without the rest of the file. False: it has none.
class CZR_VyrnVyrp {
 public:
  static bool ProbeFile(const CZR_Path& path);  // whether it is a project
  static bool ReadPreview(const CZR_Path& path, CZR_ImagePng& image);
  // Also writes the pages into a folder, of which "index.html" is the first.
  static bool ReadProjectHelp(const CZR_Path& path, const CZR_Path& folder, CZR_VyrnProjectHelp& help);
  // Reads the name and the file that WriteFlags::Recovered has stored, into the document. False, and
  // unchanged: there are none.
  static bool ReadOrigin(const CZR_Path& path, CZR_VyrnDocument& document);
  static CZR_String ReadOriginalName(const CZR_Path& path);  // the document's; empty: there is none

  // For other programs that use these files; this program does not call it.
  static bool ReadSpoolData(const CZR_Path& path, CZR_VyrnSpoolData& spool);
  // Replaces the header that another program of the maker writes, which is no XML. False: the file has
  // another one, and is unchanged.
  static bool RepairForeignHeader(const CZR_Path& path);
};
