#include "cutting/dialogs/layout/VyrnWeedDialog.h"

#include "canvas/preview/KeptPreview.h"
#include "core/settings/RoundLengths.h"
#include "core/settings/groups/OutlineSettings.h"
#include "cutting/dialogs/Hints.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawPath.h"
#include "ui/FieldsDialog.h"
#include "ui/controls/HtmlView.h"

namespace {

constexpr Code kReset = "bRst"_code, kOffset = "eOff"_code;

using Line = CZR_VyrnWeedLine;

// The buttons stand in this order, once for each direction.
constexpr Line::Type kTypes[] = {Line::Normal, Line::Invert, Line::Detail, Line::Short};

constexpr double kSteps[] = {0.2, 1, 0.5};  // of the arrows, for inches, millimetres and centimetres
constexpr double kWidest = 1000;            // inches

constexpr auto kSetting = &OutlineSettings::weed_bo;

// Collects the design without the weeding lines that were laid around it before.
void AddDesign(const CZR_VyrnObject& object, std::vector<const CZR_VyrnObject*>& design) {
  bool hasWeeding = false;
  object.Walk([&hasWeeding](const CZR_VyrnObject& each) {
    hasWeeding = hasWeeding || ZR_IsWeeding(each);
    return !hasWeeding;
  });
  if (!hasWeeding) return design.push_back(&object);
  if (ZR_IsWeeding(object) || !object.IsVisible()) return;
  for (const auto& child : object.GetChildren()) AddDesign(*child, design);
}

class CZR_VyrnControlWeedPreview : public LinePreview {
 public:
  explicit CZR_VyrnControlWeedPreview(CZR_VyrnObjectWeedBox& box) : m_box(box) {}

  Line::Type type = Line::Normal;  // of the next line
  bool isHorizontal = true;

 private:
  Guide OnPress(Point inches) override {
    if (const std::optional<std::size_t> line = m_box.FindLine(inches, 6 / GetFit().zoom)) m_box.RemoveLine(*line);
    return isHorizontal ? Guide::Horizontal : Guide::Vertical;
  }

  void OnRelease(Point inches) override { m_box.AddLine(type, isHorizontal, inches); }

  void DrawLive(CZR_DrawContext& context) override {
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

  CZR_VyrnObjectWeedBox& m_box;
};

class CZR_VyrnWeedDialog : public FieldsDialog {
 public:
  CZR_VyrnWeedDialog(std::span<const CZR_VyrnObject* const> objects, Unit unit, CZR_VyrnObjectWeedBox& box)
      : FieldsDialog(unit),
        m_objects(objects),
        m_box(box),
        m_offset(std::clamp(ZR_GetLength(kSetting, unit), 0.0, kWidest)) {
    m_box.SetOffset({m_offset, m_offset});
  }

  bool Run() {
    if (DoModal("CZRNS_VyrnWeedingWindowController") != Answer::kOk) return false;
    ZR_KeepLength(kSetting, m_offset, GetUnit());
    return true;
  }

  bool OnCommand(Code command) override {
    if (command != kReset) return FieldsDialog::OnCommand(command);
    m_box.ClearLines();
    m_preview.Redraw();
    return true;
  }

 private:
  void InitControls() override {
    AttachControls({{"uPrv"_code, &m_preview}, {"uHlp"_code, &m_hints}});
    // Each type of line has a button for level lines, and then each one for upright lines.
    AddButtons({"bWnh"_code, "bWih"_code, "bWdh"_code, "bWsh"_code, "bWnv"_code, "bWiv"_code, "bWdv"_code, "bWsv"_code},
               {[this] { return m_mode; },
                [this](int mode) {
                  m_mode = mode;
                  m_preview.type = kTypes[std::size_t(mode) % std::size(kTypes)];
                  m_preview.isHorizontal = mode < std::ssize(kTypes);
                }});
    AddLength(kOffset, m_offset,
              {.min = 0, .max = 100, .step = kSteps[std::size_t(GetUnit())], .least = 0, .most = kWidest});
    AddCheck("cBor"_code, m_hasBorder);
    ZR_ShowHintPage(m_hints, "Weeding", "weeding");
    std::vector<const CZR_VyrnObject*> design;
    for (const CZR_VyrnObject* const object : m_objects) AddDesign(*object, design);
    m_preview.SetObjects(design, PreviewLook::kWithEffects | DrawFlags::OutlineAll | DrawFlags::Hairline);
    m_preview.SetArea(m_box.GetBox());
  }

  void OnValueChanged(Code code) override {
    m_box.SetBorder(m_hasBorder);
    if (code == kOffset && m_box.SetOffset({m_offset, m_offset})) m_preview.SetArea(m_box.GetBox());
    m_preview.Redraw();
  }

  const std::span<const CZR_VyrnObject* const> m_objects;
  CZR_VyrnObjectWeedBox& m_box;
  CZR_VyrnControlWeedPreview m_preview{m_box};
  HtmlView m_hints;
  double m_offset;  // inches
  bool m_hasBorder = true;
  int m_mode = 0;
};

}  // namespace

bool ZR_LayWeedingLines(std::span<const CZR_VyrnObject* const> objects, Unit unit, CZR_VyrnObjectWeedBox& box) {
  return CZR_VyrnWeedDialog(objects, unit, box).Run();
}
