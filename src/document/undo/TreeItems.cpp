#include "document/undo/TreeItems.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <unordered_set>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"

void ZR_WriteMat(CZR_XmlWriter& writer, std::string_view name, const DocumentMat& mat) {
  const MatSize size = mat.GetMatSizeUnits(), material = mat.GetMaterialSizeUnits(), offset = mat.materialOffset;
  const double numbers[] = {double(mat.preset),   double(mat.GetOrientation()), double(size.width),
                            double(size.height),  double(material.width),       double(material.height),
                            double(offset.width), double(offset.height)};
  ZR_WriteNumbers(writer, name, numbers);
}

void ZR_ReadMat(const CZR_XmlElement& attribute, CZR_VyrnDocument& document) {
  const std::vector<double> n = ZR_ReadNumbers(attribute);
  if (n.size() != 8) return;
  const auto size = [&n](std::size_t at) {
    return MatSize{static_cast<std::int64_t>(n[at]), static_cast<std::int64_t>(n[at + 1])};
  };
  DocumentMat mat = document.GetMat();
  mat.preset = static_cast<int>(n[0]);
  mat.SetOrientation(static_cast<int>(n[1]));
  mat.SetMatSizeUnits(size(2));
  mat.SetMaterialSizeUnits(size(4));
  mat.materialOffset = size(6);
  document.SetMat(mat);
  document.UpdateUsableArea();
}

static void WriteMarks(CZR_XmlWriter& writer, const PageRegMarks& marks) {
  if (marks == PageRegMarks{}) return;
  const auto& [left, top, right, bottom] = marks.rectangle;
  const double numbers[] = {double(marks.kind),
                            left,
                            top,
                            right,
                            bottom,
                            marks.topLeft.x,
                            marks.topLeft.y,
                            marks.topRight.x,
                            marks.topRight.y,
                            marks.bottomRight.x,
                            marks.bottomRight.y,
                            marks.bottomLeft.x,
                            marks.bottomLeft.y,
                            double(marks.useSegmentX),
                            marks.segmentX,
                            double(marks.useSegmentY),
                            marks.segmentY};
  ZR_WriteNumbers(writer, "marks", numbers);
}

static PageRegMarks ReadMarks(const CZR_XmlElement& attribute) {
  const std::vector<double> n = ZR_ReadNumbers(attribute);
  if (n.size() != 17) return {};
  return {.kind = static_cast<int>(n[0]),
          .rectangle = {n[1], n[2], n[3], n[4]},
          .topLeft = {n[5], n[6]},
          .topRight = {n[7], n[8]},
          .bottomRight = {n[9], n[10]},
          .bottomLeft = {n[11], n[12]},
          .useSegmentX = n[13] != 0,
          .useSegmentY = n[15] != 0,
          .segmentX = n[14],
          .segmentY = n[16]};
}

// Pages

PagesItem::List PagesItem::ListPages() const {
  List list;
  for (const auto& page : m_document.GetPages()) {
    list.push_back({page->GetNumber(), page->GetName(), page->GetColor(), page->GetRegMarks()});
  }
  return list;
}

void PagesItem::RecordPages() {
  m_mat = m_document.GetMat();
  m_lists[0] = ListPages();
}

bool PagesItem::Had(std::int64_t number) const { return std::ranges::count(m_lists[0], number, &State::number) > 0; }

void PagesItem::OnPageLeaves(const CZR_VyrnPage& page, PageCodec& codec) {
  if (!Had(page.GetNumber())) return;
  m_left[page.GetNumber()] = ZR_WriteToText([&](CZR_XmlWriter& writer) { codec.WritePage(page, writer); });
}

void PagesItem::WriteList(CZR_XmlWriter& writer, std::string_view name, const List& list) {
  writer.WriteText("<").WriteText(name).WriteText(">");
  for (const State& page : list) {
    writer.WriteText("<p").WriteAttribute("pg", page.number).WriteAttribute("name", page.name);
    ZR_WriteExactColor(writer, "color", page.color);
    WriteMarks(writer, page.marks);
    writer.WriteText("/>");
  }
  writer.WriteText("</").WriteText(name).WriteText(">\n");
}

void PagesItem::WriteXml(CZR_XmlWriter& writer, PageCodec& codec) {
  m_lists[1] = ListPages();
  writer.WriteText("<item").WriteAttribute("t", int(UndoItemKind::Pages));
  if (!(m_mat == m_document.GetMat())) {
    ZR_WriteMat(writer, "mat0", m_mat);
    ZR_WriteMat(writer, "mat1", m_document.GetMat());
  }
  writer.WriteText(">\n");
  WriteList(writer, "before", m_lists[0]);
  WriteList(writer, "after", m_lists[1]);
  const auto writePage = [&writer](std::int64_t number, const auto& write) {
    writer.WriteText("<whole").WriteAttribute("pg", number).WriteText(">");
    write();
    writer.WriteText("</whole>\n");
  };
  for (const auto& [number, text] : m_left) {
    if (!m_document.FindPageByNumber(number)) writePage(number, [&] { writer.WriteText(text); });
  }
  for (const auto& page : m_document.GetPages()) {
    if (!Had(page->GetNumber())) writePage(page->GetNumber(), [&] { codec.WritePage(*page, writer); });
  }
  writer.WriteText("</item>\n");
}

