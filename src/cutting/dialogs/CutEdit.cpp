#include "cutting/dialogs/CutEdit.h"

#include "core/Expects.h"
#include "cutting/dialogs/presets/ToolValues.h"
#include "cutting/jobs/Tiles.h"
#include "document/FeedSide.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"

namespace Text {
constexpr TextId kMatSize{4523};
}

CutEdit::CutEdit(CZR_VyrnDocument& document, CZR_VyrnCutter& cutter, CutPlan& plan)
    : m_document(document), m_cutter(cutter), m_plan(plan), m_mat(document.GetMat()) {
  ZR_EXPECTS(document.GetCurrentPage());
  m_plan = document.GetCutPlan();
  m_mirror = m_plan.mirror;
  if (m_plan.materials.empty()) m_plan.inTiles = ZR_HasTiles(document);  // the document was never cut
  for (const auto& page : document.GetPages()) m_tiles[page.get()] = page->tiling;
  m_cutter.BeginEdit();
  OnModelChosen();
}

CutEdit::~CutEdit() {
  m_cutter.EndEdit();
  PutBackMat();
  for (const auto& page : m_document.GetPages()) page->tiling = m_tiles[page.get()];
}

bool CutEdit::FeedByOtherSide(bool isOther) {
  if (std::exchange(m_isFedByOtherSide, isOther) == isOther) return false;
  m_document.SetMat(ZR_FedByOtherSide(m_document.GetMat()));
  m_document.UpdateUsableArea();
  return true;
}

bool CutEdit::IsInTiles(const CZR_VyrnPage& page) const {
  return m_plan.inTiles && &page == m_document.GetCurrentPage() && page.tiling.tiles.size() > 1;
}

// Tiles that were switched off for this cut are on again for the next one. Once a tile was cut, the seams stay where
// they are, as the other tiles must meet it.
bool CutEdit::KeepTiles(Sent sent) {
  using Tile = CZR_VyrnTilingData_Tile;
  bool hasOthers = false;
  for (const auto& page : m_document.GetPages()) {
    CZR_VyrnTilingData& kept = m_tiles[page.get()];
    const CZR_VyrnTilingData before = std::exchange(kept, page->tiling);
    if (sent == Sent::Job && IsInTiles(*page)) kept.keepsSeams = true;
    hasOthers = hasOthers || kept.keepsSeams != before.keepsSeams ||
                !std::ranges::equal(kept.tiles, before.tiles, {}, &Tile::area, &Tile::area);
    for (Tile& tile : kept.tiles) {
      const auto old = std::ranges::find(before.tiles, tile.area, &Tile::area);
      tile.active = old == before.tiles.end() || old->active;
    }
  }
  return hasOthers;
}

// The usable area is that of the cutter's model, which the user may have changed for good.
void CutEdit::PutBackMat() {
  if (m_document.GetMat() == m_mat) return;
  m_document.SetMat(m_mat);
  m_document.UpdateUsableArea();
}

PlanKey CutEdit::KeyOf(const CZR_VyrnPage& page) const { return {m_cutter.GetPlanKey(), page.GetNumber()}; }

// Each page has the values that it was last cut with. Only its mirroring gives way to what the user has just chosen.
void CutEdit::TakeValuesOfPage() {
  const CZR_VyrnPage* const page = m_document.GetCurrentPage();
  if (!page) return;
  const bool isHeldBack = m_plan.heldBack == KeyOf(*page);
  const auto last = m_plan.mirrors.find(KeyOf(*page));
  if (last != m_plan.mirrors.end() && !isHeldBack && m_plan.mirror == m_mirror) m_plan.mirror = m_mirror = last->second;
  const auto material = m_plan.materials.find(KeyOf(*page));
  if (material != m_plan.materials.end()) m_plan.materials[m_cutter.GetPlanKey()] = material->second;
}

// In a project with several pages, each keeps the material that it was last cut with.
void CutEdit::KeepValuesOfPages() {
  const CZR_String key = m_cutter.GetPlanKey();
  const auto& before = m_document.GetCutPlan().materials;
  if (!m_plan.materials.contains(key)) return;
  if (m_document.GetPageCount() < 2) {
    m_plan.materials.erase(KeyOf(*m_document.GetCurrentPage()));
    return;
  }
  for (const auto& page : m_document.GetPages()) {
    if (page.get() == m_document.GetCurrentPage())
      m_plan.materials[KeyOf(*page)] = m_plan.materials[key];
    else if (before.contains(key) && m_plan.mirrors.contains(KeyOf(*page)))
      m_plan.materials.emplace(KeyOf(*page), before.at(key));
  }
}

