#include "document/undo/TreeItems.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <optional>

#include "core/xml/XmlParts.h"
#include "core/xml/XmlStream.h"
#include "document/FindRising.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"

// The tree of a page. A text is one object: its letters belong to it.

// Members are listed before their group, as this is mostly the order of their ids.
std::vector<TreeItem::Place> TreeItem::ListPlaces(const CZR_VyrnPage& page) {
  std::vector<Place> places;
  places.reserve(page.GetRoot().GetChildren().size());
  const auto add = [&places](const auto& self, const CZR_VyrnObject& parent) -> void {
    std::size_t index = 0;
    for (const ObjectPtr& child : parent.GetChildren()) {
      if (!child->IsText()) self(self, *child);
      places.push_back({child->GetId(), parent.GetId(), index++});
    }
  };
  add(add, page.GetRoot());
  return places;
}

TreeItem::TreeItem(const CZR_VyrnPage& page)
    : m_document(page.GetDocument()), m_page(page.GetNumber()), m_before(ListPlaces(page)) {}

// Whether an object's members are listed, and written, by themselves.
static bool HasOwnEntries(const CZR_VyrnObject& object) { return !object.IsText() && !object.GetChildren().empty(); }

static void WriteItself(const CZR_VyrnObject& object, CZR_XmlWriter& writer, PageCodec& codec) {
  if (!HasOwnEntries(object)) return codec.WriteObjectsBegin(object, writer);
  object.WithoutChildren([&] { codec.WriteObjectsBegin(object, writer); });
}

// If an object leaves several times in one edit, its first state is kept: that is nearest to the state before the edit.
void TreeItem::Keep(std::span<CZR_VyrnObject* const> objects, PageCodec& codec, bool isDeleted) {
  std::vector<const CZR_VyrnObject*> single;
  std::vector<Kept*> texts;
  for (const CZR_VyrnObject* object : objects) {
    object->Walk([&](const CZR_VyrnObject& each) {
      const auto [kept, isNew] = m_kept.try_emplace(each.GetId(), Kept{{}, isDeleted});
      // Groups are written here, on one thread: a group has no children while it is written, and its members must not
      // be written meanwhile.
      if (isNew && HasOwnEntries(each)) {
        kept->second.text = ZR_WriteToText([&](CZR_XmlWriter& writer) { WriteItself(each, writer, codec); });
      } else if (isNew) {
        single.push_back(&each);
        texts.push_back(&kept->second);
      }
      return !each.IsText();
    });
  }
  std::vector<std::string> written = ZR_WriteTexts(
      single.size(), [&](CZR_XmlWriter& writer, std::size_t i) { codec.WriteObjectsBegin(*single[i], writer); });
  for (std::size_t i = 0; i < texts.size(); ++i) texts[i]->text = std::move(written[i]);
}

void TreeItem::OnDeleting(std::span<CZR_VyrnObject* const> objects, PageCodec& codec) { Keep(objects, codec, true); }

bool TreeItem::IsDeleting(const CZR_VyrnObject& object) const {
  if (m_kept.empty()) return false;
  const auto kept = m_kept.find(object.GetId());
  return kept != m_kept.end() && kept->second.isDeleted;
}

bool TreeItem::Covers(const CZR_VyrnObject& object) { return object.GetPage()->GetNumber() == m_page && !Had(object); }

bool TreeItem::Had(const CZR_VyrnObject& object) {
  const CZR_VyrnObject* const parent = object.GetParent();
  if (!parent) return true;  // the root
  if (parent->IsText()) return Had(*parent);
  if (m_had.IsEmpty()) {
    for (const Place& place : m_before) m_had.Add(place.id);
  }
  return m_had.Contains(object.GetId());
}

void TreeItem::OnLeaving(std::span<CZR_VyrnObject* const> objects, PageCodec& codec) { Keep(objects, codec, false); }

