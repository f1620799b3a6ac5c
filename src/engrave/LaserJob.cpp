/*
 * Streams a whole job to the output: preamble, raster passes, vector block, return of the head and
 * trailer. A pass is split into areas, bands, repeats and rows, and its bytes are sent in paced
 * pieces. The raster and path methods share the head, the last step and the stop flag, so each row
 * or line sent must also be passed on to the head. Progress is handed down as nested shares of the
 * whole, weighted by the estimated bytes.
 */
#include "engrave/LaserJob.h"

#include <cmath>

using namespace std::chrono_literals;

namespace {

struct Pace {
  std::size_t piece;
  std::chrono::milliseconds pause;
};
constexpr Pace kTablePace{512, 10ms}, kBandPace{10240, 8ms};
constexpr auto kPauseAfterText = 10ms, kPauseAfterPaths = 2000ms;

// Sends whole pieces; the rest stays in `text` for the next call.
void SendPieces(Output& output, std::string& text, const Pace& pace) {
  // With pieces of 512, a text of 1100 bytes gives two writes and keeps 76 bytes. They are erased
  // once at the end, so the rest is not shifted for each piece.
  std::size_t sent = 0;
  for (; text.size() - sent >= pace.piece; sent += pace.piece) {
    output.WriteMove(std::string_view(text).substr(sent, pace.piece));
    output.Pause(pace.pause);
  }
  text.erase(0, sent);
}

// Takes a copy of the text, as SendPieces eats it up; what is shorter than a piece goes out last.
void SendAll(Output& output, std::string text, const Pace& pace) {
  SendPieces(output, text, pace);
  output.WriteMove(text);
  output.Pause(kPauseAfterText);
}

// How much there is to send, roughly in bytes: so the parts of the job get their shares of the progress.
double GetWork(const CZR_VyrnEngraveRasterPass& pass, const CZR_VyrnEngravePen& pen) {
  double pixels = 0;
  for (const CZR_Rect& area : pass.GetAreas()) pixels += double(area.Width()) * double(area.Height());
  // Eight pixels count as a byte: 800 by 100 pixels, done twice, are 20000.
  return pixels / 8 * double(std::max(pen.repeat, 1L));
}

double GetWork(std::span<const LaserPath> paths) {
  constexpr double kBytesOfPoint = 10;
  double points = 0;
  for (const LaserPath& path : paths) points += double(path.points.size());
  return points * kBytesOfPoint;
}

}  // namespace

Steps ZR_GetExtraCut(const CZR_VyrnEngravePen& pen) {
  // A value of 2 gives 80 steps up, which is negative because y grows downward in the field; -2
  // gives 80 steps to the left.
  const long steps = long(pen.optionDValue * 40);
  return steps >= 0 ? Steps{0, -steps} : Steps{steps, 0};
}

void PartOfJob::SetProgress(long value, long of) {
  constexpr long kAll = 1000;
  // In a part from 0.5 to 1, step 1 of 2 is reported as 750 of 1000. The `max` keeps an empty part
  // from dividing by zero.
  m_whole.SetProgress(std::lround(At(double(value) / double(std::max(of, 1L))) * kAll), kAll);
}

void ZR_SendLaserPreamble(const LaserCommands& commands, Output& output) {
  output.WriteMove(commands.JobHeader());
  // The text ends with a pause before the byte blocks follow.
  SendAll(output, commands.PenTableText(), kTablePace);
  for (const std::string& bytes : commands.PenTableBytes()) output.WriteMove(bytes);
  output.WriteMove(commands.RasterSetup());
}

bool LaserJob::GoesOn() {
  // Once set, the flag stays, so all the nested loops end even if the output recovers.
  m_isStopped = m_isStopped || !m_output.IsOk() || m_progress.IsCancelled();
  return !m_isStopped;
}

