#include "cutting/dialogs/setup/VyrnCutterSettingsDialog.h"

#include <cmath>

#include "core/MessageBox.h"
#include "core/text/SharedTexts.h"
#include "cutting/devices/Devices.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "cutting/dialogs/setup/Firmware.h"
#include "document/VyrnDocument.h"
#include "ui/RefuseValue.h"

namespace Text {
constexpr TextId kHigh{1015}, kLow{1017};
constexpr TextId kBadResolutionX{3116}, kBadResolutionY{3117}, kBadOriginX{3125}, kBadOriginY{3126};
constexpr TextId kCannotSaveSettings{20520};
constexpr TextId kMeasuresX{20523}, kMeasuresY{20524}, kStepsX{20525}, kStepsY{20526};
}  // namespace Text

namespace {

using Dialog = CZR_VyrnCutterSettingsDialog;
using Group = DialogGroups;

constexpr long kLeastSteps = 10, kMostSteps = 3000;  // an inch
constexpr long kHpglSteps = 1016;
constexpr long kFarthestOrigin = 40;  // millimetres
constexpr int kInSteps = 2;           // of the resolution's units
constexpr double kLongest = 1000;     // of what has no limit of its own

constexpr Group kCalibration = Group::Resolution | Group::StepSize;
constexpr Group kConnection = Group::Baud | Group::Language | Group::Firmware;
constexpr Group kTools =
    Group::BladeWidth | Group::Overcut | Group::OriginOffset | Group::SecondTool | Group::ToolSurface;
constexpr Group kMotion = Group::CurveResolution | Group::ScorePressure | Group::SimpleSpeed;

// With their labels and frames; what is said of sliders is shown where it is added.
constexpr struct {
  Group groups;
  std::array<Code, 4> codes;
} kShown[] = {
    {kCalibration, {"gCal"_code}},
    {Group::Resolution, {"sUni"_code, "mUni"_code}},
    {Group::StepSize, {"sStp"_code, "mStp"_code}},
    {kConnection, {"gCon"_code}},
    {Group::Baud, {"sBrt"_code, "mBrt"_code}},
    {Group::Language, {"sLng"_code, "mLng"_code}},
    {Group::Firmware, {"bFrw"_code}},
    {kTools, {"gTol"_code}},
    {Group::BladeWidth, {"sBlW"_code, "eBlW"_code}},
    {Group::Overcut, {"sOvr"_code, "eOvr"_code}},
    {Group::OriginOffset, {"sBlX"_code, "eBlX"_code, "sBlY"_code, "eBlY"_code}},
    {Group::SecondTool, {"sTox"_code, "eTox"_code, "sToy"_code, "eToy"_code}},
    {Group::ToolSurface, {"sSfh"_code, "eSfh"_code}},
    {Group::Jog, {"sJog"_code}},
    {kMotion, {"gMot"_code}},
    {Group::CurveResolution, {"sCrv"_code, "mCrv"_code}},
    {Group::ScorePressure, {"tScr"_code, "lScr"_code}},
    {Group::SimpleSpeed, {"cSPs"_code}},
};

template <class T>
FieldValue Whole(T& value) {
  return {[&value] { return double(value); }, [&value](double next) { return value = T(std::lround(next)), true; }};
}

}  // namespace

Dialog::CZR_VyrnCutterSettingsDialog(CZR_VyrnCutter& cutter, const CZR_VyrnDocument* document, Unit unit)
    : FieldsDialog(unit),
      m_cutter(cutter),
      m_document(document),
      m_edit(cutter.GetSettings()),
      m_resolutionUnit(unit == Unit::Inch ? 0 : 1) {
  TakeTypedValues();
}

Code Dialog::Run() {
  const Code end = DoModal("CZRNS_VyrnCutterSettingsWindowController");
  if (end != "ok  "_code) return end;
  const CZR_VyrnCutterSettingsToolData before = std::exchange(m_cutter.GetSettings(), m_edit).GetTool(0, ToolKind::Cut);
  const CZR_VyrnCutterSettingsToolData& tool = m_edit.GetTool(0, ToolKind::Cut);
  if (tool.bladeOffset != before.bladeOffset || tool.overcut != before.overcut) KeepBlade(tool);
  if (const WriteResult result = m_cutter.SavePrefs(); !result)
    ZR_TellNotKept(Text::kCannotSaveSettings, m_cutter.GetPrefsFile(), result);
  return end;
}

// A blade whose values were changed is no longer the one that its preset names.
void Dialog::KeepBlade(const CZR_VyrnCutterSettingsToolData& tool) {
  m_cutter.ChangeForGood([&tool](CZR_VyrnCutterSettings& settings) {
    CZR_VyrnBladePreset& custom = settings.GetBladePresets().GetCustom(ToolKind::Cut);
    tool.StoreIntoBladePreset(custom);
    settings.GetTool(0, ToolKind::Cut).SetBladePreset(custom);
  });
}

