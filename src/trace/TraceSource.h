// A picture that is to be traced, and where its pixels lie on the page.
#pragma once

#include <optional>

#include "document/objects/ObjectPtr.h"
#include "draw/Image.h"
#include "geometry/Matrix.h"

class CZR_VyrnPage;

struct TraceSource {
  static std::optional<TraceSource> FromFile(const CZR_Path& file);
  static std::optional<TraceSource> FromObject(const CZR_VyrnObject& object);  // as it is seen; none: it is no picture

  // That part of it as an object, which lies where its pixels do. Null: it cannot be read any more.
  ObjectPtr MakeImageObject(const CZR_Rect& pixels) const;
  bool IsFile() const { return !file.IsEmpty(); }

  CZR_Image image{};  // 32 bits a pixel: the colours as they look on white paper, and the alpha that they had
  CZR_Matrix toPage{};
  CZR_String name{};
  CZR_Path file{};
};

const CZR_VyrnObject* ZR_FindBackgroundPicture(const CZR_VyrnPage& page);  // null: it has none
