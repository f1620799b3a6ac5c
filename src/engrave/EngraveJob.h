// What one laser job is made of, and where the page lies in the engraver's field.
#pragma once

#include <map>
#include <set>

#include "cutting/jobs/VyrnCutJob.h"
#include "document/DocumentMat.h"
#include "engrave/VyrnEngravePreset.h"
#include "geometry/Matrix.h"

// A mat keeps the size that it has when it lies horizontally, and a laser takes it upright: the field is as wide as
// that size is high. Its x is the way of the head, its y that of the rows.
Point ZR_GetEngraveField(const DocumentMat& mat);       // inches
CZR_Matrix ZR_TurnPageToField(const DocumentMat& mat);  // from units to inches

struct EngraveJob {
  // The job's objects must outlast it; the rest is copied.
  EngraveJob(const CZR_VyrnCutJob& job, const DocumentMat& mat, const CZR_VyrnEngravePreset& chosen,
             CZR_Point<long> resolution);

  bool IsEmpty() const { return rasterObjects.empty() && vectorObjects.empty(); }
  // Inches, from a point of the field to where it is burnt: on the bed, or from where the head waits, if the job has no
  // start point.
  Point GetOffset() const;

  CZR_VyrnEngravePreset preset;
  CZR_Point<long> dpi;
  Point field;
  std::vector<const CZR_VyrnObject*> rasterObjects{}, vectorObjects{};  // back to front; some are in both
  std::vector<std::vector<Point>> opened{};                             // see CZR_VyrnCutJob
  std::vector<CZR_DoubleRect> pieces{};  // units: around what is cut out, also where another job does it
  CZR_DoubleRect reach{};                // units: the page, or the job's tile of it
  CZR_DoubleRect bounds{};               // units: of raster and vector objects, within `reach`
  Point middle{};                        // units: the point by which the job is placed
  CZR_Matrix toField{};                  // from units to inches: mirrored, and corrected

 private:
  Point FindMiddle(const CZR_VyrnCutJob& job) const;
  void MirrorAndCorrect(const CZR_VyrnCutJob& job, const DocumentMat& mat);  // toField, as the preset says
};

// The box of the object's curves, without their width.
CZR_DoubleRect ZR_GetOutlineBounds(const CZR_VyrnObject& object);
CZR_DoubleRect ZR_CommonBox(const CZR_DoubleRect& a, const CZR_DoubleRect& b);  // flat where the boxes do not meet
// What clipping and masking groups leave of the object's box. None: nothing, or it is itself what clips.
std::optional<CZR_DoubleRect> ZR_GetShownPart(const CZR_VyrnObject& object, CZR_DoubleRect box);

// The pen that engraves the object: the first one, or in the mode by colour the one of the colour that is seen.
// Pictures and what else has colours of several pens take the first there, too.
std::size_t ZR_FindRasterPen(const CZR_VyrnObject& object, const CZR_VyrnEngravePreset& preset);

// Lines that are cut through where a stamp should print: edges of what is engraved, and frames within a piece.
std::vector<const CZR_VyrnObject*> ZR_FindCutsInStamps(const EngraveJob& job);

// The colours that the job's pens take, each 0x00BBGGRR.
std::map<std::size_t, std::set<unsigned>> ZR_ListPenColors(const EngraveJob& job);

double ZR_GetBurn(const CZR_VyrnEngravePen& pen);  // energy on a length of line; only to compare pens
// The pen that burns most. If another is as strong as the first pen, which burns the fills, it is the other.
std::size_t ZR_FindCuttingPen(const CZR_VyrnEngravePenPalette& pens);

// Which of a job's lines only mark the material: their pen burns far less than the job's strongest one.
std::function<bool(const CZR_VyrnObject&)> ZR_FindScoredLines(std::span<const CZR_VyrnObject* const> lines,
                                                              const CZR_VyrnEngravePreset& preset);
