// Whoever sets a value in a window relies on it: what nobody sends must not be shown.
#include "cutting/dialogs/presets/ToolValues.h"
#include "formats/base/Formats.h"
#include "tests/cutting/devices/Workshop.h"

namespace {

using Settings = CZR_VyrnCutterSettings;
using Tool = CZR_VyrnCutterSettingsToolData;

void ChangeTools(Settings& settings, auto Tool::*value) {
  for (const ToolKind kind : {ToolKind::Cut, ToolKind::Draw}) {
    for (long slot = 0; slot < settings.GetToolCount(); ++slot) settings.GetTool(slot, kind).*value += 4;
  }
}

// Besides those of the table of tools' values. With the check box of speed and force ticked, if there is one.
constexpr struct {
  const char* name;
  PresetValues tool;
  DialogGroups settings;
  void (*change)(Settings&);
  ModelFlags job{};
  ModelFlags2 job2{};
} kValues[] = {
    {"blade offset", PresetValues::BladeOffset, DialogGroups::BladeWidth,
     [](Settings& its) { ChangeTools(its, &Tool::bladeOffset); }},
    {"overcut", PresetValues::Overcut, DialogGroups::Overcut, [](Settings& its) { ChangeTools(its, &Tool::overcut); }},
    {"resolution", {}, DialogGroups::Resolution, [](Settings& its) { its.stepsPerInch.x += 90; }},
    {"origin", {}, DialogGroups::OriginOffset, [](Settings& its) { its.originOffset.x += 90; }},
    {"curves", {}, DialogGroups::CurveResolution, [](Settings& its) { its.curveResolution = CurveResolution::High; }},
    {"score force", {}, DialogGroups::ScorePressure, [](Settings& its) { ++its.scorePressure; }},
    {"jog", {}, DialogGroups::Jog, [](Settings& its) { its.jogNormal += 9; }},
    {"second tool", {}, DialogGroups::SecondTool, [](Settings& its) { its.secondToolOffset.x += 90; }},
    {"surface", {}, DialogGroups::ToolSurface, [](Settings& its) { its.toolSurfaceHeight += 9; }},
    {"mat", {}, {}, [](Settings& its) { its.useMat = !its.useMat; }, {}, ModelFlags2::MatBox},
    {"cut mode",
     {},
     {},
     [](Settings& its) { its.cutMode = its.cutMode == CutMode::Origin ? CutMode::Wysiwyg : CutMode::Origin; },
     ModelFlags::CutModeList},
    {"after the cut", {}, {}, [](Settings& its) { its.afterCut = AfterCut::Advance; }, ModelFlags::AfterCutList},
    {"speed and force",
     {},
     {},
     [](Settings& its) { its.useSoftwareSpeed = !its.useSoftwareSpeed; },
     ModelFlags::SoftwareSpeedBox},
};

std::string Describe(const CZR_VyrnPage& page) {
  std::string text;
  for (const auto& piece : page.GetRoot().GetChildren()) {
    for (const auto& object : piece->GetChildren()) {
      const CZR_DoubleRect box = object->GetBounds();
      text += ZR_FormatText("%d: %.3f %.3f %.3f %.3f\n", int(object->GetCutDrawType().value), box.left, box.top,
                            box.right, box.bottom);
    }
  }
  return text;
}

// All that a cutter is told by a cut and by the arrows of a pad.
std::string Use(const CutterBrand& brand, std::size_t model, const std::function<void(Settings&)>& change) {
  Workshop shop(brand, model);
  shop.wire.medium = Medium::Spool;
  shop.settings.useMoveSpeed = true;
  if (HasAny(shop.settings.GetTraits().flags, ModelFlags::SoftwareSpeedBox)) shop.settings.useSoftwareSpeed = true;
  ChangeTools(shop.settings, &Tool::multiCut);
  change(shop.settings);
  shop.AddCircle({3, 4}, 1);
  shop.Add({Square(1, 1, 1)});
  shop.Add({{{5, 1}, {5, 2}}}, PathEnd::Open).SetCutDrawType(CutDrawType::Score);
  CZR_VyrnObject& drawn = shop.Add({{{6, 1}, {6, 2}}}, PathEnd::Open);
  drawn.SetCutDrawType(CutDrawType::Draw);
  drawn.SetTool(int(shop.settings.GetToolCount()) - 1);
  CutRequest request = shop.Request();
  std::string told;
  if (shop.cutter.GetSupport() == Support::FileOnly) {
    static std::string drawing;
    const Exporter real =
        std::exchange(ZR_Exporters()["fcm"], {[](const CZR_VyrnPage& page, const CZR_Path&, const ExportAnswers&) {
                        drawing = Describe(page);
                        return WriteResult();
                      }});
    request.file = CZR_Path().SetInTemporaryFolder("job.fcm");
    shop.Cut(request);
    ZR_Exporters()["fcm"] = real;
    return drawing;
  }
  for (request.job = 0; request.job < shop.jobs.GetJobs().size(); ++request.job) told += shop.Cut(request);
  request.job = 0;
  request.onlyShows = true;
  told += shop.Cut(request);
  shop.wire.bytes.clear();
  EXPECT_TRUE(shop.device->Connect(&shop.document));
  for (const JogDirection direction : {JogDirection::Up, JogDirection::Down}) {
    shop.device->BeginContinuousMove(direction, JogStep::Normal) ? shop.device->EndContinuousMove()
                                                                 : shop.device->Jog(direction, JogStep::Normal);
  }
  shop.device->Close();
  return told + shop.wire.bytes;
}

}  // namespace

TEST(Controls, WhatAWindowShowsIsSent) {
  for (const CZR_VyrnCutter* const cutter : ZR_GetCatalogue(InstallerBundle::None)) {
    const CutterBrand& brand = cutter->GetBrand();
    if (brand.IsLaser()) continue;
    for (std::size_t model = 0; model < brand.models.size(); ++model) {
      const ModelTraits& traits = *brand.models[model].traits;
      if (traits.device == DeviceKind::None) continue;
      const std::string usual = Use(brand, model, [](Settings&) {});
      const auto look = [&](const char* name, bool isShown, bool mustBeShown, const auto& change) {
        if ((isShown || mustBeShown) && (Use(brand, model, change) != usual) != isShown)
          ADD_FAILURE() << brand.company << " " << brand.models[model].name << ": " << name;
      };
      for (const ToolValue& value : kToolValues) {
        // And the other way round: a force that nobody can see would cut through the backing.
        const bool mustBeShown = HasAny(value.bit, PresetValues::Speed | PresetValues::Pressure);
        look(value.inCutter, traits.Shows(value), mustBeShown, [&](Settings& its) { ChangeTools(its, value.tool); });
      }
      for (const auto& value : kValues) {
        const bool isShown = HasAny(ZR_GetOfferedValues(traits), value.tool) ||
                             HasAny(traits.dialogGroups, value.settings) || HasAny(traits.flags, value.job) ||
                             HasAny(traits.flags2, value.job2);
        look(value.name, isShown, false, value.change);
      }
    }
  }
}
