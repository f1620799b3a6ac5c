#include "app/start/StartSequence.h"

#include <malloc.h>
#include <spdlog/spdlog.h>

#include "app/documents/VyrnRecentFiles.h"
#include "app/start/Edition.h"
#include "app/start/Languages.h"
#include "app/start/Markers.h"
#include "app/start/SettingsAtQuit.h"
#include "core/MessageBox.h"
#include "core/files/VyrnAppFolders.h"
#include "core/platform/Platform.h"
#include "core/resources/Resources.h"
#include "core/settings/VyrnAppSettings.h"
#include "cutting/dialogs/CutTools.h"
#include "cutting/dialogs/cut/PortControls.h"
#include "cutting/models/VyrnCutterList.h"
#include "cutting/models/VyrnPenManager.h"
#include "cutting/transports/Ports.h"
#include "document/DocumentHooks.h"
#include "document/VyrnPage.h"
#include "document/undo/UndoFolder.h"
#include "engrave/dialogs/VyrnEngraveSettingsDialog.h"
#include "formats/dialogs/CraftDialogs.h"
#include "output/VyrnOutputPrep.h"
#include "pathops/Offset.h"
#include "pathops/PlainShapes.h"
#include "print/PageMarks.h"
#include "printcut/dialogs/PrintCutCommands.h"
#include "project/FileFormats.h"
#include "project/ProjectFile.h"
#include "project/ProjectPageCodec.h"
#include "raster/dialogs/ExportOptionsDialogs.h"
#include "text/SelectionText.h"
#include "text/TextItems.h"
#include "text/TextSplit.h"
#include "text/VyrnFontList.h"
#include "workspace/LargeWork.h"
#include "workspace/VyrnCustomMat.h"

namespace Text {
constexpr TextId kLoadingFonts{1063};
constexpr TextId kNoTemporaryFolder{10510};
constexpr TextId kNoNetworkService{21008};
}  // namespace Text

