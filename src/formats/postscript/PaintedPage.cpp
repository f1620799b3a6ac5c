#include "formats/postscript/PaintedPage.h"

#include "core/text/Unicode.h"
#include "document/objects/Copies.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/style/VyrnStrokePattern.h"
#include "document/verbs/Grouping.h"
#include "draw/VyrnGradient.h"
#include "formats/base/VyrnObjectImporter.h"
#include "formats/postscript/FlatScene.h"
#include "formats/postscript/JoinedPaints.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "geometry/Seams.h"
#include "output/CutLines.h"
#include "raster/VyrnObjectImage.h"

namespace {

using Step = PaintedPath::Step;

constexpr CZR_Matrix kToUnits = CZR_Matrix::Affine(kUnitsPerPoint, 0, 0, -kUnitsPerPoint, 0, 0);
constexpr CZR_DoubleRect kReach{-1e7, -1e7, 1e7, 1e7};
constexpr int kDeepestClip = 60;
constexpr std::size_t kObjectBytes = 1000, kNodeBytes = 100, kPictureBytes = 100'000;

bool IsInReach(const PaintedPath& path) {
  return std::ranges::all_of(path.GetNodes(), [](const auto& node) { return kReach.Contains(node.at); });
}

constexpr std::string_view kAllInks = "All";
constexpr std::size_t kLongestName = 200;

// Whether print shops cut along lines in this ink: "CutContour", "Cut_Contour", "cut contour".
bool IsContour(std::string_view ink) {
  std::string plain;
  for (const char c : ink.substr(0, kLongestName)) {
    if (c != ' ' && c != '_' && c != '-') plain += c;
  }
  return ZR_IsEqualNoCase(plain, "CutContour");
}

// Whether an ink is named after its purpose, as "Crease", and not "Black" or "C=0 M=100 Y=0 K=0".
bool TellsPurpose(std::string_view ink) {
  constexpr std::string_view kPlain[] = {"", kAllInks, "None", "Cyan", "Magenta", "Yellow", "Black"};
  return std::ranges::count(kPlain, ink) == 0 && ink.find('=') == ink.npos;
}

GradientPtr InUnits(const CZR_VyrnGradient& inPoints) {
  const auto gradient = std::make_shared<CZR_VyrnGradient>(inPoints);
  gradient->m_base = gradient->m_applied = gradient->m_displayed = inPoints.m_base.Mapped(kToUnits);
  return gradient;
}

void SetLook(CZR_VyrnObject& shape, const Paint* fill, const Paint* stroke) {
  shape.SetOwn(Attributes::FillType, !fill ? FillType::None : fill->gradient ? FillType::Gradient : FillType::Color);
  shape.SetOwn(Attributes::StrokeType, stroke ? StrokeType::Color : StrokeType::None);
  if (fill) {
    shape.SetOwn(Attributes::FillColor, fill->color);
    shape.SetOwn(Attributes::FillAlpha, fill->alpha);
    if (fill->gradient) shape.SetOwn(Attributes::Gradient, InUnits(*fill->gradient));
    if (fill->isNonZero) shape.SetOwn(Attributes::FillRule, FillRule::Winding);
    shape.SetOwn(Attributes::Compositing, fill->blendMode);  // projects keep it for areas; nothing is drawn by it
  }
  if (stroke) {
    shape.SetOwn(Attributes::StrokeColor, stroke->color);
    shape.SetOwn(Attributes::StrokeAlpha, stroke->alpha);
    shape.SetOwn(Attributes::StrokeWidth, stroke->width);
    if (stroke->dashes) shape.SetOwn(Attributes::DashPattern, stroke->dashes);
    shape.SetOwn(Attributes::StrokeCap, StrokeCap(stroke->cap));
    shape.SetOwn(Attributes::StrokeJoin, StrokeJoin(stroke->join));
    shape.SetOwn(Attributes::StrokeMiter, stroke->miter);
  }
}

template <class Kind>
ObjectPtr MakeGroup(const CZR_String& name, std::vector<ObjectPtr> members) {
  ObjectPtr group = std::make_unique<Kind>();
  group->SetOwn(Attributes::Name, name);
  std::vector<PlacedChild> placed;  // AddChildren would visit all descendants, again at each level
  for (ObjectPtr& member : members) placed.push_back({placed.size(), std::move(member)});
  group->PutBackChildren(std::move(placed));
  return group;
}

ObjectPtr MakeClipping(const CZR_String& name, std::vector<ObjectPtr> members, ObjectPtr front, ClipMode mode) {
  members.push_back(std::move(front));
  ObjectPtr group = MakeGroup<CZR_VyrnObjectGroup>(name, std::move(members));
  group->SetOwn(Attributes::ClipMode, mode);
  return group;
}

// Whether all of a box, but for a margin, lies in a path that is a rectangle, however turned or slanted.
bool IsRectangleAround(const CZR_VyrnPath& path, const CZR_DoubleRect& box, double margin) {
  std::vector<Point> corners;
  for (const PathSegment& side : path.GetSegments()) {
    if (side.IsCurve()) return false;
    if (side.start->position != side.end->position) corners.push_back(side.start->position);
  }
  if (corners.size() != 4) return false;
  const bool isParallelogram = ZR_Distance(corners[0] + corners[2], corners[1] + corners[3]) <= margin;
  if (!isParallelogram) return false;
  const Point u = corners[1] - corners[0], v = corners[3] - corners[0];
  CZR_Matrix toSquare = CZR_Matrix::Affine(u.x, u.y, v.x, v.y, corners[0].x, corners[0].y);
  const double left = box.left + margin, top = box.top + margin, right = box.right - margin,
               bottom = box.bottom - margin;
  return toSquare.Invert() &&
         std::ranges::all_of(std::array<Point, 4>{{{left, top}, {right, top}, {right, bottom}, {left, bottom}}},
                             [&](Point at) {
                               return CZR_DoubleRect{0, 0, 1, 1}.Contains(toSquare.TransformPoint(at));
                             });
}

bool IsRectangleAround(const CZR_VyrnObject& outline, const CZR_DoubleRect& box, double margin) {
  const auto& paths = outline.GetPathList().GetPaths();
  return paths.size() == 1 && IsRectangleAround(*paths[0], box, margin);
}

bool HidesNothing(const CZR_VyrnObject& frame, std::span<const ObjectPtr> objects, double margin) {
  return std::ranges::all_of(objects,
                             [&](const auto& each) { return IsRectangleAround(frame, each->GetBounds(), margin); });
}

// Whether a clip can be dropped: it hides nothing, and there is no picture in it. Pictures are cut along their clip.
bool IsNeedless(const CZR_VyrnObject& clip, std::span<const ObjectPtr> objects) {
  bool hidesNothing = true;
  for (const ObjectPtr& object : objects) {
    object->Walk([&](const CZR_VyrnObject& each) {
      hidesNothing = hidesNothing && each.GetKind() != ObjectKind::Image &&
                     (each.IsGroup() || IsRectangleAround(clip, ZR_GetPaintedBox(each), 0));
    });
  }
  return hidesNothing;
}

// The box of all that is painted, also of what clips hide.
CZR_DoubleRect GetPaintedArea(const CZR_VyrnObject& root) {
  CZR_DoubleRect all = root.GetBounds();
  root.Walk([&all](const CZR_VyrnObject& each) {
    if (!each.IsGroup() && !each.IsEmpty()) all.Include(each.GetBounds());
  });
  return all;
}

// A rectangle around all that is painted is the paper's edge, and nothing to cut.
void DropPageClips(CZR_VyrnObject& group, const CZR_DoubleRect& all) {
  for (const ObjectPtr& child : group.GetChildren()) {
    if (child->GetOwn(Attributes::ClipMode) != ClipMode::Path) continue;
    CZR_VyrnObject& folder = *child->GetChildren().back();
    if (!IsRectangleAround(*folder.GetChild(0), all, 1)) continue;
    child->SetOwn(Attributes::ClipMode, ClipMode::None);
    child->RemoveChild(folder, Leaving::WithOwnMatrix);
    DropPageClips(*child, all);
  }
}

}  // namespace