void Dialog::TakeTypedValues() {
  const Steps steps = m_edit.GetStepsPerInch(IsMatVertical());
  m_stepsPerInch = {double(steps.x), double(steps.y)};
  TakeTestLine();
  m_originOffset = {m_edit.FromDeviceX(Unit::Millimetre, double(m_edit.originOffset.x)),
                    m_edit.FromDeviceY(Unit::Millimetre, double(m_edit.originOffset.y))};
}

// The mat on which the line was cut that is measured now.
bool Dialog::IsMatVertical() const {
  return !m_document || m_document->GetMat().GetOrientation() == DocumentMat::Vertical;
}

// As long as it is to be, until the user has measured it.
void Dialog::TakeTestLine() {
  m_testLine = m_resolutionUnit == 1 ? 100 / 25.4 : 10;
  m_measured = {m_testLine, m_testLine};
}

void Dialog::ShowIf(std::initializer_list<Code> codes, const std::function<bool()>& isShown) {
  for (const Code code : codes) {
    if (code) ShowWhen(code, isShown);
  }
}

void Dialog::AddValueSlider(Code code, Code text, long& value, SliderRange range, const ValueScale& scale) {
  AddSlider(code, Whole(value), range.least, range.most);
  AttachControls({{text, &m_sliderTexts.emplace_back(scale, value).label}});
}

void Dialog::InitControls() {
  AddCalibration();
  AddConnection();
  AddTools();
  AddMotion();
  AddMarks();
  for (const auto& [groups, codes] : kShown) {
    ShowIf({codes[0], codes[1], codes[2], codes[3]}, [isShown = Has(groups)] { return isShown; });
  }
}

void Dialog::AddCalibration() {
  AddList(
      "mUni"_code, m_resolutionUnit,
      [] {
        return std::vector<CZR_String>{"inch", "mm", "HP-GL"};
      },
      [this] {
        if (m_measured == Point{m_testLine, m_testLine}) TakeTestLine();
      });
  AttachControls({{"sLin"_code, &m_testLineLabel},
                  {"eLin"_code, &m_testLineBox},
                  {"sRsx"_code, &m_resolutionXLabel},
                  {"eRsx"_code, &m_resolutionX},
                  {"sRsy"_code, &m_resolutionYLabel},
                  {"eRsy"_code, &m_resolutionY}});
  for (CZR_ControlEditBox* const box : {&m_testLineBox, &m_resolutionX, &m_resolutionY})
    box->SetFilter(EditFilter::UnsignedDecimal);
  std::vector<std::pair<long, CZR_String>> sizes;
  for (const StepSize& size : m_edit.GetTraits().stepSizes) sizes.emplace_back(size.steps, size.title);
  if (std::ranges::count(sizes, m_edit.nominalSteps, &std::pair<long, CZR_String>::first) == 0)
    sizes.emplace_back(m_edit.nominalSteps, ZR_FormatText("%d", m_edit.nominalSteps));  // that it was calibrated with
  AddChoice<long>(
      "mStp"_code, sizes, [this] { return m_edit.nominalSteps; }, [this](long steps) { SetStepSize(steps); });
  EnableWhen("mStp"_code, [this] { return m_edit.language != CommandLanguage::Hpgl; });
}

// Jogs and offsets are kept in steps: they are counted anew, so that their boxes show the same lengths.
void Dialog::SetStepSize(long steps) {
  const double factor = double(steps) / double(std::exchange(m_edit.nominalSteps, steps));
  m_stepsPerInch = m_stepsPerInch * factor;
  for (long* const length :
       {&m_edit.jogNormal, &m_edit.jogFast, &m_edit.secondToolOffset.x, &m_edit.secondToolOffset.y})
    *length = std::lround(double(*length) * factor);
}

void Dialog::AddConnection() {
  std::vector<std::pair<long, CZR_String>> rates;
  for (const long baud : {4800L, 9600L, 14400L, 19200L, 28800L, 38400L, 57600L, 115200L, m_edit.line.baud}) {
    rates.emplace_back(baud, ZR_FormatText("%d", baud));
  }
  std::ranges::sort(rates);
  rates.erase(std::unique(rates.begin(), rates.end()), rates.end());
  AddChoice<long>(
      "mBrt"_code, rates, [this] { return m_edit.line.baud; }, [this](long baud) { m_edit.line.baud = baud; });

  std::vector<std::pair<CommandLanguage, CZR_String>> languages;
  for (const auto& [language, dialect] : m_edit.GetTraits().languages) {
    languages.emplace_back(language, std::array{"Custom", "HPGL", "DMPL", "GP-GL"}[std::size_t(language)]);
  }
  AddChoice<CommandLanguage>(
      "mLng"_code, languages, [this] { return m_edit.language; },
      [this](CommandLanguage language) { SetLanguage(language); });
}

