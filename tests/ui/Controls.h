// A dialog with every control, from fixtures/Controls.ui; its log has the commands and the edited texts in their order.
#pragma once

#include <QWidget>

#include "core/threads/MainQueue.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlEditBoxMeasure.h"
#include "ui/controls/ControlListView.h"
#include "ui/controls/ControlSlider.h"
#include "ui/controls/ControlSplitBar.h"
#include "ui/controls/ControlStaticText.h"
#include "ui/controls/ControlTab.h"
#include "ui/controls/ControlTree.h"

class Tree : public CZR_ControlTree {
 public:
  void OnExpand(long id) override { opened.push_back(id); }
  void OnSelect(long id) override { selected = id; }
  std::vector<long> opened;
  long selected = 0;
};

class Page : public CZR_Dialog {
 public:
  void InitControls() override { AttachControls({{"eNam"_code, &name}}); }
  CZR_ControlEditBox name;
};

class Controls : public CZR_Dialog {
 public:
  Controls() {
    CreateWindow(ZR_FIXTURES "/Controls");
    Show(true);
    ZR_RunMainUntil([this] { return m_impl.GetWidget()->isActiveWindow(); });
  }
  void InitControls() override {
    AttachControls({{"sSta"_code, &label},
                    {"lUrl"_code, &link},
                    {"eCnt"_code, &count},
                    {"eWid"_code, &width},
                    {"eMea"_code, &measure},
                    {"bChk"_code, &check},
                    {"rRad"_code, &radio},
                    {"bStk"_code, &sticky},
                    {"dLst"_code, &list},
                    {"dZom"_code, &zoom},
                    {"sSld"_code, &slider},
                    {"sStp"_code, &stepper},
                    {"pbCt"_code, &bar},
                    {"sSeg"_code, &segments},
                    {"tTab"_code, &tabs},
                    {"sBar"_code, &split},
                    {"lTab"_code, &table},
                    {"tTre"_code, &tree}});
  }
  bool OnCommand(Code command) override {
    log.push_back(ZR_CodeText(command));
    return CZR_Dialog::OnCommand(command);
  }
  void OnEditEnd(CZR_Control& control) override {
    log.push_back(control.GetText());
    if (edited) edited();
  }
  QWidget* Find(Code code) { return m_impl.FindWidget(code); }
  std::vector<std::string> TakeLog() { return std::exchange(log, {}); }

  std::vector<std::string> log;
  std::function<void()> edited;
  CZR_ControlStaticText label;
  CZR_ControlStaticLink link;
  CZR_ControlEditBox count, width;
  CZR_ControlEditBoxMeasure measure;
  CZR_ControlCheckBox check;
  CZR_ControlRadioButton radio;
  CZR_ControlButtonSticky sticky;
  CZR_ControlDropList list;
  CZR_ControlComboBox zoom;
  CZR_ControlSlider slider;
  CZR_ControlStepper stepper;
  CZR_ControlProgressBar bar;
  CZR_ControlSegmentedView segments;
  CZR_ControlTab tabs;
  CZR_ControlSplitBar split;
  CZR_ControlListView table;
  Tree tree;
};
