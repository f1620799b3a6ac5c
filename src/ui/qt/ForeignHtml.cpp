/*
 * Reads a page once from start to end and writes a much smaller one. Reader alternates between
 * text, which it copies, and tags, which it looks up in kTakenAs: a known tag goes out under its
 * plainer name, an unknown one vanishes while its text stays. The stack m_open holds the elements
 * begun and not yet ended; from it Open and Close decide which ends to write, and Take closes what
 * is left. Counters for characters, tags, columns and depth bound what Qt has to lay out.
 */
#include "ui/qt/ForeignHtml.h"

#include <QRegularExpression>
#include <algorithm>
#include <map>
#include <vector>

namespace {

// Limits within which Qt lays out a page in a second or two.
constexpr int kMostCharacters = 200'000, kMostTags = 3000, kMostColumns = 12, kLongestWord = 1000;
constexpr std::size_t kDeepest = 20;
constexpr std::ptrdiff_t kMostTables = 2;  // tables in one another

// The name on the right is the one by which Open and Close match. As "dt" and "dd" are both "div"
// here, a "dd" ends the "dt" before it.
const std::map<QString, QString> kTakenAs = {
    {"h1", "h1"},       {"h2", "h2"},          {"h3", "h3"},   {"h4", "h4"},  {"h5", "h5"},    {"h6", "h6"},
    {"p", "p"},         {"div", "div"},        {"pre", "pre"}, {"dt", "div"}, {"dd", "div"},   {"center", "div"},
    {"section", "div"}, {"blockquote", "div"}, {"br", "br"},   {"hr", "hr"},  {"img", "img"},  {"ul", "ul"},
    {"ol", "ol"},       {"li", "li"},          {"a", "a"},     {"b", "b"},    {"strong", "b"}, {"i", "i"},
    {"em", "i"},        {"table", "table"},    {"tr", "tr"},   {"td", "td"},  {"th", "th"}};

// These have no end and never go onto m_open.
bool IsAlone(const QString& tag) { return tag == "br" || tag == "hr" || tag == "img"; }
bool HoldsOthers(const QString& tag) { return tag == "ul" || tag == "ol" || tag == "table"; }
bool IsCell(const QString& tag) { return tag == "td" || tag == "th"; }

QString TakeLinks(const QString& tag, const QString& attributes) {
  static const QRegularExpression kLink("\\b(href|name|src)\\s*=\\s*(?:\"([^\"]*)\"|'([^']*)'|([^\\s\"']+))",
                                        QRegularExpression::CaseInsensitiveOption);
  QString taken;
  for (auto links = kLink.globalMatch(attributes); links.hasNext();) {
    const QRegularExpressionMatch link = links.next();
    // A picture keeps nothing but "src", a link nothing but "href" and "name".
    if ((tag == "img") != (link.captured(1).toLower() == "src")) continue;
    // One of the three ways to quote has matched; the other two captures are empty.
    QString value = link.captured(2) + link.captured(3) + link.captured(4);
    taken += ' ' + link.captured(1) + "=\"" + value.replace('"', "&quot;") + '"';
  }
  return taken;
}

// Holds a mere view of the page, which must outlive it.
class Reader {
 public:
  explicit Reader(QStringView page) : m_rest(page) {}

  QString Take() {
    while (!m_rest.empty() && m_charactersLeft > 0) {
      AddText(ReadTo(u"<"));
      if (m_rest.startsWith(u"!--"))
        ReadTo(u"-->");
      else if (!m_rest.empty())
        ReadTag();
    }
    CloseFrom(0);
    return m_taken;
  }

 private:
  // Breaks words that are longer than any line.
  void AddText(QStringView text) {
    for (const QChar letter : text.first(std::min(text.size(), m_charactersLeft))) {
      m_word = letter.isSpace() ? 0 : m_word + 1;
      // Letter 1001 of a word gets a space before it and counts as 1. A low surrogate waits, or
      // the space would split a character in two.
      if (m_word > kLongestWord && !letter.isLowSurrogate()) {
        m_taken += ' ';
        m_word = 1;
      }
      // Only ReadTag sends a "<" here. An "&" passes as it is, so that the page's entities keep
      // their meaning.
      if (letter == '<')
        m_taken += "&lt;";
      else
        m_taken += letter;
    }
    m_charactersLeft -= text.size();
  }

