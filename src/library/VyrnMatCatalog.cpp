/*
 * Fills two tables with blanks and their sizes when they are missing, and looks sizes up in them
 * by name and view.
 */
#include "library/VyrnMatCatalog.h"

CZR_VyrnMatCatalog::CZR_VyrnMatCatalog(Database& database) : m_database(database) {
  if (database.HasTable("mat_sz")) return;
  // One transaction covers both tables, because the test above asks for mat_sz alone.
  const Database::Transaction step(database);
  for (const char* const statement : {
           "CREATE TABLE mats ('mat_id' INTEGER NOT NULL, 'name' VARCHAR(255) NOT NULL, "
           "'vsz' INTEGER (255) NOT NULL, PRIMARY KEY(mat_id,name))",
           "CREATE TABLE mat_sz ('mat_id' INTEGER NOT NULL, 'v' VARCHAR(255) NOT NULL, 'sz' VARCHAR(255) NOT NULL, "
           "'w' REAL NOT NULL, 'h' REAL NOT NULL, PRIMARY KEY(mat_id,sz))",
           "INSERT OR REPLACE INTO mats (mat_id, name, vsz) VALUES (0,'Shorts',1), (1,'Sneakers',3), (2,'T-shirt',1)",
           "INSERT OR REPLACE INTO mat_sz (mat_id, v, sz, w, h) VALUES "
           "(0,'Front/Back','Small',8,11), (0,'Front/Back','Medium',10,12), (0,'Front/Back','Large',12,14), "
           "(1,'Side','9',8,11), (1,'Top','8',10,12), (2,'Front/Back','Small',8,11), (2,'Front/Back','Medium',10,12)",
       })
    database.Run(statement);
}

// The name must match as a whole, the view just in part: "T-shirt" with "Front" gives Small, 8 by
// 11, and Medium, 10 by 12. An empty view matches each size of the mat. The order by rowid keeps
// sizes as they were entered, Small before Large, and not by the alphabet.
std::vector<CZR_VyrnCanvasMatSize> CZR_VyrnMatCatalog::GetSizes(std::string_view title, std::string_view view) const {
  std::vector<CZR_VyrnCanvasMatSize> sizes;
  m_database.Run(
      "SELECT sz,w,h FROM mat_sz JOIN mats ON mats.mat_id=mat_sz.mat_id WHERE mats.name=? AND mat_sz.v LIKE ? "
      "ORDER BY mat_sz.rowid",
      {title, "%" + std::string(view) + "%"}, [&](const Database::Row& row) {
        sizes.push_back({row.GetText(0), row.GetDouble(1), row.GetDouble(2)});
      });
  return sizes;
}
