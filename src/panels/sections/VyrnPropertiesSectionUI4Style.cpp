#include "panels/sections/VyrnPropertiesSectionUI4Style.h"

#include "core/settings/SetupFiles.h"
#include "core/text/SharedTexts.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/verbs/Grouping.h"
#include "panels/CommonValues.h"
#include "workspace/CommandCodes.h"
#include "workspace/NewLooks.h"

namespace Text {
constexpr TextId kBlackout{1011}, kBlackoutShadow{1023}, kBlackoutShadowRounded{1177}, kBlackoutShadowStraight{1178};
constexpr TextId kScore{1154}, kPrintCutCut{1185}, kPrintCutPrint{1186}, kKeyCut{1187};
constexpr TextId kWeld{4025}, kShadowSize{4026}, kStyle{4031}, kCutLineType{4094}, kTool{14010};
}  // namespace Text

struct CZR_VyrnPropertiesSectionUI4Style::Values
    : CommonValues<Attributes::Style, Attributes::ShadowType, Attributes::ShadowSize, Attributes::ShadowMiter,
                   Attributes::Weld, Attributes::CutDrawType, Attributes::Tool, Attributes::CutPreset> {
  using CommonValues::CommonValues;
};

namespace {

using Preset = CZR_VyrnCutMaterialPreset;

constexpr Code kEditPresets = "bPrs"_code;  // the button, and the command of the dialog

struct StyleRow {
  TextId title;
  OutlineStyle style;
  std::optional<ShadowType> corners{};  // of the shadow
};
constexpr StyleRow kStyles[] = {{Text::kNormal, OutlineStyle::Normal},
                                {Text::kShadow, OutlineStyle::Shadow, ShadowType::Pointed},
                                {Text::kRoundedShadow, OutlineStyle::Shadow, ShadowType::Rounded},
                                {Text::kStraightShadow, OutlineStyle::Shadow, ShadowType::Straight},
                                {Text::kBlackout, OutlineStyle::Blackout},
                                {Text::kBlackoutShadow, OutlineStyle::ShadowBlackout, ShadowType::Pointed},
                                {Text::kBlackoutShadowRounded, OutlineStyle::ShadowBlackout, ShadowType::Rounded},
                                {Text::kBlackoutShadowStraight, OutlineStyle::ShadowBlackout, ShadowType::Straight}};

// For the box with the shadow's size; a row for each Unit.
constexpr struct { double largest, step; } kArrows[] = {{10, 0.05}, {200, 5}, {20, 0.2}};

bool IsForLaser() {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  return cutter && cutter->GetBrand().IsLaser();
}

// Empty: a type that the user cannot choose.
CZR_String CutLineTitle(CutDrawType type) {
  switch (type) {
    case CutDrawType::Cut:
      return IsForLaser() ? "Vector" : CZR_String(Text::kCut);
    case CutDrawType::Draw:
      return IsForLaser() ? "Raster" : CZR_String(Text::kDraw);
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

CZR_VyrnCutterSettings* GetCutterSettings() {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  return cutter ? &cutter->GetSettings() : nullptr;
}

// True for the few cutters, of one edition, that take a material for each object.
bool HasObjectPresets() {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  return cutter && ZR_GetInstallerSetup().bundle == InstallerBundle::Kov && cutter->GetTraits().isSimplified;
}

// A preset has speeds and forces either for a pen or for a blade: a changed line type needs one of its own kind.
void MatchPreset(CZR_VyrnObject& object, CutDrawType type, const CutPresetPtr& forPens) {
  const CutPresetPtr& own = object.GetOwn(Attributes::CutPreset);
  const bool isForPens = own && own->type == Preset::Draw;
  const bool needsBlade = type == CutDrawType::Cut || type == CutDrawType::Score || type == CutDrawType::PrintCutCut;
  if (type == CutDrawType::Draw && !isForPens) object.SetCutPreset(forPens);
  if (needsBlade && isForPens) object.SetCutPreset(nullptr);
}

// In a cutter with two tools, the pen is in the second place and the blade in the first. While no cutter is chosen, a
// drawn object gets the second tool, too: the user may choose such a cutter later.
void MatchTool(CZR_VyrnObject& object, CutDrawType type, const CZR_VyrnCutterSettings* settings) {
  const bool isDrawn = type == CutDrawType::Draw;
  const bool wasDrawn = object.GetOwn(Attributes::CutDrawType) == CutDrawType::Draw;
  const bool takesSecond = isDrawn && (!settings || settings->GetToolCount() == 2);
  if (wasDrawn != isDrawn) object.Set(Attributes::Tool, takesSecond ? 1 : 0);
}

template <class Change>
void ChangeMembers(const CZR_VyrnSelection& selection, Change change) {  // at any depth, but not the groups themselves
  for (CZR_VyrnObject* const selected : selection.GetObjects()) {
    selected->Walk([&](CZR_VyrnObject& object) {
      if (!object.IsGroup()) change(object);
    });
  }
}

}  // namespace

void CutterDropList::ShowItems(const std::vector<CZR_String>& items, std::optional<long> chosen) {
  if (items != m_items) {
    m_items = items;
    SetItems(items);
  }
  SetCurSel(chosen && *chosen < std::ssize(items) ? int(*chosen) : -1);
}

void CZR_VyrnPropertiesSectionUI4Style::InitControls() {
  AttachControls({{"mSty"_code, &m_style},
                  {"sStz"_code, &m_sizeLabel},
                  {"eStz"_code, &m_size},
                  {"sStm"_code, &m_miterLabel},
                  {"eStm"_code, &m_miter},
                  {"cWld"_code, &m_weld},
                  {"mEcd"_code, &m_cutType},
                  {"mClp"_code, &m_clip},
                  {"sTol"_code, &m_toolLabel},
                  {"mTol"_code, &m_tool},
                  {"sPrs"_code, &m_presetLabel},
                  {"mPrs"_code, &m_preset},
                  {kEditPresets, &m_editPresets}});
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
  const Values values = selection ? Values(selection->GetObjects()) : Values(ZR_GetNewLooks(m_workspace));
  ShowShadow(values);
  ShowCutLineType(values);
  ShowClipping();
  ShowTools(values);
  ShowPresets(values);
  ZR_ShowCommon(m_weld, values.Get(Attributes::Weld));
  for (CZR_Control* const control :
       std::initializer_list<CZR_Control*>{&m_style, &m_weld, &m_cutType, &m_tool, &m_preset})
    control->Enable(selection);
}

void CZR_VyrnPropertiesSectionUI4Style::ShowShadow(const Values& values) {
  const OutlineStyle style = values.Get(Attributes::Style).value;
  const ShadowType corners = values.Get(Attributes::ShadowType).value;
  const auto* const row = std::ranges::find_if(
      kStyles, [&](const StyleRow& each) { return each.style == style && each.corners.value_or(corners) == corners; });
  m_style.SetCurSel(row == std::end(kStyles) ? -1 : int(row - kStyles));

  const bool hasShadow = ZR_HasShadow(style);
  m_sizeLabel.Show(hasShadow);
  m_size.Show(hasShadow);
  m_size.SetRange(0, kArrows[int(GetUnit())].largest, kArrows[int(GetUnit())].step);
  m_size.ShowLength(UnlessMixed(values.Get(Attributes::ShadowSize)), GetUnit(), 3);
  m_miterLabel.Show(hasShadow && corners == ShadowType::Pointed);
  m_miter.Show(m_miterLabel.IsVisible());
  m_miter.ShowValue(UnlessMixed(values.Get(Attributes::ShadowMiter)), 3);
}

// The selection's own type is listed, too, when the cutter does not offer it.
void CZR_VyrnPropertiesSectionUI4Style::ShowCutLineType(const Values& values) {
  const CutDrawType type = values.Get(Attributes::CutDrawType).value;
  m_cutTypes = {CutDrawType::Cut, CutDrawType::Draw, CutDrawType::PrintCutCut, CutDrawType::PrintCutPrint};
  if (GetCutterSettings() && GetCutterSettings()->CanScore())
    m_cutTypes.insert(m_cutTypes.begin() + 2, CutDrawType::Score);
  const long place = std::ranges::find(m_cutTypes, type) - m_cutTypes.begin();
  if (place == std::ssize(m_cutTypes) && !CutLineTitle(type).empty()) m_cutTypes.push_back(type);
  std::vector<CZR_String> titles;
  std::ranges::transform(m_cutTypes, std::back_inserter(titles), CutLineTitle);
  m_cutType.ShowItems(titles, place);
}

void CZR_VyrnPropertiesSectionUI4Style::ShowTools(const Values& values) {
  const CZR_VyrnCutterSettings* const settings = GetCutterSettings();
  const std::vector<CZR_String> titles = settings ? settings->ListToolSlots() : std::vector<CZR_String>();
  m_toolLabel.Show(titles.size() > 1);
  m_tool.Show(titles.size() > 1);
  m_tool.ShowItems(titles, UnlessMixed(values.Get(Attributes::Tool)));
}

// An object whose preset the cutter does not have is cut, or drawn, with the custom values.
void CZR_VyrnPropertiesSectionUI4Style::ShowPresets(const Values& values) {
  const bool isOffered = HasObjectPresets();
  for (CZR_Control* const control : std::initializer_list<CZR_Control*>{&m_presetLabel, &m_preset, &m_editPresets})
    control->Show(isOffered);
  if (!isOffered) return;
  const CZR_VyrnCutMaterialPresetManager& manager = GetCutterSettings()->GetMaterialPresets();
  const Common<CutPresetPtr> own = values.Get(Attributes::CutPreset);
  const bool isDrawn = values.Get(Attributes::CutDrawType).value == CutDrawType::Draw;
  const Preset* current = own.value ? manager.FindPreset(*own.value) : nullptr;
  if (!current) current = &manager.GetCustom(isDrawn ? Preset::Draw : Preset::Cut);
  std::vector<CZR_String> titles;
  std::optional<long> chosen;
  m_presets.clear();
  for (const Preset* const preset : manager.List()) {
    if (preset == current && !IsMixed(own)) chosen = std::ssize(titles);
    titles.push_back(preset->name);
    m_presets.push_back(std::make_shared<const Preset>(*preset));
  }
  m_preset.ShowItems(titles, chosen);
  m_editPresets.Enable(GetSelection() && m_workspace.IsEnabled(kEditPresets));
}

void CZR_VyrnPropertiesSectionUI4Style::ShowClipping() {
  const CZR_VyrnSelection* const selection = GetSelection();
  const auto isGroup = [](const CZR_VyrnObject* object) { return object->GetKind() == ObjectKind::Group; };
  const bool areGroups = selection && std::ranges::all_of(selection->GetObjects(), isGroup);
  const Common<ClipMode> mode = areGroups ? selection->GetCommonClipMode() : Common<ClipMode>{};
  m_clip.SetCurSel(IsMixed(mode) ? -1 : int(mode.value));
  m_clip.Enable(m_workspace.IsEnabled(CommandCode::kMakeClippingPath));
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
      selection.Set(isSize ? Attributes::ShadowSize : Attributes::ShadowMiter, *typed / factor);
      if (selection.HasEffects()) selection.RebuildEffects();
    });
  }
  Refresh();
}

