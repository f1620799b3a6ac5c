// Conditions, loops and their ends. Counted loops and exec absorb what fails in them, or the prologs of many real files
// would end early.
#include "formats/postscript/operators/Operators.h"

namespace postscript {

void Loop(VM& vm, const Value& procedure, const std::function<bool()>& prepare) {
  ++vm.runningLoops;
  while (vm.Spend(1) && prepare()) vm.Execute(procedure);
  --vm.runningLoops;
}

namespace {

// Forgets a failure. An exit stays, as it must still reach its loop.
void AbsorbFailure(VM& vm) {
  if (vm.GetError() != Error::Exit) vm.Absorb();
}

void Exec(VM& vm, Args a) {
  if (a[0].type == Type::Name)
    vm.ExecuteToken(a[0]);
  else
    vm.Execute(a[0]);
  AbsorbFailure(vm);
}

void Stopped(VM& vm, Args a) {
  vm.Execute(a[0]);
  vm.Push(vm.HasFailed() && vm.GetError() != Error::Exit);
  AbsorbFailure(vm);
}

template <class Number>
void Count(VM& vm, Number control, Number increment, Number limit, const Value& procedure) {
  Loop(vm, procedure, [&] {
    if (!(increment > 0 ? control <= limit : control >= limit)) return false;
    vm.Push(std::exchange(control, control + increment));
    return true;
  });
}

void For(VM& vm, Args a) {
  if (std::all_of(a, a + 3, [](const Value& each) { return each.type == Type::Integer; })) {
    Count<std::int64_t>(vm, std::int32_t(a[0].integer), std::int32_t(a[1].integer), a[2].integer, a[3]);
  } else {
    Count(vm, a[0].GetReal(), a[1].GetReal(), a[2].GetReal(), a[3]);
  }
  vm.Absorb();
}

void Repeat(VM& vm, Args a) {
  std::int64_t left = std::int32_t(a[0].GetInteger());
  Loop(vm, a[1], [&left] { return left-- > 0; });
  vm.Absorb();
}

void Forever(VM& vm, Args a) {
  Loop(vm, a[0], [] { return true; });
  if (vm.GetError() == Error::Exit || vm.GetError() == Error::Stop) vm.Absorb();
}

void Exit(VM& vm, Args) {
  if (vm.runningLoops > 0) vm.Fail(Error::Exit);
}

void Stop(VM& vm, Args) { vm.Fail(Error::Stop); }

void If(VM& vm, Args a) {
  if (a[0].integer) vm.Execute(a[1]);
}

void Bind(VM& vm, Args a) {
  vm.Push(a[0]);
  if (a[0].IsProcedure())
    vm.Bind(a[0]);
  else
    vm.Fail(Error::TypeCheck);
}

constexpr Operator kRows[] = {
    {"exec", "x", Exec},
    {"if", "bp", If},
    {"ifelse", "bpp", [](VM& vm, Args a) { vm.Execute(a[a[0].integer ? 1 : 2]); }},
    {"for", "nnnp", For},
    {"repeat", "np", Repeat},
    {"loop", "p", Forever},
    {"exit", "", Exit},
    {"stop", "", Stop},
    {"break", "", Stop},
    {"stopped", "x", Stopped},
    {"quit", "", [](VM& vm, Args) { vm.Fail(Error::Quit); }},
    {"bind", "x", Bind},
};

}  // namespace

Operators ControlOperators() { return kRows; }

}  // namespace postscript
