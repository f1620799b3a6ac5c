// Lays the objects of a page close together on a sheet, by their hulls.
#pragma once

#include <memory>
#include <random>

#include "pathops/Inputs.h"

class CZR_VyrnProgress;

struct CZR_VyrnNestOptions {
  Point corner{};  // of the sheet on the mat: inches, like its size and the spacing
  Point sheet{1, 1};
  double spacing = 0.1;   // between parts; half of it is left at the sheet's edges
  int rotations = 4;      // the number of angles, in equal steps
  int hullAccuracy = 10;  // up to 100; below 20 hulls are convex
  bool ungroup = false, selectionOnly = false;

  friend bool operator==(const CZR_VyrnNestOptions&, const CZR_VyrnNestOptions&) = default;
};

// The page must not change while it lives.
class CZR_VyrnObjectUtilsNest {
 public:
  CZR_VyrnObjectUtilsNest(CZR_VyrnPage& page, const CZR_VyrnNestOptions& options);
  const CZR_VyrnNestOptions& GetOptions() const { return m_options; }

  // Only reads the page. Tries until all fits, also with finer outlines than were chosen; after 5 seconds no more.
  // Keeps the attempt that has placed the most; rows and columns, if they take less room. False: cancelled.
  bool Run(std::mt19937& random, CZR_VyrnProgress* progress = nullptr);
  std::size_t CountUnplaced() const;
  PieceList BuildPreview() const;  // copies, as Apply would leave them
  void Apply();                    // once; what is not placed comes to lie beside mat and sheet
  // To be called before Apply, which then moves copies on the new page, and leaves this page as it is.
  void CopyToNewPage();

 private:
  struct Part {
    CZR_VyrnObject* object;
    std::optional<std::size_t> holder{};  // the part that it lies in, and moves with
    bool isPlaced = false;                // on the sheet
    CZR_Matrix move{};                    // to its place there, or beside it
  };

  void LayAside();
  void AddParts(CZR_VyrnObject& input);
  void Ungroup();

  CZR_VyrnNestOptions m_options;
  Point m_mat;  // inches
  ObjectList m_inputs;
  std::vector<Part> m_parts;
};
