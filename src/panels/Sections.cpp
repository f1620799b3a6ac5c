#include "panels/Sections.h"

#include "panels/layers/VyrnPropertiesSectionUI4Layers.h"
#include "panels/sections/VyrnPropertiesSectionUI4Appearance.h"
#include "panels/sections/VyrnPropertiesSectionUI4Document.h"
#include "panels/sections/VyrnPropertiesSectionUI4Hints.h"
#include "panels/sections/VyrnPropertiesSectionUI4PosSize.h"
#include "panels/sections/VyrnPropertiesSectionUI4Style.h"
#include "panels/sections/VyrnPropertiesSectionUI4Text.h"

namespace Text {
constexpr TextId kDocument{1236}, kPosition{1234}, kAppearance{1254}, kStyle{1257}, kText{1238}, kLayers{1255},
    kHints{1256};
}

namespace {

template <class Section>
std::unique_ptr<CZR_VyrnPropertiesSectionUI4> Make(CZR_VyrnWorkspaceUI& workspace) {
  return std::make_unique<Section>(workspace);
}

constexpr Change kObjects = Change::Selection | Change::Objects | Change::Pages;

// There is one row for each Panel, in the order of the enum.
constexpr SectionInfo kSections[Panel::PanelCount] = {
    {Text::kDocument, "prop_doc.svg", "CZRNS_VyrnPropDocumentViewController", 350,
     Change::Pages | Change::Mat | Change::Settings, Make<CZR_VyrnPropertiesSectionUI4Document>},
    {Text::kPosition, "prop_move.svg", "CZRNS_VyrnPropPosSizeViewController", 270,
     kObjects | Change::Mat | Change::Settings, Make<CZR_VyrnPropertiesSectionUI4PosSize>},
    {Text::kAppearance, "prop_appearance.svg", "CZRNS_VyrnPropAppearanceViewController", 290,
     kObjects | Change::Settings, Make<CZR_VyrnPropertiesSectionUI4Appearance>},
    {Text::kStyle, "prop_style.svg", "CZRNS_VyrnPropStyleViewController", 270,
     kObjects | Change::Mat | Change::Settings, Make<CZR_VyrnPropertiesSectionUI4Style>},
    {Text::kText, "prop_text.svg", "CZRNS_VyrnPropTextViewController", 320,
     kObjects | Change::Mat | Change::Fonts | Change::Settings, Make<CZR_VyrnPropertiesSectionUI4Text>},
    {Text::kLayers, "prop_layers.svg", "CZRNS_VyrnPropLayersViewController", 320, kObjects,
     Make<CZR_VyrnPropertiesSectionUI4Layers>},
    {Text::kHints,
     "prop_help.svg",
     "CZRNS_VyrnPropHintsViewController",
     320,
     {},
     Make<CZR_VyrnPropertiesSectionUI4Hints>},
};

}  // namespace

const SectionInfo& ZR_GetSection(Panel panel) { return kSections[panel]; }
