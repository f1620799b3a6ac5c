// What the makers' own devices send. ZR_GOLDEN=write renews the files: read them before they are committed.
#include "tests/cutting/devices/Workshop.h"

namespace {

class Interview : public Workshop {
 public:
  using Workshop::Workshop;

  // A line for each thing that it is asked to do, where nobody answers.
  std::string Run() {
    wire.medium = Medium::Spool;
    settings.useSoftwareSpeed = true;
    settings.cutMode = CutMode::Origin;
    settings.laserOffset = {30, 20};
    jobs.pages = 2;
    settings.GetTool(0).overcut = 0;
    Add({{{1, 1}, {1.5, 1}, {1.5, 1.25}}}, PathEnd::Open);
    CZR_VyrnObject& drawn = Add({{{0.5, 1}, {0.5, 1.25}}}, PathEnd::Open);
    drawn.SetCutDrawType(CutDrawType::Draw);
    drawn.SetTool(settings.GetToolCount() - 1);
    CutWithEachTool();
    settings.GetTool(0).bladeOffset = 0;
    CutInOtherWays();
    DriveByHand();
    return m_told;
  }

 private:
  void Note(const char* what) {
    m_told += ZR_FormatText("%s: [", what);
    for (const unsigned char byte : std::exchange(wire.bytes, {})) {
      m_told += byte == 3                  ? "|"
                : byte < ' ' || byte > '~' ? std::string(ZR_FormatText("<%02X>", unsigned(byte)))
                                           : std::string(1, char(byte));
    }
    m_told += "]\n";
  }

  void CutWithEachTool() {
    jobs.plan.copies = {.isOn = true, .columns = 2, .spacing = {0.1, 0.1}};
    if (settings.GetToolCount() == 1) {
      settings.SetToolKind(0, ToolKind::Draw);
      Cut(), Note("draw");
      settings.SetToolKind(0, ToolKind::Cut);
    }
    Cut(), Note("cut");
    jobs.plan.copies.reset();
  }

  void CutInOtherWays() {
    if (const std::optional<BuiltMarks> marks = cutter.BuildMarks(page)) {
      CutRequest request = Request();
      request.marks = &*marks;
      Cut(request), Note("print and cut");
    }
    CutRequest shown = Request();
    shown.onlyShows = true;
    Cut(shown), Note("outlines");
    settings.afterCut = AfterCut::Advance;
    page.GetRoot().GetChild(0)->SetCutDrawType(CutDrawType::FlexCut);
    Cut(), Note("perforate and advance");
    device->TestConnection(watcher), Note("connection");
    device->TestCut(watcher), Note("test cut");
  }

  void DriveByHand() {
    EXPECT_TRUE(device->Connect(&document));
    device->MovePointerTo({1000, 2000}), Note("pointer");
    for (const JogDirection direction : {JogDirection::Up, JogDirection::Left}) {
      device->BeginContinuousMove(direction, JogStep::Fast) ? device->EndContinuousMove()
                                                            : device->Jog(direction, JogStep::Fast);
    }
    device->SendSensorOffset({40, 80}), device->MoveTo({500, 500}), Note("jogs");
    device->DrawCrosshair(), device->BeginJob(), device->EndJob(HeadAtEnd::Home);
    EXPECT_TRUE(device->Close());
    Note("crosshair and end");
  }

  std::string m_told;
};

}  // namespace

TEST(Makers, EachSaysWhatItsGoldenFileHas) {
  const struct {
    const char *name, *brand;
    std::size_t model = 0;
    std::optional<CommandLanguage> language{};
  } cases[] = {
      {"graphtec-gpgl", "graphtec", 5},
      {"graphtec-hpgl", "graphtec", 5, CommandLanguage::Hpgl},
      {"graphtec-plain", "graphtec", 0, CommandLanguage::Custom},
      {"roland", "vinylexpress", 4},
      {"roland-stika", "Roland", 8},
      {"summa-hpgl", "summa"},
      {"summa-dmpl", "summa", 1},
      {"saga", "saga"},
      {"madrel-pro", "madrel", 1},
      {"knk-xl", "knk", 3},
      {"knk-zing", "knk", 4},
      {"knk-force", "knk_force"},
      {"madrel-pr", "madrel_test"},
      {"madrel-pr2", "madrel_test", 1},
      {"amcoza-auto", "amcoza", 18},
      {"amcoza-flatcut", "amcoza", 21},
      {"vicsign", "vicsign"},
      {"eclips", "eclips"},
      {"koala", "madrel_tamber"},
      {"pazzles", "pazzles"},
      {"pazzles-mighty", "pazzlesmighty"},
      {"silhouette-curio", "silhouette_curio"},
      {"silhouette-cameo", "silhouette_cameo"},
      {"silhouette-portrait", "silhouette_portrait"},
      {"trelwick-larken", "trelwick", 1},
      {"trelwick-tc", "trelwick", 3},
      {"rabbit", "Rabbit"},
  };
  for (const auto& one : cases) {
    Interview interview(BrandNamed(one.brand), one.model);
    interview.settings.language = one.language.value_or(interview.settings.language);
    const std::string told = interview.Run();
    const CZR_Path file(ZR_FIXTURES "/" + std::string(one.name) + ".txt");
    if (std::getenv("ZR_GOLDEN")) file.WriteWholeFile(told);
    EXPECT_EQ(told, ZR_AsText(file.ReadWholeFile().value_or(Bytes()))) << one.name;
  }
}

TEST(Makers, NoPagesAreNoReasonToCutNothing) {
  Workshop shop(BrandNamed("madrel_test"), 1);
  shop.jobs.pages = 0;
  shop.Add({Square(1, 1, 1)});
  EXPECT_THAT(shop.Cut(), testing::HasSubstr("D"));
}
