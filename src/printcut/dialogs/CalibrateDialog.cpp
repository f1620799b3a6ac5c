#include "printcut/dialogs/CalibrateDialog.h"

#include "core/MessageBox.h"
#include "cutting/dialogs/Hints.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlEditBox.h"
#include "ui/controls/HtmlView.h"

namespace Text {
constexpr TextId kOffsetOutOfRange{27014};
}

namespace {

constexpr Code kDefaults = "bDef"_code;
constexpr long kFarthest = 4000;  // steps

// A Silhouette finds the marks by itself: there the whole job is shifted.
class CZR_VyrnAutoMarkCalibrateEditDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnAutoMarkCalibrateEditDialog(CZR_VyrnCutterSettings& settings)
      : m_settings(settings),
        m_isSilhouette(settings.GetTraits().pad == PadKind::Silhouette),
        m_field(m_isSilhouette ? &CutterValues::originOffset : &CutterValues::laserOffset),
        m_steps(settings.*m_field) {}

  bool OnCommand(Code command) override {
    if (command == kDefaults) {
      m_steps = m_settings.GetTraits().defaults.*m_field;
    } else if (command == m_units.GetCode()) {
      m_steps = {Read(m_x, m_steps.x, &Steps::x), Read(m_y, m_steps.y, &Steps::y)};
      m_unit = ShownIn(m_units.GetCurSel());
    } else {
      return CZR_Dialog::OnCommand(command);
    }
    UpdateControlsFromData();
    return true;
  }

 private:
  enum ShownIn { Inches, Millimetres, DeviceSteps };

  void InitControls() override {
    AttachControls({{"eOfx"_code, &m_x}, {"eOfy"_code, &m_y}, {"mUni"_code, &m_units}, {"uHlp"_code, &m_hints}});
    m_units.SetItems({"inch", "mm", m_isSilhouette ? "GP-GL" : "HP-GL"});
    ZR_ShowHintPage(m_hints, m_isSilhouette ? "silhouette/CalibrateEdit" : "hpgl/CalibrateEdit", "intro");
  }

  double StepsPerUnit(long Steps::*axis) const {
    return m_unit == DeviceSteps ? 1 : double(m_settings.stepsPerInch.*axis) / (m_unit == Inches ? 1 : 25.4);
  }

  // What is no number leaves the value as it was.
  long Read(const CZR_ControlEditBox& box, long before, long Steps::*axis) const {
    const std::optional<double> shown = box.GetDouble();
    return shown ? std::lround(std::clamp(*shown * StepsPerUnit(axis), -1e9, 1e9)) : before;
  }

  void UpdateControlsFromData() override {
    constexpr int kDecimals[] = {4, 3, 0};
    m_x.SetDouble(double(m_steps.x) / StepsPerUnit(&Steps::x), kDecimals[m_unit]);
    m_y.SetDouble(double(m_steps.y) / StepsPerUnit(&Steps::y), kDecimals[m_unit]);
  }

  bool UpdateDataFromControls() override {
    for (const auto& [box, axis, name] : {std::tuple(&m_x, &Steps::x, "X"), {&m_y, &Steps::y, "Y"}}) {
      const long steps = Read(*box, m_steps.*axis, axis);
      if (std::abs(steps) > kFarthest) {
        const double limit = kFarthest / StepsPerUnit(axis);
        ZR_MessageBoxById(Text::kOffsetOutOfRange, name, -limit, limit);
        box->SetFocus();
        return false;
      }
      m_steps.*axis = steps;
    }
    m_settings.*m_field = m_steps;
    return true;
  }

  CZR_VyrnCutterSettings& m_settings;
  const bool m_isSilhouette;
  Steps CutterValues::*const m_field;
  Steps m_steps;
  ShownIn m_unit = Inches;

  CZR_ControlEditBox m_x, m_y;
  CZR_ControlDropList m_units;
  HtmlView m_hints;
};

}  // namespace

Code ZR_RunCalibrateEditDialog(CutSession& session) {
  const Code code = CZR_VyrnAutoMarkCalibrateEditDialog(session.cutter.GetSettings())
                        .DoModal("CZRNS_VyrnCalibrateEditWindowController");
  if (code == Answer::kOk) session.cutter.SavePrefs();  // if it fails, the end of the program tries again
  return code;
}
