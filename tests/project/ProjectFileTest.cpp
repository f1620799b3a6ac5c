// Project files: what is saved comes back, and a failed save costs nothing.
#include "document/cut/PrintedSheet.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/style/VyrnPen.h"
#include "document/style/VyrnStrokeManager.h"
#include "draw/VyrnGradient.h"
#include "project/ProjectFile.h"

#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>

#include "core/codec/Base64.h"
#include "core/files/VyrnAppFolders.h"
#include "core/threads/Job.h"
#include "core/threads/Stopping.h"
#include "document/DocumentHooks.h"
#include "document/undo/EditScope.h"
#include "document/undo/RecoveryMark.h"
#include "document/undo/UndoManager.h"
#include "document/undo/VyrnAutosave.h"
#include "draw/Image.h"
#include "geometry/Lines.h"
#include "project/ProjectPageCodec.h"
#include "tests/core/Outside.h"
#include "tests/document/objects/Objects.h"
#include "tests/project/Samples.h"

namespace {

class ProjectFile : public testing::Test {
 protected:
  void SetUp() override { ZR_InitTemporaryFolder(); }
  static CZR_Path PathOf(std::string_view name) { return CZR_Path().SetInTemporaryFolder(name); }
  static void Fill(CZR_VyrnDocument& document) {
    document.SetMatSizeUnits({24000, 12000});
    document.SetMaterialSizeUnits({20000, 10000});
    document.SetOrientation(DocumentMat::Horizontal, false);
    document.displayUnit = 1;
    document.toolData.tool = 14;
    CZR_VyrnProjectHelp& help = document.projectHelp;
    help.title = "Card \"A\"";
    help.notes = "fold\ntwice";
    help.id = 77;
    help.cutKind = CZR_VyrnProjectHelp::PrintThenCut;
    help.helpKind = CZR_VyrnProjectHelp::Html;
    help.helpFiles = {{"index.html", ZR_AsBytes("<p>Fold</p>")}, {"a.png", Bytes{0, 1, 255}}};
    AddFullPage(document);
    document.AddPage(std::make_unique<CZR_VyrnPage>(document));
    document.SetCurrentPage(document.GetPage(0));
  }
};

TEST_F(ProjectFile, SavedReopenedAndSavedAgainItIsTheSame) {
  CZR_VyrnDocument document, reopened;
  Fill(document);
  const CZR_Path path = PathOf("all.vyrp5"), again = PathOf("again.VYRP5");
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(path, document));
  ASSERT_TRUE(CZR_VyrnVyrpReader().Read(path, reopened));
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(again, reopened));
  EXPECT_EQ(ContentOf(path), ContentOf(again));

  EXPECT_EQ(reopened.GetMat(), document.GetMat());
  EXPECT_EQ(reopened.toolData.tool, 14);
  EXPECT_EQ(reopened.projectHelp, document.projectHelp);
  ASSERT_EQ(reopened.GetPageCount(), 2u);
  EXPECT_EQ(reopened.GetCurrentPage(), reopened.GetPage(0));
  const CZR_VyrnPage &page = *document.GetPage(0), &copy = *reopened.GetPage(0);
  EXPECT_EQ(copy.GetRegMarks(), page.GetRegMarks());
  EXPECT_EQ(copy.tiling, page.tiling);
  EXPECT_EQ(copy.GetSelection().GetSerials(), page.GetSelection().GetSerials());
  for (std::size_t i = 0; i < page.GetRoot().GetChildren().size(); ++i) {
    const CZR_VyrnObject &object = *page.GetRoot().GetChild(i), &read = *copy.GetRoot().GetChild(i);
    EXPECT_EQ(read.GetKind(), object.GetKind());
    EXPECT_NEAR(read.GetBounds().left, object.GetBounds().left, 0.01);
    EXPECT_NEAR(read.GetBounds().bottom, object.GetBounds().bottom, 0.01);
  }
}

