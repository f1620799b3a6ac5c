#include <gtest/gtest.h>

#include "document/objects/VyrnObject.h"
#include "effects/Extrude.h"
#include "pathops/Booleans.h"
#include "tests/effects/Shapes.h"

namespace {

using Cast = CZR_VyrnFxCastShadowSettings;
using Drop = CZR_VyrnFxDropShadowSettings;
using Solid = CZR_VyrnFxExtrudeParams;

Backdrop Make(const auto& settings, CZR_VyrnObject& object, Purpose purpose = Purpose::Result) {
  Foreground foreground(std::array{&object});
  return ZR_MakeBackdrop(settings, foreground, purpose);
}

}  // namespace

TEST(Backdrops, CoverWhatTheyShould) {
  const ObjectPtr square = MakeBox({96, 96, 288, 288}), ring = MakeRing({300, 300}, 192);
  const ObjectPtr banner = MakeBox({0, 0, 400 * 96, 192});  // longer than a picture may be
  constexpr double kPi = std::numbers::pi, kLens = 2 * (std::numbers::pi / 3) - 0.8660254;  // of the hole, moved by 1
  const struct {
    const char* what;
    Backdrop made;
    double squareInches;
  } cases[] = {
      {"extruded", Make(Solid{1, 0.5}, *square), 4 + 2 * 0.75},
      {"extruded backwards", Make(Solid{-1, 2}, *square), 4 + 2 * 1.5},
      {"sides alone", Make(Solid{.mergeWithSource = true}, *square), 2},
      {"sides in a preview", Make(Solid{.mergeWithSource = true}, *square, Purpose::Preview), 6},
      {"no length", Make(Solid{.length = 0}, *square), 4},
      {"vanishing behind it", Make(Solid{0, 0, 1, 1, true}, *square), 4},
      {"ring", Make(Solid{2, 0}, *ring), 4 * kPi + 4 - kLens},
      {"banner", Make(Solid{}, *banner), 800 + 201},
      {"dropped", Make(Drop{}, *ring), 3 * kPi},
      {"dropped, removed", Make(Drop{0.5, 0.5, 0, {}, true}, *square), 4 - 1.5 * 1.5},
      {"dropped, with a gap", Make(Drop{0.5, 0.5, 0.25}, *square), 4 - 1.75 * 1.75},
      {"cast", Make(Cast{0, 2, -2}, *square), 2},
  };
  for (const auto& [what, made, squareInches] : cases)
    EXPECT_NEAR(AreaOf(made.object.get()) / 96 / 96, squareInches, squareInches * 0.02) << what;
}

TEST(Backdrops, WithoutTheForegroundDoNotOverlapIt) {
  const ObjectPtr both = ZR_NewContainer(ObjectKind::Group);
  both->AddChild(MakeRing({300, 300}, 96));
  both->AddChild(MakeBox({350, 250, 500, 396}));
  for (const Backdrop& made : {Make(Solid{.mergeWithSource = true}, *both), Make(Drop{.removeForeground = true}, *both),
                               Make(Cast{}, *both)}) {
    ASSERT_GT(AreaOf(made.object.get()), 1000);
    EXPECT_LT(AreaOf(ZR_Combine(*made.object, *both, BoolOp::Intersection, false).get()), 100);
  }
}

TEST(Backdrops, SayWhyThereIsNone) {
  using enum Fx::Fault;
  const ObjectPtr square = MakeBox({96, 96, 288, 288}), nothing = ZR_NewContainer(ObjectKind::Group);
  EXPECT_EQ(Make(Drop{0, 0, 0, {}, true}, *square).fault, NothingLeft);
  EXPECT_EQ(Make(Drop{.inset = 1e30}, *square).fault, NothingLeft);
  EXPECT_EQ(Make(Drop{1e30}, *square).fault, NoImage);
  EXPECT_EQ(Make(Cast{.lightY = -1}, *square).fault, NoImage);
  EXPECT_EQ(Make(Cast{.viewZ = 0}, *square).fault, NoImage);
  EXPECT_EQ(Make(Solid{1e30}, *square).fault, NoImage);
  EXPECT_EQ(Make(Solid{}, *nothing).fault, NoOutline);
}

TEST(Backdrops, GoDirectlyBehindTheSelection) {
  EffectPage page;
  for (int i = 0; i < 2; ++i) page.Get().AddObject(MakeBox({0, 0, 900, 900}));
  CZR_VyrnObject& group = *page.Get().AddObject(ZR_NewContainer(ObjectKind::Group));
  group.AddChild(MakeBox({0, 0, 9, 9}));
  CZR_VyrnObject& member = *group.AddChild(MakeBox({96, 96, 288, 288}));
  page.Select(MakeBox({0, 0, 9, 9}));
  page.Get().GetSelection().Add(member);
  ZR_PutBehindSelection(page.Get(), Make(Drop{}, member).object);
  EXPECT_EQ(page.Get().GetRoot().GetChild(2)->GetName().value, "Shadow");
  EXPECT_EQ(page.Get().GetRoot().GetChild(3), &group);
}

// A dialog asks for one after another: all lie over their neighbours, and colours alone do not make them anew.
TEST(Backdrops, OfManyShapesAreOneAreaAndFollowEachChange) {
  const ObjectPtr row = ZR_NewContainer(ObjectKind::Group);
  constexpr int kMany = 100;
  for (int i = 0; i < kMany; ++i) row->AddChild(MakeBox({i * 24., 0, i * 24. + 12, 96}));
  Foreground foreground(std::array{row.get()});
  const auto areaOf = [&](const Solid& solid, Purpose purpose) {
    return AreaOf(ZR_MakeBackdrop(solid, foreground, purpose).object.get()) / 96 / 96;
  };
  const double all = (kMany - 1) * 0.25 + 0.125 + 0.5;
  EXPECT_NEAR(areaOf({1, 0}, Purpose::Preview), all, 0.01 * all);
  EXPECT_NEAR(areaOf({1, 0}, Purpose::Result), all, 0.01 * all);
  EXPECT_NEAR(areaOf({.pointY = 0, .mergeWithSource = true}, Purpose::Result), all - kMany * 0.125, 0.01 * all);
  EXPECT_NEAR(areaOf({2, 0}, Purpose::Result), all + 0.5, 0.01 * all);
  const Backdrop red =
      ZR_MakeBackdrop(Solid{.pointX = 2, .pointY = 0, .color{1., 0., 0.}}, foreground, Purpose::Result);
  EXPECT_EQ(red.object->GetFillColor().value, CZR_Color(1., 0., 0.));
}
