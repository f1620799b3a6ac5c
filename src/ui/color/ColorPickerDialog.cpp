#include "ui/color/ColorPickerDialog.h"

#include <algorithm>
#include <cmath>

#include "core/MessageBox.h"
#include "core/color/ColorName.h"
#include "core/files/FileLock.h"
#include "core/files/VyrnAppFolders.h"

namespace Text {
constexpr TextId kCustomColorsNotSaved{14000};
}

namespace {

using Data = CZR_ColorPickerDialogData;
using Numbers = std::array<long, 4>;

constexpr Code kStoreCustomColor = "bCus"_code;

struct Mode {
  const char* name;
  std::string_view letters;  // the letters of its components
  Numbers largest;
};
constexpr Mode kModes[] = {
    {"CMYK", "CMYK", {100, 100, 100, 100}}, {"HSL", "HSV", {360, 100, 100}}, {"RGB", "RGB", {255, 255, 255}}};

Numbers GetNumbers(const Data& data, const Hsv& hsv) {
  const auto percent = [](double share) { return std::lround(100 * share); };
  if (data.mode == PickerMode::Hsl) return {long(hsv.hue + 1e-9), percent(hsv.saturation), percent(hsv.value)};
  if (data.mode == PickerMode::Cmyk) {
    const Cmyk inks = data.color.GetCMYK();
    return {percent(inks.cyan), percent(inks.magenta), percent(inks.yellow), percent(inks.black)};
  }
  const ZR_RGBA color(data.color.GetPacked());
  return {color.red, color.green, color.blue};
}

Code CustomCode(std::size_t slot) { return "uC00"_code + Code((slot + 1) / 10 << 8 | (slot + 1) % 10); }

CZR_Path GetCustomFile() { return CZR_Path().SetInFolder("ColorPicker.dat", GetAppFolders()[AppFolder::Prefs]); }

CustomColors& ZR_CustomColorTable() {
  static CustomColors table = ZR_LoadCustomColours(GetCustomFile());
  return table;
}

// Another running program may have filled other boxes meanwhile.
WriteResult ZR_KeepCustomColor(std::size_t slot, const CZR_Color& color) {
  const CZR_Path file = GetCustomFile();
  const FileLock lock(file);
  if (file.FileExists()) ZR_CustomColorTable() = ZR_LoadCustomColours(file);
  ZR_CustomColorTable()[slot] = color;
  return ZR_SaveCustomColours(file, ZR_CustomColorTable());
}

}  // namespace

CZR_ColorPickerDialog::CZR_ColorPickerDialog(const Data& data, const ColorPicking& how)
    : m_how(how), m_data(data), m_hasChosen(!how.isMixed) {
  if (m_hasChosen) m_told = data.color;
  if (std::size_t(m_data.mode) >= std::size(kModes)) m_data.mode = PickerMode::Rgb;
}

void CZR_ColorPickerDialog::InitControls() {
  AttachControls({{"tbPf"_code, &m_pages},
                  {"mMod"_code, &m_mode},
                  {"sHex"_code, &m_hexLabel},
                  {"eHex"_code, &m_hex},
                  {"uCnw"_code, &m_new},
                  {"uCol"_code, &m_old}});
  for (std::size_t i = 0; i < m_fields.size(); ++i) {
    // The codes of the fields end in C, M, Y and K, whatever mode they show.
    const Code letter = Code(kModes[int(PickerMode::Cmyk)].letters[i]);
    AttachControls({{"sCo\0"_code | letter, &m_fields[i].label},
                    {"lCo\0"_code | letter, &m_fields[i].slider},
                    {"eCo\0"_code | letter, &m_fields[i].box}});
  }
  ColorBox::Arrange(m_custom, std::ssize(m_custom) / 2);
  for (std::size_t slot = 0; slot < m_custom.size(); ++slot) AttachControls({{CustomCode(slot), &m_custom[slot]}});
}

