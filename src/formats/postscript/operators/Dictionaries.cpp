// Dictionaries, their stack, and the resources.
#include "formats/postscript/operators/Operators.h"

namespace postscript {

namespace {

// The permanent dictionaries are operators, which may come here unexecuted, as in "systemdict /userdict get begin".
void Begin(VM& vm, Args a) {
  Value dictionary = a[0];
  if (dictionary.type != Type::Dictionary && dictionary.executable) {
    vm.Execute(dictionary);
    if (!vm.Absorb()) return;
    dictionary = vm.Pop();
  }
  if (!vm.HasFailed()) {
    if (dictionary.type == Type::Dictionary)
      vm.Begin(*dictionary.dictionary);
    else
      vm.Fail(Error::TypeCheck);
  }
}

void Def(VM& vm, Args a) {
  const bool isKey = a[0].IsNumber() || (a[0].type == Type::Name && !a[0].executable);
  if (isKey)
    vm.Put(*vm.GetDictionaries().back(), a[0], a[1]);
  else
    vm.Fail(Error::TypeCheck);
}

void Load(VM& vm, Args a) {
  const Value* const found = vm.Lookup(a[0]);
  if (found)
    vm.Push(*found);
  else
    vm.Fail(Error::Undefined);
}

void Known(VM& vm, Args a) {
  if (a[0].type == Type::Dictionary) return vm.Push(vm.Find(*a[0].dictionary, a[1]) != nullptr);
  if (a[0].type == Type::Null)
    vm.Push(false);
  else
    vm.Fail(Error::TypeCheck);
}

// Programs ask by this whether they must define a name themselves. Illustrator's operators do not count as defined.
void Where(VM& vm, Args a) {
  Dictionary* holder = nullptr;
  const bool isKnown = vm.Lookup(a[0], &holder) && holder != vm.GetPermanent("systemai_dict");
  if (isKnown)
    vm.Push(holder, true);
  else
    vm.Push(false);
}

void Undef(VM& vm, Args a) {
  if (a[0].type == Type::Dictionary) vm.Remove(*a[0].dictionary, a[1]);
}

void DictStack(VM& vm, Args a) {
  const auto open = vm.GetDictionaries();
  vm.Spend(open.size());
  std::copy_n(open.begin(), std::min<std::size_t>(open.size(), a[0].length), a[0].elements);
  if (open.size() <= a[0].length) vm.Push(a[0].GetInterval(0, open.size()));
}

void SystemDict(VM& vm, Args) { vm.Push(vm.GetDictionaries()[0]); }
void GlobalDict(VM& vm, Args) { vm.Push(vm.GetDictionaries()[1]); }
void ErrorDict(VM& vm, Args) { vm.Push(vm.GetPermanent("errordict")); }
void FontDirectory(VM& vm, Args) { vm.Push(vm.GetPermanent("GlobalFontDirectory")); }

Value NewCategory(VM& vm) {
  vm.RunBuiltIn(
      "<< /DefineResource {defineresource} /UndefineResource {undefineresource} /FindResource {findresource}"
      "/ResourceStatus {resourcestatus} /ResourceForAll {resourceforall} /Category /Category"
      "/InstanceType /InstanceType /ResourceFileName {} >>");
  return vm.HasFailed() ? vm.NewDictionary() : vm.Pop();
}

// The operators by which prologs define maps of characters. They do nothing, and let the rest of such a prolog run.
Value NewCidProcedures(VM& vm) {
  vm.RunBuiltIn(
      "<< /begincmap {} /endcmap {} /usefont {pop} /usecmap {pop} /begincodespacerange {pop mark}"
      "/endcodespacerange {cleartomark} /begincidrange {pop mark} /endcidrange {cleartomark} >>");
  return vm.HasFailed() ? Value() : vm.Pop();
}

// A category of resources, which is made when it is first named.
Dictionary& GetCategory(VM& vm, const Value& name) {
  Dictionary& all = *vm.GetPermanent("categories");
  if (const Value* const known = vm.Find(all, name)) return *known->dictionary;
  const Value category = NewCategory(vm);
  vm.Put(all, name, category);
  if (name.GetString() == "Category") vm.Put(*category.dictionary, vm.Intern("Generic"), NewCategory(vm));
  if (name.GetString() == "ProcSet") vm.Put(*category.dictionary, vm.Intern("CIDInit"), NewCidProcedures(vm));
  return *category.dictionary;
}

void FindResource(VM& vm, Args a) {
  const Value* const found = vm.Find(GetCategory(vm, a[1]), a[0]);
  vm.Push(found ? *found : Value());
}

void DefineResource(VM& vm, Args a) {
  vm.Put(GetCategory(vm, a[2]), a[0], a[1]);
  vm.Push(a[1]);
}

constexpr Operator kRows[] = {
    {"dict", "n", [](VM& vm, Args) { vm.Push(vm.NewDictionary()); }},
    {"maxlength", "d", [](VM& vm, Args a) { vm.Push(std::ssize(a[0].dictionary->entries)); }},
    {"begin", "x", Begin},
    {"end", "", [](VM& vm, Args) { vm.End(); }},
    {"def", "xx", Def},
    {"load", "x", Load},
    {"store", "xx", [](VM& vm, Args a) { vm.Store(a[0], a[1]); }},
    {"known", "xx", Known},
    {"where", "x", Where},
    {"undef", "xx", Undef},
    {"currentdict", "", [](VM& vm, Args) { vm.Push(vm.GetDictionaries().back()); }},
    {"countdictstack", "", [](VM& vm, Args) { vm.Push(std::ssize(vm.GetDictionaries())); }},
    {"dictstack", "a", DictStack},
    {"systemdict", "", SystemDict},
    {"statusdict", "", SystemDict},
    {"globaldict", "", GlobalDict},
    {"shareddict", "", GlobalDict},
    {"userdict", "", [](VM& vm, Args) { vm.Push(vm.GetDictionaries()[2]); }},
    {"errordict", "", ErrorDict},
    {"$error", "", ErrorDict},
    {"internaldict", "x", [](VM& vm, Args) { vm.Push(vm.GetPermanent("internaldict")); }},
    {"currentpagedevice", "", [](VM& vm, Args) { vm.Push(vm.GetPermanent("pagedevicedict")); }},
    {"FontDirectory", "", FontDirectory},
    {"GlobalFontDirectory", "", FontDirectory},
    {"SharedFontDirectory", "", FontDirectory},
    {"findresource", "xx", FindResource},
    {"defineresource", "xxx", DefineResource},
    {"undefineresource", "xx", [](VM& vm, Args a) { vm.Remove(GetCategory(vm, a[1]), a[0]); }},
};

}  // namespace

Operators DictionaryOperators() { return kRows; }

}  // namespace postscript
