// Texts, pictures, fills and effects in files of versions 1 to 3, written by hand; and groups that name their members.
#include <gtest/gtest.h>

#include "document/DocumentHooks.h"
#include "document/Report.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "project/ProjectFile.h"
#include "project/ProjectPageCodec.h"
#include "tests/raster/Pictures.h"

namespace {

// The folder of the fixtures is set by the build, so the tests do not depend on where they are
// started.
CZR_Path Fixture(std::string_view name) { return CZR_Path(std::string(ZR_FIXTURES) + "/old/" + std::string(name)); }

// The boxes stand in the order of the objects on the page. Both tests below use the list, one for
// opening a file and one for adding it to a document.
const struct {
  std::string_view name;
  std::vector<CZR_DoubleRect> boxes;  // units, of the page's objects
} kFiles[] = {
    {"design.vyrp", {{96.055, 192.110, 336.192, 288.165}, {432.247, 528.302, 624.357, 624.357}}},
    {"kinds-first.vyrp2", {{96, 96, 240, 192}, {384, 96, 480, 144}, {576, 96, 672, 192}}},
    {"kinds-second.vyrp2", {{96, 288, 576, 384}, {96, 576, 192, 672}, {384, 576, 480, 672}}},
    {"kinds-first.vyrp3", {{96, 96, 144, 288}, {384, 96, 480, 192}}},
    {"kinds-second.vyrp3",
     {{96, 96, 192, 144}, {384, 96, 480, 192}, {576, 96, 672, 192}, {768, 96, 864, 192}, {96, 384, 336, 480}}},
};

// A wrong number of objects ends this function before an index can go too far, but the test that
// called it goes on.
void ExpectBoxes(const CZR_VyrnPage& page, const std::vector<CZR_DoubleRect>& boxes) {
  ASSERT_EQ(page.GetRoot().GetChildren().size(), boxes.size());
  for (std::size_t i = 0; i < boxes.size(); ++i) {
    for (const auto side :
         {&CZR_DoubleRect::left, &CZR_DoubleRect::top, &CZR_DoubleRect::right, &CZR_DoubleRect::bottom}) {
      EXPECT_NEAR(page.GetRoot().GetChild(i)->GetBounds().*side, boxes[i].*side, 0.01) << i;
    }
  }
}

// What is built, and how much outline there is.
std::string Inventory(const CZR_VyrnPage& page) {
  std::string lines;
  page.GetRoot().Walk([&lines](const CZR_VyrnObject& object) {
    // One line for each object: its name, then 1 or 0 for effect, pattern and gradient, then its
    // number of points. A lattice thus starts with "lattice 100".
    lines += ZR_FormatText("%s %d%d%d %d\n", object.GetOwn(Attributes::Name), object.GetEffectObject() != nullptr,
                           object.GetPatternObject() != nullptr, object.GetOwn(Attributes::Gradient) != nullptr,
                           ZR_CountOutline(object, false).points);
  });
  return lines;
}

TEST(OldKinds, OpenWholeAndStaySoInTheNewestVersion) {
  std::string all;
  for (const auto& [name, boxes] : kFiles) {
    SCOPED_TRACE(name);
    const CZR_Path saved = TestFile("saved.vyrp5");
    CZR_VyrnDocument document, again;
    CZR_VyrnVyrpReader reader;
    ASSERT_TRUE(reader.Read(Fixture(name), document));
    EXPECT_EQ(reader.GetLeftOut(), 0);
    EXPECT_EQ(document.GetMat().GetMatSizeUnits(), (MatSize{12000, 12000}));
    ExpectBoxes(*document.GetPage(0), boxes);
    // Saving in the newest version and reading again must lose nothing, so the same boxes are
    // expected and the inventories have to be equal.
    ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(saved, document) && reader.Read(saved, again));
    EXPECT_EQ(reader.GetLeftOut(), 0);
    ExpectBoxes(*again.GetPage(0), boxes);
    EXPECT_EQ(Inventory(*again.GetPage(0)), Inventory(*document.GetPage(0)));
    all += Inventory(*document.GetPage(0));
  }
  // No single file has all kinds, so their inventories are joined and searched together. The
  // digits prove that the pattern, effect or gradient was really built and not merely the name
  // read.
  for (const char* built : {"pattern 010", "lattice 100", "gradient 001", "stones 100", "template 000"}) {
    EXPECT_NE(all.find(built), all.npos) << built;
  }
}

