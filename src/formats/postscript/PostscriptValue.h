// The values of PostScript programs. They are copied freely; what they point to belongs to the interpreter.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "geometry/Matrix.h"

class CZR_VyrnGradient;

namespace postscript {

struct Dictionary;
struct File;
struct GraphicsState;
struct Operator;
struct Value;

enum class Type : std::uint8_t {
  Null,
  Boolean,
  Integer,
  Real,
  Mark,
  Name,
  Operator,
  Array,
  Dictionary,
  File,
  GState,
  Save,
  String
};
// Programs can set and read it, but it restricts nothing.
enum class Access : std::uint8_t { Unlimited, ReadOnly, ExecuteOnly, None };

struct Name {  // exists once for each text, so that names are compared by their address
  std::string text{};
  // The operator of that name, whatever the program has defined since; null: there is none.
  const Operator* builtIn = nullptr;
  const Name* alias = nullptr;  // what the name means until the program defines it
  // The result of the last look-up. It holds while the interpreter has the same stamp.
  mutable Value* found = nullptr;
  mutable std::uint64_t stamp = 0;
};

struct Value {
  Type type = Type::Null;
  bool executable = false;
  Access access = Access::Unlimited;
  std::uint8_t saves = 0;    // how many Saves were open when the value was put into its dictionary
  std::uint32_t length = 0;  // the number of elements or characters
  union {
    std::int64_t integer = 0;  // for a boolean 0 or 1
    double real;
    const Name* name;
    const Operator* op;
    Value* elements;
    char* characters;
    Dictionary* dictionary;
    File* file;
    GraphicsState* state;
  };

  Value() = default;
  explicit Value(Type kind) : type(kind) {}
  Value(bool truth) : type(Type::Boolean), integer(truth) {}
  Value(std::int64_t number) : type(Type::Integer), integer(number) {}
  Value(double number) : type(Type::Real), real(number) {}
  Value(const Name* text) : type(Type::Name), name(text) {}
  Value(const Operator* row) : type(Type::Operator), executable(true), op(row) {}
  Value(Dictionary* entries) : type(Type::Dictionary), dictionary(entries) {}
  Value(File* source) : type(Type::File), file(source) {}
  Value(GraphicsState* graphics) : type(Type::GState), state(graphics) {}
  Value(const void*) = delete;  // else any pointer would become a boolean

  bool IsNumber() const { return type == Type::Integer || type == Type::Real; }
  bool IsText() const { return type == Type::String || type == Type::Name; }
  bool IsSequence() const { return type == Type::String || type == Type::Array; }
  bool IsProcedure() const { return type == Type::Array && executable; }
  bool IsMatrix() const { return type == Type::Array && length >= 6; }
  // The same array or dictionary, not an equal one; numbers and names are compared by value.
  bool IsSame(const Value& other) const;

  // These can be asked of any value, and give 0 or nothing for one of another type. A string is read as a number.
  std::int64_t GetInteger() const;
  double GetReal() const { return type == Type::Real ? real : GetOtherAsReal(); }
  std::string_view GetString() const;
  std::span<Value> GetElements() const {
    return type == Type::Array ? std::span(elements, length) : std::span<Value>();
  }
  std::vector<double> GetReals() const;  // of an array; a number gives itself alone
  CZR_Matrix GetMatrix() const;          // the identity if the value is no matrix

  // For arrays and strings. The caller has checked the range.
  Value GetElement(std::size_t index) const;
  void SetElement(std::size_t index, const Value& value) const;
  // The result is not executable, and shares its elements with this value.
  Value GetInterval(std::size_t index, std::size_t count) const;

  Value WithExecutable(bool isExecutable) const;

 private:
  double GetOtherAsReal() const;
};

struct Dictionary {
  struct Hash {
    std::size_t operator()(const Value& key) const noexcept { return std::size_t(key.integer); }
  };
  struct Same {
    bool operator()(const Value& a, const Value& b) const { return a.IsSame(b); }
  };

  // The keys come from the interpreter, which makes equal ones the same.
  std::unordered_map<Value, Value, Hash, Same> entries{};
  // Only permanent dictionaries and sets of procedures have one.
  const Name* name = nullptr;
  Access access = Access::Unlimited;
  std::uint8_t saves = 0;  // how many Saves were open when it was made; for a global dictionary the highest number
  // If it is a pattern: its gradient in device space, or the matrix of its tiles.
  std::shared_ptr<const CZR_VyrnGradient> gradient{};
  CZR_Matrix matrix{};
};

struct File {  // bytes that a program reads: never a file on a disk
  std::string_view unread{};
  bool isProgram = false;  // the program itself, from where the interpreter has come to
  // For a filter: what it decodes, all at once when it is first read.
  File* source = nullptr;
  std::string_view filter{};
  // For SubFileDecode: the file ends behind endCount of these marks, with 0 before the first.
  std::string_view endMark{};
  std::size_t endCount = 0;  // without a mark the file's length
};

}  // namespace postscript
