// Reads large XML while its tree is walked: of the file there is no more in memory than what is asked for and not yet
// done with.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <stdexcept>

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

  // Goes past an element that nobody wants, however large it is.
  static void Pass(CZR_XmlElement element) { TakeChildren(element, Pass); }

  static void ReadOn(const _xmlNode& open);  // for the handles: that element has not ended

 private:
  class Source;
  static void Drop(CZR_XmlElement element);

  std::unique_ptr<Source> m_source;
};
