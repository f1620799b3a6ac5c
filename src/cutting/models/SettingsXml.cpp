// A model's settings in its brand's preference file. One list of fields serves for writing and for reading.
#include "cutting/models/PresetFile.h"
#include "cutting/models/VyrnCutterSettings.h"

namespace {

using Tool = CZR_VyrnCutterSettingsToolData;
using Words = std::initializer_list<const char*>;  // for the values of an enumeration

constexpr double kLargest = 1e6;
constexpr const char* kToolElements[] = {"tool", "tool_draw"};
constexpr const char* kPortElements[kPortKindCount] = {"usb",     "serial",   "bluetooth",        "parallel",
                                                       "printer", "localnet", "airprint",         "tcp",
                                                       "ble",     "file",     "saga_arms_server", "usb_real"};

struct Writing {
  CZR_XmlWriter& writer;

  template <class T>
  void operator()(const char* name, const T& value, double = 0, double = 0) const {
    writer.WriteAttribute(name, value);
  }
  template <class Enum>
  void operator()(const char* name, const Enum& value, Words words) const {
    writer.WriteAttribute(name, CZR_String(words.begin()[int(value)]));
  }
};

struct Reading {
  CZR_XmlElement element;

  template <class T>
  void operator()(const char* name, T& value, double least = 0, double most = kLargest) const {
    const std::optional<double> number = ZR_ReadStrictNumber(element.GetAttribute(name).GetText());
    if (number && *number >= least && *number <= most) value = T(*number);
  }
  void operator()(const char* name, bool& value) const { (*this)(name, value, {"false", "true"}); }
  void operator()(const char* name, CZR_String& value) const { value = element.GetAttribute(name).GetText(value); }
  template <class Enum>
  bool operator()(const char* name, Enum& value, Words words) const {
    const auto found = std::ranges::find(words, element.GetAttribute(name).GetText());
    if (found != words.end()) value = Enum(found - words.begin());
    return found != words.end();
  }
};

constexpr Words kCutModes{"wysiwyg", "origin", "center"};
void CutModeField(Writing field, const CZR_VyrnCutterSettings& settings) {
  if (settings.cutMode) field("cutmode", *settings.cutMode, kCutModes);
}
void CutModeField(Reading field, CZR_VyrnCutterSettings& settings) {
  CutMode chosen{};
  if (field("cutmode", chosen, kCutModes)) {
    settings.cutMode = chosen;
  } else if (settings.GetTraits().feedsRoll) {
    settings.cutMode.reset();
  }
}

// Writes or reads the values. Numbers have their least and greatest value behind them; 0 and kLargest are the usual
// ones.
void ValueFields(auto field, auto& values) {
  CutModeField(field, values);
  field("cmd_lang", values.language, {"custom", "hpgl", "dmpl", "gpgl"});
  field("aftercut", values.afterCut, {"nothing", "rewind", "advance", "advance_rewind", "advance_cutoff"});
  field("aftercut_adv", values.advance, 0, 10000);
  field("lx", values.laserOffset.x, -kLargest);
  field("ly", values.laserOffset.y, -kLargest);
  field("cbw", values.bladeWidth);
  field("cma", values.leastAngle);
  field("box", values.originOffset.x, -kLargest);
  field("boy", values.originOffset.y, -kLargest);
  field("rtox", values.secondToolOffset.x, -kLargest);
  field("rtoy", values.secondToolOffset.y, -kLargest);
  field("tlsh", values.toolSurfaceHeight, 1, CutterValues::kDeepest);
  field("use_softsp", values.useSoftwareSpeed);
  field("uid", values.nominalSteps, 10, 10000);
  field("uix", values.stepsPerInch.x, 10, 10000);
  field("uiy", values.stepsPerInch.y, 10, 10000);
  field("ui_mat", values.measuredOn, {"any", "vertical", "horizontal"});
  field("score_pr", values.scorePressure);
  field("preview_spv", values.previewSpeed);
  field("move_spv", values.moveSpeed);
  field("use_move_sp", values.useMoveSpeed);
  field("jog_n", values.jogNormal, 1);
  field("jog_f", values.jogFast, 1);
  field("crv_res", values.curveResolution, {"l", "n", "h"});
  field("comm_sp", values.commSpeed, 0, 2);
  field("use_simple_sp", values.useSimpleSpeed);
  field("pens", values.separatePens);
  field("mat", values.useMat);
}

// The values that only some makers' models have.
void ExtraFields(auto field, auto& values, ExtraValues extras) {
  if (extras == ExtraValues::Ecraft) {
    field("ecraft_papermode", values.ecraft.paper, {"tray", "roll"});
    field("ecraft_cutdraw", values.ecraft.lines, {"normal", "cutall", "drawall"});
    field("ecraft_firmware", values.ecraft.firmware, {"1", "2"});
  }
  if (extras == ExtraValues::Laser) field("at_once", values.startsAtOnce);
  auto& cylinder = values.cylinder;
  if (extras == ExtraValues::Cylinder) {
    field("cylinder_mode", cylinder.isAttached);
  } else if (extras == ExtraValues::Orbit) {
    field("orbit_mode", cylinder.mode, {"n", "e", "c"});
    field("diameter", cylinder.diameter);
  } else {
    return;
  }
  field("enable_motor", cylinder.hasMotorOn);
  field("zo_cal", cylinder.isCalibrated);
  field("zo_calx", cylinder.zeroOffsets[0].x, -kLargest);
  field("zo_caly", cylinder.zeroOffsets[0].y, -kLargest);
  field("zo_calxa", cylinder.zeroOffsets[1].x, -kLargest);
  field("zo_calya", cylinder.zeroOffsets[1].y, -kLargest);
}

// Corrects the steps an inch that older versions have saved, and those that nobody can have measured.
void CorrectSteps(CZR_VyrnCutterSettings& settings) {
  const ModelTraits& traits = settings.GetTraits();
  // Older files count a ScanNCut's steps in the page's units, which are too coarse for what a ruler shows.
  if (const long steps = traits.defaults.nominalSteps;
      traits.device == DeviceKind::Brother && settings.nominalSteps != steps) {
    const auto inNew = [&](long old) {
      return std::lround(double(old) * double(steps) / double(settings.nominalSteps));
    };
    settings.stepsPerInch = {inNew(settings.stepsPerInch.x), inNew(settings.stepsPerInch.y)};
    settings.nominalSteps = steps;
  }
  if (traits.stepSizes.empty()) return;
  if (settings.language == CommandLanguage::Hpgl) settings.nominalSteps = 1016;  // HPGL's own
  // Each axis has the chosen step size, or less than a tenth beside it where the user has measured a line.
  const auto isMeasured = [&](long steps) {
    return std::abs(steps - settings.nominalSteps) * 10 < settings.nominalSteps;
  };
  const auto areMeasured = [&] { return isMeasured(settings.stepsPerInch.x) && isMeasured(settings.stepsPerInch.y); };
  // Older versions called steps of 0.010 mm 2032 an inch, which are steps of 0.0125 mm: all came out a fifth too small.
  // But if the user has measured a line, and got nearly 2032, the cutter does have such steps.
  constexpr long kTooFew = 2032, kHundredths = 2540;
  const bool hasUserMeasured = areMeasured() && settings.stepsPerInch != Steps{kTooFew, kTooFew};
  if (settings.nominalSteps == kTooFew && !hasUserMeasured) settings.nominalSteps = kHundredths;
  if (!areMeasured()) settings.SetResolution(settings.nominalSteps);
}

// Some offsets are for one session only: those of this one stay, also when the file is read again.
void ReadValues(CZR_XmlElement element, CZR_VyrnCutterSettings& settings) {
  const ExtraValues extras = settings.GetTraits().extras;
  const Steps laserOffset = settings.laserOffset, originOffset = settings.originOffset;
  ValueFields(Reading{element}, settings);
  ExtraFields(Reading{element}, settings, extras);
  if (extras == ExtraValues::Cylinder || extras == ExtraValues::Orbit) settings.laserOffset = laserOffset;
  if (extras == ExtraValues::KnkForce) settings.originOffset = originOffset;
  CorrectSteps(settings);
}

// How a tool works, whatever is in its holder.
void WorkFields(auto field, auto& tool, long leastSpeed) {
  for (const ToolValue& value : kToolValuesBy<&ToolValue::placeInCutter>) {
    const bool isCount = value.range == ToolRange::Passes;
    const long usual = isCount || value.range == ToolRange::Forces ? 1 : 0;
    const long least = value.range == ToolRange::Speeds ? leastSpeed : usual;
    field(value.inCutter, tool.*value.tool, double(least), isCount ? 100 : kLargest);
    if (value.bit != PresetValues::Quality) continue;
    field("draw_cut", tool.drawsFirst);
    field("force_cd", tool.takesAllLines);
    field("bp_prompt", tool.promptsForBlade);
  }
  field("preset_m", tool.materialPreset);
}

void ToolFields(auto field, auto& tool, long leastSpeed) {
  field("holder", tool.holder, {"b", "p"});
  field("bl_off", tool.bladeOffset);
  field("bl_offi", tool.bladeOffsetIndex);
  field("bl_ov", tool.overcut);
  field("bl_ovi", tool.overcutIndex);
  WorkFields(field, tool, leastSpeed);
  field("preset_h", tool.bladePreset);
  field("preset_h_lk", tool.isBladeBuiltIn);
}

void LineFields(auto field, auto& line) {
  field("bd", line.baud, 50, 4e6);
  field("pr", line.parity, 0, 2);
  field("st", line.stopBits, 0, 2);
  field("fl", line.flow, 0, 0x1F);
  field("by", line.dataBits, 7, 8);
  field("xon", line.xon, 0, 255);
  field("xoff", line.xoff, 0, 255);
  field("tcp", line.tcpPort, 1, 65535);
}

void PortFields(auto field, auto& port) {
  field("p", port.number, -kLargest);
  field("path", port.path);
  field("n", port.name);
}

void WriteTool(CZR_XmlWriter& writer, const CZR_VyrnCutterSettings& settings, long slot, ToolKind kind) {
  const Tool& tool = settings.GetTool(slot, kind);
  writer.WriteText("<").WriteText(kToolElements[kind]).WriteAttribute("i", slot);
  ToolFields(Writing{writer}, tool, 0);
  writer.WriteAttribute("preset_m_lk", settings.GetMaterialPreset(tool).locked);
  writer.WriteAttribute("used", settings.GetToolKind(slot) == kind).WriteText(" />\n");
}

void ReadTool(CZR_XmlElement element, CZR_VyrnCutterSettings& settings, ToolKind kind, long leastSpeed) {
  const long slot = element.GetAttribute("i").GetLong();
  if (settings.ToSlot(slot) != slot) return;
  Tool& tool = settings.GetTool(slot, kind);
  ToolFields(Reading{element}, tool, leastSpeed);
  tool.SetBladePreset(settings.GetBladePreset(tool));  // for the kind of blade, which is not saved
  ToolFields(Reading{element}, tool, leastSpeed);
  if (element.GetAttribute("used").GetBool()) settings.SetToolKind(slot, kind);
}

void WriteConnection(CZR_XmlWriter& writer, const CZR_VyrnCutterSettings& settings) {
  writer.WriteText("<connection").WriteAttribute("last", int(settings.portKind)).WriteText(" >\n<config");
  LineFields(Writing{writer}, settings.line);
  writer.WriteText(" />\n");
  for (std::size_t kind = 0; kind < kPortKindCount; ++kind) {
    if (!ZR_HasPortKind(settings.GetTraits().portKinds, PortKind(kind))) continue;
    writer.WriteText("<").WriteText(kPortElements[kind]);
    PortFields(Writing{writer}, settings.GetPort(PortKind(kind)));
    writer.WriteText(" />\n");
  }
  writer.WriteText("</connection>\n");
}

void ReadConnection(CZR_XmlElement connection, CZR_VyrnCutterSettings& settings) {
  int last = int(settings.portKind);
  Reading{connection}("last", last, 0, kPortKindCount - 1);
  if (ZR_HasPortKind(settings.GetTraits().portKinds, PortKind(last))) settings.portKind = PortKind(last);
  for (const CZR_XmlElement element : connection.GetChildren()) {
    if (element.GetName() == "config") LineFields(Reading{element}, settings.line);
    const auto kind = std::ranges::find(kPortElements, element.GetName());
    if (kind == std::end(kPortElements)) continue;
    CZR_VyrnDevicePort port{PortKind(kind - std::begin(kPortElements))};
    PortFields(Reading{element}, port);
    settings.ApplyConnection(port);
  }
}

}  // namespace

