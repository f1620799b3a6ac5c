// The tools of the mat: the one that the user chose, and those that held keys put over it for a while.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "canvas/MatCursors.h"
#include "canvas/VyrnToolUI.h"

enum class KeyboardMode { Shortcuts, Text, Pen };

// A row of the table of tools (tools/Tools.h).
struct ToolInfo {
  int id;  // in documents
  std::unique_ptr<CZR_VyrnToolUI> (*make)(CZR_VyrnControlMatUI& mat);
  MatCursor cursor;
  KeyboardMode keyboard = KeyboardMode::Shortcuts;
  int footer = -1;  // -1: the last one stays
  TextId status{};  // may be none
  int hint = 0;
  char letter = 0;  // the key that chooses the tool
  TextId inUse{};   // in place of the status, while the tool has a selection to work on, or a text
};

class ToolStack {
 public:
  struct Tool {
    const ToolInfo* info;
    std::unique_ptr<CZR_VyrnToolUI> tool;
  };
  void SetTools(std::vector<Tool> tools);  // the first is the current one

  // False, here and below: there is none, or it is the current one, which stays.
  bool Choose(int id);
  bool Push(int id);          // over the chosen one
  bool Restore();             // the chosen one again
  void Finish(Code command);  // what the chosen and the current one have begun; both stay

  const ToolInfo* GetInfo() const { return m_tools.empty() ? nullptr : m_tools[GetTop()].info; }
  CZR_VyrnToolUI* GetCurrent() const { return m_tools.empty() ? nullptr : m_tools[GetTop()].tool.get(); }
  CZR_VyrnToolUI* GetChosen() const { return m_tools.empty() ? nullptr : m_tools[m_chosen].tool.get(); }
  bool HasTemporary() const { return !m_temporary.empty(); }
  int FindByLetter(char letter) const;  // -1: none

 private:
  std::size_t GetTop() const { return m_temporary.empty() ? m_chosen : m_temporary.back(); }
  std::size_t Find(int id) const;

  std::vector<Tool> m_tools;
  std::size_t m_chosen = 0;
  std::vector<std::size_t> m_temporary;
};

// What a held key puts over a tool; -1: nothing.
int ZR_GetTemporaryTool(const ToolStack& stack, Key key);
// The node tool stays over the pen as long as Command is held, whatever else is pressed and released.
bool ZR_StaysOverPen(const ToolStack& stack, unsigned modifiers);
bool ZR_OnlyLooks(const ToolStack& stack);  // the current tool zooms or scrolls
