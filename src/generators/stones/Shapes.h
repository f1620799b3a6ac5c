// What stones look like: the drawings in res/Rhinestones.
#pragma once

#include "core/text/String.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"

class CZR_Color;
class CZR_DrawContext;

class StoneShape {
 public:
  StoneShape(CZR_String name, ObjectPtr drawing);

  const CZR_String& GetName() const { return m_name; }  // of its file
  // One in each hole. The tint is mixed into all that is not white. Many threads may draw at once.
  void Draw(CZR_DrawContext& context, std::span<const CZR_DoubleRect> holes, const CZR_Color* tint) const;

 private:
  CZR_String m_name;
  ObjectPtr m_drawing;
  std::vector<CZR_VyrnObject*> m_facets;
};

// Read when they are first asked for, by a thread that may make objects. The default one is the first.
const std::vector<StoneShape>& ZR_GetStoneShapes();
const StoneShape* ZR_FindStoneShape(std::string_view name);  // else the first; null: there is none at all
