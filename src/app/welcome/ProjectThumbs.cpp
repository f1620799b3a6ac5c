/*
 * Shows projects as a grid of thumbnails and reads their contents in the background. SetFiles
 * fills the cells with names alone; the first painting of a cell asks for its picture, date and
 * original name, and the answer comes back through the main queue, replaces the cell and redraws.
 * Pointer and arrow keys move the same m_pointed, while a click or Return fires the choice.
 * Layout, painting and hit testing share one column count, which is worked out anew from the
 * view's width on each call.
 */
#include "app/welcome/ProjectThumbs.h"

#include <cmath>

#include "core/files/FileStamp.h"
#include "core/files/WaitForFile.h"
#include "core/threads/MainQueue.h"
#include "core/threads/PatientCall.h"
#include "core/time/Date.h"
#include "project/ProjectFile.h"
#include "ui/Theme.h"

namespace {
constexpr long kSide = 200, kGap = 16, kPitch = kSide + kGap;
constexpr double kFrameWidth = 2, kAboveName = 3;
constexpr double kNameBeyond = 12;  // a name may be so much wider than its picture
constexpr DrawColor kPaper{0xFFFFFFu}, kFrame{0xB4B4B4u}, kPointedFrame{0xFF0000u};

// A thumbnail has two lines below its picture: the name and the date.
long GetLineHeight() { return std::lround(ZR_GetTheme().font.size * 1.3); }
long GetRowPitch() { return kPitch + 2 * GetLineHeight(); }

// The time for a file of this year, the year for an older one.
CZR_String DescribeTime(const CZR_Path& file) {
  constexpr std::int64_t kSecond = 1'000'000'000;
  CZR_Date date;
  const FileStamp stamp = ZR_GetFileStamp(file);
  if (!stamp.IsOfFile() || !date.FromTimeT(stamp.time / kSecond)) return {};
  const CZR_String day = ZR_FormatText("%d %s", date.day, date.GetMonthShortName());
  if (date.year != CZR_Date::Now().year) return ZR_FormatText("%s %d", day, date.year);
  return ZR_FormatText("%s, %02d:%02d", day, date.hour, date.minute);
}

}  // namespace

CZR_Image ZR_ReadProjectPreview(const CZR_Path& project, long side) {
  CZR_ImagePng picture;
  if (!ZR_IsPlainFile(project) || !CZR_VyrnVyrp::ReadPreview(project, picture)) return {};
  if (std::max(picture.GetWidth(), picture.GetHeight()) > side) picture.Resize(side, side, true);
  return picture;
}

void ProjectThumbs::SetFiles(const CZR_PathList& files) {
  // The old token had its only owner here, so answers still under way for the earlier files find
  // it expired and leave the new cells alone.
  m_wanted = std::make_shared<int>();
  PointAt(kNone);
  m_pressed = kNone;
  m_cells.clear();
  for (const CZR_Path& file : files) m_cells.push_back({.file = file, .name = file.GetStem()});
  OnSize(0, 0);
  Redraw();
}

// A width of 880 gives (880 - 16) / 216 = 4 columns. The minimum of one keeps the divisions by
// this number valid in a very narrow view.
long ProjectThumbs::GetColumns() const { return std::max((GetClientRect().Width() - kGap) / kPitch, 1L); }

CZR_DoubleRect ProjectThumbs::GetCellRect(long index) const {
  const long left = kGap + index % GetColumns() * kPitch, top = kGap + index / GetColumns() * GetRowPitch();
  return CZR_Rect{left, top, left + kSide, top + kSide};
}

void ProjectThumbs::OnSize(long, long) {
  const long rows = (std::ssize(m_cells) + GetColumns() - 1) / GetColumns();
  SetContentSize(kPitch + kGap, rows * GetRowPitch() + kGap);
}

// A cell includes the gap after it, the first one also the margin.
long ProjectThumbs::HitTest(Point at) const {
  // Division cuts towards zero, so x = 5 gives (5 - 16) / 216 = 0 and the margin falls to the
  // first column; negative positions therefore need their own test. Without the test of the
  // column, a point right of the last one would hit a cell of the next row.
  const long column = (long(at.x) - kGap) / kPitch, index = column + (long(at.y) - kGap) / GetRowPitch() * GetColumns();
  return at.x >= 0 && at.y >= 0 && column < GetColumns() && index < std::ssize(m_cells) ? index : kNone;
}

