#include "cutting/dialogs/layout/VyrnCutPathSorterDialog.h"

#include "canvas/preview/KeptPreview.h"
#include "core/text/SharedTexts.h"
#include "cutting/jobs/JobLook.h"
#include "document/VyrnDocument.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawPath.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "ui/FieldsDialog.h"
#include "ui/WaitCursor.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlListView.h"
#include "ui/controls/ControlSlider.h"
#include "workspace/DisplayUnit.h"

using namespace std::chrono_literals;

namespace Text {
constexpr TextId kClosest{20510}, kFarthest{20511}, kBackToFront{20512}, kFrontToBack{20513};
constexpr TextId kSlow{1197}, kFast{1198}, kPaths{20516};
}  // namespace Text

namespace {

constexpr Code kSortAgain = "bRel"_code, kPlay = "bPly"_code, kStop = "bStp"_code, kProgress = "slPl"_code,
               kPathList = "lvFl"_code, kSpeed = "mSpd"_code, kShowMoves = "cShm"_code;

constexpr std::chrono::milliseconds kIntervals[] = {1000ms, 500ms, 300ms};

const char* SuffixOf(CutAction action) {
  constexpr const char* kSuffixes[] = {"", "", " (score)", " (flexcut summa)", " (flexcut kov)", " (crease)"};
  return kSuffixes[std::size_t(action)];
}

Point StartOf(const OrderedPath& path) {
  const CZR_VyrnPathPoint* const node = path.path.path->GetFirstPoint();
  return node ? node->position : Point{};
}

// The preview shows the job as all windows do, and over it, with broader lines, what was done so far.
class CZR_VyrnControlCutPathSorterPreview : public KeptPreview {
 public:
  enum State { Chosen, HalfMoved, Moved, Begun, Cut };
  struct Step {
    std::size_t path;
    State state;
  };

  // The paths must last until others are given. The head starts at the origin, in units.
  void SetPaths(std::span<const OrderedPath> paths, JobLook look, Point origin, const std::optional<CZR_Rect>& tile) {
    m_paths = paths;
    m_look = std::move(look);
    m_origin = origin;
    std::optional<CZR_DoubleRect> area;
    for (const OrderedPath& each : paths) {
      if (!area) area = each.path.path->GetCurveBounds();
      area->Include(each.path.path->GetCurveBounds());
    }
    ShowStep({}, Earlier::Go);
    SetArea(tile ? std::optional<CZR_DoubleRect>(*tile) : area);
  }

  enum class Earlier { Stay, Go };  // the steps that are shown already
  void ShowStep(std::optional<Step> step, Earlier earlier) {
    if (earlier == Earlier::Go) m_steps.clear();
    if (step) m_steps.push_back(*step);
    Redraw();
  }

 private:
  void DrawKept(CZR_DrawContext& picture) override {
    DrawUnder(picture, GetClientRect());
    GetFit().Draw(picture, [&] { m_look.Draw(picture, GetPainter().GetContentBounds()); });
  }

  void DrawLive(CZR_DrawContext& context) override {
    GetFit().Draw(context, [&] {
      for (const Step step : m_steps) DrawStep(context, step);
    });
  }

  void DrawStep(CZR_DrawContext& context, Step step) const {
    constexpr unsigned kColors[] = {0x000000, 0x66CC66, 0x00AA00, 0x00AA00};  // by State: black, then greens
    const bool isByPen = std::ranges::count(m_look.pen, m_paths[step.path].object) > 0;
    context.SetColor(step.state == Cut ? DrawColor(isByPen ? JobLook::kPen : JobLook::kKnife) : kColors[step.state]);
    if (step.state == HalfMoved || step.state == Moved) {
      const Point from = step.path > 0 ? StartOf(m_paths[step.path - 1]) : m_origin;
      const Point to = ZR_Lerp(from, StartOf(m_paths[step.path]), step.state == Moved ? 1 : 0.5);
      context.MoveTo(from.x, from.y);
      context.LineTo(to.x, to.y);
      context.SetLineWidth(1 / context.GetScale());
      context.Stroke();
    }
    ZR_AddPath(context, *m_paths[step.path].path.path);
    context.SetLineWidth(2 / context.GetScale());
    context.Stroke();
  }

  std::span<const OrderedPath> m_paths;
  JobLook m_look;
  Point m_origin;
  std::vector<Step> m_steps;
};

using Preview = CZR_VyrnControlCutPathSorterPreview;

class CZR_VyrnCutPathSorterDialog : public FieldsDialog {
 public:
  CZR_VyrnCutPathSorterDialog(const CZR_VyrnDocument& document, const CZR_VyrnCutter& cutter, CZR_VyrnCutJobList& jobs,
                              CZR_VyrnCutPathSorter::Test scores)
      : FieldsDialog(ZR_GetDisplayUnit(document)),
        m_document(document),
        m_cutter(cutter),
        m_jobs(jobs),
        m_scores(std::move(scores)),
        m_options(jobs.plan.order) {}

  bool Run() {
    if (DoModal("CZRNS_VyrnCutOrderWindowController") != Answer::kOk) return false;
    m_jobs.plan.order = m_options;
    return true;
  }

  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void Resort();
  long GetStepsPerPath() const { return m_showsMoves ? 4 : 2; }

  void OnValueChanged(Code code) override {
    if (code == kSpeed) return;
    if (code != kShowMoves) return Resort();
    Rewind();
    ShowSliderStep(Preview::Earlier::Go);
  }

