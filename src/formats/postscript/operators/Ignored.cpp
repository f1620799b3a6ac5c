// What only a printer would do: these take their operands, and give answers that let a program go on.
#include "formats/postscript/operators/Operators.h"

namespace postscript {

static constexpr Operator Answer(std::string_view name, std::string_view operands, const char* results) {
  return {name, operands, nullptr, results};
}

static constexpr const char* kFont =
    "<< /FontType 1 /FontMatrix defaultfontmatrix /Encoding StandardEncoding /FontBBox [0 0 0 0] /FontInfo 0 dict >>";

// clang-format off
static constexpr Operator kRows[] = {
    // The interpreter
    Answer("pdfmark", "", "cleartomark"), Answer("packedarray", "", "array astore"), {"handleerror"},
    {"setobjectformat", "i"}, Answer("currentobjectformat", "", "0"), Answer("serialnumber", "", "0"),
    Answer("scheck", "x", "true"), {"setshared", "b"}, Answer("currentshared", "", "false"),
    {"countexecstack"}, {"execstack"}, {"start"}, {"annotatepage"}, {"setuserparams", "d"},
    Answer("currentuserparams", "", "0 dict"), {"setsystemparams", "d"}, {"vmreclaim", "i"}, {"setvmthreshold", "i"},
    Answer("realtime", "", "0"), Answer("product", "", "(Printer)"), Answer("revision", "", "1"),
    Answer("usertime", "", "0"), Answer("version", "", "(1.0)"), Answer("vmstatus", "", "0 0 1"),
    Answer("gcheck", "x", "true"), Answer("currentsystemparams", "", "0 dict"),
    Answer("resourcestatus", "xx", "false"), {"resourceforall", "xxxx"},

    // Files: each is at its end
    {"closefile", "x"}, {"resetfile", "x"}, {"run", "x"}, {"print", "x"}, {"echo", "x"},
    {"write", "xx"}, {"writestring", "xx"}, {"writehexstring", "xx"},
    {"flush"}, {"stack"}, {"pstack"}, {"=", "x"}, {"==", "x"},
    Answer("status", "x", "false"),
    Answer("bytesavailable", "x", "0"), Answer("fileposition", "x", "0"),

    // The device
    {"copypage"}, {"erasepage"}, {"nulldevice"}, {"setpagedevice", "d"},
    Answer("processcolors", "", "4"), {"banddevice", "xxxx"}, {"framedevice", "xxxx"}, {"renderbands", "x"}, {"setoverprint", "b"},
    Answer("currentoverprint", "", "false"), {"setsmoothness", "n"}, Answer("currentsmoothness", "", "0.02"),
    {"setcolorrendering", "d"}, Answer("currentcolorrendering", "", "0 dict"), {"settrapparams", "d"},

    // Halftones and transfer functions
    {"setscreen", "xxx"}, Answer("currentscreen", "", "60 0 null"),
    {"setcolorscreen", "xxxxxxxxxxxx"}, Answer("currentcolorscreen", "", "4 {60 0 null} repeat"),
    {"sethalftone", "x"}, Answer("currenthalftone", "", "<< /HalftoneType 1 /Frequency 1 /Angle 1 /SpotFunction {} >>"),
    {"settransfer", "p"}, Answer("currenttransfer", "", "{}"),
    {"setcolortransfer", "pppp"}, Answer("currentcolortransfer", "", "{} {} {} {}"),
    {"setblackgeneration", "p"}, {"setundercolorremoval", "p"}, Answer("currentblackgeneration", "", "{}"), Answer("currentundercolorremoval", "", "{}"),

    // Paths
    {"flattenpath"}, {"reversepath"},
    {"clipsave"}, {"cliprestore"}, {"setbbox", "xxxx"},
    {"ucache"}, {"uappend", "x"}, {"ustrokepath", "x"}, {"ustroke", "x", LeaveOut}, {"ueofill", "x", LeaveOut},
    {"ufill", "x", LeaveOut}, {"uefill", "x", LeaveOut},

    // Fonts and text
    // A font is a dictionary, which programs copy and change.
    {"definefont", "xx", [](VM& vm, Args a) { vm.Push(a[1]); }}, Answer("findfont", "x", kFont),
    {"scalefont", "xx", [](VM& vm, Args a) { vm.Push(a[0]); }}, {"makefont", "xx", [](VM& vm, Args a) { vm.Push(a[0]); }},
    Answer("currentfont", "", kFont), {"setfont", "x"}, {"selectfont", "xx"}, Answer("rootfont", "", kFont),
    Answer("composefont", "xxx", kFont), {"undefinefont", "x"}, {"setcharwidth", "xx"},
    Answer("findencoding", "x", "StandardEncoding"), Answer("ISOLatin1Encoding", "", "StandardEncoding"),
    {"glyphshow", "x", LeaveOutText},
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
