// Errors of cutters reach the user in words, or at least by their number; what is forbidden comes with the remedy.
#include "cutting/dialogs/DeviceMessages.h"

#include <gmock/gmock.h>

#include "core/MessageBox.h"
#include "core/platform/Platform.h"
#include "cutting/models/VyrnCutterList.h"
#include "tests/ui/Modal.h"

TEST(DeviceMessages, EachErrorIsTold) {
  using testing::HasSubstr;
  std::vector<std::string> told;
  const auto messageBox = std::exchange(ZR_Platform().messageBox, [&](const CZR_MessageBox& box) {
    told.push_back(box.text);
    return "ok  "_code;
  });
  for (const long error : {0, 6, 7}) ZR_ReportDeviceError(error);
  ZR_ReportDeviceError(19, {PortProblem::NoPermission, "/dev/ttyUSB0", "uucp"});
  ZR_ReportDeviceError(19, {PortProblem::NoPermission, "/dev/ttyS0"});
  ZR_ReportDeviceError(19, {.reason = PortProblem::NoPermission, .port = "Calder", .usb = {0x0F0B, 0x8002}});
  EXPECT_THAT(told,
              testing::ElementsAre("The job was cancelled.", HasSubstr("reported an error (7)."),
                                   HasSubstr("usermod -aG uucp"), HasSubstr("administrator"), HasSubstr("==\"8002\"")));
  ZR_Platform().messageBox = messageBox;
}

TEST(DeviceMessages, ACutterThatIsNotFoundGetsAdviceForItsConnection) {
  const struct {
    const char* brand;
    PortKind kind;
    long error;
    const char *port, *window, *texts;
  } cases[] = {
      {"kov", PortKind::Serial, 19, "ttyS9", "", "The KOV Calder 24 was not found.It was looked for at ttyS9."},
      {"kovengraver", PortKind::Printer, 19, "", "Printer", "The KOV HaldenII was not found."},
      {"knk_force", PortKind::Tcp, 19, "", "Tcp", "The KNK Force was not found."},
      {"silhouette", PortKind::Usb, 19, "", "Silhouette", "The Silhouette SD was not found."},
      {"eclips2", PortKind::Usb, 18, "", "", "The Sizzix eclips 2 was not found."},
  };
  CZR_VyrnCutterList all;
  AddInstallerBundleCutters(all);
  for (const auto& its : cases) {
    CZR_VyrnCutter& cutter = *all.FindByShortName(its.brand);
    ZR_UserCutters().AddUnique(cutter);
    ZR_UserCutters().SetCurrent(&cutter);
    const PortKind before = std::exchange(cutter.GetSettings().portKind, its.kind);
    QString name, texts;
    InNextDialog(
        [&](QWidget* dialog) {
          name = dialog->objectName();
          for (const Code code : {"sMsg"_code, "sPrt"_code}) {
            if (const QWidget* const label = FindShown(dialog, code)) texts += label->property("text").toString();
          }
        },
        "ok  "_code);
    ZR_ReportDeviceError(its.error, {PortProblem::NotFound, its.port});
    EXPECT_EQ(name.toStdString(), "CZRNS_VyrnCutterNotFound" + std::string(its.window) + "WindowController");
    EXPECT_EQ(texts.toStdString(), its.texts);
    cutter.GetSettings().portKind = before;
  }
  ZR_UserCutters().Clear();
}