// Gives null when the path has no line, or lies too far away.
ObjectPtr PaintedPage::MakeShape(const PaintedPath& path, PathEnd openEnds) {
  const std::span<const PaintedPath::Node> nodes = path.GetNodes();
  if (nodes.size() < 2) return nullptr;
  if (!IsInReach(path)) {
    ++m_leftOut;
    return nullptr;
  }
  ObjectPtr shape = std::make_unique<CZR_VyrnObjectShape>();
  CZR_VyrnPathList& outline = shape->GetPathList();
  const auto at = [&nodes](std::size_t index) { return kToUnits.TransformPoint(nodes[index].at); };
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    const Step step = nodes[i].step;
    const bool isLast = i + 1 == nodes.size() || nodes[i + 1].step == Step::Move;
    if (step == Step::Move && !isLast) outline.MoveTo(openEnds, at(i).x, at(i).y);
    if (step == Step::Line) outline.LineTo(at(i).x, at(i).y);
    if (step == Step::Curve) outline.CurveTo(at(i - 2).x, at(i - 2).y, at(i - 1).x, at(i - 1).y, at(i).x, at(i).y);
    if (isLast) outline.EndPath(step == Step::Close ? PathEnd::Close : openEnds);
  }
  if (!outline.HasDrawablePath()) return nullptr;
  outline.RecomputeBounds();
  shape->RecomputeBoundsFromPaths();
  m_bytes += kObjectBytes + nodes.size() * kNodeBytes;
  return shape;
}

