// Cutters that answer: simulated at the other end of a real line, and badly behaved on a stand-in.
#include <regex>
#include <set>

#include "cutting/devices/PausingDevice.h"
#include "cutting/devices/makers/VyrnDeviceKnkForce.h"
#include "cutting/models/Dialects.h"
#include "document/objects/VyrnObject.h"
#include "tests/cutting/devices/Machine.h"

using testing::HasSubstr;
using testing::StartsWith;

namespace {

// What an Eclips says to each question. The answers to "!MS;" are given in turn and the last one
// stays, so one "!1;" means ready from the start. A caller can spoil that or the x of the head;
// the rest is as it should be.
Machine::Mind Eclips(std::vector<std::string> ready = {"!1;"}, const std::string& x = "!300;") {
  return Script({{"!MS;", ready}, {"!GBX;", {x}}, {"!GBY;", {"!1212;"}}, {"PG;", {"!OK;"}}, {"!CAN;", {"!C;"}}});
}

// Pauses once a path is out; then goes on, or cancels.
struct Pauser : Watcher {
  // If set, the third look cancels the job while it is still paused, so the device has to notice
  // that during its wait.
  bool cancelsPause = false;
  int offers = 0;  // of the button, which is taken away by each press
  mutable int looks = 0;

  void SetCanPause(bool can) override { offers += can; }

  // Looks are not counted until something is done. Then three looks find it paused and later ones
  // do not, so a pause ends by itself and comes once in a job. The cast is needed as the method is
  // const; the Pauser itself must not be.
  bool IsPaused() const override {
    if (done == 0 || ++looks > 3) return false;
    if (looks == 3 && cancelsPause) const_cast<Pauser*>(this)->isCancelled = true;
    return true;
  }
};

// Goes on one character after each find, so overlapping finds count too.
long Count(std::string_view text, std::string_view part) {
  long count = 0;
  for (std::size_t at = text.find(part); at != text.npos; at = text.find(part, at + 1)) ++count;
  return count;
}

// A shop with one piece, 3.5 by 2.5 inches, and marks a quarter inch around it. That puts the
// marks 4 by 3 inches apart, and the tests below expect these distances in each maker's steps:
// 4064 by 3048 at 1016 to the inch, 2032 by 1524 at 508, and 1016 by 762 at 254.
struct Sheet : Workshop {
  Sheet(const char* brand, std::size_t model = 0, DocumentMat::Orientation orientation = DocumentMat::Vertical)
      : Workshop(BrandNamed(brand), model) {
    DocumentMat mat;
    mat.SetOrientation(orientation);
    document.SetMat(mat);
    Add({{{2, 3}, {5.5, 3}, {5.5, 5.5}, {2, 5.5}}});
    page.SetRegMarks({PageRegMarks::Rectangle, {0.25, 0.25, 0.25, 0.25}});
    // Comes last, as the marks are built from the page with its piece and its mark settings in
    // place.
    marks = cutter.BuildMarks(page);
  }
  // The scan is started if the line could be opened. True means that it was started without an
  // error; for some makers the marks are found later, in ReadMarks.
  bool Scan() { return device->Connect(&document) && device->StartMarkScan(*marks, watcher); }

  std::optional<BuiltMarks> marks;
};

// The corners are compared in order. A missing result ends this helper but not the test that
// called it, so a caller that goes on to use the corners has to allow for that.
void ExpectCorners(const std::optional<Corners>& found, const Corners& wanted, double within) {
  ASSERT_TRUE(found);
  for (std::size_t i = 0; i < 4; ++i) EXPECT_LE(ZR_Distance((*found)[i], wanted[i]), within) << "corner " << i;
}

}  // namespace