TEST(OldKinds, JoinAnOpenDocumentInOneStep) {
  ZR_InitTemporaryFolder();
  ZR_DocumentHooks().codec = ZR_MakePageCodec;
  for (const auto& [name, boxes] : kFiles) {
    SCOPED_TRACE(name);
    CZR_VyrnDocument document;
    ASSERT_TRUE(CZR_VyrnVyrpReader().Read(Fixture("members.vyrp2"), document));
    // The file is read in twice. The second time its ids are already taken, so its objects have to
    // be given new ones.
    ASSERT_TRUE(CZR_VyrnVyrpReader().Read(Fixture(name), document, ReadFlags::IntoOpenDocument));  // takes its ids
    // What was read so far is not to be undone. Only the import that follows remains as a step.
    document.GetUndoManager().Clear();
    const std::string before = ZR_ReportDocument(document);
    EditScope edit(document, "Import");
    ASSERT_TRUE(
        CZR_VyrnVyrpReader().Read(Fixture(name), document, ReadFlags::IntoOpenDocument | ReadFlags::ReplaceEmptyPage));
    edit.Commit();
    EXPECT_EQ(document.GetMat().GetMatSizeUnits(), (MatSize{24000, 12000}));
    // An insertion that fails shows an id that is used twice, on the same page or across pages.
    // Roots are left out of the count.
    std::set<std::int64_t> ids;
    for (const auto& page : document.GetPages()) {
      page->GetRoot().Walk(
          [&](const CZR_VyrnObject& each) { EXPECT_TRUE(each.IsRoot() || ids.insert(each.GetId()).second); });
    }
    document.GetUndoManager().Undo();
    EXPECT_EQ(ZR_ReportDocument(document), before);
    document.GetUndoManager().Redo();
    // Page 0 is that of the members file, page 1 came with the first import and page 2 with the
    // one just redone.
    ExpectBoxes(*document.GetPage(2), boxes);
  }
  // The hooks are global, so they are emptied again for the tests that follow.
  ZR_DocumentHooks() = {};
}

// Puts the markup of one page into the smallest file that can be read. The reading has to succeed
// even if parts are left out, and the tests then ask the reader for their number.
struct Opened {
  explicit Opened(const std::string& page) {
    const CZR_Path file = TestFile("page.vyrp2");
    file.WriteWholeFile("<xml><zandrel><vyrn2_data><pages><page>" + page +
                        "</page></pages></vyrn2_data></zandrel></xml>");
    EXPECT_TRUE(reader.Read(file, document));
  }
  std::string GetTree() const { return Tree(document.GetPage(0)->GetRoot()); }
  // Groups become brackets without their ids, and other objects are written as their ids. The root
  // is a group too, so "(2(31))" is object 2 followed by a group of 3 and 1.
  static std::string Tree(const CZR_VyrnObject& object) {
    if (!object.IsGroup()) return std::to_string(object.GetId());
    std::string members;
    for (const ObjectPtr& child : object.GetChildren()) members += Tree(*child);
    return "(" + members + ")";
  }

  CZR_VyrnDocument document;
  CZR_VyrnVyrpReader reader;
};

std::string Layers(const std::string& objects) {
  return "<layers><layer><objects>" + objects + "</objects></layer></layers>";
}