TEST_F(ProjectFile, CuttingValuesAreKeptOnlyWhereNoPresetHasThem) {
  using Preset = CZR_VyrnCutMaterialPreset;
  const Preset own{.name = "Mine", .pressure = 210, .defined = PresetValues::Pressure, .locked = false, .custom = true};
  const Preset named{.name = "Felt", .pressure = 90, .defined = PresetValues::Pressure};
  for (const auto& [saved, read] : {std::pair(own, own), {named, {.name = "Felt"}}}) {
    CZR_VyrnDocument document, reopened;
    Fill(document);
    document.GetPage(0)->GetRoot().GetChild(0)->SetCutPreset(std::make_shared<Preset>(saved));
    ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(PathOf("values.vyrp5"), document));
    ASSERT_TRUE(CZR_VyrnVyrpReader().Read(PathOf("values.vyrp5"), reopened));
    EXPECT_EQ(*reopened.GetPage(0)->GetRoot().GetChild(0)->GetCutPreset().value, read);
  }
}

// Those that were saved with one of its attributes three times can be opened, too.
TEST_F(ProjectFile, AnEllipticalGradientComesBack) {
  CZR_VyrnDocument document;
  CZR_VyrnObject& shape = *document.AddPage(std::make_unique<CZR_VyrnPage>(document)).AddObject(MakeShape(10, 20));
  const auto gradient = std::make_shared<CZR_VyrnGradient>();
  gradient->m_nType = CZR_VyrnGradient::kRadial;
  gradient->SetRadialCircles(50, 40, 0, 50, 40, 30, CZR_Matrix::Scaling(2, 1));
  shape.SetFillType(FillType::Gradient);
  shape.SetGradient(gradient);
  const CZR_Path path = PathOf("oval.vyrp5");
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(path, document));
  for (const bool isDoubled : {false, true}) {
    CZR_VyrnDocument reopened;
    ASSERT_TRUE(CZR_VyrnVyrpReader().Read(path, reopened)) << isDoubled;
    const GradientPtr read = reopened.GetPage(0)->GetRoot().GetChild(0)->GetGradient().value;
    for (const GradientPoints& points : {read->m_base, read->m_applied, read->m_displayed}) {
      EXPECT_TRUE(points.isOval);
      EXPECT_EQ(points.endRadius - points.end, Point(60, 0));
      EXPECT_EQ(points.endSide - points.end, Point(0, 30));
    }
    CZR_String text(ZR_AsText(*path.ReadWholeFile()));
    text.ReplaceAll(R"(oval="true")", R"(oval="true" oval="true" oval="true")");
    ASSERT_TRUE(path.WriteWholeFile(text));
  }
}

std::vector<const CZR_VyrnObject*> LeavesOf(const CZR_VyrnDocument& document) {
  std::vector<const CZR_VyrnObject*> leaves;
  document.GetPage(0)->GetRoot().Walk([&leaves](const CZR_VyrnObject& object) {
    if (!object.IsGroup()) leaves.push_back(&object);
  });
  return leaves;
}

TEST_F(ProjectFile, AnEditionsLongMatComesBackWhicheverSideIsLong) {
  ZR_SetMatLimitsOfEdition(1);
  for (const MatSize size : {MatSize{74803, 5905512}, MatSize{5905512, 74803}}) {
    CZR_VyrnDocument document, reopened;
    document.AddPage(std::make_unique<CZR_VyrnPage>(document));
    EXPECT_TRUE(document.SetMatSizeUnits(size));
    EXPECT_TRUE(CZR_VyrnVyrpWriter().Write(PathOf("long.vyrp5"), document));
    EXPECT_TRUE(CZR_VyrnVyrpReader().Read(PathOf("long.vyrp5"), reopened));
    EXPECT_EQ(reopened.GetMat().GetMatSizeUnits(), size);
  }
  ZR_SetMatLimitsOfEdition(0);
}

