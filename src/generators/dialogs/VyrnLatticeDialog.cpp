// Gives the selection a lattice; a sample shows its bars at their real size.
#include "core/settings/RoundLengths.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawPath.h"
#include "generators/VyrnLatticeSettings.h"
#include "generators/dialogs/Dialogs.h"
#include "generators/dialogs/EffectDialog.h"
#include "generators/dialogs/Fields.h"
#include "ui/Theme.h"

namespace Text {
constexpr TextId kBothBars{1370}, kHorizontalBars{1371}, kVerticalBars{1372};
}

namespace {

// m_listed is an index into this array, so the order must be that of the texts given to AddList.
constexpr LatticeBars kListedBars[] = {LatticeBars::Both, LatticeBars::Horizontal, LatticeBars::Vertical};

// Draws the lattice straight from the dialog's settings. It holds only a reference, so a Redraw is
// enough to show a change.
class CZR_VyrnControlLatticePreview : public CZR_Control, public ViewClient {
 public:
  explicit CZR_VyrnControlLatticePreview(const CZR_VyrnLatticeSettings& settings) : m_settings(settings) {}
  bool WantsFocus() const override { return false; }

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override {
    // Each is 0x00BBGGRR.
    constexpr unsigned kWhite = 0xFFFFFF, kDarkBlue = 0x880000, kDarkRed = 0x000088, kRed = 0x0000DD;
    // Inverse swaps light and dark: white bars on a dark ground instead of dark bars on white.
    context.FillRect(dirty, m_settings.m_bInverse ? kDarkBlue : kWhite);
    context.SetLineWidth(1);
    // The bars are built anew at each paint, to fill the control as large as it is now.
    for (const ObjectPtr& bars : m_settings.BuildBars(GetClientRect())) {
      // All paths of one object are gathered first, then filled and outlined together. The outline
      // comes second, or the fill would cover its inner half.
      for (const auto& path : bars->GetPathList().GetPaths()) ZR_AddPath(context, *path);
      context.SetColor(m_settings.m_bInverse ? kWhite : kDarkRed);
      context.Fill(true);
      context.SetColor(kRed);
      context.Stroke();
    }
    context.StrokeRect(ZR_Inset(GetClientRect(), 0.5), ZR_GetTheme().line);
  }

 private:
  const CZR_VyrnLatticeSettings& m_settings;
};

// The default lattice, with width and gap rounded for the unit so that the boxes start with handy
// numbers.
CZR_VyrnLatticeSettings GetUsual(Unit unit) {
  CZR_VyrnLatticeSettings lattice;
  for (double* const length : {&lattice.m_dWidth, &lattice.m_dGap}) *length = ZR_RoundIn(unit, *length);
  return lattice;
}

class CZR_VyrnLatticeDialog : public EffectDialog {
 public:
  // The list needs an index where the settings hold an enum value. Both % Both is 0, its place in
  // kListedBars; the other two keep their value, which must therefore equal their place, 1 and 2.
  // m_settings is declared before m_listed because it is read here.
  explicit CZR_VyrnLatticeDialog(CZR_VyrnWorkspaceUI& workspace)
      : EffectDialog(workspace, "Lattice"),
        m_settings(GetSelected(GetUsual(GetUnit()))),
        m_listed(int(m_settings.m_nLineTypes) % int(LatticeBars::Both)) {}  // Both comes first in kListedBars

 private:
  void InitControls() override {
    AttachControls({{"uPrv"_code, &m_preview}});
    AddList("mLin"_code, m_listed, {Text::kBothBars, Text::kHorizontalBars, Text::kVerticalBars},
            [this] { m_settings.m_nLineTypes = kListedBars[m_listed]; });
    AddSize("eSzw"_code, "lSzw"_code, m_settings.m_dWidth);
    AddSize("eGap"_code, "lGap"_code, m_settings.m_dGap);
    AddAngle("eAng"_code, "lAng"_code, m_settings.m_dAngle);
    AddAngle("eRot"_code, "lRot"_code, m_settings.m_dRotate);
    AddCheck("cInv"_code, m_settings.m_bInverse);
    AddPreviewControls("cPrv"_code, "bPrv"_code);
  }
  // Box and slider share one value. The slider counts steps of 0.1 from 1 to 20, so it covers 0.1
  // to 2, while the box reaches much further.
  void AddSize(Code box, Code slider, double& inches) {
    AddLength(box, inches, ZR_LengthRange(GetUnit(), {{{0, 100, 0.2}, {0, 1000, 1}, {0, 1000, 0.5}}}, 0.001));
    AddSlider(slider, ZR_StepsField(inches, 0.1), 1, 20);
  }
  void AddAngle(Code box, Code slider, double& degrees) {
    // Brings a typed angle into one turn from 0: for -90 the floor is -1, which gives 270, and for
    // 725 it is 2, which gives 5. The slider has no negative side, so a plain remainder would not
    // do.
    const FieldValue value =
        ZR_FittedField(degrees, [](double typed) { return typed - std::floor(typed / 360) * 360; });
    AddNumber(box, value,
              {.min = -360, .max = 360, .step = 5, .decimals = 0, .least = -kWidestAngle, .most = kWidestAngle});
    AddSlider(slider, value, 0, 359);
  }

  // The controls are refreshed first, so that a box and the slider for the same value agree,
  // whichever of them was moved. The sample follows, and then the base class does its part.
  void OnValueChanged(Code code) override {
    FieldsDialog::UpdateControlsFromData();
    m_preview.Redraw();
    EffectDialog::OnValueChanged(code);
  }
  // The effect gets a copy, so later changes in the dialog do not reach it.
  GeneratedEffectPtr MakeEffect() override { return std::make_shared<CZR_VyrnLatticeSettings>(m_settings); }

  CZR_VyrnLatticeSettings m_settings;
  int m_listed;
  CZR_VyrnControlLatticePreview m_preview{m_settings};
};

}  // namespace

void ZR_RunLatticeDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnLatticeDialog(workspace).DoModal("CZRNS_VyrnLatticeWindowController");
}
