// The window in which a pen is picked, and the user's sets of pens are kept.
#pragma once

#include "cutting/dialogs/cut/RowList.h"
#include "cutting/models/VyrnPenManager.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButtonMenu.h"
#include "ui/controls/ControlDropList.h"

class CZR_VyrnWorkspaceUI;

class CZR_VyrnControlPenColors : public RowList {
 public:
  CZR_VyrnControlPenColors() : RowList(24, Plain) {}
  void SetPenSet(const CZR_VyrnPenSet* set, const PenPtr& selected);  // either may be null; the pens are copied
  PenPtr GetSelectedPen() const { return GetSelectedRow() ? m_pens[*GetSelectedRow()] : nullptr; }

 private:
  std::size_t GetRowCount() const override { return m_pens.size(); }
  void DrawRow(CZR_DrawContext& context, std::size_t row, const CZR_DoubleRect& rect) override;

  std::vector<PenPtr> m_pens;
};

// What is done to sets and pens is saved at once, and outlasts Cancel.
class CZR_VyrnPenColorDialog : public CZR_Dialog {
 public:
  CZR_VyrnPenColorDialog(CZR_VyrnPenManager& manager, const PenPtr& current);  // null: no pen
  PenPtr Run();                                                                // null: cancelled

  bool OnCommand(Code command) override;

 private:
  struct Action;
  static std::span<const Action> GetActions();

  void InitControls() override;
  void UpdateControlsFromData() override { ShowSets(m_current ? m_current->setId : 0); }
  bool UpdateDataFromControls() override;

  CZR_VyrnPenSet* GetChosenSet() const;  // null: there are none
  bool IsAllowed(const Action& action) const;
  void ShowSets(std::int64_t chosenId);
  void ShowPens();
  std::optional<CZR_String> AskForSetName(const CZR_String& present) const;
  std::optional<CZR_String> AskForPenName(const CZR_String& present) const;

  void NewSet();
  void RenameSet();
  void DeleteSet();
  void NewPen();
  void RenamePen();
  void DeletePen();

  CZR_VyrnPenManager& m_manager;
  PenPtr m_current;  // null, or one of the manager's
  CZR_ControlDropList m_sets;
  CZR_ControlButtonMenu m_menu;
  CZR_VyrnControlPenColors m_pens;
};

// For the selection, as one undo step, and for what is drawn next.
void ZR_ChooseStrokePen(CZR_VyrnWorkspaceUI& workspace);
