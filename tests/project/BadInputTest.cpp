// Damaged files: a clear answer or a sensible document, in reasonable time.
//
// ZR_FUZZ_SECONDS makes the last test go on for so long; an input that ends the program is left as fuzz.vyrp… in the
// temporary folder, and belongs into fixtures/broken.
#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <random>

#include "project/ProjectFile.h"
#include "tests/core/Outside.h"
#include "tests/project/Samples.h"

namespace {

using Clock = std::chrono::steady_clock;

std::vector<CZR_Path> FilesIn(std::string_view folder) {
  std::vector<CZR_Path> files = CZR_Path(std::string(ZR_FIXTURES) + "/" + std::string(folder)).GetChildPaths();
  ZR_SortByFileName(files);
  return files;
}

// Opens it, and does with it what a user would at once: look at it and save it.
void TryFile(const CZR_Path& path, bool draws) {
  const auto start = Clock::now();
  CZR_VyrnDocument document;
  CZR_VyrnVyrpReader reader;
  if (reader.Read(path, document)) {
    EXPECT_GT(document.GetPageCount(), 0u);
    const WriteFlags flags = draws ? WriteFlags::None : WriteFlags::NoPreview;
    EXPECT_TRUE(CZR_VyrnVyrpWriter().Write(CZR_Path(path).ReplaceFilename("tried.vyrp5"), document, flags));
    EXPECT_TRUE(reader.Read(path, document, ReadFlags::IntoOpenDocument));
  } else {
    EXPECT_EQ(reader.GetError(), ProjectError::Unreadable);
    EXPECT_EQ(document.GetPageCount(), 0u);
  }
  EXPECT_LT(Clock::now() - start, std::chrono::seconds(30)) << path.GetPath();
}

void TryText(std::string_view text, std::string_view extension, bool draws = false) {
  const CZR_Path path = CZR_Path().SetInTemporaryFolder("fuzz." + std::string(extension));
  std::ofstream(path.GetPath(), std::ios::binary) << text;
  TryFile(path, draws);
}

class Mutator {
 public:
  explicit Mutator(unsigned seed) : m_random(seed) {}

  std::string Change(std::string text) {
    for (std::size_t i = 1 + Below(4); i > 0; --i) {
      switch (Below(6)) {
        case 0:
          text[Below(text.size())] = char(Below(256));
          break;
        case 1:
          text.erase(Below(text.size()), Below(60));
          break;
        case 2:
          text.insert(Below(text.size()), text.substr(Below(text.size()), Below(400)));
          break;
        case 3:
          ReplaceValue(text);
          break;
        case 4:
          MoveElement(text);
          break;
        case 5:
          Nest(text);
          break;
      }
      if (text.empty()) return " ";
    }
    return text;
  }
  std::size_t Below(std::size_t end) { return end ? m_random() % end : 0; }

