#include "canvas/ToolStack.h"

#include <algorithm>

#include "workspace/ToolIds.h"

void ToolStack::SetTools(std::vector<Tool> tools) {
  m_tools = std::move(tools);
  m_temporary.clear();
  m_chosen = 0;
}

std::size_t ToolStack::Find(int id) const {
  return std::ranges::find(m_tools, id, [](const Tool& tool) { return tool.info->id; }) - m_tools.begin();
}

bool ToolStack::Choose(int id) {
  const std::size_t next = Find(id);
  if (next == m_tools.size()) return false;
  const std::size_t last = GetTop();
  m_temporary.clear();
  if (next == m_chosen && next == last) return false;
  // A chosen tool that lies below a temporary one ends, too, unless it is chosen again.
  m_tools[last].tool->Deactivate();
  if (last != m_chosen && next != m_chosen) m_tools[m_chosen].tool->Deactivate();
  m_chosen = next;
  return true;
}

bool ToolStack::Push(int id) {
  const std::size_t next = Find(id);
  if (next == m_tools.size() || next == GetTop()) return false;
  GetCurrent()->OnSuspend();
  m_temporary.push_back(next);
  return true;
}

bool ToolStack::Restore() {
  if (m_temporary.empty()) return false;
  GetCurrent()->Deactivate();
  m_temporary.clear();
  GetCurrent()->OnResume();
  return true;
}

void ToolStack::Finish(Code command) {
  if (m_tools.empty()) return;
  if (!m_tools[m_chosen].tool->GoesOnAfter(command)) m_tools[m_chosen].tool->Deactivate();
  if (GetTop() != m_chosen) GetCurrent()->Deactivate();
}

int ToolStack::FindByLetter(char letter) const {
  const auto found = std::ranges::find(m_tools, letter, [](const Tool& tool) { return tool.info->letter; });
  return found == m_tools.end() || letter == 0 ? -1 : found->info->id;
}

bool ZR_StaysOverPen(const ToolStack& stack, unsigned modifiers) {
  return stack.HasTemporary() && stack.GetInfo()->id == ToolId::Nodes && modifiers & kCommand;
}

int ZR_GetTemporaryTool(const ToolStack& stack, Key key) {
  struct Rule {
    int current;
    bool isTemporary;  // the current tool is itself there only while a key is held
    Key key;
    int next;
  };
  // These are all that there have ever been: from tools that draw, the space bar calls no hand.
  static constexpr Rule rules[] = {
      {ToolId::Arrow, false, Key::Space, ToolId::Hand},    {ToolId::Nodes, false, Key::Space, ToolId::Hand},
      {ToolId::Zoom, false, Key::Space, ToolId::Hand},     {ToolId::ZoomOut, false, Key::Space, ToolId::Hand},
      {ToolId::Zoom, false, Key::Command, ToolId::Arrow},  {ToolId::ZoomOut, false, Key::Command, ToolId::Arrow},
      {ToolId::Hand, false, Key::Command, ToolId::Arrow},  {ToolId::Hand, true, Key::Command, ToolId::Zoom},
      {ToolId::Pen, false, Key::Command, ToolId::Nodes},   {ToolId::Dropper, false, Key::Command, ToolId::Arrow},
      {ToolId::Zoom, false, Key::Option, ToolId::ZoomOut}, {ToolId::Zoom, true, Key::Option, ToolId::ZoomOut},
  };
  const ToolInfo* const info = stack.GetInfo();
  for (const Rule& rule : rules)
    if (info && rule.current == info->id && rule.isTemporary == stack.HasTemporary() && rule.key == key)
      return rule.next;
  return -1;
}

bool ZR_OnlyLooks(const ToolStack& stack) {
  const int id = stack.GetInfo() ? stack.GetInfo()->id : ToolId::Arrow;
  return id == ToolId::Zoom || id == ToolId::ZoomOut || id == ToolId::Hand;
}
