// A canvas template: the outline of an article, such as a shirt, that lies below a page's objects to show how a design
// will look on it. One record says where it lies and how it is filled.
#pragma once

#include "core/files/Path.h"
#include "document/objects/VyrnObjectGroup.h"

struct CZR_VyrnCanvasSource {
  enum class Kind : int { L, F };  // kept for the files that have it, and named as there
  using enum Kind;

  CZR_String viewName{}, sizeName{};           // which picture of the article (front, back), and its size
  double x = 0, y = 0, width = 1, height = 1;  // inches
  double angle = 0;                            // degrees
  std::int64_t id = 0;
  Kind kind = L;
  bool keepRatio = false;
  bool flipHorizontal = false, flipVertical = false;
  bool useFillColor = true;
  CZR_Color fillColor{0.9, 0.9, 0.9};

  void SetAngle(double degrees);             // stored as 0 to 360
  void SetSize(double across, double down);  // and removes flips
  // False: the size is below a tenth of an inch, and stays. With keepRatio the other side follows.
  bool SetWidth(double inches) { return SetSide(width, height, inches); }
  bool SetHeight(double inches) { return SetSide(height, width, inches); }
  friend bool operator==(const CZR_VyrnCanvasSource&, const CZR_VyrnCanvasSource&) = default;

 private:
  bool SetSide(double& side, double& other, double inches) const;
};

class CZR_VyrnObjectCanvas : public CZR_VyrnObjectGroup {
 public:
  CZR_VyrnObjectCanvas() : CZR_VyrnObjectGroup(ObjectKind::Canvas) {}
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectCanvas>(); }

  void ApplyCanvasSettings(const CZR_VyrnCanvasSource& source);  // undoes the last record's rotation first
  void RestoreCanvasSource(const CZR_VyrnCanvasSource& source);  // readers: the object lies already as it says
  const CZR_VyrnCanvasSource& GetCanvasSource() const { return m_source; }
  void SetCanvasPath(const CZR_Path& path) { m_path = path; }  // the file of the template
  const CZR_Path& GetCanvasPath() const { return m_path; }

 private:
  CZR_VyrnCanvasSource m_source;
  CZR_Path m_path;
  double m_appliedRotation = 0;
};
