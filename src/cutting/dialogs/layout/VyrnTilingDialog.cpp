#include "cutting/dialogs/layout/VyrnTilingDialog.h"

#include "core/settings/RoundLengths.h"
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/Hints.h"
#include "cutting/jobs/Tiles.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/undo/EditScope.h"
#include "ui/WaitCursor.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kEven{1149}, kFixedWidth{1150}, kFixedHeight{1151};
constexpr TextId kTilesToPages{20500};
}  // namespace Text

namespace {

using Tiling = CZR_VyrnTilingData;

constexpr struct {
  Code button;
  std::optional<TileLine> line;
} kTools[] = {{"bWnh"_code, TileLine{true, true}},
              {"bWsh"_code, TileLine{true, false}},
              {"bWnv"_code, TileLine{false, true}},
              {"bWsv"_code, TileLine{false, false}},
              {"bWrm"_code, std::nullopt}};

// For inches, millimetres and centimetres, in each of them.
constexpr struct {
  double step, mostOverlap, mostSize;
} kRanges[] = {{0.1, 100, 500}, {1, 5000, 5000}, {0.5, 500, 5000}};

}  // namespace

void CZR_VyrnControlTilePreview::Refresh() {
  const std::optional<CZR_DoubleRect> before = m_area;
  if (!m_area) m_area = GetPainter().GetContentBounds();
  if (const std::optional<CZR_DoubleRect> tiles = ZR_GetTilingArea(m_tiling)) m_area->Include(*tiles);
  m_area == before ? Redraw() : SetArea(m_area);
}

// A large design is shown small: the reach is at least that many points, too.
std::optional<CZR_VyrnTilingEdge> CZR_VyrnControlTilePreview::FindEdge(Point inches) const {
  constexpr double kReach = 4;
  return ZR_FindTileEdge(m_tiling, inches, !tool || tool->isWhole,
                         long(std::clamp(kReach / GetFit().zoom, kReach, 1e6)));
}

LinePreview::Guide CZR_VyrnControlTilePreview::OnPress(Point inches) {
  m_edge = FindEdge(inches);
  if (m_edge || tool) return (m_edge ? m_edge->isHorizontal : tool->isHorizontal) ? Guide::Horizontal : Guide::Vertical;
  const std::optional<std::size_t> tile = ZR_TileAt(m_tiling, inches);
  if (tile && ZR_RemoveTile(m_tiling, *tile)) TellDialog();
  return Guide::None;
}

void CZR_VyrnControlTilePreview::OnRelease(Point inches) {
  const std::optional<CZR_VyrnTilingEdge> edge = std::exchange(m_edge, {});
  if (edge ? ZR_MoveTileEdge(m_tiling, *edge, inches) : tool && ZR_SplitTiles(m_tiling, *tool, inches)) TellDialog();
}

void CZR_VyrnControlTilePreview::OnHover(Point inches) {
  const std::optional<CZR_VyrnTilingEdge> edge = FindEdge(inches);
  SetCursor(edge ? CZR_Cursor{edge->isHorizontal ? "cursor_ns.svg" : "cursor_we.svg", 8, 8} : CZR_Cursor{});
}

void CZR_VyrnControlTilePreview::DrawLive(CZR_DrawContext& context) {
  ZR_DrawTiles(context, GetFit(), m_tiling);
  LinePreview::DrawLive(context);
}

CZR_VyrnTilingDialog::CZR_VyrnTilingDialog(CZR_VyrnWorkspaceUI& workspace, bool isDuringCut)
    : m_workspace(workspace),
      m_page(*workspace.GetCurrentPage()),
      m_unit(ZR_GetDisplayUnit(workspace)),
      m_isDuringCut(isDuringCut),
      m_tiling(m_page.tiling) {
  ZR_UpdateTilingArea(m_tiling, m_page);
  if (m_tiling.tiles.size() == 1) ZR_RebuildTilingGrid(m_tiling);  // a design of another size: as the boxes say
  for (CZR_VyrnTilingData_Tile& tile : m_tiling.tiles) tile.active = true;
}

bool CZR_VyrnTilingDialog::Run() {
  const Code end = DoModal("CZRNS_VyrnTilingWindowController");
  CZR_VyrnDocument& document = m_page.GetDocument();
  if (end == "bPag"_code) {
    const CZR_WaitCursor wait;
    EditScope edit(document, CZR_String(Text::kTilesToPages));
    ZR_TilesToPages(document, m_tiling);
    edit.Commit();
    return true;
  }
  if (end != "ok  "_code && end != "bExp"_code) return false;
  if (std::exchange(m_page.tiling, m_tiling) != m_tiling && !m_isDuringCut) {  // which keeps them, or not
    document.GetCutPlan().inTiles = ZR_HasTiles(document);  // whoever has made them wants to cut them
    ZR_MarkChanged(document);
  }
  if (end == "bExp"_code) m_workspace.OnCommand("mExT"_code);
  return true;
}

void CZR_VyrnTilingDialog::InitControls() {
  AttachControls({{"mCol"_code, &m_columns.mode},
                  {"eCol"_code, &m_columns.value},
                  {"cCov"_code, &m_columns.overlaps},
                  {"eCov"_code, &m_columns.overlap},
                  {"mRow"_code, &m_rows.mode},
                  {"eRow"_code, &m_rows.value},
                  {"cRov"_code, &m_rows.overlaps},
                  {"eRov"_code, &m_rows.overlap},
                  {"uPrv"_code, &m_preview},
                  {"uHlp"_code, &m_hints},
                  {"bPag"_code, &m_toPages}});
  static_assert(std::size(kTools) == std::tuple_size_v<decltype(m_tools)>);
  for (std::size_t i = 0; i < m_tools.size(); ++i) AttachControls({{kTools[i].button, &m_tools[i]}});
}

