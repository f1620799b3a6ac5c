// One change of an action: recorded while the edit goes on, written to the action's file when it is over, and read from
// there to be undone and redone.
//
// Items find pages and objects by number and id. Each holds two states: the one before was taken when it was recorded,
// the one after is taken from the document when it is written.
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

enum class UndoDirection { Undo, Redo };  // to the state before, or after

constexpr std::string_view ZR_NameOfState(UndoDirection direction) {  // in files
  return direction == UndoDirection::Undo ? "before" : "after";
}

class CZR_UndoActionItem_Vyrn {
 public:
  virtual ~CZR_UndoActionItem_Vyrn() = default;
  // An element "item" with its kind as attribute "t"; nothing when nothing has changed. It may be asked again.
  virtual void WriteXml(CZR_XmlWriter& writer, PageCodec& codec) = 0;
  // Takes the state that is wanted, and changes nothing yet. False: it is damaged.
  virtual bool ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) = 0;
  // Once, when all items of an action are read.
  virtual void Apply(CZR_VyrnDocument& document) = 0;
  // Pages and trees are put right before all that is found in them.
  virtual bool IsStructure() const { return false; }
  const StaleResults& GetStaleResults() const { return m_stale; }

 protected:
  StaleResults m_stale;  // Apply lists them
};

// Ids that follow each other. Objects are listed from the back, or as a selection of all has them, from the front.
struct IdRun {
  std::int64_t first = 0, end = 0;

  bool TakeNext(std::int64_t id) {  // false: it is no neighbour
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

// Ids of one page, most of which follow each other: 64 neighbours are one entry.
class IdSet {
 public:
  bool Add(std::int64_t id) {  // false: it is there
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

// Which objects an item holds already: the first state that was recorded is the one before.
class RecordedIds {
 public:
  bool Add(std::int64_t id) { return m_ids.Add(id); }  // false: it is there

  // Another item takes the object. If this one has it already, that is a state from the middle of the edit, which must
  // be overruled even where nothing has changed in the end.
  void OnTaken(std::int64_t id) {
    if (m_ids.Contains(id)) m_overruling.insert(id);
  }
  void OnTakenWhole(std::span<CZR_VyrnObject* const> objects);  // with all below them
  bool Overrules(std::int64_t id) const { return !m_overruling.empty() && m_overruling.contains(id); }

 private:
  IdSet m_ids;
  std::unordered_set<std::int64_t> m_overruling;
};

// Numbers are for ever: recovery may read the files of an older program.
enum class UndoItemKind : int {
  Pages = 1,      // that come, go and move, their names and colours
  WholePage = 3,  // with all that is on it
  Tree = 4,       // objects that come, go and move in a page's tree
  Objects = 7,    // whole
  Transforms = 8,
  Attributes = 9,
  // 11, 12, 13 and 15 are those of texts: see DocumentHooks.h
};

// An empty item for reading; null: there is no such kind.
std::unique_ptr<CZR_UndoActionItem_Vyrn> CZR_UndoActionItemFactory(int kind, CZR_VyrnDocument& document);

// Objects whose ids follow each other: the first one, "i", and how many, "n". False: damaged.
bool ZR_ReadIds(const CZR_XmlElement& element, std::int64_t& first, std::int64_t& count);

// Exact numbers in one attribute.
void ZR_WriteNumbers(CZR_XmlWriter& writer, std::string_view name, std::span<const double> numbers);
std::vector<double> ZR_ReadNumbers(const CZR_XmlElement& attribute);
// A matrix is as long as it must be: "1" for the identity, two numbers for a translation.
void ZR_WriteMatrix(CZR_XmlWriter& writer, std::string_view name, const CZR_Matrix& matrix);
bool ZR_ReadMatrix(const CZR_XmlElement& attribute, CZR_Matrix& matrix);
// Colours in files for users are rounded.
void ZR_WriteExactColor(CZR_XmlWriter& writer, std::string_view name, const CZR_Color& color);
CZR_Color ZR_ReadExactColor(const CZR_XmlElement& attribute);
void ZR_WritePivot(CZR_XmlWriter& writer, std::string_view name, const PivotPoint& pivot);
PivotPoint ZR_ReadPivot(const CZR_XmlElement& attribute);
// What a codec writes, as text, for later.
template <class Write>
std::string ZR_WriteToText(Write write) {
  CZR_XmlWriterMemory writer;
  writer.Open({.bWriteHeader = false});
  write(writer);
  return writer.GetText();
}