// HPGL has steps of its own, whatever is set on the cutter.
void Dialog::SetLanguage(CommandLanguage language) {
  const bool hadOwnSteps = m_edit.language == CommandLanguage::Hpgl, hasOwnSteps = language == CommandLanguage::Hpgl;
  m_edit.language = language;
  if (Has(Group::StepSize) && hadOwnSteps != hasOwnSteps)
    SetStepSize(hasOwnSteps ? kHpglSteps : m_edit.GetTraits().defaults.nominalSteps);
}

void Dialog::AddTools() {
  const auto length = [this]<class T>(T& steps, Unit unit) -> FieldValue {
    const auto perUnit = [this, unit] { return double(m_edit.nominalSteps) / ZR_GetUnitInfo(unit).perInch; };
    return {[&steps, perUnit] { return double(steps) / perUnit(); },
            [&steps, perUnit](double next) { return steps = T(std::lround(next * perUnit())), true; }};
  };
  constexpr FieldRange kBlade{.min = 0, .max = 10, .step = 0.05, .least = 0, .most = kLongest};
  constexpr FieldRange kOrigin{.min = -kFarthestOrigin, .max = kFarthestOrigin, .step = 0.1};
  constexpr FieldRange kToolOffset{
      .min = -10, .max = 10, .step = 0.01, .decimals = 4, .least = -kLongest, .most = kLongest};
  constexpr FieldRange kJog{.min = 0, .max = 10, .step = 0.01, .least = 0, .most = kLongest};
  CZR_VyrnCutterSettingsToolData& tool = m_edit.GetTool(0, ToolKind::Cut);
  AddMeasure("eBlW"_code, length(tool.bladeOffset, Unit::Millimetre), Unit::Millimetre, kBlade);
  AddMeasure("eOvr"_code, length(tool.overcut, Unit::Millimetre), Unit::Millimetre, kBlade);
  AddMeasure("eBlX"_code, m_originOffset.x, Unit::Millimetre, kOrigin);
  AddMeasure("eBlY"_code, m_originOffset.y, Unit::Millimetre, kOrigin);
  AddLength("eTox"_code, length(m_edit.secondToolOffset.x, Unit::Inch), kToolOffset);
  AddLength("eToy"_code, length(m_edit.secondToolOffset.y, Unit::Inch), kToolOffset);
  AddLength("eJg1"_code, length(m_edit.jogNormal, Unit::Inch), kJog);
  AddLength("eJg2"_code, length(m_edit.jogFast, Unit::Inch), kJog);

  constexpr FieldRange kSurface{.min = 1, .max = 670, .decimals = 0};
  const FieldValue height = Whole(m_edit.toolSurfaceHeight);
  const auto setHeight = [=](double next) { return height.set(std::clamp(next, kSurface.min, kSurface.max)); };
  AddNumber("eSfh"_code, {height.get, setHeight}, kSurface);
}

void Dialog::AddMotion() {
  const CutterModel& model = m_cutter.GetModel();
  AddList("mCrv"_code, m_edit.curveResolution, {Text::kLow, Text::kNormal, Text::kHigh});
  AddValueSlider("lScr"_code, "sScr"_code, m_edit.scorePressure, model.pressures, model.traits->pressure);
  m_sliderTexts.back().label.Show(Has(Group::ScorePressure));
  AddCheck("cSPs"_code, m_edit.useSimpleSpeed);
}

// A line that came out too short wants more steps.
Point Dialog::GetCalibratedSteps() const {
  const auto correct = [this](double steps, double measured) {
    return measured > 0 ? steps * m_testLine / measured : 0;
  };
  return {correct(m_stepsPerInch.x, m_measured.x), correct(m_stepsPerInch.y, m_measured.y)};
}

void Dialog::ShowCalibration() {
  const bool isShown = Has(Group::Resolution), isInSteps = m_resolutionUnit == kInSteps;
  m_testLineLabel.Show(isShown && !isInSteps);
  m_testLineBox.Show(isShown && !isInSteps);
  for (CZR_Control* const each : {&m_resolutionXLabel, &m_resolutionYLabel}) each->Show(isShown);
  for (CZR_Control* const each : {&m_resolutionX, &m_resolutionY}) each->Show(isShown);
  m_resolutionXLabel.SetText(CZR_String(isInSteps ? Text::kStepsX : Text::kMeasuresX));
  m_resolutionYLabel.SetText(CZR_String(isInSteps ? Text::kStepsY : Text::kMeasuresY));
  const double perInch = isInSteps ? 1 : ZR_GetUnitInfo(Unit(m_resolutionUnit)).perInch;
  const Point shown = isInSteps ? GetCalibratedSteps() : m_measured * perInch;
  m_testLineBox.SetDouble(m_testLine * perInch, 3);
  m_resolutionX.SetDouble(shown.x, isInSteps ? 0 : 3);
  m_resolutionY.SetDouble(shown.y, isInSteps ? 0 : 3);
}

