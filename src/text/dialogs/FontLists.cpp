#include "text/dialogs/FontLists.h"

#include "core/MessageBox.h"
#include "core/files/FreeName.h"
#include "core/files/VyrnAppFolders.h"
#include "core/settings/groups/GeneralSettings.h"
#include "text/FontSample.h"
#include "text/SelectionText.h"
#include "ui/Menu.h"
#include "ui/Theme.h"
#include "ui/controls/ControlDropList.h"
#include "ui/windows/FileDialog.h"

namespace Text {
constexpr TextId kFontLoadedTitle{3026};
constexpr TextId kCannotLoadFont{3028};
constexpr TextId kFontLoaded{3145}, kFontKept{15102}, kLoadFontFiles{15103}, kFontsLoaded{15106}, kFontsKept{15107};
}  // namespace Text

static CZR_Color ToColor(const Rgb& color) { return {color.red, color.green, color.blue}; }

// Draws each font's name, and behind it the sample.
void ZR_DrawFontsInMenu(CZR_Menu& menu) {
  menu.SetItemDrawer(300, 20, [&menu](const ZR_MENU_DRAWITEM& item) {
    constexpr long kMargin = 8;
    const Theme theme = ZR_GetTheme();
    const Rgb color = item.highlighted ? Rgb{1, 1, 1} : menu.IsItemEnabled(item.command) ? theme.text : theme.faintText;
    const CZR_String name = menu.GetItemText(item.command);
    ZR_DrawLabel(item.context, name, {kMargin, 0, item.width, item.height}, color);
    const CZR_VyrnFontRef* const font = ZR_FontList().FindByName(name);
    if (!font || !ZR_Settings<GeneralSettings>().show_font_menu_sample) return;
    const CZR_Rect sample{ZR_MeasureLabel(name) + 2 * kMargin, 6, long(item.width), long(item.height) - 2};
    ZR_DrawFontSample(item.context, *font, sample, ToColor(color), 1, ZR_GetSampleWords());
  });
}

void ZR_FillFontList(CZR_ControlDropList& list, const CZR_VyrnFontList::Fonts& fonts, std::string_view last) {
  constexpr long kWidth = 260, kHeight = 28;
  std::vector<CZR_String> names;
  for (const CZR_VyrnFontRef& font : fonts) names.push_back(font.GetName());
  if (!last.empty()) names.emplace_back(last);
  list.SetItems(names);
  if (!ZR_Settings<GeneralSettings>().show_font_menu_sample) return;
  const auto shown = std::make_shared<const CZR_VyrnFontList::Fonts>(fonts);  // each row has a copy of the painter
  list.SetItemPainter(kWidth, kHeight, [shown](CZR_DrawContext& context, int item) {
    if (std::size_t(item) >= shown->size()) return;
    ZR_DrawFontSample(context, (*shown)[std::size_t(item)], {0, 0, kWidth, kHeight}, ToColor(ZR_GetTheme().text), 0.65,
                      ZR_GetSampleWords());
  });
}

// Gives the copy of the file, or an equal file that was there; none: the copy cannot be written.
static std::optional<CZR_Path> CopyToMyFonts(const CZR_Path& file) {
  const CZR_Path copy = CZR_Path().SetInFolder(file.GetFilename(), GetAppFolders()[AppFolder::MyFonts]);
  if (copy.FileExists() && copy.ReadWholeFile() == file.ReadWholeFile()) return copy;
  return file.CopyFileTo(ZR_FindFreeName(copy), false);
}

void ZR_ShowFontFileDialog() {
  CZR_FileDialogParams params{.title = CZR_String(Text::kLoadFontFiles), .multiple = true};
  params.filters.AddFilterPatterns("Font Files (*.ttf, *.otf, *.opf)", {"*.ttf", "*.otf", "*.opf"});
  params.filters.AddFilter("*.ttf");
  params.filters.AddFilter("*.otf");
  params.filters.AddAllFiles();
  ZR_AddFontFiles(ZR_OpenFiles(params).paths);
}

// Files that are in the list already are passed over, but for fonts of single lines: these have always been read again.
bool ZR_AddFontFiles(const CZR_PathList& paths) {
  std::vector<CZR_String> added;
  bool areFonts = true, areKept = true;
  for (const CZR_Path& path : paths) {
    CZR_VyrnFontRef font;
    if (!font.SetFontFile(path) || !font.GetFace()) {
      ZR_MessageBoxById(Text::kCannotLoadFont, path.GetFilename());
      areFonts = false;
      continue;
    }
    const std::optional<CZR_Path> copy = CopyToMyFonts(path);
    if (!ZR_FontList().AddFontFile(copy.value_or(path))) {
      if (!font.IsOpenPath()) continue;
      ZR_FontList().Reload();
    }
    areKept &= copy.has_value();
    added.push_back(font.GetName());
  }
  if (added.empty()) return areFonts;
  const CZR_String text =
      added.size() == 1 ? ZR_FormatText(CZR_String(areKept ? Text::kFontKept : Text::kFontLoaded), added.front())
                        : ZR_FormatText(CZR_String(areKept ? Text::kFontsKept : Text::kFontsLoaded), added.size());
  CZR_MessageBox{ZR_MB_OK | ZR_MB_ICONINFO, CZR_String(Text::kFontLoadedTitle), text}.Show();
  return areFonts;
}
