// The store's pages. A link to an order downloads it; one that leaves the store opens in the user's browser.
#include "core/MessageBox.h"
#include "core/threads/Job.h"
#include "online/dialogs/Store.h"
#include "ui/ControlButton.h"
#include "ui/ControlHtmlView.h"
#include "ui/Dialog.h"

namespace Text {
constexpr TextId kOpeningStore{29112}, kStoreSilent{29113};
}

namespace {

class CZR_VyrnStoreDialog : public CZR_Dialog {
 public:
  bool GoHome() { return Navigate(m_account.Resolve("store?v=2")); }
  bool IsOfCurrentAccount() const {
    const CZR_VyrnOnlineAccount now = CZR_VyrnOnlineAccount::FromSettings();
    return now.storeAddress == m_account.storeAddress && now.user == m_account.user;
  }

  bool OnCommand(Code command) override {
    if (command == "bHom"_code) return GoHome(), true;
    if (command != m_back.GetCode()) return CZR_Dialog::OnCommand(command);
    m_history.pop_back();
    ShowPage();
    return true;
  }

 private:
  struct Page {
    CZR_String address;
    Bytes html;
  };

  void InitControls() override {
    AttachControls({{"uWeb"_code, &m_view}, {"bBck"_code, &m_back}});
    m_view.m_OnLink.Add([this](const CZR_String& link) {
      if (!link.starts_with('#')) Navigate(m_account.Resolve(link, m_history.back().address));
    });
  }

  bool Navigate(const CZR_String& address) {
    if (!m_account.IsOfStore(address))
      return (address.starts_with("https://") || address.starts_with("http://")) && CZR_Url(address).Launch();
    std::optional<Bytes> answer;
    const JobEnd end = ZR_RunJob(CZR_String(Text::kOpeningStore), [&](CZR_VyrnProgress& progress) {
      return (answer = m_account.Get(address, &progress)).has_value();
    });
    if (end == JobEnd::Failed) ZR_MessageBoxById(Text::kStoreSilent);
    if (end != JobEnd::Done) return false;
    if (const std::optional<Order> order = ZR_ReadOrder(ZR_AsText(*answer))) {
      ZR_Download(*order);
      if (CZR_VyrnOnlineAccount::FromSettings().storeAddress == m_account.storeAddress)
        m_account = CZR_VyrnOnlineAccount::FromSettings();  // the user may have signed in for it
      return false;
    }
    m_history.push_back({address, std::move(*answer)});
    ShowPage();
    return true;
  }

  void ShowPage() {
    m_view.SetHtml(ZR_AsText(m_history.back().html));
    m_back.Enable(m_history.size() > 1);
  }

  CZR_VyrnOnlineAccount m_account = CZR_VyrnOnlineAccount::FromSettings();
  std::vector<Page> m_history;
  CZR_ControlHtmlView m_view;
  CZR_ControlButton m_back;
};

std::unique_ptr<CZR_VyrnStoreDialog> g_window;

}  // namespace

bool ZR_IsStoreWindowShown() { return g_window && g_window->IsVisible(); }

void ZR_ToggleStoreWindow() {
  if (g_window && (g_window->IsVisible() || g_window->IsOfCurrentAccount()))
    return g_window->Show(!g_window->IsVisible());
  if (!ZR_NeedStore()) return;
  g_window = std::make_unique<CZR_VyrnStoreDialog>();
  if (g_window->CreateWindow("CZRNS_VyrnStoreWindowController") && g_window->GoHome())
    g_window->Show(true);
  else
    g_window.reset();
}

void ZR_CloseStoreWindow() { g_window.reset(); }
