// Where each value of the cut window lives, and of the engrave window. All are changed for one job; then the window is
// looked at in the same project, there for another cutter, in a new project, after a restart, and in the saved project
// on a computer that has never cut.
#include <gmock/gmock.h>

#include <map>

#include "app/VyrnWorkspaceDialog.h"
#include "core/MessageBox.h"
#include "core/files/VyrnAppFolders.h"
#include "core/platform/Platform.h"
#include "cutting/dialogs/CutSession.h"
#include "cutting/models/VyrnCutterList.h"
#include "cutting/transports/Ports.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/UndoManager.h"
#include "tests/every/Program.h"

namespace {

using Values = std::map<std::string, std::string>;  // by the controls' codes

// Material: the project's, and what the next new one begins with, since it is still in the cutter. Action: the
// project's on each cutter, but a new one draws, then cuts.
enum class Home { Job, Project, Material, Action, Cutter };

constexpr std::string_view kConnection[] = {"mCtr", "mMod", "mCnT", "mPrt", "ePrt"};  // at once, and for good

// As many copies as fit; and a new project begins with the first tool.
constexpr std::string_view kFollowing[] = {"eCol", "eRow", "mTol"};

// A laser's presets would change all others; its mat is no value of a cut.
constexpr std::string_view kOfLasersAlone[] = {"mPrs", "ePax", "ePay", "uHlp"};

Home HomeOfLasers(std::string_view code) {
  static const std::map<std::string_view, Home> kHomes = {
      {"mPos", Home::Project}, {"cCen", Home::Project}, {"cStr", Home::Project}, {"eStx", Home::Project},
      {"eSty", Home::Project}, {"cRot", Home::Project}, {"eRof", Home::Project}, {"eDia", Home::Project},
      {"cMir", Home::Project}, {"cSee", Home::Project}, {"cSel", Home::Job},     {"cImm", Home::Cutter}};
  const auto found = kHomes.find(code);
  return found == kHomes.end() ? Home::Material : found->second;
}

Home HomeOf(std::string_view code) {
  static const std::map<std::string_view, Home> kHomes = {
      {"cMrh", Home::Project},  {"cMrv", Home::Project},  {"cTil", Home::Project},  {"mCtC", Home::Project},
      {"mCtU", Home::Project},  {"cLps", Home::Project},  {"mLlv", Home::Project},  {"mLlo", Home::Project},
      {"mCmd", Home::Material}, {"mTol", Home::Material}, {"mClt", Home::Action},   {"mAut", Home::Material},
      {"mMat", Home::Material}, {"slPr", Home::Material}, {"slSp", Home::Material}, {"slUp", Home::Material},
      {"mMul", Home::Material}, {"mQul", Home::Material}, {"mPd1", Home::Material}, {"mPd2", Home::Material},
      {"mLfs", Home::Material}, {"mPls", Home::Material}, {"mSpd", Home::Material}, {"mSpu", Home::Material},
      {"sPrs", Home::Material}, {"sSpd", Home::Material}, {"sUpd", Home::Material}, {"cPpx", Home::Material},
      {"cCar", Home::Cutter},   {"cFSp", Home::Cutter},   {"mHol", Home::Cutter},   {"eBof", Home::Cutter},
      {"eOvr", Home::Cutter},   {"mBof", Home::Cutter},   {"mOvr", Home::Cutter},   {"mAft", Home::Cutter},
      {"eAft", Home::Cutter},   {"mVer", Home::Cutter},   {"mPap", Home::Cutter},   {"mCdm", Home::Cutter},
      {"mMod", Home::Cutter},   {"mCnT", Home::Cutter},   {"mPrt", Home::Cutter},   {"cSee", Home::Project},
      {"cPrn", Home::Project},  {"cEdg", Home::Project},  {"cCop", Home::Project},  {"cMch", Home::Project},
      {"cFit", Home::Project},  {"eMtw", Home::Project},  {"eMth", Home::Project},  {"eCol", Home::Project},
      {"eRow", Home::Project},  {"eHsp", Home::Project},  {"eVsp", Home::Project}};
  const auto found = kHomes.find(code);
  return found == kHomes.end() ? Home::Job : found->second;
}

class Homes : public testing::TestWithParam<std::pair<const char*, const char*>> {
 protected:
  Homes() {
    program.CloseAll();
    Use(GetParam());
    GoToAnotherComputer();
    for (auto& [dialog, run] : ZR_CutDialogs()) {
      run = [this, real = run, isCut = dialog == CutDialog::Cut || dialog == CutDialog::Engrave](CutSession& session) {
        session.GetDevice()->SetOpener([this] { return ZR_OpenPlotFile(sent); });
        return isCut ? real(session) : "bCut"_code;
      };
    }
  }
  ~Homes() override {
    ZR_CutDialogs() = m_dialogs;
    ZR_Platform().messageBox = m_messageBox;
    GoToAnotherComputer();
    ZR_UserCutters().Clear();
  }

  using Cutter = std::pair<const char*, const char*>;

