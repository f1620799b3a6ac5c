#include "cutting/dialogs/layout/VyrnCutPathSorterDialog.h"

#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawPath.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "ui/WaitCursor.h"
#include "workspace/DisplayUnit.h"

using namespace std::chrono_literals;

namespace Text {
constexpr TextId kClosest{20510}, kFarthest{20511}, kBackToFront{20512}, kFrontToBack{20513};
constexpr TextId kSlow{1197}, kFast{1198}, kPaths{20516};
}  // namespace Text

namespace {

using Preview = CZR_VyrnControlCutPathSorterPreview;

constexpr std::chrono::milliseconds kIntervals[] = {1000ms, 500ms, 300ms};
constexpr double kLeastBand = 0.01;  // inches

const char* SuffixOf(CutAction action) {
  constexpr const char* kSuffixes[] = {"", "", " (score)", " (flexcut summa)", " (flexcut kov)", " (crease)"};
  return kSuffixes[std::size_t(action)];
}

Point StartOf(const OrderedPath& path) {
  const CZR_VyrnPathPoint* const node = path.path.path->GetFirstPoint();
  return node ? node->position : Point{};
}

}  // namespace

void Preview::SetPaths(std::span<const OrderedPath> paths, JobLook look, Point origin,
                       const std::optional<CZR_Rect>& tile) {
  m_paths = paths;
  m_look = std::move(look);
  m_origin = origin;
  std::optional<CZR_DoubleRect> area;
  for (const OrderedPath& each : paths) {
    if (!area) area = each.path.path->GetCurveBounds();
    area->Include(each.path.path->GetCurveBounds());
  }
  ShowStep({}, true);
  SetArea(tile ? std::optional<CZR_DoubleRect>(*tile) : area);
}

void Preview::ShowStep(std::optional<Step> step, bool forgetsOthers) {
  if (forgetsOthers) m_steps.clear(), m_drawn = 0;
  if (step) m_steps.push_back(*step);
  Redraw();
}

void Preview::DrawKept(CZR_DrawContext& picture) {
  DrawUnder(picture, GetClientRect());
  GetFit().Draw(picture, [&] { m_look.Draw(picture, GetPainter().GetContentBounds()); });
  m_trail.CreateSurface(picture.GetRect().Width(), picture.GetRect().Height(), SurfaceKind::Argb,
                        picture.GetDeviceScale());
  m_drawn = 0;
}

void Preview::DrawStep(Step step) {
  constexpr unsigned kColors[] = {0x000000, 0x66CC66, 0x00AA00, 0x00AA00};
  const bool isByPen = std::ranges::count(m_look.pen, m_paths[step.path].object) > 0;
  m_trail.SetColor(step.state == Cut ? DrawColor(isByPen ? JobLook::kPen : JobLook::kKnife) : kColors[step.state]);
  if (step.state == HalfMoved || step.state == Moved) {
    const Point from = step.path > 0 ? StartOf(m_paths[step.path - 1]) : m_origin;
    const Point to = ZR_Lerp(from, StartOf(m_paths[step.path]), step.state == Moved ? 1 : 0.5);
    m_trail.MoveTo(from.x, from.y);
    m_trail.LineTo(to.x, to.y);
    m_trail.SetLineWidth(1 / m_trail.GetScale());
    m_trail.Stroke();
  }
  ZR_AddPath(m_trail, *m_paths[step.path].path.path);
  m_trail.SetLineWidth(2 / m_trail.GetScale());
  m_trail.Stroke();
}

void Preview::DrawLive(CZR_DrawContext& context) {
  if (m_drawn == 0) m_trail.Clear();
  GetFit().Draw(m_trail, [&] {
    while (m_drawn < m_steps.size()) DrawStep(m_steps[m_drawn++]);
  });
  m_trail.DrawTo(context, 0, 0);
}

CZR_VyrnCutPathSorterDialog::CZR_VyrnCutPathSorterDialog(const CZR_VyrnDocument& document, const CZR_VyrnCutter& cutter,
                                                         CZR_VyrnCutJobList& jobs, CZR_VyrnCutPathSorter::Test scores)
    : FieldsDialog(ZR_GetDisplayUnit(document)),
      m_document(document),
      m_cutter(cutter),
      m_jobs(jobs),
      m_scores(std::move(scores)),
      m_options(jobs.plan.order),
      m_sort(m_options.sort) {}

bool CZR_VyrnCutPathSorterDialog::Run() {
  if (DoModal("CZRNS_VyrnCutOrderWindowController") != "ok  "_code) return false;
  m_jobs.plan.order = m_options;
  return true;
}

