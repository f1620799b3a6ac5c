// The printing system: libcups tells of papers and margins, lp takes the jobs.
#include <cups/cups.h>

#include "core/platform/LateLibrary.h"
#include "core/platform/RunProgram.h"
#include "cutting/transports/Ports.h"
#include "print/Printer.h"

namespace Text {
constexpr TextId kNoPrintProgram{22010}, kJobRefused{22011};
}  // namespace Text

namespace {

constexpr double kPerInch = 2540;  // it counts hundredths of a millimetre

struct Cups : LateLibrary {
  Cups() : LateLibrary("libcups.so.2") {}
  ZR_LATE_FUNCTION(cupsGetNamedDest);
  ZR_LATE_FUNCTION(cupsFreeDests);
  ZR_LATE_FUNCTION(cupsCopyDestInfo);
  ZR_LATE_FUNCTION(cupsFreeDestInfo);
  ZR_LATE_FUNCTION(cupsGetDestMediaCount);
  ZR_LATE_FUNCTION(cupsGetDestMediaByIndex);
  ZR_LATE_FUNCTION(cupsFindDestDefault);  // cupsGetDestMediaDefault says Letter, whatever the queue has
  ZR_LATE_FUNCTION(ippGetString);
};

// A paper comes once for each way to print on it; its widest margins hold for all of them.
void AddPaper(std::vector<CZR_Printer::Paper>& papers, const cups_size_t& size) {
  const std::string_view name = size.media;
  if (name.starts_with("custom_min_") || name.starts_with("custom_max_")) return;  // limits, no papers
  if (std::min({size.left, size.top, size.right, size.bottom}) < 0) return;
  if (size.left >= size.width - size.right || size.top >= size.length - size.bottom) return;
  const auto known = std::ranges::find(papers, name, &CZR_Printer::Paper::name);
  CZR_Printer::Paper& paper =
      known != papers.end() ? *known : papers.emplace_back(CZR_String(name), Point(), CZR_DoubleRect());
  paper.size = {size.width / kPerInch, size.length / kPerInch};
  const CZR_DoubleRect old = paper.margins;
  paper.margins = {std::max(old.left, size.left / kPerInch), std::max(old.top, size.top / kPerInch),
                   std::max(old.right, size.right / kPerInch), std::max(old.bottom, size.bottom / kPerInch)};
}

}  // namespace

std::vector<CZR_String> CZR_Printer::ListNames() {
  std::vector<CZR_String> names;
  for (const CZR_VyrnDevicePort& port : ZR_ListPorts(PortKind::Printer, {})) names.push_back(port.name);
  return names;
}

CZR_Printer::CZR_Printer(std::string_view name) : m_name(name) {
  AskSystem();
  if (m_papers.empty()) m_papers = GetUsualPapers();
}

void CZR_Printer::AskSystem() {
  static const Cups cups;
  if (!cups) return;
  const CZR_String queue = m_name.substr(0, m_name.find('/'));  // "queue/instance" has the queue's papers
  cups_dest_t* const printer =
      cups.cupsGetNamedDest(CUPS_HTTP_DEFAULT, queue.empty() ? nullptr : queue.c_str(), nullptr);
  if (!printer) return;
  if (m_name.empty()) m_name = printer->name;
  if (cups_dinfo_t* const info = cups.cupsCopyDestInfo(CUPS_HTTP_DEFAULT, printer)) {
    cups_size_t size{};
    const int count = cups.cupsGetDestMediaCount(CUPS_HTTP_DEFAULT, printer, info, CUPS_MEDIA_FLAGS_DEFAULT);
    for (int i = 0; i < count; ++i) {
      if (cups.cupsGetDestMediaByIndex(CUPS_HTTP_DEFAULT, printer, info, i, CUPS_MEDIA_FLAGS_DEFAULT, &size))
        AddPaper(m_papers, size);
    }
    m_defaultPaper = cups.ippGetString(cups.cupsFindDestDefault(CUPS_HTTP_DEFAULT, printer, info, "media"), 0, nullptr);
    cups.cupsFreeDestInfo(info);
  }
  cups.cupsFreeDests(1, printer);
}

std::optional<CZR_String> ZR_SendToPrinter(const CZR_Path& pdf, const PageFormat& format, int copies,
                                           std::string_view title) {
  // A page that is fitted to the paper is cut in the wrong place; a cut goes through both sides of a sheet.
  const auto result = ZR_RunProgram(
      {"lp", "-d", format.printer, "-n", std::to_string(copies), "-t", CZR_String(title), "-o",
       "media=" + format.paperName, "-o", "print-scaling=none", "-o", "sides=one-sided", "--", pdf.GetPath()},
      std::chrono::seconds(60));
  if (!result) return CZR_String(Text::kNoPrintProgram);
  if (result->status == 0) return std::nullopt;
  return ZR_FormatText(CZR_String(Text::kJobRefused), format.printer, ZR_Trim(result->output));
}
