// The objects of a page by their ids. Most come, and are asked for, in the order of their ids: a sorted vector that
// knows where the next one is expected is faster than a hash table, and has no memory of its own for each.
#pragma once

#include <cstdint>
#include <vector>

class CZR_VyrnObject;

class IdIndex {
 public:
  void Add(CZR_VyrnObject& object);           // replaces another object that has its id
  void Remove(const CZR_VyrnObject& object);  // unless another object has taken its id since
  CZR_VyrnObject* Find(std::int64_t id);      // null: there is none

 private:
  struct Entry {
    std::int64_t id;
    CZR_VyrnObject* object;  // null: the object has gone
  };
  Entry* FindEntry(std::int64_t id);
  void Sort();

  std::vector<Entry> m_entries;
  std::size_t m_sorted = 0;  // the entries before this one are in order
  std::size_t m_next = 0;    // the entry that will probably be asked for next
  std::size_t m_gone = 0;
};
