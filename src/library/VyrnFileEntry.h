// What a library shows: folders, and the designs in them. Entries are shared, so that search results and a chosen
// pattern still work when another folder is shown. Each use of a design makes a new object.
#pragma once

#include <functional>

#include "library/DesignFile.h"
#include "raster/Picture.h"

struct ImportReport;
class CZR_VyrnFileEntry;
using EntryPtr = std::shared_ptr<CZR_VyrnFileEntry>;
using Entries = std::vector<EntryPtr>;
using Painter = std::function<void(CZR_DrawContext&, const CZR_Rect&)>;

// PatternImage: made of a picture that is no file of the library; Pattern: a pattern's file.
enum class EntryKind { Folder, Svg, Project, Design, PatternImage, Pattern, Mat, Font };
enum class FolderKind { Plain, BuiltIn, Own, Favorites, Downloads, BelowDownloads, RecentDownloads, Link, Bundle };

class CZR_VyrnFileEntry {
 public:
  // Null: the file is missing or damaged. A bundle gives a folder with its designs. On any thread.
  static EntryPtr FromFile(const CZR_Path& file);
  static EntryPtr FromPicture(PicturePtr picture, const CZR_Path& source);  // `source` may have gone
  static EntryPtr MakeFolder(FolderKind kind, const CZR_Path& path, std::string_view title = {});

  EntryKind kind = EntryKind::Folder;
  CZR_Path path{};    // a design in a bundle has the bundle's path; favourites and recent downloads have none
  CZR_String date{};  // of its last change, "2024-03-07"
  Design design{};    // tags and id are there for every kind; the rest only for design files
  bool hasInstructions = false;
  bool isMember = false;   // one design of several in a bundle
  bool isBuiltIn = false;  // comes with the program

  // The rest of the data is only for folders.
  FolderKind folderKind = FolderKind::Plain;
  Entries files{}, folders{};

  const CZR_String& GetTitle() const { return design.tags.title; }
  CZR_String GetTypeText() const;         // the kind as the list of details shows it
  std::string_view GetIndexType() const;  // the kind as the databases store it
  CZR_String GetFolderKey() const;  // names its folder in the databases; the program's own folders have fixed keys
  bool IsOwnFile() const { return !isMember && !isBuiltIn && kind != EntryKind::PatternImage; }
  bool CanTag() const { return IsOwnFile() && (kind == EntryKind::Project || design.id == 0); }

  // Null: the file has gone, is damaged, or is of another kind.
  ObjectPtr MakeObject(std::size_t item = 0, ImportReport* report = nullptr) const;
  PicturePtr MakePicture() const;
  void DrawThumbnail(CZR_DrawContext& context, const CZR_Rect& rect) const;
  // Gives a function that draws the thumbnail if that may take seconds: it can run on any thread, even when the entry
  // has gone. Otherwise empty.
  Painter GetSlowThumbnail() const;
  bool ExtractInstructions(const CZR_Path& folder) const;  // "index.html" is the first page
  WriteResult WriteMetadata(const Tags& tags);             // failed: entry and file are as they were

 private:
  PicturePtr m_picture{};
};

CZR_Path ZR_GetFolderOfKey(std::string_view key);

// Fits a design into the middle of the rectangle, as the library shows it.
void ZR_DrawDesign(const CZR_VyrnObject& object, CZR_DrawContext& context, const CZR_Rect& rect);
void ZR_DrawFittedImage(const CZR_Image& image, CZR_DrawContext& context, const CZR_Rect& rect);