TEST(Machines, AnEclipsCutsFromWhereItsHeadIsOnceItIsReady) {
  // An answer that makes no sense is asked for once more, so "?;" leads to two questions, while a
  // clear "!0;" ends it after one. A position without its "!" is not taken for a number.
  const struct {
    Machine::Mind mind;
    long error, questions;
  } cases[] = {{Eclips(), 0, 1},
               {Eclips({"?;", "!1;"}), 0, 2},
               {Eclips({"!0;"}), DeviceError::NotReady, 1},
               {Eclips({"?;"}), DeviceError::NotReady, 2},
               {Eclips({"!1;"}, "300;"), DeviceError::NoPosition, 1}};
  for (const auto& one : cases) {
    Workshop shop(BrandNamed("eclips"));
    shop.UseBlade(0, 0);
    shop.settings.cutMode = CutMode::Origin;
    shop.Add({{{1, 1}, {1, 2}}}, PathEnd::Open);
    Machine machine(shop, one.mind);
    EXPECT_EQ(shop.device->CutJob(shop.Request(), shop.watcher), one.error == 0);
    EXPECT_EQ(shop.device->GetError(), one.error);
    // End stops the thread and waits for it, after a last look for bytes still in the line. What
    // was heard is complete then and can be read here.
    const std::string heard = machine.End();
    EXPECT_EQ(Count(heard, "!MS;"), one.questions);
    // The head said 300,1212 and the path is an inch long, so the cut ends at 300 + 1016 = 1316.
    // The count is 1 for a job that works and 0 for a refused one, which must not have cut
    // anything.
    EXPECT_EQ(Count(heard, "PU300,1212;PD1316,1212;ASP14,90;PG;IN;SP1;!ASP80,55;PU1379,1212;PG;"), one.error == 0)
        << heard;
  }
}

// Where all cuts are one job.
TEST(Machines, EachLayerIsCutWithItsOwnPreset) {
  const struct {
    const char *brand, *thick, *thin;
  } cases[] = {
      {"eclips", "ASP7,23;", "ASP9,4;"}, {"knk_orbit", "VS7;!FS23;", "VS9;!FS4;"}, {"knk_force", "ds=7;", "ds=9;"}};
  for (const auto& one : cases) {
    Workshop shop(BrandNamed(one.brand));
    shop.settings.useSoftwareSpeed = true;
    // The speed also places the square: 7 puts it at 2 inches and 9 at 4, so the two squares of
    // one inch do not touch.
    for (const auto& [name, speed, force] : {std::tuple("Thick", 7, 23), {"Thin", 9, 4}}) {
      const auto* const preset =
          shop.settings.GetMaterialPresets().InsertUserPreset(ZR_MakeMaterialPreset(name, speed, force, ToolKind::Cut));
      shop.Add({Square(speed - 5, 1, 1)}).SetCutPreset(std::make_shared<CZR_VyrnCutMaterialPreset>(*preset));
    }
    Machine machine(shop, Eclips());
    EXPECT_TRUE(shop.device->CutJob(shop.Request({.byMaterial = true}), shop.watcher)) << shop.device->GetError();
    // Although the job was asked for by material, the presets must not split it, so both settings
    // have to come within one run.
    EXPECT_EQ(shop.jobs.GetJobs().size(), 1u);
    EXPECT_THAT(machine.End(), testing::AllOf(HasSubstr(one.thick), HasSubstr(one.thin)));
  }
}

TEST(Machines, AJobIsPausedAndGoesOnOrIsCancelled) {
  // Answers once the four bytes have come in, with stray bytes before and between the two that
  // count. The length is given because the text begins with zeros, at which a plain literal would
  // end.
  const Machine::Mind pazzles = [](const std::string& heard) {
    return heard.ends_with(std::string("\0\0\0\x38", 4)) ? "``\x06`\x04" : "";
  };
  const struct {
    const char* brand;
    Machine::Mind mind;
    bool cancels;
    const char* heard;
  } cases[] = {{"eclips", Eclips(), false, "PG;!PAU;!CON;IN;"},
               {"eclips", Eclips(), true, "PG;!PAU;!CAN;IN;SP1;!ASP80,55;PU0,812;PG;"},
               {"pazzles", pazzles, false, "\x16\x16\x02\x10"},
               {"pazzles", pazzles, true, "\x16\x18\x18"}};
  for (const auto& one : cases) {
    Workshop shop(BrandNamed(one.brand));
    // Two pieces, so that there is still something to cut when the Pauser begins to pause after
    // the first.
    shop.Add({Square(1, 1, 1), Square(3, 1, 1)});
    Machine machine(shop, one.mind);
    Pauser pauser;
    pauser.cancelsPause = one.cancels;
    EXPECT_EQ(shop.device->CutJob(shop.Request(), pauser), !one.cancels);
    EXPECT_EQ(shop.device->GetError(), one.cancels ? DeviceError::Cancelled : DeviceError::None);
    EXPECT_EQ(pauser.offers, one.cancels ? 2 : 3) << "to pause, to resume, and to pause again";
    const std::string heard = machine.End();
    EXPECT_THAT(heard, HasSubstr(one.heard));
    // After a cancel nothing more may be sent, so these are the last bytes heard. A job that goes
    // on has its second square to send.
    EXPECT_EQ(heard.ends_with(one.heard), one.cancels);
  }
}

