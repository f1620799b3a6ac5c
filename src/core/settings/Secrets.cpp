#include "core/settings/Secrets.h"

#include "core/crypto/SealedData.h"

const SecretKey& ZR_GetSettingsKey() {
  static const SecretKey key{.password = ZR_SETTINGS_PASSWORD, .salt = ZR_SETTINGS_SALT, .iterations = 100};
  return key;
}

CZR_String ZR_GetSecret(const CZR_PrefsManager& prefs, std::string_view name, const SecretKey& key) {
  Bytes sealed;
  if (!prefs.Get(name, sealed)) return {};
  return ZR_DecryptString(ZR_AsText(sealed), key.password, key.salt, key.iterations).value_or(CZR_String());
}

void ZR_SetSecret(CZR_PrefsManager& prefs, std::string_view name, const CZR_String& text, const SecretKey& key) {
  // If an equal text were encrypted again, the setting would look changed, and replace what another program has saved.
  if (ZR_GetSecret(prefs, name, key) == text) return;
  if (text.empty())
    prefs.RemoveKey(name);
  else
    prefs.Set(name, ZR_EncryptString(text, key.password, key.salt, key.iterations));
}
