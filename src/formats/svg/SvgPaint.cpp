// The builder's colours, gradients, dashes, clips and masks.
#include <cmath>

#include "document/objects/VyrnObject.h"
#include "document/style/VyrnStrokePattern.h"
#include "document/verbs/Grouping.h"
#include "formats/svg/SvgBuilder.h"
#include "geometry/Lines.h"
#include "pathops/Booleans.h"

namespace zrsvgparser {

namespace {

using Objects = SvgBuilder::Objects;
using Chain = std::span<const SvgNode* const>;

constexpr double kShortestDash = 1;  // units

const CZR_Color kWhite(1.0, 1.0, 1.0);
const CZR_Color kNotYetSeen(0.0, 0.0, 0.0);  // of fills and lines that are off: seen when the user turns them on

CZR_Color ToColor(const SvgColor& color) {
  return {int(color.rgb >> 16), int(color.rgb >> 8 & 0xFF), int(color.rgb & 0xFF)};
}

// In SVG, two stops with equal offsets make a hard step. A gradient here keeps only one stop for each offset, so this
// moves them a little apart.
void Separate(std::vector<CZR_VyrnGradientStop>& stops) {
  constexpr float kApart = 1e-5f;
  for (std::size_t i = 1; i < stops.size(); ++i) {
    stops[i].m_fOffset = std::min(1.f, std::max(stops[i].m_fOffset, stops[i - 1].m_fOffset + kApart));
  }
  for (std::size_t i = stops.size(); i-- > 1;) {
    stops[i - 1].m_fOffset = std::max(0.f, std::min(stops[i - 1].m_fOffset, stops[i].m_fOffset - kApart));
  }
}

// Gives an attribute of the first element in the chain that has it, in user units. None has it: the percentage.
double ReadOr(Chain chain, std::string_view name, double percent, const SvgSpace& space, Axis axis) {
  return Scanner(SvgInherit(chain, name)).Length().value_or(SvgLength{percent, "%"}).Resolve(space.viewport, axis);
}

// Places a radial gradient on the page. Its ramp runs from the focus, which is the middle if none is given, to the
// circle. False: it has no extent.
bool LayRadial(CZR_VyrnGradient& gradient, Chain chain, const SvgSpace& space) {
  const Point middle{ReadOr(chain, "cx", 50, space, Axis::X), ReadOr(chain, "cy", 50, space, Axis::Y)};
  const double radius = ReadOr(chain, "r", 50, space, Axis::Both);
  const std::optional<SvgLength> focusX = Scanner(SvgInherit(chain, "fx")).Length(),
                                 focusY = Scanner(SvgInherit(chain, "fy")).Length();
  const Point focus{focusX ? focusX->Resolve(space.viewport, Axis::X) : middle.x,
                    focusY ? focusY->Resolve(space.viewport, Axis::Y) : middle.y};
  gradient.m_nType = CZR_VyrnGradient::kRadial;
  gradient.SetRadialCircles(focus.x, focus.y, 0, middle.x, middle.y, radius, space.matrix);
  const auto& [start, end, startRadius, endRadius, endSide, isOval] = gradient.m_base;
  return radius > 0 &&
         ZR_IsFinite({start.x + end.x, start.y + end.y, endRadius.x + endSide.x, endRadius.y + endSide.y});
}

// Places the gradient on the page. False: it has no extent.
bool LayGradient(CZR_VyrnGradient& gradient, Chain chain, const SvgSpace& space) {
  if (!CZR_Matrix(space.matrix).Invert()) return false;
  if (chain[0]->kind == Element::RadialGradient) return LayRadial(gradient, chain, space);
  const Point from{ReadOr(chain, "x1", 0, space, Axis::X), ReadOr(chain, "y1", 0, space, Axis::Y)},
      to{ReadOr(chain, "x2", 100, space, Axis::X), ReadOr(chain, "y2", 0, space, Axis::Y)};
  gradient.SetLinearPoints(from, to, space.matrix);
  const GradientPoints& at = gradient.m_base;
  return ZR_IsFinite({at.start.x, at.start.y, at.end.x, at.end.y});
}

// Where a point lies on the gradient's ramp: 0 is its start, 1 its end, and 2 the end of its first repetition.
double PlaceOnRamp(const CZR_VyrnGradient& gradient, Point point) {
  const GradientPoints& at = gradient.m_base;
  if (gradient.m_nType == CZR_VyrnGradient::kRadial) {
    const auto [start, end, startRadius, endRadius, matrix] = at.GetCircles();
    return ZR_Distance(matrix.GetInverse().TransformPoint(point), start) / (endRadius - ZR_Distance(start, end));
  }
  return ZR_Dot(point - at.start, at.end - at.start) / ZR_Dot(at.end - at.start, at.end - at.start);
}

// Repeats the stops until they cover the box, as a gradient here goes on with its last colour. `mirrors`: every second
// time they run backwards. If too many stops were needed, the gradient stays as it is.
void Repeat(CZR_VyrnGradient& gradient, bool mirrors, const CZR_DoubleRect& box) {
  constexpr double kMostTimes = 50;
  constexpr std::size_t kMostStops = 1000;
  double first = 0, last = 1;  // where the repeated gradient begins and ends on the ramp of the given one
  for (const Point corner :
       {Point{box.left, box.top}, {box.right, box.top}, {box.right, box.bottom}, {box.left, box.bottom}}) {
    const double place = PlaceOnRamp(gradient, corner);
    first = std::min(first, std::floor(place));
    last = std::max(last, std::ceil(place));
  }
  const std::vector<CZR_VyrnGradientStop> once = gradient.GetStops();
  const double count = last - first;
  if (!(count <= kMostTimes) || count * double(once.size()) > kMostStops) return;
  std::vector<CZR_VyrnGradientStop>& all = gradient.GetStops();
  all.clear();
  for (double turn = first; turn < last; ++turn) {
    std::vector<CZR_VyrnGradientStop> stops = once;
    if (mirrors && std::fmod(turn, 2) != 0) {
      std::ranges::reverse(stops);
      for (CZR_VyrnGradientStop& stop : stops) stop.m_fOffset = 1 - stop.m_fOffset;
    }
    // A repetition that does not begin or end with a stop keeps its colour up to its edge.
    if (stops.front().m_fOffset > 0) stops.insert(stops.begin(), {0, stops.front().m_color, stops.front().m_fOpacity});
    if (stops.back().m_fOffset < 1) stops.push_back({1, stops.back().m_color, stops.back().m_fOpacity});
    for (const CZR_VyrnGradientStop& stop : stops)
      all.push_back({float((turn - first + double(stop.m_fOffset)) / count), stop.m_color, stop.m_fOpacity});
  }
  Separate(all);
  const GradientPoints at = gradient.m_base;
  GradientPoints longer = at;
  longer.start = ZR_Lerp(at.start, at.end, first);
  for (Point GradientPoints::*const point :
       {&GradientPoints::end, &GradientPoints::endRadius, &GradientPoints::endSide})
    longer.*point = ZR_Lerp(at.start, at.*point, last);
  gradient.m_base = gradient.m_applied = gradient.m_displayed = longer;
}

// Gives the dashes in units; none: a solid line.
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

Objects Only(ObjectPtr object) {
  Objects objects;
  objects.push_back(std::move(object));
  return objects;
}

// The mean colour of a gradient, for lines: they can have no gradient.
SvgColor MeanOf(std::span<const CZR_VyrnGradientStop> stops) {
  double alpha = 0, sums[3] = {};
  const auto add = [&](double share, const CZR_VyrnGradientStop& stop) {
    const ZR_RGBA rgb(stop.m_color.GetPacked());
    share *= double(stop.m_fOpacity);
    alpha += share;
    for (int i = 0; const double channel : {double(rgb.red), double(rgb.green), double(rgb.blue)})
      sums[i++] += share * channel;
  };
  double from = 0;  // each stop counts from the middle before it to the middle after it
  for (std::size_t i = 0; i < stops.size(); ++i) {
    const double to = i + 1 < stops.size() ? double(stops[i].m_fOffset + stops[i + 1].m_fOffset) / 2 : 1;
    add(to - std::exchange(from, to), stops[i]);
  }
  const auto mean = [alpha](double sum) { return unsigned(alpha > 0 ? std::lround(sum / alpha) : 0); };
  return {mean(sums[0]) << 16 | mean(sums[1]) << 8 | mean(sums[2]), std::min(alpha, 1.0)};
}

}  // namespace

std::string_view SvgInherit(std::span<const SvgNode* const> chain, std::string_view name) {
  for (const SvgNode* node : chain) {
    if (const std::string_view value = node->Get(name); !value.empty()) return value;
  }
  return {};
}

void SvgEnterUnitBox(SvgSpace& space, const CZR_Matrix& fromUnitBox) {
  space.Enter(fromUnitBox);
  space.viewport.size = {1, 1};
}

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
  const bool isEvenOdd = state.clips ? state.style.clipsEvenOdd : state.style.fillsEvenOdd;
  const auto isOpen = [](const auto& path) { return !path->IsClosed(); };
  shape->SetOwn(Attributes::FillRule, isEvenOdd ? FillRule::EvenOdd : FillRule::Winding);
  shape->SetOwn(Attributes::FillsOpen, !paint.IsNone() && std::ranges::any_of(shape->GetPathList().GetPaths(), isOpen));
  shape->SetOwn(Attributes::FillAlpha, state.style.fillOpacity * state.opacity);
  if (!paint.server) {
    SetPlainFill(*shape, state);
  } else if (paint.server->kind != Element::Pattern) {
    SetGradient(shape, *paint.server, state);
  }
}

