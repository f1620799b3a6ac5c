#include "cutting/dialogs/layout/VyrnTilingDialog.h"

#include "canvas/preview/KeptPreview.h"
#include "core/settings/RoundLengths.h"
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/Hints.h"
#include "cutting/jobs/TilingEdits.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/undo/EditScope.h"
#include "ui/FieldsDialog.h"
#include "ui/WaitCursor.h"
#include "ui/controls/HtmlView.h"
#include "workspace/CommandCodes.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kEven{1149}, kFixedWidth{1150}, kFixedHeight{1151};
constexpr TextId kTilesToPages{20500};
}  // namespace Text

namespace {

constexpr Code kReset = "bRst"_code, kExport = "bExp"_code, kMakePages = "bPag"_code;

using Tiling = CZR_VyrnTilingData;

constexpr std::optional<TileLine> kTools[] = {TileLine{true, true}, TileLine{true, false}, TileLine{false, true},
                                              TileLine{false, false}, std::nullopt};

// Limits in the shown unit: inches, millimetres, centimetres.
constexpr struct {
  double step, mostOverlap, mostSize;
} kRanges[] = {{0.1, 100, 500}, {1, 5000, 5000}, {0.5, 500, 5000}};

// Edits in the preview change the tiles at once. The dialog then gets the preview's code as a command.
class CZR_VyrnControlTilePreview : public LinePreview {
 public:
  explicit CZR_VyrnControlTilePreview(CZR_VyrnTilingData& tiling) : m_tiling(tiling) {}

  std::optional<TileLine> tool = TileLine{};  // none: it removes tiles

  void Refresh() {
    const std::optional<CZR_DoubleRect> before = m_area;
    if (!m_area) m_area = GetPainter().GetContentBounds();
    if (const std::optional<CZR_DoubleRect> tiles = ZR_GetTilingArea(m_tiling)) m_area->Include(*tiles);
    if (m_area == before)
      Redraw();
    else
      SetArea(m_area);
  }

 private:
  // The edge within 4 points of the pointer, also where a large design is shown small.
  std::optional<CZR_VyrnTilingEdge> FindEdge(Point inches) const {
    constexpr double kReach = 4;
    return ZR_FindTileEdge(m_tiling, inches, !tool || tool->isWhole,
                           long(std::clamp(kReach / GetFit().zoom, kReach, 1e6)));
  }

  Guide OnPress(Point inches) override {
    m_edge = FindEdge(inches);
    if (m_edge || tool)
      return (m_edge ? m_edge->isHorizontal : tool->isHorizontal) ? Guide::Horizontal : Guide::Vertical;
    const std::optional<std::size_t> tile = ZR_TileAt(m_tiling, inches);
    if (tile && ZR_RemoveTile(m_tiling, *tile)) TellDialog();
    return Guide::None;
  }

  void OnRelease(Point inches) override {
    const std::optional<CZR_VyrnTilingEdge> edge = std::exchange(m_edge, {});
    if (edge ? ZR_MoveTileEdge(m_tiling, *edge, inches) : tool && ZR_SplitTiles(m_tiling, *tool, inches)) TellDialog();
  }

  void OnHover(Point inches) override {
    const std::optional<CZR_VyrnTilingEdge> edge = FindEdge(inches);
    SetCursor(edge ? CZR_Cursor{edge->isHorizontal ? "cursor_ns.svg" : "cursor_we.svg", 8, 8} : CZR_Cursor{});
  }

  void DrawLive(CZR_DrawContext& context) override {
    ZR_DrawTiles(context, GetFit(), m_tiling);
    LinePreview::DrawLive(context);
  }

  CZR_VyrnTilingData& m_tiling;
  std::optional<CZR_VyrnTilingEdge> m_edge;  // the dragged one
  std::optional<CZR_DoubleRect> m_area;
};

// It works on a copy of the page's tiling, which OK and Export give to the page.
class CZR_VyrnTilingDialog : public FieldsDialog {
 public:
  CZR_VyrnTilingDialog(CZR_VyrnWorkspaceUI& workspace, bool isDuringCut)
      : FieldsDialog(ZR_GetDisplayUnit(workspace)),
        m_workspace(workspace),
        m_page(*workspace.GetCurrentPage()),
        m_isDuringCut(isDuringCut),
        m_tiling(m_page.tiling) {
    ZR_UpdateTilingArea(m_tiling, m_page);
    if (m_tiling.tiles.size() == 1) ZR_RebuildTilingGrid(m_tiling);  // the design may have another size now
    for (CZR_VyrnTilingData_Tile& tile : m_tiling.tiles) tile.active = true;
  }

  bool Run();

  bool OnCommand(Code command) override {
    if (command == m_preview.GetCode()) {
      UpdateControlsFromData();
      return true;
    }
    if (command == kReset) {
      Reset();
      return true;
    }
    if (command == kExport || command == kMakePages) {
      EndDialog(command);
      return true;
    }
    return FieldsDialog::OnCommand(command);
  }

 private:
  struct AxisCodes {
    Code split, count, size, overlaps, overlap;
  };

