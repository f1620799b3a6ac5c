// Interprets a PostScript program: its stacks, its storage, and the limits of its time and memory. It touches no file.
#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <random>

#include "formats/postscript/GraphicsState.h"

namespace postscript {

class CZR_PostscriptVM_Tokenizer;

// After an error nothing runs until a program's own handler absorbs it.
enum class Error { None, TypeCheck, StackUnderflow, RangeCheck, Undefined, Syntax, Quit, Exit, Stop, Limit, Cancelled };
constexpr bool EndsRun(Error error) { return error == Error::Limit || error == Error::Cancelled; }  // nobody absorbs it

class CZR_PostscriptVM {
 public:
  // The limits of time and memory grow with the size of the program.
  explicit CZR_PostscriptVM(std::size_t programSize, std::function<bool()> isCancelled = {}, int languageLevel = 3);
  CZR_PostscriptVM(const CZR_PostscriptVM&) = delete;

  // Running
  // A procedure is pushed, as where it stands in a program; so is an unknown name.
  void ExecuteToken(const Value& token);
  void Execute(const Value& value);  // a procedure runs, as when its name is called
  void RunText(std::string_view program);
  void RunFile(File& file);
  void RunBuiltIn(const char* literal);  // uses the built-in operators, whatever the program has defined since

  // Failing
  void Fail(Error error);
  Error GetError() const { return m_error; }
  bool HasFailed() const { return m_error != Error::None; }
  bool Absorb();  // forgets the error; false: it is one that ends the run

  // Limits. Each answers false once the run has failed.
  bool Spend(std::size_t steps) {
    m_stepsToCheck -= std::int64_t(steps);
    return (m_stepsToCheck >= 0 || CheckLimits()) && !HasFailed();
  }
  bool Afford(std::size_t count, std::size_t size = 1);  // asks before so many things of that size are made
  void Hold(std::size_t bytes);                          // counts bytes that stay until the end of the run
  std::size_t GetFreeBytes() const;
  void AllowSteps(std::int64_t steps);  // replaces what is left

  // Storage. Whatever is made here lasts until the end of the run.
  const Name* Intern(std::string_view text);
  Value NewArray(std::vector<Value> elements);
  Value NewString(std::string bytes);
  Dictionary* NewDictionary(std::string_view name = {});
  File* NewFile(std::string_view source = {});
  GraphicsState* NewState(const GraphicsState& state);

  // Operands: the stack from which operators take what they need, and onto which they push their results
  template <class... Values>
  void Push(const Values&... values) {
    (operands.push_back(Value(values)), ...);
  }
  Value Pop();                // fails when the stack is empty
  std::size_t CountToMark();  // how many operands lie above the last mark; without a mark all

  // Dictionaries. As a key, the string "a" is the same as the name /a, and 1.0 the same as 1.
  Value* Find(Dictionary& dictionary, const Value& key);
  // A value of type Null: there is no such entry, or no dictionary.
  Value Get(const Value& dictionary, std::string_view key);
  void Put(Dictionary& dictionary, const Value& key, const Value& value);
  // Changes the key where it is defined, or else defines it in the topmost dictionary.
  void Store(const Value& key, const Value& value);
  void Remove(Dictionary& dictionary, const Value& key);
  // Searches the open dictionaries, the topmost first. `withAlias`: if none has the key, but it is a short name that
  // prologs usually define, gives what that means.
  Value* Lookup(const Value& key, Dictionary** foundIn = nullptr, bool withAlias = true);
  std::span<Dictionary* const> GetDictionaries() const { return m_dictionaries; }
  void Begin(Dictionary& dictionary);
  // Closes the topmost; fails when only permanent ones are open.
  void End();
  Dictionary* GetPermanent(std::string_view name);  // makes it when it is first asked for
  // Puts operators in place of their names, also in the procedures inside. `toBuiltIns`: for our own procedures, in
  // which names mean the built-in operators, whatever the program has defined since.
  void Bind(const Value& procedure, bool toBuiltIns = false);

  // Graphics
  void GSave() { Keep(0); }
  void GRestore();     // goes back to the last GSave, but not beyond a Save
  void GRestoreAll();  // goes back to the last Save
  Value Save();
  // Takes back all changes since that Save, also to dictionaries; true: no state is saved any more.
  bool Restore(const Value& save);
  CZR_Color GetFillColor() const;
  // Paints the current path, and clears it. What is painted between BeginCompound and EndCompound becomes one shape.
  void PaintPath(bool fills, bool strokes, bool isEvenOdd = false);
  void BeginCompound();
  void EndCompound();

  std::vector<Value> operands;
  GraphicsState graphics;
  PaintedPage page;
  long textsLeftOut = 0, othersLeftOut = 0;
  bool isPageShown = false;  // the page has ended, by showpage or by its last restore, and nothing was painted since

  CZR_PostscriptVM_Tokenizer* input = nullptr;  // the program that is running: the data of an image follow in it
  // The data of an image of Illustrator, which are read in place of the program's text.
  File* inlineData = nullptr;
  int runningLoops = 0;
  // These have no effect. The program may set them, and asks for them later.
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
    std::int64_t save;    // the number of the Save; 0: a GSave has kept it
    std::size_t changes;  // how many entries m_changes had then
  };
  struct Change {  // a change that Restore takes back: of a dictionary that is older than the last Save
    Dictionary* dictionary;
    Value key;
    std::optional<Value> before;  // empty: the key was new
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
  // Steps are taken from m_stepsLeft in portions. m_stepsToCheck is the rest of the last portion: when it is spent, the
  // limits are checked.
  std::int64_t m_stepsLeft, m_stepsToCheck = 0;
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
  std::uint64_t m_stamp = 1;  // rises with each change after which a name may mean something else; see Name::stamp
  std::vector<SavedState> m_savedStates;
  std::int64_t m_saves = 0;
  std::vector<Change> m_changes;
  std::uint8_t m_openSaves = 0;
  std::optional<Compound> m_compound;
};

}  // namespace postscript
