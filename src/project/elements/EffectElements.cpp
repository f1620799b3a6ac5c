#include "project/elements/EffectElements.h"

#include "generators/VyrnLatticeSettings.h"
#include "generators/VyrnLineFill.h"
#include "generators/stones/VyrnObjectRhinestone.h"

namespace {

using Stones = CZR_VyrnRhinestoneSettings;

constexpr std::string_view kAutoModes[] = {"mp", "m", "p"};
constexpr std::string_view kFillPatterns[] = {"cn", "fdl", "fdr", "gr", "ln", "ry"};
constexpr std::string_view kCorners[] = {"", "tl", "tr", "bl", "br"};
constexpr std::string_view kBars[] = {"", "h", "v", "a"};
constexpr std::string_view kLineFillKinds[] = {"c", "fl", "fr", "l", "r"};

// Gives a function that reads or writes a member of the record which came with version 6. In files of version 5 it is
// written only if it differs from its default.
template <class Fields, class Record>
auto LaterFields(Fields& fields, Record& record) {
  return [&](std::string_view name, auto member, auto... words) {
    const bool isLeftOut = !Fields::kReads && fields.GetFormat() == Format::V5 &&
                           std::invoke(member, record) == std::invoke(member, std::remove_const_t<Record>{});
    if (fields.Has(kFrom5) && !isLeftOut) fields(name, std::invoke(member, record), Words(words)...);
  };
}

template <class Fields, class Record>
void StoneFields(Fields& fields, Record& stones) {
  fields("sizemm", stones.m_dStoneSize);
  fields("spacingmm", stones.m_dSpacing);
  if (fields.Has(kFrom5)) fields("aa", stones.m_bAutoSpacing);
  fields("fill", stones.m_bFill);
  const auto later = LaterFields(fields, stones);
  later("outline", &Stones::m_bOutline);
  later("corner", &Stones::m_bCorner);
  later("aast", &Stones::m_nAutoMode, Words(kAutoModes));
  later("aat", &Stones::m_nAutoThreshold);
  later("out_sz", &Stones::m_nOutlineSize);
  later("out_szmm", &Stones::m_dOutlineSizeMm);
  later("sizemm_f", &Stones::m_dStoneSizeFill);
  later("spacingmm_f", &Stones::m_dSpacingFill);
  later("aa_f", &Stones::m_bAutoSpacingFill);
  later("corner_f", &Stones::m_bCornerFill);
  later("aast_f", &Stones::m_nAutoModeFill, Words(kAutoModes));
  later("aat_f", &Stones::m_nAutoThresholdFill);
  later("fill_pat", &Stones::m_nFillPattern, Words(kFillPatterns));
  later("stag", &Stones::m_bStagger);
  later("ang_f", &Stones::m_nFillAngle);
  later("fade_l", &Stones::m_dFadeLength);
  later("fade_gap1", &Stones::m_dFadeGap);
  later("fade_a", &Stones::m_nFadeAmount);
  later("org", &Stones::m_nOrigin, Words(kCorners));
  later("orgx", &Stones::m_dOriginX);
  later("orgy", &Stones::m_dOriginY);
}

template <class Fields, class Record>
void LatticeFields(Fields& fields, Record& lattice) {
  fields("line", lattice.m_nLineTypes, Words(kBars));
  fields("w", lattice.m_dWidth);
  fields("g", lattice.m_dGap);
  fields("a", lattice.m_dAngle);
  fields("r", lattice.m_dRotate);
  fields("i", lattice.m_bInverse);
}

template <class Fields, class Record>
void LineFillFields(Fields& fields, Record& fill) {
  fields("s", fill.spacing);
  fields("a", fill.angle);
  fields("h", fill.passes);
  fields("k", fill.keepOutline);
  fields("d", fill.alternate);
  const auto later = LaterFields(fields, fill);
  later("t", &CZR_VyrnLineFill::kind, Words(kLineFillKinds));
  later("or", &CZR_VyrnLineFill::anchor, Words(kCorners));
  later(
      "orx", [](auto&& record) -> auto& { return record.anchorOffset.x; });
  later(
      "ory", [](auto&& record) -> auto& { return record.anchorOffset.y; });
  later("ra", &CZR_VyrnLineFill::ra);
  later("fds", &CZR_VyrnLineFill::startSpacing);
  later("fda", &CZR_VyrnLineFill::growth);
  later("fdl", &CZR_VyrnLineFill::gradientLength);
}

template <class Record, class List>
void WriteEffect(std::string_view name, const CZR_VyrnObject& object, FieldWriter& fields, List list) {
  const Record* const record = Record::Of(object.GetOwn(Attributes::Effect));
  if (!record) return;
  fields.GetWriter().WriteText("<").WriteText(name);
  list(fields, *record);
  fields.GetWriter().WriteText(" />\n");
}

template <class Record>
void Give(CZR_VyrnObject& object, const Record& record) {
  object.SetOwn(Attributes::Effect, std::make_shared<const Record>(record));
}

}  // namespace

