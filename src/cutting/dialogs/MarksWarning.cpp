#include "cutting/dialogs/MarksWarning.h"

#include "cutting/dialogs/CutSession.h"
#include "cutting/models/VyrnCutterList.h"
#include "ui/Dialog.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kDoNotFit{27031}, kPastLeft{27032}, kPastTop{27033}, kPastRight{27034}, kPastBottom{27035};
}  // namespace Text

namespace {

// Empty: they fit.
CZR_String DescribeOverhang(const CZR_DoubleRect& past, const UnitInfo& unit) {
  constexpr double kLeast = 0.002;  // inches: no printer is truer
  CZR_String lines;
  for (const auto& [inches, text] : {std::pair(past.left, Text::kPastLeft),
                                     {past.top, Text::kPastTop},
                                     {past.right, Text::kPastRight},
                                     {past.bottom, Text::kPastBottom}}) {
    if (inches > kLeast) lines += "\n" + ZR_FormatText(CZR_String(text), inches * unit.perInch, unit.name);
  }
  return lines;
}

class MarksWarning : public CZR_Dialog {
 public:
  explicit MarksWarning(const CZR_String& overhang) : m_overhang(overhang) {}
  bool Run() { return DoModal("CZRNS_VyrnWarnRegMarksOutBoundsWindowController") == "ok  "_code; }

 private:
  void InitControls() override {
    AttachControls({{"sTxt"_code, &m_text}, {"xSet"_code, &m_settings}});
    m_text.SetText(ZR_FormatText(CZR_String(Text::kDoNotFit), m_overhang));
    const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
    m_settings.Show(cutter && ZR_HasCutDialog(*cutter, CutDialog::Settings) &&
                    HasAny(cutter->GetTraits().dialogGroups, DialogGroups::Marks));
  }

  const CZR_String m_overhang;
  CZR_Control m_text, m_settings;
};

}  // namespace

bool ZR_AgreesToMarks(const BuiltMarks& marks, const CZR_DoubleRect& printable, CZR_VyrnWorkspaceUI& workspace) {
  if (marks.isFixedSheet) return true;
  const UnitInfo& unit = ZR_GetUnitInfo(ZR_GetDisplayUnit(workspace));
  const CZR_String overhang = DescribeOverhang(marks.GetOverhang(printable), unit);
  return overhang.empty() || MarksWarning(overhang).Run();
}
