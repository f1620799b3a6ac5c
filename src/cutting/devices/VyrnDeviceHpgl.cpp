// Moves, and the commands that are given by hand.
#include "cutting/devices/VyrnDeviceHpgl.h"

#include <charconv>

#include "document/VyrnDocument.h"
#include "geometry/Lines.h"

using namespace std::chrono_literals;

WritePolicy CZR_VyrnDeviceHpgl::GetWritePolicy() const { return m_settings.GetDialect().write; }

void CZR_VyrnDeviceHpgl::OnPortOpened() {
  m_dialect = &m_settings.GetDialect();
  m_hasBegun = m_isDown = m_hasMoved = false;
  m_allowsNegative = m_settings.GetTraits().allowsNegative;
}

bool CZR_VyrnDeviceHpgl::CountsFromFirstMark() const {
  return m_settings.GetTraits().markKind == MarkKind::ByCutter &&
         m_settings.GetDialect().markPlacing == Dialect::AtFirstMark;
}

Steps CZR_VyrnDeviceHpgl::PlaceForRegMarks(const BuiltMarks& marks, const CutFrame& frame) const {
  switch (m_settings.GetDialect().markPlacing) {
    case Dialect::LessLaser:
      return Steps{} - m_settings.laserOffset;
    case Dialect::BesideCamera:
      return {m_settings.laserOffset.y, -m_settings.laserOffset.x};
    default:
      return CountsFromFirstMark() ? ZR_PlaceAtFirstMark(marks, frame) : Steps{};
  }
}

void CZR_VyrnDeviceHpgl::SendInit(Purpose purpose) {
  m_output->Append(m_dialect->init);
  const bool isByHand = purpose == Purpose::ByHand;
  if (m_settings.useSoftwareSpeed && (isByHand || m_dialect->hasOneSpeed)) m_output->Append(m_dialect->speedByHand);
  if (isByHand) m_output->Append(m_dialect->byHand);
}

void CZR_VyrnDeviceHpgl::SendSpeedPressure(const Effort& effort) {
  if (m_dialect->speedText && m_settings.useSoftwareSpeed) m_output->Send(m_dialect->speedText(effort));
}

void CZR_VyrnDeviceHpgl::OnAction(CutAction action) {
  if (std::exchange(m_action, action) != action && action == CutAction::FlexCutSumma)
    m_output->Append(m_dialect->flexCut);
}

void CZR_VyrnDeviceHpgl::Write(const Dialect::Form& form, Steps at) {
  Steps told = at;
  if (m_dialect->writesYFirst) std::swap(told.x, told.y);
  char text[96];
  char* end = std::ranges::copy(form.before, text).out;
  end = std::to_chars(end, end + 24, told.x).ptr;
  *end++ = ',';
  end = std::to_chars(end, end + 24, told.y).ptr;
  m_output->WriteMove({text, std::ranges::copy(form.after, end).out}, at);
  m_head = at;
  m_hasMoved = true;
  m_farthest = {std::max(m_farthest.x, at.x), std::max(m_farthest.y, at.y)};
}

void CZR_VyrnDeviceHpgl::PenUpTo(Steps at) {
  if (!m_allowsNegative) at = {std::max(at.x, 0L), std::max(at.y, 0L)};
  if (m_dialect->skipsSameMove && m_hasMoved && !m_isDown && at == m_head) return;
  Write(m_isDown ? m_dialect->moveAfterDraw.value_or(m_dialect->move) : m_dialect->move, at);
  if (m_dialect->doublesMoves) Write(m_dialect->move, at);
  m_isDown = false;
}

void CZR_VyrnDeviceHpgl::PenDownTo(Steps at, bool evenInPlace) {
  if (!m_allowsNegative) at = {std::max(at.x, 0L), std::max(at.y, 0L)};
  if (m_isDown && at == m_head && !evenInPlace) return;
  Write(m_isDown && m_dialect->drawOn ? *m_dialect->drawOn : m_dialect->draw, at);
  m_isDown = true;
}

void CZR_VyrnDeviceHpgl::BeginJob() {
  if (!m_output) return;
  m_head = {};
  m_isDown = m_hasMoved = false;
  m_hasBegun = true;
  SendInit(Purpose::ByHand);
  m_output->Flush();
}

bool CZR_VyrnDeviceHpgl::Begin() {
  if (!m_hasBegun) BeginJob();
  return m_output.has_value();
}

void CZR_VyrnDeviceHpgl::EndJob(HeadAtEnd head) {
  if (!m_output || (!std::exchange(m_hasBegun, false) && m_dialect->ending.needsBegin)) return;
  if (head == HeadAtEnd::AsOrigin) {
    QueryPosition();
    m_settings.headOrigin = m_head;
  }
  m_output->Send(head == HeadAtEnd::Home ? m_dialect->ending.home : m_dialect->ending.inPlace);
  m_output->Drain();
  m_output->Pause(m_dialect->ending.wait);
}

void CZR_VyrnDeviceHpgl::Jog(JogDirection direction, JogStep step) {
  constexpr Steps kDirections[] = {{0, 1}, {0, -1}, {1, 0}, {-1, 0}};
  if (Begin()) MoveTo(m_head + kDirections[int(direction)] * m_settings.GetJogStep(step));
}

void CZR_VyrnDeviceHpgl::MoveTo(Steps at) {
  if (!Begin()) return;
  PenUpTo(at);
  m_output->Drain();
}

