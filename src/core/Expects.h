// What a function counts on its caller for. Where it does not hold, a test ends there; the program logs it and goes on.
#pragma once

#define ZR_EXPECTS(condition) ((condition) ? static_cast<void>(0) : ZR_TellUnexpected(#condition, __PRETTY_FUNCTION__))

void ZR_TellUnexpected(const char* condition, const char* function);
void ZR_GoOnWhenUnexpected();  // for the program's main function: no user loses work that could still be saved
