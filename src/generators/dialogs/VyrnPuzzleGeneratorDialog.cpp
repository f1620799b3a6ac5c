// Adds a jigsaw puzzle over what is selected, or else over the mat: as large as that at first. Each update gives
// another one.
#include "core/color/Random.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "generators/Puzzle.h"
#include "generators/dialogs/Dialogs.h"
#include "generators/dialogs/Fields.h"
#include "generators/dialogs/PlacingDialog.h"
#include "workspace/NewLooks.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace {

// Keeps one seed while the values are edited and draws a new one only for Update. OK builds the
// puzzle once more, but with the seed of the one in view.
class CZR_VyrnPuzzleGeneratorDialog : public PlacingDialog {
 public:
  explicit CZR_VyrnPuzzleGeneratorDialog(CZR_VyrnWorkspaceUI& workspace) : PlacingDialog(workspace) {
    const Point mat = workspace.GetDocument()->GetMat().GetOrientedMatSize();
    const CZR_VyrnPage* const page = workspace.GetCurrentPage();
    // Without a page or a selection the area stays empty, and the next test then replaces it with
    // the mat.
    if (page && !page->GetSelection().IsEmpty()) m_area = page->GetSelection().GetBoundsInches();
    // One short side is enough: a selection of 5 by 0.4 inches gives the whole mat.
    if (m_area.Width() < kLeast || m_area.Height() < kLeast) m_area = {0, 0, mat.x, mat.y};
    // About one piece for each inch of width, and the same number for the rows: an area 12.6 wide
    // and 6 high starts with 12 columns and 12 rows. The clamp gives at least 2 and at most
    // kMostPieces.
    const auto pieces = std::clamp<std::int64_t>(std::int64_t(m_area.Width()), 2, m_settings.kMostPieces);
    m_settings = {.m_dWidth = m_area.Width(), .m_dHeight = m_area.Height(), .m_nRows = pieces, .m_nColumns = pieces};
  }

 private:
  void InitControls() override {
    const FieldRange side = ZR_LengthRange(GetUnit(), {0.1, 99999, 1}, 0.01, 2);
    constexpr FieldRange kPieces{
        .min = 1, .max = 200, .decimals = 0, .least = 1, .most = CZR_VyrnPuzzleSettings::kMostPieces};
    AddLength("ePzw"_code, m_settings.m_dWidth, side);
    AddLength("ePzh"_code, m_settings.m_dHeight, side);
    AddLength("ePzr"_code, m_settings.m_dCornerRadius, ZR_LengthRange(GetUnit(), {0, 10, 0.5}, 0, 2));
    AddNumber("eCol"_code, m_settings.m_nColumns, kPieces);
    AddNumber("eRow"_code, m_settings.m_nRows, kPieces);
    AddNumber("eVar"_code, m_settings.variance, {.min = 0, .step = 0.5, .decimals = 1, .least = 0});
  }
  // Builds right after filling the controls, so a puzzle is in view before Update is first
  // pressed.
  void UpdateControlsFromData() override {
    PlacingDialog::UpdateControlsFromData();
    UpdatePreview();
  }
  bool OnCommand(Code command) override {
    // The seed must change before the base class runs, because that calls Build. Other commands
    // leave it alone.
    if (command == kUpdate) m_seed = unsigned(ZR_Rand());
    return PlacingDialog::OnCommand(command);
  }
  Generated Build() override {
    Generated puzzle = ZR_BuildPuzzle(m_settings, m_seed);
    // The problem is passed on as it is, and the base class shows it. The lines below need an
    // object.
    if (!puzzle.object) return puzzle;
    // The settings hold only a size, so the place comes from the area found at the start. If the
    // user types another size, the top left corner stays where it was.
    puzzle.object->SetPosition(m_area.left, m_area.top);
    ZR_MakeLineLikeNewShapes(m_workspace, *puzzle.object);
    return puzzle;
  }

  static constexpr double kLeast = 1;  // inches: on a name or a line it is no puzzle
  CZR_DoubleRect m_area{};
  CZR_VyrnPuzzleSettings m_settings;
  unsigned m_seed = unsigned(ZR_Rand());
};

}  // namespace

void ZR_RunPuzzleDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnPuzzleGeneratorDialog(workspace).DoModal("CZRNS_VyrnPuzzleGeneratorWindowController");
}
