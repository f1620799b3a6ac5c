#include "formats/svg/SvgBuilder.h"

#include <charconv>
#include <cmath>

#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/style/VyrnStrokePattern.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "geometry/Seams.h"

namespace zrsvgparser {

namespace {

// The work that a file may cause, in nodes of outlines: enough to repeat much of it, but never for more than a few
// gigabytes.
constexpr long kLeastBudget = 4'000'000, kMostBudget = 20'000'000;

constexpr std::string_view kMarksGroup = "VYRN.REGMARKS", kMarksSuffix = ".REGMARKS", kPerforated = ".PERF";

// If a shape's name holds several of these, the first one in the table decides.
struct NameSuffix {
  std::string_view text;
  CutDrawType cutDrawType;
  bool dashed;
};
constexpr NameSuffix kSuffixes[] = {{".SCORE", CutDrawType::Cut, true},
                                    {".DRAW", CutDrawType::Draw, false},
                                    {".P2CP", CutDrawType::PrintCutPrint, false},
                                    {".P2CC", CutDrawType::PrintCutCut, false},
                                    {kPerforated, CutDrawType::Cut, true}};

using Dashes = std::array<double, 2>;
constexpr Dashes kPlainDashes{4, 4};  // the dashes of a built-in pattern

// Reads the lengths of a dash and a gap in points, as in ".6.3".
Dashes ReadPerforation(std::string_view text) {
  Dashes dashes;
  for (double& length : dashes) {
    if (!text.starts_with('.')) return kPlainDashes;
    unsigned points = 0;
    text = {std::from_chars(text.begin() + 1, text.end(), points).ptr, text.end()};
    if (points == 0) return kPlainDashes;
    length = std::round(points * kUnitsPerInch / 72);
  }
  return dashes;
}

// Whether a branch of a switch element can be shown: it is in English or in any language, and needs no extension.
bool IsOffered(const SvgNode& branch) {
  const std::string_view languages = branch.Get("systemLanguage");
  const bool isSpoken = languages.empty() || languages.find("en") != languages.npos;
  return SvgIsDrawn(branch.kind) && isSpoken && branch.Get("requiredExtensions").empty();
}

// The size of the outermost element. A side that is missing follows from the view box.
Point ReadDocumentSize(const SvgNode& root, const std::optional<CZR_DoubleRect>& box, const Viewport& viewport) {
  const auto read = [&root](std::string_view name) {
    const std::optional<SvgLength> length = Scanner(root.Get(name)).Length();
    return length && !length->IsPercent() && length->value > 0 ? *length : SvgLength{};
  };
  SvgLength width = read("width"), height = read("height");
  // Some files name the unit only once.
  if (box && width.unit == "mm" && height.unit.empty()) height.unit = width.unit;
  const Point size{width.Resolve(viewport, Axis::X), height.Resolve(viewport, Axis::Y)};
  if (size.x > 0 && size.y > 0) return size;
  if (!box) return {size.x > 0 ? size.x : viewport.size.x, size.y > 0 ? size.y : viewport.size.y};
  const double scale = size.x > 0 ? size.x / box->Width() : size.y > 0 ? size.y / box->Height() : 1;
  return Point{box->Width(), box->Height()} * scale;
}

// What two filters make of a colour, one after the other: a negative of a negative is the colour itself.
Recoloring Join(Recoloring outer, Recoloring inner) {
  if (inner == Recoloring::None || outer == Recoloring::White) return outer;
  return outer == inner ? Recoloring::None : inner;
}

bool IsDot(const CZR_VyrnPath& path) {
  const CZR_DoubleRect& box = path.GetNodeBounds();
  return box.Width() == 0 && box.Height() == 0;
}

template <class Test>
void RemovePaths(CZR_VyrnPathList& outline, Test test) {
  std::vector<CZR_VyrnPath*> removed;
  for (const auto& path : outline.GetPaths()) {
    if (test(*path)) removed.push_back(path.get());
  }
  if (!removed.empty()) outline.RemovePaths(removed);
}

// A line without length shows as a dot where its ends are round or square. Most code that draws lines needs a length,
// so each dot gets a tiny one.
void GiveDotsLength(CZR_VyrnPathList& outline, const CZR_Matrix& toPage) {
  constexpr double kLength = 0.04;  // units: too short to be seen or cut
  const Point along = toPage.TransformVector({1, 0});
  const double scale = std::hypot(along.x, along.y);
  if (!(scale > 0)) return;
  for (const auto& path : outline.GetPaths()) {
    if (!IsDot(*path)) continue;
    const Point at = path->GetFirstPoint()->position, half = along * (kLength / 2 / scale);
    path->DeletePoints();
    path->SetClosed(false);
    path->AddPoint(at - half);
    path->AddPoint(at + half);
    path->RecomputeBounds();
  }
  outline.RecomputeBounds();
}

}  // namespace

SvgBuilder::SvgBuilder(const CZR_SvgParser& tree, CZR_VyrnObjectImporter& importer, CZR_Path folder, ImportFlags flags)
    : m_tree(tree),
      m_importer(importer),
      m_folder(std::move(folder)),
      m_flags(flags),
      m_budget(std::min(kLeastBudget + long(tree.GetTextSize()), kMostBudget)) {}

SvgBuilder::Objects SvgBuilder::Build(Scale scale) {
  State state;
  state.matrix = CZR_Matrix::Scaling(kUnitsPerInch / scale.pixels, kUnitsPerInch / scale.pixels);
  state.viewport.dpi = scale.pixels;
  m_userUnits = scale.userUnits;
  Objects objects;
  if (m_tree.GetRoot()) Add(*m_tree.GetRoot(), state, objects);
  if (m_budget < 0) {
    m_importer.m_report.problem = Text::kTooComplex;
    return {};
  }
  m_importer.m_report.texts = std::ssize(m_texts);
  m_importer.m_report.pictures = std::ssize(m_links);
  m_importer.m_report.others = std::ssize(m_others);
  return objects;
}

bool SvgBuilder::Spend(long cost) {
  m_budget = m_importer.IsCancelled() ? -1 : m_budget - cost;
  return m_budget >= 0;
}

bool SvgBuilder::ReadStyle(const SvgNode& node, SvgStyle& style) {
  const long before = m_budget * kBytesPerCost;
  long allowed = before;
  style = SvgReadStyle(node, style, m_tree, allowed);
  return Spend(kElementCost + (before - allowed) / kBytesPerCost);
}

bool SvgBuilder::ShowsAny(const Objects& objects) {
  return std::ranges::any_of(objects, [](const ObjectPtr& object) { return object->IsVisible(); });
}

ObjectPtr SvgBuilder::MakeGroup(std::string_view name, Objects members, const State& state) {
  Spend(std::ssize(name) / kBytesPerCost);
  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  group->SetOwn(Attributes::Name, CZR_String(name));
  group->SetOwn(Attributes::Visible, !state.hidden || ShowsAny(members));
  std::vector<PlacedChild> placed;  // AddChildren would visit all descendants, again at each level
  for (ObjectPtr& member : members) placed.push_back({placed.size(), std::move(member)});
  group->PutBackChildren(std::move(placed));
  return group;
}

void SvgBuilder::Add(const SvgNode& node, State state, Objects& out, const SvgNode* use) {
  const bool isDrawn = SvgIsDrawn(node.kind) || (node.kind == Element::Symbol && use);
  if (!Spend(1) || !isDrawn || !ReadStyle(node, state.style)) return;
  const SvgStyle::Own& own = state.style.own;
  state.hidden = !own.visible.value_or(!state.hidden);
  // What is hidden by itself is no part of the drawing. A hidden group is imported as one, since it may be a layer that
  // the user wants to show again, and some of its members may be visible.
  if (!own.displayed || (own.visible == false && !SvgHoldsOthers(node.kind))) return;
  if (own.blends) return LeaveOut(node, Text::kBlending);
  state.opacity *= own.opacity;
  state.recoloring = Join(state.recoloring, own.recoloring);
  if (own.hasFilter) {
    LeaveOut(node, Text::kEffects);
    ++m_filters;
  }
  if (!own.transform.empty()) state.Enter(SvgParseTransform(own.transform));
  if (node.kind == Element::Use) {
    const Point at = state.ReadPoint(node, "x", "y");
    state.Enter(CZR_Matrix::Translation(at.x, at.y));
  }
  Inside(node, [&] { AddSeen(node, state, out, use); });
}

// Adds the part of an element that its clip and its mask show.
void SvgBuilder::AddSeen(const SvgNode& node, const State& state, Objects& out, const SvgNode* use) {
  const SvgStyle::Own& own = state.style.own;
  if (!own.clip && (!own.mask || state.clips)) return AddContent(node, state, out, use);
  Objects objects;
  AddContent(node, state, objects, use);
  if (state.clips) {
    ClipOutline(*own.clip, state, objects);
  } else {
    State user = state;
    // The outermost element has no viewport around it.
    if (&node == m_tree.GetRoot()) EnterViewport(node, nullptr, user);
    if (own.clip) Clip(*own.clip, node.Get("id"), user, objects);
    if (own.mask) Mask(*own.mask, node.Get("id"), user, objects);
  }
  std::ranges::move(objects, std::back_inserter(out));
}

// Links and switches make no group. A switch shows only the first child that is offered. `use`: the element that shows
// `node` in another place, if any.
void SvgBuilder::AddContent(const SvgNode& node, State state, Objects& out, const SvgNode* use) {
  Objects members;
  switch (node.kind) {
    case Element::Svg:
    case Element::Symbol: {
      const State outer = state;
      const CZR_DoubleRect area = EnterViewport(node, use, state);
      if (&node == m_tree.GetRoot()) {
        m_frame = ZR_MapBox(outer.matrix, area);
        return AddChildren(node, state, out);
      }
      AddChildren(node, state, members);
      if (!state.style.own.showsAll) ClipToViewport(area, outer, members);
      return AddGroup(node, state, std::move(members), out);
    }
    case Element::Group:
      AddChildren(node, state, members);
      return AddGroup(node, state, std::move(members), out);
    case Element::Use:
      if (const SvgNode* target = m_tree.FindLinked(node.GetLink())) Add(*target, state, members, &node);
      return AddGroup(node, state, std::move(members), out);
    case Element::Link:
      return AddChildren(node, state, out);
    case Element::Switch:
      for (const SvgNode* child = node.firstChild; child && Spend(1 + std::ssize(child->attributes));
           child = child->next) {
        if (IsOffered(*child)) return Add(*child, state, out);
      }
      return;
    case Element::Text:
      ++m_unread;
      m_texts.insert(&node);
      return;
    case Element::Image:
      return AddImage(node, state, out);
    default:
      return AddShape(node, state, out);
  }
}

void SvgBuilder::AddChildren(const SvgNode& node, const State& state, Objects& out) {
  for (const SvgNode* child = node.firstChild; child && m_budget >= 0; child = child->next) Add(*child, state, out);
}

CZR_DoubleRect SvgBuilder::EnterViewport(const SvgNode& node, const SvgNode* use, State& state) const {
  const std::optional<CZR_DoubleRect> box = SvgParseViewBox(node.Get("viewBox"));
  // A size that the "use" element states counts more than the element's own.
  const auto side = [&](std::string_view name, Axis axis, double whole) {
    const double own = state.Read(node, name, axis).value_or(whole);
    return use ? state.Read(*use, name, axis).value_or(own) : own;
  };
  const Point at = state.ReadPoint(node, "x", "y"), outer = state.viewport.size;
  const Point size = &node == m_tree.GetRoot()
                         ? ReadDocumentSize(node, box, state.viewport)
                         : Point{side("width", Axis::X, outer.x), side("height", Axis::Y, outer.y)};
  const CZR_DoubleRect area{at.x, at.y, at.x + size.x, at.y + size.y};
  state.Enter(box ? SvgFitViewBox(*box, area, node.Get("preserveAspectRatio")) : CZR_Matrix::Translation(at.x, at.y));
  state.viewport = {box ? Point{box->Width(), box->Height()} : size, m_userUnits};
  return area;
}

void SvgBuilder::LeaveOut(const SvgNode& node, TextId kind) {
  m_others.insert(&node);
  m_importer.m_report.kinds.insert(kind);
}

void SvgBuilder::AddGroup(const SvgNode& node, const State& state, Objects members, Objects& out) {
  if (members.empty() && !HasAny(m_flags, ImportFlags::KeepEmptyGroups)) return;
  std::string_view name = node.kind == Element::Use ? "" : node.Get("data-name");
  if (name.empty() && node.Get("inkscape:groupmode") == "layer") name = node.Get("inkscape:label");
  if (name.empty()) name = node.Get("id");
  ObjectPtr group = MakeGroup(name, std::move(members), state);
  if (name != kMarksGroup) return out.push_back(std::move(group));
  if (!group->IsEmpty()) m_marksBox = group->GetBounds();
}

void SvgBuilder::AddShape(const SvgNode& node, const State& state, Objects& out) {
  ObjectPtr shape = std::make_unique<CZR_VyrnObjectShape>();
  CZR_VyrnPathList& outline = shape->GetPathList();
  const bool isWithinReach = SvgReadOutline(node, state, std::size_t(m_budget), outline);
  const bool lacksMarkers = state.style.hasMarkers && SvgMayHaveMarkers(node.kind);
  if (!isWithinReach) m_others.insert(&node);
  if (lacksMarkers) LeaveOut(node, Text::kArrowHeads);
  if (!Spend(long(outline.GetPointCount())) || !isWithinReach || !outline.HasDrawablePath()) return;
  shape->SetOwn(Attributes::Visible, !state.hidden);
  SetName(*shape, node.Get("id"));
  if (shape->GetOwn(Attributes::Name).Contains(kMarksSuffix)) {
    m_marksBox = shape->GetBounds();
    return;
  }
  if (!KeepSeen(*shape, state)) return;
  if (!state.clips) return AddPainted(std::move(shape), state, out);
  SetFill(shape, state);  // for the rule by which its outline is filled
  shape->SetOwn(Attributes::StrokeType, StrokeType::None);
  out.push_back(std::move(shape));
}

// Adds the shape with its colours. Here a dashed line can have no fill, and a fill never covers its own line. Where the
// drawing has such, the fill becomes a shape of its own, behind the line or in front of it.
void SvgBuilder::AddPainted(ObjectPtr shape, const State& state, Objects& out) {
  SetFill(shape, state);
  if (GetLineWidth(state) && !SvgHasArea(shape->GetPathList())) shape->SetOwn(Attributes::FillType, FillType::None);
  // SetName has set these dashes if the shape's name says that it is scored or perforated.
  const DashPtr named = shape->GetOwn(Attributes::DashPattern);
  SetStroke(shape, state);
  if (state.recoloring != Recoloring::None) Recolor(*shape, state.recoloring);
  const SvgNode* const server = state.style.fill.server;
  if (server && server->kind == Element::Pattern) return AddWithPattern(std::move(shape), state, out);
  const bool isDashed = shape->GetOwn(Attributes::DashPattern) != named;
  const bool strokesFirst = state.style.strokesFirst && ZR_HasVisibleStroke(*shape);
  ObjectPtr fill = isDashed || strokesFirst ? m_importer.TakeFill(*shape) : nullptr;
  if (fill && !strokesFirst) out.push_back(std::move(fill));
  out.push_back(std::move(shape));
  if (fill && strokesFirst) out.push_back(std::move(fill));
}

// Removes paths that are not seen. An area without a line is cut along its whole edge, so its open paths are closed.
// False: nothing is left.
bool SvgBuilder::KeepSeen(CZR_VyrnObject& shape, const State& state) {
  CZR_VyrnPathList& outline = shape.GetPathList();
  // SetName has set these if the shape's name says what it is for: as a line that is scored, it may stay open.
  const bool nameTellsUse =
      shape.GetOwn(Attributes::CutDrawType) != CutDrawType::Cut || shape.GetOwn(Attributes::DashPattern);
  if (state.clips) {
    outline.CloseAllPaths();
  } else if (GetLineWidth(state)) {
    if (state.style.cap == StrokeCap::Butt)
      RemovePaths(outline, IsDot);
    else
      GiveDotsLength(outline, state.matrix);
  } else if (!nameTellsUse && !state.style.fill.IsNone() && SvgHasArea(outline)) {
    outline.CloseAllPaths();
    ZR_PartSeams(outline);
    RemovePaths(outline, [](const CZR_VyrnPath& path) { return !SvgHasArea(path); });
  }
  return outline.HasDrawablePath();
}

void SvgBuilder::SetName(CZR_VyrnObject& shape, std::string_view name) {
  for (const NameSuffix& suffix : kSuffixes) {
    const std::size_t at = name.find(suffix.text);
    if (at == name.npos) continue;
    const Dashes dashes =
        suffix.text == kPerforated ? ReadPerforation(name.substr(at + suffix.text.size())) : kPlainDashes;
    if (suffix.dashed) shape.SetOwn(Attributes::DashPattern, ShareDashes(dashes, dashes != kPlainDashes));
    shape.SetOwn(Attributes::CutDrawType, suffix.cutDrawType);
    name = name.substr(0, at);
    break;
  }
  shape.SetOwn(Attributes::Name, CZR_String(name));
}

DashPtr SvgBuilder::ShareDashes(std::span<const double> lengths, bool custom) {
  DashPtr& pattern = m_dashes[{{lengths.begin(), lengths.end()}, custom}];
  if (pattern) return pattern;
  CZR_VyrnStrokePattern::Lengths all{};
  std::copy_n(lengths.begin(), std::min(lengths.size(), all.size()), all.begin());
  pattern = std::make_shared<CZR_VyrnStrokePattern>(all, custom);
  return pattern;
}

}  // namespace zrsvgparser
