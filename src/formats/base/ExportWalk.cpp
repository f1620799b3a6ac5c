#include "formats/base/ExportWalk.h"

#include "core/threads/Stopping.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObjectDash.h"
#include "document/style/VyrnStrokePattern.h"
#include "draw/DrawContext.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "pathops/ClipWindow.h"
#include "pathops/Crop.h"
#include "raster/VyrnObjectImage.h"

namespace {

class Walk {
 public:
  struct Place {
    bool forced = false;      // the object goes out, whether it is selected or not
    bool flat = false;        // no groups
    bool inClipPath = false;  // only outlines count
    bool isClipped = false;
  };

  Walk(const ExportSheet& sheet, const CZR_VyrnExportOptions& options, ExportTarget::Abilities abilities,
       ExportTarget& target)
      : m_sheet(sheet), m_options(options), m_abilities(abilities), m_target(target) {}

  void AddAll(std::span<const ObjectPtr> objects, Place place) {
    for (const ObjectPtr& object : objects) Add(*object, place);
  }

  void Add(const CZR_VyrnObject& object, Place place) {
    ZR_StopIfAsked();
    if (!object.IsVisible() || ZR_CarriesText(object)) return;
    if (!object.GetChildren().empty()) return AddGroup(object, place);
    if (place.isClipped && ZR_GoesAlongEdge(object)) return;  // AddGroup adds it after the group, unclipped
    if (m_options.m_bSelectionOnly && !place.forced && !object.IsSelected()) return;
    if (!ZR_IsFinite(object.GetVisualBounds())) return;
    const CZR_VyrnObjectImage* const image = ZR_AsImage(object);
    if (!image || place.inClipPath) return AddShape(object, place);
    if (m_abilities.images && (!m_sheet.isTile || m_sheet.area.Overlaps(image->GetBounds()))) m_target.AddImage(*image);
  }

 private:
  void AddGroup(const CZR_VyrnObject& group, Place place) {
    const ClipMode how = group.GetOwn(Attributes::ClipMode);
    const bool clips = how != ClipMode::None;
    std::span<const ObjectPtr> members = group.GetChildren();
    if (clips) members = members.first(members.size() - 1);  // the frontmost one is the clip
    if (clips && m_abilities.clipping && !place.inClipPath) {
      m_target.BeginClipping(how, group);
      Add(*group.GetChildren().back(), {.forced = true, .flat = true, .inClipPath = how == ClipMode::Path});
      m_target.BeginClipped(how);
      const bool isOutermost = !std::exchange(place.isClipped, true);
      AddAll(members, place);
      m_target.EndClipped();
      place.isClipped = false;
      if (!isOutermost) return;  // the outermost clip adds what goes along edges in all groups below it
      for (const CZR_VyrnObject* const piece : ZR_GetSeenAlongEdges(group)) Add(*piece, place);
      return;
    }
    // A clip path can hold only outlines, and some writers know no clips: there the members go out as they are.
    if (!place.flat) m_target.BeginGroup(group.GetOwn(Attributes::Name));
    AddAll(members, place);
    if (!place.flat) m_target.EndGroup();
  }

  // The paths of an object: those of its dashes, where the target cannot draw dashes itself.
  void ListPaths(const CZR_VyrnObject& object, bool asDashes) {
    m_paths.clear();
    if (asDashes) {
      m_dashes.emplace().SetSource(object);
      m_dashes->GetPathList().AddPathsTo(m_paths, false);
    } else {
      object.GetRenderPathList(RenderFlags::All).AddPathsTo(m_paths, ZR_IsBlackout(object, RenderFlags::All));
    }
  }

