// Combining paths, and changing them and their nodes.
#include "app/commands/CommandTable.h"
#include "canvas/SelectionEdits.h"
#include "core/MessageBox.h"
#include "core/settings/groups/OutlineSettings.h"
#include "core/text/SharedTexts.h"
#include "document/objects/VyrnObject.h"
#include "pathops/Booleans.h"
#include "pathops/Join.h"
#include "pathops/Offset.h"
#include "pathops/PlainShapes.h"
#include "pathops/Split.h"
#include "workspace/Edits.h"
#include "workspace/LargeWork.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kTooManyNodes{3129}, kNothingToSplit{3130}, kNothingToJoin{31302}, kTextKeepsStroke{31303};
constexpr TextId kBreakApart{4007}, kMerge{4008}, kWeld{4017}, kIntersect{4018}, kExclude{4019};
constexpr TextId kFrontMinusBack{4020}, kBackMinusFront{4021}, kReverse{4022}, kClose{4023}, kSplit{4024};
constexpr TextId kConvert{4036}, kJoin{4086}, kStrokeToPath{13000};
}  // namespace Text

namespace {

// The verb gets the selected objects, and gives what it has made of them: this is selected, with those that stay. When
// it changes nothing, there is no edit, and the user is told why.
template <TextId kName, ObjectList (*kVerb)(ObjectSpan inputs), auto kWhyNot = [](ObjectSpan) { return TextId{}; }>
void Rebuild(CZR_VyrnWorkspaceUI& workspace, long) {
  CZR_VyrnSelection& selection = workspace.GetCurrentPage()->GetSelection();
  const std::uint64_t before = ZR_LastChange();
  const JobEnd end = ZR_RunEdit(*workspace.GetDocument(), CZR_String(kName), [&] {
    const ObjectList made = kVerb(ZR_WithWholeTexts(selection.GetObjects()));
    if (ZR_LastChange() != before) ZR_SelectWithThoseLeft(selection, made);
    return true;
  });
  if (end != JobEnd::Done || ZR_LastChange() != before) return;
  if (const TextId reason = kWhyNot(ZR_WithWholeTexts(selection.GetObjects())); reason != TextId{})
    ZR_MessageBoxById(reason);
}

// Puts one object in place of the selected ones, which stay as they are when there is no result.
template <TextId kName, auto kBuild>
void Combine(CZR_VyrnWorkspaceUI& workspace, long op) {
  CZR_VyrnSelection& selection = workspace.GetCurrentPage()->GetSelection();
  const ObjectList all = ZR_WithWholeTexts(selection.GetObjects()), inputs = ZR_WithoutPictures(all);
  Combined made;
  if (!ZR_RunStoppable([&] { made = kBuild(inputs, op); })) return;
  if (!made.result) {
    if (ZR_HavePictures(all)) ZR_MessageBoxById(Text::kNoPictures);
    return;
  }
  ZR_RunEdit(*workspace.GetDocument(), CZR_String(kName), [&] {
    CZR_VyrnObject* const result = ZR_ReplaceWith(inputs, *made.anchor, std::move(made.result));
    selection.Clear();
    if (result) selection.Add(*result);
    return true;
  });
}

Combined Weld(ObjectSpan inputs, long) {
  return ZR_BuildWeld(inputs, Smoothing(ZR_Settings<OutlineSettings>().GetWeldTolerance()));
}
Combined CombinePair(ObjectSpan inputs, long op) {
  return ZR_BuildCombined(inputs, PairOp(op), Smoothing(ZR_Settings<OutlineSettings>().GetWeldTolerance()));
}

ObjectList Merge(ObjectSpan inputs) {
  CZR_VyrnObject* const merged = ZR_MergeObjects(inputs);
  if (!merged) return {};
  merged->GetPage()->GetSelection().Clear();  // selected pictures are not merged, and stay on the page
  return {merged};
}
TextId WhyNotMerged(ObjectSpan inputs) { return ZR_HavePictures(inputs) ? Text::kNoPictures : TextId{}; }

ObjectList Convert(ObjectSpan inputs) { return ZR_ConvertToPaths(inputs); }

ObjectList ConvertStrokes(ObjectSpan inputs) { return ZR_StrokesToPaths(inputs); }
TextId WhyNoStroke(ObjectSpan inputs) {
  const bool hasText = std::ranges::any_of(inputs, [](auto* object) { return ZR_TextOf(*object) != nullptr; });
  return hasText ? Text::kTextKeepsStroke : TextId{};
}

// Joins two selected nodes or, if there are none to join, the ends of all selected lines.
ObjectList Join(ObjectSpan inputs) {
  CZR_VyrnSelection& selection = inputs.front()->GetPage()->GetSelection();
  if (ZR_JoinSelectedNodes(selection.GetNodes())) return {};
  ObjectList seen = ZR_TakeSeenLines(inputs);
  std::erase_if(seen, [&selection](const CZR_VyrnObject* line) { return selection.ContainsOrInside(*line); });
  selection.Add(seen);
  ZR_JoinPaths(ZR_WithWholeTexts(selection.GetObjects()));
  return {};
}
TextId WhyNotJoined(ObjectSpan) { return Text::kNothingToJoin; }

void Split(CZR_VyrnWorkspaceUI& workspace, long) {
  CZR_VyrnSelection& selection = workspace.GetCurrentPage()->GetSelection();
  const ObjectList inputs = ZR_OpenFolders(ZR_WithWholeTexts(selection.GetObjects()));
  SplitPlan plan;
  if (!ZR_RunStoppable([&] { plan = ZR_PlanSplitting(inputs); })) return;
  if (plan.error != SplitError::None)
    return ZR_MessageBoxById(plan.error == SplitError::TooSmall ? Text::kNothingToSplit : Text::kTooManyNodes);
  if (plan.changes.GetCount() == 0) return;
  ZR_RunEdit(*workspace.GetDocument(), CZR_String(Text::kSplit), [&] {
    const ObjectList pieces = plan.changes.Apply();
    selection.Clear();
    selection.Add(pieces);
    return true;
  });
}

template <void (CZR_VyrnSelection::*kChange)()>
void ChangeNodes(CZR_VyrnPage& page) {
  page.GetDocument().GetOpenAction()->RecordObjects(page.GetSelection().GetObjects());
  (page.GetSelection().*kChange)();
}

void ConvertNodes(CZR_VyrnWorkspaceUI& workspace, long type) {
  ZR_ConvertSelectedNodes(*workspace.GetDocument(), NodeType(type));
}

}  // namespace

