#include "canvas/preview/VyrnControlObjectPreview.h"
#include "core/MessageBox.h"
#include "core/settings/groups/OutlineSettings.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "pathops/Simplify.h"
#include "pathops/dialogs/PathDialogCommands.h"
#include "ui/FieldsDialog.h"
#include "workspace/LargeWork.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kThresholdTooLarge{3043};
}

namespace {

constexpr double kMostThreshold = 100;

// Gives the selected objects fewer nodes, and shows them before and after.
class CZR_VyrnSimplifyDialog : public FieldsDialog {
 public:
  explicit CZR_VyrnSimplifyDialog(CZR_VyrnWorkspaceUI& workspace)
      : m_workspace(workspace),
        m_inputs(ZR_SortedFromBack(workspace.GetCurrentPage()->GetSelection().GetObjects())),
        m_threshold(std::clamp(double(ZR_Settings<OutlineSettings>().simplify_thresh), 0., kMostThreshold)),
        m_showsNodes(ZR_Settings<OutlineSettings>().simplify_show_nodes) {}

  bool OnCommand(Code command) override {
    if (command != "bSpr"_code) return FieldsDialog::OnCommand(command);
    if (AcceptThreshold()) UpdatePreview();
    return true;
  }

 private:
  void InitControls() override {
    AddNumber("eSth"_code, m_threshold, {.min = 0, .max = kMostThreshold, .decimals = 0, .least = 0});
    AddCheck("cSnd"_code, m_showsNodes, [this] { RefreshPreviews(); });
    AttachControls({{"uSin"_code, &m_inputPreview},
                    {"uSon"_code, &m_outputPreview},
                    {"sSin"_code, &m_inputNodes},
                    {"sSon"_code, &m_outputNodes}});
  }

  void UpdateControlsFromData() override {
    FieldsDialog::UpdateControlsFromData();
    UpdatePreview();
  }

  bool AcceptThreshold() {
    if (!FieldsDialog::UpdateDataFromControls()) return false;
    if (m_threshold > kMostThreshold) {
      ZR_MessageBoxById(Text::kThresholdTooLarge);
      return false;
    }
    ZR_Settings<OutlineSettings>().simplify_thresh = long(m_threshold);
    ZR_Settings<OutlineSettings>().simplify_show_nodes = m_showsNodes;
    return true;
  }

  // The preview may be as large as the drawing, so it goes before the next one, or the result, is made.
  void DropOutput() {
    m_outputPreview.SetObjects({}, {});
    m_output = ZR_NewContainer(ObjectKind::Folder);
  }

  void UpdatePreview() {
    DropOutput();
    ObjectPtr copies = ZR_NewContainer(ObjectKind::Folder);
    const bool isMade = ZR_RunStoppable([&] {
      for (const CZR_VyrnObject* input : m_inputs) copies->AddChild(ZR_CopyAsSeen(*input));
      ZR_Simplify(ZR_GetMembers(*copies), m_threshold / 100);
    });
    if (isMade) std::swap(m_output, copies);
    RefreshPreviews();
  }

  void RefreshPreviews() {
    const auto show = [this](const PieceList& objects, CZR_VyrnControlObjectPreview& preview, CZR_Control& label) {
      preview.SetObjects(objects, m_showsNodes ? PreviewLook::kOutlines | PreviewLook::kNodes : PreviewLook::kOutlines);
      std::size_t nodes = 0;
      for (const CZR_VyrnObject* object : objects) nodes += ZR_CountRenderAnchors(*object);
      label.SetText(std::to_string(nodes));
    };
    show({m_inputs.begin(), m_inputs.end()}, m_inputPreview, m_inputNodes);
    show({m_output.get()}, m_outputPreview, m_outputNodes);
  }

  bool UpdateDataFromControls() override {
    if (!AcceptThreshold()) return false;
    DropOutput();
    Replacements changes;
    if (!ZR_RunStoppable([&] { changes = ZR_PlanSimplifying(m_inputs, m_threshold / 100); })) {
      RefreshPreviews();
      return false;
    }
    m_inputPreview.SetObjects({}, {});  // they are about to go
    const JobEnd end = ZR_RunEdit(*m_workspace.GetDocument(), "Simplify", [&] {
      changes.Apply();
      return true;
    });
    if (end != JobEnd::Done) EndDialog(Answer::kCancel);  // the objects that it knows are gone: others were put back
    return end == JobEnd::Done;
  }

  CZR_VyrnWorkspaceUI& m_workspace;
  ObjectList m_inputs;
  ObjectPtr m_output;  // a folder with simplified copies
  double m_threshold;  // hundredths of a unit
  bool m_showsNodes;
  CZR_VyrnControlObjectPreview m_inputPreview, m_outputPreview;
  CZR_Control m_inputNodes, m_outputNodes;
};

}  // namespace

void ZR_OpenSimplifyDialog(CZR_VyrnWorkspaceUI& workspace, long) {
  CZR_VyrnSimplifyDialog(workspace).DoModal("CZRNS_VyrnSimplifyWindowController");
}
