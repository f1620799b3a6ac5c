/*
 * Moves objects or outline nodes by the difference between the typed values and those that would
 * leave them in place. That one subtraction serves both modes, a new position and an offset. Nodes
 * are remembered by object id and by indexes at construction, and are looked up afresh for each
 * Transform, since undoing an Apply replaces them.
 */
#include "tools/dialogs/VyrnObjectMoveDialog.h"

#include <limits>

#include "canvas/SelectionEdits.h"
#include "core/settings/groups/ArrangeSettings.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

namespace Text {
constexpr TextId kPosition{1190}, kOffset{1191};
}  // namespace Text

// Gives the top left corner, in inches, of the selected points; an entry with a handle counts by
// the handle, not by its anchor. Starting from the largest double lets the first entry set both
// coordinates.
static Point GetNodesPosition(const CZR_VyrnNodeSelection& nodes) {
  constexpr double kFar = std::numeric_limits<double>::max();
  Point corner{kFar, kFar};
  for (const auto& [object, anchor, handle, path] : nodes.GetEntries()) {
    const Point at = (handle ? handle : anchor)->position;
    corner = {std::min(corner.x, at.x), std::min(corner.y, at.y)};
  }
  return corner * (1 / kUnitsPerInch);
}

CZR_VyrnObjectMoveDialog::CZR_VyrnObjectMoveDialog(CZR_VyrnWorkspaceUI& workspace, Moved moved)
    : TransformDialog(workspace, Text::kMove, "bOma"_code),
      m_moved(moved),
      m_start(moved == Moved::Nodes ? GetNodesPosition(m_selection.GetNodes()) : m_selection.GetPosition()),
      m_mode(ZR_Settings<ArrangeSettings>().last_move_mode),
      m_typed(GetInPlace(m_mode)) {
  if (m_moved == Moved::Objects) return;
  // The indexes count within the object's styled render paths, so SelectNodes has to ask for the
  // paths with the same flag.
  for (const auto& [object, anchor, handle, path] : m_selection.GetNodes().GetEntries()) {
    const auto paths = object->GetRenderPathList(RenderFlags::Style).GetPaths();
    const auto owner = std::ranges::find(paths, path, &std::unique_ptr<CZR_VyrnPath>::get);
    const auto nodes = path->GetPoints();
    const auto node = std::ranges::find(nodes, handle ? handle : anchor);
    m_nodes.push_back({object->GetId(), std::size_t(owner - paths.begin()), std::size_t(node - nodes.begin())});
  }
}

void CZR_VyrnObjectMoveDialog::SelectNodes() {
  m_selection.GetNodes().Clear();
  for (const auto& [id, path, node] : m_nodes) {
    CZR_VyrnObject& object = *m_page.FindObjectBySerial(id);
    const CZR_VyrnPath& outline = *object.GetRenderPathList(RenderFlags::Style).GetPath(path);
    m_selection.GetNodes().AddNode(object, *outline.GetPoints()[node], NodePick::None);
  }
}

void CZR_VyrnObjectMoveDialog::InitControls() {
  constexpr double kFurthest = 1000;  // inches
  const double limit = kFurthest / ZR_GetUnitInfo(GetUnit()).perInch;
  const FieldRange range{
      .min = -limit, .max = limit, .step = GetLengthStep(), .least = -kFurthest, .most = kFurthest, .reverts = true};
  AddList("mOmt"_code, m_mode, {Text::kPosition, Text::kOffset}, [this] {
    // The mode has already changed here, so this compares with the mode just left. From a start of
    // (2, 3), an untouched position (2, 3) becomes the offset (0, 0), but a typed (5, 3) stays as
    // it is.
    if (m_typed == GetInPlace(m_mode == MoveMode::Offset ? MoveMode::Position : MoveMode::Offset))
      m_typed = GetInPlace(m_mode);  // nothing was typed: the values of the other mode that move nothing
  });
  AddLength("eOmx"_code, m_typed.x, range);
  AddLength("eOmy"_code, m_typed.y, range);
}

void CZR_VyrnObjectMoveDialog::Transform(CZR_UndoAction_Vyrn& action, bool) {
  ZR_Settings<ArrangeSettings>().last_move_mode = m_mode;
  // With the start at (2, 3), the position (5, 3) and the offset (3, 0) both give (3, 0).
  const Point by = m_typed - GetInPlace(m_mode);
  // Written as a negation so that a length that is not a number also returns here, before anything
  // is recorded.
  if (!(ZR_Length(by) > 1e-9)) return;
  if (m_moved == Moved::Nodes) {
    SelectNodes();
    CZR_VyrnNodeSelection& nodes = m_selection.GetNodes();
    ZR_EditOutlines(m_page.GetDocument(), Text::kMove, nodes.GetObjects(), [&] { nodes.MoveNodes(by.x, by.y); });
    return;
  }
  // The transforms must be recorded before the move, while they still hold the old state.
  action.RecordTransforms(m_selection.GetObjects());
  m_selection.Move(by.x, by.y);
}