namespace {

// Straight and vertical texts break into texts of a letter each, which are selected; curved ones into shapes.
bool UngroupText(CZR_VyrnObject& object) {
  const CZR_VyrnObjectGroupText& text = *ZR_AsTextObject(&object);
  if (text.GetTextKind() != TextKind::Straight && text.GetTextKind() != TextKind::Vertical) {
    ZR_ConvertToPaths(std::array{&object}, ObjectKind::Folder);
    return false;
  }
  const CZR_VyrnObject* const folder = ZR_SplitText(object, TextPieces::Letters);
  CZR_VyrnSelection& selection = object.GetPage()->GetSelection();
  if (!folder) {
    selection.Add(object);
    return false;
  }
  for (const ObjectPtr& piece : folder->GetChildren()) selection.Add(*piece);
  return true;
}

// Has malloc return large blocks to the system. By default, it keeps blocks of up to 32 MB once such a block was freed:
// after large work, hundreds of megabytes. Smaller ones are worth keeping, since fresh memory takes time.
void ReturnLargeBlocks() {
  mallopt(M_MMAP_THRESHOLD, 8 << 20);
  mallopt(M_TRIM_THRESHOLD, 32 << 20);
}

CZR_Path GetProgramFolder() { return CZR_Path().SetInApplicationSupport("Brenvik"); }
CZR_Path GetSetupFile(const char* name, const CZR_Path& folder) {
  return CZR_Path().SetInFolder(name, CZR_Path().SetInFolder("Setup", folder));
}

void PrepareTemporaryFolder() {
  if (!ZR_InitTemporaryFolder())
    ZR_MessageBoxById(Text::kNoTemporaryFolder, CZR_Path().SetInTemporaryFolder("").GetPath());
}

void PrepareFolders() {
  const CZR_Path folder = GetProgramFolder();
  bool all = folder.CreateFolder() && CZR_Path().SetInFolder("Import", folder).CreateFolder();
  all = GetAppFolders().CreateFolders() && all;
  if (!all) spdlog::warn("Not all folders can be made in {}", GetAppFolders()[AppFolder::User].GetPath());
}

void ChooseLanguage() {
  CZR_VyrnAppSettings& settings = ZR_AppSettings();
  settings.ReadSetupLanguageFile(GetSetupFile("Setup_Lang.xml", GetProgramFolder()));
  if (!SelectLanguageBundle(settings.lang_code)) spdlog::warn("No texts for the language {}", settings.lang_code);
}

void CheckTexts() {
  CZR_String files;
  for (const CZR_Path& file : ZR_FindDamagedTexts()) files += "\n" + file.GetPath();
  if (files.empty()) return;
  // This message is not taken from the numbered texts: they are what is missing.
  CZR_MessageBox{.flags = ZR_MB_OK | ZR_MB_ICONERROR,
                 .title = "Zandrel",
                 .text = "Texts of the program are missing or damaged, so numbers stand in their place:" + files}
      .Show();
}

CutterFrame GetCutterFrame() {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  return cutter ? cutter->Describe() : CutterFrame{};
}

// Gives the documents' folder what it may not include: the user's cutter, the pens, the recent files.
void FillDocumentHooks() {
  ZR_DocumentHooks().cutter = GetCutterFrame;
  ZR_CutsFoldsAsDashes() = [] {
    const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
    return !cutter || !cutter->GetSettings().CanScore();
  };
  ZR_Platform().forgetRecentProjects = [] { ZR_RecentFiles().Clear(); };
  ZR_DocumentHooks().closestPen = [](const CZR_Color& color) { return ZR_PenManager().FindNearestPen(color); };
  ZR_DocumentHooks().findPen = [](const CZR_VyrnPen& pen) {
    return ZR_PenManager().FindPen(pen.color, pen.name, pen.setName);
  };
  ZR_DocumentHooks().codec = ZR_MakePageCodec;
  ZR_DocumentHooks().shadow = ZR_BuildShadow;
  ZR_DocumentHooks().textItem = ZR_MakeTextItem;
  ZR_DocumentHooks().ungroupText = UngroupText;
  ZR_TextEditRunner() = ZR_RunEdit;
  ZR_DocumentHooks().saveProject = [](const CZR_VyrnDocument& document, const CZR_Path& path) {
    return bool(CZR_VyrnVyrpWriter().Write(path, document, WriteFlags::Recovered));
  };
}

void FillCatalogue() {
  ZR_PortQuestion() = ZR_AskWhichPort;
  AddInstallerBundleCutters(ZR_CutterCatalogue());
  ZR_AppSettings().AddSection(ZR_UserCutters());
  ZR_AppSettings().AddSection(ZR_CustomMats());
}

void ReadInstallerCutter() {
  const CZR_Path& shared = GetAppFolders()[AppFolder::Shared];
  ZR_UserCutters().ReadInitCutterXml(GetSetupFile("Init_Cutter.xml", shared));
  GetSetupFile("Init_Kov.xml", shared).DeleteFile();  // earlier installers left it
}

void ReadConfiguration() {
  CZR_VyrnWebAdFlags flags;
  ZR_ReadConfigFile(flags, CZR_Path().SetInFolder("VyrnConfig.dat", GetAppFolders()[AppFolder::Edition]));
}

constexpr StartStep kBefore[] = {
    {"Memory", {}, ReturnLargeBlocks},
    {"Temporary folder", {}, PrepareTemporaryFolder},
    {"Folders", {}, PrepareFolders},
    {"Installer", {}, [] { ZR_ReadInstallerXml(CZR_Path().SetInApplicationFolder("Installer.xml")); }},
    {"Language", {}, ChooseLanguage},
    {"Texts", {}, CheckTexts},
    {"Log marker", {}, ZR_CheckLogMarker},
    {"Documents", {}, FillDocumentHooks},
    {"Formats", {}, ZR_AddFileFormats},
    {"Export options", {}, ZR_AddExportQuestions},
    {"Options of other programs' formats", {}, ZR_AddCraftQuestions},
    {"Engraving", {}, CZR_VyrnEngraveSettingsDialog::Register},
    {"Cutters", {}, FillCatalogue},
    {"Cutters' windows", {}, ZR_AddCutToolDialogs},
    {"Registration marks", {}, ZR_OfferMarksToFiles},
    {"Print and cut", {}, ZR_AddPrintCutDialogs},
    {"Settings", {}, [] { ZR_AppSettings().Load(); }},
    {"Reset marker", {}, ZR_CheckResetMarker},
    {"Edition", {}, [] { ZR_ApplyEdition(ZR_GetInstallerSetup(), ZR_AppSettings()); }},
    {"Installer's cutter", {}, ReadInstallerCutter},
    {"Configuration", {}, ReadConfiguration},
    {"Saved settings", {}, ZR_ApplySavedSettings},
};

void LoadFonts() {
  ZR_FontList().Load({GetAppFolders()[AppFolder::FontDownloads], GetAppFolders()[AppFolder::MyFonts]});
  if (const CZR_VyrnFontRef* const font = ZR_FontList().GetDefaultFont()) ZR_NextTextStyle().SetFont(*font);
  spdlog::info("Font total: {}", ZR_FontList().GetList().size());
}

void RefuseNetworkService() {
  if (std::exchange(ZR_AppSettings().autostart_server, false)) ZR_MessageBoxById(Text::kNoNetworkService);
}

constexpr StartStep kAfter[] = {
    {"Network service", {}, RefuseNetworkService},
    {"Fonts", Text::kLoadingFonts, LoadFonts},
    {"Folders of ended runs", {}, [] { GetAppFolders().DeleteStaleAssetFolders(ZR_HasLeftDocuments); }},
};

}  // namespace

std::span<const StartStep> ZR_StepsBeforeWindow() { return kBefore; }
std::span<const StartStep> ZR_StepsAfterWindow() { return kAfter; }

void ZR_RunSteps(std::span<const StartStep> steps, const std::function<void(TextId status)>& tell) {
  for (const StartStep& step : steps) {
    spdlog::info("{}", step.log);
    ZR_LogStartStep(step.log);
    tell(step.status);
    step.run();
  }
}
