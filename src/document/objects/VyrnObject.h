// An object of a page. Objects form a tree; each has an outline, a matrix, attributes, and
// results that are built from it.
//
// Lengths and points are inches where a function says nothing else; boxes, matrices and nodes have 96 units an inch.
#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

#include "document/objects/Attributes.h"
#include "document/objects/ObjectFlags.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/PathListOwner.h"
#include "geometry/VyrnPathList.h"

class CZR_DrawContext;
class CZR_VyrnPage;

struct PlacedChild {
  std::size_t index;
  ObjectPtr object;
};

// Has only what needs its private part. All else that can be done with an object is a function in another header of
// this folder: ObjectFamily.h for its place in the tree, ObjectShaping.h to move and turn it, ObjectHit.h to find what
// lies at a point, and so on.
class CZR_VyrnObject : public PathListOwner {
 public:
  explicit CZR_VyrnObject(ObjectKind kind = ObjectKind::Object);
  CZR_VyrnObject(const CZR_VyrnObject&) = delete;
  CZR_VyrnObject& operator=(const CZR_VyrnObject&) = delete;
  ~CZR_VyrnObject() override;

  // Identity (VyrnObject.cpp)
  ObjectKind GetKind() const { return m_kind; }
  bool IsText() const { return m_kind == ObjectKind::Text; }
  bool IsContainer() const { return m_kind == ObjectKind::Group || m_kind == ObjectKind::Folder; }
  bool IsRoot() const { return m_kind == ObjectKind::Root; }
  virtual bool IsGroup() const { return false; }
  std::int64_t GetId() const { return m_id; }
  void SetId(std::int64_t id);  // for readers; raises the counter past that id
  // Call it after a change that is seen, cut or saved. It raises the stamps of the object and of all above it.
  void SetModified();
  std::uint64_t GetChangeStamp() const { return m_changeStamp; }  // of it and all below it; unique in the program
  // The object's place in the page's order, from 1, as the page last numbered its objects.
  std::int64_t GetTreeOrder() const { return m_treeOrder; }
  void SetTreeOrder(std::int64_t order) { m_treeOrder = order; }

  // The tree (ObjectTree.cpp)
  CZR_VyrnObject* GetParent() const { return m_parent; }
  CZR_VyrnPage* GetPage() const;                                            // null: it is on none
  std::span<const ObjectPtr> GetChildren() const { return m_children; }     // back to front
  CZR_VyrnObject* GetChild(std::size_t index) const;                        // null past the end
  virtual CZR_VyrnObject* InsertChild(ObjectPtr child, std::size_t index);  // past the end: in front of all
  CZR_VyrnObject* AddChild(ObjectPtr child) { return InsertChild(std::move(child), m_children.size()); }
  // Inserts all in one pass, from that index on.
  void InsertChildren(std::vector<ObjectPtr> children, std::size_t index);
  void AddChildren(std::vector<ObjectPtr> children) { InsertChildren(std::move(children), m_children.size()); }
  // For undo: inserts all in one pass, each at its own index, by which they must be sorted. Nothing in them is changed.
  void PutBackChildren(std::vector<PlacedChild> children);
  // Calls `run` while the object has no children, to copy or write it without them.
  template <class Run>
  void WithoutChildren(Run run) const;
  // Removes all in one pass, and gives them in the tree's order. Objects that are no children are passed over.
  std::vector<ObjectPtr> RemoveChildren(std::span<CZR_VyrnObject* const> children, Leaving how);
  std::vector<ObjectPtr> RemoveAllChildren(Leaving how);
  ObjectPtr RemoveChild(CZR_VyrnObject& child, Leaving how = Leaving::InPlace);  // null: it is no child
  // In front of the target's children; if the target is the parent, in place of this object.
  void MoveChildrenTo(CZR_VyrnObject& target);
  std::optional<std::size_t> IndexOfChild(const CZR_VyrnObject& child) const;
  // A mark for one operation on many objects, which clears it again.
  bool IsMarked() const { return m_marked; }
  void SetMarked(bool marked) { m_marked = marked; }
  // Changes their place among the children; they keep their order among each other.
  void Restack(std::span<CZR_VyrnObject* const> children, Stacking how);
  // Calls visit for the object and all below it, parents first. If visit gives false, what lies
  // below that object is skipped.
  template <class Visit>
  void Walk(Visit visit);
  template <class Visit>
  void Walk(Visit visit) const;

  // Copies (ObjectCopy.cpp)
  virtual ObjectPtr CreateInstance() const;  // a new, empty object of the same class
  virtual ObjectPtr Duplicate(DuplicateFlags what, CopyFlags properties = CopyFlags::All) const;
  virtual void CopyPropertiesTo(CZR_VyrnObject& target, CopyFlags flags) const;
  virtual void Clear();  // empties the outline, the matrix, and all results
  void ClearPaths();

