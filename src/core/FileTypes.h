// The kinds of files: one table serves opening, dropping, importing and every filter of a file dialog.
#pragma once

#include <span>
#include <string_view>
#include <vector>

// What opening a file of that type means.
enum class FileKind {
  Other,    // offered in dialogs, never opened by the main window
  Project,  // replaces or joins the open documents
  Drawing,  // imported as objects; the importer goes by the ending
  Image,    // imported as a picture
  Design,   // a design of the store or the library
  Order,    // what the store sends for the downloads
  Archive,  // a collection for the library
  Font,
};

struct FileType {
  std::string_view ending;       // "jpg"
  std::string_view description;  // "JPEG (*.jpg)"
  std::string_view endings{};    // all of them, "jpg;jpeg"; a saved file gets the first. Empty: only `ending`
  FileKind kind = FileKind::Other;

  std::vector<std::string_view> GetEndings() const;
};

const FileType* ZR_FindFileType(std::string_view ending);  // in capitals or not; null: unknown
