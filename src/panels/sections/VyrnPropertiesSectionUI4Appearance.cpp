#include "panels/sections/VyrnPropertiesSectionUI4Appearance.h"

#include <cmath>

#include "canvas/VyrnControlMatUI.h"
#include "core/text/SharedTexts.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectStyle.h"
#include "document/style/VyrnStrokeManager.h"
#include "document/undo/EditScope.h"
#include "generators/VyrnPatternFill.h"
#include "panels/dialogs/VyrnEditLineStyleDialog.h"
#include "ui/Theme.h"
#include "ui/color/ControlColorButton.h"
#include "workspace/NewLooks.h"

namespace Text {
constexpr TextId kPattern{1173}, kPen{1174}, kGradient{1212}, kMixedColors{14026};
constexpr TextId kFill{4029}, kStroke{4030}, kLineStyle{4079};
}  // namespace Text

namespace {

struct AmountRow {
  Code box, slider;  // an amount with a slider is a percentage
  const Attribute<double>& attribute;
  TextId undo;
  double min, max;  // the arrows' limits, but for a width: that is in the document's unit
  int decimals;
};
constexpr AmountRow kAmounts[] = {
    {"eFla"_code, "slFa"_code, Attributes::FillAlpha, Text::kFill, 0, 100, 0},
    {"eSta"_code, "slSa"_code, Attributes::StrokeAlpha, Text::kStroke, 0, 100, 0},
    {"eStw"_code, 0, Attributes::StrokeWidth, Text::kStroke, 0, 0, 3},
    {"eJmt"_code, 0, Attributes::StrokeMiter, Text::kStroke, 0.1, 10, 1},
};
constexpr double kSmallestAmount = 0.01, kLargestAmount = 10000;  // that may be typed

constexpr bool IsWidth(const AmountRow& row) { return row.attribute.id == AttributeId::StrokeWidth; }
double GetFactor(const AmountRow& row, Unit unit) {  // from the attribute to the number shown
  return row.slider ? 100 : IsWidth(row) ? ZR_GetUnitInfo(unit).perInch / kUnitsPerInch : 1;
}

struct ShapeRow {
  Code button;
  std::variant<StrokeCap, StrokeJoin> value;
};
constexpr ShapeRow kShapes[] = {
    {"bEnb"_code, StrokeCap::Butt},   {"bEnr"_code, StrokeCap::Round},  {"bEns"_code, StrokeCap::Square},
    {"bJnm"_code, StrokeJoin::Miter}, {"bJnr"_code, StrokeJoin::Round}, {"bJnb"_code, StrokeJoin::Bevel},
};
const Attribute<StrokeCap>& AttributeOf(StrokeCap) { return Attributes::StrokeCap; }
const Attribute<StrokeJoin>& AttributeOf(StrokeJoin) { return Attributes::StrokeJoin; }

// The pattern's picture at twice the swatch's size, for sharp screens. Empty: the fill is no pattern.
CZR_Image MakePatternImage(const EffectPtr& fill, const CZR_Rect& size) {
  const auto* const pattern = dynamic_cast<const CZR_VyrnPatternFill*>(fill.get());
  if (!pattern) return {};
  const Picture& picture = *pattern->GetPicture();
  const double width = double(picture.GetWidth()), height = double(picture.GetHeight());
  const double zoom = 2 * std::min(double(size.Width()) / width, double(size.Height()) / height);
  CZR_DrawContext context;
  if (!context.CreateSurface(long(std::ceil(width * zoom)), long(std::ceil(height * zoom)), SurfaceKind::Argb))
    return {};
  picture.Paint(context, CZR_Matrix::Scaling(zoom, zoom));
  return context.CreateImage();
}

// Finds the objects whose lines have the colour of their fill: both change together. Otherwise a shape that is drawn in
// one colour and then filled with another would keep a thin line of the old one, and be cut apart along it. For a laser
// there are none: a line's colour chooses its tool.
std::vector<CZR_VyrnObject*> FindLinesLikeTheirFill(std::span<CZR_VyrnObject* const> selected) {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  std::vector<CZR_VyrnObject*> found;
  if (cutter && cutter->GetBrand().IsLaser()) return found;
  for (CZR_VyrnObject* const object : selected) {
    object->Walk([&found](CZR_VyrnObject& each) {
      if (!each.IsGroup() && each.GetOwn(Attributes::FillType) == FillType::Color &&
          each.GetOwn(Attributes::StrokeType) == StrokeType::Color &&
          each.GetOwn(Attributes::StrokeColor) == each.GetOwn(Attributes::FillColor))
        found.push_back(&each);
    });
  }
  return found;
}

// Gives the new pattern to all objects with the old one, on all pages. An edit must be open.
void ReplaceDashes(CZR_VyrnDocument& document, const CZR_VyrnStrokePattern& old, const DashPtr& made) {
  std::vector<CZR_VyrnObject*> drawn;
  for (const auto& page : document.GetPages()) {
    page->GetRoot().Walk([&](CZR_VyrnObject& object) {
      const DashPtr& dashes = object.GetOwn(Attributes::DashPattern);
      if (dashes && *dashes == old) drawn.push_back(&object);
    });
  }
  for (CZR_VyrnObject* const object : drawn) object->Set(Attributes::DashPattern, made->IsSolid() ? nullptr : made);
}

}  // namespace