void PaintedPage::Put(Place in, std::variant<ObjectPtr, Group*> member) {
  if (in && in->members.empty() && !in->isContent) Put(in->parent, in);
  Group& group = in ? *in : m_page;
  group.members.push_back(std::move(member));
}

void PaintedPage::SetSheet(const CZR_DoubleRect& sheet) {
  constexpr Point kPapers[] = {{842, 1191}, {595, 842}, {792, 1224}, {612, 1008}, {612, 792}};  // A3, A4, and American
  constexpr double kRounding = 3;
  const auto [shorter, longer] = std::minmax({sheet.Width(), sheet.Height()});
  if (std::ranges::none_of(kPapers, [&](Point size) { return ZR_IsNear(size, {shorter, longer}, kRounding); })) return;
  const Point corner = kToUnits.TransformPoint({sheet.left, sheet.bottom});
  m_sheet = {corner.x, corner.y, corner.x + sheet.Width() * kUnitsPerPoint, corner.y + sheet.Height() * kUnitsPerPoint};
}

// Whether a white area is the sheet of paper that office programs paint first. Once something is painted, white hides
// it, and in a mask it shows what lies behind.
bool PaintedPage::IsSheet(Place in, const CZR_VyrnObject& shape, const Paint& fill) const {
  constexpr double kRounding = 3;
  for (Place each = in; each; each = each->parent) {
    if (each->isContent) return false;
  }
  return m_sheet && m_page.members.empty() && fill.color.IsWhite() && !fill.gradient && fill.ink.empty() &&
         IsRectangleAround(shape, *m_sheet, kRounding);
}

// Decides by an ink, or by a printer's mark, whether a shape is cut or printed, and names it after them.
void PaintedPage::SetPurpose(CZR_VyrnObject& shape, std::string_view ink) {
  if (IsContour(ink)) {
    m_hasContour = true;
    shape.SetOwn(Attributes::CutDrawType, CutDrawType::PrintCutCut);
  }
  if (m_areMarks || ink == kAllInks) shape.SetOwn(Attributes::CutDrawType, CutDrawType::PrintCutPrint);
  const std::string_view name = TellsPurpose(ink) ? ink : m_layer;
  if (!name.empty()) shape.SetOwn(Attributes::Name, ZR_ValidUtf8(name.substr(0, kLongestName)));
}

// Gives a shape its colours. A dashed area becomes two objects: the area, and its dashed line.
void PaintedPage::PutPainted(Place in, ObjectPtr shape, const Paint* fill, const Paint* stroke) {
  if (fill && fill->gradient) m_bytes += fill->gradient->GetStops().size() * sizeof(CZR_VyrnGradientStop);
  SetLook(*shape, fill, stroke);
  const bool isOpen = !std::ranges::all_of(shape->GetPathList().GetPaths(), &CZR_VyrnPath::IsClosed);
  if (fill && isOpen) shape->SetOwn(Attributes::FillsOpen, true);  // the area has an edge that the line has not
  const DashPtr& dashes = shape->GetOwn(Attributes::DashPattern);
  ObjectPtr area = dashes && !dashes->IsSolid() ? CZR_VyrnObjectImporter::TakeFill(*shape) : nullptr;
  if (area) Put(in, std::move(area));
  Put(in, std::move(shape));
}