TEST(Machines, APazzlesGetsNothingThatItsWordsCannotHoldAndMustAcknowledge) {
  const struct {
    double y;
    const char* answers;
    // One stray byte before the \x06 or between it and the \x04 is passed over, two between them
    // are not, and \x15 is no acknowledgement.
    long error;
  } cases[] = {{1, "`\x06?\x04", 0},
               {1, "\x15\x04", DeviceError::NoAnswer},
               {1, "\x06??\x04", DeviceError::NoAnswer},
               {42, "\x06\x04", DeviceError::BadCoordinates}};
  for (const auto& one : cases) {
    Workshop shop(BrandNamed("pazzles"));
    // The mat is made 48 inches long so that it has room for a square at 42. What is refused is
    // then the size of the coordinates and not a place off the mat.
    shop.document.SetMatSizeUnits({48000, 12000});
    shop.Add({Square(1, one.y, 1)});
    shop.wire.answers = one.answers;
    shop.device->CutJob(shop.Request(), shop.watcher);
    EXPECT_EQ(shop.device->GetError(), one.error);
    // Coordinates are checked before the first byte goes out. Where the answer is what fails,
    // something has been sent already.
    EXPECT_EQ(shop.wire.bytes.empty(), one.error == DeviceError::BadCoordinates);
  }
}

TEST(Machines, AKnkForceFindsThreeMarksAndTellsItsValues) {
  for (const bool finds : {true, false}) {
    Sheet sheet("knk_force");
    // Status 2 keeps the device asking, 4 is a mark found and 5 one that was not. The last answer
    // stays, so the later marks are found at the first question. The third mark has the y of the
    // second, 9418.
    Machine machine(sheet,
                    Script({{"mark_status;", {"mark_status=2;", finds ? "mark_status=4;" : "mark_status=5;"}},
                            {"mark_x;", {"mark_x=6360.7;", "mark_x=6360;", "mark_x=10424;"}},
                            {"mark_y;", {"ok;mark_y=6370;", "mark_y=9418;"}},
                            {"cx;", {"cx=12;"}},
                            {"cy;", {"cy=-34;"}},
                            {"eye_progress;", {"eye_progress=60;"}}}),
                    PortKind::Tcp);
    EXPECT_EQ(sheet.Scan(), finds);
    auto& force = dynamic_cast<CZR_VyrnDeviceKnkForce&>(*sheet.device);
    Corners shifted = sheet.marks->expected;
    // The first mark was expected at 6350,6350 and is told at 6360,6370. It is a minus here
    // because the device's axes run against those of the expected corners. The fraction of 6360.7
    // has to be dropped for the corners to agree within 0.01.
    for (Point& at : shifted) at = at - Point{10, 20};
    if (finds) ExpectCorners(force.ReadMarks(sheet.watcher), shifted, 0.01);
    force.EyeMoveTo({5, 6});
    EXPECT_EQ(force.GetEyeProgress(), 60);
    EXPECT_EQ(force.GetEyePictureAddress(), "http://localhost/eye_capture.jpg");
    force.EndJob(HeadAtEnd::AsOrigin);
    EXPECT_EQ(sheet.settings.headOrigin, (Steps{12, -34}));
    const std::string heard = machine.End();
    EXPECT_THAT(heard, StartsWith("LED 255, 255, 255;DETECT 6350,6350,480,1;mark_status;mark_status;"));
    // The later marks are looked for with the shift already found: 6350 + 3048 + 20 = 9418 for the
    // second, and 6350 + 4064 + 10 = 10424 across for the third. If the first is missed, neither
    // is tried.
    EXPECT_EQ(Count(heard, "DETECT 6360,9418,480,0;") + Count(heard, "DETECT 10424,9418,480,3;"), finds ? 2 : 0);
  }
}

