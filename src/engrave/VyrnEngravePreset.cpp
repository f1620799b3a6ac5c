/*
 * Turns the numbers that a preset and its pens hold into what a laser or a list of choices needs,
 * by way of fixed tables. A pen keeps a pulse width and a preset keeps a row's index, so the order
 * of the rows is part of their meaning. The getters find a row even for a value outside the
 * tables, while SetResolutionDpi refuses one.
 */
#include "engrave/VyrnEngravePreset.h"

#include "core/color/Color.h"

namespace {

// The order counts: GetPulseWidthCode is a row's place plus one, so width 4 in the third row has
// code 3. The first row also stands in for unknown widths.
constexpr PulseWidth kPulseWidths[] = {
    {1, 400, 30, 30},     {2, 4000, 1300, 1950}, {4, 4000, 750, 1350}, {6, 4000, 480, 850},  {9, 4000, 375, 600},
    {13, 3000, 250, 360}, {20, 3000, 170, 252},  {30, 3000, 135, 187}, {45, 2000, 110, 132}, {60, 2000, 100, 115},
    {80, 2000, 90, 90},   {100, 1000, 80, 80},   {150, 1000, 45, 57},  {200, 1000, 37, 48},  {250, 900, 37, 46},
    {350, 600, 37, 35},   {500, 500, 37, 30}};

// Each is 0x00BBGGRR.
constexpr unsigned kPenColors[] = {0x000000, 0x0000FF, 0x00FF00, 0x00FFFF, 0xFF0000, 0xFF00FF, 0xFFFF00, 0x8080FF,
                                   0x80FF80, 0x80FFFF, 0xFF8080, 0xFF80FF, 0xFFFF80, 0x808080, 0x808000, 0x008080};

constexpr struct Resolution {
  long nominal;
  CZR_Point<long> usual;
  long even;  // of the models with EvenResolutions
  // Only keeps a row out of the list: a preset that has index 3 still gets 381 both ways on a
  // model with EvenResolutions.
  bool isEvenOffered = true;
} kResolutions[] = {{125, {127, 127}, 200},        {250, {254, 254}, 250},     {300, {381, 304}, 300},
                    {380, {381, 381}, 381, false}, {500, {508, 508}, 500},     {600, {762, 609}, 600},
                    {760, {762, 762}, 762, false}, {1000, {1016, 1016}, 1000}, {1500, {1500, 1500}, 1500, false}};

const Resolution& ResolutionAt(long index) {
  return kResolutions[std::clamp<long>(index, 0, std::ssize(kResolutions) - 1)];
}

}  // namespace

std::span<const PulseWidth> ZR_PulseWidths() { return kPulseWidths; }

std::size_t CZR_VyrnEngravePen::GetPulseWidthIndex() const {
  const auto* const found = std::ranges::find(kPulseWidths, pulseWidth, &PulseWidth::width);
  return found == std::end(kPulseWidths) ? 0 : std::size_t(found - kPulseWidths);
}

long CZR_VyrnEngravePen::GetMostFrequency(const EngraverModel& model) const {
  return model.HasPulseWidth() ? kPulseWidths[GetPulseWidthIndex()].mostFrequency : model.mostFrequency;
}

CZR_VyrnEngravePenPalette::CZR_VyrnEngravePenPalette() {
  for (std::size_t i = 0; i < size(); ++i) at(i).color = kPenColors[i];
}

// The square of how different two colours look: the eye sees green best, and blue least.
static double GetDistance(ZR_RGBA a, ZR_RGBA b) {
  // No root is taken, as the order of the distances is the same without it. A difference of 100
  // counts 3481 in green, but 121 in blue.
  const double red = 0.3 * (a.red - b.red), green = 0.59 * (a.green - b.green), blue = 0.11 * (a.blue - b.blue);
  return red * red + green * green + blue * blue;
}

std::size_t CZR_VyrnEngravePenPalette::FindNearestPen(unsigned packedColor) const {
  const auto distance = [wanted = ZR_RGBA(packedColor)](const CZR_VyrnEngravePen& pen) {
    return GetDistance(ZR_RGBA(pen.color), wanted);
  };
  return std::size_t(std::ranges::min_element(*this, {}, distance) - begin());
}

long CZR_VyrnEngravePreset::GetResolutionDpi() const { return ResolutionAt(resolutionIndex).nominal; }

// Takes nominal numbers alone: 300 gives index 2, but 381 is refused and the index stays as it
// was.
bool CZR_VyrnEngravePreset::SetResolutionDpi(long dpi) {
  const auto* const found = std::ranges::find(kResolutions, dpi, &Resolution::nominal);
  if (found == std::end(kResolutions)) return false;
  resolutionIndex = found - kResolutions;
  return true;
}

CZR_Point<long> CZR_VyrnEngravePreset::GetResolution(const EngraverModel& model) const {
  const Resolution& chosen = ResolutionAt(resolutionIndex);
  return model.Has(LaserFeatures::EvenResolutions) ? CZR_Point<long>{chosen.even, chosen.even} : chosen.usual;
}

std::vector<ResolutionChoice> ZR_ListResolutions(const EngraverModel& model) {
  const bool isEven = model.Has(LaserFeatures::EvenResolutions);
  std::vector<ResolutionChoice> choices;
  // Without FinestResolution the count is one less, which cuts off the last row: 1500 must stay
  // last.
  for (long i = 0; i < std::ssize(kResolutions) - !model.Has(LaserFeatures::FinestResolution); ++i) {
    const Resolution& each = kResolutions[i];
    // The index is the table's, not the place in the list: with even resolutions, 300 at index 2
    // is followed by 500 at 4.
    if (!isEven || each.isEvenOffered) choices.push_back({i, isEven ? each.even : each.nominal});
  }
  return choices;
}
