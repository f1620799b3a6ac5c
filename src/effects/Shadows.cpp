#include "effects/Shadows.h"

#include <array>
#include <atomic>

#include "core/Expects.h"
#include "core/threads/Stopping.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "pathops/Booleans.h"
#include "pathops/ClipWindow.h"
#include "pathops/Offset.h"

namespace {

Backdrop Finish(ObjectPtr shadow, const CZR_Color& color) {
  if (!shadow) return {.fault = Fx::Fault::NothingLeft};
  shadow->SetFillType(FillType::Color);
  shadow->SetFillColor(color);
  shadow->SetName("Shadow");
  shadow->SetLocked(false);
  return {std::move(shadow)};
}

// Gives null when the piece has no image.
ObjectPtr Project(const CZR_VyrnObject& piece, const PointMap& projection) {
  const ObjectPtr outline = ZR_NewShape();
  ZR_AddOutline(piece, *outline);
  ObjectPtr shape = ZR_NewShape();
  ZR_MergeDataIds(*shape, piece);
  return ZR_TranslatePaths(outline->GetPathList(), projection, shape->GetPathList()) ? std::move(shape) : nullptr;
}

}  // namespace

Foreground::Foreground(ObjectSpan objects) {
  for (CZR_VyrnObject* const object : ZR_SortedFromBack(objects)) {
    SeenParts seen(object);
    for (CZR_VyrnObject* const leaf : ZR_GetLeaves({&object, 1})) {
      const bool isSeen = leaf->IsVisible() && ZR_AreAncestorsVisible(*leaf) && !ZR_CarriesText(*leaf);
      if (!isSeen || !leaf->GetRenderPathList(RenderFlags::All).HasDrawablePath()) continue;
      std::optional<ObjectPtr> part = seen.PartOf(*leaf);
      if (part && !*part) continue;  // clipped away
      CZR_VyrnObject* const piece = part ? m_parts.emplace_back(std::move(*part)).get() : leaf;
      if (m_pieces.empty()) m_bounds = piece->GetBounds();
      m_bounds.Include(piece->GetBounds());
      m_pieces.push_back(piece);
    }
  }
}

const CZR_VyrnObject* Foreground::GetArea() {
  if (m_area || m_pieces.empty()) return m_area.get();
  m_area = m_pieces.size() == 1 ? ZR_Merge(m_pieces) : ZR_Unite(m_pieces, Smoothing(true));
  return m_area.get();
}

const CZR_VyrnObject* Foreground::GetGrownArea(double distance) {
  if (m_grownBy == distance || !GetArea()) return m_grown.get();
  m_grown = ZR_Offset(std::array{m_area.get()}, {.distance = distance});
  m_grownBy = distance;  // set only now: the offset may have been stopped
  return m_grown.get();
}

ObjectPtr Foreground::RemoveFrom(const CZR_VyrnObject& shape) {
  return GetArea() ? ZR_Combine(shape, *m_area, BoolOp::Difference, Smoothing(true)) : nullptr;
}

const Backdrop& Foreground::GetSolid(const Values& values, const std::function<Backdrop()>& make) {
  if (m_solidOf == values) return m_solid;
  m_solidOf.reset();
  m_solid = {};  // frees the old one before there is another
  m_solid = make();
  m_solidOf = values;
  return m_solid;
}

Backdrop ZR_MakeBackdrop(const CZR_VyrnFxDropShadowSettings& shadow, Foreground& foreground, Purpose purpose) {
  if (foreground.GetPieces().empty()) return {.fault = Fx::Fault::NoOutline};
  const CZR_VyrnObject* const area = foreground.GetArea();
  if (!area) return {.fault = Fx::Fault::NothingLeft};
  ObjectPtr moved = ZR_NewShape();
  ZR_AddOutline(*area, *moved);
  ZR_CopyLook(*area, *moved, CopyFlags::Stroke);
  CZR_VyrnPathList& paths = moved->GetPathList();
  paths.Translate(shadow.xOffset * kUnitsPerInch, shadow.yOffset * kUnitsPerInch);
  paths.CommitPositions();
  if (!ZR_IsWithinReach(paths.GetNodeBounds())) return {.fault = Fx::Fault::NoImage};

  // A shadow with a gap has always been a group of its pieces, and one that is only cut out a single shape.
  if (shadow.inset > 0) {
    const CZR_VyrnObject* const gap = foreground.GetGrownArea(shadow.inset * kUnitsPerInch);
    if (!gap) return {.fault = Fx::Fault::NothingLeft};
    moved = ZR_CombinePieces(*moved, *gap, BoolOp::Difference, purpose == Purpose::Result, ObjectKind::Group);
  } else if (shadow.removeForeground && purpose == Purpose::Result) {
    moved = foreground.RemoveFrom(*moved);
  }
  return Finish(std::move(moved), shadow.color);
}

PointMap ZR_MakeProjection(const CZR_VyrnFxCastShadowSettings& shadow, const CZR_DoubleRect& box) {
  const double lightX = box.Center().x + shadow.lightX * kUnitsPerInch,
               lightY = box.Height() + shadow.lightY * kUnitsPerInch;
  const double lightZ = std::abs(shadow.lightZ) * kUnitsPerInch, eye = shadow.viewZ * kUnitsPerInch;
  return [=, upwards = shadow.lightZ > 0 ? 1 : -1](Point at) {
    const double belowLight = lightY - (box.bottom - at.y), stretch = lightY / belowLight;
    // The point's shadow on the ground.
    const double x = lightX + (at.x - lightX) * stretch, z = lightZ * (stretch - 1);
    if (!(belowLight > 0 && stretch > 0 && z + eye > 0)) return kNoImage;
    return Point{box.Center().x + (x - box.Center().x) * eye / (z + eye),
                 box.bottom - upwards * box.Height() * z / (z + eye)};
  };
}

Backdrop ZR_MakeBackdrop(const CZR_VyrnFxCastShadowSettings& shadow, Foreground& foreground, Purpose purpose) {
  if (foreground.GetPieces().empty()) return {.fault = Fx::Fault::NoOutline};
  const PointMap projection = ZR_MakeProjection(shadow, foreground.GetBounds());
  std::atomic<bool> hasNoImage = false;
  const auto project = [&](const CZR_VyrnObject& piece) {
    ObjectPtr shape = Project(piece, projection);
    if (!shape) hasNoImage = true;
    return shape;
  };
  ObjectPtr cast;
  if (purpose == Purpose::Preview) {
    cast = ZR_NewContainer(ObjectKind::Group);
    for (const CZR_VyrnObject* const piece : foreground.GetPieces()) {
      ZR_StopIfAsked();
      if (ObjectPtr shape = project(*piece)) cast->AddChild(std::move(shape));
    }
    cast->SetFillAlpha(0.5);  // this preview has always been paler than the result
  } else {
    cast = ZR_UniteNear(foreground.GetPieces(), project);
    if (cast && shadow.removeForeground)
      cast = foreground.RemoveFrom(*cast);
    else if (cast)
      ZR_SimplifyUnion(*cast);
  }
  if (hasNoImage) return {.fault = Fx::Fault::NoImage};
  return Finish(std::move(cast), shadow.color);
}

void ZR_PutBehindSelection(CZR_VyrnPage& page, ObjectPtr object) {
  ZR_EXPECTS(!page.GetSelection().IsEmpty());
  page.NumberObjects();
  const CZR_VyrnObject& anchor = *page.GetSelection().GetBackmostTopObject();
  CZR_VyrnObject& parent = *anchor.GetParent();
  parent.InsertChild(std::move(object), *parent.IndexOfChild(anchor));
}
