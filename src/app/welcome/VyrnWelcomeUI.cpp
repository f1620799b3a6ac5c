/*
 * Runs the start view: it shows the recent projects, passes a chosen or dropped file on to the
 * workspace, and turns its buttons into commands. Refresh fills the view at once from the stored
 * list and only then looks for deleted files in the background, so that a disk that is slow to
 * answer does not delay the list. Files found to be gone are removed half a second later, and the
 * thumbnails are filled again.
 */
#include "app/welcome/VyrnWelcomeUI.h"

#include <atomic>

#include "app/documents/VyrnRecentFiles.h"
#include "app/welcome/VyrnRecoveredDocsUI.h"
#include "canvas/VyrnControlMatUI.h"
#include "core/files/WaitForFile.h"
#include "core/threads/PatientCall.h"
#include "workspace/CommandCodes.h"

namespace Text {
constexpr TextId kNoRecentProjects{22030};
}

static constexpr Code kNewButton = "bNew"_code, kOpenButton = "bOpn"_code, kRecoveredButton = "bRec"_code,
                      kClearButton = "bClr"_code;

CZR_VyrnWelcomeUI::CZR_VyrnControlWelcomeRecentThumbs::CZR_VyrnControlWelcomeRecentThumbs(
    CZR_VyrnWorkspaceUI& workspace)
    : ProjectThumbs(Text::kNoRecentProjects), m_workspace(workspace) {}

bool CZR_VyrnWelcomeUI::CZR_VyrnControlWelcomeRecentThumbs::OnDrop(const DropEvent& event) {
  return static_cast<ViewClient&>(m_workspace.GetMatView()).OnDrop(event);
}

CZR_VyrnWelcomeUI::CZR_VyrnWelcomeUI(CZR_VyrnWorkspaceUI& workspace) : m_workspace(workspace) {
  m_thumbs.m_OnPoint.Add([this](const CZR_String& name) { m_recentName.SetText(name); });
  m_thumbs.m_OnChoose.Add([this](const CZR_Path& file) { m_workspace.OpenFile(file); });
}

void CZR_VyrnWelcomeUI::InitControls() {
  AttachControls({{"uThb"_code, &m_thumbs},
                  {"uLog"_code, &m_logo},
                  {"sRnm"_code, &m_recentName},
                  {kRecoveredButton, &m_recovered},
                  {kClearButton, &m_clear}});
  m_logo.SetIconImage(CZR_Icon("zandrel.svg"));
}

void CZR_VyrnWelcomeUI::Refresh() {
  ShowFiles();
  m_recovered.Show(!ZR_ListRecoveredDocuments({}).empty());
  m_thumbs.SetFocus();
  ForgetDeleted();
}

void CZR_VyrnWelcomeUI::ShowFiles() {
  m_thumbs.SetFiles(ZR_RecentFiles().GetFiles());
  m_clear.Show(!ZR_RecentFiles().GetFiles().empty());
}

// A recent file whose disk is away, or does not answer in half a second, stays in the list.
void CZR_VyrnWelcomeUI::ForgetDeleted() {
  constexpr std::chrono::milliseconds kLongEnough{500};
  std::vector<std::pair<CZR_Path, std::shared_ptr<std::atomic<bool>>>> files;
  for (const CZR_Path& file : ZR_RecentFiles().GetFiles()) {
    // Shared, because a check may take longer than the wait. It then writes to a flag that is no
    // longer read, and the false set here keeps the file listed.
    const auto isDeleted = std::make_shared<std::atomic<bool>>(false);
    files.emplace_back(file, isDeleted);
    PatientCall([=] { *isDeleted = ZR_HasGoneForGood(file); });
  }
  After(kLongEnough, [files, this] {
    const std::size_t before = ZR_RecentFiles().GetFiles().size();
    for (const auto& [file, isDeleted] : files) {
      // Removes by path, not by position, as the list may have changed during the wait.
      if (*isDeleted) ZR_RecentFiles().Remove(file);
    }
    // SetFiles drops all pictures read so far, so it is called only if the list became shorter.
    if (ZR_RecentFiles().GetFiles().size() < before) ShowFiles();
  });
}

bool CZR_VyrnWelcomeUI::OnCommand(Code command) {
  switch (command) {
    case kNewButton:
      return m_workspace.OnCommand(CommandCode::kNewProject);
    case kOpenButton:
      return m_workspace.OnCommand(CommandCode::kOpen);
    case kRecoveredButton:
      // Refresh follows the command, so that the button goes if no recovered documents are left.
      m_workspace.OnCommand(command);
      Refresh();
      return true;
    case kClearButton:
      ZR_RecentFiles().Clear();
      m_workspace.Changed(Change::Documents);
      return true;
    default:
      return false;
  }
}
