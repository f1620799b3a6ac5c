/*
 * Object trees are written to binary streams and read back in three forms: the current one, the
 * legacy tree and the plain shape record. Small helpers turn trees into bytes and bytes into
 * trees, so a test can cut, join or alter the bytes in between. Trees are compared by their cut
 * nodes and by how they are drawn, as the bytes of two writings differ. The legacy and plain
 * records are also put together by hand, number by number. A stream that is refused gives no
 * object at all, not a part of a tree.
 */
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "project/binary/ObjectStream.h"

#include <gtest/gtest.h>

#include "document/objects/ObjectShaping.h"
#include "document/objects/TreeDrawing.h"
#include "document/style/VyrnStrokeManager.h"
#include "draw/DrawContext.h"
#include "generators/VyrnLatticeSettings.h"
#include "generators/VyrnPatternFill.h"
#include "generators/stones/Settings.h"
#include "raster/VyrnObjectImage.h"
#include "tests/project/Samples.h"
#include "tests/raster/Pictures.h"
#include "tests/text/Letters.h"
#include "text/Typing.h"

namespace {

using Stream = CZR_BitStreamLittleEndian;
using Reader = CZR_BitReaderLittleEndian;
constexpr std::uint32_t kKey = 0x1234567;

// The order of the children matters, as the tests reach them by index: within the inner group the
// dashed shape is 0, the text 1 and the stones 4. The small tree has no text and no effects, which
// keeps it short enough to be read once for each of its lengths.
ObjectPtr MakeTree(bool isSmall) {
  ZR_InitTemporaryFolder();
  auto folder = std::make_unique<CZR_VyrnObjectGroupFolder>();
  CZR_VyrnObject& group = *folder->AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  CZR_VyrnObject& inner = *group.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  CZR_VyrnObject& dashed = *inner.AddChild(MakeShape(50, 50));
  dashed.SetName("Süd");
  dashed.SetFillColor({1., 0., 0.});
  dashed.SetFillAlpha(0.5);
  dashed.SetStrokeWidth(4);
  dashed.SetStrokeCap(StrokeCap::Round);
  // The pattern is shared through the manager, so the test can find the same one again after
  // reading.
  dashed.SetDashPattern(ZR_GetStrokeManager().Share(CZR_VyrnStrokePattern({6, 3.5}, true)));
  auto image = std::make_unique<CZR_VyrnObjectImage>();
  image->SetImage(Quarters(40, 20));
  image->ReplacePicture(Picture::FromImage(Quarters(4, 4)));
  group.AddChild(std::move(image))->SetPosition(3, 2);
  CZR_VyrnObject& filled = *folder->AddChild(MakeShape(20, 300));
  filled.SetPatternFill(CZR_VyrnPatternFill::FromPicture(Picture::FromImage(Quarters(4, 4)), {.size = {0.25, 0.25}}));
  filled.SetFillType(FillType::Pattern);
  if (!isSmall) {
    inner.AddChild(ZR_MakeText("Old", CZR_VyrnTextStyle({.font = InstalledFont(), .size = 0.5}), TextKind::Straight))
        ->SetPosition(2, 0.5);
    inner.AddChild(MakeShape(50, 150))->SetEffect(std::make_shared<CZR_VyrnLatticeSettings>());
    inner.AddChild(MakeShape(200, 250))->SetStyle(OutlineStyle::ShadowBlackout);
    inner.AddChild(MakeShape(200, 350))->SetEffect(std::make_shared<CZR_VyrnRhinestoneSettings>());
  }
  // Both turns come after the groups are filled, so they act on all members, and those of the
  // inner group are turned twice.
  ZR_Rotate(inner, 20);
  ZR_Rotate(group, -5);
  return folder;
}

// The writer is a parameter so that the legacy format can go through the same helper. Both take
// the same key.
std::string Write(const CZR_VyrnObject& object, decltype(ZR_WriteBinary)* write = ZR_WriteBinary) {
  Stream stream;
  EXPECT_TRUE(write(object, stream, kKey));
  return std::string(ZR_AsText(stream.GetByteVector()));
}

// The caller states which kind the stream has to hold at its top. A folder is the default because
// MakeTree gives one.
ObjectPtr Read(std::string_view bytes, ObjectKind top = ObjectKind::Folder, std::uint32_t key = kKey) {
  Reader reader(bytes);
  return ZR_ReadBinary(reader, key, top);
}

ObjectPtr ReadLegacy(std::string_view bytes, std::uint32_t key = kKey) {
  Reader reader(bytes);
  return ZR_ReadBinaryV1(reader, key);
}

// All nodes come in the order of the walk, so two trees can be compared index by index.
std::vector<Point> CutNodes(const CZR_VyrnObject& tree) {
  std::vector<CutPath> paths;
  tree.Walk([&paths](const CZR_VyrnObject& object) { ZR_CollectCutPaths(object, paths); });
  std::vector<Point> nodes;
  for (const CutPath& each : paths) {
    for (const CZR_VyrnPathPoint* node : each.path->GetPoints()) nodes.push_back(node->position);
  }
  return nodes;
}

CZR_Image Look(const CZR_VyrnObject& tree) {
  CZR_DrawContext context;
  context.CreateSurface(450, 450, SurfaceKind::Argb);
  tree.Draw(context, DrawFlags::Fill | DrawFlags::Stroke | DrawFlags::Members, {});
  return context.CreateImage();
}

TEST(ObjectStream, ATreeComesBackWithItsOutlinesAndItsLook) {
  const ObjectPtr tree = MakeTree(false);
  const std::string bytes = Write(*tree);
  // The same tree and key give other bytes the second time, so comparing streams would prove
  // nothing.
  EXPECT_NE(Write(*tree), bytes);
  const ObjectPtr read = Read(bytes);
  ASSERT_TRUE(read);
  const std::vector<Point> expected = CutNodes(*tree), actual = CutNodes(*read);
  ASSERT_EQ(actual.size(), expected.size());
  for (std::size_t i = 0; i < actual.size(); ++i) ASSERT_TRUE(ZR_IsNear(actual[i], expected[i], 1e-6)) << i;

  const CZR_VyrnObject &inner = *read->GetChild(0)->GetChild(0), &dashed = *inner.GetChild(0);
  EXPECT_EQ(read->GetKind(), ObjectKind::Folder);
  // A text is not read back as text but as a group.
  EXPECT_EQ(inner.GetChild(1)->GetKind(), ObjectKind::Group);  // the text
  EXPECT_TRUE(dashed.GetPathList().GetPath(0)->IsClosed());
  EXPECT_FALSE(dashed.GetPathList().GetPath(2)->IsClosed());
  EXPECT_EQ(dashed.GetName().value, "Süd");
  // The pattern that was read has to be the very one the manager already shares, not an equal
  // copy.
  EXPECT_EQ(dashed.GetOwn(Attributes::DashPattern),
            ZR_GetStrokeManager().FindEqual(CZR_VyrnStrokePattern({6, 3.5}, true)));
  // Stones come back as their holes, without the pictures that are drawn on them.
  for (CZR_VyrnObject* each : {tree.get(), read.get()}) each->GetChild(0)->GetChild(0)->GetChild(4)->SetVisible(false);
  EXPECT_LE(Difference(Look(*read), Look(*tree)), 16);  // colours are rounded to bytes
}

TEST(ObjectStream, WhatARecordCannotHoldIsChangedOrRefused) {
  const ObjectPtr shape = MakeShape(0, 0);
  // The fill type says pattern, but no pattern is set. Such a shape comes back filled with a
  // colour, and its score line comes back as a cut.
  shape->SetOwn(Attributes::FillType, FillType::Pattern);
  shape->SetCutDrawType(CutDrawType::Score);
  const ObjectPtr read = Read(Write(*shape), ObjectKind::Shape);
  ASSERT_TRUE(read);
  EXPECT_EQ(read->GetFillType().value, FillType::Color);
  EXPECT_EQ(read->GetCutDrawType().value, CutDrawType::Cut);
  EXPECT_EQ(read->GetDashPattern().value, ZR_GetStrokeManager().GetAt(1));

  // Together with the outlines the shape already has, these rectangles make more than 0xFFFF
  // paths. The writer refuses and leaves the stream empty, so no half record is left behind.
  for (int i = 0; i < 0xFFFF; ++i) shape->GetPathList().AddRect({0, 0, 1, 1});
  Stream stream;
  EXPECT_FALSE(ZR_WriteBinary(*shape, stream, kKey));
  EXPECT_EQ(stream.GetSize(), 0u);
}

// With fillers and a key of 0 nothing is added to its numbers.
void AddLegacy(Stream& stream, std::uint32_t children, Point em, std::initializer_list<std::array<double, 3>> points) {
  // Writes one record without its children, whose number it merely announces. The caller adds them
  // right after it, each with its own children before the next sibling. The count of points is
  // present only when the flag before it is 1.
  stream.WriteUInt32(0);
  stream.WriteString16("name");
  stream.WriteUInt32(0);
  stream.WriteUInt32(children);
  stream.WriteDouble(em.x);
  stream.WriteDouble(em.y);
  stream.WriteUInt32(points.size() > 0);
  if (points.size() > 0) stream.WriteUInt32(std::uint32_t(points.size()));
  for (const auto& [x, y, kind] : points) {
    stream.WriteDouble(x);
    stream.WriteDouble(y);
    stream.WriteUInt32(std::uint32_t(kind));
  }
}

TEST(ObjectStream, LegacyRecordsAreScaledByTheFirstEm) {
  Stream leaf, tree;
  // The em of 100 by 50 scales each axis by itself: the last point at 0.2, 0.2 becomes 20, 10. The
  // two points of kind 2 are the handles of a curve.
  AddLegacy(leaf, 0, {100, 50}, {{0, 0, 0}, {0.1, 0, 2}, {0.2, 0.1, 2}, {0.2, 0.2, 0}});
  const ObjectPtr curve = ReadLegacy(ZR_AsText(leaf.GetByteVector()), 0);
  ASSERT_TRUE(curve);
  EXPECT_EQ(curve->GetName().value, "name");
  EXPECT_EQ(curve->GetBounds(), (CZR_DoubleRect{0, 0, 20, 10}));
  EXPECT_TRUE((*curve->GetPathList().GetPath(0)->GetSegments().begin()).IsCurve());
  EXPECT_FALSE(curve->GetPathList().GetPath(0)->IsClosed());

  AddLegacy(tree, 2, {72, 9}, {});
  AddLegacy(tree, 1, {5, 5}, {});
  // The last point repeats the first, which makes the path closed. The next record ends elsewhere
  // and stays open.
  AddLegacy(tree, 0, {5, 5}, {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 0, 0}});
  AddLegacy(tree, 0, {5, 5}, {{2, 2, 0}, {3, 2, 0}});
  const ObjectPtr group = ReadLegacy(ZR_AsText(tree.GetByteVector()), 0);
  ASSERT_TRUE(group && group->GetChildren().size() == 2);
  EXPECT_TRUE(group->GetChild(0)->GetChild(0)->GetPathList().GetPath(0)->IsClosed());
  // The furthest point is 3, 2 and gives 288, 192, so both axes are scaled by 96. The em of 5 by 5
  // in the inner records has no part in it.
  EXPECT_EQ(group->GetBounds(), (CZR_DoubleRect{0, 0, 288, 192}));

