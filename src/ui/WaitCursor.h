// Shows the waiting pointer as long as this object lives: for work that is too short for a job's window.
#pragma once

class CZR_WaitCursor {
 public:
  CZR_WaitCursor();
  CZR_WaitCursor(const CZR_WaitCursor&) = delete;
  CZR_WaitCursor& operator=(const CZR_WaitCursor&) = delete;
  ~CZR_WaitCursor();
};
