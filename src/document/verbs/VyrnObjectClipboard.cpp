#include "document/verbs/VyrnObjectClipboard.h"

#include <fmt/format.h>

#include <algorithm>

#include "document/VyrnPage.h"
#include "document/objects/Copies.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"

void CZR_VyrnObjectClipboard::CopyFrom(CZR_VyrnPage& page) {
  const CZR_VyrnSelection& selection = page.GetSelection();
  m_copies.clear();
  m_offset = 0;
  m_pastes = 1;
  m_bounds = selection.GetBoundsInches();
  page.NumberObjects();  // copies cover each other as the objects do, in whatever order those were clicked
  std::vector<CZR_VyrnObject*> objects(selection.GetObjects().begin(), selection.GetObjects().end());
  std::ranges::stable_sort(objects, {}, &CZR_VyrnObject::GetTreeOrder);
  m_copies =
      ZR_DuplicateAll(std::vector<const CZR_VyrnObject*>(objects.begin(), objects.end()), DuplicateFlags::Geometry);
  m_copied.clear();
  for (const CZR_VyrnObject* const object : objects) m_copied.emplace(object->GetId(), object->GetChangeStamp());
  for (std::size_t i = 0; i < objects.size(); ++i) {  // a copy lies in no group, whose matrix would act on it
    const CZR_Matrix above = objects[i]->GetAncestorMatrix();
    if (!above.IsIdentity()) m_copies[i]->Transform(above, TransformFlags::Store);
  }
}

void CZR_VyrnObjectClipboard::PasteInto(CZR_VyrnPage& page, Place place) {
  if (IsEmpty()) return;
  if (place == Place::Beside) m_offset += 0.25;
  std::vector<CZR_VyrnObject*> pasted;
  std::vector<const CZR_VyrnObject*> copies;
  for (const ObjectPtr& copy : m_copies) copies.push_back(copy.get());
  for (ObjectPtr& object : ZR_DuplicateAll(copies, DuplicateFlags::Geometry)) {
    if (m_pastes > 0) object->SetName(fmt::format("{} ({})", std::string(object->GetName().value), m_pastes));
    object->UpdateTransform();
    const Point at = object->GetPosition();
    if (place == Place::Beside) object->SetPosition(at.x + m_offset, at.y + m_offset);
    object->RebuildEffects();
    pasted.push_back(page.AddObject(std::move(object), AddFlags::LayerColor));
  }
  page.GetSelection().Clear();
  page.GetSelection().Add(pasted);
  ++m_pastes;
}

bool CZR_VyrnObjectClipboard::FillArea(CZR_VyrnPage& page, const CZR_DoubleRect& inches, Include include) const {
  constexpr double kGap = 0.1, kMostCopies = 100'000;
  constexpr double kRounding = 1e-6;  // of a copy: sizes were scaled to units and back, and some just fit
  CZR_DoubleRect covered = ZR_ScaledBox(m_bounds, kUnitsPerInch);
  for (const ObjectPtr& copy : m_copies) {
    const ObjectPtr first = copy->Duplicate(DuplicateFlags::Geometry);
    first->UpdateTransform();
    include(covered, *first);
  }
  const CZR_DoubleRect box = ZR_ScaledBox(covered, 1 / kUnitsPerInch);
  const double width = box.Width() + kGap, height = box.Height() + kGap;
  const double columns = std::trunc((inches.Width() - kGap) / width + kRounding);
  const double rows = std::trunc((inches.Height() - kGap) / height + kRounding);
  if (IsEmpty() || !(columns >= 1 && rows >= 1) || columns * rows * double(m_copies.size()) > kMostCopies) return false;
  auto folder = std::make_unique<CZR_VyrnObjectGroupFolder>();
  folder->SetName("<Fill>");
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      const Point cell{inches.left + kGap + column * width, inches.top + kGap + row * height};
      for (const ObjectPtr& copy : m_copies) {
        CZR_VyrnObject* const object = folder->AddChild(copy->Duplicate(DuplicateFlags::Geometry));
        object->UpdateTransform();
        const Point at = object->GetPosition();
        object->SetPosition(cell.x + at.x - box.left, cell.y + at.y - box.top);
      }
    }
  }
  // The copies take the place of the objects themselves, unless these have changed since they were copied.
  std::vector<CZR_VyrnObject*> copied;
  page.GetRoot().Walk([&](CZR_VyrnObject& object) {
    if (!m_copied.contains({object.GetId(), object.GetChangeStamp()})) return true;
    copied.push_back(&object);
    return false;
  });
  page.DeleteObjects(copied);
  page.AddObject(std::move(folder));
  return true;
}

bool ZR_SendToPage(CZR_VyrnPage& from, CZR_VyrnPage& to, bool keepSource) {
  CZR_VyrnObjectClipboard copies;
  copies.CopyFrom(from);
  if (!keepSource) copies.TakeNames();
  copies.PasteInto(to, CZR_VyrnObjectClipboard::Place::Same);
  const auto sent = from.GetSelection().GetObjects();
  if (!keepSource) from.DeleteObjects(std::vector(sent.begin(), sent.end()));
  return !copies.IsEmpty();
}
