// The store on the web. It has four requests below one address: /login, /sync, /share, and the
// download of pages and files.
#pragma once

#include "core/files/Path.h"
#include "core/net/Url.h"
#include "core/settings/ShareAccounts.h"
#include "library/VyrnLibraryDb.h"

// One design that the store has for the user.
struct CZR_VyrnDownloadManagerItem {
  CZR_String name{}, type{};  // the file's name without its ending, and the ending
  std::uint64_t size = 0;     // bytes; 0: not known
  CZR_String address{};
};
using Order = std::vector<CZR_VyrnDownloadManagerItem>;

// <order><design id name kind size address/>…</order>: an answer of the store, or an order file. None: it is none.
std::optional<Order> ZR_ReadOrder(std::string_view xml);

// A value, which workers copy. Requests block; after any failure, and after Cancel, they give none. If the store no
// longer accepts the token, the user is signed out.
class CZR_VyrnOnlineAccount {
 public:
  static CZR_VyrnOnlineAccount FromSettings();
  static void Remember(const ShareAccount& account);  // in the settings; an empty one signs out

  CZR_String storeAddress{};  // without a '/' at its end; empty: there is no store
  ShareAccount user{};
  std::chrono::seconds patience{20};

  bool IsSignedIn() const { return !storeAddress.empty() && !user.token.empty(); }
  bool IsSafe() const;  // https, or this machine: nothing is sent to any other store
  CZR_String Resolve(std::string_view link, std::string_view page = {}) const;  // as a whole address
  bool IsOfStore(std::string_view address) const;                               // true: the address gets the token

  std::optional<ShareAccount> SignIn(const CZR_String& name, const CZR_String& password, CZR_VyrnProgress*) const;
  // Gives the user's designs of these LibraryTypes, but for those that he has: `held` are their numbers.
  std::optional<Order> CheckSync(unsigned types, const LibraryFileIds& held, CZR_VyrnProgress* progress) const;
  std::optional<Bytes> Get(std::string_view link, std::size_t limit, CZR_VyrnProgress* progress) const;
  bool Share(std::span<const FormField> fields, CZR_VyrnProgress* progress) const;

 private:
  std::optional<Bytes> Ask(std::string_view link, const std::function<std::optional<Bytes>(CZR_Url&)>& send) const;
  std::optional<Bytes> Post(std::string_view link, std::span<const FormField> fields, CZR_VyrnProgress*) const;
};

LibraryFileIds ZR_GetHeldIds(unsigned types);  // of all libraries; main thread
