// A self-drawn list of rows of one height, which may have ticks and an order. In the layout: a view in a QScrollArea.
#pragma once

#include "core/events/Event.h"
#include "ui/controls/ControlScrollView.h"

// By keyboard the arrows choose a row, Space ticks it, and with Ctrl the arrows move it.
class RowList : public CZR_ControlScrollViewContent {
 public:
  void Reload();  // there are other rows: none is chosen, and the first is in view
  void SetAllTicks(bool isTicked);
  bool AreAllTicked() const;
  std::optional<std::size_t> GetSelectedRow() const { return m_selected; }
  void SelectRow(std::optional<std::size_t> row);  // scrolls to it, and fires no event

  TZR_Event<RowList&> m_OnChange;  // of ticks or the order
  TZR_Event<RowList&> m_OnSelect;  // by the user; before a tick changes

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent& event) override;
  bool OnKeyDown(const KeyEvent& event) override;

 protected:
  enum Kind { Plain, TickedAndOrdered };
  static constexpr long kTickColumn = 24;

  RowList(long rowHeight, Kind kind) : m_rowHeight(rowHeight), m_kind(kind) {}
  void OnInit() override { Reload(); }

  virtual std::size_t GetRowCount() const = 0;
  // Its background and tick are there; the rectangle begins right of the tick.
  virtual void DrawRow(CZR_DrawContext& context, std::size_t row, const CZR_DoubleRect& rect) = 0;
  virtual bool IsTicked(std::size_t /*row*/) const { return false; }
  virtual void SetTicked(std::size_t /*row*/, bool /*isTicked*/) {}
  virtual void MoveRow(std::size_t /*from*/, std::size_t /*gap*/) {}  // gap 0 is above the first row, 1 below it

 private:
  void Choose(std::optional<std::size_t> row);
  void FlipTick();
  void MoveSelectedTo(std::size_t gap);

  const long m_rowHeight;
  const Kind m_kind;
  std::optional<std::size_t> m_selected;
  std::optional<Point> m_pressed;    // where a drag may begin
  std::optional<std::size_t> m_gap;  // where the dragged row would go
};