bool LaserJob::Send(std::span<const LaserPath> paths) {
  std::vector<CZR_VyrnEngraveRasterPass> passes = ZR_BuildEngraveRaster(m_job);
  ZR_SendLaserPreamble(m_commands, m_output);
  double all = GetWork(paths), done = 0;
  // The sum must be complete before the first pass starts, since the shares are fractions of it.
  for (const CZR_VyrnEngraveRasterPass& pass : passes) all += GetWork(pass, m_job.preset.pens[pass.GetPen()]);
  for (CZR_VyrnEngraveRasterPass& pass : passes) {
    const double start = done;
    done += GetWork(pass, m_job.preset.pens[pass.GetPen()]);
    SendPass(std::move(pass), {m_progress, start / all, done / all});
  }
  if (!paths.empty() && GoesOn()) SendCommands(paths, {m_progress, done / all, 1});
  // Sent after a stop as well, so that the head goes back and the job is closed.
  m_output.WriteMove(m_head.ReturnAfterJob());
  m_output.WriteMove(LaserCommands::JobTrailer());
  return !m_isStopped;
}

// Takes the pass over, so that the memory of its pixels is free again once it is sent.
void LaserJob::SendPass(CZR_VyrnEngraveRasterPass pass, PartOfJob progress) {
  // Rendering takes about this part of the time. Greys are drawn as they are sent.
  const double rendered = m_job.preset.markMode == MarkMode::Grey ? 0 : 0.1;
  PartOfJob rendering = progress.GetPart(0, rendered);
  // A failed rendering stops the whole job, not just this pass.
  if (!GoesOn() || !pass.Render(&rendering)) {
    m_isStopped = true;
    return;
  }
  const CZR_VyrnEngravePen& pen = m_job.preset.pens[pass.GetPen()];
  // Must come before the first band, because the move to it looks up this pen's focus.
  m_head.SetRasterPen(pass.GetPen());
  const PartOfJob sending = progress.GetPart(rendered, 1);
  // Areas get their shares by height: of two with 100 and 300 rows, the first takes a quarter.
  long height = 0, above = 0;
  for (const CZR_Rect& area : pass.GetAreas()) height += area.Height();
  for (const CZR_Rect& area : pass.GetAreas()) {
    RowCoder rows(pass, area, m_job.preset);
    const double start = double(above) / double(height);
    above += area.Height();
    SendArea(rows, area, pen, sending.GetPart(start, double(above) / double(height)));
  }
}

void LaserJob::SendArea(RowCoder& rows, const CZR_Rect& area, const CZR_VyrnEngravePen& pen, PartOfJob progress) {
  std::vector<CZR_Rect> bands;
  if (!m_job.preset.noSkipWhite) bands = rows.SplitIntoClusters(m_job.dpi.x / 4, m_progress);
  // With no cluster or a single one, the area is sent whole.
  if (bands.size() < 2) bands = {area};
  long height = 0, above = 0;
  for (const CZR_Rect& band : bands) height += band.Height();
  for (const CZR_Rect& band : bands) {
    const double start = double(above) / double(height);
    above += band.Height();
    SendRasterBand(rows, band, pen, progress.GetPart(start, double(above) / double(height)));
  }
}

