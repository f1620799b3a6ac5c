/*
 * Gathers outlines, pictures and groups into one tree of objects, with points turned into page
 * units, and judges the whole at the end. A drawing call goes through ToUnits, which counts and
 * tests the point, then through GetPaths to the current shape, which hangs in the innermost open
 * group. A failure is kept in a flag and in the importer's report, so callers can run on until
 * they ask HasStopped. BeginGroup and EndGroup must come in pairs, and Finish comes last, since it
 * gives the tree away.
 */
#include "formats/craft/ShapeBuilder.h"

#include <numbers>

#include "core/io/BitReaderLittleEndian.h"
#include "core/text/Unicode.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectShaping.h"
#include "generators/VyrnPatternFill.h"
#include "geometry/Arc.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "pathops/Inputs.h"
#include "raster/VyrnObjectImage.h"

namespace {

constexpr double kFarthest = 1e12;  // units; a surveyor's drawing counts from the equator
constexpr double kLargest = 1e6;    // units: the largest size of a drawing, and its largest distance from the origin

}  // namespace

// The root is the first entry of the stack, so Add has a parent before any group is begun.
ShapeBuilder::ShapeBuilder(CZR_VyrnObjectImporter& importer, ObjectKind root, const CZR_Matrix& toUnits)
    : m_importer(importer), m_toUnits(toUnits), m_root(ZR_NewContainer(root)), m_groups{m_root.get()} {}

CZR_VyrnPathList& ShapeBuilder::GetPaths() { return (m_shape ? *m_shape : BeginShape()).GetPathList(); }

// The whole report is replaced, so what was counted as left out before the failure is forgotten.
void ShapeBuilder::Fail(TextId problem) {
  if (!std::exchange(m_hasFailed, true)) GetReport() = {.problem = problem};
}

// Dividing what remains, rather than multiplying the count, cannot overflow: with 100 bytes left
// and 8 each, 12 pass and 13 fail. A negative count is caught before the cast would make it huge.
// The size of each must not be 0.
std::size_t ShapeBuilder::CheckCount(const CZR_BitReaderLittleEndian& reader, long count, std::size_t bytesEach) {
  if (reader.Failed() || count < 0 || std::size_t(count) > reader.GetRemaining() / bytesEach) Fail();
  return HasStopped() ? 0 : count;
}

void ShapeBuilder::BeginGroup(const CZR_String& name) {
  EndShape();
  // The root counts too, so the 65th group within another fails. It is pushed all the same, to
  // keep the caller's EndGroup in step.
  if (m_groups.size() > kDeepest) Fail(Text::kTooDeep);
  m_groups.push_back(&Add(ZR_NewContainer(ObjectKind::Group)));
  m_groups.back()->SetName(name);
}

CZR_VyrnObject* ShapeBuilder::EndGroup() {
  // This comes before the test for children, as it may remove the group's last shape.
  EndShape();
  CZR_VyrnObject* const group = m_groups.back();
  m_groups.pop_back();
  if (!group->GetChildren().empty()) return group;
  ZR_RemoveFromParent(*group, Leaving::WithOwnMatrix);
  return nullptr;
}

// The object is added even when it exceeds a limit, so that the reference is valid; the failure
// shows in HasStopped.
CZR_VyrnObject& ShapeBuilder::Add(ObjectPtr object) {
  m_objects += 1 + object->GetChildren().size();
  m_points += ZR_CountOutline(*object, true).points;
  if (m_objects > kMostObjects || m_points > kMostPoints) Fail(Text::kTooComplex);
  return *m_groups.back()->AddChild(std::move(object));
}

CZR_VyrnObject* ShapeBuilder::AddPicture(const CZR_Image& image, const CZR_DoubleRect& box) {
  auto picture = std::make_unique<CZR_VyrnObjectImage>();
  if (image.IsEmpty() || !picture->SetImage(image)) {
    ++GetReport().others;
    return nullptr;
  }
  CZR_VyrnObject& added = Add(std::move(picture));
  Fit(added, box);
  return &added;
}