void PaintedPage::Add(Place in, const PaintedPath& path, const Paint* fill, const Paint* stroke) {
  const std::string_view ink = stroke ? stroke->ink : fill ? fill->ink : std::string_view();
  if (fill && stroke && IsContour(stroke->ink) && !IsContour(fill->ink)) {  // the line is cut, the area printed
    Add(in, path, fill, nullptr);
    fill = nullptr;
  }
  ObjectPtr shape = MakeShape(path, stroke ? PathEnd::CloseIfMeeting : PathEnd::Close);
  if (!shape) return;
  if (fill && !stroke && IsSheet(in, *shape, *fill)) {
    m_hasLeftOutSheet = true;
    return;
  }
  if (!stroke) ZR_PartSeams(shape->GetPathList());
  if (shape->GetPathList().GetPaths().empty()) return;  // an area that only ran to and fro
  SetPurpose(*shape, ink);
  PutPainted(in, std::move(shape), fill, stroke);
}

void PaintedPage::AddImage(Place in, const CZR_Image& image, const CZR_Matrix& fromPixels) {
  m_bytes += kPictureBytes + 2 * image.GetPixels().size();
  AddImage(in, Picture::FromImage(image), fromPixels, 1);
}

void PaintedPage::AddImage(Place in, PicturePtr picture, const CZR_Matrix& fromPixels, double alpha) {
  const CZR_Matrix matrix = CZR_Matrix::Multiply(fromPixels, kToUnits);
  auto object = std::make_unique<CZR_VyrnObjectImage>();
  const bool isShown = std::isnormal(matrix.GetDeterminant()) && kReach.Contains(matrix.TransformPoint({})) &&
                       object->SetPicture(std::move(picture));
  m_bytes += 2 * kObjectBytes;
  if (isShown) object->Transform(matrix, TransformFlags::Store);
  if (!isShown || !kReach.Contains(object->GetBounds())) {
    ++m_leftOut;
    return;
  }
  object->SetOwn(Attributes::FillAlpha, alpha);
  if (m_dialect == Dialect::Pdf) object->SetOwn(Attributes::Name, "img");
  Put(in, std::move(object));
}

PaintedPath PaintedPage::GetStrokeArea(const PaintedPath& path, const Paint& stroke) {
  PaintedPath area;
  const ObjectPtr line = MakeShape(path, PathEnd::CloseIfMeeting);
  if (!line) return area;
  SetLook(*line, nullptr, &stroke);
  for (const IntPolygon& polygon : ZR_GetStrokeArea(line->GetPathList(), *line)) {
    for (const ClipperLib::IntPoint& at : polygon) {
      const Point point = kToUnits.GetInverse().TransformPoint(Point{double(at.X), double(at.Y)} * (1 / kClipperScale));
      if (&at == &polygon.front())
        area.MoveTo(point);
      else
        area.LineTo(point);
    }
    area.Close();
  }
  return area;
}

