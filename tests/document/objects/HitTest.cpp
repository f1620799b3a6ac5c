// What lies at a point, in an area or under a path.
#include <cmath>

#include "document/objects/ObjectHit.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnObjectRoot.h"
#include "tests/document/objects/Objects.h"

namespace {

TEST(ObjectHits, ThinObjectsAndHoles) {
  const ObjectPtr line = Line(1, 0, 1, 2);
  EXPECT_TRUE(ZR_HitTestPoint(*line, {1 + 0.5 / 96, 1}, {}));
  EXPECT_FALSE(ZR_HitTestPoint(*line, {1 + 1.5 / 96, 1}, {}));

  const ObjectPtr ring = Box(0, 0, 3, 3);
  ring->GetPathList().AddRect({96, 96, 192, 192});
  EXPECT_TRUE(ZR_HitTestPaths(*ring, {0.5, 0.5}, 0));
  EXPECT_FALSE(ZR_HitTestPaths(*ring, {1.5, 1.5}, 0));
  ring->SetOwn(Attributes::FillRule, FillRule::Winding);
  EXPECT_TRUE(ZR_HitTestPaths(*ring, {1.5, 1.5}, 0));
  ring->GetPathList().GetPath(1)->Reverse();
  EXPECT_FALSE(ZR_HitTestPaths(*ring, {1.5, 1.5}, 0));
  ring->SetStyle(OutlineStyle::Blackout);
  EXPECT_TRUE(ZR_HitTestPaths(*ring, {1.5, 1.5}, 0));
}

TEST(ObjectHits, GroupsAreHitBesideMembersWithoutAPlace) {
  CZR_VyrnObjectGroup group;
  group.AddChild(Box(NAN, NAN, NAN, NAN));
  group.AddChild(Box(1, 1, 2, 2));
  EXPECT_TRUE(ZR_IsPickedAt(group, {1.5, 1.5}, 0));
}

TEST(ObjectHits, GroupsAreNotHitWhereAMemberIsHidden) {
  CZR_VyrnObjectGroup group;
  group.AddChild(Box(1, 1, 2, 2));
  group.AddChild(Box(3, 3, 4, 4))->SetVisible(false);
  EXPECT_FALSE(ZR_IsPickedAt(group, {3.5, 3.5}, 0));
  EXPECT_FALSE(ZR_IntersectsPath(group, *Box(2.5, 2.5, 3.5, 3.5)->GetPathList().GetPath(0), PickFlags::Touching));
}

TEST(ObjectHits, RectanglesTakeWhatIsInsideOrTouches) {
  const ObjectPtr box = Box(1, 1, 2, 2);
  EXPECT_FALSE(ZR_IsInsideRect(*box, {0, 0, 2, 3}, PickFlags::None));
  EXPECT_TRUE(ZR_IsInsideRect(*box, {2.1, 3, 0, 0}, PickFlags::None));
  EXPECT_TRUE(ZR_IsInsideRect(*box, {2, 2, 3, 3}, PickFlags::Touching));
  EXPECT_TRUE(ZR_IsCrossedBy(*box, {0, 0}, {3, 3}));
  EXPECT_TRUE(ZR_IsCrossedBy(*box, {1.2, 1.2}, {1.8, 1.5}));
  EXPECT_FALSE(ZR_IsCrossedBy(*box, {0, 0}, {3, 0}));
}

TEST(ObjectHits, LassoesAndOtherOutlines) {
  const ObjectPtr lasso = Box(0, 0, 4, 4), inside = Box(1, 1, 2, 2), across = Box(3, 3, 5, 5);
  const CZR_VyrnPath& path = *lasso->GetPathList().GetPath(0);
  EXPECT_TRUE(ZR_IntersectsPath(*inside, path, PickFlags::None));
  EXPECT_FALSE(ZR_IntersectsPath(*across, path, PickFlags::None));
  EXPECT_TRUE(ZR_IntersectsPath(*across, path, PickFlags::Touching));
  EXPECT_TRUE(ZR_OverlapsObject(*across, path));
  EXPECT_FALSE(ZR_OverlapsObject(*Box(5, 0, 6, 1), path));
  EXPECT_TRUE(ZR_PathsInside(*lasso, *inside));
  EXPECT_FALSE(ZR_PathsInside(*lasso, *across));
}

}  // namespace