// Jobs by colour go by it.
TEST_F(ProjectFile, ALineThatHasLeftItsPenKeepsItsColour) {
  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  CZR_VyrnObject& line = *page.AddObject(MakeShape(0, 0));
  line.SetStrokeType(StrokeType::Pen);
  line.SetStrokePen(std::make_shared<CZR_VyrnPen>());
  line.SetStrokeType(StrokeType::Color);
  line.SetStrokeColor({0, 0, 255});
  for (const char* const ending : {"vyrp5", "vyrp4", "vyrp3"}) {
    const CZR_Path path = PathOf(CZR_String("pen.") + ending);
    CZR_VyrnDocument reopened;
    ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(path, document, WriteFlags::NoPreview));
    ASSERT_TRUE(CZR_VyrnVyrpReader().Read(path, reopened));
    EXPECT_EQ(reopened.GetPage(0)->GetRoot().GetChild(0)->GetStrokeColor().value, CZR_Color(0, 0, 255)) << ending;
  }
}

// Or what is drawn in them the next day would be another colour's job, and not be selected with them.
TEST_F(ProjectFile, ColorsAreTheSameOnesAgain) {
  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  for (int level = 0; level < 256; ++level)
    page.AddObject(MakeShape(0, 0))->SetStrokeColor({level, 255 - level, level / 2});
  for (const char* const ending : {"vyrp5", "vyrp4", "vyrp3"}) {
    SCOPED_TRACE(ending);
    const CZR_Path path = PathOf(CZR_String("colors.") + ending);
    CZR_VyrnDocument reopened;
    ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(path, document, WriteFlags::NoPreview));
    ASSERT_TRUE(CZR_VyrnVyrpReader().Read(path, reopened));
    for (int level = 0; level < 256; ++level)
      EXPECT_EQ(reopened.GetPage(0)->GetRoot().GetChild(level)->GetStrokeColor().value,
                CZR_Color(level, 255 - level, level / 2));
  }
}

// Or it would be cut along other lines than were printed, and a selection would not be found on it.
TEST_F(ProjectFile, APrintedSheetIsWhatItWas) {
  CZR_VyrnDocument document, reopened;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  CZR_VyrnObject& shape = *page.AddObject(MakeShape(0, 0));
  shape.SetOwn(Attributes::Effect, std::make_shared<CZR_VyrnPierceSettings>());
  auto sheet = std::make_shared<PrintedSheet>(PrintedSheet{.page = page.Clone(document)});
  sheet->page->GetRoot().GetChild(0)->SetId(shape.GetId());
  page.printed = sheet;
  const CZR_Path path = PathOf("printed.vyrp5");
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(path, document, WriteFlags::NoPreview));
  ASSERT_TRUE(CZR_VyrnVyrpReader().Read(path, reopened));
  const CZR_VyrnPage& printed = *reopened.GetPage(0)->printed->page;
  EXPECT_EQ(printed.GetRoot().GetChild(0)->GetId(), reopened.GetPage(0)->GetRoot().GetChild(0)->GetId());
  EXPECT_TRUE(printed.GetRoot().GetChild(0)->GetEffectObject());
}

// Else a file from somebody else could fill it.
TEST_F(ProjectFile, AFileAddsAHundredDashPatternsToTheUsersListAtMost) {
  CZR_VyrnDocument document, reopened;
  for (int i = 0; i < 120; ++i) {
    CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
    auto sheet = std::make_shared<PrintedSheet>(PrintedSheet{.page = page.Clone(document)});
    sheet->page->AddObject(MakeShape(0, 0))
        ->SetDashPattern(std::make_shared<CZR_VyrnStrokePattern>(CZR_VyrnStrokePattern::Lengths{3.0 + i, 100}, true));
    page.printed = sheet;
  }
  const std::size_t before = ZR_GetStrokeManager().GetPatterns().size();
  const CZR_Path path = PathOf("patterns.vyrp5");
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(path, document, WriteFlags::NoPreview));
  ASSERT_TRUE(CZR_VyrnVyrpReader().Read(path, reopened));
  EXPECT_EQ(ZR_GetStrokeManager().GetPatterns().size(), before + 100);
}

