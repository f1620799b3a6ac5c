#include "core/threads/Job.h"
#include "formats/postscript/PostscriptParser.h"
#include "tests/core/Impatient.h"
#include "tests/formats/postscript/Programs.h"

using namespace postscript;

// With fewer steps than a file has, unless ZR_THOROUGH is set.
TEST(PostscriptBadInput, EndlessWorkEndsWhoeverWouldAbsorbIt) {
  const std::string cases[] = {
      "{} loop",
      "{{{} loop} stopped pop} loop",
      "0 0 0 {} for",
      "/a {a} def {a} exec",
      "/a {{a} exec} def a",
      "/a (a) cvx def a",
      "9999 {/exec load} repeat exec",
      std::string(100'000, '{'),
      "2000000000 array",
      "99999999999 string",
      "{9999999 string} loop",
      "1 {count copy} loop",
      "{1 dict begin} loop",
      "0 0 moveto {1 1 lineto gsave} loop",
      "0 0 moveto {1 1 lineto gstate} loop",
      "{0 0 9 9 rectfill} loop",
      "{0 0 9 9 rectclip} loop",
      "*u {0 0 9 9 rectfill} loop",
      "/a {0} def /a load dup 0 exch put {/a load bind pop} loop",
      "/f << /FunctionType 3 /Bounds 99 array /Encode 200 array >> def f /Functions [99 {f} repeat] put"
      "{<< /ShadingType 2 /ColorSpace /DeviceGray /Function f >> shfill} loop",
  };
  for (const std::string& program : cases) {
    const std::string text = "%%BeginSetup\n" + program + "\n%%EndSetup\n";
    CZR_PostscriptVM vm(text.size());
    if (!std::getenv("ZR_THOROUGH")) vm.AllowSteps(300'000);
    EXPECT_FALSE(CZR_PostscriptParser(vm, text).Run());
    EXPECT_EQ(vm.GetError(), Error::Limit) << program.substr(0, 99);
  }
  EXPECT_EQ(Imported(Eps("/a {a} def a")).report.problem, Text::kTooComplex);
}

TEST(PostscriptBadInput, HugeImagesAndDeepClipsAreLeftOut) {
  for (const char* program :
       {"<< /Width 999999 /Height 999999 /DataSource currentfile /ASCII85Decode filter >> image z~>",
        "<< /Width -1 /Height 1e30 /DataSource currentfile /ASCII85Decode filter >> image z~>",
        "9999 {newpath 0 0 m 9 0 l 9 9 l clip} repeat"}) {
    const Imported imported(Eps(std::string(program) + " 0 0 9 9 rectfill"));
    EXPECT_TRUE(imported.group && imported.report.others > 0) << program;
  }
}

TEST(PostscriptBadInput, AFileThatIsCutOffIsToldOf) {
  const std::string file = ContentOf(Fixture("drawn.eps"));
  for (std::size_t length = 0; length < file.find("showpage"); length += 3) {
    EXPECT_NE(Imported(file.substr(0, length)).report.problem, TextId{}) << length;
  }
}

TEST(PostscriptBadInput, CancelGivesNothing) {
  Impatient user(5);
  EXPECT_FALSE(Imported(Eps("0 0 9 9 rectfill {{{} loop} stopped} loop"), &user).group);
  EXPECT_LT(user.asked, 9);
}