  void Use(const Cutter& cutter) {
    program.Run("cutter \"" + std::string(cutter.first) + "\" \"" + cutter.second + "\"");
  }
  // What the window has for that one.
  Values LookAt(const Cutter& cutter) {
    Use(cutter);
    const Values values = Look();
    Use(GetParam());
    return values;
  }

  // The cutter's files are read anew.
  void Restart() {
    CZR_VyrnCutter& cutter = *ZR_UserCutters().GetCurrent();
    const CutterBrand& brand = cutter.GetBrand();
    std::destroy_at(&cutter);
    std::construct_at(&cutter, brand);
    cutter.SelectModelByName(GetParam().second);
  }
  void GoToAnotherComputer() {
    for (const AppFolder folder : {AppFolder::Prefs, AppFolder::Presets}) GetAppFolders()[folder].EmptyFolder(true);
    Restart();
  }

  void DrawTwoColors(CutDrawType second = CutDrawType::Cut) {
    program.Run("command new\ntool 21\npress 1 1\ndrag 2 2\nrelease 2 2\npress 3 1\ndrag 4 2\nrelease 4 2");
    program.GetWindow().GetCurrentPage()->GetRoot().GetChild(0)->SetFillColor(CZR_Color(255, 0, 0));
    program.GetWindow().GetCurrentPage()->GetRoot().GetChild(1)->SetCutDrawType(second);
  }
  // What the cut window shows after those steps in it, before the answer.
  Values Cut(const std::string& steps, const std::string& answer) {
    const CZR_String printed = program.Run(steps + "values\nanswer " + answer + "\ncommand mCut");
    Values values;
    for (const CZR_String& line : printed.Split("\n"))
      if (line.size() > 4 && line[4] == ' ') values[line.substr(0, 4)] = line.substr(5);
    return values;
  }
  Values Look() { return Cut("", "not!"); }
  std::string Send() {
    sent.DeleteFile();
    Cut("", "bCut");
    const std::optional<Bytes> bytes = sent.ReadWholeFile();
    return bytes ? std::string(ZR_AsText(*bytes)) : "";
  }

  bool IsLeftAlone(std::string_view code) const {
    return std::ranges::count(kConnection, code) > 0 || std::ranges::count(kFollowing, code) > 0 ||
           (isLaser && std::ranges::count(kOfLasersAlone, code) > 0);
  }

  Program& program = Program::Get();
  const bool isLaser = std::string_view(GetParam().first) == "kovengraver";
  const Cutter other =
      isLaser
          ? Cutter("kovengraver", std::string_view(GetParam().second) == "Varden LS" ? "PaskelLS 40HHS" : "Varden LS")
          : Cutter("Liyu", "TC");
  const CZR_Path sent = CZR_Path().SetInTemporaryFolder("sent.plt");

 private:
  std::remove_reference_t<decltype(ZR_CutDialogs())> m_dialogs = ZR_CutDialogs();
  decltype(Platform::messageBox) m_messageBox =
      std::exchange(ZR_Platform().messageBox, [](const CZR_MessageBox&) { return "ok  "_code; });
};

}  // namespace

TEST_P(Homes, OfEveryValueIsTheSameInEveryCutter) {
  const CutDrawType second = isLaser ? CutDrawType::Cut : CutDrawType::Draw;  // which the action speaks of
  DrawTwoColors(second);
  const Values before = Look(), ofOther = LookAt(other);
  // A pen would bring values of its own, which a new project does not begin with.
  std::string changes = isLaser ? "" : "change mMat\nset mClt \"Cut through\"\n";
  for (const auto& [code, value] : before) {
    const bool isDone = !isLaser && (code == "mMat" || code == "mHol" || code == "mClt");
    if (!IsLeftAlone(code) && !isDone) changes += "change \"" + code + "\"\n";
  }
  Look();
  const Values chosen = Cut(changes, "bCut\nanswer \"ok  \"");  // whatever is asked before it
  program.Run("save ~/homes.vyrp5");

  struct Place {
    const char* name;
    Values found;
    std::vector<Home> kept;
    const Values* usual;  // where it is not kept
  };
  std::vector<Place> places{
      {"the same project", Look(), {Home::Project, Home::Material, Home::Action, Home::Cutter}, &before}};
  places.push_back({"another cutter", LookAt(other), {Home::Project}, &ofOther});
  DrawTwoColors(second);
  places.push_back({"a new project", Look(), {Home::Material, Home::Cutter}, &before});
  Restart();
  places.push_back({"after a restart", Look(), {Home::Material, Home::Cutter}, &before});
  program.CloseAll();
  GoToAnotherComputer();
  program.Run("open ~/homes.vyrp5");
  places.push_back({"elsewhere", Look(), {Home::Project, Home::Material, Home::Action}, &before});

  std::size_t changed = 0;
  for (const auto& [code, value] : before) {
    const auto now = chosen.find(code);
    if (now == chosen.end() || now->second == value || IsLeftAlone(code)) continue;
    ++changed;
    for (const Place& place : places) {
      const auto found = place.found.find(code), usual = place.usual->find(code);
      if (found == place.found.end() || usual == place.usual->end()) continue;
      const bool isKept = std::ranges::count(place.kept, isLaser ? HomeOfLasers(code) : HomeOf(code)) > 0;
      EXPECT_EQ(found->second, isKept ? now->second : usual->second) << code << " in " << place.name;
    }
  }
  EXPECT_GT(changed, 10u);
}

