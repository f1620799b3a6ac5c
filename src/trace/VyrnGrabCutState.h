// Separates the subject of a picture from its background, by a rectangle around the subject and by the user's marks.
#pragma once

#include <vector>

#include "draw/Image.h"

class CZR_VyrnProgress;

class CZR_VyrnGrabCutState {
 public:
  void Mark(const CZR_Image& picture, const CZR_Rect& pixels, bool isSubject);  // certain; inside the picture

  // Starts anew if the rectangle has changed, and otherwise refines the last result. The picture must have 32 bits a
  // pixel, and be the same each time. Gives 0 for the subject, and 255 for the background. Empty, and nothing has
  // changed: it was cancelled, or only one of the two was found.
  CZR_Image ExtractForeground(const CZR_Image& picture, const CZR_Rect& around, CZR_VyrnProgress* progress);

 private:
  CZR_Image m_marks;   // 0: no mark; else a label plus 1
  CZR_Image m_labels;  // OpenCV's labels; for a large picture, those of a smaller copy
  CZR_Rect m_around;
};