void ShapeBuilder::Fit(CZR_VyrnObject& object, const CZR_DoubleRect& box) {
  // The size is negative along an axis that the matrix flips. With corners at 100 and 40 it is
  // -60: the object becomes 60 wide and its left side lies at 100 - 60 = 40.
  const Point corner = ToUnits({box.left, box.top}), size = ToUnits({box.right, box.bottom}) - corner;
  // A length of almost nothing, on either side, gives the factor 1: no division by zero, and no
  // object squeezed flat.
  const auto factor = [](double from, double to) { return std::min(from, to) > 1e-6 ? to / from : 1; };
  const CZR_DoubleRect now = object.GetBounds();
  ZR_Scale(object, factor(now.Width(), std::abs(size.x)), factor(now.Height(), std::abs(size.y)));
  object.SetPosition((corner.x + std::min(size.x, 0.0)) / kUnitsPerInch,
                     (corner.y + std::min(size.y, 0.0)) / kUnitsPerInch);
}

CZR_VyrnObject& ShapeBuilder::BeginShape() {
  EndShape();
  m_shape = &Add(ZR_NewShape());
  return *m_shape;
}

void ShapeBuilder::EndShape() {
  EndPath(PathEnd::CloseIfMeeting);
  // Bounds are computed anew once a shape, not after each curve. The flag is set only after a
  // curve was added, so there is a shape here.
  if (std::exchange(m_hasCurves, false)) {
    m_shape->GetPathList().RecomputeBounds();
    m_shape->RecomputeBoundsFromPaths();
  }
  CZR_VyrnObject* const shape = std::exchange(m_shape, nullptr);
  // The mark can be set before any shape exists, when the first point is already impossible. That
  // is counted as left out as well, with nothing to remove.
  if (!std::exchange(m_isImpossible, false)) return;
  m_hasLeftOut = true;
  ++GetReport().others;
  if (shape) ZR_RemoveFromParent(*shape, Leaving::WithOwnMatrix);
}

void ShapeBuilder::DropEmptyShape() {
  CZR_VyrnObject* const shape = m_shape;
  EndShape();
  if (shape && shape->GetPathList().GetPaths().empty()) ZR_RemoveFromParent(*shape, Leaving::WithOwnMatrix);
}

Point ShapeBuilder::ToUnits(Point point) {
  const Point units = m_toUnits.TransformPoint(point);
  if (++m_points > kMostPoints) Fail(Text::kTooComplex);
  // Written so that NaN, for which each comparison is false, is refused like a number that is too
  // large.
  if (std::abs(units.x) < kFarthest && std::abs(units.y) < kFarthest) return units;
  FailShape();
  return {};
}

void ShapeBuilder::FailShape() {
  if (m_leavesOutImpossible)
    m_isImpossible = true;
  else
    Fail();
}

void ShapeBuilder::MoveTo(Point to) {
  m_pen = to;
  // Converted before CanDraw is asked, because this very point may make the shape impossible. The
  // pen keeps the file's units, and moves even when nothing is drawn.
  const Point at = ToUnits(to);
  if (CanDraw()) GetPaths().MoveTo(PathEnd::CloseIfMeeting, at.x, at.y);
}

void ShapeBuilder::LineTo(Point to) {
  m_pen = to;
  const Point at = ToUnits(to);
  if (CanDraw()) GetPaths().LineTo(at.x, at.y);
}

void ShapeBuilder::CurveTo(Point control1, Point control2, Point to) {
  m_pen = to;
  const Point a = ToUnits(control1), b = ToUnits(control2), end = ToUnits(to);
  if (!CanDraw()) return;
  GetPaths().CurveTo(a.x, a.y, b.x, b.y, end.x, end.y);
  m_hasCurves = true;
}

void ShapeBuilder::AddCurves(std::span<const CZR_CubicBezier> curves) {
  // If a sub-path is open, the first curve continues from its current point, and the curve's own
  // start is not used.
  if (!curves.empty() && !GetPaths().GetCurrentPoint()) MoveTo(curves.front().start);
  for (const CZR_CubicBezier& curve : curves) CurveTo(curve.control1, curve.control2, curve.end);
}

void ShapeBuilder::AddPolyline(std::span<const Point> points, PathEnd end) {
  // Ends what is open, so that the first LineTo starts a new sub-path instead of joining the old
  // one.
  EndPath(PathEnd::CloseIfMeeting);
  for (const Point point : points) LineTo(point);
  EndPath(end);
}