void SvgBuilder::SetPlainFill(CZR_VyrnObject& shape, const State& state) {
  const SvgPaint& paint = state.style.fill;
  const SvgColor& color = paint.isCurrent ? state.style.color : paint.color;
  shape.SetOwn(Attributes::FillType, paint.isNone ? FillType::None : FillType::Color);
  shape.SetOwn(Attributes::FillColor, paint.isNone ? kNotYetSeen : ToColor(color));
  if (!paint.isNone) shape.SetOwn(Attributes::FillAlpha, shape.GetOwn(Attributes::FillAlpha) * color.alpha);
}

SvgColor SvgBuilder::GetStrokeColor(const ObjectPtr& shape, const State& state) {
  const SvgPaint& paint = state.style.stroke;
  if (!paint.server) return paint.isCurrent ? state.style.color : paint.color;
  if (paint.server->kind == Element::Pattern) return GetMeanColor(shape, *paint.server, state);
  return MeanOf(ReadStops(FollowLinks(*paint.server)));
}

std::optional<double> SvgBuilder::GetLineWidth(const State& state) {
  constexpr double kThinnest = 0.01;  // units: as good as unseen, like a line without width in other programs
  const SvgStyle& style = state.style;
  if (style.stroke.IsNone() || !(style.strokeOpacity * state.opacity > 0)) return std::nullopt;
  const double width = style.strokeWidth.Resolve(state.viewport, Axis::Both) * state.GetScale();
  if (width > 0 && SvgIsWithinReach({0, 0, width, width})) return width;
  // A line without width, on a shape without a fill, can only be meant for cutting.
  return style.fill.IsNone() ? std::optional(kThinnest) : std::nullopt;
}