void CZR_VyrnCutterSettings::WriteModelXml(CZR_XmlWriter& writer) const {
  writer.WriteText("<model").WriteAttribute("n", GetName());
  if (hasCut) writer.WriteAttribute("has_cut", true);
  if (m_toolIndex > 0) writer.WriteAttribute("tool", m_toolIndex);
  writer.WriteText(" >\n<settings");
  ValueFields(Writing{writer}, *this);
  ExtraFields(Writing{writer}, *this, GetTraits().extras);
  writer.WriteText(" />\n");
  for (long slot = 0; slot < GetToolCount(); ++slot) {
    WriteTool(writer, *this, slot, ToolKind::Cut);
    WriteTool(writer, *this, slot, ToolKind::Draw);
  }
  if (m_marks) m_marks->WriteLayoutXml(writer);
  if (!camera.empty()) writer.WriteText("<camera").WriteAttribute("name", camera).WriteText(" />\n");
  WriteConnection(writer, *this);
  writer.WriteText("</model>\n");
}

void CZR_VyrnCutterSettings::ReadModelXml(const CZR_XmlElement& model) {
  hasCut = model.GetAttribute("has_cut").GetBool();
  SelectTool(model.GetAttribute("tool").GetLong());
  camera.clear();
  for (const CZR_XmlElement element : model.GetChildren()) {
    const std::string_view name = element.GetName();
    if (name == "settings") ReadValues(element, *this);
    for (const ToolKind kind : {ToolKind::Cut, ToolKind::Draw}) {
      if (name == kToolElements[kind]) ReadTool(element, *this, kind, GetLeastSpeed());
    }
    if (name == "regmarks" && m_marks) m_marks->ReadLayoutXml(element);
    if (name == "camera") camera = element.GetAttribute("name").GetText();
    if (name == "connection") ReadConnection(element, *this);
  }
  ForgetMissingPresets();
}

