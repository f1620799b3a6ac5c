// What holds for every model of every brand.
#include "core/files/VyrnAppFolders.h"
#include "tests/cutting/devices/Decoders.h"

namespace {

// Its stem bulges to the left. Gives its outline in inches.
Polyline AddCurvedF(Design& design) {
  Polyline outline = LetterF({3, 4});
  // Takes the place of the straight side from the letter's last point, (3, 6), to its first, (3,
  // 4), and reaches out to x = 2.85 in the middle. The shape below uses the same numbers times 96,
  // so the two must change together.
  const CZR_CubicBezier stem{{3, 6}, {2.8, 5.5}, {2.8, 4.5}, {3, 4}};
  design.AddShape([&](CZR_VyrnPathList& paths) {
    for (const Point at : outline) paths.LineTo(at.x * 96, at.y * 96);
    paths.CurveTo(2.8 * 96, 5.5 * 96, 2.8 * 96, 4.5 * 96, 3 * 96, 4 * 96);
    paths.EndPath(PathEnd::Close);
  });
  for (int i = 1; i < 40; ++i) outline.push_back(stem.PointAt(i / 40.));
  return outline;
}

// In the first quadrant of a plotter whose origin is where the mat shows it.
Polyline SeenFrom(Point origin, Polyline outline, bool isMirrored) {
  for (Point& at : outline) {
    const Point way = at - origin;
    at = {std::abs(way.x), std::abs(way.y)};
    // The page's y runs down, so seen from the top left corner the axes have to be exchanged to
    // turn the right way round: (3, 4) becomes (4, 3). From a top right corner at (12, 0) the way
    // is (-9, 4), whose signs differ, and it stays (9, 4).
    if ((way.x * way.y > 0) != isMirrored) std::swap(at.x, at.y);
  }
  return outline;
}

void ExpectToSurviveRestart(const CutterBrand& brand, std::size_t model) {
  // The second cutter is not asked for anything until the first has saved, so its answers have to
  // come from what was stored.
  CZR_VyrnCutter before(brand), after(brand);
  ASSERT_TRUE(before.SelectModelByName(brand.models[model].name));
  before.GetSettings().advance = 7;
  CZR_VyrnRegMarks* const marks = before.GetSettings().GetRegMarks();
  if (marks) marks->SetSize(17);  // an offset that follows it does so at once
  ASSERT_TRUE(before.SavePrefs());
  EXPECT_EQ(after.GetModelIndex(), model);
  EXPECT_EQ(after.GetSettings().advance, 7);
  EXPECT_TRUE(!marks || after.GetSettings().GetRegMarks()->GetValues() == marks->GetValues());
  EXPECT_TRUE(ZR_HasPortKind(after.GetTraits().portKinds, after.GetSettings().portKind));
  // Clears the saved settings, so that they cannot reach the next model's test.
  for (const CZR_Path& file : GetAppFolders()[AppFolder::Prefs].GetChildPaths()) file.DeleteFile();
}

void ExpectTrueF(const CutterBrand& brand, std::size_t model, DocumentMat::Orientation orientation) {
  if (brand.IsLaser()) return;  // its device and its tests lie in a higher folder
  Workshop shop(brand, model);
  const bool isDriven = shop.cutter.GetSupport() != Support::None;
  ASSERT_EQ(shop.device != nullptr, isDriven);
  if (!isDriven || shop.cutter.GetSupport() == Support::FileOnly) return;
  DocumentMat mat;
  mat.SetMatSizeUnits({24000, 12000});
  mat.SetOrientation(orientation);
  mat.UpdateUsableArea(shop.cutter.Describe());
  shop.document.SetMat(mat);
  shop.UseBlade(0, 0);
  shop.settings.cutMode = CutMode::Wysiwyg;
  shop.settings.originOffset = {};
  shop.wire.medium = Medium::Spool;
  const Polyline letter = AddCurvedF(shop);
  const std::string bytes = shop.Cut();

  const DeviceKind kind = shop.settings.GetTraits().device;
  std::vector<Polyline> strokes = DecodeStrokes(kind, bytes);
  ASSERT_EQ(strokes.size(), 1u);
  // Models may send the same bytes, so a text is read back just once per run. What is written to
  // the file goes from the first PU to the semicolon after the last PD, without the commands
  // around it. The lengths are compared before the strokes are turned into inches below.
  if (static std::set<std::string> judged; bytes.find("PD") != bytes.npos && judged.insert(bytes).second) {
    const CZR_Path file = CZR_Path().SetInTemporaryFolder("letter.plt");
    file.WriteWholeFile(bytes.substr(bytes.find("PU"), bytes.find(';', bytes.rfind("PD")) + 1 - bytes.find("PU")));
    EXPECT_NEAR(LengthOf(ReadBack(file)), LengthOf(strokes), 2);
  }
  for (Point& at : strokes[0])
    at = {shop.settings.FromDeviceX(Unit::Inch, at.x), shop.settings.FromDeviceY(Unit::Inch, at.y)};
  // The axes of these two turn the other way than HPGL's.
  const bool isMirrored = kind == DeviceKind::KnkForce || shop.cutter.GetModelName() == "JanomeArtisticCut (BL)";
  ExpectSameOutline(strokes[0],
                    SeenFrom(mat.GetCutterOriginOnMat(shop.cutter.Describe().originCorner), letter, isMirrored), 0.008);
}

}  // namespace

