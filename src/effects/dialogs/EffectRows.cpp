/*
 * Builds the commands that open the dialogs for warps, shadows and extrusion.
 * ZR_ShapeEffectCommands lists three fixed commands and adds one for each row of kWarps, with the
 * row's index as its argument. Running a command makes fresh settings and wraps them in two
 * functions, one that adds the dialog's fields and one that makes the result. Both functions share
 * the same settings object, so what a field stores is what the maker reads next.
 */
#include "effects/dialogs/EffectRows.h"

#include "core/settings/RoundLengths.h"
#include "effects/Arch.h"
#include "effects/Extrude.h"
#include "effects/dialogs/EffectDialogs.h"
#include "effects/dialogs/LinkedFields.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kTop{1280}, kRight{1281}, kBottom{1282}, kLeft{1283};
constexpr TextId kOutside{1284}, kInside{1285};
constexpr TextId k3dRotate{18101}, kArch{18102}, kBarrel{18103}, kBridgeWarp{18104}, kBulge{18105}, kPerspective{18106},
    kRandomEdge{18107}, kSphericalMap{18108}, kTitleCrawl{18109}, kTunaCan{18110}, kWave{18111}, kWrapper{18112};
constexpr TextId kDropShadow{18113}, kCastShadow{18114};
}  // namespace Text

