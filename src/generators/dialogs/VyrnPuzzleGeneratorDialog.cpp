// Adds a jigsaw puzzle, as large as the mat at first. Each update gives another one.
#include "core/color/Random.h"
#include "document/VyrnDocument.h"
#include "generators/Puzzle.h"
#include "generators/dialogs/Dialogs.h"
#include "generators/dialogs/Fields.h"
#include "generators/dialogs/PlacingDialog.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace {

class CZR_VyrnPuzzleGeneratorDialog : public PlacingDialog {
 public:
  explicit CZR_VyrnPuzzleGeneratorDialog(CZR_VyrnWorkspaceUI& workspace) : PlacingDialog(workspace) {
    const Point mat = workspace.GetDocument()->GetMat().GetOrientedMatSize();
    const auto pieces = std::clamp<std::int64_t>(std::int64_t(mat.x), 1, m_settings.kMostPieces);
    m_settings = {.m_dWidth = mat.x, .m_dHeight = mat.y, .m_nRows = pieces, .m_nColumns = pieces};
  }

 private:
  void InitControls() override {
    const FieldRange side = ZR_LengthRange(GetUnit(), {0.1, 99999, 1}, 0.01, 2);
    constexpr FieldRange kPieces{
        .min = 1, .max = 200, .decimals = 0, .least = 1, .most = CZR_VyrnPuzzleSettings::kMostPieces};
    AddLength("ePzw"_code, m_settings.m_dWidth, side);
    AddLength("ePzh"_code, m_settings.m_dHeight, side);
    AddLength("ePzr"_code, m_settings.m_dCornerRadius, ZR_LengthRange(GetUnit(), {0, 10, 0.5}, 0, 2));
    AddNumber("eCol"_code, ZR_WholeField(m_settings.m_nColumns), kPieces);
    AddNumber("eRow"_code, ZR_WholeField(m_settings.m_nRows), kPieces);
    AddNumber("eVar"_code, m_settings.variance, {.min = 0, .step = 0.5, .decimals = 1, .least = 0});
  }
  void UpdateControlsFromData() override {
    PlacingDialog::UpdateControlsFromData();
    UpdatePreview();
  }
  bool OnCommand(Code command) override {
    if (command == "bUpd"_code) m_seed = unsigned(ZR_Rand());
    return PlacingDialog::OnCommand(command);
  }
  Generated Build() override { return ZR_BuildPuzzle(m_settings, m_seed); }

  CZR_VyrnPuzzleSettings m_settings;
  unsigned m_seed = unsigned(ZR_Rand());
};

}  // namespace

void ZR_RunPuzzleDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnPuzzleGeneratorDialog(workspace).DoModal("CZRNS_VyrnPuzzleGeneratorWindowController");
}
