// What the program remembers until it ends, such as the style of the next text: one value of each type. Tests put all
// of them back together.
#pragma once

#include <any>
#include <vector>

class StateValue {
 public:
  StateValue();  // adds itself to those that are copied
  virtual ~StateValue() = default;
  virtual std::any Copy() const = 0;
  virtual void PutBack(const std::any& copy) = 0;  // an empty copy: as it was at first
};

template <class T>
T& ZR_State() {
  struct Value : StateValue {
    std::any Copy() const override { return value; }
    void PutBack(const std::any& copy) override { value = copy.has_value() ? std::any_cast<const T&>(copy) : T(); }

    T value{};
  };
  static Value state;
  return state.value;
}

using StateCopy = std::vector<std::any>;
StateCopy ZR_CopyState();
void ZR_PutBackState(const StateCopy& copy);  // values that were first used after the copy are as they were at first
