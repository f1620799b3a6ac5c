#include "app/start/AppDelegate.h"

#include "app/dialogs/XAppSplashScreen.h"
#include "app/documents/Recovery.h"
#include "app/start/Markers.h"
#include "app/start/SettingsAtQuit.h"
#include "app/start/StartSequence.h"
#include "app/start/StartupLog.h"
#include "core/FileTypes.h"
#include "core/files/VyrnAppFolders.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "formats/base/VyrnObjectImporter.h"

bool AppDelegate::Start() {
  ZR_StartLog(GetAppFolders()[AppFolder::Logs]);
  m_window.m_OnQuit.Add([this](int) {
    m_isRunning = false;
    ZR_SaveSettings();
    ZR_DeleteTemporaryFolder();
    m_terminate();
  });
  CZR_XAppSplashScreen splash;
  ZR_RunSteps(ZR_StepsBeforeWindow(), [&](TextId status) { splash.SetMessageById(status); });
  ZR_LogStartStep("Main window");
  if (!m_window.Open()) return false;
  m_window.After({}, [this] { FinishStart(); });  // once the window is painted
  return true;
}

void AppDelegate::FinishStart() {
  ZR_RunSteps(ZR_StepsAfterWindow(), [](TextId) {});
  m_window.ShowLibraryAfterWelcome();
  ZR_LogStartStep("Check Recov");
  ZR_OfferRecovery(m_window);
  ZR_EndStartLog();
  m_isRunning = true;
  OpenFiles(std::exchange(m_pending, {}));
}

static bool IsDrawing(const CZR_Path& file) {
  const FileType* const type = ZR_FindFileType(file.GetExtension());
  return !type || type->kind == FileKind::Other;
}

static bool IsBlank(const CZR_VyrnDocument* document) {
  return document && document->GetFilePath().IsEmpty() && document->GetPageCount() == 1 &&
         document->GetPage(0)->IsEmpty();
}

// A drawing opened from the file manager gets a new project when the open one has anything on it. On a shared computer
// that may be another person's work. False: the open project is blank, or there is none.
static bool BeginProjectFor(const CZR_Path& file, CZR_VyrnWorkspaceDialog& window) {
  if (!IsDrawing(file) || !window.GetDocument() || IsBlank(window.GetDocument())) return false;
  window.NewDocument();
  return true;
}

void AppDelegate::OpenFiles(const CZR_PathList& files) {
  if (!m_isRunning) {
    m_pending.insert(m_pending.end(), files.begin(), files.end());
    return;
  }
  // An open question is about the document that is shown: another one may not take its place before the answer.
  ZR_AfterModals([this, files] {
    ZR_TellTogether([&] {
      const bool isNew = m_isRunning && !files.empty() && BeginProjectFor(files.front(), m_window);
      for (const CZR_Path& file : files) {
        if (m_isRunning) m_window.OpenFile(file);
      }
      if (isNew && m_isRunning && IsBlank(m_window.GetDocument()))
        m_window.CloseDocument();  // the drawing could not be read
    });
  });
}

void AppDelegate::Quit() {
  ZR_CloseModals([this] { m_window.OnClose(); });
}
