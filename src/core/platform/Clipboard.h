// The system's clipboard: texts and pictures of all programs, and marks of this one. Main thread.
#pragma once

#include <optional>

#include "core/Bytes.h"
#include "core/events/Event.h"
#include "core/files/Path.h"

class CZR_Clipboard {
 public:
  enum class Content { None, Text, Image, Files, Own };
  Content GetContent() const;  // what its owner offers first

  bool SetText(std::string_view text);
  std::optional<CZR_String> GetText() const;
  std::optional<CZR_Path> GetImage() const;  // as a new PNG file in the temporary folder
  CZR_PathList GetFiles() const;             // that a file manager has copied
  // Says that the newest copy is one of objects, which the program keeps itself. It replaces all that is there; other
  // programs, also other copies of this one, see nothing of it.
  bool SetOwn();

  TZR_Event<int> m_OnChange{};  // by whatever program; the number says nothing
};
CZR_Clipboard& ZR_Clipboard();

// What ui/qt/ fills in; a test has one of its own.
class ClipboardAccess {
 public:
  virtual ~ClipboardAccess() = default;
  virtual std::vector<CZR_String> GetTypes() const = 0;  // as they are offered; private ones only when they are ours
  virtual Bytes Read(std::string_view type) const = 0;   // empty: there is none
  virtual CZR_PathList GetFiles() const = 0;             // of this machine
  virtual bool Write(std::string_view type, std::string_view data) = 0;  // in place of all

  static constexpr std::string_view kText = "text/plain", kImage = "image/png", kOwn = "com.brenvik.vyrn.obj";
};