void CZR_VyrnTilingDialog::SetupControls() {
  const auto& range = kRanges[std::size_t(m_unit)];
  for (const auto& [its, fixed] : {std::pair(&m_columns, Text::kFixedWidth), {&m_rows, Text::kFixedHeight}}) {
    its->mode.SetItems({CZR_String(Text::kEven), CZR_String(fixed), CZR_String(Text::kCustom)});
    its->value.AddSpinArrows(1, kMostTilesInARow, 1);
    its->overlap.SetUnit(m_unit);
    its->overlap.SetSpinPrecision(3);
    its->overlap.AddSpinArrows(0, range.mostOverlap, range.step);
  }
  m_toPages.Show(!m_isDuringCut);
  SetTool(kTools[0].button);
  ZR_ShowHintPage(m_hints, "Tiles", "tiles");
  m_preview.SetObjects({&m_page.GetRoot()}, PreviewLook::kWithEffects | DrawFlags::OutlineAll | DrawFlags::Hairline);
}

void CZR_VyrnTilingDialog::ShowAxis(AxisControls& its) {
  const auto& range = kRanges[std::size_t(m_unit)];
  const double perInch = ZR_GetUnitInfo(m_unit).perInch;
  const bool isFixed = its.axis.split == Tiling::Fixed;
  its.mode.SetCurSel(int(its.axis.split));
  its.value.Show(its.axis.split != Tiling::Custom);
  its.value.SetUnit(isFixed ? ZR_ToMeasureUnit(m_unit) : MeasureUnit::None);
  its.value.SetSpinPrecision(isFixed ? 3 : 0);
  isFixed ? its.value.SetRange(0.1, range.mostSize, range.step) : its.value.SetRange(1, kMostTilesInARow, 1);
  its.value.SetDouble(isFixed ? its.axis.size * perInch : double(its.axis.count), isFixed ? 3 : 0);
  its.overlaps.SetCheck(its.axis.overlaps);
  its.overlap.Show(its.axis.overlaps);
  its.overlap.SetDouble(its.axis.overlap * perInch, 3);
}

void CZR_VyrnTilingDialog::UpdateControlsFromData() {
  ShowAxis(m_columns);
  ShowAxis(m_rows);
  m_preview.Refresh();
}

void CZR_VyrnTilingDialog::SetAxis(Tiling::Axis& axis, const Tiling::Axis& next) {
  const Tiling::Axis before = std::exchange(axis, next);
  if (next.split != before.split || next.count != before.count || next.size != before.size) {
    ZR_RebuildTilingGrid(m_tiling);
  }
  UpdateControlsFromData();
}

void CZR_VyrnTilingDialog::OnEditEnd(CZR_Control& control) {
  const auto& range = kRanges[std::size_t(m_unit)];
  const double perInch = ZR_GetUnitInfo(m_unit).perInch;
  AxisControls& its = &control == &m_columns.value || &control == &m_columns.overlap ? m_columns : m_rows;
  const std::optional<double> typed = (&control == &its.value ? its.value : its.overlap).GetDouble();
  Tiling::Axis next = its.axis;
  if (typed && &control == &its.overlap) {
    next.overlap = std::clamp(*typed, 0.0, range.mostOverlap) / perInch;
  } else if (typed && next.split == Tiling::Fixed) {
    next.size = std::clamp(*typed, 0.1, range.mostSize) / perInch;
  } else if (typed && next.split == Tiling::Even) {
    next.count = long(std::clamp<double>(*typed, 1, kMostTilesInARow));
  }
  SetAxis(its.axis, next);
}

void CZR_VyrnTilingDialog::SetTool(Code button) {
  for (std::size_t i = 0; i < m_tools.size(); ++i) {
    m_tools[i].SetPressed(kTools[i].button == button);
    if (kTools[i].button == button) m_preview.tool = kTools[i].line;
  }
}

void CZR_VyrnTilingDialog::Reset() {
  for (Tiling::Axis* const axis : {&m_tiling.columns, &m_tiling.rows}) axis->split = Tiling::Even, axis->count = 1;
  m_tiling.tiles.clear();
  ZR_UpdateTilingArea(m_tiling, m_page);
  SetTool(kTools[0].button);
  UpdateControlsFromData();
}

bool CZR_VyrnTilingDialog::OnCommand(Code command) {
  for (AxisControls* const its : {&m_columns, &m_rows}) {
    if (command != its->mode.GetCode() && command != its->overlaps.GetCode()) continue;
    Tiling::Axis next = its->axis;
    next.split = Tiling::Split(its->mode.GetCurSel());
    if (next.split == Tiling::Fixed && next.size == Tiling::Axis().size) next.size = ZR_RoundIn(m_unit, next.size);
    next.overlaps = its->overlaps.GetCheck();
    return SetAxis(its->axis, next), true;
  }
  if (std::ranges::count(m_tools, command, &CZR_Control::GetCode)) return SetTool(command), true;
  if (command == m_preview.GetCode()) return UpdateControlsFromData(), true;
  if (command == "bRst"_code) return Reset(), true;
  if (command == "bExp"_code || command == "bPag"_code) return EndDialog(command), true;
  return CZR_Dialog::OnCommand(command);
}
