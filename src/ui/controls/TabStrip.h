// A row of tabs, each with a mark that closes it, and a button that adds one. Tabs that do not fit are scrolled, by two
// arrows or the wheel. The strip only shows them: derived classes do what the user asks for.
#pragma once

#include <optional>
#include <vector>

#include "core/color/Color.h"
#include "ui/controls/Control.h"

class TabStrip : public CZR_Control, public ViewClient {
 public:
  struct Tab {
    CZR_String title{};
    std::optional<CZR_Color> color{};
    bool isChanged = false;  // marked with a dot: it has unsaved changes
    friend bool operator==(const Tab&, const Tab&) = default;
  };
  enum class Side { Above, Below };  // where the strip lies: above or below the area that shows the current tab

  TabStrip(Side side, TextId addTitle, bool canMove) : m_side(side), m_addTitle(addTitle), m_canMove(canMove) {}
  void SetTabs(std::vector<Tab> tabs, std::optional<std::size_t> current);  // scrolls to a new current tab
  CZR_Rect GetTabRect(std::size_t index) const;                             // as it is scrolled now

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void OnSize(long width, long height) override;
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent& event) override;
  void OnMouseLeave() override { Hover({}); }
  bool OnWheel(const MouseEvent& event) override;
  bool WantsFocus() const override { return false; }

 protected:
  virtual void OnSelect(std::size_t index) = 0;
  virtual void OnAdd() = 0;
  // The calls below speak of the current tab: a click selects it first.
  virtual void OnClose() = 0;
  virtual void OnDoubleClick() {}
  virtual void OnContextMenu() {}
  virtual void OnMove(std::size_t /*from*/, std::size_t /*to*/) {}  // `to` counts the places before the move

 private:
  struct Hit {
    enum Part { None, Tab, Close, Add, Earlier, Later } part = None;
    std::size_t index = 0;
    friend bool operator==(const Hit&, const Hit&) = default;
  };

  bool IsCrowded() const;
  long GetRoom() const;  // the width in which tabs are seen
  CZR_Rect GetButton(Hit::Part part) const;
  Hit FindHit(Point at) const;
  std::size_t FindInsertionPoint(double x) const;
  void ScrollTo(long left);
  void ShowCurrent();
  void Hover(const Hit& hit);
  void PaintTab(CZR_DrawContext& context, std::size_t index) const;
  void PaintButtons(CZR_DrawContext& context) const;

  const Side m_side;
  const TextId m_addTitle;
  const bool m_canMove;
  std::vector<Tab> m_tabs;
  std::vector<long> m_edges{0};  // the left edge of each tab, and the end of the last
  std::optional<std::size_t> m_current;
  long m_addWidth = 0, m_scrolled = 0;
  Hit m_hovered, m_pressed;
  Point m_pressedAt{};
  std::optional<std::size_t> m_insertion;  // where a dragged tab would go; none: no tab is dragged
};
