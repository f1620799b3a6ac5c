// The operators of PostScript, a row each, by families.
#pragma once

#include "formats/postscript/PostscriptVM.h"

namespace postscript {

using VM = CZR_PostscriptVM;
using Args = const Value*;  // the operands in the order in which a program writes them

struct Operator {
  std::string_view name;
  // A letter for the type of each operand. They are taken from the stack and checked before `run`; if one is wrong,
  // those that were taken are gone. x any, n number, i integer, b boolean, s string, a array, q string or array,
  // p procedure, m matrix, d dictionary, g graphics state, v save.
  std::string_view operands = "";
  void (*run)(VM& vm, Args a) = nullptr;
  const char* results = nullptr;  // a program that pushes constant results after `run`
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
Operators IllustratorOperators();  // kept apart from the others: a prolog may define them anew

// What several families use.
// Runs it while `prepare` answers true, until an error or an exit.
void Loop(VM& vm, const Value& procedure, const std::function<bool()>& prepare);
// Draws a form, or a tile of a pattern.
void RunPaintProc(VM& vm, const Value& dictionary, const CZR_Matrix& toDevice);
// Fills the current path with the pattern; false: it is no pattern of tiles.
bool FillWithTiles(VM& vm, bool isEvenOdd);
// Shows an image whose data stand between two comments. The program calls `command` to read them, with the image's
// dictionary on the stack.
void ReadInlineImage(VM& vm, std::string_view command, std::string_view data);
inline void LeaveOutText(VM& vm, Args) { ++vm.textsLeftOut; }
inline void LeaveOut(VM& vm, Args) { ++vm.othersLeftOut; }
inline Point ToPoint(Args xy) { return {xy[0].GetReal(), xy[1].GetReal()}; }
inline Point ToDevice(const VM& vm, Args xy) { return vm.graphics.ctm.TransformPoint(ToPoint(xy)); }

}  // namespace postscript