void CZR_VyrnCutPathSorterDialog::InitControls() {
  AttachControls({{"mJob"_code, &m_job},
                  {"lvFl"_code, &m_list},
                  {"bPly"_code, &m_playButton},
                  {"slPl"_code, &m_slider},
                  {"uPrv"_code, &m_preview}});
  AddList("mSrt"_code, m_sort, {Text::kClosest, Text::kFarthest, Text::kBackToFront, Text::kFrontToBack});
  AddCheck("cCmp"_code, m_options.keepCompoundPaths);
  AddCheck("cInp"_code, m_options.innerFirst);
  AddCheck("cRmv"_code, m_options.minimizeRoller);
  const FieldValue band{[this] { return m_options.bandHeight; },
                        [this](double inches) { return m_options.bandHeight = std::max(inches, kLeastBand), true; }};
  AddLength("eRmv"_code, band, {.min = kLeastBand, .max = GetUnit() == Unit::Inch ? 1000 : 5000 / 25.4});
  EnableWhen("eRmv"_code, [this] { return m_options.minimizeRoller; });
  AddList("mSpd"_code, m_speed, {Text::kSlow, Text::kNormal, Text::kFast});
  AddCheck("cShm"_code, m_showsMoves);
}

void CZR_VyrnCutPathSorterDialog::SetupControls() {
  std::vector<CZR_String> names;
  for (const CZR_VyrnCutJob& job : m_jobs.GetJobs())
    names.push_back(ZR_FormatText("%i.%s", names.size() + 1, job.name));
  if (names.empty()) names.emplace_back("1.");
  m_job.SetItems(names);
  m_list.SetColumns({{CZR_String(Text::kPaths), 200}});
  Resort();
}

void CZR_VyrnCutPathSorterDialog::OnValueChanged(Code code) {
  if (code == "mSpd"_code) return;
  if (code == "cShm"_code) return Rewind(), ShowSliderStep(true);
  m_options.sort = m_sort;
  UpdateControlsFromData();
  Resort();
}

void CZR_VyrnCutPathSorterDialog::Resort() {
  const CZR_WaitCursor wait;
  const auto index = std::size_t(m_job.GetCurSel());
  const CZR_VyrnCutJob none, &job = index < m_jobs.GetJobs().size() ? m_jobs.GetJobs()[index] : none;
  const DocumentMat& mat = m_document.GetMat();
  m_paths = CZR_VyrnCutPathSorter(mat, m_cutter, m_scores ? m_scores : ZR_FindDrawnLines(job))
                .Sort(job.objects, m_options, job.opened);
  m_preview.SetPaths(m_paths, index < m_jobs.GetJobs().size() ? ZR_FindLook(m_jobs, m_cutter, &job) : JobLook(),
                     mat.GetCutterOriginOnMat(m_cutter.GetTraits().originCorner) * kUnitsPerInch, job.tile);
  std::vector<CZR_ListViewRow> rows;
  for (const OrderedPath& path : m_paths) {
    const CZR_String text =
        ZR_FormatText("%d %s%s", rows.size() + 1, path.object->GetName().value, SuffixOf(path.action));
    rows.push_back({.cells = {{.text = text}}});
  }
  m_list.SetRows(std::move(rows));
  Rewind();
}

void CZR_VyrnCutPathSorterDialog::Rewind() {
  m_slider.SetRange(0, std::ssize(m_paths) * GetStepsPerPath());
  m_slider.SetPos(0);
  m_list.SelectRow(-1);
  m_preview.ShowStep({}, true);
}

void CZR_VyrnCutPathSorterDialog::ShowSliderStep(bool forgetsOthers) {
  const long steps = GetStepsPerPath(), path = m_slider.GetPos() / steps;
  if (path >= std::ssize(m_paths)) return;
  m_list.SelectRow(int(path));
  const auto state = Preview::State(Preview::Cut + 1 - steps + m_slider.GetPos() % steps);
  m_preview.ShowStep(Preview::Step{std::size_t(path), state}, forgetsOthers);
}

void CZR_VyrnCutPathSorterDialog::SetPlay(Play play) {
  const Play before = std::exchange(m_play, play);
  m_playButton.SetImage(play == Play::Playing ? "pause.svg" : "play.svg");
  KillTimer(m_timer);
  if (before == Play::Stopped || play == Play::Stopped) Rewind();
  if (play != Play::Playing) return;
  if (before == Play::Stopped) m_interval = kIntervals[m_speed], ShowSliderStep(true);
  m_timer = After(m_interval, [this] { OnTimer(); });
}

void CZR_VyrnCutPathSorterDialog::OnTimer() {
  m_slider.SetPos(m_slider.GetPos() + 1);
  ShowSliderStep(false);
  m_timer = After(m_interval, [this] { OnTimer(); });
}

bool CZR_VyrnCutPathSorterDialog::OnCommand(Code command) {
  const bool isByHand = command == m_slider.GetCode() || command == m_list.GetCode();
  if (isByHand && m_play == Play::Playing) SetPlay(Play::Paused);
  switch (command) {
    case "mJob"_code:
    case "bRel"_code:
      return Resort(), true;
    case "bPly"_code:
      return SetPlay(m_play == Play::Playing ? Play::Paused : Play::Playing), true;
    case "bStp"_code:
      return SetPlay(Play::Stopped), true;
    case "slPl"_code:
      return ShowSliderStep(true), true;
    case "lvFl"_code:
      if (const int row = m_list.GetSelectedItem(); row >= 0) {
        m_slider.SetPos(row * GetStepsPerPath());
        m_preview.ShowStep(Preview::Step{std::size_t(row), Preview::Chosen}, true);
      }
      return true;
    default:
      return FieldsDialog::OnCommand(command);
  }
}
