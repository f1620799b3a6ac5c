// Makes objects of what a PostScript or PDF page paints. All is in points, and y grows upward.
#pragma once

#include <deque>
#include <map>
#include <variant>

#include "core/color/Color.h"
#include "core/files/Path.h"
#include "document/objects/Attributes.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/VyrnPathList.h"

class CZR_Image;
class Picture;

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
  void Clear(bool toClip = false) {
    m_nodes.clear();
    m_isInClip = toClip;
  }

  std::span<const Node> GetNodes() const { return m_nodes; }
  bool IsEmpty() const { return m_nodes.empty(); }
  bool IsInClip() const { return m_isInClip; }         // the outline of all that is not clipped comes before it
  Point GetCurrentPoint() const { return m_current; }  // it outlasts Clear

 private:
  bool Continue(Point to);

  std::vector<Node> m_nodes;
  Point m_start, m_current;
  bool m_isInClip = false;
};

// Of an area, or of a line.
struct Paint {
  CZR_Color color{};
  std::shared_ptr<const CZR_VyrnGradient> gradient{};  // fills in its place
  double alpha = 1;
  Compositing blendMode{};
  bool isNonZero = false;  // or even-odd
  double width = 1;        // the page's units, and so are the dashes
  DashPtr dashes{};
  int cap = 0, join = 0;  // numbered alike everywhere
  double miter = 10;
  std::string_view ink{};  // a spot colour's name
};

// As a program sets it: its lengths are in the units of its matrix.
struct LineStyle {
  double width = 1;
  std::vector<double> dashes{};
  int cap = 0, join = 0;
  double miter = 10;
};

// The numbers of a pattern's cells that reach into an area, along one axis.
struct TileRange {
  TileRange(double areaFrom, double areaTo, double cellFrom, double cellTo, double tileStep)
      : step(std::abs(tileStep)),
        first(std::floor((areaFrom - cellTo) / step) + 1),
        count(std::ceil((areaTo - cellFrom) / step) - first) {}
  double GetOffset(int tile) const { return (first + tile) * step; }

  double step, first, count;
};
CZR_DoubleRect ZR_GetBox(const PaintedPath& path, const CZR_Matrix& matrix);  // with all control points
inline constexpr double kMostTiles = 10'000;                                  // of one fill

inline int ReadStyle(double number) { return number == 1 || number == 2 ? int(number) : 0; }  // a cap, or a join

class PaintedPage {
  struct Group;

 public:
  using Place = Group*;  // inside a clip or a mask; null: the page

  enum class Dialect { PostScript, Pdf };  // the second names and numbers its clips, and drops those around all
  enum class ClipKind {
    Cut,  // its outline is, like any other
    Uncut,
    Frame,  // an uncut rectangle, which is dropped unless it hides something
  };
  struct Masked {
    Place masked = nullptr, content = nullptr;  // what is white in the second shows the first; null: too deep
  };

  explicit PaintedPage(Dialect dialect = Dialect::PostScript) : m_dialect(dialect) {}

  // In points. If it is of a paper size, white that fills it is left out: programs for letters paint it first.
  void SetSheet(const CZR_DoubleRect& sheet);
  bool HasLeftOutSheet() const { return m_hasLeftOutSheet; }

  // What is only filled is closed. Sub-paths without a segment are dropped. An ink or a layer gives the shape its name,
  // and the ink that print shops cut by makes it a line to cut, and all the rest of the page print.
  void Add(Place in, const PaintedPath& path, const Paint* fill, const Paint* stroke);
  void AddImage(Place in, const CZR_Image& image, const CZR_Matrix& fromPixels);
  void AddImage(Place in, std::shared_ptr<const Picture> picture, const CZR_Matrix& fromPixels, double alpha);
  void FillClip(Place in, const Paint& fill);                // the box in which its clips meet; nothing outside of any
  std::optional<CZR_DoubleRect> GetClipBox(Place in) const;  // the clip's box, in points
  void SetLine(Paint& paint, const LineStyle& style, const CZR_Matrix& toPage);
  PaintedPath GetStrokeArea(const PaintedPath& path, const Paint& stroke);  // as if it had no dashes
  // These become groups once something is painted in them. A mask without content hides nothing.
  Place Clip(Place in, const PaintedPath& path, ClipKind kind, bool isEvenOdd = false);
  Masked Mask(Place in);
  Place LeaveMask(Place in, Place masked);  // the same clips, without that mask around them
  std::string SetLayer(std::string name) { return std::exchange(m_layer, std::move(name)); }  // gives the one before
  bool SetMarks(bool areMarks) { return std::exchange(m_areMarks, areMarks); }  // a printer's; gives the one before
  static bool IsPaintedIn(Place place) { return !place->members.empty(); }
  // Once. One group in the page's units, its corner at the origin, named after the file. Null: nothing was painted.
  // A frame, in points, hides what lies outside; unless that is all there is.
  ObjectPtr Finish(const CZR_Path& file, const std::optional<CZR_DoubleRect>& frame = {});

  long GetLeftOut() const { return m_leftOut; }     // what lay miles away, or too deep
  std::size_t GetBytes() const { return m_bytes; }  // roughly, of all that it holds

 private:
  struct Group {
    Group* parent = nullptr;
    int depth = 0;
    ClipKind kind = ClipKind::Uncut;
    ObjectPtr outline{};       // of a clip
    Group* content = nullptr;  // of a mask
    bool isContent = false;    // it is no member of any
    bool isEvenOdd = false;
    bool hidesAll = false;  // its outline is a point or a line
    std::vector<std::variant<ObjectPtr, Group*>> members{};
  };

  ObjectPtr MakeShape(const PaintedPath& path, PathEnd openEnds);
  bool IsSheet(Place in, const CZR_VyrnObject& shape, const Paint& fill) const;
  void SetPurpose(CZR_VyrnObject& shape, std::string_view ink);
  void PutPainted(Place in, ObjectPtr shape, const Paint* fill, const Paint* stroke);
  void Put(Place in, std::variant<ObjectPtr, Group*> member);
  void Collect(Group& group, std::vector<ObjectPtr>& objects);
  void AddClipped(Group& clip, std::vector<ObjectPtr> members, long number, std::vector<ObjectPtr>& objects);
  void AddFrame(const CZR_DoubleRect& points, std::vector<ObjectPtr>& objects);
  void Trim(ObjectPtr& outline, std::span<const ObjectPtr> members);
  ObjectPtr MakeClipped(Group& clip, std::vector<ObjectPtr> members, long number) const;

  Dialect m_dialect;
  Group m_page;
  std::deque<Group> m_clips;
  std::optional<CZR_DoubleRect> m_sheet;  // the page's units
  bool m_hasLeftOutSheet = false;
  long m_leftOut = 0, m_nClipCount = 0, m_nMaskCount = 0;
  std::size_t m_bytes = 0;
  std::string m_layer;
  bool m_areMarks = false, m_hasContour = false;
  std::map<std::array<double, 10>, DashPtr> m_dashes;
};
