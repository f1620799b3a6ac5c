// What short programs leave on the stack.
#include "formats/postscript/PostscriptVM.h"
#include "formats/postscript/ShadingFunction.h"
#include "tests/formats/postscript/Programs.h"

namespace {

using namespace postscript;

// Both interpreters run it, and make one string of the stack: types, and values to three decimals.
constexpr std::string_view kDescribe = R"(
/line 4000 string def /used 0 def
/say {line used 2 index putinterval length used add /used exch def} def
/tell {
  dup type dup 20 string cvs 0 1 getinterval say
  dup /realtype eq {exch 1000 mul round cvi exch} if
  dup /arraytype eq {pop ([) say {tell} forall (]) say} {
  dup /stringtype eq {pop {tell} forall} {
  dup /dicttype eq {pop length tell} {
  dup /nulltype eq 1 index /marktype eq or {pop pop} {pop 99 string cvs say} ifelse} ifelse} ifelse} ifelse ( ) say
} def
/describe {count array astore /used 0 def tell line 0 used getinterval} def
)";

constexpr std::string_view kAsInTheLanguage[] = {
    // Tokens
    "1 -2 +3 .5 -.5e1 1.5E2 7. 16#1F 2#101 36#z /a/b{1{2}add}[1[2]]",
    "(a(b)c) (\\(\\n\\101\\7x\\\\\\q) (a\\\nb) (a\r\nb) (\\\\) <48 65\n6c7> <> <~87cURD]j\n7BEbo7~> <~zz!!~>",
    "1 % no (string\n2 {3 %}\n4} /k 5 def {//k k}",
    // The stack
    "1 2 exch dup 3 pop 2 copy 4 index 0 copy count",
    "1 2 3 3 1 roll 4 5 6 3 -4 roll 0 1 roll",
    "1 mark 2 3 counttomark 4 mark 5 cleartomark",
    "1 2 clear 3",
    // Arrays and strings
    "3 array dup 1 (x) put [1 2] aload 7 8 2 array astore 2 string",
    "[1 2 3 4] dup 1 2 getinterval 0 9 put (abcd) dup 1 (XY) putinterval dup 2 get (abc) 3 0 getinterval",
    "(abcdef) dup dup 1 exch 0 4 getinterval putinterval (ab) (wxyz) dup 3 1 roll copy [1] [2 3] copy",
    "[1 2] {2 mul} forall (ab) {} forall << 1 2 >> {} forall [1 2] length (abc) length",
    "(abcabc) (bc) search (abc) (x) search (abc) (ab) anchorsearch (abc) (bc) anchorsearch (abc) () search",
    // Arithmetic
    "3 4 add 3 4.0 add 10 3 sub 2 2.5 mul 7 2 div -7 2 idiv 7 -3 mod -7 3 mod -2.5 abs -3 abs 3 neg",
    "2.1 ceiling -2.1 floor 2.5 round -2.5 round -3 round -3.7 truncate 2 sqrt 2 3 exp 10 ln 100 log",
    "30 sin 180 cos 1 1 atan 0 -1 atan -1 0 atan 5 srand rand 5 srand rand eq",
    "1 1.0 eq /a (a) eq true true eq null null eq 1 (1) eq [1] [1] eq [1] dup eq true false ne 1 true eq",
    "1 2 lt 2 2.0 le (abd) (abc) gt (a) (ab) ge 5 3 and 5 3 or 5 3 xor 0 not true not true false or 1 4 bitshift 16 -2 "
    "bitshift",
    // Control
    "true {1} if false {2} if false {3} {4} ifelse {5} exec 1 2 /add load exec 6 exec (1 2 add) cvx exec",
    "1 1 3 {} for 3 -1 2 {} for 0 0.25 1 {} for 5 1 1 {} for 2 {7} repeat",
    "0 {1 add dup 3 eq {exit 99} if} loop 2 {{{exit} exec 98} loop 1} repeat [1 2 3] {exit} forall",
    "{1 stop 2} stopped {3} stopped {{stop} stopped} stopped",
    "/add {add 1 add} bind def 1 2 add /p {{mul}} bind def /mul {0} def 2 3 p exec {sub} bind 0 get type",
    // Types
    "1 type 1.0 type true type () type {} type /a type null type mark type 1 dict type gstate type 9 {cvlit 9 1 roll} "
    "repeat",
    "{} xcheck {} cvlit xcheck /a cvx xcheck (a) readonly dup rcheck exch wcheck (a) noaccess rcheck 1 dict dup "
    "readonly pop wcheck",
    "3.99 cvi (12) cvi 7 cvr (1.5) cvr (abc) cvn 1 (abcdef) cvs true 9 string cvs /x 9 string cvs 255 16 9 string cvrs "
    "8 8 9 string cvrs",
    // Dictionaries and resources
    "/d 5 dict def d begin /x 1 def /x load end d /x known d /y known /x where d /x undef d /x known",
    "/x 1 def 1 dict begin /x 2 store /z 3 store currentdict end x /x where pop /x get",
    "<< 1 (a) 2 (b) /1 (c) >> dup 2.0 get exch dup (1) get exch << /z 1 >> exch copy",
    "/n 1 def n 1 dict begin n /n 2 def n currentdict /n undef n end /n 3 def n",
    "countdictstack 1 dict begin 20 array dictstack length end exch sub currentglobal currentpacking languagelevel",
    "/x 1 def /d << /k 1 >> def save d /k undef /x 5 store /x 6 def /y 7 def globaldict /g 8 put restore x d /k known "
    "/y where globaldict /g get",
    "/x 1 def save /x 2 def save /x 3 def restore x exch restore x save /x 4 def restore x",
    "/X [5] /Generic defineresource /X /Generic findresource /X /Generic undefineresource /X /Generic resourcestatus",
    // Graphics
    "2 setlinewidth 4 setmiterlimit gsave 3 setlinewidth currentlinewidth grestore currentlinewidth currentmiterlimit",
    "1 0 0 setrgbcolor save 0.5 setgray currentgray exch restore currentrgbcolor currenthsbcolor",
    "0.5 1 1 sethsbcolor currentrgbcolor /DeviceRGB setcolorspace 1 0.5 0 setcolor currentcolor",
    "gstate 9 setlinewidth setgstate currentlinewidth /DeviceCMYK setcolorspace 0 0 0 1 setcolor currentcolor",
    "7 [/Separation /Gold /DeviceGray {}] setcolorspace 1 setcolor",
    "[1 0 0 1 0 0] setmatrix 2 2 scale 10 10 translate 30 rotate matrix currentmatrix 1 2 transform 1 2 dtransform 3 4 "
    "itransform 3 4 idtransform",
    "1 2 matrix translate 2 3 matrix scale matrix concatmatrix 90 matrix rotate 6 array identmatrix",
    "[0.05 0 0 0.05 1 2] matrix invertmatrix 1 1 [2 0 0 2 5 5] transform",
    "1 2 moveto 3 4 rlineto currentpoint closepath currentpoint 2 2 scale currentpoint 1 1 2 2 3 3 rcurveto "
    "currentpoint",
    "0 0 10 0 90 arc currentpoint 0 0 10 0 180 arcn currentpoint 0 0 moveto 0 40 40 40 10 arcto currentpoint",
    "0 0 moveto 40 0 40 40 10 arcto currentpoint",
    "5 setlinewidth save gsave 6 setlinewidth gsave 7 setlinewidth restore currentlinewidth save grestoreall 9 "
    "setlinewidth grestore currentlinewidth exch restore [3 1] 2 setdash currentdash",
    "2 2 scale 1 2 moveto 3 4 lineto 5 6 7 8 9 9 curveto closepath pathbbox {} {} {} {8} pathforall",
    // Files
    "(616263> 7) /ASCIIHexDecode filter dup 2 string readstring 3 -1 roll dup read 3 -1 roll read",
    "(one\ntwo) 0 (w) /SubFileDecode filter dup 9 string readline 3 -1 roll 9 string readstring",
    "(15 (a b) {x} rest) token pop exch token pop exch token pop exch () token",
    "/~ /begin load def /x {1 dict ~ countdictstack end} bind def 1 /~ 5 def x countdictstack sub",
    // What only counts
    "7 60 45 {pop pop 0} setscreen currentcolorscreen setcolorscreen currenttransfer settransfer currentcolortransfer "
    "setcolortransfer",
    "7 /Courier findfont 12 scalefont setfont (a) stringwidth pop pop FontDirectory pop StandardEncoding length {} {} "
    "{} {} pathforall",
    "7 1 1 8 matrix {(abc)} false 3 colorimage 1 1 8 matrix (a) (b) (c) true 3 colorimage 1 1 8 matrix (a) image",
    "7 << /FormType 1 /BBox [0 0 1 1] /Matrix matrix /PaintProc {pop} >> execform vmstatus pop pop pop currentdash "
    "setdash",
};

