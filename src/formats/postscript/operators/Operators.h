// The operators of PostScript, a row each, by families.
#pragma once

#include "formats/postscript/PostscriptVM.h"

namespace postscript {

using VM = CZR_PostscriptVM;
using Args = const Value*;  // the deepest first

struct Operator {
  std::string_view name;
  // Taken and checked before it runs; what was taken is gone when that fails. x any, n number, i integer, b boolean,
  // s string, a array, q string or array, p procedure, m matrix, d dictionary, g graphics state, v save.
  std::string_view operands = "";
  void (*run)(VM& vm, Args a) = nullptr;
  const char* results = nullptr;  // constants, as a program
};
using Operators = std::span<const Operator>;

Operators StackOperators();
Operators ControlOperators();
Operators MathOperators();
Operators TypeOperators();
Operators DictionaryOperators();
Operators GraphicsOperators();
Operators MatrixOperators();
Operators PathOperators();
Operators PatternOperators();
Operators ImageOperators();
Operators IgnoredOperators();
Operators IllustratorOperators();  // not in systemdict

// What several families use.
void Loop(VM& vm, const Value& procedure, const std::function<bool()>& prepare);  // while it says so, or until it fails
void RunPaintProc(VM& vm, const Value& dictionary, const CZR_Matrix& toDevice);   // of a form, or a tile
bool FillWithTiles(VM& vm, bool isEvenOdd);  // the current path, by the current pattern; false: that has none
void ReadInlineImage(VM& vm, std::string_view command, std::string_view data);
inline void LeaveOutText(VM& vm, Args) { ++vm.textsLeftOut; }
inline void LeaveOut(VM& vm, Args) { ++vm.othersLeftOut; }
inline Point ToPoint(Args xy) { return {xy[0].GetReal(), xy[1].GetReal()}; }
inline Point ToDevice(const VM& vm, Args xy) { return vm.graphics.ctm.TransformPoint(ToPoint(xy)); }

}  // namespace postscript