void ZR_WriteRhinestone(const CZR_VyrnObject& object, FieldWriter& fields) {
  WriteEffect<Stones>("rhinestone", object, fields, [](FieldWriter& writer, const Stones& stones) {
    writer("name", stones.stone);
    StoneFields(writer, stones);
  });
}

void ZR_ReadRhinestone(CZR_VyrnObject& object, CZR_XmlElement element, Format format) {
  Stones stones;
  FieldReader fields(element, format);
  fields("name", stones.stone);
  StoneFields(fields, stones);
  if (object.GetKind() != ObjectKind::Stones || format == Format::Exact) return Give(object, stones);
  static_cast<CZR_VyrnObjectRhinestone&>(object).SetRhinestoneSettings(stones);
}

void ZR_WriteLattice(const CZR_VyrnObject& object, FieldWriter& fields) {
  WriteEffect<CZR_VyrnLatticeSettings>("lattice", object, fields,
                                       LatticeFields<FieldWriter, const CZR_VyrnLatticeSettings>);
}

void ZR_ReadLattice(CZR_VyrnObject& object, CZR_XmlElement element, Format format) {
  CZR_VyrnLatticeSettings lattice;
  FieldReader fields(element, format);
  LatticeFields(fields, lattice);
  Give(object, lattice);
}

void ZR_WriteLineFill(const CZR_VyrnObject& object, FieldWriter& fields) {
  WriteEffect<CZR_VyrnLineFill>("linefill", object, fields, LineFillFields<FieldWriter, const CZR_VyrnLineFill>);
}

void ZR_ReadLineFill(CZR_VyrnObject& object, CZR_XmlElement element, Format format) {
  CZR_VyrnLineFill fill;
  FieldReader fields(element, format);
  LineFillFields(fields, fill);
  if (!fields.IsExact()) fill.growth = std::trunc(fill.growth);
  Give(object, fill);
}

void ZR_WriteShapeRhinestone(const CZR_VyrnObject& object, FieldWriter& fields) {
  if (object.GetKind() != ObjectKind::Stones) return;
  const auto& stones = static_cast<const CZR_VyrnObjectRhinestone&>(object);
  fields("single", stones.isSingle);
  fields("stone", stones.GetRhinestoneSettings().stone);
  fields("stone_mm", stones.GetRhinestoneSettings().m_dStoneSize);
}

void ZR_ReadShapeRhinestone(CZR_VyrnObject& object, CZR_XmlElement element, CZR_VyrnVyrpState& state) {
  auto& stones = static_cast<CZR_VyrnObjectRhinestone&>(object);
  Stones settings = stones.GetRhinestoneSettings();
  FieldReader fields(element, state.format);
  fields("single", stones.isSingle);
  fields("stone", settings.stone);
  fields("stone_mm", settings.m_dStoneSize);
  stones.SetRhinestoneSettings(settings);
}