void CZR_ColorPickerDialog::SetupControls() {
  m_mode.SetItems({kModes[0].name, kModes[1].name, kModes[2].name});
  for (Field& field : m_fields) {
    field.box.SetFilter(EditFilter::Digits);
    field.box.AddSpinArrows(0, 100, 1);  // each mode sets a range of its own
  }
  ShowCustomColors();
  SelectCustomBox(0);
  m_pages.AddTab(m_models, "CZRNS_ColorPickerPane_ModelViewController");
  m_pages.AddTab(m_swatches, "CZRNS_ColorPickerPane_SwatchViewController");
  // Beside the swatches, sliders and numbers have always only shown the colour that was chosen there.
  m_pages.m_OnPage.Add([this](const CZR_ControlTab& pages) {
    for (Field& field : m_fields) {
      field.slider.Enable(pages.GetSelectedTab() == 0);
      field.box.Enable(pages.GetSelectedTab() == 0);
    }
  });
  m_pages.SelectTab(0);
  if (m_how.beside) PlaceBeside(*m_how.beside);
}

// The dialog comes below that place or above it; where there is no room, at its side.
void CZR_ColorPickerDialog::PlaceBeside(const CZR_Rect& place) {
  constexpr long kGap = 8, kTitleBar = 32;
  const long width = GetWindowRect().Width(), height = GetWindowRect().Height();
  const auto moveTo = [&](long left, long top) { PlaceOnScreen({left, top, left + width, top + height}); };
  moveTo(place.left, place.bottom + kGap + kTitleBar);
  if (GetWindowRect().top > place.bottom) return;
  moveTo(place.left, place.top - kGap - height);
  if (GetWindowRect().bottom <= place.top) return;
  moveTo(place.left - kGap - width, place.top);
  if (GetWindowRect().right > place.left) moveTo(place.right + kGap, place.top);
}

void CZR_ColorPickerDialog::UpdateControlsFromData() {
  m_old.SetColor(m_data.color, m_how.isMixed);
  m_old.Enable(!m_how.isMixed);
  m_mode.SetCurSel(int(m_data.mode));
  ShowMode();
  TakeColor(m_data.color);
}

void CZR_ColorPickerDialog::ShowMode() {
  const Mode& mode = kModes[int(m_data.mode)];
  for (std::size_t i = 0; i < m_fields.size(); ++i) {
    auto& [label, slider, box] = m_fields[i];
    const bool isUsed = i < mode.letters.size();
    for (CZR_Control* const control : std::initializer_list<CZR_Control*>{&label, &slider, &box}) control->Show(isUsed);
    if (!isUsed) continue;
    label.SetText(std::string{'&', mode.letters[i], ':'});
    slider.SetRange(0, mode.largest[i]);
    box.SetRange(0, double(mode.largest[i]));
  }
  m_hexLabel.Show(m_data.mode == PickerMode::Rgb);
  m_hex.Show(m_data.mode == PickerMode::Rgb);
}

void CZR_ColorPickerDialog::ShowColor() {
  const Numbers numbers = GetNumbers(m_data, m_hsv);
  for (std::size_t i = 0; i < m_fields.size(); ++i) {
    m_fields[i].slider.SetPos(numbers[i]);
    m_fields[i].box.SetInt(numbers[i]);
  }
  const ZR_RGBA color(m_data.color.GetPacked());
  m_hex.SetText(ZR_FormatText("%02X%02X%02X", color.red, color.green, color.blue));
  m_new.SetColor(m_data.color, !m_hasChosen);
  m_models.Redraw();
  if (m_hasChosen && m_how.tried && std::exchange(m_told, m_data.color) != m_data.color) m_how.tried(m_data.color);
}

void CZR_ColorPickerDialog::SetCurrentColor(const CZR_Color& color) {
  m_hasChosen = true;
  TakeColor(color);
}

void CZR_ColorPickerDialog::TakeColor(const CZR_Color& color) {
  m_data.color = color;
  Hsv hsv = m_hsv;
  color.GetHSV(hsv);
  m_hsv = {hsv.saturation > 0 ? hsv.hue : m_hsv.hue, hsv.value > 0 ? hsv.saturation : m_hsv.saturation, hsv.value};
  ShowColor();
}

void CZR_ColorPickerDialog::SetHsv(const Hsv& hsv) {
  m_hasChosen = true;
  m_hsv = hsv;
  // Inks cannot give each colour of the map: in CMYK the picked one would change.
  if (m_data.color.nColorMode == CZR_Color::kCmyk) m_data.color.SetColorMode(CZR_Color::kRgb);
  m_data.color.SetHSV(hsv.hue, hsv.saturation, hsv.value);
  ShowColor();
}