void SvgBuilder::SetStroke(const ObjectPtr& shape, const State& state) {
  const SvgStyle& style = state.style;
  const std::optional<double> width = GetLineWidth(state);
  shape->SetOwn(Attributes::StrokeType, width ? StrokeType::Color : StrokeType::None);
  if (!width) return shape->SetOwn(Attributes::StrokeColor, kNotYetSeen);
  const SvgColor color = GetStrokeColor(shape, state);
  shape->SetOwn(Attributes::StrokeColor, ToColor(color));
  shape->SetOwn(Attributes::StrokeAlpha, style.strokeOpacity * state.opacity * color.alpha);
  shape->SetOwn(Attributes::StrokeWidth, *width);
  shape->SetOwn(Attributes::StrokeCap, style.cap);
  shape->SetOwn(Attributes::StrokeJoin, style.join);
  shape->SetOwn(Attributes::StrokeMiter, std::max(1.0, style.miterLimit));
  if (style.dashes.empty() || !Spend(std::ssize(style.dashes) / kBytesPerCost)) return;
  const std::vector<double> dashes = ReadDashes(style.dashes, state);
  if (!dashes.empty()) shape->SetOwn(Attributes::DashPattern, ShareDashes(dashes, true));
}

void SvgBuilder::Recolor(CZR_VyrnObject& shape, Recoloring how) {
  const auto change = [how](const CZR_Color& color) {
    return how == Recoloring::White ? kWhite : CZR_Color(~color.GetPacked() & 0xFFFFFF);
  };
  shape.SetOwn(Attributes::FillColor, change(shape.GetOwn(Attributes::FillColor)));
  shape.SetOwn(Attributes::StrokeColor, change(shape.GetOwn(Attributes::StrokeColor)));
  if (!shape.GetOwn(Attributes::Gradient)) return;
  const auto gradient = std::make_shared<CZR_VyrnGradient>(*shape.GetOwn(Attributes::Gradient));
  for (CZR_VyrnGradientStop& stop : gradient->GetStops()) stop.m_color = change(stop.m_color);
  shape.SetOwn(Attributes::Gradient, gradient);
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
    if (!ReadStyle(*node, unused)) break;  // spends the cost of looking at the node
  }
  return chain;
}