TEST_P(Homes, ASavedProjectIsCutAlikeOnEachDay) {
  DrawTwoColors();
  Look();
  Cut("change cMrh\nchange cMir\nchange mMul\nchange slPr\nchange slPw\n", "bCut");
  program.Run("save ~/homes.vyrp5");
  const auto openAndCut = [this] {
    program.CloseAll();
    program.Run("open ~/homes.vyrp5");
    const std::string bytes = Send();
    EXPECT_FALSE(program.GetWindow().GetDocument()->GetUndoManager().HasUnsavedChanges());
    return bytes;
  };
  const std::string monday = openAndCut();
  DrawTwoColors();
  Cut("change mMul\nchange slPr\nchange slSp\nchange slPw\nchange mCmd\n", "bCut");
  Restart();
  EXPECT_EQ(openAndCut(), monday);
  GoToAnotherComputer();
  EXPECT_EQ(openAndCut(), monday);
}

TEST_P(Homes, TilesMadeAfterACutAreCut) {
  if (isLaser) return;  // it has none
  DrawTwoColors();
  Cut("", "bCut");
  program.Run("click bWnv\nkeys uPrv Space\nanswer ok\ncommand mOTl");
  EXPECT_EQ(Look()["cTil"], "1");
  Cut("change cTil\n", "bCut");
  EXPECT_EQ(Look()["cTil"], "0");
}

TEST_P(Homes, TilesMadeForACutGoWithItsCancel) {
  DrawTwoColors();
  const Values before = Look();
  if (!before.contains("cTil")) return;
  const std::string edit = "change cTil\nclick bEdt\n", split = "\nclick bWnv\nkeys uPrv Space\nanswer ok";
  const auto count = [this] { return program.GetWindow().GetCurrentPage()->tiling.tiles.size(); };
  Cut(edit, "not!" + split);
  EXPECT_EQ(Look(), before);
  EXPECT_EQ(count(), 0u);
  Cut(edit, "bCut" + split);
  EXPECT_EQ(count(), 2u);
}

TEST_P(Homes, APresetThatHasChangedIsTakenAndForLasersOfferedToOldProjects) {
  DrawTwoColors();
  Values before = Look();
  const std::string force = isLaser ? "slPw" : "slPr";
  if (!before.contains(force)) return;
  const std::string sendForce = before["cFSp"] == "0" ? "change cFSp\n" : "";
  const std::string add = "\nclick bAdd\n", name = "\nset eNam Felt\nanswer ok";
  const std::string old = Cut(sendForce + "keys " + force + " Home" + add, "bCut" + name)[force];
  program.Run("save ~/homes.vyrp5");
  const std::string changed = Cut("keys " + force + " End" + add, "not!" + name)[force];
  ASSERT_NE(changed, old);
  DrawTwoColors();
  EXPECT_EQ(Look()[force], changed);
  program.CloseAll();
  program.Run("open ~/homes.vyrp5");
  EXPECT_EQ(Look()[force], isLaser ? old : changed);
  if (isLaser) {
    EXPECT_EQ(Cut("click bTwo\n", "not!")[force], changed);
    EXPECT_EQ(Cut("click bTwo\nclick bTwo\n", "not!")[force], old);
  }
  for (const bool hasPreset : {true, false}) {
    if (!hasPreset) GoToAnotherComputer();
    Send();
    EXPECT_FALSE(program.GetWindow().GetDocument()->GetUndoManager().HasUnsavedChanges()) << hasPreset;
  }
}

// Only the pen, which is not shown, has other values.
TEST_P(Homes, EachToolIsComparedWithTheLastJob) {
  if (ZR_UserCutters().GetCurrent()->GetSettings().GetToolCount() < 2) return;
  const std::string changePen = "change mTol\nchange slSp\nchange mTol\n";
  DrawTwoColors();
  CZR_VyrnObject& drawn = *program.GetWindow().GetCurrentPage()->GetRoot().GetChild(1);
  drawn.SetTool(1);
  drawn.SetCutDrawType(CutDrawType::Draw);
  Cut(changePen, "bCut");
  program.Run("save ~/homes.vyrp5");
  const std::string ours = Send();
  DrawTwoColors();
  Cut(changePen, "bCut");
  program.CloseAll();
  program.Run("open ~/homes.vyrp5");
  Cut("click bTwo\n", "bCut");
  EXPECT_NE(Send(), ours);
}

INSTANTIATE_TEST_SUITE_P(Cutters, Homes,
                         testing::Values(std::pair("Silhouette CAMEO 3", "CAMEO 3"), std::pair("KNK Force", "Force"),
                                         std::pair("Roland", "GR2"), std::pair("Madrel", "C12/24/48"),
                                         std::pair("Plotter Generic", "HPGL"), std::pair("kovengraver", "Varden LS"),
                                         std::pair("kovengraver", "PaskelLS 40HHS")));
