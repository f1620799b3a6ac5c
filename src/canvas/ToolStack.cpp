#include "canvas/ToolStack.h"

#include <algorithm>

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

namespace {
enum : int { kArrow = 0, kNode = 1, kZoom = 6, kZoomOut = 7, kHand = 8, kPen = 9, kDropper = 13 };
}

bool ZR_StaysOverPen(const ToolStack& stack, unsigned modifiers) {
  return stack.HasTemporary() && stack.GetInfo()->id == kNode && modifiers & kCommand;
}

int ZR_GetTemporaryTool(const ToolStack& stack, Key key) {
  struct Rule {
    int current;
    bool isTemporary;
    Key key;
    int next;
  };
  static constexpr Rule rules[] = {
      {kArrow, false, Key::Space, kHand},    {kNode, false, Key::Space, kHand},
      {kZoom, false, Key::Space, kHand},     {kZoomOut, false, Key::Space, kHand},
      {kZoom, false, Key::Command, kArrow},  {kZoomOut, false, Key::Command, kArrow},
      {kHand, false, Key::Command, kArrow},  {kHand, true, Key::Command, kZoom},
      {kPen, false, Key::Command, kNode},    {kDropper, false, Key::Command, kArrow},
      {kZoom, false, Key::Option, kZoomOut}, {kZoom, true, Key::Option, kZoomOut},
  };
  const ToolInfo* const info = stack.GetInfo();
  for (const Rule& rule : rules)
    if (info && rule.current == info->id && rule.isTemporary == stack.HasTemporary() && rule.key == key)
      return rule.next;
  return -1;
}

bool ZR_OnlyLooks(const ToolStack& stack) {
  const int id = stack.GetInfo() ? stack.GetInfo()->id : kArrow;
  return id == kZoom || id == kZoomOut || id == kHand;
}
