#include "cutting/dialogs/presets/VyrnPenColorDialog.h"

#include "core/MessageBox.h"
#include "core/files/FreeName.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "ui/Theme.h"
#include "ui/color/ControlColorButton.h"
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

struct CZR_VyrnPenColorDialog::Action {
  enum Needs { Nothing, OwnSet, OwnPen };

  Code code;
  TextId title;
  Needs needs;
  void (CZR_VyrnPenColorDialog::*run)();
};

namespace {

// The pens of an opened file have only names, and those of a recovered one the ids of another run.
PenPtr FindKnownPen(CZR_VyrnPenManager& manager, const CZR_VyrnPen& pen) {
  if (const CZR_VyrnPenSet* const set = manager.FindSetById(pen.setId)) {
    const auto found = std::ranges::find(set->GetPens(), pen.id, &CZR_VyrnPen::id);
    if (found != set->GetPens().end() && (*found)->color == pen.color) return *found;
  }
  return manager.FindPen(pen.color, pen.name, pen.setName);
}

// The name that a thing has already is never refused.
std::optional<CZR_String> AskForName(CZR_VyrnRenameRequest request, TextId isEmpty, TextId isTaken,
                                     const std::function<bool(const CZR_String&)>& isFree) {
  const CZR_String present = request.name;
  request.accepts = [&](const CZR_String& name) {
    if (name.empty()) return ZR_MessageBoxById(isEmpty), false;
    return name == present || isFree(name) || (ZR_MessageBoxById(isTaken), false);
  };
  const std::optional<CZR_String> name = CZR_VyrnRenameDialog::Ask(std::move(request));
  return name == present ? std::nullopt : name;
}

bool MayDelete(TextId title, TextId question, const CZR_String& name) {
  return CZR_MessageBox{ZR_MB_YESNO | ZR_MB_ICONWARNING, CZR_String(title), ZR_FormatText(CZR_String(question), name)}
             .Show() == "ok  "_code;
}

void Save(CZR_VyrnPenSet& set, const CZR_Path& file = {}) {
  const WriteResult result = set.SaveFile(file);
  if (!result) ZR_MessageBoxById(Text::kCannotSave, set.GetPath().GetPath(), ZR_SayWhyNot(result));
}

}  // namespace

void CZR_VyrnControlPenColors::SetPenSet(const CZR_VyrnPenSet* set, const PenPtr& selected) {
  m_pens = set ? set->GetPens() : std::vector<PenPtr>{};
  Reload();
  if (selected) SelectRow(std::size_t(std::ranges::find(m_pens, selected->id, &CZR_VyrnPen::id) - m_pens.begin()));
}

void CZR_VyrnControlPenColors::DrawRow(CZR_DrawContext& context, std::size_t row, const CZR_DoubleRect& rect) {
  const Theme theme = ZR_GetTheme();
  const CZR_DoubleRect swatch{4, rect.top + 4, 20, rect.top + 20};
  context.FillRect(swatch, theme.faintText);  // a white pen needs an edge
  context.FillRect(ZR_Inset(swatch, 1), m_pens[row]->color);
  ZR_DrawLabel(context, m_pens[row]->name, {32, rect.top, rect.right - 4, rect.bottom}, theme.text);
}

CZR_VyrnPenColorDialog::CZR_VyrnPenColorDialog(CZR_VyrnPenManager& manager, const PenPtr& current)
    : m_manager(manager), m_current(current ? FindKnownPen(manager, *current) : nullptr) {}

PenPtr CZR_VyrnPenColorDialog::Run() {
  return DoModal("CZRNS_VyrnPenColorWindowController") == "ok  "_code ? m_current : nullptr;
}

std::span<const CZR_VyrnPenColorDialog::Action> CZR_VyrnPenColorDialog::GetActions() {
  using Dialog = CZR_VyrnPenColorDialog;
  static constexpr Action kActions[] = {
      {"cPsN"_code, Text::kNewSet, Action::Nothing, &Dialog::NewSet},
      {"cPsR"_code, Text::kRenameSet, Action::OwnSet, &Dialog::RenameSet},
      {"cPsD"_code, Text::kDeleteSet, Action::OwnSet, &Dialog::DeleteSet},
      {"cPnN"_code, Text::kNewPen, Action::OwnSet, &Dialog::NewPen},
      {"cPnR"_code, Text::kRenamePen, Action::OwnPen, &Dialog::RenamePen},
      {"cPnD"_code, Text::kDeletePen, Action::OwnPen, &Dialog::DeletePen},
  };
  return kActions;
}

void CZR_VyrnPenColorDialog::InitControls() {
  AttachControls({{"mShw"_code, &m_sets}, {"bSet"_code, &m_menu}, {"uPtv"_code, &m_pens}});
  m_menu.SetImage("settings.svg");
  for (const Action& action : GetActions()) {
    if (action.run == &CZR_VyrnPenColorDialog::NewPen) m_menu.GetMenu().AppendSeparator();
    m_menu.GetMenu().AppendItem(action.code, CZR_String(action.title));
  }
  m_menu.m_OnOpening.Add([this](CZR_Menu& menu) {
    for (const Action& action : GetActions()) menu.EnableItem(action.code, IsAllowed(action));
  });
}

bool CZR_VyrnPenColorDialog::UpdateDataFromControls() {
  if (!m_pens.GetSelectedPen()) return false;
  m_current = m_pens.GetSelectedPen();
  return true;
}

