#include "app/dialogs/VyrnProjectInfoDialog.h"

#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/style/ColorTally.h"
#include "document/undo/UndoManager.h"
#include "draw/DrawContext.h"
#include "generators/stones/Tally.h"
#include "text/dialogs/VyrnProjectInfoPane_Fonts.h"
#include "ui/color/Swatch.h"
#include "ui/controls/ControlTab.h"
#include "ui/controls/ControlTextViewBox.h"

namespace Text {
constexpr TextId kShapesColumn{22020}, kSizeColumn{22021}, kStonesColumn{22022};
}  // namespace Text

namespace {

class CZR_VyrnProjectInfoPane_Notes : public CZR_Dialog {
 public:
  explicit CZR_VyrnProjectInfoPane_Notes(CZR_VyrnProjectHelp& about) : m_about(about) {}

  void FocusTitle() { m_title.SetFocus(); }

  // False: nothing was changed.
  bool Store() {
    bool isChanged = false;
    for (Field& field : m_fields) {
      if (field.control.GetText() == field.shown) continue;
      field.text = field.control.GetText();
      isChanged = true;
    }
    return isChanged;
  }

 private:
  struct Field {
    Code code;
    CZR_Control& control;
    CZR_String& text;
    CZR_String shown{};  // the text as its control gives it back, which may end its lines in another way
  };

  void InitControls() override {
    for (Field& field : m_fields) {
      AttachControls({{field.code, &field.control}});
      field.control.SetText(field.text);
      field.shown = field.control.GetText();
    }
  }

  CZR_VyrnProjectHelp& m_about;
  CZR_ControlEditBox m_title, m_author, m_email, m_website;
  CZR_ControlTextViewBox m_notes;
  Field m_fields[5] = {{"eTit"_code, m_title, m_about.title},
                       {"eAut"_code, m_author, m_about.author},
                       {"eEml"_code, m_email, m_about.email},
                       {"eWeb"_code, m_website, m_about.website},
                       {"eNot"_code, m_notes, m_about.notes}};
};

ZR_LVITEM MakeColorCell(unsigned packed) {
  constexpr long kSide = 16;
  CZR_Color color;
  color.SetPacked(packed);
  CZR_DrawContext patch;
  patch.CreateSurface(kSide, kSide, SurfaceKind::Argb);
  ZR_DrawColorPatch(patch, patch.GetRect(), color);
  return {.text = ZR_FormatText("%02X %02X %02X", packed & 255, packed >> 8 & 255, packed >> 16 & 255),
          .picture = std::make_shared<CZR_Image>(patch.CreateImage())};
}

class CZR_VyrnProjectInfoPane_Colors : public TallyPane {
 public:
  explicit CZR_VyrnProjectInfoPane_Colors(const CZR_VyrnDocument& document)
      : TallyPane(document, {{CZR_String(Text::kColor), 300}, {CZR_String(Text::kShapesColumn)}}) {}

 private:
  long Count(Roots roots, std::vector<CZR_ListViewRow>& rows) const override {
    ColorTally tally;
    for (const CZR_VyrnObject* const root : roots) ZR_CountObjectColors(*root, tally);
    for (const auto& [color, count] : tally) rows.push_back({{MakeColorCell(color), {std::to_string(count)}}});
    return std::ssize(tally);
  }
};

class CZR_VyrnProjectInfoPane_Rhinestones : public TallyPane {
 public:
  explicit CZR_VyrnProjectInfoPane_Rhinestones(const CZR_VyrnDocument& document)
      : TallyPane(
            document,
            {{CZR_String(Text::kColor), 200}, {CZR_String(Text::kSizeColumn)}, {CZR_String(Text::kStonesColumn)}}) {}

 private:
  long Count(Roots roots, std::vector<CZR_ListViewRow>& rows) const override {
    CZR_VyrnRhinestoneTally tally;
    for (const CZR_VyrnObject* const root : roots) ZR_TallyStones(*root, tally);
    long total = 0;
    for (const auto& [color, sizes] : tally) {
      for (const auto& [size, count] : sizes) {
        rows.push_back({{MakeColorCell(color), {ZR_FormatText("%.2f mm", size)}, {std::to_string(count)}}});
        total += count;
      }
    }
    return total;
  }
};

class CZR_VyrnProjectInfoDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnProjectInfoDialog(CZR_VyrnDocument& document) : m_document(document) {}

 private:
  void InitControls() override { AttachControls({{"tbPr"_code, &m_tabs}}); }

  void SetupControls() override {
    m_tabs.AddTab(m_notes, "CZRNS_VyrnProjectInfoNotesViewController");
    m_tabs.AddTab(m_colors, "CZRNS_VyrnProjectInfoColorsViewController");
    m_tabs.AddTab(m_fonts, CZR_VyrnProjectInfoPane_Fonts::kLayout);
    m_tabs.AddTab(m_stones, "CZRNS_VyrnProjectInfoRhinestonesViewController");
    m_tabs.SelectTab(0);
    m_notes.FocusTitle();
  }

  bool UpdateDataFromControls() override {
    if (!m_notes.Store()) return true;
    m_document.GetUndoManager().MarkChanged();
    m_document.GetUndoManager().Autosave();
    m_document.Changed(Change::Documents);
    return true;
  }

  CZR_VyrnDocument& m_document;
  CZR_ControlTab m_tabs;
  CZR_VyrnProjectInfoPane_Notes m_notes{m_document.projectHelp};
  CZR_VyrnProjectInfoPane_Colors m_colors{m_document};
  CZR_VyrnProjectInfoPane_Fonts m_fonts{m_document};
  CZR_VyrnProjectInfoPane_Rhinestones m_stones{m_document};
};

}  // namespace

void ZR_ShowProjectInfo(CZR_VyrnDocument& document) {
  CZR_VyrnProjectInfoDialog(document).DoModal("CZRNS_VyrnProjectInfoWindowController");
}
