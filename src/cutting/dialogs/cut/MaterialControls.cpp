#include "cutting/dialogs/cut/MaterialControls.h"

#include <set>

#include "core/MessageBox.h"
#include "core/text/Ascii.h"
#include "core/text/Numbers.h"
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/presets/PresetDialogs.h"
#include "document/objects/VyrnObject.h"

namespace Text {
constexpr TextId kDrawThenCut{1182}, kCutThrough{1183}, kDrawing{1181}, kAskThenCut{1184};
constexpr TextId kDepth{1342}, kStartDepth{1343};
constexpr TextId kSetOnCutter{21009}, kSetAllOnCutter{21010}, kInTool{31220};
constexpr TextId kThisProject{31203}, kLastCut{31218}, kForce{31207}, kDeletePreset{20124}, kAskDeletePreset{20125};
constexpr TextId kCutAfterAsking{1291}, kCutOnly{1292}, kCutAll{1293}, kDrawOnly{1294}, kDrawAll{1295};
constexpr TextId kCutLines[] = {kCutAfterAsking, kCutOnly, kCutAll}, kDrawLines[] = {kDrawOnly, kDrawAll};
constexpr unsigned long kOnePass = 1101, kSixPasses = 1415;  // each is the first of five texts
}  // namespace Text

struct MaterialControls::SliderRow {
  Code label, slider, text, stepper;  // of its controls in the layout
  std::int64_t Tool::*value;
  PresetValues bit;
  ModelFlags flag{};
  ModelFlags2 flag2{};

  bool IsSpeed() const { return HasAny(bit, PresetValues::Speed | PresetValues::MoveSpeed); }
};

struct MaterialControls::ListRow {
  Code label, list;
  std::int64_t Tool::*value;
  PresetValues bit;
  long first;  // what its first item stands for
  std::vector<CZR_String> (*items)(const CZR_VyrnCutterSettings& settings);
  ModelFlags flag{};
  ModelFlags2 flag2{};
};

namespace {

constexpr Code kTakeOther = "bTwo"_code, kAddMaterial = "bAdd"_code, kAddBlade = "bAdH"_code,
               kRemoveMaterial = "bRem"_code, kRemoveBlade = "bRmH"_code;
using Preset = CZR_VyrnCutMaterialPreset;
using Settings = CZR_VyrnCutterSettings;

std::vector<CZR_String> CountTo(long last) {
  std::vector<CZR_String> numbers;
  for (long number = 1; number <= last; ++number) numbers.push_back(std::to_string(number));
  return numbers;
}

std::vector<CZR_String> Passes(const Settings&) {
  std::vector<CZR_String> texts = CountTo(20);
  for (unsigned long i = 0; i < 10; ++i)
    texts[i] = CZR_String(TextId{(i < 5 ? Text::kOnePass : Text::kSixPasses) + i % 5});
  return texts;
}
std::vector<CZR_String> Qualities(const Settings&) { return ZR_ListQualities(); }
std::vector<CZR_String> Depths(const Settings& settings) { return CountTo(settings.GetDeepestDepth()); }
std::vector<CZR_String> Speeds(const Settings&) { return CountTo(40); }

std::vector<CZR_String> LoadTexts(std::span<const TextId> ids) { return {ids.begin(), ids.end()}; }

template <class T>
int PlaceOf(const std::vector<const T*>& list, const T& item) {
  const auto found = std::ranges::find(list, &item);
  return found == list.end() ? -1 : int(found - list.begin());
}

}  // namespace

bool MaterialControls::Create(CZR_Dialog& parent, Code place) {
  return CreateView("CZRNS_VyrnMaterialControlsViewController", parent, place);
}