TEST_F(ProjectFile, StretchedAndDistantShapesComeBackInPlace) {
  CZR_VyrnDocument document, reopened;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  page.tiling.rows.overlap = 2;  // more than the fixed size, which is not in use
  CZR_VyrnObject& group = *page.AddObject(std::make_unique<CZR_VyrnObjectGroup>());
  ZR_Scale(*group.AddChild(MakeShape(900.123456, 800.654321)), 1. / 3, 1. / 7);
  for (CZR_VyrnObject* object : {&group, page.AddObject(MakeShape(1000.0 / 3, 2000.0 / 3))}) {
    ZR_Scale(*object, 4000. / 3, 5000. / 7);
    object->SetPosition(1, 1);
  }
  page.AddObject(MakeShape(5e13, 0));
  const CZR_Path path = PathOf("stretched.vyrp5");
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(path, document, WriteFlags::NoPreview));
  CZR_VyrnVyrpReader reader;
  ASSERT_TRUE(reader.Read(path, reopened));
  EXPECT_EQ(reader.GetLeftOut(), 0);
  EXPECT_EQ(reopened.GetPage(0)->tiling.rows.overlap, 2);
  for (std::size_t i = 0; i < 3; ++i) {
    const CZR_VyrnObject &was = *page.GetRoot().GetChild(i), &is = *reopened.GetPage(0)->GetRoot().GetChild(i);
    EXPECT_LT(ZR_Distance(was.GetPosition(), is.GetPosition()), 0.001) << i;
    EXPECT_LT(ZR_Distance(was.GetSize(), is.GetSize()), 0.001) << i;
  }
}

TEST_F(ProjectFile, AThumbnailShowsTheFirstPageWhateverTheMat) {
  CZR_VyrnDocument document;
  CZR_VyrnObject& shape = *document.AddPage(std::make_unique<CZR_VyrnPage>(document)).AddObject(Box(9, 9, 10, 10));
  shape.SetFillColor(CZR_Color(255u));
  document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(PathOf("small.vyrp5"), document, WriteFlags::Thumbnail));
  CZR_ImagePng preview;
  ASSERT_TRUE(CZR_VyrnVyrp::ReadPreview(PathOf("small.vyrp5"), preview));
  EXPECT_EQ(preview.GetRect(), (CZR_Rect{0, 0, 240, 240}));
  EXPECT_EQ(*preview.GetPixel(20, 20) & 0xFFFFFF, 255u);

  // Lines for a blade are far thinner than a pixel of it.
  shape.SetFillType(FillType::None);
  shape.SetStrokeColor(CZR_Color(0u));
  shape.SetStrokeWidth(0.1);
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(PathOf("thin.vyrp5"), document, WriteFlags::Thumbnail));
  ASSERT_TRUE(CZR_VyrnVyrp::ReadPreview(PathOf("thin.vyrp5"), preview));
  long darkest = 255;
  for (long x = 0; x < 20; ++x) darkest = std::min(darkest, long(*preview.GetPixel(x, 120) & 0xFF));
  EXPECT_LT(darkest, 140);
}

TEST_F(ProjectFile, PreviewsShowWhatAClipLeaves) {
  CZR_VyrnDocument document;
  auto clipped = std::make_unique<CZR_VyrnObjectGroup>();
  clipped->AddChild(Box(1, 1, 9, 9))->SetFillColor(CZR_Color(255u));
  clipped->AddChild(Box(1, 1, 5, 5))->SetFillColor(CZR_Color(0u));
  clipped->SetClipMode(ClipMode::Path);
  document.AddPage(std::make_unique<CZR_VyrnPage>(document)).AddObject(std::move(clipped));
  const struct {
    WriteFlags flags;
    long x, y;
    bool isSeen;
  } cases[] = {
      {WriteFlags::None, 33, 33, true}, {WriteFlags::None, 150, 33, false}, {WriteFlags::Thumbnail, 99, 99, true}};
  for (const auto& each : cases) {
    ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(PathOf("clip.vyrp5"), document, each.flags));
    CZR_ImagePng preview;
    ASSERT_TRUE(CZR_VyrnVyrp::ReadPreview(PathOf("clip.vyrp5"), preview));
    EXPECT_EQ((*preview.GetPixel(each.x, each.y) & 0xFFFFFF) == 255u, each.isSeen) << each.x;
  }
}