std::vector<CZR_VyrnGradientStop> SvgBuilder::ReadStops(std::span<const SvgNode* const> chain) {
  if (chain.empty()) return {};
  const auto [known, isNew] = m_stops.try_emplace(chain.front());
  std::vector<CZR_VyrnGradientStop>& stops = known->second;
  if (!isNew) {
    Spend(std::ssize(stops));
    return stops;
  }
  for (std::size_t i = 0; i < chain.size() && stops.empty(); ++i) {  // the first gradient in the chain that has stops
    const SvgStyle outer = ReadOuterStyle(*chain[i]);
    for (const SvgNode* stop = chain[i]->firstChild; stop; stop = stop->next) {
      SvgStyle style = outer;
      if (!ReadStyle(*stop, style)) break;
      if (stop->kind != Element::Stop) continue;
      const SvgColor& color = style.own.stopColor;
      const double offset = SvgParseFraction(stop->Get("offset")).value_or(0);
      // A plain "opacity" says nothing of stops in SVG, but has always counted here.
      stops.push_back({float(offset), ToColor(color), float(style.own.stopOpacity * style.own.opacity * color.alpha)});
    }
  }
  Separate(stops);
  return stops;
}

void SvgBuilder::SetGradient(const ObjectPtr& shape, const SvgNode& node, const State& state) {
  std::vector<const SvgNode*> chain = FollowLinks(node);
  const auto gradient = std::make_shared<CZR_VyrnGradient>();
  gradient->GetStops() = ReadStops(chain);
  const std::vector<CZR_VyrnGradientStop>& stops = gradient->GetStops();
  if (stops.empty()) return SetPlainFill(*shape, state);
  SvgSpace space = state;
  if (SvgInherit(chain, "gradientUnits") != kOfUser) SvgEnterUnitBox(space, FromUnitBox({&shape, 1}, state));
  space.Enter(SvgParseTransform(SvgInherit(chain, "gradientTransform")));
  const std::string_view spread = SvgInherit(chain, "spreadMethod");
  // Gradients of either kind pass on what was read above, but the rest only to their own kind.
  std::erase_if(chain, [&node](const SvgNode* other) { return other->kind != node.kind; });
  if (stops.size() > 1 && LayGradient(*gradient, chain, space)) {
    if (spread == "reflect" || spread == "repeat")
      Repeat(*gradient, spread == "reflect", shape->GetPathList().GetCurveBounds());
    shape->SetOwn(Attributes::Gradient, gradient);
    shape->SetOwn(Attributes::FillType, FillType::Gradient);
  } else {
    shape->SetOwn(Attributes::FillColor, stops.back().m_color);
    shape->SetOwn(Attributes::FillAlpha, shape->GetOwn(Attributes::FillAlpha) * double(stops.back().m_fOpacity));
  }
}

// Objects in a definition lie where they are used, but inherit their look from where the definition stands.
SvgBuilder::State SvgBuilder::GetStateInside(const SvgNode& definition, const State& user) {
  State state{user};
  state.style = ReadOuterStyle(definition);
  state.opacity = 1;
  return state;
}

