#include "app/dialogs/XAppSplashScreen.h"

#include "core/threads/MainQueue.h"

void CZR_XAppSplashScreen::SetMessageById(TextId text) {
  constexpr std::chrono::milliseconds kPatience{400};
  if (std::chrono::steady_clock::now() - m_start < kPatience) return;
  if (!IsVisible()) {
    if (!CreateWindow("CZRNS_VyrnSplashScreenWindowController")) return;
    Show(true);
  }
  if (text != TextId{}) m_product.SetMessage(CZR_String(text));
  bool isPainted = false;
  ZR_AfterOnMain(std::chrono::milliseconds(20), [&] { isPainted = true; });
  ZR_RunMainUntil([&] { return isPainted; });
}
