// A picture to be traced, and where its pixels lie on the page.
#pragma once

#include <optional>

#include "document/objects/ObjectPtr.h"
#include "draw/Image.h"
#include "geometry/Matrix.h"

class CZR_VyrnPage;

struct TraceSource {
  static std::optional<TraceSource> FromFile(const CZR_Path& file);
  static std::optional<TraceSource> FromObject(const CZR_VyrnObject& object);  // as it is seen; none: no picture

  // Gives a part of the picture as an object, in its place on the page. Null: the picture cannot be read any more.
  ObjectPtr MakeImageObject(const CZR_Rect& pixels) const;
  bool IsFile() const { return !file.IsEmpty(); }

  CZR_Image image{};  // colours as they look on white paper, and the original alpha, if any
  CZR_Matrix toPage{};
  CZR_String name{};
  CZR_Path file{};
  std::int64_t picture = 0;  // the id of the page's object; 0: it is a file
  std::shared_ptr<const CZR_VyrnObject> original{};  // a copy of that object, in its place on the page
};

const CZR_VyrnObject* ZR_FindBackgroundPicture(const CZR_VyrnPage& page);  // null: it has none
