// Turns the selection into a rhinestone template.
#include "document/VyrnPage.h"
#include "generators/dialogs/Dialogs.h"
#include "generators/dialogs/EffectDialog.h"
#include "generators/dialogs/Fields.h"
#include "generators/dialogs/StoneSizes.h"
#include "generators/dialogs/VyrnControlRhinestoneStones.h"
#include "generators/stones/Settings.h"
#include "generators/stones/Shapes.h"
#include "generators/stones/Tally.h"
#include "ui/controls/ControlListView.h"
#include "ui/controls/ControlStaticText.h"

namespace Text {
constexpr TextId kStoneSize{1169}, kPearlPlate{1170}, kRhinestones{4093};
constexpr TextId kDecreaseOrIncrease{23015}, kDecrease{23016}, kIncrease{23017};
}  // namespace Text

namespace {

constexpr Code kStoneSize = "eSiz"_code;

// Keeps the stone size in step between a box and a table of usual sizes, and lets a grid choose
// the shape. The settings hold the shape by name and the grid by pointer: UpdateControlsFromData
// turns the name into a pointer, and MakeEffect turns it back.
class CZR_VyrnRhinestoneDialog : public EffectDialog {
 public:
  explicit CZR_VyrnRhinestoneDialog(CZR_VyrnWorkspaceUI& workspace)
      : EffectDialog(workspace, CZR_String(Text::kRhinestones)),
        m_settings(GetSelected<CZR_VyrnRhinestoneSettings>()) {}

 private:
  void InitControls() override {
    AttachControls({{"lvSz"_code, &m_sizes}, {"sCnt"_code, &m_count}, {"uStv"_code, &m_stones}});
    constexpr FieldRange kMillimetres{.min = 0.01, .max = 99, .step = 0.1, .decimals = 2, .least = 0.001, .most = 500};
    AddMeasure(kStoneSize, m_settings.m_dStoneSize, Unit::Millimetre, kMillimetres);
    FieldRange spacing = kMillimetres;
    spacing.min = spacing.least = 0;  // edge to edge
    AddMeasure("eSpc"_code, m_settings.m_dSpacing, Unit::Millimetre, spacing);
    AddCheck("cFil"_code, m_settings.m_bFill);
    AddCheck("cAsp"_code, m_settings.m_bAutoSpacing);
    AddList("mAsp"_code, m_settings.m_nAutoMode, {Text::kDecreaseOrIncrease, Text::kDecrease, Text::kIncrease});
    // What is typed is brought into 0 to 100, so 130 becomes 100 and -5 becomes 0.
    AddNumber("eAsp"_code,
              ZR_FittedField(m_settings.m_nAutoThreshold, [](double typed) { return std::clamp(typed, 0., 100.); }),
              {.min = 0, .decimals = 0});
    for (const Code code : {"mAsp"_code, "sAsp"_code, "eAsp"_code})
      ShowWhen(code, [this] { return m_settings.m_bAutoSpacing; });
    AddPreviewControls("cPrv"_code, "bPrv"_code);

    m_sizes.SetColumns(
        {{CZR_String(Text::kStoneSize), 90}, {CZR_String(Text::kPearlPlate), 90}, {"mm", 110}, {"inch", 110}});
    std::vector<CZR_ListViewRow> rows;
    // The rows keep the order of kStoneSizes, because SelectSize and OnCommand use a row number as
    // an index into it.
    for (const auto& size : kStoneSizes)
      rows.push_back({{{size.stoneSize}, {size.pearlPlate}, {size.millimetres}, {size.inches}}});
    m_sizes.SetRows(std::move(rows));
  }

  void UpdateControlsFromData() override {
    EffectDialog::UpdateControlsFromData();
    SelectSize();
    m_stones.SetStone(ZR_FindStoneShape(m_settings.stone));
  }

  // Selects the first size that is not below the present one: among 2, 3 and 4, a size of 2.1
  // selects 3. Beyond the largest it falls back to the first row. The search is binary, so
  // kStoneSizes must be sorted by diameter, the smallest first.
  void SelectSize() {
    const auto row =
        std::ranges::lower_bound(kStoneSizes, m_settings.m_dStoneSize, {}, &CZR_VyrnRhinestoneStoneSize::diameter);
    m_sizes.SelectRow(row == std::end(kStoneSizes) ? 0 : int(row - kStoneSizes));
  }

  bool OnCommand(Code command) override {
    if (command != m_sizes.GetCode() && command != m_stones.GetCode()) return EffectDialog::OnCommand(command);
    const int row = m_sizes.GetSelectedItem();
    // Without a selected row the size stays as it is. The row number is tested before it is used
    // as an index.
    if (command == m_sizes.GetCode() && row >= 0) m_settings.m_dStoneSize = kStoneSizes[row].diameter;
    // A new size or shape goes the same way as a typed value. For a shape nothing is stored yet;
    // MakeEffect fetches it from the grid.
    OnValueChanged(command);
    return true;
  }
  void OnValueChanged(Code code) override {
    // Names the FieldsDialog version on purpose. The one of this class would set the grid back to
    // m_settings.stone, which holds the former shape until MakeEffect has run, and a click on a
    // stone would be lost.
    FieldsDialog::UpdateControlsFromData();
    // Only the size box moves the table's selection. After a click in the table, the right row is
    // already selected.
    if (code == kStoneSize) SelectSize();
    EffectDialog::OnValueChanged(code);
  }

  void UpdatePreview() override {
    EffectDialog::UpdatePreview();
    // The number is taken from the selected objects, not worked out from the settings, so it comes
    // after the base class's update.
    m_count.SetInt(ZR_CountStones(GetPage().GetSelection().GetObjects()));
  }

  GeneratedEffectPtr MakeEffect() override {
    // This is where the chosen shape enters the settings, so it must come before the copy is made.
    // With no shape in the grid, the former name is kept.
    if (m_stones.GetStone()) m_settings.stone = m_stones.GetStone()->GetName();
    return std::make_shared<CZR_VyrnRhinestoneSettings>(m_settings);
  }

  CZR_VyrnRhinestoneSettings m_settings;
  CZR_ControlListView m_sizes;
  CZR_ControlStaticText m_count;
  CZR_VyrnControlRhinestoneStones m_stones;
};

}  // namespace

void ZR_RunRhinestoneDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnRhinestoneDialog(workspace).DoModal("CZRNS_VyrnRhinestoneWindowController");
}
