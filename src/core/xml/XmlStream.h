// Reads large XML while its tree is walked. Only the part that is being used is in memory.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/threads/Parallel.h"
#include "core/xml/XmlReader.h"

struct XmlIsDamaged : std::runtime_error {
  XmlIsDamaged() : std::runtime_error("the XML is not well formed") {}
};

// Use its handles on one thread at a time. Asking one for children or a text may throw XmlIsDamaged.
class XmlStream {
 public:
  // Called before each part is read, with the number of bytes that were read, and of all. If it throws, reading ends.
  using OnRead = std::function<void(std::uintmax_t done, std::uintmax_t of)>;

  explicit XmlStream(const CZR_Path& path, OnRead onRead = {});
  explicit XmlStream(std::string_view text);  // the text must stay where it is
  ~XmlStream();
  CZR_XmlElement GetRootElement() const;  // none: the file cannot be read
  void ReadToEnd();                       // what follows may be damaged, too

  // Visits the children of an element once. If they come from a stream, each is removed from the tree after its visit.
  template <class Visit>
  static void TakeChildren(CZR_XmlElement parent, Visit visit) {
    for (auto child = parent.GetChildren().begin(); child != XmlChildren::Iterator();) {
      const CZR_XmlElement element = *child;
      visit(element);
      ++child;  // first, as the next element is found through this one
      Drop(element);
    }
  }

  // How much of a child is needed, by its tag. Tag: its attributes, without what is in it. InTree: all, but on the
  // caller's thread, since it contains lists so long that they must not be in memory at once.
  enum class Wanted { Nothing, Tag, Whole, InTree };
  using Choose = std::function<Wanted(std::string_view tag)>;

  // The same for long lists that this program has written. read(child) runs on all cores, and `take` gets the results
  // on this thread, in order. Some children are read whole even if less is wanted. The list comes in rounds: ReadTexts
  // cuts the texts of the next children out of the file, up to one that is wanted in the tree, which ends the round.
  template <class Read, class Take>
  static void TakeInParallel(CZR_XmlElement parent, const Choose& choose, Read read, Take take) {
    using Result = std::invoke_result_t<Read&, CZR_XmlElement>;
    std::vector<std::string> texts;  // of the next children, some in each; the first round has only those in the tree
    do {
      std::vector<std::vector<Result>> results(texts.size());
      ZR_RunInParallel(texts.size(), [&](std::size_t i) {
        CZR_XmlReader reader;
        if (!reader.ParseMemory(texts[i])) throw XmlIsDamaged();
        for (const CZR_XmlElement child : reader.GetRootElement().GetChildren()) results[i].push_back(read(child));
      });
      for (std::vector<Result>& some : results) {
        for (auto&& result : some) take(std::move(result));
      }
      // Then the child that has ended the round, and what else was already in the tree.
      for (CZR_XmlElement child = FindRead(parent, {}); child;) {
        take(read(child));
        if (IsOpen(child)) Pass(child);
        const CZR_XmlElement next = FindRead(parent, child);
        Drop(child);
        child = next;
      }
    } while (ReadTexts(parent, choose, texts));
  }

  // Skips an element that is not needed, however large it is.
  static void Pass(CZR_XmlElement element) {
    const auto pass = [](CZR_XmlElement child) {
      if (IsOpen(child)) Pass(child);
      return 0;
    };
    TakeInParallel(
        element, [](std::string_view) { return Wanted::Nothing; }, pass, [](int) {});
  }

  static void ReadOn(const _xmlNode& open);  // for the handles: that element has not ended

 private:
  class Source;
  static CZR_XmlElement FindRead(CZR_XmlElement parent, CZR_XmlElement after);  // in the tree; after none: the first
  static bool IsOpen(CZR_XmlElement element);                                   // it has not been read to its end
  static bool ReadTexts(CZR_XmlElement parent, const Choose& choose, std::vector<std::string>& texts);  // false: over
  static void Drop(CZR_XmlElement element);

  std::unique_ptr<Source> m_source;
};
