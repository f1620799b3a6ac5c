// Copies of the objects that were copied last. The system's clipboard only tells that they are the newest content.
#pragma once

#include <set>
#include <span>
#include <vector>

#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"

class CZR_VyrnPage;

class CZR_VyrnObjectClipboard {
 public:
  void CopyFrom(CZR_VyrnPage& page);  // what is selected there; nothing selected: it is empty afterwards
  void TakeNames() { m_pastes = 0; }  // the objects go: what is pasted first is not numbered
  bool IsEmpty() const { return m_copies.empty(); }
  std::span<const ObjectPtr> GetCopies() const { return m_copies; }

  enum class Place { Same, Beside };  // Beside: a quarter inch further with every time
  // Into an edit: the pasted objects are selected, and numbered behind their names.
  void PasteInto(CZR_VyrnPage& page, Place place);
  // Rows and columns, a tenth of an inch apart, in a folder. They take the place of what was copied, unless that has
  // changed since: it would lie across them. False: not even one copy fits.
  bool FillArea(CZR_VyrnPage& page, const CZR_DoubleRect& inches) const;

 private:
  std::vector<ObjectPtr> m_copies;  // from the back
  std::set<std::pair<std::int64_t, std::uint64_t>> m_copied;  // ids and change stamps of what these were made of
  CZR_DoubleRect m_bounds{};        // of all, inches
  double m_offset = 0;              // inches, right and down
  int m_pastes = 1;
};

// Into an edit: copies of what is selected come to the same places of the other page. False: nothing is selected.
bool ZR_SendToPage(CZR_VyrnPage& from, CZR_VyrnPage& to, bool keepSource);
