#include "core/settings/ShareAccounts.h"

#include "core/settings/Secrets.h"

namespace {
struct Keys {
  const char *user, *token, *data;
};
constexpr Keys kKeys[] = {{"share_username", "stoken", "user_ds"}, {"share_username2", "stoken2", "user_ds2"}};

// The token opens only together with its user name. The numbers must stay, or stored tokens are lost.
SecretKey MakeTokenKey(const CZR_String& user) {
  const std::size_t length = user.size();
  return {
      .password = user + std::to_string(length * 37), .salt = std::to_string(length * 11 + 4703), .iterations = 550};
}

ShareAccount LoadAccount(const CZR_PrefsManager& prefs, const Keys& keys) {
  ShareAccount account;
  prefs.Get(keys.user, account.user);
  prefs.Get(keys.data, account.data);
  account.token = ZR_GetSecret(prefs, keys.token, MakeTokenKey(account.user));
  return account.user.empty() || account.token.empty() ? ShareAccount() : account;
}
}  // namespace

ShareAccounts ZR_LoadShareAccounts(const CZR_PrefsManager& prefs) {
  return {LoadAccount(prefs, kKeys[0]), LoadAccount(prefs, kKeys[1])};
}

void ZR_StoreShareAccounts(CZR_PrefsManager& prefs, const ShareAccounts& accounts) {
  for (std::size_t i = 0; i < accounts.size(); ++i) {
    const ShareAccount& account = accounts[i];
    // An account that cannot be read stays, too, while there is no new one.
    if (LoadAccount(prefs, kKeys[i]) == account) continue;
    for (const char* key : {kKeys[i].user, kKeys[i].token, kKeys[i].data}) prefs.RemoveKey(key);
    if (account.user.empty() || account.token.empty()) continue;
    prefs.Set(kKeys[i].user, account.user);
    prefs.Set(kKeys[i].data, account.data);
    ZR_SetSecret(prefs, kKeys[i].token, account.token, MakeTokenKey(account.user));
  }
}
