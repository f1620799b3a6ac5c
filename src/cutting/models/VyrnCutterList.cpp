#include "cutting/models/VyrnCutterList.h"

#include <algorithm>
#include <utility>

#include "core/settings/PrefsManager.h"
#include "core/text/Ascii.h"
#include "core/xml/XmlReader.h"

namespace {

// Finds the cutter that the settings name. Two brands may have the same company: then the brand's own name decides, if
// the settings have it.
CZR_VyrnCutter* FindSaved(const CZR_VyrnCutterList& list, const CZR_PrefsManager& prefs, const std::string& brandKey,
                          std::string_view company) {
  CZR_String brand;
  CZR_VyrnCutter* const cutter = prefs.Get(brandKey, brand) ? list.FindByShortName(brand) : nullptr;
  return cutter ? cutter : list.FindByCompany(company);
}

std::string CutterKey(std::size_t index, const char* what) { return "cutter" + std::to_string(index) + what; }
}  // namespace

bool CZR_VyrnCutterList::Contains(const CZR_VyrnCutter& cutter) const {
  return std::ranges::find(m_cutters, &cutter) != m_cutters.end();
}

bool CZR_VyrnCutterList::SetCurrent(CZR_VyrnCutter* cutter) {
  if (cutter && !Contains(*cutter)) return false;
  m_current = cutter;
  return true;
}

bool CZR_VyrnCutterList::AddUnique(CZR_VyrnCutter& cutter) {
  if (Contains(cutter)) return false;
  const auto name = [](const CZR_VyrnCutter* each) { return ZR_Lower(each->GetCompanyName()); };
  m_cutters.insert(std::ranges::upper_bound(m_cutters, name(&cutter), {}, name), &cutter);
  return true;
}

bool CZR_VyrnCutterList::RemoveCutter(const CZR_VyrnCutter& cutter) {
  if (std::erase(m_cutters, &cutter) == 0) return false;
  m_current = GetAt(0);
  return true;
}

void CZR_VyrnCutterList::Clear() {
  m_cutters.clear();
  m_current = nullptr;
}

CZR_VyrnCutter* CZR_VyrnCutterList::FindByCompany(std::string_view company) const {
  const auto found = std::ranges::find_if(
      m_cutters, [&](const CZR_VyrnCutter* each) { return ZR_IsEqualNoCase(each->GetCompanyName(), company); });
  return found == m_cutters.end() ? nullptr : *found;
}

CZR_VyrnCutter* CZR_VyrnCutterList::FindByShortName(std::string_view name) const {
  const auto found = std::ranges::find(m_cutters, name, [](const auto* each) { return each->GetBrand().shortName; });
  return found == m_cutters.end() ? nullptr : *found;
}

std::optional<UnsavedFile> CZR_VyrnCutterList::SavePrefsAndPresets() const {
  std::optional<UnsavedFile> unsaved;
  for (const CZR_VyrnCutter* const cutter : m_cutters) {
    if (const WriteResult result = cutter->SavePrefs(); !result) unsaved = {cutter->GetPrefsFile(), result};
    if (const WriteResult result = cutter->SavePresets(); !result) unsaved = {cutter->GetPresetFolder(), result};
  }
  return unsaved;
}

CZR_VyrnCutter* CZR_VyrnCutterList::FindById(int id, int family) const {
  const auto found = std::ranges::find_if(m_cutters, [&](const CZR_VyrnCutter* each) {
    const BrandIds ids = each->GetBrand().ids;
    return ids.id == id && (family < 0 || ids.family == family);
  });
  return found == m_cutters.end() ? nullptr : *found;
}

void UserCutters::CopyBundleCutters() {
  for (CZR_VyrnCutter* const cutter : m_catalogue.GetCutters()) AddUnique(*cutter);
  SetCurrent(GetAt(0));
}

bool UserCutters::ReadInitCutterXml(const CZR_Path& file) {
  if (!file.FileExists()) return false;
  CZR_XmlReader reader;
  const bool isRead = reader.ParseFile(file) && !reader.GetRootElement().GetChildren().empty();
  if (isRead) {
    const XmlChildren children = reader.GetRootElement().GetChildren();
    const auto cutters = std::ranges::find(children, "cutters", &CZR_XmlElement::GetName);
    const XmlChildren chosen = cutters == children.end() ? XmlChildren(nullptr) : (*cutters).GetChildren();
    for (const CZR_XmlElement element : chosen) {
      if (element.GetName() != "cutter") continue;
      CZR_VyrnCutter* const cutter = m_catalogue.FindByCompany(element.GetAttribute("company").GetText());
      if (!cutter) continue;
      AddUnique(*cutter);
      SetCurrent(cutter);
    }
  }
  file.DeleteFile();
  return isRead;
}

void UserCutters::Load(const CZR_PrefsManager& prefs) {
  long count = 0;
  prefs.Get("total_cutters", count);
  CZR_String company;
  for (std::size_t i = 0; std::cmp_less(i, count) && prefs.Get(CutterKey(i, "_company"), company); ++i) {
    CZR_VyrnCutter* const cutter = FindSaved(m_catalogue, prefs, CutterKey(i, "_brand"), company);
    if (!cutter) continue;
    AddUnique(*cutter);
    CZR_String model;
    if (prefs.Get(CutterKey(i, "_model"), model)) cutter->SelectModelByName(model);
  }
  if (!prefs.Get("cutter_current", company)) return;
  if (CZR_VyrnCutter* const cutter = FindSaved(*this, prefs, "cutter_current_brand", company)) SetCurrent(cutter);
}

void UserCutters::Save(CZR_PrefsManager& prefs) {
  for (std::size_t i = 0; prefs.HasKey(CutterKey(i, "_company")); ++i) prefs.RemoveGroup(CutterKey(i, "_"));
  prefs.Set("total_cutters", GetCutters().size());
  for (std::size_t i = 0; i < GetCutters().size(); ++i) {
    prefs.Set(CutterKey(i, "_company"), GetAt(i)->GetCompanyName());
    prefs.Set(CutterKey(i, "_brand"), CZR_String(GetAt(i)->GetBrand().shortName));
    prefs.Set(CutterKey(i, "_model"), GetAt(i)->GetModelName());
  }
  prefs.RemoveKey("cutter_current");
  prefs.RemoveKey("cutter_current_brand");
  if (!GetCurrent()) return;
  prefs.Set("cutter_current", GetCurrent()->GetCompanyName());
  prefs.Set("cutter_current_brand", CZR_String(GetCurrent()->GetBrand().shortName));
}

CZR_VyrnCutterList& ZR_CutterCatalogue() {
  static CZR_VyrnCutterList catalogue;
  return catalogue;
}

UserCutters& ZR_UserCutters() {
  static UserCutters cutters(ZR_CutterCatalogue());
  return cutters;
}

void AddInstallerBundleCutters(CZR_VyrnCutterList& list) {
  for (CZR_VyrnCutter* const cutter : ZR_GetCatalogue(ZR_GetInstallerSetup().bundle)) list.AddUnique(*cutter);
}
