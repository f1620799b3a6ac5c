// Drawing of objects. It changes nothing in them and reads no value of the program: many threads draw at once.
#include <algorithm>
#include <set>
#include <vector>

#include "core/threads/Stopping.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectMarkers.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObjectDash.h"
#include "document/style/VyrnPen.h"
#include "document/style/VyrnStrokePattern.h"
#include "draw/CrowdedFill.h"
#include "draw/DrawContext.h"
#include "draw/DrawPath.h"

namespace {

// Colors are 0xBBGGRR, as CZR_Color packs them.
constexpr unsigned kOutlineGrey = 0x888888, kGuideBlue = 0xFF0000;
constexpr double kPenUnderlay = 10;  // pixels: the pale line below what a pen draws, in the cut preview

unsigned CutColor(CutDrawType type) {
  switch (type) {
    case CutDrawType::Cut:
    case CutDrawType::PrintCutCut:
      return 0x0000FF;  // red
    case CutDrawType::Draw:
      return 0xFF0000;  // blue
    case CutDrawType::PrintCutPrint:
      return 0x000000;  // black
    case CutDrawType::ColorLayerKeyCut:
      return 0xD20063;  // violet
    case CutDrawType::FlexCut:
    case CutDrawType::FlexCutKov:
      return 0x0000A0;  // dark red
    default:
      return 0x00FF00;  // green
  }
}

// Places and kinds of the nodes: paths that have the same look alike.
std::vector<double> GetNodes(const CZR_VyrnPath& path) {
  std::vector<double> nodes;
  for (const CZR_VyrnPathPoint* const node : path.GetPoints())
    nodes.insert(nodes.end(), {node->position.x, node->position.y, double(node->IsAnchor())});
  return nodes;
}

class Painter {
 public:
  // The outline is the object's own, or that of its result.
  Painter(const CZR_VyrnObject& object, const CZR_VyrnObject& outline, CZR_DrawContext& context, DrawFlags flags,
          const DrawColors& colors)
      : m_object(object), m_outline(outline), m_context(context), m_flags(flags), m_colors(colors) {
    // A path that carries a text is neither cut nor printed. On the mat it is drawn like a guide line.
    const bool carries = ZR_CarriesText(object);
    const bool isAsked = Has(DrawFlags::OutlineAll | DrawFlags::LayerColor | DrawFlags::CutPreview);
    m_isGuide = carries && colors.isOnMat && !isAsked;
    m_fills = Has(DrawFlags::Fill) && Own(Attributes::FillType) != FillType::None && !carries;
    const bool hasStroke = Has(DrawFlags::Stroke) && Own(Attributes::StrokeType) != StrokeType::None && !carries;
    m_strokes = hasStroke || isAsked || m_isGuide;
  }

  void Draw() {
    m_context.Save();
    if (Own(Attributes::Compositing) != Compositing::Multiply) m_context.SetOperator(0);  // over what is there
    const bool leavesPath = Has(DrawFlags::PathOnly) && !Has(DrawFlags::LayerColor);
    if (m_fills || m_strokes || leavesPath) {
      AddOutline();
      if (leavesPath) return m_context.Restore();
      if (m_fills) Fill();
      if (m_strokes) Stroke();
    }
    if (Has(DrawFlags::EndMarkers)) ZR_DrawEndMarkers(m_context, m_outline);
    if (Has(DrawFlags::Nodes) && m_object.GetKind() != ObjectKind::Image) ZR_DrawNodes(m_context, m_object, m_flags);
    m_context.Restore();
  }

 private:
  bool Has(DrawFlags flag) const { return HasAny(m_flags, flag); }
  template <class T>
  const T& Own(const Attribute<T>& attribute) const {
    return m_object.GetOwn(attribute);
  }
  bool InLuminance() const { return Has(DrawFlags::Luminance) && !Has(DrawFlags::LayerColor); }