void CZR_VyrnPropertiesSectionUI4Appearance::InitControls() {
  AttachControls({{"mFil"_code, &m_fillType},
                  {"bFco"_code, &m_fill},
                  {"mSil"_code, &m_strokeType},
                  {"bSco"_code, &m_stroke},
                  {"mLns"_code, &m_lineStyles},
                  {"bLns"_code, &m_editLineStyle}});
  static_assert(std::size(kAmounts) == std::tuple_size_v<decltype(m_amounts)>);
  static_assert(std::size(kShapes) == std::tuple_size_v<decltype(m_shapes)>);
  for (std::size_t i = 0; i < m_amounts.size(); ++i) {
    AttachControls({{kAmounts[i].box, &m_amounts[i].box}});
    if (kAmounts[i].slider) AttachControls({{kAmounts[i].slider, &m_amounts[i].slider}});
  }
  for (std::size_t i = 0; i < m_shapes.size(); ++i) AttachControls({{kShapes[i].button, &m_shapes[i]}});
}

void CZR_VyrnPropertiesSectionUI4Appearance::SetupControls() {
  for (std::size_t i = 0; i < m_amounts.size(); ++i) {
    m_amounts[i].box.SetUnit(kAmounts[i].slider ? MeasureUnit::Percent : MeasureUnit::None);
    m_amounts[i].box.AddSpinArrows(kAmounts[i].min, kAmounts[i].max, 1);
    m_amounts[i].slider.SetRange(0, 100);
  }
}

Look CZR_VyrnPropertiesSectionUI4Appearance::ReadLook() const {
  const CZR_VyrnSelection* const selection = GetSelection();
  return selection ? Look(selection->GetObjects()) : Look(ZR_GetNewLooks(m_workspace));
}

void CZR_VyrnPropertiesSectionUI4Appearance::UpdateControlsFromData() {
  const Look look = ReadLook();
  ShowFill(look);
  ShowStroke(look);
  for (std::size_t i = 0; i < m_amounts.size(); ++i) {
    const AmountRow& row = kAmounts[i];
    const Common<double> all = look.Get(row.attribute);
    if (IsWidth(row)) SetUpWidth(m_amounts[i].box);
    const int decimals = std::min(row.decimals, GetUnit() == Unit::Millimetre ? 2 : 3);
    m_amounts[i].box.ShowValue(UnlessMixed(all), decimals, GetFactor(row, GetUnit()));
    if (!m_amounts[i].slider.IsHeld()) m_amounts[i].slider.SetPos(std::lround(all.value * 100));
    if (row.attribute.id == AttributeId::StrokeMiter)
      m_amounts[i].box.Enable(UnlessMixed(look.Get(Attributes::StrokeJoin)) == StrokeJoin::Miter);
  }
  const auto isCommon = [&look](auto value) { return UnlessMixed(look.Get(AttributeOf(value))) == value; };
  for (std::size_t i = 0; i < m_shapes.size(); ++i) m_shapes[i].SetPressed(std::visit(isCommon, kShapes[i].value));

  const Common<DashPtr> dashes = look.Get(Attributes::DashPattern);
  CZR_VyrnStrokeManager& manager = ZR_GetStrokeManager();
  // Undo, or another document, may bring back a line style that was replaced: it is listed again.
  if (dashes.value) manager.Share(*dashes.value);
  FillLineStyleList();
  const auto place = dashes.value ? manager.IndexOf(manager.FindEqual(*dashes.value)) : 0;
  m_lineStyles.SetCurSel(place && !IsMixed(dashes) ? int(*place) : -1);
  m_lineStyles.Enable(GetSelection());  // unlike the other values, new objects never take over a line style
}

