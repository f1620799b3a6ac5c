/*
 * Executes PostScript tokens and owns what they create. A token is looked up through the stack of
 * open dictionaries, and its meaning is run as an operator, a procedure, a string or a file, with
 * operands passed on one stack. Errors are not thrown: Fail records one, and the loops stop when
 * HasFailed says so. Steps and bytes are counted along the way, so that endless or swelling
 * programs end. Changes to dictionaries are logged while a save is open, and Restore plays that
 * log backwards.
 */
#include "formats/postscript/PostscriptVM.h"

#include <unordered_set>

#include "formats/postscript/PostscriptFiles.h"
#include "formats/postscript/PostscriptVM_Tokenizer.h"
#include "formats/postscript/operators/Operators.h"

namespace postscript {

namespace {

// Enough for what a file spells out, and for much that it computes; over within seconds when it never ends.
constexpr std::int64_t kLeastSteps = 30'000'000, kStepsPerByte = 20, kStepsBetweenChecks = 4096;
// A program of 10 MiB may use 200 + 40 * 10 = 600 MiB; the upper limit holds for very large ones.
constexpr std::size_t kLeastBytes = 200 << 20, kBytesPerByte = 40, kMostBytes = 3ul << 30;
constexpr std::size_t kBytesPerStep = 16, kOverhead = 64;  // of each thing that is stored
constexpr int kDeepestCall = 1000;
// kGlobal lies above the number of saves at which Keep fails, so Remember logs nothing for a
// dictionary marked with it.
constexpr std::uint8_t kMostSaves = 250, kGlobal = 255;
// The constructor opens four dictionaries, so a program can close the fourth, but not the three
// below. Call has room for kMostOperands, which no operator's row may exceed.
constexpr std::size_t kPermanentDictionaries = 3, kMostDictionaries = 1000, kMostOperands = 13;

// Short names that prologs define. When a prolog has failed, its pages can still be read with these meanings.
struct Alias {
  std::string_view name, meaning;
};
// Lookup turns to these only when no open dictionary has the name, so a prolog's own definition
// wins.
constexpr Alias kAliases[] = {{"mo", "moveto"},
                              {"li", "lineto"},
                              {"cv", "curveto"},
                              {"cp", "closepath"},
                              {"f", "fill"},
                              {"ef", "eofill"},
                              {"s", "stroke"},
                              {"colr", "setcolor"},
                              {"gry", "setgray"},
                              {"rgb", "setrgbcolor"},
                              {"cmyk", "setcmykcolor"},
                              {"clp", "clip"},
                              {"eclp", "eoclip"},
                              {"ct", "concat"},
                              {"CorelPtrnDoFill", "eofill"},
                              {"FontMatrix", "defaultfontmatrix"}};

// The letters are those of Operator::operands. A matrix is an array, whose numbers are looked at when it is used.
bool Fits(char wanted, const Value& value) {
  switch (wanted) {
    case 'x':
      return true;
    case 'n':
      return value.IsNumber();
    case 'i':
      return value.type == Type::Integer;
    case 'b':
      return value.type == Type::Boolean;
    case 's':
      return value.type == Type::String;
    case 'q':
      return value.IsSequence();
    case 'p':
      return value.IsProcedure();
    case 'd':
      return value.type == Type::Dictionary;
    case 'g':
      return value.type == Type::GState;
    case 'v':
      return value.type == Type::Save;
    default:
      return value.type == Type::Array;
  }
}

}  // namespace

VM::CZR_PostscriptVM(std::size_t programSize, std::function<bool()> isCancelled, int languageLevel)
    : m_isCancelled(std::move(isCancelled)),
      m_stepsLeft(kLeastSteps + kStepsPerByte * std::int64_t(programSize)),
      m_mostBytes(std::min(kLeastBytes + kBytesPerByte * programSize, kMostBytes)) {
  // Each one opens on top of the last: below, front() is systemdict and back() is systemai_dict.
  for (const char* name : {"systemdict", "globaldict", "userdict", "systemai_dict"}) Begin(*GetPermanent(name));
  for (const Operators rows : {StackOperators(), ControlOperators(), MathOperators(), TypeOperators(),
                               DictionaryOperators(), GraphicsOperators(), MatrixOperators(), PathOperators(),
                               PatternOperators(), ImageOperators(), IgnoredOperators()}) {
    Define(*m_dictionaries.front(), rows);
    // Define has just interned the name, so the pointer is there.
    for (const Operator& row : rows) m_names[row.name]->builtIn = &row;
  }
  Put(*m_dictionaries.front(), Intern("languagelevel"), std::int64_t(languageLevel));
  Define(*m_dictionaries.back(), IllustratorOperators());
  // This has to follow the definitions above, since `m_names[meaning]` is null for a name not yet
  // interned.
  for (const auto& [name, meaning] : kAliases) m_names[Intern(name)->text]->alias = m_names[meaning];
}

void VM::Define(Dictionary& dictionary, Operators rows) {
  for (const Operator& row : rows) Put(dictionary, Intern(row.name), &row);
}

// Running

void VM::ExecuteToken(const Value& token) {
  if (!Spend(1)) return;
  // A procedure met as a token is pushed, not run: that is how `{...}` becomes an operand of `if`.
  // It runs when a name leads to it or an operator executes it.
  if (!token.executable) return Push(token);
  const Value* const meaning = token.type == Type::Name       ? Lookup(token)
                               : token.type == Type::Operator ? &token
                                                              : nullptr;
  // The meaning is copied, because the code that runs may redefine or remove the very entry it
  // came from.
  if (meaning)
    Execute(Value(*meaning));
  else
    Push(token);
}

// Programs may be packed: the text that a filter gives runs in place of the rest, and may have data of its own.
void VM::RunFile(File& file) {
  // The bytes are taken while `input` is still the outer program, as the filter may read from
  // there. The program itself gives an empty text here: it is already running.
  const std::string_view program = file.isProgram ? std::string_view() : TakeBytes(*this, file, std::string_view::npos);
  CZR_PostscriptVM_Tokenizer tokenizer(*this, program);
  CZR_PostscriptVM_Tokenizer* const outer = std::exchange(input, &tokenizer);
  while (!HasFailed()) {
    const std::optional<Value> token = tokenizer.NextToken();
    if (!token) break;
    ExecuteToken(*token);
  }
  // This is reached after a failure too, so `input` does not keep pointing to the local tokenizer.
  input = outer;
}

void VM::Execute(const Value& value) {
  const bool isFile = value.type == Type::File;
  if (!value.executable || (value.type != Type::Operator && !value.IsSequence() && !isFile)) return Push(value);
  // The limit is checked before the depth is raised, so this exit needs no lowering.
  if (m_depth == kDeepestCall) return Fail(Error::Limit);
  ++m_depth;
  if (value.type == Type::Operator) {
    Call(*value.op);
  } else if (isFile) {
    RunFile(*value.file);
  } else if (value.type == Type::Array) {
    // Each element is copied, as a procedure may overwrite its own elements while it runs.
    for (std::size_t i = 0; i < value.length && !HasFailed(); ++i) ExecuteToken(Value(value.elements[i]));
  } else if (Spend(value.length)) {
    RunText(value.GetString());
  }
  --m_depth;
}

void VM::Call(const Operator& op) {
  std::array<Value, kMostOperands> taken;
  // The last operand is on top, so the array is filled from its end: for `10 20 moveto`, taken[0]
  // is 10 and taken[1] is 20. Operands popped before a failure are not put back.
  for (std::size_t i = op.operands.size(); i-- > 0;) {
    if (operands.empty()) return Fail(Error::StackUnderflow);
    taken[i] = operands.back();
    operands.pop_back();
    if (!Fits(op.operands[i], taken[i])) return Fail(Error::TypeCheck);
    if (op.operands[i] == 'm' && !taken[i].IsMatrix()) return Fail(Error::RangeCheck);
  }
  if (op.run) op.run(*this, taken.data());
  // The second half of an operator may be a piece of PostScript; RunBuiltIn does not run it if the
  // first half has failed.
  if (op.results) RunBuiltIn(op.results);
}

void VM::RunText(std::string_view program) {
  // `input` stays as it is, unlike in RunFile: code in a string that reads the current file reads
  // on in the program around it.
  CZR_PostscriptVM_Tokenizer tokenizer(*this, program);
  while (!HasFailed()) {
    const std::optional<Value> token = tokenizer.NextToken();
    if (!token) return;
    ExecuteToken(*token);
  }
}

void VM::RunBuiltIn(const char* literal) {
  Value& procedure = m_builtInPrograms[literal];
  // The text is parsed and bound at its first use, then kept. Binding to the built-in operators
  // keeps it working when a program redefines their names.
  if (procedure.type == Type::Null && !HasFailed()) {
    const std::string text = std::string("{") + literal + "}";
    procedure = CZR_PostscriptVM_Tokenizer(*this, text).NextToken().value_or(Value());
    Bind(procedure, true);
  }
  if (!HasFailed()) Execute(procedure);
}

// Names of Illustrator and aliases stay: prologs define them later.
void VM::Bind(const Value& procedure, bool toBuiltIns) {
  std::vector<Value> waiting{procedure};
  std::unordered_set<const Value*> seen;  // procedures may hold themselves
  while (!waiting.empty() && Spend(kOverhead + waiting.back().length)) {
    // The span points to the stored elements, not into `waiting`, so it outlives the pop, and
    // writing to it changes the procedure for all who share it.
    const std::span<Value> elements = waiting.back().GetElements();
    waiting.pop_back();
    for (Value& element : elements) {
      // The list of waiting procedures replaces recursion, so deep nesting cannot use up the call
      // stack.
      if (element.IsProcedure() && seen.insert(element.elements).second) waiting.push_back(element);
      if (element.type != Type::Name || !element.executable || (toBuiltIns && !element.name->builtIn)) continue;
      Dictionary* holder = nullptr;
      const Value builtIn = element.name->builtIn;
      const Value* const meaning = toBuiltIns ? &builtIn : Lookup(element, &holder, false);
      const bool isOfIllustrator = holder == GetPermanent("systemai_dict");
      if (meaning && meaning->type == Type::Operator && !isOfIllustrator) element = *meaning;
    }
  }
}

// Failing, and limits

void VM::Fail(Error error) {
  // An error that ends the run stays: no later one replaces it.
  if (!EndsRun(m_error)) m_error = error;
}

bool VM::Absorb() {
  // Passing None clears an ordinary error, but not one that ends the run, and then the result is
  // false.
  Fail(Error::None);
  return !HasFailed();
}

std::size_t VM::GetFreeBytes() const {
  const std::size_t used = m_bytes + page.GetBytes() + operands.size() * 4 * sizeof(Value) + 8 * graphics.GetBytes();
  // The smaller value is subtracted, so the unsigned result cannot wrap: with too much in use, 0
  // bytes are free, and CheckLimits fails.
  return m_mostBytes - std::min(used, m_mostBytes);
}

bool VM::CheckLimits() {
  // Steps are charged in batches of 4096. If the count has run down to -100, the batch costs 4196,
  // so a large expense is not lost.
  m_stepsLeft += std::exchange(m_stepsToCheck, kStepsBetweenChecks) - kStepsBetweenChecks;
  if (m_isCancelled && m_isCancelled()) Fail(Error::Cancelled);
  if (m_stepsLeft < 0 || GetFreeBytes() == 0) Fail(Error::Limit);
  return !HasFailed();
}

void VM::AllowSteps(std::int64_t steps) {
  m_stepsLeft = steps;
  m_stepsToCheck = 0;
}

bool VM::Afford(std::size_t count, std::size_t size) {
  // Dividing avoids an overflow of count * size; `size` must not be 0. With 100 bytes free and a
  // size of 16, 6 things fit.
  if (count > GetFreeBytes() / size) Fail(Error::Limit);
  return !HasFailed();
}

void VM::Hold(std::size_t bytes) {
  // Storing 1600 bytes counts as 1664 and costs 100 steps.
  m_bytes += kOverhead + bytes;
  Spend(bytes / kBytesPerStep);
}

// Storage

const Name* VM::Intern(std::string_view text) {
  Spend(text.size() / kBytesPerStep);
  if (const auto known = m_names.find(text); known != m_names.end()) return known->second;
  Hold(sizeof(Name) + text.size());
  // There is one Name for each text, and values point to it, so the store must not move its names.
  Name& name = m_nameStore.emplace_back(Name{std::string(text)});
  m_names[name.text] = &name;
  return &name;
}

Value VM::NewArray(std::vector<Value> elements) {
  Value array(Type::Array);
  array.length = std::uint32_t(elements.size());
  if (elements.empty()) return array;
  // The capacity is charged, as it may be more than the elements in use.
  Hold(elements.capacity() * sizeof(Value));
  array.elements = m_arrayStore.emplace_back(std::move(elements)).data();
  return array;
}

Value VM::NewString(std::string bytes) {
  Hold(bytes.size());
  Value string(Type::String);
  string.length = std::uint32_t(bytes.size());
  // A short std::string may hold its characters within itself, so the store must not move its
  // strings either.
  string.characters = m_stringStore.emplace_back(std::move(bytes)).data();
  return string;
}

Dictionary* VM::NewDictionary(std::string_view name) {
  Hold(sizeof(Dictionary));
  // `saves` tells under how many open saves the dictionary was made. Remember uses it to skip
  // those younger than the latest save.
  return &m_dictionaryStore.emplace_back(
      Dictionary{.name = name.empty() ? nullptr : Intern(name), .saves = globalMode ? kGlobal : m_openSaves});
}

File* VM::NewFile(std::string_view source) {
  Hold(sizeof(File));
  return &m_fileStore.emplace_back(File{source});
}

GraphicsState* VM::NewState(const GraphicsState& state) {
  Hold(state.GetBytes());
  return &m_stateStore.emplace_back(state);
}

// Operands

Value VM::Pop() {
  if (operands.empty()) {
    // The caller gets a null value and has to notice the failure by itself.
    Fail(Error::StackUnderflow);
    return {};
  }
  const Value top = operands.back();
  operands.pop_back();
  return top;
}

// For `mark 1 2` this gives 2. Without a mark it gives the size of the whole stack, which is how a
// caller can tell.
std::size_t VM::CountToMark() {
  const auto count =
      std::size_t(std::ranges::find(operands.rbegin(), operands.rend(), Type::Mark, &Value::type) - operands.rbegin());
  Spend(count / 4);
  return count;
}

// Dictionaries

Value VM::ToKey(const Value& key) {
  // A string and a name with the same text are one key.
  if (key.type == Type::String) return Intern(key.GetString());
  // A whole real is the same key as its integer: 2.0 finds 2, while 2.5 stays real. Others drop
  // the executable flag, so that it does not split a key in two.
  return key.type == Type::Real && key.real == double(key.GetInteger()) ? key.GetInteger() : key.WithExecutable(false);
}

Value* VM::Find(Dictionary& dictionary, const Value& key) {
  const Value plain = ToKey(key);
  if (plain.type != Type::Name && !dictionary.entries.empty()) {  // numbers can be chosen to share a bucket
    // The length of the bucket is paid for before it is searched, so crowded ones use up steps.
    Spend(dictionary.entries.bucket_size(dictionary.entries.bucket(plain)));
  }
  const auto found = dictionary.entries.find(plain);
  return found == dictionary.entries.end() ? nullptr : &found->second;
}

Value VM::Get(const Value& dictionary, std::string_view key) {
  const Value* const found = dictionary.type == Type::Dictionary ? Find(*dictionary.dictionary, Intern(key)) : nullptr;
  return found ? *found : Value();
}

void VM::Put(Dictionary& dictionary, const Value& key, const Value& value) {
  Value* entry = Find(dictionary, key);
  // The old value has to be logged before it is overwritten below.
  Remember(dictionary, key, entry);
  if (!entry) {
    entry = &dictionary.entries[ToKey(key)];
    Hold(2 * sizeof(Value));
    // Only a new key makes remembered lookups stale, as it may hide the same name further down; an
    // overwritten entry stays where it is.
    ++m_stamp;
  }
  *entry = value;
  entry->saves = m_openSaves;
}

void VM::Store(const Value& key, const Value& value) {
  // Aliases are left out: storing `f` must not change `fill`.
  Value* const entry = Lookup(key, nullptr, false);
  if (entry && entry->saves == m_openSaves) {  // mostly, there is no old value to be kept for a restore
    *entry = value;
    entry->saves = m_openSaves;  // else it would be that of the new value
    return;
  }
  Dictionary* holder = nullptr;
  // A key that no open dictionary has goes into the topmost one.
  Put(Lookup(key, &holder, false) ? *holder : *m_dictionaries.back(), key, value);
}

void VM::Remove(Dictionary& dictionary, const Value& key) {
  const Value* const entry = Find(dictionary, key);
  if (!entry) return;
  Remember(dictionary, key, entry);
  // erase gives 1 here, so the stamp moves on and no name keeps a pointer to the erased entry.
  m_stamp += dictionary.entries.erase(ToKey(key));
}

void VM::Remember(Dictionary& dictionary, const Value& key, const Value* entry) {
  // One old value per save is enough. With 2 saves open, an entry last written under 1 is logged;
  // Put then marks it with 2, and the next write logs nothing. With none open, nothing is logged.
  if (dictionary.saves >= m_openSaves || (entry && entry->saves >= m_openSaves)) return;
  m_changes.push_back({&dictionary, ToKey(key), entry ? std::optional(*entry) : std::nullopt});
  Hold(sizeof(Change));
}

void VM::UndoChanges(std::size_t kept) {
  // The newest change is undone first, so a key logged under two saves ends with its oldest value.
  while (m_changes.size() > kept) {
    const auto& [dictionary, key, before] = m_changes.back();
    if (before) {
      dictionary->entries[key] = *before;
    } else {
      dictionary->entries.erase(key);
    }
    m_changes.pop_back();
    // This gives back what Hold counted for the change.
    m_bytes -= kOverhead + sizeof(Change);
    ++m_stamp;
  }
}

// A name remembers what it was found to mean, for as long as no dictionary is opened, closed or gets a new key.
Value* VM::Lookup(const Value& key, Dictionary** foundIn, bool withAlias) {
  const Name* const name = key.type == Type::String ? Intern(key.GetString())
                           : key.type == Type::Name ? key.name
                                                    : nullptr;
  Value* found = name ? name->found : nullptr;
  // The remembered result does not say which dictionary it came from, so a caller who asks for
  // that needs a full search.
  if (!name || name->stamp != m_stamp || foundIn) {
    found = nullptr;
    for (std::size_t i = m_dictionaries.size(); i-- > 0 && !found; Spend(1)) {
      found = Find(*m_dictionaries[i], name ? name : key);
      // If nothing is found, this ends at the bottom dictionary, so `*foundIn` counts only with a
      // result.
      if (foundIn) *foundIn = m_dictionaries[i];
    }
    if (!name) return found;
    // A null is remembered too, so a name without a meaning is not searched for again until the
    // stamp changes.
    name->found = found;
    name->stamp = m_stamp;
  }
  return found || !withAlias || !name->alias ? found : Lookup(name->alias, foundIn);
}

void VM::Begin(Dictionary& dictionary) {
  if (m_dictionaries.size() == kMostDictionaries) return Fail(Error::Limit);
  m_dictionaries.push_back(&dictionary);
  ++m_stamp;
}

void VM::End() {
  if (m_dictionaries.size() == kPermanentDictionaries) return Fail(Error::StackUnderflow);
  m_dictionaries.pop_back();
  ++m_stamp;
}

Dictionary* VM::GetPermanent(std::string_view name) {
  Dictionary*& dictionary = m_permanent[Intern(name)];
  if (dictionary) return dictionary;
  dictionary = NewDictionary(name);
  // Restore leaves the others as they are; only changes to userdict are undone.
  if (name != "userdict") dictionary->saves = kGlobal;
  return dictionary;
}

// Saved states

void VM::Keep(std::int64_t save) {
  // A `save` of 0 marks a plain graphics state. The size of the log tells how far UndoChanges has
  // to go back.
  const SavedState& saved = m_savedStates.emplace_back(graphics, save, m_changes.size());
  Hold(saved.state.GetBytes());
  if (save != 0 && ++m_openSaves == kMostSaves) Fail(Error::Limit);
}

void VM::TakeBack() {
  graphics = std::move(m_savedStates.back().state);
  if (m_savedStates.back().save != 0) {
    UndoChanges(m_savedStates.back().changes);
    --m_openSaves;
  }
  m_savedStates.pop_back();
  // `graphics` is now the state that Keep counted, so its size is what has to be given back.
  m_bytes -= kOverhead + graphics.GetBytes();
}

void VM::GRestore() {
  if (m_savedStates.empty()) return;
  if (m_savedStates.back().save == 0) return TakeBack();
  // The state of a save is copied and stays on the stack, since only Restore may end a save.
  graphics = m_savedStates.back().state;
  Spend(graphics.path.GetNodes().size());
}

void VM::GRestoreAll() {
  while (!m_savedStates.empty() && m_savedStates.back().save == 0) TakeBack();
  // If the loop stopped at a save, its state is copied; if it emptied the stack, this does
  // nothing.
  GRestore();
}

Value VM::Save() {
  // The number keeps rising, so a save that has been used up does not match a later one.
  Keep(++m_saves);
  Value save(Type::Save);
  save.integer = m_saves;
  return save;
}

bool VM::Restore(const Value& save) {
  // This is checked before anything is taken back, so a save that is no longer open changes
  // nothing.
  if (std::ranges::find(m_savedStates, save.integer, &SavedState::save) == m_savedStates.end()) return false;
  bool isFound = false;
  while (!isFound) {
    isFound = m_savedStates.back().save == save.integer;
    // Saves made later go too: with 1, 2 and 3 open, restoring 2 ends 3 and then 2.
    TakeBack();
  }
  return m_savedStates.empty();
}

}  // namespace postscript
