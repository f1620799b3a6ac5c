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
constexpr TextId kBadOffset{3134}, kBadSize{3135}, kBadThickness{3136};
constexpr TextId kCannotSaveSettings{20520};
}  // namespace Text

namespace {

constexpr Code kDefaults = "bDef"_code, kFirmware = "bFrw"_code;

using Dialog = CZR_VyrnCutterSettingsDialog;
using Group = DialogGroups;

constexpr long kLeastSteps = 10, kMostSteps = 3000;  // an inch
constexpr FieldRange kTestLength{.min = 0, .max = 1000, .step = 0.1};
constexpr long kHpglSteps = 1016;
constexpr int kInSteps = 2;             // of the units in which a cutter is calibrated
constexpr double kFarthestOrigin = 40;  // millimetres
constexpr double kLongest = 1000;       // for values without a limit of their own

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
  if (end != Answer::kOk) return end;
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

// How the mat lay on which the test line was cut.
bool Dialog::IsMatVertical() const {
  return !m_document || m_document->GetMat().GetOrientation() == DocumentMat::Vertical;
}

// The test line counts as exact until the user has measured it.
void Dialog::TakeTestLine() {
  m_testLine = m_resolutionUnit == int(Unit::Millimetre) ? 100 / 25.4 : 10;
  m_measured = {m_testLine, m_testLine};
}

void Dialog::ShowFor(Group groups, std::initializer_list<Code> codes) {
  ShowWhen(codes, [isShown = Has(groups)] { return isShown; });
}

void Dialog::InitControls() {
  ShowFor(Group::Resolution | Group::StepSize, {"gCal"_code});
  AddCalibration();
  AddStepSizes();
  AddConnection();
  AddTools();
  AddMotion();
  AddMarks();
}

// The user cuts a line of a known length, measures it along both axes, and types what it measures. The steps follow.
void Dialog::AddCalibration() {
  AddList(
      "mUni"_code, m_resolutionUnit,
      [] {
        return std::vector<CZR_String>{"inch", "mm", "HP-GL"};
      },
      [this] {  // a line that nobody has measured gets a round length in the new unit
        if (m_measured == Point{m_testLine, m_testLine}) TakeTestLine();
      });
  const auto setLine = [this](double typed) {
    const double line = typed / GetUnitsPerInch();
    // An axis that the user has not measured yet counts as exact.
    const auto follow = [&](double measured) { return measured == m_testLine ? line : measured; };
    return Calibrate(line, {follow(m_measured.x), follow(m_measured.y)});
  };
  AddNumber("eLin"_code, {[this] { return m_testLine * GetUnitsPerInch(); }, setLine}, kTestLength);
  AddMeasuredAxis("eRsx"_code, "eSpx"_code, &Point::x);
  AddMeasuredAxis("eRsy"_code, "eSpy"_code, &Point::y);
  const bool isMeasured = Has(Group::Resolution);
  ShowWhen({"sLin"_code, "eLin"_code, "sRsx"_code, "eRsx"_code, "sRsy"_code, "eRsy"_code},
           [=, this] { return isMeasured && m_resolutionUnit != kInSteps; });
  ShowWhen({"sSpx"_code, "eSpx"_code, "sSpy"_code, "eSpy"_code},
           [=, this] { return isMeasured && m_resolutionUnit == kInSteps; });
  ShowFor(Group::Resolution, {"sUni"_code, "mUni"_code});
}

// Adds the two boxes of an axis, of which one is shown: how long the test line is, and the steps of an inch.
void Dialog::AddMeasuredAxis(Code length, Code steps, double Point::*axis) {
  const auto take = [this, axis](double inches) {
    Point measured = m_measured;
    measured.*axis = inches;
    return Calibrate(m_testLine, measured);
  };
  AddNumber(length,
            {[=, this] { return m_measured.*axis * GetUnitsPerInch(); },
             [=, this](double typed) { return take(typed / GetUnitsPerInch()); }},
            kTestLength);
  // Steps that the user types stand for the length that would give them.
  AddNumber(steps,
            {[=, this] { return GetCalibratedSteps().*axis; },
             [=, this](double typed) { return take(m_testLine * m_stepsPerInch.*axis / typed); }},
            {.min = kLeastSteps, .max = kMostSteps, .decimals = 0});
}

// Adds the list of step sizes, for cutters that can be set to several.
void Dialog::AddStepSizes() {
  std::vector<std::pair<long, CZR_String>> sizes;
  for (const StepSize& size : m_edit.GetTraits().stepSizes) sizes.emplace_back(size.steps, size.title);
  if (std::ranges::count(sizes, m_edit.nominalSteps, &std::pair<long, CZR_String>::first) == 0)
    // The cutter was calibrated to a size that is not in the list.
    sizes.emplace_back(m_edit.nominalSteps, ZR_FormatText("%d", m_edit.nominalSteps));
  AddChoice<long>(
      "mStp"_code, sizes, [this] { return m_edit.nominalSteps; }, [this](long steps) { SetStepSize(steps); });
  EnableWhen("mStp"_code, [this] { return m_edit.language != CommandLanguage::Hpgl; });
  ShowFor(Group::StepSize, {"sStp"_code, "mStp"_code});
}

// Jogs and offsets are stored in steps, and converted here, so that their boxes show the same lengths.
void Dialog::SetStepSize(long steps) {
  const double factor = double(steps) / double(std::exchange(m_edit.nominalSteps, steps));
  m_stepsPerInch = m_stepsPerInch * factor;
  for (long* const length :
       {&m_edit.jogNormal, &m_edit.jogFast, &m_edit.secondToolOffset.x, &m_edit.secondToolOffset.y})
    *length = std::lround(double(*length) * factor);
}

void Dialog::AddConnection() {
  // The usual speeds, and the present one, which may be another.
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
  ShowFor(Group::Baud | Group::Language | Group::Firmware, {"gCon"_code});
  ShowFor(Group::Baud, {"sBrt"_code, "mBrt"_code});
  ShowFor(Group::Language, {"sLng"_code, "mLng"_code});
  ShowFor(Group::Firmware, {kFirmware});
}

// HPGL has steps of its own, whatever is set on the cutter.
void Dialog::SetLanguage(CommandLanguage language) {
  const bool hadOwnSteps = m_edit.language == CommandLanguage::Hpgl, hasOwnSteps = language == CommandLanguage::Hpgl;
  m_edit.language = language;
  if (Has(Group::StepSize) && hadOwnSteps != hasOwnSteps)
    SetStepSize(hasOwnSteps ? kHpglSteps : m_edit.GetTraits().defaults.nominalSteps);
}

// The settings keep most of these lengths in steps.
void Dialog::AddTools() {
  const auto length = [this]<class T>(T& steps, Unit unit) -> FieldValue {
    const auto perUnit = [this, unit] { return double(m_edit.nominalSteps) / ZR_GetUnitInfo(unit).perInch; };
    return {[&steps, perUnit] { return double(steps) / perUnit(); },
            [&steps, perUnit](double next) {
              steps = T(std::lround(next * perUnit()));
              return true;
            }};
  };
  constexpr FieldRange kBlade{.min = 0, .max = 10, .step = 0.05, .least = 0, .most = kLongest};
  constexpr FieldRange kOrigin{
      .min = -kFarthestOrigin, .max = kFarthestOrigin, .step = 0.1, .least = -kFarthestOrigin, .most = kFarthestOrigin};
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
  AddNumber("eSfh"_code, m_edit.toolSurfaceHeight,
            {.min = 1, .max = CutterValues::kDeepest, .decimals = 0, .clamps = true});

  ShowFor(Group::BladeWidth | Group::Overcut | Group::OriginOffset | Group::SecondTool | Group::ToolSurface,
          {"gTol"_code});
  ShowFor(Group::BladeWidth, {"sBlW"_code, "eBlW"_code});
  ShowFor(Group::Overcut, {"sOvr"_code, "eOvr"_code});
  ShowFor(Group::OriginOffset, {"sBlX"_code, "eBlX"_code, "sBlY"_code, "eBlY"_code});
  ShowFor(Group::SecondTool, {"sTox"_code, "eTox"_code, "sToy"_code, "eToy"_code});
  ShowFor(Group::ToolSurface, {"sSfh"_code, "eSfh"_code});
  ShowFor(Group::Jog, {"sJog"_code});  // the frame around both jogs
}

void Dialog::AddMotion() {
  const SliderRange forces = m_cutter.GetModel().pressures;
  AddList("mCrv"_code, m_edit.curveResolution, {Text::kLow, Text::kNormal, Text::kHigh});
  AddSlider("lScr"_code, m_edit.scorePressure, forces.least, forces.most);
  AddText("sScr"_code, [this] { return m_edit.GetTraits().pressure.Format(m_edit.scorePressure); });
  AddCheck("cSPs"_code, m_edit.useSimpleSpeed);
  ShowFor(Group::CurveResolution | Group::ScorePressure | Group::SimpleSpeed, {"gMot"_code});
  ShowFor(Group::CurveResolution, {"sCrv"_code, "mCrv"_code});
  ShowFor(Group::ScorePressure, {"tScr"_code, "lScr"_code, "sScr"_code});
  ShowFor(Group::SimpleSpeed, {"cSPs"_code});
}

// A test line that came out too short needs more steps per inch.
Point Dialog::GetCalibratedSteps() const {
  return {m_stepsPerInch.x * m_testLine / m_measured.x, m_stepsPerInch.y * m_testLine / m_measured.y};
}

// Measures that would give steps beyond what cutters have are refused.
bool Dialog::Calibrate(double line, Point measured) {
  const auto isSound = [](double steps) { return std::round(steps) >= kLeastSteps && std::round(steps) <= kMostSteps; };
  if (!isSound(m_stepsPerInch.x * line / measured.x) || !isSound(m_stepsPerInch.y * line / measured.y)) return false;
  m_testLine = line;
  m_measured = measured;
  return true;
}

void Dialog::UpdateControlsFromData() {
  m_hasRefused = false;
  FieldsDialog::UpdateControlsFromData();
}

void Dialog::OnEditEnd(CZR_Control& control) {
  if (&control == &m_markName)
    StoreMarkName();
  else
    FieldsDialog::OnEditEnd(control);
}

// Other refused values stay in their boxes until OK tells of them.
void Dialog::OnValueRefused(Code code) {
  const MarkLayout& layout = m_edit.GetRegMarks() ? m_edit.GetRegMarks()->GetLayout() : MarkLayout();
  const double perInch = ZR_GetUnitInfo(GetUnit()).perInch;
  const struct {
    Code code;
    TextId text;
    MarkRange range;
    double factor;  // from the range's unit to the shown one; 1: the text itself says which unit it is
  } refusals[] = {{"eLin"_code, Text::kBadResolutionX, {}, 1},
                  {"eRsx"_code, Text::kBadResolutionX, {}, 1},
                  {"eSpx"_code, Text::kBadResolutionX, {}, 1},
                  {"eRsy"_code, Text::kBadResolutionY, {}, 1},
                  {"eSpy"_code, Text::kBadResolutionY, {}, 1},
                  {"eBlX"_code, Text::kBadOriginX, {-kFarthestOrigin, kFarthestOrigin}, 1},
                  {"eBlY"_code, Text::kBadOriginY, {-kFarthestOrigin, kFarthestOrigin}, 1},
                  {"eMko"_code, Text::kBadOffset, layout.offset, perInch},
                  {"eMks"_code, Text::kBadSize, layout.size, perInch / ZR_GetUnitInfo(Unit::Millimetre).perInch},
                  {"eMkt"_code, Text::kBadThickness, layout.thickness, 1}};
  for (const auto& [box, text, range, factor] : refusals) {
    if (box != code) continue;
    UpdateControlsFromData();
    ZR_RefuseValue(
        ZR_FormatText(CZR_String(text), range.least * factor, range.most * factor, ZR_GetUnitInfo(GetUnit()).name));
    // The Return or the click that has ended the typing must not save the old value unseen.
    m_hasRefused = true;
    After(std::chrono::milliseconds(500), [this] { m_hasRefused = false; });
  }
}

bool Dialog::UpdateDataFromControls() {
  if (std::exchange(m_hasRefused, false)) return false;
  m_edit.stepsPerInch = ZR_RoundSteps(GetCalibratedSteps());
  if (m_edit.measuredOn != MeasuredOn::AnyMat || m_measured != Point{m_testLine, m_testLine})
    m_edit.measuredOn = IsMatVertical() ? MeasuredOn::VerticalMat : MeasuredOn::HorizontalMat;
  if (!FieldsDialog::UpdateDataFromControls() || !StoreMarkName()) return false;
  if (!Has(Group::OriginOffset)) return true;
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
  if (command == kDefaults) {
    ResetToDefaults();
    return true;
  }
  if (command != kFirmware) return FieldsDialog::OnCommand(command);
  if (const auto device = ZR_CreateDevice(m_cutter)) CZR_VyrnHpglFirmwareUpdateDialog(*device, m_document).Run();
  return true;
}