  // 0.75 times 96 is 72, the em width the group was read with. Moved by 1 each way, its box has to
  // come back shifted by 96 units.
  group->SetOwn(Attributes::EmWidth, 0.75);
  ZR_Move(*group, 1, 1);
  EXPECT_EQ(ReadLegacy(Write(*group, ZR_WriteLegacyObjectTree))->GetBounds(), (CZR_DoubleRect{96, 96, 384, 288}));
}

// Two points are written whatever the counts say, so a caller can announce more than there is.
// They lie at 1, 2 and at x, 2x.
std::string PlainRecord(double unitsPerInch, std::uint32_t paths, std::uint32_t points, float x) {
  Stream stream;
  for (const double number : {7.0, 8.0, -1.0, unitsPerInch}) stream.WriteDouble(number);
  stream.WriteUInt32(paths);
  stream.WriteUInt32(points);
  for (const float coordinate : {1.f, x}) {
    stream.WriteFloat(coordinate);
    stream.WriteFloat(2 * coordinate);
    stream.WriteUInt32(0);
  }
  return std::string(ZR_AsText(stream.GetByteVector()));
}

ObjectPtr ReadPlain(std::string_view bytes) {
  Reader reader(bytes);
  return ZR_ReadPlainShapeRecord(reader);
}