void MaterialControls::InitControls() {
  using enum PresetValues;
  using F = ModelFlags;
  using F2 = ModelFlags2;
  static constexpr SliderRow kSliders[] = {
      {"sSpL"_code, "slSp"_code, "sSpd"_code, "aSpd"_code, &Tool::speed, Speed, F::SpeedSlider},
      {"sUpL"_code, "slUp"_code, "sUpd"_code, "aUpd"_code, &Tool::moveSpeed, MoveSpeed, {}, F2::SecondSpeedSlider},
      {"sPsL"_code, "slPr"_code, "sPrs"_code, "aPrs"_code, &Tool::pressure, Pressure, F::ForceSlider},
  };
  static constexpr ListRow kLists[] = {
      {"sQul"_code, "mQul"_code, &Tool::quality, Quality, 0, Qualities, F::QualityList},
      {"sMul"_code, "mMul"_code, &Tool::multiCut, MultiCut, 1, ::Passes, F::MultiCutList},
      {"sPd1"_code, "mPd1"_code, &Tool::startDepth, StartDepth, 1, Depths, {}, F2::DepthLists},
      {"sPd2"_code, "mPd2"_code, &Tool::endDepth, EndDepth, 1, Depths, {}, F2::DepthLists},
      {"sLfs"_code, "mLfs"_code, &Tool::liftSpeed, LiftSpeed, 1, Speeds, {}, F2::PlungeAndLiftLists},
      {"sPls"_code, "mPls"_code, &Tool::plungeSpeed, PlungeSpeed, 1, Speeds, {}, F2::PlungeAndLiftLists},
      {"sSpc"_code, "mSpd"_code, &Tool::speed, Speed, 1, Speeds, {}, F2::SpeedList},
      {"sSpu"_code, "mSpu"_code, &Tool::moveSpeed, MoveSpeed, 1, Speeds, {}, F2::SecondSpeedList},
  };
  AddNotes();
  for (const SliderRow& row : kSliders) {
    Slider& controls = m_sliders.emplace_back(row);
    AttachControls({{row.label, &controls.label},
                    {row.slider, &controls.slider},
                    {row.text, &controls.text},
                    {row.stepper, &controls.stepper}});
  }
  AddToolChoices();
  AddPresetLists();
  AddPresetButtons();
  for (const ListRow& row : kLists) AddValueList(row);
  // Millimetres to which the arrows go; more can be typed. An eCraft's overcut has always had the longer way.
  constexpr double kMost = 5, kMostOfEcraft = 100;
  AddBladeLength(BladeLength::Offset, "sBof"_code, "eBof"_code, "mBof"_code, kMost);
  const bool isEcraft = m_cutter.GetTraits().extras == ExtraValues::Ecraft;
  AddBladeLength(BladeLength::Overcut, "sOvr"_code, "eOvr"_code, "mOvr"_code, isEcraft ? kMostOfEcraft : kMost);
}

void MaterialControls::AddNotes() {
  AddText("sSet"_code, [this] {
    const bool choosesTool = m_cutter.GetSupport() == Support::PlainHpgl && GetSettings().GetToolCount() > 1;
    return CZR_String(choosesTool ? Text::kSetAllOnCutter : Text::kSetOnCutter);
  });
  ShowWhen("sSet"_code,
           [this] { return Has(ModelFlags::SpeedAndForce) && !Offers(PresetValues::Speed | PresetValues::Pressure); });
  AddText("sTwo"_code, [this] { return CompareMaterials(); });
  ShowWhen({"sTwo"_code, kTakeOther}, [this] { return !CompareMaterials().empty(); });
}