void ShapeBuilder::AddEllipse(Point center, Point radii) {
  EndPath(PathEnd::CloseIfMeeting);
  AddCurves(ZR_ArcToCubics({center, radii}, std::numbers::pi, 2 * std::numbers::pi));
  EndPath(PathEnd::Close);
}

void ShapeBuilder::EndPath(PathEnd end) {
  if (m_shape) m_shape->GetPathList().EndPath(end);
}

static std::vector<CZR_VyrnObject*> ListDrawn(CZR_VyrnObject& root) {
  std::vector<CZR_VyrnObject*> drawn;
  root.Walk([&drawn](CZR_VyrnObject& object) {
    if (!object.GetPathList().GetPaths().empty()) drawn.push_back(&object);
  });
  return drawn;
}

static const CZR_DoubleRect& BoxOf(const CZR_VyrnObject* shape) { return shape->GetPathList().GetNodeBounds(); }

// Negated so that a box with NaN in it counts as too large.
static bool IsTooLarge(const CZR_DoubleRect& box) { return !(box.Width() < kLargest && box.Height() < kLargest); }

// Removes from `far` all shapes that continue the drawing, such as the next sheet of a plan: the gap to them is at most
// half the size of the drawing so far.
static void KeepWhatLiesNear(CZR_DoubleRect drawing, std::vector<CZR_VyrnObject*>& far) {
  // Each shape that is near enlarges the drawing, and with it the reach: 400 by 300 units reach
  // 200 far. A shape passed over before may then be near, so passes are repeated until one removes
  // nothing.
  const auto isNear = [&drawing](const CZR_VyrnObject* shape) {
    const double reach = std::max(drawing.Width(), drawing.Height()) / 2;
    if (!ZR_Inset(drawing, -reach).Overlaps(BoxOf(shape))) return false;
    drawing.Include(BoxOf(shape));
    return true;
  };
  while (std::erase_if(far, isNear) > 0) continue;
}

// A single stray point can make a drawing too large. So this removes the shapes that are too large themselves, and
// those far from the middle of the others. If that would be half of the drawing or more, all stay, and it is refused.
void ShapeBuilder::LeaveOutStrays() {
  std::vector<CZR_VyrnObject*> shapes = ListDrawn(*m_root), strays;
  std::ranges::copy_if(shapes, std::back_inserter(strays), IsTooLarge, BoxOf);
  std::erase_if(shapes, [](const CZR_VyrnObject* shape) { return IsTooLarge(BoxOf(shape)); });
  const std::size_t count = shapes.size();
  // With 5 shapes of a proper size, up to 5 too large ones go on from here. With 6 nothing is
  // removed, and Finish refuses the drawing for its size.
  if (count == 0 || strays.size() > count) return;
  // A median, unlike a mean, is hardly moved by a few shapes far away. Of 5 shapes it takes the
  // third, of 4 also the third. This reorders `shapes`, and x and y may come from different ones.
  const auto median = [&shapes](double Point::*axis) {
    const auto middle = shapes.begin() + std::ssize(shapes) / 2;
    const auto placeOf = [axis](const CZR_VyrnObject* shape) { return BoxOf(shape).Center().*axis; };
    std::ranges::nth_element(shapes, middle, {}, placeOf);
    return placeOf(*middle);
  };
  const Point middle{median(&Point::x), median(&Point::y)};
  // The drawing's box grows to hold all that is near. The others stay in `shapes`.
  CZR_DoubleRect drawing = ZR_BoxBetween(middle, middle);
  std::erase_if(shapes, [&drawing, around = ZR_BoxAround(middle, kLargest / 2)](const CZR_VyrnObject* shape) {
    const bool isNear = around.Contains(BoxOf(shape));
    if (isNear) drawing.Include(BoxOf(shape));
    return isNear;
  });
  KeepWhatLiesNear(drawing, shapes);
  // Nothing has been removed yet, so all stay by returning. Of 10 shapes, 4 far ones are given up,
  // but 5 are not.
  if (shapes.size() * 2 >= count) return;
  strays.insert(strays.end(), shapes.begin(), shapes.end());
  GetReport().others += std::ssize(strays);
  for (CZR_VyrnObject* object : strays) {  // with the groups that would be empty without them
    // Of two strays alone in a group, the first goes by itself; the second is then the only child,
    // and takes the group with it. The root is never removed.
    while (object->GetParent() != m_root.get() && object->GetParent()->GetChildren().size() == 1)
      object = object->GetParent();
    ZR_RemoveFromParent(*object, Leaving::WithOwnMatrix);
  }
}

