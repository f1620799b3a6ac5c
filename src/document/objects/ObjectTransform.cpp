// Matrices of objects.
//
// A node is seen at original x own matrix x those of all groups above. Results built from an object lie in its
// coordinates, so that they follow it without being built again.
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectExtras.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/TreeDrawing.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "draw/VyrnGradient.h"

namespace Text {
constexpr TextId kApplyTransform{10531};
}

template <class Visit>
void CZR_VyrnObject::ForEachResult(Visit visit) {
  if (!m_extras) return;
  for (ObjectPtr Extras::*result : {&Extras::styleObject, &Extras::effectObject}) {
    if (CZR_VyrnObject* object = (*m_extras.*result).get()) visit(*object);
  }
}

// Gradients are shared, and so copied before they change.
template <class Edit>
static void EditGradient(CZR_VyrnObject& object, Edit edit) {
  const GradientPtr& own = object.GetOwn(Attributes::Gradient);
  if (!own) return;
  const auto edited = std::make_shared<CZR_VyrnGradient>(*own);
  edit(*edited);
  object.SetOwn(Attributes::Gradient, edited);
}

CZR_Matrix CZR_VyrnObject::GetAncestorMatrix() const {
  return m_parent ? m_parent->GetAccumulatedMatrix() : CZR_Matrix{};
}

// Matrices are multiplied in the order of Show, or the last digits would differ.
CZR_Matrix CZR_VyrnObject::GetAccumulatedMatrix() const {
  const CZR_Matrix outer = GetAncestorMatrix();
  return m_transform.IsIdentity() ? outer : CZR_Matrix::Multiply(m_transform, outer);
}

// A matrix for an object below groups (`outer`) that does to what is seen the same as `matrix`.
static CZR_Matrix Below(const CZR_Matrix& outer, const CZR_Matrix& matrix) {
  if (outer.IsIdentity()) return matrix;
  return CZR_Matrix::Multiply(CZR_Matrix::Multiply(outer, matrix), outer.GetInverse());
}

void CZR_VyrnObject::Show(const CZR_Matrix& own, const CZR_Matrix& outer) {
  const CZR_Matrix all = CZR_Matrix::Multiply(own, outer);
  if (IsGroup()) {
    for (const ObjectPtr& child : m_children) child->Show(child->m_transform, all);
    m_boundsStale = true;
    return;
  }
  m_paths.TransformFromOriginals(all);
  EditGradient(*this, [&outer](CZR_VyrnGradient& gradient) { gradient.Transform(outer, false); });
  ForEachResult([&all](CZR_VyrnObject& result) { result.Show(result.m_transform, all); });
}

void CZR_VyrnObject::Transform(const CZR_Matrix& matrix, TransformFlags flags) {
  if (PassesTransforms()) {
    for (const ObjectPtr& child : m_children) child->Transform(matrix, flags);
    return;
  }
  if (!matrix.IsIdentity()) SetModified();
  const CZR_Matrix outer = GetAncestorMatrix();
  if (HasAny(flags, TransformFlags::Store)) {
    TakeMatrix(Below(outer, matrix));
    Show(m_transform, outer);
    if (!matrix.IsIdentity()) OnParentGroupPath();
  } else {
    Show(m_transform, CZR_Matrix::Multiply(outer, matrix));
  }
  OnBoundsChanged();
}

void CZR_VyrnObject::TakeMatrix(const CZR_Matrix& next) {
  if (next.IsIdentity()) return;
  if (PassesTransforms()) {
    for (const ObjectPtr& child : m_children) child->TakeMatrix(next);
  } else {
    m_transform.Concat(next);
    EditGradient(*this, [&next](CZR_VyrnGradient& gradient) { gradient.Transform(next, true); });
  }
}

void CZR_VyrnObject::SetMatrix(const CZR_Matrix& matrix, TransformFlags flags) {
  if (HasAny(flags, TransformFlags::Store) && !PassesTransforms()) m_transform = matrix;
  if (HasAny(flags, TransformFlags::MatrixOnly)) return;
  Show(matrix, GetAncestorMatrix());
  OnBoundsChanged();
}

static CZR_UndoAction_Vyrn* OpenActionOf(const CZR_VyrnObject& object) {
  const CZR_VyrnPage* const page = object.GetPage();
  return page ? page->GetOpenAction() : nullptr;
}

// Whether undo steps hold this object's matrix, which then must not change between two edits.
static bool IsHeldByHistory(const CZR_VyrnObject& object) {
  const CZR_VyrnPage* const page = object.GetPage();
  if (!page || page->GetOpenAction()) return false;
  const CZR_UndoManager& history = page->GetDocument().GetUndoManager();
  return history.CanUndo() || history.CanRedo();
}

enum class Whose { All, OnlyContainers };

// Whether the object, or anything below it, has a matrix.
static bool HasMatrices(const CZR_VyrnObject& object, Whose whose) {
  if (whose == Whose::OnlyContainers && !object.IsContainer()) return false;
  return !object.GetTransform().IsIdentity() ||
         std::ranges::any_of(object.GetChildren(), [&](const ObjectPtr& child) { return HasMatrices(*child, whose); });
}

