#include "online/VyrnDownloadManager.h"
#include "tests/core/WebServer.h"
#include "tests/library/Shelf.h"

using Account = CZR_VyrnOnlineAccount;

TEST(Store, OnlyASafeStoreGetsTheToken) {
  for (const char* address : {"https://a.example", "http://localhost:80/shop", "http://127.0.0.1", "http://[::1]:9"})
    EXPECT_TRUE(Account{address}.IsSafe()) << address;
  for (const char* address : {"", "http://a.example", "http://localhost.a.example", "http://127.0.0.1:80@a.example"})
    EXPECT_FALSE(Account{address}.IsSafe()) << address;
  const Account account{"https://a.example/shop"};
  const std::tuple<const char*, const char*, bool> links[] = {
      {"b?c=d:e", "https://a.example/shop/x/b?c=d:e", true},
      {"?p=2", "https://a.example/shop/x/y?p=2", true},
      {"/shop/z", "https://a.example/shop/z", true},
      {"//b.example/shop/", "https://b.example/shop/", false},
      {"https://a.example/shop.b/", "https://a.example/shop.b/", false}};
  for (const auto& [link, whole, isOfStore] : links) {
    EXPECT_EQ(account.Resolve(link, "https://a.example/shop/x/y?p=1/2"), whole);
    EXPECT_EQ(account.IsOfStore(whole), isOfStore) << whole;
  }
}

TEST(Store, OnlyAWholeDesignReplacesTheOlderCopy) {
  GetAppFolders().CreateFolders();
  CZR_VyrnMyLibraryManager& library = ZR_Library(Library::Designs);
  const std::string older = MakeDesign(7, "Older"), newer = MakeDesign(7, "Newer");
  const CZR_Path copy = Put(library.GetOwnFolder() / "mine.vyrn", older);
  library.AddFile(copy);
  library.AddFavorite(*CZR_VyrnFileEntry::FromFile(copy));
  const WebServer elsewhere([&](const std::string& request) {
    return WebServer::Answer(request.find("secret") == request.npos ? newer : "");
  });
  const WebServer store([&](const std::string& request) {
    const std::string whole = WebServer::Answer(newer);
    if (request.starts_with("GET /stalls")) return std::string();
    if (request.starts_with("GET /cut")) return whole.substr(0, whole.size() - 9);
    if (request.starts_with("GET /errs")) return WebServer::Answer(newer, "500 No");
    if (request.starts_with("GET /moved"))
      return WebServer::Answer("", "302 Found\r\nLocation: " + elsewhere.GetAddress());
    return request.starts_with("GET /page") ? WebServer::Answer("<html/>") : whole;
  });
  Account account{store.GetAddress(), {"ann", "secret"}, std::chrono::seconds(1)};

  const Order broken{
      {"a", "vyrn", 0, "stalls"}, {"a", "vyrn", 0, "cut"},  {"a", "vyrn", 0, "errs"},
      {"a", "vyrn", 0, "page"},   {"a", "vyrn", 5, "1"},    {"../x", "vyrn", 0, "2"},
      {"a", "sh", 0, "3"},        {"a", "vyrnpat", 0, "4"}, {"a", "vyrn", 0, "file://" + copy.GetPath()}};
  CZR_VyrnDownloadManager failing, working;
  failing.Add(broken);
  EXPECT_EQ(failing.Run(account), std::ssize(broken));
  EXPECT_EQ(ContentOf(copy), older);
  EXPECT_THAT(library.GetDownloadsFolder().GetChildPaths(), testing::IsEmpty());
  EXPECT_FALSE((library.GetDownloadsFolder() / "../x.vyrn").FileExists());
  EXPECT_FALSE(account.CheckSync(1, {}, nullptr)) << "an answer that is no list does not say that nothing is missing";

  account.patience = std::chrono::seconds(100);
  // An address that is not known to be this machine stands for any plain one; a proxy would read the token.
  EXPECT_FALSE(account.Get(CZR_String("http://0.0.0.0" + store.GetAddress().substr(16)), 1 << 20, nullptr));
  unsetenv("no_proxy");
  setenv("http_proxy", elsewhere.GetAddress().c_str(), 1);
  EXPECT_EQ(account.Get("page", 99, nullptr), ZR_AsBytes("<html/>"));
  unsetenv("http_proxy");

  working.Add({{"a", "vyrn", newer.size(), "moved"}});
  EXPECT_EQ(working.Run(account), 0);
  EXPECT_EQ(ContentOf(copy), newer);
  for (const FolderKind list : {FolderKind::Favorites, FolderKind::RecentDownloads})
    EXPECT_THAT(Titles(Load(library, list)), testing::ElementsAre("Newer"));
}
