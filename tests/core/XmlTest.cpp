/*
 * Reads XML in three ways, as a whole tree, element by element, and as a stream whose tree grows
 * while it is walked, and compares the results with text that is built here or comes from the
 * writers. Tests based on XmlFile get a folder of their own, which is removed afterwards. Many
 * inputs run to megabytes, so that files are read in several pieces and long lists can be shared
 * among threads. Such values are compared inside EXPECT_TRUE, which keeps them out of the failure
 * message.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <stdexcept>
#include <thread>

#include "core/xml/XmlParts.h"
#include "core/xml/XmlReader.h"
#include "core/xml/XmlReaderSAX.h"
#include "core/xml/XmlStream.h"
#include "core/xml/XmlWriter.h"

namespace {

std::string Repeat(std::string_view text, int count) {
  std::string result;
  while (count-- > 0) result += text;
  return result;
}

class XmlFile : public testing::Test {
 protected:
  void SetUp() override { std::filesystem::create_directories(m_folder); }
  void TearDown() override { std::filesystem::remove_all(m_folder); }

  // The space, the é and the "%20" in the file name would lead elsewhere if a path were treated as
  // a URL and decoded. m_path is built from m_folder, so it has to be declared after it.
  const std::string m_folder = testing::TempDir() + "xml é " + std::to_string(getpid());
  const CZR_Path m_path{m_folder + "/a 100%20.xml"};
};

}  // namespace

TEST(XmlReader, GettersSettleWhatTextMeans) {
  CZR_XmlReader reader;
  ASSERT_TRUE(reader.ParseMemory(R"(<a hex="0x10" octal="010" px="12px" power="1e3" none="" yes="TRUE" one="1"
    x:link="ns" red="rgb;;1;0;0" short="rgb;1;0" hsv="hsv;1;2;3" ink="cmyk;0.1;0.2;0.3;0.4" p="&lt;&#xe9;&amp;"
    xmlns:x="u">x<b>y</b>z<![CDATA[<q>]]><!-- no -->&amp;<c/></a>)"));
  const CZR_XmlElement a = reader.GetRootElement();
  // An element is no more than a pointer, so it is passed by value; it is of use only as long as
  // its reader keeps the document.
  EXPECT_EQ(sizeof a, sizeof(void*));
  EXPECT_EQ(a.GetAttribute("hex").GetLong(), 16);
  EXPECT_EQ(a.GetAttribute("octal").GetLong(), 8);
  EXPECT_EQ(a.GetAttribute("px").GetLong(5), 12);
  // As a whole number "1e3" ends before the e and gives 1; only GetDouble reads the exponent.
  EXPECT_EQ(a.GetAttribute("power").GetLong(), 1);
  EXPECT_EQ(a.GetAttribute("power").GetDouble(), 1000);
  // An empty attribute gives the default as a number, yet it counts as present, unlike an absent
  // one.
  EXPECT_EQ(a.GetAttribute("none").GetLong(5), 5);
  EXPECT_TRUE(a.GetAttribute("none"));
  EXPECT_EQ(a.GetAttribute("absent").GetText("standard"), "standard");
  EXPECT_FALSE(a.GetAttribute("absent"));
  EXPECT_TRUE(a.GetAttribute("yes").GetBool());
  // "1" does not mean true, and because the attribute is there the default does not apply.
  EXPECT_FALSE(a.GetAttribute("one").GetBool(true));
  // Attributes are found by their name without the prefix, here "x:".
  EXPECT_EQ(a.GetAttribute("link").GetText(), "ns");
  EXPECT_EQ(a.GetAttribute("p").GetText(), "<é&");
  // Joins the element's own pieces of text, CDATA included, and leaves out the comment and the
  // text of child elements.
  EXPECT_EQ(a.GetText(), "xz<q>&");
  EXPECT_EQ(a.GetAttribute("red").GetColor(), CZR_Color(1.0, 0.0, 0.0));
  EXPECT_EQ(a.GetAttribute("ink").GetColor().GetCMYK().black, 0.4);
  const CZR_Color green(0.0, 1.0, 0.0);
  // One number too few, an unknown kind and a missing attribute all give the default, while the
  // empty field in "rgb;;1;0;0" does no harm.
  for (const char* name : {"short", "hsv", "absent"}) EXPECT_EQ(a.GetAttribute(name).GetColor(green), green) << name;

  std::string names;
  for (const CZR_XmlElement child : a.GetChildren()) names += child.GetName();
  EXPECT_EQ(names, "bc");
  EXPECT_EQ((*a.GetChildren().begin()).GetLong(5), 0);  // an element has a text, if only an empty one
  EXPECT_TRUE(CZR_XmlElement().GetChildren().empty());
}

TEST(XmlReader, BadDocumentsHaveNoRoot) {
  // Each entity stands for ten of the one before.
  std::string bomb = "<!DOCTYPE a [<!ENTITY a0 'ha'>",
              hiddenBomb = "<!DOCTYPE a [<!ENTITY % all '<!ENTITY &#37; a0 \"ha\">";
  // Ten references on each of 29 levels: a29 would stand for 10^29 copies of "ha", from only a few
  // kilobytes of text.
  for (int i = 1; i < 30; ++i) {
    const std::string name = "a" + std::to_string(i), before = "a" + std::to_string(i - 1) + ";";
    bomb += "<!ENTITY " + name + " '" + Repeat("&" + before, 10) + "'>";
    // The same growth through parameter entities. "&#37;" is a percent sign that appears only when
    // %all; is expanded, so the declarations are not visible before that.
    hiddenBomb += "<!ENTITY &#37; " + name + " \"" + Repeat("&#37;" + before, 10) + "\">";
  }
  const std::string loop = "<!DOCTYPE a [<!ENTITY b '&c;'><!ENTITY c '&b;'>]>";
  // No nesting here: 200 references to 100,000 characters make 20 million, so the sum of what is
  // expanded has to be limited too.
  const std::string large = "<!DOCTYPE a [<!ENTITY large '" + Repeat("x", 100'000) + "'>]>";
  CZR_XmlReader reader;
  for (const std::string& text :
       {std::string(), std::string("no"), std::string("<a"), std::string("<a><b></a>"), std::string("<a>\xff</a>"),
        Repeat("<a>", 1'000'000), Repeat("<a>", 100'000) + Repeat("</a>", 100'000), bomb + "]><a>&a29;</a>",
        bomb + "]><a b='&a29;'/>", bomb + "<!ATTLIST a b CDATA '&a29;'>]><a/>", hiddenBomb + "'> %all;]><a/>",
        loop + "<a>&b;</a>", large + "<a>" + Repeat("&large;", 200) + "</a>"}) {
    EXPECT_FALSE(reader.ParseMemory(text)) << text.substr(0, 60);
    // The reader is used again for all texts, so a failed parse must also not leave a root behind
    // from before.
    EXPECT_FALSE(reader.GetRootElement());
  }
}

TEST(XmlReader, LargeTextsAndDeepElementsAreFine) {
  CZR_XmlReader reader;
  // The same 20 million characters are accepted when they stand in the document itself; the limit
  // concerns expansion, not size. A depth of 1,000 passes as well, while 100,000 is refused above.
  ASSERT_TRUE(reader.ParseMemory(Repeat("<a>", 1'000) + Repeat("x", 20'000'000) + Repeat("</a>", 1'000)));
  ASSERT_TRUE(reader.ParseMemory("<!DOCTYPE a [<!ENTITY b 'ha'><!ENTITY c 'fine &b;'>]><a b='&c;'>&c;!</a>"));
  EXPECT_EQ(reader.GetRootElement().GetText(), "fine ha!");
  EXPECT_EQ(reader.GetRootElement().GetAttribute("b").GetText(), "fine ha");
}

TEST(XmlReader, DocumentsOnSeveralThreadsDoNotMind) {
  std::vector<std::jthread> threads;
  for (int thread = 0; thread < 8; ++thread) {
    threads.emplace_back([thread] {
      for (int round = 0; round < 500; ++round) {
        CZR_XmlReader reader;
        ASSERT_TRUE(reader.ParseMemory("<a b='" + std::to_string(thread) + "'><c/></a>"));
        ASSERT_EQ(reader.GetRootElement().GetAttribute("b").GetLong(), thread);
        // A failure on one thread must not disturb a document that another is just reading, so
        // good and bad texts alternate.
        ASSERT_FALSE(reader.ParseMemory("<a>"));
      }
    });
  }
}

TEST_F(XmlFile, ValuesComeBackAsTheyWere) {
  const CZR_String text("tab\t line\n\r \"quotes\" 'é' <&> ]]>");
  const CZR_Path image(m_folder + "/img/ü.png");
  CZR_XmlWriter writer;
  ASSERT_TRUE(writer.Open(m_path, {.bRelativePaths = true}));
  writer.WriteText("<v").WriteAttribute("text", text).WriteAttribute("third", 1. / 3).WriteAttribute("tenth", 0.1f);
  writer.WriteAttribute("least", std::numeric_limits<long>::min()).WriteAttribute("on", true);
  // XML cannot hold these characters: the control character is dropped, while the stray byte and
  // U+FFFF each become U+FFFD.
  writer.WriteAttribute("bad", "\x01 \xff \xEF\xBF\xBF").WriteAttribute("path", image);
  writer.WriteAttribute("bytes", Bytes{0, 1, 255, 'A'})
      .WriteAttribute("ink", CZR_Color(0.25, 0.5, 1.0))
      .WriteText(">")
      .WriteValue(text)
      .WriteText("</v>");
  // Nothing may appear under the final name before Close, so a reader never meets half a document.
  EXPECT_FALSE(m_path.FileExists());
  ASSERT_TRUE(writer.Close());

  const auto file = m_path.ReadWholeFile();
  // Tab and newline are written as references because an XML parser turns the bare characters in
  // an attribute into spaces. The first line is an element named xml, not a declaration; it is the
  // root, and v is its child.
  EXPECT_TRUE(ZR_AsText(*file).starts_with("<xml version=\"1.0\" encoding=\"UTF-8\">\n<v text=\"tab&#x09; line&#x0a;"));
  EXPECT_TRUE(ZR_AsText(*file).ends_with("</v>\n</xml>\n"));
  // A float gets the shortest digits that suit a float, not the longer ones of the same value as a
  // double.
  EXPECT_NE(ZR_AsText(*file).find("tenth=\"0.1\""), std::string_view::npos);

  CZR_XmlReader reader;
  ASSERT_TRUE(reader.ParseFile(m_path));
  const CZR_XmlElement value = *reader.GetRootElement().GetChildren().begin();
  EXPECT_EQ(value.GetText(), text);
  EXPECT_EQ(value.GetAttribute("text").GetText(), text);
  EXPECT_EQ(value.GetAttribute("third").GetDouble(), 1. / 3);
  EXPECT_EQ(value.GetAttribute("least").GetLong(), std::numeric_limits<long>::min());
  EXPECT_TRUE(value.GetAttribute("on").GetBool());
  EXPECT_EQ(value.GetAttribute("bad").GetText(), " \xEF\xBF\xBD \xEF\xBF\xBD");
  EXPECT_EQ(value.GetAttribute("path").GetText(), "./img/ü.png");
  // The stored path is relative to the folder of the document, so the path of the document is
  // needed to get the full one back.
  EXPECT_EQ(value.GetAttribute("path").GetPath(m_path), image);
  EXPECT_EQ(value.GetAttribute("bytes").GetBase64(), (Bytes{0, 1, 255, 'A'}));
  EXPECT_TRUE(value.GetAttribute("absent").GetBase64().empty());
  EXPECT_EQ(value.GetAttribute("ink").GetText(), "rgb;0.2500;0.5000;1.0000");
}

// So large a file is read in pieces, and the copies of a picture share their memory.
TEST_F(XmlFile, LongValuesComeBackWhetherTheyAreEqualOrNearlySo) {
  const std::string half = Repeat("QUJD", 700'000), letters = Repeat("é€", 50'000);
  // The first two values have the same length and differ in one character in the middle, so memory
  // may be shared only after comparing all of it. The third equals the first.
  const std::string values[] = {half + "A" + half, half + "B" + half, half + "A" + half, letters, letters};
  std::string text = "<xml>";
  for (const std::string& value : values) text += "<image w='1' data='" + value + "'>" + letters + "</image>";
  ASSERT_TRUE(m_path.WriteWholeFile(text + "</xml>"));
  CZR_XmlReader reader;
  ASSERT_TRUE(reader.ParseFile(m_path));
  std::size_t count = 0;
  for (const CZR_XmlElement image : reader.GetRootElement().GetChildren())
    EXPECT_TRUE(image.GetAttribute("data").GetText() == values[count++] && image.GetText() == letters) << count;
  EXPECT_EQ(count, std::size(values));
  // The text so far lacks its end tag: it is left cut off, closed by the wrong name, or continued
  // with elements that are never closed.
  for (const std::string& end : {std::string(), std::string("</other>"), Repeat("<a>", 100'000)}) {
    ASSERT_TRUE(m_path.WriteWholeFile(text + end));
    EXPECT_FALSE(reader.ParseFile(m_path)) << end.substr(0, 9);
  }
}

TEST_F(XmlFile, IsLeftAloneWithoutClose) {
  ASSERT_TRUE(m_path.WriteWholeFile("old"));
  {
    CZR_XmlWriter writer;
    // The last argument forbids replacing a file that exists; the next line fails because the
    // folder is missing.
    EXPECT_FALSE(writer.Open(m_path, {}, false));
    EXPECT_FALSE(writer.Open(CZR_Path(m_folder + "/none/a.xml")));
    ASSERT_TRUE(writer.Open(m_path));
    // About 1.1 MB, enough to expect that some of it has left memory before the writer is dropped.
    for (int i = 0; i < 100'000; ++i) writer.WriteText("<element/>\n");
  }
  EXPECT_EQ(ZR_AsText(*m_path.ReadWholeFile()), "old");
  // Only the old file remains, so whatever the writer had begun on disk is gone too.
  EXPECT_EQ(CZR_Path(m_folder).GetChildPaths().size(), 1u);
}

TEST_F(XmlFile, MemoryWriterHoldsAWholeDocument) {
  CZR_XmlWriterMemory writer;
  // With a real declaration there is no xml element around the text, so <a/> itself is the root.
  writer.Open({.bXmlDeclaration = true});
  writer.WriteText("<a/>");
  writer.Close();
  EXPECT_EQ(writer.GetText(), "<?xml version=\"1.0\" ?>\n<a/>\n");
  writer.Open();
  writer.WriteText("<p").WriteAttribute("at", m_path).WriteText("/>");
  // No Close comes before this, and still the saved file has to be a complete document.
  ASSERT_TRUE(writer.SaveToFile(m_path));
  CZR_XmlReader reader;
  ASSERT_TRUE(reader.ParseFile(m_path));
  EXPECT_EQ((*reader.GetRootElement().GetChildren().begin()).GetAttribute("at").GetPath(), m_path);
}

TEST_F(XmlFile, SaxReaderStopsAtEachElement) {
  const std::string picture = Repeat("QUJD", 5'000'000);
  // The file breaks off inside a tag. ParseFile still succeeds, because elements are read only
  // when asked for, and those before the break are delivered.
  ASSERT_TRUE(m_path.WriteWholeFile("<xml><a x='1'><b/></a><preview data='" + picture + "'/><cut"));
  CZR_XmlReaderSAX reader;
  ASSERT_TRUE(reader.ParseFile(m_path));
  std::string names;
  while (const auto* element = reader.NextElement()) {
    names += element->GetName() + " ";
    EXPECT_EQ(element->GetAttribute("x"), element->GetName() == "a" ? "1" : "");
  }
  EXPECT_EQ(names, "xml a b preview ");
  EXPECT_EQ(reader.NextElement(), nullptr);

  ASSERT_TRUE(reader.ParseFile(m_path));
  EXPECT_EQ(reader.FindElement("preview")->GetAttribute("data"), picture);
  // The search only goes forward and heeds upper and lower case. This one runs to the end of the
  // file, so the next search needs a new ParseFile.
  EXPECT_EQ(reader.FindElement("Preview"), nullptr);
  ASSERT_TRUE(reader.ParseFile(m_path));
  // Four characters of Base64 hold three bytes: 20 million become 15 million.
  EXPECT_EQ(reader.FindElement("preview")->GetBase64Attribute("data").size(), picture.size() / 4 * 3);
  EXPECT_FALSE(reader.ParseFile(CZR_Path(m_folder + "/none")));
  // A ParseFile that fails also drops the document that was open before.
  EXPECT_EQ(reader.NextElement(), nullptr);
  const std::string_view small = "<a><b/></a>";
  ASSERT_TRUE(reader.ParseBuffer(small));
  EXPECT_NE(reader.FindElement("b"), nullptr);
  // An empty buffer is accepted; that it holds nothing shows only at the first element.
  ASSERT_TRUE(reader.ParseBuffer(""));
  EXPECT_EQ(reader.NextElement(), nullptr);
}

namespace {

// Turns a subtree into one line, children in angle brackets and the element's own text last, so
// that two trees can be compared as strings. It calls itself for each level, which the test below
// takes to about 900.
std::string Describe(CZR_XmlElement element) {
  std::string text = std::string(element.GetName()) + "(" + std::string(element.GetAttribute("a").GetText()) + ")";
  for (const CZR_XmlElement child : element.GetChildren()) text += "<" + Describe(child) + ">";
  return text + std::string(element.GetText());
}

}  // namespace

TEST_F(XmlFile, AStreamReadsAsTheWholeTreeDoes) {
  // The ">" is allowed inside an attribute, so the end of a tag cannot be found by looking for the
  // first one.
  const std::string long_ = Repeat("QUJD>", 800'000);  // longer than what is read at once
  // In the declared encoding the single byte E9 is é, which must come out as UTF-8.
  const std::string text = "<?xml version='1.0' encoding='ISO-8859-1'?><r a='\xe9'>x<e/>" +
                           Repeat("<o a='1&lt;'><p>in</p>\n<!-- < --><q a='2'/>out</o>\n", 60'000) + "<pic a='" +
                           long_ + "'/>" + Repeat("<d>", 900) + "deep" + Repeat("</d>", 900) + "y</r>";
  ASSERT_TRUE(m_path.WriteWholeFile(text));
  CZR_XmlReader whole;
  ASSERT_TRUE(whole.ParseFile(m_path));
  std::uintmax_t done = 0, of = 0;
  XmlStream stream(m_path, [&](std::uintmax_t at, std::uintmax_t all) { done = at, of = all; });
  const CZR_XmlElement root = stream.GetRootElement();
  EXPECT_EQ(root.GetAttribute("a").GetText(), "é");
  // The root is available after the first part of the file; walking its children in Describe then
  // reads the rest.
  EXPECT_LT(done, of / 2) << "the rest waits";
  EXPECT_TRUE(Describe(root) == Describe(whole.GetRootElement()));
  EXPECT_EQ(of, text.size());
}

TEST_F(XmlFile, WhatIsTakenFromAStreamLeavesIt) {
  const std::string text = "<r><list>" + Repeat("\n<o><p/></o>", 200'000) + "</list><tail/></r>";
  ASSERT_TRUE(m_path.WriteWholeFile(text));
  const auto take = [](CZR_XmlElement root, std::ptrdiff_t& left) {
    int count = 0;
    const CZR_XmlElement list = *root.GetChildren().begin();
    XmlStream::TakeChildren(list, [&](CZR_XmlElement o) { count += !o.GetChildren().empty(); });
    // Counts what is still in the tree after all children were handed out: 0 for a stream, 200,000
    // for a tree from CZR_XmlReader.
    left = std::ranges::distance(list.GetChildren());
    return count;
  };
  std::ptrdiff_t left = 0;
  for (XmlStream& stream : std::array{XmlStream(m_path), XmlStream(text)}) {
    EXPECT_EQ(take(stream.GetRootElement(), left), 200'000);
    EXPECT_EQ(left, 0);
    stream.ReadToEnd();
    // Taking the children does not remove the list itself, so the root still has the list and the
    // tail.
    EXPECT_EQ(std::ranges::distance(stream.GetRootElement().GetChildren()), 2);
  }
  XmlStream passed(text);
  const auto list = passed.GetRootElement().GetChildren().begin();
  // Skips the content of the list without handing it out; the stream then goes on with the next
  // sibling.
  XmlStream::Pass(*list);
  EXPECT_TRUE((*list).GetChildren().empty());
  EXPECT_EQ((*std::next(list)).GetName(), "tail");
  CZR_XmlReader whole;
  ASSERT_TRUE(whole.ParseFile(m_path));
  EXPECT_EQ(take(whole.GetRootElement(), left), 200'000);
  EXPECT_EQ(left, 200'000) << "a tree that may be read again";
}

// The same children, whether they come from the tree or from its text.
TEST_F(XmlFile, LongListsAreReadInParallelAndInOrder) {
  using enum XmlStream::Wanted;
  std::string list;
  constexpr int kCount = 120'000;
  for (int i = 0; i < kCount; ++i) {
    // The attribute b contains "/>" and the text ends in quotes, so cutting the list into elements
    // by a simple search would go wrong. Every third element has the attribute tag.
    list += fmt::format("<o a=\"{}\"{} b='>\"/>'><p>in &lt;{}</p><q/>'\"</o>\n<e a=\"{}\" />", i,
                        i % 3 ? "" : " tag=\"\"", i, i);
    // Added after numbers 39,999, 79,999 and 119,999, each time with 100,000 elements o that
    // contain another o.
    if (i % 40'000 == 39'999) list += "<deep a=\"d\">" + Repeat("<o a=\"x\"><o/></o>", 100'000) + "</deep>";
  }
  // Decides from the bare start tag how much of an element is needed: all of it, its tag alone,
  // nothing, or its place in the tree for long content.
  const auto choose = [](std::string_view tag) {
    if (tag.starts_with("<deep")) return InTree;
    if (tag.starts_with("<e")) return Nothing;
    return tag.find(" tag=") == tag.npos ? Whole : Tag;
  };
  const auto read = [](CZR_XmlElement child) {
    if (child.GetName() == "deep") {
      int count = 0;
      XmlStream::TakeInParallel(
          child, [](std::string_view) { return Whole; }, [](CZR_XmlElement o) { return !o.GetChildren().empty(); },
          [&count](bool isWhole) { count += isWhole; });
      return std::to_string(count);
    }
    if (child.GetName() == "e") return std::string();
    const std::string number(child.GetAttribute("a").GetText());
    // For these only the tag was asked for, so the children and the text must not be looked at.
    if (child.GetAttribute("tag")) return number;
    return child.GetText() == "'\"" && (*child.GetChildren().begin()).GetText() == "in <" + number ? number : "wrong";
  };
  std::string expected;
  // A deep element adds its count behind the number it follows: "39999 100000 40000".
  for (int i = 0; i < kCount; ++i) expected += std::to_string(i) + (i % 40'000 == 39'999 ? " 100000 " : " ");

  const std::string text = "<r><list>" + list + "</list><tail/></r>";
  ASSERT_TRUE(m_path.WriteWholeFile(text));
  CZR_XmlReader whole;
  ASSERT_TRUE(whole.ParseFile(m_path));
  XmlStream stream(m_path);
  for (const CZR_XmlElement root : {stream.GetRootElement(), whole.GetRootElement()}) {
    std::string got;
    XmlStream::TakeInParallel(*root.GetChildren().begin(), choose, read, [&got](const std::string& number) {
      // Elements named e give an empty text and leave no trace, so only the order of the others is
      // compared.
      if (!number.empty()) got += number + " ";
    });
    EXPECT_TRUE(got == expected) << got.substr(0, 200);
    EXPECT_EQ((*std::next(root.GetChildren().begin())).GetName(), "tail");
  }
  stream.ReadToEnd();

  // The list is cut off, stops inside a tag, or is closed by a wrong name; the last one closes r
  // while the list is still open.
  for (const std::string& end :
       {std::string(), std::string("<o"), std::string("</q></list></r>"), std::string("</r>")}) {
    ASSERT_TRUE(m_path.WriteWholeFile("<r><list>" + list + end));
    const auto walk = [&] {
      XmlStream damaged(m_path);
      XmlStream::TakeInParallel(*damaged.GetRootElement().GetChildren().begin(), choose, read,
                                [](const std::string&) {});
      // Damage may lie behind the part that was taken, so only reading to the end is sure to meet
      // it.
      damaged.ReadToEnd();
    };
    EXPECT_THROW(walk(), XmlIsDamaged) << end;
  }
}

TEST_F(XmlFile, ADamagedStreamSaysSoWhereverItIs) {
  // Over 3 MB, so the damage added at the end comes long after the first children have been handed
  // out.
  const std::string list = "<r>" + Repeat("<o>text</o>", 300'000);
  for (const std::string& text :
       {std::string(), std::string("no"), list, list + "<o", list + "</q>", list + "</r><r/>", list + "\xff</r>"}) {
    ASSERT_TRUE(m_path.WriteWholeFile(text));
    const auto walk = [this] {
      XmlStream stream(m_path);
      XmlStream::TakeChildren(stream.GetRootElement(), [](CZR_XmlElement o) { EXPECT_EQ(o.GetText(), "text"); });
      stream.ReadToEnd();
    };
    // Shows the last nine characters; the maximum keeps the subtraction from going below zero for
    // shorter texts.
    EXPECT_THROW(walk(), XmlIsDamaged) << text.substr(std::max<std::size_t>(text.size(), 9) - 9);
  }
  // A file that does not exist is no damage: nothing is thrown and the root is empty.
  EXPECT_FALSE(XmlStream(CZR_Path(m_folder + "/none")).GetRootElement());
}

TEST_F(XmlFile, LongListsKeepTheirOrder) {
  for (const int count : {0, 3, 50'000}) {
    CZR_XmlWriterMemory writer;
    writer.Open({.bWriteHeader = false});
    std::string expected;
    for (int i = 0; i < count; ++i) expected += std::to_string(i) + " ";
    // Each call writes to the writer it is given, not to the shared one, and the pieces are joined
    // by index, whichever thread finishes first. A count of 0 adds nothing.
    ZR_WriteInParallel(writer, std::size_t(count),
                       [](CZR_XmlWriter& part, std::size_t i) { part.WriteValue(i).WriteText(" "); });
    EXPECT_TRUE(writer.GetText() == expected) << count;
  }
}