  // Attributes (Attributes.inc, Attributes.cpp): Common<FillType> GetFillType() const, bool SetFillType(const
  // FillType&) and so on. A setter answers false when it refuses the value.
#define ATTRIBUTE(name, type, ...)                                 \
  Common<type> Get##name() const { return Get(Attributes::name); } \
  bool Set##name(const type& value) { return Set(Attributes::name, value); }
#define RARE ATTRIBUTE
#include "document/objects/Attributes.inc"
#undef ATTRIBUTE
#undef RARE
  template <class T>
  Common<T> Get(const Attribute<T>& attribute) const;
  template <class T>
  bool Set(const Attribute<T>& attribute, const std::type_identity_t<T>& value);
  // The object's own value, even where members answer for it. SetOwn tells nobody and builds nothing: readers use it,
  // and then call BuildResults.
  template <class T>
  const T& GetOwn(const Attribute<T>& attribute) const;
  template <class T>
  void SetOwn(const Attribute<T>& attribute, const std::type_identity_t<T>& value);

  bool IsVisible() const { return GetOwn(Attributes::Visible); }
  bool IsLocked() const { return GetOwn(Attributes::Locked); }
  bool IsSelected() const;  // a result is selected when its source is
  virtual void SetSelected(bool selected, bool withMembers = false);

  virtual bool CanBeCut() const;  // see ObjectCollect.h

  // Numbers from the library design that the object was made from; files keep them.
  std::span<const std::uint32_t> GetDataIds(DataIds list) const;
  void SetDataIds(std::vector<std::uint32_t> ids, DataIds list);

  // Place and size (ObjectGeometry.cpp). The boxes of containers are made when they are asked for, which changes the
  // container. Ask the root at the end of an edit, before other threads read.
  virtual const CZR_DoubleRect& GetBounds() const;        // the box around the outline
  virtual const CZR_DoubleRect& GetVisualBounds() const;  // around outline and control points; all 0: there is nothing
  bool IsEmpty() const { return GetVisualBounds() == CZR_DoubleRect{}; }
  void OnBoundsChanged();  // call it when the boxes are out of date
  Point GetPosition() const;
  void SetPosition(double x, double y);
  Point GetCenter() const;
  Point GetSize() const;
  double GetWidth() const { return GetSize().x; }
  double GetHeight() const { return GetSize().y; }

  // Matrices (ObjectTransform.cpp). An outline is seen where its nodes' original positions come to lie through the
  // object's matrix and those above it. A matrix that a function takes acts on what is seen.
  const CZR_Matrix& GetTransform() const { return m_transform; }
  CZR_Matrix GetAncestorMatrix() const;     // of all objects above it
  CZR_Matrix GetAccumulatedMatrix() const;  // from original positions to the page
  // Shows the object transformed. With Store its matrix takes that, too.
  virtual void Transform(const CZR_Matrix& matrix, TransformFlags flags);
  void UpdateTransform() { Transform({}, TransformFlags::None); }
  // Shows the object through this matrix in place of its own, which it replaces with Store.
  virtual void SetMatrix(const CZR_Matrix& matrix, TransformFlags flags);
  // Transforms the object for good: its nodes with Bake, or else its matrix, which a group passes on to its members.
  virtual void ApplyMatrix(const CZR_Matrix& matrix, TransformFlags flags);
  virtual void BakeTransform();  // makes nodes of what is shown, also below it; nothing moves on the mat
  void FlattenGroupMatrix();     // multiplies a group's matrix into those of its members
  virtual void MapPoints(const std::function<Point(Point)>& map, TransformFlags flags);
  // For drags, whose steps all start from the state before: the matrix, the stroke's width and the gradient.
  virtual void SaveTransformState();
  virtual void RestoreTransformState();

  // The outline (ObjectOutput.cpp)
  CZR_VyrnPathList& GetPathList() { return m_paths; }
  const CZR_VyrnPathList& GetPathList() const { return m_paths; }
  std::size_t GetPathCount() const { return GetRenderPathList(RenderFlags::Style).GetPaths().size(); }
  const CZR_VyrnPathList& GetRenderPathList(RenderFlags flags) const;

  // Drawing (ObjectDraw.cpp, ObjectMarkers.h). Markers and hairlines follow the context's scale.
  virtual void Draw(CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) const;
  virtual void DrawExtra(CZR_DrawContext&, DrawFlags) const {}  // draws pictures

  // PathListOwner
  void RecomputeBoundsFromPaths() override;
  void OnParentGroupPath() override;  // called when nodes were moved: a text along the outline follows them
  CZR_Color PathColor() const override { return GetStrokeColor().value; }

  // Results (ObjectEffects.cpp, ObjectShadow.cpp) are built from the object, belong to it, and move with it.
  const CZR_VyrnObject* GetEffectObject() const { return const_cast<CZR_VyrnObject*>(this)->GetEffectObject(); }
  CZR_VyrnObject* GetEffectObject();
  CZR_VyrnObject* GetStyleObject() const;                           // the shadow layer
  CZR_VyrnObject* GetPatternObject() const;                         // the pattern that fills it
  CZR_VyrnObject* GetEffectOwner() const { return m_effectOwner; }  // the object from which this result was built
  void BuildResults();                                              // builds all results, also of objects below it
  void RebuildEffects();  // call it after the outline was edited; also for objects below it
  void ApplyEffects();    // makes the outline of the effect, or of the shadow, the object's own
  void ClearStyle();      // makes the shadow's outline the object's own

