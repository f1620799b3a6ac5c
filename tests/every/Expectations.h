// The commands of which less is asked than of others, and when two reports say the same.
#pragma once

#include <gtest/gtest.h>

#include <charconv>

#include "app/commands/CommandTable.h"

inline bool IsAmong(const Command& command, std::initializer_list<Code> codes) {
  return std::ranges::count(codes, command.code) > 0;
}

inline bool IsAmong(const Command& command, Commands rows) {
  return &command >= rows.data() && &command < rows.end().base();
}

// Another document, or none, is shown after them.
inline bool LeavesTheDocument(const Command& command) {
  return IsAmong(command, {"new "_code, "clos"_code, "clsa"_code, "quit"_code, 4000, 5000});
}

// Confirmed, they would write over the sample, or leave the machine.
inline bool IsOnlyCancelled(const Command& command) {
  return IsAmong(command, {"save"_code, "svas"_code, "prnt"_code, "mCut"_code});
}

// What is hidden or locked, and the mat, stay as they are when edits are undone.
inline bool IsNoStep(const Command& command) {
  return IsAmong(command,
                 {"mObh"_code, "mObH"_code, "mObs"_code, "mObl"_code, "mObL"_code, "mObk"_code, "mLsw"_code,
                  "mLhd"_code, "mLvt"_code, "mLlk"_code, "mLun"_code, "mLlt"_code, "mMoH"_code, "mMoV"_code}) ||
         IsAmong(command, ZR_MatSizeCommands()) || IsAmong(command, ZR_MaterialSizeCommands());
}

constexpr double kUndoRounds = 1e-9, kFilesRound = 0.02;

inline bool IsNearly(std::string_view a, std::string_view b, double within) {
  while (!a.empty() && !b.empty()) {
    double x = 0, y = 0;
    const auto first = std::from_chars(a.begin(), a.end(), x), second = std::from_chars(b.begin(), b.end(), y);
    const bool areNumbers = first.ec == std::errc() && second.ec == std::errc();
    if (areNumbers ? !(std::abs(x - y) < within) : a.front() != b.front()) return false;
    a = {areNumbers ? first.ptr : a.begin() + 1, a.end()};
    b = {areNumbers ? second.ptr : b.begin() + 1, b.end()};
  }
  return a.empty() && b.empty();
}

inline testing::AssertionResult AreAlike(const std::string& expected, const std::string& found, double within) {
  const std::vector<CZR_String> a = CZR_String(expected).Split("\n"), b = CZR_String(found).Split("\n");
  const auto [first, second] = std::ranges::mismatch(
      a, b, [&](const CZR_String& x, const CZR_String& y) { return x == y || IsNearly(x, y, within); });
  if (first == a.end() && second == b.end()) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "line " << first - a.begin() + 1 << " of the report should be\n"
                                     << (first == a.end() ? "(none)" : *first) << "\nand is\n"
                                     << (second == b.end() ? "(none)" : *second);
}