void CutEdit::OnModelChosen() {
  TakeValuesOfPage();
  const auto material = m_plan.materials.find(m_cutter.GetPlanKey());
  if (m_cutter.GetBrand().IsLaser() || GetProjectSettings()) return;
  if (material == m_plan.materials.end()) {
    // The project was never cut with this model: a tool that was set up for another drawing must leave out nothing.
    m_cutter.GetSettings().SelectTool(0);
    m_cutter.GetSettings().SetToolKind(0, ToolKind::Cut);
    m_cutter.GetSettings().GetTool(0).DrawThenCut();
    return ZR_FollowPresets(m_cutter.GetSettings());
  }
  m_cutter.GetSettings().TakeMaterial(material->second);
  ZR_FollowPresets(m_cutter.GetSettings());
  m_projects.emplace(m_cutter.GetPlanKey(), m_cutter.GetSettings());
}

const CZR_VyrnCutterSettings* CutEdit::GetProjectSettings() const {
  const auto found = m_projects.find(m_cutter.GetPlanKey());
  return found == m_projects.end() ? nullptr : &found->second;
}

// A material that the user has left alone stays as the project's file has it: this computer may lack its presets.
bool CutEdit::HasOtherMaterial(const CZR_VyrnCutterSettings& settings) const {
  const CZR_VyrnCutterSettings* const project = GetProjectSettings();
  return !m_cutter.GetBrand().IsLaser() && !(project && project->DescribeMaterial() == settings.DescribeMaterial());
}

void CutEdit::KeepMaterial(const CZR_VyrnCutterSettings& settings) {
  if (!HasOtherMaterial(settings)) return;
  m_plan.materials[m_cutter.GetPlanKey()] = settings.DescribeMaterial();
  m_projects.insert_or_assign(m_cutter.GetPlanKey(), settings);
}

void CutEdit::NoteForRecovery(const CZR_VyrnCutterSettings& settings) {
  const bool wasFedByOther = m_isFedByOtherSide;
  FeedByOtherSide(false);  // what is saved has the project's mat
  CutPlan plan = m_plan;
  if (HasOtherMaterial(settings)) plan.materials[m_cutter.GetPlanKey()] = settings.DescribeMaterial();
  CZR_VyrnPage& page = *m_document.GetCurrentPage();
  const bool keptSeams = std::exchange(page.tiling.keepsSeams, page.tiling.keepsSeams || IsInTiles(page));
  std::swap(m_document.GetCutPlan(), plan);
  m_document.GetUndoManager().Autosave();
  std::swap(m_document.GetCutPlan(), plan);
  page.tiling.keepsSeams = keptSeams;
  FeedByOtherSide(wasFedByOther);
}

// Keeps the choices of a cut that was not sent for this page alone: its key is in `heldBack`. What other pages of the
// project take over, the cutter's last material, stays as it was.
void CutEdit::HoldBack(const CZR_VyrnCutterSettings& settings) const {
  const CZR_VyrnPage& page = *m_document.GetCurrentPage();
  CutPlan& kept = m_document.GetCutPlan();
  CutPlan plan = m_plan;
  // The tiles from before the window count, as they come back when it closes.
  plan.inTiles = plan.inTiles && m_tiles.at(&page).tiles.size() > 1;
  plan.heldBack = KeyOf(page);
  plan.isNoted = kept.isNoted;
  const CZR_String cutterKey = m_cutter.GetPlanKey();
  if (m_cutter.GetBrand().IsLaser()) {
    // A laser's window writes into m_plan also the materials of models that were only looked at.
    plan.materials = kept.materials;
    if (const auto chosen = m_plan.materials.find(cutterKey); chosen != m_plan.materials.end())
      plan.materials[plan.heldBack] = chosen->second;
  } else {
    if (HasOtherMaterial(settings)) plan.materials[plan.heldBack] = settings.DescribeMaterial();
    // m_plan has this page's material also as the cutter's last one, which other pages would take over.
    if (const auto last = kept.materials.find(cutterKey); last != kept.materials.end())
      plan.materials[cutterKey] = last->second;
    else
      plan.materials.erase(cutterKey);
  }
  kept = std::move(plan);
}

void CutEdit::Commit(const CZR_VyrnCutterSettings& settings, Sent sent) {
  const bool wasFedByOther = m_isFedByOtherSide;
  FeedByOtherSide(false);
  m_plan.heldBack = {};
  m_cutter.KeepEdit(settings);
  KeepMaterial(settings);
  KeepValuesOfPages();
  const bool hasOtherTiles = KeepTiles(sent);
  if (std::exchange(m_document.GetCutPlan(), m_plan) != m_plan || hasOtherTiles) ZR_MarkNoted(m_document);
  KeepMat();
  FeedByOtherSide(wasFedByOther);
}

// The cut's windows may have chosen another mat.
void CutEdit::KeepMat() {
  const DocumentMat mat = m_document.GetMat();
  if (mat == m_mat) return;
  PutBackMat();
  if (mat == m_document.GetMat()) return;
  EditScope edit(m_document, CZR_String(Text::kMatSize));
  m_mat = mat;
  m_document.SetMat(mat);
  edit.Commit();
}
