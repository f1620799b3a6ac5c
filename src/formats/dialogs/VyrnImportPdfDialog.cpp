/*
 * Lets the user step through the pages of a file and reads the chosen one while the window is
 * still open, so that a failed reading can keep it open. Pages count from 1 in the controls and in
 * the stored previews, and from 0 in the calls to the importer and the reader. Previews are made
 * on demand and kept for each page.
 */
#include "formats/dialogs/VyrnImportPdfDialog.h"

#include "core/settings/groups/FileSettings.h"
#include "core/threads/Job.h"

namespace Text {
constexpr TextId kImportKind{25000};
constexpr TextId kOfPages{25001};
constexpr TextId kMakingPreview{25002};
}  // namespace Text

using Dialog = CZR_VyrnImportPdfDialog;

bool Dialog::Ask() { return DoModal("CZRNS_VyrnImportPDFWindowController") == Answer::kOk; }

void Dialog::InitControls() {
  AttachControls(
      {{"ePag"_code, &m_page}, {"sPag"_code, &m_count}, {"cPrv"_code, &m_wantsPreview}, {"uPrv"_code, &m_preview}});
  m_page.SetFilter(EditFilter::Digits);
}

void Dialog::UpdateControlsFromData() {
  CZR_String kind = m_Path.GetExtension();
  kind.MakeUpper();
  SetTitle(ZR_FormatText(CZR_String(Text::kImportKind), kind));
  m_count.SetText(ZR_FormatText(CZR_String(Text::kOfPages), m_nPageCount));
  m_page.SetInt(m_nCurrentPage);
  m_page.SetFocus();
  m_page.SelectAllText();
}

bool Dialog::UpdateDataFromControls() {
  return m_read(GetTypedPage() - 1,
                ZR_Settings<FileSettings>().import_pdf_picture ? ImportFlags::AsPicture : ImportFlags::None);
}

bool Dialog::OnCommand(Code command) {
  // Steps start from the typed number, even if it has not been shown yet. On page 1, going back
  // gives 0, which is clamped to 1 below.
  const std::pair<Code, long> steps[] = {{"bBeg"_code, 1},
                                         {"bPrv"_code, GetTypedPage() - 1},
                                         {"bNxt"_code, GetTypedPage() + 1},
                                         {"bLst"_code, m_nPageCount}};
  if (const auto* const step = std::ranges::find(steps, command, &std::pair<Code, long>::first);
      step != std::end(steps)) {
    GoTo(std::clamp(step->second, 1L, m_nPageCount));
  } else if (command == m_wantsPreview.GetCode()) {
    RefreshPreview();
  } else {
    return CZR_Dialog::OnCommand(command);
  }
  return true;
}

long Dialog::GetTypedPage() const {
  // Without a number, the current page counts. Clamping comes before the conversion, so that a
  // very long number cannot overflow: of 12 pages, 40 gives 12.
  return long(std::clamp(m_page.GetDouble().value_or(double(m_nCurrentPage)), 1.0, double(m_nPageCount)));
}

void Dialog::GoTo(long page) {
  m_page.SetInt(page);
  if (std::exchange(m_nCurrentPage, page) != page) RefreshPreview();
}

void Dialog::RefreshPreview() {
  const CZR_VyrnObject* const object = m_wantsPreview.GetCheck() ? GetPreviewObject() : nullptr;
  m_preview.SetObjects(object ? std::vector{object} : std::vector<const CZR_VyrnObject*>());
}

const CZR_VyrnObject* Dialog::GetPreviewObject() {
  const long page = m_nCurrentPage;
  if (m_Previews.contains(page)) return m_Previews[page].get();
  const std::unique_ptr<CZR_VyrnObjectImporter> importer = m_make();
  ObjectPtr object;
  const JobEnd end = ZR_RunJob(CZR_String(Text::kMakingPreview), [&](CZR_VyrnProgress& progress) {
    importer->m_progress = &progress;
    object = importer->ImportPage(m_Path, page - 1, ImportFlags::Preview);
    return true;
  });
  // A cancelled preview is not stored, so it is tried again next time. A page without an object is
  // stored as null and not read again.
  if (end == JobEnd::Cancelled) return nullptr;
  return m_Previews.try_emplace(page, std::move(object)).first->second.get();
}
