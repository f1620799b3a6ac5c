// Where the selected objects lie: order, alignment, distribution, flips.
#include "app/commands/CommandTable.h"
#include "core/settings/groups/ArrangeSettings.h"
#include "document/objects/VyrnObject.h"
#include "document/verbs/Arrange.h"
#include "document/verbs/Grouping.h"
#include "text/SelectionText.h"
#include "text/VyrnObjectGroupText.h"
#include "workspace/Edits.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kFlipHorizontally{4004}, kFlipVertically{4005}, kFitToMat{4006}, kAlign{4057}, kDistribute{4940};
constexpr TextId kToFront{4013}, kForward{4014}, kBackward{4015}, kToBack{4016};
}  // namespace Text

namespace {

template <Stacking kHow>
void Restack(CZR_VyrnPage& page) {
  page.RestackSelected(kHow);
}

// Aligned texts of one line also get that alignment: a name in the middle of its tag stays there when another one takes
// its place. Several lines would look different.
void AnchorTexts(const CZR_VyrnSelection& aligned, Edge edge) {
  TextList lines = ZR_GetSelectedTexts(aligned, TextKind::Straight);
  std::erase_if(lines, [&](const CZR_VyrnObjectGroupText* text) {
    return !std::ranges::count(aligned.GetObjects(), text) || text->GetText().find('\n') != std::u16string::npos ||
           text->GetSettings().justify == Justify::Full;
  });
  for (CZR_VyrnObjectGroupText* const line : lines) {
    // A text that is mirrored, or upside down, begins at the right.
    const bool beginsAtRight = line->GetAccumulatedMatrix().TransformVector({1, 0}).x < 0;
    const Edge beginning = beginsAtRight ? Edge::End : Edge::Start;
    Justify justify = edge == beginning ? Justify::Left : Justify::Right;
    if (edge == Edge::Center) justify = Justify::Center;
    ZR_ChangeTextSettings({line}, Text::kAlign, [justify](TextSettings& text) { text.justify = justify; });
  }
}

template <Edge kEdge, Axis... kAxes>
void Align(CZR_VyrnPage& page) {
  const bool isOnMat = ZR_Settings<ArrangeSettings>().align_obj_page;  // an imported drawing moves as a whole
  const auto selected = page.GetSelection().GetObjects();
  CZR_VyrnSelection objects;
  if (isOnMat)
    objects.Add(selected);
  else
    objects.Add(ZR_OpenOnlyFolder(selected));
  const CZR_DoubleRect to = isOnMat ? ZR_GetOrientedUsableArea(page.GetDocument().GetMat()) : objects.GetBoundsInches();
  (ZR_Align(objects, kAxes, kEdge, to), ...);
  if (((kAxes == Axis::X) || ...)) AnchorTexts(objects, kEdge);
}

template <Edge kEdge, Axis kAxis>
void Distribute(CZR_VyrnPage& page) {
  page.GetSelection().SortByPageOrder();
  CZR_VyrnSelection selection;
  selection.Add(ZR_OpenOnlyFolder(page.GetSelection().GetObjects()));
  const DistributeOver over = ZR_Settings<ArrangeSettings>().distribute_obj_to;
  Point corner{}, size = page.GetDocument().GetMat().GetOrientedMatSize();
  if (over == DistributeOver::Selection) {
    corner = selection.GetPosition();
    size = selection.GetSize();
  } else if (over == DistributeOver::BackObject && !selection.IsEmpty()) {
    corner = selection.GetAt(0)->GetPosition();
    size = selection.GetAt(0)->GetSize();
  }
  const bool skipFirst = over == DistributeOver::BackObject;  // the others are distributed over it
  ZR_Distribute(selection, kAxis, kEdge, {corner.x, corner.y, corner.x + size.x, corner.y + size.y}, skipFirst);
}

template <Axis kAxis>
void Flip(CZR_VyrnPage& page) {
  ZR_Flip(page.GetSelection(), kAxis);
}

void FitToMat(CZR_VyrnPage& page) {
  ZR_FitToMat(page.GetSelection(), page.GetDocument().GetMat(), ZR_Settings<ArrangeSettings>().scale_stroke);
}

}  // namespace