TEST(Machines, MadrelsKinTellWhereTheirMarksAre) {
  const std::string four = "!1:100,200;!2:3148,200;\r\n!3:3148, 4264;!4:100,4264;";
  // Counted back from 12192 with the axes swapped: mark 3 at 3148,4264 gives 12192 - 4264 = 7928
  // and 12192 - 3148 = 9044. With two marks the other corners follow from the known 3048 between
  // them, so the same four are expected.
  const Corners found{{{7928, 9044}, {11992, 9044}, {11992, 12092}, {7928, 12092}}};
  const struct {
    const char* brand;
    MarkPlacement placement;
    std::string question, answer;
    long error = 0;
  } cases[] = {
      {"madrel_tamber", MarkPlacement::Four, ":TB;SN1,1;!1:0,0;!2:3048,0;!3:0,4064;!4:3048,4064;:OZ;", four + "!OK;"},
      {"knk_orbit", MarkPlacement::Four, ":OZ;", four + "!NO;", DeviceError::MarksNotFound},
      {"madrel_test", MarkPlacement::Four, ":NB4;SN1,1;!1:0,0;!2:3048,0;!3:0,4064;!4:3048,4064;", four + "!OK;"},
      {"madrel_test", MarkPlacement::TwoAcross, ":NB2;SN1,1;!1:0,0;!2:0,4064;", "!1:100,200;!2:100,4264;!OK;"},
      {"madrel_test", MarkPlacement::TwoAcross, "!2:0,4064;", "!1:100,200;FA", DeviceError::MarksRefused},
  };
  for (const auto& one : cases) {
    Sheet sheet(one.brand);
    sheet.settings.GetRegMarks()->SetPlacement(one.placement);
    Machine machine(sheet, Script({{one.question, {one.answer}}}));
    // Starting succeeds in the failing cases too; a "!NO;" or "FA" shows when the marks are read.
    ASSERT_TRUE(sheet.Scan());
    const std::optional<Corners> told = sheet.device->ReadMarks(sheet.watcher);
    EXPECT_EQ(sheet.device->GetError(), one.error);
    if (one.error == 0) ExpectCorners(told, found, 0.01);
  }
}

TEST(Machines, SilhouettesAndGraphtecsAreAskedUntilTheyKnow) {
  // The Silhouettes answer one question with both their state and the result. In the second case a
  // "found" comes before the scan and must not decide it: the "missed" at the end does. In the
  // third, two misses are followed by a find. A Graphtec has a question for each, and a " 1" that
  // stays is a miss where " 2" is a find.
  const std::string status = "\x1B\x05", busy = "1" ZR_ETX, idle = "0" ZR_ETX, found = "    0" ZR_ETX,
                    missed = "    1" ZR_ETX;
  const struct {
    const char* brand;
    MarkScanOptions options;
    Machine::Mind mind;
    bool finds;
    const char* heard;
  } cases[] = {
      {"silhouette_curio",
       {},
       Script({{status, {busy, idle, found}}}),
       true,
       "!10,0|FJ|FN0|TB99|TB55,1|M1497,989|TB23,1524,2032|"},
      {"silhouette_curio",
       {.startsAtHead = true},
       Script({{status, {found, idle, busy, missed}}}),
       false,
       "TB55,1|TB23,"},
      {"silhouette_cameo",
       {.triesAgain = true},
       Script({{status, {idle, missed, idle, missed, idle, found}}}),
       true,
       "TB51,400|TB52,2|TB53,10|TB54,0,0|TB55,1|M1497,1089|TB23,1524,2032|"},
      {"silhouette_portrait",
       {.isByOrigin = true},
       Script({{status, {idle, busy, busy, busy, busy, idle}}}),
       false,
       "FN0|TB50,0|TB99|TB52,2|TB51,400|TB53,20|TB55,1|TB123,1524,2032,1297,789|TB99|"},
      {"graphtec",
       {},
       Script({{".C1:", {" 8" ZR_ETX, " 8" ZR_ETX, " 0" ZR_ETX}}, {".C11:", {" 1" ZR_ETX, " 2" ZR_ETX}}}),
       true,
       "TB51,247|TB52,2|TB53,12|TB54,0,0|TB55,1|TB124,762,1016|TB99|"},
      {"graphtec", {}, Script({{".C1:", {" 8" ZR_ETX, " 0" ZR_ETX}}, {".C11:", {" 1" ZR_ETX}}}), false, ".C11:"},
  };
  for (const auto& one : cases) {
    Sheet sheet(one.brand);
    sheet.device->SetMarkScanOptions(one.options);
    Machine machine(sheet, one.mind);
    EXPECT_EQ(sheet.Scan(), one.finds) << one.heard;
    std::string heard = machine.End();
    // Done after the machine has ended, as its script matches the raw bytes. The bar stands for
    // the \x03 that ends each command, so the table can be read.
    std::ranges::replace(heard, '\x03', '|');
    EXPECT_THAT(heard, HasSubstr(one.heard));
  }
}

