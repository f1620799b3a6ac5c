// Other copies of the program, and the programs that open addresses.
#pragma once

#include <string_view>
#include <vector>

#include "core/text/String.h"

long ZR_GetProcessId();  // names the folders that belong to one run

// A running copy of this program that has the same user.
bool ZR_IsEditionProcess(long pid);
std::vector<long> ZR_FindEditionProcesses();  // this one among them

class CZR_Url {
 public:
  explicit CZR_Url(std::string_view address) : m_address(address) {}
  bool Launch() const;  // in the user's browser, or what else the address asks for; false: nothing opens it

 private:
  CZR_String m_address;
};
