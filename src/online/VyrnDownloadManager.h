// What was asked of the store in this run, and what came of it.
#pragma once

#include "online/VyrnOnlineAccount.h"

class CZR_VyrnDownloadManager {
 public:
  enum class State { Waiting, Done, Failed };
  struct Download {
    CZR_VyrnDownloadManagerItem item;
    State state = State::Waiting;
  };

  const std::vector<Download>& GetDownloads() const { return m_downloads; }
  void Add(const Order& order);  // one that is listed is fetched again
  void RemoveDone();
  // Fetches all that are not done, as a job. Only a whole file of its kind reaches the library. Gives how many failed.
  int Run(const CZR_VyrnOnlineAccount& account);

 private:
  std::vector<Download> m_downloads;
};

CZR_VyrnDownloadManager& ZR_Downloads();
