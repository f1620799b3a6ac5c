#include "cutting/dialogs/presets/VyrnPenColorDialog.h"

#include "core/MessageBox.h"
#include "core/files/FreeName.h"
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/cut/RowList.h"
#include "cutting/models/VyrnPenManager.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "ui/Theme.h"
#include "ui/color/ControlColorButton.h"
#include "ui/controls/ControlButtonMenu.h"
#include "ui/controls/ControlDropList.h"
#include "ui/windows/VyrnRenameDialog.h"
#include "workspace/LargeWork.h"
#include "workspace/NewLooks.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kPenTitle{1056}, kPenName{1057}, kSetTitle{1058}, kSetName{1059};
constexpr TextId kPenNeedsName{3088}, kPenNameIsTaken{3089}, kSetNameIsTaken{3091};
constexpr TextId kAskDeletePen{3184}, kDeletePenTitle{3185}, kAskDeleteSet{3186}, kDeleteSetTitle{3187};
constexpr TextId kPenColor{4095};
constexpr TextId kNewSet{20200}, kRenameSet{20201}, kDeleteSet{20202};
constexpr TextId kNewPen{20203}, kRenamePen{20204}, kDeletePen{20205};
constexpr TextId kCannotSave{20206}, kCannotDelete{20207};
}  // namespace Text

namespace {

// The manager's own pen, by id or by name: an opened file has only names, a recovered one the ids of another run.
PenPtr FindKnownPen(CZR_VyrnPenManager& manager, const CZR_VyrnPen& pen) {
  if (const CZR_VyrnPenSet* const set = manager.FindSetById(pen.setId)) {
    const auto found = std::ranges::find(set->GetPens(), pen.id, &CZR_VyrnPen::id);
    if (found != set->GetPens().end() && (*found)->color == pen.color) return *found;
  }
  return manager.FindPen(pen.color, pen.name, pen.setName);
}

void Save(CZR_VyrnPenSet& set, const CZR_Path& file = {}) {
  const WriteResult result = set.SaveFile(file);
  if (!result) ZR_MessageBoxById(Text::kCannotSave, set.GetPath().GetPath(), ZR_SayWhyNot(result));
}

class CZR_VyrnControlPenColors : public RowList {
 public:
  CZR_VyrnControlPenColors() : RowList(24, Plain) {}
  PenPtr GetSelectedPen() const { return GetSelectedRow() ? m_pens[*GetSelectedRow()] : nullptr; }

  // Either may be null; the pens are copied.
  void SetPenSet(const CZR_VyrnPenSet* set, const PenPtr& selected) {
    m_pens = set ? set->GetPens() : std::vector<PenPtr>{};
    Reload();
    if (selected) SelectRow(std::size_t(std::ranges::find(m_pens, selected->id, &CZR_VyrnPen::id) - m_pens.begin()));
  }

 private:
  std::size_t GetRowCount() const override { return m_pens.size(); }

  void DrawRow(CZR_DrawContext& context, std::size_t row, const CZR_DoubleRect& rect) override {
    const Theme theme = ZR_GetTheme();
    const CZR_DoubleRect swatch{4, rect.top + 4, 20, rect.top + 20};
    context.FillRect(swatch, theme.faintText);  // a white pen needs an edge
    context.FillRect(ZR_Inset(swatch, 1), m_pens[row]->color);
    ZR_DrawLabel(context, m_pens[row]->name, {32, rect.top, rect.right - 4, rect.bottom}, theme.text);
  }

  std::vector<PenPtr> m_pens;
};

// What is done to sets and pens is saved at once, and outlasts Cancel.
class CZR_VyrnPenColorDialog : public CZR_Dialog {
 public:
  CZR_VyrnPenColorDialog(CZR_VyrnPenManager& manager, const PenPtr& current)  // null: no pen
      : m_manager(manager), m_current(current ? FindKnownPen(manager, *current) : nullptr) {}

  PenPtr Run() {  // null: cancelled
    return DoModal("CZRNS_VyrnPenColorWindowController") == Answer::kOk ? m_current : nullptr;
  }

  bool OnCommand(Code command) override;

 private:
  struct Action {
    enum Needs { Nothing, OwnSet, OwnPen };

