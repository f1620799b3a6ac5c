// The designs that were ordered from the store since the program started, and whether they have been loaded.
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
  void Add(const Order& order);  // a design that is in the list is loaded again
  void RemoveDone();
  // Loads all that are not done, as a job. Only complete files of the right kind reach the library.
  // Gives the number of failures.
  int Run(const CZR_VyrnOnlineAccount& account);

 private:
  std::vector<Download> m_downloads;
};

CZR_VyrnDownloadManager& ZR_Downloads();