TEST_F(ProjectFile, OlderVersionsKeepWhatTheyCan) {
  CZR_VyrnDocument document;
  Fill(document);
  const auto objects = LeavesOf(document);
  for (const char* name : {"old.vyrp2", "old.vyrp3", "old.vyrp4"}) {
    SCOPED_TRACE(name);
    CZR_VyrnDocument reopened;
    ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(PathOf(name), document));
    ASSERT_TRUE(CZR_VyrnVyrpReader().Read(PathOf(name), reopened));
    const auto read = LeavesOf(reopened);
    ASSERT_EQ(read.size(), objects.size());
    for (std::size_t i = 0; i < read.size(); ++i) {
      EXPECT_EQ(read[i]->GetOwn(Attributes::Name), objects[i]->GetOwn(Attributes::Name));
      EXPECT_EQ(read[i]->IsVisible(), objects[i]->IsVisible());
      EXPECT_NEAR(read[i]->GetOwn(Attributes::ShadowSize), objects[i]->GetOwn(Attributes::ShadowSize), 1e-6);
      EXPECT_EQ(read[i]->GetPathList().GetPointCount(), objects[i]->GetPathList().GetPointCount());
      EXPECT_NEAR(read[i]->GetBounds().left, objects[i]->GetBounds().left, 0.01);
      EXPECT_NEAR(read[i]->GetBounds().bottom, objects[i]->GetBounds().bottom, 0.01);
    }
  }
}

// Other programs read such files: no digit, blank or order may change by itself.
TEST_F(ProjectFile, TheFormatStaysAsItIs) {
  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  ObjectPtr shape = std::make_unique<CZR_VyrnObjectShape>();
  shape->SetId(5);
  shape->SetFillColor({1., 0., 0.});
  shape->SetStrokeColor({0., 0., 0.});
  shape->GetPathList().AddRect({1.5, 2, 1234.5678, 96});
  ZR_Move(*page.AddObject(std::move(shape)), 1. / 3, 0);
  for (const char* name : {"plain.vyrp3", "plain.vyrp4", "plain.vyrp5"}) {
    const CZR_Path path = PathOf(name);
    ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(path, document, WriteFlags::NoPreview));
    const CZR_Path golden(std::string(ZR_FIXTURES) + "/written/" + name);
    EXPECT_EQ(ContentOf(path), ContentOf(golden)) << name;
  }
}

TEST_F(ProjectFile, PartsAreFoundWithoutTheRest) {
  CZR_VyrnDocument document;
  Fill(document);
  const CZR_VyrnSpoolData spool{.name = "Page <1>",
                                .cutter = "C",
                                .model = "M",
                                .application = "Draw",
                                .hasRegMarks = true,
                                .regMarkMargins = {0.5, 0.25, 1, 2}};
  const CZR_Path path = PathOf("parts.vyrp5");
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(path, document, WriteFlags::None, &spool));
  EXPECT_TRUE(CZR_VyrnVyrp::ProbeFile(path));

  CZR_ImagePng preview;
  ASSERT_TRUE(CZR_VyrnVyrp::ReadPreview(path, preview));
  EXPECT_EQ(preview.GetWidth(), 240);
  EXPECT_EQ(preview.GetHeight(), 120);
  CZR_VyrnSpoolData read;
  ASSERT_TRUE(CZR_VyrnVyrp::ReadSpoolData(path, read));
  EXPECT_EQ(read, spool);
  CZR_VyrnProjectHelp help;
  const CZR_Path folder = PathOf("help");
  folder.CreateFolder();
  ASSERT_TRUE(CZR_VyrnVyrp::ReadProjectHelp(path, folder, help));
  EXPECT_EQ(ContentOf(CZR_Path().SetInFolder("index.html", folder)), "<p>Fold</p>");
}

TEST_F(ProjectFile, AHugePreviewIsNotUnpacked) {
  const CZR_Path path = PathOf("preview.vyrp5");
  for (const long side : {1500, 3000}) {
    const CZR_String png = ZR_Base64Encode(ZR_AsText(*CZR_Image(side, 2, 24).EncodePng()));
    path.WriteWholeFile("<xml version=\"1.0\"><zandrel><preview data=\"" + png + "\"/><vyrn5_data/></zandrel>");
    CZR_ImagePng preview;
    EXPECT_EQ(CZR_VyrnVyrp::ReadPreview(path, preview), side == 1500);
  }
}