TEST(Machines, ASagaIsGuidedOverASheetThatLiesTurned) {
  for (const DocumentMat::Orientation orientation : {DocumentMat::Vertical, DocumentMat::Horizontal}) {
    Sheet sheet("saga", 1, orientation);
    const Corners& expected = sheet.marks->expected;
    const CutFrame frame = sheet.cutter.MakeFrame(sheet.document.GetMat());
    // The mark at which the guiding starts, another corner of the page when the mat lies across.
    // The sensor's coordinates count from where this mark was expected.
    const Point first = expected[orientation == DocumentMat::Vertical ? BottomRight : TopRight];
    CZR_Matrix turn;
    // The sheet is turned about a point beside the first mark, so that this one is moved as well
    // and has to be searched for.
    turn.RotateAbout(2, first + Point{-300, 200});
    Corners turned = expected, onDevice;
    for (Point& at : turned) at = turn.TransformPoint(at);
    std::ranges::transform(turned, onDevice.begin(),
                           [&](Point at) { return frame.FlipToDevice(at) - frame.FlipToDevice(first); });
    Machine machine(sheet, SagaSensor(onDevice));
    ASSERT_TRUE(sheet.Scan());
    const std::optional<Corners> found = sheet.device->ReadMarks(sheet.watcher);
    // The sensor reports ink within 5 steps of a line's middle and in whole steps, so the corners
    // cannot be met exactly.
    ExpectCorners(found, turned, 3);

    const CutFrame corrected =
        sheet.cutter.MakeFrame(sheet.document.GetMat(), sheet.marks->CorrectPoint(found.value()).value());
    ASSERT_TRUE(corrected.perspective);
    // The same spot by two ways: from the page, at 96 to the inch, through the corrected frame,
    // and in steps of 1016, turned as the sheet was. Three steps are about 0.003 inch. If no
    // corners were found, value() above has thrown before this.
    EXPECT_LE(ZR_Distance(corrected.TransformToDevice(Point{3, 4} * 96), turn.TransformPoint(Point{3, 4} * 1016)), 3);
  }
}