  // Gives what comes before `end`, and skips both.
  QStringView ReadTo(QStringView end) {
    // When `end` never comes, all the rest is taken: a comment without its end swallows the
    // remaining page.
    const qsizetype size = m_rest.indexOf(end, 0, Qt::CaseInsensitive);
    const QStringView read = size < 0 ? m_rest : m_rest.first(size);
    m_rest = size < 0 ? QStringView() : m_rest.sliced(size + end.size());
    return read;
  }

  void ReadTag() {
    const bool isEnd = m_rest.startsWith(u'/');
    qsizetype size = isEnd;
    while (size < m_rest.size() && m_rest[size].isLetterOrNumber()) ++size;
    const QString name = m_rest.first(size).sliced(isEnd).toString().toLower();
    // In "a < b" no name follows, so the "<" is text. "<!doctype" and "<?xml" are skipped like
    // unknown tags.
    if (name.isEmpty() && !isEnd && !m_rest.startsWith(u'!') && !m_rest.startsWith(u'?')) {
      return AddText(u"<");
    }
    const QString attributes = ReadRestOfTag().toString();
    // What these hold is not text to be shown, and a "<" in it begins no tag.
    if (!isEnd && (name == "style" || name == "script" || name == "title")) {
      ReadTo(QString("</" + name));
      ReadRestOfTag();
    }
    const auto tag = kTakenAs.find(name);
    if (tag == kTakenAs.end()) return;
    if (isEnd)
      Close(tag->second);
    else
      Open(tag->second, attributes);
  }

  // Up to the ">" that stands in no quotes. Of a tag's beginning, that is its name, which TakeLinks does not heed, and
  // its attributes.
  QStringView ReadRestOfTag() {
    QChar quote;
    qsizetype size = 0;
    for (; size < m_rest.size() && (!quote.isNull() || m_rest[size] != '>'); ++size) {
      if (m_rest[size] == quote)
        quote = {};
      else if (quote.isNull() && (m_rest[size] == '"' || m_rest[size] == '\''))
        quote = m_rest[size];
    }
    const QStringView read = m_rest.first(size);
    m_rest = m_rest.sliced(std::min(size + 1, m_rest.size()));
    return read;
  }

  // An element ends where the next of its name begins, unless a list or a table lies between.
  void Open(const QString& tag, const QString& attributes) {
    if (!HoldsOthers(tag)) Close(tag);
    if (tag == "tr") m_columns = 0;
    // A table needs a row and a cell, too, without which its text is lost.
    const int needed = tag == "table" ? 3 : tag == "tr" ? 2 : 1;
    // The thirteenth cell of a row is refused, but its text runs on in the twelfth, since no end
    // of a cell is written.
    if (m_tagsLeft < needed || m_open.size() + needed > kDeepest || (IsCell(tag) && ++m_columns > kMostColumns) ||
        (tag == "table" && std::ranges::count(m_open, tag) == kMostTables))
      return;
    --m_tagsLeft;
    m_taken += '<' + tag + (tag == "a" || tag == "img" ? TakeLinks(tag, attributes) : "") + '>';
    if (!IsAlone(tag)) m_open.push_back(tag);
  }

  // Looks from the innermost element outwards. With ul, li, ul open, a new "li" stops at the inner
  // "ul" and leaves the outer "li" open. An end that matches nothing is ignored.
  void Close(const QString& tag) {
    for (std::size_t i = m_open.size(); i-- > 0;) {
      if (m_open[i] == tag) return CloseFrom(i);
      if (HoldsOthers(m_open[i]) && !HoldsOthers(tag)) return;
    }
  }

  // Ends the inner elements first: in "<b><i></b>" the "i" is closed too, and is not begun again.
  void CloseFrom(std::size_t first) {
    for (; m_open.size() > first; m_open.pop_back()) {
      // Qt drops what stands between cells.
      if (!IsCell(m_open.back()) && m_open.back() != "tr") m_taken += "</" + m_open.back() + '>';
    }
  }

  QStringView m_rest;
  QString m_taken;
  std::vector<QString> m_open;
  qsizetype m_charactersLeft = kMostCharacters;
  int m_tagsLeft = kMostTags, m_columns = 0, m_word = 0;  // the word's letters so far
};

}  // namespace

QString ZR_TakeForeignHtml(const QString& page) { return Reader(page).Take(); }
