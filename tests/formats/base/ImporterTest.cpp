#include <gmock/gmock.h>

#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroup.h"
#include "formats/base/VyrnObjectImporter.h"
#include "tests/document/objects/Objects.h"

TEST(Importer, NestedShapesBecomeHolesOfTheFirstOutermostOne) {
  CZR_VyrnObjectGroup group;
  const auto add = [&group](const char* name, ObjectPtr object) {
    object->SetName(name);
    return group.AddChild(std::move(object));
  };
  add("innermost", Box(2, 2, 3, 3));
  add("middle", Box(1, 1, 4, 4));
  CZR_VyrnObject* const outer = add("outer", Box(0, 0, 10, 10));
  ZR_SetSize(*outer, 5, 5);
  add("same as outer", Box(0, 0, 5, 5));
  add("crossing", Box(0.5, 0.5, 6, 6));
  add("in the crossing one alone", Box(4, 4, 5.5, 5.5));
  auto image = std::make_unique<CZR_VyrnObject>(ObjectKind::Image);
  image->GetPathList().AddRect({-96, -96, 960, 960});
  add("image", std::move(image));

  CZR_VyrnObjectImporter::MergeNestedShapes(group);
  std::map<std::string, std::size_t> paths;
  for (const ObjectPtr& child : group.GetChildren()) paths[child->GetName().value] = child->GetPathCount();
  EXPECT_EQ(paths, (decltype(paths){{"outer", 4}, {"crossing", 2}, {"image", 1}}));
  outer->SetPosition(1, 0);  // its holes follow, whatever its matrix
  EXPECT_EQ(outer->GetPathList().GetPath(1)->GetCurveBounds(), (CZR_DoubleRect{288, 192, 384, 288}));
}
