// Asks which page of a file to import, for PDF and any other format with several pages.
#pragma once

#include "canvas/preview/VyrnControlObjectPreview.h"
#include "formats/base/VyrnObjectImporter.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlEditBox.h"
#include "ui/controls/ControlStaticText.h"

class CZR_VyrnImportPdfDialog : public CZR_Dialog {
 public:
  using MakeImporter = std::function<std::unique_ptr<CZR_VyrnObjectImporter>()>;  // for each preview
  using ReadPage = std::function<bool(long page, ImportFlags flags)>;  // counts from 0; false: the dialog stays open

  CZR_VyrnImportPdfDialog(CZR_Path file, long pages, MakeImporter make, ReadPage read)
      : m_Path(std::move(file)), m_nPageCount(pages), m_make(std::move(make)), m_read(std::move(read)) {}

  bool Ask();  // true: a page was read
  bool OnCommand(Code command) override;

 protected:
  void InitControls() override;
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;
  void OnEditEnd(CZR_Control&) override { GoTo(GetTypedPage()); }

 private:
  long GetTypedPage() const;
  void GoTo(long page);
  void RefreshPreview();
  const CZR_VyrnObject* GetPreviewObject();  // null: the page has none

  const CZR_Path m_Path;
  const long m_nPageCount;
  const MakeImporter m_make;
  const ReadPage m_read;
  long m_nCurrentPage = 1;
  std::map<long, ObjectPtr> m_Previews;

  CZR_ControlEditBox m_page;
  CZR_ControlStaticText m_count;
  CZR_ControlCheckBox m_wantsPreview;
  CZR_VyrnControlObjectPreview m_preview;
};
