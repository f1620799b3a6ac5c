#include "panels/sections/VyrnPropertiesSectionUI4Document.h"

#include <cmath>

#include "canvas/VyrnControlMatUI.h"
#include "core/settings/RoundLengths.h"
#include "core/settings/groups/MatSettings.h"
#include "core/settings/groups/ViewSettings.h"
#include "core/text/Lengths.h"
#include "core/text/SharedTexts.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/EditScope.h"
#include "library/dialogs/LibraryWindow.h"
#include "workspace/CommandCodes.h"
#include "workspace/MatSizes.h"
#include "workspace/VyrnCustomMat.h"

namespace Text {
constexpr TextId kPageColor{14005};
}

namespace {

constexpr Code kFirstCustomMat = 6900, kOwnSize = "mSz5"_code, kEditGuides = "mVGe"_code, kSetUpPage = "page"_code;

struct SwitchRow {
  Code code;
  bool ViewSettings::*setting;  // null: each project has its own switch, `project`
  bool CutPlan::*project = nullptr;
  // False: there is nothing that the switch could show; null: there always is.
  bool (*isThere)(CZR_VyrnWorkspaceUI& workspace) = nullptr;

  bool& In(CZR_VyrnDocument& document) const {
    return setting ? ZR_Settings<ViewSettings>().*setting : document.GetCutPlan().*project;
  }
};

// True also for cutters that find the marks by their own menu, without Print and Cut.
bool HasMarks(CZR_VyrnWorkspaceUI&) {
  CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  return cutter && cutter->GetSettings().GetRegMarks();
}
bool HasPaper(CZR_VyrnWorkspaceUI& workspace) { return workspace.IsEnabled(kSetUpPage); }

constexpr SwitchRow kSwitches[] = {{"cGrd"_code, &ViewSettings::show_grid},
                                   {"cOut"_code, &ViewSettings::outlines_only},
                                   {"cSrm"_code, nullptr, &CutPlan::showsMarks, HasMarks},
                                   {"cSpm"_code, nullptr, &CutPlan::showsPrintMargins, HasPaper},
                                   {"cBgc"_code, &ViewSettings::use_mat_bg_color}};

void Switch(const SwitchRow& row, bool on, CZR_VyrnDocument& document) {
  if (std::exchange(row.In(document), on) != on && row.project) ZR_MarkChanged(document);
}

// One row for each Unit, in that order.
struct UnitRow {
  const char* title;
  Code command;
  double largestGrid, gridStep;  // of the arrows
};
constexpr UnitRow kUnitRows[] = {
    {"Inches", "mRu1"_code, 20, 1}, {"mm", "mRu3"_code, 800, 25}, {"cm", "mRu2"_code, 40, 2.5}};

}  // namespace

void CZR_VyrnPropertiesSectionUI4Document::InitControls() {
  AttachControls({{"mDsz"_code, &m_sizes},
                  {"mDor"_code, &m_orientation},
                  {"mDun"_code, &m_units},
                  {"eGrd"_code, &m_gridDistance},
                  {"eGrs"_code, &m_gridParts},
                  {"slWa"_code, &m_opacity},
                  {"sWsa"_code, &m_opacityText},
                  {"bBgc"_code, &m_pageColor},
                  {"cGid"_code, &m_showGuides},
                  {"bGid"_code, &m_editGuides},
                  {"cCvs"_code, &m_showCanvas},
                  {kChooseCanvas, &m_setCanvas},
                  {"sCvs"_code, &m_canvasName}});
  static_assert(std::size(kSwitches) == std::tuple_size_v<decltype(m_switches)>);
  for (std::size_t i = 0; i < m_switches.size(); ++i) AttachControls({{kSwitches[i].code, &m_switches[i]}});
}

void CZR_VyrnPropertiesSectionUI4Document::SetupControls() {
  m_orientation.SetItems({CZR_String(Text::kHorizontal), CZR_String(Text::kVertical)});
  m_units.SetItems({kUnitRows[0].title, kUnitRows[1].title, kUnitRows[2].title});
  m_gridDistance.AddSpinArrows(0, 20, 1);
  m_gridParts.SetUnit(MeasureUnit::None);
  m_gridParts.AddSpinArrows(0, 20, 1);
  m_opacity.SetRange(0, 100);
}

