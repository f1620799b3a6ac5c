// The two self-drawn parts of the side bar: the strip of icons, and the area with the sections below their headers.
#pragma once

#include "panels/SideBarLayout.h"
#include "ui/controls/Control.h"

class CZR_VyrnPropertiesUI4;

// Both parts show the bands between the groups. A dragged band sizes the group above it; a double click
// merges that with the next.
class SideBarView : public CZR_Control, public ViewClient {
 public:
  explicit SideBarView(CZR_VyrnPropertiesUI4& sideBar) : m_sideBar(sideBar) {}
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent&) override { m_sizing.reset(); }
  void OnMouseLeave() override { Hover(std::nullopt); }
  bool WantsFocus() const override { return false; }

 protected:
  virtual std::optional<std::size_t> FindBand(Point at) const;
  // The button that lights up below the pointer; none: there is no button.
  virtual std::optional<Panel> FindButton(Point at) const = 0;
  virtual CZR_String GetTip(Panel button) const = 0;
  virtual void OnClick(const MouseEvent& event) = 0;  // a click that is not on a band

  CZR_VyrnPropertiesUI4& m_sideBar;
  std::optional<Panel> m_hovered{};

 private:
  void Hover(std::optional<Panel> button);

  struct Sizing {
    std::size_t group;
    long offset;  // the group's height, less the pointer's y
  };
  std::optional<Sizing> m_sizing{};
  bool m_isOnBand = false;
};

// A click on an icon shows its section, a double click starts a new group with it. By keyboard, Up and Down show the
// sections, Tab goes into the one that is shown, and Escape back to the mat.
class CZR_VyrnPropSideBarUI : public SideBarView {
 public:
  using SideBarView::SideBarView;
  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void TakeKeys();
  bool OnKeyDown(const KeyEvent& event) override;

 private:
  std::optional<Panel> FindButton(Point at) const override;
  CZR_String GetTip(Panel button) const override;
  void OnClick(const MouseEvent& event) override;

  Panel m_keyed = Panel::Document;  // the section from which the arrow keys go on
};

// The area with the sections. The button of a header, or a double click on the header, floats its
// section or docks it again.
class CZR_VyrnPropertiesParentView : public SideBarView {
 public:
  // With `floating`, the view is the area of the window in which that section floats.
  explicit CZR_VyrnPropertiesParentView(CZR_VyrnPropertiesUI4& sideBar, std::optional<Panel> floating = {})
      : SideBarView(sideBar), m_floating(floating) {}
  std::optional<CZR_Rect> GetPlaceOf(Panel panel) const;  // none: it is not shown here

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void OnSize(long width, long height) override;

 private:
  std::vector<SideBarLayout::Group> GetGroups() const;
  std::optional<Panel> FindHeader(Point at) const;
  std::optional<std::size_t> FindBand(Point at) const override;
  std::optional<Panel> FindButton(Point at) const override;
  CZR_String GetTip(Panel button) const override;
  void OnClick(const MouseEvent& event) override;

  const std::optional<Panel> m_floating;
};
