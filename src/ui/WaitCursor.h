// The pointer asks the user to wait, as long as this lives: for what is too short for a job's window.
#pragma once

class CZR_WaitCursor {
 public:
  CZR_WaitCursor();
  CZR_WaitCursor(const CZR_WaitCursor&) = delete;
  CZR_WaitCursor& operator=(const CZR_WaitCursor&) = delete;
  ~CZR_WaitCursor();
};
