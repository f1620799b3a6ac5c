// The rows of the cutter's settings that are about its registration marks.
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/setup/VyrnCutterSettingsDialog.h"
#include "ui/RefuseValue.h"

namespace Text {
constexpr TextId kBadOffset{3134}, kBadSize{3135}, kBadThickness{3136}, kBadName{3236};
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

// The box shows it divided by the factor.
template <class T>
FieldValue ValueOf(Marks& marks, T MarkValues::*value, bool (Marks::*set)(T), double factor = 1) {
  return {[&marks, value, factor] { return double(marks.GetValues().*value) / factor; },
          [&marks, set, factor](double next) { return (marks.*set)(T(std::clamp(next * factor, -1e9, 1e9))); }};
}

bool IsAdjustable(const MarkRange& range) { return range.least < range.most; }

}  // namespace

void Dialog::AddMarks() {
  Marks* const marks = m_edit.GetRegMarks();
  AttachControls({{"eMbc"_code, &m_markName}});
  m_markName.SetFilter(EditFilter::Digits);
  AddMarkLayouts();
  if (marks) {
    const MarkLayout& layout = marks->GetLayout();
    AddLength("eMko"_code, ValueOf(*marks, &MarkValues::offset, &Marks::SetOffset),
              {.min = layout.offset.least, .max = layout.offset.most, .step = 0.5});
    AddLength("eMks"_code, ValueOf(*marks, &MarkValues::size, &Marks::SetSize, kMillimetres),
              {.min = layout.size.least / kMillimetres, .max = layout.size.most / kMillimetres, .step = 0.5});
    AddMeasure("eMkt"_code, ValueOf(*marks, &MarkValues::thickness, &Marks::SetThickness), Unit::Millimetre,
               {.min = layout.thickness.least, .max = layout.thickness.most, .step = 0.05});
    AddNumber("eMka"_code, ValueOf(*marks, &MarkValues::sensitivity, &Marks::SetSensitivity),
              {.min = -24, .max = 24, .decimals = 0});
    AddCheck("cMbc"_code, m_showsBarcode, [this, marks] { marks->SetShowOption(m_showsBarcode); });
    m_markName.SetText(marks->GetName());
  }
  AddMarkSegments();

  const auto when = [this, marks](Group group, bool (*has)(const MarkLayout&)) {
    return [=, this] { return marks && Has(group) && has(marks->GetLayout()); };
  };
  const auto isPlaced = when(Group::Marks, [](const MarkLayout& its) {
    return IsAdjustable(its.offset) && its.growth != MarkGrowth::Sheet && its.growth != MarkGrowth::DiscSheet;
  });
  ShowIf({"sMko"_code, "eMko"_code}, [=] { return isPlaced() && marks->GetLayout().tie != MarkTie::OffsetIsSize; });
  ShowIf({"sMks"_code, "eMks"_code}, when(Group::Marks, [](const MarkLayout& its) {
           return IsAdjustable(its.size) && its.tie != MarkTie::SizeIsFixed;
         }));
  ShowIf({"sMkt"_code, "eMkt"_code},
         when(Group::Marks, [](const MarkLayout& its) { return IsAdjustable(its.thickness); }));
  ShowIf({"sMka"_code, "eMka"_code}, when(Group::Sensitivity, [](const MarkLayout&) { return true; }));
  const auto hasBarcode = when(Group::Marks | Group::MarkOption, [](const MarkLayout& its) { return its.hasBarcode; });
  ShowIf({"cMbc"_code}, hasBarcode);
  m_markName.Show(hasBarcode());

  AddList("mP2o"_code,
          {[marks] { return marks ? int(marks->GetValues().offsetType) : 0; },
           [marks](int type) { marks->SetOffsetType(MarkOffsetType(type)); }},
          [] {
            return std::vector<CZR_String>{"Around the design", "Inside the printable area", "Inside the page"};
          });
  ShowIf({"sP2o"_code, "mP2o"_code}, isPlaced);
}

