/*
 * Keeps the layers and line types of a drawing and works out how an entity looks. Add and
 * AddLinetype fill two maps by lower-case name, and GetLook reads them, turning to the look of the
 * insert for what a block's member leaves open. Line types are looked up only there, so a layer
 * may come before the line type it names. A look points into the map of line types, so the layers
 * must outlive it.
 */
#include "formats/craft/dxf/DxfLayers.h"

#include "core/text/Ascii.h"
#include "core/text/Unicode.h"
#include "formats/craft/ShapeBuilder.h"

namespace {

constexpr int kName = 2, kLinetype = 6, kLayer = 8, kIsInvisible = 60, kColor = 62, kIsPlotted = 290, kTrueColor = 420;
constexpr int kByBlock = 0, kByLayer = 256;  // values of kColor

CZR_Color BlackIfWhite(const CZR_Color& color) { return color.IsWhite() ? CZR_Color() : color; }

// CAD programs number 255 colours: nine plain ones, 24 hues of five strengths, each also pale, and greys.
CZR_Color FromIndex(int index) {
  // Number 7, the default of a layer, is black here.
  static constexpr unsigned kPlain[] = {0xFF0000, 0xFFFF00, 0x00FF00, 0x00FFFF, 0x0000FF,
                                        0xFF00FF, 0x000000, 0x808080, 0xC0C0C0};
  static constexpr int kGreys[] = {0x33, 0x50, 0x69, 0x82, 0xBE, 0x00};
  static constexpr double kStrengths[] = {1, 0.65, 0.5, 0.3, 0.15};
  if (index < 1 || index > 255) return {};
  if (index < 10) {
    const unsigned rgb = kPlain[index - 1];
    return {int(rgb >> 16), int(rgb >> 8 & 0xFF), int(rgb & 0xFF)};
  }
  if (index >= 250) return {kGreys[index - 250], kGreys[index - 250], kGreys[index - 250]};
  CZR_Color color;
  // Number 35 has hue 35 / 10 - 1 = 2, which is 30 degrees, and strength 5 / 2 = 2, which is 0.5;
  // being odd, it is pale.
  const int hue = index / 10 - 1, strength = index % 10 / 2;
  const bool isPale = index % 2 != 0;
  color.SetHSV(hue * 15, isPale ? 0.5 : 1, kStrengths[strength]);
  return color;
}

// The name of a layer, which is the same one in upper and in lower case.
CZR_String NameOf(const DxfRecord& record, int code) { return ZR_Lower(record.GetText(code)); }

CZR_Color ColorOf(const DxfRecord& record, int index) {
  // A true color wins over the number; -1 says that there is none.
  const int rgb = record.GetInt(kTrueColor, -1);
  if (rgb < 0) return FromIndex(index);
  return BlackIfWhite({rgb >> 16 & 0xFF, rgb >> 8 & 0xFF, rgb & 0xFF});
}

}  // namespace

CZR_String ZR_GetDxfTitle(const DxfRecord& record, int code) {
  const std::string_view name = record.GetText(code);
  if (name == "0" || name.starts_with('*')) return {};
  // Text that is not valid UTF-8 is taken to be in a Windows code page.
  return ZR_ValidUtf8(name) == name ? CZR_String(name) : ZR_FromWindowsText(name);
}

void DxfLayers::Add(const DxfRecord& layer) {
  constexpr int kFlags = 70, kFrozen = 1;
  const CZR_String name = NameOf(layer, kName);
  const int color = layer.GetInt(kColor, 7);  // a color below 0: the layer is off
  const bool isFrozen = layer.GetInt(kFlags) & kFrozen;
  // The layer of dimensions' points is never plotted, whatever the file says.
  const bool isForNotes = name == "defpoints";
  const bool isHidden = isFrozen || color < 0 || isForNotes || layer.GetInt(kIsPlotted, 1) == 0;
  // The sign has done its work in isHidden, so a layer with -3 is off but keeps color 3.
  m_layers[name] = {ZR_GetDxfTitle(layer, kName), ColorOf(layer, std::abs(color)), isFrozen, isHidden,
                    NameOf(layer, kLinetype)};
}

void DxfLayers::AddLinetype(const DxfRecord& linetype) {
  constexpr int kLength = 49;
  constexpr std::size_t kMost = 12;
  DxfLinetype lengths = linetype.GetAllNumbers(kLength);
  lengths.resize(std::min(lengths.size(), kMost));
  m_linetypes[NameOf(linetype, kName)] = std::move(lengths);
}

// An unknown name and an empty list of dashes both give null, and so a solid line.
const DxfLinetype* DxfLayers::FindLinetype(const CZR_String& name) const {
  const auto found = m_linetypes.find(name);
  return found == m_linetypes.end() || found->second.empty() ? nullptr : &found->second;
}

DxfLook DxfLayers::GetLook(const DxfRecord& entity, const DxfLook* block) const {
  const CZR_String name = NameOf(entity, kLayer);
  const auto found = m_layers.find(name);
  DxfLook look;
  if (block && (name == "0" || name.empty())) {  // layer 0 in a block stands for the layer of the insert
    look.layer = block->layer;
  } else if (found != m_layers.end()) {
    look.layer = found->second;
  } else {
    look.layer.name = ZR_GetDxfTitle(entity, kLayer);
  }
  const int color = entity.GetInt(kColor, kByLayer);
  // A true color counts as the entity's own even when the number says by block or by layer.
  const bool hasOwn = entity.GetInt(kTrueColor, -1) >= 0 || (color != kByBlock && color != kByLayer);
  if (hasOwn) {
    look.color = ColorOf(entity, color);
  } else if (color == kByLayer) {
    look.color = look.layer.color;
  } else if (block) {
    look.color = block->color;
  }
  const CZR_String linetype = NameOf(entity, kLinetype);
  if (linetype == "byblock") {
    look.linetype = block ? block->linetype : nullptr;
  } else {
    // An entity that names no line type follows its layer, as if it said "bylayer".
    look.linetype = FindLinetype(linetype.empty() || linetype == "bylayer" ? look.layer.linetype : linetype);
  }
  look.isInvisible = entity.GetInt(kIsInvisible) == 1;
  look.isHidden = look.layer.isHidden || look.isInvisible;
  return look;
}
