// Other copies of the program.
#pragma once

#include <vector>

long ZR_GetProcessId();  // names the folders that belong to one run

// Whether that is a running copy of this program, of the same user. Editions of the program, for the cutters of one
// maker, have other names and folders of their own.
bool ZR_IsEditionProcess(long pid);
std::vector<long> ZR_FindEditionProcesses();  // this process among them
