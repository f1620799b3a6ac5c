// Keeps what message boxes say while it lives, and answers them.
#pragma once

#include "core/MessageBox.h"
#include "core/platform/Platform.h"

struct Messages {
  ~Messages() { ZR_Platform().messageBox = before; }

  std::vector<std::string> told;
  Code answer = "ok  "_code;
  decltype(Platform::messageBox) before = std::exchange(ZR_Platform().messageBox, [this](const CZR_MessageBox& box) {
    told.push_back(box.text);
    return answer;
  });
};
