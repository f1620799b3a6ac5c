#include "panels/sections/VyrnPropertiesSectionUI4Hints.h"

#include "core/settings/groups/LanguageSettings.h"

static constexpr Code kHome = "bHom"_code;

static constexpr const char* kPages[Hint::Count] = {
    "index",     "select_objects",    "edit_shapes", "drawing", "add_text",    "zoom_in",   "zoom_out",
    "hand_tool", "transform_objects", "weld",        "import",  "trace_image", "cut_apart", "colors"};

void CZR_VyrnPropertiesSectionUI4Hints::InitControls() {
  AttachControls({{"bBak"_code, &m_back}, {"bFor"_code, &m_forward}, {"uHlp"_code, &m_view}});
  m_view.m_OnPage.Add([this](const HtmlView& view) {
    m_back.Enable(view.CanGoBack());
    m_forward.Enable(view.CanGoForward());
  });
}

void CZR_VyrnPropertiesSectionUI4Hints::ShowPage(int page) {
  CZR_Path folder;
  if (page >= 0 && page < Hint::Count && folder.SetToResource("Hints"))
    m_view.Open(ZR_Settings<LanguageSettings>().GetHelpFilePath(kPages[page], folder));
}

bool CZR_VyrnPropertiesSectionUI4Hints::OnCommand(Code command) {
  if (command == m_back.GetCode())
    m_view.GoBack();
  else if (command == m_forward.GetCode())
    m_view.GoForward();
  else if (command == kHome)
    ShowPage(Hint::Home);
  else
    return false;
  return true;
}
