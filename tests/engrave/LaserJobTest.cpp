/*
 * Turns small designs into engraver jobs and checks them by burning them in memory. A LaserShop
 * holds the page, the preset and the device; Use puts the preset into the plan, Cut returns the
 * bytes, and Burner makes dots and pen moves of them. Tests therefore change the preset first and
 * call Job or Burn after it; those that call CutJob themselves have to call Use before. Colours
 * are written 0xBBGGRR, so 0x0000FF is red.
 */
#include "cutting/models/brands/Brands.h"
#include "document/DocumentHooks.h"
#include "document/cut/Doubts.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/style/VyrnStrokePattern.h"
#include "document/verbs/Grouping.h"
#include "draw/VyrnGradient.h"
#include "engrave/VyrnDeviceKovEngraver.h"
#include "formats/svg/VyrnObjectImporterSvg.h"
#include "generators/VyrnLatticeSettings.h"
#include "generators/VyrnLineFill.h"
#include "generators/stones/Settings.h"
#include "pathops/Offset.h"
#include "tests/core/FullDisk.h"
#include "tests/cutting/devices/Workshop.h"
#include "tests/engrave/Burner.h"
#include "tests/raster/Pictures.h"
#include "tests/text/Letters.h"
#include "text/Typing.h"

using namespace testing;
using Preset = CZR_VyrnEngravePreset;

namespace {

constexpr std::size_t kShifting = 3, kHybrid = 23;  // models
// Registered while static objects are set up, before a test runs, because LaserShop looks the
// brand up by its name.
const bool kIsRegistered = (CZR_VyrnDeviceKovEngraver::Register(), true);

struct LaserShop : Workshop {
  explicit LaserShop(std::size_t model = 0) : Workshop(BrandNamed("kovengraver"), model) {
    wire.medium = Medium::Spool;
  }

  // An empty optional switches the fill or stroke off, which is not the same as 0: that is black.
  CZR_VyrnObject& Paint(CZR_VyrnObject& object, std::optional<unsigned> fill, std::optional<unsigned> stroke = {}) {
    object.SetFillColor(CZR_Color(fill.value_or(0)));
    object.SetFillType(fill ? FillType::Color : FillType::None);
    object.SetStrokeColor(CZR_Color(stroke.value_or(0)));
    object.SetStrokeType(stroke ? StrokeType::Color : StrokeType::None);
    return object;
  }
  void AddGreyRamp(Point at, double side, int steps) {
    // Four steps give the greys 20, 75, 130 and 185, from 20 + 220 * i / 4.
    for (int i = 0; i < steps; ++i)
      Paint(Add({Square(at.x + i * side, at.y, side)}), 0x010101 * (20 + 220 * i / steps));
  }
  void Use() { ZR_SetLaserPreset(jobs.plan, cutter, document.GetMat(), {{}, preset}); }
  std::string Job() { return Use(), Cut(); }
  Burner Burn() { return Burner(Job()); }