TEST_F(ProjectFile, TheForeignHeaderIsRepaired) {
  const CZR_Path path = PathOf("foreign.vyrp2");
  const std::string rest = "<vyrn2_data><pages/></vyrn2_data>\n</zandrel></xml>\n";
  path.WriteWholeFile("<xml>\n<zandrel product=\"dunx\"\">\n" + rest);
  EXPECT_FALSE(CZR_VyrnVyrp::ProbeFile(path));
  EXPECT_TRUE(CZR_VyrnVyrp::RepairForeignHeader(path));
  EXPECT_TRUE(ContentOf(path).ends_with("product=\"dunx\">\n" + rest));
  EXPECT_TRUE(CZR_VyrnVyrp::ProbeFile(path));
  EXPECT_FALSE(CZR_VyrnVyrp::RepairForeignHeader(path));
}

TEST_F(ProjectFile, AFailedSaveLeavesTheOldFile) {
  CZR_VyrnDocument document;
  Fill(document);
  const CZR_Path path = PathOf("old.vyrp5");
  path.WriteWholeFile("old");
  const auto saveOnFullDisk = [&](auto onSignal) {
    const pid_t child = fork();
    if (child == 0) {
      std::signal(SIGXFSZ, onSignal);
      const rlimit full{5000, 5000};
      setrlimit(RLIMIT_FSIZE, &full);
      CZR_VyrnVyrpWriter writer;
      const bool saved(writer.Write(path, document));
      _exit(!saved && writer.GetError() == ProjectError::NotWritten ? 0 : 1);
    }
    int status = 0;
    waitpid(child, &status, 0);
    return status;
  };
  EXPECT_EQ(saveOnFullDisk(SIG_IGN), 0);              // it says so
  EXPECT_TRUE(WIFSIGNALED(saveOnFullDisk(SIG_DFL)));  // killed half-way
  EXPECT_EQ(ContentOf(path), "old");

  CZR_VyrnVyrpWriter writer;
  EXPECT_FALSE(writer.Write(PathOf("no folder/new.vyrp5"), document));
  EXPECT_EQ(writer.GetError(), ProjectError::NotWritten);
  EXPECT_FALSE(writer.Write(PathOf("new.vyrp6"), document));
  EXPECT_EQ(writer.GetError(), ProjectError::UnknownExtension);
}

TEST_F(ProjectFile, JoinsAnOpenDocument) {
  CZR_VyrnDocument document;
  Fill(document);
  const CZR_Path path = PathOf("join.vyrp5");
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(path, document));
  const auto objects = document.GetPage(0)->GetRoot().GetChildren().size();

  ASSERT_TRUE(CZR_VyrnVyrpReader().Read(path, document, ReadFlags::IntoOpenDocument));
  ASSERT_EQ(document.GetPageCount(), 3u);
  EXPECT_EQ(document.GetPage(2)->GetName(), "Page 2 (join)");
  const CZR_VyrnObject& root = document.GetPage(0)->GetRoot();
  ASSERT_EQ(root.GetChildren().size(), objects + 1);
  EXPECT_EQ(root.GetChildren().back()->GetChildren().size(), objects);
  std::set<std::int64_t> ids, numbers;
  for (const auto& page : document.GetPages()) {
    numbers.insert(page->GetNumber());
    page->GetRoot().Walk(
        [&](const CZR_VyrnObject& object) { EXPECT_TRUE(object.IsRoot() || ids.insert(object.GetId()).second); });
  }
  EXPECT_EQ(numbers.size(), 3u);

  CZR_VyrnDocument fresh;
  fresh.AddPage(std::make_unique<CZR_VyrnPage>(fresh));
  ASSERT_TRUE(CZR_VyrnVyrpReader().Read(path, fresh, ReadFlags::IntoOpenDocument | ReadFlags::ReplaceEmptyPage));
  EXPECT_EQ(fresh.GetPageCount(), 2u);
  EXPECT_EQ(fresh.GetPage(0)->GetRoot().GetChildren().size(), objects);
}

