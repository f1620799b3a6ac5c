// Matrices. If one has no inverse, the matrix itself is used in its place.
#include "formats/postscript/operators/Operators.h"

namespace postscript {

namespace {

void PushInto(VM& vm, const Value& array, const CZR_Matrix& matrix) {
  for (int i = 0; i < 6; ++i) array.elements[i] = matrix.m[i / 2][i % 2];
  vm.Push(array);
}

CZR_Matrix Inverted(CZR_Matrix matrix) {
  matrix.Invert();
  return matrix;
}

void Concat(VM& vm, const CZR_Matrix& first) { vm.graphics.ctm = CZR_Matrix::Multiply(first, vm.graphics.ctm); }

// One or two numbers, which a matrix may follow.
struct Taken {
  Point numbers{};
  std::optional<Value> matrix{};
};
std::optional<Taken> Take(VM& vm, const Value& top, int count) {
  Taken taken;
  if (top.type == Type::Array) taken.matrix = top;
  if (taken.matrix && !top.IsMatrix()) {
    vm.Fail(Error::RangeCheck);
    return std::nullopt;
  }
  taken.numbers.y = (taken.matrix ? vm.Pop() : top).GetReal();
  if (count == 2) taken.numbers.x = vm.Pop().GetReal();
  return vm.HasFailed() ? std::nullopt : std::optional(taken);
}

CZR_Matrix Rotation(double, double degrees) { return CZR_Matrix::Rotation(-degrees); }  // y grows upward here

template <CZR_Matrix (*kMake)(double, double), int kCount = 2>
void Change(VM& vm, Args a) {
  const std::optional<Taken> taken = Take(vm, a[0], kCount);
  if (!taken) return;
  const CZR_Matrix step = kMake(taken->numbers.x, taken->numbers.y);
  if (taken->matrix)
    PushInto(vm, *taken->matrix, step);
  else
    Concat(vm, step);
}

template <Point (CZR_Matrix::*kMap)(Point) const, bool kInverse>
void Map(VM& vm, Args a) {
  const std::optional<Taken> taken = Take(vm, a[0], 2);
  if (!taken) return;
  const CZR_Matrix matrix = taken->matrix ? taken->matrix->GetMatrix() : vm.graphics.ctm;
  const Point result = ((kInverse ? Inverted(matrix) : matrix).*kMap)(taken->numbers);
  vm.Push(result.x, result.y);
}

// Passes over what unknown operators have left above the matrix.
void SetMatrix(VM& vm, Args a) {
  if (a[0].type == Type::Array && !a[0].IsMatrix()) return vm.Fail(Error::RangeCheck);
  Value matrix = a[0];
  while (!matrix.IsMatrix() && !vm.operands.empty()) matrix = vm.Pop();
  if (matrix.IsMatrix())
    vm.graphics.ctm = matrix.GetMatrix();
  else
    vm.Fail(Error::TypeCheck);
}

constexpr Operator kRows[] = {
    {"matrix", "", [](VM& vm, Args) { PushInto(vm, vm.NewArray(std::vector<Value>(6)), {}); }},
    {"initmatrix", "", [](VM& vm, Args) { vm.graphics.ctm = {}; }},
    {"identmatrix", "m", [](VM& vm, Args a) { PushInto(vm, a[0], {}); }},
    {"defaultmatrix", "m", [](VM& vm, Args a) { vm.Push(a[0]); }},
    {"currentmatrix", "m", [](VM& vm, Args a) { PushInto(vm, a[0], vm.graphics.ctm); }},
    {"setmatrix", "x", SetMatrix},
    {"translate", "x", Change<CZR_Matrix::Translation>},
    {"scale", "x", Change<CZR_Matrix::Scaling>},
    {"rotate", "x", Change<Rotation, 1>},
    {"concat", "m", [](VM& vm, Args a) { Concat(vm, a[0].GetMatrix()); }},
    {"concatmatrix", "mmm",
     [](VM& vm, Args a) { PushInto(vm, a[2], CZR_Matrix::Multiply(a[0].GetMatrix(), a[1].GetMatrix())); }},
    {"transform", "x", Map<&CZR_Matrix::TransformPoint, false>},
    {"dtransform", "x", Map<&CZR_Matrix::TransformVector, false>},
    {"itransform", "x", Map<&CZR_Matrix::TransformPoint, true>},
    {"idtransform", "x", Map<&CZR_Matrix::TransformVector, true>},
    {"invertmatrix", "mm", [](VM& vm, Args a) { PushInto(vm, a[1], Inverted(a[0].GetMatrix())); }},
};

}  // namespace

Operators MatrixOperators() { return kRows; }

}  // namespace postscript
