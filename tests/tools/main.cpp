// The tools live in a real window.
#include <gtest/gtest.h>

#include "document/DocumentHooks.h"
#include "project/ProjectPageCodec.h"
#include "ui/qt/Application.h"

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  Application application(argc, argv);
  ZR_DocumentHooks().codec = ZR_MakePageCodec;
  return RUN_ALL_TESTS();
}