void CZR_VyrnPropertiesSectionUI4Appearance::SetUpWidth(NumberBox& box) const {
  constexpr double kWidest = 1;  // inches, by the arrows
  const double step = GetUnit() == Unit::Millimetre ? 0.1 : GetUnit() == Unit::Centimetre ? 0.01 : 0.005;
  box.SetUnit(GetUnit());
  box.SetRange(step, kWidest * ZR_GetUnitInfo(GetUnit()).perInch, step);
}

void CZR_VyrnPropertiesSectionUI4Appearance::ShowFill(const Look& look) {
  const std::optional<FillType> type = UnlessMixed(look.Get(Attributes::FillType));
  const Common<CZR_Color> color = look.Get(Attributes::FillColor);
  const Common<GradientPtr> gradient = look.Get(Attributes::Gradient);
  m_fillType.SetItems({CZR_String(Text::kNone), CZR_String(IsMixed(color) ? Text::kMixedColors : Text::kColor),
                       CZR_String(Text::kPattern), CZR_String(Text::kGradient)});
  m_fillType.SetCurSel(type ? int(*type) : -1);
  m_fill.Show(type.has_value());
  m_fill.Enable(type == FillType::Pattern    ? m_workspace.IsEnabled(kChoosePattern)
                : type == FillType::Gradient ? m_workspace.IsEnabled(kEditGradient)
                                             : true);
  if (type == FillType::None) return m_fill.SetNone();
  if (type == FillType::Gradient)
    return m_fill.SetGradient(gradient.value ? *gradient.value : CZR_VyrnGradient(), IsMixed(gradient));
  const Common<EffectPtr> pattern = look.Get(Attributes::PatternFill);
  const CZR_Image image =
      type == FillType::Pattern ? MakePatternImage(pattern.value, m_fill.GetClientRect()) : CZR_Image();
  if (image.IsEmpty())
    m_fill.SetColor(color.value, IsMixed(color));
  else
    m_fill.SetPatternImage(image, IsMixed(pattern));
}

void CZR_VyrnPropertiesSectionUI4Appearance::ShowStroke(const Look& look) {
  const std::optional<StrokeType> type = UnlessMixed(look.Get(Attributes::StrokeType));
  const Common<CZR_Color> color = look.Get(Attributes::StrokeColor);  // of a line with a pen, the pen's colour
  m_strokeType.SetItems({CZR_String(Text::kNone), CZR_String(IsMixed(color) ? Text::kMixedColors : Text::kColor),
                         CZR_String(Text::kPen)});
  m_strokeType.SetCurSel(type ? int(*type) : -1);
  m_stroke.Show(type.has_value());
  m_stroke.Enable(type != StrokeType::Pen || m_workspace.IsEnabled(kChoosePen));
  if (type == StrokeType::None) return m_stroke.SetNone();
  m_stroke.SetColor(color.value,
                    IsMixed(color) || (type == StrokeType::Pen && IsMixed(look.Get(Attributes::StrokePen))));
}

// The list is filled again when an opened file has brought new line styles.
void CZR_VyrnPropertiesSectionUI4Appearance::FillLineStyleList() {
  constexpr CZR_Rect kSample{0, 0, 100, 16};
  const std::span<const DashPtr> patterns = ZR_GetStrokeManager().GetPatterns();
  if (std::ranges::equal(patterns, m_listed)) return;
  m_listed.assign(patterns.begin(), patterns.end());
  m_lineStyles.SetItems(std::vector<CZR_String>(m_listed.size(), " "));
  m_lineStyles.SetItemPainter(kSample.right, kSample.bottom,
                              [kSample, listed = m_listed](CZR_DrawContext& context, int item) {
                                context.SetColor(ZR_GetTheme().text);
                                ZR_DrawStrokePattern(context, *listed[std::size_t(item)], kSample);
                              });
}