void CZR_ColorPickerDialog::ReadSliders() {
  const auto share = [this](std::size_t i) {
    return double(m_fields[i].slider.GetPos()) / double(kModes[int(m_data.mode)].largest[i]);
  };
  CZR_Color color;
  if (m_data.mode == PickerMode::Hsl) {
    m_data.color.SetColorMode(CZR_Color::kHsv);
    return SetHsv({double(m_fields[0].slider.GetPos()), share(1), share(2)});
  }
  if (m_data.mode == PickerMode::Cmyk) {
    color.SetColorMode(CZR_Color::kCmyk);
    color.SetCMYK(share(0), share(1), share(2), share(3));
  } else {
    color.SetRGB(share(0), share(1), share(2));
  }
  SetCurrentColor(color);
}

void CZR_ColorPickerDialog::ReadHex() {
  const CZR_String typed = m_hex.GetText();
  std::string_view digits = ZR_Trim(typed);
  if (digits.starts_with('#')) digits.remove_prefix(1);
  if (digits.empty() || digits.size() > 6 || digits.find_first_not_of("0123456789abcdefABCDEF") != digits.npos)
    return ShowColor();
  CZR_Color color;
  color.SetFromHexText(std::string(6 - digits.size(), '0') + std::string(digits));
  SetCurrentColor(color);
}

void CZR_ColorPickerDialog::OnEditEnd(CZR_Control& control) {
  if (&control == &m_hex) return ReadHex();
  for (Field& field : m_fields) {
    if (&control != &field.box) continue;
    const std::optional<long> typed = field.box.GetInt();
    if (!typed) return ShowColor();
    field.slider.SetPos(
        std::min(*typed, kModes[int(PickerMode::Hsl)].largest[0]));  // the slider keeps to its own limit
    ReadSliders();
  }
}

void CZR_ColorPickerDialog::SelectCustomBox(std::size_t slot) {
  m_custom[m_slot].SetSelected(false);
  m_custom[m_slot = slot].SetSelected(true);
}

// The boxes that are free, which are white, offer the project's colors.
void CZR_ColorPickerDialog::ShowCustomColors() {
  const CustomColors& kept = ZR_CustomColorTable();
  std::vector<CZR_Color> others = ZR_ProjectColors() ? ZR_ProjectColors()() : std::vector<CZR_Color>();
  std::erase_if(others, [&kept](const CZR_Color& color) { return color.IsWhite() || std::ranges::count(kept, color); });
  auto next = others.begin();
  for (std::size_t slot = 0; slot < m_custom.size(); ++slot) {
    m_custom[slot].SetColor(kept[slot].IsWhite() && next != others.end() ? *next++ : kept[slot]);
    m_custom[slot].SetToolTip(ZR_NameColor(m_custom[slot].GetColor().GetPacked()));  // two may look the same
  }
}

// Saved at once, so that the colour also stays after Cancel.
void CZR_ColorPickerDialog::StoreCustomColor() {
  const WriteResult result = ZR_KeepCustomColor(m_slot, m_data.color);
  ShowCustomColors();
  if (!result) ZR_MessageBoxById(Text::kCustomColorsNotSaved, GetCustomFile().GetPath(), ZR_SayWhyNot(result));
}

bool CZR_ColorPickerDialog::OnCommand(Code command) {
  const auto custom = std::ranges::find(m_custom, command, &CZR_Control::GetCode);
  if (custom != m_custom.end()) {
    SelectCustomBox(std::size_t(custom - m_custom.begin()));
    SetCurrentColor(custom->GetColor());
  } else if (std::ranges::any_of(m_fields,
                                 [command](const Field& field) { return field.slider.GetCode() == command; })) {
    ReadSliders();
  } else if (command == m_old.GetCode()) {
    SetCurrentColor(m_old.GetColor());
  } else if (command == m_mode.GetCode()) {
    m_data.mode = PickerMode(m_mode.GetCurSel());
    ShowMode();
    ShowColor();
  } else if (command == kStoreCustomColor) {
    StoreCustomColor();
  } else {
    return CZR_Dialog::OnCommand(command);
  }
  return true;
}
