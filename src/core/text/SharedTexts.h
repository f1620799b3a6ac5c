// Texts that several files show, by their numbers in res/. One that a single file needs is named there.
#pragma once

#include "core/text/String.h"

namespace Text {
inline constexpr TextId kConnecting{1000}, kSending{1003}, kNormal{1009}, kShadow{1010}, kImport{1013}, kCustom{1053},
    kHorizontal{1054}, kVertical{1055}, kCut{1060}, kDraw{1061};
inline constexpr TextId kCustomSize{1128}, kNone{1131}, kAllFonts{1143}, kFavorites{1144}, kFontsInUse{1145},
    kColor{1147}, kRoundedShadow{1175}, kStraightShadow{1176}, kTitle{1216}, kFontColumn{1217}, kSavingPlotFile{1244};
inline constexpr TextId kChooseImage{2172}, kImageUnreadable{3023}, kNameMissing{3024}, kNotOnDesktop{3050},
    kPresetNameMissing{3074}, kEnterName{3090}, kNoTitle{3100};
inline constexpr TextId kAddObject{4009}, kDelete{4010}, kStrokeColor{4027}, kFillColor{4028}, kEditPath{4046},
    kResize{4059}, kRotate{4060}, kCutObjects{4092}, kMaterialPreset{4104}, kMove{4901};
inline constexpr TextId kNotSet{10021}, kOk{10026}, kShape{14007}, kAskReplace{20531}, kMovingMat{21007},
    kAskingPrinters{22012}, kAddFavorite{29017}, kRemoveFavorite{29018}, kBeyondReach{31201}, kNoPictures{31301};
}  // namespace Text
