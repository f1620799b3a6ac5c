#include "print/PageMarks.h"

#include <cmath>

#include "core/threads/MainQueue.h"
#include "core/xml/XmlWriter.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/DocumentHooks.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "output/VyrnImageExporter.h"

namespace {

std::vector<ObjectPtr> MakeMarkShapes(const CZR_VyrnPage& page, bool withNumbers) {
  std::optional<BuiltMarks> marks;
  ZR_CallOnMain([&] {
    const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
    if (cutter) marks = ZR_BuildPageMarks(*cutter, const_cast<CZR_VyrnPage&>(page));
    if (marks && withNumbers) marks->AddNumberShapes();
  });
  return marks ? std::move(marks->shapes) : std::vector<ObjectPtr>();
}

void WriteMarkSettings(CZR_XmlWriter& writer) {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  const CZR_VyrnRegMarks* const marks = cutter ? cutter->GetSettings().GetRegMarks() : nullptr;
  if (!marks) return;
  writer.WriteText("<regmark");
  marks->WriteXml(writer);
  writer.WriteText(" ></regmark>");
}

constexpr double kClear = 0.1 * kUnitsPerInch;  // the room that the cutter's sensor needs around a mark

// Visits the zone around each line that the mark is drawn with.
void ForEachZone(const CZR_VyrnObject& mark, double clear, const std::function<void(const CZR_DoubleRect&)>& visit) {
  ZR_VisitDrawnPaths(mark, [&](const CZR_VyrnPath& path) {
    const std::vector<Point> points = path.Flatten({.step = 1});
    for (std::size_t i = 1; i < points.size(); ++i) visit(ZR_Inset(ZR_BoxBetween(points[i - 1], points[i]), -clear));
  });
}

bool GoAround(const CZR_DoubleRect& outer, const CZR_DoubleRect& inner) {
  return outer.left < inner.left && outer.top < inner.top && outer.right > inner.right && outer.bottom > inner.bottom;
}

// Whether that part of the picture has anything darker than a pale tint, which would hide no mark.
bool HasPrintIn(const CZR_DrawContext& picture, const CZR_Rect& pixels) {
  constexpr int kPale = 200;
  for (long y = std::max(pixels.top, 0L); y < std::min(pixels.bottom, picture.GetPixelHeight()); ++y) {
    const std::uint8_t* const row = picture.GetPixelData() + y * picture.GetStride();
    for (long x = std::max(pixels.left, 0L); x < std::min(pixels.right, picture.GetPixelWidth()); ++x) {
      const std::uint8_t* const pixel = row + 4 * x;
      if ((pixel[0] + 2 * pixel[1] + pixel[2]) / 4 < kPale) return true;
    }
  }
  return false;
}

bool HasPrintOnMark(const CZR_VyrnImageExporter& print, const CZR_VyrnObject& mark, double clear) {
  const CZR_Matrix& toPixels = print.GetTransform();
  const CZR_DoubleRect frame = ZR_MapBox(toPixels, ZR_Inset(mark.GetBounds(), -clear));
  CZR_DrawContext picture;
  if (!picture.CreateSurface(long(frame.Width()) + 1, long(frame.Height()) + 1, SurfaceKind::Argb)) return false;
  picture.FillAll(CZR_Color(1.0, 1.0, 1.0));
  picture.Translate(-frame.left, -frame.top);
  print.DrawPage(picture);
  picture.Flush();
  bool isCovered = false;
  ForEachZone(mark, clear, [&](const CZR_DoubleRect& zone) {
    const CZR_DoubleRect box = ZR_MovedBox(ZR_MapBox(toPixels, zone), {-frame.left, -frame.top});
    isCovered = isCovered || HasPrintIn(picture, {long(std::ceil(box.left)), long(std::ceil(box.top)), long(box.right),
                                                  long(box.bottom)});
  });
  return isCovered;
}

// Moves one edge of the room so that the zone lies outside: the edge that leaves the most room.
void KeepClear(CZR_DoubleRect& room, const CZR_DoubleRect& zone) {
  if (!room.Overlaps(zone)) return;
  CZR_DoubleRect best{};
  for (const CZR_DoubleRect& rest : {CZR_DoubleRect{zone.right, room.top, room.right, room.bottom},
                                     {room.left, zone.bottom, room.right, room.bottom},
                                     {room.left, room.top, zone.left, room.bottom},
                                     {room.left, room.top, room.right, zone.top}}) {
    const bool isSound = rest.Width() > 0 && rest.Height() > 0;
    if (isSound && rest.Width() * rest.Height() > best.Width() * best.Height()) best = rest;
  }
  room = best;
}

// The room, in inches, where artwork touches no mark.
std::optional<CZR_DoubleRect> FindRoom(const BuiltMarks& marks, const CZR_VyrnDocument& document) {
  const DocumentMat& mat = document.GetMat();
  const CZR_DoubleRect printable = ZR_GetPageFormat(document).GetPrintableOnMat(mat);
  const CZR_DoubleRect onMat{0, 0, mat.GetOrientedMatSize().x, mat.GetOrientedMatSize().y};
  CZR_DoubleRect room = ZR_ScaledBox(ZR_Intersect(ZR_Intersect(marks.rectangle, printable), onMat), kUnitsPerInch);
  for (const ObjectPtr& shape : marks.shapes)
    ForEachZone(*shape, kClear, [&room](const CZR_DoubleRect& zone) { KeepClear(room, zone); });
  if (room.Width() <= 0 || room.Height() <= 0) return std::nullopt;
  return ZR_ScaledBox(room, 1 / kUnitsPerInch);
}

// The shortest way of the box into the room; none: the box is too large.
std::optional<Point> FindWayInto(const CZR_DoubleRect& room, const CZR_DoubleRect& box) {
  if (box.Width() > room.Width() || box.Height() > room.Height()) return std::nullopt;
  return Point{std::clamp(0.0, room.left - box.left, room.right - box.right),
               std::clamp(0.0, room.top - box.top, room.bottom - box.bottom)};
}

}  // namespace

