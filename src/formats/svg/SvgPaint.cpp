// The builder's colours, gradients, dashes, patterns, clips and masks.
#include <cmath>

#include "document/style/VyrnStrokePattern.h"
#include "document/verbs/Grouping.h"
#include "draw/VyrnGradient.h"
#include "formats/svg/SvgBuilder.h"
#include "geometry/Lines.h"

namespace zrsvgparser {

namespace {

using Objects = SvgBuilder::Objects;
using Chain = std::span<const SvgNode* const>;

constexpr std::string_view kOfBox = "objectBoundingBox", kOfUser = "userSpaceOnUse";
constexpr double kMostTiles = 10'000;
constexpr double kShortestDash = 1;  // units

const CZR_Color kWhite(1.0, 1.0, 1.0);

CZR_Color ToColor(unsigned rgb) { return {int(rgb >> 16), int(rgb >> 8 & 0xFF), int(rgb & 0xFF)}; }

void EnterUnitBox(SvgSpace& space, const CZR_Matrix& fromUnitBox) {
  space.Enter(fromUnitBox);
  space.viewport.size = {1, 1};
}

// Of the first in a chain of links that has it.
std::string_view Inherit(Chain chain, std::string_view name) {
  for (const SvgNode* node : chain) {
    if (const std::string_view value = node->Get(name); !value.empty()) return value;
  }
  return {};
}

// Equal offsets make a hard step, but a gradient keeps one stop an offset.
void Separate(std::vector<CZR_VyrnGradientStop>& stops) {
  constexpr float kApart = 1e-5f;
  for (std::size_t i = 1; i < stops.size(); ++i) {
    stops[i].m_fOffset = std::min(1.f, std::max(stops[i].m_fOffset, stops[i - 1].m_fOffset + kApart));
  }
  for (std::size_t i = stops.size(); i-- > 1;) {
    stops[i - 1].m_fOffset = std::max(0.f, std::min(stops[i - 1].m_fOffset, stops[i].m_fOffset - kApart));
  }
}

// False: it has no extent. Circles stay circles; the lines of equal colour of a linear one follow every matrix.
bool LayGradient(CZR_VyrnGradient& gradient, Chain chain, const SvgSpace& space) {
  const auto read = [&](std::string_view name, Axis axis, double percent) {
    return Scanner(Inherit(chain, name)).Length().value_or(SvgLength{percent, "%"}).Resolve(space.viewport, axis);
  };
  CZR_Matrix inverse = space.matrix;
  if (!inverse.Invert()) return false;
  if (chain[0]->kind == Element::RadialGradient) {
    const Point middle{read("cx", Axis::X, 50), read("cy", Axis::Y, 50)};
    const Point center = space.matrix.TransformPoint(middle);
    const Point focus = space.matrix.TransformPoint({space.Read(*chain[0], "fx", Axis::X).value_or(middle.x),
                                                     space.Read(*chain[0], "fy", Axis::Y).value_or(middle.y)});
    const double radius = read("r", Axis::Both, 50) * space.GetScale();
    gradient.m_nType = CZR_VyrnGradient::kRadial;
    gradient.SetRadialCircles(focus.x, focus.y, 0, center.x, center.y, radius);
    return radius > 0 && ZR_IsFinite({focus.x, focus.y, center.x + radius, center.y});
  }
  const Point first{read("x1", Axis::X, 0), read("y1", Axis::Y, 0)};
  const Point way = Point{read("x2", Axis::X, 100), read("y2", Axis::Y, 0)} - first;
  const Point slope{ZR_Dot(inverse.TransformVector({1, 0}), way), ZR_Dot(inverse.TransformVector({0, 1}), way)};
  const Point start = space.matrix.TransformPoint(first),
              end = start + slope * (ZR_Dot(way, way) / ZR_Dot(slope, slope));
  gradient.SetLinearPoints(start.x, start.y, end.x, end.y);
  return ZR_IsFinite({start.x, start.y, end.x, end.y});
}

// In units; none: solid.
std::vector<double> ReadDashes(std::string_view text, const SvgSpace& space) {
  std::vector<double> lengths;
  for (Scanner scanner(text); lengths.size() < CZR_VyrnStrokePattern::Lengths().size();) {
    const std::optional<SvgLength> length = scanner.Length();
    if (!length) break;
    lengths.push_back(length->Resolve(space.viewport, Axis::Both) * space.GetScale());
  }
  if (std::ranges::none_of(lengths, [](double length) { return length > 0; })) return {};
  for (double& length : lengths) length = std::max(kShortestDash, std::round(length * 1000) / 1000);
  if (const std::size_t count = lengths.size(); count % 2 == 1) {
    lengths.resize(2 * count);
    std::copy_n(lengths.begin(), count, lengths.begin() + long(count));
  }
  return lengths;
}

// 0, -1, then up: the places of tiles that meet a length, also by an edge.
std::vector<long> GetColumns(long last) {
  std::vector<long> columns{0, -1};
  for (long i = 1; i <= last; ++i) columns.push_back(i);
  return columns;
}

Objects Only(ObjectPtr object) {
  Objects objects;
  objects.push_back(std::move(object));
  return objects;
}

}  // namespace

CZR_Matrix SvgBuilder::FromUnitBox(std::span<const ObjectPtr> objects, const SvgSpace& user) {
  CZR_VyrnPathList seen;
  for (const ObjectPtr& object : objects) {
    object->Walk([&](const CZR_VyrnObject& each) { seen.AddPathCopies(each.GetPathList(), PathCopy::ResetOriginals); });
  }
  Spend(long(seen.GetPointCount()));
  seen.TransformOriginals(user.matrix.GetInverse());
  const CZR_DoubleRect& box = seen.GetCurveBounds();
  return CZR_Matrix::Affine(box.Width(), 0, 0, box.Height(), box.left, box.top);
}

void SvgBuilder::SetFill(const ObjectPtr& shape, const State& state) {
  const SvgPaint& paint = state.style.fill;
  shape->SetOwn(Attributes::FillAlpha, state.style.fillOpacity * state.opacity);
  if (paint.server) {
    if (paint.server->kind != Element::Pattern) SetGradient(shape, *paint.server, state);
    return;
  }
  shape->SetOwn(Attributes::FillType, paint.isNone ? FillType::None : FillType::Color);
  shape->SetOwn(Attributes::FillColor, paint.isNone ? kWhite : ToColor(paint.rgb));
}

void SvgBuilder::SetStroke(CZR_VyrnObject& shape, const State& state) {
  const SvgStyle& style = state.style;
  const double width = style.strokeWidth.Resolve(state.viewport, Axis::Both) * state.GetScale();
  const bool hasWidth = width > 0 && SvgIsWithinReach({0, 0, width, width});
  const bool isNone = style.stroke.isNone || (!hasWidth && !style.fill.isNone);  // a bare line is there to be cut
  shape.SetOwn(Attributes::StrokeType, isNone ? StrokeType::None : StrokeType::Color);
  shape.SetOwn(Attributes::StrokeColor, isNone || style.stroke.server ? kWhite : ToColor(style.stroke.rgb));
  if (!isNone) shape.SetOwn(Attributes::StrokeAlpha, style.strokeOpacity * state.opacity);
  if (!isNone && hasWidth) shape.SetOwn(Attributes::StrokeWidth, width);
  if (style.dashes.empty() || !Spend(std::ssize(style.dashes) / kBytesPerCost)) return;
  const std::vector<double> dashes = ReadDashes(style.dashes, state);
  if (!dashes.empty()) shape.SetOwn(Attributes::DashPattern, ShareDashes(dashes, true));
}

std::vector<const SvgNode*> SvgBuilder::FollowLinks(const SvgNode& first) {
  const auto fits = [&first](const SvgNode& node) {
    if (first.kind == Element::Pattern) return node.kind == Element::Pattern;
    return node.kind == Element::LinearGradient || node.kind == Element::RadialGradient;
  };
  std::vector<const SvgNode*> chain;
  for (const SvgNode* node = &first; node && fits(*node); node = m_tree.FindLinked(node->GetLink())) {
    if (chain.size() == kDeepest || std::ranges::count(chain, node)) break;
    chain.push_back(node);
    SvgStyle unused;
    if (!ReadStyle(*node, unused)) break;  // for what it costs to look at it
  }
  return chain;
}

void SvgBuilder::SetGradient(const ObjectPtr& shape, const SvgNode& node, const State& state) {
  std::vector<const SvgNode*> chain = FollowLinks(node);
  const auto gradient = std::make_shared<CZR_VyrnGradient>();
  std::vector<CZR_VyrnGradientStop>& stops = gradient->GetStops();
  stops.clear();
  for (std::size_t i = 0; i < chain.size() && stops.empty(); ++i) {
    SvgStyle style;
    for (const SvgNode* stop = chain[i]->firstChild; stop && ReadStyle(*stop, style); stop = stop->next) {
      if (stop->kind != Element::Stop) continue;
      const double offset = SvgParseFraction(stop->Get("offset")).value_or(0);
      stops.push_back({float(offset), ToColor(style.own.stopColor), float(style.own.stopOpacity * style.own.opacity)});
    }
  }
  if (stops.empty()) return shape->SetOwn(Attributes::FillType, FillType::None);
  Separate(stops);
  SvgSpace space = state;
  if (Inherit(chain, "gradientUnits") != kOfUser) EnterUnitBox(space, FromUnitBox({&shape, 1}, state));
  space.Enter(SvgParseTransform(Inherit(chain, "gradientTransform")));
  std::erase_if(chain, [&node](const SvgNode* each) { return each->kind != node.kind; });
  if (stops.size() > 1 && LayGradient(*gradient, chain, space)) {
    shape->SetOwn(Attributes::Gradient, gradient);
    shape->SetOwn(Attributes::FillType, FillType::Gradient);
  } else {
    shape->SetOwn(Attributes::FillColor, stops.back().m_color);
    shape->SetOwn(Attributes::FillAlpha, shape->GetOwn(Attributes::FillAlpha) * stops.back().m_fOpacity);
  }
}

// What a definition holds lies where its user does, but inherits no look from it.
SvgBuilder::State SvgBuilder::GetStateInside(const SvgNode& definition, const State& user) {
  State state{user};
  state.style = {};
  state.opacity = 1;
  ReadStyle(definition, state.style);
  return state;
}

// Copies of the content, as large as that is, from the shape's corner on; the shape clips them.
ObjectPtr SvgBuilder::FillWithPattern(ObjectPtr shape, const State& user) {
  const SvgNode& pattern = *user.style.fill.server;
  const std::vector<const SvgNode*> chain = FollowLinks(pattern);
  const auto filled = std::ranges::find_if(chain, &SvgNode::firstChild);
  const SvgNode& content = filled == chain.end() ? pattern : **filled;
  State state = GetStateInside(content, user);
  state.opacity = user.opacity * user.style.fillOpacity;
  state.Enter(SvgParseTransform(Inherit(chain, "patternTransform")));
  if (Inherit(chain, "patternContentUnits") == kOfBox) EnterUnitBox(state, FromUnitBox({&shape, 1}, user));

  const auto makeTile = [&](Point shift) {
    State moved = state;
    moved.matrix.Translate(shift.x, shift.y);
    Objects members;
    Inside(content, [&] { AddChildren(content, moved, members); });
    return MakeGroup(pattern.Get("id"), std::move(members), state);
  };
  const long before = m_budget;
  const CZR_DoubleRect tile = makeTile({})->GetBounds(), box = shape->GetBounds();
  const double lastColumn = std::floor(box.Width() / tile.Width()), lastRow = std::floor(box.Height() / tile.Height());
  const double count = (lastColumn + 2) * (lastRow + 2);
  if (!(count <= kMostTiles && count * double(before - m_budget) < double(m_budget) / 2)) {
    m_others.insert(&pattern);
    return shape;
  }
  Objects tiles;
  for (long i = 0; i <= long(lastRow) + 1; ++i) {
    const double row = i > long(lastRow) ? -1 : double(i);
    for (const long column : GetColumns(long(lastColumn))) {
      tiles.push_back(
          makeTile({box.left - tile.left + double(column) * tile.Width(), box.top - tile.top + row * tile.Height()}));
    }
  }
  shape->GetPathList().CloseAllPaths();
  tiles.push_back(std::move(shape));
  ObjectPtr group = MakeGroup({}, std::move(tiles), state);
  group->SetOwn(Attributes::ClipMode, int(ClipMode::Path));
  return group;
}

// A clip that holds nothing that can be shown here clips nothing.
void SvgBuilder::Clip(const SvgNode& clip, std::string_view name, const State& user, Objects& objects) {
  if (objects.empty() || m_budget < 0) return;
  Inside(clip, [&] {
    State state = GetStateInside(clip, user);
    state.clips = true;
    state.Enter(SvgParseTransform(clip.Get("transform")));
    if (clip.Get("clipPathUnits") == kOfBox) EnterUnitBox(state, FromUnitBox(objects, user));
    Objects shapes;
    AddChildren(clip, state, shapes);
    if (!shapes.empty()) {
      ObjectPtr content = MakeGroup(std::string(clip.Get("id")) + " <clipping>", std::move(shapes), state);
      objects.push_back(MakeGroup("<ClipPath>", Only(std::move(content)), state));
      objects = Only(MakeGroup(std::string(name) + "<clipped>", std::move(objects), state));
      objects[0]->SetOwn(Attributes::ClipMode, int(ClipMode::Path));
    }
    if (state.style.own.clip) Clip(*state.style.own.clip, name, user, objects);
  });
}

// Without its filter a mask may hide what it should show: then it is left out.
void SvgBuilder::Mask(const SvgNode& mask, std::string_view name, const State& user, Objects& objects) {
  if (objects.empty() || m_budget < 0) return;
  Inside(mask, [&] {
    State state = GetStateInside(mask, user);
    if (mask.Get("maskContentUnits") == kOfBox) EnterUnitBox(state, FromUnitBox(objects, user));
    const long filters = m_filters;
    Objects shapes;
    AddChildren(mask, state, shapes);
    if (shapes.empty() || m_filters != filters) return;
    ObjectPtr content = MakeGroup(std::string(mask.Get("id")) + " <mask>", std::move(shapes), state);
    objects.push_back(MakeGroup("<Mask>", Only(std::move(content)), state));
    objects = Only(MakeGroup(name, std::move(objects), state));
    objects[0]->SetOwn(Attributes::ClipMode, int(ClipMode::Mask));
  });
}

}  // namespace zrsvgparser