  // Open sub-paths have no area, unless an importer found them filled: they are only stroked. eachOnce: of equal
  // sub-paths only one is added.
  void AddOutline(bool eachOnce = false) {
    std::set<std::vector<double>> known;
    m_open.clear();
    m_segments = m_points = 0;
    const bool keepApart = m_fills && m_colors.openPathsApart && !Own(Attributes::FillsOpen);
    ZR_VisitDrawnPaths(m_outline, [&](const CZR_VyrnPath& path) {
      if (eachOnce && !known.insert(GetNodes(path)).second) return;
      if (keepApart && !path.IsClosed()) {
        m_open.push_back(&path);
      } else {
        AddPath(path);
      }
    });
    ZR_CoarsenEdges(m_context, m_segments);
  }

  // On the mat, only the parts of a path that are seen are added. A dashed line is added whole, or its dashes would
  // begin at another place whenever the mat moves.
  void AddPath(const CZR_VyrnPath& path) {
    if (!m_colors.isOnMat || m_isGuide || ZR_GetDashes(m_object)) {
      m_points += path.GetPointCount();
      return ZR_AddPath(m_context, path);
    }
    const double least = Has(DrawFlags::CutPreview) ? kPenUnderlay * Pixel() : Pixel();
    const double width = std::max(Own(Attributes::StrokeWidth), least);
    const std::size_t added = ZR_AddSeenPath(m_context, path, width * std::max(1.0, Own(Attributes::StrokeMiter)));
    if (added > 0) m_points += path.GetPointCount();
    m_segments += added;
  }

  void Fill() {
    const double paler = Has(DrawFlags::PreviewFill) ? m_colors.previewFill : 1;
    const FillType type = Own(Attributes::FillType);
    const bool winds = &m_outline == &m_object && ZR_FillsByWinding(m_object, RenderFlags::Style);
    m_context.SetFillRule(winds ? 0 : 1);
    const GradientPtr& gradient = Own(Attributes::Gradient);
    if (type == FillType::Gradient && gradient) {
      return m_context.FillGradient(*gradient, Opacity(Attributes::FillAlpha) * paler, m_strokes, InLuminance());
    }
    if (type == FillType::Pattern && m_object.GetPatternObject()) return FillWithPattern();
    PrepareFill(paler);
    const bool isCrowded = m_segments >= 2 * kCrowded || ZR_HasMoreLinesThanPixels(m_context, m_points);
    if (!isCrowded || !ZR_FillCrowded(m_context, m_strokes)) m_context.Fill(m_strokes);
  }

  void PrepareFill(double paler) {
    const CZR_Color& own = Own(Attributes::FillColor);
    if (Has(DrawFlags::CallerFill)) {
      const CZR_Color color = m_colors.fill ? *m_colors.fill : CZR_Color();
      m_context.SetColorAlpha(color.GetPacked(), Opacity(Attributes::FillAlpha) * paler);
    } else if (InLuminance() && Has(DrawFlags::PreviewFill)) {
      m_context.SetColorAlpha(0, own.GetLuminance() * paler);
    } else {
      m_context.SetColorAlpha(own.GetPacked(), Opacity(Attributes::FillAlpha) * paler);
    }
  }

  // The pattern lies at the object's place.
  void FillWithPattern() {
    const CZR_VyrnObject& pattern = *m_object.GetPatternObject();
    const CZR_DoubleRect &to = m_object.GetBounds(), &from = pattern.GetBounds();
    m_context.BeginClip();  // clears the context's path: the pattern has its own
    m_context.Translate(to.left - from.left, to.top - from.top);
    pattern.DrawExtra(m_context, m_flags);
    m_context.EndClip();
    if (m_strokes) AddOutline();
  }

