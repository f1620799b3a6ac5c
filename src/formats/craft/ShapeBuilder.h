// What the readers of this folder draw into. It keeps hostile files within bounds: after a failure, or Cancel, all
// goes on harmlessly, and Finish gives nothing.
#pragma once

#include "document/objects/Attributes.h"
#include "document/objects/ObjectPtr.h"
#include "formats/base/VyrnObjectImporter.h"
#include "geometry/Matrix.h"
#include "geometry/bezier/CubicBezier.h"

class CZR_BitReaderLittleEndian;
class CZR_Image;
class CZR_VyrnPathList;
class Picture;

class ShapeBuilder {
 public:
  static constexpr std::size_t kMostObjects = 500'000, kMostPoints = 5'000'000, kDeepest = 64;

  // Points and boxes are given in the file's units, which the matrix turns into those of a page.
  ShapeBuilder(CZR_VyrnObjectImporter& importer, ObjectKind root, const CZR_Matrix& toUnits);
  void SetMatrix(const CZR_Matrix& toUnits) { m_toUnits = toUnits; }
  // For files whose shapes are read one by one: an impossible number, or one far off, costs its shape, not the drawing.
  void LeaveOutImpossible() { m_leavesOutImpossible = true; }

  void Fail(TextId problem = Text::kFileDamaged);  // the first problem counts
  void FailShape();                                // leaves out the shape that has begun: its numbers are impossible
  bool HasStopped() const { return m_hasFailed || m_importer.IsCancelled(); }
  // A count of things of at least that many bytes each. Where the file cannot hold them: a failure, and 0.
  std::size_t CheckCount(const CZR_BitReaderLittleEndian& reader, long count, std::size_t bytesEach);
  ImportReport& GetReport() { return m_importer.m_report; }

  void BeginGroup(const CZR_String& name = {});
  CZR_VyrnObject* EndGroup();  // null: the group was empty, and is removed
  CZR_VyrnObject& Add(ObjectPtr object);
  // Null: the picture is counted as left out.
  CZR_VyrnObject* AddPicture(const CZR_Image& image, const CZR_DoubleRect& box);
  void Fit(CZR_VyrnObject& object, const CZR_DoubleRect& box);  // a side without a length stays as long as it is

  CZR_VyrnObject& BeginShape();  // ends the one before it
  CZR_VyrnObject* GetShape() const { return m_shape; }
  void EndShape();
  void DropEmptyShape();  // like EndShape, but removes a shape without an outline

  // These begin a shape if there is none. A sub-path that is not ended is closed if its ends meet.
  void MoveTo(Point to);
  void LineTo(Point to);  // starts a sub-path where there is none
  void CurveTo(Point control1, Point control2, Point to);
  void AddCurves(std::span<const CZR_CubicBezier> curves);  // start a sub-path, where there is none, at the first one
  void AddPolyline(std::span<const Point> points, PathEnd end);
  void AddEllipse(Point center, Point radii);
  void EndPath(PathEnd end);
  Point GetPen() const { return m_pen; }

  // Null, and the report says why, unless something can be drawn. What lies too far off is moved to the origin.
  ObjectPtr Finish();

 private:
  CZR_VyrnPathList& GetPaths();
  Point ToUnits(Point point);
  void LeaveOutStrays();
  bool CanDraw() const { return !m_hasFailed && !m_isImpossible; }

  CZR_VyrnObjectImporter& m_importer;
  CZR_Matrix m_toUnits;
  ObjectPtr m_root;
  std::vector<CZR_VyrnObject*> m_groups;  // that are open, from the root on
  CZR_VyrnObject* m_shape = nullptr;
  Point m_pen{};
  std::size_t m_objects = 0, m_points = 0;
  bool m_hasCurves = false, m_hasFailed = false;
  bool m_leavesOutImpossible = false, m_hasLeftOut = false;
  bool m_isImpossible = false;  // the shape that is being drawn will be left out
};
// Fills a shape with tiles of the picture's own size times the scale, from that origin (inches). False: there is no
// picture, or its size makes no sense.
bool ZR_FillWithPattern(CZR_VyrnObject& shape, const std::shared_ptr<const Picture>& picture, double scale,
                        Point origin);
CZR_String ZR_FromWindowsText(std::string_view text);  // a byte a letter, as western Windows has them
// Makes a picture of pixels that have a byte each for blue, green and red, and maybe more; rows from the top. What the
// bytes do not reach stays black.
CZR_Image ZR_FromWindowsPixels(const Bytes& bytes, long width, long height, long pixelBytes, long rowBytes);