// Adds the lists for the tool's slot, for what it does, and to which lines.
void MaterialControls::AddToolChoices() {
  AddList("mTol"_code,
          {[this] { return int(GetToolData().slot); },
           [this](int slot) { SelectTool(slot, GetSettings().GetToolKind(slot)); }},
          [this] { return GetSettings().ListToolSlots(); });
  AddList("mClt"_code,
          {[this] { return GetAction(); }, [this](int item) { SelectAction(ListActions().at(std::size_t(item))); }},
          [this] { return LoadTexts(ListActions()); });
  // The items of this list are those of kCutLines (after asking, cut lines only, all) or of kDrawLines.
  const auto getLines = [this] {
    const Tool& tool = GetToolData();
    if (tool.Draws()) return tool.takesAllLines ? 1 : 0;
    if (tool.promptsForBlade) return 0;
    return tool.takesAllLines ? 2 : 1;
  };
  const auto selectLines = [this](int item) {
    Tool& tool = GetToolData();
    tool.takesAllLines = item == (tool.Draws() ? 1 : 2);
    if (!tool.Draws()) tool.promptsForBlade = item == 0;
  };
  AddList("mAut"_code, {getLines, selectLines},
          [this] { return GetToolData().Draws() ? LoadTexts(Text::kDrawLines) : LoadTexts(Text::kCutLines); });
  AddCheck("cPpx"_code, [this]() -> bool& { return GetSettings().separatePens; });

  // A model without a list of blades, as the eCraft, has a list of its own for which lines it cuts and draws.
  const auto choosesLines = [this] { return Has(ModelFlags::BladeList); };
  const bool isFree = !m_options.readOnly && !m_options.toolLocked;
  ShowWhen({"sClt"_code, "mClt"_code}, [isFree] { return isFree; });
  ShowWhen({"sTol"_code, "mTol"_code}, [this, isFree] { return isFree && GetSettings().GetToolCount() > 1; });
  ShowWhen({"sAut"_code, "mAut"_code}, [=, this] {
    return isFree && choosesLines() && (GetToolData().Draws() || (HasLinesToDraw() && !DrawsAndCuts()));
  });
  ShowWhen("cPpx"_code, [=, this] {
    return isFree && choosesLines() && (GetToolData().Draws() || (DrawsAndCuts() && HasLinesToDraw()));
  });
}

void MaterialControls::AddPresetLists() {
  const auto materials = [this] { return GetSettings().GetMaterialPresets().List(); };
  const auto listNames = [materials] {
    std::vector<CZR_String> names;
    for (const Preset* const preset : materials()) names.push_back(preset->name);
    return names;
  };
  AddList("mMat"_code,
          {[=, this] { return PlaceOf(materials(), GetSettings().GetMaterialPreset(GetToolData())); },
           [=, this](int item) { SelectMaterial(*materials().at(std::size_t(item))); }},
          listNames);
  // The custom pen is in no list: the default one stands for it.
  const auto findBlade = [this] {
    const CZR_VyrnBladePresetManager& blades = GetSettings().GetBladePresets();
    const int place = PlaceOf(blades.List(), GetSettings().GetBladePreset(GetToolData()));
    return place >= 0 ? place : PlaceOf(blades.List(), blades.GetDefault(GetToolData().holder));
  };
  AddList("mHol"_code,
          {findBlade, [this](int item) { SelectBlade(*GetSettings().GetBladePresets().List().at(std::size_t(item))); }},
          [this] { return GetSettings().ListBlades(); });
  EnableWhen({"mMat"_code, "mHol"_code}, [this] { return !m_options.readOnly; });
  ShowWhen({"sMat"_code, "mMat"_code}, [this] { return Has(ModelFlags::SpeedAndForce); });
  ShowWhen({"sHol"_code, "mHol"_code}, [this] { return Has(ModelFlags::BladeList); });
  ShowWhen("sDep"_code, [this] { return Has(ModelFlags::BladeList) && GetToolData().isAutomaticBlade; });
}

// Buttons that do nothing now keep their places: a second click must not meet another one.
void MaterialControls::AddPresetButtons() {
  ShowWhen({kAddMaterial, kRemoveMaterial}, [this] { return !m_options.readOnly && Has(ModelFlags::SpeedAndForce); });
  ShowWhen({kAddBlade, kRemoveBlade}, [this] { return !m_options.readOnly && Has(ModelFlags::BladeList); });
  EnableWhen(kRemoveMaterial, [this] {
    const Preset& preset = GetSettings().GetMaterialPreset(GetToolData());
    return !preset.locked && !preset.custom;
  });
  EnableWhen(kAddBlade,
             [this] { return !GetToolData().Draws() && Edit().MakeBladePreset().defined != BladeValues::None; });
  EnableWhen(kRemoveBlade, [this] { return !GetSettings().GetBladePreset(GetToolData()).locked; });
}

