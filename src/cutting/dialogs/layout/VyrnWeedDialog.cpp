#include "cutting/dialogs/layout/VyrnWeedDialog.h"

#include "core/settings/RoundLengths.h"
#include "core/settings/groups/OutlineSettings.h"
#include "cutting/dialogs/Hints.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawPath.h"

namespace {

using Line = CZR_VyrnWeedLine;

constexpr struct {
  Code button;
  bool isHorizontal;
  Line::Type type;
} kModes[] = {{"bWnh"_code, true, Line::Normal},  {"bWih"_code, true, Line::Invert},
              {"bWdh"_code, true, Line::Detail},  {"bWsh"_code, true, Line::Short},
              {"bWnv"_code, false, Line::Normal}, {"bWiv"_code, false, Line::Invert},
              {"bWdv"_code, false, Line::Detail}, {"bWsv"_code, false, Line::Short}};

// For inches, millimetres and centimetres.
constexpr FieldRange kOffsets[] = {{.min = 0, .max = 100, .step = 0.2, .least = 0, .most = 1000},
                                   {.min = 0, .max = 1000 / 25.4, .step = 1, .least = 0, .most = 1000},
                                   {.min = 0, .max = 1000 / 2.54, .step = 0.5, .least = 0, .most = 1000}};

constexpr auto kSetting = &OutlineSettings::weed_bo;

Point GetOffset(Unit unit) {
  const double offset = std::clamp(ZR_GetLength(kSetting, unit), 0.0, kOffsets[0].most);
  return {offset, offset};
}

// The design without the weeding lines that were laid around it before.
void AddDesign(const CZR_VyrnObject& object, std::vector<const CZR_VyrnObject*>& design) {
  bool hasWeeding = false;
  object.Walk([&hasWeeding](const CZR_VyrnObject& each) { return !(hasWeeding = hasWeeding || ZR_IsWeeding(each)); });
  if (!hasWeeding) return design.push_back(&object);
  if (ZR_IsWeeding(object) || !object.IsVisible()) return;
  for (const auto& child : object.GetChildren()) AddDesign(*child, design);
}

}  // namespace

LinePreview::Guide CZR_VyrnControlWeedPreview::OnPress(Point inches) {
  if (const std::optional<std::size_t> line = m_box.FindLine(inches, 6 / GetFit().zoom)) m_box.RemoveLine(*line);
  return isHorizontal ? Guide::Horizontal : Guide::Vertical;
}

void CZR_VyrnControlWeedPreview::DrawLive(CZR_DrawContext& context) {
  if (const ObjectPtr shape = m_box.CreateWeedShape()) {
    GetFit().Draw(context, [&] {
      ZR_VisitDrawnPaths(*shape, [&](const CZR_VyrnPath& path) { ZR_AddPath(context, path); });
      context.SetLineWidth(2 / context.GetScale());
      context.SetColor(shape->GetStrokeColor().value);
      context.Stroke();
    });
  }
  LinePreview::DrawLive(context);
}

CZR_VyrnWeedDialog::CZR_VyrnWeedDialog(std::vector<const CZR_VyrnObject*> objects, Unit unit)
    : FieldsDialog(unit), m_objects(std::move(objects)) {
  m_box.Build(m_objects, GetOffset(unit));
}

bool CZR_VyrnWeedDialog::Run() {
  const double before = ZR_Settings<OutlineSettings>().*kSetting;
  const bool isDone = DoModal("CZRNS_VyrnWeedingWindowController") == "ok  "_code;
  if (!isDone) ZR_Settings<OutlineSettings>().*kSetting = before;
  return isDone;
}

void CZR_VyrnWeedDialog::InitControls() {
  AttachControls({{"uPrv"_code, &m_preview}, {"uHlp"_code, &m_hints}});
  static_assert(std::size(kModes) == std::tuple_size_v<decltype(m_modes)>);
  for (std::size_t i = 0; i < m_modes.size(); ++i) AttachControls({{kModes[i].button, &m_modes[i]}});
  const FieldValue offset(
      [this] { return ZR_GetLength(kSetting, GetUnit()); },
      [](double inches) { return ZR_Settings<OutlineSettings>().*kSetting = ZR_AsChosen(kSetting, inches), true; });
  AddLength("eOff"_code, offset, kOffsets[std::size_t(GetUnit())]);
  AddCheck("cBor"_code, m_hasBorder);
  SetMode(kModes[0].button);
  ZR_ShowHintPage(m_hints, "Weeding", "weeding");
  std::vector<const CZR_VyrnObject*> design;
  for (const CZR_VyrnObject* const object : m_objects) AddDesign(*object, design);
  m_preview.SetObjects(design, PreviewLook::kWithEffects | DrawFlags::OutlineAll | DrawFlags::Hairline);
  m_preview.SetArea(m_box.GetBox());
}

void CZR_VyrnWeedDialog::OnValueChanged(Code code) {
  m_box.SetBorder(m_hasBorder);
  if (code == "eOff"_code && m_box.SetOffset(GetOffset(GetUnit()))) m_preview.SetArea(m_box.GetBox());
  m_preview.Redraw();
}

void CZR_VyrnWeedDialog::SetMode(Code button) {
  for (std::size_t i = 0; i < m_modes.size(); ++i) {
    m_modes[i].SetPressed(kModes[i].button == button);
    if (kModes[i].button != button) continue;
    m_preview.isHorizontal = kModes[i].isHorizontal;
    m_preview.type = kModes[i].type;
  }
}

bool CZR_VyrnWeedDialog::OnCommand(Code command) {
  if (std::ranges::count(m_modes, command, &CZR_Control::GetCode)) return SetMode(command), true;
  if (command != "bRst"_code) return FieldsDialog::OnCommand(command);
  m_box.ClearLines();
  m_preview.Redraw();
  return true;
}