void CZR_VyrnPropertiesSectionUI4Document::UpdateControlsFromData() {
  const ViewSettings& settings = ZR_Settings<ViewSettings>();
  for (std::size_t i = 0; i < m_switches.size(); ++i) {
    m_switches[i].SetCheck(m_workspace.GetDocument() && kSwitches[i].In(*m_workspace.GetDocument()));
    m_switches[i].Enable(!kSwitches[i].isThere || kSwitches[i].isThere(m_workspace));
  }
  ShowGrid();
  m_opacity.SetPos(settings.workspace_alpha_fill);
  m_opacityText.SetInt(m_opacity.GetPos());
  m_pageColor.Enable(settings.use_mat_bg_color);
  m_units.SetCurSel(int(GetUnit()));
  const CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  m_pageColor.SetColor(page ? page->GetColor() : CZR_Color(StandardColor::White));
  if (!page) return;
  ShowMatSizes(page->GetDocument());
  m_orientation.SetCurSel(int(page->GetDocument().GetMat().GetOrientation()));
  m_showGuides.SetCheck(page->showGuides);
  m_editGuides.Enable(page->showGuides && m_workspace.IsEnabled(kEditGuides));
  const ObjectPtr& canvas = page->GetCanvasBackground();  // the canvas template, such as a shirt
  m_showCanvas.SetCheck(page->showCanvas);
  m_setCanvas.Enable(page->showCanvas);
  m_canvasName.SetText(canvas ? canvas->GetName().value : CZR_String());
}

void CZR_VyrnPropertiesSectionUI4Document::SetCanvasShown(CZR_VyrnPage& page) {
  page.showCanvas = m_showCanvas.GetCheck();
  if (!page.GetCanvasBackground()) return;
  page.GetCanvasBackground()->SetVisible(page.showCanvas);
  page.GetRoot().SetModified();
  ZR_MarkChanged(page.GetDocument());
}

// Lists the sizes on offer, then the user's own mats, then the current size if it is none of these, and last the item
// that asks for a size.
void CZR_VyrnPropertiesSectionUI4Document::ShowMatSizes(const CZR_VyrnDocument& document) {
  const MatSize size = document.GetMat().GetMatSizeUnits();
  std::vector<CZR_String> titles;
  std::optional<std::size_t> current;
  m_sizeCommands.clear();
  const auto add = [&](const CZR_String& title, Code command, bool isCurrent) {
    if (isCurrent && !current) current = titles.size();
    titles.push_back(title);
    m_sizeCommands.push_back(command);
  };
  const MatPreset* const preset = ZR_FindMatPreset(kMatPresets, size);
  for (const Code command : ZR_OfferedMats())
    add(CZR_String(ZR_GetMatPreset(command).name), command, preset && preset->command == command);
  add({}, 0, false);  // a line between the items
  for (Code command = kFirstCustomMat; const CZR_VyrnCustomMat& mat : ZR_CustomMats().mats)
    add(mat.GetTitle(), command++,
        mat.size == size && ZR_IsEqualNoCase(mat.name, ZR_Settings<MatSettings>().last_mat_custom));
  CZR_String own(Text::kCustomSize);
  own.ReplaceAll("&", "");  // a menu has the same text, where this marks a key
  const Point shown = document.GetMat().GetMatSize() * ZR_GetUnitInfo(GetUnit()).perInch;
  const auto toTenth = [](double length) { return std::round(length * 10) / 10; };
  // As in kMatPresets, the width of a vertical mat comes first.
  if (!current)
    add(ZR_FormatText("%g × %g %s", toTenth(shown.y), toTenth(shown.x), ZR_GetSuffix(GetUnit())), kOwnSize, true);
  add(own, kOwnSize, false);
  if (titles != m_sizeTitles) {
    m_sizeTitles = titles;
    m_sizes.SetItems(titles);
  }
  m_sizes.SetCurSel(int(*current));
}

