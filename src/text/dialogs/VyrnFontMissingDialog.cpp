#include "text/dialogs/VyrnFontMissingDialog.h"

#include <set>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "draw/FontStyles.h"
#include "text/VyrnObjectGroupText.h"
#include "text/dialogs/FontLists.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlStaticText.h"

namespace {

constexpr Code kLoadFont = "bLod"_code, kReplace = "bRep"_code, kIgnoreAll = "bIgA"_code;
using Fonts = CZR_VyrnFontList::Fonts;

std::set<char16_t> FindLetters(const CZR_VyrnDocument& document, const CZR_String& font) {
  std::set<char16_t> letters;
  for (const auto& page : document.GetPages()) {
    page->GetRoot().Walk([&](const CZR_VyrnObject& object) {
      if (object.GetKind() != ObjectKind::Glyph) return;
      const auto& letter = static_cast<const CZR_VyrnObjectGlyph&>(object);
      if (!letter.IsWhiteSpace() && letter.GetLetterStyle().font.GetName() == font)
        letters.insert(letter.GetCharacter());
    });
  }
  return letters;
}

// "KaushanScript-Regular" in words: other releases of a font have blanks there.
CZR_String InWords(const CZR_String& name) {
  CZR_String words;
  for (const char letter : name) {
    if (std::isupper(static_cast<unsigned char>(letter)) && !words.empty() &&
        std::islower(static_cast<unsigned char>(words.back())))
      words += ' ';
    words += letter == '-' ? ' ' : letter;
  }
  return words;
}

// How long the words are that both begin with.
std::size_t CountAlike(const CZR_String& name, const CZR_String& other) {
  const auto endsAt = [](const CZR_String& text, std::size_t at) { return at == text.size() || text[at] == ' '; };
  auto alike = std::size_t(std::ranges::mismatch(name, other).in1 - name.begin());
  while (alike > 0 && !(endsAt(name, alike) && endsAt(other, alike))) --alike;
  return alike;
}

// The font to propose. Of those that have all letters it is the plainest one whose name is most alike ("Arial" for
// "Arial Narrow"), or else the standard font, or else the first.
int ProposeFont(const Fonts& fonts, const CZR_String& missing, const std::set<char16_t>& letters) {
  struct Candidate {     // compared member by member: the least is proposed
    bool isLast;         // its name is not alike, and it is not the standard font
    std::size_t unlike;  // letters of the missing font's name that it lacks
    std::size_t length;  // of its own name
    int index;
    auto operator<=>(const Candidate&) const = default;
  };
  std::vector<Candidate> order;
  const CZR_VyrnFontRef* const standard = ZR_FontList().GetDefaultFont();
  for (int i = 0; i < int(fonts.size()); ++i) {
    const CZR_String& name = fonts[std::size_t(i)].GetName();
    const std::size_t alike = CountAlike(InWords(name), InWords(missing));
    const bool isLast = alike == 0 && !(standard && standard->GetName() == name);
    order.push_back({isLast, InWords(missing).size() - alike, isLast ? 0 : name.size(), i});
  }
  std::ranges::sort(order);
  const std::set<std::string> files = ZR_FindFontFilesWith(letters);
  const auto hasLetters = [&](const Candidate& each) {
    const CZR_VyrnFontRef& font = fonts[std::size_t(each.index)];
    if (font.GetSource() == CZR_VyrnFontRef::Source::System && !files.contains(font.GetPath().GetPath())) return false;
    const FontFace* const face = font.GetFace();  // it stays in memory
    return face && std::ranges::all_of(letters, [face](char16_t letter) { return face->HasGlyph(letter); });
  };
  const auto found = std::ranges::find_if(order, hasLetters);
  if (order.empty()) return -1;
  return found == order.end() ? order.front().index : found->index;
}

bool IsFound(const CZR_VyrnFontRef& missing) {
  return ZR_FontList().FindForText(missing.GetSource(), missing.GetName()).has_value();
}

class CZR_VyrnFontMissingDialog : public CZR_Dialog {
 public:
  CZR_VyrnFontMissingDialog(const CZR_VyrnFontRef& missing, std::set<char16_t> letters)
      : m_missing(missing), m_letters(std::move(letters)) {}
  CZR_VyrnFontRef replacement;

  bool OnCommand(Code command) override {
    if (command == kLoadFont) {
      ZR_ShowFontFileDialog();
      if (IsFound(m_missing))
        EndDialog(Answer::kCancel);
      else
        ShowFonts();
      return true;
    }
    if (command == kIgnoreAll) {
      EndDialog(Answer::kNo);
      return true;
    }
    return CZR_Dialog::OnCommand(command == kReplace ? Answer::kOk : command);
  }

 private:
  void InitControls() override { AttachControls({{"sFnt"_code, &m_name}, {"mFnt"_code, &m_list}}); }
  void SetupControls() override { ShowFonts(); }
  void UpdateControlsFromData() override { m_name.SetText(m_missing.GetName()); }

  void ShowFonts() {
    m_fonts = ZR_FontList().GetList();
    ZR_FillFontList(m_list, m_fonts);
    m_list.SetCurSel(ProposeFont(m_fonts, m_missing.GetName(), m_letters));
  }

  bool UpdateDataFromControls() override {
    const auto index = std::size_t(m_list.GetCurSel());
    if (index < m_fonts.size()) replacement = m_fonts[index];
    return index < m_fonts.size();
  }

  const CZR_VyrnFontRef m_missing;
  const std::set<char16_t> m_letters;
  Fonts m_fonts;
  CZR_ControlStaticText m_name;
  CZR_ControlDropList m_list;
};

}  // namespace

bool ZR_AskForMissingFonts(CZR_VyrnDocument& document) {
  CZR_VyrnFontUsage usage;
  ZR_CountFonts(document, usage);
  std::map<CZR_String, CZR_VyrnFontRef> replacements;
  for (const auto& [name, use] : usage) {
    // The answer to an earlier question may have brought the font.
    if (name.empty() || !use.font.IsMissing() || IsFound(use.font)) continue;
    CZR_VyrnFontMissingDialog dialog(use.font, FindLetters(document, name));
    const Code answer = dialog.DoModal("CZRNS_VyrnFontMissingWindowController");
    if (answer == Answer::kNo) break;
    if (answer == Answer::kOk) replacements[name] = dialog.replacement;
  }
  ZR_FindMissingFonts(document);
  if (!replacements.empty()) ZR_ReplaceFonts(document, replacements);
  return !replacements.empty();
}
