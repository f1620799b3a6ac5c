// The program.
#include "app/VyrnWorkspaceDialog.h"
#include "core/settings/VyrnAppSettings.h"
#include "document/Neighbours.h"
#include "project/ProjectFile.h"
#include "project/ProjectPageCodec.h"
#include "ui/qt/Application.h"

int main(int argc, char** argv) {
  Application application(argc, argv);
  ZR_Neighbours().codec = ZR_MakePageCodec;
  ZR_Neighbours().saveProject = [](CZR_VyrnDocument& document, const CZR_Path& path) {
    return CZR_VyrnVyrpWriter().Write(path, document);
  };
  ZR_AppSettings().Load();
  CZR_VyrnWorkspaceDialog window;
  window.m_OnQuit.Add([](int) { QApplication::quit(); });
  if (!window.Open()) return 1;
  return QApplication::exec();
}
