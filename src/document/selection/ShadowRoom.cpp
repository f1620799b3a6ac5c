#include "document/selection/ShadowRoom.h"

#include "document/objects/VyrnObject.h"
#include "document/selection/VyrnSelection.h"
#include "geometry/Matrix.h"

namespace {

struct Range {
  double from, to;
};

// Around the outlines without the shadows of letters; nothing: none has one.
std::optional<CZR_DoubleRect> OutlinesWithin(const CZR_VyrnSelection& objects) {
  std::optional<CZR_DoubleRect> all;
  bool hasShadow = false;
  for (const CZR_VyrnObject* const object : objects.GetObjects()) {
    object->Walk([&](const CZR_VyrnObject& each) {
      if (each.IsGroup() || each.IsEmpty()) return;
      const bool isShadowed = each.GetKind() == ObjectKind::Glyph && each.GetStyleObject() && !each.GetEffectObject();
      const CZR_DoubleRect box = isShadowed ? each.GetPathList().GetCurveBounds() : each.GetBounds();
      hasShadow |= isShadowed;
      if (all)
        all->Include(box);
      else
        all = box;
    });
  }
  return hasShadow ? all : std::nullopt;
}

// Changes one axis' factor and shift (x * factor + shift), which are meant for the whole box,
// into those for the outlines, which end as far within the new box as within the old one.
void LeaveRoom(Range box, Range outlines, double& factor, double& shift) {
  constexpr double kLeast =
      0.1;  // of the wanted factor: in a box that is nearly all shadow, nothing is left to share out
  const double length = outlines.to - outlines.from, sign = factor < 0 ? -1 : 1;
  if (std::abs(factor) == 1 || !(length > 0)) return;
  const double from = box.from * factor + shift + sign * (outlines.from - box.from);
  const double to = box.to * factor + shift - sign * (box.to - outlines.to);
  const double next = (to - from) / length;
  if (!(next * sign > kLeast * std::abs(factor))) return;
  factor = next;
  shift = from - outlines.from * next;
}

}  // namespace

CZR_Matrix ZR_LeaveRoomForShadows(const CZR_VyrnSelection& objects, const CZR_Matrix& change) {
  CZR_Matrix stretch = change;
  auto& m = stretch.m;
  if (m[0][1] != 0 || m[1][0] != 0 || (std::abs(m[0][0]) == 1 && std::abs(m[1][1]) == 1)) return change;
  const std::optional<CZR_DoubleRect> outlines = OutlinesWithin(objects);
  if (!outlines) return change;
  const CZR_DoubleRect box = objects.GetBounds();
  LeaveRoom({box.left, box.right}, {outlines->left, outlines->right}, m[0][0], m[2][0]);
  LeaveRoom({box.top, box.bottom}, {outlines->top, outlines->bottom}, m[1][1], m[2][1]);
  return stretch;
}