MarkSetting ZR_GetMarkPaper(const CZR_VyrnDocument& document) {
  const PageFormat sheet = ZR_GetPageFormat(document).AsFed(document.GetMat());
  return {.paper = sheet.paper, .printable = sheet.printable};
}

std::optional<CZR_DoubleRect> ZR_FindRoomInMarks(CZR_VyrnPage& page) {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  if (!cutter || !page.GetDocument().GetCutPlan().showsMarks) return std::nullopt;
  MarkSetting paper = ZR_GetMarkPaper(page.GetDocument());
  paper.artwork = {1, 1, 2, 2};
  const std::optional<BuiltMarks> marks = cutter->BuildMarks(page, paper);
  paper.artwork = {1, 1, 3, 3};  // marks that go around the artwork move with it
  if (!marks || cutter->BuildMarks(page, paper)->rectangle != marks->rectangle) return std::nullopt;
  return FindRoom(*marks, page.GetDocument());
}

bool ZR_HasPrintOnMarks(const CZR_VyrnPage& page, const BuiltMarks& marks, MarkKind foundBy, bool onlySelected) {
  constexpr long kDpi = 100;
  // A cutter needs room around a mark; people tell it from artwork that is near. Artwork that was placed as near as
  // kClear allows is not asked about.
  const double clear = foundBy == MarkKind::ByCutter ? 0.8 * kClear : 0.01 * kUnitsPerInch;
  std::vector<CZR_VyrnObject*> printed;
  ZR_CollectPrintable(const_cast<CZR_VyrnPage&>(page).GetRoot(), printed);
  // Marks around the artwork are already as far from all that is cut as the user wants. What is only printed, such as a
  // photo, was not counted for them, and may lie on them.
  if (GoAround(marks.rectangle, marks.area)) {
    const CZR_DoubleRect artwork = ZR_Inset(ZR_ScaledBox(marks.area, kUnitsPerInch), -0.01);  // grown by rounding
    std::erase_if(printed, [&artwork](const auto* object) { return artwork.Contains(object->GetBounds()); });
  }
  std::vector<const CZR_VyrnObject*> inDoubt;  // the marks near which something is painted, with its stroke and shadow
  for (const ObjectPtr& mark : marks.shapes) {
    const CZR_DoubleRect box = ZR_Inset(mark->GetBounds(), -clear);
    if (std::ranges::any_of(printed, [&](const auto* object) { return box.Overlaps(ZR_GetPaintedBox(*object)); }))
      inDoubt.push_back(mark.get());
  }
  if (inDoubt.empty()) return false;
  const CZR_VyrnImageExporter print(page, {.dpi = kDpi, .selectionOnly = onlySelected});
  return std::ranges::any_of(inDoubt, [&](const auto* mark) { return HasPrintOnMark(print, *mark, clear); });
}

// A file has told where the marks are.
static bool IsPlacedByPage(const CZR_VyrnPage& page) { return page.GetRegMarks().kind != PageRegMarks::None; }

static CZR_DoubleRect BoxOf(const BuiltMarks& marks) {
  CZR_DoubleRect box = marks.corners.empty() ? marks.rectangle : marks.corners[0].box;
  for (const BuiltMarks::CornerMark& mark : marks.corners) box.Include(mark.box);
  return box;
}

