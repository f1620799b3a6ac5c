// The rows of the cutter's settings that are about its registration marks.
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/setup/VyrnCutterSettingsDialog.h"
#include "ui/RefuseValue.h"

namespace Text {
constexpr TextId kBadName{3236};
}  // namespace Text

namespace {

using Dialog = CZR_VyrnCutterSettingsDialog;
using Marks = CZR_VyrnRegMarks;
using Group = DialogGroups;

constexpr double kMillimetres = ZR_GetUnitInfo(Unit::Millimetre).perInch;

constexpr std::pair<MarkPlacement, const char*> kPlacements[] = {
    {MarkPlacement::Two, "2: top left, bottom right"},
    {MarkPlacement::TwoAcross, "2: bottom left and right"},
    {MarkPlacement::ThreeTop, "3: not bottom left"},
    {MarkPlacement::ThreeBottom, "3: not top right"},
    {MarkPlacement::ThreeTopBackwards, "3: not bottom left, backwards"},
    {MarkPlacement::ThreeBottomBackwards, "3: not top right, backwards"},
    {MarkPlacement::Four, "4: all corners"},
    {MarkPlacement::OposXy, "4: OPOS XY"},
    {MarkPlacement::OneTopLeft, "1: top left"},
    {MarkPlacement::OneTopRight, "1: top right"},
    {MarkPlacement::OneBottomLeft, "1: bottom left"},
    {MarkPlacement::OneBottomRight, "1: bottom right"},
    {MarkPlacement::Paper, "Edge of the paper"},
    {MarkPlacement::ThreeTopAuto, "3, found by itself: not bottom left"},
};

// The value is shown divided by the factor.
template <class T>
FieldValue ValueOf(Marks& marks, T MarkValues::*value, bool (Marks::*set)(T), double factor = 1) {
  return {[&marks, value, factor] { return double(marks.GetValues().*value) / factor; },
          [&marks, set, factor](double next) { return (marks.*set)(T(std::clamp(next * factor, -1e9, 1e9))); }};
}

FieldValue SwitchOf(Marks& marks, bool MarkValues::*value, void (Marks::*set)(bool)) {
  return {[&marks, value] { return marks.GetValues().*value; },
          [&marks, set](double isOn) {
            (marks.*set)(isOn != 0);
            return true;
          }};
}

bool IsAdjustable(const MarkRange& range) { return range.least < range.most; }

}  // namespace

void Dialog::AddMarks() {
  Marks* const marks = m_edit.GetRegMarks();
  const bool hasMarks = marks && Has(Group::Marks);
  ShowWhen("sMkx"_code, [hasMarks] { return hasMarks; });
  if (!hasMarks) return;
  AddMarkLayouts(*marks);
  AddMarkSizes(*marks);
  AddMarkSegments(*marks);

  const bool hasBarcode = marks->GetLayout().hasBarcode;
  AddCheck("cMbc"_code, SwitchOf(*marks, &MarkValues::showsBarcode, &Marks::SetShowOption));
  ShowWhen("cMbc"_code, [hasBarcode] { return hasBarcode; });
  AttachControls({{"eMbc"_code, &m_markName}});
  m_markName.SetFilter(EditFilter::Digits);
  m_markName.SetText(marks->GetName());
  m_markName.Show(hasBarcode);
}

void Dialog::AddMarkLayouts(Marks& marks) {
  std::vector<std::pair<MarkPlacement, CZR_String>> items;
  for (const auto& [placement, text] : kPlacements) {
    if (marks.Offers(placement)) items.emplace_back(placement, text);
  }
  AddChoice<MarkPlacement>(
      "mP2m"_code, items, [&marks] { return marks.GetValues().placement; },
      [&marks](MarkPlacement placement) { marks.SetPlacement(placement); });
  ShowWhen({"sMky"_code, "mP2m"_code}, [hasChoice = items.size() > 1] { return hasChoice; });
}

