// One window serves the four image effects: its layout has the controls of all, and a table says which are whose.
#include "canvas/preview/VyrnControlObjectPreview.h"
#include "core/settings/groups/OutlineSettings.h"
#include "core/threads/Job.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "raster/ImageEffects.h"
#include "raster/dialogs/ImageCommands.h"
#include "raster/dialogs/ListTexts.h"
#include "ui/FieldsDialog.h"
#include "ui/controls/ControlButton.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kBlackWhite{12001}, kBrightness{12002}, kGrayscale{12003}, kHalftone{12004};
// The first items of lists.
constexpr TextId kGreyMethods{12100}, kDitherMethods{12110}, kMatrices{12120}, kPatterns{12130};
constexpr TextId kHalftoneTypes{12140}, kKernels{12150};
}  // namespace Text

namespace {

using Settings = CZR_VyrnImageFxSettings;
using enum ImageEffect;

constexpr Code kUpdatePreview = "bUpd"_code;

// These conditions decide which lists are shown for the current settings. They are plain
// functions, so that the constexpr table below can point to them.
bool Always(const Settings&) { return true; }
bool IsOrdered(const Settings& settings) { return settings.ditherMethod == DitherMethod::Ordered; }
bool IsAverage(const Settings& settings) { return settings.greyMethod == GreyMethod::Average; }
// In the grayscale window dithering belongs to the average method, so matrix and pattern need both
// conditions.
bool IsOrderedAverage(const Settings& settings) { return IsAverage(settings) && IsOrdered(settings); }
bool IsDithering(const Settings& settings) { return settings.halftoneType == Settings::Dithering; }
// The exact opposite of IsDithering, so the halftone window shows either the kernel or the matrix
// with its pattern.
bool IsDiffusing(const Settings& settings) { return !IsDithering(settings); }

// A slider and a number box that edit the same setting. Both ends of the range can be reached.
struct SliderRow {
  ImageEffect effect;
  int Settings::*value;
  Code label, slider, box;
  int min, max;
};
constexpr SliderRow kSliders[] = {
    {BlackWhite, &Settings::threshold, "sThr"_code, "slTh"_code, "eThr"_code, 0, 255},
    {Brightness, &Settings::brightness, "sBri"_code, "slBr"_code, "eBri"_code, -100, 100},
    {Brightness, &Settings::contrast, "sCon"_code, "slCn"_code, "eCon"_code, -100, 100},
    {Grayscale, &Settings::levels, "sMax"_code, "slMx"_code, "eMax"_code, 2, 255},
};

// The members behind the lists have different types, which one pointer to member could not cover.
// A function for each member gives the table a single type.
template <auto kMember>
ListItem Item(Settings& settings) {
  return settings.*kMember;
}

// The texts of a list are numbered from `items` on, so 5 items from 12110 end at 12114. `count`
// must not run into the next list.
struct ListRow {
  ImageEffect effect;
  ListItem (*item)(Settings& settings);
  Code label, list;
  TextId items;
  int count;
  bool (*isShown)(const Settings& settings);
};
// Codes such as mMat and mTyp occur under several effects. That works because a window adds the
// rows of one effect, and within an effect no code comes twice.
constexpr ListRow kLists[] = {
    {BlackWhite, Item<&Settings::ditherMethod>, "sDit"_code, "mDit"_code, Text::kDitherMethods, 5, Always},
    {BlackWhite, Item<&Settings::matrix>, "sMat"_code, "mMat"_code, Text::kMatrices, 3, IsOrdered},
    {BlackWhite, Item<&Settings::pattern>, "sPat"_code, "mPat"_code, Text::kPatterns, 4, IsOrdered},
    {Grayscale, Item<&Settings::greyMethod>, "sTyp"_code, "mTyp"_code, Text::kGreyMethods, 8, Always},
    {Grayscale, Item<&Settings::ditherMethod>, "sDit"_code, "mDit"_code, Text::kDitherMethods, 5, IsAverage},
    {Grayscale, Item<&Settings::matrix>, "sMat"_code, "mMat"_code, Text::kMatrices, 3, IsOrderedAverage},
    {Grayscale, Item<&Settings::pattern>, "sPat"_code, "mPat"_code, Text::kPatterns, 4, IsOrderedAverage},
    {Halftone, Item<&Settings::halftoneType>, "sTyp"_code, "mTyp"_code, Text::kHalftoneTypes, 2, Always},
    {Halftone, Item<&Settings::kernel>, "sDif"_code, "mDif"_code, Text::kKernels, 3, IsDiffusing},
    {Halftone, Item<&Settings::matrix>, "sMat"_code, "mMat"_code, Text::kMatrices, 3, IsDithering},
    {Halftone, Item<&Settings::pattern>, "sPat"_code, "mPat"_code, Text::kPatterns, 4, IsDithering},
};

// Filters when it is painted: all the steps that a slider has made since then cost one run.
class CZR_VyrnControlImageFxPreview : public CZR_VyrnControlObjectPreviewScrollable {
 public:
  explicit CZR_VyrnControlImageFxPreview(CZR_VyrnImageFx& effect) : m_effect(effect) {}

