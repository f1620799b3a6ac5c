// States what a function expects of its caller. If that does not hold, a test ends there, and the
// program logs it and goes on.
#pragma once

#define ZR_EXPECTS(condition) ((condition) ? static_cast<void>(0) : ZR_TellUnexpected(#condition, __PRETTY_FUNCTION__))

void ZR_TellUnexpected(const char* condition, const char* function);
void ZR_GoOnWhenUnexpected();  // the program's main function calls it: no user must lose work that could still be saved
