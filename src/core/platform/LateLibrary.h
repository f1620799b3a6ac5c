// A shared library that is loaded when it is first needed: one that brings thirty others would hold up every start.
#pragma once

#include <dlfcn.h>

// Derive from it, with a ZR_LATE_FUNCTION for each function that is called. The library stays loaded.
class LateLibrary {
 public:
  explicit LateLibrary(const char* file) : m_handle(dlopen(file, RTLD_NOW)), m_isWhole(m_handle) {}
  explicit operator bool() const { return m_isWhole; }  // false: it is missing, or one of the functions is

 protected:
  template <class Function>
  Function* Find(const char* name) {
    void* const found = m_handle ? dlsym(m_handle, name) : nullptr;
    m_isWhole = m_isWhole && found;
    return reinterpret_cast<Function*>(found);
  }

 private:
  void* m_handle;
  bool m_isWhole;
};

#define ZR_LATE_FUNCTION(name) decltype(::name)* const name = Find<decltype(::name)>(#name)
