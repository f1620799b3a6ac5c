// Two running programs keep the same lists of the user's: each has read them at its start, and saves its own changes.
#include <gmock/gmock.h>

#include "app/documents/VyrnRecentFiles.h"
#include "core/text/Numbers.h"
#include "cutting/models/VyrnPenManager.h"
#include "document/style/VyrnStrokeManager.h"

namespace {

using testing::UnorderedElementsAre;
using Names = std::vector<std::string>;

struct Recent {
  explicit Recent(const CZR_Path& file) : files(file) { files.GetFiles(); }
  void Add(int item) { files.Add(CZR_Path("/" + std::to_string(item))); }
  void Remove(int item) { files.Remove(CZR_Path("/" + std::to_string(item))); }
  Names List() {
    Names names;
    for (const CZR_Path& path : files.GetFiles()) names.push_back(path.GetFilename());
    return names;
  }
  CZR_VyrnRecentFiles files;
};

struct LineStyles {
  explicit LineStyles(const CZR_Path& folder) : manager(folder) { manager.LoadCustom(); }
  static CZR_VyrnStrokePattern Make(int item) { return CZR_VyrnStrokePattern({item + 0.1, 1}, true); }
  void Add(int item) {
    manager.Share(Make(item));
    EXPECT_TRUE(manager.SaveCustom());
  }
  void Remove(int item) {  // lines can only be replaced
    manager.Replace(Make(item), Make(9));
    EXPECT_TRUE(manager.SaveCustom());
  }
  Names List() {
    Names names;
    for (const DashPtr& pattern : manager.GetPatterns()) {
      if (pattern->IsCustom() && pattern->GetLengths()[0] < 9)
        names.push_back(std::to_string(int(pattern->GetLengths()[0])));
    }
    return names;
  }
  CZR_VyrnStrokeManager manager;
};

struct Pens {
  explicit Pens(const CZR_Path& path) : file(path) { set.LoadFile(file); }
  void Add(int item) {
    set.AddPen({CZR_Color(item, 0, 0), CZR_String(std::to_string(item))});
    EXPECT_TRUE(set.SaveFile(file));
  }
  void Remove(int item) {
    set.DeletePen(set.FindPen(CZR_Color(item, 0, 0), std::to_string(item))->id);
    EXPECT_TRUE(set.SaveFile());
  }
  Names List() {
    Names names;
    for (const PenPtr& pen : set.GetPens()) names.push_back(pen->name);
    return names;
  }
  CZR_Path file;
  CZR_VyrnPenSet set;
};

template <class List>
class TwoCopies : public testing::Test {};
using Lists = testing::Types<Recent, LineStyles, Pens>;
TYPED_TEST_SUITE(TwoCopies, Lists);

}  // namespace

TYPED_TEST(TwoCopies, KeepWhatTheOtherAddsAndLeaveOutWhatItTakesAway) {
  const CZR_Path place = CZR_Path().SetInTemporaryFolder("of-two-copies");
  place.DeleteFile();
  TypeParam first(place);
  first.Add(1);
  first.Add(2);
  TypeParam second(place);
  first.Add(3);
  second.Add(4);
  second.Remove(1);
  first.Add(5);
  EXPECT_THAT(TypeParam(place).List(), UnorderedElementsAre("2", "3", "4", "5"));
  place.DeleteFile();
}
