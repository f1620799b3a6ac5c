#include "formats/postscript/PaintedPage.h"

#include "document/Grouping.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/objects/VyrnObjectShape.h"
#include "draw/VyrnGradient.h"
#include "geometry/Lines.h"
#include "raster/VyrnObjectImage.h"

namespace {

using Step = PaintedPath::Step;

constexpr double kUnitsPerPoint = 96.0 / 72;
constexpr CZR_Matrix kToUnits = CZR_Matrix::Affine(kUnitsPerPoint, 0, 0, -kUnitsPerPoint, 0, 0);
constexpr CZR_DoubleRect kReach{-1e7, -1e7, 1e7, 1e7};
constexpr int kDeepestClip = 60;
constexpr std::size_t kObjectBytes = 1000, kNodeBytes = 100, kPictureBytes = 100'000;

GradientPtr InUnits(const CZR_VyrnGradient& inPoints) {
  const auto gradient = std::make_shared<CZR_VyrnGradient>(inPoints);
  gradient->m_base = gradient->m_applied = gradient->m_displayed = inPoints.m_base.Mapped(kToUnits);
  return gradient;
}

void SetLook(CZR_VyrnObject& shape, const Paint* fill, const CZR_Color* stroke) {
  shape.SetOwn(Attributes::FillType, !fill ? FillType::None : fill->gradient ? FillType::Gradient : FillType::Color);
  shape.SetOwn(Attributes::StrokeType, stroke ? StrokeType::Color : StrokeType::None);
  if (fill) shape.SetOwn(Attributes::FillColor, fill->color);
  if (fill && fill->gradient) shape.SetOwn(Attributes::Gradient, InUnits(*fill->gradient));
  if (stroke) shape.SetOwn(Attributes::StrokeColor, *stroke);
}

template <class Kind>
ObjectPtr MakeGroup(const CZR_String& name, std::vector<ObjectPtr> members) {
  ObjectPtr group = std::make_unique<Kind>();
  group->SetOwn(Attributes::Name, name);
  std::vector<PlacedChild> placed;  // AddChildren would walk all that is below, again at each level
  for (ObjectPtr& member : members) placed.push_back({placed.size(), std::move(member)});
  group->PutBackChildren(std::move(placed));
  return group;
}

bool HidesNothing(const CZR_VyrnObject& rectangle, std::span<const ObjectPtr> objects) {
  constexpr double kRounding = 0.01;
  const CZR_DoubleRect& box = rectangle.GetBounds();
  const CZR_DoubleRect wider{box.left - kRounding, box.top - kRounding, box.right + kRounding, box.bottom + kRounding};
  const Point corner = rectangle.GetPathList().GetPath(0)->GetFirstPoint()->position;
  const bool isUpright =
      (corner.x == box.left || corner.x == box.right) && (corner.y == box.top || corner.y == box.bottom);
  return isUpright && std::ranges::all_of(objects, [&](const auto& each) { return wider.Contains(each->GetBounds()); });
}

}  // namespace

void PaintedPath::MoveTo(Point to) {
  if (!IsEmpty() && m_nodes.back().step == Step::Move) m_nodes.pop_back();
  m_nodes.push_back({m_start = m_current = to, Step::Move});
}

bool PaintedPath::Continue(Point to) {
  if (!IsEmpty() && m_nodes.back().step == Step::Close) MoveTo(m_start);
  m_current = to;
  return !IsEmpty();
}

void PaintedPath::LineTo(Point to) {
  if (Continue(to)) m_nodes.push_back({to, Step::Line});
}

void PaintedPath::CurveTo(Point control1, Point control2, Point to) {
  if (Continue(to))
    m_nodes.insert(m_nodes.end(), {{control1, Step::Control}, {control2, Step::Control}, {to, Step::Curve}});
}

void PaintedPath::Close() {
  if (IsEmpty() || m_nodes.back().step == Step::Close || m_nodes.back().step == Step::Move) return;
  m_nodes.push_back({m_current = m_start, Step::Close});
}

void PaintedPath::AddRect(const CZR_DoubleRect& rect, const CZR_Matrix& matrix) {
  MoveTo(matrix.TransformPoint({rect.left, rect.top}));
  for (const Point corner : {Point{rect.right, rect.top}, {rect.right, rect.bottom}, {rect.left, rect.bottom}}) {
    LineTo(matrix.TransformPoint(corner));
  }
  Close();
}

