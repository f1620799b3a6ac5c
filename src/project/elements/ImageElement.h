// What the element "image" has beyond those of other objects: the picture, embedded or by the name of its file.
#pragma once

#include "project/codec/VyrnVyrpState.h"
#include "project/elements/Fields.h"
#include "raster/Picture.h"

class CZR_VyrnObjectImage;

// Thrown where a project would lose the picture, because neither its working copy nor all its pixels are there any
// more.
struct PictureIsLost {
  CZR_String name;  // of its object
};

void ZR_WriteImage(const CZR_VyrnObjectImage& image, FieldWriter& fields);  // before the attributes of all objects
// After all else of the element. Without a picture it gets the placeholder, and keeps its place and size.
void ZR_ReadImage(CZR_VyrnObjectImage& image, FieldReader& fields, CZR_VyrnVyrpState& state);
// The picture of the oldest elements of images and patterns, which have its bare pixels. Null: there are none, or they
// do not fit their size.
PicturePtr ZR_ReadBarePixels(FieldReader& fields);
