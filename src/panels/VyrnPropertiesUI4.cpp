/*
 * Makes the sections when they are first needed, then shows, moves, refreshes and drops them as
 * the layout asks. Each panel has an Entry with its section, the scroller around that and its
 * floating window. Rearrange finishes pending input, changes the layout, and has PlaceSections
 * bring the entries into line with it; FollowSelection changes the layout without finishing input.
 * Nothing is placed until Open has set m_isOpen. Refresh reaches only sections that are shown, and
 * a hidden one catches up when it appears again.
 */
#include "panels/VyrnPropertiesUI4.h"

#include <algorithm>

#include "canvas/VyrnControlMatUI.h"
#include "core/settings/groups/ViewSettings.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "panels/Sections.h"
#include "panels/layers/VyrnPropertiesSectionUI4Layers.h"
#include "panels/sections/VyrnPropertiesSectionUI4Hints.h"
#include "panels/sections/VyrnPropertiesSectionUI4PosSize.h"
#include "ui/Focus.h"

namespace {

constexpr long kWidth = 300;

// The window of a floating section. Its close box only hides it: the section still floats.
class CZR_VyrnPropertiesSectionWindow4 : public CZR_Dialog {
 public:
  CZR_VyrnPropertiesSectionWindow4(CZR_VyrnPropertiesUI4& sideBar, Panel panel) : m_area(sideBar, panel) {}
  CZR_VyrnPropertiesParentView m_area;

 private:
  void InitControls() override { AttachControls({{"vhPr"_code, &m_area}}); }
};

// Both limits are exclusive: a width of 100 fails, 101 passes. A zeroed frame fails too, and so
// stands for "no frame" in the entries.
bool IsUsable(const WindowFrame& frame) {
  constexpr long kSmallest = 100, kFurthest = 100000;
  return frame.width > kSmallest && frame.height > kSmallest &&
         std::ranges::all_of(std::array{frame.x, frame.y, frame.width, frame.height},
                             [](long value) { return value > -kFurthest && value < kFurthest; });
}

}  // namespace

// isShown is turned on only by PlaceSection, which makes a missing section in the same call. Code
// that finds it true therefore uses the section without a null test.
struct CZR_VyrnPropertiesUI4::Entry {
  std::unique_ptr<CZR_VyrnPropertiesSectionWindow4> window{};  // null until the section has floated
  WindowFrame frame{};                                         // where the window is to open
  std::unique_ptr<CZR_Dialog> scroller{};                      // holds the section
  std::unique_ptr<CZR_VyrnPropertiesSectionUI4> section{};
  bool isShown = false;

  // The section goes first because its view was created inside the scroller. The window is kept,
  // so that it can be shown again later.
  void DropSection() {
    section.reset();
    scroller.reset();
    isShown = false;
  }
};

CZR_VyrnPropertiesUI4::CZR_VyrnPropertiesUI4(CZR_VyrnWorkspaceUI& workspace) : m_workspace(workspace) {
  for (auto& entry : m_entries) entry = std::make_unique<Entry>();
}

// From here on PlaceSections returns at once, should it be called while the members are being
// destroyed.
CZR_VyrnPropertiesUI4::~CZR_VyrnPropertiesUI4() { m_isOpen = false; }

template <class Section>
Section* CZR_VyrnPropertiesUI4::Find(Panel panel) const {
  // The cast is unchecked: Section must be the type that the panel's make function creates. Null
  // stays null.
  return static_cast<Section*>(m_entries[panel]->section.get());
}

void CZR_VyrnPropertiesUI4::Open() {
  m_isOpen = true;
  m_workspace.GetMatView().m_OnDrag.Add([this](const std::optional<CZR_DoubleRect>& inches) {
    if (auto* const position = Find<CZR_VyrnPropertiesSectionUI4PosSize>(Panel::Position))
      position->ShowDragged(inches);
  });
  // A layout restored before this point has only set flags and frames; its windows are opened
  // here.
  for (int panel = 0; panel < Panel::PanelCount; ++panel) {
    if (m_layout.IsFloating(Panel(panel))) OpenWindow(Panel(panel));
  }
  PlaceSections();
}

void CZR_VyrnPropertiesUI4::PlaceSections() {
  if (!m_isOpen) return;
  m_layout.SetHeight(m_strip.GetClientRect().Height());
  for (int panel = 0; panel < Panel::PanelCount; ++panel) PlaceSection(Panel(panel));
  m_area.Redraw();
  m_strip.Redraw();
}

