#include "effects/dialogs/EffectDialogs.h"

#include "core/MessageBox.h"
#include "core/threads/Job.h"
#include "document/VyrnPage.h"
#include "workspace/LargeWork.h"

namespace Text {
constexpr TextId kExtrude{4062};
constexpr TextId kApplying{18000};
constexpr TextId kNoOutline{18001};
constexpr TextId kFlat{18002};
constexpr TextId kNoImage{18003};
constexpr TextId kNoCone{18004};
constexpr TextId kNothingLeft{18005};
}  // namespace Text

namespace {

// Gives false when there is a fault, of which the user was told.
bool Check(Fx::Fault fault) {
  constexpr std::pair<Fx::Fault, TextId> kTexts[] = {{Fx::Fault::NoOutline, Text::kNoOutline},
                                                     {Fx::Fault::Flat, Text::kFlat},
                                                     {Fx::Fault::NoImage, Text::kNoImage},
                                                     {Fx::Fault::NoCone, Text::kNoCone},
                                                     {Fx::Fault::NothingLeft, Text::kNothingLeft}};
  for (const auto& [known, text] : kTexts)
    if (fault == known) ZR_MessageBoxById(text);
  return fault == Fx::Fault::None;
}

}  // namespace

WarpDialog::WarpDialog(CZR_VyrnWorkspaceUI& workspace, Effect effect, std::string_view editName)
    : CZR_VyrnFxDialog(workspace, editName), m_effect(std::move(effect)), m_fx(GetPage().GetSelection().GetObjects()) {}

void WarpDialog::InitControls() {
  AddPreviewControls();
  m_effect.addFields(*this, m_fx.GetSourceBounds());
}

void WarpDialog::UpdatePreview() {
  ObjectPtr shown;
  ZR_RunStoppable([&] {
    if (Compute() == Fx::Fault::None) shown = m_fx.CreateResultGroup();
  });
  ShowPreview(std::move(shown), OverlayList::Over);
}

void WarpDialog::OnValuesConfirmed() {
  if (m_effect.remember) m_effect.remember();
}

bool WarpDialog::Prepare() {
  const auto refit = [this](CZR_VyrnProgress& progress) { return m_fx.RefitResults(&progress); };
  Fx::Fault fault{};
  if (!ZR_RunStoppable([&] { fault = Compute(); })) return false;
  return Check(fault) && ZR_RunJob(CZR_String(Text::kApplying), refit) == JobEnd::Done;
}

bool WarpDialog::Apply() {
  GetPage().GetSelection().Clear();
  GetPage().GetSelection().Add(m_fx.Apply());
  return true;
}

BackdropDialog::BackdropDialog(CZR_VyrnWorkspaceUI& workspace, Effect effect, std::string_view editName)
    : CZR_VyrnFxDialog(workspace, editName),
      m_effect(std::move(effect)),
      m_foreground(GetPage().GetSelection().GetObjects()) {}

void BackdropDialog::InitControls() {
  AddPreviewControls();
  m_effect.addFields(*this);
}

void BackdropDialog::UpdatePreview() {
  Backdrop made;
  ZR_RunStoppable([&] { made = m_effect.make(m_foreground, Purpose::Preview); });
  ShowPreview(std::move(made.object), m_effect.shown);
}

bool BackdropDialog::Prepare() {
  Backdrop made;
  const bool isDone =
      ZR_RunStoppable([&] { made = m_effect.make(m_foreground, Purpose::Result); }, CZR_String(Text::kApplying));
  m_result = std::move(made.object);
  return isDone && Check(made.fault);
}

bool BackdropDialog::Apply() {
  CZR_VyrnObject& result = *m_result;
  ZR_PutBehindSelection(GetPage(), std::move(m_result));
  GetPage().GetSelection().Clear();
  GetPage().GetSelection().Add(result);
  return true;
}

CZR_VyrnFxExtrudeDialog::CZR_VyrnFxExtrudeDialog(CZR_VyrnWorkspaceUI& workspace, Effect effect)
    : BackdropDialog(workspace, std::move(effect), CZR_String(Text::kExtrude)) {}

void CZR_VyrnFxExtrudeDialog::InitControls() {
  AddPreviewControls("cPrv"_code, "bPrv"_code, m_previews);
  m_effect.addFields(*this);
}

bool CZR_VyrnFxExtrudeDialog::Prepare() { return GetPage().GetSelection().IsEmpty() || BackdropDialog::Prepare(); }

bool CZR_VyrnFxExtrudeDialog::Apply() {
  if (m_result) ZR_PutBehindSelection(GetPage(), std::move(m_result));
  return true;
}
