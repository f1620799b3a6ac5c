#include "panels/sections/Style.h"

#include "document/Grouping.h"
#include "document/VyrnObjectStyle.h"
#include "panels/CommonValues.h"

namespace Text {
constexpr TextId kNormal{1009}, kShadow{1010}, kShadowRounded{1175}, kShadowStraight{1176}, kBlackout{1011},
    kBlackoutShadow{1023}, kBlackoutShadowRounded{1177}, kBlackoutShadowStraight{1178};
constexpr TextId kNone{1131}, kScore{1154}, kPrintCutCut{1185}, kPrintCutPrint{1186}, kKeyCut{1187};
constexpr TextId kWeld{4025}, kShadowSize{4026}, kStyle{4031}, kCutLineType{4094};
}  // namespace Text

struct CZR_VyrnPropertiesSectionUI4Style::Values
    : CommonValues<Attributes::Style, Attributes::ShadowType, Attributes::ShadowSize, Attributes::ShadowParam,
                   Attributes::Weld, Attributes::CutDrawType> {
  using CommonValues::CommonValues;
};

namespace {

struct StyleRow {
  TextId title;
  int style;
  std::optional<int> corners{};  // of its shadow
};
constexpr StyleRow kStyles[] = {{Text::kNormal, OutlineStyle::Normal},
                                {Text::kShadow, OutlineStyle::Shadow, ShadowType::Pointed},
                                {Text::kShadowRounded, OutlineStyle::Shadow, ShadowType::Rounded},
                                {Text::kShadowStraight, OutlineStyle::Shadow, ShadowType::Straight},
                                {Text::kBlackout, OutlineStyle::Blackout},
                                {Text::kBlackoutShadow, OutlineStyle::ShadowBlackout, ShadowType::Pointed},
                                {Text::kBlackoutShadowRounded, OutlineStyle::ShadowBlackout, ShadowType::Rounded},
                                {Text::kBlackoutShadowStraight, OutlineStyle::ShadowBlackout, ShadowType::Straight}};

// Of the shadow's size, in the order of Unit.
constexpr struct { double largest, step; } kArrows[] = {{10, 0.05}, {200, 5}, {20, 0.2}};

// Empty: no list offers it.
CZR_String CutLineTitle(int type) {
  switch (type) {
    case CutDrawType::Cut:
      return "Vector";
    case CutDrawType::Draw:
      return "Raster";
    case CutDrawType::Score:
      return CZR_String(Text::kScore);
    case CutDrawType::PrintCutCut:
      return CZR_String(Text::kPrintCutCut);
    case CutDrawType::PrintCutPrint:
      return CZR_String(Text::kPrintCutPrint);
    case CutDrawType::ColorLayerKeyCut:
      return CZR_String(Text::kKeyCut);
    case CutDrawType::FlexCut:
      return "FlexCut (Summa)";
    case CutDrawType::FlexCutKov:
      return "FlexCut (KOV)";
    case CutDrawType::None:
      return CZR_String(Text::kNone);
    default:
      return {};
  }
}

}  // namespace

void CZR_VyrnPropertiesSectionUI4Style::InitControls() {
  AttachControls({{"mSty"_code, &m_style},
                  {"sStz"_code, &m_sizeLabel},
                  {"eStz"_code, &m_size},
                  {"sStm"_code, &m_miterLabel},
                  {"eStm"_code, &m_miter},
                  {"cWld"_code, &m_weld},
                  {"mEcd"_code, &m_cutType},
                  {"mClp"_code, &m_clip}});
}

void CZR_VyrnPropertiesSectionUI4Style::SetupControls() {
  std::vector<CZR_String> styles;
  for (const StyleRow& row : kStyles) styles.emplace_back(row.title);
  m_style.SetItems(styles);
  m_clip.SetItems({CZR_String(Text::kNone), "Path", "Mask"});
  m_size.AddSpinArrows(0, 10, 0.05);
  m_miter.SetUnit(MeasureUnit::None);
  m_miter.AddSpinArrows(0, 10, 1);
}

void CZR_VyrnPropertiesSectionUI4Style::UpdateControlsFromData() {
  const CZR_VyrnSelection* const selection = GetSelection();
  const Values values = selection ? Values(selection->GetObjects()) : Values(std::array{&ZR_DefaultStyle().Get()});
  ShowShadow(values);
  ShowCutLineType(values);
  ShowClipping();
  ZR_ShowCommon(m_weld, values.Get(Attributes::Weld));
  for (CZR_Control* const control : std::initializer_list<CZR_Control*>{&m_style, &m_weld, &m_cutType})
    control->Enable(selection);
}

