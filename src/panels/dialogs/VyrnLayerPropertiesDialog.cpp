/*
 * Shows the name, colour, visibility and lock that the given objects have in common, and writes
 * changes back as one edit. UpdateControlsFromData marks differing values as mixed.
 * UpdateDataFromControls reads the common values again and compares them with the controls, so
 * that untouched ones are left alone.
 */
#include "panels/dialogs/VyrnLayerPropertiesDialog.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "panels/CommonValues.h"
#include "text/LayerName.h"

namespace Text {
constexpr TextId kLayerProperties{4063};
}

namespace {

using LayerValues = CommonValues<Attributes::LayerColor, Attributes::Visible, Attributes::Locked>;

// An empty result means "leave it as it is", which the set lambda below skips.
std::optional<bool> ReadBox(const CZR_ControlCheckBox& box) {
  return box.GetState() == CZR_ControlCheckBox::Mixed ? std::nullopt : std::optional(box.GetCheck());
}

}  // namespace

void CZR_VyrnLayerPropertiesDialog::Run(CZR_VyrnDocument& document, std::vector<CZR_VyrnObject*> objects) {
  CZR_VyrnLayerPropertiesDialog(document, std::move(objects)).DoModal("CZRNS_VyrnLayerPropertiesWindowController");
}

void CZR_VyrnLayerPropertiesDialog::InitControls() {
  AttachControls({{"eLpn"_code, &m_name}, {"bLpc"_code, &m_color}, {"cLps"_code, &m_show}, {"cLpl"_code, &m_lock}});
}

void CZR_VyrnLayerPropertiesDialog::UpdateControlsFromData() {
  const LayerValues values(m_objects);
  m_name.SetText(m_objects.size() == 1 ? ZR_GetLayerName(*m_objects.front()) : "<Mixed>");
  // A name can be edited for a single object only, so several never receive the same one.
  m_name.Enable(m_objects.size() == 1);
  if (m_objects.size() == 1) m_name.SelectAllText();
  m_color.SetColor(values.Get(Attributes::LayerColor).value, IsMixed(values.Get(Attributes::LayerColor)));
  ZR_ShowCommon(m_show, values.Get(Attributes::Visible));
  ZR_ShowCommon(m_lock, values.Get(Attributes::Locked));
}

// Only changed values are set: setting one also sets it on the layer's members, which may differ.
bool CZR_VyrnLayerPropertiesDialog::UpdateDataFromControls() {
  const LayerValues before(m_objects);
  const auto set = [&]<class T>(const Attribute<T>& attribute, const std::optional<T>& value) {
    // If one of two objects is locked, the box starts as mixed. Left so, it gives no value and
    // nothing is set; ticked, it gives true, which differs from the mixed state and is set on
    // both.
    if (!value || value == UnlessMixed(before.Get(attribute))) return;
    for (CZR_VyrnObject* const object : m_objects) object->Set(attribute, *value);
  };
  EditScope edit(m_document, CZR_String(Text::kLayerProperties));
  if (m_objects.size() == 1 && m_name.GetText() != ZR_GetLayerName(*m_objects.front()))
    m_objects.front()->SetName(m_name.GetText());
  set(Attributes::LayerColor, m_color.IsMixed() ? std::nullopt : std::optional(m_color.GetColor()));
  set(Attributes::Visible, ReadBox(m_show));
  set(Attributes::Locked, ReadBox(m_lock));
  if (m_lock.GetCheck())
    m_document.GetCurrentPage()->GetSelection().Clear();  // otherwise Delete would take locked objects
  edit.Commit();
  return true;
}
