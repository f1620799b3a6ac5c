// A file of typed values by name, for this user only. Several programs may use it at once, and it may be damaged or
// not writable: no value saved before is lost.
#pragma once

#include <concepts>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "core/color/Color.h"
#include "core/files/Path.h"
#include "core/files/WriteResult.h"

// Keys that form a list, as "w0_name" and "w1_name".
struct PrefsList {
  std::string_view count;  // the key that says how many items there are
  std::string_view start;  // what stands before an item's number: "w"
};

class CZR_PrefsManager {
 public:
  // `lists` names keys that form lists: of these, items are kept that other running programs have added.
  explicit CZR_PrefsManager(const CZR_Path& file, std::span<const PrefsList> lists = {})
      : m_file(file), m_lists(lists) {}

  void Load();         // a damaged file counts as its last good copy
  WriteResult Save();  // writes what was changed since loading, and keeps what others have saved
  // What was set since loading counts as the program's own values, which must not replace what others have saved.
  void MarkUnchanged() { m_saved = m_values; }

  // False, and the value as it was, when there is none or one of another type.
  bool Get(std::string_view key, bool& value) const;
  bool Get(std::string_view key, long& value) const;
  bool Get(std::string_view key, double& value) const;
  bool Get(std::string_view key, CZR_String& value) const;
  bool Get(std::string_view key, Bytes& value) const;
  bool Get(std::string_view key, CZR_Color& value) const;  // "r;1;0;0;1;" is an opaque red

  template <class T>
  void Set(std::string_view key, const T& value) {
    if constexpr (std::is_convertible_v<T, std::string_view>)
      Put(key, Encode(std::string_view(value)));
    else if constexpr (std::integral<T> && !std::same_as<T, bool>)
      Put(key, Encode(static_cast<long>(value)));
    else
      Put(key, Encode(value));
  }
  bool HasKey(std::string_view key) const { return m_values.contains(key); }
  void RemoveKey(std::string_view key);
  void RemoveGroup(std::string_view start);  // all keys that begin with it

 private:
  using Values = std::map<std::string, std::string, std::less<>>;  // as they stand in the file
  struct Content;
  Content Read() const;
  void Merge(Values& theirs) const;
  WriteResult Write(const Values& values) const;

  const std::string* Find(std::string_view key) const;
  void Put(std::string_view key, std::string value) { m_values.insert_or_assign(std::string(key), std::move(value)); }
  static std::string Encode(bool value);
  static std::string Encode(long value);
  static std::string Encode(double value);
  static std::string Encode(std::string_view value);
  static std::string Encode(const Bytes& value);
  static std::string Encode(const CZR_Color& value);

  CZR_Path m_file;
  std::span<const PrefsList> m_lists;
  Values m_values{};
  Values m_saved{};  // m_values when it was last loaded or saved
};
