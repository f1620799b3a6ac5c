// Pages, and the mat they lie on.
#include "app/VyrnWorkspaceDialog.h"
#include "app/commands/CommandTable.h"
#include "app/dialogs/VyrnCustomSizeDialogs.h"
#include "app/dialogs/VyrnPageDialog.h"
#include "app/documents/NewProject.h"
#include "app/documents/Pages.h"
#include "core/MessageBox.h"
#include "core/settings/groups/MatSettings.h"
#include "core/text/SharedTexts.h"
#include "document/FeedSide.h"
#include "document/VyrnPage.h"
#include "workspace/DisplayUnit.h"
#include "workspace/Edits.h"
#include "workspace/MatSizes.h"
#include "workspace/Needs.h"
#include "workspace/VyrnCustomMat.h"

namespace Text {
constexpr TextId kNewPageItem{1129};
constexpr TextId kDeletePageItem{1130};
constexpr TextId kMatOrientation{1318};
constexpr TextId kMatSize{4523}, kMaterialSize{4524};
constexpr TextId kAskTurnObjects{1319};
constexpr TextId kAskDeletePage{3150};
constexpr TextId kDeletePageTitle{3151};
}  // namespace Text

namespace {

using Workspace = CZR_VyrnWorkspaceUI;

std::vector<CZR_String> PageNames(Workspace& workspace) {
  std::vector<CZR_String> names;
  if (const CZR_VyrnDocument* const document = workspace.GetDocument()) {
    for (const auto& page : document->GetPages()) names.push_back(page->GetName());
  }
  names.resize(std::min<std::size_t>(names.size(), 100));  // the next codes are the cutters'
  return names;
}

void SelectPage(Workspace& workspace, long index) {
  CZR_VyrnDocument& document = *workspace.GetDocument();
  document.SetCurrentPage(document.GetPage(std::size_t(index)));
}

bool IsCurrentPage(Workspace& workspace, long index) {
  return workspace.GetDocument()->GetPage(std::size_t(index)) == workspace.GetCurrentPage();
}

void DeletePage(Workspace& workspace, long) {
  CZR_MessageBox box{.flags = ZR_MB_YESNO | ZR_MB_ICONWARNING, .title = CZR_String(Text::kDeletePageTitle)};
  box.text = ZR_FormatText(CZR_String(Text::kAskDeletePage), workspace.GetCurrentPage()->GetName());
  if (box.Show() == Answer::kOk) ZR_DeletePage(*workspace.GetDocument());
}

template <auto kChange, auto kName, class Arg>
void ChangeMat(Workspace& workspace, Arg arg) {
  CZR_VyrnDocument& document = *workspace.GetDocument();
  const MatSize before = document.GetMat().GetMatSizeUnits();
  ZR_EditMat(document, CZR_String(kName), [arg](CZR_VyrnDocument& edited) { kChange(edited, arg); });
  if (document.GetMat().GetMatSizeUnits() != before) ZR_MainWindow(workspace).FitMat();
}

// The same size again changes nothing: a new mat also gets a new material size.
void SetMatSize(CZR_VyrnDocument& document, MatSize size) {
  if (size != document.GetMat().GetMatSizeUnits()) document.SetMatSizeUnits(size);
}

// The material is no larger than the mat.
void SetMaterialSize(CZR_VyrnDocument& document, MatSize wanted) {
  const MatSize mat = document.GetMat().GetMatSizeUnits();
  document.SetMaterialSizeUnits({std::min(wanted.width, mat.width), std::min(wanted.height, mat.height)});
}

void AskForMat(Workspace& workspace, long) {
  const MatSize old = workspace.GetDocument()->GetMat().GetMatSizeUnits();
  if (const auto size = ZR_AskForMatSize(old, ZR_GetDisplayUnit(workspace)))
    ChangeMat<SetMatSize, Text::kMatSize>(workspace, *size);
  ZR_StoreSettings();                                 // if it fails, the end of the program tries again
  workspace.Changed(Change::Settings | Change::Mat);  // the menu lists sizes that the user has named
}

void AskForMaterial(Workspace& workspace, long) {
  const MatSize old = workspace.GetDocument()->GetMat().GetMaterialSizeUnits();
  if (const auto size = ZR_AskForMaterialSize(old, ZR_GetDisplayUnit(workspace)))
    ChangeMat<SetMaterialSize, Text::kMaterialSize>(workspace, *size);
}

// The sizes are rows of the list in MatSizes.h.
void SetMat(CZR_VyrnDocument& document, long preset) {
  document.SetMatSizeUnits(kMatPresets[std::size_t(preset)].size);
}

bool IsMat(Workspace& workspace, long preset) {
  const CZR_VyrnDocument* const document = workspace.GetDocument();
  return document && document->GetMat().GetMatSizeUnits() == kMatPresets[std::size_t(preset)].size;
}

void SetMaterial(CZR_VyrnDocument& document, long preset) {
  SetMaterialSize(document, kMaterialPresets[std::size_t(preset)].size);
}

bool IsMaterial(Workspace& workspace, long preset) {
  const CZR_VyrnDocument* const document = workspace.GetDocument();
  return document && document->GetMat().GetMaterialSizeUnits() == kMaterialPresets[std::size_t(preset)].size;
}

// Sizes that the user has named.
std::vector<CZR_String> CustomMatNames(Workspace&) {
  std::vector<CZR_String> names;
  for (const CZR_VyrnCustomMat& mat : ZR_CustomMats().mats) names.push_back(mat.GetTitle());
  return names;
}

void SetCustomMat(CZR_VyrnDocument& document, long index) {
  const CZR_VyrnCustomMat& mat = ZR_CustomMats().mats[std::size_t(index)];
  ZR_Settings<MatSettings>().last_mat_custom = mat.name;
  document.SetMatSizeUnits(mat.size);
}

bool IsCustomMat(Workspace& workspace, long index) {
  const CZR_VyrnDocument* const document = workspace.GetDocument();
  return document && document->GetMat().GetMatSizeUnits() == ZR_CustomMats().mats[std::size_t(index)].size;
}

// The mat has a size that is in no list.
bool IsOwnMat(Workspace& workspace, long) {
  const CZR_VyrnDocument* const document = workspace.GetDocument();
  if (!document) return false;
  const MatSize size = document->GetMat().GetMatSizeUnits();
  return !ZR_FindMatPreset(kMatPresets, size) &&
         std::ranges::find(ZR_CustomMats().mats, size, &CZR_VyrnCustomMat::size) == ZR_CustomMats().mats.end();
}

bool IsOwnMaterial(Workspace& workspace, long) {
  const CZR_VyrnDocument* const document = workspace.GetDocument();
  return document && !ZR_FindMatPreset(kMaterialPresets, document->GetMat().GetMaterialSizeUnits());
}

void SetOrientation(Workspace& workspace, long wanted) {
  const auto orientation = DocumentMat::Orientation(wanted);
  CZR_VyrnDocument& document = *workspace.GetDocument();
  bool moveObjects = false;
  const bool hasObjects = std::ranges::any_of(document.GetPages(), [](const auto& page) { return !page->IsEmpty(); });
  if (document.GetMat().GetOrientation() != orientation && hasObjects) {
    const CZR_MessageBox box{.flags = ZR_MB_YESNOCANCEL | ZR_MB_ICONWARNING,
                             .title = CZR_String(Text::kMatOrientation),
                             .text = CZR_String(Text::kAskTurnObjects)};
    const Code answer = box.Show();
    if (answer == Answer::kCancel) return;
    moveObjects = answer == Answer::kOk;
  }
  ZR_KeepOrientation(orientation);
  ZR_EditMat(document, CZR_String(Text::kMatOrientation),
             [=](CZR_VyrnDocument& edited) { edited.SetOrientation(orientation, moveObjects); });
}

// The mat looks as before, but goes into the cutter by its other side.
void FeedByOtherSide(CZR_VyrnDocument& document, long) {
  document.SetMat(ZR_FedByOtherSide(document.GetMat()));
  document.UpdateUsableArea();
}

bool IsOrientation(Workspace& workspace, long orientation) {
  const CZR_VyrnDocument* const document = workspace.GetDocument();
  return document && document->GetMat().GetOrientation() == DocumentMat::Orientation(orientation);
}

void SetUnit(Workspace& workspace, long unit) {
  CZR_VyrnDocument& document = *workspace.GetDocument();
  if (std::exchange(document.displayUnit, int(unit)) != unit) ZR_MarkChanged(document);
  workspace.Changed(Change::Mat);
}

bool IsUnit(Workspace& workspace, long unit) {
  return workspace.GetDocument() && workspace.GetDocument()->displayUnit == unit;
}

template <const auto& kPresets>
CZR_String PresetName(Workspace&, long preset) {
  return CZR_String(kPresets[std::size_t(preset)].name);
}

// A row for each size.
template <const auto& kPresets, auto kSet, auto kIs>
consteval auto SizeRows() {
  std::array<Command, kPresets.size()> rows{};
  for (std::size_t i = 0; i < rows.size(); ++i)
    rows[i] = {kPresets[i].command, kSet, NeedsDocument, kIs, long(i), PresetName<kPresets>};
  return rows;
}

}  // namespace

