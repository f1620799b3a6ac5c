#include "text/dialogs/VyrnFontMissingDialog.h"

#include "text/dialogs/FontLists.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlStaticText.h"

namespace {

constexpr Code kIgnoreAll = "No!!"_code;

class CZR_VyrnFontMissingDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnFontMissingDialog(const CZR_String& name) : m_missingName(name) {}
  CZR_VyrnFontRef replacement;

  bool OnCommand(Code command) override {
    if (command != "bIgA"_code) return CZR_Dialog::OnCommand(command == "bRep"_code ? "ok  "_code : command);
    EndDialog(kIgnoreAll);
    return true;
  }

 private:
  void InitControls() override { AttachControls({{"sFnt"_code, &m_name}, {"mFnt"_code, &m_list}}); }
  void SetupControls() override { ZR_FillFontList(m_list, m_fonts); }

  // The next one in the alphabet is often of its family.
  void UpdateControlsFromData() override {
    m_name.SetText(m_missingName);
    const auto next =
        std::ranges::find_if(m_fonts, [this](const auto& font) { return font.GetName() > m_missingName; });
    if (next != m_fonts.end()) m_list.SetCurSel(int(next - m_fonts.begin()));
  }

  bool UpdateDataFromControls() override {
    const auto index = std::size_t(m_list.GetCurSel());
    if (index < m_fonts.size()) replacement = m_fonts[index];
    return index < m_fonts.size();
  }

  const CZR_String m_missingName;
  const CZR_VyrnFontList::Fonts m_fonts = ZR_FontList().GetList();
  CZR_ControlStaticText m_name;
  CZR_ControlDropList m_list;
};

}  // namespace

bool ZR_AskForMissingFonts(CZR_VyrnDocument& document) {
  CZR_VyrnFontUsage usage;
  ZR_CountFonts(document, usage);
  std::map<CZR_String, CZR_VyrnFontRef> replacements;
  for (const auto& [name, use] : usage) {
    if (name.empty() || !use.font.IsMissing()) continue;
    CZR_VyrnFontMissingDialog dialog(name);
    const Code answer = dialog.DoModal("CZRNS_VyrnFontMissingWindowController");
    if (answer == kIgnoreAll) break;
    if (answer == "ok  "_code) replacements[name] = dialog.replacement;
  }
  if (!replacements.empty()) ZR_ReplaceFonts(document, replacements);
  return !replacements.empty();
}
