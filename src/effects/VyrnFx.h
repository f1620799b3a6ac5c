// Turns objects into new, ordinary shapes by a warp; the document keeps no trace of the warp. Pictures are left alone,
// and so is what clips them or is their cut contour.
#pragma once

#include "effects/Warp.h"
#include "pathops/Inputs.h"

class CZR_VyrnProgress;

// Apart from Apply, nothing may change the objects while it lives.
class CZR_VyrnFx {
 public:
  explicit CZR_VyrnFx(ObjectSpan objects);

  const CZR_DoubleRect& GetSourceBounds() const { return m_bounds; }  // units

  // Warps the outlines, as often as needed. All functions below need one call that has succeeded.
  Fx::Fault Compute(Warp warp);
  ObjectPtr CreateResultGroup() const;  // the preview: all that is seen in place of the objects, and the guide
  // Replaces runs of short lines by curves. It may be left out; else call it before Apply, on a worker. False:
  // cancelled.
  bool RefitResults(CZR_VyrnProgress* progress = nullptr);
  ObjectList Apply();  // call it once, in an open edit; gives the objects that now stand for the old ones

 private:
  struct Around {
    CZR_VyrnObject* old = nullptr;  // goes when the result comes: the object, or its text, with the path if it has one
    PieceList groups{};  // from the outermost that clips or masks the object: it must be warped as they show it
  };
  struct CZR_VyrnFxSourceEntry : Around {
    const CZR_VyrnObject* object;
    bool isPicture = false;
    std::unique_ptr<CZR_VyrnPathList> result{};
    CZR_Matrix moved{};  // the matrix by which the object's gradient was moved
  };
  using Entry = CZR_VyrnFxSourceEntry;
  using MakeShape = ObjectPtr (CZR_VyrnFx::*)(const Entry&) const;

  void Collect(CZR_VyrnObject& object, Around around);
  void AddOutline(const CZR_VyrnObject& object, const Around& around);
  Fx::Fault Translate(Entry& entry, const CZR_VyrnPathList& source) const;
  void CenterResults();
  ObjectPtr MakePreview(const Entry& entry) const;
  ObjectPtr MakeResult(const Entry& entry) const;  // call it only once: it takes the entry's paths
  std::vector<ObjectPtr> Gather(std::span<const Entry> entries, MakeShape make, std::size_t depth = 0) const;
  ObjectList ApplyInPlace();
  ObjectList ApplyGathered();

  ObjectList m_inputs;
  std::vector<PieceList> m_letters{};  // these own some of the entries' outlines
  std::vector<Entry> m_entries;        // the backmost first
  CZR_DoubleRect m_bounds{};
  bool m_hasOutline = false;
  Warp m_warp{};
};