  void Rewind() {
    m_slider.SetRange(0, std::ssize(m_paths) * GetStepsPerPath());
    m_slider.SetPos(0);
    m_list.SelectRow(-1);
    m_preview.ShowStep({}, Preview::Earlier::Go);
  }

  void ShowSliderStep(Preview::Earlier earlier) {
    const long steps = GetStepsPerPath(), path = m_slider.GetPos() / steps;
    if (path >= std::ssize(m_paths)) return;
    m_list.SelectRow(int(path));
    // A path takes the last four states if moves are shown, from HalfMoved on; else the last two.
    const auto state = Preview::State(Preview::Cut + 1 - steps + m_slider.GetPos() % steps);
    m_preview.ShowStep(Preview::Step{std::size_t(path), state}, earlier);
  }

  // Playing goes on from where the slider is.
  void SetPlaying(bool isPlaying) {
    m_isPlaying = isPlaying;
    m_playButton.SetImage(isPlaying ? "pause.svg" : "play.svg");
    KillTimer(m_timer);
    if (!isPlaying) return;
    ShowSliderStep(Preview::Earlier::Stay);
    PlayOn();
  }

  void PlayOn() {
    m_timer = After(kIntervals[m_speed], [this] {
      m_slider.SetPos(m_slider.GetPos() + 1);
      ShowSliderStep(Preview::Earlier::Stay);
      PlayOn();
    });
  }

  const CZR_VyrnDocument& m_document;
  const CZR_VyrnCutter& m_cutter;
  CZR_VyrnCutJobList& m_jobs;
  const CZR_VyrnCutPathSorter::Test m_scores;
  CZR_VyrnCutOrderOptions m_options;
  std::vector<OrderedPath> m_paths;
  int m_job = 0, m_speed = 1;
  bool m_showsMoves = true, m_isPlaying = false;
  TimerId m_timer = 0;

  CZR_ControlListView m_list;
  CZR_ControlButton m_playButton;
  CZR_ControlSlider m_slider;
  Preview m_preview;
};

void CZR_VyrnCutPathSorterDialog::InitControls() {
  AttachControls({{kPathList, &m_list}, {kPlay, &m_playButton}, {kProgress, &m_slider}, {"uPrv"_code, &m_preview}});
  AddList("mJob"_code, m_job, [this] {
    std::vector<CZR_String> names;
    for (const CZR_VyrnCutJob& job : m_jobs.GetJobs())
      names.push_back(ZR_FormatText("%i.%s", names.size() + 1, job.name));
    return names;
  });
  AddList("mSrt"_code, m_options.sort, {Text::kClosest, Text::kFarthest, Text::kBackToFront, Text::kFrontToBack});
  AddCheck("cCmp"_code, m_options.keepCompoundPaths);
  AddCheck("cInp"_code, m_options.innerFirst);
  AddCheck("cRmv"_code, m_options.minimizeRoller);
  // Each unit has always had a round limit of its own: 1000 inches, or 5000 mm.
  AddLength("eRmv"_code, m_options.bandHeight,
            {.min = 0.01, .max = GetUnit() == Unit::Inch ? 1000 : 5000 / 25.4, .clamps = true});
  EnableWhen("eRmv"_code, [this] { return m_options.minimizeRoller; });
  AddList(kSpeed, m_speed, {Text::kSlow, Text::kNormal, Text::kFast});
  AddCheck(kShowMoves, m_showsMoves);
  m_list.SetColumns({{CZR_String(Text::kPaths), 200}});
  Resort();
}

void CZR_VyrnCutPathSorterDialog::Resort() {
  const CZR_WaitCursor wait;
  const bool hasJobs = !m_jobs.GetJobs().empty();
  const CZR_VyrnCutJob none;
  const CZR_VyrnCutJob& job = hasJobs ? m_jobs.GetJobs()[std::size_t(m_job)] : none;
  const DocumentMat& mat = m_document.GetMat();
  // Scored lines come first: of a laser those for its weak pens, else those that one of two tools draws.
  m_paths = CZR_VyrnCutPathSorter(mat, m_cutter, m_scores ? m_scores : ZR_FindScoredLines(job))
                .Sort(job.objects, m_options, job.opened);
  m_preview.SetPaths(m_paths, hasJobs ? ZR_FindLook(m_jobs, m_cutter, &job) : JobLook(),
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

bool CZR_VyrnCutPathSorterDialog::OnCommand(Code command) {
  const bool isByHand = command == m_slider.GetCode() || command == m_list.GetCode();
  if (isByHand && m_isPlaying) SetPlaying(false);
  switch (command) {
    case kSortAgain:
      Resort();
      return true;
    case kPlay:
      SetPlaying(!m_isPlaying);
      return true;
    case kStop:
      SetPlaying(false);
      Rewind();
      return true;
    case kProgress:
      ShowSliderStep(Preview::Earlier::Go);
      return true;
    case kPathList:
      if (const int row = m_list.GetSelectedItem(); row >= 0) {
        m_slider.SetPos(row * GetStepsPerPath());
        m_preview.ShowStep(Preview::Step{std::size_t(row), Preview::Chosen}, Preview::Earlier::Go);
      }
      return true;
    default:
      return FieldsDialog::OnCommand(command);
  }
}

}  // namespace

bool ZR_ChooseCutOrder(const CZR_VyrnDocument& document, const CZR_VyrnCutter& cutter, CZR_VyrnCutJobList& jobs,
                       CZR_VyrnCutPathSorter::Test scores) {
  return CZR_VyrnCutPathSorterDialog(document, cutter, jobs, std::move(scores)).Run();
}