// Paints the picture into the square, and the name and the date below it.
void ProjectThumbs::PaintCell(CZR_DrawContext& context, Cell& cell, const CZR_DoubleRect& square, bool isPointed) {
  const Theme theme = ZR_GetTheme();
  context.FillRect(square, kPaper);
  // The side is in device pixels: at a scale of 2 the preview is read with up to 400.
  if (!cell.isAskedFor) AskFor(cell, long(kSide * context.GetDeviceScale()));
  if (cell.picture && !cell.picture->IsEmpty()) {
    const Point size{double(cell.picture->GetWidth()), double(cell.picture->GetHeight())};
    const Point shown = size * std::min(1.0, kSide / std::max(size.x, size.y));
    context.DrawImage(*cell.picture, {square.left, square.top, square.left + shown.x, square.top + shown.y});
  }
  context.SetLineWidth(isPointed ? 2 : 1);
  context.SetColor(isPointed ? kPointedFrame : kFrame);
  context.AddRectangle(ZR_Inset(square, isPointed ? -1 : -0.5));
  context.Stroke();
  const double line = double(GetLineHeight()), top = square.bottom + kAboveName;
  const CZR_DoubleRect name{square.left, top, square.right + kNameBeyond, top + line};
  ZR_DrawLabel(context, cell.name, name, theme.text);
  ZR_DrawLabel(context, cell.date, ZR_MovedBox(name, {0, line}), theme.faintText);
}

void ProjectThumbs::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  const Theme theme = ZR_GetTheme();
  context.FillRect(dirty, theme.base);
  if (m_cells.empty())
    ZR_DrawLabel(context, CZR_String(m_ifEmpty), CZR_Rect{kGap, kGap, GetClientRect().right, 2 * kGap},
                 theme.faintText);
  for (long index = 0; auto& cell : m_cells) {
    const CZR_DoubleRect square = GetCellRect(index);
    CZR_DoubleRect all = square;  // with its frame and its two lines of text
    all.top -= kFrameWidth;
    all.right += kNameBeyond;
    all.bottom += kAboveName + 2 * double(GetLineHeight());
    // Cells outside the dirty area are not painted and so not asked for, which puts off reading
    // them until they are scrolled into view.
    if (all.Overlaps(dirty)) PaintCell(context, cell, square, index == m_pointed);
    ++index;
  }
}

// A file on a server that does not answer holds up neither the other pictures nor the user.
void ProjectThumbs::AskFor(Cell& cell, long side) {
  cell.isAskedFor = true;
  // The thread gets copies and a weak token, not the cell, since SetFiles may empty m_cells
  // meanwhile.
  PatientCall([=, this, file = cell.file, wanted = std::weak_ptr(m_wanted)] {
    Cell read{.file = file, .name = file.GetStem(), .date = DescribeTime(file), .isAskedFor = true};
    read.picture = std::make_shared<const CZR_Image>(ZR_ReadProjectPreview(file, side));
    const CZR_String original = ZR_IsPlainFile(file) ? CZR_VyrnVyrp::ReadOriginalName(file) : CZR_String();
    if (!original.empty()) read.name = original;
    ZR_PostToMain([=, this] {
      // Checked on the main thread before m_cells is touched: a live token means that this object
      // exists and the file still has its cell.
      if (wanted.expired()) return;
      *std::ranges::find(m_cells, file, &Cell::file) = read;
      Redraw();
    });
  });
}

void ProjectThumbs::PointAt(long index) {
  if (std::exchange(m_pointed, index) == index) return;
  m_OnPoint.Fire(index == kNone ? CZR_String() : m_cells[std::size_t(index)].name);
  Redraw();
}

void ProjectThumbs::Choose(CZR_Path file) { m_OnChoose.Fire(file); }  // a copy: the listener may change m_cells

void ProjectThumbs::OnMouseUp(const MouseEvent& event) {
  const long pressed = std::exchange(m_pressed, kNone);
  if (pressed != kNone && pressed == HitTest(event.at)) Choose(m_cells[std::size_t(pressed)].file);
}

long ProjectThumbs::GetStep(const KeyEvent& event) const {
  if (event.key == Key::Left || event.key == Key::Right) return event.key == Key::Left ? -1 : 1;
  if (event.key == Key::Up || event.key == Key::Down) return event.key == Key::Up ? -GetColumns() : GetColumns();
  return 0;
}

bool ProjectThumbs::OnKeyDown(const KeyEvent& event) {
  if (event.key == Key::Return && m_pointed != kNone) {
    Choose(m_cells[std::size_t(m_pointed)].file);
    return true;
  }
  if (GetStep(event) == 0 || m_cells.empty()) return false;
  // The first arrow key only points at the first cell. After that the ends hold: with 10 cells in
  // 4 columns, Down from 7 gives 11, cut to 9.
  PointAt(m_pointed == kNone ? 0 : std::clamp(m_pointed + GetStep(event), 0L, std::ssize(m_cells) - 1));
  CZR_DoubleRect cell = ZR_Inset(GetCellRect(m_pointed), -kGap);
  cell.bottom += 2 * GetLineHeight();
  const CZR_Rect visible = GetVisibleRect();
  // Scrolls no further than needed: for a cell from 220 to 500 in a view 400 high and scrolled to
  // 0, max(0, 100) and then min(100, 220) give 100. If the cell is taller than the view, its top
  // wins.
  ScrollTo(0, std::min(std::max(visible.top, long(cell.bottom) - visible.Height()), long(cell.top)));
  return true;
}
