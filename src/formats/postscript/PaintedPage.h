// Makes objects of what a PostScript or PDF page paints. All is in points, and y grows upward.
#pragma once

#include <deque>
#include <variant>

#include "core/files/Path.h"
#include "document/objects/VyrnObject.h"

class CZR_Image;

// A plain value, for graphics states. What follows a closed sub-path begins at its start; without any, it is dropped.
class PaintedPath {
 public:
  enum class Step { Move, Line, Control, Curve, Close };  // a curve's end follows its two controls
  struct Node {
    Point at;
    Step step;
  };

  void MoveTo(Point to);
  void LineTo(Point to);
  void CurveTo(Point control1, Point control2, Point to);
  void Close();
  void AddRect(const CZR_DoubleRect& rect, const CZR_Matrix& matrix);
  void Append(const PaintedPath& other);
  void Clear() { m_nodes.clear(); }

  std::span<const Node> GetNodes() const { return m_nodes; }
  bool IsEmpty() const { return m_nodes.empty(); }
  Point GetCurrentPoint() const { return m_current; }  // it outlasts Clear

 private:
  bool Continue(Point to);

  std::vector<Node> m_nodes;
  Point m_start, m_current;
};

struct Paint {
  CZR_Color color{};
  std::shared_ptr<const CZR_VyrnGradient> gradient{};  // fills in its place
};

class PaintedPage {
  struct Group;

 public:
  using Place = Group*;  // inside a clip; null: the page

  // What is filled is closed. Sub-paths without a segment are dropped.
  void Add(Place in, const PaintedPath& path, const Paint* fill, const CZR_Color* stroke);
  void AddImage(Place in, const CZR_Image& image, const CZR_Matrix& fromPixels);
  void FillClip(Place in, const Paint& fill);  // its box; nothing outside of any
  // It becomes a group once something is painted in it. A frame is a rectangle that does so only if it hides something.
  Place Clip(Place in, const PaintedPath& path, bool isFrame = false);
  // Once. One group in the page's units, its corner at the origin, named after the file. Null: nothing was painted.
  ObjectPtr Finish(const CZR_Path& file);

  long GetLeftOut() const { return m_leftOut; }     // what lay miles away, or too deep
  std::size_t GetBytes() const { return m_bytes; }  // roughly, of all that it holds

 private:
  struct Group {
    Group* parent = nullptr;
    int depth = 0;
    bool isFrame = false;
    ObjectPtr mask{};
    std::vector<std::variant<ObjectPtr, Group*>> members{};
  };

  ObjectPtr MakeShape(const PaintedPath& path, PathEnd openEnds);
  void Put(Place in, std::variant<ObjectPtr, Group*> member);
  static void Collect(Group& group, std::vector<ObjectPtr>& objects);

  Group m_page;
  std::deque<Group> m_clips;
  long m_leftOut = 0;
  std::size_t m_bytes = 0;
};