Steps CZR_VyrnDeviceHpgl::GetPointerShift() const {
  constexpr Steps kSigns[] = {{0, 0}, {1, -1}, {1, 1}, {-1, -1}};
  const Steps sign = kSigns[m_settings.GetDialect().pointer];
  return {sign.x * m_settings.laserOffset.x, sign.y * m_settings.laserOffset.y};
}

void CZR_VyrnDeviceHpgl::SetPointer(bool on, bool) {
  if (!m_output) return;
  if (const std::string_view text = on ? m_dialect->pointerOn : m_dialect->pointerOff; !text.empty())
    m_output->Send(text);
}

void CZR_VyrnDeviceHpgl::SendTerminator() {
  if (m_output) m_output->Send(m_dialect->terminator);
}

std::optional<Steps> CZR_VyrnDeviceHpgl::DrawCrosshair() {
  if (!Begin()) return std::nullopt;
  const Dialect::Crosshair& cross = m_dialect->crosshair;
  const Steps start = m_head, center = start + Steps{cross.offset, cross.offset};
  for (const Steps arm : {Steps{cross.arm, 0}, Steps{0, cross.arm}}) {
    PenUpTo(center - arm);
    PenDownTo(center + arm);
  }
  PenUpTo(start);
  m_output->Send(cross.end);
  m_output->Drain();
  if (!cross.end.empty()) m_hasBegun = false;  // that command ends the job
  if (cross.wait > 0ms) {                      // until the head is home again
    const double way = m_settings.FromDeviceX(Unit::Millimetre, ZR_Length({double(center.x), double(center.y)}));
    const long perSecond = std::max(1L, m_settings.GetTraits().speed.ToDevice(m_settings.GetTool(0).speed));
    m_output->Pause(cross.wait + std::chrono::milliseconds(long(way * 1000) / perSecond));
  }
  if (!cross.restart.empty()) {
    m_output->Send(cross.restart);
    m_head = {};
    m_hasBegun = true;
  }
  return IsConnected() ? std::optional(center) : std::nullopt;
}

bool CZR_VyrnDeviceHpgl::StartMarkScan(const BuiltMarks& marks, CZR_VyrnProgress& progress) {
  return Watching(progress, [&] { return ScanRegMarks(marks, nullptr, progress); });
}

void CZR_VyrnDeviceHpgl::SendMarkDistances(const BuiltMarks&, Steps distances) {
  m_output->Send(m_dialect->markBlock ? m_dialect->markBlock(distances, m_settings)
                                      : ZR_FormatText("TB25,%d,%d;CT1;\n", distances.x, distances.y));
  m_output->Pause(m_dialect->markWait);
}

std::string CZR_VyrnDeviceHpgl::MakeTb99Block(const char* scan, Steps apart, const char* end) const {
  const MarkValues& marks = m_settings.GetRegMarks()->GetValues();
  // Not 25.4: these cutters have always been told their marks larger than they are.
  const auto length = [&](double mm) { return long(mm / 20.54 * double(m_settings.nominalSteps)); };
  CZR_String block =
      ZR_FormatText("TB99;TB57,1,1;TB59,0,0;TB50,0;TB51,%d;TB52,2;TB53,%d;TB54,0,0;TB55,1;%s,%d,%d;TB99;",
                    length(marks.size), length(marks.thickness), scan, apart.x, apart.y);
  block.ReplaceAll(";", end);
  return block;
}

bool CZR_VyrnDeviceHpgl::EndTest(bool endsPage) {
  if (endsPage) m_output->Append(m_dialect->pageEnd);
  m_output->Drain();
  m_output->Pause(1000ms);
  return Close();
}

bool CZR_VyrnDeviceHpgl::TestConnection(CZR_VyrnProgress& progress) {
  if (!Open({}, &progress, "TestConnectionLog")) return false;
  if (!m_dialect->test.empty()) {
    m_output->Append(m_dialect->test);
    return EndTest(false);
  }
  SendInit(Purpose::Test);
  PenUpTo({0, 500});  // a short move, and back
  PenUpTo({});
  return EndTest();
}

bool CZR_VyrnDeviceHpgl::AreaTest(const CZR_VyrnDocument& document, const CZR_VyrnCutJobList& jobs,
                                  CZR_VyrnProgress& progress) {
  m_mat = document.GetMat();
  const CutFrame frame = m_cutter.MakeFrame(m_mat);
  const auto [left, top, right, bottom] = jobs.GetBounds();
  if (!ZR_FitsDevice(frame.ToDevice({left, top})) || !ZR_FitsDevice(frame.ToDevice({right, bottom}))) {
    return Fail(DeviceError::BadCoordinates);
  }
  if (!Open({}, &progress, "AreaTestLog")) return false;
  const CutMode mode = jobs.GetCutMode(m_cutter);
  m_allowsNegative = m_allowsNegative || mode == CutMode::Center;
  SendInit(Purpose::Job);
  const Tool& tool = m_settings.GetTool(0);
  SendSpeedPressure({tool.slot, tool.moveSpeed, tool.speed});
  const Steps offset = Place(jobs.GetBounds(), frame, mode, {}, nullptr).offset + m_settings.headOrigin;
  for (const Point corner : {Point{left, top}, {right, top}, {right, bottom}, {left, bottom}, {left, top}}) {
    PenUpTo(ZR_RoundSteps(frame.ToDevice(corner)) + offset);
  }
  PenUpTo({});
  return EndTest();
}
