// The sizes of garments and other blanks, in tables beside the index of the mat templates.
#pragma once

#include "library/Database.h"

struct CZR_VyrnCanvasMatSize {
  CZR_String name{};
  double width = 0, height = 0;  // inches
};

class CZR_VyrnMatCatalog {
 public:
  explicit CZR_VyrnMatCatalog(Database& database);  // writes the tables if they are missing
  std::vector<CZR_VyrnCanvasMatSize> GetSizes(std::string_view title, std::string_view view) const;

 private:
  Database& m_database;
};
