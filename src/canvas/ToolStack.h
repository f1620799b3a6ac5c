// The tools of the mat: the one that the user chose, and those that held keys put over it for a while.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "canvas/MatCursors.h"
#include "canvas/VyrnToolUI.h"

enum class KeyboardMode { Shortcuts, Text };  // Text: letters are typed into a text, and choose no other tool

// A row of the table of tools (tools/Tools.h).
struct ToolInfo {
  int id;  // saved in projects
  std::unique_ptr<CZR_VyrnToolUI> (*make)(CZR_VyrnControlMatUI& mat);
  MatCursor cursor;
  KeyboardMode keyboard = KeyboardMode::Shortcuts;
  int footer = -1;  // section of the footer; -1: the last tool's stays
  TextId status{};  // says in the footer what to do next; may be none
  int hint = 0;     // the page that the hints in the side bar then show; 0: the last one stays
  char letter = 0;  // the key that chooses the tool
  TextId inUse{};   // replaces the status while something is selected, or a text is edited
};

class ToolStack {
 public:
  struct Tool {
    const ToolInfo* info;
    std::unique_ptr<CZR_VyrnToolUI> tool;
  };
  void SetTools(std::vector<Tool> tools);  // the first is the current one

  // The user chooses a tool; a held key pushes another one over it. False: nothing changes.
  bool Choose(int id);
  bool Push(int id);          // puts a tool over the chosen one
  bool Restore();             // makes the chosen tool the current one again
  void Finish(Code command);  // finishes what the chosen and the current tool have begun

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

// The tool that a held key puts over the current one, as the space bar the hand; -1: none.
int ZR_GetTemporaryTool(const ToolStack& stack, Key key);
// The node tool stays over the pen as long as Command is held, whatever else is pressed and released.
bool ZR_StaysOverPen(const ToolStack& stack, unsigned modifiers);
bool ZR_OnlyLooks(const ToolStack& stack);  // the current tool zooms or scrolls
