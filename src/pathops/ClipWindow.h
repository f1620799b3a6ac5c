// What a clipping or masking group lets through of its members' outlines.
#pragma once

#include <map>
#include <mutex>
#include <optional>

#include "pathops/ClipperBridge.h"

class ClipWindow {
 public:
  explicit ClipWindow(const CZR_VyrnObject& group);  // of its front member

  // With the leaf's look, tool and preset; an area ends along the window's edge, lines just end there.
  // Null: nothing shows. None: it shows whole, or the window has no edge to go by.
  std::optional<ObjectPtr> Clip(const CZR_VyrnObject& leaf, bool asArea, RenderFlags read = RenderFlags::All) const;
  bool IsFilledBy(const CZR_VyrnObject& leaf) const;
  bool HidesAll() const { return m_rings && m_rings->empty(); }  // as a black mask does

 private:
  // Puts paths that show whole into `kept`, and those whose parts are to be found into `crossing`.
  void Sort(const CZR_VyrnPathList& paths, bool areStones, bool byWinding, CZR_VyrnPathList& kept,
            CZR_VyrnPathList& crossing) const;

  std::optional<IntPolygons> m_rings;  // none: it has no edge to go by
};

// Some effects put holes or stones along the edge of a filled shape, and stand for that edge. When the shape is
// clipped, they are laid anew along what is seen of it: if they were clipped like a picture, the new edge would have
// none.
bool ZR_GoesAlongEdge(const CZR_VyrnObject& leaf);  // whether it has such holes or stones
// All of them in a group, as they are cut. They are drawn over the group in place of its own, which the clip would
// halve at its edge.
PieceList ZR_GetSeenAlongEdges(const CZR_VyrnObject& group);

// Tells what is seen of the members of clipping groups. Whatever cuts their outlines, or makes new ones of them, must
// go by this. The objects must not change while it lives. Several threads may ask at once.
class SeenParts {
 public:
  explicit SeenParts(const CZR_VyrnObject* top = nullptr) : m_top(top) {}  // groups above it do not count

  // As ClipWindow::Clip, through all groups; what clips is not seen. Holes and stones along an edge are laid anew.
  std::optional<ObjectPtr> PartOf(const CZR_VyrnObject& leaf, RenderFlags read = RenderFlags::All) {
    return PartOf(leaf, leaf, true, read);
  }
  // The part of another outline that takes the leaf's place.
  std::optional<ObjectPtr> PartOf(const CZR_VyrnObject& outline, const CZR_VyrnObject& leaf, bool asArea,
                                  RenderFlags read = RenderFlags::All);
  const ClipWindow& GetWindow(const CZR_VyrnObject& group);

 private:
  struct Window {
    std::mutex making;
    std::optional<ClipWindow> window;
  };

  std::optional<ObjectPtr> Clip(const CZR_VyrnObject& outline, const CZR_VyrnObject& leaf, bool asArea,
                                RenderFlags read);

  const CZR_VyrnObject* m_top;
  std::mutex m_lock;
  std::map<const CZR_VyrnObject*, Window> m_windows;  // by their groups
};