std::string StackAfter(std::string_view program, Error expected = Error::None) {
  CZR_PostscriptVM vm(0);
  vm.RunText(std::string("userdict begin") + std::string(kDescribe) + " end");
  vm.RunText(program);
  EXPECT_EQ(vm.GetError(), expected) << program;
  vm.Absorb();
  vm.RunText("describe");
  return std::string(vm.Pop().GetString());
}

}  // namespace

TEST(PostscriptLanguage, LeavesWhatGhostscriptLeaves) {
  std::string all(kDescribe);
  for (const std::string_view program : kAsInTheLanguage) {
    all += fmt::format("gsave 9 dict begin\n{}\nend grestore describe print (\\n) print\n", program);
  }
  std::istringstream judged(Ghostscript({"-dNODISPLAY", Written("language.ps", all).GetPath()}));
  for (const std::string_view program : kAsInTheLanguage) {
    std::string line;
    std::getline(judged, line);
    EXPECT_EQ(StackAfter(fmt::format("9 dict begin {}\nend", program)), line) << program;
  }
}

TEST(PostscriptLanguage, IsMoreForgivingThanAPrinter) {
  struct Case {
    std::string_view program, same;
    Error error = Error::None;
  };
  constexpr Case kCases[] = {
      {"1 unknown 1 dict /a get null /a get null /a known", "1 /unknown null null false"},
      {"/userdict /used get pop systemdict /userdict get begin currentdict end userdict eq", "true"},
      {"1 2 mo 3 4 li currentpoint /mo {5} def mo FontMatrix 0 get", "3.0 4.0 5 0.001"},
      {"/p {mo m} bind def /mo {1} def /m {2} def p", "1 2"},
      {"{1 (a) add 2} exec 3 {(a) 1 add} repeat 0 1 3 {(a) mul} for [1] {1 get} forall exit 4", "1 0 4"},
      {"save /x 1 def restore x {stop} loop", "1"},
      {"1 2 5 copy 5 index 5 1 roll counttomark", "1 2 2"},
      {"123 (a) cvs 2.5 (a) cvs 3 floor 9223372036854775807 1 add 0 lt", "(123) (2.500000) 3.0 true"},
      {"[0 0 0 0 5 5] 7 setmatrix 7 7 itransform << /a 1 /b >> length", "5.0 5.0 1"},
      {"(/etc/passwd) (r) file dup read exch 9 string readstring (a) token (x) run", "false () false () /a cvx true"},
      {"/Generic /Category findresource /Category get /Indexed setcolorspace currentcolorspace",
       "/Category [/Indexed 0 255 0]"},
      {"<?xpacket begin\n)(\n<?xpacket end?>\npop\n%ADOBeginClientInjection: a\n(\n%ADOEndClientInjection: a\n1", "1"},
      {"1 2 ] 3", "", Error::TypeCheck},
      {"1 (a) 2 add", "1", Error::TypeCheck},
      {"{1 (a) add} loop", "1", Error::TypeCheck},
      {"1 moveto", "", Error::StackUnderflow},
      {"end end", "", Error::StackUnderflow},
      {"(abc) 2 2 getinterval", "", Error::RangeCheck},
      {"5 array identmatrix", "", Error::RangeCheck},
      {"1 0 idiv", "", Error::RangeCheck},
      {"/nothing load", "", Error::Undefined},
      {"1 <4G> 2", "1", Error::Syntax},
  };
  for (const auto& [program, same, error] : kCases) EXPECT_EQ(StackAfter(program, error), StackAfter(same)) << program;
}

TEST(PostscriptLanguage, CalculatesShadings) {
  const ShadingFunction function = ZR_CalculatorFunction({}, "{dup 0.5 gt {pop} if dup 2 mul}");
  EXPECT_THAT(function.at(0.25), testing::ElementsAre(0.25, 0.5));
  EXPECT_THAT(function.at(0.75), testing::IsEmpty());
  EXPECT_THAT(function.at(0.5), testing::ElementsAre(0.5, 1));
  EXPECT_THAT(ZR_CalculatorFunction({}, "{{} loop}").at(0), testing::IsEmpty());
  EXPECT_FALSE(ZR_CalculatorFunction({}, "{1").at);
}
