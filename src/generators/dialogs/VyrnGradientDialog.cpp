// Edits the gradient of the selection and of new objects, and the presets. These change at once, whatever ends it.
#include "core/MessageBox.h"
#include "core/files/FreeName.h"
#include "core/files/VyrnAppFolders.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "generators/dialogs/Dialogs.h"
#include "generators/dialogs/Fields.h"
#include "generators/dialogs/GradientControls.h"
#include "ui/color/ControlColorButton.h"
#include "ui/controls/ControlButton.h"
#include "ui/windows/VyrnRenameDialog.h"
#include "workspace/LargeWork.h"
#include "workspace/NewLooks.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kAddPreset{1118}, kPresetName{1119}, kLinear{1288}, kRadial{1289};
constexpr TextId kNoName{3156}, kNameTaken{3157}, kGradient{4068};
}  // namespace Text

namespace {

constexpr Code kStops = "uGds"_code, kColor = "bCol"_code, kReverse = "bRev"_code, kPresets = "uPtv"_code,
               kAddPreset = "bAdd"_code, kRemovePreset = "bRem"_code;

// Works on m_gradient, a copy that both strips and the slider refer to. Each handled command or
// changed value alters that copy and then calls UpdateControlsFromData, which brings the controls
// in line. The document and the looks of new objects are touched only in UpdateDataFromControls.
class CZR_VyrnGradientDialog : public FieldsDialog {
 public:
  explicit CZR_VyrnGradientDialog(CZR_VyrnWorkspaceUI& workspace)
      : m_workspace(workspace), m_selection(workspace.GetCurrentPage()->GetSelection()) {
    // Without a selection, the first of the looks for new objects gives the starting gradient. If
    // the selection has no common one, m_gradient stays as it was constructed.
    const auto gradient =
        m_selection.IsEmpty() ? ZR_GetNewLooks(workspace).front()->GetGradient() : m_selection.GetCommonGradient();
    if (gradient.value) m_gradient = *gradient.value;
  }

 private:
  void InitControls() override {
    AttachControls({{"uPvw"_code, &m_preview},
                    {"uGrd"_code, &m_strip},
                    {kStops, &m_slider},
                    {"ePos"_code, &m_position},
                    {kColor, &m_color},
                    {kPresets, &m_list},
                    {kRemovePreset, &m_remove}});
    AddList("mTyp"_code, m_gradient.m_nType, {Text::kLinear, Text::kRadial});
  }

  void UpdateControlsFromData() override {
    FieldsDialog::UpdateControlsFromData();
    // The stop is asked for anew each time, because a command may have selected another, removed
    // it or replaced all stops. Null turns off and empties both the color and the position.
    const CZR_VyrnGradientStop* const stop = m_slider.GetSelectedStop();
    m_color.Enable(stop);
    m_position.Enable(stop);
    if (stop) {
      m_color.SetColor(stop->m_color);
      // The cast cuts off instead of rounding: 0.296 shows as 29. The small addition is far below
      // one percent, so it lifts only values that are just short of a whole number.
      m_position.SetInt(long(stop->m_fOffset * 100 + 1e-3));  // 0.29 x 100 is a hair below 29
    } else {
      m_color.SetNone();
      m_position.SetText("");
    }
    // The selection is tested first, as it is the index for the list. A preset without a file
    // cannot be removed.
    m_remove.Enable(m_list.GetSelection() && !m_presets.GetAll()[*m_list.GetSelection()].file.IsEmpty());
    m_preview.Redraw();
    m_strip.Redraw();
    m_slider.Redraw();
  }
  void OnValueChanged(Code) override { UpdateControlsFromData(); }

