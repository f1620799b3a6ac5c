// The user's accounts with the services that designs are shared on, as the settings keep them.
#pragma once

#include <array>

#include "core/settings/PrefsManager.h"

struct ShareAccount {
  CZR_String user{}, token{};  // an account has both
  Bytes data{};                // the service's own
  friend bool operator==(const ShareAccount&, const ShareAccount&) = default;
};
using ShareAccounts = std::array<ShareAccount, 2>;  // the store's is the first; the other is only kept

struct AccountSettings {  // a group, see Settings.h
  ShareAccounts share_accounts{};
};

ShareAccounts ZR_LoadShareAccounts(const CZR_PrefsManager& prefs);
void ZR_StoreShareAccounts(CZR_PrefsManager& prefs, const ShareAccounts& accounts);
