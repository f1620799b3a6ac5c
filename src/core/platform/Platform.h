// What core/ needs of the windows' side. ui/qt/ fills it in at start, and a test as far as it needs it.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "core/Bytes.h"
#include "core/Code.h"

class CZR_Path;
class ClipboardAccess;
class JobWindow;
struct CZR_MessageBox;

struct Platform {
  std::function<std::unique_ptr<JobWindow>(std::string_view title)> jobWindow;  // empty: none is shown
  std::function<Code(const CZR_MessageBox&)> messageBox;                        // empty: Escape's answer
  std::function<bool(std::string_view address)> openUrl;                        // false: nothing opens it
  // Red, green, blue, alpha for each pixel of a drawing (SVG) in that size; empty: it cannot be read.
  std::function<Bytes(const CZR_Path& drawing, long width, long height)> renderPicture;
  ClipboardAccess* clipboard = nullptr;          // see Clipboard.h; null: there is none
  std::function<void()> forgetRecentProjects{};  // when all settings are reset: they have a file of their own
};
Platform& ZR_Platform();
