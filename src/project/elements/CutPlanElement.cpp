#include "project/elements/CutPlanElement.h"

#include "project/elements/ObjectRecords.h"

namespace {

constexpr Format kFormat = Format::V5;
constexpr std::size_t kMostRows = 10'000;
constexpr const char* kPlan = "plan";
constexpr double kLeastBand = 0.01;  // inches: a lower value from a damaged file would make too many bands

// Writes an element: first its attributes, and then the elements in it, each by a function that lists what it has.
// `Reading` has the same functions, so the lists below serve for both.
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

void ListMirror(auto& fields, auto& mirror) {
  fields("mirror_x", mirror.x);
  fields("mirror_y", mirror.y);
}

void ListCopies(auto& fields, auto& copies) {
  fields("on", copies.isOn);
  fields("fit", copies.fit);
  fields("on_mat", copies.onMat);
  fields("columns", copies.columns);
  fields("rows", copies.rows);
  fields("dx", copies.spacing.x);
  fields("dy", copies.spacing.y);
  fields("w", copies.material.x);
  fields("h", copies.material.y);
}

void ListPaper(auto& fields, auto& paper) {
  fields("n", paper.name);
  fields("w", paper.size.x);
  fields("h", paper.size.y);
  fields("l", paper.printable.left);
  fields("t", paper.printable.top);
  fields("r", paper.printable.right);
  fields("b", paper.printable.bottom);
  fields("landscape", paper.landscape);
}

void ListPlainFields(auto& fields, auto& plan) {
  ListMirror(fields, plan.mirror);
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
  // New values are written only where they are set: all other projects stay as they were, byte for byte.
  fields.IfSet("printed", plan.isPrinted);
  fields.IfSet("outer_is_sheet", plan.outerIsSheet);
  fields.IfSet("marks", plan.showsMarks);
  fields.IfSet("margins", plan.showsPrintMargins);
}

// Lists all of the plan, in the order of the file. `fields` is a `Writing` or a `Reading`.
void List(auto& fields, auto& plan) {
  ListPlainFields(fields, plan);
  const auto listPoint = [](auto& part, auto& at) {
    part("x", at.x);
    part("y", at.y);
  };
  const auto listText = [](auto& part, auto& text) {
    part("n", text.first);
    part("v", text.second);
  };
  const auto listMaterial = [](auto& part, auto& material) {
    CZR_String name = material.first.ToText();
    part("n", name);
    part("v", material.second);
    // When the plan is written, the key is constant.
    if constexpr (std::is_assignable_v<decltype((material.first)), PlanKey>) material.first = PlanKey::FromText(name);
  };
  const auto listPreset = [](auto& part, auto& preset) { part.Preset(preset); };
  fields.Each("color", plan.colors, [&](auto& part, auto& color) {
    part("n", color.name);
    part("cut", color.isCut);
    part("placed", color.isPlaced);
    part.Each("tools", color.tools, listMaterial);
  });
  fields.Each("layer", plan.layers, [&](auto& part, auto& layer) {
    part("tool", layer.tool);
    part("cut", layer.isCut);
    part("placed", layer.isPlaced);
    part.Preset(layer.preset);
    part.Each("given", layer.given, listPreset);
  });
  fields.Each("copies", plan.copies, [](auto& part, auto& copies) { ListCopies(part, copies); });
  fields.Each("start", plan.laser.start, listPoint);
  fields.Each("paper", plan.paper, [](auto& part, auto& paper) { ListPaper(part, paper); });
  fields.Each("place", plan.mirrors, [&](auto& part, auto& place) {
    PlanKey key = place.first;  // only of a page and a cutter, which have always been two attributes here
    part("page", key.page);
    part("cutter", key.model);
    ListMirror(part, place.second);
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
