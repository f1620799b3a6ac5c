// Contours at a distance from outlines, and bands along open lines.
#pragma once

#include <memory>

#include "pathops/Inputs.h"

struct IntFigure;
struct ShadowShape;

enum class OffsetJoin : int { Square, Round, Miter };  // any other number is Miter, too

inline constexpr OffsetJoin kListedJoins[] = {OffsetJoin::Miter, OffsetJoin::Round, OffsetJoin::Square};  // by dialogs

struct ImageTracing {
  int threshold = 128;      // of 255: what is darker counts
  long cornerPercent = 75;  // 0: nearly every bend becomes a corner; 100: none does
  long speckleSize = 2;     // pixels: specks up to that size are left out

  friend bool operator==(const ImageTracing&, const ImageTracing&) = default;
};

struct CZR_VyrnOffsetParams {
  OffsetJoin join = OffsetJoin::Miter;
  double distance = 1;  // units; below 0: inwards
  double miterLimit = 8;
  bool simplify = true;
  bool dropInner = false;  // sub-paths inside others of their object take no part
  bool skipLocked = false, skipHidden = false;
  std::optional<ImageTracing> traceImages{};  // for the union; none: pictures take no part
  bool framePhotos = false;  // for the union: where there is nothing else, pictures without holes count by their frame
  std::optional<double> thickLine{};  // for the union: strokes of so many units and more count as they look

  friend bool operator==(const CZR_VyrnOffsetParams&, const CZR_VyrnOffsetParams&) = default;
};

// One grey shape around the union of the objects. Null: nothing is left, or it has failed.
ObjectPtr ZR_Offset(ObjectSpan objects, const CZR_VyrnOffsetParams& params);

// Keeps what it has read of the objects for the next preview, so these must not change meanwhile.
class CZR_VyrnObjectUtilsOffset {
 public:
  explicit CZR_VyrnObjectUtilsOffset(ObjectSpan objects);
  ~CZR_VyrnObjectUtilsOffset();

  ObjectPtr Run(const CZR_VyrnOffsetParams& params);  // gives the same as ZR_Offset
  // A black outline for each shape, for each letter or those that then meet, and for what is seen of a cropped picture.
  // None when it has failed.
  void OffsetEach(const CZR_VyrnOffsetParams& params);
  ObjectPtr ShowEach() const;  // all of them as one object, to be drawn
  // Once: these become the objects' outlines. A text becomes a group, and that of which nothing is left is deleted. A
  // cropped picture stays, and is cut along the new line.
  ObjectList ApplyEach();  // the groups

 private:
  struct Read;
  struct Entry;
  void ReadUnited(const CZR_VyrnOffsetParams& params);
  PieceList CollectPieces(const CZR_VyrnOffsetParams& params, bool withPhotos) const;
  void ListEntries(const CZR_VyrnOffsetParams& params);
  void AddLetters(const ObjectList& letters, double distance);

  ObjectList m_objects;
  std::unique_ptr<Read> m_united;
  std::vector<Entry> m_entries;
  // The distance for which m_entries were listed, where there are texts: it says which letters meet.
  std::optional<double> m_listedFor{};
  std::shared_ptr<std::vector<ObjectPtr>> m_results;  // the entries' results; previews show these
  std::optional<CZR_VyrnOffsetParams> m_madeBy;       // the parameters of the results; none: there are no results
};

// For DocumentHooks::shadow. It is built from the nodes' originals, so it is scaled with its object; but that of a
// letter is as wide as it says.
ObjectPtr ZR_BuildShadow(const CZR_VyrnObject& object, const ShadowShape& shape);

// The area that a shape's stroke covers, in its color. None: it has failed; null: it covers nothing.
std::optional<ObjectPtr> ZR_BuildStripe(const CZR_VyrnObject& object, RenderFlags read);
// Each shape in the objects is replaced by the area that its stroke covers, in front of what it fills; texts stay.
// Gives what replaces them.
ObjectList ZR_StrokesToPaths(ObjectSpan objects);
