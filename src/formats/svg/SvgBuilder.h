// Walks the tree of an SVG file and makes its objects. All transforms go into the nodes, which lie in the page's units.
#pragma once

#include <map>
#include <unordered_set>

#include "document/objects/Attributes.h"
#include "draw/VyrnGradient.h"
#include "formats/base/VyrnObjectImporter.h"
#include "formats/svg/SvgPathData.h"
#include "formats/svg/SvgStyle.h"

namespace zrsvgparser {

inline constexpr std::string_view kOfBox = "objectBoundingBox", kOfUser = "userSpaceOnUse";

// The value of the first in a chain of links that has it.
std::string_view SvgInherit(std::span<const SvgNode* const> chain, std::string_view name);
void SvgEnterUnitBox(SvgSpace& space, const CZR_Matrix& fromUnitBox);

class SvgBuilder {
 public:
  using Objects = std::vector<ObjectPtr>;

  // Linked pictures are looked for in the folder and below it; with an empty one, nowhere.
  SvgBuilder(const CZR_SvgParser& tree, CZR_VyrnObjectImporter& importer, CZR_Path folder, ImportFlags flags);

  struct Scale {
    double pixels = 72, userUnits = 96;  // an inch: as the page takes them, and to the drawing's own lengths in units
  };
  Objects Build(Scale scale);  // none, too, when it is cancelled or too much; the importer's report says what was not
  const std::optional<CZR_DoubleRect>& GetMarksBox() const { return m_marksBox; }  // they are not among the objects
  const CZR_DoubleRect& GetFrame() const { return m_frame; }                       // what viewers show of the drawing

 private:
  struct State : SvgSpace {  // what an element hands down
    SvgStyle style{};
    double opacity = 1;  // of all above it, too
    bool hidden = false;
    bool clips = false;  // only its outline counts
    Recoloring recoloring{};
  };

  // SvgBuilder.cpp
  bool Spend(long cost);  // false: the walk is over
  bool ReadStyle(const SvgNode& node, SvgStyle& style);
  template <class Run>
  void Inside(const SvgNode& node, Run run);  // does nothing for an element within itself, or too deep
  void Add(const SvgNode& node, State state, Objects& out, const SvgNode* use = nullptr);
  void AddSeen(const SvgNode& node, const State& state, Objects& out, const SvgNode* use);
  void AddContent(const SvgNode& node, State state, Objects& out, const SvgNode* use);
  void AddChildren(const SvgNode& node, const State& state, Objects& out);
  void LeaveOut(const SvgNode& node, TextId kind);
  void AddGroup(const SvgNode& node, const State& state, Objects members, Objects& out);
  void AddShape(const SvgNode& node, const State& state, Objects& out);
  void AddPainted(ObjectPtr shape, const State& state, Objects& out);
  CZR_DoubleRect EnterViewport(const SvgNode& node, const SvgNode* use, State& state) const;  // in the units around it
  static bool KeepSeen(CZR_VyrnObject& shape, const State& state);
  void SetName(CZR_VyrnObject& shape, std::string_view name);
  DashPtr ShareDashes(std::span<const double> lengths, bool custom);
  static bool ShowsAny(const Objects& objects);
  ObjectPtr MakeGroup(std::string_view name, Objects members, const State& state);  // hidden, if all in it is

  // SvgPaint.cpp
  void SetFill(const ObjectPtr& shape, const State& state);
  void SetPlainFill(CZR_VyrnObject& shape, const State& state);
  void SetStroke(const ObjectPtr& shape, const State& state);
  static std::optional<double> GetLineWidth(const State& state);  // in units; none: no line is seen
  static void Recolor(CZR_VyrnObject& shape, Recoloring how);
  SvgColor GetStrokeColor(const ObjectPtr& shape, const State& state);
  std::vector<CZR_VyrnGradientStop> ReadStops(std::span<const SvgNode* const> chain);
  void SetGradient(const ObjectPtr& shape, const SvgNode& node, const State& state);
  std::vector<const SvgNode*> FollowLinks(const SvgNode& first);  // with itself; gradients, or patterns
  void Clip(const SvgNode& clip, std::string_view name, const State& state, Objects& objects);
  void ClipOutline(const SvgNode& clip, const State& state, Objects& objects);  // of another clip: what is left of it
  void Mask(const SvgNode& mask, std::string_view name, const State& state, Objects& objects);
  // From the square of side 1 to the objects' box in user units.
  CZR_Matrix FromUnitBox(std::span<const ObjectPtr> objects, const SvgSpace& user);
  State GetStateInside(const SvgNode& definition, const State& user);
  SvgStyle ReadOuterStyle(const SvgNode& node);  // its own, and all that it inherits

  // SvgPattern.cpp
  struct Tile {
    Objects members{};
    State space{};           // in which tiles lie side by side
    CZR_DoubleRect box{};    // there, of the first one
    CZR_Matrix toContent{};  // from a tile's corner
    const SvgNode* content = nullptr;
    long cost = 0;
  };
  std::optional<Tile> MakeTile(const ObjectPtr& shape, const SvgNode& pattern, const State& user);  // none: no area
  Objects FillTile(const Tile& tile, Point shift);
  SvgColor GetMeanColor(const ObjectPtr& shape, const SvgNode& pattern, const State& user);
  void AddWithPattern(ObjectPtr shape, const State& user, Objects& out);
  void ClipToViewport(const CZR_DoubleRect& area, const State& outer, Objects& members);

  // SvgImage.cpp
  void AddImage(const SvgNode& node, const State& state, Objects& out);
  const CZR_VyrnObject* LoadImage(const SvgNode& node, Recoloring recoloring);  // null: it cannot be read

  static constexpr std::size_t kDeepest = 200;
  static constexpr long kElementCost = 16, kBytesPerCost = 16;  // a node of an outline costs 1

  const CZR_SvgParser& m_tree;
  CZR_VyrnObjectImporter& m_importer;
  const CZR_Path m_folder;
  const ImportFlags m_flags;
  double m_userUnits = 96;  // an inch, but for the size of the whole
  long m_budget;
  std::vector<const SvgNode*> m_open;
  std::map<const SvgNode*, std::vector<CZR_VyrnGradientStop>> m_stops;  // of gradients: many shapes can have one
  std::unordered_set<const SvgNode*> m_texts, m_links, m_others;        // left out
  long m_filters = 0, m_unread = 0;                                     // met so far; the second: texts and pictures
  std::optional<CZR_DoubleRect> m_marksBox;
  CZR_DoubleRect m_frame{};
  std::map<std::pair<std::vector<double>, bool>, DashPtr> m_dashes;
  std::map<std::pair<const SvgNode*, Recoloring>, ObjectPtr> m_images;  // as decoded; null: it cannot be
};

template <class Run>
void SvgBuilder::Inside(const SvgNode& node, Run run) {
  if (std::ranges::find(m_open, &node) != m_open.end()) return;
  if (m_open.size() == kDeepest) {
    m_importer.m_report.problem = Text::kTooDeep;
    return;
  }
  m_open.push_back(&node);
  run();
  m_open.pop_back();
}

}  // namespace zrsvgparser
