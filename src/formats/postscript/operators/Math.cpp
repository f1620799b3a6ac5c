// Arithmetic, comparisons and bits. Integers have 64 bits and wrap; reals may become infinite, or no number.
#include <cmath>
#include <numbers>

#include "formats/postscript/operators/Operators.h"
#include "geometry/PageUnits.h"

namespace postscript {

namespace {

bool AreIntegers(Args a) { return a[0].type == Type::Integer && a[1].type == Type::Integer; }
std::uint64_t Bits(const Value& value) { return std::uint64_t(value.GetInteger()); }

template <class Operation>
void Arithmetic(VM& vm, Args a) {
  if (AreIntegers(a))
    vm.Push(std::int64_t(Operation()(Bits(a[0]), Bits(a[1]))));
  else
    vm.Push(Operation()(a[0].GetReal(), a[1].GetReal()));
}

template <class Operation>
void Divide(VM& vm, Args a) {
  const std::int64_t dividend = a[0].GetInteger(), divisor = a[1].GetInteger();
  if (divisor == 0 || (divisor == -1 && dividend == INT64_MIN)) return vm.Fail(Error::RangeCheck);
  vm.Push(Operation()(dividend, divisor));
}

void Negate(VM& vm, Args a) {
  if (a[0].type == Type::Integer)
    vm.Push(std::int64_t(-Bits(a[0])));
  else
    vm.Push(-a[0].real);
}

void Atan(VM& vm, Args a) {
  const double angle = std::atan2(a[0].GetReal(), a[1].GetReal()) / kDegree;
  vm.Push(angle < 0 ? angle + 360 : angle);
}

void Rand(VM& vm, Args) { vm.Push(std::int64_t(vm.random())); }

// Gives none for values that have no order.
std::optional<std::partial_ordering> Compare(VM& vm, Args a) {
  if (AreIntegers(a)) return a[0].integer <=> a[1].integer;
  if (a[0].IsNumber() && a[1].IsNumber()) return a[0].GetReal() <=> a[1].GetReal();
  if (!a[0].IsText() || !a[1].IsText()) return std::nullopt;
  vm.Spend(a[0].GetString().size() / 64);
  return a[0].GetString() <=> a[1].GetString();
}

template <bool kEqual>
void Equal(VM& vm, Args a) {
  const auto order = Compare(vm, a);
  vm.Push((order ? std::is_eq(*order) : a[0].IsSame(a[1])) == kEqual);
}

template <bool (*kHolds)(std::partial_ordering)>
void Order(VM& vm, Args a) {
  const auto order = Compare(vm, a);
  if (order)
    vm.Push(kHolds(*order));
  else
    vm.Fail(Error::TypeCheck);
}

template <class Operation>
void Logic(VM& vm, Args a) {
  const std::int64_t result = Operation()(a[0].GetInteger(), a[1].GetInteger());
  if (a[1].IsNumber()) return vm.Push(result);
  if (a[0].type == Type::Boolean && a[1].type == Type::Boolean)
    vm.Push(result != 0);
  else
    vm.Fail(Error::TypeCheck);
}

void Not(VM& vm, Args a) {
  if (a[0].type == Type::Boolean) return vm.Push(!a[0].integer);
  if (a[0].type == Type::Integer)
    vm.Push(~a[0].integer);
  else
    vm.Fail(Error::TypeCheck);
}

void BitShift(VM& vm, Args a) {
  vm.Push(a[1].GetInteger() > 0 ? a[0].GetInteger() << Bits(a[1]) % 64 : a[0].GetInteger() >> -Bits(a[1]) % 64);
}

constexpr Operator kRows[] = {
    {"add", "nn", Arithmetic<std::plus<>>},
    {"sub", "nn", Arithmetic<std::minus<>>},
    {"mul", "nn", Arithmetic<std::multiplies<>>},
    {"div", "nn", [](VM& vm, Args a) { vm.Push(a[0].GetReal() / a[1].GetReal()); }},
    {"idiv", "nn", Divide<std::divides<>>},
    {"mod", "nn", Divide<std::modulus<>>},
    {"abs", "n",
     [](VM& vm, Args a) {
       if (a[0].GetReal() < 0)
         Negate(vm, a);
       else
         vm.Push(a[0]);
     }},
    {"neg", "n", Negate},
    {"ceiling", "n", [](VM& vm, Args a) { vm.Push(std::ceil(a[0].GetReal())); }},
    {"floor", "n", [](VM& vm, Args a) { vm.Push(std::floor(a[0].GetReal())); }},
    {"round", "n", [](VM& vm, Args a) { vm.Push(a[0].type == Type::Real ? std::floor(a[0].real + 0.5) : a[0]); }},
    {"truncate", "n", [](VM& vm, Args a) { vm.Push(a[0].type == Type::Real ? std::trunc(a[0].real) : a[0]); }},
    {"sqrt", "n", [](VM& vm, Args a) { vm.Push(std::sqrt(a[0].GetReal())); }},
    {"atan", "nn", Atan},
    {"cos", "n", [](VM& vm, Args a) { vm.Push(std::cos(a[0].GetReal() * kDegree)); }},
    {"sin", "n", [](VM& vm, Args a) { vm.Push(std::sin(a[0].GetReal() * kDegree)); }},
    {"exp", "nn", [](VM& vm, Args a) { vm.Push(std::pow(a[0].GetReal(), a[1].GetReal())); }},
    {"ln", "n", [](VM& vm, Args a) { vm.Push(std::log(a[0].GetReal())); }},
    {"log", "n", [](VM& vm, Args a) { vm.Push(std::log10(a[0].GetReal())); }},
    {"rand", "", Rand},
    {"rrand", "", Rand},
    {"srand", "n", [](VM& vm, Args a) { vm.random.seed(std::uint32_t(Bits(a[0]))); }},
    {"eq", "xx", Equal<true>},
    {"ne", "xx", Equal<false>},
    {"ge", "xx", Order<std::is_gteq>},
    {"gt", "xx", Order<std::is_gt>},
    {"le", "xx", Order<std::is_lteq>},
    {"lt", "xx", Order<std::is_lt>},
    {"and", "xx", Logic<std::bit_and<>>},
    {"or", "xx", Logic<std::bit_or<>>},
    {"xor", "xx", Logic<std::bit_xor<>>},
    {"not", "x", Not},
    {"true", "", [](VM& vm, Args) { vm.Push(true); }},
    {"false", "", [](VM& vm, Args) { vm.Push(false); }},
    {"bitshift", "nn", BitShift},
};

}  // namespace

Operators MathOperators() { return kRows; }

}  // namespace postscript
