#include "app/commands/MenuState.h"

#include "app/commands/CommandTable.h"
#include "core/resources/Resources.h"

namespace {

bool IsAloneInMenu(std::span<const MenuRow> rows, std::size_t i) {
  return i > 0 && rows[i - 1].depth < rows[i].depth && (i + 1 == rows.size() || rows[i + 1].depth < rows[i].depth);
}

bool IsChoice(const Command& command) { return command.checked && !command.isSwitch; }

}  // namespace

MenuState::MenuState(CZR_Menu& bar, std::span<const MenuRow> rows) {
  std::vector<CZR_Menu*> open{&bar};  // the menus that are open at each depth
  for (std::size_t i = 0; i < rows.size(); ++i) {
    const MenuRow& row = rows[i];
    open.resize(std::size_t(row.depth) + 1);
    CZR_Menu& menu = *open.back();
    const CZR_String text = row.text ? ZR_TranslateText(row.text) : CZR_String();
    if (i + 1 < rows.size() && rows[i + 1].depth > row.depth) {
      open.push_back(&menu.AppendMenu({.title = text, .marksLetter = true}));
    } else if (row.code == 0) {
      menu.AppendSeparator();
    } else if (const Command* const command = ZR_FindCommand(row.code)) {
      if (!m_items.empty() && m_items.back().menu == &menu) m_items.back().next = row.code;
      m_items.push_back({&row, command, &menu});
      if (!command->entries)
        menu.AppendItem({.command = row.code,
                         .title = text,
                         .shortcut = row.shortcut,
                         .icon = row.icon,
                         .isChoice = IsChoice(*command),
                         .marksLetter = true});
      else if (IsAloneInMenu(rows, i))
        FillOnOpening(m_items.size() - 1);
    }
  }
}

void MenuState::FillOnOpening(std::size_t index) {
  m_items[index].hasOwnMenu = true;
  m_items[index].menu->SetOnOpening([this, index] {
    Item& item = m_items[index];
    if (item.command->prepareMenu && !std::exchange(item.isPrepared, true)) item.command->prepareMenu(*item.menu);
    if (m_workspace) RefreshList(item, *m_workspace, ZR_IsEnabled(*item.command, m_state));
  });
}

void MenuState::Refresh(CZR_VyrnWorkspaceUI& workspace, const CommandState& state) {
  m_workspace = &workspace;
  m_state = state;
  for (Item& item : m_items) {
    if (item.hasOwnMenu) continue;
    const bool enabled = ZR_IsEnabled(*item.command, state);
    if (item.command->entries)
      RefreshList(item, workspace, enabled);
    else
      RefreshItem(item, workspace, enabled);
  }
}

void MenuState::RefreshItem(Item& item, CZR_VyrnWorkspaceUI& workspace, bool enabled) {
  const Command& command = *item.command;
  if (command.hasAddress) item.menu->ShowItem(command.code, ZR_IsShown(command));
  if (enabled != item.enabled) item.menu->EnableItem(command.code, item.enabled = enabled);
  if (command.checked) item.menu->CheckItem(command.code, command.checked(workspace, command.arg));
  if (!command.title || item.row->text) return;
  const CZR_String title = command.title(workspace, command.arg);
  if (title != item.title)
    item.menu->SetItemText({.command = command.code, .title = item.title = title, .marksLetter = true});
}

void MenuState::RefreshList(Item& item, CZR_VyrnWorkspaceUI& workspace, bool enabled) {
  const Command& command = *item.command;
  std::vector<CZR_String> entries = command.entries(workspace);
  const bool isFilled = !item.menu->GetItemText(command.code).empty();
  const bool isNew = item.entries != entries || !isFilled;
  if (isNew) {
    for (Code i = 0; item.menu->DeleteItem(command.code + i);) ++i;
    for (Code i = 0; i < entries.size(); ++i)
      item.menu->InsertItem(item.next,
                            {.command = command.code + i, .title = entries[i], .isChoice = IsChoice(command)});
    if (entries.empty() && item.row->text) {
      item.menu->InsertItem(item.next,
                            {.command = command.code, .title = ZR_TranslateText(item.row->text), .marksLetter = true});
      item.menu->EnableItem(command.code, false);
    }
    item.entries = std::move(entries);
  }
  for (Code i = 0; i < item.entries.size(); ++i) {
    item.menu->EnableItem(command.code + i, enabled);
    if (command.checked) item.menu->CheckItem(command.code + i, command.checked(workspace, command.arg + long(i)));
  }
}
