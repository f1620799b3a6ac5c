// A photograph of KOV's scanning sheet becomes the picture behind the page's objects.
#include "canvas/preview/VyrnControlObjectPreview.h"
#include "core/MessageBox.h"
#include "core/threads/Job.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/undo/EditScope.h"
#include "printcut/SheetAnalysis.h"
#include "printcut/dialogs/Photographs.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlImage.h"
#include "ui/controls/ControlStaticText.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kNoSheet{3235}, kLookingForSheet{27003};
}

namespace {

constexpr Code kLoad = "bInp"_code;
class CZR_VyrnKovIScanDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnKovIScanDialog(CZR_VyrnWorkspaceUI& workspace)
      : m_workspace(workspace), m_page(*workspace.GetCurrentPage()) {}

  bool OnCommand(Code command) override {
    if (command == kLoad)
      LoadAndAnalyse();
    else if (command == m_remove.GetCode())
      Remove();
    else
      return CZR_Dialog::OnCommand(command);
    return true;
  }

 private:
  void InitControls() override {
    AttachControls(
        {{"uPrv"_code, &m_preview}, {"uImg"_code, &m_scan}, {"sNam"_code, &m_name}, {"bRem"_code, &m_remove}});
  }

  void UpdateControlsFromData() override {
    const CZR_VyrnObject* const shown = m_result ? m_result.get() : m_page.GetScanBackground().get();
    m_preview.SetObjects(shown ? std::vector{shown} : std::vector<const CZR_VyrnObject*>());
    m_remove.Enable(m_page.GetScanBackground() != nullptr);
  }

  bool UpdateDataFromControls() override {
    if (!m_result && !m_page.GetScanBackground()) return true;
    m_page.GetDocument().GetCutPlan().showsMarks = true;
    if (m_result) SetScan(std::move(m_result));
    UpdateControlsFromData();
    m_workspace.Changed(Change::Objects | Change::Settings);
    return true;
  }

  void LoadAndAnalyse() {
    const std::optional<Photograph> scan = ZR_ChoosePhotograph();
    if (!scan) return;
    m_name.SetText(scan->name);
    m_scan.SetImage(scan->image);
    std::optional<CZR_Image> sheet;
    ZR_RunJob(CZR_String(Text::kLookingForSheet), [&](CZR_VyrnProgress&) {
      sheet = ZR_AnalyzeSheet(scan->image);
      return sheet.has_value();
    });
    ObjectPtr result = sheet ? ZR_MakeScanObject(*sheet, scan->name, kScannedSheetArea) : nullptr;
    if (!result) return ZR_MessageBoxById(Text::kNoSheet);
    m_result.swap(result);
    UpdateControlsFromData();
  }

  void SetScan(ObjectPtr scan) {
    m_page.SetScanBackground(std::move(scan));
    ZR_MarkChanged(m_page.GetDocument());
  }

  void Remove() {
    SetScan(nullptr);
    UpdateControlsFromData();
    m_workspace.Changed(Change::Objects | Change::Settings);
  }

  CZR_VyrnWorkspaceUI& m_workspace;
  CZR_VyrnPage& m_page;
  ObjectPtr m_result;  // that the page does not have yet

  CZR_VyrnControlObjectPreview m_preview;
  CZR_ControlImage m_scan;
  CZR_ControlStaticText m_name;
  CZR_ControlButton m_remove;
};

}  // namespace

void ZR_RunKovIScanDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnKovIScanDialog(workspace).DoModal("CZRNS_VyrnKovIScanWindowController");
}
