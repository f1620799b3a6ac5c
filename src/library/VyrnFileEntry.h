// What a library shows: folders, and the designs in them. Entries are shared, so that search results and a chosen
// pattern outlive the folder that was left; each use makes a new object.
#pragma once

#include <functional>

#include "library/DesignFile.h"
#include "raster/Picture.h"

struct ImportReport;
class CZR_VyrnFileEntry;
using EntryPtr = std::shared_ptr<CZR_VyrnFileEntry>;
using Entries = std::vector<EntryPtr>;
using Painter = std::function<void(CZR_DrawContext&, const CZR_Rect&)>;

enum class EntryKind { Folder, Svg, Project, Design, PatternImage, Pattern, Mat, Font };
enum class FolderKind { Plain, BuiltIn, Own, Favorites, Downloads, BelowDownloads, RecentDownloads, Link, Bundle };

class CZR_VyrnFileEntry {
 public:
  // Null: no such file, or a damaged one. A bundle is a folder with its members. On any thread.
  static EntryPtr FromFile(const CZR_Path& file);
  static EntryPtr FromPicture(PicturePtr picture, const CZR_Path& source);  // which may have gone
  static EntryPtr MakeFolder(FolderKind kind, const CZR_Path& path, std::string_view title = {});

  EntryKind kind = EntryKind::Folder;
  CZR_Path path{};    // of a member its bundle's; empty for the two lists
  CZR_String date{};  // of its last change, "2024-03-07"
  Design design{};    // tags and id of every kind; the rest is of design files
  bool hasInstructions = false;
  bool isMember = false, isBuiltIn = false;

  // Of a folder.
  FolderKind folderKind = FolderKind::Plain;
  Entries files{}, folders{};

  const CZR_String& GetTitle() const { return design.tags.title; }
  CZR_String GetTypeText() const;         // as the list of details has it
  std::string_view GetIndexType() const;  // as the databases have it
  CZR_String GetFolderKey() const;        // its folder; what comes with the program has a key, wherever that lies
  bool IsOwnFile() const { return !isMember && !isBuiltIn && kind != EntryKind::PatternImage; }
  bool CanTag() const { return IsOwnFile() && (kind == EntryKind::Project || design.id == 0); }

  // Null: the file has gone or is damaged, or is of another kind.
  ObjectPtr MakeObject(std::size_t item = 0, ImportReport* report = nullptr) const;
  PicturePtr MakePicture() const;
  void DrawThumbnail(CZR_DrawContext& context, const CZR_Rect& rect) const;
  // The same where it may take seconds: it needs nothing of the entry, and runs on any thread. Else empty.
  Painter GetSlowThumbnail() const;
  bool ExtractInstructions(const CZR_Path& folder) const;  // "index.html" is the first page
  WriteResult WriteMetadata(const Tags& tags);             // failed: it is as it was, like its file

 private:
  PicturePtr m_picture{};
};

CZR_Path ZR_GetFolderOfKey(std::string_view key);

// Fitted into the middle, as the library shows designs.
void ZR_DrawDesign(const CZR_VyrnObject& object, CZR_DrawContext& context, const CZR_Rect& rect);
void ZR_DrawFittedImage(const CZR_Image& image, CZR_DrawContext& context, const CZR_Rect& rect);