void MaterialControls::AddValueList(const ListRow& row) {
  AttachControls({{row.label, &m_lists.emplace_back(row).label}});
  const auto select = [this, &row](int item) {
    Edit().SetValue(row.value, row.bit, item + row.first);
    // A second pass that is chosen later goes no less deep than this one.
    if (row.bit == PresetValues::StartDepth && GetToolData().multiCut < 2)
      Edit().SetValue(&Tool::endDepth, PresetValues::EndDepth, item + row.first);
  };
  AddList(row.list, {[this, &row] { return int(GetToolData().*row.value - row.first); }, select},
          [this, &row] { return row.items(GetSettings()); });
  ShowWhen(row.list, [this, &row] { return IsShown(row); });
  EnableWhen(row.list, [this] { return !m_options.readOnly; });
}

bool MaterialControls::IsShown(const ListRow& row) const {
  return m_cutter.GetTraits().Shows(row) && (row.bit != PresetValues::EndDepth || GetToolData().multiCut > 1);
}

// Adds both controls for a length of the blade: a box for a number, and a list. The model shows one of them.
void MaterialControls::AddBladeLength(BladeLength which, Code label, Code box, Code list, double mostByArrows) {
  using enum PresetValues;
  constexpr double kMostTyped = 100;  // millimetres
  const bool isOffset = which == BladeLength::Offset;
  const auto steps = isOffset ? &Tool::bladeOffset : &Tool::overcut;
  const auto index = isOffset ? &Tool::bladeOffsetIndex : &Tool::overcutIndex;
  const auto setLength = [=, this](double length) {
    Edit().SetBladeLength(which, GetSettings().ToDeviceX(Unit::Millimetre, std::clamp(length, 0., kMostTyped)));
    return true;
  };
  AddMeasure(box, {[=, this] { return GetSettings().FromDeviceX(Unit::Millimetre, GetToolData().*steps); }, setLength},
             Unit::Millimetre, {.min = 0, .max = mostByArrows, .step = 0.05, .decimals = 2});
  AddList(
      list,
      {[=, this] { return int(GetToolData().*index); }, [=, this](int item) { Edit().SetBladeLength(which, item); }},
      [which] { return ZR_ListBladeLengths(which); });
  const PresetValues number = isOffset ? BladeOffset : Overcut, entry = isOffset ? BladeOffsetIndex : OvercutIndex;
  for (const auto& [code, bits] : {std::pair(label, number | entry), {box, number}, {list, entry}})
    ShowWhen(code, [this, bits] { return !GetToolData().Draws() && Offers(bits); });
  EnableWhen({box, list}, [this] { return !m_options.readOnly; });
}

void MaterialControls::SetToolData(Tool& tool) {
  m_other = &tool;
  Reload();
}

const ValueScale& MaterialControls::GetScale(const SliderRow& row) const {
  return row.IsSpeed() ? m_cutter.GetTraits().speed : m_cutter.GetTraits().pressure;
}

void MaterialControls::UpdateControlsFromData() {
  for (Slider& controls : m_sliders) ShowSlider(controls);
  for (List& controls : m_lists) {
    if (controls.row.bit == PresetValues::StartDepth)
      controls.label.SetText(CZR_String(GetToolData().multiCut > 1 ? Text::kStartDepth : Text::kDepth));
    controls.label.Show(IsShown(controls.row));
  }
  FieldsDialog::UpdateControlsFromData();
}

// A single job cuts or draws; a cutter that asks for pen and blade by itself does both. "Draw, then cut" is offered
// only if a line is set to Draw, as users take it for a promise that something is drawn. If none is, no list of lines
// is shown, in which the user could choose to be asked for the blade: he chooses that here.
std::vector<TextId> MaterialControls::ListActions() const {
  if (m_options.toolLocked) return {Text::kCutThrough, Text::kDrawing};
  if (!HasLinesToDraw()) {
    const bool canAsk = m_options.session && Has(ModelFlags::BladeList) && !AsksForPenAndBlade();
    return canAsk ? std::vector{Text::kCut, Text::kAskThenCut, Text::kDrawing}
                  : std::vector{Text::kCut, Text::kDrawing};
  }
  if (AsksForPenAndBlade()) return {Text::kDrawThenCut, Text::kDrawing};
  return {Text::kDrawThenCut, Text::kCutThrough, Text::kDrawing};
}

