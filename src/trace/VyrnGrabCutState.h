// Tells the subject of a picture from its background: by a rectangle around it, and by the user's marks.
#pragma once

#include <vector>

#include "draw/Image.h"

class CZR_VyrnProgress;

class CZR_VyrnGrabCutState {
 public:
  void Mark(const CZR_Image& picture, const CZR_Rect& pixels, bool isSubject);  // for certain; inside the picture

  // Starts anew when the rectangle is another one, and else refines what it found. The picture has 32 bits a pixel and
  // is the same each time. Gives 0 for the subject and 255 for the rest. Empty, and nothing changed: cancelled, or
  // there is only one of the two.
  CZR_Image ExtractForeground(const CZR_Image& picture, const CZR_Rect& around, CZR_VyrnProgress* progress);

 private:
  CZR_Image m_marks;   // 0, or a label plus 1
  CZR_Image m_labels;  // OpenCV's; of a large picture, those of a smaller copy
  CZR_Rect m_around;
};
