// The settings of marks, and their XML.
#include "cutting/marks/VyrnRegMarks.h"

#include <cmath>

#include "core/text/StrictNumber.h"
#include "core/xml/XmlReader.h"
#include "core/xml/XmlWriter.h"

namespace {

constexpr MarkRange kSegments{0, 1e9}, kSensitivities{-24, 24};
constexpr const char* kOffsetTypes[] = {"o", "p", "g"};

// By their numbers.
constexpr const char* kPlacements[] = {"2",     "3t", "3b", "4",   "1tl", "1tr",  "1bl", "1br",
                                       "paper", "",   "",   "3ta", "",    "3tbr", "3bbr"};

template <class T>
bool SetWithin(T& field, T value, MarkRange range) {
  if (!range.Contains(double(value))) return false;
  field = value;
  return true;
}

template <class Enum>
void ReadWord(const CZR_XmlElement& attribute, std::span<const char* const> words, Enum& value) {
  const CZR_String word = attribute.GetText();
  const auto found = std::ranges::find(words, word);
  if (!word.empty() && found != words.end()) value = Enum(found - words.begin());
}

}  // namespace

bool CZR_VyrnRegMarks::SetThickness(double mm) { return SetWithin(m_values.thickness, mm, GetLayout().thickness); }
bool CZR_VyrnRegMarks::SetSize(double mm) { return SetWithin(m_values.size, mm, GetLayout().size); }
bool CZR_VyrnRegMarks::SetOffset(double inches) { return SetWithin(m_values.offset, inches, GetLayout().offset); }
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
  writer.WriteText("<regmarks").WriteAttribute("show", m_values.enabled);
  writer.WriteAttribute("p2c_regmark", CZR_String(kPlacements[int(m_values.placement)]));
  WriteXml(writer);
  writer.WriteText(" />\n");
}

// Segments along y are for one session only.
void CZR_VyrnRegMarks::ReadLayoutXml(const CZR_XmlElement& element) {
  const auto number = [&](const char* name) {
    return ZR_ReadStrictNumber(element.GetAttribute(name).GetText()).value_or(NAN);
  };
  SetEnabled(element.GetAttribute("show").GetBool(m_values.enabled));
  ReadWord(element.GetAttribute("p2c_regmark"), kPlacements, m_values.placement);
  ReadWord(element.GetAttribute("ty"), kOffsetTypes, m_values.offsetType);
  SetOffset(number("mg"));
  SetSize(number("sz"));
  SetThickness(number("th"));
  SetUseSegmentsX(element.GetAttribute("usx").GetBool(m_values.useSegmentsX));
  SetSegmentX(number("sx"));
  SetSegmentY(number("sy"));
  if (kSensitivities.Contains(number("sen"))) SetSensitivity(long(number("sen")));
}
