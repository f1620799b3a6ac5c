#include "canvas/preview/VyrnPreviewOptionsDialog4.h"

#include "canvas/VyrnControlMatUI.h"
#include "canvas/preview/OutputPreview.h"
#include "core/settings/groups/PreviewSettings.h"
#include "workspace/VyrnWorkspaceUI.h"

CZR_VyrnPreviewOptionsDialog4::CZR_VyrnPreviewOptionsDialog4(CZR_VyrnControlMatUI& mat) : m_mat(mat) {
  constexpr long kMargin = 48;  // from the corner of the mat's view
  if (!CreateWindow("CZRNS_VyrnPreviewOptionsWindowController")) return;
  const PreviewSettings& settings = ZR_Settings<PreviewSettings>();
  const CZR_Rect own = GetWindowRect(), view = mat.GetScreenRect(), seen = mat.GetVisibleRect();
  const bool wasPlaced = settings.preview_window_x != -1 && settings.preview_window_y != -1;
  const long x = wasPlaced ? settings.preview_window_x : view.left + seen.right - own.Width() - kMargin;
  const long y = wasPlaced ? settings.preview_window_y : view.top + seen.top + kMargin;
  PlaceOnScreen({x, y, x + own.Width(), y + own.Height()});
  Show(true);
}

CZR_VyrnPreviewOptionsDialog4::~CZR_VyrnPreviewOptionsDialog4() {
  if (!IsVisible()) return;
  ZR_Settings<PreviewSettings>().preview_window_x = GetWindowRect().left;
  ZR_Settings<PreviewSettings>().preview_window_y = GetWindowRect().top;
}

void CZR_VyrnPreviewOptionsDialog4::InitControls() {
  PreviewSettings& settings = ZR_Settings<PreviewSettings>();
  AddCheck("cShc"_code, settings.show_preview_cut);
  AddCheck("cShd"_code, settings.show_preview_draw);
  AddCheck("cShp"_code, settings.show_preview_print);
  AddCheck("cRgm"_code, settings.show_preview_reg_marks);
  EnableWhen("cRgm"_code, [this] { return ZR_HasMarksToShow(m_mat.GetWorkspace().GetDocument()); });
  AddCheck("cPma"_code, settings.show_preview_print_margins);
  AddCheck("cPco"_code, settings.show_preview_pen_colors);
  AddCheck("cNod"_code, settings.show_preview_nodes);
  AttachControls({{"bShc"_code, &m_swatches[0]}, {"bShd"_code, &m_swatches[1]}, {"bShp"_code, &m_swatches[2]}});
  m_swatches[0].SetSolidColor(CZR_Color(255, 0, 0));
  m_swatches[1].SetSolidColor(CZR_Color(0, 0, 255));
  m_swatches[2].SetSolidColor(CZR_Color());
}

void CZR_VyrnPreviewOptionsDialog4::OnValueChanged(Code) { m_mat.Refresh(); }

bool CZR_VyrnPreviewOptionsDialog4::OnCommand(Code command) {
  if (command != Answer::kOk && command != Answer::kCancel) return FieldsDialog::OnCommand(command);
  m_mat.EndPreview();
  return true;
}