// Adds a change, or lengthens the last one if this object follows the last one's objects on both sides.
void TreeItem::AddChange(std::vector<Change>& changes, const Place& before, const Place& after) {
  const auto follows = [&](int side, const Place& next) {
    const Place& first = changes.back().places[side];
    const std::size_t by = changes.back().count;
    return first.IsInTree() && next.id == first.id + std::int64_t(by) && next.parent == first.parent &&
           next.index == first.index + by;
  };
  if (!changes.empty() && follows(0, before) && follows(1, after)) {
    ++changes.back().count;
  } else {
    changes.emplace_back().places[0] = before;
    changes.back().places[1] = after;
  }
}

std::vector<TreeItem::Change> TreeItem::Compare(std::span<const Place> was, std::span<const Place> is) {
  // Mostly a few neighbours have changed, so all that is equal at both ends of the page is left out first.
  const auto stays = [](const Place& a, const Place& b) { return a.id == b.id && a.parent == b.parent; };
  const auto last = std::mismatch(was.rbegin(), was.rend(), is.rbegin(), is.rend(), stays);
  const auto first = std::mismatch(was.begin(), last.first.base(), is.begin(), last.second.base(), stays);
  std::vector<Place> before(first.first, last.first.base()), after(first.second, last.second.base());

  for (std::vector<Place>* places : {&before, &after}) {
    if (!std::ranges::is_sorted(*places, {}, &Place::id)) std::ranges::sort(*places, {}, &Place::id);
  }
  std::vector<Change> changes;
  std::vector<InSameParent> inSameParent;
  for (auto old = before.begin(), now = after.begin(); old != before.end() || now != after.end();) {
    if (now == after.end() || (old != before.end() && old->id < now->id)) {
      AddChange(changes, *old++, Place{});
    } else if (old == before.end() || now->id < old->id) {
      AddChange(changes, Place{}, *now++);
    } else if (old->parent == now->parent) {
      inSameParent.push_back({*old++, *now++});
    } else {
      AddChange(changes, *old++, *now++);
    }
  }
  AddReordered(changes, std::move(inSameParent));
  return changes;
}

// Adds those of the objects that have moved among their siblings. As few as possible count as moved: after "To Front",
// that is only one.
void TreeItem::AddReordered(std::vector<Change>& changes, std::vector<InSameParent> objects) {
  std::ranges::sort(objects, {},
                    [](const InSameParent& each) { return std::pair(each.before.parent, each.before.index); });
  std::vector<std::ptrdiff_t> order;  // of one parent's children: the new indices, in the old order
  for (std::size_t from = 0, to = 0; from < objects.size(); from = to) {  // for each parent
    order.clear();
    for (; to < objects.size() && objects[to].before.parent == objects[from].before.parent; ++to) {
      order.push_back(std::ptrdiff_t(objects[to].after.index));
    }
    const std::vector<bool> inOrder = ZR_FindRising(order);
    for (std::size_t i = from; i < to; ++i) {
      if (!inOrder[i - from]) AddChange(changes, objects[i].before, objects[i].after);
    }
  }
}

void TreeItem::WriteChange(const Change& change, CZR_XmlWriter& writer, const std::function<void()>& writeAdded) const {
  const auto& [before, after] = change.places;
  const bool goes = !after.IsInTree(), comes = !before.IsInTree();
  const auto deleted = goes ? m_kept.find(before.id) : m_kept.end();
  if (goes && deleted == m_kept.end()) {
    spdlog::error("An object that left its page to return has not: undo cannot bring it back");
    return;
  }
  writer.WriteText("<o").WriteAttribute("i", goes ? before.id : after.id);
  if (!comes) writer.WriteAttribute("p0", before.parent).WriteAttribute("i0", before.index);
  if (!goes) writer.WriteAttribute("p1", after.parent).WriteAttribute("i1", after.index);
  if (!comes && !goes) {
    writer.WriteAttribute("n", change.count).WriteText("/>\n");
    return;
  }
  writer.WriteText(">");
  if (goes) {
    writer.WriteText(deleted->second.text);
  } else {
    writeAdded();
  }
  writer.WriteText("</o>\n");
}

