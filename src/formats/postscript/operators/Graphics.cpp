// The graphics state and its colours.
#include "formats/postscript/operators/Operators.h"

namespace postscript {

void SetColor(GraphicsState& state, ColorTarget target, const Rgb& color, std::string_view ink) {
  state.pattern = nullptr;
  state.isUnseen = state.isBare = false;
  state.inks.reset();
  if (target != ColorTarget::Stroke) {
    state.fillColor = color;
    state.fillInk = ink;
  }
  if (target != ColorTarget::Fill) {
    state.strokeColor = color;
    state.strokeInk = ink;
  }
}

Rgb DeviceToRgb(const Value* components, std::size_t count) {
  std::array<double, 4> numbers{};
  for (std::size_t i = 0; i < count; ++i) numbers[i] = components[i].GetReal();
  return DeviceToRgb(std::span(numbers).first(count));
}

namespace {

template <std::size_t kComponents>
void SetDeviceColor(VM& vm, Args a) {
  SetColor(vm.graphics, ColorTarget::Both, DeviceToRgb(a, kComponents));
  if (kComponents == 4) vm.graphics.inks = {a[0].GetReal(), a[1].GetReal(), a[2].GetReal(), a[3].GetReal()};
}

void SetHsb(VM& vm, Args a) {
  const auto share = [a](int i) { return a[i].GetReal() > 0 ? std::min(a[i].GetReal(), 1.0) : 0; };
  Rgb color;
  ZR_HSVToRGB({std::fmod(share(0) * 360, 360), share(1), share(2)}, color);
  SetColor(vm.graphics, ColorTarget::Both, color);
}

void CurrentHsb(VM& vm, Args) {
  const auto [red, green, blue] = vm.graphics.strokeColor;
  Hsv hsv;
  CZR_Color(red, green, blue).GetHSV(hsv);
  vm.Push(hsv.hue / 360, hsv.saturation, hsv.value);
}

void CurrentGray(VM& vm, Args) {
  const auto [red, green, blue] = vm.graphics.strokeColor;
  vm.Push((red + green + blue) / 3);
}

void CurrentRgb(VM& vm, Args) {
  const auto [red, green, blue] = vm.graphics.strokeColor;
  vm.Push(red, green, blue);
}

void CurrentCmyk(VM& vm, Args) {
  if (const std::optional<Cmyk>& inks = vm.graphics.inks)
    return vm.Push(inks->cyan, inks->magenta, inks->yellow, inks->black);
  const auto [red, green, blue] = vm.graphics.strokeColor;
  const double light = std::max({red, green, blue});
  for (const double channel : {red, green, blue}) vm.Push(light == 0 ? 0 : (light - channel) / light);
  vm.Push(1 - light);
}

// Gives as many numbers as setcolor takes.
void CurrentColor(VM& vm, Args a) {
  const ColorSpace space = ReadColorSpace(vm.graphics.colorSpace);
  if (space.name == "Pattern") return vm.Push(Value());
  if (space.components == 3) return CurrentRgb(vm, a);
  if (space.components == 4) return CurrentCmyk(vm, a);
  for (std::size_t i = 0; i < space.components && vm.Spend(1); ++i) vm.Push(vm.graphics.strokeColor.red);
}

void SetComponents(VM& vm, Args);

// Takes a pattern. If it has no colours of its own, the one in which it is painted is below it on the stack.
void SetPatternColor(VM& vm) {
  const Value pattern = vm.Pop(), space = vm.graphics.colorSpace;
  const Value below = space.GetElements().size() > 1 ? space.GetElements()[1] : Value();
  if (below.type != Type::Null && vm.Get(pattern, "PaintType").GetInteger() == 2) {
    vm.graphics.colorSpace = below;
    SetComponents(vm, nullptr);
    vm.graphics.colorSpace = space;
  }
  if (pattern.type == Type::Dictionary) vm.graphics.pattern = pattern.dictionary;
}

// Takes as many numbers as the colour space has components, and sets that colour for areas and lines.
void SetComponents(VM& vm, Args) {
  const Value set = vm.graphics.colorSpace;
  const ColorSpace space = ReadColorSpace(set);
  if (space.name == "Pattern") return SetPatternColor(vm);
  if (vm.operands.size() < space.components) {
    vm.operands.clear();  // as if they had been taken one by one
    return vm.Fail(Error::StackUnderflow);
  }
  std::vector<double> components;
  for (std::size_t i = space.components; i > 0; --i) components.push_back(vm.operands.rbegin()[i - 1].GetReal());
  vm.operands.resize(vm.operands.size() - space.components);
  const std::optional<Rgb> color = ToRgb(vm, set, components);
  const bool isSpot = space.name == "Separation" && set.GetElements().size() > 1;
  const bool isBare = isSpot && !(components[0] > 0);
  const std::string_view ink = isSpot && !isBare ? set.GetElements()[1].GetString() : std::string_view();
  SetColor(vm.graphics, ColorTarget::Both, color.value_or(Rgb()), ink);
  vm.graphics.isUnseen = !color;
  vm.graphics.isBare = isBare;
  if (space.name == "DeviceCMYK") vm.graphics.inks = {components[0], components[1], components[2], components[3]};
}

// Sets a colour space. The colour is then black, or the full ink, or the first one of a palette.
void SetColorSpace(VM& vm, Args a) {
  if (a[0].type == Type::Array && a[0].length == 0) return;
  vm.graphics.colorSpace = a[0].type == Type::Array ? a[0] : vm.Intern(a[0].GetString());
  const ColorSpace space = ReadColorSpace(vm.graphics.colorSpace);
  if (space.name == "Pattern") return;
  const bool isInk = space.name == "Separation" || space.name == "DeviceN";
  if (!vm.Afford(space.components, 4 * sizeof(Value)) || !vm.Spend(space.components)) return;
  vm.operands.insert(vm.operands.end(), space.components, Value(isInk ? 1.0 : 0.0));
  if (space.name == "DeviceCMYK") vm.operands.back() = 1.0;
  SetComponents(vm, a);
}

// One that was set by its name is followed by parameters, or by the colour.
void CurrentColorSpace(VM& vm, Args a) {
  if (vm.graphics.colorSpace.type == Type::Array) return vm.Push(vm.graphics.colorSpace);
  const ColorSpace space = ReadColorSpace(vm.graphics.colorSpace);
  vm.Push(Type::Mark, vm.Intern(space.name));
  if (space.name == "Indexed") vm.RunBuiltIn("0 255 0");
  if (space.name == "Separation" || space.name == "DeviceN") vm.RunBuiltIn("() cvn /DeviceGray 0.0");
  if (space.IsDevice() || space.name.starts_with("CIEBased")) CurrentColor(vm, a);
  vm.RunBuiltIn("]");
}

void CurrentGState(VM& vm, Args a) {
  vm.Push(a[0]);
  if (a[0].type != Type::GState) return vm.Fail(Error::TypeCheck);
  *a[0].state = vm.graphics;
  vm.Hold(a[0].state->GetBytes());
}

void SetGState(VM& vm, Args a) {
  vm.graphics = *a[0].state;
  vm.Spend(vm.graphics.path.GetNodes().size());
}

void InitGraphics(VM& vm, Args) {
  GraphicsState& state = vm.graphics;
  state = {.path = std::move(state.path), .pattern = state.pattern, .place = state.place};
}

void InitClip(VM& vm, Args) { vm.graphics.place = nullptr; }

void SetDash(VM& vm, Args a) {
  if (vm.Spend(a[0].length)) vm.graphics.line.dashes = a[0].GetReals();
  vm.graphics.dashArray = a[0];
  vm.graphics.dashOffset = a[1].GetReal();
}

void CurrentDash(VM& vm, Args) {
  const Value& dashes = vm.graphics.dashArray;
  vm.Push(dashes.type == Type::Array ? dashes : vm.NewArray({}), vm.graphics.dashOffset);
}

template <double LineStyle::*kField>
void Set(VM& vm, Args a) {
  vm.graphics.line.*kField = a[0].GetReal();
}

template <auto kField>
void Current(VM& vm, Args) {
  vm.Push(double(vm.graphics.line.*kField));
}

template <int LineStyle::*kField>
void SetStyle(VM& vm, Args a) {
  vm.graphics.line.*kField = ReadStyle(a[0].GetReal());
}

constexpr Operator kRows[] = {
    {"gstate", "", [](VM& vm, Args) { vm.Push(vm.NewState(vm.graphics)); }},
    {"currentgstate", "x", CurrentGState},
    {"setgstate", "g", SetGState},
    {"gsave", "", [](VM& vm, Args) { vm.GSave(); }},
    {"grestore", "", [](VM& vm, Args) { vm.GRestore(); }},
    {"grestoreall", "", [](VM& vm, Args) { vm.GRestoreAll(); }},
    {"save", "", [](VM& vm, Args) { vm.Push(vm.Save()); }},
    {"restore", "v", [](VM& vm, Args a) { vm.isPageShown |= vm.Restore(a[0]); }},
    {"initgraphics", "", InitGraphics},
    {"setlinewidth", "n", Set<&LineStyle::width>},
    {"currentlinewidth", "", Current<&LineStyle::width>},
    {"setlinecap", "n", SetStyle<&LineStyle::cap>},
    {"currentlinecap", "", Current<&LineStyle::cap>},
    {"setlinejoin", "n", SetStyle<&LineStyle::join>},
    {"currentlinejoin", "", Current<&LineStyle::join>},
    {"setmiterlimit", "n", Set<&LineStyle::miter>},
    {"currentmiterlimit", "", Current<&LineStyle::miter>},
    {"setdash", "an", SetDash},
    {"currentdash", "", CurrentDash},
    {"initclip", "", InitClip},
    {"setflat", "n", [](VM& vm, Args a) { vm.graphics.flatness = a[0].GetReal(); }},
    {"currentflat", "", [](VM& vm, Args) { vm.Push(vm.graphics.flatness); }},
    {"setstrokeadjust", "x", [](VM& vm, Args a) { vm.graphics.strokeAdjust = a[0].GetInteger() != 0; }},
    {"currentstrokeadjust", "", [](VM& vm, Args) { vm.Push(vm.graphics.strokeAdjust); }},
    {"setgray", "n", SetDeviceColor<1>},
    {"currentgray", "", CurrentGray},
    {"sethsbcolor", "nnn", SetHsb},
    {"currenthsbcolor", "", CurrentHsb},
    {"setrgbcolor", "nnn", SetDeviceColor<3>},
    {"currentrgbcolor", "", CurrentRgb},
    {"setcmykcolor", "nnnn", SetDeviceColor<4>},
    {"currentcmykcolor", "", CurrentCmyk},
    {"setcolorspace", "x", SetColorSpace},
    {"currentcolorspace", "", CurrentColorSpace},
    {"setcolor", "", SetComponents},
    {"currentcolor", "", CurrentColor},
};

}  // namespace

Operators GraphicsOperators() { return kRows; }

}  // namespace postscript
