// The program's version, as users, reports and the update server know it.
#pragma once

struct ProgramVersion {
  long major = 0, minor = 0;
};
inline constexpr ProgramVersion kProgramVersion{2, 24};