  void Stroke() {
    // Equal outlines look like one, so each is stroked once: cairo's time grows with the square of their number. The
    // mat strokes them in parts instead, which is quicker there: see StrokePath.
    if (m_points >= kCrowded && !m_colors.isOnMat) {
      m_context.ClearPath();
      AddOutline(true);
    }
    m_context.SetMiterLimit(1);  // no pointed corners, unless the limit is set again below
    if (m_isGuide) return StrokeAsGuide();
    if (Has(DrawFlags::CutPreview)) {
      ZR_PrepareCutPreview(m_context, m_object, m_flags, Own(Attributes::StrokeWidth));
      if (Has(DrawFlags::CallerStroke)) m_context.SetColor(StrokeColor().GetPacked());
    } else if (Has(DrawFlags::LayerColor)) {
      m_context.SetLineWidth(Pixel());
      m_context.SetColor(StrokeColor().GetPacked());
    } else {
      PrepareStroke();
    }
    if (const CZR_VyrnStrokePattern* const dashes = ZR_GetDashes(m_object)) m_context.SetDash(dashes->GetLengths());
    if (Has(DrawFlags::Hairline)) m_context.SetLineWidth(Pixel());
    StrokePath();
    for (const CZR_VyrnPath* path : m_open) {
      m_segments = 0;
      AddPath(*path);
      StrokePath();
    }
  }

  void StrokeAsGuide() {
    const double dashes[] = {4 * Pixel(), 4 * Pixel()};
    m_context.SetLineWidth(Pixel());
    m_context.SetColor(kGuideBlue);
    m_context.SetDash(dashes);
    StrokePath();
  }

  // A very long line is stroked in parts, which is quicker. It looks a little bolder where they overlap.
  void StrokePath() {
    const bool isOpaque = Own(Attributes::StrokeAlpha) == 1 || Has(DrawFlags::CutPreview | DrawFlags::LayerColor);
    if (m_segments < 8 * kCrowded || !isOpaque)
      m_context.Stroke();
    else
      ZR_StrokeInParts(m_context);
  }

  void PrepareStroke() {
    m_context.SetLineCap(int(Own(Attributes::StrokeCap)));
    m_context.SetLineJoin(int(Own(Attributes::StrokeJoin)));
    m_context.SetMiterLimit(Own(Attributes::StrokeMiter));
    m_context.SetLineWidth(std::max(Own(Attributes::StrokeWidth), m_colors.isOnMat ? Pixel() : 0));
    const CZR_Color color = StrokeColor();
    if (InLuminance() && !Has(DrawFlags::CallerStroke)) {
      m_context.SetColorAlpha(0, color.GetLuminance());
    } else {
      m_context.SetColorAlpha(color.GetPacked(), Opacity(Attributes::StrokeAlpha));
    }
  }

  CZR_Color StrokeColor() const {
    if (Has(DrawFlags::CallerStroke) && m_colors.stroke) return *m_colors.stroke;
    if (Has(DrawFlags::LayerColor)) return Own(Attributes::LayerColor);
    const bool bare = Own(Attributes::StrokeType) == StrokeType::None;
    if (bare && Has(DrawFlags::OutlineAll) && !Has(DrawFlags::CutPreview)) return CZR_Color(kOutlineGrey);
    return m_object.GetStrokeColor().value;
  }

  double Opacity(const Attribute<double>& alpha) const { return Has(DrawFlags::CutPreview) ? 1 : Own(alpha); }
  double Pixel() const { return 1 / m_context.GetScale(); }

  const CZR_VyrnObject &m_object, &m_outline;
  CZR_DrawContext& m_context;
  const DrawFlags m_flags;
  const DrawColors& m_colors;
  bool m_fills, m_strokes, m_isGuide;
  std::vector<const CZR_VyrnPath*> m_open;  // sub-paths of a filled object that are only stroked
  std::size_t m_segments = 0;               // segments of the context's path, when it is drawn on the mat
  std::size_t m_points = 0;                 // points of the paths that the context's path was made of
};

}  // namespace