// Transforms what is seen by a matrix. With Bake, nodes take the result; otherwise the object's matrix, or those of a
// group's members, so that groups have none. With CommitFirst, the nodes here and below take what is shown before that,
// as a drag has left it.
void CZR_VyrnObject::ApplyMatrix(const CZR_Matrix& matrix, TransformFlags flags) {
  const bool bakes = HasAny(flags, TransformFlags::Bake), commits = HasAny(flags, TransformFlags::CommitFirst);
  const bool changesNodes = bakes && (commits || !matrix.IsIdentity() || HasMatrices(*this, Whose::All));
  if (changesNodes && IsHeldByHistory(*this)) {
    // Even if all looks the same afterwards, undo steps refer to these nodes. So it is an edit of its own.
    EditScope edit(GetPage()->GetDocument(), CZR_String(Text::kApplyTransform));
    CZR_VyrnObject::ApplyMatrix(matrix, flags);
    edit.Commit();
    return;
  }
  if (changesNodes) {
    if (CZR_UndoAction_Vyrn* const action = OpenActionOf(*this)) action->OnBaking(*this);
  }
  if (changesNodes || !matrix.IsIdentity()) SetModified();
  const CZR_Matrix outer = GetAncestorMatrix();
  if (commits) {  // what is shown, as after a drag, becomes the geometry of all below it, too, and of the results
    for (const ObjectPtr& child : m_children)
      child->ApplyMatrix({}, TransformFlags::CommitFirst | TransformFlags::MatrixOnly);
    const CZR_Matrix all = CZR_Matrix::Multiply(m_transform, outer);
    CommitShown(all);
    ForEachResult([&all](CZR_VyrnObject& result) { result.CommitResult(all); });
  }
  TakeMatrix(Below(outer, matrix));
  if (!bakes && HasAny(flags, TransformFlags::MatrixOnly)) return;
  if (!bakes && !IsHeldByHistory(*this)) FlattenGroupMatrix();  // looks the same, but changes what undo steps refer to
  Show(m_transform, outer);
  if (bakes) BakeTransform();
  OnBoundsChanged();
}

// A result has no parent, so the caller gives the matrix of the objects above it.
void CZR_VyrnObject::CommitResult(const CZR_Matrix& outer) {
  const CZR_Matrix all = CZR_Matrix::Multiply(m_transform, outer);
  CommitShown(all);
  for (const ObjectPtr& member : m_children) member->CommitResult(all);
}

void CZR_VyrnObject::BakeTransform() {
  const CZR_Matrix own = std::exchange(m_transform, {});
  for (const ObjectPtr& child : m_children) {
    child->TakeMatrix(own);
    child->BakeTransform();
  }
  if (IsGroup()) return;
  BakeShown(GetAncestorMatrix());
  EditGradient(*this, [this](CZR_VyrnGradient& gradient) {
    gradient.ApplyMatrix();
    ZR_LayGradient(*this, gradient);
  });
}

// Bakes an object or a result. A result has no parent, so the caller gives the matrix of the objects above it.
void CZR_VyrnObject::BakeShown(const CZR_Matrix& outer) {
  m_transform = {};
  CommitShown(outer);
  for (const ObjectPtr& child : m_children) child->BakeShown(outer);
  ForEachResult([&](CZR_VyrnObject& result) { result.BakeShown(outer); });
}

void CZR_VyrnObject::FlattenGroupMatrix() {
  if (!HasMatrices(*this, Whose::OnlyContainers)) return;
  if (CZR_UndoAction_Vyrn* const action = OpenActionOf(*this)) action->OnMatricesChange(*this);
  HandMatrixDown();
  UpdateTransform();  // to the last digit as undo will show it
}

void CZR_VyrnObject::HandMatrixDown() {
  if (!IsContainer()) return;
  if (!m_transform.IsIdentity()) SetModified();
  for (const ObjectPtr& child : m_children) {
    child->TakeMatrix(m_transform);
    child->HandMatrixDown();
  }
  m_transform = {};
}

// Changes the original nodes so that `all` shows them where they are seen now.
void CZR_VyrnObject::CommitShown(const CZR_Matrix& all) {
  m_paths.CommitPositions();
  if (all.IsIdentity()) return;
  m_paths.TransformOriginals(all.GetInverse());
  m_paths.TransformFromOriginals(all);
}

void CZR_VyrnObject::MapPoints(const std::function<Point(Point)>& map, TransformFlags flags) {
  for (const ObjectPtr& child : m_children) child->MapPoints(map, flags);
  if (IsGroup()) return;
  SetModified();
  MapOutline(map, flags, GetAccumulatedMatrix());
  OnBoundsChanged();
}

void CZR_VyrnObject::MapOutline(const std::function<Point(Point)>& map, TransformFlags flags, const CZR_Matrix& all) {
  m_paths.MapPoints([&](Point original) { return map(all.TransformPoint(original)); });
  if (HasAny(flags, TransformFlags::CommitAfter)) CommitShown(all);
  ForEachResult(
      [&](CZR_VyrnObject& result) { result.MapOutline(map, flags, CZR_Matrix::Multiply(result.m_transform, all)); });
}

void CZR_VyrnObject::SaveTransformState() {
  if (!m_saved) m_saved = std::make_unique<SavedState>();
  *m_saved = {m_transform, GetOwn(Attributes::StrokeWidth), GetOwn(Attributes::Gradient)};
  for (const ObjectPtr& child : m_children) child->SaveTransformState();
}

void CZR_VyrnObject::RestoreTransformState() {
  TakeSavedState();
  Show(m_transform, GetAncestorMatrix());
  SetModified();
  OnBoundsChanged();
}

void CZR_VyrnObject::TakeSavedState() {
  if (m_saved) {
    m_transform = m_saved->transform;
    SetOwn(Attributes::StrokeWidth, m_saved->strokeWidth);
    SetOwn(Attributes::Gradient, m_saved->gradient);
  }
  for (const ObjectPtr& child : m_children) child->TakeSavedState();
}
