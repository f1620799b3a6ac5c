#include "engrave/dialogs/panes/VyrnEngraveSettingsPane_Pens.h"

#include <numeric>

#include "core/color/ColorName.h"

using Pens = CZR_VyrnEngraveSettingsPane_Pens;

namespace Text {
constexpr TextId kPenNumber{1397}, kPenColor{1398}, kPenSpeed{1399}, kPenPower{1400}, kPenPpi{1401};
constexpr TextId kPenRaster{1402}, kPenVector{1403}, kPenAir{1404}, kPenFocus{1405}, kPenFrequency{1406};
constexpr TextId kPenTakes{28012};
constexpr TextId kPenPulse{1407}, kPenContinuous{1408}, kPenWave{1409}, kPenLaser{1410}, kPenRepeat{1467};
}  // namespace Text

namespace {

using Pen = CZR_VyrnEngravePen;
using Model = EngraverModel;

template <long Pen::*kMember>
CZR_String Whole(const Pen& pen) {
  return std::to_string(pen.*kMember);
}
template <bool Pen::*kMember>
CZR_String Tick(const Pen& pen) {
  return pen.*kMember ? "✓" : "";
}
template <long kPulse>
CZR_String IsPulse(const Pen& pen) {
  return pen.pulse == kPulse ? "✓" : "";
}

bool HasPulseModes(const Model& model) { return model.Has(LaserFeatures::PulseModes); }

// Behind the number and the colour.
constexpr struct Column {
  TextId title;
  int width;
  CZR_String (*text)(const Pen&);
  bool (*isShown)(const Model&) = [](const Model&) { return true; };
} kColumns[] = {
    {Text::kPenSpeed, 50, [](const Pen& pen) -> CZR_String { return ZR_FormatText("%.1f", pen.speed); }},
    {Text::kPenPower, 50, [](const Pen& pen) -> CZR_String { return std::to_string(long(pen.power)); }},
    {Text::kPenPpi, 48, Whole<&Pen::ppi>},
    {Text::kPenFrequency, 42, Whole<&Pen::frequency>, [](const Model& model) { return model.mostFrequency > 0; }},
    {Text::kPenRaster, 50, Tick<&Pen::rasterEnabled>},
    {Text::kPenVector, 50, Tick<&Pen::vectorEnabled>},
    {Text::kPenAir, 32, Tick<&Pen::airAssist>},
    {Text::kPenFocus, 48, Tick<&Pen::autoFocus>},
    {Text::kPenPulse, 44, IsPulse<Pen::Pulsed>, HasPulseModes},
    {Text::kPenContinuous, 38, IsPulse<Pen::Continuous>, HasPulseModes},
    {Text::kPenWave, 60, Whole<&Pen::wave>, [](const Model& model) { return model.mostWave > 0; }},
    {Text::kPenLaser, 60, [](const Pen& pen) -> CZR_String { return pen.fiber ? "Fiber" : "CO2"; },
     [](const Model& model) { return model.Has(LaserFeatures::ShowsSource); }},
    {Text::kPenRepeat, 50, Whole<&Pen::repeat>},
};

std::shared_ptr<const CZR_Image> MakePatch(unsigned color) {
  auto patch = std::make_shared<CZR_Image>(16, 16, 24);
  patch->FillPacked(color);
  return patch;
}

// Side by side, as many as there is room for.
std::shared_ptr<const CZR_Image> MakeStripes(const std::set<unsigned>& colors) {
  constexpr long kWidth = 40, kHeight = 16, kLeast = 5;
  if (colors.empty()) return nullptr;
  const long count = std::min(std::ssize(colors), kWidth / kLeast);
  auto stripes = std::make_shared<CZR_Image>(kWidth, kHeight, 24);
  for (long x = 0; x < kWidth; ++x) {
    const ZR_RGBA color(*std::next(colors.begin(), x * count / kWidth));
    for (long y = 0; y < kHeight; ++y) {
      std::uint8_t* const pixel = stripes->GetPixelAddress(x, y);
      std::tie(pixel[0], pixel[1], pixel[2]) = std::tie(color.red, color.green, color.blue);
    }
  }
  return stripes;
}

}  // namespace

void Pens::InitControls() {
  using namespace EngraveRange;
  AttachControls({{"lvPn"_code, &m_table}, {"bCol"_code, &m_color}, {"sClx"_code, &m_colorText}});
  AddNumber({.box = "eSpd"_code,
             .slider = "slSp"_code,
             .value = &Pen::speed,
             .range = kSpeed,
             .decimals = 1,
             .step = 0.1,
             .sliderStep = 0.1});
  AddNumber({"ePow"_code, "slPw"_code, &Pen::power, kPower});
  AddNumber({"ePpi"_code, "slPi"_code, &Pen::ppi, kPpi});
  AddNumber({"eFrq"_code, "slFr"_code, &Pen::frequency});
  AddNumber({"eWav"_code, "slWv"_code, &Pen::wave});
  AddNumber({.box = "eDef"_code,
             .slider = "slDe"_code,
             .value = &Pen::zOffset,
             .range = kFocusOffset,
             .decimals = 1,
             .measure = Measure::Millimetres});
  const bool isInMillimetres = m_owner.GetUnit() == Unit::Millimetre;
  AddNumber({.box = "eJec"_code,
             .slider = 0,
             .value = &Pen::optionDValue,
             .range = kOptionD,
             .decimals = isInMillimetres ? 1 : 2,
             .step = isInMillimetres ? 1 : 0.1,
             .measure = Measure::LengthInMillimetres});
  AddNumber({.box = "eRep"_code, .slider = 0, .value = &Pen::repeat, .range = kRepeat});
  AddCheck("cRas"_code, &Pen::rasterEnabled);
  AddCheck("cVec"_code, &Pen::vectorEnabled);
  AddCheck("cAir"_code, &Pen::airAssist);
  AddCheck("cFoc"_code, &Pen::autoFocus);
  AddCheck("cDef"_code, &Pen::focusOffsetEnabled);
  // Two boxes for one value: the first is on for pulses, the second for a continuous wave.
  AddCheck("cPul"_code, &Pen::pulse, Pen::Continuous, Pen::Pulsed);
  AddCheck("cCwm"_code, &Pen::pulse, Pen::Pulsed, Pen::Continuous);
  AddCheck("cLas"_code, &Pen::fiber);
  AddCheck("cJec"_code, &Pen::optionD);
  const auto takeUsualFrequency = [this](Preset&, Pen& pen) {
    const PulseWidth& row = ZR_PulseWidths()[pen.GetPulseWidthIndex()];
    pen.frequency = GetModel().laserClass == 60 ? row.usualFrequency60 : row.usualFrequency30;
  };
  AddList("mPlW"_code, {&Pen::pulseWidth, takeUsualFrequency}, [] {
    Choices choices;
    for (const PulseWidth& each : ZR_PulseWidths()) choices.emplace_back(std::to_string(each.width), each.width);
    return choices;
  });
}