  // Just notes the settings and asks for a repaint; the filter itself runs in Paint.
  void ShowWith(const Settings& settings) {
    m_wanted = settings;
    Redraw();
  }
  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override {
    // Repaints with unchanged settings, as after scrolling, skip the filter. Both are empty at
    // first, so nothing is filtered before ShowWith is called.
    if (m_wanted != m_shown) {
      m_shown = m_wanted;
      // Comes before the base class paints, so that DrawOver finds the new results.
      m_effect.Preview(*m_shown);
    }
    CZR_VyrnControlObjectPreviewScrollable::Paint(context, dirty);
  }

 protected:
  void DrawOver(CZR_DrawContext& context) const override {
    GetFit().Draw(context, [&] { m_effect.DrawResults(context); });
  }

 private:
  // Belongs to the dialog, which must keep it alive as long as this control.
  CZR_VyrnImageFx& m_effect;
  std::optional<Settings> m_wanted, m_shown;  // none: the pictures as they are
};

// The document changes only on OK.
class CZR_VyrnImageFxDialog : public FieldsDialog {
 public:
  CZR_VyrnImageFxDialog(CZR_VyrnPage& page, ImageEffect kind) : m_page(page), m_kind(kind), m_effect(kind) {
    page.NumberObjects();
    // The objects are gathered once, here. The preview, the final run and the commit all work on
    // this set, whatever happens to the selection later.
    m_effect.AddObjects(page.GetSelection().GetObjects());
  }

  bool OnCommand(Code command) override {
    if (command == m_zoomIn.GetCode()) {
      m_preview.ZoomIn();
    } else if (command == m_zoomOut.GetCode()) {
      m_preview.ZoomOut();
    } else if (command == m_zoomFit.GetCode()) {
      m_preview.ZoomToFit();
    } else if (command == kUpdatePreview) {
      // Lets the user ask for a preview while the automatic one is off.
      m_preview.ShowWith(m_settings);
    } else {
      return FieldsDialog::OnCommand(command);
    }
    return true;
  }

 protected:
  void InitControls() override {
    AttachControls(
        {{"uPrv"_code, &m_preview}, {"bZmi"_code, &m_zoomIn}, {"bZmo"_code, &m_zoomOut}, {"bZmf"_code, &m_zoomFit}});
    AddCheck("cUpd"_code, m_isAutomatic);
    // Of the controls in the shared layout, those of the current effect alone are bound to
    // settings.
    for (const SliderRow& row : kSliders)
      if (row.effect == m_kind) AddRow(row);
    for (const ListRow& row : kLists)
      if (row.effect == m_kind) AddRow(row);
  }

  void SetupControls() override {
    SetTitle(GetTitle());
    m_zoomIn.SetImage("tool_zoom.svg");
    m_zoomOut.SetImage("tool_zoomout.svg");
    m_zoomFit.SetImage("zoomfit.svg");
    m_preview.SetArea(m_effect.GetBounds());
    // Shows the first preview if updates are automatic; otherwise the pictures stay as they are
    // until the button is pressed. The code passed is ignored.
    OnValueChanged(0);
  }

  void OnValueChanged(Code) override {
    if (m_isAutomatic) m_preview.ShowWith(m_settings);
  }

