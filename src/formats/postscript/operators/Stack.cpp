// The operand stack, and the elements of arrays, strings and dictionaries.
#include <cstring>

#include "formats/postscript/operators/Operators.h"

namespace postscript {

namespace {

// Negative numbers become so large that they fail as indices.
std::size_t ToIndex(const Value& value) { return std::size_t(value.GetInteger()); }

// Copies as much of the source as fits from the index on, and raises no error for the rest: of
// five elements put at index 2 of an array of four, two are copied.
void CopyElements(VM& vm, const Value& source, const Value& target, std::size_t index) {
  if (index > target.length) return;
  const std::size_t count = std::min<std::size_t>(source.length, target.length - index);
  // Bytes are cheap: sixteen characters cost one step, while each array element costs one.
  if (count == 0 || !vm.Spend(source.type == Type::String && target.type == Type::String ? count / 16 : count)) return;
  if (source.type != target.type) {
    for (std::size_t i = 0; i < count; ++i) target.SetElement(index + i, source.GetElement(i));
  } else if (source.type == Type::String) {
    // Source and target may overlap, as intervals of one string or array do, hence memmove.
    std::memmove(target.characters + index, source.characters, count);
  } else {
    std::memmove(target.elements + index, source.elements, count * sizeof(Value));
  }
}

// The entries in a fixed order: names by their text, then numbers.
std::vector<std::pair<Value, Value>> GetEntries(VM& vm, const Dictionary& dictionary) {
  // A copy, so that a procedure or a Put may change the dictionary while its entries are walked.
  std::vector<std::pair<Value, Value>> entries(dictionary.entries.begin(), dictionary.entries.end());
  for (const auto& [key, value] : entries) vm.Spend(16 + key.GetString().size());
  std::ranges::stable_sort(entries, {}, [](const auto& entry) {
    return std::tuple(entry.first.type != Type::Name, entry.first.GetString(), entry.first.GetInteger());
  });
  return entries;
}

// Copies the topmost operands, if there is a count, or else what is in one container into another.
void Copy(VM& vm, Args a) {
  const Value& target = a[0];
  if (target.type == Type::Integer) {
    const std::size_t count = ToIndex(target), size = vm.operands.size();
    if (count > size || !vm.Spend(count)) return;  // too many: the program goes on without copies, as it always has
    // The size was taken before the loop, as each push grows the stack. 1 2 3 with a count of 2
    // becomes 1 2 3 2 3.
    for (std::size_t i = size - count; i < size; ++i) vm.Push(vm.operands[i]);
    return;
  }
  const Value source = vm.Pop();
  if (vm.HasFailed()) return;
  if (source.type != target.type) return vm.Fail(Error::TypeCheck);
  if (source.length > target.length) return vm.Fail(Error::RangeCheck);
  if (source.IsSequence()) {
    CopyElements(vm, source, target, 0);
    // Gives back just the part that was filled: three elements copied into an array of five give
    // an interval of three, executable if the target is.
    return vm.Push(target.GetInterval(0, source.length).WithExecutable(target.executable));
  }
  if (source.type == Type::Dictionary) {
    for (const auto& [key, value] : GetEntries(vm, *source.dictionary)) vm.Put(*target.dictionary, key, value);
  } else if (source.type == Type::GState) {
    *target.state = *source.state;
    vm.Hold(target.state->GetBytes());
  } else {
    return vm.Fail(Error::TypeCheck);
  }
  vm.Push(target);
}

void Index(VM& vm, Args a) {
  // Index 0 is the topmost operand. An index out of range pushes nothing and raises no error.
  if (ToIndex(a[0]) < vm.operands.size()) vm.Push(vm.operands.rbegin()[a[0].GetInteger()]);
}

void Roll(VM& vm, Args a) {
  const std::int64_t count = a[0].GetInteger();
  // A count of 0 must leave here, since the shift is taken modulo the count.
  if (count <= 0 || count > std::ssize(vm.operands) || !vm.Spend(std::size_t(count) / 4)) return;
  const auto end = vm.operands.end();
  // Brings any shift into 0 to count - 1: with a count of 3, -1 becomes 2 and turns 1 2 3 into 2 3
  // 1.
  std::rotate(end - count, end - (a[1].GetInteger() % count + count) % count, end);
}

// Takes all operands down to the mark, and the mark itself, which must be there.
std::vector<Value> TakeToMark(VM& vm) {
  const std::size_t count = vm.CountToMark();
  std::vector<Value> taken(vm.operands.end() - std::ptrdiff_t(count), vm.operands.end());
  vm.operands.resize(vm.operands.size() - count);
  // Empty here means that no mark was found below the operands, which are gone by then.
  if (vm.operands.empty())
    vm.Fail(Error::TypeCheck);
  else
    vm.operands.pop_back();
  return taken;
}

void EndArray(VM& vm, Args) {
  std::vector<Value> elements = TakeToMark(vm);
  if (!vm.HasFailed()) vm.Push(vm.NewArray(std::move(elements)));
}

void EndDictionary(VM& vm, Args) {
  const std::vector<Value> pairs = TakeToMark(vm);
  if (vm.HasFailed()) return;
  Dictionary* const dictionary = vm.NewDictionary();
  // A last key without a value is dropped. If a Put fails, the loop ends, but the dictionary is
  // pushed all the same.
  for (std::size_t i = 0; i + 1 < pairs.size() && !vm.HasFailed(); i += 2) vm.Put(*dictionary, pairs[i], pairs[i + 1]);
  vm.Push(dictionary);
}

// A name stands for the open dictionary of that name: a procset that the file only mentions.
void Get(VM& vm, Args a) {
  Value container = a[0];
  if (container.type == Type::Name) {
    const auto open = vm.GetDictionaries();
    vm.Spend(open.size());
    // A name that no open dictionary has stays a name, and fails below with TypeCheck.
    if (const auto named = std::ranges::find(open, container.name, &Dictionary::name); named != open.end())
      container = *named;
  }
  if (container.IsSequence()) {
    if (ToIndex(a[1]) >= container.length) return vm.Fail(Error::RangeCheck);
    return vm.Push(container.GetElement(ToIndex(a[1])));
  }
  if (container.type == Type::Null) return vm.Push(Value());
  if (container.type != Type::Dictionary) return vm.Fail(Error::TypeCheck);
  const Value* const found = vm.Find(*container.dictionary, a[1]);
  vm.Push(found ? *found : Value());
}

void Put(VM& vm, Args a) {
  if (a[0].IsSequence()) {
    if (ToIndex(a[1]) >= a[0].length) return vm.Fail(Error::RangeCheck);
    return a[0].SetElement(ToIndex(a[1]), a[2]);
  }
  if (a[0].type == Type::Dictionary) return vm.Put(*a[0].dictionary, a[1], a[2]);
  if (a[0].type != Type::Null) vm.Fail(Error::TypeCheck);
}

void GetInterval(VM& vm, Args a) {
  const std::size_t index = ToIndex(a[1]), count = ToIndex(a[2]);
  // Compares with what is left after the index, as index + count could overflow for the huge
  // numbers made from negative ones. An index equal to the length is fine with a count of 0.
  if (index <= a[0].length && count <= a[0].length - index)
    vm.Push(a[0].GetInterval(index, count));
  else
    vm.Fail(Error::RangeCheck);
}

void Length(VM& vm, Args a) {
  vm.Push(a[0].type == Type::Dictionary ? std::ssize(a[0].dictionary->entries) : std::int64_t(a[0].length));
}

void ForAll(VM& vm, Args a) {
  std::size_t i = 0;
  if (a[0].type == Type::Dictionary) {
    const auto entries = GetEntries(vm, *a[0].dictionary);
    Loop(vm, a[1], [&] {
      if (i == entries.size()) return false;
      vm.Push(entries[i].first, entries[i].second);
      ++i;
      return true;
    });
  } else {
    // Here elements are read turn by turn, so the procedure's own changes to them show up, unlike
    // with a dictionary's entries, copied above.
    Loop(vm, a[1], [&] {
      if (i == a[0].length) return false;
      vm.Push(a[0].GetElement(i));
      ++i;
      return true;
    });
  }
  vm.Absorb();  // an exit, or a failure: as in other loops, it ends only the loop, and the rest is still drawn
}

void NewArray(VM& vm, Args a) {
  if (a[0].GetInteger() < 0) return vm.Fail(Error::RangeCheck);
  // Asks for the memory before the vector is made, so that a huge count is refused without
  // allocating it.
  if (vm.Afford(ToIndex(a[0]), sizeof(Value))) vm.Push(vm.NewArray(std::vector<Value>(ToIndex(a[0]))));
}

void NewString(VM& vm, Args a) {
  if (a[0].GetInteger() < 0) return vm.Fail(Error::RangeCheck);
  if (vm.Afford(ToIndex(a[0]))) vm.Push(vm.NewString(std::string(ToIndex(a[0]), '\0')));
}

void Aload(VM& vm, Args a) {
  if (!vm.Afford(a[0].length, 4 * sizeof(Value)) || !vm.Spend(a[0].length)) return;
  vm.operands.insert(vm.operands.end(), a[0].GetElements().begin(), a[0].GetElements().end());
  vm.Push(a[0]);
}

void Astore(VM& vm, Args a) {
  // Fills from the end, as the topmost operand is the last element. If operands run out, those
  // already popped stay in the array.
  for (std::size_t i = a[0].length; i-- > 0;) {
    if (vm.operands.empty()) return vm.Fail(Error::StackUnderflow);
    a[0].elements[i] = vm.Pop();
  }
  vm.Push(a[0]);
}

template <bool kAnchored>
void Search(VM& vm, Args a) {
  const std::string_view text = a[0].GetString(), seek = a[1].GetString();
  // An anchored search looks only at as many characters as it seeks, so a match can only be at the
  // start.
  const std::size_t reach = kAnchored ? std::min(text.size(), seek.size()) : text.size();
  if (!vm.Spend(reach / 4)) return;
  const void* const match = seek.empty() || reach == 0 ? nullptr : memmem(text.data(), reach, seek.data(), seek.size());
  // When nothing is found, the text goes back with false. An empty string to seek is instead found
  // at 0.
  if (!match && !seek.empty()) return vm.Push(a[0], false);
  const std::size_t at = match ? std::size_t(static_cast<const char*>(match) - text.data()) : 0;
  // From the bottom up: what follows the match, the match, what precedes it, and true. Seeking
  // (bc) in (abcd) gives (d) (bc) (a) true. The anchored search leaves out the part before.
  vm.Push(vm.NewString(std::string(text.substr(at + seek.size()))), vm.NewString(std::string(seek)));
  if (!kAnchored) vm.Push(vm.NewString(std::string(text.substr(0, at))));
  vm.Push(true);
}

void PushMark(VM& vm, Args) { vm.Push(Type::Mark); }

// A row without a procedure only takes its operands, which is all that "pop" has to do.
constexpr Operator kRows[] = {
    {"pop", "x"},
    {"exch", "xx", [](VM& vm, Args a) { vm.Push(a[1], a[0]); }},
    {"dup", "x", [](VM& vm, Args a) { vm.Push(a[0], a[0]); }},
    {"copy", "x", Copy},
    {"index", "n", Index},
    {"roll", "nn", Roll},
    {"clear", "", [](VM& vm, Args) { vm.operands.clear(); }},
    {"count", "", [](VM& vm, Args) { vm.Push(std::ssize(vm.operands)); }},
    {"mark", "", PushMark},
    {"[", "", PushMark},
    {"<<", "", PushMark},
    {"]", "", EndArray},
    {">>", "", EndDictionary},
    {"cleartomark", "",
     [](VM& vm, Args) { vm.operands.resize(vm.operands.size() - std::min(vm.CountToMark() + 1, vm.operands.size())); }},
    {"counttomark", "", [](VM& vm, Args) { vm.Push(std::int64_t(vm.CountToMark())); }},
    {"get", "xx", Get},
    {"put", "xxx", Put},
    {"getinterval", "qxx", GetInterval},
    {"putinterval", "xxx", [](VM& vm, Args a) { CopyElements(vm, a[2], a[0], ToIndex(a[1])); }},
    {"length", "x", Length},
    {"forall", "xp", ForAll},
    {"array", "x", NewArray},
    {"aload", "a", Aload},
    {"astore", "a", Astore},
    {"string", "i", NewString},
    {"search", "xx", Search<false>},
    {"anchorsearch", "xx", Search<true>},
    {"null", "", [](VM& vm, Args) { vm.Push(Value()); }},
};

}  // namespace

Operators StackOperators() { return kRows; }

}  // namespace postscript
