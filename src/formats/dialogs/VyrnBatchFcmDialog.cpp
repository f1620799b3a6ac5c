/*
 * Turns dropped or chosen drawings into FCM files in an output folder. Drops and the button for a
 * source folder both lead to OnDropFiles, which makes sure of an output folder, runs the
 * conversion as a job and then reports by bar, status text and message. The two ticks are kept
 * outside the dialog and outlast it, whereas the output folder is its own and is set anew with the
 * controls.
 */
#include "formats/dialogs/VyrnBatchFcmDialog.h"

#include "core/MessageBox.h"
#include "core/settings/groups/FileSettings.h"
#include "core/threads/Job.h"
#include "formats/craft/BatchFcm.h"
#include "ui/Theme.h"
#include "ui/windows/FileDialog.h"

namespace Text {
constexpr TextId kConverted{1052};
constexpr TextId kDropHere{26030};
constexpr TextId kChooseOutputFolder{26031};
constexpr TextId kChooseSourceFolder{26032};
constexpr TextId kConverting{26033};
constexpr TextId kNotConverted{26034};
constexpr TextId kStopped{26035};
constexpr TextId kNoDrawings{26036};
}  // namespace Text

using Dialog = CZR_VyrnBatchFcmDialog;

namespace {

constexpr Code kChooseOutput = "bOut"_code, kChooseSource = "bSrc"_code;

bool g_withSubfolders = false, g_keepsFolders = false;  // until the program ends

// Of 12 failures, ten are named on a line each and an ellipsis stands for the other two. Without
// failures no message appears.
void TellOfFailures(const CZR_PathList& files) {
  constexpr std::size_t kMostNamed = 10;
  CZR_String names;
  for (std::size_t i = 0; i < std::min(files.size(), kMostNamed); ++i) names += "\n" + files[i].GetPath();
  if (files.size() > kMostNamed) names += "\n…";
  if (!files.empty()) ZR_MessageBoxById(Text::kNotConverted, names);
}

}  // namespace

void Dialog::Run() { DoModal("CZRNS_VyrnBatchFcmWindowController"); }

void Dialog::InitControls() {
  AttachControls({{"cSub"_code, &m_withSubfolders},
                  {"cStr"_code, &m_keepsFolders},
                  {"sOut"_code, &m_outputText},
                  {"sSta"_code, &m_status},
                  {"pbEx"_code, &m_progress},
                  {"uDrp"_code, &m_dropView}});
}

void Dialog::UpdateControlsFromData() {
  m_withSubfolders.SetCheck(g_withSubfolders);
  m_keepsFolders.SetCheck(g_keepsFolders);
  m_outputText.SetText(m_output.SetOnDesktop("").GetPath());
  m_progress.Show(false);
}

bool Dialog::OnCommand(Code command) {
  if (command == m_withSubfolders.GetCode()) {
    g_withSubfolders = m_withSubfolders.GetCheck();
  } else if (command == m_keepsFolders.GetCode()) {
    g_keepsFolders = m_keepsFolders.GetCheck();
  } else if (command == kChooseOutput) {
    ChooseOutputFolder();
  } else if (command == kChooseSource) {
    // If no folder is chosen, the list is empty and OnDropFiles returns at once.
    OnDropFiles(ZR_ChooseFolder({.title = CZR_String(Text::kChooseSourceFolder)}).paths);
  } else {
    return CZR_Dialog::OnCommand(command);
  }
  return true;
}

void Dialog::ChooseOutputFolder() {
  const CZR_FileDialogParams params{.title = CZR_String(Text::kChooseOutputFolder), .folder = m_output};
  // Without a choice the folder stays as it was.
  for (const CZR_Path& folder : ZR_ChooseFolder(params).paths) {
    if (!folder.IsDirectory()) continue;
    m_output = folder;
    m_outputText.SetText(folder.GetPath());
  }
}

// While it runs, the job's window shows the file and how far it is.
void Dialog::OnDropFiles(const CZR_PathList& items) {
  if (!items.empty() && !m_output.IsDirectory()) ChooseOutputFolder();
  // Tests the folder again, because the user may have closed the choice without picking one.
  if (items.empty() || !m_output.IsDirectory()) return;
  const CZR_VyrnBatchFcmParams params{m_output, g_withSubfolders, g_keepsFolders,
                                      double(ZR_Settings<FileSettings>().GetSvgDpi())};
  BatchFcmResult result;
  const JobEnd end = ZR_RunJob(CZR_String(Text::kConverting), [&](CZR_VyrnProgress& progress) {
    result = ZR_ConvertToFcm(items, params, progress);
    // Files that fail do not fail the job: they are listed in the result, and the rest still
    // counts.
    return true;
  });
  // The bar stays hidden after a stop, and when nothing was found, as its range would be 0 to 0.
  m_progress.Show(end == JobEnd::Done && result.found > 0);
  if (end != JobEnd::Done) return m_status.SetText(CZR_String(Text::kStopped));
  if (result.found == 0) return m_status.SetText(CZR_String(Text::kNoDrawings));
  // With 12 found and 3 failed this is 9, and the bar stands at 9 of 12.
  const long converted = result.found - std::ssize(result.failed);
  m_progress.SetRange(0, result.found);
  m_progress.SetValue(converted);
  m_status.SetText(ZR_FormatText(CZR_String(Text::kConverted), converted, result.found));
  TellOfFailures(result.failed);
}

void Dialog::DropView::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  const Theme theme = ZR_GetTheme();
  CZR_DoubleRect rect = GetClientRect();
  context.FillRect(rect, theme.line);
  // What this leaves uncovered of the first fill is the frame, 1 wide.
  context.FillRect(ZR_Inset(rect, 1), theme.base);
  const CZR_String hint(Text::kDropHere);
  // Centres the hint: 200 wide in a view of 300, it begins at 50. A hint wider than the view
  // begins at 0, so that its start stays visible.
  rect.left = std::max(0.0, (rect.right - double(ZR_MeasureLabel(hint))) / 2);
  ZR_DrawLabel(context, hint, rect, theme.text);
}

// Converts the files later: the program from which they are dragged waits until this returns.
bool Dialog::DropView::OnDrop(const DropEvent& event) {
  auto* const dialog = static_cast<Dialog*>(GetDialog());
  // The list is copied into the callback, which runs when the event may be gone.
  dialog->After({}, [dialog, items = event.files] { dialog->OnDropFiles(items); });
  return !event.files.empty();
}
