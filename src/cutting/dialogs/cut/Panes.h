// The pages of the cut dialog that choose what is cut: layers, colours, tiles, copies.
#pragma once

#include "cutting/dialogs/CutSession.h"
#include "cutting/dialogs/cut/CutLists.h"
#include "ui/FieldsDialog.h"

// Every choice is in the session's jobs or the cutter's settings at once.
class CutPane : public FieldsDialog {
 public:
  explicit CutPane(CutSession& session);
  // Cancel is for the window around the pane.
  bool OnCommand(Code command) override { return command != Answer::kCancel && FieldsDialog::OnCommand(command); }
  virtual bool Accept() { return true; }  // called before a cut; false: the user was told why not
  void ShowGroups();                      // fills the list of groups again, after a change elsewhere
  void ShowTicks();                       // only their ticks may have changed

  TZR_Event<CutPane&> m_OnChange;  // what is cut has changed, or where

 protected:
  void AddTickAll(CutList& list);  // the check box that ticks all rows

  CutSession& m_session;

 private:
  CutList* m_ticked = nullptr;
};

class CZR_VyrnCutSettings2Pane_Layers : public CutPane {
 public:
  using CutPane::CutPane;
  void UpdateControlsFromData() override;  // also after the model or its presets have changed
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void OnValueChanged(Code code) override;
  void AddPresets();
  void GivePreset(const CZR_VyrnCutMaterialPreset& preset);

  CZR_VyrnControlCutLayers m_list{m_session.jobs.materialGroups, m_session.cutter};
};

class CZR_VyrnCutSettings2Pane_CutByColor : public CutPane {
 public:
  using CutPane::CutPane;

  CZR_VyrnControlCutColors m_list{m_session.jobs.colorGroups};

 private:
  void InitControls() override;
};

class CZR_VyrnCutSettings2Pane_Tiles : public CutPane {
 public:
  explicit CZR_VyrnCutSettings2Pane_Tiles(CutSession& session);
  bool OnCommand(Code command) override;
  bool Accept() override;

 private:
  void InitControls() override;
  void ShowTiles();

  CZR_VyrnPage& m_page;
  CZR_VyrnControlCutTiles m_list;
  CZR_VyrnControlCutTilePreview m_preview;
};

// Copies, and tiles below them.
class CopiesPane : public CutPane {
 public:
  explicit CopiesPane(CutSession& session);
  void ShowTotals();  // also after the jobs were built anew
  bool Accept() override;

  CZR_VyrnCutSettings2Pane_Tiles m_tiles{m_session};

 private:
  void InitControls() override;
  void OnValueChanged(Code code) override;
  void OnValueRefused(Code code) override;
  bool CheckFit() const;
  Point GetMatSize() const;
  FieldValue GetMedia(double Point::*side);

  PlannedCopies m_copies;  // the plan gets them once anything is changed
};
