#include "pathops/Offset.h"

#include <algorithm>
#include <atomic>
#include <functional>
#include <tuple>
#include <utility>

#include "core/threads/Parallel.h"
#include "document/DocumentHooks.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/TreeDrawing.h"
#include "pathops/ClipWindow.h"
#include "pathops/ClipperBridge.h"
#include "pathops/OverlapClusters.h"
#include "pathops/PictureEdges.h"
#include "pathops/PlainShapes.h"
#include "raster/VyrnObjectImage.h"
#include "trace/core/Trace.h"

struct CZR_VyrnObjectUtilsOffset::Read {
  using How = std::tuple<bool, bool, bool, std::optional<ImageTracing>, bool, std::optional<double>>;
  How how;
  PieceList pieces{};
  std::optional<IntFigure> figure{};
  std::optional<IntGrowth> growth{};  // the last: a preview, a change of colour and the result ask for the same
  std::optional<IntFigure> grown{};
};

struct CZR_VyrnObjectUtilsOffset::Entry {
  ObjectList objects{};               // the objects that become one outline: a single one, or letters of a text
  bool hasFigure = false;             // from the last distance
  std::optional<IntFigure> figure{};  // none: it could not be read
};

static IntGrowth GrowthOf(const CZR_VyrnOffsetParams& params) {
  return {params.distance * kClipperScale, params.join, params.miterLimit};
}

ObjectPtr ZR_Offset(ObjectSpan objects, const CZR_VyrnOffsetParams& params) {
  return CZR_VyrnObjectUtilsOffset(objects).Run(params);
}

CZR_VyrnObjectUtilsOffset::CZR_VyrnObjectUtilsOffset(ObjectSpan objects) : m_objects(objects.begin(), objects.end()) {}
CZR_VyrnObjectUtilsOffset::~CZR_VyrnObjectUtilsOffset() = default;

static bool HasNoOutline(const CZR_VyrnObject* leaf) {
  return leaf->GetKind() == ObjectKind::Image || leaf->GetPathCount() == 0;
}

static ObjectList LeavesOf(CZR_VyrnObject& object, const CZR_VyrnOffsetParams& params) {
  ObjectList leaves;
  ZR_CollectLeaves(object, leaves, params.skipHidden, params.skipLocked);
  std::erase_if(leaves, [](const auto* leaf) { return ZR_CarriesText(*leaf); });
  return leaves;
}

// Traces the outline of what is dark in a picture when it lies on white paper.
static ObjectPtr TraceImage(const CZR_VyrnObjectImage& picture, const ImageTracing& how) {
  ObjectPtr shape = ZR_NewShape();
  const std::optional<CZR_Image> image = picture.IsMissing() ? std::nullopt : picture.LoadImageFile();
  if (!image) return shape;
  CZR_Image paper(image->GetWidth(), image->GetHeight(), 24);
  paper.FillPacked(0xFFFFFF);
  paper.DrawImageInRect(*image, paper.GetRect(), picture.GetFillAlpha().value);
  ZR_Trace(ZR_InkOf(paper, how.threshold - 1), shape->GetPathList(),
           {.despeckleSize = how.speckleSize, .cornerThreshold = ZR_CornerThreshold(how.cornerPercent)});
  shape->Transform(picture.GetImageMatrix(), TransformFlags::Store);
  return shape;
}

// A picture without transparent places: its frame is its outline.
static bool IsPhoto(const CZR_VyrnObjectImage& image) { return !image.IsMissing() && !image.GetPicture()->HasHoles(); }

void CZR_VyrnObjectUtilsOffset::ReadUnited(const CZR_VyrnOffsetParams& params) {
  const Read::How how(params.dropInner, params.skipLocked, params.skipHidden, params.traceImages, params.framePhotos,
                      params.thickLine);
  if (m_united && m_united->how == how) return;
  auto read = std::make_unique<Read>(how);  // kept only when it is whole: the user may stop the reading
  read->pieces = CollectPieces(params, false);
  if (read->pieces.empty() && params.framePhotos) read->pieces = CollectPieces(params, true);
  read->figure = ClipperBridge::ReadUnited(read->pieces, {.dropInner = params.dropInner});
  m_united = std::move(read);
}

// What is seen of a leaf, or of another outline in its place.
static void AddSeenPart(const CZR_VyrnObject& leaf, ObjectPtr other, SeenParts& seen, PieceList& pieces) {
  std::optional<ObjectPtr> part = seen.PartOf(other ? *other : leaf, leaf, true, kOutlineOfRemains);
  if (part) {
    if (*part) pieces.Keep(std::move(*part));
  } else if (other) {
    pieces.Keep(std::move(other));
  } else {
    pieces.push_back(&leaf);
  }
}

