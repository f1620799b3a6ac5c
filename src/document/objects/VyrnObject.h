// What a page holds: a tree of objects, each with an outline, a matrix, attributes, and what is built from it.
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

// What can be done through its public part is a function in another header of this folder: ObjectFamily.h has where it
// stands in the tree, ObjectShaping.h how it is moved and turned, ObjectHit.h what lies at a point, and so on.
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
  void SetId(std::int64_t id);  // readers; lifts the counter past it
  // A change that is seen, cut or saved: raises the stamps of the object and of all above it.
  void SetModified();
  std::uint64_t GetChangeStamp() const { return m_changeStamp; }  // of it and all below it; unique in the program
  // The place in the page's order, from 1, when the page last numbered its objects.
  std::int64_t GetTreeOrder() const { return m_treeOrder; }
  void SetTreeOrder(std::int64_t order) { m_treeOrder = order; }

  // The tree (ObjectTree.cpp)
  CZR_VyrnObject* GetParent() const { return m_parent; }
  CZR_VyrnPage* GetPage() const;                                            // null: it is on none
  std::span<const ObjectPtr> GetChildren() const { return m_children; }     // back to front
  CZR_VyrnObject* GetChild(std::size_t index) const;                        // null past the end
  virtual CZR_VyrnObject* InsertChild(ObjectPtr child, std::size_t index);  // past the end: in front of all
  CZR_VyrnObject* AddChild(ObjectPtr child) { return InsertChild(std::move(child), m_children.size()); }
  // In one pass, from the index on.
  void InsertChildren(std::vector<ObjectPtr> children, std::size_t index);
  void AddChildren(std::vector<ObjectPtr> children) { InsertChildren(std::move(children), m_children.size()); }
  // In one pass, each where its index says, by which they are sorted. They stay as they are: undo puts them back.
  void PutBackChildren(std::vector<PlacedChild> children);
  template <class Run>
  void WithoutChildren(Run run) const;  // as if it had none
  // In one pass, in the order of the tree; what is no child is passed over.
  std::vector<ObjectPtr> RemoveChildren(std::span<CZR_VyrnObject* const> children, Leaving how);
  std::vector<ObjectPtr> RemoveAllChildren(Leaving how);
  ObjectPtr RemoveChild(CZR_VyrnObject& child, Leaving how = Leaving::InPlace);  // null: it is none
  void MoveChildrenTo(CZR_VyrnObject& target);  // in front of what is there; if that is the parent, in its own place
  std::optional<std::size_t> IndexOfChild(const CZR_VyrnObject& child) const;
  // For one operation on many objects, which clears the marks that it sets.
  bool IsMarked() const { return m_marked; }
  void SetMarked(bool marked) { m_marked = marked; }
  // Several children keep their order among each other.
  void Restack(std::span<CZR_VyrnObject* const> children, Stacking how);
  // Calls visit for the object and all below it, parents first; visit may answer false to pass over what is below.
  template <class Visit>
  void Walk(Visit visit);
  template <class Visit>
  void Walk(Visit visit) const;

  // Copies (ObjectCopy.cpp)
  virtual ObjectPtr CreateInstance() const;  // new and empty, of the same class
  virtual ObjectPtr Duplicate(DuplicateFlags what, CopyFlags properties = CopyFlags::All) const;
  virtual void CopyPropertiesTo(CZR_VyrnObject& target, CopyFlags flags) const;
  virtual void Clear();  // outline, matrix, and all that is built from them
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
  // The object's own value, whoever answers for it. Setting it tells and builds nothing: files are read this way, and
  // then BuildResults makes what the values call for.
  template <class T>
  const T& GetOwn(const Attribute<T>& attribute) const;
  template <class T>
  void SetOwn(const Attribute<T>& attribute, const std::type_identity_t<T>& value);

  bool IsVisible() const { return GetOwn(Attributes::Visible); }
  bool IsLocked() const { return GetOwn(Attributes::Locked); }
  bool IsSelected() const;  // results are when their source is
  virtual void SetSelected(bool selected, bool withMembers = false);

  virtual bool CanBeCut() const;  // see ObjectCollect.h

  // Data of the design that it was made from; files list them.
  std::span<const std::uint32_t> GetDataIds(DataIds list) const;
  void SetDataIds(std::vector<std::uint32_t> ids, DataIds list);

  // Place and size (ObjectGeometry.cpp). Boxes of containers are made when asked: ask the root at the end of an edit,
  // before other threads read.
  virtual const CZR_DoubleRect& GetBounds() const;        // of the outline
  virtual const CZR_DoubleRect& GetVisualBounds() const;  // with all control points; all 0: there is nothing
  bool IsEmpty() const { return GetVisualBounds() == CZR_DoubleRect{}; }
  void OnBoundsChanged();  // the boxes above are out of date
  Point GetPosition() const;
  void SetPosition(double x, double y);
  Point GetCenter() const;
  Point GetSize() const;
  double GetWidth() const { return GetSize().x; }
  double GetHeight() const { return GetSize().y; }

  // Matrices (ObjectTransform.cpp). What is seen of an outline are its nodes' original positions, through the object's
  // own matrix and those above it. A given matrix acts on what is seen.
  const CZR_Matrix& GetTransform() const { return m_transform; }
  CZR_Matrix GetAncestorMatrix() const;     // of all above it
  CZR_Matrix GetAccumulatedMatrix() const;  // from original positions to the page
  virtual void Transform(const CZR_Matrix& matrix, TransformFlags flags);
  void UpdateTransform() { Transform({}, TransformFlags::None); }
  virtual void SetMatrix(const CZR_Matrix& matrix, TransformFlags flags);
  virtual void ApplyMatrix(const CZR_Matrix& matrix, TransformFlags flags);  // groups hand theirs to their members
  virtual void BakeTransform();  // what is shown becomes the geometry, also below it; nothing moves
  void FlattenGroupMatrix();     // a group's matrix into those of its members
  virtual void MapPoints(const std::function<Point(Point)>& map, TransformFlags flags);
  virtual void SaveTransformState();
  virtual void RestoreTransformState();

  // The outline (ObjectOutput.cpp)
  CZR_VyrnPathList& GetPathList() { return m_paths; }
  const CZR_VyrnPathList& GetPathList() const { return m_paths; }
  std::size_t GetPathCount() const { return GetRenderPathList(RenderFlags::Style).GetPaths().size(); }
  const CZR_VyrnPathList& GetRenderPathList(RenderFlags flags) const;

  // Drawing (ObjectDraw.cpp, ObjectMarkers.h). Markers and hairlines follow the context's scale.
  virtual void Draw(CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) const;
  virtual void DrawExtra(CZR_DrawContext&, DrawFlags) const {}  // pictures

  // PathListOwner
  void RecomputeBoundsFromPaths() override;
  void OnParentGroupPath() override;
  CZR_Color PathColor() const override { return GetStrokeColor().value; }

  // Results (ObjectEffects.cpp, ObjectShadow.cpp): built from the object, owned by it, moving with it.
  const CZR_VyrnObject* GetEffectObject() const { return const_cast<CZR_VyrnObject*>(this)->GetEffectObject(); }
  CZR_VyrnObject* GetEffectObject();
  CZR_VyrnObject* GetStyleObject() const;                           // its shadow
  CZR_VyrnObject* GetPatternObject() const;                         // what fills it
  CZR_VyrnObject* GetEffectOwner() const { return m_effectOwner; }  // whom it was built from
  void BuildResults();                                              // all of them, also below it
  void RebuildEffects();                                            // after the outline was edited, also below it
  void ApplyEffects();  // stones, a lattice or the shadow become its outline
  void ClearStyle();    // the shadow becomes its outline

  // Texts on a path (VyrnObjectGroupPath.h, ObjectEffects.h)
  virtual bool IsTextOnPath() const { return false; }
  virtual void LayoutOnPath() {}  // its path has changed

 protected:
  // Shows the outline through `own` in place of the object's matrix, and `outer` for those above it. Kinds with more
  // than an outline override it; it changes no matrix and tells nobody.
  virtual void Show(const CZR_Matrix& own, const CZR_Matrix& outer);
  // Folders and the root have no matrix of their own: members take what is done to them.
  bool PassesTransforms() const { return m_kind == ObjectKind::Folder || m_kind == ObjectKind::Root; }
  virtual void OnMemberMoved() {}  // by itself, or its nodes by hand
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
  void TakeMatrix(const CZR_Matrix& next);  // into its own, without showing it
  void TakeSavedState();
  void CommitShown(const CZR_Matrix& all);
  void CommitResults(const CZR_Matrix& all);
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

  // What operations on many objects touch comes first: 100,000 at once are normal.
  ObjectKind m_kind;
  bool m_selected = false;
  bool m_marked = false;
  mutable bool m_boundsStale = false;  // containers; then those above it are stale, too
  CZR_VyrnObject* m_parent = nullptr;
  std::int64_t m_id;
  std::vector<ObjectPtr> m_children;
  std::uint64_t m_changeStamp = 0;
  std::int64_t m_treeOrder = 0;
  CZR_VyrnObject* m_effectOwner = nullptr;
  std::unique_ptr<Extras> m_extras;
  CZR_Matrix m_transform;
  CZR_VyrnPathList m_paths;
  mutable std::unique_ptr<Boxes> m_boxes;  // of a container, when they were asked for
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

// Calls visit(parent, its) for each parent of the objects, which keep their order among each other.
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
