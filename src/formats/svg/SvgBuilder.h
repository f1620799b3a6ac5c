// Makes objects from the tree of an SVG file. All transforms are applied to their nodes, which are in page units.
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

// Gives an attribute of the first element in a chain of links that has it.
std::string_view SvgInherit(std::span<const SvgNode* const> chain, std::string_view name);
void SvgEnterUnitBox(SvgSpace& space, const CZR_Matrix& fromUnitBox);

class SvgBuilder {
 public:
  using Objects = std::vector<ObjectPtr>;

  // Linked pictures are read only from `folder` and the folders in it; if it is empty, none is.
  SvgBuilder(const CZR_SvgParser& tree, CZR_VyrnObjectImporter& importer, CZR_Path folder, ImportFlags flags);

  struct Scale {            // how many make an inch
    double pixels = 72;     // of the whole drawing: the user's choice, if the file does not tell
    double userUnits = 96;  // of a length inside of it, as in x="5mm": 96 by the standard, whatever the user chooses
  };
  // Empty when it was cancelled or too large; the importer's report tells what was left out.
  Objects Build(Scale scale);
  // The box of registration marks, which are not among the objects.
  const std::optional<CZR_DoubleRect>& GetMarksBox() const { return m_marksBox; }
  // The part of the drawing that viewers show.
  const CZR_DoubleRect& GetFrame() const { return m_frame; }

 private:
  struct State : SvgSpace {  // what an element passes on to those inside
    SvgStyle style{};
    double opacity = 1;  // multiplied by that of all elements around
    bool hidden = false;
    bool clips = false;  // the element is part of a clip: only its outline matters
    Recoloring recoloring{};
  };

  // SvgBuilder.cpp
  bool Spend(long cost);  // false: it was cancelled, or is too much
  bool ReadStyle(const SvgNode& node, SvgStyle& style);
  template <class Run>
  void Inside(const SvgNode& node, Run run);  // does nothing if the element contains itself, or is nested too deeply
  // `use`: the element of that name which shows this one in its place; null: it is drawn where it stands.
  void Add(const SvgNode& node, State state, Objects& out, const SvgNode* use = nullptr);
  void AddSeen(const SvgNode& node, const State& state, Objects& out, const SvgNode* use);
  void AddContent(const SvgNode& node, State state, Objects& out, const SvgNode* use);
  void AddChildren(const SvgNode& node, const State& state, Objects& out);
  void LeaveOut(const SvgNode& node, TextId kind);
  void AddGroup(const SvgNode& node, const State& state, Objects members, Objects& out);
  void AddShape(const SvgNode& node, const State& state, Objects& out);
  void AddPainted(ObjectPtr shape, const State& state, Objects& out);
  // Changes the state's coordinates to those inside the element. Gives its area in the coordinates outside.
  CZR_DoubleRect EnterViewport(const SvgNode& node, const SvgNode* use, State& state) const;
  static bool KeepSeen(CZR_VyrnObject& shape, const State& state);
  void SetName(CZR_VyrnObject& shape, std::string_view name);
  DashPtr ShareDashes(std::span<const double> lengths, bool custom);
  static bool ShowsAny(const Objects& objects);
  ObjectPtr MakeGroup(std::string_view name, Objects members, const State& state);  // hidden if all members are

  // SvgPaint.cpp
  void SetFill(const ObjectPtr& shape, const State& state);
  void SetPlainFill(CZR_VyrnObject& shape, const State& state);
  void SetStroke(const ObjectPtr& shape, const State& state);
  static std::optional<double> GetLineWidth(const State& state);  // in user units; none: the line is not seen
  static void Recolor(CZR_VyrnObject& shape, Recoloring how);
  SvgColor GetStrokeColor(const ObjectPtr& shape, const State& state);
  std::vector<CZR_VyrnGradientStop> ReadStops(std::span<const SvgNode* const> chain);
  void SetGradient(const ObjectPtr& shape, const SvgNode& node, const State& state);
  // A gradient or pattern with those that it refers to, itself first.
  std::vector<const SvgNode*> FollowLinks(const SvgNode& first);
  ObjectPtr MakeFront(std::string_view name, const SvgNode& node, std::string_view ending, Objects shapes,
                      const State& state);
  void Clip(const SvgNode& clip, std::string_view name, const State& state, Objects& objects);
  // Clips the outlines of a clip by another clip.
  void ClipOutline(const SvgNode& clip, const State& state, Objects& objects);
  void Mask(const SvgNode& mask, std::string_view name, const State& state, Objects& objects);
  // The matrix from the unit square to the objects' box, in user units.
  CZR_Matrix FromUnitBox(std::span<const ObjectPtr> objects, const SvgSpace& user);
  State GetStateInside(const SvgNode& definition, const State& user);
  SvgStyle ReadOuterStyle(const SvgNode& node);  // with what it inherits from the elements around

  // SvgPattern.cpp
  struct Tile {
    Objects members{};
    State space{};           // the coordinates in which the tiles lie side by side
    CZR_DoubleRect box{};    // the box of the first tile, in these coordinates
    CZR_Matrix toContent{};  // from a tile's corner to the coordinates of what is drawn in it
    const SvgNode* content = nullptr;
    long cost = 0;
  };
  // None: the tile has no area.
  std::optional<Tile> MakeTile(const ObjectPtr& shape, const SvgNode& pattern, const State& user);
  Objects FillTile(const Tile& tile, Point shift);
  SvgColor GetMeanColor(const ObjectPtr& shape, const SvgNode& pattern, const State& user);
  void AddWithPattern(ObjectPtr shape, const State& user, Objects& out);
  void ClipToViewport(const CZR_DoubleRect& area, const State& outer, Objects& members);

  // SvgImage.cpp
  void AddImage(const SvgNode& node, const State& state, Objects& out);
  const CZR_VyrnObject* LoadImage(const SvgNode& node, Recoloring recoloring);  // null: the picture cannot be read

  static constexpr std::size_t kDeepest = 200;
  static constexpr long kElementCost = 16, kBytesPerCost = 16;  // the unit: the work for one node of an outline

  const CZR_SvgParser& m_tree;
  CZR_VyrnObjectImporter& m_importer;
  const CZR_Path m_folder;
  const ImportFlags m_flags;
  double m_userUnits = 96;             // per inch, for lengths inside of the drawing
  long m_budget;                       // the work that is still allowed; below 0 building stops
  std::vector<const SvgNode*> m_open;  // the elements around the present one, by which they were reached
  // By gradient: many shapes can share the same stops.
  std::map<const SvgNode*, std::vector<CZR_VyrnGradientStop>> m_stops;
  // What was left out: texts, linked pictures, other elements.
  std::unordered_set<const SvgNode*> m_texts, m_links, m_others;
  // How many filters, and how many texts and pictures that cannot be read, were met so far. Where a clip or a mask
  // gives nothing, they tell whether it is empty or only cannot be read.
  long m_filters = 0, m_unread = 0;
  std::optional<CZR_DoubleRect> m_marksBox;
  CZR_DoubleRect m_frame{};
  std::map<std::pair<std::vector<double>, bool>, DashPtr> m_dashes;
  // The decoded pictures; null: one that cannot be read.
  std::map<std::pair<const SvgNode*, Recoloring>, ObjectPtr> m_images;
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
