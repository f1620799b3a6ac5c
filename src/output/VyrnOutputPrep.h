// The pass before all output: leaves out what clipping groups hide, welds what is marked for it, turns dash patterns
// into dashes, and keeps all inside an area. It only reads the page, which must stay as it is meanwhile; what it makes
// lives until its next run or its end.
#pragma once

#include <functional>
#include <span>
#include <unordered_set>
#include <vector>

#include "core/Flags.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"
#include "pathops/OverlapClusters.h"

class CZR_VyrnPage;

// What is wanted of the members of clipping groups.
enum class ClippedAs {
  Pieces,   // filled ones end along the edge; what clips is cut only as the edge of a picture
  Strokes,  // only as much of their outlines as is seen, and not what clips
  Pixels,   // as they are, where they can be drawn through their groups, and not what clips
};

struct CZR_VyrnOutputOptions {
  CZR_DoubleRect area{0, 0, 12, 12};  // inches
  Smoothing smoothWelded = false;
  bool weld = true, crop = true, dash = true;
  bool stripes = false;      // thick lines are the areas that one sees, not their middle
  bool joinLetters = false;  // letters of one text become one piece where they overlap, as a word in a joined script
  ClippedAs clipped = ClippedAs::Pieces;
};

enum class OutputFilter : unsigned {
  None = 0,
  NoImages = 1,
  NoOnlyCut = 2,      // without what print and cut only cuts
  NoOnlyPrinted = 4,  // without what it only prints
  OnlySelected = 8,
};

// Whether the user's cutter cannot score, and would cut folds through: they go out as dashes. The start fills it in.
std::function<bool()>& ZR_CutsFoldsAsDashes();

class CZR_VyrnOutputPrep {
 public:
  void Reset();
  // These put the page's objects before those that were added earlier. Null adds nothing.
  void AddCuttableObjects(const CZR_VyrnPage* page);
  void AddPrintableObjects(const CZR_VyrnPage* page);
  void AddCuttableObjectsAndImages(const CZR_VyrnPage* page);
  // Puts objects at the start of the list. Those that it has already are taken out of their old places.
  void PrependUnique(std::span<CZR_VyrnObject* const> objects);

  void Process(const CZR_VyrnOutputOptions& options);

  // They append what goes out, back to front: objects of the page, and new ones that have the look, the cutter's
  // settings, the selection and the tree order of those they stand for. Groups that clip pass all but OnlySelected.
  void CollectPaths(std::vector<CZR_VyrnObject*>& out, OutputFilter filter = OutputFilter::None) const;
  void CollectPathsAndImages(std::vector<CZR_VyrnObject*>& out, OutputFilter filter = OutputFilter::None) const;
  bool IsLetter(const CZR_VyrnObject& output) const;  // true also for several letters that were joined
  std::size_t CountStripes() const { return m_stripes; }

 private:
  void Clip(ClippedAs wanted);
  void Weld(Smoothing smoothing);
  void JoinLetters(Smoothing smoothing);
  std::vector<std::size_t> Unite(std::span<const std::size_t> places, Smoothing smoothing,
                                 AlikeTest areAlike = nullptr);
  void Dash(bool withWelded);
  void Stripe();
  void Crop(const CZR_DoubleRect& units);
  void Replace(CZR_VyrnObject*& output, ObjectPtr with);

  std::vector<CZR_VyrnObject*> m_inputs, m_images;
  std::vector<CZR_VyrnObject*> m_outputs;              // null during a run: nothing goes out for it
  std::unordered_set<const CZR_VyrnObject*> m_joined;  // outputs that are several letters in one
  std::vector<ObjectPtr> m_made;
  std::size_t m_stripes = 0;
};
