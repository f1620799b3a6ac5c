#include "app/start/AppDelegate.h"

#include "app/dialogs/XAppSplashScreen.h"
#include "app/documents/Recovery.h"
#include "app/start/Markers.h"
#include "app/start/SettingsAtQuit.h"
#include "app/start/StartSequence.h"
#include "app/start/StartupLog.h"
#include "core/files/VyrnAppFolders.h"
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
  m_window.After({}, [this] { FinishStart(); });  // once it is painted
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

void AppDelegate::OpenFiles(const CZR_PathList& files) {
  if (!m_isRunning) {
    m_pending.insert(m_pending.end(), files.begin(), files.end());
    return;
  }
  // What the user is asked is about the document that is shown.
  ZR_AfterModals([this, files] {
    ZR_TellTogether([&] {
      for (const CZR_Path& file : files) {
        if (m_isRunning) m_window.OpenFile(file);
      }
    });
  });
}

void AppDelegate::Quit() {
  ZR_CloseModals([this] { m_window.OnClose(); });
}