std::unique_ptr<CZR_VyrnPage> ZR_ReadPage(CZR_VyrnDocument& document, std::int64_t number, const CZR_XmlElement& parent,
                                          PageCodec& codec) {
  for (const CZR_XmlElement& element : parent.GetChildren()) {
    auto page = std::make_unique<CZR_VyrnPage>(document, number);
    if (!codec.ReadPage(*page, element)) return nullptr;
    page->SetNumber(number);
    page->GetRoot().UpdateTransform();
    return page;
  }
  return nullptr;
}

bool PagesItem::ReadXml(const CZR_XmlElement& element, PageCodec& codec) {
  m_readMats[0] = element.GetAttribute("mat0");
  m_readMats[1] = element.GetAttribute("mat1");
  for (const CZR_XmlElement& child : element.GetChildren()) {
    if (child.GetName() == "whole") {
      const std::int64_t number = child.GetAttribute("pg").GetLong(-1);
      auto& page = m_pages[number] = ZR_ReadPage(m_document, number, child, codec);
      if (!page) return false;
      continue;
    }
    for (const CZR_XmlElement& page : child.GetChildren()) {
      m_lists[child.GetName() == "after"].push_back(
          {page.GetAttribute("pg").GetLong(-1), page.GetAttribute("name").GetText(),
           ZR_ReadExactColor(page.GetAttribute("color")), ReadMarks(page.GetAttribute("marks"))});
    }
  }
  return true;
}

void PagesItem::Apply(int side) {
  ZR_ReadMat(m_readMats[side], m_document);
  std::vector<std::unique_ptr<CZR_VyrnPage>> old = m_document.TakePages(), pages;
  for (const State& state : m_lists[side]) {
    const auto there =
        std::ranges::find_if(old, [&](const auto& page) { return page && page->GetNumber() == state.number; });
    std::unique_ptr<CZR_VyrnPage> page = there == old.end() ? std::move(m_pages[state.number]) : std::move(*there);
    if (!page) continue;
    page->SetName(state.name);
    page->SetColor(state.color);
    page->SetRegMarks(state.marks);
    pages.push_back(std::move(page));
  }
  m_document.SetPages(std::move(pages));
}

// A whole page

WholePageItem::WholePageItem(const CZR_VyrnPage& page, PageCodec& codec)
    : m_document(page.GetDocument()), m_number(page.GetNumber()) {
  m_before = ZR_WriteToText([&](CZR_XmlWriter& writer) { codec.WritePage(page, writer); });
}

void WholePageItem::WriteXml(CZR_XmlWriter& writer, PageCodec& codec) {
  writer.WriteText("<item").WriteAttribute("t", int(UndoItemKind::WholePage)).WriteAttribute("pg", m_number);
  writer.WriteText(">\n<before>").WriteText(m_before).WriteText("</before>\n<after>");
  if (const CZR_VyrnPage* page = m_document.FindPageByNumber(m_number)) codec.WritePage(*page, writer);
  writer.WriteText("</after>\n</item>\n");
}

bool WholePageItem::ReadXml(const CZR_XmlElement& element, PageCodec& codec) {
  m_number = element.GetAttribute("pg").GetLong(-1);
  for (const CZR_XmlElement& side : element.GetChildren()) {
    if (side.GetChildren().empty()) continue;  // the page had gone
    auto& page = m_pages[side.GetName() == "after"] = ZR_ReadPage(m_document, m_number, side, codec);
    if (!page) return false;
  }
  return m_pages[0] != nullptr;
}

void WholePageItem::Apply(int side) {
  if (!m_pages[side]) return;
  m_document.ReplacePage(std::move(m_pages[side]), m_number);
}

// The tree of a page. A text is one object: its letters belong to it.

std::vector<TreeItem::Place> TreeItem::ListPlaces(const CZR_VyrnPage& page) {
  std::vector<Place> places;
  const auto add = [&places](const auto& self, const CZR_VyrnObject& parent) -> void {
    std::size_t index = 0;
    for (const ObjectPtr& child : parent.GetChildren()) {
      places.push_back({child->GetId(), parent.GetId(), index++});
      if (!child->IsText()) self(self, *child);
    }
  };
  add(add, page.GetRoot());
  return places;
}