void ZR_PrepareCutPreview(CZR_DrawContext& context, const CZR_VyrnObject& object, DrawFlags flags, double width) {
  const double pixel = 1 / context.GetScale();
  const CutDrawType type = object.GetOwn(Attributes::CutDrawType);
  if (type == CutDrawType::Draw && !HasAny(flags, DrawFlags::NoPenUnderlay)) {
    const PenPtr& pen = object.GetOwn(Attributes::StrokePen);
    const CZR_Color& color = pen ? pen->color : object.GetOwn(Attributes::StrokeColor);
    context.SetMiterLimit(5);
    context.SetLineWidth(kPenUnderlay * pixel);
    context.SetColorAlpha(color.GetPacked(), 0.6);
    context.Stroke(true);
    context.SetMiterLimit(10);
  }
  // In pixels, a line is as wide at any zoom. Keys, and what is neither cut nor drawn, have their true width.
  const bool isInPixels = type != CutDrawType::ColorLayerKeyCut && type != CutDrawType::None;
  context.SetLineWidth(std::max(isInPixels ? width * pixel : width, pixel));  // what is cut is seen, however thin
  context.SetColor(CutColor(type));
}

bool ZR_IsLeftOut(const CZR_VyrnObject& object, DrawFlags flags) {
  if (HasAny(flags, DrawFlags::OnlySelected) && !object.IsSelected()) return true;
  if (HasAny(flags, DrawFlags::OnlyUnselected) && object.IsSelected()) return true;
  if (HasAny(flags, DrawFlags::SkipScored) && object.GetOwn(Attributes::CutDrawType) == CutDrawType::Score) return true;
  return !object.IsVisible() && !HasAny(flags, DrawFlags::Hidden);
}

static bool ShowsMembers(const CZR_VyrnObject& group, DrawFlags flags) {
  return HasAny(flags, DrawFlags::Members) && (group.IsVisible() || HasAny(flags, DrawFlags::Hidden));
}

static void DrawMembers(const CZR_VyrnObject& group, CZR_DrawContext& context, DrawFlags flags,
                        const DrawColors& colors) {
  for (const ObjectPtr& child : group.GetChildren()) {
    ZR_StopIfAsked();  // thousands of texts take seconds
    child->Draw(context, flags, colors);
  }
}

// An effect's result is drawn in place of the outline: stones in the fill's colour, holes as an object of their own,
// and others with the look of this object. What is dashed has never had a fill, here or in exports.
void CZR_VyrnObject::Draw(CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) const {
  if (IsGroup()) {
    if (PassesTransforms() || ShowsMembers(*this, flags)) DrawMembers(*this, context, flags, colors);
    return;
  }
  if (ZR_IsLeftOut(*this, flags)) return;
  const CZR_VyrnObject* const result = GetEffectObject();
  const EffectLook look = ZR_GetEffectLook(*this);
  if (ZR_GetDashes(*this) || look == EffectLook::Lines) flags = (flags & ~DrawFlags::Fill) | DrawFlags::Stroke;
  if (result && !HasAny(flags, DrawFlags::NoEffects)) {
    if (look == EffectLook::Holes) return result->Draw(context, flags, colors);
    if (look != EffectLook::Stones) return Painter(*this, *result, context, flags, colors).Draw();
    const CZR_Color& color = GetOwn(Attributes::FillColor);
    const DrawColors own{.fill = &color, .stroke = &color, .previewFill = colors.previewFill};
    if (!HasAny(flags, DrawFlags::Hidden | DrawFlags::NoRhinestones)) return result->Draw(context, flags, own);
    // Where hidden objects are drawn, too, as for tracing, the outline is stroked in place of the stones.
    if (HasAny(flags, DrawFlags::Hidden)) flags = (flags & ~DrawFlags::Fill) | DrawFlags::Stroke;
  }
  Painter(*this, *this, context, flags, colors).Draw();
}