int MaterialControls::GetAction() const {
  const int count = int(ListActions().size());
  const Tool& tool = GetToolData();
  const bool isSecond = count > 2 && (HasLinesToDraw() ? !tool.drawsFirst : tool.promptsForBlade);
  return tool.Draws() ? count - 1 : isSecond;
}

bool MaterialControls::DrawsAndCuts() const {
  return !GetToolData().Draws() && (GetToolData().drawsFirst || AsksForPenAndBlade()) && !m_options.toolLocked;
}

void MaterialControls::SelectAction(TextId action) {
  SelectTool(GetToolData().slot, action == Text::kDrawing ? ToolKind::Draw : ToolKind::Cut);
  if (action == Text::kDrawThenCut) GetToolData().DrawThenCut();
  if (action == Text::kCutThrough) GetToolData().drawsFirst = false;
  if (action == Text::kCut || action == Text::kAskThenCut) GetToolData().promptsForBlade = action == Text::kAskThenCut;
}

bool MaterialControls::HasLinesToDraw() const {
  return m_options.session &&
         std::ranges::any_of(m_options.session->jobs.colorGroups.groups, [](const CUT_COLOR_GROUP& group) {
           return std::ranges::any_of(group.objects, [](const CZR_VyrnObject* object) {
             return object->GetCutDrawType().value == CutDrawType::Draw;
           });
         });
}

// Says how a tool differs from another one: its preset, if that has a name, and each shown value that differs.
CZR_String MaterialControls::Describe(const Tool& tool, const Tool& other) const {
  CZR_String text = GetSettings().GetMaterialPreset(tool).custom ? CZR_String() : tool.materialPreset;
  const auto differs = [&](const auto& row) {
    return m_cutter.GetTraits().Shows(row) && other.*row.value != tool.*row.value;
  };
  const auto add = [&text](const CZR_Control& label, const CZR_String& value) {
    CZR_String name = ZR_Lower(label.GetText());
    for (const char* const sign : {"&", ":"}) name.ReplaceAll(sign, "");
    text += (text.empty() ? "" : ", ") + name + " " + value;
  };
  for (const Slider& controls : m_sliders) {
    if (differs(controls.row)) add(controls.label, GetScale(controls.row).Format(tool.*controls.row.value));
  }
  for (const List& controls : m_lists) {
    if (!differs(controls.row)) continue;
    const std::vector<CZR_String> items = controls.row.items(GetSettings());
    const auto item = std::size_t(tool.*controls.row.value - controls.row.first);
    if (item < items.size()) add(controls.label, items[item]);
  }
  return text.empty() ? tool.materialPreset : text;
}

CZR_String MaterialControls::Summarize(const Tool& tool) const {
  const auto isForce = [](const Slider& controls) { return controls.row.bit == PresetValues::Pressure; };
  const SliderRow& row = std::ranges::find_if(m_sliders, isForce)->row;
  const bool isSent = GetSettings().useSoftwareSpeed || !Has(ModelFlags::SoftwareSpeedBox);
  if (!isSent || !m_cutter.GetTraits().Shows(row)) return {};
  const CZR_String force = FormatPosition(row, IsSimple(row) ? GetScale(row).ToSimple(tool.pressure) : tool.pressure);
  const bool hasName = !GetSettings().GetMaterialPreset(tool).custom;
  return (hasName ? tool.materialPreset + ", " : CZR_String()) + ZR_FormatText(CZR_String(Text::kForce), force);
}

std::vector<long> MaterialControls::ListSlotsInUse() const {
  std::set<long> slots;
  for (const CUT_COLOR_GROUP& group : m_options.session->jobs.colorGroups.groups) {
    for (const CZR_VyrnObject* const object : group.objects)
      slots.insert(GetSettings().ToSlot(object->GetTool().value));
  }
  return {slots.begin(), slots.end()};
}

