// Texts that nobody should read in the settings file.
#pragma once

#include "core/settings/PrefsManager.h"

struct SecretKey {  // what the text is sealed with
  CZR_String password{}, salt{};
  unsigned iterations = 0;
};
const SecretKey& ZR_GetSettingsKey();  // from the build settings

CZR_String ZR_GetSecret(const CZR_PrefsManager& prefs, std::string_view name, const SecretKey& key);
// An empty text removes the secret. One that this key cannot open stays until it is replaced.
void ZR_SetSecret(CZR_PrefsManager& prefs, std::string_view name, const CZR_String& text, const SecretKey& key);
