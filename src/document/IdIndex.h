// The objects of a page by their ids. Most come, and are asked for, in the order of their ids: a sorted vector that
// knows where the next one is expected is faster than a hash table, and has no memory of its own for each.
#pragma once

#include <cstdint>
#include <vector>

class CZR_VyrnObject;

class IdIndex {
 public:
  void Add(CZR_VyrnObject& object);           // in place of another one with its id
  void Remove(const CZR_VyrnObject& object);  // unless another one has its place
  CZR_VyrnObject* Find(std::int64_t id);      // null: there is none

 private:
  struct Entry {
    std::int64_t id;
    CZR_VyrnObject* object;  // null: it has gone
  };
  Entry* FindEntry(std::int64_t id);
  void Sort();

  std::vector<Entry> m_entries;
  std::size_t m_sorted = 0;  // those before it are in order
  std::size_t m_next = 0;    // expected to be asked for
  std::size_t m_gone = 0;
};
