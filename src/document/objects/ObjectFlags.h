// Kinds of objects, and all flags and values of their attributes, with the numbers that files store.
#pragma once

#include "core/Flags.h"

class CZR_Color;

enum class ObjectKind : int {
  Object = 0,
  Group = 1,
  Shape = 2,
  Glyph = 5,
  HiliteBox = 6,
  Text = 8,
  Path = 10,    // carries a text
  Stones = 11,  // rhinestones and lattices
  Image = 13,   // and patterns
  Folder = 16,
  GroupPath = 17,
  Root = 18,
  Pierce = 20,
  Dash = 21,
  Canvas = 22,
  NestClipper = 9000,
};

// What an attribute can be. Mixed is only ever answered for several objects; setting it changes nothing.
enum class FillType : int { None, Color, Pattern, Gradient, Mixed };
enum class FillRule : int { EvenOdd, Winding };  // what sub-paths that overlap fill
enum class StrokeType : int { None, Color, Pen, Mixed };
enum class StrokeCap : int { Butt, Round, Square };
enum class StrokeJoin : int { Miter, Round, Bevel };
enum class CutDrawType : int {
  Cut,
  Draw,
  Score,
  PrintCutCut,
  PrintCutPrint,
  ColorLayerKeyCut,
  FlexCut,
  FlexCutKov,
  Creasing,
  None,
  Mixed
};
enum class OutlineStyle : int { Normal, Shadow, Blackout, ShadowBlackout, Mixed };
enum class ShadowType : int { Straight, Rounded, Pointed, Mixed };
enum class RotateType : int { Angle, Skew, Mixed };  // Skew: by an angle of its own
enum class ClipMode : int { None, Path, Mask };      // how a group's frontmost member hides the others
// As PDF's blend modes are numbered. They are kept; what is drawn covers what lies below it.
enum class Compositing : int { Normal, Multiply };

// How an object leaves its parent. It may be dropped then: undo has kept a copy.
enum class Leaving {
  InPlace,        // stays where it is on the mat
  WithOwnMatrix,  // keeps its matrix
  ToReturn,       // in place, and faster, without that copy: it is back on its page before the edit ends
};
enum class Stacking { Front, Forward, Backward, Back };

enum class DataIds { First, Second };  // two lists of numbers of the design that an object was made from

enum class DuplicateFlags : unsigned { None = 0, Geometry = 1, KeepId = 2 };

enum class CopyFlags : unsigned {
  None = 0,
  Stroke = 1,
  Fill = 2,
  Effects = 4,
  Names = 0x10,
  Shadow = 0x20,
  Style = 0x40,
  Layer = 0x100,  // visible, locked, its colour
  Holes = 0x800,  // of Effects only those that are holes
  CutPreset = 0x1000,
  All = 0xFFFF,
  Always = 0x10000,      // in the attribute table: whatever the caller asks for
  LeavesOnly = 0x20000,  // in the table: not from an object that has children
  Outline = 0x40000,     // in the table: with the outline, wherever that goes
};

enum class TransformFlags : unsigned {
  None = 0,          // shown until the next transform, which starts from the stored matrix again
  MatrixOnly = 1,    // nodes stay where they are
  Bake = 2,          // ApplyMatrix: the result becomes the geometry, and the matrix the identity
  Store = 4,         // the matrix becomes the object's own
  CommitFirst = 8,   // with Bake: start from what is shown
  CommitAfter = 16,  // MapPoints: the result becomes the geometry
};

// Which results stand for an object; the first that it has does.
enum class RenderFlags : unsigned {
  None = 0,
  Effects = 1,  // but for holes
  Holes = 2,    // an effect that is
  Style = 4,    // its shadow: what is drawn
  All = 7,
};

// What the result of an effect is; all else follows from it (see EffectSettings).
enum class EffectLook {
  None,
  Areas,   // an outline like that of the object, and with its look
  Stones,  // round holes, each with a stone in the colour of the fill
  Lines,   // strokes in place of the fill
  Holes,   // along the outline, in black
};

enum class DrawFlags : unsigned {
  None = 0,
  Stroke = 1,
  Fill = 2,
  Members = 4,                  // groups: without it nothing is drawn
  CallerFill = 8,               // black when the caller gives none
  CallerStroke = 0x10,          // the object's own when the caller gives none
  PreviewFill = 0x20,           // paler
  Nodes = 0x40,                 // with their markers
  SmallMarkers = 0x80,          // of the nodes
  LayerColor = 0x200,           // outlines in the colour of the layer
  NoRhinestones = 0x400,        // the object itself instead
  Hairline = 0x1000,            // whatever the stroke's width
  CutPreview = 0x2000,          // colours by what the cutter does
  OutlineAll = 0x4000,          // grey where there is no stroke
  EndMarkers = 0x8000,          // where outlines start and end
  Hidden = 0x10000,             // hidden objects too
  NoEffects = 0x20000,          // the object itself instead
  NoPenUnderlay = 0x40000,      // below strokes of pens
  SkipScored = 0x80000,         // for output, like the next
  FullResolution = SkipScored,  // pictures with all their pixels
  PathOnly = 0x100000,          // the outline stays in the context, unpainted
  OnlySelected = 0x200000,
  OnlyUnselected = 0x400000,
  Luminance = 0x1000000,  // black, as strong as the colour is bright
};

struct DrawColors {
  const CZR_Color* fill = nullptr;  // null: see DrawFlags
  const CZR_Color* stroke = nullptr;
  double previewFill = 0.8;    // how strong DrawFlags::PreviewFill is
  bool openPathsApart = true;  // of filled objects: open sub-paths are not filled, unless the object says so
  bool isOnMat = false;        // lines thinner than a pixel are a pixel wide
};

enum class PickFlags : unsigned {
  None = 0,
  Touching = 0x100,  // instead of wholly inside
};
