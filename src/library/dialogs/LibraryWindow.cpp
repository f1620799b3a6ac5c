/*
 * Keeps the single library window, with its tabs for designs, fonts and projects, and offers the
 * commands that switch it on and off. The window is created on the first request to show it;
 * afterwards it is only hidden and shown until ZR_CloseLibraryWindow destroys it. Its place and
 * whether it is shown are also written to the settings, so the functions here work without a
 * window.
 */
#include "library/dialogs/LibraryWindow.h"

#include "core/settings/groups/GeneralSettings.h"
#include "core/settings/groups/WindowSettings.h"
#include "library/dialogs/BrowserTab.h"
#include "library/dialogs/Dialogs.h"
#include "library/dialogs/Placing.h"
#include "library/dialogs/VyrnMyLibraryView_Fonts.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kMyLibrary{1241}, kFonts{1242}, kProjects{1243};
}

namespace {

using Workspace = CZR_VyrnWorkspaceUI;

class CZR_VyrnMyLibraryDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnMyLibraryDialog(Workspace& workspace) : m_workspace(workspace) {}

  void Refresh(Change what) {
    m_fonts.Refresh(what);
    // Stores the present folder and compares the one before it, so the designs are read again only
    // when the setting has really changed. The fonts tab hears of each change.
    if (std::exchange(m_ownFolder, ZR_Settings<GeneralSettings>().user_library_path) !=
        ZR_Settings<GeneralSettings>().user_library_path)
      m_designs.Reload();
  }
  void OnProjectSaved(const CZR_Path& file) { m_projects.OnFileWritten(file); }
  bool OnCommand(Code command) override {
    const bool isKnown = m_tabs.OnCommand(command);
    m_workspace.Changed(Change::Settings);  // the user may have signed in or out
    return isKnown;
  }
  // Closing only hides the window, by the same path as the command, so the setting and the
  // command's check mark follow.
  bool OnClose() override {
    ZR_ShowLibraryWindow(m_workspace, false);
    return true;
  }

 private:
  void InitControls() override { AttachControls({{"uMyb"_code, &m_tabs.strip}, {"bMym"_code, &m_tabs.button}}); }
  void SetupControls() override {
    m_tabs.Add(m_designs, BrowserTab::kLayout, Text::kMyLibrary);
    m_tabs.Add(m_fonts, "CZRNS_VyrnMyLibraryView_Fonts_NSViewController", Text::kFonts);
    m_tabs.Add(m_projects, BrowserTab::kLayout, Text::kProjects);
  }

  Workspace& m_workspace;
  CZR_String m_ownFolder = ZR_Settings<GeneralSettings>().user_library_path;
  // Must stand before the two browser tabs: members are initialised in the order of their
  // declaration, and both tabs are given this function.
  const std::function<void(const EntryPtr&)> m_open = [this](auto& entry) { ZR_OpenEntry(m_workspace, *entry); };
  GridTabs m_tabs;
  BrowserTab m_designs{Library::Designs, m_open}, m_projects{Library::Projects, m_open};
  CZR_VyrnMyLibraryView_Fonts m_fonts{m_workspace};
};

std::unique_ptr<CZR_VyrnMyLibraryDialog> g_window;

void Toggle(Workspace& workspace, long) {
  ZR_ShowLibraryWindow(workspace, !ZR_IsLibraryWindowShown());
  // Asks again instead of trusting the request, because the window may have failed to be created
  // and then g_window is null.
  if (ZR_IsLibraryWindowShown()) g_window->BringToFront();
}

bool IsShown(Workspace&, long) { return ZR_IsLibraryWindowShown(); }

}  // namespace

bool ZR_IsLibraryWindowShown() { return g_window && g_window->IsVisible(); }

void ZR_ShowLibraryWindow(Workspace& workspace, bool show) {
  if (show && !g_window) {
    g_window = std::make_unique<CZR_VyrnMyLibraryDialog>(workspace);
    // After a failure the pointer is cleared, so the next request tries afresh, and the setting
    // keeps its old value.
    if (!g_window->CreateWindow("CZRNS_VyrnMyLibraryWindowController")) return g_window.reset();
    // Places the window before it is first shown, so that it does not jump.
    ZR_SetLibraryFrame(ZR_Settings<WindowSettings>().lstwnd_shape);
  }
  if (g_window) g_window->Show(show);
  ZR_Settings<WindowSettings>().lstwnd_shape_sh = show;
  workspace.Changed(Change::Settings);
}

WindowFrame ZR_GetLibraryFrame() {
  if (!g_window) return ZR_Settings<WindowSettings>().lstwnd_shape;
  const CZR_Rect frame = g_window->GetWindowRect();
  return {frame.left, frame.top, frame.Width(), frame.Height()};
}

void ZR_SetLibraryFrame(const WindowFrame& frame) {
  ZR_Settings<WindowSettings>().lstwnd_shape = frame;
  // A frame without a size is stored but not applied, so the window keeps its place. The frame
  // holds a size while PlaceOnScreen takes edges: x 100 and width 300 give a right edge of 400.
  if (g_window && frame.width > 0 && frame.height > 0)
    g_window->PlaceOnScreen({frame.x, frame.y, frame.x + frame.width, frame.y + frame.height});
}

long ZR_GetUsualLibraryWidth() {
  constexpr long kPictures = 208;
  return ZR_GetFoldersWidth() + kPictures;
}

void ZR_RefreshLibraryWindow(Change what) {
  if (g_window) g_window->Refresh(what);
}

void ZR_ShowSavedProject(const CZR_Path& file) {
  if (g_window) g_window->OnProjectSaved(file);
}

void ZR_CloseLibraryWindow() {
  // The dialog holds a reference to the workspace, so it must not outlive it.
  g_window.reset();
  ZR_CloseInstructions();
}

Commands ZR_LibraryCommands() {
  // Two codes switch the same window, and both show its state. The rows are static and so outlive
  // the call.
  static constexpr Command rows[] = {
      ToolGoesOn({.code = "mWlb"_code, .run = Toggle, .checked = IsShown, .isSwitch = true}),
      ToolGoesOn({.code = "mWns"_code, .run = Toggle, .checked = IsShown, .isSwitch = true}),
      {"mFpt"_code, [](Workspace& workspace, long) { ZR_RunPatternsDialog(workspace); }, NeedsPage},
      {kChooseCanvas, [](Workspace& workspace, long) { ZR_RunCanvasDialog(workspace); }, NeedsPage},
  };
  return rows;
}
