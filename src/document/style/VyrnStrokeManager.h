// The dash patterns that outlines can have: built-in ones, and those that the user made. Equal ones are shared.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "core/files/Path.h"
#include "core/files/WriteResult.h"
#include "document/objects/Attributes.h"
#include "document/style/VyrnStrokePattern.h"
#include "geometry/Point.h"

class CZR_DrawContext;

class CZR_VyrnStrokeManager {
 public:
  explicit CZR_VyrnStrokeManager(const CZR_Path& folder) : m_folder(folder) { ResetDefaults(); }
  void ResetDefaults();  // only the built-in ones; objects keep theirs

  std::span<const DashPtr> GetPatterns() const { return m_patterns; }
  DashPtr GetAt(std::size_t index) const;  // null past the end
  std::optional<std::size_t> IndexOf(const DashPtr& pattern) const;
  DashPtr FindEqual(const CZR_VyrnStrokePattern& pattern) const;  // null: there is none
  DashPtr Add(const CZR_VyrnStrokePattern& pattern);
  // For patterns from files: the equal one that is there. A custom one is added; another is nothing: a solid line.
  DashPtr Share(const CZR_VyrnStrokePattern& pattern);
  // In place of a custom one, which the objects that have it keep.
  DashPtr Replace(const CZR_VyrnStrokePattern& old, const CZR_VyrnStrokePattern& pattern);

  // "custom_strokes.xml" in the folder. False: it cannot be written; there is none, or it is empty or damaged.
  WriteResult SaveCustom();
  bool LoadCustom();

 private:
  CZR_Path m_folder;
  std::vector<DashPtr> m_patterns;
  std::vector<CZR_VyrnStrokePattern> m_saved{};  // those in the file, when it was last loaded or saved
};

// A line with these dashes across the middle of the rectangle, in the current colour: for lists.
void ZR_DrawStrokePattern(CZR_DrawContext& context, const CZR_VyrnStrokePattern& pattern, const CZR_DoubleRect& rect);

CZR_VyrnStrokeManager& ZR_GetStrokeManager();  // that of the program, with the user's patterns