void CZR_VyrnPropertiesSectionUI4Document::ShowGrid() {
  const ViewSettings& settings = ZR_Settings<ViewSettings>();
  const UnitRow& unit = kUnitRows[int(GetUnit())];
  m_gridDistance.SetRange(unit.gridStep, unit.largestGrid, unit.gridStep);
  m_gridDistance.ShowLength(ZR_GetLength(&ViewSettings::user_grid_hdistance, GetUnit()), GetUnit(), 2);
  m_gridParts.ShowValue(double(settings.user_grid_hsubdivisions), 0);
  m_gridDistance.Enable(settings.show_grid);
  m_gridParts.Enable(settings.show_grid);
}

void CZR_VyrnPropertiesSectionUI4Document::OnEditEnd(CZR_Control& control) {
  constexpr double kFinest = 0.01, kWidest = 1000, kMostParts = 100;  // inches
  ViewSettings& settings = ZR_Settings<ViewSettings>();
  const double perInch = ZR_GetUnitInfo(GetUnit()).perInch;
  if (&control == &m_gridParts) {
    if (const auto parts = m_gridParts.GetTyped(0, kMostParts)) settings.user_grid_hsubdivisions = std::lround(*parts);
  } else if (const auto distance = m_gridDistance.GetTyped(kFinest * perInch, kWidest * perInch)) {
    settings.user_grid_hdistance = ZR_AsChosen(&ViewSettings::user_grid_hdistance, *distance / perInch);
  }
  ShowGrid();
  m_workspace.Changed(Change::Settings);
}

void CZR_VyrnPropertiesSectionUI4Document::PickPageColor() {
  CZR_VyrnPage& page = *m_workspace.GetCurrentPage();
  EditScope edit(page.GetDocument(), CZR_String(Text::kPageColor));
  const auto show = [&](const CZR_Color& color) {
    page.SetColor(color);
    m_workspace.GetMatView().Refresh();
  };
  const std::optional<CZR_Color> color =
      ZR_PickColor(page.GetColor(), {.beside = m_pageColor.GetScreenRect(), .tried = show});
  if (!color) return;
  page.SetColor(*color);
  edit.Commit();
}

bool CZR_VyrnPropertiesSectionUI4Document::OnCommand(Code command) {
  const auto* const row = std::ranges::find(kSwitches, command, &SwitchRow::code);
  if (!m_workspace.GetCurrentPage()) return false;
  if (row != std::end(kSwitches))
    Switch(*row, m_switches[std::size_t(row - kSwitches)].GetCheck(), *m_workspace.GetDocument());
  else if (command == m_opacity.GetCode())
    ZR_Settings<ViewSettings>().workspace_alpha_fill = m_opacity.GetPos();
  else if (command == m_sizes.GetCode())
    m_workspace.OnCommand(m_sizeCommands[std::size_t(m_sizes.GetCurSel())]);
  else if (command == m_orientation.GetCode())
    m_workspace.OnCommand(DocumentMat::Orientation(m_orientation.GetCurSel()) == DocumentMat::Horizontal
                              ? CommandCode::kHorizontalMat
                              : CommandCode::kVerticalMat);
  else if (command == m_units.GetCode())
    m_workspace.OnCommand(kUnitRows[m_units.GetCurSel()].command);
  else if (command == m_showGuides.GetCode())
    m_workspace.OnCommand(m_showGuides.GetCheck() ? CommandCode::kShowGuides : CommandCode::kHideGuides);
  else if (command == m_editGuides.GetCode())
    m_workspace.OnCommand(kEditGuides);
  else if (command == m_showCanvas.GetCode())
    SetCanvasShown(*m_workspace.GetCurrentPage());
  else if (command == m_setCanvas.GetCode())
    m_workspace.OnCommand(kChooseCanvas);
  else if (command == m_pageColor.GetCode())
    PickPageColor();
  else
    return false;
  m_workspace.Changed(Change::Settings);  // after Cancel, too: the control shows the old value again
  return true;
}
