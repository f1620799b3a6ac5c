// Cuts a drawing only around its outside, as a silhouette needs it: what overlaps or touches is one piece. Openings
// stay, through which one sees what lies behind, but none that a line of the drawing covers.
#pragma once

#include <functional>
#include <unordered_map>

#include "pathops/Inputs.h"

class Outside {
 public:
  using Group = std::function<std::size_t(const CZR_VyrnObject&)>;
  using Drawing = std::function<const void*(const CZR_VyrnObject&)>;
  // What is cut in place of an object; null: nothing.
  using Instead = std::unordered_map<const CZR_VyrnObject*, ObjectPtr>;

  // Only objects of one group are joined. `drawingOf` gives the drawing from a file that an object is a part of; null:
  // the user has drawn it.
  Outside(Group groupOf, Drawing drawingOf) : m_groupOf(std::move(groupOf)), m_drawingOf(std::move(drawingOf)) {}

  bool HasInside(ObjectSpan objects) const;  // whether the next two would change anything, told quickly
  // Makes one piece of shapes that overlap or touch. But what lies wholly in another shape is cut out of it if it is:
  // - something that the user has put on a drawing from a file, such as a hole for a thread, or a name
  // - a drawing on a shape of the user's, such as a window in a card
  // - of the color of the user's shape that it lies on
  Instead Join(ObjectSpan objects) const;
  Instead EndLines(ObjectSpan objects) const;  // where lines of drawings lie on the pieces of these

 private:
  Group m_groupOf;
  Drawing m_drawingOf;
};
