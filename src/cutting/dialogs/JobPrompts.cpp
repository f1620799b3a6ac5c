#include "cutting/dialogs/JobPrompts.h"

#include "core/color/ColorName.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/style/VyrnPen.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kJobTitle{1448}, kJobNumber{1449}, kLoadFilm{31206};
constexpr TextId kPutInPen{31290}, kPutInBlade{31291}, kPenIntoTool{31292}, kBladeIntoTool{31293};
}  // namespace Text

static constexpr Code kLoadMat = "bLod"_code;

JobPrompt::JobPrompt(CZR_VyrnCutter& cutter, CZR_VyrnCutJobList& jobs, std::size_t index)
    : m_cutter(cutter),
      m_jobs(jobs),
      m_job(jobs.GetJobs()[index]),
      m_index(index),
      m_tools(m_job.tools),
      m_material(cutter, {.readOnly = m_job.isMaterialJob, .toolLocked = true}) {}

CZR_String JobPrompt::SayWhatIsNext() const {
  return CZR_String(Text::kJobTitle) + " " + std::string(ZR_Trim(m_job.name));
}

void JobPrompt::InitControls() {
  AttachControls({{"uCol"_code, &m_thumbnail}, {"uPCl"_code, &m_penColor}});
  m_thumbnail.Show(m_job.isColorJob);
  m_thumbnail.SetObjects({m_job.objects.begin(), m_job.objects.end()}, PreviewLook::kWithEffects);
  AddText("sJbt"_code, [this] { return SayWhatIsNext(); });
  ShowWhen("sJbt"_code, [this] { return !m_job.name.empty(); });
  AddText("sJob"_code,
          [this] { return ZR_FormatText(CZR_String(Text::kJobNumber), m_index + 1, m_jobs.GetJobs().size()); });
  AddList(
      "mJTl"_code, m_slot, [this] { return m_cutter.GetSettings().ListToolSlots(); },
      [this] { m_material.SetToolData(m_tools[m_slot == 1]); });
  ShowWhen("mJTl"_code, [this] { return m_job.hasTwoTools; });
  AddPen();
  m_material.Create(*this, "vMat"_code);
  m_material.SetToolData(m_tools[0]);
}

void JobPrompt::AddPen() {
  const CZR_VyrnPen* const pen = m_job.pen.get();
  AddText("sPCn"_code, [pen] {
    const CZR_String set = pen ? pen->setName : "";
    return CZR_String(pen ? pen->name : "") + (set.empty() ? "" : " / " + set);
  });
  ShowWhen({"sPCl"_code, "sPCn"_code}, [pen] { return pen != nullptr; });
  m_penColor.Show(pen != nullptr);
  if (pen) m_penColor.SetSolidColor(pen->color);
}

bool JobPrompt::UpdateDataFromControls() {
  m_job.tools = m_tools;
  return true;
}

bool JobPrompt::OnCommand(Code command) {
  if (command != CutAnswer::kSkipJob) return FieldsDialog::OnCommand(command);
  EndDialog(command);
  return true;
}

CZR_VyrnCutColorJobDialog4::CZR_VyrnCutColorJobDialog4(const CZR_VyrnDocument& document, CZR_VyrnCutter& cutter,
                                                       CZR_VyrnCutJobList& jobs, std::size_t index, bool isFollowing,
                                                       std::function<void()> moveMat)
    : JobPrompt(cutter, jobs, index),
      m_isFollowing(isFollowing),
      m_moveMat(std::move(moveMat)),
      m_preview(cutter, document, ZR_GetDisplayUnit(document)) {}

// True: this is the first job for a sheet of film. If a pen draws, all colors may be on one sheet.
bool CZR_VyrnCutColorJobDialog4::NeedsItsFilm() const {
  const std::span<const CZR_VyrnCutJob> jobs = m_jobs.GetJobs();
  const auto sharesSheet = [this](const CZR_VyrnCutJob& job) { return job.SharesSheet(m_job); };
  return m_jobs.GetFilm(m_job) &&
         std::ranges::none_of(jobs, [](const CZR_VyrnCutJob& job) { return job.draws || job.tools[0].Draws(); }) &&
         std::ranges::none_of(jobs.first(m_index), sharesSheet);
}