  bool UpdateDataFromControls() override {
    const auto apply = [this](CZR_VyrnProgress& progress) { return m_effect.Apply(m_settings, progress); };
    // The fields are read first, so the job runs with checked values. If the job does not finish,
    // neither the stored setting nor the document has been touched, and the window is not
    // confirmed.
    if (!FieldsDialog::UpdateDataFromControls() || ZR_RunJob(GetTitle(), apply) != JobEnd::Done) return false;
    ZR_Settings<OutlineSettings>().fx_auto_update = m_isAutomatic;
    EditScope edit(m_page.GetDocument(), GetTitle());
    // The objects must be recorded before CommitToObjects changes them, or undoing would have no
    // earlier state to return to.
    edit.GetAction().RecordObjects(m_effect.GetObjects());
    m_page.GetSelection().Clear();
    m_effect.CommitToObjects();
    edit.Commit();
    return true;
  }

 private:
  CZR_String GetTitle() const {
    constexpr TextId kTitles[] = {Text::kBlackWhite, Text::kBrightness, Text::kGrayscale, Text::kHalftone};
    // The titles must stand in the order of ImageEffect, counted from BlackWhite: an effect two
    // places after it gets the third title, that for grayscale.
    return CZR_String(kTitles[int(m_kind) - int(BlackWhite)]);
  }

  void AddRow(const SliderRow& row) {
    int& number = m_settings.*row.value;
    // The slider and the box share this value, so both read and write the same number. Fractions
    // are cut off: 12.7 is stored as 12.
    const FieldValue value([&number] { return number; },
                           [&number](double next) {
                             number = static_cast<int>(next);
                             return true;
                           });
    const double min = row.min, max = row.max;
    // The slider and the box get the same limits; with different ones, the box could take a number
    // that the slider cannot show.
    AddSlider(row.slider, value, row.min, row.max);
    AddNumber(row.box, value, {.min = min, .max = max, .decimals = 0, .least = min, .most = max, .reverts = true});
    // Slider rows have no condition of their own, unlike list rows, so they are shown whenever
    // their effect is.
    for (const Code code : {row.label, row.slider, row.box}) ShowWhen(code, [] { return true; });
  }

  void AddRow(const ListRow& row) {
    AddList(row.list, row.item(m_settings), ZR_TextsFrom(row.items, row.count));
    // The condition keeps a reference to the row, so rows must outlive the window, as those in
    // kLists do. It looks at the settings anew when called, so one list can show or hide another.
    for (const Code code : {row.label, row.list}) ShowWhen(code, [this, &row] { return row.isShown(m_settings); });
  }

  // Read when the window is built and stored again on OK, so cancelling forgets a change of the
  // tick.
  bool m_isAutomatic = ZR_Settings<OutlineSettings>().fx_auto_update;
  CZR_VyrnPage& m_page;
  ImageEffect m_kind;
  // Must stay declared before m_preview, which is built with a reference to it and is destroyed
  // first.
  CZR_VyrnImageFx m_effect;
  Settings m_settings;
  CZR_VyrnControlImageFxPreview m_preview{m_effect};
  CZR_ControlButton m_zoomIn, m_zoomOut, m_zoomFit;
};

// `effect` is the `arg` of the command's row, turned back into an ImageEffect. There must be a
// current page.
void ShowDialog(CZR_VyrnWorkspaceUI& workspace, long effect) {
  CZR_VyrnImageFxDialog(*workspace.GetCurrentPage(), ImageEffect(effect)).DoModal("CZRNS_VyrnImageFxWindowController");
}

}  // namespace

Commands ZR_ImageCommands() {
  // Static, so that the rows still exist after the function returns. All four run the same
  // function and differ in the effect passed as `arg`.
  static constexpr Command rows[] = {
      {.code = "mIbr"_code, .run = ShowDialog, .enabled = NeedsSelection, .arg = long(Brightness)},
      {.code = "mIbw"_code, .run = ShowDialog, .enabled = NeedsSelection, .arg = long(BlackWhite)},
      {.code = "mIgr"_code, .run = ShowDialog, .enabled = NeedsSelection, .arg = long(Grayscale)},
      {.code = "mIhf"_code, .run = ShowDialog, .enabled = NeedsSelection, .arg = long(Halftone)},
  };
  return rows;
}
