#include "tools/footer/Sections.h"

#include "core/settings/groups/ToolSettings.h"
#include "tools/Trail.h"
#include "tools/footer/SectionText.h"
#include "tools/footer/VyrnFooterSectionUI4_ToolArrow.h"
#include "tools/footer/VyrnFooterSectionUI_ToolRuler.h"
#include "tools/footer/VyrnFooterSectionUI_ToolZoom.h"
#include "workspace/ToolIds.h"

namespace Text {
constexpr TextId kRound{1299}, kSquare{1300};
constexpr TextId kFillAndStroke{19003}, kFill{19004}, kStroke{19005};
}  // namespace Text

namespace {

using Row = SectionRow;
using Settings = ToolSettings;

constexpr Row Button(Code code, const char* icon, Code command) {
  return {.code = code, .kind = Row::Button, .icon = icon, .command = command};
}

constexpr FieldRange kWidth{.min = 0.1, .max = 99999, .step = 0.25, .least = 0.001, .most = kWidestTip};
constexpr FieldRange kCorners{.min = 1, .max = 50, .decimals = 0, .least = 1, .most = 1000};
constexpr TextId kTipShapes[] = {Text::kRound, Text::kSquare};
constexpr TextId kSamples[] = {Text::kFillAndStroke, Text::kFill, Text::kStroke};

constexpr Row kNodes[] = {
    Button("bFEc"_code, "nodeconvert_corner.svg", "mN2C"_code),
    Button("bFEu"_code, "nodeconvert_cusp.svg", "mN2P"_code),
    Button("bFEs"_code, "nodeconvert_smooth.svg", "mN2S"_code),
    Button("bFEy"_code, "nodeconvert_symmetric.svg", "mN2E"_code),
};
constexpr Row kPen[] = {
    Button("bFDc"_code, "nodeconvert_corner.svg", "mN2C"_code),
    Button("bFDu"_code, "nodeconvert_cusp.svg", "mN2P"_code),
    Button("bFDs"_code, "nodeconvert_smooth.svg", "mN2S"_code),
    Button("bFDy"_code, "nodeconvert_symmetric.svg", "mN2E"_code),
};
constexpr Row kFreehand[] = {
    {"eSmt"_code, Row::Number, &Settings::freehand_smooth, {.min = 0, .decimals = 0, .least = 0, .most = 1e6}},
};
constexpr Row kBrush[] = {{"eRad"_code, Row::Length, &Settings::brush_thick, kWidth}};
constexpr Row kEraser[] = {
    {"eRad"_code, Row::Length, &Settings::erase_thick, kWidth},
    {"mShp"_code, Row::Choice, &Settings::erase_shape, {}, kTipShapes},
    {"cCls"_code, Row::Check, &Settings::erase_keep_closed},
    {"cInv"_code, Row::Check, &Settings::erase_inverse},
};
constexpr Row kDropper[] = {{"mSmp"_code, Row::Choice, &Settings::dropper_sample, {}, kSamples}};
constexpr Row kRoundRect[] = {
    {"eRad"_code, Row::Length, &Settings::shape_rrect_radius, {.min = 0.01, .step = 0.1, .least = 0}},
};
constexpr Row kStar[] = {
    {"eCrn"_code, Row::Number, &Settings::shape_star_pts, kCorners},
    {"slIr"_code, Row::Slider, &Settings::shape_star_radius, {.min = 0}},
    {"eIrd"_code, Row::Percent, &Settings::shape_star_radius, {.min = 1, .decimals = 2, .least = 0, .most = 1000}},
};
constexpr Row kPolygon[] = {{"eCrn"_code, Row::Number, &Settings::shape_poly_corners, kCorners}};
constexpr Row kSpiral[] = {
    {"eTrn"_code,
     Row::Number,
     &Settings::spiral_turns,
     {.min = 1, .max = 50, .decimals = 2, .least = 0.01, .most = 100}},
    {"eDiv"_code,
     Row::Number,
     &Settings::spiral_divergence,
     {.min = 0.1, .step = 0.1, .decimals = 2, .least = 0.01, .most = 100}},
    {"eIrd"_code, Row::Length, &Settings::spiral_inner_radius, {.min = 0, .step = 0.1, .least = 0, .most = 100}},
    {"cClk"_code, Row::Check, &Settings::spiral_clockwise},
};
constexpr Row kStencil[] = {{"eRad"_code, Row::Length, &Settings::stencil_width, kWidth}};
constexpr Row kCrop[] = {{"cSel"_code, Row::Check, &Settings::crop_selection}};

template <class Section>
std::unique_ptr<CZR_VyrnFooterSectionUI> Make(CZR_VyrnWorkspaceUI& workspace) {
  return std::make_unique<Section>(workspace);
}

template <const auto& kRows>
std::unique_ptr<CZR_VyrnFooterSectionUI> Of(CZR_VyrnWorkspaceUI& workspace) {
  return std::make_unique<SettingsSectionUI>(workspace, kRows);
}

constexpr FooterSectionInfo kSections[] = {
    {Footer::Arrow, "CZRNS_VyrnFooterSectionArrowViewController", Make<CZR_VyrnFooterSectionUI4_ToolArrow>},
    {Footer::Nodes, "CZRNS_VyrnFooterSectionArrowNodeViewController", Of<kNodes>},
    {Footer::Zoom, "CZRNS_VyrnFooterSectionZoomViewController", Make<CZR_VyrnFooterSectionUI_ToolZoom>},
    {Footer::Pen, "CZRNS_VyrnFooterSectionDrawViewController", Of<kPen>},
    {Footer::Freehand, "CZRNS_VyrnFooterSectionFreehandViewController", Of<kFreehand>},
    {Footer::Brush, "CZRNS_VyrnFooterSectionBrushViewController", Of<kBrush>},
    {Footer::Eraser, "CZRNS_VyrnFooterSectionEraseViewController", Of<kEraser>},
    {Footer::Dropper, "CZRNS_VyrnFooterSectionEyeDropperViewController", Of<kDropper>},
    {Footer::Ruler, "CZRNS_VyrnFooterSectionRulerViewController", Make<CZR_VyrnFooterSectionUI_ToolRuler>},
    {Footer::RoundRect, "CZRNS_VyrnFooterSectionShapeRoundRectViewController", Of<kRoundRect>},
    {Footer::Star, "CZRNS_VyrnFooterSectionShapeStarViewController", Of<kStar>},
    {Footer::Polygon, "CZRNS_VyrnFooterSectionShapePolygonViewController", Of<kPolygon>},
    {Footer::Spiral, "CZRNS_VyrnFooterSectionShapeSpiralViewController", Of<kSpiral>},
    {Footer::Stencil, "CZRNS_VyrnFooterSectionStencilViewController", Of<kStencil>},
    {Footer::Crop, "CZRNS_VyrnFooterSectionCropViewController", Of<kCrop>},
    {Footer::ArchText, "CZRNS_VyrnFooterSectionTextArchViewController", Make<CZR_VyrnFooterSectionUI_ToolTextArch>},
    {Footer::PathText, "CZRNS_VyrnFooterSectionTextPathViewController", Make<CZR_VyrnFooterSectionUI_ToolTextPath>},
};

}  // namespace

const FooterSectionInfo* ZR_FindFooterSection(int number) {
  const auto* const found = std::ranges::find(kSections, number, &FooterSectionInfo::number);
  return found == std::end(kSections) ? nullptr : found;
}
