/*
 * Gathers XML in m_text and, when writing a file, passes it to an AtomicFile in pieces of at least
 * 256 KiB until Close adds the end and commits. Markup goes through WriteText as it is, while
 * texts go through WriteValue, which repairs and escapes them. The memory writer uses the same
 * code without an m_file, so everything stays in m_text.
 */
#include "core/xml/XmlWriter.h"

#include <fmt/format.h>
#include <utf8.h>

#include <cerrno>
#include <iterator>

#include "core/files/RelativePath.h"

namespace {

constexpr std::size_t kFilePiece = 1 << 18;

// Gives what an attribute's value has in place of the character; null: the character itself. Line ends are escaped,
// since readers would take them for blanks.
const char* Escape(unsigned char character) {
  switch (character) {
    case '\t':
      return "&#x09;";
    case '\n':
      return "&#x0a;";
    case '\r':
      return "&#x0d;";
    case '"':
      return "&quot;";
    case '&':
      return "&amp;";
    case '\'':
      return "&apos;";
    case '<':
      return "&lt;";
    case '>':
      return "&gt;";
    default:
      // An empty text drops the character, null keeps it. As the type is unsigned, the bytes of
      // UTF-8 from 0x80 on are kept; as negative numbers they would be dropped here.
      return character < ' ' ? "" : nullptr;  // no XML can hold other control characters
  }
}

void AppendEscaped(std::string& target, std::string_view text) {
  std::size_t plain = 0;  // the start of what has not been written
  for (std::size_t at = 0; at < text.size(); ++at) {
    const char* escape = Escape(static_cast<unsigned char>(text[at]));
    if (!escape) continue;
    // For "a<b" this appends "a" and "&lt;" and moves `plain` to 2; the "b" follows after the
    // loop.
    target.append(text, plain, at - plain).append(escape);
    plain = at + 1;
  }
  target.append(text, plain);
}

// A single bad byte would make the whole file unreadable: it becomes U+FFFD, and so do the two characters that XML
// forbids.
std::string Repair(std::string_view text) {
  std::string valid;
  utf8::replace_invalid(text.begin(), text.end(), std::back_inserter(valid));
  for (const std::string_view forbidden : {"\xEF\xBF\xBE", "\xEF\xBF\xBF"}) {
    // Both sides have three bytes, so the length stays the same, and the replacement is not found
    // again.
    for (std::size_t at = 0; (at = valid.find(forbidden, at)) != valid.npos;) valid.replace(at, 3, "\xEF\xBF\xBD");
  }
  return valid;
}

bool IsWritable(std::string_view text) {
  return utf8::is_valid(text.begin(), text.end()) && text.find("\xEF\xBF\xBE") == text.npos &&
         text.find("\xEF\xBF\xBF") == text.npos;
}

}  // namespace

WriteResult CZR_XmlWriter::Open(const CZR_Path& path, const CZR_XmlWriterSettings& settings, bool overwrite) {
  m_file.reset();
  // No file is open after this, so a Close that follows gives EBADF.
  if (!overwrite && path.FileExists()) return {EEXIST};
  m_path = path;
  m_file.emplace(path);
  if (!m_file->IsOpen()) {
    const WriteResult result = m_file->Commit();
    m_file.reset();
    return result;
  }
  Begin(settings, " encoding=\"UTF-8\"");
  return {};
}

WriteResult CZR_XmlWriter::Close() {
  if (!m_file) return {EBADF};
  End();
  // End may have left text in m_text that is too short for a piece of its own; it has to be
  // written before the commit.
  m_file->Write(m_text);
  const WriteResult result = m_file->Commit(m_settings.bFlush);
  m_file.reset();
  m_text.clear();
  return result;
}

void CZR_XmlWriter::Begin(const CZR_XmlWriterSettings& settings, std::string_view encoding) {
  m_settings = settings;
  m_text.clear();
  if (!settings.bWriteHeader) return;
  WriteText(settings.bXmlDeclaration ? "<?xml" : "<xml").WriteText(" version=\"1.0\"").WriteText(encoding);
  WriteText(settings.bXmlDeclaration ? " ?>\n" : ">\n");
}

void CZR_XmlWriter::End() { WriteText(m_settings.bWriteHeader && !m_settings.bXmlDeclaration ? "\n</xml>\n" : "\n"); }

CZR_XmlWriter& CZR_XmlWriter::WriteText(std::string_view markup) {
  const bool isLong = m_file && markup.size() >= kFilePiece;  // the text of a whole drawing, say: it is not copied
  if (!isLong) m_text += markup;
  // Before a long markup everything waiting is written, however little, or it would land behind
  // it. With 10 bytes waiting and 300000 coming, the 10 go first and the rest follows directly
  // from the caller's memory.
  if (m_file && m_text.size() >= (isLong ? 0 : kFilePiece)) {
    m_file->Write(m_text);
    m_text.clear();
  }
  if (isLong) m_file->Write(markup);
  return *this;
}

CZR_XmlWriter& CZR_XmlWriter::WriteValue(std::string_view text) {
  // The check comes first so that a good text is not copied. Both branches append to m_text
  // without writing to the file; the next WriteText does that, such as the one for the closing
  // quote in WriteAttribute.
  if (IsWritable(text)) {
    AppendEscaped(m_text, text);
  } else {
    AppendEscaped(m_text, Repair(text));
  }
  return *this;
}

CZR_XmlWriter& CZR_XmlWriter::WriteValue(const CZR_Path& path) {
  return WriteValue(m_settings.bRelativePaths ? ZR_MakeRelativePath(m_path, path) : path.GetPath());
}

CZR_XmlWriter& CZR_XmlWriter::WriteValue(const CZR_Color& color) {
  // The fields have the order in which ParseColor reads them. Four decimals are kept, so 0.123456
  // comes back as 0.1235.
  if (color.nColorMode == CZR_Color::kCmyk) {
    return WriteText(
        fmt::format("cmyk;{:.4f};{:.4f};{:.4f};{:.4f}", color.fCyan, color.fMagenta, color.fYellow, color.fBlack));
  }
  return WriteText(fmt::format("rgb;{:.4f};{:.4f};{:.4f}", color.fRed, color.fGreen, color.fBlue));
}

void CZR_XmlWriterMemory::Open(const CZR_XmlWriterSettings& settings) {
  m_isOpen = true;
  Begin(settings, "");
}

void CZR_XmlWriterMemory::Close() {
  // The flag keeps the end from being added twice, as when SaveToFile follows a Close.
  if (m_isOpen) End();
  m_isOpen = false;
}

WriteResult CZR_XmlWriterMemory::SaveToFile(const CZR_Path& path) {
  Close();
  AtomicFile file(path);
  file.Write(m_text);
  return file.Commit();
}
