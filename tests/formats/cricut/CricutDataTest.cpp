#include "document/objects/VyrnObject.h"
#include "formats/cricut/CricutData.h"

#include <gtest/gtest.h>

namespace {

std::string Box(int left, int top, int right, int bottom, std::string_view kind = "u") {
  return ZR_FormatText(
      "<path t='%s'><pt x='%d' y='%d'/><pt x='%d' y='%d'/><pt x='%d' y='%d'/><pt x='%d' y='%d'/></path>", kind, left,
      top, right, top, right, bottom, left, bottom);
}

std::string Shape(const std::string& attributes, const std::string& paths,
                  const std::string& em = "emw='100' emh='100'") {
  return "<shape_svg " + attributes + "><outlines " + em + ">" + paths + "</outlines></shape_svg>";
}

CricutDesign Read(const std::string& line, const std::string& members) {
  CZR_XmlReader reader;
  EXPECT_TRUE(reader.ParseMemory("<cricut_data><group_data " + line + ">" + members + "</group_data></cricut_data>"));
  return ZR_ReadCricutData(reader.GetRootElement());
}

TEST(CricutData, MembersLieWhereTheirNumbersSay) {
  const std::string quarter = Box(0, 0, 50, 50), ring = Box(0, 0, 100, 100) + Box(20, 20, 80, 80);
  const std::string letter = "<outlines emw='2048' emh='2048'>" + Box(0, 0, 256, 1024) + "</outlines></glyph>";
  const struct {
    std::string line, members;
    CZR_DoubleRect inches;  // of the first member
    std::size_t paths = 1;
  } kCases[] = {
      {"x='0.01' y='-0.01'", Shape("w='2' h='4'", quarter), {0.01, -0.01, 1.01, 1.99}},
      {"", Shape("", Box(0, 0, 200, 100), "emw='200' emh='100'"), {0, 0, 2, 1}},
      {"", Shape("flip='TRUE'", quarter), {0.5, 0, 1, 0.5}},
      {"flip='true'", Shape("flip='true'", quarter), {0.5, 0, 1, 0.5}},
      {"", Shape("angle='90' skew='10'", quarter), {0.5, 0, 1, 0.5}},
      {"", Shape("angle='180'", Box(0, 0, 200, 100), "emw='200' emh='100'"), {2, 1, 4, 2}},
      {"w='9' angle='180'", Shape("", quarter) + Shape("x='1' w='3'", quarter), {3.5, 0.5, 4, 1}},
      {"h='2'", Shape("y='7'", quarter), {0, 2, 0.5, 2.5}},
      {"", "<glyph advance_width='512' flip='true'>" + letter, {0.25, 0, 0.5, 1}},
      {"", Shape("style='mixed'", ring), {0, 0, 1, 1}, 2},
      {"", Shape("style='blackout'", ring), {0, 0, 1, 1}},
      {"", Shape("style='blackout'", Box(0, 0, 100, 100) + Box(20, 20, 80, 80, "e")), {0, 0, 1, 1}, 2},
      {"", Shape("style='blackout'", Box(0, 0, 9, 9) + ring + ring + Box(50, 50, 200, 60)), {0, 0, 2, 1}, 2},
      {"", Shape("style='blackout'", Box(0, 0, 100, 100, "i")), {0, 0, 1, 1}},
      {"", Shape("style='shadow'", ring), {-0.031, -0.031, 1.031, 1.031}, 2},
      {"", Shape("style='shadow_blackout' shadow_size='20'", ring), {-0.201, -0.201, 1.201, 1.201}},
      {"style='shadow'", Shape("", quarter), {0, 0, 0.5, 0.5}},
      {"",
       Shape("", "<path><pt x='0' y='0'/><pt x='100' y='100' t='c'/><pt x='900' y='0' t='co'/></path>"),
       {0, 0, 1, 1}},
  };
  for (const auto& [line, members, inches, paths] : kCases) {
    SCOPED_TRACE(line + members);
    const CricutDesign design = Read(line, members);
    ASSERT_EQ(design.groups.size(), 1u);
    const CZR_VyrnObject& shape = *design.groups[0]->GetChild(0);
    for (const auto side :
         {&CZR_DoubleRect::left, &CZR_DoubleRect::top, &CZR_DoubleRect::right, &CZR_DoubleRect::bottom}) {
      EXPECT_NEAR(shape.GetBounds().*side / CricutDesign::kUnitsPerInch, inches.*side, 0.002);
    }
    EXPECT_EQ(shape.GetPathCount(), paths);
    for (const auto& path : shape.GetPathList().GetPaths()) EXPECT_TRUE(path->IsClosed());
  }
}

TEST(CricutData, MembersWithoutSenseAreLeftOutAndCounted) {
  const std::string box = Box(0, 0, 50, 50);
  for (const std::string& bad :
       {Shape("x='1e300'", box), Shape("h='nan'", box), Shape("", "<path><pt x='9' y='9'/><pt x='inf' y='0'/></path>"),
        Shape("w='1e300'", box), Shape("h='1e300'", box), Shape("", box, "emw='0' emh='0'"),
        Shape("style='shadow'", "<path><pt x='0' y='0'/><pt x='1e300' y='9'/><pt x='9' y='9'/></path>")}) {
    const CricutDesign design = Read("", Shape("", box) + bad + "<glyph/>");  // a blank has no outline
    ASSERT_EQ(design.groups.size(), 1u) << bad;
    EXPECT_EQ(design.groups[0]->GetChildren().size(), 2u) << bad;
    EXPECT_EQ(design.leftOut, 1) << bad;
  }
}

}  // namespace