// Marks go around what is cut. Where print would lie on them, as a photograph does that a heart is cut out of, they go
// around all that is printed.
static std::optional<BuiltMarks> BuildAround(const CZR_VyrnCutter& cutter, CZR_VyrnPage& page, MarkSetting paper) {
  std::optional<BuiltMarks> marks = cutter.BuildMarks(page, paper);
  if (!marks || IsPlacedByPage(page) || !GoAround(marks->rectangle, marks->area) ||
      !ZR_HasPrintOnMarks(page, *marks, cutter.GetSettings().GetMarkKind(), paper.selectedOnly))
    return marks;
  std::vector<CZR_VyrnObject*> printed;
  ZR_CollectPrintable(page.GetRoot(), printed);
  paper.artwork = marks->area;
  for (const CZR_VyrnObject* const object : printed) {
    if (!paper.selectedOnly || object->IsSelected())
      paper.artwork->Include(ZR_ScaledBox(ZR_GetPaintedBox(*object), 1 / kUnitsPerInch));
  }
  return cutter.BuildMarks(page, paper);
}

// Builds the marks as if the artwork filled the paper, so that they lie along the edge of the printable area. A print
// keeps them by the size of that artwork. None: the marks have fixed places.
static std::optional<BuiltMarks> BuildInside(const CZR_VyrnCutter& cutter, CZR_VyrnPage& page, MarkSetting paper,
                                             const BuiltMarks& around) {
  paper.isInsidePage = true;
  paper.artwork = around.area;
  const std::optional<BuiltMarks> inside = cutter.BuildMarks(page, paper);
  if (!inside || inside->rectangle == around.rectangle) return std::nullopt;
  const double halfLine = cutter.GetSettings().GetRegMarks()->GetValues().thickness / 25.4 / 2;
  const CZR_DoubleRect printable = ZR_Inset(ZR_GetRoomForMarks(page.GetDocument()), halfLine);
  const CZR_DoubleRect from = BoxOf(around), to = ZR_Intersect(BoxOf(*inside), printable);
  const auto [left, top, right, bottom] = around.area;
  paper.isInsidePage = false;
  paper.artwork = {left + to.left - from.left, top + to.top - from.top, right + to.right - from.right,
                   bottom + to.bottom - from.bottom};
  return cutter.BuildMarks(page, paper);
}

std::optional<BuiltMarks> ZR_BuildPageMarks(const CZR_VyrnCutter& cutter, CZR_VyrnPage& page, bool onlySelected) {
  MarkSetting paper = ZR_GetMarkPaper(page.GetDocument());
  paper.selectedOnly = onlySelected;
  std::optional<BuiltMarks> around = BuildAround(cutter, page, paper);
  const CZR_DoubleRect printable = ZR_GetRoomForMarks(page.GetDocument());
  if (!around || IsPlacedByPage(page) || around->GetOverhang(printable) == CZR_DoubleRect{0, 0, 0, 0}) return around;
  std::optional<BuiltMarks> aroundCut = cutter.BuildMarks(page, paper);
  std::optional<BuiltMarks> inside = BuildInside(cutter, page, paper, *around);
  const bool isSound = inside && inside->rectangle.Contains(aroundCut->area) &&
                       !ZR_HasPrintOnMarks(page, *inside, cutter.GetSettings().GetMarkKind(), onlySelected);
  if (isSound) return inside;
  if (FindWayInto(printable, BoxOf(*around))) return around;
  return aroundCut;  // on a photograph that leaves them no room, marks may still be found
}

std::optional<Point> ZR_FindWayToMarks(const CZR_VyrnCutter& cutter, CZR_VyrnPage& page, bool onlySelected) {
  const CZR_VyrnDocument& document = page.GetDocument();
  MarkSetting paper = ZR_GetMarkPaper(document);
  paper.selectedOnly = onlySelected;
  const std::optional<BuiltMarks> around = BuildAround(cutter, page, paper);
  const std::optional<BuiltMarks> inside = around ? BuildInside(cutter, page, paper, *around) : std::nullopt;
  if (!inside) return std::nullopt;
  // The artwork moves together with the marks around it, or else between those at the edge of the paper.
  const std::optional<Point> withMarks = FindWayInto(ZR_GetRoomForMarks(document), BoxOf(*around));
  const std::optional<CZR_DoubleRect> room = FindRoom(*inside, document);
  const std::optional<Point> between = room ? FindWayInto(*room, around->area) : std::nullopt;
  const bool isBetweenNearer = !withMarks || (between && ZR_Distance({}, *between) < ZR_Distance({}, *withMarks));
  const std::optional<Point>& way = isBetweenNearer ? between : withMarks;
  return way == Point{} ? std::nullopt : way;
}

void ZR_OfferMarksToFiles() {
  ZR_DocumentHooks().regMarks = MakeMarkShapes;
  ZR_DocumentHooks().writeMarkSettings = WriteMarkSettings;
}
