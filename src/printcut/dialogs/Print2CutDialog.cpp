// The user brings the cutter's pointer, or its camera's crosshair, to one mark after the other.
#include <thread>

#include "core/MessageBox.h"
#include "core/net/Url.h"
#include "core/text/SharedTexts.h"
#include "cutting/devices/makers/VyrnDeviceKnkForce.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "document/VyrnDocument.h"
#include "printcut/MarkWalk.h"
#include "printcut/dialogs/MarkWizard.h"
#include "raster/codecs/ImageFormats.h"

namespace Text {
constexpr TextId kTakingPicture{27010}, kNoEyePicture{27011}, kNeedsLine{27030};
}  // namespace Text

namespace {

using Pad = CZR_VyrnControlBladeMover;

Point ToPoint(Steps steps) { return {double(steps.x), double(steps.y)}; }

// Through a queue or a file, nothing reaches the cutter before the job is whole: the head would not follow the pad.
bool IsQueued(PortKind kind) { return kind == PortKind::Printer || kind == PortKind::File; }

class CZR_VyrnHpglPrint2CutDialog : public MarkWizard {
 public:
  explicit CZR_VyrnHpglPrint2CutDialog(CutSession& session, std::string_view hintFolder = "hpgl/PrintCut")
      : MarkWizard(session, hintFolder),
        m_isVertical(session.document.GetMat().GetOrientation() == DocumentMat::Vertical),
        m_frame(session.cutter.MakeFrame(session.document.GetMat())) {}

 protected:
  void InitControls() override;
  void OnOk() override;
  void OnPrevious() override;
  void OnPadPosition(PadEvent event) override;
  void Leave(Code code) override {
    SetPointer(false);
    MarkWizard::Leave(code);
  }

  // Places are in the page's directions, and what a job must be given to cut there.
  virtual std::optional<Point> GetSheetsOrigin() const;
  virtual void PointAt(Point place);
  virtual std::optional<Point> GetPointedPlace() const;  // none: it is not known

  const bool m_isVertical;
  const CutFrame m_frame;

 private:
  bool Begin();
  void SetPointer(bool on);
  void ShowStep(std::size_t step);
  void ShowRecorded(std::size_t step);
  void Confirm();
  Steps GetHeadShift() const;

