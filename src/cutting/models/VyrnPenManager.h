// The pens that the user draws with, in sets: a file each.
#pragma once

#include <list>
#include <vector>

#include "core/files/Path.h"
#include "core/files/WriteResult.h"
#include "document/objects/Attributes.h"
#include "document/style/VyrnPen.h"

class CZR_VyrnPenSet {
 public:
  CZR_String name{};
  bool locked = false;  // dialogs leave it alone

  std::int64_t GetId() const { return m_id; }  // unique within the run
  const CZR_Path& GetPath() const { return m_path; }
  const std::vector<PenPtr>& GetPens() const { return m_pens; }

  void Rename(std::string_view newName);
  PenPtr AddPen(CZR_VyrnPen pen);  // it takes the set's id and name
  // False: there is no such pen. Objects that have it keep it as it was.
  bool RenamePen(std::int64_t id, std::string_view newName);
  bool DeletePen(std::int64_t id);
  bool IsPenNameUnique(std::string_view penName) const;  // in any case
  // Null: there is none.
  PenPtr FindPen(const CZR_Color& color, std::string_view penName) const;
  PenPtr FindNearestPen(const CZR_Color& color) const;

  bool LoadFile(const CZR_Path& path);              // false, and unchanged: it is no XML
  WriteResult SaveFile(const CZR_Path& path = {});  // empty: to where it was last loaded or saved

 private:
  static std::int64_t NextId();

  std::int64_t m_id = NextId();
  std::vector<PenPtr> m_pens;
  CZR_Path m_path;
  std::vector<std::string> m_saved{};  // the pens' elements in the file, when it was last loaded or saved
};

class CZR_VyrnPenManager {
 public:
  CZR_Path folder{};  // where new sets are saved

  std::list<CZR_VyrnPenSet>& GetSets() { return m_sets; }
  void LoadFolder(const CZR_Path& from);  // a set named "Standard" becomes the default one
  CZR_VyrnPenSet& AddSet(CZR_VyrnPenSet set) { return m_sets.emplace_back(std::move(set)); }
  bool DeleteSet(std::int64_t id);  // the first that stays becomes the default one
  CZR_VyrnPenSet* FindSetById(std::int64_t id);
  bool IsSetNameUnique(std::string_view name) const;

  // Null: there is none.
  PenPtr FindPen(const CZR_Color& color, std::string_view name, std::string_view setName) const;
  PenPtr FindNearestPen(const CZR_Color& color) const;  // of the default set, if that has any
  PenPtr GetFirstPen() const;
  PenPtr AddPenToDefaultSet(const CZR_VyrnPen& pen);  // a copy, with an id of its own

 private:
  std::list<CZR_VyrnPenSet> m_sets;
  CZR_VyrnPenSet* m_default = nullptr;
};

CZR_VyrnPenManager& ZR_PenManager();  // with the program's sets and the user's, read at first use
