#include "app/start/Languages.h"

#include <algorithm>

#include "core/MessageBox.h"
#include "core/resources/Resources.h"
#include "core/settings/groups/LanguageSettings.h"

namespace Text {
constexpr TextId kLanguage{3192};
constexpr TextId kLanguageAfterRestart{3193};
}  // namespace Text

namespace {

struct Language {
  std::string_view code, folder;
  Code command = 0;  // 0: only the installer chooses it
};

constexpr Language kLanguages[] = {
    {"EN", "en.lproj", "mlEN"_code},
    {"DE", "de.lproj", "mlDE"_code},
    {"ES", "es.lproj", "mlES"_code},
    {"FR", "fr.lproj", "mlFR"_code},
    {"IT", "it.lproj", "mlIT"_code},
    {"JA", "ja.lproj", "mlJA"_code},
    {"NL", "nl.lproj", "mlNL"_code},
    {"PT", "pt-PT.lproj", "mlPT"_code},
    {"RU", "ru.lproj", "mlRU"_code},
    {"ZH", "zh-Hans.lproj", "mlZH"_code},
    {"ZH-HANS", "zh-Hans.lproj"},
    {"ZH-HANT", "zh-Hant.lproj", "mlZT"_code},
    {"NO", "no.lproj"},
};

const Language* FindCommand(Code command) {
  const auto* const found = std::ranges::find(kLanguages, command, &Language::command);
  return command != 0 && found != std::end(kLanguages) ? found : nullptr;
}

CZR_Path GetFolder(const Language& language) {
  return CZR_Path().SetInFolder(language.folder, CZR_Path().SetToResourceFolder());
}

}  // namespace

bool SelectLanguageBundle(std::string_view code) {
  const auto* const found = std::ranges::find(kLanguages, code, &Language::code);
  if (found != std::end(kLanguages) && code != "EN") return ZR_SetLanguageBundle(GetFolder(*found));
  ZR_ReleaseLanguageBundle();
  return true;
}

bool ZR_HasLanguage(Code command) {
  const Language* const language = FindCommand(command);
  return language && GetFolder(*language).IsDirectory();
}

bool ZR_IsLanguage(Code command) {
  const auto* const chosen = std::ranges::find(kLanguages, ZR_Settings<LanguageSettings>().lang_code, &Language::code);
  return command == (chosen == std::end(kLanguages) ? "mlEN"_code : chosen->command);
}

void ZR_SetLanguage(Code command) {
  const Language* const language = FindCommand(command);
  if (!language || !SelectLanguageBundle(language->code)) return;
  ZR_Settings<LanguageSettings>().lang_code = CZR_String(language->code);
  CZR_MessageBox{.flags = ZR_MB_OK | ZR_MB_ICONINFO,
                 .title = CZR_String(Text::kLanguage),
                 .text = CZR_String(Text::kLanguageAfterRestart)}
      .Show();
}
