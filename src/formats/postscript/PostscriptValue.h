// What PostScript programs work with. A value is copied freely; what it points to belongs to the interpreter.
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
enum class Access : std::uint8_t { Unlimited, ReadOnly, ExecuteOnly, None };  // only declared: it hinders nothing

struct Name {  // there is one for each text
  std::string text{};
  const Operator* builtIn = nullptr;  // what systemdict began with
  const Name* alias = nullptr;        // stands in while it is not defined
  // The last look-up, good while the dictionary stack has that stamp.
  mutable Value* found = nullptr;
  mutable std::uint64_t stamp = 0;
};

struct Value {
  Type type = Type::Null;
  bool executable = false;
  Access access = Access::Unlimited;
  std::uint8_t saves = 0;    // how many were open when it was put into its dictionary
  std::uint32_t length = 0;  // of an array or a string
  union {
    std::int64_t integer = 0;  // booleans, too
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
  Value(const void*) = delete;  // it would be a boolean

  bool IsNumber() const { return type == Type::Integer || type == Type::Real; }
  bool IsText() const { return type == Type::String || type == Type::Name; }
  bool IsSequence() const { return type == Type::String || type == Type::Array; }
  bool IsProcedure() const { return type == Type::Array && executable; }
  bool IsMatrix() const { return type == Type::Array && length >= 6; }
  bool IsSame(const Value& other) const;  // the very object, or a simple one of that type and value

  // Any value answers: 0, or nothing, if it is of another kind. Strings are read as numbers.
  std::int64_t GetInteger() const;
  double GetReal() const { return type == Type::Real ? real : GetOtherAsReal(); }
  std::string_view GetString() const;
  std::span<Value> GetElements() const {
    return type == Type::Array ? std::span(elements, length) : std::span<Value>();
  }
  std::vector<double> GetReals() const;  // of an array; or one number
  CZR_Matrix GetMatrix() const;          // the identity

  // Of arrays and strings, without a check of the range.
  Value GetElement(std::size_t index) const;
  void SetElement(std::size_t index, const Value& value) const;
  Value GetInterval(std::size_t index, std::size_t count) const;  // shares them; literal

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

  std::unordered_map<Value, Value, Hash, Same> entries{};  // the interpreter makes the keys
  const Name* name = nullptr;                              // of a permanent one, or of a procset
  Access access = Access::Unlimited;
  std::uint8_t saves = 0;  // how many were open when it was made; what is global counts as made in all
  // Of a pattern: what shows it, in device space; or where its tiles lie.
  std::shared_ptr<const CZR_VyrnGradient> gradient{};
  CZR_Matrix matrix{};
};

struct File {  // never one on a disk
  std::string_view unread{};
  bool isProgram = false;  // it reads on where the interpreter has come to
  // Of one that decodes another: all at once, when it is first read.
  File* source = nullptr;
  std::string_view filter{};
  std::string_view endMark{};  // SubFileDecode: it ends behind that many marks, before the first one, or by its length
  std::size_t endCount = 0;
};

}  // namespace postscript
