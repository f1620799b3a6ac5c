// One run of PostScript: its stacks, all its storage, and its limits. It is no printer, and touches no file.
#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <random>

#include "formats/postscript/GraphicsState.h"

namespace postscript {

class CZR_PostscriptVM_Tokenizer;

// While there is one, nothing runs. Those from Limit on end the run, whoever would absorb them.
enum class Error { None, TypeCheck, StackUnderflow, RangeCheck, Undefined, Syntax, Quit, Exit, Stop, Limit, Cancelled };

class CZR_PostscriptVM {
 public:
  // The limits grow with the size of the program.
  explicit CZR_PostscriptVM(std::size_t programSize, std::function<bool()> isCancelled = {}, int languageLevel = 3);
  CZR_PostscriptVM(const CZR_PostscriptVM&) = delete;

  // Running
  void ExecuteToken(const Value& token);  // as it stands in a program: a procedure is pushed, and so is an unknown name
  void Execute(const Value& value);       // what a name stands for: a procedure runs
  void RunText(std::string_view program);
  void RunFile(File& file);
  void RunBuiltIn(const char* literal);  // with the operators as they were at the start

  // Failing
  void Fail(Error error);
  Error GetError() const { return m_error; }
  bool HasFailed() const { return m_error != Error::None; }
  bool Absorb();  // false: the run is over

  // Limits. False: the run has failed.
  bool Spend(std::size_t steps) {
    return ((m_stepsToCheck -= std::int64_t(steps)) >= 0 || CheckLimits()) && !HasFailed();
  }
  bool Afford(std::size_t count, std::size_t size = 1);  // before that much is made
  void Hold(std::size_t bytes);                          // it was made, and stays
  std::size_t GetFreeBytes() const;
  void AllowSteps(std::int64_t steps);  // from now on

  // Storage: it all lasts until the run is over.
  const Name* Intern(std::string_view text);
  Value NewArray(std::vector<Value> elements);
  Value NewString(std::string bytes);
  Dictionary* NewDictionary(std::string_view name = {});
  File* NewFile(std::string_view source = {});
  GraphicsState* NewState(const GraphicsState& state);

  // Operands
  template <class... Values>
  void Push(const Values&... values) {
    (operands.push_back(Value(values)), ...);
  }
  Value Pop();                // fails when there is none
  std::size_t CountToMark();  // all, without one

  // Dictionaries. A string is the same key as the name, and a whole real as the integer.
  Value* Find(Dictionary& dictionary, const Value& key);
  Value Get(const Value& dictionary, std::string_view key);  // null: no such entry, or no dictionary
  void Put(Dictionary& dictionary, const Value& key, const Value& value);
  void Store(const Value& key, const Value& value);  // where it is defined, or else in the topmost one
  void Remove(Dictionary& dictionary, const Value& key);
  Value* Lookup(const Value& key, Dictionary** foundIn = nullptr,
                bool withAlias = true);  // from the top of their stack
  std::span<Dictionary* const> GetDictionaries() const { return m_dictionaries; }
  void Begin(Dictionary& dictionary);
  void End();                                                  // fails at the permanent ones
  Dictionary* GetPermanent(std::string_view name);             // made when first asked for
  void Bind(const Value& procedure, bool toBuiltIns = false);  // with those in it

  // Graphics
  void GSave() { Keep(0); }
  void GRestore();     // never beyond a Save
  void GRestoreAll();  // to the last one
  Value Save();
  bool Restore(const Value& save);  // all since then, dictionaries too; true: nothing else is saved
  CZR_Color GetFillColor() const;
  // The current path, which is empty then. Between BeginCompound and EndCompound all goes into one shape.
  void PaintPath(bool fills, bool strokes, bool isEvenOdd = false);
  void BeginCompound();
  void EndCompound();

  std::vector<Value> operands;
  GraphicsState graphics;
  PaintedPage page;
  long textsLeftOut = 0, othersLeftOut = 0;
  bool isPageShown = false;  // or all restored that was saved at its start; and nothing was painted since

  CZR_PostscriptVM_Tokenizer* input = nullptr;  // where the data of images follow
  File* inlineData = nullptr;                   // which are read in place of the program's own text
  int runningLoops = 0;
  // Only for the program to ask.
  bool packingMode = false, globalMode = false;
  std::int64_t cacheLimit = 13003;
  std::minstd_rand random;

 private:
  struct Compound {
    PaintedPage::Place place = nullptr;
    PaintedPath path{};
    std::optional<Paint> fill{};
    std::optional<Paint> stroke{};
  };

  struct SavedState {
    GraphicsState state;
    std::int64_t save;    // its number; 0: of a plain one
    std::size_t changes;  // that were made before it
  };
  struct Change {  // of a dictionary that is older than the last save
    Dictionary* dictionary;
    Value key;
    std::optional<Value> before;  // none: the key was new
  };

  bool CheckLimits();
  void AddPath(const Paint* fill, const Paint* stroke);
  void Keep(std::int64_t save);
  void TakeBack();
  void Remember(Dictionary& dictionary, const Value& key, const Value* entry);
  void UndoChanges(std::size_t kept);
  void Call(const Operator& op);
  void Define(Dictionary& dictionary, std::span<const Operator> rows);
  Value ToKey(const Value& key);

  Error m_error = Error::None;
  const std::function<bool()> m_isCancelled;
  std::int64_t m_stepsLeft, m_stepsToCheck = 0;  // the second are taken from the first in advance
  const std::size_t m_mostBytes;
  std::size_t m_bytes = 0;
  int m_depth = 0;

  std::deque<Name> m_nameStore;
  std::deque<std::vector<Value>> m_arrayStore;
  std::deque<std::string> m_stringStore;
  std::deque<Dictionary> m_dictionaryStore;
  std::deque<File> m_fileStore;
  std::deque<GraphicsState> m_stateStore;
  std::unordered_map<std::string_view, Name*> m_names;
  std::unordered_map<const Name*, Dictionary*> m_permanent;
  std::unordered_map<const char*, Value> m_builtInPrograms;

  std::vector<Dictionary*> m_dictionaries;
  std::uint64_t m_stamp = 1;  // rises when a name may be found elsewhere than before
  std::vector<SavedState> m_savedStates;
  std::int64_t m_saves = 0;
  std::vector<Change> m_changes;
  std::uint8_t m_openSaves = 0;
  std::optional<Compound> m_compound;
};

}  // namespace postscript
