#include "project/elements/CutPlanElement.h"

#include "project/elements/ObjectRecords.h"

namespace {

constexpr Format kFormat = Format::V5;
constexpr std::size_t kMostRows = 10'000;
constexpr const char* kPlan = "plan";
constexpr double kLeastBand = 0.01;  // inches; as many bands must be cut as there are

// An element that is written: its fields first, then the elements in it.
class Writing {
 public:
  Writing(CZR_XmlWriter& writer, const char* name) : m_writer(writer), m_name(name), m_fields(writer, kFormat) {
    m_writer.WriteText("<").WriteText(name);
  }
  ~Writing() {
    if (m_hasParts)
      m_writer.WriteText("</").WriteText(m_name).WriteText(">");
    else
      m_writer.WriteText("/>");
  }

  void operator()(std::string_view name, const auto& value) { m_fields(name, value); }
  void IfSet(std::string_view name, const auto& value) {
    if (value != std::decay_t<decltype(value)>{}) m_fields(name, value);
  }
  void Preset(const CZR_VyrnCutMaterialPreset& preset) { ZR_PresetFields(m_fields, preset); }
  template <class List>
  void Each(const char* name, const List& list, auto listFields) {
    for (const auto& row : list) {
      if (!std::exchange(m_hasParts, true)) m_writer.WriteText(">");
      Writing part(m_writer, name);
      listFields(part, row);
    }
  }
  template <class T>
  void Each(const char* name, const std::optional<T>& value, auto listFields) {
    if (value) Each(name, std::span(&*value, 1), listFields);
  }

 private:
  CZR_XmlWriter& m_writer;
  const char* const m_name;
  FieldWriter m_fields;
  bool m_hasParts = false;
};

class Reading {
 public:
  explicit Reading(CZR_XmlElement element) : m_element(element), m_fields(element, kFormat) {}

  void operator()(std::string_view name, auto& value) { m_fields(name, value); }
  void IfSet(std::string_view name, auto& value) { m_fields(name, value); }
  void Preset(CZR_VyrnCutMaterialPreset& preset) { ZR_PresetFields(m_fields, preset); }
  template <class T>
  void Each(const char* name, std::vector<T>& list, auto listFields) {
    ForEach(name, [&](Reading& part) { listFields(part, list.emplace_back()); });
  }
  template <class T>
  void Each(const char* name, std::optional<T>& value, auto listFields) {
    ForEach(name, [&](Reading& part) { listFields(part, value.emplace()); });
  }
  template <class Key, class Value>
  void Each(const char* name, std::map<Key, Value>& map, auto listFields) {
    ForEach(name, [&](Reading& part) {
      std::pair<Key, Value> row;
      listFields(part, row);
      map.insert(row);
    });
  }

 private:
  void ForEach(const char* name, auto read) {
    std::size_t count = 0;
    for (const CZR_XmlElement element : m_element.GetChildren()) {
      if (element.GetName() != name || ++count > kMostRows) continue;
      Reading part(element);
      read(part);
    }
  }

