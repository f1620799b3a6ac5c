/*
 * Writes a document into one growing string: first the mat, then each page with its objects, and
 * under each object its paths, nodes, effect and children. Depth is passed down the recursion and
 * becomes two spaces of indentation a level. Attributes are visited generically, and the type of
 * each value picks the PrintValue overload that writes it. Several calls add to the same line, so
 * the order of the calls is the format, and a line ends only where a newline is printed.
 */
#include "document/Report.h"

#include <fmt/format.h>

#include <iterator>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "document/style/VyrnPen.h"
#include "document/style/VyrnStrokePattern.h"
#include "draw/VyrnGradient.h"
#include "geometry/PageUnits.h"

namespace {

// Meant for one run: the text is only ever appended to, so a second document would follow the
// first.
class Report {
 public:
  explicit Report(ReportIds ids) : m_withIds(ids == ReportIds::Shown) {}

  void Add(const CZR_VyrnDocument& document) {
    const DocumentMat& mat = document.GetMat();
    const auto [width, height] = mat.GetMatSizeUnits();
    const auto [materialWidth, materialHeight] = mat.GetMaterialSizeUnits();
    Print("document mat={}x{} material={}x{} orientation={}\n", width, height, materialWidth, materialHeight,
          int(mat.GetOrientation()));
    for (const auto& page : document.GetPages()) {
      Print("page{} name='{}'", Id(page->GetNumber()), std::string_view(page->GetName()));
      PrintValue("color", page->GetColor());
      // Ends the line begun two calls above, whether or not the page is the current one.
      Print("{}\n", page.get() == document.GetCurrentPage() ? " current" : "");
      // The root itself gets no line; its children start at depth 1, indented by two spaces.
      for (const ObjectPtr& object : page->GetRoot().GetChildren()) Add(*object, 1);
    }
  }

  std::string text;

 private:
  template <class... Args>
  void Print(fmt::format_string<Args...> format, Args&&... args) {
    fmt::format_to(std::back_inserter(text), format, std::forward<Args>(args)...);
  }
  // Brings its own leading space, so that hidden ids leave no gap: "page 3 name=" becomes "page
  // name=".
  std::string Id(std::int64_t id) const { return m_withIds ? fmt::format(" {}", id) : ""; }

  void PrintValue(std::string_view name, const CZR_Color& color) {
    // A CMYK color is told by its own components, to three places, and other modes by the hex text
    // of the packed value.
    if (color.nColorMode == CZR_Color::kCmyk) {
      const auto [c, m, y, k] = color.GetCMYK();
      return Print(" {}=cmyk:{:.3f},{:.3f},{:.3f},{:.3f}", name, c, m, y, k);
    }
    Print(" {}={}", name, std::string_view(ZR_ColorToHexText(color.GetPacked())));
  }
  void PrintValue(std::string_view name, const CZR_String& value) { Print(" {}='{}'", name, std::string_view(value)); }
  void PrintValue(std::string_view name, const PivotPoint& at) { Print(" {}={},{}", name, at->x, at->y); }
  // This overload and the others for pointers don't check for null. They rely on the object's Add,
  // which skips a value equal to T{}.
  void PrintValue(std::string_view name, const PenPtr& pen) { PrintValue(name, pen->name); }
  // Only the name is told, so two presets that differ in other ways but share a name read the
  // same.
  void PrintValue(std::string_view name, const CutPresetPtr& preset) { PrintValue(name, preset->name); }
  void PrintValue(std::string_view name, const EffectPtr& effect) { Print(" {}={}", name, int(effect->GetLook())); }
  void PrintValue(std::string_view name, const DashPtr& dashes) {
    Print(" {}={}", name, fmt::join(dashes->GetLengths(), ","));
  }
  void PrintValue(std::string_view name, const GradientPtr& gradient) {
    const auto& [start, end, startRadius, endRadius, endSide, isOval] = gradient->m_applied;
    Print(" {}={}:{},{},{},{},{},{},{},{}", name, int(gradient->m_nType), start.x, start.y, end.x, end.y, startRadius.x,
          startRadius.y, endRadius.x, endRadius.y);
    // The side point counts only for an oval gradient, so a line has ten numbers after the type
    // then, and eight otherwise.
    if (isOval) Print(",{},{}", endSide.x, endSide.y);
    for (const CZR_VyrnGradientStop& stop : gradient->GetStops()) {
      // The stop's place and opacity become part of the label: offset 0.5 and opacity 0.25 give "
      // stop0.5,0.25=" before the color.
      PrintValue(fmt::format("stop{},{}", stop.m_fOffset, stop.m_fOpacity), stop.m_color);
    }
  }
  // Takes the types without an overload of their own. Floating-point numbers get the shortest
  // digits that read back as the same value, so even a tiny difference shows.
  template <class T>
  void PrintValue(std::string_view name, const T& value) {
    if constexpr (std::is_enum_v<T>)
      return PrintValue(name, int(value));
    else
      Print(" {}={}", name, value);
  }

