#include "core/MessageBox.h"
#include "core/settings/RoundLengths.h"
#include "core/settings/groups/OutlineSettings.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectHit.h"
#include "document/objects/VyrnObject.h"
#include "document/selection/Editable.h"
#include "effects/dialogs/VyrnFxDialog.h"
#include "geometry/BoxTree.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "pathops/Offset.h"
#include "pathops/dialogs/PathDialogCommands.h"
#include "workspace/Edits.h"
#include "workspace/LargeWork.h"

namespace Text {
constexpr TextId kMiter{1306}, kRound{1307}, kSquare{1308};
constexpr TextId kOffset{4098};
constexpr TextId kOnlyPictures{31300};
}  // namespace Text

namespace {

// Whether one object lies in another. The print in its own cut line does not count.
bool HaveNested(ObjectList objects) {
  std::erase_if(objects, [](const CZR_VyrnObject* object) {
    return !ZR_IsFinite(object->GetBounds()) || object->GetKind() == ObjectKind::Image ||
           object->GetCutDrawType().value == CutDrawType::PrintCutPrint;
  });
  std::vector<CZR_DoubleRect> boxes;
  std::ranges::transform(objects, std::back_inserter(boxes), &CZR_VyrnObject::GetBounds);
  const BoxTree tree(boxes);
  return std::ranges::any_of(objects, [&](const CZR_VyrnObject* outer) {
    return std::ranges::any_of(tree.FindOverlapping(outer->GetBounds()), [&](std::size_t i) {
      return objects[i] != outer && ZR_PathsInside(*outer, *objects[i]);
    });
  });
}

// Moves the outline of each selected object outwards or inwards.
class CZR_VyrnPathOffsetDialog : public CZR_VyrnFxDialog {
 public:
  explicit CZR_VyrnPathOffsetDialog(CZR_VyrnWorkspaceUI& workspace)
      : CZR_VyrnFxDialog(workspace, CZR_String(Text::kOffset)),
        m_offset(ZR_WithWholeTexts(GetPage().GetSelection().GetObjects())),
        m_hasNested(HaveNested(ZR_GetEditable(GetPage().GetSelection().GetObjects()))) {
    const OutlineSettings& settings = ZR_Settings<OutlineSettings>();
    m_distance = ZR_GetLength(&OutlineSettings::path_offset_inch, GetUnit());
    m_miterLimit = settings.path_offset_miter;
    m_isInside = settings.path_offset_inset;
    const auto* const corner = std::ranges::find(kListedJoins, settings.path_offset_type);
    m_corner = corner == std::end(kListedJoins) ? 0 : corner - kListedJoins;
  }

 private:
  void InitControls() override {
    // For inches, millimetres and centimetres. The steps have always been these, though 0.2 cm are not 5 mm.
    static constexpr struct { double most, step; } kArrows[] = {{10, 0.1}, {200, 5}, {20, 0.2}};
    const auto [most, step] = kArrows[int(GetUnit())];
    const double perInch = ZR_GetUnitInfo(GetUnit()).perInch;
    AddLength("eSiz"_code, m_distance,
              {.min = 0.001 / perInch, .max = most / perInch, .step = step, .least = 0, .most = 1000});
    constexpr double kRounding = 1e-9;  // the slider drops fractions, and 47.99999 units are 48
    const FieldValue units([this] { return m_distance * kUnitsPerInch + kRounding; },
                           [this](double value) {
                             m_distance = value / kUnitsPerInch;
                             return true;
                           });
    AddSlider("slSz"_code, units, 0, 3 * 96);  // up to 3 inches
    AddCheck("cIns"_code, m_isInside);
    AddList("mTyp"_code, m_corner, {Text::kMiter, Text::kRound, Text::kSquare});
    AddNumber("eMit"_code, m_miterLimit, {.min = 0, .max = 10, .decimals = 2, .least = 0});
    EnableWhen("eMit"_code, [this] { return m_corner == 0; });
    ShowWhen("sMrg"_code, [this] { return m_hasNested; });
    AttachControls({{"sMit"_code, &m_miterLabel}});
  }

  bool Prepare() override {
    const CZR_VyrnOffsetParams params{.join = kListedJoins[m_corner],
                                      .distance = m_distance * (m_isInside ? -kUnitsPerInch : kUnitsPerInch),
                                      .miterLimit = m_miterLimit,
                                      .skipLocked = true,
                                      .skipHidden = true};
    return ZR_RunStoppable([&] { m_offset.OffsetEach(params); });
  }

  void UpdatePreview() override {
    m_miterLabel.Enable(m_corner == 0);
    ShowPreview(Prepare() ? m_offset.ShowEach() : nullptr, OverlayList::Instead);
  }

  bool Apply() override {
    ZR_SelectWithThoseLeft(GetPage().GetSelection(), m_offset.ApplyEach());
    OutlineSettings& settings = ZR_Settings<OutlineSettings>();
    ZR_KeepLength(&OutlineSettings::path_offset_inch, m_distance, GetUnit());
    settings.path_offset_miter = m_miterLimit;
    settings.path_offset_inset = m_isInside;
    settings.path_offset_type = kListedJoins[m_corner];
    return true;
  }

  CZR_VyrnObjectUtilsOffset m_offset;
  const bool m_hasNested;  // outlines in those of other objects
  CZR_Control m_miterLabel;
  double m_distance, m_miterLimit;  // inches, from 0 up
  bool m_isInside;
  long m_corner;  // of kListedJoins
};

}  // namespace

void ZR_OpenOffsetDialog(CZR_VyrnWorkspaceUI& workspace, long) {
  const auto isPicture = [](const CZR_VyrnObject* object) { return object->GetKind() == ObjectKind::Image; };
  if (std::ranges::all_of(workspace.GetCurrentPage()->GetSelection().GetObjects(), isPicture))
    return ZR_MessageBoxById(Text::kOnlyPictures);
  CZR_VyrnPathOffsetDialog(workspace).DoModal("CZRNS_VyrnPathOffsetWindowController");
}
