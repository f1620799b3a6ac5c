// What undo and autosave keep: exact, and whole.
#include <gtest/gtest.h>

#include <random>

#include "document/DocumentHooks.h"
#include "document/Report.h"
#include "document/objects/VyrnObjectPierce.h"
#include "document/undo/VyrnAutosave.h"
#include "project/ProjectPageCodec.h"
#include "tests/document/undo/RandomEdits.h"
#include "tests/project/Samples.h"

namespace {

template <class Write>
std::string WriteText(Write write) {
  CZR_XmlWriterMemory writer;
  writer.Open();
  write(writer);
  writer.Close();
  return writer.GetText();
}

void ExpectSame(const CZR_VyrnObject& a, const CZR_VyrnObject& b) {
  SCOPED_TRACE(a.GetOwn(Attributes::Name));
  EXPECT_EQ(a.GetKind(), b.GetKind());
  EXPECT_EQ(a.GetId(), b.GetId());
  EXPECT_EQ(a.GetTransform(), b.GetTransform());
  ZR_ForEachAttribute([&](const auto& attribute) {
    EXPECT_TRUE(ZR_SameValue(a.GetOwn(attribute), b.GetOwn(attribute))) << attribute.name;
  });
  ASSERT_EQ(a.GetPathList().GetPaths().size(), b.GetPathList().GetPaths().size());
  for (std::size_t i = 0; i < a.GetPathList().GetPaths().size(); ++i) {
    const CZR_VyrnPath &path = *a.GetPathList().GetPath(i), &other = *b.GetPathList().GetPath(i);
    EXPECT_EQ(path.IsClosed(), other.IsClosed());
    ASSERT_EQ(path.GetPointCount(), other.GetPointCount());
    for (std::size_t n = 0; n < path.GetPointCount(); ++n) {
      const CZR_VyrnPathPoint &node = *path.GetPoints()[n], &read = *other.GetPoints()[n];
      EXPECT_EQ(node.original, read.original);
      EXPECT_EQ(node.position, read.position);
      EXPECT_EQ(node.GetKind(), read.GetKind());
      EXPECT_EQ(node.GetNodeType(), read.GetNodeType());
      EXPECT_EQ(node.shown, read.shown);
    }
  }
  ASSERT_EQ(a.GetChildren().size(), b.GetChildren().size());
  for (std::size_t i = 0; i < a.GetChildren().size(); ++i) ExpectSame(*a.GetChild(i), *b.GetChild(i));
}

std::string WriteObject(PageCodec& codec, const CZR_VyrnObject& object) {
  return WriteText([&](CZR_XmlWriter& writer) { codec.WriteObjectsBegin(object, writer); });
}

// Null: it cannot be read.
ObjectPtr WriteAndRead(PageCodec& codec, const CZR_VyrnObject& object) {
  const std::string text = WriteObject(codec, object);
  CZR_XmlReader reader;
  if (!reader.ParseMemory(text)) return nullptr;
  const CZR_XmlElement element = *reader.GetRootElement().GetChildren().begin();
  return codec.ReadObjectOfKind(element.GetName(), element);
}

TEST(PageCodec, PagesComeBackAsTheyWere) {
  CZR_VyrnDocument document;
  CZR_VyrnPage& page = AddFullPage(document);
  page.GetRoot().UpdateTransform();
  const auto codec = ZR_MakePageCodec(document);
  const std::string text = WriteText([&](CZR_XmlWriter& writer) { codec->WritePage(page, writer); });

  CZR_XmlReader reader;
  ASSERT_TRUE(reader.ParseMemory(text));
  CZR_VyrnPage copy(document);
  ASSERT_TRUE(codec->ReadPage(copy, *reader.GetRootElement().GetChildren().begin()));
  ExpectSame(page.GetRoot(), copy.GetRoot());
  EXPECT_EQ(page.GetSelection().GetSerials(), copy.GetSelection().GetSerials());
  EXPECT_EQ(text, WriteText([&](CZR_XmlWriter& writer) { codec->WritePage(copy, writer); }));
}

TEST(PageCodec, VeryLongOutlinesAreWrittenWhole) {
  CZR_VyrnDocument document;
  const auto codec = ZR_MakePageCodec(document);
  CZR_VyrnObjectShape shape;
  auto path = std::make_unique<CZR_VyrnPath>();
  path->MoveTo(0, 0);
  for (int i = 1; i < 40'000; ++i) {
    const double x = i / 7.;
    i % 5 == 0 ? path->LineTo(x, -x) : path->CurveTo(x, 1, x, 2, x, i % 9);
  }
  path->Close();
  shape.GetPathList().AddPath(std::move(path));
  const ObjectPtr copy = WriteAndRead(*codec, shape);
  ASSERT_TRUE(copy);
  ExpectSame(shape, *copy);
}

TEST(PageCodec, ObjectsKeepWhatFilesLeaveOut) {
  CZR_VyrnDocument document;
  const auto codec = ZR_MakePageCodec(document);
  CZR_VyrnObjectGroup group;
  CZR_VyrnObject& shape = *group.AddChild(std::make_unique<CZR_VyrnObjectPierce>());
  auto path = std::make_unique<CZR_VyrnPath>();
  path->pierce = true;
  path->AddPoint({0.1, 1e-300});
  path->AddPoint({1. / 3, -1e9}, PointKind::Control);  // a curve that the pen has not finished
  path->GetFirstPoint()->SetNodeType(NodeType::Corner);
  shape.GetPathList().AddPath(std::move(path));
  shape.SetName(std::string(500, 'n'));
  shape.SetRotationCenter(Point{0.1, 0.2});
  shape.SetShadowMiter(3.25);
  shape.SetFillRule(FillRule::Winding);
  shape.SetDataIds({7, 9}, DataIds::First);
  shape.SetDataIds({8}, DataIds::Second);
  shape.SetLayerColor({0.1, 0.2, 0.3});
  CZR_VyrnCutMaterialPreset felt{.name = "Felt", .type = CZR_VyrnCutMaterialPreset::Draw, .crs = true};
  std::int64_t number = 210;
#define VALUE(name, member, ...) felt.member = number++;
#include "document/cut/ToolValues.inc"
  shape.SetCutPreset(std::make_shared<CZR_VyrnCutMaterialPreset>(felt));

  const ObjectPtr copy = WriteAndRead(*codec, group);
  ASSERT_TRUE(copy);
  ExpectSame(group, *copy);
  EXPECT_TRUE(copy->GetChild(0)->GetPathList().GetPath(0)->pierce);
  EXPECT_EQ(copy->GetChild(0)->GetDataIds(DataIds::First).size(), 2u);
  EXPECT_TRUE(*copy->GetChild(0)->GetOwn(Attributes::CutPreset) == felt);
  EXPECT_EQ(WriteObject(*codec, group), WriteObject(*codec, *copy));
}

// Mostly numbers, so that the XML stays whole.
void Damage(const CZR_Path& file, std::mt19937& random) {
  static constexpr const char* kOthers[] = {"-", "", "0", "1", "9", "e300", "nan", "99999999999999999999"};
  std::string text(ZR_AsText(*file.ReadWholeFile()));
  for (int count = 1 + int(random() % 4); count > 0 && !text.empty(); --count) {
    const std::size_t at = text.find_first_of("0123456789", random() % text.size());
    if (at != text.npos) text.replace(at, 1, kOthers[random() % std::size(kOthers)]);
  }
  file.WriteWholeFile(text);
}

TEST(PageCodec, DamagedFilesOfTheHistoryDoNoHarm) {
  ZR_DocumentHooks().codec = ZR_MakePageCodec;
  std::mt19937 random(1);
  for (int round = 0; round < 100; ++round) {
    CZR_VyrnDocument document, recovered;
    CZR_UndoManager_Vyrn& history = document.GetUndoManager();
    RandomEdits edits(document, static_cast<unsigned>(random()));
    edits.BuildPages(2);
    for (int done = 0; done < 4;) done += edits.EditOnce();
    while (history.CanUndo()) {
      Damage(history.GetUndoAction()->GetFile(), random);
      history.Undo();
    }
    while (history.CanRedo()) history.Redo();
    ZR_ReportDocument(document);
    for (const CZR_Path& file : history.GetFolder().GetChildPaths()) Damage(file, random);
    CZR_VyrnAutosave::RebuildDocument(recovered, history.GetFolder());
    ZR_ReportDocument(recovered);
  }
}

// No edit tells of them.
TEST(PageCodec, MovedGuideLinesAreRecoveredFromTheNextEditOn) {
  ZR_DocumentHooks().codec = ZR_MakePageCodec;
  CZR_VyrnDocument document, recovered;
  RandomEdits edits(document, 1);
  edits.BuildPages(1);
  const auto edit = [&edits] {
    while (!edits.EditOnce()) {
    }
  };
  CZR_VyrnSnapGuides& guides = document.GetPage(0)->GetSnapGuides();
  CZR_VyrnGuideline& guide = *guides.AddGuide({.at = {1, 2}});
  edit();
  guide.at.y = 3;
  edit();
  ASSERT_TRUE(CZR_VyrnAutosave::RebuildDocument(recovered, document.GetUndoManager().GetFolder()));
  EXPECT_EQ(recovered.GetPage(0)->GetSnapGuides().CopyGuides(), guides.CopyGuides());
}

}  // namespace
