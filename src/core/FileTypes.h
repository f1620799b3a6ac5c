// Names of file types in file dialogs, their other endings, and which types are more than a drawing. A format needs a
// row here only if "DXF (*.dxf)" does not describe it.
#pragma once

#include <span>
#include <string_view>
#include <vector>

// What opening a file of that type means.
enum class FileKind {
  Other,    // imported, if formats/ has an importer for it
  Project,  // replaces or joins the open documents
  Design,   // a design of the store or the library
  Order,    // what the store sends for the downloads
  Archive,  // a collection for the library
};

struct FileType {
  std::string_view ending;       // "jpg"
  std::string_view description;  // "JPEG (*.jpg)"
  std::string_view endings{};    // all of them, "jpg;jpeg"; a saved file gets the first. Empty: only `ending`
  FileKind kind = FileKind::Other;

  std::vector<std::string_view> GetEndings() const;
};

const FileType* ZR_FindFileType(std::string_view ending);  // in capitals or not; null: unknown