// The members are named by id alone. The objects themselves stand elsewhere on the page.
std::string Group(int id, std::initializer_list<int> members) {
  std::string text = ZR_FormatText("<group id='%d'>", id);
  for (const int member : members) text += ZR_FormatText("<obj id='%d'/>", member);
  return text + "</group>";
}

// Each page has one object with one fault, and the file still opens with a count of exactly 1.
// Nine by nine pixels of 24 bits, for instance, need 243 bytes, and the data has 3.
TEST(OldKinds, PicturesAndPathsThatCannotBeHadAreCounted) {
  for (const char* object :
       {"<image img_data='AAAA'/>", "<image img_src2='/gone.png'/>",
        "<shape><outlines><path><pt x='9' y='9'/><pt x='nan' y='5'/></path></outlines></shape>",
        "<image img_src='' img_w='1000000000' img_h='1000000000' img_d='32' img_data='AAAA'/>",
        "<shape><pattern_fill img_src='' img_w='9' img_h='9' img_d='24' img_data='AAAA'/></shape>"}) {
    EXPECT_EQ(Opened(Layers(object)).reader.GetLeftOut(), 1) << object;
  }
}

TEST(OldKinds, ObjectsKeepTheIdsOfTheirDesigns) {
  // The numbers in z1 and z2 come back in this order as the ids 7 and 9.
  const Opened opened(Layers("<shape z='2' z1='7' z2='9'/>"));
  const auto ids = opened.document.GetPage(0)->GetRoot().GetChild(0)->GetDataIds(DataIds::First);
  EXPECT_EQ(std::vector(ids.begin(), ids.end()), (std::vector<std::uint32_t>{7, 9}));
}

TEST(OldKinds, TheListOfGroupsTakesEachObjectOnce) {
  // Unknown ids and repetitions are passed over, and members keep the order of the list. An object
  // named by two groups goes to the later one, so 2 leaves group 10 in the third case. In the
  // fourth, group 10 loses its one member and disappears. In the last, a group that names itself
  // is not put into itself, and of two that name each other one ends up inside the other.
  const std::pair<std::string, std::string> kCases[] = {
      {Group(10, {3, 99, 1, 3}), "(2(31))"},
      {Group(10, {1, 2}) + Group(11, {3, 10}), "((3(12)))"},
      {Group(10, {1, 2}) + Group(11, {2}), "(3(1)(2))"},
      {Group(10, {1}) + Group(11, {1, 10}), "(23(1))"},
      {Group(10, {10, 11, 1}) + Group(11, {10, 11}), "(23((1)))"},
  };
  for (const auto& [groups, tree] : kCases) {
    const Opened opened(Layers("<shape id='1'/><shape id='2'/><shape id='3'/>") + "<groups>" + groups + "</groups>");
    EXPECT_EQ(opened.GetTree(), tree) << groups;
  }
}

TEST(OldKinds, GroupsThatNameEachOtherDoNotNestWithoutEnd) {
  std::string list, folders;
  for (int id = 2; id < 3000; ++id) {
    // Here each group takes in the one before it, which would nest nearly 3000 deep. In the
    // folders each names the id after it, which is met only later.
    list += Group(id, {id - 1});
    folders += "<layer_folder><objects>" + Group(id, {id + 1}) + "</objects><layers/></layer_folder>";
  }
  for (const std::string& page :
       {Layers("<shape id='1'/>") + "<groups>" + list + "</groups>", "<layers>" + folders + "</layers>"}) {
    Opened opened(page);
    // The reader has to stop nesting at some depth and count what it drops. What remains must be
    // shallow enough to be saved and read once more.
    EXPECT_GT(opened.reader.GetLeftOut(), 0);
    const CZR_Path saved = TestFile("deep.vyrp5");
    EXPECT_TRUE(CZR_VyrnVyrpWriter().Write(saved, opened.document) && opened.reader.Read(saved, opened.document));
  }
}

}  // namespace
