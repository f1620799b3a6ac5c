// The cutters that this edition of the program offers: a row each.
#pragma once

#include <span>

#include "core/settings/SetupFiles.h"
#include "core/text/String.h"

struct CutterBrand {
  const char* company;    // as users read it
  const char* shortName;  // in files
  int id, subId;          // in files, too; makers that share an id are one family
  std::span<const char* const> models;
};

class CZR_VyrnCutter {
 public:
  explicit CZR_VyrnCutter(const CutterBrand& brand, std::size_t model = 0) : m_brand(brand), m_model(model) {}

  const CutterBrand& GetBrand() const { return m_brand; }
  CZR_String GetCompanyName() const { return m_brand.company; }
  std::size_t GetModelIndex() const { return m_model; }
  CZR_String GetModelName() const { return m_brand.models[m_model]; }
  bool SelectModelByName(std::string_view name);  // false: it has no such model, and stays with its own

 private:
  const CutterBrand& m_brand;
  std::size_t m_model;
};

// They live as long as the program, each once: the user's choice of a model is kept in them.
std::span<CZR_VyrnCutter> ZR_GetCatalogue(InstallerBundle bundle);
