// The tree, the matrices, the boxes and the attributes of objects.
#include "document/objects/Copies.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnPierceSettings.h"
#include "tests/document/objects/Objects.h"

#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnObjectRoot.h"
#include "document/style/VyrnObjectStyle.h"
#include "document/style/VyrnPen.h"
#include "document/style/VyrnStrokePattern.h"
#include "draw/VyrnGradient.h"

namespace {

TEST(Objects, ContainersFollowTheirMembers) {
  CZR_VyrnObjectRoot root;
  CZR_VyrnObject* outer = root.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  CZR_VyrnObject* inner = outer->AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  EXPECT_TRUE(root.IsEmpty());
  CZR_VyrnObject* box = inner->AddChild(Box(1, 1, 2, 2));
  outer->AddChild(Box(3, 0, 4, 1));
  ExpectBox(root, 1, 0, 4, 2);
  box->SetPosition(-1, 5);
  ExpectBox(root, -1, 0, 4, 6);
  inner->RemoveChild(*box);
  ExpectBox(root, 3, 0, 4, 1);
}

TEST(Objects, AreAsLargeAsTheirClipsLetThemBeSeen) {
  CZR_VyrnObjectGroup outer;
  CZR_VyrnObject& group = *outer.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  group.AddChild(Box(0, 0, 6, 3));
  CZR_VyrnObject& clip = *group.AddChild(Box(1, 1, 3, 5));
  ExpectBox(outer, 0, 0, 6, 5);
  for (const ClipMode mode : {ClipMode::Path, ClipMode::Mask}) {
    group.SetClipMode(mode);
    ExpectBox(outer, 1, 1, 3, 3);
  }
  ZR_SetSize(group, 4, 4);
  EXPECT_EQ(clip.GetSize(), Point({4, 8}));
  ZR_Move(clip, 40, 0);  // nothing is seen any more: it can be found by its members
  EXPECT_GT(group.GetWidth(), 40);
  group.SetClipMode(ClipMode::None);
  EXPECT_GT(group.GetHeight(), 8);
}

TEST(Objects, MembersOfMovedGroupsStayWhereTheyAreSeen) {
  CZR_VyrnObjectRoot root;
  CZR_VyrnObject* group = root.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  CZR_VyrnObject* nested = group->AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  CZR_VyrnObject* box = nested->AddChild(Box(0, 0, 2, 1));
  ZR_Scale(*nested, 2, 2);
  group->SetRotationCenter(Point{0, 0});
  ZR_Rotate(*group, -90);
  ExpectBox(*box, -2, 0, 0, 4);
  ZR_Move(*box, 1, 0);  // on the page, whatever the groups do
  ExpectBox(*box, -1, 0, 1, 4);
  root.UpdateTransform();
  ExpectBox(*box, -1, 0, 1, 4);

  const CZR_Matrix own = box->GetTransform();
  ObjectPtr taken = nested->RemoveChild(*box, Leaving::WithOwnMatrix);
  EXPECT_EQ(taken->GetTransform(), own);
  nested->AddChild(std::move(taken));
  root.UpdateTransform();
  ExpectBox(*box, -1, 0, 1, 4);

  taken = nested->RemoveChild(*box);
  taken->UpdateTransform();
  ExpectBox(*taken, -1, 0, 1, 4);
  taken->BakeTransform();
  EXPECT_TRUE(taken->GetTransform().IsIdentity());
  ExpectBox(*taken, -1, 0, 1, 4);
}

TEST(Objects, WhatComesIntoAMovedGroupStaysWhereItIsSeen) {
  CZR_VyrnObjectRoot root;
  CZR_VyrnObject* group = root.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  group->AddChild(Box(0, 0, 1, 1));
  ZR_Scale(*group, 2, 2);
  CZR_VyrnObjectGroup other;
  other.AddChild(Box(3, 3, 4, 4));
  other.MoveChildrenTo(*group);
  root.UpdateTransform();
  ExpectBox(*group->GetChild(0), 0, 0, 2, 2);
  ExpectBox(*group->GetChild(1), 3, 3, 4, 4);
}

TEST(Objects, BakingKeepsWhatIsShown) {
  using Change = void (*)(CZR_VyrnObject & group, CZR_VyrnObject & member);
  const Change cases[] = {
      [](CZR_VyrnObject& group, CZR_VyrnObject& member) {
        member.MapPoints([](Point at) { return at + Point{96, 0}; }, TransformFlags::None);
        group.ApplyMatrix({}, TransformFlags::Bake | TransformFlags::CommitFirst);
      },
      [](CZR_VyrnObject&, CZR_VyrnObject& member) {
        member.Transform(CZR_Matrix::Translation(96, 0), TransformFlags::None);
        member.BakeTransform();
      },
      [](CZR_VyrnObject& group, CZR_VyrnObject& member) {
        ZR_Move(member, 1, 0);
        group.ApplyMatrix({}, TransformFlags::None);
        EXPECT_TRUE(group.GetTransform().IsIdentity());
      },
  };
  for (const Change change : cases) {
    CZR_VyrnObjectRoot root;
    CZR_VyrnObject& group = *root.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
    CZR_VyrnObject& member = *group.AddChild(Box(0, 0, 1, 1));
    member.SetEffect(std::make_shared<CZR_VyrnPierceSettings>(0.25));
    ZR_Move(member, 0, 2);
    ZR_Move(group, 3, 0);
    change(group, member);
    for (int shown = 0; shown < 2; ++shown, root.UpdateTransform()) {
      ExpectBox(member, 4, 2, 5, 3);
      ExpectBox(*member.GetEffectObject(), 4, 2, 5, 3);
    }
  }
}

TEST(Objects, APresetOfTheSameNameBringsItsValuesAndItsMode) {
  const ObjectPtr box = Box(0, 0, 1, 1);
  box->SetEffect(std::make_shared<CZR_VyrnPierceSettings>());
  for (const int pressure : {10, 30, 30}) {
    ZR_SetDraw(*box);
    EXPECT_EQ(box->GetEffectObject()->GetCutDrawType().value, CutDrawType::Draw);
    box->SetCutPreset(
        std::make_shared<CZR_VyrnCutMaterialPreset>(CZR_VyrnCutMaterialPreset{.name = "Felt", .pressure = pressure}));
    EXPECT_EQ(box->GetCutPreset().value->pressure, pressure);
    EXPECT_EQ(box->GetCutDrawType().value, CutDrawType::Cut);
  }
}

TEST(Objects, ADragStartsFromTheSavedState) {
  CZR_VyrnObjectGroup group;
  CZR_VyrnObject* box = group.AddChild(Box(1, 1, 3, 2));
  group.SaveTransformState();
  for (int step = 1; step < 5; ++step) {
    group.RestoreTransformState();
    ZR_RotateAboutOrigin(group, 90, 90);
  }
  ExpectBox(*box, 1, -3, 2, -1);
  group.Transform(CZR_Matrix::Translation(960, 0), TransformFlags::None);
  group.Transform(CZR_Matrix::Translation(96, 0), TransformFlags::None);
  ExpectBox(group, 2, -3, 3, -1);
  group.RestoreTransformState();
  ExpectBox(group, 1, 1, 3, 2);
}

TEST(Objects, SizesKeepProportionsAndMirror) {
  const ObjectPtr box = Box(0, 0, 1, 1);
  box->SetKeepAspectRatio(true);
  ZR_SetSize(*box, 2, 3);
  ExpectBox(*box, 0, 0, 2, 2);
  ZR_SetSize(*box, 2, 3);
  ExpectBox(*box, 0, 0, 3, 3);
  ZR_FlipHorizontal(*box, 5);
  ExpectBox(*box, 7, 0, 10, 3);
}

TEST(Objects, AreAsLargeAsTheirOutlineOnceItIsClosed) {
  const auto arch = std::make_unique<CZR_VyrnObjectShape>();
  arch->GetPathList().MoveTo(PathEnd::Open, 0, 96);
  arch->GetPathList().CurveTo(0, -32, 96, -32, 96, 96);
  arch->GetPathList().EndPath(PathEnd::Open);
  arch->GetPathList().RecomputeBounds();
  ZR_ClosePaths(*arch);
  ExpectBox(*arch, 0, 0, 1, 1);
}

TEST(Objects, RestackingKeepsTheOrderAmongTheMoved) {
  CZR_VyrnObjectGroup group;
  std::vector<CZR_VyrnObject*> c;
  for (int i = 0; i < 5; ++i) c.push_back(group.AddChild(Box(0, 0, 1, 1)));
  const auto order = [&] {
    std::string text;
    for (const ObjectPtr& child : group.GetChildren())
      text += char('0' + (std::ranges::find(c, child.get()) - c.begin()));
    return text;
  };
  CZR_VyrnObject* clicked[] = {c[3], c[1]};
  group.Restack(clicked, Stacking::Forward);
  EXPECT_EQ(order(), "02143");
  group.Restack(clicked, Stacking::Front);
  EXPECT_EQ(order(), "02413");
  const std::uint64_t stamp = group.GetChangeStamp();
  group.Restack(clicked, Stacking::Forward);
  EXPECT_EQ(group.GetChangeStamp(), stamp);
  group.Restack(clicked, Stacking::Backward);
  EXPECT_EQ(order(), "02134");
  ZR_Restack(*c[4], Stacking::Back);
  EXPECT_EQ(order(), "40213");
}

TEST(Objects, GroupsAnswerForTheirMembers) {
  CZR_VyrnObjectGroup group;
  EXPECT_EQ(group.GetFillType().agreement, Agreement::None);
  group.SetFillAlpha(0.5);
  EXPECT_EQ(group.GetFillAlpha().value, 0.5);
  CZR_VyrnObject* a = group.AddChild(Box(0, 0, 1, 1));
  CZR_VyrnObject* b = group.AddChild(Box(0, 0, 1, 1));
  EXPECT_EQ(group.GetFillType().agreement, Agreement::Same);
  EXPECT_EQ(group.GetStrokePen().agreement, Agreement::Same);
  a->SetStrokeWidth(1.5 / 25.4 * 96);
  b->SetStrokeWidth(5.66929);  // the same 1.5 mm, from a file
  EXPECT_EQ(group.GetStrokeWidth().agreement, Agreement::Same);
  b->SetFillType(FillType::None);
  EXPECT_EQ(group.GetFillType().agreement, Agreement::Mixed);
  EXPECT_EQ(group.GetFillType().value, FillType::Mixed);
  EXPECT_FALSE(group.SetFillType(FillType::Mixed));
  EXPECT_EQ(b->GetFillType().value, FillType::None);

  const auto pen = std::make_shared<CZR_VyrnPen>(CZR_VyrnPen{.color = CZR_Color(0xFFu), .name = "red"});
  b->SetStrokePen(pen);
  EXPECT_EQ(group.GetStrokePen().agreement, Agreement::Mixed);
  EXPECT_EQ(group.GetStrokePen().value, pen);
  EXPECT_FALSE(a->SetStrokeWidth(0));
  EXPECT_FALSE(a->SetFillAlpha(-0.5));
  EXPECT_EQ(a->GetFillAlpha().value, 0);
  group.SetStrokeWidth(3);
  EXPECT_EQ(a->GetStrokeWidth().value + b->GetStrokeWidth().value, 6);

  group.SetClipMode(ClipMode::Mask);  // then b is the mask, and only shows how much is seen of a
  group.SetFillColor(CZR_Color(0xFF00FFu));
  group.SetStrokeWidth(5);
  EXPECT_EQ(a->GetFillColor().value, CZR_Color(0xFF00FFu));
  EXPECT_EQ(group.GetFillColor().agreement, Agreement::Same);
  EXPECT_NE(b->GetFillColor().value, CZR_Color(0xFF00FFu));
  EXPECT_EQ(b->GetStrokeWidth().value, 3);
}

TEST(Objects, WhatIsCutAndWouldNotBeSeenIsShownAsALine) {
  const ObjectPtr box = Box(0, 0, 1, 1);
  box->SetFillType(FillType::Color);
  box->SetStrokeType(StrokeType::None);
  EXPECT_EQ(ZR_FlagsToShowCutLine(*box), DrawFlags());
  box->SetFillAlpha(0);
  EXPECT_NE(ZR_FlagsToShowCutLine(*box), DrawFlags());
  box->SetFillAlpha(1);
  box->SetDashPattern(std::make_shared<CZR_VyrnStrokePattern>(CZR_VyrnStrokePattern::Lengths{6, 6}));
  EXPECT_NE(ZR_FlagsToShowCutLine(*box), DrawFlags()) << "dashes have no fill";
  box->SetStrokeType(StrokeType::Color);
  EXPECT_EQ(ZR_FlagsToShowCutLine(*box), DrawFlags());
  box->SetStrokeAlpha(0);
  EXPECT_NE(ZR_FlagsToShowCutLine(*box), DrawFlags()) << "a clear line";
}

TEST(Objects, ACutLineIsNotFilledOverItsPicture) {
  CZR_VyrnObjectGroup sticker;
  sticker.AddChild(std::make_unique<CZR_VyrnObjectShape>(ObjectKind::Image));
  CZR_VyrnObject* line = sticker.AddChild(Box(0, 0, 1, 1));
  line->SetCutDrawType(CutDrawType::PrintCutCut);
  line->SetFillType(FillType::None);
  sticker.SetFillType(FillType::Color);
  EXPECT_EQ(line->GetFillType().value, FillType::None);
  sticker.AddChild(Box(0, 0, 1, 1));  // more than a sticker
  sticker.SetFillType(FillType::Color);
  EXPECT_EQ(line->GetFillType().value, FillType::Color);
}

TEST(Objects, CopiesAreEqualAndIndependent) {
  CZR_VyrnObjectGroup group;
  group.SetName("pair");
  CZR_VyrnObject* box = group.AddChild(Box(0, 0, 1, 1));
  box->SetFillColor(CZR_Color(0x00FF00u));
  ZR_AddDataId(*box, 7, true, DataIds::First);
  ZR_Move(group, 2, 0);
  const ObjectPtr copy = group.Duplicate(DuplicateFlags::Geometry | DuplicateFlags::KeepId);
  EXPECT_EQ(copy->GetId(), group.GetId());
  EXPECT_EQ(copy->GetName().value, "pair");
  group.SetPosition(9, 9);
  copy->UpdateTransform();
  ExpectBox(*copy, 2, 0, 3, 1);
  EXPECT_EQ(copy->GetFillColor().value, CZR_Color(0x00FF00u));
  EXPECT_EQ(copy->GetChildren()[0]->GetId(), box->GetId());
  EXPECT_TRUE(ZR_HasDataIds(*copy, DataIds::First));
  EXPECT_NE(group.Duplicate(DuplicateFlags::Geometry)->GetId(), group.GetId());
}

TEST(Objects, CopiesOfThousandsKeepTheirOrder) {
  CZR_VyrnObjectGroup group;
  for (int i = 0; i < 5000; ++i) group.AddChild(Box(i, 0, i + 1, 1))->SetName(std::to_string(i));
  group.AddChild(std::make_unique<CZR_VyrnObjectGroup>())->AddChild(Box(0, 0, 1, 1));
  const ObjectPtr copy = group.Duplicate(DuplicateFlags::Geometry);
  ASSERT_EQ(copy->GetChildren().size(), 5001u);
  for (int i = 0; i < 5000; ++i) {
    ASSERT_EQ(copy->GetChild(i)->GetName().value, std::to_string(i));
    ASSERT_EQ(copy->GetChild(i)->GetPosition().x, group.GetChild(i)->GetPosition().x);
    ASSERT_TRUE(i == 0 || copy->GetChild(i)->GetId() == copy->GetChild(i - 1)->GetId() + 1);
  }
  EXPECT_EQ(copy->GetChild(5000)->GetChildren().size(), 1u);
}

TEST(Objects, GradientsFollowTheirObject) {
  CZR_VyrnObjectGroup group;
  CZR_VyrnObject* box = group.AddChild(Box(0, 0, 1, 1));
  const auto startOf = [&] { return box->GetGradient().value->m_displayed.start; };
  CZR_VyrnObjectStyle style;
  style.Get().SetFillType(FillType::Gradient);
  style.ApplyTo(*box);
  const Point start = startOf();
  group.SaveTransformState();
  ZR_Move(group, 1, 2);
  EXPECT_EQ(startOf(), start + Point({96, 192}));
  box->Transform(CZR_Matrix::Translation(96, 0), TransformFlags::None);
  EXPECT_EQ(startOf(), start + Point({192, 192}));
  group.RestoreTransformState();
  EXPECT_EQ(startOf(), start);
  EXPECT_EQ(style.Get().GetGradient().value->m_displayed, CZR_VyrnGradient().m_displayed);
  box->SetFillType(FillType::None);
  EXPECT_EQ(box->GetGradient().value, nullptr);
}

TEST(Objects, HiddenFoldersKeepTheirContentsHidden) {
  CZR_VyrnObjectRoot root;
  CZR_VyrnObject* group = root.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  CZR_VyrnObject* box = group->AddChild(Box(0, 0, 1, 1));
  root.SetVisible(false);
  EXPECT_TRUE(root.IsVisible());
  EXPECT_FALSE(box->IsVisible());
  box->SetVisible(true);
  EXPECT_FALSE(box->IsVisible());
  group->SetVisible(true);
  EXPECT_TRUE(box->IsVisible());
}

TEST(Objects, IdsNeverComeTwice) {
  const ObjectPtr read = Box(0, 0, 1, 1);
  read->SetId(ZR_NextObjectId() + 100);
  EXPECT_GT(Box(0, 0, 1, 1)->GetId(), read->GetId());
}

TEST(Objects, AreSmall) { EXPECT_LE(sizeof(CZR_VyrnObjectShape) + sizeof(CZR_VyrnPath) + 11 * sizeof(void*), 1024); }

}  // namespace
