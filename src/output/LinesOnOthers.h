// Lines that lie on others, all of them or in part, and rhinestones that do, of objects that the cutter treats alike.
#pragma once

#include <functional>
#include <set>
#include <span>
#include <unordered_map>

#include "document/objects/Attributes.h"
#include "document/objects/ObjectPtr.h"

class CZR_VyrnPath;

using CutPaths = std::set<const CZR_VyrnPath*>;

struct LinesOnOthers {
  std::unordered_map<const CZR_VyrnObject*, ObjectPtr> instead{};  // null: other objects have all of the object's lines
  std::size_t stones = 0;  // the stones whose holes would run into others, and are left out
};
inline constexpr double kOneLine = 0.4;     // units, a tenth of a millimetre: no blade cuts two lines so near
enum class Sharing { Wholly, AlsoInPart };  // which lines lose what lies on others: only those that do wholly, or all
// Objects of one group are treated alike. Nearer than the distance, in units, two lines are one.
LinesOnOthers ZR_FindLinesOnOthers(std::span<const CZR_VyrnObject* const> objects,
                                   const std::function<std::size_t(const CZR_VyrnObject&)>& groupOf, double distance,
                                   Sharing sharing);

// The object without some of the paths that are cut; null: nothing is left.
ObjectPtr ZR_CutWithout(const CZR_VyrnObject& object, const CutPaths& paths);

// The line around a print is cut like any other.
constexpr CutDrawType ZR_GetPlainCut(CutDrawType type) {
  return type == CutDrawType::PrintCutCut ? CutDrawType::Cut : type;
}