// Gives the value to the selection, and to the looks of new objects.
template <class T>
void CZR_VyrnPropertiesSectionUI4Appearance::Apply(TextId name, const Attribute<T>& attribute,
                                                   const std::type_identity_t<T>& value) {
  const std::vector<CZR_VyrnObject*> looks = ZR_GetNewLooks(m_workspace);
  if constexpr (std::is_same_v<T, CZR_Color>) {
    if (attribute.id == AttributeId::FillColor) {
      for (CZR_VyrnObject* const look : FindLinesLikeTheirFill(looks)) look->SetStrokeColor(value);
    }
  }
  for (CZR_VyrnObject* const look : looks) {
    look->Set(attribute, value);
    if (attribute.id == AttributeId::FillColor) look->SetFillType(FillType::Color);
    if (attribute.id == AttributeId::StrokeColor) look->SetStrokeType(StrokeType::Color);
  }
  SetOnSelection(name, attribute, value);
}

void CZR_VyrnPropertiesSectionUI4Appearance::OnSlider(std::size_t amount) {
  const AmountRow& row = kAmounts[amount];
  const CZR_ControlSlider& slider = m_amounts[amount].slider;
  if (slider.IsHeld() && !m_drag && GetSelection()) {
    m_workspace.GetMatView().FinishToolActions(kSideBarEdit);
    m_drag.emplace(*m_workspace.GetDocument(), CZR_String(row.undo));
  }
  Apply(row.undo, row.attribute, double(slider.GetPos()) / 100);
  if (slider.IsHeld())
    m_workspace.GetMatView().Refresh();
  else
    FinishDrag();
}

void CZR_VyrnPropertiesSectionUI4Appearance::FinishDrag() {
  if (m_drag) m_drag->Commit();
  m_drag.reset();
}

void CZR_VyrnPropertiesSectionUI4Appearance::OnEditEnd(CZR_Control& control) {
  for (std::size_t i = 0; i < m_amounts.size(); ++i) {
    const AmountRow& row = kAmounts[i];
    if (row.box != control.GetCode()) continue;
    const double factor = GetFactor(row, GetUnit());
    const std::optional<double> typed =
        m_amounts[i].box.GetTyped(row.slider ? 0 : kSmallestAmount * factor, kLargestAmount * factor);
    if (typed) Apply(row.undo, row.attribute, row.slider ? std::min(std::round(*typed) / 100, 1.0) : *typed / factor);
  }
  Refresh();
}

// Pattern: without one that all objects share, the user chooses one first, in a dialog that does the rest. Gradient:
// objects that have none get a plain one, across the whole selection.
void CZR_VyrnPropertiesSectionUI4Appearance::OnFillTypeChanged() {
  const auto type = FillType(m_fillType.GetCurSel());
  const Look shown = ReadLook();
  const Common<EffectPtr> pattern = shown.Get(Attributes::PatternFill);
  if (type == FillType::Pattern && (!pattern.value || IsMixed(pattern))) {
    m_workspace.OnCommand(kChoosePattern);
    return;
  }
  const auto plain = std::make_shared<const CZR_VyrnGradient>();
  const GradientPtr gradient = shown.Get(Attributes::Gradient).value;
  for (CZR_VyrnObject* const look : ZR_GetNewLooks(m_workspace)) {
    look->SetFillType(type);
    if (type == FillType::Color) look->SetFillColor(shown.Get(Attributes::FillColor).value);
    if (type == FillType::Pattern) look->SetPatternFill(pattern.value);
    if (type == FillType::Gradient) look->SetGradient(gradient ? gradient : plain);
  }
  EditSelection(Text::kFill, [type, &plain](CZR_VyrnSelection& selection) {
    selection.SetFillType(type);
    if (type != FillType::Gradient) return;
    const CZR_DoubleRect block = selection.GetBounds();
    for (CZR_VyrnObject* const selected : selection.GetObjects()) {
      selected->Walk([&](CZR_VyrnObject& object) {
        if (!object.IsGroup() && !object.GetOwn(Attributes::Gradient)) ZR_FitGradient(object, plain, &block);
      });
    }
  });
}

