// What a job has, in the user's words: "8 texts", and not the 39 letters that these are cut as.
#pragma once

#include <unordered_map>

#include "core/text/String.h"
#include "cutting/jobs/CutGroups.h"

class CZR_VyrnPage;

struct Things {
  CutObjects objects{};  // of the page
  CZR_String name{};     // with their number
};

class UsersThings {
 public:
  explicit UsersThings(CZR_VyrnPage& page);
  Things Of(const CutObjects& objects, std::size_t copies = 1) const;  // of a job; the number is that in all

 private:
  std::unordered_map<std::int64_t, CZR_VyrnObject*> m_things;  // by places in the page's order
};

// "1 piece|%d pieces"
CZR_String ZR_SayCount(std::size_t count, TextId oneAndMany);