namespace {

using Workspace = CZR_VyrnWorkspaceUI;
using Box = const CZR_DoubleRect&;

// These four ranges are each shared by at least two effects, so a change to kAngle, for example,
// reaches both the tuna can and the title crawl.
constexpr FieldRange kSize{.min = 0.01, .least = FieldRange::kAboveZero};
constexpr FieldRange kAngle{.min = -360, .max = 360, .decimals = 1};
constexpr FieldRange kStrength{.decimals = 0, .least = -100, .most = 100, .reverts = true};
constexpr FieldRange kTenths{.step = 0.1};

// Adds a length whose first value the program proposes, rounded in the unit that is shown.
void Propose(FieldsDialog& dialog, Code code, double& inches, const FieldRange& range) {
  // Rounds the setting itself and not just its display, so the effect uses the number that is
  // shown even if the user never touches the field.
  inches = ZR_RoundIn(dialog.GetUnit(), inches);
  dialog.AddLength(code, inches, range);
}

void Arch(FieldsDialog& dialog, CZR_VyrnFxArchSettings& arch, Box) {
  constexpr FieldRange kAxis{.min = 0.01, .step = 0.25, .least = FieldRange::kAboveZero};
  Propose(dialog, "eXdi"_code, arch.width, kAxis);
  Propose(dialog, "eYdi"_code, arch.height, kAxis);
  dialog.AddList("mPos"_code, arch.position, {Text::kTop, Text::kRight, Text::kBottom, Text::kLeft});
  dialog.AddLength("eOff"_code, arch.offset, {.step = 0.25});
  dialog.AddList("mAli"_code, arch.alignment, {Text::kOutside, Text::kInside});
}

void Wave(FieldsDialog& dialog, CZR_VyrnFxWaveSettings& wave, Box) {
  // The settings count cycles per inch, while the field shows the length of one cycle: a typed 0.5
  // is stored as 2 cycles, and 2 cycles read back as 0.5. The setter divides by the length, which
  // is why the field's range starts above zero.
  const FieldValue length([&wave] { return 1 / wave.cycles; },
                          [&wave](double inches) {
                            wave.cycles = 1 / inches;
                            return true;
                          });
  // It is the length that must be round, not the count, so the proposal goes through the
  // reciprocal and back.
  wave.cycles = 1 / ZR_RoundIn(dialog.GetUnit(), length.get());
  dialog.AddLength("eCyc"_code, length, {.min = 0.01, .least = FieldRange::kAboveZero});
  Propose(dialog, "eAmp"_code, wave.amplitude, kTenths);
}

// The one function here that uses the box. The other warps take it unnamed, because WarpOf expects
// a single signature.
void TunaCan(FieldsDialog& dialog, CZR_VyrnFxTunaCanSettings& can, Box box) {
  // Replaces the default with a tenth more than the selection's width, turned from units into
  // inches: 2 inches wide gives 2.2. This has to come before Propose, which rounds whatever is
  // there.
  can.diameter = 1.1 * box.Width() / kUnitsPerInch;
  dialog.AddNumber("eAng"_code, can.angle, kAngle);
  Propose(dialog, "eDia"_code, can.diameter, kSize);
}

void Sphere(FieldsDialog& dialog, CZR_VyrnFxSphericalMapSettings& sphere, Box) {
  dialog.AddNumber("eMax"_code, sphere.strength, kStrength);
}

void Barrel(FieldsDialog& dialog, CZR_VyrnFxBarrelDistortionSettings& barrel, Box) {
  dialog.AddNumber("eThr"_code, barrel.threshold, kStrength);
}

// Fills the same settings type as the 3D rotation, but without its sliders, its folding of angles
// or a field for turn.perspective, which therefore keeps its default.
void Perspective(FieldsDialog& dialog, CZR_VyrnFx3dRotateSettings& turn, Box) {
  constexpr FieldRange kFine{.min = -360, .max = 360};
  dialog.AddNumber("eOfx"_code, turn.angleX, kFine);
  dialog.AddNumber("eOfy"_code, turn.angleY, kFine);
  dialog.AddNumber("eOfz"_code, turn.angleZ, kFine);
}

void TitleCrawl(FieldsDialog& dialog, CZR_VyrnFxTitleCrawlSettings& crawl, Box) {
  dialog.AddNumber("eAng"_code, crawl.angle, kAngle);
  Propose(dialog, "eHei"_code, crawl.height, kSize);
}

void RandomEdge(FieldsDialog& dialog, CZR_VyrnFxRandomEdgeSettings& edge, Box) {
  // The amount is stored in units but typed in inches, so both directions convert.
  const FieldValue amount([&edge] { return edge.amount / kUnitsPerInch; },
                          [&edge](double inches) {
                            edge.amount = inches * kUnitsPerInch;
                            return true;
                          });
  // Proposes about a tenth of an inch in place of the default. Going through the field's setter
  // turns it into units.
  amount.set(ZR_RoundIn(dialog.GetUnit(), 0.1));
  dialog.AddLength("eMax"_code, amount, {.min = 0.01, .step = 0.1, .least = 0});
}

// Takes no box: BackdropOf expects this shorter signature, and the maker gets the foreground
// instead.
void DropShadow(FieldsDialog& dialog, CZR_VyrnFxDropShadowSettings& shadow) {
  Propose(dialog, "eOfx"_code, shadow.xOffset, kTenths);
  Propose(dialog, "eOfy"_code, shadow.yOffset, kTenths);
  Propose(dialog, "eIns"_code, shadow.inset, {.min = 0, .step = 0.1});
  dialog.AddColor("bCol"_code, shadow.color);
  dialog.AddCheck("cRmf"_code, shadow.removeForeground);
}

// The code eOfx is the light's position here, an offset in DropShadow and an angle in Perspective.
// A code has its meaning only within its own layout.
void CastShadow(FieldsDialog& dialog, CZR_VyrnFxCastShadowSettings& shadow) {
  Propose(dialog, "eOfx"_code, shadow.lightX, kTenths);
  Propose(dialog, "eOfy"_code, shadow.lightY, kTenths);
  Propose(dialog, "eOfz"_code, shadow.lightZ, kTenths);
  Propose(dialog, "eOvz"_code, shadow.viewZ, {.min = 0, .max = 1000, .step = 0.1});
  dialog.AddColor("bCol"_code, shadow.color);
  dialog.AddCheck("cRmf"_code, shadow.removeForeground);
}

void Extrude(FieldsDialog& dialog, CZR_VyrnFxExtrudeParams& params) {
  // Indexed by the value of Unit, so the entries must stay in the order of that enum, and a new
  // unit needs a step of its own.
  constexpr double kSteps[] = {0.2, 1, 0.5};  // by the unit
  const double step = kSteps[std::size_t(dialog.GetUnit())];
  // The limit is in inches whatever unit is shown: 100 for inches, otherwise 1000 of the shown
  // unit. With 25.4 to the inch that is 1000 / 25.4, about 39.37 inches.
  const double most = dialog.GetUnit() == Unit::Inch ? 100 : 1000 / ZR_GetUnitInfo(dialog.GetUnit()).perInch;
  Propose(dialog, "eAnx"_code, params.pointX, {-most, most, step});
  Propose(dialog, "eAny"_code, params.pointY, {-most, most, step});
  Propose(dialog, "eAnz"_code, params.depth, {.decimals = 2});
  Propose(dialog, "eDep"_code, params.length, {.min = 0, .max = most, .step = step, .least = 0});
  dialog.AddCheck("cPrs"_code, params.relativeToCenter);
  // The shadows bind this same code to removeForeground.
  dialog.AddCheck("cRmf"_code, params.mergeWithSource);
  dialog.AddColor("bCol"_code, params.color);
  dialog.AddCheck("cOut"_code, params.outlineOnly);
}

// The settings live in what this gives.
template <class Settings>
WarpDialog::Effect WarpOf(void (*addFields)(FieldsDialog&, Settings&, Box),
                          std::shared_ptr<Settings> settings = std::make_shared<Settings>()) {
  // Both functions copy the shared pointer, which keeps the settings alive as long as either
  // exists. The fields hold references into them. As the default argument is evaluated at each
  // call, every effect made without settings of its own starts from the defaults.
  return {[=](FieldsDialog& dialog, Box box) { addFields(dialog, *settings, box); },
          [=](Box box) { return ZR_MakeWarp(*settings, box); }};
}

template <class Settings>
BackdropDialog::Effect BackdropOf(void (*addFields)(FieldsDialog&, Settings&), OverlayList shown = OverlayList::Under) {
  // Made anew at each call and shared by both functions, as in WarpOf. The overlay list is passed
  // along with them.
  const auto settings = std::make_shared<Settings>();
  return {[=](FieldsDialog& dialog) { addFields(dialog, *settings); },
          [=](Foreground& foreground, Purpose purpose) { return ZR_MakeBackdrop(*settings, foreground, purpose); },
          shown};
}

// Creates the settings itself instead of leaving that to WarpOf, because a third function, the one
// that remembers them, needs the same object.
WarpDialog::Effect Wrapper() {
  const auto cup = std::make_shared<WrapperFields>();
  WarpDialog::Effect effect = WarpOf<WrapperFields>(ZR_AddFields, cup);
  effect.remember = [cup] { cup->Remember(); };
  return effect;
}

// One warp command. The maker is a plain function pointer, so that the table can be constexpr;
// lambdas without captures convert to it.
struct WarpRow {
  Code code;
  TextId name;
  const char* layout;
  WarpDialog::Effect (*make)();
};

// A new row here is enough to get a command. ZR_AddFields is overloaded, so rows that use it must
// name the settings type; for the others it is deduced from the function.
constexpr WarpRow kWarps[] = {
    {"mO3r"_code, Text::k3dRotate, "CZRNS_VyrnFx3dRotateWindowController",
     [] { return WarpOf<CZR_VyrnFx3dRotateSettings>(ZR_AddFields); }},
    {"mOAr"_code, Text::kArch, "IDD_TOOLS_FX_ARCH", [] { return WarpOf(Arch); }},
    {"mOBr"_code, Text::kBarrel, "CZRNS_VyrnFxBarrelDistortionWindowController", [] { return WarpOf(Barrel); }},
    {"mObW"_code, Text::kBridgeWarp, "CZRNS_VyrnFxBridgeWarpWindowController",
     [] { return WarpOf<CZR_VyrnFxBridgeWarpSettings>(ZR_AddFields); }},
    {"mOBl"_code, Text::kBulge, "CZRNS_VyrnFxBulgeWindowController",
     [] { return WarpOf<CZR_VyrnFxBulgeSettings>(ZR_AddFields); }},
    {"mOPr"_code, Text::kPerspective, "IDD_TOOLS_FX_PERSPECTIVE", [] { return WarpOf(Perspective); }},
    {"mORe"_code, Text::kRandomEdge, "IDD_TOOLS_FX_RANDOMEDGE", [] { return WarpOf(RandomEdge); }},
    {"mOSm"_code, Text::kSphericalMap, "IDD_TOOLS_FX_SPHERICALMAP", [] { return WarpOf(Sphere); }},
    {"mOTc"_code, Text::kTitleCrawl, "CZRNS_VyrnFxTitleCrawlWindowController", [] { return WarpOf(TitleCrawl); }},
    {"mOTu"_code, Text::kTunaCan, "CZRNS_VyrnFxTunaCanWindowController", [] { return WarpOf(TunaCan); }},
    {"mOWv"_code, Text::kWave, "CZRNS_VyrnFxWaveWindowController", [] { return WarpOf(Wave); }},
    {"mOWr"_code, Text::kWrapper, "CZRNS_VyrnFxWrapperWindowController", Wrapper},
};

// The row is the index that ZR_ShapeEffectCommands put into the command, and it must lie within
// kWarps. The maker runs at each call, so no dialog inherits another's settings object.
void RunWarp(Workspace& workspace, long row) {
  const WarpRow& warp = kWarps[row];
  WarpDialog(workspace, warp.make(), CZR_String(warp.name)).DoModal(warp.layout);
}

void RunDropShadow(Workspace& workspace, long) {
  BackdropDialog(workspace, BackdropOf(DropShadow), CZR_String(Text::kDropShadow))
      .DoModal("CZRNS_VyrnFxDropShadowWindowController");
}

// Passes Top for the overlay list, where the drop shadow keeps the default, Under.
void RunCastShadow(Workspace& workspace, long) {
  BackdropDialog(workspace, BackdropOf(CastShadow, OverlayList::Top), CZR_String(Text::kCastShadow))
      .DoModal("CZRNS_VyrnFxCastShadowWindowController");
}

void RunExtrude(Workspace& workspace, long) {
  CZR_VyrnFxExtrudeDialog(workspace, BackdropOf(Extrude)).DoModal("CZRNS_VyrnFxExtrudeWindowController");
}

}  // namespace

// Builds the list at the first call and keeps it for the rest of the program.
Commands ZR_ShapeEffectCommands() {
  static const std::vector<Command> rows = [] {
    std::vector<Command> all = {{"mOds"_code, RunDropShadow, NeedsSelection},
                                {"mOcs"_code, RunCastShadow, NeedsSelection},
                                {"mO3d"_code, RunExtrude, NeedsSelection}};
    // The loop variable must be a reference into kWarps, since its address gives the index: the
    // row of mOBr is the third, so RunWarp gets 2.
    for (const WarpRow& warp : kWarps) all.push_back({warp.code, RunWarp, NeedsSelection, nullptr, &warp - kWarps});
    return all;
  }();
  return rows;
}
