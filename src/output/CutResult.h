// What a cutter follows of what lies on one film, or is cut in one go: only what is seen, each line once, as far as it
// reaches. Whoever cuts such lines, shows them or writes them asks here.
#pragma once

#include <map>
#include <unordered_set>

#include "output/LinesOnOthers.h"
#include "pathops/SeenShapes.h"

// Numbers for what is done with objects: those that are cut alike have the same.
class AlikeCuts {
 public:
  using NameTool = std::function<CZR_String(const CZR_VyrnObject&)>;
  explicit AlikeCuts(NameTool nameTool, bool byStrokes = false)
      : m_nameTool(std::move(nameTool)), m_byStrokes(byStrokes) {}
  std::size_t NumberOf(const CZR_VyrnObject& object);

 private:
  using Doing = std::tuple<CZR_String, CutDrawType, std::size_t, unsigned, bool>;

  NameTool m_nameTool;
  bool m_byStrokes;  // by which a laser knows its tool
  PresetNumbers m_presets{};
  std::map<Doing, std::size_t> m_numbers{};
};

struct CutFilm {
  std::vector<CZR_VyrnObject*> objects{}, others{};              // the second are cut from other films
  std::function<std::size_t(const CZR_VyrnObject&)> numberOf{};  // see AlikeCuts
  std::function<bool(const CZR_VyrnObject&)> isLetter{};
  std::optional<CZR_DoubleRect> reach{};  // units: all ends at its edge
  bool asSeen = true;                     // see CutPlan::asSeen
  double oneLine = kOneLine;              // units: lines that are nearer are one
  bool byStrokes = false;                 // nothing is hidden then, as a laser burns each line that there is
  bool canBeMoved = false;                // piece by piece, at the machine: each keeps all of its edge
};

class CutResult {
 public:
  explicit CutResult(const CutFilm& film);  // whose objects must outlive it
  CutResult(const CutResult&) = delete;
  CutResult& operator=(const CutResult&) = delete;

  const std::vector<CZR_VyrnObject*>& GetObjects() const { return m_objects; }
  const std::vector<CZR_VyrnObject*>& GetShapes() const { return m_shapes; }  // with the lines that they have in common
  bool HidesEdges() const { return m_hidesEdges; }
  bool LeavesOutLines() const { return m_leavesOutLines; }
  std::size_t CountStonesLeftOut() const { return m_stonesLeftOut; }
  bool Had(const CZR_VyrnObject* object) const { return m_had.contains(object); }  // others go out for it, or nothing
  bool HasMade(const CZR_VyrnObject* object) const { return m_made.contains(object); }
  // Closed outlines that others stand for: what they hold is inner.
  const std::vector<std::vector<Point>>& GetOpened() const { return m_opened; }

 private:
  void CutAsSeen(const CutFilm& film);
  bool Replace(std::unordered_map<const CZR_VyrnObject*, ObjectPtr> instead);  // true: some
  void Crop(const CZR_DoubleRect& reach);

  std::vector<CZR_VyrnObject*> m_objects, m_shapes{};
  bool m_hidesEdges = false, m_leavesOutLines = false;
  std::size_t m_stonesLeftOut = 0;
  std::unordered_set<const CZR_VyrnObject*> m_had{}, m_made{};
  std::vector<std::vector<Point>> m_opened{};
  std::vector<ObjectPtr> m_owned{};
};
