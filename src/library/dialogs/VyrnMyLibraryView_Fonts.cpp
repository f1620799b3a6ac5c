#include "library/dialogs/VyrnMyLibraryView_Fonts.h"

#include "canvas/VyrnControlMatUI.h"
#include "core/text/SharedTexts.h"
#include "core/text/Unicode.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/TreeDrawing.h"
#include "draw/Image.h"
#include "library/VyrnLibraryDb.h"
#include "library/dialogs/Placing.h"
#include "text/FontSample.h"
#include "text/FontUsage.h"
#include "text/SelectionText.h"
#include "text/VyrnObjectGroupText.h"
#include "text/dialogs/FontLists.h"
#include "tools/VyrnToolUI_Text.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kSampleColumn{1218};
constexpr TextId kLoadFont{29023};
}  // namespace Text

using Tab = CZR_VyrnMyLibraryView_Fonts;

constexpr int kKinds = 3;  // the letters follow them in the list
constexpr Code kFontKind = "mFvw"_code, kFontList = "lvFl"_code, kLoadFont = "mFld"_code, kFavorite = "bAfv"_code;

Tab::CZR_VyrnMyLibraryView_Fonts(CZR_VyrnWorkspaceUI& workspace) : GridTab(LibraryFonts), m_workspace(workspace) {}

void Tab::InitControls() {
  GridTab::InitControls();
  AttachControls({{"sbMl"_code, &m_splitBar}, {kFontKind, &m_kinds}, {kFavorite, &m_favorite}, {kFontList, &m_list}});
}

void Tab::SetupControls() {
  std::vector kinds{CZR_String(Text::kAllFonts), CZR_String(Text::kFavorites), CZR_String(Text::kFontsInUse)};
  for (char letter = 'A'; letter <= 'Z'; ++letter) kinds.push_back(std::string(1, letter));
  m_kinds.SetItems(kinds);
  m_splitBar.SetPos(300);
  m_list.hearsEachClick = true;  // the selected font may be for another text now
  m_list.SetColumns({{CZR_String(Text::kFontColumn), 150}, {CZR_String(Text::kSampleColumn), 120}});
  m_grid.m_OnActivate.Add([this](std::size_t index) { TypeLetter(index); });
  ShowFont(ZR_TextStyle().font);
  Reload();
}

void Tab::Refresh(Change what) {
  const bool mayBeOthersInUse =
      m_kind == FontKind::Used && HasAny(what, Change::Objects | Change::Pages | Change::Documents);
  if (mayBeOthersInUse || HasAny(what, Change::Fonts)) Reload();
}

void Tab::Reload() {
  if (m_kind == FontKind::Used) {
    CZR_VyrnFontUsage usage;
    if (m_workspace.GetDocument()) ZR_CountFonts(*m_workspace.GetDocument(), usage);
    m_workspace.GetFontList().SetUsedFonts(usage);
  }
  const CZR_VyrnFontList::Fonts& fonts = m_workspace.GetFontList().GetList(m_kind);
  const bool isFavorites = m_kind == FontKind::Listed;
  m_favorite.SetImage(isFavorites ? "addfavorite2.svg" : "addfavorite.svg");
  m_favorite.SetToolTip(CZR_String(isFavorites ? Text::kRemoveFavorite : Text::kAddFavorite));
  if (fonts == m_fonts) return;
  m_fonts = fonts;
  std::vector<CZR_ListViewRow> rows;
  for (const CZR_VyrnFontRef& font : m_fonts) {
    const auto sample = [font] {
      return ZR_MakeListPicture(
          110, 20, [&](CZR_DrawContext& context) { ZR_DrawFontSample(context, font, context.GetRect(), {}); });
    };
    rows.push_back({{{font.GetName()}, {.makePicture = sample}}});
  }
  m_list.SetRows(std::move(rows));
  const auto shown = std::ranges::find(m_fonts, m_letters->GetFont().GetName(), &CZR_VyrnFontRef::GetName);
  constexpr int kNone = -1;
  m_list.SelectRow(shown == m_fonts.end() ? kNone : int(shown - m_fonts.begin()));
}