CZR_String CZR_VyrnCutColorJobDialog4::SayWhatIsNext() const {
  return NeedsItsFilm() ? CZR_String(ZR_FormatText(CZR_String(Text::kLoadFilm), ZR_SayColor(m_job.color)))
                        : JobPrompt::SayWhatIsNext();
}

// What the user has to do before this job.
CZR_String CZR_VyrnCutColorJobDialog4::SayWhatToPutIn() const {
  const std::vector<CZR_String> slots = m_cutter.GetSettings().ListToolSlots();
  CZR_String text;
  for (const auto& tool : std::span(m_job.tools).first(m_job.hasTwoTools ? 2 : 1)) {
    text += text.empty() ? "" : "\n";
    text += slots.size() < 2 ? CZR_String(tool.Draws() ? Text::kPutInPen : Text::kPutInBlade)
                             : ZR_FormatText(CZR_String(tool.Draws() ? Text::kPenIntoTool : Text::kBladeIntoTool),
                                             slots.at(std::size_t(tool.slot)));
  }
  return text;
}

void CZR_VyrnCutColorJobDialog4::InitControls() {
  JobPrompt::InitControls();
  AttachControls({{"uPrv"_code, &m_preview}, {"uFlm"_code, &m_film}});
  m_film.SetSolidColor(m_job.color);
  m_film.Show(NeedsItsFilm());
  m_thumbnail.Show(m_job.isColorJob && !NeedsItsFilm());
  if (m_job.draws) AddText(CutAnswer::kCutJob, [] { return CZR_String(Text::kDraw); });
  AddText("sPut"_code, [this] { return SayWhatToPutIn(); });
  ShowWhen("sPut"_code, [this] { return m_job.waitsForUser; });
  ShowWhen("sSnt"_code, [this] { return m_isFollowing; });
  ShowWhen(kLoadMat, [this] { return bool(m_moveMat); });
  m_preview.SetData({.look = ZR_FindLook(m_jobs, m_cutter, &m_job),
                     .copies = m_jobs.GetCopies(),
                     .bounds = m_jobs.GetPlacedBox(m_job, m_cutter),
                     .mode = m_jobs.GetCutMode(m_cutter),
                     .mirror = m_jobs.plan.mirror,
                     .mirrorMiddle = m_jobs.GetMirrorMiddle(m_job, m_cutter)});
}

// Escape stops the cut: a job is only skipped on purpose.
bool CZR_VyrnCutColorJobDialog4::OnCommand(Code command) {
  if (command == CutAnswer::kCutJob) {
    UpdateDataFromControls();
    EndDialog(command);
    return true;
  }
  if (command == CutAnswer::kStop || command == Answer::kCancel) {
    EndDialog(CutAnswer::kStop);
    return true;
  }
  if (command == kLoadMat) {
    m_moveMat();
    return true;
  }
  return m_preview.OnZoomCommand(command) || JobPrompt::OnCommand(command);
}

Code InsertToolDialog::Run() {
  const Code end = DoModal(m_job.pen ? "CZRNS_VyrnInsertPenWindowController" : "CZRNS_VyrnInsertBladeWindowController");
  if (end == Answer::kOk) m_cutter.GetSettings().GetTool(m_job.tool, m_job.tools[0].holder) = m_job.tools[0];
  return end;
}

void InsertToolDialog::InitControls() {
  JobPrompt::InitControls();
  if (m_job.pen) return;
  AttachControls({{"uImg"_code, &m_picture}});
  CZR_Icon blade;
  blade.LoadFromFile("nalbrook_blade.svg");
  m_picture.SetIconImage(blade);
}