Commands ZR_MatSizeCommands() {
  static constexpr auto rows = SizeRows<kMatPresets, ChangeMat<SetMat, Text::kMatSize, long>, IsMat>();
  return rows;
}

Commands ZR_MaterialSizeCommands() {
  static constexpr auto rows =
      SizeRows<kMaterialPresets, ChangeMat<SetMaterial, Text::kMaterialSize, long>, IsMaterial>();
  return rows;
}

Commands ZR_PageCommands() {
  static constexpr Command rows[] = {
      {.code = "mPgn"_code,
       .run = [](Workspace& workspace, long) { CZR_VyrnPageDialog::Run(*workspace.GetDocument(), nullptr); },
       .enabled = NeedsDocument,
       .title = TextOf<Text::kNewPageItem>},
      {"mPgp"_code,
       [](Workspace& workspace, long) {
         CZR_VyrnPageDialog::Run(*workspace.GetDocument(), workspace.GetCurrentPage());
       },
       NeedsPage},
      {"mPgc"_code, [](Workspace& workspace, long) { ZR_DuplicatePage(*workspace.GetDocument()); }, NeedsPage},
      {.code = "mPgd"_code, .run = DeletePage, .enabled = NeedsPage, .title = TextOf<Text::kDeletePageItem>},
      {.code = 6500, .run = SelectPage, .enabled = NeedsPage, .checked = IsCurrentPage, .entries = PageNames},

      {"mSz5"_code, AskForMat, NeedsDocument, IsOwnMat, 0, TextOf<Text::kCustomSize>},
      {.code = 6900,
       .run = ChangeMat<SetCustomMat, Text::kMatSize>,
       .enabled = NeedsDocument,
       .checked = IsCustomMat,
       .entries = CustomMatNames},
      {"mPz7"_code, AskForMaterial, NeedsDocument, IsOwnMaterial, 0, TextOf<Text::kCustomSize>},
      {"mMoH"_code, SetOrientation, NeedsDocument, IsOrientation, long(DocumentMat::Horizontal)},
      {"mMoV"_code, SetOrientation, NeedsDocument, IsOrientation, long(DocumentMat::Vertical)},
      {"mMoL"_code, ChangeMat<FeedByOtherSide, Text::kMatOrientation>, NeedsDocument},
      {"mRu1"_code, SetUnit, NeedsDocument, IsUnit, long(Unit::Inch)},
      {"mRu2"_code, SetUnit, NeedsDocument, IsUnit, long(Unit::Centimetre)},
      {"mRu3"_code, SetUnit, NeedsDocument, IsUnit, long(Unit::Millimetre)},
  };
  return rows;
}