CZR_String CZR_VyrnCutterSettings::DescribeTool(const Tool& tool) {
  return ZR_MakeElement([&tool](CZR_XmlWriter& writer) {
    writer.WriteText("<").WriteText(kToolElements[tool.Draws()]);
    ToolFields(Writing{writer}, tool, 0);
    writer.WriteText("/>");
  });
}

// Only how the tool works: the blade that was in its holder then may have been changed since.
CZR_VyrnCutterSettings::Tool CZR_VyrnCutterSettings::ParseTool(const CZR_String& text, const Tool& usual) const {
  CZR_XmlReader reader;
  if (!reader.ParseMemory(text)) return usual;
  Tool tool = usual;
  WorkFields(Reading{reader.GetRootElement()}, tool, GetLeastSpeed());
  Limit(tool, usual, true);
  return tool;
}

CZR_String CZR_VyrnCutterSettings::DescribeMaterial() const {
  return ZR_MakeElement([this](CZR_XmlWriter& writer) {
    writer.WriteText("<material");
    CutModeField(Writing{writer}, *this);
    writer.WriteAttribute("tool", m_toolIndex).WriteAttribute("pens", separatePens).WriteText(">");
    for (long slot = 0; slot < GetToolCount(); ++slot) {
      for (const ToolKind kind : {ToolKind::Cut, ToolKind::Draw}) {
        writer.WriteText("<").WriteText(kToolElements[kind]).WriteAttribute("i", slot);
        WorkFields(Writing{writer}, GetTool(slot, kind), 0);
        if (const CZR_String& adjusted = GetTool(slot, kind).adjustedPreset; !adjusted.empty())
          writer.WriteAttribute("preset_a", adjusted);
        writer.WriteAttribute("used", GetToolKind(slot) == kind).WriteText("/>");
      }
    }
    writer.WriteText("</material>");
  });
}

