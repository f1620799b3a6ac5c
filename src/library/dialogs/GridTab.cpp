/*
 * Gives the tabs of the library's windows their common behaviour: a slider that sets the size of
 * the grid's cells, and a menu for the store. GridTabs keeps the tabs in the order of the strip,
 * so that the selected index finds the tab that fills the menu and receives its commands. At least
 * one tab must have been added before the menu opens or a command arrives.
 */
#include "library/dialogs/GridTab.h"

#include "draw/Image.h"
#include "online/dialogs/Store.h"

namespace Text {
constexpr TextId kMissingDesigns{29003}, kDownloads{29004};
}

// The slider's 4 to 9 become a pitch of 40 to 90; it starts at 5, so at 50.
constexpr long kPitchStep = 10;
constexpr Code kCellSize = "sTsz"_code, kSignInOrOut = "mLgI"_code, kMissingDesigns = "mSMy"_code,
               kDownloads = "mDWM"_code;

void GridTab::InitControls() {
  AttachControls({{"uThm"_code, &m_grid}, {kCellSize, &m_size}, {"sInf"_code, &m_info}});
  m_size.SetRange(4, 9);
  m_size.SetPos(5);
  m_grid.SetPitch(m_size.GetPos() * kPitchStep);
}

// The functions hold a reference to `entries`, not a copy, so the list must live as long as the
// grid uses them.
GridTab::Grid::Items GridTab::ItemsOf(const Entries& entries) {
  return {.count = [&entries] { return entries.size(); },
          .draw = [&entries](Grid::Index index, CZR_DrawContext& context,
                             const CZR_Rect& rect) { entries[index]->DrawThumbnail(context, rect); },
          .getSlow = [&entries](Grid::Index index) { return entries[index]->GetSlowThumbnail(); }};
}

// Without a store the menu stays empty. The store's lists also need a scope and a signed-in user.
void GridTab::FillMenu(CZR_Menu& menu) const {
  if (!ZR_HasStore()) return;
  menu.AppendItem(kSignInOrOut, ZR_GetSignInTitle());
  if (m_scope == 0 || !CZR_VyrnOnlineAccount::FromSettings().IsSignedIn()) return;
  menu.AppendItem(kMissingDesigns, CZR_String(Text::kMissingDesigns));
  menu.AppendItem(kDownloads, CZR_String(Text::kDownloads));
}

bool GridTab::OnCommand(Code command) {
  switch (command) {
    case kCellSize:
      m_grid.SetPitch(m_size.GetPos() * kPitchStep);
      return true;
    case kSignInOrOut:
      ZR_SignInOrOut();
      return true;
    case kMissingDesigns:
      ZR_ShowMissingDesigns(m_scope);
      return true;
    case kDownloads:
      ZR_ShowDownloadManager();
      return true;
  }
  return false;
}

GridTabs::GridTabs() {
  // Filled anew at each opening, because the selected tab and the sign-in may have changed since
  // the last one.
  button.m_OnOpening.Add([this](CZR_Menu& menu) {
    menu.RemoveAllItems();
    GetCurrent().FillMenu(menu);
  });
}

void GridTabs::Add(GridTab& tab, std::string_view layout, TextId title) {
  // A tab that the strip did not take must not be recorded, or the later indexes would no longer
  // match.
  if (strip.AddTab(tab, layout) < 0) return;
  tab.SetTitle(CZR_String(title));
  m_tabs.push_back(&tab);
  strip.SelectTab(0);
}

CZR_Image ZR_MakeListPicture(long width, long height, const std::function<void(CZR_DrawContext&)>& draw) {
  CZR_DrawContext context;
  context.CreateSurface(width, height, SurfaceKind::Rgb);
  context.FillAll(0xFFFFFF);
  draw(context);
  return context.CreateImage();
}
