// Moves the selected objects, or selected nodes, by a distance, or puts the top left corner of their box at a place.
#pragma once

#include "core/settings/groups/ArrangeSettings.h"
#include "tools/dialogs/TransformDialog.h"

class CZR_VyrnObjectMoveDialog : public TransformDialog {
 public:
  static constexpr char kLayout[] = "CZRNS_VyrnObjectMoveWindowController";
  enum class Moved { Objects, Nodes };
  explicit CZR_VyrnObjectMoveDialog(CZR_VyrnWorkspaceUI& workspace, Moved moved = Moved::Objects);

 private:
  void InitControls() override;
  void Transform(CZR_UndoAction_Vyrn& action, bool isFinal) override;
  // The values that move nothing.
  Point GetInPlace(MoveMode mode) const { return mode == MoveMode::Offset ? Point{} : m_start; }
  void SelectNodes();

  // A selected node by its place: when an Apply is undone, other nodes stand there.
  struct NodePlace {
    std::int64_t object;
    std::size_t path, node;
  };
  std::vector<NodePlace> m_nodes{};
  const Moved m_moved;
  const Point m_start;  // inches: the corner at first
  MoveMode m_mode;
  Point m_typed;
};
