// Kinds of objects, and all flags and values of their attributes, with the numbers that files store.
#pragma once

#include "core/Flags.h"

class CZR_Color;

// The numbers are as old as the program, and only reports show them (Report.h).
enum class ObjectKind : int {
  Object = 0,
  Group = 1,
  Shape = 2,
  Glyph = 5,  // a letter of a text
  Text = 8,
  Stones = 11,     // rhinestones and lattices
  Image = 13,      // images, and what patterns make
  Folder = 16,     // a layer, or what came from one file
  GroupPath = 17,  // a text and the path that it runs along
  Root = 18,       // the top of a page's tree
  Pierce = 20,     // holes along an outline
  Dash = 21,       // the dashes of an outline
  Canvas = 22,     // a canvas template: see VyrnObjectCanvas.h
};

// What an attribute can be. Mixed is only ever answered for several objects; setting it changes nothing.
enum class FillType : int { None, Color, Pattern, Gradient, Mixed };
enum class FillRule : int { EvenOdd, Winding };  // how overlapping sub-paths are filled
enum class StrokeType : int { None, Color, Pen, Mixed };
enum class StrokeCap : int { Butt, Round, Square };
enum class StrokeJoin : int { Miter, Round, Bevel };
enum class CutDrawType : int {
  Cut,
  Draw,              // with a pen
  Score,             // a line to fold along: pressed, or cut in dashes
  PrintCutCut,       // cut around a printed picture, and not printed itself
  PrintCutPrint,     // printed, and not cut
  ColorLayerKeyCut,  // a key: cut from each film, by which the films are laid on each other
  FlexCut,           // perforated, as cutters of Summa do it
  FlexCutKov,        // perforated, as cutters of KOV do it
  Creasing,          // pressed with a creasing tool
  None,              // neither cut, drawn nor engraved, as a photograph of the mat
  Mixed
};
// Shadow: the outline is grown outwards. Blackout: it has no holes.
enum class OutlineStyle : int { Normal, Shadow, Blackout, ShadowBlackout, Mixed };
constexpr bool ZR_HasShadow(OutlineStyle style) {
  return style == OutlineStyle::Shadow || style == OutlineStyle::ShadowBlackout;
}
enum class ShadowType : int { Straight, Rounded, Pointed, Mixed };
enum class RotateType : int { Angle, Skew, Mixed };  // Skew: the two axes turn by different angles
// How a group's frontmost member hides the others. Path: outside its outline. Mask: there too, and where it is dark.
enum class ClipMode : int { None, Path, Mask };
// Numbered as PDF's blend modes. The mode is kept, but not drawn: objects cover what lies below them.
enum class Compositing : int { Normal, Multiply };

// How an object leaves its parent. The caller may then destroy it: undo has a copy.
enum class Leaving {
  InPlace,        // keeps its place on the mat
  WithOwnMatrix,  // keeps its matrix
  ToReturn,  // as InPlace, but faster, without the copy for undo: the object is back on its page before the edit ends
};
enum class Stacking { Front, Forward, Backward, Back };

enum class DataIds { First, Second };  // lists of numbers that library designs give to the objects made from them

enum class DuplicateFlags : unsigned {
  None = 0,      // only attributes
  Geometry = 1,  // also the outline, the matrix, results and members
  KeepId = 2
};

enum class CopyFlags : unsigned {
  None = 0,
  Stroke = 1,
  Fill = 2,
  Effects = 4,
  Names = 0x10,
  Shadow = 0x20,
  Style = 0x40,
  Layer = 0x100,  // visibility, lock and colour
  Holes = 0x800,  // as Effects, but only effects that are holes
  CutPreset = 0x1000,
  All = 0xFFFF,
  Always = 0x10000,      // in the attribute table: copied whatever the caller asks for
  LeavesOnly = 0x20000,  // in the attribute table: not copied from an object with children
  Outline = 0x40000,     // in the attribute table: copied wherever the outline is
};

// What becomes of a transformed object: its original nodes, its matrix, and what is shown, which is both together.
enum class TransformFlags : unsigned {
  None = 0,          // the result is only shown; the next transform starts from the stored matrix again
  MatrixOnly = 1,    // the matrix changes, and is not shown yet
  Bake = 2,          // ApplyMatrix: the result becomes the geometry, and the matrix the identity
  Store = 4,         // the result becomes the object's matrix
  CommitFirst = 8,   // with Bake: start from what is shown
  CommitAfter = 16,  // MapPoints: the result becomes the geometry
};

// The results that may be shown in place of an object; the first of these that it has is.
enum class RenderFlags : unsigned {
  None = 0,
  Effects = 1,  // effects, except holes
  Holes = 2,    // effects that are holes
  Style = 4,    // the shadow layer
  All = 7,
};

// What the result of an effect looks like; how it is drawn, cut and edited follows from that (see EffectSettings).
enum class EffectLook {
  None,
  Areas,   // an outline that has the object's look
  Stones,  // round holes, each with a stone in the colour of the fill
  Lines,   // strokes in place of the fill
  Holes,   // along the outline, in black
};

enum class DrawFlags : unsigned {
  None = 0,
  Stroke = 1,
  Fill = 2,
  Members = 4,                  // draws groups by their members; without it they are not drawn
  CallerFill = 8,               // fills with DrawColors::fill, or black if that is null
  CallerStroke = 0x10,          // strokes with DrawColors::stroke, or the object's own colour if that is null
  PreviewFill = 0x20,           // fills are paler: see DrawColors::previewFill
  Nodes = 0x40,                 // draws nodes as markers
  SmallMarkers = 0x80,          // node markers are smaller
  LayerColor = 0x200,           // strokes have the layer's colour
  NoRhinestones = 0x400,        // draws an object with rhinestones without them
  Hairline = 0x1000,            // strokes are a hairline, whatever their width
  CutPreview = 0x2000,          // colours tell what the cutter does
  OutlineAll = 0x4000,          // objects without a stroke get a grey one
  EndMarkers = 0x8000,          // marks where outlines end
  Hidden = 0x10000,             // draws hidden objects, too
  NoEffects = 0x20000,          // draws objects without their effects
  NoPenUnderlay = 0x40000,      // draws nothing pale below strokes of pens
  SkipScored = 0x80000,         // leaves out lines to be scored
  FullResolution = SkipScored,  // the same bit, since output wants both: draws pictures with all their pixels
  PathOnly = 0x100000,          // adds the outline to the context's path, and does not paint it
  OnlySelected = 0x200000,
  OnlyUnselected = 0x400000,
  Luminance = 0x1000000,  // draws in black, as strong as the colour is bright
};

struct DrawColors {
  const CZR_Color* fill = nullptr;  // null: see DrawFlags
  const CZR_Color* stroke = nullptr;
  double previewFill = 0.8;    // how strong DrawFlags::PreviewFill is
  bool openPathsApart = true;  // open sub-paths of filled objects are not filled, unless the object says so
  bool isOnMat = false;        // on the mat, lines thinner than a pixel are drawn a pixel wide
};

enum class PickFlags : unsigned {
  None = 0,
  Touching = 0x100,  // also what the area only touches
};
