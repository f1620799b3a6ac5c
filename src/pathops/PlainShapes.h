// Texts, dashes, shadows and effects as plain shapes: converted, copied, and broken into their sub-paths.
#pragma once

#include "document/objects/Attributes.h"
#include "pathops/Inputs.h"

ObjectPtr ZR_BuildDashes(const CZR_VyrnObject& object);  // null: its stroke is solid
// With another pattern than its own, as folds are cut. Null is a solid line, too.
ObjectPtr ZR_BuildDashes(const CZR_VyrnObject& object, const CZR_VyrnStrokePattern* pattern);
// The outline that stands for a shape or letter, with its look and name.
ObjectPtr ZR_PlainShape(const CZR_VyrnObject& leaf);
// Whether letters that overlap are cut as one piece, as a word in a joined script. Whatever makes shapes of letters
// must make one shape of these.
bool ZR_AreCutAsOne(const CZR_VyrnObject& a, const CZR_VyrnObject& b);
PieceList ZR_JoinLetters(const PieceList& pieces);    // puts such a shape in the place of the first of them
PieceList ZR_GetLetters(const CZR_VyrnObject& text);  // joined; also blank ones, but none beyond its path
// A Group or Folder with a shape for each of these; dashes become sub-paths.
ObjectPtr ZR_ConvertText(const CZR_VyrnObject& text, ObjectKind container);

// In their place; groups stay. Gives what stands for the objects afterwards.
ObjectList ZR_ConvertToPaths(ObjectSpan objects, ObjectKind textContainer = ObjectKind::Group);

struct CZR_VyrnShapeCopyOptions {
  std::optional<FlattenOptions> flatten{};  // of shapes
  bool keepContainers = true;               // as folders; else all lies directly in the result
  bool alwaysGroup = false;                 // also around a single copy
  bool pictures = false;                    // as they are, with the lines that are cut around them; else left out
};
// A group of plain shapes. Null: there was nothing to copy.
ObjectPtr ZR_CopyShapes(ObjectSpan objects, const CZR_VyrnShapeCopyOptions& options = {});

// In their place: a folder with a shape for each sub-path. What has only one stays. Gives the folders.
ObjectList ZR_BreakApart(ObjectSpan objects);
ObjectPtr ZR_BrokenApart(const CZR_VyrnObject& object);  // that folder, of a shape or a text; null: it would stay
// One folder with all those shapes of all in the object, or the only shape. Not called yet.
ObjectPtr ZR_BreakApartIntoFolder(const CZR_VyrnObject& object);

// The only member; the container itself, if it has none or several; null stays null.
ObjectPtr ZR_UnwrapLoneMember(ObjectPtr container);
