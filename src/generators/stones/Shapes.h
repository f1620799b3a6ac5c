// The looks of stones, from the drawings in res/Rhinestones.
#pragma once

#include "core/text/String.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"

class CZR_Color;
class CZR_DrawContext;

class StoneShape {
 public:
  StoneShape(CZR_String name, ObjectPtr drawing);

  const CZR_String& GetName() const { return m_name; }  // the file's name
  // Draws a stone in each hole. The tint colours all that is not white. Many threads may draw at once.
  void Draw(CZR_DrawContext& context, std::span<const CZR_DoubleRect> holes, const CZR_Color* tint) const;

 private:
  CZR_String m_name;
  ObjectPtr m_drawing;
  std::vector<CZR_VyrnObject*> m_facets;
};

// They are read at the first call, which may come from any thread that may make objects. The first one is the default.
const std::vector<StoneShape>& ZR_GetStoneShapes();
const StoneShape* ZR_FindStoneShape(std::string_view name);  // or else the first; null: there are none
