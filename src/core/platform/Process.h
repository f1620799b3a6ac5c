// Other copies of the program.
#pragma once

#include <string_view>
#include <vector>

long ZR_GetProcessId();  // names the folders that belong to one run

// A running copy of this program that has the same user.
bool ZR_IsEditionProcess(long pid);
std::vector<long> ZR_FindEditionProcesses();                // this process among them
std::vector<long> ZR_FindProcesses(std::string_view name);  // the user's, with exactly that name