bool CZR_VyrnPenColorDialog::OnCommand(Code command) {
  if (command == m_sets.GetCode()) return ShowPens(), true;
  const auto action = std::ranges::find(GetActions(), command, &Action::code);
  if (action == GetActions().end()) return CZR_Dialog::OnCommand(command);
  if (IsAllowed(*action)) (this->*action->run)();
  return true;
}

CZR_VyrnPenSet* CZR_VyrnPenColorDialog::GetChosenSet() const {
  const int place = m_sets.GetCurSel();
  return place >= 0 ? &*std::next(m_manager.GetSets().begin(), place) : nullptr;
}

bool CZR_VyrnPenColorDialog::IsAllowed(const Action& action) const {
  if (action.needs == Action::Nothing) return true;
  return GetChosenSet() && !GetChosenSet()->locked && (action.needs == Action::OwnSet || m_pens.GetSelectedPen());
}

void CZR_VyrnPenColorDialog::ShowSets(std::int64_t chosenId) {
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

void CZR_VyrnPenColorDialog::ShowPens() {
  m_pens.SetPenSet(GetChosenSet(), m_current);
  m_current = m_pens.GetSelectedPen();  // none, if it is of another set
}

std::optional<CZR_String> CZR_VyrnPenColorDialog::AskForSetName(const CZR_String& present) const {
  return AskForName({Text::kSetTitle, Text::kSetName, present}, Text::kEnterName, Text::kSetNameIsTaken,
                    [this](const CZR_String& name) { return m_manager.IsSetNameUnique(name); });
}

std::optional<CZR_String> CZR_VyrnPenColorDialog::AskForPenName(const CZR_String& present) const {
  return AskForName(
      {Text::kPenTitle, Text::kPenName, present}, Text::kPenNeedsName, Text::kPenNameIsTaken,
      [&](const CZR_String& name) { return ZR_IsEqualNoCase(name, present) || GetChosenSet()->IsPenNameUnique(name); });
}

// A renamed set keeps its file, so the file of this name may be taken.
void CZR_VyrnPenColorDialog::NewSet() {
  std::optional<CZR_String> name = AskForSetName({});
  if (!name) return;
  CZR_VyrnPenSet& set = m_manager.AddSet({});
  set.name = *name;
  std::ranges::replace(*name, '/', '_');
  m_manager.folder.CreateFolder();
  Save(set, ZR_FindFreeName(CZR_Path().SetInFolder(*name + ".pens", m_manager.folder)));
  UpdateControlsFromData();
}

void CZR_VyrnPenColorDialog::RenameSet() {
  CZR_VyrnPenSet& set = *GetChosenSet();
  const std::optional<CZR_String> name = AskForSetName(set.name);
  if (!name) return;
  set.Rename(*name);
  Save(set);
  m_current = m_pens.GetSelectedPen();
  ShowSets(set.GetId());
}

void CZR_VyrnPenColorDialog::DeleteSet() {
  const CZR_VyrnPenSet& set = *GetChosenSet();
  if (!MayDelete(Text::kDeleteSetTitle, Text::kAskDeleteSet, set.name)) return;
  if (!set.GetPath().DeleteFile()) return ZR_MessageBoxById(Text::kCannotDelete, set.GetPath().GetPath());
  m_manager.DeleteSet(set.GetId());
  m_current = nullptr;
  UpdateControlsFromData();
}

void CZR_VyrnPenColorDialog::NewPen() {
  const std::optional<CZR_Color> color = ZR_PickColor(CZR_Color(0, 0, 0));
  const std::optional<CZR_String> name = color ? AskForPenName({}) : std::nullopt;
  if (!name) return;
  GetChosenSet()->AddPen({*color, *name});
  Save(*GetChosenSet());
  m_pens.SetPenSet(GetChosenSet(), m_pens.GetSelectedPen());
}

void CZR_VyrnPenColorDialog::RenamePen() {
  const PenPtr pen = m_pens.GetSelectedPen();
  const std::optional<CZR_String> name = AskForPenName(pen->name);
  if (!name) return;
  GetChosenSet()->RenamePen(pen->id, *name);
  Save(*GetChosenSet());
  m_pens.SetPenSet(GetChosenSet(), pen);
}

void CZR_VyrnPenColorDialog::DeletePen() {
  const PenPtr pen = m_pens.GetSelectedPen();
  if (!MayDelete(Text::kDeletePenTitle, Text::kAskDeletePen, pen->name)) return;
  GetChosenSet()->DeletePen(pen->id);
  Save(*GetChosenSet());
  m_current = nullptr;
  ShowPens();
}

void ZR_ChooseStrokePen(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnSelection& selection = workspace.GetCurrentPage()->GetSelection();
  const std::vector<CZR_VyrnObject*> next = ZR_GetNewLooks(workspace);
  const Common<PenPtr> common = selection.IsEmpty() ? next.front()->GetStrokePen() : selection.GetCommonStrokePen();
  const PenPtr pen =
      CZR_VyrnPenColorDialog(ZR_PenManager(), common.agreement == Agreement::Same ? common.value : nullptr).Run();
  if (!pen) return;
  CZR_VyrnDocument& document = *workspace.GetDocument();
  const JobEnd end = ZR_RunEdit(document, CZR_String(Text::kPenColor), [&] {
    selection.SetStrokePen(pen);
    return true;
  });
  if (end != JobEnd::Done) return;
  for (CZR_VyrnObject* const look : next) {
    look->SetStrokeType(StrokeType::Pen);
    look->SetStrokePen(pen);
  }
  workspace.Changed(Change::Selection);
}
