// Reads large XML while its tree is walked: of the file there is no more in memory than what is asked for and not yet
// done with.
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

// Its handles are used on one thread at a time. Whoever asks one for children or a text may get XmlIsDamaged instead.
class XmlStream {
 public:
  // Called before each piece, with the bytes that have been read and all of them. What it throws ends the walk.
  using OnRead = std::function<void(std::uintmax_t done, std::uintmax_t of)>;

  explicit XmlStream(const CZR_Path& path, OnRead onRead = {});
  explicit XmlStream(std::string_view text);  // which stays where it is
  ~XmlStream();
  CZR_XmlElement GetRootElement() const;  // none: the file cannot be read
  void ReadToEnd();                       // what follows may be damaged, too

  // Goes once through the children of an element. Those of a stream leave its tree, each when it has been visited.
  template <class Visit>
  static void TakeChildren(CZR_XmlElement parent, Visit visit) {
    for (auto child = parent.GetChildren().begin(); child != XmlChildren::Iterator();) {
      const CZR_XmlElement element = *child;
      visit(element);
      ++child;  // its successor is found through it
      Drop(element);
    }
  }

  // What is to be read of a child, by its tag. InTree: by the caller's thread, since it has long lists of its own.
  enum class Wanted { Nothing, Tag, Whole, InTree };
  using Choose = std::function<Wanted(std::string_view tag)>;

  // The same for long lists that this program has written: read(child) runs on all cores, and take gets what it gives,
  // here and in their order. Some children come whole although less is wanted of them.
  template <class Read, class Take>
  static void TakeInParallel(CZR_XmlElement parent, const Choose& choose, Read read, Take take) {
    using Result = std::invoke_result_t<Read&, CZR_XmlElement>;
    std::vector<std::string> texts;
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
      for (CZR_XmlElement child = FindRead(parent, {}); child;) {
        take(read(child));
        if (IsOpen(child)) Pass(child);
        const CZR_XmlElement next = FindRead(parent, child);
        Drop(child);
        child = next;
      }
    } while (ReadTexts(parent, choose, texts));
  }

  // Goes past an element that nobody wants, however large it is.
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
