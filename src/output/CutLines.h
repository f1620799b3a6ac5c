// The lines of a page that are cut through, for files by which somebody else prints and cuts. Make a new one after each
// edit of the page.
#pragma once

#include <string_view>

class CZR_VyrnObject;
class CZR_VyrnPage;

// The ink of a fold or a perforation: the name of a spot colour by which print shops know such lines. The line's own
// name has it, or that of a group around it. Empty: the line is neither.
std::string_view ZR_GetFoldInk(const CZR_VyrnObject& line);

class CutLines {
 public:
  CutLines(const CZR_VyrnPage& page, bool selectionOnly);

  bool IsEmpty() const { return m_isEmpty; }
  // The ink by which a file for print and cut tells what is to be done along a line. Empty: the line is printed.
  std::string_view GetInk(const CZR_VyrnObject& object) const;

 private:
  // If the user has set some lines to be cut out of a print, all others belong to the picture, except weeding lines.
  bool GoesThrough(const CZR_VyrnObject& object) const;

  bool m_areMarked = false;  // some are set so
  bool m_isEmpty = true;
};
