/*
 * Keeps one set of resources for the whole program: a folder, its English texts and those of a
 * chosen language. Setters that load files read them into new tables first and swap these in under
 * the exclusive lock; readers share the lock and return copies. A lookup tries the language, then
 * English. Texts stay in memory as their files hold them and are unescaped only when handed out.
 */
#include "core/resources/Resources.h"

#include <algorithm>
#include <mutex>
#include <shared_mutex>

#include "core/text/Numbers.h"
#include "core/text/Unicode.h"

namespace {

CZR_String Unescape(std::string_view text) {
  CZR_String plain;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // A lone backslash at the end stays as it is; a backslash before a character other than n just
    // disappears, so two of them give one.
    const bool isEscape = text[i] == '\\' && i + 1 < text.size();
    if (isEscape) ++i;
    plain += isEscape && text[i] == 'n' ? '\n' : text[i];
  }
  return plain;
}

// The texts of a language: as they are in its files, found by their numbers.
class TextTable {
 public:
  void Load(const CZR_Path& folder) {
    for (const CZR_Path& file : folder.GetChildPaths()) {
      if (file.GetExtension() == "txt" && !AddFile(file)) m_damaged.push_back(file);
    }
    // A folder without a single text is reported itself, unless its files already are.
    if (m_lines.empty() && m_damaged.empty()) m_damaged.push_back(folder);
    // Find searches by halves and needs this order. Being stable, the sort leaves the line loaded
    // first in front when a number occurs twice, and lower_bound finds that one.
    std::ranges::stable_sort(m_lines, {}, &Line::id);
  }

  // The text is empty when it is missing, or not translated yet.
  std::string_view Find(unsigned long id) const {
    const auto line = std::ranges::lower_bound(m_lines, id, {}, &Line::id);
    return line != m_lines.end() && line->id == id ? line->text : std::string_view();
  }

  bool IsEmpty() const { return m_lines.empty(); }
  const CZR_PathList& GetDamaged() const { return m_damaged; }

  // The number of the line that says just that; 0: there is none.
  unsigned long FindId(std::string_view text) const {
    const auto line = std::ranges::find(m_lines, text, &Line::text);
    return line != m_lines.end() ? line->id : 0;
  }

 private:
  struct Line {
    unsigned long id = 0;
    std::string_view text{};
  };

  bool AddFile(const CZR_Path& path) {
    std::optional<Bytes> bytes = path.ReadWholeFile();
    // Text that ZR_ValidUtf8 would change is refused whole, before a line of it is stored.
    if (!bytes || ZR_ValidUtf8(ZR_AsText(*bytes)) != ZR_AsText(*bytes)) return false;
    const std::size_t before = m_lines.size();
    // Stored before it is cut up: the lines are views into these bytes.
    m_files.push_back(std::move(*bytes));
    for (std::string_view rest = ZR_AsText(m_files.back()); !rest.empty();) {
      const std::string_view line = rest.substr(0, rest.find('\n'));
      rest.remove_prefix(std::min(line.size() + 1, rest.size()));
      AddLine(line);
    }
    return m_lines.size() > before;
  }

  void AddLine(std::string_view line) {
    if (line.ends_with('\r')) line.remove_suffix(1);
    // "3034 The file" has 4 digits before the space and its text starts at 5; "3034" alone gives
    // an empty text, which lookups treat as missing.
    const std::size_t digits = std::min(line.find(' '), line.size());
    if (digits == 0 || !ZR_IsDigits(line.substr(0, digits))) return;
    m_lines.push_back({ZR_StringToULong(line), line.substr(std::min(digits + 1, line.size()))});
  }

  std::vector<Bytes> m_files;  // what the lines point into
  std::vector<Line> m_lines;
  CZR_PathList m_damaged;
};

struct Resources {
  CZR_Path folder{}, languageFolder{};
  TextTable english{}, language{};

  // English() needs folder, which is declared first and therefore set first.
  explicit Resources(const CZR_Path& from) : folder(from), languageFolder(English()) { english.Load(English()); }
  CZR_Path English() const { return CZR_Path().SetInFolder("en.lproj", folder); }
};

std::shared_mutex g_mutex;  // workers read texts, too

// Where an installed program has them, else in the source tree.
CZR_Path FindResourceFolder() {
  const CZR_Path installed = CZR_Path().SetInApplicationFolder("../share/zandrel");
  return installed.IsDirectory() ? installed : CZR_Path(ZR_RESOURCE_FOLDER);
}

// Callers hold g_mutex for as long as they use the reference.
Resources& Current() {
  static Resources resources{FindResourceFolder()};
  return resources;
}

}  // namespace

bool ZR_SetLanguageBundle(const CZR_Path& folder) {
  if (!folder.IsDirectory()) return false;
  TextTable texts;
  texts.Load(folder);
  const std::unique_lock lock(g_mutex);
  Current().languageFolder = folder;
  // Moving a table hands over its vectors' storage, so the views in m_lines still point at the
  // same bytes.
  Current().language = std::move(texts);
  return true;
}

void ZR_ReleaseLanguageBundle() {
  const std::unique_lock lock(g_mutex);
  Current().languageFolder = Current().English();
  Current().language = {};
}

bool ZR_SetResourceBundle(const CZR_Path& folder) {
  if (!folder.IsDirectory()) return false;
  Resources resources(folder);
  const std::unique_lock lock(g_mutex);
  Current() = std::move(resources);
  return true;
}

bool ZR_FindNib(std::string_view name, CZR_Path& path) {
  const std::shared_lock lock(g_mutex);
  for (const CZR_Path& folder : {Current().languageFolder, Current().English()}) {
    const CZR_Path found = CZR_Path().SetInFolder(name, folder).SetExtension("ui");
    if (!found.FileExists()) continue;
    path = found;
    return true;
  }
  return false;
}

CZR_String ZR_LoadString(TextId text) {
  const auto id = static_cast<unsigned long>(text);
  const std::shared_lock lock(g_mutex);
  for (const TextTable* table : {&Current().language, &Current().english}) {
    // An empty line counts as none, so a text not translated yet comes in English.
    if (const std::string_view line = table->Find(id); !line.empty()) return Unescape(line);
  }
  return std::to_string(id);
}

CZR_PathList ZR_FindDamagedTexts() {
  const std::shared_lock lock(g_mutex);
  CZR_PathList damaged = Current().english.GetDamaged();
  for (const CZR_Path& file : Current().language.GetDamaged()) damaged.push_back(file);
  return damaged;
}

CZR_String ZR_TranslateText(std::string_view english) {
  const std::shared_lock lock(g_mutex);
  const TextTable& language = Current().language;
  if (language.IsEmpty()) return CZR_String(english);
  // The English line is matched with its escapes as they stand in the file; only the translation
  // is unescaped.
  const std::string_view text = language.Find(Current().english.FindId(english));
  return text.empty() ? CZR_String(english) : Unescape(text);
}

CZR_Path& CZR_Path::SetToResourceFolder() {
  const std::shared_lock lock(g_mutex);
  *this = Current().folder;
  return *this;
}

bool CZR_Path::SetToResource(std::string_view name) {
  const CZR_Path found = CZR_Path().SetInFolder(name, CZR_Path().SetToResourceFolder());
  if (!found.FileExists()) return false;
  *this = found;
  return true;
}