const CZR_VyrnCutterSettings* MaterialControls::GetProjectSettings() const {
  return m_options.session && !m_other ? m_options.session->edit.GetProjectSettings() : nullptr;
}

// The project's material and that of the cutter's last job, as far as they differ. Empty: they are the same.
CZR_String MaterialControls::CompareMaterials() const {
  const Settings* const project = GetProjectSettings();
  const Settings& last = m_cutter.GetKeptSettings();
  if (!project || !last.hasCut) return {};
  const std::vector<long> slots = ListSlotsInUse();
  const auto add = [&](CZR_String& text, const CZR_String& material, long slot) {
    const CZR_String name = GetSettings().ListToolSlots().at(std::size_t(slot));
    text += text.empty() ? "" : "; ";
    text += slots.size() > 1 ? CZR_String(ZR_FormatText(CZR_String(Text::kInTool), material, name)) : material;
  };
  CZR_String ofProject, ofLast;
  for (const long slot : slots) {
    const Tool &first = project->GetTool(slot), &second = last.GetTool(slot);
    const CZR_String one = Describe(first, second), other = Describe(second, first);
    if (one == other) continue;
    add(ofProject, one, slot);
    add(ofLast, other, slot);
  }
  if (ofProject.empty()) return {};
  return ZR_FormatText(CZR_String(Text::kThisProject), ofProject) + " " +
         ZR_FormatText(CZR_String(Text::kLastCut), ofLast);
}

void MaterialControls::ShowSlider(Slider& controls) {
  const SliderRow& row = controls.row;
  const Tool& tool = GetToolData();
  const bool counts = m_options.isPreset || GetSettings().useSoftwareSpeed || !Has(ModelFlags::SoftwareSpeedBox);
  const SliderRange range = GetRange(row);
  const long position = IsSimple(row) ? GetScale(row).ToSimple(tool.*row.value) : tool.*row.value;
  controls.slider.SetRange(range.least, range.most);
  controls.slider.SetPos(position);
  controls.text.SetText(FormatPosition(row, position));
  for (CZR_Control* const control :
       std::initializer_list<CZR_Control*>{&controls.label, &controls.slider, &controls.text, &controls.stepper}) {
    control->Show(m_cutter.GetTraits().Shows(row) && !(control == &controls.stepper && m_options.readOnly));
    control->Enable(counts && !((control == &controls.slider || control == &controls.text) && m_options.readOnly));
  }
}

SliderRange MaterialControls::GetRange(const SliderRow& row) const {
  if (IsSimple(row)) return {1, std::ssize(GetScale(row).simple)};
  return row.IsSpeed() ? m_cutter.GetModel().speeds : m_cutter.GetModel().pressures;
}

CZR_String MaterialControls::FormatPosition(const SliderRow& row, long position) const {
  return IsSimple(row) ? CZR_String(std::to_string(position)) : GetScale(row).Format(position);
}

// Moves the slider to the position whose number is nearest to the typed one.
void MaterialControls::TakeTyped(Slider& controls) {
  const CZR_String typed = controls.text.GetText();
  if (typed.find_first_of("0123456789") == CZR_String::npos) return ShowSlider(controls);
  const SliderRange range = GetRange(controls.row);
  const double wanted = ZR_StringToDouble(typed);
  const auto isOff = [&](long position) {
    return std::abs(ZR_StringToDouble(FormatPosition(controls.row, position)) - wanted);
  };
  controls.slider.SetPos(std::ranges::min(std::views::iota(range.least, range.most + 1), {}, isOff));
  TakeSlider(controls.row.slider);
  OnValueChanged(controls.row.slider);
}

bool MaterialControls::OnCommand(Code command) {
  if (command == kTakeOther) {
    TakeOtherMaterial();
  } else if (command == kAddMaterial) {
    AddMaterialPreset();
  } else if (command == kAddBlade) {
    AddBladePreset();
  } else if (command == kRemoveMaterial || command == kRemoveBlade) {
    RemovePreset(command == kRemoveBlade);
  } else if (!TakeSlider(command)) {
    return command != Answer::kOk && command != Answer::kCancel && FieldsDialog::OnCommand(command);
  }
  OnValueChanged(command);
  return true;
}

