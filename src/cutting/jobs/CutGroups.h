// The objects of a cut, by colour and by material: what the user ticks and orders (MoveToGap.h) before jobs are made.
// Weeding lines, and marks by which one film is laid on another, are in every group. The objects are not owned.
#pragma once

#include "core/color/Color.h"
#include "document/cut/CutPlan.h"
#include "document/objects/ObjectPtr.h"

class CZR_VyrnGradient;
class CZR_VyrnPatternFill;

using CutObjects = std::vector<CZR_VyrnObject*>;

bool ZR_IsForAllColors(const CZR_VyrnObject& object);  // those that are in every group

struct CUT_COLOR_GROUP {
  enum Kind { NoColor, Solid, Pattern, Gradient, Images };

  Kind kind = NoColor;
  CZR_Color color{};  // Solid; else black
  const CZR_VyrnGradient* gradient = nullptr;
  const CZR_VyrnPatternFill* pattern = nullptr;
  CZR_String look{};  // a gradient's name in plans; others have none
  // What plans call the group, by each of its colors. Alike patterns on several shapes are one group, with a name for
  // each shape; so were gradients in older plans.
  std::vector<CZR_String> names{};
  bool selected = true;
  // Only of shines and soft shadows (Shading.h): as films, they have a tick of their own, and begin without it. This is
  // the tick that does not count now.
  std::optional<bool> otherTick{};
  bool isPlaced = false;                  // the user has moved it to its place in the list
  std::map<PlanKey, CZR_String> tools{};  // this color's own tools: see PlannedColor
  CutObjects objects{};
};

class CUT_COLOR_GROUPS {
 public:
  std::vector<CUT_COLOR_GROUP> groups{};  // at first as ZR_PutAsLaid has them

  CUT_COLOR_GROUPS() = default;
  // The plan tells what the user has chosen for each colour before. areFilms: not all colours are on one sheet.
  CUT_COLOR_GROUPS(const CutObjects& objects, const CutPlan& plan, bool areFilms);
  void SetFilms(bool areFilms);  // whether each color has a sheet of its own; at first, all are on one
  // The colours for the plan, in place of those that it has. Without ticks, the plan's own ticks stay.
  std::vector<PlannedColor> Describe(const std::vector<PlannedColor>& plan, bool withTicks) const;
  void SelectAll();  // but for shines and soft shadows that would be films
  std::size_t GetSelectedCount() const;
  std::size_t GetUsualCount() const;                                 // of those that SelectAll ticks, or the user has
  CutObjects CollectSelectedObjects() const;                         // group by group
  bool IsSelected(const CZR_VyrnObject& object) const;               // an object in no group goes by its colour
  bool IsOf(std::size_t group, const CZR_VyrnObject& object) const;  // the object has the colour of that group

 private:
  void AddOrJoin(CUT_COLOR_GROUP color);
  bool IsUsual(const CUT_COLOR_GROUP& group) const { return !m_areFilms || !group.otherTick || group.selected; }

  bool m_byStroke = false, m_areFilms = false;
};

struct CUT_MATERIAL_PRESET_GROUP {
  struct Entry {
    CZR_VyrnObject* object;
    bool selected = true;
  };

  // The objects' preset; for those without one, the name and type of a custom entry.
  CZR_VyrnCutMaterialPreset preset{};
  long tool = 0;
  bool isImageGroup = false, selected = true, isPlaced = false;
  CZR_String lastTool{};  // the tool that last cut the group, where this computer lacks the preset
  std::vector<Entry> entries{};

  void SetSelected(bool all);  // also ticks the group's entries, or none of them
};

class CUT_MATERIAL_PRESET_GROUPS {
 public:
  std::vector<CUT_MATERIAL_PRESET_GROUP> groups{};  // at first by name, those that draw before the others

  CUT_MATERIAL_PRESET_GROUPS() = default;
  // An object for which the plan has another preset is in the group of that one.
  CUT_MATERIAL_PRESET_GROUPS(const CutObjects& objects, const CutPlan& plan);
  std::vector<PlannedLayer> Describe(const std::vector<PlannedLayer>& plan) const;  // as for colours
  // Moves all of a group, or one entry (which no window offers yet), to the group of that preset, and gives the place
  // of that group. The objects keep their own presets.
  std::size_t Refile(std::size_t group, std::optional<std::size_t> entry, const CZR_VyrnCutMaterialPreset& preset);

 private:
  CUT_MATERIAL_PRESET_GROUP& NeedGroup(const CZR_VyrnCutMaterialPreset& preset, long tool, bool isImageGroup = false);
};
