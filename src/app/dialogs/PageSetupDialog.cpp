#include "app/dialogs/PageSetupDialog.h"

#include "core/text/SharedTexts.h"
#include "core/threads/Job.h"
#include "document/VyrnDocument.h"
#include "document/cut/CutPlan.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kPortrait{22013}, kLandscape{22014}, kNoPrinterItem{22015};
}  // namespace Text

PageSetupDialog::PageSetupDialog(CZR_VyrnDocument& document)
    : FieldsDialog(ZR_GetDisplayUnit(document)), m_document(document) {
  const PageFormat kept = ZR_GetPageFormat(document);
  ZR_RunJob(CZR_String(Text::kAskingPrinters), [&](CZR_VyrnProgress&) {
    m_names = CZR_Printer::ListNames();
    const auto isThere = [this](const CZR_String& name) { return std::ranges::count(m_names, name) > 0; };
    m_printer.emplace(isThere(kept.printer) ? kept.printer : CZR_String());
    if (HasPrinters() && !isThere(m_printer->GetName())) m_printer.emplace(m_names.front());
    return true;
  });
  const bool isChosen = !kept.printer.empty() || document.GetCutPlan().paper;
  m_paper = m_printer->FindPaper(isChosen || !HasPrinters() ? kept.paperName : CZR_String());  // or the printer's own
  m_landscape = kept.landscape;
}

void PageSetupDialog::InitControls() {
  AttachControls({{"mPrn"_code, &m_printers}, {"mPap"_code, &m_papers}, {"sAre"_code, &m_printable}});
  AddList("mOri"_code, m_landscape, {Text::kPortrait, Text::kLandscape});
}

void PageSetupDialog::UpdateControlsFromData() {
  FieldsDialog::UpdateControlsFromData();
  m_printers.SetItems(HasPrinters() ? m_names : std::vector{CZR_String(Text::kNoPrinterItem)});
  m_printers.Enable(HasPrinters());
  if (HasPrinters()) m_printers.SetCurSel(int(std::ranges::find(m_names, m_printer->GetName()) - m_names.begin()));
  ShowPapers();
}

void PageSetupDialog::ShowPapers() {
  std::vector<CZR_String> titles;
  for (const CZR_Printer::Paper& paper : m_printer->GetPapers()) titles.push_back(paper.GetTitle());
  m_papers.SetItems(titles);
  m_papers.SetCurSel(int(m_paper));
  const CZR_DoubleRect area = GetFormat().printable;
  m_printable.SetText(ZR_SaySize(area.Width(), area.Height(), GetUnit()));
}

// The paper stays if the next printer has it, too.
void PageSetupDialog::ChoosePrinter(const CZR_String& name, const CZR_String& paper) {
  ZR_RunJob(CZR_String(Text::kAskingPrinters), [&](CZR_VyrnProgress&) {
    m_printer = CZR_Printer(name);
    return true;
  });
  m_paper = m_printer->FindPaper(paper);
}

bool PageSetupDialog::OnCommand(Code command) {
  if (command == m_printers.GetCode()) {
    ChoosePrinter(m_names[std::size_t(m_printers.GetCurSel())], GetFormat().paperName);
  } else if (command == m_papers.GetCode()) {
    m_paper = std::size_t(m_papers.GetCurSel());
  } else {
    return FieldsDialog::OnCommand(command);
  }
  ShowPapers();
  return true;
}

bool PageSetupDialog::UpdateDataFromControls() {
  if (!FieldsDialog::UpdateDataFromControls()) return false;
  ZR_SetPageFormat(m_document, GetFormat(), m_printer->MakeFormat(m_printer->FindPaper(""), false));
  return true;
}