// Offset and size are shown in the document's unit, and the thickness always in millimetres. The marks keep the offset
// in inches, the others in millimetres, and have their ranges so, too.
void Dialog::AddMarkSizes(Marks& marks) {
  const MarkLayout& layout = marks.GetLayout();
  AddLength("eMko"_code, ValueOf(marks, &MarkValues::offset, &Marks::SetOffset),
            {.min = layout.offset.least, .max = layout.offset.most, .step = 0.5});
  AddLength("eMks"_code, ValueOf(marks, &MarkValues::size, &Marks::SetSize, kMillimetres),
            {.min = layout.size.least / kMillimetres, .max = layout.size.most / kMillimetres, .step = 0.5});
  AddMeasure("eMkt"_code, ValueOf(marks, &MarkValues::thickness, &Marks::SetThickness), Unit::Millimetre,
             {.min = layout.thickness.least, .max = layout.thickness.most, .step = 0.05});
  AddNumber("eMka"_code, ValueOf(marks, &MarkValues::sensitivity, &Marks::SetSensitivity),
            {.min = -24, .max = 24, .decimals = 0});  // of the cutter's sensor, in its own steps
  AddList("mP2o"_code,
          {[&marks] { return int(marks.GetValues().offsetType); },
           [&marks](int type) { marks.SetOffsetType(MarkOffsetType(type)); }},
          [] {
            return std::vector<CZR_String>{"Around the design", "Inside the printable area", "Inside the page"};
          });

  // Some marks have their places on the mat or around a disc, which no offset changes.
  const auto hasOffset = [&marks] {
    const MarkLayout& now = marks.GetLayout();
    return IsAdjustable(now.offset) && now.growth != MarkGrowth::Sheet && now.growth != MarkGrowth::DiscSheet;
  };
  ShowWhen({"sP2o"_code, "mP2o"_code}, hasOffset);
  ShowWhen({"sMko"_code, "eMko"_code},
           [&marks, hasOffset] { return hasOffset() && marks.GetLayout().tie != MarkTie::OffsetIsSize; });
  ShowWhen({"sMks"_code, "eMks"_code},
           [&marks] { return IsAdjustable(marks.GetLayout().size) && marks.GetLayout().tie != MarkTie::SizeIsFixed; });
  ShowWhen({"sMkt"_code, "eMkt"_code}, [&marks] { return IsAdjustable(marks.GetLayout().thickness); });
  ShowFor(Group::Sensitivity, {"sMka"_code, "eMka"_code});
}

// Some models have one switch for both directions, others one for y alone.
void Dialog::AddMarkSegments(Marks& marks) {
  constexpr FieldRange kSegment{.min = 0, .max = 1000, .reverts = true};
  const auto areUsed = [&marks] { return marks.GetValues().useSegmentsX || marks.GetValues().useSegmentsY; };
  AddCheck("cSgx"_code, {areUsed, [&marks](double isOn) {
                           marks.SetUseSegmentsX(isOn != 0);
                           marks.SetUseSegmentsY(isOn != 0);
                           return true;
                         }});
  AddCheck("cSgy"_code, SwitchOf(marks, &MarkValues::useSegmentsY, &Marks::SetUseSegmentsY));
  AddLength("eSgx"_code, ValueOf(marks, &MarkValues::segmentX, &Marks::SetSegmentX, kMillimetres), kSegment);
  AddLength("eSgy"_code, ValueOf(marks, &MarkValues::segmentY, &Marks::SetSegmentY, kMillimetres), kSegment);
  EnableWhen("eSgx"_code, areUsed);
  EnableWhen("eSgy"_code, [&marks, areUsed, hasBoth = Has(Group::BothSegments)] {
    return hasBoth ? areUsed() : marks.GetValues().useSegmentsY;
  });
  ShowFor(Group::BothSegments, {"cSgx"_code, "sSgx"_code, "eSgx"_code});
  ShowFor(Group::BothSegments | Group::SegmentY, {"sSgy"_code, "eSgy"_code});
  ShowFor(Group::SegmentY, {"cSgy"_code});
}

bool Dialog::StoreMarkName() {
  Marks* const marks = Has(Group::Marks) ? m_edit.GetRegMarks() : nullptr;
  if (!marks || m_markName.GetText() == marks->GetName() || marks->SetName(m_markName.GetText())) return true;
  ZR_RefuseValue(Text::kBadName);
  return false;
}