void CZR_VyrnCutterSettings::TakeMaterial(const CZR_String& material) {
  CZR_XmlReader reader;
  if (!reader.ParseMemory(material)) return;
  const CZR_XmlElement whole = reader.GetRootElement();
  CutModeField(Reading{whole}, *this);
  separatePens = whole.GetAttribute("pens").GetBool(separatePens);
  for (const CZR_XmlElement element : whole.GetChildren()) {
    const long slot = element.GetAttribute("i").GetLong();
    const auto* const name = std::ranges::find(kToolElements, element.GetName());
    if (name == std::end(kToolElements) || ToSlot(slot) != slot) continue;
    const auto kind = ToolKind(name - kToolElements);
    GetTool(slot, kind) = ReadWork(element, GetTool(slot, kind));
    if (element.GetAttribute("used").GetBool()) SetToolKind(slot, kind);
  }
  SelectTool(whole.GetAttribute("tool").GetLong(m_toolIndex));
  ForgetMissingPresets();
}

// The tool's preset is read first, with the blade that it names. Then the values in the file count before those of the
// preset.
CZR_VyrnCutterSettings::Tool CZR_VyrnCutterSettings::ReadWork(CZR_XmlElement element, const Tool& usual) const {
  const CZR_VyrnCutMaterialPreset* const preset = m_materials.FindByName(element.GetAttribute("preset_m").GetText());
  const bool isKnown = preset && !preset->custom && preset->type == usual.holder;
  Tool tool = usual;
  if (isKnown) SetMaterialPreset(tool, *preset);
  const Tool offered = tool;
  tool.drawsFirst = false;  // older projects do not have it
  WorkFields(Reading{element}, tool, GetLeastSpeed());
  tool.adjustedPreset = element.GetAttribute("preset_a").GetText();
  if (isKnown) {
    tool.materialPreset = preset->name;
  } else {
    tool.LeaveMaterialPreset();
  }
  Limit(tool, offered, true);
  return tool;
}
