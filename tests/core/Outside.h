// What lies outside the program: files that it has written, and other programs that judge them.
#pragma once

#include <gtest/gtest.h>

#include "core/files/Path.h"
#include "core/platform/RunProgram.h"

// The test fails when there is no such file.
inline std::string ContentOf(const CZR_Path& file) {
  const std::optional<Bytes> bytes = file.ReadWholeFile();
  EXPECT_TRUE(bytes) << file.GetPath();
  return bytes ? std::string(ZR_AsText(*bytes)) : "";
}

// A program that must succeed; gives what it prints.
inline CZR_String Call(const std::vector<CZR_String>& arguments) {
  const ProgramResult result = ZR_RunProgram(arguments, std::chrono::seconds(200)).value_or(ProgramResult{-1});
  EXPECT_EQ(result.status, 0) << arguments[0] << ": " << result.output;
  return result.output;
}
