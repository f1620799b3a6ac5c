#include "effects/dialogs/EffectRows.h"

#include "effects/Arch.h"
#include "effects/Extrude.h"
#include "effects/dialogs/EffectDialogs.h"
#include "effects/dialogs/LinkedFields.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kTop{1280}, kRight{1281}, kBottom{1282}, kLeft{1283};
constexpr TextId kOutside{1284}, kInside{1285};
}  // namespace Text

namespace {

using Workspace = CZR_VyrnWorkspaceUI;
using Box = const CZR_DoubleRect&;

constexpr FieldRange kSize{.min = 0.01, .least = FieldRange::kAboveZero};
constexpr FieldRange kAngle{.min = -360, .max = 360, .decimals = 1};
constexpr FieldRange kStrength{.decimals = 0, .least = -100, .most = 100, .reverts = true};
constexpr FieldRange kTenths{.step = 0.1};

void Arch(FieldsDialog& dialog, CZR_VyrnFxArchSettings& arch, Box) {
  constexpr FieldRange kAxis{.min = 0.01, .step = 0.25, .least = FieldRange::kAboveZero};
  dialog.AddLength("eXdi"_code, arch.width, kAxis);
  dialog.AddLength("eYdi"_code, arch.height, kAxis);
  dialog.AddList("mPos"_code, arch.position, {Text::kTop, Text::kRight, Text::kBottom, Text::kLeft});
  dialog.AddLength("eOff"_code, arch.offset, {.step = 0.25});
  dialog.AddList("mAli"_code, arch.alignment, {Text::kOutside, Text::kInside});
}

void Wave(FieldsDialog& dialog, CZR_VyrnFxWaveSettings& wave, Box) {
  dialog.AddNumber("eCyc"_code, wave.cycles, {.min = 0.01, .step = 0.1, .decimals = 1, .least = 0});
  dialog.AddNumber("eAmp"_code, wave.amplitude, {.step = 0.1, .decimals = 1});
}

void TunaCan(FieldsDialog& dialog, CZR_VyrnFxTunaCanSettings& can, Box box) {
  can.diameter = 1.1 * box.Width() / kUnitsPerInch;
  dialog.AddNumber("eAng"_code, can.angle, kAngle);
  dialog.AddLength("eDia"_code, can.diameter, kSize);
}

void Sphere(FieldsDialog& dialog, CZR_VyrnFxSphericalMapSettings& sphere, Box) {
  dialog.AddNumber("eMax"_code, sphere.strength, kStrength);
}

void Barrel(FieldsDialog& dialog, CZR_VyrnFxBarrelDistortionSettings& barrel, Box) {
  dialog.AddNumber("eThr"_code, barrel.threshold, kStrength);
}

void Perspective(FieldsDialog& dialog, CZR_VyrnFx3dRotateSettings& turn, Box) {
  constexpr FieldRange kFine{.min = -360, .max = 360};
  dialog.AddNumber("eOfx"_code, turn.angleX, kFine);
  dialog.AddNumber("eOfy"_code, turn.angleY, kFine);
  dialog.AddNumber("eOfz"_code, turn.angleZ, kFine);
}

void TitleCrawl(FieldsDialog& dialog, CZR_VyrnFxTitleCrawlSettings& crawl, Box) {
  dialog.AddNumber("eAng"_code, crawl.angle, kAngle);
  dialog.AddLength("eHei"_code, crawl.height, kSize);
}

void RandomEdge(FieldsDialog& dialog, CZR_VyrnFxRandomEdgeSettings& edge, Box) {
  dialog.AddNumber("eMax"_code, edge.amount, {.min = 0.01, .step = 0.1, .decimals = 1, .least = 0});
}

void DropShadow(FieldsDialog& dialog, CZR_VyrnFxDropShadowSettings& shadow) {
  dialog.AddLength("eOfx"_code, shadow.xOffset, kTenths);
  dialog.AddLength("eOfy"_code, shadow.yOffset, kTenths);
  dialog.AddLength("eIns"_code, shadow.inset, {.min = 0, .step = 0.1});
  dialog.AddColor("bCol"_code, shadow.color);
  dialog.AddCheck("cRmf"_code, shadow.removeForeground);
}

void CastShadow(FieldsDialog& dialog, CZR_VyrnFxCastShadowSettings& shadow) {
  dialog.AddNumber("eOfx"_code, shadow.lightX, kTenths);
  dialog.AddNumber("eOfy"_code, shadow.lightY, kTenths);
  dialog.AddNumber("eOfz"_code, shadow.lightZ, kTenths);
  dialog.AddNumber("eOvz"_code, shadow.viewZ, {.min = 0, .max = 1000, .step = 0.1});
  dialog.AddColor("bCol"_code, shadow.color);
  dialog.AddCheck("cRmf"_code, shadow.removeForeground);
}

void Extrude(FieldsDialog& dialog, CZR_VyrnFxExtrudeParams& params) {
  constexpr double kSteps[] = {0.2, 1, 0.5};  // by the unit
  const double step = kSteps[std::size_t(dialog.GetUnit())];
  const double most = dialog.GetUnit() == Unit::Inch ? 100 : 1000 / ZR_GetUnitInfo(dialog.GetUnit()).perInch;
  dialog.AddLength("eAnx"_code, params.pointX, {-most, most, step});
  dialog.AddLength("eAny"_code, params.pointY, {-most, most, step});
  dialog.AddNumber("eAnz"_code, params.depth, {.decimals = 2});
  dialog.AddLength("eDep"_code, params.length, {.min = 0, .max = most, .step = step, .least = 0});
  dialog.AddCheck("cPrs"_code, params.relativeToCenter);
  dialog.AddCheck("cRmf"_code, params.mergeWithSource);
  dialog.AddColor("bCol"_code, params.color);
  dialog.AddCheck("cOut"_code, params.outlineOnly);
}

// The settings live in what this gives.
template <class Settings>
WarpDialog::Effect WarpOf(void (*addFields)(FieldsDialog&, Settings&, Box),
                          std::shared_ptr<Settings> settings = std::make_shared<Settings>()) {
  return {[=](FieldsDialog& dialog, Box box) { addFields(dialog, *settings, box); },
          [=](Box box) { return ZR_MakeWarp(*settings, box); }};
}

template <class Settings>
BackdropDialog::Effect BackdropOf(void (*addFields)(FieldsDialog&, Settings&), OverlayList shown = OverlayList::Under) {
  const auto settings = std::make_shared<Settings>();
  return {[=](FieldsDialog& dialog) { addFields(dialog, *settings); },
          [=](Foreground& foreground, Purpose purpose) { return ZR_MakeBackdrop(*settings, foreground, purpose); },
          shown};
}

WarpDialog::Effect Wrapper() {
  const auto cup = std::make_shared<WrapperFields>();
  WarpDialog::Effect effect = WarpOf<WrapperFields>(ZR_AddFields, cup);
  effect.remember = [cup] { cup->Remember(); };
  return effect;
}

struct WarpRow {
  Code code;
  const char* layout;
  WarpDialog::Effect (*make)();
};

constexpr WarpRow kWarps[] = {
    {"mO3r"_code, "CZRNS_VyrnFx3dRotateWindowController",
     [] { return WarpOf<CZR_VyrnFx3dRotateSettings>(ZR_AddFields); }},
    {"mOAr"_code, "IDD_TOOLS_FX_ARCH", [] { return WarpOf(Arch); }},
    {"mOBr"_code, "CZRNS_VyrnFxBarrelDistortionWindowController", [] { return WarpOf(Barrel); }},
    {"mObW"_code, "CZRNS_VyrnFxBridgeWarpWindowController",
     [] { return WarpOf<CZR_VyrnFxBridgeWarpSettings>(ZR_AddFields); }},
    {"mOBl"_code, "CZRNS_VyrnFxBulgeWindowController", [] { return WarpOf<CZR_VyrnFxBulgeSettings>(ZR_AddFields); }},
    {"mOPr"_code, "IDD_TOOLS_FX_PERSPECTIVE", [] { return WarpOf(Perspective); }},
    {"mORe"_code, "IDD_TOOLS_FX_RANDOMEDGE", [] { return WarpOf(RandomEdge); }},
    {"mOSm"_code, "IDD_TOOLS_FX_SPHERICALMAP", [] { return WarpOf(Sphere); }},
    {"mOTc"_code, "CZRNS_VyrnFxTitleCrawlWindowController", [] { return WarpOf(TitleCrawl); }},
    {"mOTu"_code, "CZRNS_VyrnFxTunaCanWindowController", [] { return WarpOf(TunaCan); }},
    {"mOWv"_code, "CZRNS_VyrnFxWaveWindowController", [] { return WarpOf(Wave); }},
    {"mOWr"_code, "CZRNS_VyrnFxWrapperWindowController", Wrapper},
};

void RunWarp(Workspace& workspace, long row) { WarpDialog(workspace, kWarps[row].make()).DoModal(kWarps[row].layout); }

void RunDropShadow(Workspace& workspace, long) {
  BackdropDialog(workspace, BackdropOf(DropShadow)).DoModal("CZRNS_VyrnFxDropShadowWindowController");
}

void RunCastShadow(Workspace& workspace, long) {
  BackdropDialog(workspace, BackdropOf(CastShadow, OverlayList::Top)).DoModal("CZRNS_VyrnFxCastShadowWindowController");
}

void RunExtrude(Workspace& workspace, long) {
  CZR_VyrnFxExtrudeDialog(workspace, BackdropOf(Extrude)).DoModal("CZRNS_VyrnFxExtrudeWindowController");
}

}  // namespace

Commands ZR_ShapeEffectCommands() {
  static const std::vector<Command> rows = [] {
    std::vector<Command> all = {{"mOds"_code, RunDropShadow, NeedsSelection},
                                {"mOcs"_code, RunCastShadow, NeedsSelection},
                                {"mO3d"_code, RunExtrude, NeedsSelection}};
    for (const WarpRow& warp : kWarps) all.push_back({warp.code, RunWarp, NeedsSelection, nullptr, &warp - kWarps});
    return all;
  }();
  return rows;
}
