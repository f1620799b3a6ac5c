// What the verbs of this folder work on, and how their results come into a page.
//
// Verbs read objects where they are seen and make new ones there, in units and on no page; those only read, and may run
// on workers. Verbs that change objects record them in the edit that is open, and work as well on objects of no page.
#pragma once

#include <span>
#include <vector>

#include "document/objects/ObjectFlags.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/VyrnPathList.h"

class CZR_VyrnPage;

using ObjectSpan = std::span<CZR_VyrnObject* const>;
using ObjectList = std::vector<CZR_VyrnObject*>;

// Outlines to work on, and those that were made for it: of a member of a clipping group only a part may be seen.
class PieceList : public std::vector<const CZR_VyrnObject*> {
 public:
  using vector::vector;
  void Keep(ObjectPtr made) {
    push_back(made.get());
    m_made.push_back(std::move(made));
  }

 private:
  std::vector<std::shared_ptr<const CZR_VyrnObject>> m_made;
};

inline constexpr CopyFlags kLook = CopyFlags::Stroke | CopyFlags::Fill | CopyFlags::Layer;
inline constexpr CopyFlags kLookAndName = kLook | CopyFlags::Names;

// What is left of a shape that is taken apart, combined or bent. Effects and shadow layers (Style) become its outline,
// but for piercing: a row of holes has no line that could be cut, so the outline below it is read, and what becomes of
// that is pierced anew.
inline constexpr RenderFlags kOutlineOfRemains = RenderFlags::Effects | RenderFlags::Style;
inline constexpr CopyFlags kLookOfRemains = kLookAndName | CopyFlags::Holes;

ObjectList ZR_OpenFolders(ObjectSpan objects);  // the objects in folders, in place of the folders
ObjectList ZR_GetLeaves(ObjectSpan objects);    // all without children, but for what clips their members
// True also for a picture in a group with what clips it, or with its cut line. Such things have no outline to combine
// or bend, and stay as they are.
bool ZR_IsPicture(const CZR_VyrnObject& object);
bool ZR_HavePictures(ObjectSpan objects);  // true also for objects that hold a picture
// A container with a picture is left out, and its other members stand for themselves.
ObjectList ZR_WithoutPictures(ObjectSpan objects);
// A letter stands for its text, and a text or its path for the pair: these cannot be replaced alone. Each comes once.
ObjectList ZR_WithWholeTexts(ObjectSpan objects);
ObjectList ZR_GetMembers(const CZR_VyrnObject& container);
// All in them that have an outline, as they are seen: without hidden members, what clipping groups hide, and what
// clips. The path that a text follows is never cut, and so is none of them.
PieceList ZR_GetPieces(const CZR_VyrnObject& object, RenderFlags read = RenderFlags::All);
PieceList ZR_GetPieces(ObjectSpan objects, RenderFlags read = RenderFlags::All);
ObjectList ZR_SortedFromBack(ObjectSpan objects);  // objects that are on no page stay in their order
// The object itself, or the text of a pair with its path; else null.
CZR_VyrnObject* ZR_TextOf(const CZR_VyrnObject& object);
// Whether all coordinates are numbers, and within some 500 m of the origin. If not, verbs fail.
bool ZR_IsInReach(const CZR_VyrnPathList& paths);

ObjectPtr ZR_NewShape();
ObjectPtr ZR_NewContainer(ObjectKind kind);  // Group or Folder
// The container gets the object's name, visibility and lock.
ObjectPtr ZR_NewContainerFor(const CZR_VyrnObject& object, ObjectKind kind);
// Gradients are copied as they are seen.
void ZR_CopyLook(const CZR_VyrnObject& from, CZR_VyrnObject& result, CopyFlags what);
// The copy looks the same outside of the object's groups.
ObjectPtr ZR_CopyAsSeen(const CZR_VyrnObject& object);
// Appends the sub-paths that stand for the object, where they are seen, and its data ids. An empty shape is then filled
// as that object is.
void ZR_AddOutline(const CZR_VyrnObject& object, CZR_VyrnObject& shape, RenderFlags read = RenderFlags::All);

// Changes that are gathered first, and made all at once or never. No object may come twice, or lie in another of them.
class Replacements {
 public:
  // Null: the object is deleted, and so is a group that this empties.
  void Replace(CZR_VyrnObject& old, ObjectPtr with);
  void Replace(CZR_VyrnObject& old, std::vector<ObjectPtr> with);
  // The object stays itself and gets the outline of the shape. `taken`: the results that the shape was made of; they
  // go.
  void SetOutline(CZR_VyrnObject& object, ObjectPtr shape, RenderFlags taken = RenderFlags::None);
  std::size_t GetCount() const { return m_replaced.size() + m_outlines.size(); }
  ObjectList Apply();  // the new objects. What has no parent is not replaced

 private:
  struct Replaced {
    CZR_VyrnObject* old;
    std::vector<ObjectPtr> with;
  };
  struct Outline {
    CZR_VyrnObject* object;
    ObjectPtr shape;
    RenderFlags taken;
  };
  void ApplyOutlines();
  static void ApplyIn(CZR_VyrnObject& parent, std::span<Replaced> replaced);

  std::vector<Replaced> m_replaced;
  std::vector<Outline> m_outlines;
};

// Deletes the inputs, except for their hidden members, and puts the result where the anchor was, or the input that
// holds it. Without a result, nothing changes.
CZR_VyrnObject* ZR_ReplaceWith(ObjectSpan inputs, const CZR_VyrnObject& anchor, ObjectPtr result);
