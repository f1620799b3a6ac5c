// The small picture inside a project file, which folders and the library show: the mat with what lies on it.
#pragma once

#include <optional>

#include "core/Bytes.h"
#include "draw/DrawContext.h"

class CZR_VyrnDocument;
class CZR_VyrnPage;

class CZR_VyrnProjectPreviewRenderer {
 public:
  void Render(const CZR_VyrnDocument& document);  // comes first: the empty mat, in whole inches
  void DrawPage(const CZR_VyrnPage& page);
  std::optional<Bytes> EncodePng(long width, long height) const;  // the largest that fits

 private:
  void DrawFrame();
  void DrawGrid();
  void DrawUsableArea(double left, double top);
  void DrawTicks();
  void DrawMarks(bool isVertical);
  void Line(double x1, double y1, double x2, double y2);

  CZR_DrawContext m_context;
  long m_columns = 0, m_rows = 0;  // inches
  double m_width = 0, m_height = 0;
};
