#include "app/WorkspaceLayouts.h"

#include <algorithm>

#include "app/VyrnWorkspaceDialog.h"
#include "core/settings/groups/WindowSettings.h"
#include "library/dialogs/LibraryWindow.h"

namespace {

void Place(CZR_VyrnWorkspaceDialog& window, WindowFrame frame, bool maximised) {
  if (frame.width <= 0 || frame.height <= 0) frame = ZR_InitialMainFrame(window.GetNative().GetScreen());
  window.GetNative().Maximise(false);
  window.PlaceOnScreen({frame.x, frame.y, frame.x + frame.width, frame.y + frame.height});
  window.GetNative().Maximise(maximised);
}

// The frame that the window has when it is not maximised.
WindowFrame GetFrame(CZR_VyrnWorkspaceDialog& window) {
  const CZR_Rect frame = window.GetNative().GetNormalFrame();
  return {frame.left, frame.top, frame.Width(), frame.Height()};
}

// The library opens where it was closed; the first time at the left edge of the mat's view, and the mat lies beside it.
void PlaceLibrary(CZR_VyrnWorkspaceDialog& window, const WindowFrame& frame) {
  constexpr long kTools = 70, kBarsAbove = 132, kHeight = 420;
  const WindowFrame main = GetFrame(window);
  const bool isPlaced = frame.width > 0 && frame.height > 0;
  const WindowFrame usual{main.x + kTools, main.y + kBarsAbove, ZR_GetUsualLibraryWidth(), kHeight};
  ZR_SetLibraryFrame(isPlaced ? frame : usual);
}

const CZR_VyrnWorkspaceLayout* FindSaved(long layout) {
  const auto& saved = ZR_Settings<WindowSettings>().workspaces;
  const std::size_t index = std::size_t(layout - kFirstSavedLayout);
  return layout >= kFirstSavedLayout && index < saved.size() ? &saved[index] : nullptr;
}

void ArrangeSideBar(CZR_VyrnPropertiesUI4& sideBar, long layout) {
  if (const CZR_VyrnWorkspaceLayout* const saved = FindSaved(layout)) return sideBar.RestoreLayout(*saved);
  if (layout == kBasicLayout)
    sideBar.ApplyBasicLayout();
  else
    sideBar.ApplyAdvancedLayout();
}

}  // namespace

WindowFrame ZR_InitialMainFrame(const CZR_Rect& screen) {
  const long width = std::clamp(screen.Width(), 680L, 1400L), height = std::clamp(screen.Height(), 480L, 1400L);
  return {screen.left + screen.Width() / 2 - width / 2, screen.top + screen.Height() / 2 - height / 2, width, height};
}

void ZR_ArrangeWindows(CZR_VyrnWorkspaceDialog& window, long layout) {
  const CZR_VyrnWorkspaceLayout* const saved = FindSaved(layout);
  ZR_Settings<WindowSettings>().current_workspace = saved || layout == kBasicLayout ? layout : kAdvancedLayout;
  const bool keepsSize = !saved && window.GetNative().IsMaximised();
  if (!keepsSize) Place(window, saved ? saved->main : WindowFrame(), saved && saved->mainMaximised);
  PlaceLibrary(window, saved ? saved->shapes : WindowFrame());
  const bool showsLibrary = !saved || saved->shapesShown;
  ZR_ShowLibraryWindow(window, showsLibrary && window.GetDocument());
  if (showsLibrary && !window.GetDocument()) {  // the library would lie over Welcome
    ZR_Settings<WindowSettings>().lstwnd_shape_sh = true;
    window.ShowLibraryAfterWelcome();
  }
  ArrangeSideBar(window.GetSideBar(), layout);
  window.FitMat();
  window.Changed(Change::Settings);
}

CZR_VyrnWorkspaceLayout ZR_CaptureWindows(CZR_VyrnWorkspaceDialog& window) {
  CZR_VyrnWorkspaceLayout layout{.shapes = ZR_GetLibraryFrame(),
                                 .shapesShown = ZR_IsLibraryWindowShown(),
                                 .main = GetFrame(window),
                                 .mainMaximised = window.GetNative().IsMaximised()};
  window.GetSideBar().SaveLayout(layout);
  const CZR_VyrnDocument* const document = window.GetDocument();
  if (!document) return layout;
  layout.matUnits = Unit(document->displayUnit);
  using enum CZR_VyrnWorkspaceLayout::Orientation;
  layout.matOrientation = document->GetMat().GetOrientation() == DocumentMat::Horizontal ? Horizontal : Vertical;
  layout.matWidth = document->GetMat().GetMatSizeUnits().width / 10;  // hundredths of an inch
  layout.matHeight = document->GetMat().GetMatSizeUnits().height / 10;
  return layout;
}

void ZR_RestoreWindows(CZR_VyrnWorkspaceDialog& window) {
  const WindowSettings& settings = ZR_Settings<WindowSettings>();
  Place(window, settings.lstwnd_work, settings.lastwnd_work_max);
  PlaceLibrary(window, settings.lstwnd_shape);
  ArrangeSideBar(window.GetSideBar(), settings.current_workspace);
}

void ZR_RememberWindows(CZR_VyrnWorkspaceDialog& window) {
  WindowSettings& settings = ZR_Settings<WindowSettings>();
  settings.lastwnd_work_max = window.GetNative().IsMaximised();
  settings.lstwnd_work = GetFrame(window);
  settings.lstwnd_shape = ZR_GetLibraryFrame();
}