void CZR_VyrnPropertiesSectionUI4Style::OnCutLineTypeChanged() {
  const CutDrawType type = m_cutTypes[std::size_t(m_cutType.GetCurSel())];
  const CZR_VyrnCutterSettings* const settings = GetCutterSettings();
  const CutPresetPtr forPens =
      settings ? std::make_shared<const Preset>(settings->GetMaterialPresets().GetDefault(Preset::Draw)) : nullptr;
  EditSelection(Text::kCutLineType, [&](CZR_VyrnSelection& selection) {
    // Tools come before the type is set: MatchTool compares it with the object's old one.
    ChangeMembers(selection, [&](CZR_VyrnObject& object) { MatchTool(object, type, settings); });
    selection.SetCutDrawType(type);
    // A laser has no pens: it engraves a drawing as it looks.
    if (type == CutDrawType::Draw && !IsForLaser()) selection.SetStrokeType(StrokeType::Pen);
    ChangeMembers(selection, [&](CZR_VyrnObject& object) { MatchPreset(object, type, forPens); });
  });
}

void CZR_VyrnPropertiesSectionUI4Style::OnToolChanged() {
  if (GetCutterSettings() && GetCutterSettings()->SelectTool(m_tool.GetCurSel()))
    SetOnSelection(Text::kTool, Attributes::Tool, m_tool.GetCurSel());
}

void CZR_VyrnPropertiesSectionUI4Style::OnClipChanged() {
  const ClipMode mode = ClipMode(m_clip.GetCurSel());
  const Code release = m_workspace.IsEnabled(CommandCode::kReleaseClippingMask) ? CommandCode::kReleaseClippingMask
                                                                                : CommandCode::kReleaseClippingPath;
  m_workspace.OnCommand(mode == ClipMode::Path   ? CommandCode::kMakeClippingPath
                        : mode == ClipMode::Mask ? CommandCode::kMakeClippingMask
                                                 : release);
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
  else if (command == m_tool.GetCode())
    OnToolChanged();
  else if (command == m_preset.GetCode())
    SetOnSelection(Text::kMaterialPreset, Attributes::CutPreset,
                   CutPresetPtr(m_presets[std::size_t(m_preset.GetCurSel())]));
  else if (command == kEditPresets)
    m_workspace.OnCommand(command);
  else
    return false;
  Refresh();
  return true;
}
