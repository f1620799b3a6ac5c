// The main window: owns the open documents, its bars and the menu bar, and serves the commands.
#pragma once

#include <array>
#include <atomic>
#include <optional>

#include "app/ContextMenus.h"
#include "app/bars/TabBars.h"
#include "app/bars/VyrnStatusBarUI.h"
#include "app/commands/MenuState.h"
#include "app/documents/NewProject.h"
#include "app/welcome/VyrnWelcomeUI.h"
#include "canvas/VyrnControlMatUI.h"
#include "canvas/preview/VyrnPreviewOptionsDialog4.h"
#include "core/platform/Clipboard.h"
#include "document/VyrnDataList.h"
#include "document/verbs/VyrnObjectClipboard.h"
#include "panels/VyrnPropertiesUI4.h"
#include "text/VyrnFontList.h"
#include "tools/VyrnToolsPanel.h"
#include "tools/footer/VyrnFooterUI4.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "workspace/VyrnWorkspaceUI.h"

class CZR_VyrnWorkspaceDialog : public CZR_Dialog, public CZR_VyrnWorkspaceUI {
 public:
  CZR_VyrnWorkspaceDialog() : m_mat(*this) {}
  ~CZR_VyrnWorkspaceDialog() override;

  bool Open();                // false: its layout is missing, which the user was told
  TZR_Event<int> m_OnQuit{};  // the window has closed, and its documents with it

  CZR_VyrnDocument* GetDocument() override { return m_documents.GetCurrent(); }
  CZR_VyrnPage* GetCurrentPage() override;
  CZR_VyrnFontList& GetFontList() override { return ZR_FontList(); }
  CZR_VyrnControlMatUI& GetMatView() override { return m_mat; }
  void Changed(Change what) override;
  bool OnCommand(Code command) override;
  bool IsEnabled(Code command) override;
  bool OpenFile(const CZR_Path& path) override;
  void OpenFiles(const CZR_PathList& paths) override;
  void SelectTool(int id) override;
  bool AddObjectToPage(ObjectPtr object, const Placing& placing = {}) override;
  Point FindPlace(const Placing& placing, const CZR_VyrnObject& object);  // inches
  // Places designs at a point (inches). `data` names them: see ZR_MakeDragContent.
  bool DropLibraryItems(std::string_view data, Point at) override;
  void SetStatusText(std::string_view text) override { m_status.SetText(text); }  // what is selected or dragged
  void ShowNote(std::string_view text) override { m_status.SetMessage(text); }    // stays until the next command
  void SetPointerText(std::string_view text) override { m_status.SetPointer(text); }

  CZR_VyrnPropertiesUI4& GetSideBar() { return m_sideBar; }
  CZR_VyrnStatusBarUI& GetStatusBar() { return m_status; }
  CZR_VyrnDataList& GetDocuments() { return m_documents; }
  CZR_VyrnObjectClipboard& GetObjectClipboard() { return m_copies; }
  CZR_VyrnDocument& AddDocument(std::unique_ptr<CZR_VyrnDocument> document, CZR_VyrnDataList::Naming naming);
  void NewDocument(const NewProject& project = NewProject::FromSettings());  // with a page
  void SelectDocument(std::size_t index);
  void CloseDocument();  // nobody is asked: see documents/OpenClose.h

  void ShowLibraryAfterWelcome() { m_libraryWaits = true; }  // unless the user has closed it
  void OnCurrentCutterChanged();                             // the mat's usable area and new shapes follow it
  void FitMat();                                             // nothing happens if the user has that turned off

  CommandState CountState();                          // what commands ask for, to be greyed or not
  void OnTypingDone() override { m_mat.SetFocus(); }  // the next keys are for the tool
  bool OnClose() override;                            // quits, unless the user wants to keep a document open

 private:
  // A button of the quick bar. Icons in the layout would be read twice: too slow for the start.
  struct QuickButton {
    Code code;
    const char* icon;
  };
  static constexpr QuickButton kButtons[] = {
      {"new "_code, "new.svg"},     {"open"_code, "open.svg"},    {"save"_code, "save.svg"},
      {"cut "_code, "cut.svg"},     {"copy"_code, "copy.svg"},    {"past"_code, "paste.svg"},
      {"undV"_code, "undo.svg"},    {"redV"_code, "redo.svg"},    {"mImp"_code, "import.svg"},
      {"mTbm"_code, "trace.svg"},   {"mWns"_code, "library.svg"}, {"mBuy"_code, "store.svg"},
      {"mPrv"_code, "preview.svg"}, {"mCut"_code, "cutter.svg"}};

  void InitControls() override;
  void Refresh(Change what);
  void ApplyViewSettings();
  void RefreshCommands();
  void OnPreview(bool isOn);
  void ShowWelcome(bool shown);
  void MakeRoomForWelcome(bool isShown);
  long FindCovered() const;  // see CZR_VyrnControlMatUI::findCovered
  void ShowStatus(const ToolInfo& tool);
  void ReadPrintMargins();  // asks the printer, when margins are shown and none is known yet
  void ShowContextMenu(CZR_VyrnControlMatUI::ContextMenu which);

  CZR_VyrnDataList m_documents;
  bool m_isForLaser = false;  // what new shapes begin as: see ZR_BeginShapesFor
  CZR_VyrnObjectClipboard m_copies;
  CZR_Clipboard::Content m_clipboard{};  // kind of content in the system's clipboard
  CZR_VyrnControlMatUI m_mat;
  CZR_Control m_quickBar, m_statusBar, m_welcomeArea;
  CZR_Control m_left, m_below;  // areas beside the mat: the tools; the pages and the footer
  CZR_VyrnWelcomeUI m_welcome{*this};
  long m_sideBarWidth = 0;      // before Welcome hid the side bar; 0: the user had pushed it shut
  bool m_libraryWaits = false;  // the library opens again when Welcome goes
  CZR_VyrnStatusBarUI m_status{*this};
  CZR_VyrnControlProjectBar m_projectBar{*this};
  CZR_VyrnControlPageBar m_pageBar{*this};
  CZR_ControlButton m_pagesButton;
  CZR_VyrnPropertiesUI4 m_sideBar{*this};
  CZR_VyrnToolsPanel m_tools{*this};
  CZR_VyrnFooterUI4 m_footer{*this};
  std::array<CZR_ControlButton, std::size(kButtons)> m_buttons;
  std::unique_ptr<CZR_VyrnPreviewOptionsDialog4> m_previewOptions;
  std::optional<CZR_MenuBar> m_menuBar;
  std::optional<MenuState> m_menus;
  std::optional<PopupMenu> m_matMenu, m_objectMenu;  // of the right mouse button
  Point m_nextInRow{};                  // inches: the place of the next object, when several are put in a row
  CommandState m_state{};               // at the last refresh
  std::atomic<unsigned> m_changes = 0;  // bits of Change that Refresh has not shown yet
};

// For the rows of commands in this folder: there is one main window.
inline CZR_VyrnWorkspaceDialog& ZR_MainWindow(CZR_VyrnWorkspaceUI& workspace) {
  return static_cast<CZR_VyrnWorkspaceDialog&>(workspace);
}
