// Registration marks: printed around the artwork, and found again on the cutter, so that the cut follows the print.
#pragma once

#include <memory>
#include <vector>

#include "core/text/String.h"
#include "cutting/marks/Layouts.h"
#include "cutting/marks/RegMarkCorrection.h"
#include "document/DocumentMat.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"

class CZR_DrawContext;
class CZR_VyrnPage;
class CZR_XmlElement;
class CZR_XmlWriter;

// What marks must know of cutter and printer.
struct MarkSetting {
  Point stepsPerInch{1016, 1016};
  Point paper{8.5, 11};                               // the printer's, upright: inches
  CZR_DoubleRect printable{0.25, 0.25, 8.25, 10.75};  // the part of the paper that can be printed on
  bool selectedOnly = false;
  std::optional<CZR_DoubleRect> artwork{};  // inches, where it was printed; none: where it lies now
  bool isInsidePage = false;                // marks that would go around the artwork lie there
};

// The edge of the material that marks reach past.
enum class MarkError { None, PastLeft, PastTop, PastRight, PastBottom };

struct BuiltMarks {
  struct CornerMark {
    Corner corner;
    CZR_DoubleRect box{};  // inches
    CZR_String label{};
  };

  CZR_DoubleRect area{};       // inches: the artwork, page or mat that they are placed by
  CZR_DoubleRect rectangle{};  // inches; its corners carry the marks
  Corners expected{};          // device steps, in the page's directions; also of corners without a mark
  Point stepsPerInch{};
  std::vector<ObjectPtr> shapes{};  // all that is printed, but the labels
  std::vector<CornerMark> corners{};
  Point segment{};  // inches between the marks along the page's x and y; 0: there are only those at the corners
  bool isFixedSheet = false;  // printed beforehand, at places that the cutter knows
  MarkError error = MarkError::None;
  CorrectionKind correction = CorrectionKind::ThreeMarks;
  Point shift{};  // inches, of CorrectionKind::Shift

  void Draw(CZR_DrawContext& context, bool forPrint) const;
  void AddNumberShapes();  // the labels as outlines, for those who only take shapes
  void DrawGuideLines(CZR_DrawContext& context,
                      DocumentMat::Orientation orientation) const;  // for pictures: where the sheet is fed
  // Inches: how far past each side of it; 0: not, or by so little as papers are rounded.
  CZR_DoubleRect GetOverhang(const CZR_DoubleRect& printable) const;
  // From where the marks were found, in steps; a corner without a mark follows from the others. None: they span
  // nothing.
  std::optional<RegMarkCorrection> CorrectPoint(Corners measured) const;
};

// The user's settings for the marks of one model: a plain value.
class CZR_VyrnRegMarks {
 public:
  explicit CZR_VyrnRegMarks(const MarkLayout& layout);

  // Layout and values may change with the placement.
  const MarkLayout& GetLayout() const;
  const MarkValues& GetValues() const { return m_values; }
  bool Offers(MarkPlacement placement) const;  // true: the user may choose this placement
  void Reset();                                // but for the placement

  // False: the value is out of the layout's range. It is then refused or clamped, as the range says.
  bool SetThickness(double mm);
  bool SetSize(double mm);
  bool SetOffset(double inches);
  bool SetSegmentX(double mm);
  bool SetSegmentY(double mm);
  bool SetSensitivity(long sensitivity);  // see MarkValues
  void SetUseSegmentsX(bool use) { m_values.useSegmentsX = use; }
  void SetUseSegmentsY(bool use) { m_values.useSegmentsY = use; }
  void SetOffsetType(MarkOffsetType type);     // the offset may follow
  void SetPlacement(MarkPlacement placement);  // one for which Offers is true
  void SetShowOption(bool show) { m_values.showsBarcode = show; }
  bool SetName(std::string_view digits);  // of the job, for the bar code; false: they are not 3 to 12 digits
  const CZR_String& GetName() const { return m_name; }
  void SetEnabled(bool enabled) { m_values.enabled = enabled; }

  // On the main thread. None: they go around the artwork, and there is none.
  std::optional<BuiltMarks> BuildMarkShapes(CZR_VyrnPage& page, const MarkSetting& setting) const;
  void DrawCrossMark(CZR_DrawContext& context, Point inches) const;  // by itself, at that place

  void WriteXml(CZR_XmlWriter& writer) const;         // attributes, as projects have them
  void WriteLayoutXml(CZR_XmlWriter& writer) const;   // an element of the cutter's settings
  void ReadLayoutXml(const CZR_XmlElement& element);  // what is damaged stays as it is

  friend bool operator==(const CZR_VyrnRegMarks&, const CZR_VyrnRegMarks&) = default;

 private:
  bool IsSecond(MarkPlacement placement) const { return placement == m_layout->secondPlacement; }

  const MarkLayout* m_layout;
  MarkValues m_values;
  MarkValues m_others;  // of the first layout while the second is in use, and the other way round
  CZR_String m_name;
};
