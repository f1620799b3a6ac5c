// Makes the selection symmetric about an axis that is typed or dragged.
#include "canvas/preview/VyrnControlObjectPreview.h"
#include "core/threads/Stopping.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "effects/dialogs/VyrnFxDialog.h"
#include "generators/GeneratedEffect.h"
#include "generators/Mirror.h"
#include "generators/dialogs/Dialogs.h"
#include "generators/dialogs/Fields.h"
#include "generators/dialogs/Sources.h"
#include "geometry/Lines.h"
#include "ui/controls/ControlButton.h"
#include "workspace/LargeWork.h"

namespace Text {
constexpr TextId kLeftToRight{23050}, kRightToLeft{23051}, kTopToBottom{23052}, kBottomToTop{23053};
constexpr TextId kMirror{23102};
}  // namespace Text

namespace {

using Params = CZR_VyrnSymmetricalMirrorParams;
using Preview = CZR_VyrnControlObjectPreviewScrollable;

// A dark mask lies over what is thrown away. Dragging moves its edge, and tells the dialog.
class CZR_VyrnControlSymmetricalMirrorObjectPreviewScrollable : public Preview {
 public:
  explicit CZR_VyrnControlSymmetricalMirrorObjectPreviewScrollable(Params& params) : m_params(params) {}

  void OnMouseDown(const MouseEvent& event) override {
    m_pressedAt = event.at;
    m_grab = ViewToDoc(event.at) - m_params.center;
    m_isDragging = false;
  }
  void OnMouseUp(const MouseEvent&) override { m_pressedAt.reset(); }
  void OnMouseMove(const MouseEvent& event) override {
    constexpr double kLeastDrag = 3, kLeastGone = 1 / 25.4;  // points; inches
    if (!m_pressedAt || (!m_isDragging && ZR_IsNear(event.at, *m_pressedAt, kLeastDrag))) return;
    m_isDragging = true;
    // The axis stays within the objects, and so that a little of them is thrown away.
    const CZR_DoubleRect box = GetPainter().GetContentBounds();
    double Point::*const across = m_params.IsAxisVertical() ? &Point::x : &Point::y;
    const double first =
        Point{box.left, box.top}.*across / kUnitsPerInch + (m_params.KeepsFirstSide() ? 0 : kLeastGone);
    const double last =
        Point{box.right, box.bottom}.*across / kUnitsPerInch - (m_params.KeepsFirstSide() ? kLeastGone : 0);
    m_params.center.*across = std::max(first, std::min((ViewToDoc(event.at) - m_grab).*across, last));
    TellDialog();
  }

 private:
  void DrawOver(CZR_DrawContext& context) const override {
    CZR_DoubleRect mask = GetClientRect();
    const Point axis = DocToView(m_params.center);
    double* const edges[] = {&mask.left, &mask.right, &mask.top, &mask.bottom};  // by MirrorMode
    *edges[int(m_params.mode)] =
        m_params.IsAxisVertical() ? std::clamp(axis.x, 0.0, mask.right) : std::clamp(axis.y, 0.0, mask.bottom);
    context.FillRectBlend(mask, 0, 0.9);
  }

  Params& m_params;
  std::optional<Point> m_pressedAt;
  Point m_grab{};  // inches from the centre to the pointer
  bool m_isDragging = false;
};

constexpr struct {
  Code input, output;
  const char* icon;
  void (Preview::*zoom)();
} kZooms[] = {{"bZmi"_code, "oZmi"_code, "tool_zoom.svg", &Preview::ZoomIn},
              {"bZmo"_code, "oZmo"_code, "tool_zoomout.svg", &Preview::ZoomOut},
              {"bZms"_code, "oZms"_code, "zoomfit.svg", &Preview::ZoomToFit}};

class CZR_VyrnSymmetricalMirrorDialog : public CZR_VyrnFxDialog {
 public:
  explicit CZR_VyrnSymmetricalMirrorDialog(CZR_VyrnWorkspaceUI& workspace)
      : CZR_VyrnFxDialog(workspace, CZR_String(Text::kMirror)),
        m_sources(ZR_GetSources(GetPage())),
        m_params{.center = GetPage().GetSelection().GetCenter()} {}

 private:
  void InitControls() override {
    AttachControls({{"uSin"_code, &m_input}, {"uSon"_code, &m_output}});
    AddList("mMir"_code, m_params.mode,
            {Text::kLeftToRight, Text::kRightToLeft, Text::kTopToBottom, Text::kBottomToTop});
    const FieldRange range =
        ZR_LengthRange(GetUnit(), {{{0, 100, 0.01}, {0, 1000, 1}, {0, 1000, 0.1}}}, -kLongestSetting);
    AddLength("eCtx"_code, m_params.center.x, range);
    AddLength("eCty"_code, m_params.center.y, range);
    AddCheck("cCnt"_code, m_params.addCenterLine);
    AddPreviewControls("cPrv"_code, "bSpr"_code);
    for (CZR_ControlButton* button = m_zoomButtons; const auto& row : kZooms) {
      for (const Code code : {row.input, row.output}) {
        AttachControls({{code, button}});
        button++->SetImage(row.icon);
      }
    }
  }
  void SetupControls() override { m_input.SetObjects({m_sources.begin(), m_sources.end()}, PreviewLook::kWithEffects); }

  bool OnCommand(Code command) override {
    for (const auto& row : kZooms) {
      if (command == row.input || command == row.output) {
        ((command == row.input ? m_input : m_output).*row.zoom)();
        return true;
      }
    }
    if (command != m_input.GetCode()) return CZR_VyrnFxDialog::OnCommand(command);
    UpdateControlsFromData();
    m_input.Redraw();
    return true;
  }
  void OnValueChanged(Code code) override {
    m_input.Redraw();
    CZR_VyrnFxDialog::OnValueChanged(code);
  }

  void UpdatePreview() override {
    ObjectPtr all = ZR_NewContainer(ObjectKind::Folder);
    ZR_RunStoppable([&] {
      for (const CZR_VyrnObject* source : m_sources) {
        ZR_StopIfAsked();
        if (ObjectPtr mirrored = ZR_Mirrored(*source, m_params)) all->AddChild(std::move(mirrored));
      }
    });
    m_output.SetObjects({all.get()}, PreviewLook::kWithEffects);
    m_shown = std::move(all);
  }

  bool Prepare() override {
    m_input.SetObjects({});
    return true;
  }

  bool Apply() override {
    GetPage().GetSelection().Clear();
    Replacements changes;
    for (CZR_VyrnObject* source : m_sources) {
      ZR_StopIfAsked();
      changes.Replace(*source, ZR_Mirrored(*source, m_params));
    }
    GetPage().GetSelection().Add(changes.Apply());
    return true;
  }

  const ObjectList m_sources;
  Params m_params;
  ObjectPtr m_shown;
  CZR_VyrnControlSymmetricalMirrorObjectPreviewScrollable m_input{m_params};
  Preview m_output;
  CZR_ControlButton m_zoomButtons[2 * std::size(kZooms)];
};

}  // namespace

void ZR_RunMirrorDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnSymmetricalMirrorDialog(workspace).DoModal("CZRNS_VyrnSymmetricalMirrorWindowController");
}
