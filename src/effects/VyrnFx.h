// Turns objects into new, ordinary shapes by a warp. Nothing of it stays on the document. Pictures are left alone,
// together with what clips them or is their cut contour.
#pragma once

#include "effects/Warp.h"
#include "pathops/Inputs.h"

class CZR_VyrnProgress;

// The objects must not change while it lives, but by Apply.
class CZR_VyrnFx {
 public:
  explicit CZR_VyrnFx(ObjectSpan objects);

  const CZR_DoubleRect& GetSourceBounds() const { return m_bounds; }  // units

  // Any number of times; all below need one that has succeeded.
  Fx::Fault Compute(Warp warp);
  ObjectPtr CreateResultGroup() const;  // the preview: all that is to be seen in place of the objects, and the guide
  // Lines become curves. On a worker; false: cancelled.
  bool RefitResults(CZR_VyrnProgress* progress = nullptr);
  ObjectList Apply();  // once, in an open edit; what stands for the objects now

 private:
  struct Around {
    CZR_VyrnObject* text = nullptr;  // that it is a letter of, with its path if it has one
    PieceList groups{};              // from the outermost one that clips or masks: it is not the same without them
  };
  struct CZR_VyrnFxSourceEntry : Around {
    CZR_VyrnObject* object;
    bool isPicture = false;
    std::unique_ptr<CZR_VyrnPathList> result{};
    CZR_Matrix moved{};  // of its gradient
  };
  using Entry = CZR_VyrnFxSourceEntry;
  using MakeShape = ObjectPtr (CZR_VyrnFx::*)(const Entry&) const;

  void Collect(CZR_VyrnObject& object, Around around);
  Fx::Fault Translate(Entry& entry, const CZR_VyrnPathList& source) const;
  void CenterResults();
  ObjectPtr MakePreview(const Entry& entry) const;
  ObjectPtr MakeResult(const Entry& entry) const;  // once: it takes the paths
  std::vector<ObjectPtr> Gather(std::span<const Entry> entries, MakeShape make, std::size_t depth = 0) const;
  ObjectList ApplyInPlace();
  ObjectList ApplyGathered();

  ObjectList m_inputs;
  std::vector<Entry> m_entries;  // from the back
  CZR_DoubleRect m_bounds{};
  bool m_hasOutline = false;
  Warp m_warp{};
};