void TreeItem::WriteChanges(const CZR_VyrnPage& page, CZR_XmlWriter& writer, PageCodec& codec) {
  writer.WriteText("<item").WriteAttribute("t", int(UndoItemKind::Tree)).WriteAttribute("pg", m_page);
  writer.WriteText(">\n");
  const std::vector<Change> changes = Compare(m_before, ListPlaces(page));
  std::vector<const CZR_VyrnObject*> added(changes.size());
  // Groups are written first, on one thread: a group has no children while it is written, and its members must not be
  // written meanwhile.
  std::vector<std::string> groups(changes.size());
  for (std::size_t i = 0; i < changes.size(); ++i) {
    const Place& after = changes[i].places[1];
    if (changes[i].places[0].IsInTree() || !after.IsInTree()) continue;
    const CZR_VyrnObject& object = *const_cast<CZR_VyrnPage&>(page).FindObjectBySerial(after.id);
    added[i] = &object;
    if (HasOwnEntries(object))
      groups[i] = ZR_WriteToText([&](CZR_XmlWriter& group) { WriteItself(object, group, codec); });
  }
  ZR_WriteInParallel(writer, changes.size(), [&](CZR_XmlWriter& part, std::size_t i) {
    WriteChange(changes[i], part, [&] {
      if (groups[i].empty())
        codec.WriteObjectsBegin(*added[i], part);
      else
        part.WriteText(groups[i]);
    });
  });
  writer.WriteText("</item>\n");
}

std::vector<CZR_VyrnObject*> TreeItem::GetOnlyAdded() const {
  CZR_VyrnPage* const page = m_kept.empty() ? m_document.FindPageByNumber(m_page) : nullptr;
  if (!page) return {};
  const std::vector<Change> changes = Compare(m_before, ListPlaces(*page));
  if (std::ranges::any_of(changes, [](const Change& each) { return each.places[0].IsInTree(); })) return {};
  std::vector<CZR_VyrnObject*> added;
  for (const Change& change : changes) {  // they are in the order of their ids
    const Place& place = change.places[1];
    const auto idOf = [](const Change& each) { return each.places[1].id; };
    if (!std::ranges::binary_search(changes, place.parent, {}, idOf))
      added.push_back(page->FindObjectBySerial(place.id));
  }
  return added;
}

void TreeItem::Finish(const CZR_VyrnPage& page, PageCodec& codec) {
  m_finished = ZR_WriteToText([&](CZR_XmlWriter& writer) { WriteChanges(page, writer, codec); });
}

void TreeItem::WriteXml(CZR_XmlWriter& writer, PageCodec& codec) {
  const CZR_VyrnPage* const page = m_finished.empty() ? m_document.FindPageByNumber(m_page) : nullptr;
  if (page) return WriteChanges(*page, writer, codec);
  writer.WriteText(m_finished);
}

bool TreeItem::ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) {
  m_page = element.GetAttribute("pg").GetLong(-1);
  m_side = int(direction);
  const auto choose = [this](std::string_view tag) {  // objects that only leave are not read
    const bool isThere = tag.find(m_side == 0 ? " p0=" : " p1=") != tag.npos;
    return isThere ? XmlStream::Wanted::Whole : XmlStream::Wanted::Tag;
  };
  XmlStream::TakeInParallel(
      element, choose, [&](CZR_XmlElement each) { return ReadChange(each, codec); },
      [this](Change change) { m_changes.push_back(std::move(change)); });
  return true;
}

