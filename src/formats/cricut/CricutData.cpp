#include "formats/cricut/CricutData.h"

#include "core/xml/XmlNumbers.h"
#include "document/objects/VyrnObjectGroup.h"
#include "formats/cricut/CricutOutline.h"
#include "pathops/Inputs.h"

namespace {

constexpr double kUnits = CricutDesign::kUnitsPerInch;
constexpr double kGlyphEm = 1024, kShapeEm = 72;  // where no outline says another
constexpr double kWidest = 1e5;                   // inches

double Number(CZR_XmlElement element, std::string_view name, double standard = 0) {
  return element.GetAttribute(name).GetDouble(standard);
}

// The place and the size of a line, or those of a member relative to its line. Inches.
struct Frame {
  Frame(CZR_XmlElement element, double naturalWidth)
      : at{Number(element, "x"), Number(element, "y")},
        size{Number(element, "w", naturalWidth), Number(element, "h", 1)},
        degrees(Number(element, "angle")),
        isFlipped(element.GetAttribute("flip").GetBool()) {
    for (const char* const name : {"x", "y", "w", "h", "angle"}) isDamaged |= ZR_IsNoNumber(element.GetAttribute(name));
  }

  // Turns the object clockwise about the pivot (in units), and then moves it to its place.
  CZR_Matrix Placing(Point pivot) const {
    CZR_Matrix matrix;
    matrix.RotateAbout(-degrees, pivot);
    matrix.Translate(at.x * kUnits, at.y * kUnits);
    return matrix;
  }

  Point at, size;
  double degrees;
  bool isFlipped, isDamaged = false;
};

// The box of a member in the units of its outline.
struct EmBox {
  double width, height;
  double extent;  // a shape turns about the middle of a box this high, which for a wide one is not its own
};

EmBox BoxOf(CZR_XmlElement element, const CricutOutline& outline) {
  if (element.GetName() == "glyph") return {Number(element, "advance_width"), kGlyphEm, kGlyphEm};
  return {outline.em.x, outline.em.y, std::max(outline.em.x, outline.em.y)};
}

CricutOutline ReadOutline(CZR_XmlElement element) {
  const double em = element.GetName() == "glyph" ? kGlyphEm : kShapeEm;
  CricutOutline outline{.em = {em, em}};
  for (const CZR_XmlElement child : element.GetChildren()) {
    if (child.GetName() == "outlines") outline.Read(child);
  }
  const CZR_String style = element.GetAttribute("style").GetText();
  const bool isBlackout = style == "blackout" || style == "shadow_blackout";
  if (style == "shadow" || style == "shadow_blackout") {
    if (isBlackout) outline.RemoveMarkedHoles();
    // Percent of the em, and a thousandth of it more, as in the program that wrote these files.
    outline.Grow((Number(element, "shadow_size", 3) / 100 + 0.001) * outline.em.y);
  }
  if (isBlackout) outline.RemoveHoles();
  return outline;
}

struct Member {
  explicit Member(CZR_XmlElement element)
      : outline(ReadOutline(element)), box(BoxOf(element, outline)), frame(element, box.width / box.height) {}

  // The matrix leads from the member's outline to the units of its line of text.
  CZR_Matrix GetMatrix(bool lineIsFlipped) const {
    const Point scale{frame.size.x * kUnits / box.width, frame.size.y * kUnits / box.height};
    const Point pivot = frame.size * (kUnits / 2 * box.extent / box.height);
    CZR_Matrix matrix;
    if (frame.isFlipped || lineIsFlipped) matrix = CZR_Matrix::Affine(-1, 0, 0, 1, box.width, 0);
    matrix.Scale(scale.x, scale.y);
    matrix.Concat(frame.Placing(pivot));
    return matrix;
  }

  CricutOutline outline;
  EmBox box;
  Frame frame;
};

// Gives null for a line without members.
ObjectPtr ReadLine(CZR_XmlElement element, int& leftOut) {
  std::vector<Member> members;
  for (const CZR_XmlElement child : element.GetChildren()) {
    const std::string_view name = child.GetName();
    if (name == "shape" || name == "shape_svg" || name == "glyph") members.emplace_back(child);
  }
  Frame line(element, 0);
  leftOut += std::erase_if(members, [&line](const Member& member) {
    return line.isDamaged || member.frame.isDamaged || member.outline.isDamaged ||
           !(std::abs(member.frame.size.x) < kWidest);
  });

  // A line of text is as wide as its members, whatever the file says.
  line.size = {0, line.size.y > 0 ? line.size.y : 1};
  for (const Member& member : members) line.size.x += member.frame.size.x;
  const CZR_Matrix placing = line.Placing(line.size * (kUnits / 2));

  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  for (Member& member : members) {
    // The program that wrote these files kept members within a line's height above and below their line. Along the
    // line they may lie anywhere.
    member.frame.at.y = std::clamp(member.frame.at.y, -line.size.y, line.size.y);
    ObjectPtr shape = ZR_NewShape();
    member.outline.AddTo(shape->GetPathList(), CZR_Matrix::Multiply(member.GetMatrix(line.isFlipped), placing));
    if (ZR_IsInReach(shape->GetPathList())) {
      group->AddChild(std::move(shape));
    } else {
      ++leftOut;
    }
  }
  return group->GetChildren().empty() ? nullptr : std::move(group);
}

}  // namespace

CricutDesign ZR_ReadCricutData(CZR_XmlElement element) {
  CricutDesign design;
  for (const CZR_XmlElement child : element.GetChildren()) {
    if (child.GetName() != "group_data") continue;
    if (ObjectPtr group = ReadLine(child, design.leftOut)) design.groups.push_back(std::move(group));
  }
  return design;
}
