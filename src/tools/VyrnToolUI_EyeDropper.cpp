#include "tools/VyrnToolUI_EyeDropper.h"

#include "canvas/VyrnControlMatUI.h"
#include "core/settings/groups/ToolSettings.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/selection/SelectByLook.h"
#include "workspace/LargeWork.h"
#include "workspace/NewLooks.h"

namespace Text {
constexpr TextId kPickLook{4091};
}  // namespace Text

void CZR_VyrnToolUI_EyeDropper::Apply(CZR_VyrnPage& page) {
  constexpr double kReach = 2;  // points, for lines
  const CZR_VyrnObject* const source = ZR_FindLookAt(page, GetDrag().current, kReach / GetGeometry().GetZoom());
  if (!source) return;
  const DropperSample sample = ZR_Settings<ToolSettings>().dropper_sample;
  const std::vector<CZR_VyrnObject*> next = ZR_GetNewLooks(m_mat.GetWorkspace());
  ZR_RunEdit(page.GetDocument(), CZR_String(Text::kPickLook), [&] {
    if (sample != DropperSample::Stroke) ZR_PickLook(page, *source, Look::Fill, next);
    if (sample != DropperSample::Fill) ZR_PickLook(page, *source, Look::Stroke, next);
    return true;
  });
  page.GetDocument().Changed(Change::Selection);  // the side bar shows the look of new objects
}