    Code code;
    TextId title;
    Needs needs;
    void (CZR_VyrnPenColorDialog::*run)();
  };
  enum class Named { Set, Pen };

  static const Action kActions[6];
  bool IsAllowed(const Action& action) const;
  void InitControls() override;
  std::optional<CZR_String> AskForName(Named what, const CZR_String& present) const;  // none: it stays as it is

  CZR_VyrnPenSet* GetChosenSet() const {  // null: there are none
    const int place = m_sets.GetCurSel();
    return place >= 0 ? &*std::next(m_manager.GetSets().begin(), place) : nullptr;
  }

  void UpdateControlsFromData() override { ShowSets(m_current ? m_current->setId : 0); }

  bool UpdateDataFromControls() override {
    m_current = m_pens.GetSelectedPen();
    return m_current != nullptr;
  }

  void ShowSets(std::int64_t chosenId) {
    std::vector<CZR_String> names;
    int chosen = m_manager.GetSets().empty() ? -1 : 0;
    for (const CZR_VyrnPenSet& set : m_manager.GetSets()) {
      if (set.GetId() == chosenId) chosen = int(names.size());
      names.push_back(set.name);
    }
    m_sets.SetItems(names);
    m_sets.SetCurSel(chosen);
    ShowPens();
  }

  void ShowPens() {
    m_pens.SetPenSet(GetChosenSet(), m_current);
    m_current = m_pens.GetSelectedPen();  // null where the pen is of another set
  }

  // A renamed set keeps its file, so the new set's name may be taken by the file of another one.
  void NewSet() {
    std::optional<CZR_String> name = AskForName(Named::Set, {});
    if (!name) return;
    CZR_VyrnPenSet& set = m_manager.AddSet({});
    set.name = *name;
    std::ranges::replace(*name, '/', '_');
    m_manager.folder.CreateFolder();
    Save(set, ZR_FindFreeName(CZR_Path().SetInFolder(*name + ".pens", m_manager.folder)));
    ShowSets(set.GetId());
  }

  void RenameSet() {
    CZR_VyrnPenSet& set = *GetChosenSet();
    const std::optional<CZR_String> name = AskForName(Named::Set, set.name);
    if (!name) return;
    set.Rename(*name);
    Save(set);
    ShowSets(set.GetId());
  }

  void DeleteSet() {
    const CZR_VyrnPenSet& set = *GetChosenSet();
    if (!ZR_Ask(Text::kDeleteSetTitle, Text::kAskDeleteSet, set.name)) return;
    if (!set.GetPath().DeleteFile()) return ZR_MessageBoxById(Text::kCannotDelete, set.GetPath().GetPath());
    m_manager.DeleteSet(set.GetId());
    ShowSets(0);
  }

  void NewPen() {
    const std::optional<CZR_Color> color = ZR_PickColor(CZR_Color(0, 0, 0));
    const std::optional<CZR_String> name = color ? AskForName(Named::Pen, {}) : std::nullopt;
    if (!name) return;
    GetChosenSet()->AddPen({*color, *name});
    KeepPens();
  }

  void RenamePen() {
    const std::optional<CZR_String> name = AskForName(Named::Pen, m_current->name);
    if (!name) return;
    GetChosenSet()->RenamePen(m_current->id, *name);
    KeepPens();
  }

  void DeletePen() {
    if (!ZR_Ask(Text::kDeletePenTitle, Text::kAskDeletePen, m_current->name)) return;
    GetChosenSet()->DeletePen(m_current->id);
    KeepPens();
  }

  void KeepPens() {
    Save(*GetChosenSet());
    ShowPens();
  }