  Preset preset{.resolutionIndex = 0};
};

std::string Readable(CZR_String job) { return job.ReplaceAll("\x1B", "~"), job; }

TEST(Laser, CompressesRows) {
  using namespace std::string_literals;
  // Runs are cut at 128 bytes, so 200 zeros become 128 (0x80) and 72 (0x48). A single byte behind
  // a run is a run of one, and the closing 0 0 is missing for the empty row.
  const std::pair<std::string, std::string> cases[] = {{"", ""},
                                                       {"abc", "\0\3\3abc\0\0"s},
                                                       {std::string(200, 0), "\x80\0\x48\0\0\0"s},
                                                       {"aab", "\2a\1b\0\0"s},
                                                       {"abb", "\0\3\2ab\1b\0\0"s}};
  for (const auto& [row, packed] : cases) EXPECT_EQ(ZR_CompressRow(ZR_AsBytes(row)), packed);
}

TEST(Laser, SendsThisJobWordForWord) {
  LaserShop shop(kHybrid);
  // 2 / 127 of an inch are two dots at 127 dpi, so each of the two rows is one byte with its two
  // highest bits set, 0xC0.
  shop.Paint(shop.Add({Square(1, 1, 2 / 127.)}), 0);
  shop.Paint(shop.Add({{{2, 1}, {3, 1}, {3, 2}}}, PathEnd::Open), {}, 0x0000FF);
  shop.preset.pens[0].airAssist = shop.preset.pens[0].autoFocus = true;
  shop.preset.pens[0].speed = 12.34;
  shop.preset.pens[1].repeat = 2;
  shop.preset.pens[1].optionD = true;
  shop.preset.pens[1].optionDValue = 1.5;
  const std::string job = Readable(shop.Job());
  EXPECT_THAT(job, StartsWith("~%-12345X~E~!r0A~!m8NGraphic1~!v16R1111111111111111~!v64I0400"));
  // The length is given because the row holds zero bytes, at which a plain literal would end.
  const std::string row("~*b4W\1\xC0\0\0", 9);
  // Compared from the resolution on. The first 377 is 127 + 250 dots, as 50 mm are 250 dots at 127
  // dpi. The line is drawn twice for repeat 2, with a lifted move back by -1016,1016 in between.
  EXPECT_EQ(job.substr(job.find("~*t")),
            "~*t127R~&u127D~!r+0N~%1A~!r123I~!r123K~!r500P~!r30F~!r00W~!m0S~!s0S"
            "~*p377X~*p127Y~*r1A~*rC~!m1A~!r1M~!r0B~!r123I~!r123K~!r500P~!r30F~!r00W~!r0H~!r2D~*r2T~*r8S~*b1M~*r1A" +
                row + row +
                "~*rC~!r0D~*r1A~*rC~*p+127X~*p-2Y~*r1A~*rC~!m1A"
                "~%1B;PR;SP1;SP2;PU0,0;PD1016,0;PD0,-1016;PU-1016,1016;PD1016,0;PD0,-1016;PD0,60;PU;ZS0;RS0;~%1A"
                "~*p+3669X~*p-247Y~*r1A~*rC~!m1A~E~%-12345X");
}

TEST(Laser, EveryModelsPenTableIsAsLongAsItSays) {
  const std::span<const CutterModel> models = ZR_EngraverBrands()[0].models;
  for (std::size_t model = 0; model < models.size(); ++model) {
    LaserShop shop(model);
    shop.Paint(shop.Add({Square(1, 1, 0.01)}), 0);
    // Values far outside their ranges: a section that grew longer than its announced length would
    // have its rest read as commands.
    shop.preset.pens[0] = {.speed = 1e9, .power = -5, .ppi = 99999, .frequency = 99999, .wave = 999, .zOffset = -1e9};
    std::string sections;
    const Burner burner = shop.Burn();  // which loses its way behind a wrong length
    // The map is sorted by letter, so the sections come out in alphabetical order whatever order
    // they were sent in.
    for (const auto& [section, text] : burner.penTable) sections += section;
    const bool isHybrid = model >= 19 && model <= 24,
               hasFrequencies = isHybrid || model == 29 || model == 31 || model == 32;
    const bool hasModes = hasFrequencies || models[model].engraver->HasPulseWidth();
    EXPECT_EQ(sections,
              ZR_FormatText("D%sI%sPR%sVZ", hasFrequencies ? "F" : "", hasModes ? "M" : "", isHybrid ? "S" : ""));
    EXPECT_THAT(burner.penTable.at('V'), StartsWith("10000500"));
    EXPECT_THAT(burner.penTable.at('R'), StartsWith("01"));
  }
}

// The outline goes along the edge of the F; 381 x 304 dpi.
TEST(Laser, BurnsWhatOthersDrawWhereverItIsPlaced) {
  const std::string outline = "M24 24h24v8h-16v8h8v8h-8v24h-8z";
  const std::string shapes = "<path d='" + outline + "'/><circle cx='72' cy='60' r='12'/>";
  const auto svg = [](const std::string& content) {
    return "<svg xmlns='http://www.w3.org/2000/svg' width='2in' height='2in' viewBox='0 0 192 192' "
           "preserveAspectRatio='none'>" +
           content + "</svg>";
  };
  for (int variant = 0; variant < 4; ++variant) {
    const bool isTurned = variant & 1, isMirrored = variant & 2;
    const CZR_Path file = TestFile("shapes.svg");
    // Mirrors the design within its own bounds: x from 24 to 84 needs 108 - x, y from 24 to 72
    // needs 96 - y. The mirroring stands behind the turn and so acts first, which makes the
    // design's y the bed's x when turned.
    const std::string mirror = !isMirrored ? "" : isTurned ? "matrix(1 0 0 -1 0 96)" : "matrix(-1 0 0 1 108 0)";
    file.WriteWholeFile(svg("<g transform='" + std::string(isTurned ? "matrix(0 1 -1 0 192 0) " : "scale(1) ") +
                            mirror + "'>" + shapes + "</g>"));
    ZR_RunProgram({"rsvg-convert", "-w", "762", "-h", "608", "-b", "white", "-o", TestFile("shapes.png").GetPath(),
                   file.GetPath()},
                  std::chrono::seconds(60));
    CZR_ImagePng judged;
    ASSERT_TRUE(judged.LoadPngFile(TestFile("shapes.png")));
    // Compares only light with dark, by the bit worth 128, and accepts one matching pixel among
    // the nine around, as two renderers may round an edge differently. Outside the picture it is
    // paper.
    const auto isNear = [&](long x, long y, unsigned grey) {
      for (int i = 0; i < 9; ++i) {
        if ((judged.GetPixel(x + i % 3 - 1, y + i / 3 - 1).value_or(255) & 128) == (grey & 128)) return true;
      }
      return false;
    };

    LaserShop shop(kShifting);
    DocumentMat mat;
    mat.SetMatSizeUnits({2000, 2000});
    mat.SetOrientation(isTurned ? DocumentMat::Horizontal : DocumentMat::Vertical);
    shop.document.SetMat(mat);
    shop.page
        .AddObject(CZR_VyrnObjectImporterSvg().ImportData(
            svg(shapes + "<path fill='none' stroke='red' d='" + outline + "'/>"), {}))
        ->SetPosition(0.25, 0.25);
    // The bounds' centre is ((24 + 84) / 2, (24 + 72) / 2) = (54, 48); the turn, (x, y) to (192 -
    // y, x), takes it to (144, 54).
    const Point center = isTurned ? Point{144, 54} * (1 / 96.) : Point{54, 48} * (1 / 96.), start{3 + 50 / 25.4, 4};
    const struct {
      long position;
      bool hasStart;
      Point offset;
    } places[] = {{0, false, {50 / 25.4, 0}}, {1, false, {50 / 25.4, 0}}, {2, false, {}},
                  {2, true, start},           {3, false, center * -1},    {3, true, start - center}};
    for (const auto& [position, hasStart, inches] : places) {
      SCOPED_TRACE(ZR_FormatText("variant %d, position %d %d", variant, position, int(hasStart)));
      shop.preset = {.mirror = isMirrored,
                     .position = EngravePosition(position),
                     .posX = 3,
                     .posY = 4,
                     .useOriginal = hasStart,
                     .clusterCheck = true};
      const Burner burner = shop.Burn();
      const CZR_Point<long> offset{std::lround(inches.x * 381), std::lround(inches.y * 304)};
      // Each dot has to lie on ink here and the count has to match below; together they also rule
      // out larger areas of ink left unburnt.
      for (const auto& [dot, power] : burner.dots)
        ASSERT_TRUE(power == 1 && isNear(dot.second - offset.x, dot.first - offset.y, 0))
            << dot.second - offset.x << ", " << dot.first - offset.y << ": " << power;
      // The F covers 576 square units and the circle 144 pi; over 96 * 96 and times 381 * 304 that
      // is about 12925 dots.
      EXPECT_NEAR(burner.dots.size(), (576 + 144 * std::numbers::pi) / 96 / 96 * 381 * 304, 200);
      if (position >= 2) {
        EXPECT_LT(ZR_Distance(burner.head, hasStart ? Point{start.x * 381, start.y * 304} : Point{}), 1);
      }

      // The block moves relatively, so it is given a start far from 0, which keeps its coordinates
      // positive.
      TestFile("block.plt").WriteWholeFile("IN;PA;PU9000,9000" + burner.hpgl);
      const std::vector<Polyline> strokes = ReadBack(TestFile("block.plt"));
      ASSERT_EQ(strokes.size(), 1u);
      EXPECT_NEAR(LengthOf(strokes), 160 * 1016 / 96., 4);
      for (const Point at : strokes[0]) {
        const Point way = (at - strokes[0][0]) * (1 / 1016.);
        // The plotter's y runs up and the picture's down, hence the minus.
        const long x = std::lround(burner.vectorStart.x + way.x * 381) - offset.x,
                   y = std::lround(burner.vectorStart.y - way.y * 304) - offset.y;
        // It is a corner between pixels: ink and paper meet within one of it.
        for (const unsigned grey : {0, 255})
          EXPECT_TRUE(isNear(x, y, grey) || isNear(x - 1, y - 1, grey) || isNear(x - 1, y, grey) ||
                      isNear(x, y - 1, grey));
      }
    }
  }
}

TEST(Laser, WhatIsEngravedFirstAndCutLaterFits) {
  LaserShop shop;
  shop.Paint(shop.Add({Square(1, 1, 2)}), {}, 0x0000FF);
  shop.Paint(shop.Add({Square(1.1, 1.2, 0.1)}), 0);
  for (const Preset& placed :
       {Preset{.mirror = true},
        Preset{.position = EngravePosition::Center, .posX = 3, .posY = 3, .useOriginal = true}}) {
    shop.preset = placed;
    const Burner atOnce = shop.Burn();
    // With the cut or the engraving switched off, the placement must still come from the whole
    // design. The small square alone has other bounds than the big one around it, so mirrored or
    // centred by itself it would land elsewhere.
    shop.preset.pens[1].vectorEnabled = false;
    const Burner engraved = shop.Burn();
    shop.preset.pens[1].vectorEnabled = true;
    shop.preset.pens[0].rasterEnabled = false;
    const Burner cut = shop.Burn();
    EXPECT_TRUE(engraved.hpgl.empty() && cut.dots.empty());
    EXPECT_FALSE(atOnce.dots.empty());
    EXPECT_TRUE(engraved.dots == atOnce.dots);
    EXPECT_LT(ZR_Distance(cut.vectorStart, atOnce.vectorStart), 1);
  }
}

TEST(Laser, WhatIsSelectedToBeBurntAgainLiesWhereItWasMirrored) {
  LaserShop shop;
  CZR_VyrnObject& plate = shop.Paint(shop.Add({Square(1, 1, 0.1)}), 0);
  shop.Paint(shop.Add({Square(3, 2, 0.5)}), 0);
  shop.preset.mirror = true;
  const Burner all = shop.Burn();
  shop.page.GetSelection().Add(plate);
  shop.jobs.onlySelected = true;
  const Burner again = shop.Burn();
  EXPECT_FALSE(again.dots.empty());
  EXPECT_LT(again.dots.size(), all.dots.size());
  // The axis of the first job is the middle of both squares together; mirrored by itself, the
  // plate would land elsewhere.
  for (const auto& [dot, power] : again.dots) ASSERT_TRUE(all.dots.contains(dot)) << dot.second;
}

// Beside a shape, which is cut out, a text is engraved.
TEST(Laser, CutsATextOutThatIsSelectedAlone) {
  for (const bool onlySelected : {false, true}) {
    LaserShop shop;
    shop.Paint(shop.Add({Square(1, 1, 0.5)}), 0);
    CZR_VyrnObject& text = *shop.page.AddObject(ZR_MakeText("I", {.font = InstalledFont()}, TextKind::Straight));
    text.SetStrokeType(StrokeType::None);
    text.SetPosition(3, 1);
    shop.page.GetSelection().Add(text);
    shop.jobs.onlySelected = onlySelected;
    ZR_SetLaserCut(shop.jobs.plan, LaserCut{0x0000FF, true});
    const Burner burner = shop.Burn();
    // Together with the square the text is engraved and leaves dots; alone, nothing is engraved
    // and the text itself gives the strokes.
    EXPECT_EQ(burner.dots.empty(), onlySelected);
    EXPECT_THAT(burner.hpgl, HasSubstr("PD"));
  }
}

TEST(Laser, EngravesAnAreaThatIsSetToBeDrawnWhereOthersAreCutOut) {
  LaserShop shop;
  shop.Paint(shop.Add({Square(1, 1, 0.5)}), 0).SetCutDrawType(CutDrawType::Draw);
  ZR_SetLaserCut(shop.jobs.plan, LaserCut{0x0000FF, true});
  const Burner burner = shop.Burn();
  EXPECT_FALSE(burner.dots.empty());
  // No pen goes down: the draw type of the object outweighs the plan's cut.
  EXPECT_THAT(burner.hpgl, Not(HasSubstr("PD")));
}

TEST(Laser, TheDotsAreTheSameHoweverTheyAreSent) {
  for (const MarkMode mode : {MarkMode::OneBit, MarkMode::Grey, MarkMode::Stamp}) {
    LaserShop shop;
    shop.AddGreyRamp({1, 1}, 0.2, 4);
    shop.Paint(shop.Add({LetterF({2, 1.5})}), 0);
    shop.Paint(shop.Add({Square(2.5, 2.9, 0.15), Square(2.8, 2.9, 0.15), Square(1, 3.4, 0.1)}), 0x404040);
    shop.Paint(shop.AddCircle({0, 0}, 0.2), 0);  // it leaves the mat
    shop.preset = {.markMode = mode, .resolutionIndex = 0, .halftone = Halftone::Diffusion, .pitch = 1};
    const Burner plain = shop.Burn();
    EXPECT_TRUE(plain.dots.contains({5, 5}));
    for (int variant = 1; variant < 8; ++variant) {
      // The three bits stand for rows from the bottom up, skipping white, and the check for
      // clusters.
      shop.preset.bottomUp = variant & 1;
      shop.preset.noSkipWhite = !(variant & 2);
      shop.preset.clusterCheck = variant & 4;
      const long repeat = shop.preset.pens[0].repeat = variant == 7 ? 3 : 1;
      Burner other = shop.Burn();
      // Three passes add up to three times the power; dividing brings it back, and a sum that is
      // not a multiple becomes -1, which no plain dot has.
      for (auto& [dot, power] : other.dots) power = power % repeat == 0 ? power / repeat : -1;
      EXPECT_TRUE(other.dots == plain.dots) << long(mode) << ", " << variant;
      // Variant 1 only reverses the rows and stays one block; from 2 on, skipped white or clusters
      // split the picture.
      EXPECT_EQ(other.blocks > 1, variant > 1);
    }
  }
}

// Wider than a surface, and three bands high.
TEST(Laser, NoSeamShowsOnALargeBed) {
  LaserShop shop;
  shop.document.SetMatSizeUnits({12000, 40000});
  shop.Paint(shop.Add({{{0, 0}, {40, 0}, {40, 0.9}, {0, 0.9}}}), 0x808080);
  const EngraveJob job(shop.Request().jobs.GetJobs()[0], shop.document.GetMat(),
                       {.halftone = Halftone::Ordered, .ditherMatrix = 3}, {1016, 1016});
  CZR_VyrnEngraveRasterPass pass = std::move(ZR_BuildEngraveRaster(job).at(0));
  ASSERT_TRUE(pass.Render());
  ASSERT_EQ(pass.GetAreas()[0], (CZR_Rect{0, 0, 40640, 914}));
  std::vector<Bytes> rows(914, Bytes(40640));
  for (long y = 0; y < 914; ++y) {
    pass.ReadRow(y, 0, rows[y]);
    // A 3 by 3 matrix on an even grey repeats every three dots both ways. A band or surface that
    // started its pattern anew would break this somewhere along the 40640 dots or 914 rows.
    ASSERT_TRUE(rows[y] == rows[y % 3] && std::equal(rows[y].begin() + 3, rows[y].end(), rows[y].begin())) << y;
  }
}

TEST(Laser, GreysKeepTheirDensityAndEveryPatternIsAnother) {
  LaserShop shop;
  shop.AddGreyRamp({0, 0}, 64 / 127., 4);
  std::set<std::string> jobs;
  shop.preset.halftone = Halftone::Diffusion;
  // The loop counts in the preset itself, so each round's job is made with the next type.
  for (long& type = shop.preset.errorDiffusionType; type < 3; ++type) {
    std::array<double, 4> burnt{};
    for (const auto& [dot, power] : Burner(*jobs.insert(shop.Job()).first).dots)
      burnt.at(dot.second / 64) += 1. / 64 / 64;
    // Grey g should burn 1 - g / 255 of its 64 by 64 dots: 0.92, 0.71, 0.49 and 0.27.
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(burnt[i], 1 - (20 + 55 * i) / 255., 0.02);
  }
  for (long pattern = 0; pattern < 4; ++pattern) {
    for (const long size : {4, 6, 8}) {
      shop.preset = {
          .resolutionIndex = 0, .halftone = Halftone::Ordered, .ditherMatrix = size, .ditherPattern = pattern};
      // insert reports false for a job that is already there, so the twelve ordered patterns have
      // to differ from each other and from the diffused ones.
      EXPECT_TRUE(jobs.insert(shop.Job()).second) << pattern << ", " << size;
    }
  }
}

TEST(Laser, ByColorOnlyTheUpperObjectBurns) {
  LaserShop shop;
  shop.Paint(shop.Add({Square(0, 0, 1)}), 0);
  shop.Paint(shop.Add({Square(0.5, 0, 1)}), 0x0000FF);
  shop.preset.markMode = MarkMode::ByColor;
  shop.preset.pens[1].repeat = 2;
  const Burner burner = shop.Burn();
  // One block for the lower square and two for the upper, whose pen repeats.
  EXPECT_EQ(burner.blocks, 3);
  // The upper square starts at 0.5 * 127 = 63.5, so column 63 may go either way. Right of it the
  // sum is 2 and not 3, which shows that the covered part of the lower one is left out.
  for (const auto& [dot, power] : burner.dots) ASSERT_TRUE(dot.second == 63 || power == (dot.second < 63 ? 1 : 2));
}

TEST(Laser, ByColorThePenIsThatOfTheColorThatIsSeen) {
  constexpr unsigned kRed = 0x0000FF, kBlue = 0xFF0000, kGrey = 0x808080;
  const auto fade = [](CZR_VyrnObject& object, unsigned from, unsigned to) {
    const auto gradient = std::make_shared<CZR_VyrnGradient>();
    gradient->SetStartEndStops(CZR_Color(from), CZR_Color(to), 1, 1);
    gradient->SetLinearPoints(96, 96, 192, 96);
    object.SetGradient(gradient);
    object.SetFillType(FillType::Gradient);
  };
  using Change = std::function<void(CZR_VyrnObject&)>;
  // Red is pen 1 and blue pen 4. A closed, filled shape takes the pen of its fill, though its
  // stroke is red; open or without fill, it takes the stroke's.
  const std::tuple<const char*, PathEnd, std::size_t, Change> cases[] = {
      {"line", PathEnd::Close, 1, [](auto& it) { it.SetFillType(FillType::None); }},
      {"open line, which is not filled", PathEnd::Open, 1, [](auto&) {}},
      {"fill", PathEnd::Close, 4, [](auto&) {}},
      {"black to white", PathEnd::Close, 0, [&](auto& it) { fade(it, 0, 0xFFFFFF); }},
      {"red to white", PathEnd::Close, 1, [&](auto& it) { fade(it, kRed, 0xFFFFFF); }},
      {"red to grey", PathEnd::Close, 0, [&](auto& it) { fade(it, kRed, kGrey); }},
  };
  for (const auto& [name, end, pen, change] : cases) {
    LaserShop shop;
    shop.preset.markMode = MarkMode::ByColor;
    // Pen i burns i + 1 times, so the summed power of a dot tells which pen it was.
    for (std::size_t i = 0; i < shop.preset.pens.size(); ++i) shop.preset.pens[i].repeat = long(i) + 1;
    CZR_VyrnObject& object = shop.Paint(shop.Add({Square(1, 1, 1)}, end), kBlue, kRed);
    object.SetCutDrawType(CutDrawType::Draw);
    change(object);
    const Burner burner = shop.Burn();
    ASSERT_FALSE(burner.dots.empty()) << name;
    EXPECT_EQ(burner.dots.begin()->second, long(pen) + 1) << name;
  }
}

TEST(Laser, TheBarGoesOnceThroughTheWholeJob) {
  struct Bar : Watcher {
    void SetProgress(long value, long all) override {
      // A bar that falls back or restarts for another pass breaks this check; one that stands
      // still and then jumps shows in the largest step, which is kept below.
      EXPECT_GE(double(value) / double(all), share);
      share = double(value) / double(all);
      most = std::max(most, share - std::exchange(last, share));
    }
    double share = 0, last = 0, most = 0;
  };
  for (const MarkMode mode : {MarkMode::ByColor, MarkMode::Grey}) {
    for (const bool cuts : {false, true}) {
      LaserShop shop;
      shop.preset.markMode = mode;
      shop.preset.pens[1].repeat = 3;
      for (const double top : {0., 3.}) {  // with white in between
        shop.Paint(shop.Add({Square(0, top, 1)}), 0);
        shop.Paint(shop.Add({Square(2, top, 1)}), 0x0000FF, cuts ? std::optional(0u) : std::nullopt);
      }
      shop.Use();
      Bar bar;
      EXPECT_TRUE(shop.device->CutJob(shop.Request(), bar));
      EXPECT_EQ(bar.share, 1);
      EXPECT_LT(bar.most, 0.3);
    }
  }
}

// Another pen has another power.
TEST(Laser, WhatStandsForAnOutlineIsCutWithItsPen) {
  using Object = CZR_VyrnObject;
  using Dashes = CZR_VyrnStrokePattern;
  ZR_DocumentHooks().shadow = ZR_BuildShadow;
  const std::pair<const char*, void (*)(Object&)> cases[] = {
      {"shadow", [](Object& it) { it.SetStyle(OutlineStyle::Shadow); }},
      {"pierced", [](Object& it) { it.SetEffect(std::make_shared<CZR_VyrnPierceSettings>()); }},
      {"stones", [](Object& it) { it.SetEffect(std::make_shared<CZR_VyrnRhinestoneSettings>()); }},
      {"lattice", [](Object& it) { it.SetEffect(std::make_shared<CZR_VyrnLatticeSettings>()); }},
      {"lines", [](Object& it) { it.SetEffect(std::make_shared<CZR_VyrnLineFill>()); }},
      {"dashed",
       [](Object& it) {
         it.SetDashPattern(std::make_shared<Dashes>(Dashes::Lengths{6, 6}));
       }},
      {"welded", [](Object& it) { it.SetWeld(true); }},
  };
  for (const auto& [name, change] : cases) {
    // At -0.7 the square hangs over the mat's left edge, so only part of its outline can be cut.
    for (const double left : {1., -0.7}) {  // whole, and cropped
      LaserShop shop;
      for (const double top : {1., 1.5}) {
        Object& square = shop.Paint(shop.Add({Square(left, top, 1)}), {}, 0x0000FF);
        change(square);
        square.SetStrokeColor(CZR_Color(0xFF0000));  // after its result was built
      }
      const Burner burner = shop.Burn();
      EXPECT_THAT(burner.hpgl, StartsWith(";PR;SP1;SP5;PU")) << name << " at " << left;
      // Behind ;PR;SP1; position 8 holds SP5, pen index 4 for blue. As the last SP in the block it
      // shows that no part went back to the red the effect was built with.
      EXPECT_EQ(burner.hpgl.rfind("SP"), 8u) << name << " at " << left;
    }
  }
}

TEST(Laser, BurnsOnlyWhatAClipOrAMaskShows) {
  for (const ClipMode mode : {ClipMode::Path, ClipMode::Mask}) {
    LaserShop shop;
    shop.Paint(shop.Add({Square(0, 0, 2)}), 0).SetSelected(true);
    // It overhangs; as a mask it shows all, and as a shape it would burn.
    shop.Paint(shop.Add({Square(1, 1, 2), Square(1.25, 1.25, 0.5)}), mode == ClipMode::Mask ? 0xFFFFFF : 0)
        .SetSelected(true);
    ASSERT_TRUE(ZR_ClipSelection(shop.page, mode));
    const Burner burner = shop.Burn();
    // The overlap runs from 1 to 2 inches, 127 by 127 dots, and the hole of half an inch takes a
    // quarter of it.
    EXPECT_NEAR(burner.dots.size(), 127 * 127 * 0.75, 130);
    EXPECT_EQ(burner.dots.begin()->first, Burner::Dot(127, 127));
    EXPECT_EQ(burner.dots.rbegin()->first, Burner::Dot(253, 253));
  }
}

TEST(Laser, CutsOnlyTheStrokesThatAClipShows) {
  LaserShop shop;
  shop.Paint(shop.Add({Square(0.5, 0.5, 4)}), 0xFFFFFF, 0).SetSelected(true);  // only its fill is seen
  shop.Paint(shop.Add({{{0, 2}, {5, 2}}}, PathEnd::Open), {}, 0).SetSelected(true);
  shop.Paint(shop.Add({Square(1, 1, 2)}), 0, 0).SetSelected(true);
  ASSERT_TRUE(ZR_ClipSelection(shop.page, ClipMode::Path));
  const std::string job = shop.Job();
  // The line is seen from 1 to 3 inches, 2 * 1016 = 2032 units, and may be drawn from either end.
  // Neither the big square's outline, which lies outside the clip, nor the clip's own appears.
  EXPECT_THAT(job.substr(job.find("SP")), ContainsRegex("^(SP1;)+PU0,0;PD-?2032,0;PU;ZS0"));
}

TEST(Laser, InvertsWithinTheBorder) {
  LaserShop shop;
  shop.Paint(shop.Add({Square(1, 1, 1)}), 0);
  shop.preset = {.resolutionIndex = 0, .invert = true, .borderCheck = true};
  // 50 dots, 10 mm at 127 dpi, are added on each side: 127 + 100 = 227.
  EXPECT_EQ(shop.Burn().dots.size(), 227u * 227 - 127 * 127);
}

TEST(Laser, AStampsShoulderIsAsWideAsThePitch) {
  EXPECT_THAT(ZR_GetStampLevels({.stampCurve = -1}),
              ElementsAre(0, 2, 16, 28, 38, 49, 58, 66, 74, 81, 86, 91, 96, 98, 100, 100));
  EXPECT_THAT(ZR_GetStampLevels({.stampCurve = 10}), ElementsAre(0, 2, 2, 2, 2, 3, 3, 3, 4, 5, 6, 9, 16, 29, 58, 100));
  // At 5 dots per mm a pitch of 2.9 mm is 14.5 dots and counts as 14; 0.01 mm still gives one.
  for (const auto& [pitch, width] : {std::pair(2.9, 14L), {0.01, 1L}}) {
    LaserShop shop;
    shop.Paint(shop.Add({Square(0, 0, 1), Square(60 / 127., 60 / 127., 1 / 127.)}), 0);  // with a hole of one pixel
    shop.preset = {.markMode = MarkMode::Stamp, .resolutionIndex = 0, .pitch = pitch};
    std::map<Burner::Dot, long> dots = shop.Burn().dots;
    for (long i = 0; i < 127 * 127; ++i) {
      const long x = i % 127, y = i / 127;
      // Counts the steps to the nearest dot that is not burnt: x + 1 reaches the outside on the
      // left, and the larger of the last two distances reaches the hole at (60, 60).
      const long distance = std::min({x + 1, y + 1, 127 - x, 127 - y, std::max(std::abs(x - 60), std::abs(y - 60))});
      // Whole-number steps from left to right: distance 1 gives 2 * 100 / 15 = 13, and 99 percent
      // of that are 12. Looking up a missing dot yields 0, which is what the hole should have.
      ASSERT_EQ((dots[{y, x}]), distance == 0 ? 0 : distance >= width ? 99 : (distance + 1) * 100 / 15 * 99 / 100);
    }
  }
}

TEST(Laser, BurnsRaisedStampsAwayUpToWhereTheyAreCutOut) {
  for (const bool isCutLater : {false, true}) {
    LaserShop shop;
    shop.Paint(shop.Add({Square(1.2, 1.4, 0.5)}), 0);
    shop.Paint(shop.Add({Square(1.9, 1.4, 0.1)}), 0xB0B0B0);  // too pale to print
    shop.Paint(shop.Add({Square(1, 1, 2)}), {}, 0x0000FF);
    shop.Paint(shop.Add({Square(5.5, 1, 0.5)}), 0);
    shop.Paint(shop.Add({Square(5, 1, 1)}), {}, 0x0000FF);
    shop.preset = {.markMode = MarkMode::Stamp, .resolutionIndex = 0, .invert = true, .pitch = 0.2};
    // Switching the cut off must not change the engraving: the red outlines still tell how far the
    // waste is burnt away.
    shop.preset.pens[1].vectorEnabled = !isCutLater;
    const std::map<Burner::Dot, long> dots = shop.Burn().dots;
    const auto isBurnt = [&dots](double x, double y) { return dots.contains({long(y * 127), long(x * 127)}); };
    // The last point lies within the second stamp's outline but left of its square at 5.5. Of the
    // kept points below, the one at x = 4 lies between the two stamps.
    for (const Point waste : {Point{1.001, 1.001}, {2.999, 2.999}, {1.95, 1.45}, {5.001, 1.999}, {5.4, 1.2}})
      EXPECT_TRUE(isBurnt(waste.x, waste.y)) << waste.x << " " << waste.y;
    for (const Point kept : {Point{1.3, 1.5}, {5.6, 1.2}, {4, 1.5}}) EXPECT_FALSE(isBurnt(kept.x, kept.y)) << kept.x;
  }
}

TEST(Laser, CancelClosesTheBlockOnAWireAndLeavesNoFile) {
  struct Impatient : Watcher {
    void SetProgress(long, long) override { ++steps; }
    bool IsCancelled() const override { return steps == 51; }  // the drawing, and 50 rows
    void DisablePause() override { offersPause = false; }
    bool offersPause = true;
    long steps = 0;
  };
  LaserShop shop;
  shop.wire.medium = Medium::Usb;
  shop.Paint(shop.Add({Square(0, 0, 1)}), 0, 0);
  shop.preset.position = EngravePosition::WithoutHome;
  shop.Use();
  CutRequest request = shop.Request();
  for (const bool toFile : {false, true}) {
    if (toFile) request.file = TestFile("cancelled.engrave");
    Impatient user;
    EXPECT_FALSE(shop.device->CutJob(request, user));
    EXPECT_EQ(shop.device->GetError(), DeviceError::Cancelled);
    EXPECT_FALSE(user.offersPause);  // nothing would follow it
  }
  // The 50 rows that were sent have moved the head down by 50; the bytes behind them still close
  // the raster block.
  EXPECT_EQ(Burner(shop.wire.bytes).head.y, 50);
  EXPECT_THAT(Readable(shop.wire.bytes), EndsWith("~*rC~E~%-12345X"));
  EXPECT_FALSE(request.file->FileExists());
}

TEST(Laser, BurnsNoWeedingLinesAroundADesign) {
  LaserShop shop;
  const CZR_VyrnObject* const square = &shop.Paint(shop.Add({Square(2, 2, 1)}), {}, 0xFF0000);
  const std::string plain = shop.Job();
  CZR_VyrnObjectWeedBox weeding;
  ASSERT_TRUE(weeding.Build({&square, 1}, {0.5, 0.5}));
  weeding.AddLine(CZR_VyrnWeedLine::Normal, true, {1.6, 1.75});
  CZR_VyrnObject& lines = *shop.page.AddObject(weeding.CreateWeedShape());
  EXPECT_EQ(shop.Job(), plain) << "nor is it placed by them";
  shop.jobs.plan.asSeen = false;
  EXPECT_TRUE(shop.jobs.TakeAnswers(shop.cutter));
  // The square, the box around it and the line inside the box.
  EXPECT_EQ(Strokes(shop.Burn().hpgl).size(), 3u);
  shop.jobs.plan.asSeen = true;
  lines.SetSelected(true);
  shop.jobs.onlySelected = true;
  EXPECT_EQ(Strokes(shop.Burn().hpgl).size(), 2u) << "they alone are wanted";
}

// The lines that are left belong to the list of colors and to the job, which are made anew at different times.
TEST(Laser, WeedingLinesThatAreLeftOutlastTheNextJob) {
  LaserShop shop;
  const CZR_VyrnObject* const square = &shop.Add({Square(2, 2, 2)});
  CZR_VyrnObjectWeedBox weeding;
  ASSERT_TRUE(weeding.Build({&square, 1}, {0.5, 0.5}));
  weeding.AddLine(CZR_VyrnWeedLine::Normal, false, {1.75, 3});
  shop.page.AddObject(weeding.CreateWeedShape())->SetSelected(true);
  // Now the point (1.75, 3), where the line was set, lies inside the square, which reaches from
  // 1.6 to 3.6.
  shop.page.GetRoot().GetChild(0)->SetPosition(1.6, 2);
  shop.jobs.onlySelected = true;  // or all of them are left out
  shop.Job();
  EXPECT_THAT(shop.jobs.colorGroups.CollectSelectedObjects(), Not(Contains(shop.jobs.GetJobs()[0].objects.back())));
}

TEST(Laser, FailuresAreNoSuccess) {
  LaserShop shop;
  // A white outline gives neither dots nor strokes.
  shop.Paint(shop.Add({Square(0, 0, 1)}), {}, 0xFFFFFF);
  shop.Use();
  EXPECT_FALSE(shop.device->CutJob(shop.Request(), shop.watcher));
  EXPECT_EQ(shop.device->GetError(), DeviceError::NothingToCut);
  shop.Paint(shop.Add({Square(0, 0, 1)}), 0);
  shop.wire.medium = Medium::Usb;
  shop.wire.breaksAfter = 100;
  EXPECT_FALSE(shop.device->CutJob(shop.Request(), shop.watcher));
  EXPECT_FALSE(shop.device->TestConnection(shop.watcher));
  CutRequest request = shop.Request();
  request.file = TestFile("full.engrave");
  // The comma keeps the FullDisk object alive until CutJob has returned, and it is gone at the
  // semicolon, before the check reports.
  const bool isSaved = (FullDisk(), shop.device->CutJob(request, shop.watcher));
  EXPECT_FALSE(isSaved);
}

}  // namespace