  std::optional<MarkWalk> m_walk;  // none: the introduction is shown
  std::size_t m_step = 0;
  std::array<CZR_ControlStaticText, 3> m_places;
};

void CZR_VyrnHpglPrint2CutDialog::InitControls() {
  MarkWizard::InitControls();
  AttachControls({{"sRg1"_code, &m_places[0]}, {"sRg2"_code, &m_places[1]}, {"sRg3"_code, &m_places[2]}});
  for (CZR_ControlStaticText& place : m_places) place.SetText(CZR_String(Text::kNotSet));
  ShowIntro();
  if (!m_session.wasShownByLaser || !m_session.measured) return;
  After({}, [this] {  // the sheet still lies as it was measured
    if (!Begin()) return;
    m_walk->SetMeasured(*m_session.measured);
    for (std::size_t step = 0; step < m_walk->GetLength(); ++step) ShowRecorded(step);
    ShowStep(m_walk->GetLength() - 1);
    PointAt(m_walk->GetRecorded(m_step));
  });
}

// Cutters for rolls count from where the user has put the sheet's last mark; others have a mat.
std::optional<Point> CZR_VyrnHpglPrint2CutDialog::GetSheetsOrigin() const {
  return m_settings.GetTraits().axes ? std::nullopt : std::optional(m_frame.FlipFromDevice({}));
}

bool CZR_VyrnHpglPrint2CutDialog::Begin() {
  if (IsQueued(m_settings.portKind)) {
    ZR_MessageBoxById(Text::kNeedsLine);
    return false;
  }
  if (!UpdateDataFromControls()) return false;
  if (!Connect(&m_session.document) || !ZR_CheckDeviceReady(&m_device)) {
    ShowIntro();
    return false;
  }
  BeginJobOnce();
  SetPointer(true);
  StartAntiTimeoutTimer();
  m_walk.emplace(*m_session.marks, GetRegMarks().GetValues().placement, m_isVertical, GetSheetsOrigin());
  return true;
}

void CZR_VyrnHpglPrint2CutDialog::SetPointer(bool on) {
  if (m_device.IsConnected()) Talk([=, this] { m_device.SetPointer(on); });
}

void CZR_VyrnHpglPrint2CutDialog::ShowStep(std::size_t step) {
  constexpr const char* kPages[] = {"regmarkTL", "regmarkTR", "regmarkBR", "regmarkBL"};
  m_step = step;
  const bool isLast = step + 1 == m_walk->GetLength();
  ShowPage(kPages[m_walk->GetCorner(step)], isLast ? Text::kCut : Text::kNext, isLast ? Pad::Cut : Pad::Ok);
}

void CZR_VyrnHpglPrint2CutDialog::ShowRecorded(std::size_t step) {
  constexpr std::size_t kLines[] = {0, 1, 2, 1};
  const Point at = m_walk->GetRecorded(step);
  m_places[kLines[m_walk->GetCorner(step)]].SetText(
      ZR_FormatText("%.2f, %.2f", at.x / m_frame.stepsPerInch.x, at.y / m_frame.stepsPerInch.y));
}

// The way from a point of the job to where the head is when its pointer shows what is cut there.
Steps CZR_VyrnHpglPrint2CutDialog::GetHeadShift() const {
  const Steps pointer = m_device.GetPointerShift();
  return m_device.GetJobShift(*m_session.marks) + (pointer == Steps{} ? m_settings.laserOffset : pointer);
}

void CZR_VyrnHpglPrint2CutDialog::PointAt(Point place) {
  const Steps head = ZR_RoundSteps(m_frame.FlipToDevice(place)) + GetHeadShift();
  Talk([&] { m_device.MovePointerTo(head - m_device.GetPointerShift()); });
  ShowPosition();
}

std::optional<Point> CZR_VyrnHpglPrint2CutDialog::GetPointedPlace() const {
  return m_frame.FlipFromDevice(ToPoint(m_device.GetHead() - GetHeadShift()));
}

void CZR_VyrnHpglPrint2CutDialog::OnOk() {
  if (m_walk) return m_pad.ReportPosition();
  if (!Begin()) return;
  ShowStep(0);
  PointAt(m_walk->Predict(0));
}

void CZR_VyrnHpglPrint2CutDialog::OnPrevious() {
  if (m_step == 0) {
    m_walk.reset();
    return ShowIntro();
  }
  ShowStep(m_step - 1);
  PointAt(m_walk->Predict(m_step));
}

void CZR_VyrnHpglPrint2CutDialog::OnPadPosition(PadEvent event) {
  ShowPosition();
  if (m_walk && (event == PadEvent::Report || event == PadEvent::Center)) Confirm();
}

void CZR_VyrnHpglPrint2CutDialog::Confirm() {
  if (!m_device.IsConnected()) {  // a cutter that is opened anew has another origin
    m_walk.reset();
    Disconnect(HeadAtEnd::InPlace);  // also ends the job and the timer, which know nothing of that yet
    ZR_ReportDeviceError(DeviceError::NotFound, m_device.GetPortProblem());
    return ShowIntro();
  }
  const std::optional<Point> place = GetPointedPlace();
  if (!place) return;
  m_walk->Record(m_step, *place);
  ShowRecorded(m_step);
  if (m_step + 1 < m_walk->GetLength()) {
    ShowStep(m_step + 1);  // from here on, m_step is the next mark
    PointAt(m_walk->Predict(m_step));
  } else if (UpdateDataFromControls() && Correct(m_walk->GetMeasured())) {
    SetPointer(false);
    EndDialog(Answer::kOk);
  }
}

// For a cutter with a camera of its own: that takes a picture of each mark, and the pad moves the crosshair in it.
class CZR_VyrnKnkForcePrint2CutDialog : public CZR_VyrnHpglPrint2CutDialog {
 public:
  CZR_VyrnKnkForcePrint2CutDialog(CutSession& session, CZR_VyrnDeviceKnkForce& force)
      : CZR_VyrnHpglPrint2CutDialog(session, "knkforce/PrintCut"), m_force(force) {}