TEST_F(ProjectFile, WhatAKilledProgramLeavesBecomesAProject) {
  ZR_DocumentHooks().codec = ZR_MakePageCodec;
  ZR_DocumentHooks().saveProject = [](CZR_VyrnDocument& document, const CZR_Path& path) {
    return bool(CZR_VyrnVyrpWriter().Write(path, document));
  };
  ASSERT_TRUE(GetAppFolders().CreateFolders());
  const auto killAfterwards = [](auto work) {
    const pid_t child = fork();
    if (child == 0) {
      CZR_VyrnDocument document;
      EditScope edit(document, "Fill");
      work(document);
      edit.Commit();
      raise(SIGKILL);
    }
    waitpid(child, nullptr, 0);
  };
  killAfterwards([](CZR_VyrnDocument& document) { AddFullPage(document); });
  const CZR_PathList found = CZR_VyrnAutosave::FindRecoverable();
  ASSERT_EQ(found.size(), 1u);
  CZR_PathList projects;
  for (int patience = 0; projects.empty() && patience < 1000; patience = 2 * patience + 1) {  // Cancel, and once more
    std::atomic<int> asked = 0;
    {
      const StopScope scope([&] { return asked++ >= patience; });
      projects = CZR_VyrnAutosave::BuildRecoveredDocuments(found).projects;
    }
    EXPECT_FALSE(ZR_FindFailedRecovery(found[0])) << patience;
    EXPECT_EQ(CZR_VyrnAutosave::FindRecoverable().size(), projects.empty() ? 1u : 0u) << patience;
  }
  ASSERT_EQ(projects.size(), 1u);
  CZR_VyrnDocument recovered, same;
  AddFullPage(same);
  ASSERT_TRUE(CZR_VyrnVyrpReader().Read(projects[0], recovered));
  EXPECT_EQ(LeavesOf(recovered).size(), LeavesOf(same).size());
  EXPECT_EQ(recovered.GetPage(0)->GetName(), same.GetPage(0)->GetName());

  // What is damaged is missing, and told of; its remains are kept beside the project.
  // That may be one that was recovered before, whose project then stays.
  const auto openRebuilt = [&projects](CZR_VyrnDocument& document) {
    ZR_NoteRebuilt(document.GetUndoManager().GetFolder(), projects[0]);
    AddFullPage(document), AddFullPage(document);
  };
  killAfterwards(openRebuilt);
  const CZR_PathList left = CZR_VyrnAutosave::FindRecoverable();
  ASSERT_EQ(left.size(), 1u);
  for (const CZR_Path& file : left[0].GetChildPaths()) {
    if (file.GetFilename().starts_with("page_1_")) file.WriteWholeFile("<xml><page");
  }
  const RecoveredDocuments parts = CZR_VyrnAutosave::BuildRecoveredDocuments(left);
  ASSERT_EQ(parts.projects.size(), 1u);
  ASSERT_EQ(parts.remains, CZR_PathList{ZR_GetRemainsOf(parts.projects[0])});
  EXPECT_TRUE(CZR_Path().SetInFolder("autosave", parts.remains[0]).FileExists());
  ASSERT_TRUE(CZR_VyrnVyrpReader().Read(parts.projects[0], recovered));
  EXPECT_EQ(recovered.GetPageCount(), 1u);
  EXPECT_TRUE(CZR_VyrnAutosave::FindRecoverable().empty());
  EXPECT_TRUE(projects[0].FileExists());

  killAfterwards(openRebuilt);
  EXPECT_EQ(CZR_VyrnAutosave::BuildRecoveredDocuments(CZR_VyrnAutosave::FindRecoverable()).projects.size(), 1u);
  EXPECT_FALSE(projects[0].FileExists()) << "it would be there twice";
}