void Tab::ShowFont(const CZR_VyrnFontRef& font) {
  m_letters.emplace(font);
  m_info.SetText(font.GetName());
  const auto draw = [this](std::size_t index, CZR_DrawContext& context, const CZR_Rect& rect) {
    const CZR_Color grey(0x646464u);
    const CZR_VyrnObjectGlyph* const letter = m_letters->GetDisplayShape(index);
    if (!letter) return;
    DrawFlags flags = DrawFlags::Fill | DrawFlags::CallerFill;
    if (m_letters->GetFont().IsOpenPath())  // its letters are single lines
      flags = DrawFlags::Stroke | DrawFlags::CallerStroke | DrawFlags::Hairline | DrawFlags::OutlineAll;
    const long margin = rect.Width() / 8;
    ZR_DrawFitted(*letter, context, {rect.left + margin, rect.top + margin, rect.right - margin, rect.bottom - margin},
                  flags, {&grey, &grey});
  };
  m_grid.SetItems({[this] { return m_letters->GetDisplayCount(); }, draw});
}

void Tab::TypeLetter(std::size_t index) {
  const CZR_VyrnObjectGlyph* const letter = m_letters->GetDisplayShape(index);
  const bool isTyping = m_workspace.GetCurrentPage() && m_workspace.GetCurrentPage()->GetSelection().textEditActive;
  if (!letter || !(isTyping || ZR_NeedPage(m_workspace))) return;
  TextKind kind = TextKind::Straight;
  for (const TextKind curved : {TextKind::Vertical, TextKind::OnPath, TextKind::Arch}) {
    if (ZR_GetTextTool(curved) == m_workspace.GetDocument()->toolData.tool) kind = curved;
  }
  ZR_TextStyle().SetFont(m_letters->GetFont());
  ZR_TypeOnMat(m_workspace, ZR_Utf16ToUtf8(std::u16string(1, letter->GetCharacter())), kind);
  m_workspace.Changed(Change::Selection);
}

void Tab::OnKindChosen() {
  const int item = m_kinds.GetCurSel();
  m_kind = item < kKinds ? FontKind(item) : FontKind::All;
  Reload();
  if (item < kKinds) return;
  const std::string letter(1, char('A' + item - kKinds));
  const auto found = std::ranges::find_if(m_fonts, [&letter](const CZR_VyrnFontRef& font) {
    return ZR_IsEqualNoCase(font.GetName().substr(0, 1), letter);
  });
  if (found == m_fonts.end()) return;
  m_list.SelectRow(int(found - m_fonts.begin()));
  ShowFont(*found);
}

void Tab::OnFontChosen() {
  if (m_list.GetSelectedItem() < 0) return;
  const CZR_VyrnFontRef font = m_fonts[std::size_t(m_list.GetSelectedItem())];
  ShowFont(font);
  // A font that is chosen while a text is typed is for the next letters. The text stays as it is.
  CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  const CZR_VyrnObjectGroupText* const typed =
      page && page->GetSelection().textEditActive ? ZR_GetSingleText(page->GetSelection()) : nullptr;
  ZR_ApplyFont(typed && typed->GetSelection().GetCount() == 0 ? nullptr : page, font);
}

void Tab::FillMenu(CZR_Menu& menu) const {
  menu.AppendItem(kLoadFont, CZR_String(Text::kLoadFont));
  menu.AppendSeparator();
  GridTab::FillMenu(menu);
}

bool Tab::OnCommand(Code command) {
  CZR_VyrnFontList& fonts = m_workspace.GetFontList();
  switch (command) {
    case kFontKind:
      OnKindChosen();
      return true;
    case kFontList:
      OnFontChosen();
      return true;
    case kLoadFont:
      ZR_ShowFontFileDialog();
      return true;
    case kFavorite:
      if (m_list.GetSelectedItem() < 0) return true;
      if (m_kind == FontKind::Listed)
        fonts.RemoveListedFont(m_letters->GetFont());
      else
        fonts.AddListedFont(m_letters->GetFont());
      Reload();
      return true;
  }
  return GridTab::OnCommand(command);
}