  // Attributes that are 0, black or empty are left out.
  void Add(const CZR_VyrnObject& object, int depth) {
    // An empty string padded to a width makes the indentation: depth 2 gives four spaces.
    Print("{:{}}object{} kind={}", "", depth * 2, Id(object.GetId()), int(object.GetKind()));
    if (!object.GetTransform().IsIdentity()) {
      const auto& m = object.GetTransform().m;
      // The third column of the matrix is not written.
      Print(" matrix={},{},{},{},{},{}", m[0][0], m[0][1], m[1][0], m[1][1], m[2][0], m[2][1]);
    }
    ZR_ForEachAttribute([&]<class T>(const Attribute<T>& attribute) {
      const T& value = object.GetOwn(attribute);
      // Because of this test, an attribute set to its default on purpose reads like one that was
      // never set.
      if (!(value == T{})) PrintValue(attribute.name, value);
    });
    // The attributes all stand on the object's own line, so it must end before the paths begin.
    Print("\n");
    for (const auto& path : object.GetPathList().GetPaths()) {
      Print("{:{}}path {}\n", "", depth * 2 + 2, path->IsClosed() ? "closed" : "open");
      for (const CZR_VyrnPathPoint* node : path->GetPoints()) {
        Print("{:{}}{} {} {} at {} {}\n", "", depth * 2 + 4, node->IsAnchor() ? "node" : "handle",
              int(node->GetNodeType()), node->shown, node->position.x, node->position.y);
      }
    }
    if (object.GetStyleObject()) Print("{:{}}shadow\n", "", depth * 2 + 2);
    // The effect's result goes through its own method, because the exact digits written by Add
    // would differ after each rebuild.
    if (const CZR_VyrnObject* const result = object.GetEffectObject()) AddEffect(*result, depth + 1);
    for (const ObjectPtr& child : object.GetChildren()) Add(*child, depth + 1);
  }

  // An effect that is built again has other last digits, and on what a file has rounded it differs by more than that.
  // So its box is rounded, and told in inches.
  void AddEffect(const CZR_VyrnObject& result, int depth) {
    const OutlineSize size = ZR_CountOutline(result, true);
    const auto& [left, top, right, bottom] = result.GetBounds();
    Print("{:{}}effect paths={} nodes={} box={:.10f},{:.10f},{:.10f},{:.10f}", "", depth * 2, size.paths, size.points,
          left / kUnitsPerInch, top / kUnitsPerInch, right / kUnitsPerInch, bottom / kUnitsPerInch);
    PrintValue("stroke", result.GetStrokeColor().value);
    Print(" cut={}\n", int(result.GetCutDrawType().value));
  }

  bool m_withIds;
};

}  // namespace

std::string ZR_ReportDocument(const CZR_VyrnDocument& document, ReportIds ids) {
  Report report(ids);
  report.Add(document);
  // Moved explicitly, since a member of a local object would otherwise be copied on return.
  return std::move(report.text);
}