  // Texts on a path (VyrnObjectGroupPath.h, ObjectEffects.h)
  virtual bool IsTextOnPath() const { return false; }
  virtual void LayoutOnPath() {}  // called when its path has changed

 protected:
  // Shows the outline through `own` in place of the object's matrix, and through `outer` in place of those above it. It
  // changes no matrix and tells nobody. Kinds with more than an outline override it.
  virtual void Show(const CZR_Matrix& own, const CZR_Matrix& outer);
  // True for folders and the root, which have no matrix of their own: their members take what is done to them.
  bool PassesTransforms() const { return m_kind == ObjectKind::Folder || m_kind == ObjectKind::Root; }
  virtual void OnMemberMoved() {}  // a member was moved by itself, or its nodes were
  virtual bool CanBeFilled() const { return true; }

 private:
  struct Extras;      // rare things, made on first use
  struct SavedState;  // between SaveTransformState and RestoreTransformState

  struct Boxes {
    CZR_DoubleRect bounds{}, visual{};
  };

  Extras& NeedExtras();
  template <class Visit>
  void ForEachResult(Visit visit);
  void TakeMatrix(const CZR_Matrix& next);  // sets its matrix, and does not show it
  void TakeSavedState();
  void CommitShown(const CZR_Matrix& all);
  void CommitResult(const CZR_Matrix& outer);
  void BakeShown(const CZR_Matrix& outer);
  void HandMatrixDown();
  void MapOutline(const std::function<Point(Point)>& map, TransformFlags flags, const CZR_Matrix& all);
  std::vector<ObjectPtr> TakeMarkedChildren(Leaving how);
  const Boxes& SettleBounds() const;
  template <class T>
  bool SetItself(const Attribute<T>& attribute, const T& value);
  template <class T>
  bool Accepts(const Attribute<T>& attribute, const T& value) const;
  void AfterSetting(AttributeId id, bool changed);
  void AdoptResult(ObjectPtr Extras::*slot, ObjectPtr result);
  void TakeOutlineOf(ObjectPtr result);
  void CopyResultsTo(CZR_VyrnObject& copy) const;
  void RebuildShadow();
  void BuildPattern();

  // The members that operations on many objects read come first: 100,000 objects at once are normal.
  ObjectKind m_kind;
  bool m_selected = false;
  bool m_marked = false;
  mutable bool m_boundsStale = false;  // of a container: then the boxes of those above it are stale, too
  CZR_VyrnObject* m_parent = nullptr;
  std::int64_t m_id;
  std::vector<ObjectPtr> m_children;
  std::uint64_t m_changeStamp = 0;
  std::int64_t m_treeOrder = 0;
  CZR_VyrnObject* m_effectOwner = nullptr;
  std::unique_ptr<Extras> m_extras;
  CZR_Matrix m_transform;
  CZR_VyrnPathList m_paths;
  mutable std::unique_ptr<Boxes> m_boxes;  // of a container: null until they are asked for
  std::unique_ptr<SavedState> m_saved;
  ObjectLook m_look;
};

template <class Run>
void CZR_VyrnObject::WithoutChildren(Run run) const {
  auto& children = const_cast<std::vector<ObjectPtr>&>(m_children);
  std::vector<ObjectPtr> hidden = std::exchange(children, {});
  run();
  children = std::move(hidden);
}

template <class Visit>
void CZR_VyrnObject::Walk(Visit visit) {
  if constexpr (std::is_void_v<std::invoke_result_t<Visit&, CZR_VyrnObject&>>) {
    visit(*this);
  } else if (!visit(*this)) {
    return;
  }
  for (const ObjectPtr& child : m_children) child->Walk(std::ref(visit));
}

template <class Visit>
void CZR_VyrnObject::Walk(Visit visit) const {
  const_cast<CZR_VyrnObject*>(this)->Walk([&visit](const CZR_VyrnObject& object) { return visit(object); });
}

// Calls visit(parent, children) for each parent, with those of the objects that are its children, in their order here.
template <class Visit>
void ZR_ForEachParent(std::vector<CZR_VyrnObject*> objects, Visit visit) {
  if (!std::ranges::is_sorted(objects, {}, &CZR_VyrnObject::GetParent)) {
    std::ranges::stable_sort(objects, {}, &CZR_VyrnObject::GetParent);
  }
  for (auto from = objects.begin(); from != objects.end();) {
    CZR_VyrnObject* const parent = (*from)->GetParent();
    const auto to =
        std::find_if(from, objects.end(), [&](const auto* object) { return object->GetParent() != parent; });
    if (parent) visit(*parent, std::span<CZR_VyrnObject* const>(from, to));
    from = to;
  }
}
