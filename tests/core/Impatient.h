// A user who cancels a job once it has asked him a number of times.
#pragma once

#include "core/threads/Job.h"

struct Impatient : CZR_VyrnProgress {
  explicit Impatient(long times) : patience(times) {}

  void SetStatus(std::string_view) override {}
  void SetProgress(long, long) override {}
  bool IsCancelled() const override { return ++asked > patience; }

  const long patience;
  mutable long asked = 0;
};
