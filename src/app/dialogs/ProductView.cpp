#include "app/dialogs/ProductView.h"

#include "core/ProgramVersion.h"
#include "draw/DrawContext.h"
#include "draw/Icon.h"

namespace Text {
constexpr TextId kSlogan{10054};
constexpr TextId kCopyright{10055};
}  // namespace Text

namespace {
constexpr double kLeft = 24, kMessageTop = 200;
constexpr DrawColor kText{0x4a3a2au}, kFaint{0x7a6a5au};  // on the picture, which is light on every desktop
}  // namespace

void ProductView::SetMessage(std::string_view text) {
  m_message = CZR_String(text);
  Redraw();
}

void ProductView::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  static const CZR_Icon picture("splash_morrowline.svg");
  const CZR_Rect area = GetClientRect();
  context.DrawIcon(picture, {0, 0, double(area.Width()), double(area.Height())});
  const double bottom = double(area.Height()) - 20;
  CZR_String version;
  version = ZR_FormatText("Version %d.%03d", kProgramVersion.major, kProgramVersion.minor);
  context.SelectFont({.size = 12});
  context.SetColor(kText);
  context.DrawText(version, kLeft, bottom);
  context.DrawText(m_message, kLeft, kMessageTop);
  context.SelectFont({.size = 11});
  context.SetColor(kFaint);
  context.DrawText(CZR_String(Text::kSlogan) + CZR_String(Text::kCopyright), kLeft, bottom - 18);
}
