// The tests of the front need the application object.
#include <gtest/gtest.h>

#include "ui/qt/Application.h"

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  Application application(argc, argv);
  return RUN_ALL_TESTS();
}