Commands ZR_ArrangeCommands() {
  static constexpr Command rows[] = {
      {"mOaF"_code, EditPage<Text::kToFront, Restack<Stacking::Front>>, NeedsSelection},
      {"mOaf"_code, EditPage<Text::kForward, Restack<Stacking::Forward>>, NeedsSelection},
      {"mOab"_code, EditPage<Text::kBackward, Restack<Stacking::Backward>>, NeedsSelection},
      {"mOaB"_code, EditPage<Text::kToBack, Restack<Stacking::Back>>, NeedsSelection},
      // The same in the menu of the list of layers.
      {"mLy0"_code, EditPage<Text::kToFront, Restack<Stacking::Front>>, NeedsSelection},
      {"mLy1"_code, EditPage<Text::kForward, Restack<Stacking::Forward>>, NeedsSelection},
      {"mLy2"_code, EditPage<Text::kBackward, Restack<Stacking::Backward>>, NeedsSelection},
      {"mLy3"_code, EditPage<Text::kToBack, Restack<Stacking::Back>>, NeedsSelection},

      {"mOlP"_code, Choose<&ArrangeSettings::align_obj_page>, NeedsPage, IsChosen<&ArrangeSettings::align_obj_page>,
       true},
      {"mOlS"_code, Choose<&ArrangeSettings::align_obj_page>, NeedsPage, IsChosen<&ArrangeSettings::align_obj_page>,
       false},
      {"mOlL"_code, EditPage<Text::kAlign, Align<Edge::Start, Axis::X>>, NeedsSelection},
      {"mOlH"_code, EditPage<Text::kAlign, Align<Edge::Center, Axis::X>>, NeedsSelection},
      {"mOlR"_code, EditPage<Text::kAlign, Align<Edge::End, Axis::X>>, NeedsSelection},
      {"mOlT"_code, EditPage<Text::kAlign, Align<Edge::Start, Axis::Y>>, NeedsSelection},
      {"mOlV"_code, EditPage<Text::kAlign, Align<Edge::Center, Axis::Y>>, NeedsSelection},
      {"mOlB"_code, EditPage<Text::kAlign, Align<Edge::End, Axis::Y>>, NeedsSelection},
      {"mOlC"_code, EditPage<Text::kAlign, Align<Edge::Center, Axis::X, Axis::Y>>, NeedsSelection},

      {"mODp"_code, Choose<&ArrangeSettings::distribute_obj_to>, NeedsPage,
       IsChosen<&ArrangeSettings::distribute_obj_to>, long(DistributeOver::Mat)},
      {"mODs"_code, Choose<&ArrangeSettings::distribute_obj_to>, NeedsPage,
       IsChosen<&ArrangeSettings::distribute_obj_to>, long(DistributeOver::Selection)},
      {"mODB"_code, Choose<&ArrangeSettings::distribute_obj_to>, NeedsPage,
       IsChosen<&ArrangeSettings::distribute_obj_to>, long(DistributeOver::BackObject)},
      {"mODl"_code, EditPage<Text::kDistribute, Distribute<Edge::Start, Axis::X>>, NeedsSeveral},
      {"mODh"_code, EditPage<Text::kDistribute, Distribute<Edge::Center, Axis::X>>, NeedsSeveral},
      {"mODr"_code, EditPage<Text::kDistribute, Distribute<Edge::End, Axis::X>>, NeedsSeveral},
      {"mODx"_code, EditPage<Text::kDistribute, Distribute<Edge::Gaps, Axis::X>>, NeedsSeveral},
      {"mODt"_code, EditPage<Text::kDistribute, Distribute<Edge::Start, Axis::Y>>, NeedsSeveral},
      {"mODv"_code, EditPage<Text::kDistribute, Distribute<Edge::Center, Axis::Y>>, NeedsSeveral},
      {"mODb"_code, EditPage<Text::kDistribute, Distribute<Edge::End, Axis::Y>>, NeedsSeveral},
      {"mODy"_code, EditPage<Text::kDistribute, Distribute<Edge::Gaps, Axis::Y>>, NeedsSeveral},

      {"mOth"_code, EditPage<Text::kFlipHorizontally, Flip<Axis::X>>, NeedsSelection},
      {"mOtv"_code, EditPage<Text::kFlipVertically, Flip<Axis::Y>>, NeedsSelection},
      {"mOtF"_code, EditPage<Text::kFitToMat, FitToMat>, NeedsSelection},
  };
  return rows;
}