void Pens::FillPenList() {
  const EngraverModel& model = GetModel();
  const PenColors colors = m_owner.GetPenColors();
  if (m_listedModel == &model && m_listedPens == GetPreset().pens && m_listedColors == colors) return;
  m_listedPens = GetPreset().pens;
  const bool isFirstJob = std::exchange(m_listedColors, colors).empty();
  std::vector<ZR_LVCOLUMN> columns{
      {CZR_String(Text::kPenNumber), 30}, {CZR_String(Text::kPenColor), 42}, {CZR_String(Text::kPenTakes), 48}};
  std::vector<const Column*> values;
  for (const Column& column : kColumns) {
    if (!column.isShown(model)) continue;
    columns.push_back({CZR_String(column.title), column.width});
    values.push_back(&column);
  }
  const auto isUsed = [&colors](std::size_t pen) { return colors.contains(pen); };
  m_order.resize(m_listedPens.size());
  std::iota(m_order.begin(), m_order.end(), 0);
  std::ranges::stable_partition(m_order, isUsed);
  std::vector<CZR_ListViewRow> rows;
  for (const std::size_t i : m_order) {
    const Pen& pen = m_listedPens[i];
    std::vector<ZR_LVITEM>& cells = rows.emplace_back().cells;
    cells = {{.text = std::to_string(i + 1)},
             {.picture = MakePatch(pen.color)},
             {.picture = isUsed(i) ? MakeStripes(colors.at(i)) : nullptr}};
    for (const Column* const column : values) cells.push_back({column->text(pen)});
    for (ZR_LVITEM& cell : cells) cell.isBold = isUsed(i);
  }
  const bool isOtherModel = std::exchange(m_listedModel, &model) != &model;
  if (isOtherModel) m_table.SetColumns(columns);
  if (isOtherModel || isFirstJob) m_pen = m_order.front();  // or the user would set one that burns nothing
  m_table.SetRows(std::move(rows));
}

void Pens::ShowRules() {
  using enum LaserFeatures;
  FillPenList();
  const int row = int(std::ranges::find(m_order, m_pen) - m_order.begin());
  if (m_table.GetSelectedItem() != row) m_table.SelectRow(row);  // one is always chosen
  const EngraverModel& model = GetModel();
  const Pen& pen = GetPen();
  m_color.SetColor(CZR_Color(pen.color));
  m_colorText.SetText(ZR_NameColor(pen.color));

  ShowIf(pen.IsPpiOff(), {"sPpi"_code});
  ShowIf(!pen.IsPpiOff(), {"ePpi"_code});
  SetRange("eFrq"_code, {1, double(std::max(pen.GetMostFrequency(model), 1L))});
  ShowIf(pen.GetMostFrequency(model) > 0, {"sFrq"_code, "slFr"_code, "eFrq"_code});
  SetRange("eWav"_code, {0, double(model.mostWave)});
  ShowIf(model.mostWave > 0, {"sWav"_code, "slWv"_code, "eWav"_code});
  ShowIf(model.Has(PulseModes), {"cPul"_code, "cCwm"_code});
  ShowIf(model.Has(ShowsSource) || model.HasPulseWidth(), {"cLas"_code});
  EnableIf(!model.Has(Fiber), {"cLas"_code});
  ShowIf(model.HasPulseWidth(), {"sPlW"_code, "mPlW"_code});
  EnableIf(pen.fiber, {"mPlW"_code});
  ShowIf(pen.autoFocus && !model.Has(NoFocusOffset), {"cDef"_code});
  ShowIf(pen.autoFocus && pen.focusOffsetEnabled, {"sDef"_code, "slDe"_code, "eDef"_code});
  ShowIf(!model.Has(NoOptionD), {"cJec"_code});
  ShowIf(pen.optionD, {"sJec"_code, "eJec"_code});
}

bool Pens::OnCommand(Code command) {
  if (command == m_color.GetCode()) {
    Store(&Pen::color, m_color.GetColor().GetPacked() & 0xFFFFFF);
    return true;
  }
  if (command != m_table.GetCode()) return EngravePane::OnCommand(command);
  if (const int row = m_table.GetSelectedItem(); row >= 0) m_pen = m_order[std::size_t(row)];
  Refresh();
  return true;
}