  bool OnCommand(Code command) override {
    switch (command) {
      case kStops:  // the slider has changed the gradient itself
        break;
      case kColor:
        // The color goes straight into the stop inside m_gradient, so the redraw below already
        // shows it.
        if (CZR_VyrnGradientStop* const stop = m_slider.GetSelectedStop()) stop->m_color = m_color.GetColor();
        break;
      case kReverse:
        m_slider.Reverse();
        break;
      case kPresets:
        // The slider remembers its stop as an index. That index belongs to the stops that are
        // about to be replaced and might lie beyond the end of the new ones.
        m_slider.ClearSelection();
        // The preset is copied into the same m_gradient, so the references held by the controls
        // stay good and later edits leave the preset alone.
        if (m_list.GetSelection()) m_gradient = m_presets.GetAll()[*m_list.GetSelection()].gradient;
        break;
      case kAddPreset:
        AddPreset();
        break;
      case kRemovePreset:
        // After a removal the old index would mean another preset or none, so the selection is
        // dropped. If Remove fails, it stays.
        if (m_list.GetSelection() && m_presets.Remove(*m_list.GetSelection())) m_list.SetSelection({});
        break;
      default:
        return FieldsDialog::OnCommand(command);
    }
    UpdateControlsFromData();
    return true;
  }

  // Asks for a name and stores the present gradient under it. Giving up the name dialog changes
  // nothing.
  void AddPreset() {
    const auto accepts = [this](const CZR_String& name) {
      // The rules are tried in order: an empty name is refused before the list is searched. A
      // message appears only for the rule that fails, and what ZR_Refuse returns is then the
      // answer.
      return name.empty() ? ZR_Refuse(Text::kNoName) : m_presets.IsNameFree(name) || ZR_Refuse(Text::kNameTaken);
    };
    const auto name =
        CZR_VyrnRenameDialog::Ask({.title = Text::kAddPreset, .label = Text::kPresetName, .accepts = accepts});
    if (!name) return;
    if (const WriteResult result = m_presets.Add(m_gradient, *name); !result)
      ZR_TellNotWritten(CZR_Path().SetInFolder(ZR_AsFileName(*name), GetAppFolders()[AppFolder::Gradients]), result);
    // Setting the same selection again looks idle, but it is how the grid learns that the list has
    // changed.
    m_list.SetSelection(m_list.GetSelection());
  }

  bool UpdateDataFromControls() override {
    // The objects get a copy of their own, so they do not depend on the dialog's member. The
    // selection and the models below are given the same one.
    const auto gradient = std::make_shared<CZR_VyrnGradient>(m_gradient);
    gradient->FitToRect(m_selection.GetBounds());  // the same stops across another box are a change, too
    CZR_VyrnDocument& document = *m_workspace.GetDocument();
    const JobEnd end = ZR_RunEdit(document, CZR_String(Text::kGradient), [&] {
      m_selection.SetFillType(FillType::Gradient);
      m_selection.SetGradientOver(gradient, CZR_VyrnSelection::GradientSpan::Block);
      return true;
    });
    // The models for new objects are changed only after the edit is done. If it ends in another
    // way, they keep their former look and the caller gets false.
    if (end != JobEnd::Done) return false;
    for (CZR_VyrnObject* const model : ZR_GetNewLooks(m_workspace)) {  // new objects will look like these
      model->SetFillType(FillType::Gradient);
      model->SetGradient(gradient);
    }
    m_workspace.Changed(Change::Selection);
    return true;
  }

  CZR_VyrnWorkspaceUI& m_workspace;
  CZR_VyrnSelection& m_selection;
  // Declared before the controls that are bound to it. Change it in place, as they keep the
  // reference for as long as the dialog lives.
  CZR_VyrnGradient m_gradient;
  GradientPresets m_presets{GetAppFolders()[AppFolder::Gradients]};
  // Both show the same gradient, the first in its own type and the second as a linear ramp.
  CZR_VyrnControlFillGradient m_preview{m_gradient, false}, m_strip{m_gradient, true};
  CZR_VyrnControlFillGradientSlider m_slider{m_gradient};
  CZR_ControlEditBox m_position;
  CZR_ControlColorButton m_color;
  CZR_VyrnControlGradientPresets m_list{m_presets};
  CZR_ControlButton m_remove;
};

}  // namespace

void ZR_RunGradientDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnGradientDialog(workspace).DoModal("CZRNS_VyrnGradientWindowController");
}