  void InitControls() override;
  void AddAxis(CZR_VyrnTilingData::Axis& axis, TextId fixed, const AxisCodes& codes);
  void OnValueChanged(Code) override { UpdateControlsFromData(); }

  void UpdateControlsFromData() override {
    FieldsDialog::UpdateControlsFromData();
    m_preview.Refresh();
  }

  void SelectTool(int tool) {
    m_tool = tool;
    m_preview.tool = kTools[tool];
  }

  void Reset() {
    for (Tiling::Axis* const axis : {&m_tiling.columns, &m_tiling.rows}) {
      axis->split = Tiling::Even;
      axis->count = 1;
    }
    m_tiling.tiles.clear();
    ZR_UpdateTilingArea(m_tiling, m_page);
    SelectTool(0);
    UpdateControlsFromData();
  }

  CZR_VyrnWorkspaceUI& m_workspace;
  CZR_VyrnPage& m_page;
  const bool m_isDuringCut;
  CZR_VyrnTilingData m_tiling;
  int m_tool = 0;
  CZR_VyrnControlTilePreview m_preview{m_tiling};
  HtmlView m_hints;
};

bool CZR_VyrnTilingDialog::Run() {
  const Code end = DoModal("CZRNS_VyrnTilingWindowController");
  CZR_VyrnDocument& document = m_page.GetDocument();
  if (end == kMakePages) {
    const CZR_WaitCursor wait;
    EditScope edit(document, CZR_String(Text::kTilesToPages));
    ZR_TilesToPages(document, m_tiling);
    edit.Commit();
    return true;
  }
  if (end != Answer::kOk && end != kExport) return false;
  // A user who has made tiles wants to cut them. During a cut, the cut's window decides that.
  if (std::exchange(m_page.tiling, m_tiling) != m_tiling && !m_isDuringCut) {
    document.GetCutPlan().inTiles = ZR_HasTiles(document);
    ZR_MarkChanged(document);
  }
  if (end == kExport) m_workspace.OnCommand(CommandCode::kExportTiles);
  return true;
}

void CZR_VyrnTilingDialog::InitControls() {
  AddAxis(m_tiling.columns, Text::kFixedWidth, {"mCol"_code, "eCol"_code, "eCow"_code, "cCov"_code, "eCov"_code});
  AddAxis(m_tiling.rows, Text::kFixedHeight, {"mRow"_code, "eRow"_code, "eRoh"_code, "cRov"_code, "eRov"_code});
  AddButtons({"bWnh"_code, "bWsh"_code, "bWnv"_code, "bWsv"_code, "bWrm"_code},
             {[this] { return m_tool; }, [this](int tool) { SelectTool(tool); }});
  ShowWhen(kMakePages, [this] { return !m_isDuringCut; });
  AttachControls({{"uPrv"_code, &m_preview}, {"uHlp"_code, &m_hints}});
  ZR_ShowHintPage(m_hints, "Tiles", "tiles");
  m_preview.SetObjects({&m_page.GetRoot()}, PreviewLook::kWithEffects | DrawFlags::OutlineAll | DrawFlags::Hairline);
}

void CZR_VyrnTilingDialog::AddAxis(Tiling::Axis& axis, TextId fixed, const AxisCodes& codes) {
  const auto& [step, mostOverlap, mostSize] = kRanges[std::size_t(GetUnit())];
  const double perInch = ZR_GetUnitInfo(GetUnit()).perInch;
  const auto rebuilding = [this](FieldValue value) -> FieldValue {
    return {value.get, [this, value](double next) {
              value.set(next);
              ZR_RebuildTilingGrid(m_tiling);
              return true;
            }};
  };
  AddList(codes.split, axis.split, {Text::kEven, fixed, Text::kCustom}, [this, &axis] {
    // A size that nobody has set yet is proposed as a round one.
    if (axis.split == Tiling::Fixed && axis.size == Tiling::Axis().size) axis.size = ZR_RoundIn(GetUnit(), axis.size);
    ZR_RebuildTilingGrid(m_tiling);
  });
  AddNumber(codes.count, rebuilding(axis.count), {.min = 1, .max = kMostTilesInARow, .decimals = 0, .clamps = true});
  AddLength(codes.size, rebuilding(axis.size),
            {.min = 0.1 / perInch, .max = mostSize / perInch, .step = step, .clamps = true});
  AddCheck(codes.overlaps, axis.overlaps);
  AddLength(codes.overlap, axis.overlap, {.min = 0, .max = mostOverlap / perInch, .step = step, .clamps = true});
  ShowWhen(codes.count, [&axis] { return axis.split == Tiling::Even; });
  ShowWhen(codes.size, [&axis] { return axis.split == Tiling::Fixed; });
  ShowWhen(codes.overlap, [&axis] { return axis.overlaps; });
}

}  // namespace

bool ZR_LayOutTiles(CZR_VyrnWorkspaceUI& workspace, bool isDuringCut) {
  return CZR_VyrnTilingDialog(workspace, isDuringCut).Run();
}
