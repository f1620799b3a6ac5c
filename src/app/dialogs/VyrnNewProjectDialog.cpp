#include "app/dialogs/VyrnNewProjectDialog.h"

#include "core/MessageBox.h"
#include "core/settings/groups/MatSettings.h"
#include "core/text/SharedTexts.h"
#include "workspace/MatSizes.h"
#include "workspace/VyrnCustomMat.h"

// The work areas of engravers.
static constexpr Code kWorkAreas[] = {"mSz9"_code, "mSz8"_code, "mSzJ"_code, "mSzA"_code, "mSzI"_code, "mSzM"_code,
                                      "mSzL"_code, "mSzN"_code, "mSzK"_code, "mSzC"_code, "mSzH"_code, "mSzE"_code};

void CZR_VyrnNewProjectDialog::InitControls() {
  AttachControls({{"eNam"_code, &m_name},
                  {"mSiz"_code, &m_sizes},
                  {"eWid"_code, &m_boxes.width},
                  {"eHei"_code, &m_boxes.height},
                  {"mOri"_code, &m_orientation},
                  {"mUni"_code, &m_units}});
}

void CZR_VyrnNewProjectDialog::SetupControls() {
  for (const std::span<const Code> group : {ZR_OfferedMats(), std::span<const Code>(kWorkAreas)}) {
    for (const Code command : group)
      m_items.push_back({CZR_String(ZR_GetMatPreset(command).name), ZR_GetMatPreset(command).size});
    m_items.emplace_back();
  }
  for (const CZR_VyrnCustomMat& mat : ZR_CustomMats().mats) m_items.push_back({mat.GetTitle(), mat.size, mat.name});
  m_items.emplace_back(CZR_String(Text::kCustomSize));
  for (const char* const ofMenus : {"&", "…"}) m_items.back().title.ReplaceAll(ofMenus, "");

  std::vector<CZR_String> titles;
  for (const Item& item : m_items) titles.push_back(item.title);
  m_sizes.SetItems(titles);
  m_orientation.SetItems({CZR_String(Text::kHorizontal), CZR_String(Text::kVertical)});
  m_units.SetItems({"Inches", "mm", "cm"});
}

void CZR_VyrnNewProjectDialog::UpdateControlsFromData() {
  m_name.SetText(m_project.name);
  m_name.SelectAllText();
  m_isHorizontal = m_project.mat.GetOrientation() == DocumentMat::Horizontal;
  m_boxes.SetUp(Turned(m_project.mat.GetMatSizeUnits()), m_project.unit);
  TurnLimits();
  SelectItemOfSize();
  m_orientation.SetCurSel(int(m_project.mat.GetOrientation()));
  m_units.SetCurSel(int(m_project.unit));
}

// Some cutters take a material that is much longer than wide.
void CZR_VyrnNewProjectDialog::TurnLimits() {
  m_boxes.SetLimits({Turned(ZR_MatLimits().smallest), Turned(ZR_MatLimits().largest)});
}

void CZR_VyrnNewProjectDialog::SelectItemOfSize() {
  const MatSize size = Turned(m_boxes.GetSize());
  const auto hasSize = [size](const Item& item) {
    return item.size == size &&
           (item.name.empty() || ZR_IsEqualNoCase(item.name, ZR_Settings<MatSettings>().last_mat_custom));
  };
  const auto custom = m_items.end() - 1;  // the last item stands for all other sizes
  const auto found = std::find_if(m_items.begin(), custom, hasSize);
  m_sizes.SetCurSel(int(found - m_items.begin()));
}

void CZR_VyrnNewProjectDialog::OnEditEnd(CZR_Control& control) {
  if (&control != &m_name && GetItem().size != Turned(m_boxes.GetSize())) SelectItemOfSize();
}

bool CZR_VyrnNewProjectDialog::OnCommand(Code command) {
  if (command == m_sizes.GetCode()) {
    if (GetItem().size) m_boxes.SetSize(Turned(*GetItem().size));
  } else if (command == m_orientation.GetCode()) {
    const MatSize seen = m_boxes.GetSize();
    m_isHorizontal = m_orientation.GetCurSel() == int(DocumentMat::Horizontal);
    TurnLimits();
    // What the boxes call the width is the side that runs down the mat.
    const bool mustSwap = m_isHorizontal ? seen.width > seen.height : seen.width < seen.height;
    if (mustSwap) m_boxes.Turn();
    SelectItemOfSize();
  } else if (command == m_units.GetCode()) {
    m_boxes.SetUnit(Unit(m_units.GetCurSel()));
  } else {
    return CZR_Dialog::OnCommand(command);
  }
  return true;
}

bool CZR_VyrnNewProjectDialog::UpdateDataFromControls() {
  m_project.name = CZR_String(ZR_Trim(m_name.GetText()));
  if (m_project.name.empty()) {
    ZR_MessageBoxById(Text::kNameMissing);
    m_name.SetFocus();
    return false;
  }
  const std::optional<MatSize> seen = m_boxes.TakeSize();
  if (!seen) return false;
  // A new size of the mat is also that of the material.
  if (const MatSize size = Turned(*seen); size != m_project.mat.GetMatSizeUnits()) m_project.mat.SetMatSizeUnits(size);
  const auto orientation = DocumentMat::Orientation(m_orientation.GetCurSel());
  m_project.mat.SetOrientation(orientation);
  ZR_KeepOrientation(orientation);
  m_project.unit = m_boxes.GetUnit();
  ZR_Settings<MatSettings>().last_mat_units = m_project.unit;
  if (!GetItem().name.empty()) ZR_Settings<MatSettings>().last_mat_custom = GetItem().name;
  return true;
}