// The leaf's outline, or that of what is dark in a picture, and its thick line.
static void AddSeen(const CZR_VyrnObject& leaf, SeenParts& seen, const CZR_VyrnOffsetParams& params, bool withPhotos,
                    PieceList& pieces) {
  const CZR_VyrnObjectImage* const image = ZR_AsImage(leaf);
  const bool isPhoto = withPhotos && image && IsPhoto(*image);
  if (leaf.GetKind() == ObjectKind::Image && !isPhoto && !(image && params.traceImages)) return;
  AddSeenPart(leaf, image && !isPhoto ? TraceImage(*image, *params.traceImages) : nullptr, seen, pieces);
  if (!params.thickLine || !ZR_HasVisibleStroke(leaf) || leaf.GetStrokeWidth().value < *params.thickLine) return;
  std::optional<ObjectPtr> stripe = ZR_BuildStripe(leaf, RenderFlags::Style);
  if (stripe && *stripe) AddSeenPart(leaf, std::move(*stripe), seen, pieces);
}

PieceList CZR_VyrnObjectUtilsOffset::CollectPieces(const CZR_VyrnOffsetParams& params, bool withPhotos) const {
  PieceList pieces;
  for (CZR_VyrnObject* const object : m_objects) {
    SeenParts seen(object);
    for (const CZR_VyrnObject* leaf : LeavesOf(*object, params)) AddSeen(*leaf, seen, params, withPhotos, pieces);
  }
  return pieces;
}

ObjectPtr CZR_VyrnObjectUtilsOffset::Run(const CZR_VyrnOffsetParams& params) {
  ReadUnited(params);
  Read& read = *m_united;
  if (read.figure && read.growth != GrowthOf(params)) {
    read.growth.reset();  // until it is whole: the user may stop this
    read.grown = ClipperBridge::Grow(*read.figure, GrowthOf(params));
    read.growth = GrowthOf(params);
  }
  ObjectPtr shape = read.grown ? ClipperBridge::NewShape(*read.grown, params.simplify, read.pieces) : nullptr;
  if (!shape) return nullptr;
  const CZR_Color grey(136 / 255., 136 / 255., 136 / 255.);
  shape->SetFillColor(grey);
  shape->SetStrokeColor(grey);
  return shape;
}

// A cropped picture that an earlier Offset has paired with a cut line is only printed.
static bool IsCutAlongEdge(const CZR_VyrnObject& cropped) {
  bool isCut = false;
  cropped.GetChildren().back()->Walk([&isCut](const CZR_VyrnObject& each) { isCut |= each.CanBeCut(); });
  return isCut;
}

static CZR_VyrnObject* TextWith(const CZR_VyrnObject& letter) {
  CZR_VyrnObject* const parent = letter.GetParent();
  return parent && parent->IsText() ? parent : nullptr;
}

// A cropped picture is a clipping group, and one entry. An offset of what clips it would only show more of the picture,
// so it goes around the group.
void CZR_VyrnObjectUtilsOffset::ListEntries(const CZR_VyrnOffsetParams& params) {
  // What is skipped is the same for all previews of a window. Another distance may let other letters meet.
  if (!m_entries.empty() && m_listedFor.value_or(params.distance) == params.distance) return;
  m_entries.clear();
  m_madeBy.reset();
  m_listedFor.reset();
  for (CZR_VyrnObject* const top : m_objects) {
    top->Walk([&](CZR_VyrnObject& object) {
      const bool isCropped = ZR_IsClipping(object) && ZR_IsPicture(object);
      if (object.IsGroup() && !object.IsText() && !isCropped) return true;
      ObjectList leaves = LeavesOf(object, params);
      if (!isCropped) std::erase_if(leaves, HasNoOutline);
      if (object.IsText()) {
        AddLetters(leaves, params.distance);
      } else if (!leaves.empty() && (!isCropped || IsCutAlongEdge(object))) {
        m_entries.push_back({{&object}});
      }
      return false;
    });
  }
}

// Letters become one outline where they are a word in a joined script, or grow into each other.
void CZR_VyrnObjectUtilsOffset::AddLetters(const ObjectList& letters, double distance) {
  m_listedFor = distance;
  const double reach = kMeetingGap + std::max(0., 2 * distance);
  for (const std::vector<std::size_t>& cluster : ZR_FindOverlapClusters(letters, reach, ZR_AreAlikeLetters)) {
    ObjectList& piece = m_entries.emplace_back().objects;
    for (const std::size_t each : cluster) piece.push_back(letters[each]);
  }
}