// Cancels once it has been told how far it is.
class CancelledProgress : public CZR_VyrnProgress {
 public:
  void SetStatus(std::string_view) override {}
  void SetProgress(long value, long of) override { m_isCancelled = value > 0 && value < of; }
  bool IsCancelled() const override { return m_isCancelled; }

 private:
  bool m_isCancelled = false;
};

// Cancels when it is asked for the second time.
class ImpatientProgress : public CancelledProgress {
 public:
  void SetProgress(long, long) override { hasWrittenObjects = true; }
  bool IsCancelled() const override { return m_patience-- <= 0; }
  bool hasWrittenObjects = false;

 private:
  mutable int m_patience = 1;
};

TEST_F(ProjectFile, OneThatIsCancelledOrCutShortLeavesNoPart) {
  CZR_VyrnDocument document, reopened;
  Fill(document);
  for (int i = 0; i < 12'000; ++i) document.GetPage(1)->AddObject(Box(i, 0, 5, 5));
  const CZR_Path path = PathOf("many.vyrp5"), again = PathOf("again.vyrp5"), cut = PathOf("cut.vyrp5");
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(path, document));
  const std::string content = ContentOf(path);
  ASSERT_GT(content.size(), 3u << 20) << "more than is read at once";
  ASSERT_TRUE(cut.WriteWholeFile(std::string_view(content).substr(0, content.size() - 20)));

  CancelledProgress progress;
  EXPECT_FALSE(CZR_VyrnVyrpReader().Read(path, reopened, ReadFlags::None, &progress));
  EXPECT_EQ(reopened.GetPageCount(), 0u);
  EXPECT_FALSE(CZR_VyrnVyrpReader().Read(cut, reopened));
  EXPECT_EQ(reopened.GetPageCount(), 0u);
  EXPECT_EQ(reopened.projectHelp, CZR_VyrnProjectHelp());

  ASSERT_TRUE(CZR_VyrnVyrpReader().Read(path, reopened));
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(again, reopened));
  EXPECT_TRUE(content == ContentOf(again));

  EXPECT_FALSE(CZR_VyrnVyrpReader().Read(path, reopened, ReadFlags::IntoOpenDocument, &(progress = {})));
  EXPECT_FALSE(CZR_VyrnVyrpReader().Read(cut, reopened, ReadFlags::IntoOpenDocument));
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(again, reopened));
  EXPECT_TRUE(content == ContentOf(again)) << "an open document is as it was";

  reopened.GetPage(0)->AddObject(Box(1, 1, 5, 5));
  EXPECT_FALSE(CZR_VyrnVyrpWriter().Write(again, reopened, WriteFlags::None, nullptr, &(progress = {})));
  EXPECT_TRUE(content == ContentOf(again)) << "and so is the file";
  ImpatientProgress progressOfPreview;
  EXPECT_FALSE(CZR_VyrnVyrpWriter().Write(again, reopened, WriteFlags::Thumbnail, nullptr, &progressOfPreview));
  EXPECT_FALSE(progressOfPreview.hasWrittenObjects) << "its preview takes long, too";
  EXPECT_TRUE(content == ContentOf(again));
}

TEST_F(ProjectFile, AWrongByteInANameIsTold) {
  CZR_VyrnDocument document;
  document.AddPage(std::make_unique<CZR_VyrnPage>(document)).AddObject(Box(1, 1, 5, 5));
  const CZR_Path path = PathOf("byte.vyrp5");
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(path, document));
  const std::string content = ContentOf(path);
  const std::tuple<std::string, std::string, int> kCases[] = {
      {"<pth ", "<pti ", 1},
      {"<transform ", "<trensform ", 1},
      {"<pth ", "<hint x='1'/><pth ", 0},  // of a newer version
  };
  for (const auto& [from, to, leftOut] : kCases) {
    std::string changed = content;
    ASSERT_NE(changed.find(from), changed.npos);
    ASSERT_TRUE(path.WriteWholeFile(changed.replace(changed.find(from), from.size(), to)));
    CZR_VyrnVyrpReader reader;
    EXPECT_TRUE(reader.Read(path, document)) << to;
    EXPECT_EQ(reader.GetLeftOut(), leftOut) << to;
  }
}

}  // namespace