  CZR_VyrnPenManager& m_manager;
  PenPtr m_current;  // null, or one of the manager's
  CZR_ControlDropList m_sets;
  CZR_ControlButtonMenu m_menu;
  CZR_VyrnControlPenColors m_pens;
};

const CZR_VyrnPenColorDialog::Action CZR_VyrnPenColorDialog::kActions[] = {
    {"cPsN"_code, Text::kNewSet, Action::Nothing, &CZR_VyrnPenColorDialog::NewSet},
    {"cPsR"_code, Text::kRenameSet, Action::OwnSet, &CZR_VyrnPenColorDialog::RenameSet},
    {"cPsD"_code, Text::kDeleteSet, Action::OwnSet, &CZR_VyrnPenColorDialog::DeleteSet},
    {"cPnN"_code, Text::kNewPen, Action::OwnSet, &CZR_VyrnPenColorDialog::NewPen},
    {"cPnR"_code, Text::kRenamePen, Action::OwnPen, &CZR_VyrnPenColorDialog::RenamePen},
    {"cPnD"_code, Text::kDeletePen, Action::OwnPen, &CZR_VyrnPenColorDialog::DeletePen},
};

void CZR_VyrnPenColorDialog::InitControls() {
  AttachControls({{"mShw"_code, &m_sets}, {"bSet"_code, &m_menu}, {"uPtv"_code, &m_pens}});
  m_menu.SetImage("settings.svg");
  for (const Action& action : kActions) {
    if (action.run == &CZR_VyrnPenColorDialog::NewPen) m_menu.GetMenu().AppendSeparator();
    m_menu.GetMenu().AppendItem(action.code, CZR_String(action.title));
  }
  m_menu.m_OnOpening.Add([this](CZR_Menu& menu) {
    for (const Action& action : kActions) menu.EnableItem(action.code, IsAllowed(action));
  });
}

bool CZR_VyrnPenColorDialog::OnCommand(Code command) {
  if (command == m_sets.GetCode()) {
    ShowPens();
    return true;
  }
  const auto action = std::ranges::find(kActions, command, &Action::code);
  if (action == std::end(kActions)) return CZR_Dialog::OnCommand(command);
  if (!IsAllowed(*action)) return true;
  m_current = m_pens.GetSelectedPen();
  (this->*action->run)();
  return true;
}

bool CZR_VyrnPenColorDialog::IsAllowed(const Action& action) const {
  if (action.needs == Action::Nothing) return true;
  return GetChosenSet() && !GetChosenSet()->locked && (action.needs == Action::OwnSet || m_pens.GetSelectedPen());
}

std::optional<CZR_String> CZR_VyrnPenColorDialog::AskForName(Named what, const CZR_String& present) const {
  const bool isSet = what == Named::Set;
  // Names of sets may always differ in case alone, as files tell sets apart by them. Those of pens may not.
  const auto isFree = [&](const CZR_String& name) {
    if (isSet) return name == present || m_manager.IsSetNameUnique(name);
    return ZR_IsEqualNoCase(name, present) || GetChosenSet()->IsPenNameUnique(name);
  };
  const auto accepts = [&](const CZR_String& name) {
    if (name.empty()) {
      ZR_MessageBoxById(isSet ? Text::kEnterName : Text::kPenNeedsName);
      return false;
    }
    if (!isFree(name)) {
      ZR_MessageBoxById(isSet ? Text::kSetNameIsTaken : Text::kPenNameIsTaken);
      return false;
    }
    return true;
  };
  const std::optional<CZR_String> name = CZR_VyrnRenameDialog::Ask(
      {isSet ? Text::kSetTitle : Text::kPenTitle, isSet ? Text::kSetName : Text::kPenName, present, accepts});
  return name == present ? std::nullopt : name;
}

}  // namespace

void ZR_ChooseStrokePen(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnSelection& selection = workspace.GetCurrentPage()->GetSelection();
  // These objects carry the looks of what the user draws next.
  const std::vector<CZR_VyrnObject*> looks = ZR_GetNewLooks(workspace);
  const Common<PenPtr> common = selection.IsEmpty() ? looks.front()->GetStrokePen() : selection.GetCommonStrokePen();
  const PenPtr pen =
      CZR_VyrnPenColorDialog(ZR_PenManager(), common.agreement == Agreement::Same ? common.value : nullptr).Run();
  if (!pen) return;
  CZR_VyrnDocument& document = *workspace.GetDocument();
  const JobEnd end = ZR_RunEdit(document, CZR_String(Text::kPenColor), [&] {
    selection.SetStrokePen(pen);
    return true;
  });
  if (end != JobEnd::Done) return;
  for (CZR_VyrnObject* const look : looks) {
    look->SetStrokeType(StrokeType::Pen);
    look->SetStrokePen(pen);
  }
  workspace.Changed(Change::Selection);
}