// The same sheet, fed the same way: only the screen shows it turned.
TEST(Machines, APrintedSheetIsCutAlikeFromBothMats) {
  const auto cut = [](const CutterBrand& brand, std::size_t model, DocumentMat::Orientation orientation) {
    Workshop shop(brand, model);
    shop.document.SetMatSizeUnits({12000, 12000});
    Polyline letter = LetterF({2, 3});
    // On a mat of 12 by 12 a point x,y of the upright sheet is shown at y,12 - x when it lies
    // across: 2,3 becomes 3,10.
    for (Point& at : letter) at = orientation == DocumentMat::Vertical ? at : Point{at.y, 12 - at.x};
    shop.document.SetOrientation(orientation, false);
    shop.Add({letter}, PathEnd::Open);
    const std::optional<BuiltMarks> marks = shop.cutter.BuildMarks(shop.page);
    CutRequest request = shop.Request();
    request.file = CZR_Path().SetInTemporaryFolder("sheet.plt");
    request.marks = &marks.value();
    // The marks are taken as found just where they were expected, so the correction itself must
    // not move anything.
    request.correction = marks->CorrectPoint(marks->expected).value_or(RegMarkCorrection{});
    shop.Cut(request);
    return std::string(ZR_AsText(request.file->ReadWholeFile().value()));
  };
  // The jobs are compared by their whole numbers, in order. The letters between them are not
  // compared.
  const auto numbersOf = [digits = std::regex("-?[0-9]+")](const std::string& job) {
    std::vector<double> numbers;
    for (auto each = std::sregex_iterator(job.begin(), job.end(), digits); each != std::sregex_iterator(); ++each)
      numbers.push_back(std::stod(each->str()));
    return numbers;
  };
  std::set<const ModelTraits*> tried;
  for (const CZR_VyrnCutter* const offered : ZR_GetCatalogue(InstallerBundle::None)) {
    // A cutter of its own, so that trying the models does not change the one in the catalogue. The
    // loop ends when there is no model with that index.
    CZR_VyrnCutter cutter(offered->GetBrand());
    for (std::size_t model = 0; cutter.SetModelIndex(model); ++model) {
      if (!cutter.GetSettings().GetRegMarks() || !ZR_CreateDevice(cutter)) continue;
      // Models that share one set of traits are tried once.
      if (!tried.emplace(&cutter.GetTraits()).second) continue;
      SCOPED_TRACE(cutter.GetCompanyName() + " " + cutter.GetModelName());
      const std::string tall = cut(cutter.GetBrand(), model, DocumentMat::Vertical),
                        wide = cut(cutter.GetBrand(), model, DocumentMat::Horizontal);
      // A different count of numbers fails as well; the 2 steps allow for rounding in another
      // direction.
      EXPECT_TRUE(
          std::ranges::equal(numbersOf(tall), numbersOf(wide), [](double a, double b) { return std::abs(a - b) <= 2; }))
          << tall.substr(0, 260) << "\n"
          << wide.substr(0, 260);
    }
  }
}

TEST(Machines, OneThatIsSilentOrBabblesIsGivenUpAndCancelEndsTheWait) {
  struct Rude : RecordingTransport {
    // Hands each read to the test and ignores the time it may take, so silence comes back at once
    // and the loops run without waiting.
    Rude(Wire& wire, std::function<std::size_t(std::span<char>)> its) : RecordingTransport(wire), read(its) {}
    std::optional<std::size_t> Read(std::span<char> into, std::chrono::milliseconds) override { return read(into); }
    std::function<std::size_t(std::span<char>)> read;
  };
  enum Manner { Silent, Babbles, Cancelled };
  for (const auto& [brand, model] : {std::pair("eclips", 0ul),
                                     {"pazzles", 0ul},
                                     {"knk_force", 0ul},
                                     {"madrel_tamber", 0ul},
                                     {"silhouette_cameo", 0ul},
                                     {"graphtec", 0ul},
                                     {"saga", 1ul}}) {
    for (const Manner manner : {Silent, Babbles, Cancelled}) {
      SCOPED_TRACE(std::string(brand) + " " + std::to_string(manner));
      Sheet sheet(brand, model);
      long reads = 0;
      const auto read = [&](std::span<char> into) {
        // Cancels in the midst of the wait, after two reads without an answer.
        if (++reads == 3 && manner == Cancelled) sheet.watcher.isCancelled = true;
        std::ranges::fill(into, '`');
        return manner == Babbles ? into.size() : 0;
      };
      sheet.device->SetOpener([&] { return OpenedPort{std::make_unique<Rude>(sheet.wire, read), "it"}; });
      // The devices that can pause wait for answers while they cut, the others while they look for
      // marks, so each kind is tried where it would hang.
      const bool scans = !dynamic_cast<PausingDevice*>(sheet.device.get());
      EXPECT_FALSE(scans ? sheet.Scan() && sheet.device->ReadMarks(sheet.watcher)
                         : sheet.device->CutJob(sheet.Request(), sheet.watcher));
      EXPECT_NE(sheet.device->GetError(), DeviceError::None);
      EXPECT_EQ(sheet.device->GetError() == DeviceError::Cancelled, manner == Cancelled);
      // Silence is ended by the clock, and as these reads return at once there may be very many.
      // Babble and a cancel have to end it within few reads.
      EXPECT_LT(reads, manner == Silent ? 1000000 : 600);
    }
  }
}
