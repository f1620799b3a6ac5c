// A grid of projects' pictures with their names and dates, from which one is chosen by a click, or by the arrow keys
// and Return.
#pragma once

#include "core/events/Event.h"
#include "draw/Image.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlScrollView.h"

// Gives the picture that is stored in a project, no larger than a square of that side. Empty: there
// is none, or it is damaged.
CZR_Image ZR_ReadProjectPreview(const CZR_Path& project, long side);

class ProjectThumbs : public CZR_ControlScrollViewContent {
 public:
  explicit ProjectThumbs(TextId ifEmpty) : m_ifEmpty(ifEmpty) {}

  void SetFiles(const CZR_PathList& files);  // each file is read once, when it is first painted

  TZR_Event<const CZR_String&> m_OnPoint;  // the full name of the project below the pointer; empty: there is none
  TZR_Event<const CZR_Path&> m_OnChoose;

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool IsOpaque() const override { return true; }
  void OnSize(long, long) override;
  void OnMouseDown(const MouseEvent& event) override { m_pressed = event.button == 0 ? HitTest(event.at) : kNone; }
  void OnMouseMove(const MouseEvent& event) override { PointAt(HitTest(event.at)); }
  void OnMouseUp(const MouseEvent& event) override;
  void OnMouseLeave() override { PointAt(kNone); }
  bool WantsKey(const KeyEvent& event) override { return GetStep(event) != 0; }
  bool OnKeyDown(const KeyEvent& event) override;

 private:
  static constexpr long kNone = -1;

  struct Cell {
    CZR_Path file{};
    CZR_String name{}, date{};
    std::shared_ptr<const CZR_Image> picture{};  // null: the project has no picture, or was not read yet
    bool isAskedFor = false;
  };

  long GetColumns() const;
  CZR_DoubleRect GetCellRect(long index) const;
  long HitTest(Point at) const;
  long GetStep(const KeyEvent& event) const;
  void PaintCell(CZR_DrawContext& context, Cell& cell, const CZR_DoubleRect& square, bool isPointed);
  void PointAt(long index);
  void Choose(CZR_Path file);
  void AskFor(Cell& cell, long side);

  TextId m_ifEmpty;
  std::vector<Cell> m_cells;
  long m_pointed = kNone, m_pressed = kNone;
  std::shared_ptr<const int> m_wanted;  // expires when other files are shown: threads that still read these then stop
};
