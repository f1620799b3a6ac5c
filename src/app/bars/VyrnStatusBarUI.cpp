#include "app/bars/VyrnStatusBarUI.h"

#include <algorithm>
#include <cmath>

#include "document/VyrnDocument.h"
#include "workspace/CommandCodes.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kFit{1303};
}

namespace {
constexpr int kPercents[] = {500, 400, 300, 200, 150, 100, 75, 50, 25};  // below the item that fits the mat
constexpr double kSmallest = 10, kLargest = 10000;
}  // namespace

void CZR_VyrnStatusBarUI::InitControls() {
  AttachControls({{"sSt1"_code, &m_text},
                  {"sSt2"_code, &m_message},
                  {"sSt3"_code, &m_pointer},
                  {"sZmm"_code, &m_zoomLabel},
                  {"mZmm"_code, &m_zoom}});
  SetMessage("");
  std::vector<CZR_String> items{CZR_String(Text::kFit)};
  for (const int percent : kPercents) items.emplace_back(ZR_FormatText("%d%%", percent));
  m_zoom.SetItems(items);
}

// Without a message, the numbers of the selection have the whole line.
void CZR_VyrnStatusBarUI::SetMessage(std::string_view text) {
  m_message.SetText(text);
  m_message.Show(!text.empty());
}

// A zoom that is being typed is not overwritten, unless the zoom changes.
void CZR_VyrnStatusBarUI::Refresh() {
  const CZR_VyrnDocument* const document = m_workspace.GetDocument();
  m_zoomLabel.Show(document);
  m_zoom.Show(document);
  const double zoom = document ? document->GetZoom() : 1;
  if (std::exchange(m_shownZoom, zoom) != zoom) ShowZoom();
}

void CZR_VyrnStatusBarUI::ShowZoom() {
  m_zoom.SetCurSel(-1);
  m_zoom.SetText(ZR_FormatText("%d%%", int(m_shownZoom * 100 + 1e-6)));
}

void CZR_VyrnStatusBarUI::ZoomTo(double percent) {
  CZR_VyrnDocument* const document = m_workspace.GetDocument();
  if (document && document->SetZoom(std::clamp(percent, kSmallest, kLargest) / 100)) m_workspace.Changed(Change::Mat);
}

bool CZR_VyrnStatusBarUI::OnCommand(Code command) {
  if (command != m_zoom.GetCode()) return false;
  const int item = m_zoom.GetCurSel();
  if (item == 0) m_workspace.OnCommand(CommandCode::kFitMat);
  if (item > 0) ZoomTo(kPercents[item - 1]);
  Refresh();
  ShowZoom();
  return true;
}

void CZR_VyrnStatusBarUI::OnEditEnd(CZR_Control&) {
  if (const std::optional<long> percent = m_zoom.GetInt(); percent > 0) ZoomTo(double(*percent));
  Refresh();
  ShowZoom();
}