TEST(Catalogue, EveryModelIsKeptAndCutsALetterTrueToSize) {
  // Has to come first, as saving the preferences writes into these folders.
  GetAppFolders().CreateFolders();
  std::set<std::string> shortNames;
  for (const CZR_VyrnCutter* const cutter : ZR_GetCatalogue(InstallerBundle::None)) {
    const CutterBrand& brand = cutter->GetBrand();
    EXPECT_TRUE(shortNames.insert(brand.shortName).second) << brand.shortName;
    for (std::size_t model = 0; model < brand.models.size(); ++model) {
      // The helpers' failures do not name the model, so this adds it to them.
      SCOPED_TRACE(std::string(brand.company) + " " + brand.models[model].name);
      ExpectToSurviveRestart(brand, model);
      for (const DocumentMat::Orientation orientation : {DocumentMat::Horizontal, DocumentMat::Vertical})
        ExpectTrueF(brand, model, orientation);
    }
  }
}

TEST(Catalogue, HoldersThatCannotBeChangedGetAJobEach) {
  std::string jobs;  // of two shapes for different holders
  for (const CZR_VyrnCutter* const cutter : ZR_GetCatalogue(InstallerBundle::None)) {
    for (std::size_t model = 0; model < cutter->GetBrand().models.size(); ++model) {
      if (cutter->GetBrand().models[model].traits->toolCount < 2) continue;
      std::set<std::string> sent;
      for (const long slot : {0, 1}) {
        Workshop shop(cutter->GetBrand(), model);
        shop.settings.SetToolKind(1, ToolKind::Cut);
        shop.settings.GetTool(1) = shop.settings.GetTool(0);
        // The copy brings the first tool's slot with it, so the slot is set again. Otherwise the
        // two tools are alike, and a difference in what is sent comes from the holder.
        shop.settings.GetTool(1).slot = 1;
        shop.Add({Square(1, 1, 1)});
        shop.Add({Square(3, 1, 1)}).SetTool(slot);
        const CutRequest request = shop.Request();
        sent.insert(shop.Cut(request));
        if (slot == 1) jobs += std::to_string(request.jobs.GetJobs().size());
      }
      EXPECT_EQ(sent.size(), 2u) << cutter->GetCompanyName() << ": the cutter is not told of the other holder";
    }
  }
  // A digit for each model with two or more holders, in the order of the catalogue: 2 where the
  // two shapes are split into a job per holder, 1 where one job has both. A new model of that sort
  // adds a digit.
  EXPECT_EQ(jobs, "212222111");
}