TreeItem::TreeItem(const CZR_VyrnPage& page)
    : m_document(page.GetDocument()), m_page(page.GetNumber()), m_before(ListPlaces(page)) {}

static std::string WriteItself(const CZR_VyrnObject& object, PageCodec& codec) {
  return ZR_WriteToText([&](CZR_XmlWriter& writer) {
    if (object.IsText()) return codec.WriteObjectsBegin(object, writer);
    object.WithoutChildren([&] { codec.WriteObjectsBegin(object, writer); });
  });
}

void TreeItem::OnDeleting(std::span<CZR_VyrnObject* const> objects, PageCodec& codec) {
  for (const CZR_VyrnObject* object : objects) {
    object->Walk([&](const CZR_VyrnObject& each) {
      m_deleted[each.GetId()] = WriteItself(each, codec);
      return !each.IsText();
    });
  }
}

void TreeItem::OnObjectLeaves(const CZR_VyrnObject& object, PageCodec& codec) {
  if (object.IsGroup() && !object.IsText() && object.GetChildren().empty())
    m_deleted[object.GetId()] = WriteItself(object, codec);
}

// Of each parent's children that stay with it, the largest number that keep their order need not move.
static std::vector<bool> FindMoving(std::span<const std::size_t> order) {
  std::vector<bool> moving(order.size(), false);
  if (std::ranges::is_sorted(order)) return moving;
  std::vector<std::size_t> ends;  // ends[n]: where the lowest run of n + 1 ends
  std::vector<std::size_t> previous(order.size());
  for (std::size_t i = 0; i < order.size(); ++i) {
    const auto at = std::ranges::lower_bound(ends, order[i], {}, [&](std::size_t end) { return order[end]; });
    previous[i] = at == ends.begin() ? i : *(at - 1);
    if (at == ends.end()) {
      ends.push_back(i);
    } else {
      *at = i;
    }
  }
  moving.assign(order.size(), true);
  for (std::size_t i = ends.back(), n = ends.size(); n > 0; --n, i = previous[i]) moving[i] = false;
  return moving;
}

std::vector<std::pair<TreeItem::Place, TreeItem::Place>> TreeItem::Compare(std::vector<Place> before,
                                                                           std::vector<Place> after) {
  std::ranges::sort(before, {}, &Place::id);
  std::ranges::sort(after, {}, &Place::id);
  std::vector<std::pair<Place, Place>> changes, stay;
  for (auto old = before.begin(), now = after.begin(); old != before.end() || now != after.end();) {
    if (now == after.end() || (old != before.end() && old->id < now->id)) {
      changes.push_back({*old++, Place{}});
    } else if (old == before.end() || now->id < old->id) {
      changes.push_back({Place{}, *now++});
    } else {
      (old->parent == now->parent ? stay : changes).push_back({*old++, *now++});
    }
  }
  std::ranges::sort(stay, {}, [](const auto& pair) { return std::pair(pair.first.parent, pair.first.index); });
  std::vector<std::size_t> order;
  for (std::size_t from = 0, to = 0; from < stay.size(); from = to) {
    order.clear();
    for (; to < stay.size() && stay[to].first.parent == stay[from].first.parent; ++to) {
      order.push_back(stay[to].second.index);
    }
    const std::vector<bool> moving = FindMoving(order);
    for (std::size_t i = from; i < to; ++i) {
      if (moving[i - from]) changes.push_back(stay[i]);
    }
  }
  return changes;
}

void TreeItem::Finish(const CZR_VyrnPage& page, PageCodec& codec) {
  m_finished = ZR_WriteToText([&](CZR_XmlWriter& writer) {
    writer.WriteText("<item").WriteAttribute("t", int(UndoItemKind::Tree)).WriteAttribute("pg", m_page);
    writer.WriteText(">\n");
    auto& objects = const_cast<CZR_VyrnPage&>(page);
    const auto changes = Compare(std::move(m_before), ListPlaces(page));
    for (std::size_t i = 0; i < changes.size(); ++i) {
      const auto& [before, after] = changes[i];
      const bool goes = after.parent < 0, comes = before.parent < 0;
      const auto deleted = goes ? m_deleted.find(before.id) : m_deleted.end();
      if (goes && deleted == m_deleted.end()) {
        spdlog::error("An object was deleted in an edit that had not been told of it: it cannot come back");
        continue;
      }
      writer.WriteText("<o").WriteAttribute("i", goes ? before.id : after.id);
      if (!comes) writer.WriteAttribute("p0", before.parent).WriteAttribute("i0", before.index);
      if (!goes) writer.WriteAttribute("p1", after.parent).WriteAttribute("i1", after.index);
      if (!comes && !goes) {
        // Neighbours that move together are written as one.
        std::size_t count = 1;
        while (i + count < changes.size() && before.Follows(changes[i + count].first, count) &&
               after.Follows(changes[i + count].second, count)) {
          ++count;
        }
        writer.WriteAttribute("n", count).WriteText("/>\n");
        i += count - 1;
        continue;
      }
      writer.WriteText(">");
      if (goes) writer.WriteText(deleted->second);
      if (comes) writer.WriteText(WriteItself(*objects.FindObjectBySerial(after.id), codec));
      writer.WriteText("</o>\n");
    }
    writer.WriteText("</item>\n");
  });
}