void CZR_VyrnPropertiesSectionUI4Appearance::OnSwatch(const Swatch& swatch) {
  const bool isFill = &swatch == &m_fill;
  const auto fill = FillType(m_fillType.GetCurSel());
  const auto stroke = StrokeType(m_strokeType.GetCurSel());
  if (isFill ? fill == FillType::None : stroke == StrokeType::None) return;
  if (isFill ? fill != FillType::Color : stroke != StrokeType::Color) {
    m_workspace.OnCommand(!isFill ? kChoosePen : fill == FillType::Pattern ? kChoosePattern : kEditGradient);
    return;
  }
  PickColor(swatch, isFill ? Text::kFillColor : Text::kStrokeColor,
            isFill ? Attributes::FillColor : Attributes::StrokeColor);
}

// While the user tries colours in the picker, the selection shows them. OK makes one step of undo, Cancel none.
void CZR_VyrnPropertiesSectionUI4Appearance::PickColor(const Swatch& swatch, TextId name,
                                                       const Attribute<CZR_Color>& attribute) {
  std::optional<EditScope> edit;
  std::vector<CZR_VyrnObject*> lines;
  const auto show = [&](const CZR_Color& color) {
    if (!GetSelection()) return;
    m_workspace.GetMatView().FinishToolActions(kSideBarEdit);
    if (!edit) {
      edit.emplace(*m_workspace.GetDocument(), CZR_String(name));
      if (attribute.id == AttributeId::FillColor) lines = FindLinesLikeTheirFill(GetSelection()->GetObjects());
    }
    SetOnSelection(name, attribute, color);
    for (CZR_VyrnObject* const line : lines) line->Set(Attributes::StrokeColor, color);
    Refresh();
    m_workspace.GetMatView().Refresh();
  };
  const std::optional<CZR_Color> color =
      ZR_PickColor(swatch.GetColor(),
                   {.beside = swatch.GetScreenRect(), .tried = show, .keepsMode = true, .isMixed = swatch.IsMixed()});
  if (!color) return;
  show(*color);
  // Only now do new objects get the colour, too.
  Apply(name, attribute, *color);
  if (edit) edit->Commit();
}

void CZR_VyrnPropertiesSectionUI4Appearance::SetLineStyle(const DashPtr& pattern) {
  SetOnSelection(Text::kLineStyle, Attributes::DashPattern, pattern->IsSolid() ? nullptr : pattern);
}

void CZR_VyrnPropertiesSectionUI4Appearance::EditLineStyle() {
  const DashPtr shown = ReadLook().Get(Attributes::DashPattern).value;
  const DashPtr made = CZR_VyrnEditLineStyleDialog::Run(shown ? *shown : CZR_VyrnStrokePattern(), GetUnit());
  if (!made || !m_workspace.GetDocument()) return;
  m_workspace.GetMatView().FinishToolActions(kSideBarEdit);
  EditScope edit(*m_workspace.GetDocument(), CZR_String(Text::kLineStyle));
  if (shown && !ZR_GetStrokeManager().FindEqual(*shown)) ReplaceDashes(*m_workspace.GetDocument(), *shown, made);
  SetLineStyle(made);
  edit.Commit();
}

bool CZR_VyrnPropertiesSectionUI4Appearance::OnCommand(Code command) {
  const auto* const amount = std::ranges::find(kAmounts, command, &AmountRow::slider);
  const auto* const shape = std::ranges::find(kShapes, command, &ShapeRow::button);
  if (amount != std::end(kAmounts))
    OnSlider(std::size_t(amount - kAmounts));
  else if (shape != std::end(kShapes))
    std::visit([this](auto value) { Apply(Text::kStroke, AttributeOf(value), value); }, shape->value);
  else if (command == m_fillType.GetCode())
    OnFillTypeChanged();
  else if (command == m_strokeType.GetCode())
    Apply(Text::kStroke, Attributes::StrokeType, StrokeType(m_strokeType.GetCurSel()));
  else if (command == m_fill.GetCode() || command == m_stroke.GetCode())
    OnSwatch(command == m_fill.GetCode() ? m_fill : m_stroke);
  else if (command == m_lineStyles.GetCode())
    SetLineStyle(m_listed[std::size_t(m_lineStyles.GetCurSel())]);
  else if (command == m_editLineStyle.GetCode())
    EditLineStyle();
  else
    return false;
  Refresh();
  return true;
}