void Dialog::TakeCalibration(const CZR_Control& box, double typed) {
  if (m_resolutionUnit == kInSteps) {
    const bool isX = &box == &m_resolutionX;
    (isX ? m_measured.x : m_measured.y) =
        typed > 0 ? m_testLine * (isX ? m_stepsPerInch.x : m_stepsPerInch.y) / typed : 0;
    return;
  }
  const double inches = typed / ZR_GetUnitInfo(Unit(m_resolutionUnit)).perInch;
  if (&box != &m_testLineBox) return void((&box == &m_resolutionX ? m_measured.x : m_measured.y) = inches);
  const double before = std::exchange(m_testLine, inches);
  for (double* const measured : {&m_measured.x, &m_measured.y}) {
    if (*measured == before) *measured = inches;
  }
  ShowCalibration();
}

void Dialog::UpdateControlsFromData() {
  m_hasRefused = false;
  TakeMarkSwitches();
  FieldsDialog::UpdateControlsFromData();
  for (SliderText& text : m_sliderTexts) text.label.SetText(text.scale.Format(text.value));
  ShowCalibration();
}

void Dialog::OnEditEnd(CZR_Control& control) {
  if (&control == &m_markName) return void(StoreMarkName());
  if (&control != &m_testLineBox && &control != &m_resolutionX && &control != &m_resolutionY)
    return FieldsDialog::OnEditEnd(control);
  if (const auto typed = static_cast<CZR_ControlEditBox&>(control).GetDouble()) TakeCalibration(control, *typed);
}

bool Dialog::UpdateDataFromControls() {
  if (std::exchange(m_hasRefused, false)) return false;
  const Point calibrated = GetCalibratedSteps();
  for (const auto& [box, steps, text] : {std::tuple(&m_resolutionX, calibrated.x, Text::kBadResolutionX),
                                         {&m_resolutionY, calibrated.y, Text::kBadResolutionY}}) {
    if (!Has(Group::Resolution) || (std::round(steps) >= kLeastSteps && std::round(steps) <= kMostSteps)) continue;
    ZR_RefuseValue(text);
    box->SetFocus();
    return false;
  }
  m_edit.stepsPerInch = ZR_RoundSteps(calibrated);
  if (m_edit.measuredOn != MeasuredOn::AnyMat || m_measured != Point{m_testLine, m_testLine})
    m_edit.measuredOn = IsMatVertical() ? MeasuredOn::VerticalMat : MeasuredOn::HorizontalMat;
  if (!FieldsDialog::UpdateDataFromControls() || !StoreMarkName()) return false;
  if (!Has(Group::OriginOffset)) return true;
  const bool isBadX = std::abs(m_originOffset.x) > kFarthestOrigin;
  if (isBadX || std::abs(m_originOffset.y) > kFarthestOrigin) {
    ZR_MessageBoxById(isBadX ? Text::kBadOriginX : Text::kBadOriginY, -kFarthestOrigin, kFarthestOrigin);
    const Point typed = m_originOffset;
    TakeTypedValues();
    isBadX ? m_originOffset.y = typed.y : m_originOffset.x = typed.x;
    return UpdateControlsFromData(), false;
  }
  m_edit.originOffset = ZR_RoundSteps(
      {m_edit.ToDeviceX(Unit::Millimetre, m_originOffset.x), m_edit.ToDeviceY(Unit::Millimetre, m_originOffset.y)});
  return true;
}

void Dialog::ResetToDefaults() {
  m_edit.ResetToDefaults();
  if (CZR_VyrnRegMarks* const marks = m_edit.GetRegMarks()) marks->Reset();
  m_resolutionUnit = 0;
  TakeTypedValues();
  if (Has(Group::StepSize) && m_edit.language == CommandLanguage::Hpgl) SetStepSize(kHpglSteps);
  UpdateControlsFromData();
}

bool Dialog::OnCommand(Code command) {
  if (command == "bDef"_code) return ResetToDefaults(), true;
  if (command != "bFrw"_code) return FieldsDialog::OnCommand(command);
  if (const auto device = ZR_CreateDevice(m_cutter)) CZR_VyrnHpglFirmwareUpdateDialog(*device, m_document).Run();
  return true;
}
