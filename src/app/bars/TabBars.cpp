#include "app/bars/TabBars.h"

#include "app/VyrnWorkspaceDialog.h"
#include "app/documents/Pages.h"
#include "document/VyrnPage.h"
#include "document/undo/UndoManager.h"
#include "workspace/CommandCodes.h"

namespace Text {
constexpr TextId kNewProject{1434}, kAddPage{1435};
}

namespace {
constexpr Code kFirstDocument = 4000;
}

CZR_VyrnControlProjectBar::CZR_VyrnControlProjectBar(CZR_VyrnWorkspaceDialog& window)
    : TabStrip(Side::Above, Text::kNewProject, false), m_window(window) {}

void CZR_VyrnControlProjectBar::Refresh() {
  std::vector<Tab> tabs;
  std::optional<std::size_t> current;
  for (const auto& document : m_window.GetDocuments().GetDocuments()) {
    if (document.get() == m_window.GetDocument()) current = tabs.size();
    tabs.push_back({.title = document->GetName(), .isChanged = document->GetUndoManager().HasUnsavedChanges()});
  }
  SetTabs(std::move(tabs), current);
}

void CZR_VyrnControlProjectBar::OnSelect(std::size_t index) {
  m_window.GetNative().FinishEdit();
  if (m_window.GetDocuments().GetAt(index) != m_window.GetDocument()) m_window.OnCommand(kFirstDocument + Code(index));
}

void CZR_VyrnControlProjectBar::OnAdd() { m_window.GetNative().Send(CommandCode::kNewProject); }

void CZR_VyrnControlProjectBar::OnClose() { m_window.OnCommand(CommandCode::kCloseProject); }

CZR_VyrnControlPageBar::CZR_VyrnControlPageBar(CZR_VyrnWorkspaceDialog& window)
    : TabStrip(Side::Below, Text::kAddPage, true), m_window(window) {}

void CZR_VyrnControlPageBar::Refresh() {
  const CZR_VyrnPage* const current = m_window.GetCurrentPage();
  Enable(m_window.GetDocument());
  if (!current) return SetTabs({}, {});
  std::vector<Tab> tabs;
  for (const auto& page : current->GetDocument().GetPages()) {
    const CZR_Color color = page->GetColor();
    tabs.push_back({page->GetName(), color.IsWhite() ? std::nullopt : std::optional(color)});
  }
  SetTabs(std::move(tabs), current->GetDocument().GetPageIndex(*current));
}

// Sends no command of the Pages menu: there are only 100 of them, and a project may have more pages.
void CZR_VyrnControlPageBar::OnSelect(std::size_t index) {
  m_window.GetNative().FinishEdit();
  m_window.GetMatView().FinishToolActions();
  CZR_VyrnDocument* const document = m_window.GetDocument();
  if (document && document->GetPage(index)) document->SetCurrentPage(document->GetPage(index));
}

void CZR_VyrnControlPageBar::OnAdd() { m_window.GetNative().Send(CommandCode::kNewPage); }

void CZR_VyrnControlPageBar::OnClose() { m_window.OnCommand(CommandCode::kDeletePage); }

void CZR_VyrnControlPageBar::OnDoubleClick() { m_window.OnCommand(CommandCode::kPageProperties); }

void CZR_VyrnControlPageBar::ShowPagesMenu() {
  m_window.OnCommand(PopupMenu(ZR_PageMenuRows()).Show(m_window, m_window.CountState()));
}

void CZR_VyrnControlPageBar::OnMove(std::size_t from, std::size_t to) {
  if (m_window.GetDocument()) ZR_MovePage(*m_window.GetDocument(), from, to);
}