TreeItem::Change TreeItem::ReadChange(CZR_XmlElement element, PageCodec& codec) const {
  Change change;
  std::int64_t id, count;
  if (!ZR_ReadIds(element, id, count)) throw XmlIsDamaged();
  const auto read = [&](const char* parent, const char* index) {
    return Place{id, element.GetAttribute(parent).GetLong(-1), element.GetAttribute(index).GetULong()};
  };
  change.places[0] = read("p0", "i0");
  change.places[1] = read("p1", "i1");
  const bool comes = !change.places[0].IsInTree(), goes = !change.places[1].IsInTree();
  if (comes && goes) throw XmlIsDamaged();
  if (!comes && !goes) {
    change.count = static_cast<std::size_t>(count);
    return change;
  }
  if (!change.places[m_side].IsInTree()) return change;  // the object only leaves
  for (const CZR_XmlElement& object : element.GetChildren())
    change.object = codec.ReadObjectOfKind(object.GetName(), object);
  if (!change.object) throw XmlIsDamaged();
  change.object->SetId(id);
  return change;
}

namespace {

// Tells whether all parents have the same accumulated matrix: then objects that move between them look as before.
class OuterMatrix {
 public:
  void Add(const CZR_VyrnObject& parent) {
    const CZR_Matrix matrix = parent.GetAccumulatedMatrix();
    if (!m_matrix) m_matrix = matrix;
    m_isSame &= matrix == *m_matrix;
  }
  bool IsSame() const { return m_isSame; }

 private:
  std::optional<CZR_Matrix> m_matrix;
  bool m_isSame = true;
};

std::int64_t IdOf(const ObjectPtr& object) { return object->GetId(); }

template <class T, class Projection>
void SortUnlessSorted(std::vector<T>& list, Projection by) {
  if (!std::ranges::is_sorted(list, {}, by)) std::ranges::sort(list, {}, by);
}

bool IsWithin(const CZR_VyrnObject* object, const CZR_VyrnObject& container) {
  while (object && object != &container) object = object->GetParent();
  return object;
}

}  // namespace

static void AddParentsOf(std::span<CZR_VyrnObject* const> objects, OuterMatrix& outer) {
  const CZR_VyrnObject* last = nullptr;
  for (const CZR_VyrnObject* object : objects) {
    if (object->GetParent() != last) outer.Add(*object->GetParent());
    last = object->GetParent();
  }
}

struct TreeItem::Arrival {
  CZR_VyrnObject* parent;
  std::size_t index;
  ObjectPtr* object;
  bool isWithParent;  // the parent is on its way, too
};

// If a damaged action was skipped, the next ones may ask for the impossible: an object in two places, or within itself.
// Such an object goes to the front of the page.
void TreeItem::PutInPlace(std::vector<Arrival>& arrivals, CZR_VyrnObject& root) {
  SortUnlessSorted(arrivals, [](const Arrival& each) { return std::pair(each.parent, each.index); });
  std::vector<PlacedChild> others;
  for (auto from = arrivals.begin(); from != arrivals.end();) {
    CZR_VyrnObject* const parent = from->parent;
    std::vector<PlacedChild> children;
    for (; from != arrivals.end() && from->parent == parent; ++from) {
      ObjectPtr& object = *from->object;
      if (!object) continue;
      auto& target = IsWithin(parent, *object) ? others : children;
      target.push_back({from->index, std::move(object)});
    }
    parent->PutBackChildren(std::move(children));
  }
  for (PlacedChild& other : others) other.index = root.GetChildren().size();
  if (!others.empty()) root.PutBackChildren(std::move(others));
}

std::vector<CZR_VyrnObject*> TreeItem::FindLeaving(CZR_VyrnPage& page) const {
  std::vector<CZR_VyrnObject*> leaving;
  for (const Change& change : m_changes) {
    const std::int64_t first = change.places[0].id;
    for (std::int64_t id = first; id < first + std::int64_t(change.count); ++id) {
      CZR_VyrnObject* const live = page.FindObjectBySerial(id);
      if (!live || !live->GetParent()) break;  // the object comes, or there is no such run: damaged
      leaving.push_back(live);
    }
  }
  return leaving;
}