Commands ZR_PathCommands() {
  static constexpr auto severalPaths = [](const CommandState& state) { return state.severalPaths; };
  static constexpr Command rows[] = {
      {"mNun"_code, Combine<Text::kWeld, Weld>, severalPaths},
      {.code = "mNin"_code,
       .run = Combine<Text::kIntersect, CombinePair>,
       .enabled = NeedsTwo,
       .arg = long(PairOp::Intersection)},
      {.code = "mNex"_code,
       .run = Combine<Text::kExclude, CombinePair>,
       .enabled = NeedsTwo,
       .arg = long(PairOp::Exclude)},
      {.code = "mNab"_code,
       .run = Combine<Text::kFrontMinusBack, CombinePair>,
       .enabled = NeedsSeveral,
       .arg = long(PairOp::FrontMinusBack)},
      {.code = "mNba"_code,
       .run = Combine<Text::kBackMinusFront, CombinePair>,
       .enabled = NeedsSeveral,
       .arg = long(PairOp::BackMinusFront)},
      {"mOmg"_code, Rebuild<Text::kMerge, Merge, WhyNotMerged>, severalPaths},
      {"mObb"_code, Rebuild<Text::kBreakApart, ZR_BreakApart>, NeedsSelection},

      {"mNtx"_code, Rebuild<Text::kConvert, Convert>, NeedsSelection},
      {"mN2p"_code, Rebuild<Text::kStrokeToPath, ConvertStrokes, WhyNoStroke>, NeedsSelection},
      {"mNjn"_code, Rebuild<Text::kJoin, Join, WhyNotJoined>, NeedsSelection},
      {"mNsp"_code, Split, NeedsSelection},
      {"mNcl"_code, EditPage<Text::kClose, ChangeNodes<&CZR_VyrnSelection::ClosePaths>>, NeedsSelection},
      {"mNrv"_code, EditPage<Text::kReverse, ChangeNodes<&CZR_VyrnSelection::ReversePaths>>, NeedsSelection},

      {.code = "mN2C"_code, .run = ConvertNodes, .enabled = NeedsPage, .arg = long(NodeType::Corner)},
      {.code = "mN2P"_code, .run = ConvertNodes, .enabled = NeedsPage, .arg = long(NodeType::Cusp)},
      {.code = "mN2S"_code, .run = ConvertNodes, .enabled = NeedsPage, .arg = long(NodeType::Smooth)},
      {.code = "mN2E"_code, .run = ConvertNodes, .enabled = NeedsPage, .arg = long(NodeType::Symmetric)},
  };
  return rows;
}
