// The system's printers and the paper that pages are printed on. Lengths are inches.
#pragma once

#include <optional>
#include <vector>

#include "core/files/Path.h"
#include "geometry/Point.h"

class CZR_VyrnDocument;
class DocumentMat;

// As the paper lies: in landscape it is wider than high, and its margins are turned with it.
struct PageFormat {
  CZR_String printer{}, paperName{};  // as the system knows them; no printer: none has been chosen
  Point paper{8.5, 11};
  CZR_DoubleRect printable{0.25, 0.25, 8.25, 10.75};  // from the paper's top left corner
  bool landscape = false;

  // The sheet as it is fed with that mat; marks are built for this. A horizontal mat is fed upright, and so is its
  // sheet.
  PageFormat AsFed(const DocumentMat& mat) const;
  CZR_DoubleRect GetPrintableOnMat(const DocumentMat& mat) const;  // as the user sees the mat
  CZR_DoubleRect GetPaperOnMat(const DocumentMat& mat) const;
  friend bool operator==(const PageFormat&, const PageFormat&) = default;
};

// The paper that was chosen for the document; or else the material on its mat, if that is a sheet for printers; or else
// what the user's printer has by itself; without one, A4 for what is drawn in millimetres, and Letter for inches. Main
// thread.
PageFormat ZR_GetPageFormat(const CZR_VyrnDocument& document);
// Inches on the mat: what registration marks are placed in, and must lie within.
CZR_DoubleRect ZR_GetRoomForMarks(const CZR_VyrnDocument& document);
// Chooses the document's paper (`format`), and the printer with the paper that documents have until one is chosen for
// them (`usual`). The system's default printer stays as it is.
void ZR_SetPageFormat(CZR_VyrnDocument& document, const PageFormat& format, const PageFormat& usual);
void ZR_InitPageFormat();  // takes the default printer until the user has chosen one; asks it only once, as a job

// One printer and the papers that it takes.
class CZR_Printer {
 public:
  struct Paper {
    CZR_String name{};  // "iso_a4_210x297mm"
    Point size{};       // upright
    CZR_DoubleRect margins{0.25, 0.25, 0.25, 0.25};

    CZR_String GetTitle() const;  // "A4 (210 × 297 mm)"
  };

  // They wait for the system, so they are for workers. The empty name stands for the default printer, and stays empty
  // when there is none. A printer that names no papers has the usual ones.
  static std::vector<CZR_String> ListNames();
  explicit CZR_Printer(std::string_view name);

  const CZR_String& GetName() const { return m_name; }
  const std::vector<Paper>& GetPapers() const { return m_papers; }  // never none
  std::size_t FindPaper(std::string_view name) const;               // its default one, if it has no such paper
  PageFormat MakeFormat(std::size_t paper, bool landscape) const;
  static const std::vector<Paper>& GetUsualPapers();  // Letter, A4 and A3, in this order

 private:
  void AskSystem();

  CZR_String m_name, m_defaultPaper;
  std::vector<Paper> m_papers;
};

// For workers. None: the system has taken the job; or else what went wrong.
std::optional<CZR_String> ZR_SendToPrinter(const CZR_Path& pdf, const PageFormat& format, int copies,
                                           std::string_view title);