// Gives the objects that come, and takes those that move out of the page. They are sorted by their ids.
std::vector<ObjectPtr> TreeItem::TakeAll(std::vector<CZR_VyrnObject*> leaving) {
  std::vector<ObjectPtr> taken;
  taken.reserve(m_changes.size() + leaving.size());
  for (Change& change : m_changes) {
    if (change.object) taken.push_back(std::move(change.object));
  }
  ZR_ForEachParent(std::move(leaving), [&](CZR_VyrnObject& parent, std::span<CZR_VyrnObject* const> children) {
    std::ranges::move(parent.RemoveChildren(children, Leaving::WithOwnMatrix), std::back_inserter(taken));
  });
  SortUnlessSorted(taken, IdOf);
  return taken;
}

// Tells where each of the taken objects goes. `parents` are those on the page, one for each change.
std::vector<TreeItem::Arrival> TreeItem::FindArrivals(std::vector<ObjectPtr>& taken,
                                                      const std::vector<CZR_VyrnObject*>& parents) const {
  const auto find = [&](std::int64_t id) {
    const auto found = std::ranges::lower_bound(taken, id, {}, IdOf);
    return found != taken.end() && IdOf(*found) == id ? found : taken.end();
  };
  std::vector<Arrival> arrivals;
  arrivals.reserve(taken.size());
  for (std::size_t i = 0; i < m_changes.size(); ++i) {
    const Change& change = m_changes[i];
    const Place& place = change.places[m_side];
    if (!place.IsInTree()) continue;
    const auto moved = find(place.parent);
    const bool isWithParent = moved != taken.end();
    CZR_VyrnObject* const parent = isWithParent ? moved->get() : parents[i];
    auto object = find(place.id);
    for (std::size_t n = 0; parent && n < change.count && object != taken.end(); ++n, ++object) {
      if (IdOf(*object) != place.id + std::int64_t(n)) break;
      arrivals.push_back({parent, place.index + n, &*object, isWithParent});
    }
  }
  return arrivals;
}

// All objects that move are taken out first, so that each finds the others where they were.
void TreeItem::Apply(CZR_VyrnDocument&) {
  CZR_VyrnPage* const page = m_document.FindPageByNumber(m_page);
  if (!page) return;
  std::vector<CZR_VyrnObject*> leaving = FindLeaving(*page);
  OuterMatrix outer;  // of all parents that objects leave or come to
  AddParentsOf(leaving, outer);
  // The parents are looked up before objects are taken out, since a parent may be among these.
  std::vector<CZR_VyrnObject*> parents(m_changes.size());
  std::ranges::transform(m_changes, parents.begin(),
                         [&](const Change& each) { return page->FindObjectBySerial(each.places[m_side].parent); });

  std::vector<std::int64_t> coming;  // objects that are not on the page yet
  for (const Change& change : m_changes) {
    if (change.object) coming.push_back(IdOf(change.object));
  }
  std::vector<ObjectPtr> taken = TakeAll(std::move(leaving));
  std::vector<Arrival> arrivals = FindArrivals(taken, parents);
  std::vector<CZR_VyrnObject*> arriving;  // without objects that come with their parent
  for (const Arrival& arrival : arrivals) {
    if (!arrival.isWithParent) arriving.push_back(arrival.object->get());
  }
  PutInPlace(arrivals, page->GetRoot());
  for (std::size_t i = 0; i < arrivals.size(); ++i) {
    if (i == 0 || arrivals[i].parent != arrivals[i - 1].parent) outer.Add(*arrivals[i].parent);
  }
  if (coming.empty() && outer.IsSame()) return;  // all that has moved looks as before
  for (CZR_VyrnObject* object : arriving) object->UpdateTransform();
  for (const std::int64_t id : coming) {
    const CZR_VyrnObject* const object = page->FindObjectBySerial(id);
    if (object && !object->IsContainer()) m_stale.Add(*object, StaleResults::Which::All);
  }
}