void CZR_VyrnObjectUtilsOffset::OffsetEach(const CZR_VyrnOffsetParams& params) {
  ListEntries(params);
  // Figures are kept for the next distance, unless there are many: they take as much memory as the results.
  const bool keepsFigures = m_entries.size() <= 1000;
  // Until all results are made, they count as none: the user may stop this.
  if (std::exchange(m_madeBy, std::nullopt) != params) {
    m_results = std::make_shared<std::vector<ObjectPtr>>(m_entries.size());
    std::atomic<bool> hasFailed = false;
    ZR_RunInParallel(m_entries.size(), [&](std::size_t i) {
      auto& [objects, hasFigure, figure] = m_entries[i];
      const PieceList pieces = objects[0]->IsGroup() ? ZR_GetPieces(*objects[0], RenderFlags::Style)
                                                     : PieceList(objects.begin(), objects.end());
      if (!hasFigure) figure = ClipperBridge::ReadUnited(pieces, {.read = RenderFlags::Style});
      hasFigure = keepsFigures;
      const auto grown = figure ? ClipperBridge::Grow(*figure, GrowthOf(params)) : std::nullopt;
      if (!keepsFigures) figure.reset();
      if (!grown) {
        hasFailed = true;
        return;
      }
      ObjectPtr& result = (*m_results)[i];
      result = ClipperBridge::NewShape(*grown, params.simplify, PieceList(objects.begin(), objects.end()));
      if (!result) return;
      result->SetFillType(FillType::None);
      result->SetStrokeColor(CZR_Color(StandardColor::Black));
    });
    if (hasFailed) {
      m_entries.clear();
      m_results->clear();
    }
  }
  m_madeBy = params;
}

namespace {

// Some outlines of a list, drawn as one object: the preview of thousands of offsets copies none of them.
class SharedOutlines : public CZR_VyrnObject {
 public:
  using All = std::shared_ptr<const std::vector<ObjectPtr>>;
  SharedOutlines(All all, std::size_t first, std::size_t end)
      : CZR_VyrnObject(ObjectKind::Object), m_all(std::move(all)), m_first(first), m_end(end) {
    std::optional<CZR_DoubleRect> box;
    Visit([&box](const CZR_VyrnObject& outline) {
      if (!box) box = outline.GetVisualBounds();
      box->Include(outline.GetVisualBounds());
    });
    m_box = box.value_or(m_box);
  }
  const CZR_DoubleRect& GetBounds() const override { return m_box; }
  const CZR_DoubleRect& GetVisualBounds() const override { return m_box; }
  void Draw(CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) const override {
    Visit([&](const CZR_VyrnObject& outline) { outline.Draw(context, flags, colors); });
  }

 private:
  template <class Use>
  void Visit(Use visit) const {
    for (std::size_t i = m_first; i < m_end; ++i) {
      if ((*m_all)[i]) visit(*(*m_all)[i]);  // null: the result was applied meanwhile
    }
  }

  All m_all;
  std::size_t m_first, m_end;
  CZR_DoubleRect m_box{};
};

}  // namespace

ObjectPtr CZR_VyrnObjectUtilsOffset::ShowEach() const {
  constexpr std::size_t kPart = 64;  // results in one object: the mat leaves out objects that lie elsewhere
  ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  for (std::size_t i = 0; i < m_results->size(); i += kPart)
    group->AddChild(std::make_unique<SharedOutlines>(m_results, i, std::min(m_results->size(), i + kPart)));
  return group;
}

ObjectList CZR_VyrnObjectUtilsOffset::ApplyEach() {
  Replacements changes;
  for (std::size_t i = 0; i < m_entries.size();) {
    CZR_VyrnObject& object = *m_entries[i].objects[0];
    CZR_VyrnObject* const text = TextWith(object);
    if (!text) {
      if (ObjectPtr& result = (*m_results)[i++]; object.IsGroup()) {
        if (result) changes.Replace(object, ZR_PairWithCutLine(object, std::move(result)));
      } else if (result) {
        changes.SetOutline(object, std::move(result), RenderFlags::Style);
      } else {
        changes.Replace(object, nullptr);
      }
      continue;
    }
    ObjectPtr group = ZR_NewContainerFor(*text, ObjectKind::Group);
    for (; i < m_entries.size() && TextWith(*m_entries[i].objects[0]) == text; ++i) {
      ObjectPtr& result = (*m_results)[i];
      if (!result) continue;
      ZR_CopyLook(*m_entries[i].objects[0], *result, CopyFlags::All & ~CopyFlags::Style);
      group->AddChild(std::move(result));
    }
    const bool isOnPath = text->GetParent() && ZR_TextOf(*text->GetParent()) == text;
    changes.Replace(isOnPath ? *text->GetParent() : *text, group->GetChildren().empty() ? nullptr : std::move(group));
  }
  m_entries.clear();
  m_results.reset();
  return changes.Apply();
}