TEST(ObjectStream, APlainRecordHasItsOwnUnits) {
  const ObjectPtr shape = ReadPlain(PlainRecord(48, 1, 2, 3));
  ASSERT_TRUE(shape);
  // At 48 units to the inch the coordinates double to reach 96: 1, 2 becomes 2, 4 and 3, 6 becomes
  // 6, 12. The em height is taken over as it stands.
  EXPECT_EQ(shape->GetBounds(), (CZR_DoubleRect{2, 4, 6, 12}));
  EXPECT_EQ(shape->GetOwn(Attributes::EmHeight), 8);
  // No units, far too many paths or points, and a coordinate that is no number each make the whole
  // record unusable.
  for (const std::string& bad : {PlainRecord(0, 1, 2, 3), PlainRecord(48, UINT32_MAX, 2, 3),
                                 PlainRecord(48, 1, UINT32_MAX, 3), PlainRecord(48, 1, 2, NAN)}) {
    EXPECT_FALSE(ReadPlain(bad));
  }
}

TEST(ObjectStream, ShortAndDeepStreamsAndOtherKeysAreRefused) {
  const ObjectPtr tree = MakeTree(true);
  const std::string current = Write(*tree), legacy = Write(*tree, ZR_WriteLegacyObjectTree),
                    plain = PlainRecord(48, 1, 2, 3);
  // Every shorter length is tried, from empty to one byte less than the whole, so there is no
  // place where a cut goes unnoticed.
  for (std::size_t size = 0; size < current.size(); ++size) ASSERT_FALSE(Read(current.substr(0, size))) << size;
  for (std::size_t size = 0; size < legacy.size(); ++size) ASSERT_FALSE(ReadLegacy(legacy.substr(0, size))) << size;
  for (std::size_t size = 0; size < plain.size(); ++size) ASSERT_FALSE(ReadPlain(plain.substr(0, size))) << size;
  // No key, the next number and a change in the highest bit alone. A wrong key has to be noticed
  // and not give a tree of odd numbers.
  for (const std::uint32_t key : {0u, kKey + 1, kKey ^ 0x80000000u}) {
    EXPECT_FALSE(Read(current, ObjectKind::Folder, key));
    EXPECT_FALSE(ReadLegacy(legacy, key));
  }

  CZR_VyrnObjectGroup outer;
  outer.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  const std::string level = Write(outer).substr(0, Write(*outer.GetChild(0)).size() + 1);
  std::string deep;
  Stream deepLegacy;
  // Each level announces one more child. Both readers have to give up at some depth, as a call for
  // each of the 100,000 levels could use up the stack.
  for (int i = 0; i < 100'000; ++i) {
    deep += level;
    AddLegacy(deepLegacy, 1, {1, 1}, {});
  }
  EXPECT_FALSE(Read(deep));
  EXPECT_FALSE(ReadLegacy(ZR_AsText(deepLegacy.GetByteVector()), 0));
}

}  // namespace
