// A disk that has trouble, for the whole program: a stand-in for a server that has gone and for a full stick.
#pragma once

#include <string>
#include <vector>

enum class DiskTrouble {
  None,
  Silent,  // whoever touches anything there waits until this ends
  Unread,  // names are still known, but no file can be opened
  Asleep,  // it answers a second after somebody has first touched it
  Full,    // nothing more gets there
};

// In that folder. The main thread never waits: for it the call fails, and is told below.
void ZR_SetDiskTrouble(DiskTrouble trouble, const std::string& folder = {});
bool ZR_IsDiskHanging();                   // Silent or Unread
std::vector<std::string> ZR_TakeFrozen();  // for which files the windows would have stood still
