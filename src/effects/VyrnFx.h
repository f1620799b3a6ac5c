// Turns objects into new, ordinary shapes by a warp. Nothing of it stays on the document; pictures are left alone.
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
  void Apply();  // once, in an open edit

 private:
  struct CZR_VyrnFxSourceEntry {
    CZR_VyrnObject* object;
    CZR_VyrnObject* text;                        // that it is a letter of, with its path if it has one; else null
    std::unique_ptr<CZR_VyrnPathList> source{};  // flattened; null: a picture
    std::unique_ptr<CZR_VyrnPathList> result{};
  };
  using Entry = CZR_VyrnFxSourceEntry;

  void Collect(CZR_VyrnObject& object, CZR_VyrnObject* text);
  void CenterResults();
  ObjectPtr MakeResult(Entry& entry) const;
  void ApplyInPlace();
  void ApplyGathered();

  std::vector<Entry> m_entries;  // from the back
  CZR_DoubleRect m_bounds{};
  bool m_hasOutline = false;
  Warp m_warp{};
};
