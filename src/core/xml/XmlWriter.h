// Writes XML as text: the caller writes the tags, the writer the values, in the forms that XmlReader.h reads back.
#pragma once

#include <fmt/format.h>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "core/Bytes.h"
#include "core/codec/Base64.h"
#include "core/color/Color.h"
#include "core/files/AtomicFile.h"
#include "core/files/Path.h"
#include "core/text/Numbers.h"

struct CZR_XmlWriterSettings {
  bool bRelativePaths = false;   // to the folder of the file
  bool bXmlDeclaration = false;  // "<?xml …?>"; else an element named xml is wrapped around everything
  bool bWriteHeader = true;      // false: neither the declaration nor that element
  bool bFlush = true;            // a file outlasts a power cut, which takes the disk some time
};

// Into a file, which appears with Close; without it the file stays as it was.
class CZR_XmlWriter {
 public:
  CZR_XmlWriter() = default;
  CZR_XmlWriter(const CZR_XmlWriter&) = delete;
  CZR_XmlWriter& operator=(const CZR_XmlWriter&) = delete;

  WriteResult Open(const CZR_Path& path, const CZR_XmlWriterSettings& settings = {}, bool overwrite = true);
  WriteResult Close();  // failed: the file is as it was

  CZR_XmlWriter& WriteText(std::string_view markup);  // as it is

  // A blank, the name, and the value in quotes.
  template <class T>
  CZR_XmlWriter& WriteAttribute(std::string_view name, const T& value) {
    return WriteText(" ").WriteText(name).WriteText("=\"").WriteValue(value).WriteText("\"");
  }

  // Texts and paths escaped, numbers exact, bytes as Base64.
  template <class T>
  CZR_XmlWriter& WriteValue(const T& value) {
    static_assert(!std::is_same_v<T, char> && !std::is_pointer_v<T>, "a text, or a number");
    if constexpr (std::is_same_v<T, bool>) {
      return WriteText(value ? "true" : "false");
    } else if constexpr (std::is_integral_v<T>) {
      return WriteText(std::to_string(value));
    } else if constexpr (std::is_same_v<T, float>) {
      return WriteText(fmt::format("{}", value));  // as a double 0.1f has 17 digits
    } else {
      return WriteText(ZR_ExactText(value));
    }
  }
  CZR_XmlWriter& WriteValue(std::string_view text);
  CZR_XmlWriter& WriteValue(const char* text) { return WriteValue(std::string_view(text ? text : "")); }
  CZR_XmlWriter& WriteValue(const CZR_String& text) { return WriteValue(std::string_view(text)); }
  CZR_XmlWriter& WriteValue(const std::string& text) { return WriteValue(std::string_view(text)); }
  CZR_XmlWriter& WriteValue(const CZR_Path& path);
  CZR_XmlWriter& WriteValue(const CZR_Color& color);
  CZR_XmlWriter& WriteValue(const Bytes& bytes) { return WriteText(ZR_Base64Encode(ZR_AsText(bytes))); }

 protected:
  void Begin(const CZR_XmlWriterSettings& settings, std::string_view encoding);
  void End();

  std::string m_text;  // of a file: what is not yet written

 private:
  CZR_XmlWriterSettings m_settings;
  CZR_Path m_path;
  std::optional<AtomicFile> m_file;
};

// Into memory.
class CZR_XmlWriterMemory : public CZR_XmlWriter {
 public:
  void Open(const CZR_XmlWriterSettings& settings = {});  // forgets what was written before
  void Close();
  const std::string& GetText() const { return m_text; }
  WriteResult SaveToFile(const CZR_Path& path);  // closes first

 private:
  bool m_isOpen = false;
};
