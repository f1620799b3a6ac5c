// What the windows' side gives: ui/qt/ fills it in at start, a test as far as it needs it.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "core/Code.h"

class JobWindow;
class MainQueue;
struct CZR_MessageBox;

struct Platform {
  MainQueue* queue = nullptr;                                                   // null: the plain one
  std::function<std::unique_ptr<JobWindow>(std::string_view title)> jobWindow;  // empty: none is shown
  std::function<Code(const CZR_MessageBox&)> messageBox;                        // empty: Escape's answer
  std::function<bool(std::string_view address)> openUrl;                        // false: nothing opens it
};
Platform& ZR_Platform();
