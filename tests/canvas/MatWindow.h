// A document on the mat view, in a window of 1000 x 700 points, with a stand-in for the main window.
#pragma once

#include <QImage>
#include <QWidget>
#include <filesystem>
#include <functional>
#include <vector>

#include "canvas/VyrnControlMatUI.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/undo/EditScope.h"
#include "text/VyrnFontList.h"
#include "ui/Dialog.h"
#include "workspace/VyrnWorkspaceUI.h"

class MatWindow : public CZR_Dialog, public CZR_VyrnWorkspaceUI {
 public:
  MatWindow() {
    document.InitDefaults();
    document.AddPage(std::make_unique<CZR_VyrnPage>(document));
    document.m_OnChange.Add([this](Change what) { Changed(what); });
    CreateWindow(std::filesystem::absolute("tests/canvas/fixtures/Mat").string());
    Show(true);
  }
  void InitControls() override { AttachControls({{"mat "_code, &mat}}); }

  CZR_VyrnDocument* GetDocument() override { return isOpen ? &document : nullptr; }
  CZR_VyrnPage* GetCurrentPage() override { return isOpen ? document.GetCurrentPage() : nullptr; }
  CZR_VyrnFontList& GetFontList() override { return ZR_FontList(); }
  CZR_VyrnControlMatUI& GetMatView() override { return mat; }
  void Changed(Change) override { mat.Refresh(); }
  bool OnCommand(Code command) override {
    commands.push_back(command);
    if (onCommand) onCommand(command);
    return true;
  }
  bool OpenFile(const CZR_Path& path) override {
    opened.push_back(path);
    return true;
  }
  void SelectTool(int id) override { mat.SetTool(id); }
  bool AddObjectToPage(ObjectPtr object, const Placing&) override {
    EditScope edit(document, "Add");
    CZR_VyrnSelection& selection = GetCurrentPage()->GetSelection();
    selection.Clear();
    selection.Add(*GetCurrentPage()->AddObject(std::move(object)));
    return edit.Commit();
  }
  void SetStatusText(std::string_view text) override { status = text; }

  QWidget& GetWidget() { return *m_impl.FindWidget("mat "_code); }
  // What the window shows, without its scroll bars.
  QImage Grab() { return GetWidget().parentWidget()->grab().toImage(); }

  CZR_VyrnObject& AddRectangle(const CZR_DoubleRect& inches, unsigned color = 0x0000FF) {
    auto shape = std::make_unique<CZR_VyrnObjectShape>();
    shape->GetPathList().AddRect({inches.left * 96, inches.top * 96, inches.right * 96, inches.bottom * 96});
    shape->SetFillColor(CZR_Color(color));
    return *GetCurrentPage()->AddObject(std::move(shape));
  }

  CZR_VyrnDocument document;
  CZR_VyrnControlMatUI mat{*this};
  bool isOpen = true;
  std::vector<Code> commands;
  std::function<void(Code)> onCommand;
  std::vector<CZR_Path> opened;
  std::string status;
};
