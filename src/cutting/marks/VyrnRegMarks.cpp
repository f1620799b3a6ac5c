// The settings of marks, and their XML.
#include "cutting/marks/VyrnRegMarks.h"

#include <cmath>

#include "core/text/StrictNumber.h"
#include "core/xml/XmlReader.h"
#include "core/xml/XmlWriter.h"

namespace {

constexpr MarkRange kSegments{0, 1e9}, kSensitivities{-24, 24};
constexpr const char* kOffsetTypes[] = {"o", "p", "g"};

// What files call the placements, by their numbers.
constexpr const char* kPlacements[] = {"2",     "3t", "3b", "4",   "1tl",  "1tr",  "1bl", "1br",
                                       "paper", "",   "2b", "3ta", "opos", "3tbr", "3bbr"};

template <class T>
bool SetWithin(T& field, T value, MarkRange range) {
  const bool isInside = range.Contains(double(value));
  if (isInside) field = value;
  if (range.answer == MarkRange::Clamps && !std::isnan(value)) field = std::clamp(value, T(range.least), T(range.most));
  return isInside;
}

template <class Enum>
void ReadWord(const CZR_XmlElement& attribute, std::span<const char* const> words, Enum& value) {
  const CZR_String word = attribute.GetText();
  const auto found = std::ranges::find(words, word);
  if (!word.empty() && found != words.end()) value = Enum(found - words.begin());
}

}  // namespace

CZR_VyrnRegMarks::CZR_VyrnRegMarks(const MarkLayout& layout)
    : m_layout(&layout), m_values(layout.defaults), m_others((layout.second ? layout.second : &layout)->defaults) {}

const MarkLayout& CZR_VyrnRegMarks::GetLayout() const {
  return m_layout->second && IsSecond(m_values.placement) ? *m_layout->second : *m_layout;
}

bool CZR_VyrnRegMarks::Offers(MarkPlacement placement) const {
  return placement == m_values.placement || placement == m_layout->defaults.placement || IsSecond(placement) ||
         std::ranges::count(m_layout->otherPlacements, placement) > 0;
}

void CZR_VyrnRegMarks::Reset() {
  const MarkPlacement placement = m_values.placement;
  m_values = GetLayout().defaults;
  m_values.placement = placement;
}

void CZR_VyrnRegMarks::SetPlacement(MarkPlacement placement) {
  if (IsSecond(placement) != IsSecond(m_values.placement)) std::swap(m_values, m_others);
  m_values.placement = placement;
}

void CZR_VyrnRegMarks::SetOffsetType(MarkOffsetType type) {
  const MarkGrowth growth = GetLayout().growth;
  if (growth == MarkGrowth::Sheet || growth == MarkGrowth::DiscSheet) return;
  m_values.offsetType = type;
  if (growth == MarkGrowth::Kov && type == MarkOffsetType::InsideMat) m_values.offset = kKovMatOffset;
}

bool CZR_VyrnRegMarks::SetThickness(double mm) { return SetWithin(m_values.thickness, mm, GetLayout().thickness); }

bool CZR_VyrnRegMarks::SetSize(double mm) {
  const MarkLayout& layout = GetLayout();
  if (layout.tie == MarkTie::SizeIsFixed) return layout.size.Contains(mm);
  if (layout.tie != MarkTie::OffsetAtLeastSize) {
    const bool isInside = SetWithin(m_values.size, mm, layout.size);
    if (layout.tie == MarkTie::OffsetIsSize) m_values.offset = m_values.size / 25.4;
    return isInside;
  }
  m_values.size = mm >= layout.size.least ? std::min(mm, layout.size.most) : layout.defaults.size;
  m_values.offset = std::max(m_values.offset, m_values.size / 25.4);
  return true;
}

bool CZR_VyrnRegMarks::SetOffset(double inches) {
  if (GetLayout().tie != MarkTie::OffsetIsSize) return SetWithin(m_values.offset, inches, GetLayout().offset);
  m_values.offset = m_values.size / 25.4;
  return true;
}

bool CZR_VyrnRegMarks::SetName(std::string_view digits) {
  if (digits.size() < 3 || digits.size() > 12 || digits.find_first_not_of("0123456789") != digits.npos) return false;
  m_name = CZR_String(digits);
  return true;
}

bool CZR_VyrnRegMarks::SetSegmentX(double mm) { return SetWithin(m_values.segmentX, mm, kSegments); }
bool CZR_VyrnRegMarks::SetSegmentY(double mm) { return SetWithin(m_values.segmentY, mm, kSegments); }
bool CZR_VyrnRegMarks::SetSensitivity(long sensitivity) {
  return SetWithin(m_values.sensitivity, sensitivity, kSensitivities);
}

void CZR_VyrnRegMarks::WriteXml(CZR_XmlWriter& writer) const {
  writer.WriteAttribute("ty", CZR_String(kOffsetTypes[int(m_values.offsetType)]));
  writer.WriteAttribute("mg", m_values.offset).WriteAttribute("sz", m_values.size);
  writer.WriteAttribute("th", m_values.thickness);
  writer.WriteAttribute("usx", m_values.useSegmentsX).WriteAttribute("sx", m_values.segmentX);
  writer.WriteAttribute("usy", m_values.useSegmentsY).WriteAttribute("sy", m_values.segmentY);
  writer.WriteAttribute("sen", m_values.sensitivity);
}

void CZR_VyrnRegMarks::WriteLayoutXml(CZR_XmlWriter& writer) const {
  writer.WriteText("<regmarks").WriteAttribute("p2c_regmark", CZR_String(kPlacements[int(m_values.placement)]));
  WriteXml(writer);
  if (GetLayout().hasBarcode) writer.WriteAttribute("barcode", m_values.showsBarcode).WriteAttribute("name", m_name);
  writer.WriteText(" />\n");
}

// Whether there are segments along y ("usy") is for one session only. Their length is kept.
void CZR_VyrnRegMarks::ReadLayoutXml(const CZR_XmlElement& element) {
  const auto number = [&](const char* name) {  // NAN: there is none, and the setters leave the value as it is
    return ZR_ReadStrictNumber(element.GetAttribute(name).GetText()).value_or(NAN);
  };
  MarkPlacement placement = m_values.placement;
  ReadWord(element.GetAttribute("p2c_regmark"), kPlacements, placement);
  SetPlacement(placement);
  ReadWord(element.GetAttribute("ty"), kOffsetTypes, m_values.offsetType);
  if (!std::isnan(number("sz"))) SetSize(number("sz"));  // for some layouts, it would set their usual size
  SetOffset(number("mg"));
  if (!GetLayout().forgetsThickness) SetThickness(number("th"));
  SetShowOption(element.GetAttribute("barcode").GetBool(m_values.showsBarcode));
  SetName(element.GetAttribute("name").GetText());
  SetUseSegmentsX(element.GetAttribute("usx").GetBool(m_values.useSegmentsX));
  SetSegmentX(number("sx"));
  SetSegmentY(number("sy"));
  if (kSensitivities.Contains(number("sen"))) SetSensitivity(long(number("sen")));
}