void CZR_VyrnPropertiesSectionUI4Style::ShowShadow(const Values& values) {
  const int style = values.Get(Attributes::Style).value, corners = values.Get(Attributes::ShadowType).value;
  const auto* const row = std::ranges::find_if(
      kStyles, [&](const StyleRow& each) { return each.style == style && each.corners.value_or(corners) == corners; });
  m_style.SetCurSel(row == std::end(kStyles) ? -1 : int(row - kStyles));

  const bool hasShadow = style == OutlineStyle::Shadow || style == OutlineStyle::ShadowBlackout;
  m_sizeLabel.Show(hasShadow);
  m_size.Show(hasShadow);
  m_size.SetRange(0, kArrows[int(GetUnit())].largest, kArrows[int(GetUnit())].step);
  m_size.ShowLength(UnlessMixed(values.Get(Attributes::ShadowSize)), GetUnit(), 3);
  m_miterLabel.Show(hasShadow && corners == ShadowType::Pointed);
  m_miter.Show(m_miterLabel.IsVisible());
  m_miter.ShowValue(UnlessMixed(values.Get(Attributes::ShadowParam)), 3);
}

// What the objects have is listed, too, though the cutter may not know it.
void CZR_VyrnPropertiesSectionUI4Style::ShowCutLineType(const Values& values) {
  const int type = values.Get(Attributes::CutDrawType).value;
  std::vector<int> types{CutDrawType::Cut, CutDrawType::Draw, CutDrawType::PrintCutCut, CutDrawType::PrintCutPrint};
  if (std::ranges::find(types, type) == types.end()) types.push_back(type);
  std::erase_if(types, [](int each) { return CutLineTitle(each).empty(); });
  if (types != m_cutTypes) {
    std::vector<CZR_String> titles;
    std::ranges::transform(m_cutTypes = types, std::back_inserter(titles), CutLineTitle);
    m_cutType.SetItems(titles);
  }
  const auto found = std::ranges::find(types, type);
  m_cutType.SetCurSel(found == types.end() ? -1 : int(found - types.begin()));
}

void CZR_VyrnPropertiesSectionUI4Style::ShowClipping() {
  const CZR_VyrnSelection* const selection = GetSelection();
  const auto isGroup = [](const CZR_VyrnObject* object) { return object->GetKind() == ObjectKind::Group; };
  const bool areGroups = selection && std::ranges::all_of(selection->GetObjects(), isGroup);
  m_clip.SetCurSel(areGroups ? UnlessMixed(selection->GetCommonClipMode()).value_or(-1) : 0);
  m_clip.Enable(m_workspace.IsEnabled("mCPm"_code));
}

void CZR_VyrnPropertiesSectionUI4Style::OnStyleChanged() {
  const StyleRow& row = kStyles[m_style.GetCurSel()];
  EditSelection(Text::kStyle, [&row](CZR_VyrnSelection& selection) {
    if (row.corners) selection.SetShadowType(*row.corners);
    selection.SetOutlineStyle(row.style);
    if (selection.HasEffects()) selection.RebuildEffects();
  });
}

void CZR_VyrnPropertiesSectionUI4Style::OnEditEnd(CZR_Control& control) {
  constexpr double kLargestShadow = 100, kLargestMiter = 1000;  // inches; times the size
  const bool isSize = &control == &m_size;
  const double factor = isSize ? ZR_GetUnitInfo(GetUnit()).perInch : 1;
  const std::optional<double> typed =
      isSize ? m_size.GetTyped(-kLargestShadow * factor, kLargestShadow * factor) : m_miter.GetTyped(0, kLargestMiter);
  if (typed) {
    EditSelection(Text::kShadowSize, [&](CZR_VyrnSelection& selection) {
      selection.Set(isSize ? Attributes::ShadowSize : Attributes::ShadowParam, *typed / factor);
      if (selection.HasEffects()) selection.RebuildEffects();
    });
  }
  Refresh();
}

void CZR_VyrnPropertiesSectionUI4Style::OnCutLineTypeChanged() {
  const int type = m_cutTypes[std::size_t(m_cutType.GetCurSel())];
  EditSelection(Text::kCutLineType, [type](CZR_VyrnSelection& selection) {
    selection.SetCutDrawType(type);
    if (type == CutDrawType::Draw) selection.SetStrokeType(StrokeType::Pen);
  });
}

void CZR_VyrnPropertiesSectionUI4Style::OnClipChanged() {
  const ClipMode mode = ClipMode(m_clip.GetCurSel());
  const Code release = m_workspace.IsEnabled("mCMr"_code) ? "mCMr"_code : "mCPr"_code;
  m_workspace.OnCommand(mode == ClipMode::Path ? "mCPm"_code : mode == ClipMode::Mask ? "mCMm"_code : release);
}

bool CZR_VyrnPropertiesSectionUI4Style::OnCommand(Code command) {
  if (command == m_style.GetCode())
    OnStyleChanged();
  else if (command == m_weld.GetCode())
    SetOnSelection(Text::kWeld, Attributes::Weld, m_weld.GetCheck());
  else if (command == m_cutType.GetCode())
    OnCutLineTypeChanged();
  else if (command == m_clip.GetCode())
    OnClipChanged();
  else
    return false;
  Refresh();
  return true;
}
