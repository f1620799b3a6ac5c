// A main window that only has a document.
#pragma once

#include "document/VyrnDocument.h"
#include "workspace/VyrnWorkspaceUI.h"

class Workspace : public CZR_VyrnWorkspaceUI {
 public:
  explicit Workspace(CZR_VyrnDocument& document) : m_document(document) {}
  CZR_VyrnDocument* GetDocument() override { return &m_document; }
  CZR_VyrnPage* GetCurrentPage() override { return m_document.GetCurrentPage(); }
  CZR_VyrnFontList& GetFontList() override { std::abort(); }
  CZR_VyrnControlMatUI& GetMatView() override { std::abort(); }
  void Changed(Change) override {}
  bool OnCommand(Code command) override { return commands.push_back(command), false; }
  bool OpenFile(const CZR_Path&) override { return false; }
  void SelectTool(int) override {}
  bool AddObjectToPage(ObjectPtr, const Placing&) override { return false; }
  void SetStatusText(std::string_view) override {}

  std::vector<Code> commands;

 private:
  CZR_VyrnDocument& m_document;
};
