// Writes and reads the attributes of an element. A record has one function that lists its fields in the file's order:
// called with a FieldWriter it writes them, and with a FieldReader it reads those that are there.
#pragma once

#include <array>
#include <charconv>
#include <cmath>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "core/xml/XmlReader.h"
#include "core/xml/XmlWriter.h"
#include "project/Format.h"

// The words of an enumerated value, from 0. A value without a word is written empty; an unknown word changes nothing.
using Words = std::span<const std::string_view>;

// A colour as one whole number.
template <class Color>
struct Packed {
  Color& color;
};
template <class Color>
Packed(Color&) -> Packed<Color>;

// The largest number in files: beyond it, neighbouring positions are the same, and squares may be infinite.
inline constexpr double kLargestNumber = 1e15;

// Files have six significant digits, undo and autosave the shortest text that reads back the same.
class NumberText {
 public:
  NumberText(double value, Format format);
  operator std::string_view() const { return {m_text.data(), m_size}; }

 private:
  std::array<char, 32> m_text;
  std::size_t m_size;
};

class FieldWriter {
 public:
  static constexpr bool kReads = false;
  FieldWriter(CZR_XmlWriter& writer, Format format) : m_writer(writer), m_format(format) {}
  // For a part of the element's content that is written on another thread (ZR_WriteInParallel), as undo does.
  // `onObject` is not called there.
  FieldWriter(CZR_XmlWriter& part, const FieldWriter& whole)
      : file(whole.file), linksImages(whole.linksImages), m_writer(part), m_format(whole.m_format) {}

  bool Has(Format formats) const { return HasAny(formats, m_format); }
  bool IsExact() const { return m_format == Format::Exact; }
  Format GetFormat() const { return m_format; }
  CZR_XmlWriter& GetWriter() { return m_writer; }

  CZR_Path file{};                   // that is written; empty in undo
  bool linksImages = false;          // pictures are written as links to their files, where they have one
  std::function<void()> onObject{};  // called before each object; what it throws ends the writing

  template <class T>
  void operator()(std::string_view name, const T& value) {
    if constexpr (std::is_same_v<T, double>) {
      Text(name, NumberText(value, m_format));
    } else if constexpr (std::is_same_v<T, CZR_Color>) {
      Color(name, value);
    } else if constexpr (std::is_enum_v<T>) {
      m_writer.WriteAttribute(name, int(value));
    } else {
      m_writer.WriteAttribute(name, value);
    }
  }
  template <class T>
  void operator()(std::string_view name, Packed<T> value) {
    if (IsExact())
      Color(name, value.color);
    else
      (*this)(name, value.color.GetPacked());
  }
  template <class T>
  void operator()(std::string_view name, const T& value, Words words) {
    Text(name, std::size_t(value) < words.size() ? words[std::size_t(value)] : std::string_view());
  }

 private:
  void Text(std::string_view name, std::string_view plain) {
    m_writer.WriteText(" ").WriteText(name).WriteText("=\"").WriteText(plain).WriteText("\"");
  }
  void Color(std::string_view name, const CZR_Color& color);

  CZR_XmlWriter& m_writer;
  Format m_format;
};

class FieldReader {
 public:
  static constexpr bool kReads = true;
  FieldReader(CZR_XmlElement element, Format format) : m_attributes(element), m_format(format) {}

  bool Has(Format formats) const { return HasAny(formats, m_format); }
  bool IsExact() const { return m_format == Format::Exact; }
  Format GetFormat() const { return m_format; }
  CZR_XmlElement Find(std::string_view name) { return m_attributes.Find(name); }

  template <class T>
  void operator()(std::string_view name, T& value) {
    const CZR_XmlElement attribute = Find(name);
    if (!attribute) return;
    if constexpr (std::is_same_v<T, bool>) {
      value = attribute.GetBool();
    } else if constexpr (std::is_same_v<T, CZR_String>) {
      value = attribute.GetText();
    } else if constexpr (std::is_same_v<T, CZR_Path>) {
      value = attribute.GetPath();
    } else if constexpr (std::is_same_v<T, CZR_Color>) {
      value = Color(attribute, {});
    } else if constexpr (std::is_floating_point_v<T>) {
      value = static_cast<T>(Number(attribute));
    } else if constexpr (std::is_unsigned_v<T>) {
      value = static_cast<T>(attribute.GetULong());
    } else {
      value = static_cast<T>(attribute.GetLong());
    }
  }
  void operator()(std::string_view name, Packed<CZR_Color> value) {
    const CZR_XmlElement attribute = Find(name);
    if (!attribute) return;
    value.color = IsExact() ? Color(attribute, {}) : CZR_Color(unsigned(attribute.GetULong()));
  }
  template <class T>
  void operator()(std::string_view name, T& value, Words words) {
    const CZR_XmlElement attribute = Find(name);
    if (!attribute) return;
    const CZR_String text = attribute.GetText();
    for (std::size_t i = 0; i < words.size(); ++i) {
      if (!text.empty() && words[i] == text) value = T(i);
    }
  }

 private:
  // In files, a number that is out of range becomes one that can be worked with.
  double Number(CZR_XmlElement attribute) const;
  CZR_Color Color(CZR_XmlElement attribute, CZR_Color standard);

  CZR_XmlAttributes m_attributes;
  Format m_format;
};
