#include "app/dialogs/VyrnCustomSizeDialogs.h"

#include "app/dialogs/SizeBoxes.h"
#include "core/MessageBox.h"
#include "core/settings/groups/MatSettings.h"
#include "ui/Dialog.h"
#include "ui/RefuseValue.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlListView.h"
#include "workspace/VyrnCustomMat.h"

namespace Text {
constexpr TextId kSavedSizes{1163}, kSizeNameMissing{3169}, kAskReplaceSize{3170};
}  // namespace Text

namespace {

class SizeDialog : public CZR_Dialog {
 public:
  SizeDialog(MatSize size, Unit unit, const MatLimits& limits) : m_size(size), m_boxes(limits), m_firstUnit(unit) {}
  std::optional<MatSize> Ask(std::string_view layout) {
    return DoModal(layout) == Answer::kOk ? std::optional(m_size) : std::nullopt;
  }

 protected:
  void InitControls() override {
    AttachControls({{"eMtw"_code, &m_boxes.width}, {"eMth"_code, &m_boxes.height}});
    m_boxes.SetUp(m_size, m_firstUnit);
  }
  bool UpdateDataFromControls() override {
    const std::optional<MatSize> size = m_boxes.TakeSize();
    m_size = size.value_or(m_size);
    return size.has_value();
  }

  MatSize m_size;
  SizeBoxes m_boxes;

 private:
  Unit m_firstUnit;
};

class CZR_VyrnCustomMaterialSizeDialog : public SizeDialog {
 public:
  // The smallest and the largest material, in thousandths of an inch.
  CZR_VyrnCustomMaterialSizeDialog(MatSize size, Unit unit) : SizeDialog(size, unit, {{2000, 2000}, {40000, 40000}}) {}
};

class CZR_VyrnCustomMatSizeDialog : public SizeDialog {
 public:
  CZR_VyrnCustomMatSizeDialog(MatSize size, Unit unit) : SizeDialog(size, unit, ZR_MatLimits()) {}

  bool OnCommand(Code command) override {
    if (command == m_units.GetCode()) {
      m_boxes.SetUnit(kOffered[m_units.GetCurSel()]);
    } else if (command == m_remove.GetCode()) {
      Remove(m_list.GetSelectedItem());
    } else if (command == m_removeAll.GetCode()) {
      m_named.clear();
      FillSizeList();
    } else if (command == m_save.GetCode() || command == m_list.GetCode()) {
      EnableControls();
    } else {
      return SizeDialog::OnCommand(command);
    }
    return true;
  }

 private:
  static constexpr Unit kOffered[] = {Unit::Inch, Unit::Centimetre, Unit::Millimetre};

  void InitControls() override {
    SizeDialog::InitControls();
    AttachControls({{"mUni"_code, &m_units},
                    {"cSav"_code, &m_save},
                    {"eNam"_code, &m_name},
                    {"lvSz"_code, &m_list},
                    {"bRem"_code, &m_remove},
                    {"bRma"_code, &m_removeAll}});
  }

  void SetupControls() override {
    m_units.SetItems({"inches", "cm", "mm"});
    m_units.SetCurSel(int(std::ranges::find(kOffered, m_boxes.GetUnit()) - kOffered));
    m_list.SetColumns({{CZR_String(Text::kSavedSizes), 400}});
    m_list.m_OnDeleteKey.Add([this](int row) { Remove(row); });
    FillSizeList();
  }

  void FillSizeList() {
    std::vector<CZR_ListViewRow> rows;
    for (const CZR_VyrnCustomMat& mat : m_named) rows.push_back({{{mat.GetTitle()}}});
    m_list.SetRows(std::move(rows));
    EnableControls();
  }

  void EnableControls() {
    m_name.Enable(m_save.GetCheck());
    m_remove.Enable(m_list.GetSelectedItem() >= 0);
    m_removeAll.Enable(!m_named.empty());
  }

  void Remove(int row) {
    if (row < 0) return;
    m_named.erase(m_named.begin() + row);
    FillSizeList();
  }

  bool UpdateDataFromControls() override {
    return SizeDialog::UpdateDataFromControls() &&
           (!m_save.GetCheck() || SaveAs(CZR_String(ZR_Trim(m_name.GetText()))));
  }

  bool SaveAs(const CZR_String& name) {
    CZR_MessageBox box{.flags = ZR_MB_OK | ZR_MB_ICONERROR, .title = CZR_String(Text::kInvalidValue)};
    if (name.empty()) {
      box.text = CZR_String(Text::kSizeNameMissing);
      box.Show();
      m_name.SetFocus();
      return false;
    }
    auto mat = std::ranges::find_if(m_named, [&](const auto& named) { return ZR_IsEqualNoCase(named.name, name); });
    if (mat == m_named.end()) {
      mat = m_named.insert(mat, {name});
    } else {
      box.flags = ZR_MB_YESNO | ZR_MB_ICONWARNING;
      box.text = ZR_FormatText(CZR_String(Text::kAskReplaceSize), name);
      if (box.Show() != Answer::kOk) return false;
    }
    mat->size = m_size;
    mat->unit = m_boxes.GetUnit();
    ZR_Settings<MatSettings>().last_mat_custom = mat->name;
    return true;
  }

  std::vector<CZR_VyrnCustomMat>& m_named = ZR_CustomMats().mats;
  CZR_ControlDropList m_units;
  CZR_ControlCheckBox m_save;
  CZR_ControlEditBox m_name;
  CZR_ControlListView m_list;
  CZR_ControlButton m_remove, m_removeAll;
};

}  // namespace

std::optional<MatSize> ZR_AskForMatSize(MatSize size, Unit unit) {
  return CZR_VyrnCustomMatSizeDialog(size, unit).Ask("CZRNS_VyrnCustomMatSizeWindowController");
}

std::optional<MatSize> ZR_AskForMaterialSize(MatSize size, Unit unit) {
  return CZR_VyrnCustomMaterialSizeDialog(size, unit).Ask("CZRNS_VyrnCustomMaterialSizeWindowController");
}