  void AddShape(const CZR_VyrnObject& object, Place place) {
    const CZR_DoubleRect& box = object.GetRenderPathList(RenderFlags::All).GetCurveBounds();
    if (m_sheet.isTile && !m_sheet.area.Overlaps(box)) return;
    const bool crossesEdge = m_sheet.isTile && !m_sheet.area.Contains(box);
    // Holes are single points: the dashes of the line along which they lie are not theirs.
    const bool mayBeDashed = !place.inClipPath && ZR_GetEffectLook(object) != EffectLook::Holes;
    const CZR_VyrnStrokePattern* const pattern = mayBeDashed ? ZR_GetDashes(object) : nullptr;
    ExportShape shape{GetLook(object), {}, pattern != nullptr};
    // Dashes are laid before a crop: else they would start at the tile's edge, and run along it.
    const bool asDashes = pattern && (crossesEdge || !m_abilities.dashes);
    if (pattern && !asDashes) shape.dashes = pattern->GetLengths();
    ListPaths(object, asDashes);
    std::array<ObjectPtr, 2> parts;  // own the paths in m_paths
    if (crossesEdge) {
      constexpr bool kAreas = true, kLines = false;
      parts = {Crop(object, kAreas), Crop(object, kLines)};
      m_paths.clear();
      for (const ObjectPtr& part : parts) {
        if (part) part->Walk([this](const CZR_VyrnObject& each) { each.GetPathList().AddPathsTo(m_paths, false); });
      }
    }
    const bool fillsAll =
        place.inClipPath || shape.isDashed || object.GetOwn(Attributes::FillsOpen) || !m_options.openPathsApart;
    SendPaths(shape, fillsAll);
  }

  // Areas come first, then lines, which have no fill.
  void SendPaths(ExportShape& shape, bool fillsAll) {
    const auto firstLine = std::ranges::stable_partition(
        m_paths, [fillsAll](const CutPath& each) { return fillsAll || each.path->IsClosed(); });
    shape.paths = {m_paths.begin(), firstLine.begin()};
    if (!shape.paths.empty()) m_target.AddShape(shape);
    shape.areLines = true;
    shape.paths = firstLine;
    if (!shape.paths.empty()) m_target.AddShape(shape);
  }

  // The object whose colours and lines are exported. Holes and stones do not look like the shape to which they belong:
  // as on the mat, holes are black, and stones have their own colour.
  const CZR_VyrnObject& GetLook(const CZR_VyrnObject& object) {
    const EffectLook look = ZR_GetEffectLook(object);
    if (look != EffectLook::Holes && look != EffectLook::Stones) return object;
    const bool areStones = look == EffectLook::Stones;
    const CZR_Color& color = object.GetOwn(Attributes::FillColor);
    m_look.SetName(object.GetOwn(Attributes::Name));
    m_look.SetCutDrawType(object.GetOwn(Attributes::CutDrawType));
    m_look.SetFillType(areStones ? FillType::Color : FillType::None);
    m_look.SetFillColor(color);
    m_look.SetStrokeType(areStones && !color.IsWhite() ? StrokeType::None : StrokeType::Color);
    m_look.SetStrokeColor(areStones ? CZR_Color(0xAA, 0xAA, 0xAA) : CZR_Color());  // white ones are seen on white, too
    m_look.SetStrokeWidth(areStones ? 0.5 : 2);
    return m_look;
  }

  // Gives the part of the paths that lies on the tile. Areas are closed along its edges; lines just end there.
  ObjectPtr Crop(const CZR_VyrnObject& object, bool closed) const {
    CZR_VyrnObjectShape kind;
    ZR_CopyFillingTo(object, kind, RenderFlags::All);
    for (const CutPath& each : m_paths) {
      if (each.path->IsClosed() == closed) kind.GetPathList().AddPathCopy(*each.path, PathCopy::ResetOriginals);
    }
    return kind.GetPathList().GetPaths().empty() ? nullptr : ZR_Crop(kind, m_sheet.area, closed);
  }