std::optional<CZR_DoubleRect> PaintedPage::GetClipBox(Place in) const {
  std::optional<CZR_DoubleRect> met;
  for (Place each = in; each; each = each->parent) {
    if (!each->outline) continue;
    const CZR_DoubleRect &a = each->outline->GetBounds(), b = met.value_or(a);
    met = {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
  }
  if (!met) return std::nullopt;
  const Point low = kToUnits.GetInverse().TransformPoint({met->left, met->bottom});
  const Point high = kToUnits.GetInverse().TransformPoint({met->right, met->top});
  return CZR_DoubleRect{low.x, low.y, high.x, high.y};
}

void PaintedPage::FillClip(Place in, const Paint& fill) {
  const std::optional<CZR_DoubleRect> met = GetClipBox(in);
  if (!met) {
    ++m_leftOut;
    return;
  }
  PaintedPath box;
  box.AddRect(*met, {});
  if (met->Width() >= 0 && met->Height() >= 0) Add(in, box, &fill, nullptr);
}

PaintedPage::Place PaintedPage::Clip(Place in, const PaintedPath& path, ClipKind kind, bool isEvenOdd) {
  if (kind == ClipKind::Frame && !IsInReach(path)) return in;
  const int depth = in ? in->depth + 1 : 1;
  if (depth > kDeepestClip) {
    ++m_leftOut;
    return in;
  }
  ObjectPtr outline = MakeShape(path, PathEnd::Close);
  // In a PDF, a clip without an area is meant to hide all.
  const bool hidesAll = !outline && m_dialect == Dialect::Pdf && !path.IsEmpty() && IsInReach(path);
  if (!outline && !hidesAll) return in;
  return &m_clips.emplace_back(Group{.parent = in,
                                     .depth = depth,
                                     .kind = kind,
                                     .outline = std::move(outline),
                                     .isEvenOdd = isEvenOdd,
                                     .hidesAll = hidesAll});
}

PaintedPage::Masked PaintedPage::Mask(Place in) {
  const int depth = in ? in->depth + 1 : 1;
  if (depth > kDeepestClip) {
    ++m_leftOut;
    return Masked{};
  }
  m_bytes += kObjectBytes;
  Group& content = m_clips.emplace_back(Group{.parent = in, .depth = depth + 1, .isContent = true});
  return {&m_clips.emplace_back(Group{.parent = in, .depth = depth, .content = &content}), &content};
}

PaintedPage::Place PaintedPage::LeaveMask(Place in, Place masked) {
  if (in == masked) return in->parent;
  if (in->hidesAll) return in;
  ObjectPtr outline = ZR_CreateOutlineObject(*in->outline, RenderFlags::None);
  m_bytes += kObjectBytes + ZR_CountOutline(*outline, false).points * kNodeBytes;
  // An outline is cut only once.
  const ClipKind kind = in->kind == ClipKind::Cut && IsPaintedIn(in) ? ClipKind::Uncut : in->kind;
  return &m_clips.emplace_back(Group{.parent = LeaveMask(in->parent, masked),
                                     .depth = in->depth - 1,
                                     .kind = kind,
                                     .outline = std::move(outline),
                                     .isEvenOdd = in->isEvenOdd});
}

// Adds the members with the clip around them, if that hides anything.
void PaintedPage::AddClipped(Group& clip, std::vector<ObjectPtr> members, long number,
                             std::vector<ObjectPtr>& objects) {
  const double rounding = m_dialect == Dialect::Pdf ? 0.01 : 0.5;  // writers of EPS write few decimals
  const bool isNeedless = clip.kind == ClipKind::Frame ? HidesNothing(*clip.outline, members, rounding)
                                                       : IsNeedless(*clip.outline, members);
  if (isNeedless) {
    std::ranges::move(members, std::back_inserter(objects));
    return;
  }
  if (members.size() == 1 && ZR_TakeFullClip(*clip.outline, *members[0])) {
    clip.outline->SetOwn(Attributes::FillRule, clip.isEvenOdd ? FillRule::EvenOdd : FillRule::Winding);
    if (clip.kind == ClipKind::Uncut) clip.outline->SetOwn(Attributes::CutDrawType, CutDrawType::PrintCutPrint);
    objects.push_back(std::move(clip.outline));
    return;
  }
  if (m_dialect == Dialect::PostScript) Trim(clip.outline, members);  // a PDF's clips have always kept their size
  objects.push_back(MakeClipped(clip, std::move(members), number ? number : ++m_nClipCount));
}

// Adds what is in a group, and in those below it. Masks and clips are numbered from the outside in, so a group takes
// its number before what lies in it does; a frame takes one in AddClipped, if it clips anything.
void PaintedPage::Collect(Group& group, std::vector<ObjectPtr>& objects) {
  long number = 0;
  if (group.content) {
    number = ++m_nMaskCount;
  } else if (group.outline && group.kind != ClipKind::Frame) {
    number = ++m_nClipCount;
  }
  if (group.hidesAll) return;
  std::vector<ObjectPtr> members, mask;
  for (auto& member : group.members) {
    if (Group* const* const clip = std::get_if<Group*>(&member)) {
      Collect(**clip, members);
    } else {
      members.push_back(std::move(std::get<ObjectPtr>(member)));
    }
  }
  ZR_JoinPaints(members);
  if (group.content) Collect(*group.content, mask);
  if (!mask.empty()) {
    ObjectPtr front = MakeGroup<CZR_VyrnObjectGroupFolder>("<ClipMask>", std::move(mask));
    front->SetCutDrawType(CutDrawType::PrintCutPrint);
    objects.push_back(
        MakeClipping(ZR_FormatText("<masked %d>", number), std::move(members), std::move(front), ClipMode::Mask));
  } else if (group.outline) {
    AddClipped(group, std::move(members), number, objects);
  } else {
    std::ranges::move(members, std::back_inserter(objects));
  }
}

// Shrinks a rectangular clip, such as the page's edge, to what it clips: else the group would be as large as the page.
// Holes in the clip stay.
void PaintedPage::Trim(ObjectPtr& outline, std::span<const ObjectPtr> members) {
  const CZR_DoubleRect& box = outline->GetBounds();
  const auto& paths = outline->GetPathList().GetPaths();
  if (!IsRectangleAround(*paths[0], box, 1e-6 * (1 + box.Width() + box.Height()))) return;
  double line = 0;  // how far a line may reach, with its corners
  CZR_DoubleRect all = members[0]->GetBounds();
  for (const ObjectPtr& member : members) {
    all.Include(member->GetBounds());
    member->Walk([&line](const CZR_VyrnObject& each) {
      if (!each.IsGroup() && ZR_HasVisibleStroke(each)) line = std::max(line, each.GetOwn(Attributes::StrokeWidth));
    });
  }
  if (!all.Overlaps(box)) return;
  const CZR_DoubleRect met{std::max(box.left, all.left - line), std::max(box.top, all.top - line),
                           std::min(box.right, all.right + line), std::min(box.bottom, all.bottom + line)};
  PaintedPath path;
  path.AddRect(met, kToUnits.GetInverse());
  ObjectPtr trimmed = MakeShape(path, PathEnd::Close);
  if (!trimmed) return;
  for (const auto& hole : paths | std::views::drop(1)) {
    trimmed->GetPathList().AddPathCopy(*hole, PathCopy::ResetOriginals);
  }
  trimmed->RecomputeBoundsFromPaths();
  outline = std::move(trimmed);
}

ObjectPtr PaintedPage::MakeClipped(Group& clip, std::vector<ObjectPtr> members, long number) const {
  const bool isPdf = m_dialect == Dialect::Pdf;
  const Paint fill{.color = CZR_Color(isPdf ? StandardColor::Black : StandardColor::White),
                   .isNonZero = !clip.isEvenOdd};
  SetLook(*clip.outline, &fill, nullptr);
  if (isPdf) clip.outline->SetOwn(Attributes::Name, "clippath");
  ObjectPtr front = MakeGroup<CZR_VyrnObjectGroupFolder>(isPdf ? "<ClipPath>" : "<ClipMask>", {});
  front->AddChild(std::move(clip.outline));
  if (clip.kind != ClipKind::Cut) front->SetCutDrawType(CutDrawType::PrintCutPrint);
  return MakeClipping(isPdf ? ZR_FormatText("<clipped %d>", number) : CZR_String("<clipped>"), std::move(members),
                      std::move(front), ClipMode::Path);
}

// Clips the drawing with its frame. Printers' marks outside are dropped, and a picture with its bleed is clipped. Many
// files state a frame that is too small by about a line's width, which clips nothing.
void PaintedPage::AddFrame(const CZR_DoubleRect& points, std::vector<ObjectPtr>& objects) {
  constexpr double kTolerated = 3;  // units
  const Point corner = kToUnits.TransformPoint({points.left, points.bottom}),
              other = kToUnits.TransformPoint({points.right, points.top});
  const CZR_DoubleRect tolerated{corner.x - kTolerated, corner.y - kTolerated, other.x + kTolerated,
                                 other.y + kTolerated};
  const auto isOutside = [&tolerated](const ObjectPtr& object) { return !tolerated.Overlaps(object->GetBounds()); };
  if (std::ranges::all_of(objects, isOutside)) return;
  m_besideFrame = long(std::erase_if(objects, isOutside));
  if (std::ranges::all_of(objects, [&](const auto& each) { return tolerated.Contains(each->GetBounds()); })) return;
  PaintedPath box;
  box.AddRect(points, {});
  Group clip{.kind = ClipKind::Frame, .outline = IsInReach(box) ? MakeShape(box, PathEnd::Close) : nullptr};
  if (!clip.outline) return;  // no page is so large, or so thin
  Trim(clip.outline, objects);
  ObjectPtr clipped = MakeClipped(clip, std::exchange(objects, {}), 0);
  objects.push_back(std::move(clipped));
}

ObjectPtr PaintedPage::Finish(const CZR_Path& file, const std::optional<CZR_DoubleRect>& frame) {
  std::vector<ObjectPtr> objects;
  Collect(m_page, objects);
  if (frame) AddFrame(*frame, objects);
  if (objects.empty()) return nullptr;
  ObjectPtr root = MakeGroup<CZR_VyrnObjectGroup>(file.GetFilename(), std::move(objects));
  if (m_dialect == Dialect::Pdf) DropPageClips(*root, GetPaintedArea(*root));
  if (m_hasContour) {  // only lines in that ink are cut, and folds
    root->Walk([](CZR_VyrnObject& each) {
      if (each.IsGroup() || each.GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutCut) return;
      const bool isFold = !ZR_GetFoldInk(each).empty();
      each.SetOwn(Attributes::CutDrawType, isFold ? CutDrawType::PrintCutCut : CutDrawType::PrintCutPrint);
    });
  }
  root->SetPosition(0, 0);
  return root;
}