ObjectPtr ZR_BuildShadow(const CZR_VyrnObject& object, const ShadowShape& shape) {
  // The shadow of a letter must be as wide as it says at any size. So the matrices with the letter's size are applied
  // before the outline grows. The letter's place is applied after that, where it adds nothing to the rounding.
  CZR_Matrix before, after = object.GetAccumulatedMatrix();
  if (object.GetKind() == ObjectKind::Glyph) {
    before = std::exchange(after, CZR_Matrix::Translation(after.m[2][0], after.m[2][1]));
    before.m[2][0] = before.m[2][1] = 0;
  }
  const ObjectPtr original = ZR_NewShape();
  for (const auto& path : object.GetPathList().GetPaths()) {
    original->GetPathList().AddPath(path->Clone(PathPositions::Original));
  }
  original->GetPathList().TransformFromOriginals(before);
  ZR_CopyFillingTo(object, *original, RenderFlags::None);
  const auto figure = ClipperBridge::ReadUnited({original.get()}, {.dropInner = ZR_IsBlackout(object)});
  const auto grown =
      figure ? ClipperBridge::Grow(*figure, {shape.distance * kClipperScale, OffsetJoin(shape.corner), shape.limit})
             : std::nullopt;
  ObjectPtr shadow = grown ? ClipperBridge::NewShape(*grown, true, {}) : nullptr;
  if (shadow) shadow->Transform(after, TransformFlags::Store);
  return shadow;
}

static bool HasFilledArea(const CZR_VyrnObject& object) {
  const auto paths = object.GetRenderPathList(RenderFlags::Style).GetPaths();
  return ZR_HasVisibleFill(object) && (object.GetOwn(Attributes::FillsOpen) ||
                                       std::ranges::any_of(paths, [](const auto& path) { return path->IsClosed(); }));
}

std::optional<ObjectPtr> ZR_BuildStripe(const CZR_VyrnObject& object, RenderFlags read) {
  const ObjectPtr dashes = ZR_BuildDashes(object);
  static constexpr OffsetJoin kJoins[] = {OffsetJoin::Miter, OffsetJoin::Round, OffsetJoin::Square};
  const IntGrowth growth{.distance = object.GetStrokeWidth().value * kClipperScale / 2,
                         .join = kJoins[int(object.GetStrokeJoin().value)],
                         .miterLimit = object.GetStrokeMiter().value,
                         .isStroke = true,
                         .cap = object.GetStrokeCap().value};
  const auto figure = ClipperBridge::Read(dashes ? *dashes : object, {.read = read, .asLines = true});
  const auto band = figure ? ClipperBridge::Grow(*figure, growth) : std::nullopt;
  if (!band) return std::nullopt;
  const bool isSmoothed = !dashes;  // the edges of dashes have always kept all their nodes
  ObjectPtr stripe = ClipperBridge::NewShape(*band, isSmoothed, {&object});
  if (!stripe) return stripe;
  object.CopyPropertiesTo(*stripe, CopyFlags::Layer);
  stripe->SetFillColor(object.GetStrokeColor().value);
  stripe->SetFillAlpha(object.GetStrokeAlpha().value);
  stripe->SetStrokeType(StrokeType::None);
  stripe->SetName(object.GetName().value + " (stroke)");
  return stripe;
}

// Gives false when it has failed.
static bool PlanStroke(CZR_VyrnObject& object, Replacements& changes) {
  if (ZR_TextOf(object) || object.GetKind() == ObjectKind::Image) return true;
  if (object.IsGroup()) {
    return std::ranges::all_of(ZR_GetShownMembers(object),
                               [&](const auto& child) { return PlanStroke(*child, changes); });
  }
  const EffectLook look = ZR_GetEffectLook(object);
  if (!ZR_HasVisibleStroke(object) || look == EffectLook::Stones || look == EffectLook::Holes) return true;
  std::optional<ObjectPtr> stripe = ZR_BuildStripe(object, kOutlineOfRemains);
  if (!stripe || !*stripe) return stripe.has_value();
  std::vector<ObjectPtr> with;
  if (look != EffectLook::Lines && HasFilledArea(object)) with.push_back(ZR_CopyAsSeen(object));
  for (const ObjectPtr& area : with) area->SetStrokeType(StrokeType::None);
  with.push_back(std::move(*stripe));
  changes.Replace(object, std::move(with));
  return true;
}

ObjectList ZR_StrokesToPaths(ObjectSpan objects) {
  Replacements changes;
  if (!std::ranges::all_of(objects, [&](auto* object) { return PlanStroke(*object, changes); })) return {};
  return changes.Apply();
}
