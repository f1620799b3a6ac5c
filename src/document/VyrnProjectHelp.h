// What a project says of itself: notes for the library and the store, and help for whoever makes it.
#pragma once

#include <cstdint>
#include <vector>

#include "core/Bytes.h"
#include "core/text/String.h"

struct CZR_VyrnProjectHelp {
  enum class CutKind : int { Cut, PrintThenCut, Pattern, Font, Draw };
  enum class HelpKind : int { None, Text, Html };
  using enum CutKind;
  using enum HelpKind;
  struct File {
    CZR_String name{};  // without a folder
    Bytes data{};
    friend bool operator==(const File&, const File&) = default;
  };

  CZR_String title{}, author{}, email{}, website{}, notes{};
  CZR_String category{}, keywords[4]{}, description{};
  std::int64_t id = 0;    // the project's number in the store; 0: it is not from there
  CutKind cutKind = Cut;  // kept for the files that have it
  HelpKind helpKind = None;
  CZR_String helpText{};
  std::vector<File> helpFiles{};  // an "index.html", and the files that it shows
  friend bool operator==(const CZR_VyrnProjectHelp&, const CZR_VyrnProjectHelp&) = default;
};
