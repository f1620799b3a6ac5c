/*
 * Reads a PostScript value as whatever type is asked for, and makes changed copies of it. A value
 * holds its type, a length and a number or pointer, so copies and intervals of an array or string
 * share one storage, and an element set through one shows in the others. Conversions from an
 * unsuitable type give 0, nothing or the identity instead of failing.
 */
#include "formats/postscript/PostscriptValue.h"

#include <cmath>
#include <limits>

#include "core/text/Numbers.h"
#include "formats/postscript/operators/Operators.h"

namespace postscript {

static constexpr std::size_t kLongestNumber = 400;  // characters

// Compares the raw bits: two arrays are the same only with one address and one length, and the
// integer 1 differs from the real 1.0.
bool Value::IsSame(const Value& other) const {
  return type == other.type && length == other.length && integer == other.integer;
}

std::int64_t Value::GetInteger() const {
  using Limits = std::numeric_limits<std::int64_t>;
  if (type == Type::Integer || type == Type::Boolean) return integer;
  if (type == Type::String) return ZR_StringToLong(GetString().substr(0, kLongestNumber));
  if (type != Type::Real || std::isnan(real)) return 0;
  // Casting a number beyond this range would be undefined, so it becomes the nearest limit
  // instead.
  if (std::abs(real) < 0x1p63) return std::int64_t(real);
  return real < 0 ? Limits::min() : Limits::max();
}

double Value::GetOtherAsReal() const {
  if (type == Type::Integer) return double(integer);
  return type == Type::String ? ZR_StringToDouble(GetString().substr(0, kLongestNumber)) : 0;
}

std::string_view Value::GetString() const {
  if (type == Type::String) return {characters, length};
  if (type == Type::Name) return name->text;
  return type == Type::Operator ? op->name : std::string_view();
}

std::vector<double> Value::GetReals() const {
  if (IsNumber()) return {GetReal()};
  std::vector<double> numbers;
  // Elements that are no numbers keep their place: [1 /a 3] gives 1, 0, 3.
  for (const Value& element : GetElements()) numbers.push_back(element.GetReal());
  return numbers;
}

CZR_Matrix Value::GetMatrix() const {
  const auto at = [this](int index) { return elements[index].GetReal(); };
  return IsMatrix() ? CZR_Matrix::Affine(at(0), at(1), at(2), at(3), at(4), at(5)) : CZR_Matrix();
}

Value Value::GetElement(std::size_t index) const {
  return type == Type::Array ? elements[index] : Value(std::int64_t(std::uint8_t(characters[index])));
}

void Value::SetElement(std::size_t index, const Value& value) const {
  if (type == Type::Array) {
    elements[index] = value;
  } else {
    // Only the low eight bits are kept: 321 becomes 65.
    characters[index] = char(value.GetInteger());
  }
}

Value Value::GetInterval(std::size_t index, std::size_t count) const {
  Value part = WithExecutable(false);
  part.length = std::uint32_t(count);
  if (type == Type::Array) {
    part.elements += index;
  } else {
    part.characters += index;
  }
  return part;
}

Value Value::WithExecutable(bool isExecutable) const {
  Value copy = *this;
  copy.executable = isExecutable;
  return copy;
}

}  // namespace postscript
