// A list of objects that does not own them: a page's selection, or what an operation works on.
//
// Lengths are inches, angles degrees; boxes have 96 units an inch.
#pragma once

#include <typeinfo>
#include <unordered_set>

#include "document/objects/Attributes.h"
#include "document/objects/ObjectPtr.h"
#include "document/selection/VyrnNodeSelection.h"

class CZR_DrawContext;
class CZR_VyrnPage;

class CZR_VyrnSelection {
 public:
  // With a page it is that page's selection, and its objects know that they are selected. Without one it is a plain
  // list, and listing an object does not change it.
  explicit CZR_VyrnSelection(CZR_VyrnPage* page = nullptr) : m_page(page) {}
  CZR_VyrnSelection(const CZR_VyrnSelection&) = delete;
  CZR_VyrnSelection& operator=(const CZR_VyrnSelection&) = delete;

  // Adding an object removes those below it from the list. Locked objects are never added,
  // hidden ones only with Hidden.
  enum class Adding : unsigned { None = 0, Toggle = 1, Hidden = 2 };
  void Add(CZR_VyrnObject& object, Adding how = Adding::None);
  void Add(std::span<CZR_VyrnObject* const> objects);
  bool Remove(CZR_VyrnObject& object);  // a selected group's other members stay selected; false: it was not selected
  void Clear();
  void ForgetObjects(std::span<const ObjectPtr> leaving);  // they and all objects below them leave the page

  std::span<CZR_VyrnObject* const> GetObjects() const { return m_objects; }
  bool IsEmpty() const { return m_objects.empty(); }
  std::size_t GetCount() const { return m_objects.size(); }
  CZR_VyrnObject* GetAt(std::size_t index) const;  // null past the end
  CZR_VyrnObject* GetSingle() const;               // null: none or several
  bool Contains(const CZR_VyrnObject& object) const;
  bool ContainsOrInside(const CZR_VyrnObject& object) const;
  std::size_t CountObjects() const;  // folders count by what they hold
  CZR_VyrnObject* GetLastFolder() const;
  CZR_VyrnObject* GetSinglePathObject() const;
  CZR_VyrnObject* GetSingleText() const;
  CZR_VyrnObject* GetBackmostTopObject() const;
  bool HasSeveralItems() const;  // also true for a single group with several members
  bool HasSeveralPaths() const;
  bool CanUngroup() const;
  bool HasGroupOrText() const;
  void SortByPageOrder();  // the backmost first; without a page, by the numbers that the objects had last

  void Draw(CZR_DrawContext& context, DrawFlags flags) const;

  // The selected nodes. On a closed path, the last node also stands for the first.
  CZR_VyrnNodeSelection& GetNodes() { return m_nodes; }
  const CZR_VyrnNodeSelection& GetNodes() const { return m_nodes; }
  void SelectNodesInRect(bool clearFirst, const CZR_DoubleRect& rect);
  bool textEditActive = false;  // the user types into a text of this page

  std::vector<std::int64_t> GetSerials() const;  // the ids of the objects, for undo

  // All selected objects as one block (SelectionTransform.cpp)
  enum class Boxes { All, FirstOnly };
  CZR_DoubleRect GetBounds(Boxes which = Boxes::All) const;
  CZR_DoubleRect GetVisualBounds(Boxes which = Boxes::All) const;  // with handles
  CZR_DoubleRect GetBoundsInches() const;
  Point GetPosition() const;
  Point GetSize() const;
  Point GetCenter() const;
  void SetPosition(double x, double y);
  void Move(double dx, double dy);
  // As Move, but first gives the matrices of groups to their members, as SetSize does.
  void Nudge(double dx, double dy);
  struct Sizing {
    bool keepProportions = false, scaleStroke = false;
  };
  void SetSize(Sizing how, double width, double height);
  void SetWidth(Sizing how, double width) { SetSize(how, width, GetSize().y); }
  void SetHeight(Sizing how, double height) { SetSize(how, GetSize().x, height); }
  void Rotate(double degrees);  // each object about its own RotationCenter
  void RotateSkew(double degreesX, double degreesY);
  void FlipHorizontal(std::optional<double> axis = {});
  void FlipVertical(std::optional<double> axis = {});
  void MapPoints(const std::function<Point(Point)>& map, TransformFlags flags);
  // Moves nothing, but makes nodes of what is seen (with Bake), or gives the matrices of groups to their members. This
  // is done to all of each object that lies directly in the root.
  void ApplyIdentityTransform(TransformFlags flags);
  void FlattenGroupMatrices();
  // A drag saves the matrices when it begins, and each of its steps starts from them.
  void SaveTransformState();
  void RestoreTransformState();
  void EndTransform() { m_transformSaved = false; }

  // Attributes (SelectionStyle.cpp): reading one gives the answer for all objects, setting it changes all of them.
#define ATTRIBUTE(name, type, ...)                                       \
  Common<type> GetCommon##name() const { return Get(Attributes::name); } \
  void Set##name(const type& value) { Set(Attributes::name, value); }
#define RARE ATTRIBUTE
#include "document/objects/Attributes.inc"
#undef ATTRIBUTE
#undef RARE
  template <class T>
  Common<T> Get(const Attribute<T>& attribute) const;
  template <class T>
  void Set(const Attribute<T>& attribute, const std::type_identity_t<T>& value);
  // The settings of the first effect of that kind, also within groups. Objects without one do not count; Mixed: other
  // objects have other settings.
  Common<EffectPtr> GetCommonEffect(const std::type_info& kind) const;  // `kind`: the class of the settings
  // Block: one gradient runs across all objects.
  enum class GradientSpan { Block, EachObject };
  void SetGradientOver(const GradientPtr& gradient, GradientSpan span);
  void SetGradientLine(Point from, Point to);
  void SetOutlineStyle(OutlineStyle style);  // a shadow layer is built from an outline whose matrix is baked
  void ReversePaths();
  void ClosePaths();
  void RebuildEffects();
  void RemoveEffects();
  bool HasEffects() const;

 private:
  bool AddQuietly(CZR_VyrnObject& object, Adding how);  // false: the selection stays as it was
  void SplitSelectedAncestors(CZR_VyrnObject& object);
  void FlattenUnlessDragged();
  void OnChanged();
  template <class Change>
  void ForEach(Change change) {
    for (CZR_VyrnObject* object : m_objects) change(*object);
  }

  std::vector<CZR_VyrnObject*> m_objects;              // in the order in which they were selected
  std::unordered_set<const CZR_VyrnObject*> m_listed;  // used without a page; with one, the objects are marked
  CZR_VyrnNodeSelection m_nodes;
  CZR_VyrnPage* m_page;
  bool m_transformSaved = false;  // a drag goes on
};