void PaintedPath::Append(const PaintedPath& other) {
  m_nodes.insert(m_nodes.end(), other.m_nodes.begin(), other.m_nodes.end());
  m_start = other.m_start;
  m_current = other.m_current;
}

// Null: there is nothing to it.
ObjectPtr PaintedPage::MakeShape(const PaintedPath& path, PathEnd openEnds) {
  const std::span<const PaintedPath::Node> nodes = path.GetNodes();
  if (nodes.size() < 2) return nullptr;
  if (!std::ranges::all_of(nodes, [](const auto& node) { return kReach.Contains(node.at); })) {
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
  if (in && in->members.empty()) Put(in->parent, in);
  (in ? *in : m_page).members.push_back(std::move(member));
}

void PaintedPage::Add(Place in, const PaintedPath& path, const Paint* fill, const CZR_Color* stroke) {
  ObjectPtr shape = MakeShape(path, stroke ? PathEnd::CloseIfMeeting : PathEnd::Close);
  if (!shape) return;
  if (fill && stroke && !std::ranges::all_of(shape->GetPathList().GetPaths(), &CZR_VyrnPath::IsClosed)) {
    Add(in, path, std::exchange(fill, nullptr), nullptr);  // its area has an edge that its line has not
  }
  if (fill && fill->gradient) m_bytes += fill->gradient->GetStops().size() * sizeof(CZR_VyrnGradientStop);
  SetLook(*shape, fill, stroke);
  Put(in, std::move(shape));
}

void PaintedPage::AddImage(Place in, const CZR_Image& image, const CZR_Matrix& fromPixels) {
  const CZR_Matrix matrix = CZR_Matrix::Multiply(fromPixels, kToUnits);
  auto object = std::make_unique<CZR_VyrnObjectImage>();
  const bool isShown =
      std::isnormal(matrix.GetDeterminant()) && kReach.Contains(matrix.TransformPoint({})) && object->SetImage(image);
  m_bytes += kPictureBytes + 2 * image.GetPixels().size();
  if (isShown) object->Transform(matrix, TransformFlags::Store);
  if (!isShown || !kReach.Contains(object->GetBounds())) return void(++m_leftOut);
  Put(in, std::move(object));
}

void PaintedPage::FillClip(Place in, const Paint& fill) {
  if (!in) return void(++m_leftOut);
  PaintedPath box;
  box.AddRect(in->mask->GetBounds(), kToUnits.GetInverse());
  Add(in, box, &fill, nullptr);
}

PaintedPage::Place PaintedPage::Clip(Place in, const PaintedPath& path, bool isFrame) {
  const int depth = in ? in->depth + 1 : 1;
  if (depth > kDeepestClip) ++m_leftOut;
  ObjectPtr mask = depth > kDeepestClip ? nullptr : MakeShape(path, PathEnd::Close);
  return mask ? &m_clips.emplace_back(Group{in, depth, isFrame, std::move(mask)}) : in;
}

void PaintedPage::Collect(Group& group, std::vector<ObjectPtr>& objects) {
  std::vector<ObjectPtr> members;
  for (auto& member : group.members) {
    if (Group* const* const clip = std::get_if<Group*>(&member)) {
      Collect(**clip, members);
    } else {
      members.push_back(std::move(std::get<ObjectPtr>(member)));
    }
  }
  if (!group.mask || (group.isFrame && HidesNothing(*group.mask, members))) {
    std::ranges::move(members, std::back_inserter(objects));
    return;
  }
  const Paint white{CZR_Color(StandardColor::White)};
  SetLook(*group.mask, &white, nullptr);
  members.push_back(MakeGroup<CZR_VyrnObjectGroupFolder>("<ClipMask>", {}));
  members.back()->AddChild(std::move(group.mask));
  members.back()->SetCutDrawType(CutDrawType::PrintCutPrint);
  objects.push_back(MakeGroup<CZR_VyrnObjectGroup>("<clipped>", std::move(members)));
  objects.back()->SetOwn(Attributes::ClipMode, int(ClipMode::Path));
}

ObjectPtr PaintedPage::Finish(const CZR_Path& file) {
  std::vector<ObjectPtr> objects;
  Collect(m_page, objects);
  if (objects.empty()) return nullptr;
  ObjectPtr root = MakeGroup<CZR_VyrnObjectGroup>(file.GetFilename(), std::move(objects));
  root->SetLibrary(file.GetFilename());
  root->SetPosition(0, 0);
  return root;
}
