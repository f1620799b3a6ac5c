// Hatches the selection with parallel lines.
#include "core/settings/RoundLengths.h"
#include "core/settings/groups/OutlineSettings.h"
#include "generators/VyrnLineFill.h"
#include "generators/dialogs/Dialogs.h"
#include "generators/dialogs/EffectDialog.h"
#include "generators/dialogs/Fields.h"

namespace Text {
constexpr TextId kLineFill{4096};
}

namespace {

// Starts from the stored settings but guards against values that make no sense: a spacing of 0 or
// less leaves the default of CZR_VyrnLineFill, and a negative number of passes becomes 0.
CZR_VyrnLineFill GetLastUsed(Unit unit) {
  const OutlineSettings& settings = ZR_Settings<OutlineSettings>();
  CZR_VyrnLineFill last;
  last.angle = settings.linefill_angle;
  if (settings.linefill_spacing > 0) last.spacing = ZR_GetLength(&OutlineSettings::linefill_spacing, unit);
  last.passes = std::max(settings.linefill_crosshatch, 0L);
  last.alternate = settings.linefill_alternate;
  last.keepOutline = settings.linefill_original;
  return last;
}

// The counterpart of GetLastUsed: a setting read there must be written here. The spacing goes
// through ZR_KeepLength and comes back through ZR_GetLength, both with the dialog's unit.
void Remember(const CZR_VyrnLineFill& fill, Unit unit) {
  OutlineSettings& settings = ZR_Settings<OutlineSettings>();
  settings.linefill_angle = fill.angle;
  ZR_KeepLength(&OutlineSettings::linefill_spacing, fill.spacing, unit);
  settings.linefill_crosshatch = fill.passes;
  settings.linefill_alternate = fill.alternate;
  settings.linefill_original = fill.keepOutline;
}

class CZR_VyrnLineFillDialog : public EffectDialog {
 public:
  explicit CZR_VyrnLineFillDialog(CZR_VyrnWorkspaceUI& workspace)
      : EffectDialog(workspace, CZR_String(Text::kLineFill)), m_fill(GetSelected(GetLastUsed(GetUnit()))) {
    // Set after the starting values are in, so the result is parallel lines whatever kind those
    // had.
    m_fill.kind = LineFillKind::Lines;
  }

 private:
  void InitControls() override {
    AddLength("eSpc"_code, m_fill.spacing, ZR_LengthRange(GetUnit(), Arrows{0.001, 99, 0.1}, 0.001));
    // The remainder keeps the sign: 725 becomes 5 and 360 becomes 0, but -90 stays -90. A lattice
    // angle is folded differently.
    AddNumber("eAng"_code, ZR_FittedField(m_fill.angle, [](double typed) { return std::fmod(typed, 360); }),
              {.min = 0, .max = 360, .step = 15, .decimals = 0, .most = kWidestAngle});
    // The arrows stop at 10, but up to 179 can be typed.
    AddNumber("eHat"_code, m_fill.passes, {.min = 0, .max = 10, .decimals = 0, .least = 0, .most = 179});
    AddCheck("cAlt"_code, m_fill.alternate);
    AddCheck("cKep"_code, m_fill.keepOutline);
    AddPreviewControls("cPrv"_code, "bPrv"_code);
  }
  bool UpdateDataFromControls() override {
    if (!EffectDialog::UpdateDataFromControls()) return false;
    // Reached only when the base class has succeeded, so values that were refused do not become
    // the last used ones.
    Remember(m_fill, GetUnit());
    return true;
  }
  // A copy, so the effect is independent of the dialog's m_fill.
  GeneratedEffectPtr MakeEffect() override { return std::make_shared<CZR_VyrnLineFill>(m_fill); }

  CZR_VyrnLineFill m_fill;
};

}  // namespace

void ZR_RunLineFillDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnLineFillDialog(workspace).DoModal("CZRNS_VyrnLineFillWindowController");
}
