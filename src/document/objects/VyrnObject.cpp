// Identity and change notice of an object.
#include "document/objects/VyrnObject.h"

#include <atomic>

#include "core/State.h"
#include "document/Change.h"
#include "document/objects/ObjectExtras.h"
#include "document/undo/UndoAction_Vyrn.h"

ObjectDefaults& ZR_ObjectDefaults() { return ZR_State<ObjectDefaults>(); }

std::atomic<std::int64_t>& ZR_NextObjectId() {
  static std::atomic<std::int64_t> next = 1;
  return next;
}

CZR_VyrnObject::CZR_VyrnObject(ObjectKind kind) : m_kind(kind), m_id(ZR_NextObjectId()++), m_paths(this) {}

CZR_VyrnObject::~CZR_VyrnObject() = default;

void DropObject::operator()(CZR_VyrnObject* object) const { delete object; }

void CZR_VyrnObject::SetId(std::int64_t id) {
  constexpr std::int64_t kDamaged = std::int64_t(1) << 52;  // files could not tell the numbers after it apart
  m_id = id;
  if (id >= kDamaged) return;
  std::int64_t next = ZR_NextObjectId();
  while (next <= id && !ZR_NextObjectId().compare_exchange_weak(next, id + 1)) continue;
}

// Objects on no page, which an edit makes and throws away again, do not change the document.
void CZR_VyrnObject::SetModified() {
  static std::atomic<std::uint64_t> lastStamp = 0;
  const std::uint64_t stamp = ++lastStamp;
  for (CZR_VyrnObject* object = this; object; object = object->m_parent) {
    object->m_changeStamp = stamp;
    if (object->IsRoot()) ZR_NextChange();
  }
}

CZR_VyrnObject::Extras& CZR_VyrnObject::NeedExtras() {
  if (!m_extras) m_extras = std::make_unique<Extras>();
  return *m_extras;
}

bool CZR_VyrnObject::IsSelected() const {
  if (m_effectOwner) return m_effectOwner->IsSelected();
  return m_parent && m_parent->IsText() ? m_parent->IsSelected() : m_selected;
}

void CZR_VyrnObject::SetSelected(bool selected, bool withMembers) {
  m_selected = selected && !IsRoot();
  if (!withMembers) return;
  for (const ObjectPtr& child : m_children) child->SetSelected(selected, true);
}