void TreeItem::WriteXml(CZR_XmlWriter& writer, PageCodec& codec) {
  const CZR_VyrnPage* const page = m_finished.empty() ? m_document.FindPageByNumber(m_page) : nullptr;
  if (page) Finish(*page, codec);
  writer.WriteText(m_finished);
}

static constexpr std::size_t kMostObjects = 10'000'000;  // of a run in a file that may be damaged

bool TreeItem::ReadXml(const CZR_XmlElement& element, PageCodec& codec) {
  m_page = element.GetAttribute("pg").GetLong(-1);
  for (const CZR_XmlElement& each : element.GetChildren()) {
    Change& change = m_changes.emplace_back();
    const std::int64_t id = each.GetAttribute("i").GetLong(-1);
    const auto read = [&](const char* parent, const char* index) {
      return Place{id, each.GetAttribute(parent).GetLong(-1), each.GetAttribute(index).GetULong()};
    };
    change.places[0] = read("p0", "i0");
    change.places[1] = read("p1", "i1");
    const bool comes = change.places[0].parent < 0, goes = change.places[1].parent < 0;
    if (comes && goes) return false;
    if (!comes && !goes) {
      const Place before = change.places[0], after = change.places[1];
      const std::size_t count = each.GetAttribute("n").GetULong(1);
      for (std::size_t n = 1; n < std::min(count, kMostObjects); ++n) {
        Change& next = m_changes.emplace_back();
        next.places[0] = {before.id + std::int64_t(n), before.parent, before.index + n};
        next.places[1] = {after.id + std::int64_t(n), after.parent, after.index + n};
      }
      continue;
    }
    for (const CZR_XmlElement& object : each.GetChildren()) {
      change.objects[comes] = codec.ReadObjectOfKind(object.GetName(), object);
    }
    if (!change.objects[comes]) return false;
    change.objects[comes]->SetId(id);
  }
  return true;
}

// All objects that move are taken out first, so that each finds the others where they were.
void TreeItem::Apply(int side) {
  CZR_VyrnPage* const page = m_document.FindPageByNumber(m_page);
  if (!page) return;
  // Where they go is looked up now: it may lie in what is taken out.
  std::unordered_map<std::int64_t, CZR_VyrnObject*> parents;
  std::unordered_map<CZR_VyrnObject*, std::vector<CZR_VyrnObject*>> leaving;
  for (const Change& change : m_changes) {
    const Place& place = change.places[side];
    if (place.parent >= 0) parents[place.parent] = page->FindObjectBySerial(place.parent);
    CZR_VyrnObject* const live = page->FindObjectBySerial(place.id);
    if (live && live->GetParent()) leaving[live->GetParent()].push_back(live);
  }
  std::unordered_map<std::int64_t, ObjectPtr> taken(m_changes.size());
  for (const auto& [parent, children] : leaving) {
    for (ObjectPtr& object : parent->RemoveChildren(children, Leaving::WithOwnMatrix)) {
      const std::int64_t id = object->GetId();
      taken[id] = std::move(object);
    }
  }
  for (Change& change : m_changes) {
    if (!change.objects[side]) continue;
    const std::int64_t id = change.places[side].id;
    if (const auto parent = parents.find(id); parent != parents.end()) parent->second = change.objects[side].get();
    taken[id] = std::move(change.objects[side]);
  }
  std::unordered_map<CZR_VyrnObject*, std::vector<PlacedChild>> arriving;
  std::vector<CZR_VyrnObject*> arrived;
  for (const Change& change : m_changes) {
    const Place& place = change.places[side];
    const auto object = taken.find(place.id);
    CZR_VyrnObject* const parent = place.parent < 0 ? nullptr : parents[place.parent];
    if (!parent || object == taken.end() || !object->second) continue;
    arrived.push_back(object->second.get());
    arriving[parent].push_back({place.index, std::move(object->second)});
  }
  for (auto& [parent, children] : arriving) {
    std::ranges::sort(children, {}, &PlacedChild::index);
    parent->InsertChildren(std::move(children));
  }
  std::unordered_set<const CZR_VyrnObject*> known(arrived.begin(), arrived.end());
  for (CZR_VyrnObject* object : arrived) {
    if (!known.contains(object->GetParent())) object->UpdateTransform();
  }
}
