// The name of a file or folder, and what is done with it. std::filesystem and the streams take GetPath().
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "core/Bytes.h"
#include "core/text/String.h"

class CZR_Path;
using CZR_PathList = std::vector<CZR_Path>;

// A value; compares exactly, but for one trailing '/'.
class CZR_Path {
 public:
  CZR_Path() = default;
  explicit CZR_Path(std::string_view text) : m_text(text) {}
  bool operator==(const CZR_Path& other) const;

  // Its text. The operations that change it return the path itself.
  const CZR_String& GetPath() const { return m_text; }
  bool IsEmpty() const { return m_text.empty(); }
  bool IsRelative() const;          // not empty, and not from a root of Linux or Windows
  CZR_String GetFilename() const;   // of "/a/b/" it is "b"
  CZR_String GetStem() const;       // the file name without its extension
  CZR_String GetExtension() const;  // without the '.'
  CZR_Path GetFolder() const;       // of a bare name the empty path, of "/" that itself

  CZR_Path& SetInFolder(std::string_view name, const CZR_Path& folder);
  CZR_Path& SetExtension(std::string_view extension);  // with or without its '.'; "" takes it away
  CZR_Path& ReplaceFilename(std::string_view name);    // in a path that ends with '/': the name in that folder
  CZR_Path& EnsureTrailingSlash();

  // What comes with the program.
  CZR_Path& SetToResourceFolder();
  bool SetToResource(std::string_view name);  // a file or folder in it; false, and unchanged, when there is none

  // In the known folders, which are made when they are missing.
  CZR_Path& SetInTemporaryFolder(std::string_view name);  // scratch of this run alone; goes when the program quits
  CZR_Path& SetInStateFolder(std::string_view name);      // this user's alone; outlasts a restart
  CZR_Path& SetInDocuments(std::string_view name);
  CZR_Path& SetOnDesktop(std::string_view name);
  CZR_Path& SetInApplicationSupport(std::string_view name);  // the user's data of all programs
  CZR_Path& SetInSharedFolder(std::string_view name);        // of all programs, for all users of the machine
  CZR_Path& SetInPreferences(std::string_view name);         // the user's settings of all programs
  CZR_Path& SetInApplicationFolder(std::string_view name);   // beside the program

  // The file system. A link counts as what it points to, but only the link itself is moved or deleted.
  bool FileExists() const;  // a file or a folder
  bool IsDirectory() const;
  bool CreateFolder() const;               // in an existing one; true when there is something already
  bool DeleteFile() const;                 // a folder with all in it; true when there is nothing
  bool DeleteFolder(bool force) const;     // without force only an empty one
  bool EmptyFolder(bool recursive) const;  // without recursive the folders in it stay
  CZR_PathList GetChildPaths() const;      // in no order, hidden ones too
  bool RenameFile(std::string_view name);  // in its folder, where the name must be free
  bool MoveFileToTrash() const;
  // Into the target, if that is a folder. The target is replaced when all has worked, and only with overwrite.
  bool MoveFileTo(const CZR_Path& target, bool overwrite);                           // the path follows the file
  std::optional<CZR_Path> CopyFileTo(const CZR_Path& target, bool overwrite) const;  // the copy's path

  std::optional<Bytes> ReadWholeFile() const;                                // an empty file is empty bytes
  bool WriteWholeFile(std::string_view bytes, bool overwrite = true) const;  // whole, or the old file stays

 private:
  CZR_String m_text{};
};

void ZR_SortByFileName(CZR_PathList& paths);  // case does not count

bool ZR_InitTemporaryFolder();    // deletes those of ended runs; false: it cannot be made
bool ZR_DeleteTemporaryFolder();  // with all in it
