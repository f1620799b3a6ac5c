#include "cutting/dialogs/layout/VyrnWeedDialog.h"

#include "core/settings/RoundLengths.h"
#include "core/settings/groups/OutlineSettings.h"
#include "cutting/dialogs/Hints.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawPath.h"

namespace {

using Line = CZR_VyrnWeedLine;

// The buttons stand in this order, once for each direction.
constexpr Line::Type kTypes[] = {Line::Normal, Line::Invert, Line::Detail, Line::Short};

constexpr double kSteps[] = {0.2, 1, 0.5};  // of the arrows, for inches, millimetres and centimetres
constexpr double kWidest = 1000;            // inches

constexpr auto kSetting = &OutlineSettings::weed_bo;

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
    : FieldsDialog(unit),
      m_objects(std::move(objects)),
      m_offset(std::clamp(ZR_GetLength(kSetting, unit), 0.0, kWidest)) {
  m_box.Build(m_objects, {m_offset, m_offset});
}

bool CZR_VyrnWeedDialog::Run() {
  if (DoModal("CZRNS_VyrnWeedingWindowController") != "ok  "_code) return false;
  ZR_KeepLength(kSetting, m_offset, GetUnit());
  return true;
}

void CZR_VyrnWeedDialog::InitControls() {
  AttachControls({{"uPrv"_code, &m_preview}, {"uHlp"_code, &m_hints}});
  AddButtons({"bWnh"_code, "bWih"_code, "bWdh"_code, "bWsh"_code, "bWnv"_code, "bWiv"_code, "bWdv"_code, "bWsv"_code},
             {[this] { return m_mode; },
              [this](int mode) {
                m_mode = mode;
                m_preview.type = kTypes[std::size_t(mode) % std::size(kTypes)];
                m_preview.isHorizontal = mode < std::ssize(kTypes);
              }});
  AddLength("eOff"_code, m_offset,
            {.min = 0, .max = 100, .step = kSteps[std::size_t(GetUnit())], .least = 0, .most = kWidest});
  AddCheck("cBor"_code, m_hasBorder);
  ZR_ShowHintPage(m_hints, "Weeding", "weeding");
  std::vector<const CZR_VyrnObject*> design;
  for (const CZR_VyrnObject* const object : m_objects) AddDesign(*object, design);
  m_preview.SetObjects(design, PreviewLook::kWithEffects | DrawFlags::OutlineAll | DrawFlags::Hairline);
  m_preview.SetArea(m_box.GetBox());
}

void CZR_VyrnWeedDialog::OnValueChanged(Code code) {
  m_box.SetBorder(m_hasBorder);
  if (code == "eOff"_code && m_box.SetOffset({m_offset, m_offset})) m_preview.SetArea(m_box.GetBox());
  m_preview.Redraw();
}

bool CZR_VyrnWeedDialog::OnCommand(Code command) {
  if (command != "bRst"_code) return FieldsDialog::OnCommand(command);
  m_box.ClearLines();
  m_preview.Redraw();
  return true;
}
