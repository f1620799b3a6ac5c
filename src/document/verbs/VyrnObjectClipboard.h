// Keeps copies of the objects that were copied last. The system's clipboard only tells whether
// they are its newest content.
#pragma once

#include <set>
#include <span>
#include <vector>

#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"

class CZR_VyrnPage;

class CZR_VyrnObjectClipboard {
 public:
  void CopyFrom(CZR_VyrnPage& page);  // copies the selected objects; without a selection it is empty afterwards
  void TakeNames() { m_pastes = 0; }  // for Cut: what is pasted first keeps its name, without a number
  bool IsEmpty() const { return m_copies.empty(); }

  enum class Place { Same, Beside };  // Beside: each time a quarter inch further
  // Pastes within an open edit. The pasted objects are selected, and a number is added to their names.
  void PasteInto(CZR_VyrnPage& page, Place place);
  // Fills an area with copies in rows and columns, a tenth of an inch apart, in a folder. They replace the
  // objects that were copied, which would lie across them, unless these have changed since. False: there is
  // no room for even one copy, or for more than 100,000. `include` makes their box (units) as large as what a copy
  // hides.
  using Include = void (*)(CZR_DoubleRect& box, const CZR_VyrnObject& copy);
  bool FillArea(
      CZR_VyrnPage& page, const CZR_DoubleRect& inches, Include include = [](auto&, const auto&) {}) const;

 private:
  std::vector<ObjectPtr> m_copies;                            // the backmost first
  std::set<std::pair<std::int64_t, std::uint64_t>> m_copied;  // ids and change stamps of the objects that were copied
  CZR_DoubleRect m_bounds{};                                  // inches: around all of them
  double m_offset = 0;                                        // inches: how far right and down the last paste was moved
  int m_pastes = 1;  // the number behind the names of what is pasted next; 0: none
};

// Puts copies of the selected objects at the same places of another page, within an open edit.
// False: nothing is selected.
bool ZR_SendToPage(CZR_VyrnPage& from, CZR_VyrnPage& to, bool keepSource);