void LaserJob::SendRasterBand(RowCoder& rows, const CZR_Rect& band, const CZR_VyrnEngravePen& pen, PartOfJob progress) {
  const bool isUp = m_job.preset.bottomUp;
  for (long repeat = 0; repeat < pen.repeat && GoesOn(); ++repeat) {
    // The head starts at the edge below the last row when it works upward, although the first row
    // encoded is `bottom - 1`: a band from 100 to 200 starts at 200 and sends rows 199 to 100.
    m_output.WriteMove(m_head.MoveToBand({band.left, isUp ? band.bottom : band.top}, m_isFirst, repeat > 0));
    // The number goes up for repeats too, across all passes.
    std::string text = m_commands.BandHeader(pen, band, ++m_blocks);
    for (long i = 0; i < band.Height() && GoesOn(); ++i) {
      const std::string row = rows.Encode(isUp ? band.bottom - 1 - i : band.top + i, band.left, band.right);
      text += ZR_LaserCommand("*b%dW", row.size());
      text += row;
      // Keeps the head's place in step with the rows; without it the next relative move would be
      // off by the band's height.
      m_head.PassRows(isUp ? -1 : 1);
      progress.SetProgress(repeat * band.Height() + i + 1, pen.repeat * band.Height());
      SendPieces(m_output, text, kBandPace);
    }
    // Reached after a cancel in the middle of the rows, too, so the open block is closed.
    SendAll(m_output, text + LaserCommands::BandEnd(pen), kBandPace);
  }
  // Cleared after the repeats, so MoveToBand sees all of those of the first band as first.
  m_isFirst = false;
}

void LaserJob::SendCommands(std::span<const LaserPath> paths, PartOfJob progress) {
  const CZR_VyrnEngravePenPalette& pens = m_job.preset.pens;
  const auto select = [](std::size_t pen) { return ZR_FormatText("SP%d;", pen + 1); };
  // PenTo sends differences from this point, so it must be the place to which the head is now
  // sent.
  m_lastStep = paths.front().points.front();
  m_output.WriteMove(m_head.MoveToPath(m_lastStep, m_isFirst));
  // Jobs in one bit have always begun with the default pen, whatever the first path needs.
  m_output.WriteMove(LaserCommands::VectorStart() +
                     (m_job.preset.markMode == MarkMode::OneBit ? select(pens.kDefaultPen) : ""));
  for (std::size_t i = 0; i < paths.size() && GoesOn(); ++i) {
    if (i == 0 || paths[i].pen != paths[i - 1].pen) m_output.WriteMove(select(paths[i].pen));
    SendPath(paths[i]);
    progress.SetProgress(long(i + 1), std::ssize(paths));
  }
  const CZR_VyrnEngravePen& last = pens[paths.back().pen];
  // Starts where the last line ended, as `m_lastStep` still holds that point, and uses the pen
  // that is selected already.
  if (last.optionD && !m_isStopped) PenTo(m_lastStep + ZR_GetExtraCut(last), true);
  m_output.WriteMove(LaserCommands::VectorEnd());
  // These lasers have always got a moment for their last path before the head is sent back. Who cancels need not wait.
  if (!m_isStopped) m_output.Pause(kPauseAfterPaths);
}

void LaserJob::SendPath(const LaserPath& path) {
  for (long repeat = 0; repeat < m_job.preset.pens[path.pen].repeat && GoesOn(); ++repeat) {
    // A closed path ends on its first point, so its repeats go on with the pen down. An open one
    // is brought back with the pen up.
    if (repeat == 0 || m_lastStep != path.points.front()) {
      PenTo(path.points.front(), false);
      // A line of no length burns the hole on the spot; the loop below does the same for the other
      // points.
      if (path.isPierced) PenTo(path.points.front(), true);
    }
    for (std::size_t i = 1; i < path.points.size() && GoesOn(); ++i) {
      if (path.isPierced) PenTo(path.points[i], false);
      PenTo(path.points[i], true);
    }
  }
}

// In the block, y grows upward.
void LaserJob::PenTo(Steps at, bool isDown) {
  // `exchange` stores the new point and hands back the old one, so the difference is taken and the
  // state updated at once.
  const Steps way = at - std::exchange(m_lastStep, at);
  // On a rotary, lifted moves of no length are left out; lowered ones still go out, as piercing
  // needs them.
  if (!isDown && way == Steps{} && m_job.preset.rotary) return;
  m_head.PassSteps(way);
  // The head gets the way as the field has it, the block gets y turned round: 40 steps down the
  // field are `PD0,-40;`.
  m_output.WriteMove(ZR_FormatText("P%c%d,%d;", isDown ? 'D' : 'U', way.x, -way.y));
}
