// Signing in and out, and the tab of the options that has the store's address.
#include "core/MessageBox.h"
#include "core/settings/groups/GeneralSettings.h"
#include "core/threads/Job.h"
#include "online/dialogs/Store.h"
#include "ui/OptionsPane.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlEditBox.h"
#include "ui/controls/ControlStaticText.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kLogin{1429}, kLogout{1430}, kSignInRefused{3065}, kNoStore{29101}, kStoreUnsafe{29102};
constexpr TextId kSigningIn{29103}, kNeedsNameAndPassword{29104};
}  // namespace Text

namespace {

using Account = CZR_VyrnOnlineAccount;

class CZR_VyrnPublishLoginDialog : public CZR_Dialog {
  void InitControls() override {
    AttachControls({{"sSto"_code, &m_store}, {"eUsr"_code, &m_name}, {"ePwd"_code, &m_password}});
  }
  void UpdateControlsFromData() override { m_store.SetText(m_account.storeAddress); }

  bool UpdateDataFromControls() override {
    const CZR_String name(ZR_Trim(m_name.GetText())), password = m_password.GetText();
    if (name.empty() || password.empty()) {
      ZR_MessageBoxById(Text::kNeedsNameAndPassword);
      return false;
    }
    std::optional<ShareAccount> user;
    const JobEnd end = ZR_RunJob(CZR_String(Text::kSigningIn), [&](CZR_VyrnProgress& progress) {
      user = m_account.SignIn(name, password, &progress);
      return user.has_value();
    });
    if (end == JobEnd::Failed) ZR_MessageBoxById(Text::kSignInRefused);
    if (end == JobEnd::Done) Account::Remember(*user);
    return end == JobEnd::Done;
  }

  const Account m_account = Account::FromSettings();
  CZR_ControlStaticText m_store;
  CZR_ControlEditBox m_name, m_password;
};

class CZR_VyrnOptionsFenmarPane : public OptionsPane {
 public:
  using OptionsPane::OptionsPane;

  bool OnCommand(Code command) override {
    constexpr unsigned kOfAllKinds = 15;
    if (command == m_signIn.GetCode())
      ZR_SignInOrOut();
    else if (command == m_sync.GetCode())
      ZR_ShowMissingDesigns(kOfAllKinds);
    else
      return OptionsPane::OnCommand(command);
    UpdateControlsFromData();
    return true;
  }

 private:
  void InitControls() override {
    AttachControls({{"eSto"_code, &m_box}, {"bLgI"_code, &m_signIn}, {"bSyn"_code, &m_sync}});
  }
  void OnEditEnd(CZR_Control&) override {
    m_address = CZR_String(ZR_Trim(m_box.GetText()));
    UpdateControlsFromData();
  }
  void UpdateControlsFromData() override {
    m_box.SetText(m_address);
    m_signIn.SetText(ZR_GetSignInTitle());
    const bool isInUse = !m_address.empty() && m_address == ZR_Settings<GeneralSettings>().store_address;
    m_signIn.Enable(isInUse);
    m_sync.Enable(isInUse);
  }

  CZR_String& m_address = Bind<CZR_String>(&Settings::store_address);
  CZR_ControlEditBox m_box;
  CZR_ControlButton m_signIn, m_sync;
};

}  // namespace

bool ZR_HasStore() { return !Account::FromSettings().storeAddress.empty(); }

bool ZR_NeedStore() {
  const Account account = Account::FromSettings();
  if (!account.IsSafe()) ZR_MessageBoxById(account.storeAddress.empty() ? Text::kNoStore : Text::kStoreUnsafe);
  return account.IsSafe();
}

bool ZR_NeedSignIn() {
  return ZR_NeedStore() &&
         (Account::FromSettings().IsSignedIn() ||
          CZR_VyrnPublishLoginDialog().DoModal("CZRNS_VyrnPublishLoginWindowController") == Answer::kOk);
}

void ZR_SignInOrOut() {
  if (!Account::FromSettings().IsSignedIn()) {
    ZR_NeedSignIn();
    return;
  }
  Account::Remember({});
  ZR_CloseStoreWindow();  // the window's pages are those of the user who signs out
}

CZR_String ZR_GetSignInTitle() {
  const Account account = Account::FromSettings();
  return account.IsSignedIn() ? CZR_String(ZR_FormatText(CZR_String(Text::kLogout), account.user.user))
                              : CZR_String(Text::kLogin);
}

std::unique_ptr<OptionsPane> ZR_MakeStorePane(Unit unit) { return std::make_unique<CZR_VyrnOptionsFenmarPane>(unit); }

Commands ZR_StoreCommands() {
  using Workspace = CZR_VyrnWorkspaceUI;
  // NewDesigns and LibraryProjects, with two more bits that this program's library has no files for.
  constexpr unsigned kDesignsAndProjects = 0xF0;
  // After most of these commands the user may be signed in or out, which a menu shows.
  static constexpr Change kUser = Change::Settings;
  static constexpr Command rows[] = {
      {.code = "mBuy"_code, .run = [](Workspace&, long) { ZR_ToggleStoreWindow(); }, .hasAddress = ZR_HasStore},
      {.code = "mDWM"_code,
       .run =
           [](Workspace& main, long) {
             ZR_ShowDownloadManager();
             main.Changed(kUser);
           },
       .hasAddress = ZR_HasStore},
      {.code = "mSnc"_code,
       .run =
           [](Workspace& main, long) {
             ZR_ShowMissingDesigns(kDesignsAndProjects);
             main.Changed(kUser);
           },
       .hasAddress = ZR_HasStore},
      {.code = "mShr"_code,
       .run =
           [](Workspace& main, long) {
             ZR_ShowShareProjectWindow(main);
             main.Changed(kUser);
           },
       .enabled = NeedsDocument,
       .hasAddress = ZR_HasStore},
      {.code = "mLgI"_code,
       .run =
           [](Workspace& main, long) {
             ZR_SignInOrOut();
             main.Changed(kUser);
           },
       .title = [](Workspace&, long) { return ZR_GetSignInTitle(); },
       .hasAddress = ZR_HasStore},
  };
  return rows;
}
