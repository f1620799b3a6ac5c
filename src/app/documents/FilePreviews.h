// What the file panels show of the marked project, drawing or picture.
#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "core/files/Path.h"

class CZR_Image;

class FilePreviews {
 public:
  ~FilePreviews() { ++*m_asked; }  // who is still reading gives up, as when another file is asked for

  // On any thread. Empty: there is nothing to be seen, or it would take too long.
  std::function<CZR_Image(const CZR_Path& file, long side)> GetReader() const;

 private:
  std::shared_ptr<std::atomic<int>> m_asked = std::make_shared<std::atomic<int>>(0);
};
