// Makes objects of what a PostScript or PDF page paints. Callers give points, and y grows upward.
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

// A path as a program builds it. A line after a closed sub-path begins where that one began; a line without any
// starting point is dropped.
class PaintedPath {
 public:
  enum class Step { Move, Line, Control, Curve, Close };  // a curve is two nodes Control and one Curve, its end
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
  bool IsInClip() const { return m_isInClip; }         // the path was begun by asking for the clip's outline
  Point GetCurrentPoint() const { return m_current; }  // kept by Clear

 private:
  bool Continue(Point to);

  std::vector<Node> m_nodes;
  Point m_start, m_current;
  bool m_isInClip = false;
};

// The look of an area or of a line.
struct Paint {
  CZR_Color color{};
  std::shared_ptr<const CZR_VyrnGradient> gradient{};  // in place of the colour
  double alpha = 1;
  Compositing blendMode{};
  bool isNonZero = false;  // the rule for areas; false: even-odd
  double width = 1;        // in page units, as the dashes are
  DashPtr dashes{};
  int cap = 0, join = 0;  // PostScript, PDF and StrokeCap have the same numbers
  double miter = 10;
  std::string_view ink{};  // a spot colour's name
};

// A line's look as a program sets it. Lengths are in the program's units.
struct LineStyle {
  double width = 1;
  std::vector<double> dashes{};
  int cap = 0, join = 0;
  double miter = 10;
};

// Which of a pattern's tiles reach into an area, along one axis.
struct TileRange {
  TileRange(double areaFrom, double areaTo, double cellFrom, double cellTo, double tileStep)
      : step(std::abs(tileStep)),
        first(std::floor((areaFrom - cellTo) / step) + 1),
        count(std::ceil((areaTo - cellFrom) / step) - first) {}
  double GetOffset(int tile) const { return (first + tile) * step; }

  double step, first, count;
};
CZR_DoubleRect ZR_GetBox(const PaintedPath& path, const CZR_Matrix& matrix);  // includes the control points
inline constexpr double kMostTiles = 10'000;                                  // in one fill

inline int ReadStyle(double number) { return number == 1 || number == 2 ? int(number) : 0; }  // for caps and joins

class PaintedPage {
  struct Group;

 public:
  using Place = Group*;  // the clip or mask in which something is painted; null: the page itself

  // With Pdf clips are named and numbered, and one around the whole page is dropped.
  enum class Dialect { PostScript, Pdf };
  enum class ClipKind {
    Cut,    // its outline is cut as any other one
    Uncut,  // its outline is not cut: a shape or clip with the same one is
    Frame,  // a rectangle that is not cut, and is dropped unless it hides something
  };
  struct Masked {
    Place masked = nullptr, content = nullptr;  // `masked` is seen where `content` is white; null: nested too deeply
  };

  explicit PaintedPage(Dialect dialect = Dialect::PostScript) : m_dialect(dialect) {}

  // Tells the page's size, in points. If it is A4, Letter or the like, a white rectangle that fills it is left out:
  // office programs paint that first.
  void SetSheet(const CZR_DoubleRect& sheet);
  bool HasLeftOutSheet() const { return m_hasLeftOutSheet; }

  // Adds a shape; a null `fill` or `stroke` is not painted. An area is closed, and sub-paths without a segment are
  // dropped. The shape is named after its ink or layer. With the ink "CutContour", by which print shops cut, it is cut,
  // and the rest of the page is only printed.
  void Add(Place in, const PaintedPath& path, const Paint* fill, const Paint* stroke);
  void AddImage(Place in, const CZR_Image& image, const CZR_Matrix& fromPixels);
  void AddImage(Place in, std::shared_ptr<const Picture> picture, const CZR_Matrix& fromPixels, double alpha);
  // Fills the box that all clips around have in common; without a clip nothing.
  void FillClip(Place in, const Paint& fill);
  std::optional<CZR_DoubleRect> GetClipBox(Place in) const;  // that box, in points
  void SetLine(Paint& paint, const LineStyle& style, const CZR_Matrix& toPage);
  PaintedPath GetStrokeArea(const PaintedPath& path, const Paint& stroke);  // the outline of a line, without its dashes
  // A clip or a mask in which nothing is painted leaves no group. A mask without content hides nothing.
  Place Clip(Place in, const PaintedPath& path, ClipKind kind, bool isEvenOdd = false);
  Masked Mask(Place in);
  Place LeaveMask(Place in, Place masked);  // gives the same clips without that mask
  // The layer of what follows, by which it is named.
  void SetLayer(std::string name) { m_layer = std::move(name); }
  const std::string& GetLayer() const { return m_layer; }
  // Whether printers' marks follow, which are not cut.
  void SetMarks(bool areMarks) { m_areMarks = areMarks; }
  bool AreMarks() const { return m_areMarks; }
  static bool IsPaintedIn(Place place) { return !place->members.empty(); }
  // Call it once. It gives one group, named after the file, with its corner at the origin, in page units. Null: nothing
  // was painted. What lies outside of the frame (points) is hidden, unless everything does.
  ObjectPtr Finish(const CZR_Path& file, const std::optional<CZR_DoubleRect>& frame = {});

  long GetLeftOut() const { return m_leftOut; }     // how many things were too far away, or nested too deeply
  std::size_t GetBytes() const { return m_bytes; }  // an estimate of its memory
  // How many things lay outside of the frame, and were dropped.
  long GetBesideFrame() const { return m_besideFrame; }

 private:
  struct Group {
    Group* parent = nullptr;
    int depth = 0;
    ClipKind kind = ClipKind::Uncut;
    ObjectPtr outline{};       // only a clip has one
    Group* content = nullptr;  // only a mask has one
    bool isContent = false;    // it is the content of a mask, and no member of another group
    bool isEvenOdd = false;
    bool hidesAll = false;  // the outline of a clip is only a point or a line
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
  std::optional<CZR_DoubleRect> m_sheet;  // in page units
  bool m_hasLeftOutSheet = false;
  long m_leftOut = 0, m_besideFrame = 0, m_nClipCount = 0, m_nMaskCount = 0;
  std::size_t m_bytes = 0;
  std::string m_layer;
  bool m_areMarks = false, m_hasContour = false;
  std::map<std::array<double, 10>, DashPtr> m_dashes;
};
