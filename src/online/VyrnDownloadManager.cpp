#include "online/VyrnDownloadManager.h"

#include "core/files/RelativePath.h"
#include "core/threads/Job.h"
#include "core/threads/MainQueue.h"
#include "library/VyrnMyLibraryManager.h"

namespace Text {
constexpr TextId kDownloading{29100};
}

constexpr std::size_t kMostBytes = 512'000'000;

// Downloads an item, on the worker. Gives the library that has it now.
static std::optional<Library> Fetch(const CZR_VyrnOnlineAccount& account, const CZR_VyrnDownloadManagerItem& item,
                                    CZR_VyrnProgress& progress) {
  const CZR_String name = item.name + "." + item.type;
  const std::optional<Library> library = ZR_FindLibraryFor(CZR_Path(name));
  if (!library || !ZR_IsPlainName(name) || name.starts_with('.')) return {};
  const std::optional<Bytes> bytes = account.Get(item.address, kMostBytes, &progress);
  if (!bytes || (item.size != 0 && bytes->size() != item.size)) return {};
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("download." + CZR_Path(name).GetExtension());
  bool isAdded = file.WriteWholeFile(ZR_AsText(*bytes));
  if (isAdded) ZR_CallOnMain([&] { isAdded = ZR_Library(*library).AddDownload(file, name); });
  file.DeleteFile();
  return isAdded ? library : std::nullopt;
}

void CZR_VyrnDownloadManager::Add(const Order& order) {
  std::set<CZR_String> addresses;
  for (const CZR_VyrnDownloadManagerItem& item : order) addresses.insert(item.address);
  std::erase_if(m_downloads, [&](const Download& download) { return addresses.contains(download.item.address); });
  for (const CZR_VyrnDownloadManagerItem& item : order) m_downloads.push_back({item});
}

void CZR_VyrnDownloadManager::RemoveDone() {
  std::erase_if(m_downloads, [](const Download& download) { return download.state == State::Done; });
}

int CZR_VyrnDownloadManager::Run(const CZR_VyrnOnlineAccount& account) {
  int failed = 0;
  std::set<Library> changed;
  ZR_RunJob(CZR_String(Text::kDownloading), [&](CZR_VyrnProgress& progress) {
    for (auto& [item, state] : m_downloads) {
      if (state == State::Done || progress.IsCancelled()) continue;
      progress.SetStatus(item.name);
      const std::optional<Library> library = Fetch(account, item, progress);
      if (library) {
        changed.insert(*library);
        state = State::Done;
      } else if (progress.IsCancelled()) {
        state = State::Waiting;
      } else {
        state = State::Failed;
        ++failed;
      }
    }
    return true;
  });
  for (const Library library : changed) ZR_Library(library).m_OnChange.Fire({});
  return failed;
}

CZR_VyrnDownloadManager& ZR_Downloads() {
  static CZR_VyrnDownloadManager manager;
  return manager;
}