  const ExportSheet& m_sheet;
  const CZR_VyrnExportOptions& m_options;
  const ExportTarget::Abilities m_abilities;
  ExportTarget& m_target;
  std::vector<CutPath> m_paths;                // of the present shape
  std::optional<CZR_VyrnObjectDash> m_dashes;  // owns the dashes in m_paths, where the target draws none
  CZR_VyrnObjectShape m_look;                  // the look of stones or holes
};

std::vector<ExportSheet> ListSheets(const CZR_VyrnPage& page, const CZR_VyrnExportOptions& options) {
  if (!options.m_bTiles || page.tiling.tiles.size() < 2) {
    const Point mat = page.GetDocument().GetMat().GetOrientedMatSize() * kUnitsPerInch;
    return {{.area = options.m_area.value_or(CZR_DoubleRect{0, 0, mat.x, mat.y})}};
  }
  std::vector<ExportSheet> sheets;
  for (const CZR_VyrnTilingData_Tile& tile : page.tiling.tiles) sheets.push_back({page.tiling.GetCutRect(tile), true});
  return sheets;
}

}  // namespace

WriteResult ZR_ExportSheets(const CZR_VyrnPage& page, CZR_VyrnExportOptions& options,
                            const std::function<WriteResult(const ExportSheet& sheet, int number)>& write) {
  WriteResult all;
  for (int number = 0; const ExportSheet& sheet : ListSheets(page, options)) {
    options.m_dExportWidth = sheet.GetInches().x;
    options.m_dExportHeight = sheet.GetInches().y;
    const WriteResult one = write(sheet, ++number);
    if (all) all = one;
  }
  return all;
}

bool ExportShape::HasStroke() const {
  const StrokeType type = object.GetOwn(Attributes::StrokeType);
  return type == StrokeType::Color || (type == StrokeType::Pen && object.GetOwn(Attributes::StrokePen));
}

FillType ExportShape::GetFillType() const {
  if (isDashed || areLines || ZR_CarriesText(object) || ZR_GetEffectLook(object) == EffectLook::Lines)
    return FillType::None;
  const FillType type = object.GetOwn(Attributes::FillType);
  const bool isComplete = type == FillType::Color || (type == FillType::Pattern && object.GetPatternObject()) ||
                          (type == FillType::Gradient && object.GetOwn(Attributes::Gradient));
  return isComplete ? type : FillType::None;
}

CZR_Image ZR_RenderPatternFill(const CZR_VyrnObject& object, double dpi) {
  constexpr double kMostPixels = 4096;  // a side
  constexpr double kLeastDpi = 192;
  dpi = std::max(dpi, kLeastDpi);
  const CZR_VyrnObject* const pattern = object.GetPatternObject();
  const CZR_DoubleRect& box = object.GetBounds();
  const auto pixels = [&](double units) { return std::min(std::ceil(units / kUnitsPerInch * dpi), kMostPixels); };
  const double width = pixels(box.Width()), height = pixels(box.Height());
  CZR_DrawContext context;
  if (!pattern || !(width * height > 0) || !context.CreateSurface(long(width), long(height), SurfaceKind::Argb))
    return {};
  context.Scale(width / box.Width(), height / box.Height());
  // The pattern's tiles cover the object's size, from the pattern's own corner on.
  context.Translate(-pattern->GetBounds().left, -pattern->GetBounds().top);
  pattern->DrawExtra(context, DrawFlags::Fill | DrawFlags::FullResolution);
  CZR_Image image = context.CreateImage();
  image.SetHasAlpha(true);
  return image;
}

void ZR_WalkForExport(const CZR_VyrnPage& page, const ExportSheet& sheet, const CZR_VyrnExportOptions& options,
                      ExportTarget::Abilities abilities, ExportTarget& target) {
  Walk walk(sheet, options, abilities, target);
  walk.AddAll(page.GetRoot().GetChildren(), {});
  if (options.m_regMarks.empty() || sheet.isTile) return;
  target.BeginMarks();
  for (const CZR_VyrnObject* mark : options.m_regMarks) walk.Add(*mark, {.forced = true});
  target.EndMarks();
}