  CZR_XmlElement m_element;
  FieldReader m_fields;
};

void List(auto& fields, auto& plan) {
  const auto listMirror = [](auto& its, auto& mirror) {
    its("mirror_x", mirror.x);
    its("mirror_y", mirror.y);
  };
  const auto listPoint = [](auto& its, auto& at) {
    its("x", at.x);
    its("y", at.y);
  };
  listMirror(fields, plan.mirror);
  fields("tiles", plan.inTiles);
  fields("by_stroke", plan.byStroke);
  fields("as_seen", plan.asSeen);
  fields("color_jobs", plan.jobs.byColor);
  fields("layer_jobs", plan.jobs.byMaterial);
  fields("gathers", plan.jobs.gathersCuts);
  fields("pens_first", plan.jobs.pensFirst);
  fields("sort", plan.order.sort);
  fields("band", plan.order.bandHeight);
  fields("compound", plan.order.keepCompoundPaths);
  fields("inner_first", plan.order.innerFirst);
  fields("bands", plan.order.minimizeRoller);
  fields("sections", plan.order.inSections);
  fields("presets", plan.order.entryPresets);
  fields("laser", plan.laser.position);
  fields("laser_center", plan.laser.smartCenter);
  fields.IfSet("printed", plan.isPrinted);
  fields.IfSet("outer_is_sheet", plan.outerIsSheet);
  fields.IfSet("marks", plan.showsMarks);
  fields.IfSet("margins", plan.showsPrintMargins);
  const auto listText = [](auto& its, auto& text) {
    its("n", text.first);
    its("v", text.second);
  };
  const auto listMaterial = [](auto& its, auto& material) {
    CZR_String name = material.first.ToText();
    its("n", name);
    its("v", material.second);
    if constexpr (std::is_assignable_v<decltype((material.first)), PlanKey>) material.first = PlanKey::FromText(name);
  };
  const auto listPreset = [](auto& its, auto& preset) { its.Preset(preset); };
  fields.Each("color", plan.colors, [&](auto& its, auto& color) {
    its("n", color.name);
    its("cut", color.isCut);
    its("placed", color.isPlaced);
    its.Each("tools", color.tools, listMaterial);
  });
  fields.Each("layer", plan.layers, [&](auto& its, auto& layer) {
    its("tool", layer.tool);
    its("cut", layer.isCut);
    its("placed", layer.isPlaced);
    its.Preset(layer.preset);
    its.Each("given", layer.given, listPreset);
  });
  fields.Each("copies", plan.copies, [](auto& its, auto& copies) {
    its("on", copies.isOn);
    its("fit", copies.fit);
    its("on_mat", copies.onMat);
    its("columns", copies.columns);
    its("rows", copies.rows);
    its("dx", copies.spacing.x);
    its("dy", copies.spacing.y);
    its("w", copies.material.x);
    its("h", copies.material.y);
  });
  fields.Each("start", plan.laser.start, listPoint);
  fields.Each("paper", plan.paper, [](auto& its, auto& paper) {
    its("n", paper.name);
    its("w", paper.size.x);
    its("h", paper.size.y);
    its("l", paper.printable.left);
    its("t", paper.printable.top);
    its("r", paper.printable.right);
    its("b", paper.printable.bottom);
    its("landscape", paper.landscape);
  });
  fields.Each("place", plan.mirrors, [&](auto& its, auto& place) {
    PlanKey key = place.first;
    its("page", key.page);
    its("cutter", key.model);
    listMirror(its, place.second);
    if constexpr (std::is_assignable_v<decltype((place.first)), PlanKey>) place.first = key;
  });
  fields.Each("material", plan.materials, listMaterial);
  fields.Each("answer", plan.answers, listText);
}

}  // namespace

CZR_String ZR_WriteCutPlan(const CutPlan& plan) {
  if (plan == CutPlan{.laser = {.rotary = plan.laser.rotary}, .isNoted = plan.isNoted}) return {};
  CZR_XmlWriterMemory writer;
  writer.Open({.bWriteHeader = false});
  {
    Writing fields(writer, kPlan);
    List(fields, plan);
  }
  writer.Close();
  return writer.GetText();
}

void ZR_ReadCutPlan(const CZR_String& text, CutPlan& plan) {
  CZR_XmlReader reader;
  if (text.empty() || !reader.ParseMemory(text) || reader.GetRootElement().GetName() != kPlan) return;
  Reading fields(reader.GetRootElement());
  List(fields, plan);
  using enum CZR_VyrnCutOrderOptions::Sort;
  if (plan.order.sort < ClosestToOrigin || plan.order.sort > FrontToBack) plan.order.sort = ClosestToOrigin;
  plan.order.bandHeight = std::max(plan.order.bandHeight, kLeastBand);
}