SvgStyle SvgBuilder::ReadOuterStyle(const SvgNode& node) {
  std::vector<const SvgNode*> chain;
  for (const SvgNode* each = &node; each && chain.size() < kDeepest; each = each->parent) chain.push_back(each);
  SvgStyle style;
  for (auto each = chain.rbegin(); each != chain.rend() && ReadStyle(**each, style);) ++each;
  return style;
}

// What clips or masks is a group with the program's name for it. In there lies the file's own, which keeps its name.
ObjectPtr SvgBuilder::MakeFront(std::string_view name, const SvgNode& node, std::string_view ending, Objects shapes,
                                const State& state) {
  return MakeGroup(name, Only(MakeGroup(std::string(node.Get("id")).append(ending), std::move(shapes), state)), state);
}

// Puts the objects into a group that the clip's outlines clip. An empty clip removes them. A clip that holds only what
// cannot be read here is ignored.
void SvgBuilder::Clip(const SvgNode& clip, std::string_view name, const State& user, Objects& objects) {
  if (objects.empty() || m_budget < 0) return;
  Inside(clip, [&] {
    State state = GetStateInside(clip, user);
    state.clips = true;
    state.hidden = !ShowsAny(objects);
    state.Enter(SvgParseTransform(clip.Get("transform")));
    if (clip.Get("clipPathUnits") == kOfBox) SvgEnterUnitBox(state, FromUnitBox(objects, user));
    Objects shapes;
    const long unread = m_unread;
    AddChildren(clip, state, shapes);
    if (shapes.empty() && m_unread == unread && m_budget >= 0) return objects.clear();  // it is empty
    if (!shapes.empty()) {
      objects.push_back(MakeFront("<ClipPath>", clip, " <clipping>", std::move(shapes), state));
      objects = Only(MakeGroup(std::string(name) + "<clipped>", std::move(objects), state));
      objects[0]->SetOwn(Attributes::ClipMode, ClipMode::Path);
    }
    if (state.style.own.clip) Clip(*state.style.own.clip, name, user, objects);  // a clip may have a clip itself
  });
}

// Clips an outline of a clip by another clip. No group within a clip can do that, so the outlines are intersected. If
// that would take too long, the outline stays whole.
void SvgBuilder::ClipOutline(const SvgNode& clip, const State& user, Objects& objects) {
  // At worst, each line of one outline crosses each line of the other.
  constexpr long kMostPoints = 2000, kPairsPerCost = 16;
  Clip(clip, {}, user, objects);
  if (objects.size() != 1 || objects[0]->GetOwn(Attributes::ClipMode) != ClipMode::Path) return;
  long points = 0;
  objects[0]->Walk([&](const CZR_VyrnObject& each) { points += long(each.GetPathList().GetPointCount()); });
  if (points > kMostPoints || !Spend(points * points / kPairsPerCost)) return;
  ObjectPtr left = ZR_Unite(ObjectList{objects[0].get()}, false);
  objects = left ? Only(std::move(left)) : Objects();
}

// Puts the objects into a group with the mask. A mask with a filter is ignored, as filters cannot be applied: it might
// hide what it should show.
void SvgBuilder::Mask(const SvgNode& mask, std::string_view name, const State& user, Objects& objects) {
  if (objects.empty() || m_budget < 0) return;
  Inside(mask, [&] {
    State state = GetStateInside(mask, user);
    state.recoloring = state.style.own.masksByAlpha ? Recoloring::White : Recoloring::None;
    state.hidden = !ShowsAny(objects);
    if (mask.Get("maskContentUnits") == kOfBox) SvgEnterUnitBox(state, FromUnitBox(objects, user));
    const long filters = m_filters, unread = m_unread;
    Objects shapes;
    AddChildren(mask, state, shapes);
    const bool hasFilter = m_filters != filters;
    if (shapes.empty() && !hasFilter && m_unread == unread && m_budget >= 0) return objects.clear();  // it is empty
    if (shapes.empty() || hasFilter) return;
    objects.push_back(MakeFront("<Mask>", mask, " <mask>", std::move(shapes), state));
    objects = Only(MakeGroup(name, std::move(objects), state));
    objects[0]->SetOwn(Attributes::ClipMode, ClipMode::Mask);
  });
}

}  // namespace zrsvgparser
