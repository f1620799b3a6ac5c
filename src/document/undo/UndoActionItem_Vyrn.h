// One kind of change within an action. It is recorded while the edit goes on, written to the action's file when that is
// over, and read from there to be undone or redone.
//
// Items find pages and objects by number and id. Each writes two states: the one before the edit, which it has
// recorded, and the one after, which it then takes from the document.
#pragma once

#include <memory>
#include <span>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "core/xml/XmlReader.h"
#include "core/xml/XmlWriter.h"
#include "document/objects/Attributes.h"
#include "document/undo/PageCodec.h"
#include "document/undo/StaleResults.h"
#include "geometry/Matrix.h"

class CZR_VyrnDocument;

enum class UndoDirection { Undo, Redo };  // Undo restores the state before the edit, Redo the one after

constexpr std::string_view ZR_NameOfState(UndoDirection direction) {  // as the action's file calls the state
  return direction == UndoDirection::Undo ? "before" : "after";
}

// Ids that follow each other, upward or downward: objects are listed from the back, but a
// selection of all from the front.
struct IdRun {
  std::int64_t first = 0, end = 0;

  bool TakeNext(std::int64_t id) {  // false: the id is no neighbour
    if (id == end) {
      ++end;
    } else if (id == first - 1) {
      --first;
    } else {
      return false;
    }
    return true;
  }
};

// The ids of objects of one page. Most follow each other: 64 neighbours take one entry.
class IdSet {
 public:
  bool Add(std::int64_t id) {  // false: it is there already
    std::uint64_t& bits = m_bits[id >> 6];
    const bool isNew = (bits & BitOf(id)) == 0;
    bits |= BitOf(id);
    return isNew;
  }
  bool Contains(std::int64_t id) const {
    const auto bits = m_bits.find(id >> 6);
    return bits != m_bits.end() && (bits->second & BitOf(id)) != 0;
  }
  bool IsEmpty() const { return m_bits.empty(); }

 private:
  static std::uint64_t BitOf(std::int64_t id) { return std::uint64_t{1} << (id & 63); }

  std::unordered_map<std::int64_t, std::uint64_t> m_bits;
};

// The objects that an item has recorded. Only their first state counts, which is the one before the edit.
class RecordedIds {
 public:
  bool Add(std::int64_t id) { return m_ids.Add(id); }  // false: it was recorded already

  // Another item records the object from now on. If this item has it already, that other state is from the middle of
  // the edit: this one must then be restored on top of it, even if it looks as if nothing had changed.
  void OnTaken(std::int64_t id) {
    if (m_ids.Contains(id)) m_taken.insert(id);
  }
  void OnTakenWhole(std::span<CZR_VyrnObject* const> objects);  // also all objects below them
  bool Contains(std::int64_t id) const { return m_ids.Contains(id); }
  // True: the object's state is written even if it seems unchanged, since OnTaken was called for it.
  bool MustWrite(std::int64_t id) const { return !m_taken.empty() && m_taken.contains(id); }

 private:
  IdSet m_ids;
  std::unordered_set<std::int64_t> m_taken;
};

class CZR_UndoActionItem_Vyrn {
 public:
  virtual ~CZR_UndoActionItem_Vyrn() = default;
  // Writes an element "item", whose attribute "t" is its kind, or nothing when nothing has
  // changed. It may be called again.
  virtual void WriteXml(CZR_XmlWriter& writer, PageCodec& codec) = 0;
  // Takes the state for that direction from the element, and changes nothing yet. False: the element is damaged.
  virtual bool ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) = 0;
  // Restores that state. It is called once, when all items of an action have been read.
  virtual void Apply(CZR_VyrnDocument& document) = 0;
  // True for pages and trees: they are restored before other items look for objects in them.
  virtual bool IsStructure() const { return false; }
  // While the edit is recorded. True: undo will bring back what is changed of the object.
  virtual bool Covers(const CZR_VyrnObject& object);
  const StaleResults& GetStaleResults() const { return m_stale; }

 protected:
  RecordedIds m_recorded;
  StaleResults m_stale;  // filled in by Apply, and built when all items are applied
};

// The numbers are in files, and never change: recovery may read the files of an older program.
enum class UndoItemKind : int {
  Pages = 1,      // pages that come, go and move, their names and colours
  WholePage = 3,  // a page with all that is on it
  Tree = 4,       // objects that come, go and move in a page's tree
  Objects = 7,    // whole objects
  Transforms = 8,
  Attributes = 9,
  // 11, 12, 13 and 15 are those of texts: see DocumentHooks.h
};

// An empty item for reading; null: there is no such kind.
std::unique_ptr<CZR_UndoActionItem_Vyrn> CZR_UndoActionItemFactory(int kind, CZR_VyrnDocument& document);

// Reads a run of objects whose ids follow each other: the first id, "i", and how many they are, "n". False: damaged.
bool ZR_ReadIds(const CZR_XmlElement& element, std::int64_t& first, std::int64_t& count);

// Writes and reads exact numbers, in one attribute.
void ZR_WriteNumbers(CZR_XmlWriter& writer, std::string_view name, std::span<const double> numbers);
std::vector<double> ZR_ReadNumbers(const CZR_XmlElement& attribute);
// A matrix has no more numbers than it needs: "1" for the identity, two for a translation.
void ZR_WriteMatrix(CZR_XmlWriter& writer, std::string_view name, const CZR_Matrix& matrix);
bool ZR_ReadMatrix(const CZR_XmlElement& attribute, CZR_Matrix& matrix);
// Exact, as undo needs it: files for users have rounded colours.
void ZR_WriteExactColor(CZR_XmlWriter& writer, std::string_view name, const CZR_Color& color);
CZR_Color ZR_ReadExactColor(const CZR_XmlElement& attribute);
void ZR_WritePivot(CZR_XmlWriter& writer, std::string_view name, const PivotPoint& pivot);
PivotPoint ZR_ReadPivot(const CZR_XmlElement& attribute);
// Gives what a codec writes as text, to be kept for later.
template <class Write>
std::string ZR_WriteToText(Write write) {
  CZR_XmlWriterMemory writer;
  writer.Open({.bWriteHeader = false});
  write(writer);
  return writer.GetText();
}
