#include "canvas/render/UnseenEdges.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectHit.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "geometry/Boxes.h"
#include "pathops/CutLook.h"

static bool IsArea(const CZR_VyrnObject& object) {
  return ZR_HasVisibleFill(object) &&
         (object.GetOwn(Attributes::FillsOpen) ||
          std::ranges::any_of(object.GetRenderPathList(RenderFlags::All).GetPaths(), &CZR_VyrnPath::IsClosed));
}

static bool LookAlike(std::optional<unsigned> a, std::optional<unsigned> b) {
  constexpr int kUnseen = 10;  // of 255
  const auto part = [](unsigned color, int shift) { return int(color >> shift & 0xFF); };
  return a && b && std::ranges::all_of(std::array{0, 8, 16}, [&](int shift) {
           return std::abs(part(*a, shift) - part(*b, shift)) <= kUnseen;
         });
}

// None: there are several, or something shows through.
static std::optional<unsigned> GetPaintedColor(const CZR_VyrnObject& object, bool isArea) {
  const std::optional<unsigned> fill = isArea ? ZR_GetOnlyColor(object) : std::nullopt;
  if (!ZR_HasVisibleStroke(object)) return fill;
  const unsigned line = object.GetOwn(Attributes::StrokeColor).GetPacked();  // a pen's, too
  return !isArea || LookAlike(fill, line) ? std::optional(line) : std::nullopt;
}

static CZR_Color GrayOn(unsigned color) {
  const double light = CZR_Color(color).GetLuminance();
  const double gray = light < 0.5 ? light + 0.5 : light - 0.5;
  return CZR_Color(gray, gray, gray);
}

void UnseenEdge::Draw(const CZR_VyrnObject& object, CZR_DrawContext& context) const {
  context.Save();
  if (within) context.ClipRect(within->left, within->top, within->Width(), within->Height());
  object.Draw(context, DrawFlags::OutlineAll | DrawFlags::CallerStroke | DrawFlags::Hairline,
              {.stroke = &gray, .isOnMat = true});
  context.Restore();
}

bool UnseenEdges::IsLarge(const CZR_DoubleRect& box) const {
  constexpr double kSmallest = 3;  // pixels: a smaller one would be all edge
  return std::max(box.Width(), box.Height()) * m_scale >= kSmallest;
}

void UnseenEdges::Add(const CZR_VyrnObject& object) {
  const CZR_DoubleRect& box = object.GetBounds();
  if (!IsLarge(box) || (!object.IsGroup() && !ZR_HasVisibleFill(object))) return;
  m_grounds.push_back({box, object.IsGroup() ? std::nullopt : ZR_GetOnlyColor(object), &object});
}

// Shapes of one color that overlap are cut as one, so that there is no edge between them to be shown. A shape counts
// only if all of it lies on the other one.
std::optional<UnseenEdge> UnseenEdges::FindFor(const CZR_VyrnObject& object) const {
  const CZR_DoubleRect& box = object.GetBounds();
  if (object.IsGroup() || object.GetKind() == ObjectKind::Image || !IsLarge(box)) return std::nullopt;
  const bool isArea = IsArea(object);
  const std::optional<unsigned> color = GetPaintedColor(object, isArea);
  if (!color) return std::nullopt;
  // Lines and letters may reach a little over the edge of what they lie on.
  const CZR_DoubleRect inner = isArea && object.GetKind() != ObjectKind::Glyph ? box : ZR_Inset(box, kOverhang);
  const auto mayCarry = [&](const Ground& ground) {
    return ground.box.left <= inner.left && ground.box.top <= inner.top && ground.box.right >= inner.right &&
           ground.box.bottom >= inner.bottom;
  };
  // Most objects are told apart by their color alone, before it is known what they lie on.
  const auto isAlike = [&](const Ground& ground) { return mayCarry(ground) && LookAlike(color, ground.color); };
  if (!LookAlike(color, m_mat) && std::ranges::none_of(m_grounds, isAlike)) return std::nullopt;
  // Stones, holes and lines of an effect are seen by themselves.
  const EffectLook look = ZR_GetEffectLook(object);
  const bool isPlain = look == EffectLook::None || look == EffectLook::Areas;
  // Drawings from files look as they were drawn, without edges of ours. What is only previewed has no parent.
  if (!isPlain || !object.GetParent() || ZR_GetDrawing(*object.GetParent())) return std::nullopt;

  // The object lies on the topmost one that is filled below its middle, or else on the mat.
  const auto carries = [&](const Ground& ground) {
    return mayCarry(ground) && ZR_IsFilledAt(*ground.object, box.Center(), RenderFlags::Style);
  };
  const auto ground = std::ranges::find_if(m_grounds.rbegin(), m_grounds.rend(), carries);
  const bool isOnMat = ground == m_grounds.rend();
  if (!LookAlike(color, isOnMat ? m_mat : ground->color)) return std::nullopt;
  return UnseenEdge{GrayOn(*color), isOnMat ? std::nullopt : std::optional(ground->box)};
}