void CZR_VyrnPropertiesUI4::PlaceSection(Panel panel) {
  Entry& entry = *m_entries[panel];
  const SectionInfo& info = ZR_GetSection(panel);
  const bool floats = m_layout.IsFloating(panel) && entry.window;
  const CZR_VyrnPropertiesParentView& area = floats ? entry.window->m_area : m_area;
  const std::optional<CZR_Rect> place = area.GetPlaceOf(panel);
  // The new state is stored before the early return below. If the section was shown before, its
  // scroller exists.
  const bool wasShown = std::exchange(entry.isShown, place.has_value());
  if (!place) {
    if (wasShown) entry.scroller->Show(false);
    return;
  }
  if (!entry.section) {
    // The scroller becomes a child of the area that holds the panel now. A section that changes
    // between docked and floating must therefore be dropped first, or it would stay in its old
    // area.
    entry.scroller = std::make_unique<CZR_Dialog>();
    entry.scroller->CreateView("CZRNS_VyrnPropSectionViewController", *area.GetDialog(), area.GetCode());
    entry.scroller->Enable(m_isEnabled || panel == Panel::Hints);
    entry.section = info.make(m_workspace);
    entry.section->CreateView(info.layout, *entry.scroller, "vSec"_code);
    // ShowHint can only reach a section that exists, so a page chosen earlier is handed on here.
    if (panel == Panel::Hints) ShowHint(m_hint);
  } else if (!wasShown) {
    // Refresh() passes over hidden sections, so this one takes in the missed changes before it is
    // seen.
    entry.section->Refresh();
    entry.scroller->Show(true);
  }
  entry.scroller->SetWindowRect(*place);
}

void CZR_VyrnPropertiesUI4::OpenWindow(Panel panel) {
  Entry& entry = *m_entries[panel];
  if (!entry.window) {
    auto window = std::make_unique<CZR_VyrnPropertiesSectionWindow4>(*this, panel);
    // Without a window the section is marked as docked again, and the next PlaceSections puts it
    // into the side bar.
    if (!window->CreateWindow("CZRNS_VyrnPropSectionWindowController")) return m_layout.SetFloating(panel, false);
    window->SetTitle(CZR_String(ZR_GetSection(panel).title));
    entry.window = std::move(window);
    const CZR_Rect beside = m_area.GetScreenRect();
    // For example, panel 0 is moved by 24 and panel 2 by 72, both to the left and down.
    const long step = 24 * (panel + 1);  // each window opens a little aside, so that all titles are seen
    if (!IsUsable(entry.frame))
      entry.frame = {beside.left - kWidth - step, beside.top + step, kWidth,
                     SideBarLayout::kHeader + ZR_GetSection(panel).height};
  }
  // The frame is used once and then cleared. Opening a hidden window again thus leaves it where
  // the user moved it, and SaveLayout asks the window instead of an outdated frame.
  if (const WindowFrame frame = std::exchange(entry.frame, {}); IsUsable(frame))
    entry.window->PlaceOnScreen({frame.x, frame.y, frame.x + frame.width, frame.y + frame.height});
  entry.window->Show(true);
  entry.window->BringToFront();
}

// A value that is being typed, or dragged with a slider, is taken over before its section closes.
void CZR_VyrnPropertiesUI4::FinishInput() {
  FinishDrags();
  for (const auto& entry : m_entries) {
    if (entry->isShown) entry->section->GetNative().FinishEdit();
  }
}

void CZR_VyrnPropertiesUI4::FinishDrags() {
  for (const auto& entry : m_entries) {
    if (entry->isShown) entry->section->FinishDrag();
  }
}

void CZR_VyrnPropertiesUI4::Rearrange(const std::function<void(SideBarLayout&)>& change) {
  // Must precede the change, which may drop the section that still holds the input.
  FinishInput();
  change(m_layout);
  PlaceSections();
}

void CZR_VyrnPropertiesUI4::SetFloating(Panel panel, bool floats) {
  Rearrange([&](SideBarLayout& layout) {
    Entry& entry = *m_entries[panel];
    // Dropped before the layout changes; PlaceSections makes it anew in its other area. Docking
    // expects that OpenWindow has made a window for the section.
    entry.DropSection();
    layout.SetFloating(panel, floats);
    if (floats)
      OpenWindow(panel);
    else
      entry.window->Show(false);
  });
}

void CZR_VyrnPropertiesUI4::ShowSection(Panel panel) {
  if (m_layout.IsFloating(panel)) return OpenWindow(panel);
  if (m_area.GetWindowRect().left < 0)
    m_splitBar.SetPos(m_splitBar.GetPos() - kWidth);  // the user has pushed the side bar shut
  Rearrange([panel](SideBarLayout& layout) { layout.SetCurrent(panel); });
}

// ShowSection comes first because it may have to make the section. Before Open has run there may
// still be none, and the result is false.
bool CZR_VyrnPropertiesUI4::FocusSection(Panel panel) {
  ShowSection(panel);
  const Entry& entry = *m_entries[panel];
  return entry.section && ZR_FocusFirstControl(*entry.section);
}

void CZR_VyrnPropertiesUI4::LeaveKeysToMat() { m_workspace.GetMatView().SetFocus(); }

void CZR_VyrnPropertiesUI4::ShowHint(int page) {
  m_hint = page;
  if (auto* const hints = Find<CZR_VyrnPropertiesSectionUI4Hints>(Panel::Hints)) hints->ShowPage(page);
}

