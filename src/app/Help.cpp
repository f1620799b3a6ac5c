/*
 * Opens the help document and the program's web pages, and asks the update server for a newer
 * version. Web pages are looked up in a table by their WebPage value, while the update address
 * comes from the settings or, if they have none, from the build. The two functions that tell
 * whether there is a page or an update server test the same addresses that the opening and
 * checking functions use. Whatever cannot be done ends in a message to the user.
 */
#include "app/Help.h"

#include "core/MessageBox.h"
#include "core/net/Url.h"
#include "core/platform/System.h"
#include "core/settings/groups/GeneralSettings.h"
#include "core/settings/groups/LanguageSettings.h"
#include "core/threads/Job.h"
#include "online/VersionCheck.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlStaticText.h"

namespace Text {
constexpr TextId kNoBrowser{3031}, kNoSupportPage{3097};
constexpr TextId kUpdateCheckFailed{10011}, kUpToDate{10012}, kUpdates{10014};
constexpr TextId kNoAddress{22040}, kNoHelp{22041}, kNoHelpViewer{22042}, kNewerVersion{22043};
}  // namespace Text

namespace {

// One row for each WebPage, in that order.
constexpr struct {
  // May be empty: then ZR_HasWebPage returns false and ZR_OpenWebPage shows a message instead of
  // starting a browser.
  std::string_view address;
  TextId ifNotOpened;
} kPages[] = {{ZR_SHOP_ADDRESS, Text::kNoBrowser},
              {ZR_FORUM_ADDRESS, Text::kNoBrowser},
              {ZR_TUTORIALS_ADDRESS, Text::kNoBrowser},
              {ZR_SUPPORT_ADDRESS, Text::kNoSupportPage}};

class CZR_VyrnUpdateAvailableDialog : public CZR_Dialog {
 public:
  CZR_VyrnUpdateAvailableDialog(ProgramVersion latest, const CZR_String& address)
      : m_latest(latest), m_address(address) {}

 private:
  void InitControls() override {
    AttachControls({{"sVer"_code, &m_version}, {"sLnk"_code, &m_link}});
    // The text must take four numbers in this order: the new version's major and minor, then those
    // of the running program.
    m_version.SetText(ZR_FormatText(CZR_String(Text::kNewerVersion), m_latest.major, m_latest.minor,
                                    kProgramVersion.major, kProgramVersion.minor));
    m_link.SetURL(m_address);
  }

  ProgramVersion m_latest;
  CZR_String m_address;
  CZR_ControlStaticText m_version;
  CZR_ControlStaticLink m_link;
};

}  // namespace

static CZR_String GetUpdateServer() {
  const CZR_String& chosen = ZR_Settings<GeneralSettings>().update_address;
  return chosen.empty() ? ZR_UPDATE_ADDRESS : chosen;
}

// The value is used as an index without a check, so a new WebPage needs its row in kPages.
bool ZR_HasWebPage(WebPage page) { return !kPages[int(page)].address.empty(); }
bool ZR_HasUpdates() { return !GetUpdateServer().empty(); }

void ZR_OpenHelpDocument() {
  CZR_Path help;
  // The help in the user's language comes first: with "de" as the code, "Zandrel Help de.pdf".
  // Only if that cannot be set is the general file tried, and the message appears when both fail.
  if (!help.SetToResource("Zandrel Help " + ZR_Settings<LanguageSettings>().lang_code + ".pdf") &&
      !help.SetToResource("Zandrel Help.pdf"))
    return ZR_MessageBoxById(Text::kNoHelp, CZR_Path().SetToResourceFolder().GetPath());
  if (!CZR_System::OpenFile(help)) ZR_MessageBoxById(Text::kNoHelpViewer, help.GetPath());
}

void ZR_OpenWebPage(WebPage page) {
  const auto& [address, ifNotOpened] = kPages[int(page)];
  if (address.empty()) return ZR_MessageBoxById(Text::kNoAddress);
  if (!CZR_Url(address).Launch()) ZR_MessageBoxById(ifNotOpened, address);
}

// The update server's address is also the web page from which users load the program.
void ZR_CheckForUpdates() {
  const CZR_String server = GetUpdateServer();
  if (server.empty()) return ZR_MessageBoxById(Text::kNoAddress);
  // Filled by the job and read after it has ended. It holds a value only if the job succeeded, so
  // both returns below must stay ahead of its first use.
  std::optional<VersionCheck> check;
  const JobEnd end = ZR_RunJob(CZR_String(Text::kUpdates), [&](CZR_VyrnProgress& progress) {
    check = VersionCheck::Query(server, &progress);
    return check.has_value();
  });
  // The user has stopped the check, so there is nothing to tell.
  if (end == JobEnd::Cancelled) return;
  if (end == JobEnd::Failed) return ZR_MessageBoxById(Text::kUpdateCheckFailed);
  if (check->IsNewer()) {
    CZR_VyrnUpdateAvailableDialog(check->latest, server).DoModal("CZRNS_VyrnUpdateAvailableWindowController");
    return;
  }
  CZR_MessageBox{
      .flags = ZR_MB_OK | ZR_MB_ICONINFO, .title = CZR_String(Text::kUpdates), .text = CZR_String(Text::kUpToDate)}
      .Show();
}