 private:
  void ReplaceValue(std::string& text) {
    static constexpr std::string_view kValues[] = {"",
                                                   "-1",
                                                   "0",
                                                   "1e308",
                                                   "-1e308",
                                                   "nan",
                                                   "inf",
                                                   "9223372036854775807",
                                                   "-9223372036854775808",
                                                   "1e-9",
                                                   "true",
                                                   "1e15",
                                                   "0x7fffffffffffffff",
                                                   "4294967296",
                                                   "Mp:1e300,1 Ls:0,0 Z;",
                                                   "C",
                                                   "Cp:1,1,2,2,3,3 Z;"};
    const std::size_t start = text.find("=\"", Below(text.size()));
    const std::size_t end = start == text.npos ? start : text.find('"', start + 2);
    if (end != text.npos) text.replace(start + 2, end - start - 2, kValues[Below(std::size(kValues))]);
  }
  std::string TakeElement(std::string& text, bool keep) {
    const std::size_t start = text.find("\n<", Below(text.size()));
    if (start == text.npos) return {};
    const std::string name = text.substr(start + 2, text.find_first_of(" />", start + 2) - start - 2);
    const std::string closing = "</" + name + ">";
    const std::size_t close = text.find(closing, start);
    const std::size_t end = close == text.npos ? text.find('\n', start + 1) : close + closing.size();
    const std::string element = text.substr(start, end - start);
    if (!keep) text.erase(start, end - start);
    return element;
  }
  void MoveElement(std::string& text) {
    const std::string element = TakeElement(text, Below(2));
    text.insert(std::min(text.find('\n', Below(text.size())), text.size()), element);
  }
  void Nest(std::string& text) {
    const std::string element = TakeElement(text, true);
    const std::size_t inside = element.find('>');
    if (inside == element.npos) return;
    std::string nested = element;
    for (int i = 0; i < 5 && nested.size() < 20'000; ++i) nested = std::string(element).insert(inside + 1, nested);
    text.insert(std::min(text.find('\n', Below(text.size())), text.size()), nested);
  }

  std::mt19937 m_random;
};

TEST(BadInput, WhatOnceWentWrong) {
  for (const CZR_Path& path : FilesIn("broken")) {
    SCOPED_TRACE(path.GetFilename());
    TryText(ContentOf(path), path.GetExtension(), true);
  }
}

TEST(BadInput, DeepAndEndlessFilesAreRefused) {
  std::string groups, closing;
  for (int i = 0; i < 900; ++i) {
    groups += "<group><transform a=\"1.01\"/><objects>";
    closing += "</objects></group>";
  }
  const auto wrap = [](std::string_view objects) {
    return "<xml><zandrel><vyrn5_data><pages><page><objects>" + std::string(objects) +
           "</objects></page></pages></vyrn5_data></zandrel></xml>";
  };
  TryText(wrap(groups + "<shape><path_list><pth pts=\"Mp:1,1 Lp:2,2 ;\"/></path_list></shape>" + closing), "vyrp5");
  TryText(wrap(groups + groups + closing + closing), "vyrp5");
  std::string bomb = "<!DOCTYPE x [<!ENTITY a0 \"aaaaaaaaaa\">";
  for (char level = '1'; level <= '9'; ++level) {
    bomb += std::string("<!ENTITY a") + level + " \"";
    for (int i = 0; i < 10; ++i) bomb += std::string("&a") + char(level - 1) + ";";
    bomb += "\">";
  }
  TryText(bomb + "]>" + wrap("<shape name=\"&a9;\"/>"), "vyrp5");
  TryText("<!DOCTYPE x [<!ENTITY f SYSTEM \"file:///etc/passwd\">]>" + wrap("<shape name=\"&f;\"/>"), "vyrp5");
}

TEST(BadInput, CutAndChangedFiles) {
  std::vector<std::pair<std::string, std::string>> seeds;
  for (const char* folder : {"old", "written"}) {
    for (const CZR_Path& path : FilesIn(folder)) seeds.emplace_back(ContentOf(path), path.GetExtension());
  }
  const char* const seconds = std::getenv("ZR_FUZZ_SECONDS");
  for (const auto& [text, extension] : seeds) {
    for (std::size_t size = 0; size < text.size(); size += seconds ? 1 : 37)
      TryText(std::string_view(text).substr(0, size), extension);
  }
  CZR_VyrnDocument document;
  AddFullPage(document);
  const CZR_Path full = CZR_Path().SetInTemporaryFolder("full.vyrp5");
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(full, document, WriteFlags::NoPreview));
  seeds.emplace_back(ContentOf(full), "vyrp5");

  const auto end = Clock::now() + std::chrono::seconds(seconds ? std::atoi(seconds) : 0);
  Mutator mutator(seconds ? std::random_device()() : 1);
  int count = 0;
  for (; (count < 300 || Clock::now() < end) && !HasFailure(); ++count) {
    const auto& [text, extension] = seeds[mutator.Below(seeds.size())];
    TryText(mutator.Change(text), extension, count % 16 == 0);  // drawing takes longer than all else
  }
  if (seconds) std::printf("%d inputs\n", count);
}

}  // namespace