// Only the Document icon varies: one filled field of the project help is enough to change it.
const char* CZR_VyrnPropertiesUI4::GetIcon(Panel panel) const {
  const CZR_VyrnDocument* const document = m_workspace.GetDocument();
  if (panel != Panel::Document || !document) return ZR_GetSection(panel).icon;
  const CZR_VyrnProjectHelp& about = document->projectHelp;
  const bool hasNotes = !about.title.empty() || !about.author.empty() || !about.email.empty() ||
                        !about.website.empty() || !about.notes.empty();
  return hasNotes ? "prop_docnotes.svg" : ZR_GetSection(panel).icon;
}

void CZR_VyrnPropertiesUI4::EnableSections(bool enabled) {
  // Kept for scrollers that are made later, which read it in PlaceSection.
  m_isEnabled = enabled;
  for (int panel = 0; panel < Panel::PanelCount; ++panel) {
    if (m_entries[panel]->scroller) m_entries[panel]->scroller->Enable(enabled || panel == Panel::Hints);
  }
}

void CZR_VyrnPropertiesUI4::Refresh(Change what) {
  // Done first because it may change which sections are shown; the loop then sees the new
  // arrangement.
  if (HasAny(what, Change::Selection | Change::Objects)) FollowSelection();
  for (int panel = 0; panel < Panel::PanelCount; ++panel) {
    const Entry& entry = *m_entries[panel];
    if (entry.isShown && HasAny(what, ZR_GetSection(Panel(panel)).follows)) entry.section->Refresh();
  }
  m_strip.Redraw();
}

void CZR_VyrnPropertiesUI4::FollowSelection() {
  const CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  const auto objects = page ? page->GetSelection().GetObjects() : std::span<CZR_VyrnObject* const>();
  auto* const layers = Find<CZR_VyrnPropertiesSectionUI4Layers>(Panel::Layers);
  const bool staysInList = layers && layers->TakeClickBesideRows();
  SelectionMark selected;
  // Objects with the ids 4, 7 and 9 give the mark {3, 4, 9}; an empty selection leaves it all
  // zero.
  if (!objects.empty()) selected = {std::ssize(objects), objects.front()->GetId(), objects.back()->GetId()};
  // The exchange stands first in the condition, so the mark is updated even if the layout is then
  // left alone.
  if (std::exchange(m_selected, selected) == selected || staysInList || !ZR_Settings<ViewSettings>().auto_prop_tabs)
    return;
  using enum SideBarLayout::Selected;
  // Empty is tested first, since all_of is true for an empty range and would report Texts.
  m_layout.AutoSelectSection(objects.empty()                                         ? Nothing
                             : std::ranges::all_of(objects, &CZR_VyrnObject::IsText) ? Texts
                                                                                     : Objects);
  PlaceSections();
}

void CZR_VyrnPropertiesUI4::ApplyBasicLayout() { RestoreLayout({}); }

// The group that starts with Document gets room for a header, a band and the tallest of the panels
// that come before Layers, so each of those fits without a new split.
void CZR_VyrnPropertiesUI4::ApplyAdvancedLayout() {
  long tallest = 0;
  for (int panel = 0; panel < Panel::Layers; ++panel) tallest = std::max(tallest, ZR_GetSection(Panel(panel)).height);
  RestoreLayout({.splits = {ZR_MakeSplit(Panel::Document, SideBarLayout::kHeader + tallest + SideBarLayout::kBand),
                            ZR_MakeSplit(Panel::Layers, 0)}});
}

void CZR_VyrnPropertiesUI4::SaveLayout(CZR_VyrnWorkspaceLayout& record) const {
  m_layout.SaveLayout(record);
  for (std::size_t i = 0; i < m_entries.size(); ++i) {
    const Entry& entry = *m_entries[i];
    // A frame that is still usable has not been given to a window yet, so it is what must be
    // saved. With neither a frame nor a window, the record keeps the frame it came with.
    if (IsUsable(entry.frame)) {
      record.panels[i].frame = entry.frame;
    } else if (entry.window) {
      const CZR_Rect frame = entry.window->GetWindowRect();
      record.panels[i].frame = {frame.left, frame.top, frame.Width(), frame.Height()};
    }
  }
}

void CZR_VyrnPropertiesUI4::RestoreLayout(const CZR_VyrnWorkspaceLayout& record) {
  Rearrange([&](SideBarLayout& layout) {
    const bool isOpen = std::exchange(m_isOpen, false);  // Rearrange places all sections once, at the end
    // A copy, because the next line overwrites the layout and the loop needs to know which
    // sections change between docked and floating. Only those are dropped.
    const SideBarLayout before = layout;
    layout.RestoreLayout(record);
    for (int i = 0; i < Panel::PanelCount; ++i) {
      Entry& entry = *m_entries[i];
      entry.frame = record.panels[i].frame;
      if (layout.IsFloating(Panel(i)) != before.IsFloating(Panel(i))) entry.DropSection();
      // Hides every window first; those that float in the new layout are then opened with their
      // restored frame. Before Open, only the frame is kept.
      if (entry.window) entry.window->Show(false);
      if (isOpen && layout.IsFloating(Panel(i))) OpenWindow(Panel(i));
    }
    // Must be set back inside the callback: Rearrange calls PlaceSections right after it, which
    // would otherwise do nothing.
    m_isOpen = isOpen;
  });
}
