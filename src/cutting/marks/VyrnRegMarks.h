// Registration marks: printed around the artwork, and found again on the cutter, so that the cut follows the print.
#pragma once

#include <memory>
#include <vector>

#include "core/text/String.h"
#include "cutting/marks/Correction.h"
#include "cutting/marks/Layouts.h"
#include "document/objects/VyrnObject.h"

class CZR_XmlElement;
class CZR_XmlWriter;

// What marks must know of cutter and printer.
struct MarkSetting {
  Point stepsPerInch{1016, 1016};
  CZR_DoubleRect printable{};  // of the printer's upright page, inches
  bool selectedOnly = false;
};

struct BuiltMarks {
  struct CornerMark {
    Corner corner;
    CZR_DoubleRect box{};  // inches
    CZR_String label{};
  };

  CZR_DoubleRect rectangle{};  // inches; its corners carry the marks
  Corners expected{};          // device steps, in the page's directions; also of corners without a mark
  Point stepsPerInch{};
  std::vector<ObjectPtr> shapes{};  // all that is printed, but the labels
  std::vector<CornerMark> corners{};
  Point segment{};  // inches between the marks along the page's x and y; 0: there are only those at the corners
  bool isFixedSheet = false;  // printed beforehand, at places that the cutter knows
  CorrectionKind correction = CorrectionKind::ThreeMarks;

  void Draw(CZR_DrawContext& context, bool forPrint) const;
  void DrawGuideLines(CZR_DrawContext& context, int orientation) const;  // for pictures: where the sheet is fed
  bool CheckFits(const CZR_DoubleRect& printable) const;                 // inches
  // From where the marks were found, in steps; a corner without a mark follows from the others. None: they span
  // nothing.
  std::optional<RegMarkCorrection> CorrectPoint(Corners measured) const;
};

// The user's settings for one layout: a plain value.
class CZR_VyrnRegMarks {
 public:
  explicit CZR_VyrnRegMarks(MarkLayoutId layout) : m_layout(layout) { Reset(); }

  const MarkLayout& GetLayout() const { return ZR_GetMarkLayout(m_layout); }
  const MarkValues& GetValues() const { return m_values; }
  void Reset() { m_values = GetLayout().defaults; }

  // False, and nothing changes: the value is out of the layout's range.
  bool SetThickness(double mm);
  bool SetSize(double mm);
  bool SetOffset(double inches);
  bool SetSegmentX(double mm);
  bool SetSegmentY(double mm);
  bool SetSensitivity(long sensitivity);
  void SetUseSegmentsX(bool use) { m_values.useSegmentsX = use; }
  void SetUseSegmentsY(bool use) { m_values.useSegmentsY = use; }
  void SetOffsetType(MarkOffsetType type) { m_values.offsetType = type; }
  void SetPlacement(MarkPlacement placement) { m_values.placement = placement; }
  void SetEnabled(bool enabled) { m_values.enabled = enabled; }

  // On the main thread. None: they go around the artwork, and there is none.
  std::optional<BuiltMarks> BuildMarkShapes(CZR_VyrnPage& page, const MarkSetting& setting) const;
  void DrawCrossMark(CZR_DrawContext& context, Point inches) const;

  void WriteXml(CZR_XmlWriter& writer) const;         // attributes, as projects have them
  void WriteLayoutXml(CZR_XmlWriter& writer) const;   // an element of the cutter's settings
  void ReadLayoutXml(const CZR_XmlElement& element);  // what is damaged stays as it is

 private:
  MarkLayoutId m_layout;
  MarkValues m_values;
};
