// Welding and its like as the commands do them: the result takes the place of the inputs. Null: the page is as it was.
#pragma once

#include "pathops/Booleans.h"

inline CZR_VyrnObject* Place(ObjectSpan inputs, Combined made) {
  return made.result ? ZR_ReplaceWith(inputs, *made.anchor, std::move(made.result)) : nullptr;
}

inline CZR_VyrnObject* WeldObjects(ObjectSpan objects, bool simplify) {
  const ObjectList inputs = ZR_WithoutPictures(objects);
  return Place(inputs, ZR_BuildWeld(inputs, simplify));
}

inline CZR_VyrnObject* CombineObjects(ObjectSpan objects, PairOp op, bool simplify) {
  const ObjectList inputs = ZR_WithoutPictures(objects);
  return Place(inputs, ZR_BuildCombined(inputs, op, simplify));
}
