// The dash patterns that outlines can have: built-in ones, and the user's own. Equal patterns are kept once.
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
  void ResetDefaults();  // removes the user's own; objects keep theirs

  std::span<const DashPtr> GetPatterns() const { return m_patterns; }
  DashPtr GetAt(std::size_t index) const;  // null past the end
  std::optional<std::size_t> IndexOf(const DashPtr& pattern) const;
  DashPtr FindEqual(const CZR_VyrnStrokePattern& pattern) const;  // null: there is none
  DashPtr Add(const CZR_VyrnStrokePattern& pattern);
  // For a pattern from a file: gives the equal one that is here. If there is none, a custom pattern is added; for any
  // other it gives null, a solid line.
  DashPtr Share(const CZR_VyrnStrokePattern& pattern);
  // Puts a new pattern in place of a custom one. Objects that have the old one keep it.
  DashPtr Replace(const CZR_VyrnStrokePattern& old, const CZR_VyrnStrokePattern& pattern);

  // These use "custom_strokes.xml" in the folder. False: it could not be written; or it is missing, empty or damaged.
  WriteResult SaveCustom();
  bool LoadCustom();

 private:
  CZR_Path m_folder;
  std::vector<DashPtr> m_patterns;
  std::vector<CZR_VyrnStrokePattern> m_saved{};  // as in the file when it was last loaded or saved
};

// Draws a line with these dashes across the middle of the rectangle, in the current colour: for lists.
void ZR_DrawStrokePattern(CZR_DrawContext& context, const CZR_VyrnStrokePattern& pattern, const CZR_DoubleRect& rect);

CZR_VyrnStrokeManager& ZR_GetStrokeManager();  // the program's own, with the user's patterns
