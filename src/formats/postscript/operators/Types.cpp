// Types, attributes and conversions, and the modes that a program sets only to read them back.
#include <fmt/format.h>

#include "formats/postscript/operators/Operators.h"

namespace postscript {

namespace {

// In the order of the enum Type, as "type" looks a name up by the value's type number.
constexpr std::string_view kTypeNames[] = {"nulltype",   "booleantype",  "integertype", "realtype", "marktype",
                                           "nametype",   "operatortype", "arraytype",   "dicttype", "filetype",
                                           "gstatetype", "savetype",     "stringtype"};

// A dictionary keeps its access itself, shared by all values that refer to it; other values carry
// their own.
Access AccessOf(const Value& value) { return value.type == Type::Dictionary ? value.dictionary->access : value.access; }

// A restricted array is thus a new value, and copies of it made before keep their access.
template <Access kAccess>
void Restrict(VM& vm, Args a) {
  Value value = a[0];
  if (value.type == Type::Dictionary)
    value.dictionary->access = kAccess;
  else
    value.access = kAccess;
  vm.Push(value);
}

// Works on the stack in place, so that an empty stack is no error.
void Cvlit(VM& vm, Args) {
  if (!vm.operands.empty()) vm.operands.back().executable = false;
}

std::string ToText(const Value& value) {
  if (value.type == Type::Boolean) return value.integer ? "true" : "false";
  // Only the low 32 bits are written: 4294967295 gives -1.
  if (value.type == Type::Integer) return std::to_string(std::int32_t(value.integer));
  // With six decimals: 0.5 becomes 0.500000.
  if (value.type == Type::Real) return fmt::format("{:f}", value.real);
  return std::string(value.IsText() || value.type == Type::Operator ? value.GetString() : "-nostringval-");
}

// The callers work out "to" before the check here; for other types it is thrown away.
void Convert(VM& vm, const Value& from, const Value& to) {
  if (from.IsNumber() || from.type == Type::String)
    vm.Push(to);
  else
    vm.Fail(Error::TypeCheck);
}

// Writes the text into the buffer, and pushes the part that it fills. If the buffer is too short, pushes a new string.
void PushText(VM& vm, std::string text, const Value& buffer) {
  if (text.size() > buffer.length) return vm.Push(vm.NewString(std::move(text)));
  vm.Spend(text.size() / 16);
  std::ranges::copy(text, buffer.characters);
  // The rest of the buffer keeps its old characters: "true" in a buffer of ten gives an interval
  // of four.
  vm.Push(buffer.GetInterval(0, text.size()));
}

void Cvrs(VM& vm, Args a) {
  const std::int64_t whole = a[0].GetInteger(), radix = a[1].GetInteger();
  // Only radix 10 writes a real with its fraction; the others use its integer. For 16, -1 gives
  // FFFFFFFF.
  PushText(vm,
           radix == 8    ? fmt::format("{:o}", std::uint64_t(whole))
           : radix == 16 ? fmt::format("{:X}", std::uint32_t(whole))
                         : ToText(radix == 10 ? a[0] : whole),
           a[2]);
}

// Pops the operand itself, as the program goes on without an error when there is none.
void SetPacking(VM& vm, Args) {
  if (vm.operands.empty()) return;
  const Value mode = vm.Pop();
  if (mode.type == Type::Boolean)
    vm.packingMode = mode.integer;
  else
    vm.Fail(Error::TypeCheck);
}

// The first six numbers are fixed; only the last, the limit, is one the program can set.
void CacheStatus(VM& vm, Args) {
  vm.RunBuiltIn("1000 10000 1101 11001 1202 12002");
  vm.Push(vm.cacheLimit);
}

// "rcheck" needs Access to list the values that allow reading first, up to ReadOnly.
constexpr Operator kRows[] = {
    {"type", "x", [](VM& vm, Args a) { vm.Push(vm.Intern(kTypeNames[std::size_t(a[0].type)])); }},
    {"cvlit", "", Cvlit},
    {"cvx", "x", [](VM& vm, Args a) { vm.Push(a[0].WithExecutable(true)); }},
    {"xcheck", "x", [](VM& vm, Args a) { vm.Push(a[0].executable); }},
    {"executeonly", "x", Restrict<Access::ExecuteOnly>},
    {"noaccess", "x", Restrict<Access::None>},
    {"readonly", "x", Restrict<Access::ReadOnly>},
    {"rcheck", "x", [](VM& vm, Args a) { vm.Push(AccessOf(a[0]) <= Access::ReadOnly); }},
    {"wcheck", "x", [](VM& vm, Args a) { vm.Push(AccessOf(a[0]) == Access::Unlimited); }},
    {"cvi", "x", [](VM& vm, Args a) { Convert(vm, a[0], a[0].GetInteger()); }},
    {"cvr", "x", [](VM& vm, Args a) { Convert(vm, a[0], a[0].GetReal()); }},
    {"cvn", "x",
     [](VM& vm, Args a) { Convert(vm, a[0], Value(vm.Intern(ToText(a[0]))).WithExecutable(a[0].executable)); }},
    {"cvrs", "nns", Cvrs},
    {"cvs", "xs", [](VM& vm, Args a) { PushText(vm, ToText(a[0]), a[1]); }},
    {"setpacking", "", SetPacking},
    {"currentpacking", "", [](VM& vm, Args) { vm.Push(vm.packingMode); }},
    {"setglobal", "b", [](VM& vm, Args a) { vm.globalMode = a[0].integer; }},
    {"currentglobal", "", [](VM& vm, Args) { vm.Push(vm.globalMode); }},
    {"setcachelimit", "x", [](VM& vm, Args a) { vm.cacheLimit = a[0].GetInteger(); }},
    {"cachestatus", "", CacheStatus},
};

}  // namespace

Operators TypeOperators() { return kRows; }

}  // namespace postscript
