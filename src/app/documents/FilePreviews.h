// What the file panels show of the selected project, drawing or picture.
#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "core/files/Path.h"

class CZR_Image;

class FilePreviews {
 public:
  ~FilePreviews() { ++*m_asked; }  // a reader that is still busy gives up, as when another file is selected

  // Gives a function that any thread may call. It gives an empty picture if there is nothing to see,
  // or it would take too long.
  std::function<CZR_Image(const CZR_Path& file, long side)> GetReader() const;

 private:
  std::shared_ptr<std::atomic<int>> m_asked = std::make_shared<std::atomic<int>>(0);
};
