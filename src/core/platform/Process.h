// Other copies of the program.
#pragma once

#include <vector>

long ZR_GetProcessId();  // names the folders that belong to one run

// A running copy of this program that has the same user.
bool ZR_IsEditionProcess(long pid);
std::vector<long> ZR_FindEditionProcesses();  // this process among them
