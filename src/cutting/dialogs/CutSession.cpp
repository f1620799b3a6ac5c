#include "cutting/dialogs/CutSession.h"

namespace {

using enum CutDialog;

constexpr unsigned Set(std::initializer_list<CutDialog> dialogs) {
  unsigned bits = 0;
  for (const CutDialog dialog : dialogs) bits |= 1u << int(dialog);
  return bits;
}

constexpr unsigned kLeast = Set({Cut, NextJob}), kSettable = kLeast | Set({Settings});
constexpr unsigned kScanning = Set({PrintCutMarks, CalibrateEdit});

constexpr struct {
  int first, last;  // families
  unsigned dialogs;
} kFamilies[] = {
    {30, 30, kLeast},                                        // eCraft
    {37, 37, Set({Engrave, NextJob, Settings})},             // the lasers
    {39, 39, kSettable},                                     //
    {43, 43, kSettable | Set({PrintCutMarks})},              // Graphtec
    {95, 95, kSettable},                                     // Roland
    {102, 102, kLeast | kScanning},                          // the first Silhouettes
    {103, 110, kSettable | kScanning},                       // the later ones
    {113, 115, kSettable | Set({PrintCut, CalibrateEdit})},  // eclips
    {119, 119, kSettable | Set({PrintCutMarks})},            //
    {135, 135, kLeast | kScanning},                          // Xyron
};

}  // namespace

CZR_VyrnDevice* CutSession::GetDevice() {
  if (!device || deviceModel != cutter.GetModelIndex()) device = ZR_CreateDevice(cutter);
  deviceModel = cutter.GetModelIndex();
  return device.get();
}

std::map<CutDialog, std::function<Code(CutSession&)>>& ZR_CutDialogs() {
  static std::map<CutDialog, std::function<Code(CutSession&)>> dialogs;
  return dialogs;
}

bool ZR_HasCutDialog(int family, CutDialog dialog) {
  const auto row =
      std::ranges::find_if(kFamilies, [&](const auto& each) { return family >= each.first && family <= each.last; });
  const unsigned its = row == std::end(kFamilies) ? ~Set({Engrave}) : row->dialogs;
  return (its & Set({dialog})) && ZR_CutDialogs().contains(dialog);
}