  bool OnCommand(Code command) override {
    if (command != m_look.GetCode()) return MarkWizard::OnCommand(command);
    if (m_pad.GetPadMode() == Pad::Forward) PointAt(GetPointedPlace().value_or(m_middle));
    return true;
  }

 private:
  void InitControls() override;
  void PointAt(Point place) override;
  std::optional<Point> GetPointedPlace() const override;
  std::optional<CZR_Image> TakePicture(Steps at, CZR_VyrnProgress& progress);

  CZR_VyrnDeviceKnkForce& m_force;
  Point m_middle{};  // of the picture
  bool m_hasPicture = false;
};

void CZR_VyrnKnkForcePrint2CutDialog::InitControls() {
  CZR_VyrnHpglPrint2CutDialog::InitControls();
  m_camera.Show(true);
  m_look.Show(true);
  m_pad.m_OnForward.Add([this](PadEvent arrow) {
    m_camera.MoveCrosshair({double((arrow == PadEvent::Right) - (arrow == PadEvent::Left)),
                            double((arrow == PadEvent::Down) - (arrow == PadEvent::Up))});
  });
}

std::optional<CZR_Image> CZR_VyrnKnkForcePrint2CutDialog::TakePicture(Steps at, CZR_VyrnProgress& progress) {
  constexpr std::size_t kLargest = 16 << 20;
  m_force.EyeMoveTo(at);
  m_force.EyeOn();
  for (long done = 0; done < 100; done = m_force.GetEyeProgress()) {
    if (progress.IsCancelled() || !m_force.IsConnected()) return std::nullopt;
    progress.SetProgress(done, 100);
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  const std::optional<Bytes> file = CZR_Url(m_force.GetEyePictureAddress()).Get(kLargest, &progress);
  return file ? ZR_DecodeImage(*file) : std::nullopt;
}

// The cutter itself adds the camera's offset as the factory has set it: here only the user's change of it is added.
void CZR_VyrnKnkForcePrint2CutDialog::PointAt(Point place) {
  const Steps moved = m_settings.GetTraits().defaults.laserOffset - m_settings.laserOffset;
  const Steps at = ZR_RoundSteps(m_frame.FlipToDevice(place)) + m_device.GetJobShift(*m_session.marks) - moved;
  std::optional<CZR_Image> picture;
  const JobEnd end = ZR_RunJob(CZR_String(Text::kTakingPicture), [&](CZR_VyrnProgress& progress) {
    picture = TakePicture(at, progress);
    return picture.has_value();
  });
  m_middle = place;
  m_hasPicture = picture.has_value();
  m_camera.SetPicture(std::move(picture).value_or(CZR_Image()));
  m_pad.SetPadMode(Pad::Forward);
  if (end == JobEnd::Failed) ZR_MessageBoxById(Text::kNoEyePicture);
}

// The picture is upright on a vertical mat, and turned with the sheet on a horizontal one.
std::optional<Point> CZR_VyrnKnkForcePrint2CutDialog::GetPointedPlace() const {
  constexpr double kStepsPerPixel = 20. / 7;
  const Point off = m_camera.GetCrosshairOffset() * kStepsPerPixel;
  if (!m_hasPicture) return std::nullopt;
  return m_middle + (m_isVertical ? off : Point{off.y, -off.x});
}

}  // namespace

Code ZR_RunPrint2CutDialog(CutSession& session) {
  auto* const force = dynamic_cast<CZR_VyrnDeviceKnkForce*>(session.GetDevice());
  return force ? CZR_VyrnKnkForcePrint2CutDialog(session, *force).Run() : CZR_VyrnHpglPrint2CutDialog(session).Run();
}