ObjectPtr ShapeBuilder::Finish() {
  EndShape();
  CZR_DoubleRect all = ZR_UniteBoxes(ListDrawn(*m_root), BoxOf);
  // Only readers that asked for LeaveOutImpossible lose strays; for the others, a drawing that is
  // too large fails below.
  if (m_leavesOutImpossible && IsTooLarge(all)) {
    LeaveOutStrays();
    all = ZR_UniteBoxes(ListDrawn(*m_root), BoxOf);
  }
  const bool isDrawable = std::ranges::any_of(
      ListDrawn(*m_root), [](const CZR_VyrnObject* shape) { return shape->GetPathList().HasDrawablePath(); });
  if (!isDrawable && GetReport().problem == TextId{})
    GetReport().problem = m_hasLeftOut ? Text::kFileDamaged : Text::kNothingToImport;
  if (isDrawable && IsTooLarge(all)) Fail(Text::kTooComplex);
  if (!isDrawable || HasStopped()) return nullptr;
  GetReport().statesWidths = false;  // lines keep their width when the user makes the drawing smaller
  // The size is below the limit by now, so after the move all coordinates are too. A smaller
  // distance from the origin is kept.
  if (std::max(std::abs(all.left), std::abs(all.top)) > kLargest)
    m_root->ApplyMatrix(CZR_Matrix::Translation(-all.left, -all.top), TransformFlags::Bake);
  return std::move(m_root);
}

bool ZR_FillWithPattern(CZR_VyrnObject& shape, const PicturePtr& picture, double scale, Point origin) {
  if (!picture) return false;
  const CZR_Point<long> dpi = picture->GetResolution();
  // In doubles, a resolution of 0 does not divide an integer by zero. 300 pixels at 150 an inch
  // are 2 inches, and a scale of 0.5 makes tiles of 1 inch.
  const Point inches{double(picture->GetWidth()) / double(dpi.x), double(picture->GetHeight()) / double(dpi.y)};
  const PatternPtr pattern = CZR_VyrnPatternFill::FromPicture(picture, {.origin = origin, .size = inches * scale});
  return pattern && shape.SetPatternFill(pattern) && shape.SetFillType(FillType::Pattern);
}

CZR_String ZR_FromWindowsText(std::string_view text) {
  constexpr std::u16string_view kFrom128 = u"€ ‚ƒ„…†‡ˆ‰Š‹Œ Ž  ‘’“”•–—˜™š›œ žŸ";
  std::u16string letters;
  // Only bytes 128 to 159 differ from the first 256 code points of Unicode, so the table needs
  // exactly 32 letters, with spaces where none is assigned. Byte 147 takes entry 19, an opening
  // quotation mark.
  for (const unsigned char byte : text) letters += byte >= 128 && byte < 160 ? kFrom128[byte - 128] : char16_t(byte);
  return ZR_Utf16ToUtf8(letters);
}

CZR_Image ZR_FromWindowsPixels(const Bytes& bytes, long width, long height, long pixelBytes, long rowBytes) {
  CZR_Image image(width, height, 24);
  for (long y = 0; y < image.GetHeight(); ++y) {
    // Rows may be padded: 3 pixels of 3 bytes in rows of 12 leave 3 bytes unread. The test before
    // each pixel stops at one that is cut off. Copying in reverse turns blue, green, red into red,
    // green, blue.
    for (long x = 0, at = y * rowBytes; x < width && at + 3 <= std::ssize(bytes); ++x, at += pixelBytes)
      std::reverse_copy(bytes.begin() + at, bytes.begin() + at + 3, image.GetPixelAddress(x, y));
  }
  return image;
}
