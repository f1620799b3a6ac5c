// Lists every move, line and curve of some objects as text, beside a preview that shows the chosen one in red.
#pragma once

#include "canvas/preview/VyrnControlObjectPreview.h"
#include "geometry/VyrnPath.h"
#include "pathops/Inputs.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlListView.h"

class CZR_VyrnControlObjectPathPreview : public CZR_VyrnControlObjectPreview {
 public:
  void HighlightItem(const PathSegment& item);

 private:
  void DrawOver(CZR_DrawContext& context) const override;

  std::optional<PathSegment> m_item{};
};

class CZR_VyrnPathDetailDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnPathDetailDialog(ObjectSpan objects) : m_objects(objects.begin(), objects.end()) {}
  void MakeRows();  // call it before the dialog is shown; any thread
  bool OnCommand(Code command) override;

 private:
  void InitControls() override { AttachControls({{"uPrv"_code, &m_preview}, {"lvFl"_code, &m_list}}); }
  void UpdateControlsFromData() override;
  void AddItems(const CZR_VyrnPath& path, std::vector<std::size_t>& closing);  // gets rows that close a sub-path

  std::vector<const CZR_VyrnObject*> m_objects;
  std::vector<PathSegment> m_items{};  // one for each row; a move has its end as its start
  std::vector<CZR_ListViewRow> m_rows{};
  CZR_VyrnControlObjectPathPreview m_preview;
  CZR_ControlListView m_list;
};