bool MaterialControls::TakeSlider(Code command) {
  for (Slider& controls : m_sliders) {
    if (command == controls.row.stepper) controls.slider.SetPos(controls.slider.GetPos() + controls.stepper.GetStep());
    if (command != controls.row.stepper && command != controls.row.slider) continue;
    const long position = controls.slider.GetPos();
    Edit().SetValue(controls.row.value, controls.row.bit,
                    IsSimple(controls.row) ? GetScale(controls.row).FromSimple(position) : position);
    return true;
  }
  return false;
}

void MaterialControls::OnEditEnd(CZR_Control& control) {
  for (Slider& controls : m_sliders) {
    if (&control == &controls.text) return TakeTyped(controls);
  }
  FieldsDialog::OnEditEnd(control);
}

// The custom presets take the values of a tool that uses them.
void MaterialControls::OnValueChanged(Code) {
  if (!m_other) {
    const Tool& tool = GetToolData();
    GetSettings().KeepCustomValues(tool);
    Preset& custom = GetSettings().GetMaterialPresets().GetCustom(tool.holder);
    if (&GetSettings().GetMaterialPreset(tool) == &custom)
      std::tie(custom.blade, custom.bladeLocked) = std::tie(tool.bladePreset, tool.isBladeBuiltIn);
  }
  UpdateControlsFromData();
  m_OnChange.Fire(*this);
}

void MaterialControls::SelectTool(long slot, ToolKind kind) {
  Settings& settings = GetSettings();
  if (!m_other) {
    settings.SelectTool(slot);
    settings.SetToolKind(slot, kind);
  } else if (slot != m_other->slot || kind != m_other->holder) {
    *m_other = settings.GetTool(slot, kind);
  }
}

// A preset for cutting may have the pen as its blade: the tool still cuts.
void MaterialControls::SelectMaterial(const Preset& preset) {
  SelectTool(GetToolData().slot, preset.type);
  GetSettings().SetMaterialPreset(GetToolData(), preset);
}

void MaterialControls::SelectBlade(const CZR_VyrnBladePreset& blade) {
  SelectTool(GetToolData().slot, blade.type);
  Edit().SetBlade(blade);
}

// The tools get the last job's material, and with the next click the project's again.
void MaterialControls::TakeOtherMaterial() {
  Settings& settings = GetSettings();
  const Settings& last = m_cutter.GetKeptSettings();
  const std::vector<long> slots = ListSlotsInUse();
  const bool areLast =
      std::ranges::all_of(slots, [&](long slot) { return settings.GetTool(slot) == last.GetTool(slot); });
  for (const long slot : slots) {
    const Tool& tool = (areLast ? *GetProjectSettings() : last).GetTool(slot);
    settings.SetToolKind(slot, tool.holder);
    settings.GetTool(slot) = tool;
    settings.KeepCustomValues(tool);
  }
}

void MaterialControls::AddMaterialPreset() {
  const Preset* const added = ZR_AddPreset(m_cutter, Edit().MakeMaterialPreset());
  if (added) SelectMaterial(*added);
}

void MaterialControls::AddBladePreset() {
  const CZR_VyrnBladePreset* const added = ZR_AddPreset(m_cutter, Edit().MakeBladePreset());
  if (!added) return;
  SelectBlade(*added);
  GetToolData().SetBladePreset(*added);  // the tool may have had a preset of that name, with other values
}

// The tool keeps its values, as custom ones.
void MaterialControls::RemovePreset(bool isBlade) {
  Tool& tool = GetToolData();
  CZR_String& name = isBlade ? tool.bladePreset : tool.materialPreset;
  if (!ZR_Ask(Text::kDeletePreset, Text::kAskDeletePreset, name)) return;
  if (!(isBlade ? GetSettings().DeleteBladePreset(CZR_String(name)) : GetSettings().DeleteMaterialPreset(name))) return;
  name = kCustomPresetNames[tool.holder];
  tool.isBladeBuiltIn = tool.isBladeBuiltIn || isBlade;
  ZR_SavePresets(m_cutter);
}
