#include "tools/dialogs/VyrnObjectMoveDialog.h"

#include "core/settings/groups/ToolSettings.h"
#include "core/text/SharedTexts.h"
#include "document/selection/VyrnSelection.h"
#include "geometry/Lines.h"

namespace Text {
constexpr TextId kPosition{1190}, kOffset{1191};
}  // namespace Text

CZR_VyrnObjectMoveDialog::CZR_VyrnObjectMoveDialog(CZR_VyrnWorkspaceUI& workspace)
    : TransformDialog(workspace, Text::kMove, "bOma"_code),
      m_start(m_selection.GetPosition()),
      m_mode(ZR_Settings<ToolSettings>().last_move_mode),
      m_typed(GetInPlace(m_mode)) {}

void CZR_VyrnObjectMoveDialog::InitControls() {
  constexpr double kFurthest = 1000;  // inches
  const double limit = kFurthest / ZR_GetUnitInfo(GetUnit()).perInch;
  const FieldRange range{-limit, limit, GetLengthStep(), 3, -kFurthest, kFurthest, true};
  AddList("mOmt"_code, m_mode, {Text::kPosition, Text::kOffset}, [this] {
    if (m_typed == GetInPlace(m_mode == MoveMode::Offset ? MoveMode::Position : MoveMode::Offset))
      m_typed = GetInPlace(m_mode);  // not typed yet
  });
  AddLength("eOmx"_code, m_typed.x, range);
  AddLength("eOmy"_code, m_typed.y, range);
}

void CZR_VyrnObjectMoveDialog::Transform(CZR_UndoAction_Vyrn& action, bool) {
  ZR_Settings<ToolSettings>().last_move_mode = m_mode;
  const Point by = m_typed - GetInPlace(m_mode);
  if (!(ZR_Length(by) > 1e-9)) return;
  action.RecordTransforms(m_selection.GetObjects());
  m_selection.Move(by.x, by.y);
}
