// The language of texts and help.
#pragma once

#include "core/files/Path.h"
#include "core/settings/Settings.h"

struct LanguageSettings {
  // In upper case; empty or "EN" is English. It is there from the start, and Load leaves it alone.
  CZR_String lang_code{};
  void ReadSetupLanguageFile(const CZR_Path& file);  // the installer's choice, "pt_br;" for PT-BR; deletes the file
  CZR_Path GetHelpFilePath(std::string_view name, const CZR_Path& folder) const;  // in that language, if there is one
};
