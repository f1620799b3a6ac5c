// What only a printer would do: these take their operands, and give answers that let a program go on.
#include "formats/postscript/operators/Operators.h"

namespace postscript {

static constexpr Operator Answer(std::string_view name, std::string_view operands, const char* results) {
  return {name, operands, nullptr, results};
}

// clang-format off
static constexpr Operator kRows[] = {
    // The interpreter
    {"countexecstack"}, {"execstack"}, {"start"}, {"annotatepage"}, {"setuserparams", "d"},
    Answer("usertime", "", "0"), Answer("version", "", "(1.0)"), Answer("vmstatus", "", "0 0 1"),
    Answer("gcheck", "x", "true"), Answer("token", "x", "false"), Answer("currentsystemparams", "", "0 dict"),
    Answer("resourcestatus", "xx", "false"), {"resourceforall", "xxxx"},

    // Files: each is at its end
    {"closefile", "x"}, {"flushfile", "x"}, {"resetfile", "x"}, {"run", "x"}, {"print", "x"}, {"echo", "x"},
    {"write", "xx"}, {"writestring", "xx"}, {"writehexstring", "xx"},
    {"flush"}, {"stack"}, {"pstack"}, {"=", "x"}, {"==", "x"},
    Answer("read", "x", "false"), Answer("readline", "xx", "() false"), Answer("status", "x", "false"),
    Answer("bytesavailable", "x", "0"), Answer("fileposition", "x", "0"),

    // The device
    {"copypage"}, {"erasepage"}, {"nulldevice"}, {"setpagedevice", "d"},
    {"banddevice", "xxxx"}, {"framedevice", "xxxx"}, {"renderbands", "x"}, {"setoverprint", "b"},

    // Halftones and transfer functions
    {"setscreen", "xxx"}, Answer("currentscreen", "", "60 0 null"),
    {"setcolorscreen", "xxxxxxxxxxxx"}, Answer("currentcolorscreen", "", "4 {60 0 null} repeat"),
    {"sethalftone", "x"}, Answer("currenthalftone", "", "<< /HalftoneType 1 /Frequency 1 /Angle 1 /SpotFunction {} >>"),
    {"settransfer", "p"}, Answer("currenttransfer", "", "{}"),
    {"setcolortransfer", "pppp"}, Answer("currentcolortransfer", "", "{} {} {} {}"),
    Answer("currentblackgeneration", "", "{}"), Answer("currentundercolorremoval", "", "{}"),

    // Paths
    {"setdash", "an"}, Answer("currentdash", "", "[] 0"), Answer("pathbbox", "", "0.0 0.0 0.0 0.0"),
    {"flattenpath"}, {"reversepath"}, {"strokepath"}, {"initclip"}, {"pathforall", "xxxx"},
    {"ufill", "x", LeaveOut}, {"uefill", "x", LeaveOut}, {"execform", "x", LeaveOut},

    // Fonts and text
    Answer("definefont", "xx", "null"), Answer("findfont", "x", "null"), Answer("scalefont", "xx", "null"),
    Answer("makefont", "xx", "null"), Answer("currentfont", "", "null"), {"setfont", "x"},
    Answer("stringwidth", "x", "0.0 0.0"), Answer("StandardEncoding", "", "[256 {/.notdef} repeat]"),
    Answer("defaultfontmatrix", "", "[0.001 0.0 0.0 0.001 0.0 0.0]"),
    {"setcachedevice", "xxxxxx"}, {"setcachedevice2", "xxxxxxxxxx"}, {"setcacheparams", "xxxx"},
    {"show", "x", LeaveOutText}, {"ashow", "xxx", LeaveOutText}, {"widthshow", "xxxx", LeaveOutText},
    {"awidthshow", "xxxxxx", LeaveOutText}, {"kshow", "xx", LeaveOutText}, {"cshow", "xx", LeaveOutText},
    {"xshow", "xx", LeaveOutText}, {"yshow", "xx", LeaveOutText}, {"xyshow", "xx", LeaveOutText},
    {"charpath", "xx", LeaveOutText},
};
// clang-format on

Operators IgnoredOperators() { return kRows; }

}  // namespace postscript
