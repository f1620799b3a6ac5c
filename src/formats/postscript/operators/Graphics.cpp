// The graphics state and its colours. Of what save keeps, restore brings back only that.
#include "formats/postscript/operators/Operators.h"

namespace postscript {

void SetColor(GraphicsState& state, ColorTarget target, const Rgb& color) {
  state.pattern = nullptr;
  if (target != ColorTarget::Stroke) state.fillColor = color;
  if (target != ColorTarget::Fill) state.strokeColor = color;
}

ColorSpace ReadColorSpace(const Value& space) {
  constexpr ColorSpace kWithSeveral[] = {{"DeviceRGB", 3},   {"DeviceCMYK", 4},   {"CIEBasedABC", 3},
                                         {"CIEBasedDEF", 3}, {"CIEBasedDEFG", 4}, {"DeviceN", 3}};
  if (space.type == Type::Null) return {"DeviceGray", 1};
  const std::span<const Value> elements = space.GetElements();
  const std::string_view name = (elements.empty() ? space : elements[0]).GetString();
  if (name == "DeviceN" && elements.size() > 1 && elements[1].type == Type::Array) return {name, elements[1].length};
  const ColorSpace* const known = std::ranges::find(kWithSeveral, name, &ColorSpace::name);
  return {name, known == std::end(kWithSeveral) ? 1 : known->components};
}

Rgb DeviceToRgb(std::span<const double> c) {
  if (c.size() == 3) return {c[0], c[1], c[2]};
  if (c.size() != 4) return c.empty() ? Rgb() : Rgb{c[0], c[0], c[0]};
  const auto channel = [black = c[3]](double ink) { return 1 - (ink * (1 - black) + black); };
  return {channel(c[0]), channel(c[1]), channel(c[2])};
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
  const auto [red, green, blue] = vm.graphics.strokeColor;
  const double light = std::max({red, green, blue});
  for (const double channel : {red, green, blue}) vm.Push(light == 0 ? 0 : (light - channel) / light);
  vm.Push(1 - light);
}

// As many as setcolor takes.
void CurrentColor(VM& vm, Args a) {
  const ColorSpace space = ReadColorSpace(vm.graphics.colorSpace);
  if (space.name == "Pattern") return vm.Push(Value());
  if (space.components == 3) return CurrentRgb(vm, a);
  if (space.components == 4) return CurrentCmyk(vm, a);
  for (std::size_t i = 0; i < space.components && vm.Spend(1); ++i) vm.Push(vm.graphics.strokeColor.red);
}

// Only the device's spaces change the colour.
void SetComponents(VM& vm, Args) {
  const ColorSpace space = ReadColorSpace(vm.graphics.colorSpace);
  if (vm.operands.size() < space.components) {
    vm.operands.clear();
    return vm.Fail(Error::StackUnderflow);
  }
  const std::size_t first = vm.operands.size() - space.components;
  if (space.IsDevice()) SetColor(vm.graphics, ColorTarget::Both, DeviceToRgb(&vm.operands[first], space.components));
  vm.operands.resize(first);
}

void SetColorSpace(VM& vm, Args a) {
  if (a[0].type == Type::Array && a[0].length == 0) return;
  vm.graphics.colorSpace = a[0].type == Type::Array ? a[0] : vm.Intern(a[0].GetString());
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
  a[0].type == Type::GState ? vm.Hold((*a[0].state = vm.graphics).GetBytes()) : vm.Fail(Error::TypeCheck);
}

void GRestoreAll(VM& vm, Args) {
  while (vm.GRestore()) continue;
}

void InitGraphics(VM& vm, Args) {
  GraphicsState& state = vm.graphics;
  state = {.path = std::move(state.path), .pattern = state.pattern, .place = state.place};
}

void Save(VM& vm, Args) {
  vm.Push(Type::Save);
  vm.GSave();
}

template <double GraphicsState::*kField>
void Set(VM& vm, Args a) {
  vm.graphics.*kField = a[0].GetReal();
}

template <double GraphicsState::*kField>
void Current(VM& vm, Args) {
  vm.Push(vm.graphics.*kField);
}

constexpr Operator kRows[] = {
    {"gstate", "", [](VM& vm, Args) { vm.Push(vm.NewState(vm.graphics)); }},
    {"currentgstate", "x", CurrentGState},
    {"setgstate", "g", [](VM& vm, Args a) { vm.Spend((vm.graphics = *a[0].state).path.GetNodes().size()); }},
    {"gsave", "", [](VM& vm, Args) { vm.GSave(); }},
    {"grestore", "", [](VM& vm, Args) { vm.GRestore(); }},
    {"grestoreall", "", GRestoreAll},
    {"save", "", Save},
    {"restore", "v", [](VM& vm, Args) { vm.GRestore(); }},
    {"initgraphics", "", InitGraphics},
    {"setlinewidth", "n", Set<&GraphicsState::lineWidth>},
    {"currentlinewidth", "", Current<&GraphicsState::lineWidth>},
    {"setlinecap", "n", [](VM& vm, Args a) { vm.graphics.lineCap = double(a[0].GetInteger()); }},
    {"currentlinecap", "", Current<&GraphicsState::lineCap>},
    {"setlinejoin", "n", [](VM& vm, Args a) { vm.graphics.lineJoin = double(a[0].GetInteger()); }},
    {"currentlinejoin", "", Current<&GraphicsState::lineJoin>},
    {"setmiterlimit", "n", Set<&GraphicsState::miterLimit>},
    {"currentmiterlimit", "", Current<&GraphicsState::miterLimit>},
    {"setflat", "n", Set<&GraphicsState::flatness>},
    {"currentflat", "", Current<&GraphicsState::flatness>},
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
