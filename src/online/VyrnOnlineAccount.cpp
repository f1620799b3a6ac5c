#include "online/VyrnOnlineAccount.h"

#include <fmt/format.h>

#include "core/settings/Settings.h"
#include "core/settings/ShareAccounts.h"
#include "core/settings/groups/GeneralSettings.h"
#include "core/text/Numbers.h"
#include "core/threads/MainQueue.h"
#include "core/xml/XmlReader.h"
#include "library/VyrnMyLibraryManager.h"

using Account = CZR_VyrnOnlineAccount;

constexpr std::size_t kMostOfAnswer = 16'000'000;

std::optional<Order> ZR_ReadOrder(std::string_view xml) {
  CZR_XmlReader reader;
  if (!reader.ParseMemory(xml) || reader.GetRootElement().GetName() != "order") return {};
  Order order;
  for (const CZR_XmlElement element : reader.GetRootElement().GetChildren()) {
    const auto text = [&](std::string_view name) { return element.GetAttribute(name).GetText(); };
    if (element.GetName() != "design") continue;
    order.push_back({text("name"), text("kind"), ZR_StringToULong(text("size")), text("address")});
  }
  return order;
}

Account Account::FromSettings() {
  const ShareAccount& user = ZR_Settings<AccountSettings>().share_accounts[0];
  Account account{CZR_String(ZR_Trim(ZR_Settings<GeneralSettings>().store_address))};
  while (account.storeAddress.ends_with('/')) account.storeAddress.pop_back();
  // A token is for the store that gave it.
  if (ZR_AsText(user.data) == account.storeAddress) account.user = user;
  return account;
}

void Account::Remember(const ShareAccount& account) {
  ZR_Settings<AccountSettings>().share_accounts[0] = account;
  ZR_StoreSettings();
}

bool Account::IsSafe() const { return storeAddress.starts_with("https://") || CZR_Url(storeAddress).IsLoopback(); }

CZR_String Account::Resolve(std::string_view link, std::string_view page) const {
  const std::size_t first = link.find_first_of(":/?#");
  if (first != link.npos && link[first] == ':') return CZR_String(link);
  const std::string base = page.empty() ? storeAddress + "/" : std::string(page.substr(0, page.find_first_of("?#")));
  const std::size_t host = base.find("//");
  std::size_t kept = base.rfind('/') + 1;  // how much of the base stays in front of the link: its folder
  if (first == 0) kept = base.size();      // "?page=2" and "#top" are for the same page
  if (link.starts_with('/')) kept = base.find('/', host + 2);
  if (link.starts_with("//")) kept = host;
  return base.substr(0, kept) + std::string(link);
}

bool Account::IsOfStore(std::string_view address) const { return IsSafe() && address.starts_with(storeAddress + "/"); }

std::optional<Bytes> Account::Ask(std::string_view link,
                                  const std::function<std::optional<Bytes>(CZR_Url&)>& send) const {
  const CZR_String address = Resolve(link);
  CZR_Url url(address, patience);
  // An order or a page may name any address: nothing is taken from a peer that cannot be checked.
  if (!IsSafe() || !(address.starts_with("https://") || (url.IsLoopback() && CZR_Url(storeAddress).IsLoopback())))
    return {};
  if (IsOfStore(address)) url.SetToken(user.token);
  std::optional<Bytes> answer = send(url);
  if (url.WasUnauthorized() && IsOfStore(address) && IsSignedIn())
    ZR_CallOnMain([this] {
      if (FromSettings().user == user) Remember({});
    });
  return answer;
}

std::optional<Bytes> Account::Post(std::string_view link, std::span<const FormField> fields,
                                   CZR_VyrnProgress* progress) const {
  return Ask(link, [&](CZR_Url& url) { return url.Post(fields, kMostOfAnswer, progress); });
}

std::optional<Bytes> Account::Get(std::string_view link, std::size_t limit, CZR_VyrnProgress* progress) const {
  return Ask(link, [&](CZR_Url& url) { return url.Get(limit, progress); });
}

std::optional<ShareAccount> Account::SignIn(const CZR_String& name, const CZR_String& password,
                                            CZR_VyrnProgress* progress) const {
  const FormField fields[] = {{"user", name}, {"password", password}};
  const Bytes answer = Post("login", fields, progress).value_or(Bytes());
  const std::string_view token = ZR_Trim(ZR_AsText(answer));
  // The token goes into a header, which takes only such characters.
  const auto isVisible = [](char c) { return c > ' ' && c < 127; };
  if (token.empty() || token.size() > 4096 || !std::ranges::all_of(token, isVisible)) return {};
  return ShareAccount{name, CZR_String(token), ZR_AsBytes(storeAddress)};
}

std::optional<Order> Account::CheckSync(unsigned types, const LibraryFileIds& held, CZR_VyrnProgress* progress) const {
  const FormField fields[] = {{"scope", std::to_string(types)}, {"ids", fmt::to_string(fmt::join(held, ","))}};
  const std::optional<Bytes> answer = Post("sync", fields, progress);
  return answer ? ZR_ReadOrder(ZR_AsText(*answer)) : std::nullopt;
}

bool Account::Share(std::span<const FormField> fields, CZR_VyrnProgress* progress) const {
  return Post("share", fields, progress).has_value();
}

LibraryFileIds ZR_GetHeldIds(unsigned types) {
  LibraryFileIds ids;
  for (const Library library : {Library::Designs, Library::Fonts, Library::Patterns, Library::Projects})
    ZR_Library(library).GetIndex().GetFileIds(ids, types);
  return ids;
}