void Dialog::AddMarkLayouts() {
  Marks* const marks = Has(Group::Marks) ? m_edit.GetRegMarks() : nullptr;
  std::vector<std::pair<MarkPlacement, CZR_String>> items;
  for (const auto& [placement, text] : kPlacements) {
    if (marks &&
        (std::ranges::count(marks->GetLayout().choices, placement) || placement == marks->GetValues().placement))
      items.emplace_back(placement, text);
  }
  const auto hasChoice = [isOnly = marks && items.size() < 2] { return !isOnly; };
  if (!marks) items.emplace_back(MarkPlacement{}, Text::kNotSet);
  AddChoice<MarkPlacement>(
      "mP2m"_code, items, [marks] { return marks ? marks->GetValues().placement : MarkPlacement{}; },
      [marks](MarkPlacement placement) { marks ? marks->SetPlacement(placement) : void(); });
  ShowIf({"sMky"_code, "mP2m"_code}, hasChoice);
}

void Dialog::AddMarkSegments() {
  constexpr FieldRange kSegment{.min = 0, .max = 1000, .reverts = true};
  Marks* const marks = m_edit.GetRegMarks();
  const bool hasBoth = Has(Group::BothSegments);
  const bool hasX = marks && hasBoth, hasSwitchY = marks && Has(Group::SegmentY);
  if (marks) {
    AddCheck("cSgx"_code, m_usesSegmentsX, [=, this] {
      marks->SetUseSegmentsX(m_usesSegmentsX);
      marks->SetUseSegmentsY(m_usesSegmentsX);
    });
    AddCheck("cSgy"_code, m_usesSegmentsY, [=, this] { marks->SetUseSegmentsY(m_usesSegmentsY); });
    AddLength("eSgx"_code, ValueOf(*marks, &MarkValues::segmentX, &Marks::SetSegmentX, kMillimetres), kSegment);
    AddLength("eSgy"_code, ValueOf(*marks, &MarkValues::segmentY, &Marks::SetSegmentY, kMillimetres), kSegment);
  }
  EnableWhen("eSgx"_code, [this] { return m_usesSegmentsX; });
  EnableWhen("eSgy"_code, [=, this] { return hasBoth ? m_usesSegmentsX : m_usesSegmentsY; });
  ShowIf({"cSgx"_code, "sSgx"_code, "eSgx"_code}, [hasX] { return hasX; });
  ShowIf({"sSgy"_code, "eSgy"_code}, [=] { return hasX || hasSwitchY; });
  ShowIf({"cSgy"_code}, [hasSwitchY] { return hasSwitchY; });
}

void Dialog::TakeMarkSwitches() {
  if (!m_edit.GetRegMarks()) return;
  const MarkValues& values = m_edit.GetRegMarks()->GetValues();
  m_usesSegmentsX = values.useSegmentsX || (values.useSegmentsY && Has(Group::BothSegments));
  m_usesSegmentsY = values.useSegmentsY;
  m_showsBarcode = values.showsBarcode;
}

bool Dialog::StoreMarkName() {
  Marks* const marks = m_edit.GetRegMarks();
  if (!marks || m_markName.GetText() == marks->GetName() || marks->SetName(m_markName.GetText())) return true;
  ZR_RefuseValue(Text::kBadName);
  return false;
}

// What else is refused stays in its box until OK tells of it.
void Dialog::OnValueRefused(Code code) {
  if (code != "eMko"_code && code != "eMks"_code && code != "eMkt"_code) return;
  const MarkLayout& layout = m_edit.GetRegMarks()->GetLayout();
  const double perInch = ZR_GetUnitInfo(GetUnit()).perInch;
  const auto [text, range, factor] = code == "eMko"_code ? std::tuple(Text::kBadOffset, layout.offset, perInch)
                                     : code == "eMks"_code
                                         ? std::tuple(Text::kBadSize, layout.size, perInch / kMillimetres)
                                         : std::tuple(Text::kBadThickness, layout.thickness, 1.0);
  UpdateControlsFromData();
  ZR_RefuseValue(ZR_FormatText(CZR_String(text), range.least * factor, range.most * factor));
  // The Return or the click that has ended the typing must not save the old value unseen.
  m_hasRefused = true;
  After(std::chrono::milliseconds(500), [this] { m_hasRefused = false; });
}
