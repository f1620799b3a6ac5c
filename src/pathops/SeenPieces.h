// Which of the shapes that are seen are one piece, and the outline along which each piece is cut.
#pragma once

#include "geometry/BoxTree.h"
#include "pathops/SeenAreas.h"
#include "pathops/SeenShapes.h"

class DrawnCurves;

namespace Seen {

class Pieces {
 public:
  // Shapes come from the back, with what is seen of them; `others` are of other jobs. Each tree has the boxes of its
  // shapes. All of them must outlive the pieces.
  Pieces(const std::vector<Shape>& shapes, const BoxTree& tree, const std::vector<Shape>& others,
         const BoxTree& otherTree);

  void JoinCrossing();  // shapes of one color whose edges cross
  // Joins the parts of a drawing that touch, or only counts them. Gives how many do.
  std::size_t JoinTouching(bool onlyCount);
  // Puts each piece in the place of its rearmost shape. Shapes of a piece that cannot be made are cut as drawn.
  void Replace(SeenShapes& found) const;

 private:
  using Numbers = std::vector<std::size_t>;
  using Areas = std::vector<std::optional<IntPolygons>>;  // by PieceOf; none: the piece is one shape, with its own line

  bool IsEdgeCovered(const Shape& behind, const Shape& front) const;
  bool AreOnePiece(const Shape& behind, const Shape& front) const;
  std::vector<Numbers> FindTouching() const;
  bool AreParts(const Numbers& members) const;
  std::vector<Numbers> ListChanged() const;
  PieceList ListDrawn() const;
  void CloseGaps(IntPolygons& area, const Numbers& piece) const;
  IntPolygons FindLinesWithin(const IntPolygons& area, const Numbers& piece) const;
  IntPolygons FindDrawnByOthers(const IntPolygons& area, const Numbers& piece, const Areas& areas) const;
  void LeaveToOtherPens(IntPolygons& area, IntPolygons& lines, const Numbers& piece, const Areas& areas) const;
  std::optional<IntPolygons> UniteSeen(const Numbers& piece) const;
  std::optional<ObjectPtr> Make(const Numbers& piece, const Areas& areas, const DrawnCurves& curves) const;
  std::size_t PieceOf(std::size_t shape) const;

  const std::vector<Shape>&m_shapes, &m_others;
  const BoxTree &m_tree, &m_otherTree;
  // For each shape another one of its piece, or itself. PieceOf follows them to the piece's number.
  Numbers m_piece;
};

}  // namespace Seen
