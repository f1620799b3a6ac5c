// The trace dialog's controls, and the settings behind them.
#include "trace/dialogs/VyrnAutotrace4Dialog.h"

#include "core/MessageBox.h"
#include "core/text/SharedTexts.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kThreshold{1033}, kColors{1034}, kMonochrome{1146}, kSingleColor{1231}, kColorLayers{1232};
constexpr TextId kHull{17002}, kForeground{17003}, kTolerance{17005};
constexpr TextId kResetMask{1439}, kFindForeground{1440}, kEditCrop{1441}, kEditMask{1442};
constexpr TextId kBadCorner{3017}, kBadDespeckle{3018}, kBadColorCount{3030};
}  // namespace Text

using Dialog = CZR_VyrnAutotrace4Dialog;
using Settings = CZR_VyrnTraceSettings;
using Preview = CZR_VyrnControlAutotrace4Preview;

namespace {

// What the dialog needs to know about a mode. The setter also checks the range, so `least` and
// `most` here should agree with the limits it applies.
struct ModeRow {
  TextId name;
  TextId valueLabel;
  long least, most;
  bool (Settings::*setValue)(long);  // null: the mode has no value
  TextId maskButton = Text::kResetMask;
  bool offersAlpha = false, hasMask = true;
};
// In the order of TraceMode.
constexpr ModeRow kModes[] = {
    {Text::kMonochrome, Text::kThreshold, 0, 255, &Settings::SetThresholdLevel, Text::kResetMask, true},
    {Text::kColorLayers, Text::kColors, 2, 255, &Settings::SetColorCount, Text::kResetMask, false, false},
    {Text::kSingleColor, Text::kTolerance, 0, 100, &Settings::SetColorTolerance},
    {Text::kHull, Text::kThreshold, 0, 255, &Settings::SetThresholdLevel, Text::kResetMask, true},
    {Text::kForeground, Text::kThreshold, 0, 255, nullptr, Text::kFindForeground},
};
// The mode's number is the row's index, and SetupControls fills the mode list from the same rows.
// A new mode therefore needs its row at the same place as in the enum.
const ModeRow& RowOf(const Settings& settings) { return kModes[int(settings.m_nMode)]; }

// An entry's place in the list is its index here, both when the selection is read and when it is
// set.
constexpr long kSamplingPercents[] = {100, 150, 200, 300};  // of the entries that the layout lists
constexpr std::chrono::milliseconds kSliderRest{250};

// Three characters are enough for the largest limit in use, 255.
void SetUpNumberBox(CZR_ControlEditBox& box, long least, long most) {
  box.SetFilter(EditFilter::Digits);
  box.SetMaxLength(3);
  box.AddSpinArrows(least, most, 1);
}

bool AcceptOrTell(bool accepted, TextId text) {
  if (!accepted) ZR_MessageBoxById(text);
  return accepted;
}

}  // namespace

Dialog::CZR_VyrnAutotrace4Dialog(CZR_VyrnWorkspaceUI& workspace, TraceDialogMemory& memory)
    : m_workspace(workspace),
      m_memory(memory),
      m_settings(memory.settings),
      m_settingsAtStart(memory.settings),
      m_run(memory.settings) {
  // High pass and resampling start afresh each time the dialog is made, whatever the last run left
  // behind.
  m_settings.m_bHighPass = false;
  m_settings.m_nSamplingPercent = kSamplingPercents[0];
  m_preview.m_OnColorHovered.Add([this](unsigned color) { OnColorHovered(color); });
  m_preview.m_OnColorPicked.Add([this](std::optional<unsigned> color) { OnColorPicked(color); });
}

// Gives false without opening the window if there is no source. The copy is taken after
// FindSource, so a cancelled dialog goes back to the memory as it was then, not as it was before
// the source was found. Any answer but OK counts as cancelling.
bool Dialog::Run() {
  if (!FindSource()) return false;
  const TraceDialogMemory before = m_memory;
  const bool isDone = DoModal("CZRNS_VyrnAutotraceWindowController") == Answer::kOk;
  if (!isDone) m_memory = before;
  return isDone;
}

// One row for each tick box: its code, its control and the value behind it. The value is a
// reference, so OnCommand can write through a row and UpdateControlStates can read from it. The
// final true marks switches that change the bitmap and so need the processing to run again.
std::array<Dialog::Switch, 9> Dialog::GetSwitches() {
  return {{{"cNod"_code, m_showNodes, m_settings.m_bShowNodes},
           {"cAlc"_code, m_useAlpha, m_settings.m_bUseAlpha, true},
           {"cDsp"_code, m_median, m_settings.m_bDespeckleMedian, true},
           {"cHpf"_code, m_highPass, m_settings.m_bHighPass, true},
           {"cLpf"_code, m_lowPass, m_settings.m_bLowPass, true},
           {"cAub"_code, m_breakApart, m_settings.m_bBreakApart},
           {"cImg"_code, m_addImage, m_settings.m_bIncludeImage},
           {"cBlk"_code, m_blackout, m_settings.m_bRemoveInnerPaths},
           {"cCon"_code, m_continue, m_memory.continues}}};
}

void Dialog::InitControls() {
  AttachControls({{"uPrv"_code, &m_preview},        {"uPlv"_code, &m_palette},       {"uPls"_code, &m_paletteFrame},
                  {"uAui"_code, &m_thumbnail},      {"bCol"_code, &m_matchColor},    {"bClp"_code, &m_hoveredColor},
                  {"sAui"_code, &m_sourceName},     {"sSiz"_code, &m_sourceSize},    {"sNod"_code, &m_nodeCount},
                  {"sAub"_code, &m_valueLabel},     {"sRgb"_code, &m_hoveredRgb},    {"sChc"_code, &m_pickHint},
                  {"sEsz"_code, &m_brushLabel},     {"sAup"_code, &m_staleNotice},   {"mMod"_code, &m_mode},
                  {"mSmp"_code, &m_resample},       {"mEdt"_code, &m_editMode},      {"mMsk"_code, &m_maskKind},
                  {"lAub"_code, &m_valueSlider},    {"lAlp"_code, &m_transparency},  {"eAub"_code, &m_value},
                  {"eAuc"_code, &m_corner},         {"eAud"_code, &m_despeckle},     {"eRdb"_code, &m_doubleLines},
                  {"eHpf"_code, &m_highPassRadius}, {"eLpf"_code, &m_lowPassRadius}, {"eEsz"_code, &m_brushSize},
                  {"bAui"_code, &m_chooseFile},     {"bBkg"_code, &m_background},    {"bMsk"_code, &m_updateMask},
                  {"bZmi"_code, &m_zoomIn},         {"bZmo"_code, &m_zoomOut},       {"bZmf"_code, &m_zoomFit},
                  {"bAup"_code, &m_updatePreview},  {"bAus"_code, &m_save},          {"ok  "_code, &m_ok}});
  // The tick boxes are attached from the same table that handles them, so a new one needs only a
  // row in GetSwitches.
  for (const Switch& row : GetSwitches()) AttachControls({{row.code, &row.box}});
}

void Dialog::SetupControls() {
  std::vector<CZR_String> modes;
  for (const ModeRow& row : kModes) modes.emplace_back(row.name);
  m_mode.SetItems(modes);
  for (CZR_ControlEditBox* box : {&m_value, &m_corner, &m_despeckle, &m_doubleLines}) SetUpNumberBox(*box, 0, 100);
  for (CZR_ControlEditBox* box : {&m_highPassRadius, &m_lowPassRadius}) SetUpNumberBox(*box, 0, 20);
  SetUpNumberBox(m_brushSize, 1, 100);
  m_transparency.SetRange(0, 100);
  m_zoomIn.SetImage("tool_zoom.svg");
  m_zoomOut.SetImage("tool_zoomout.svg");
  m_zoomFit.SetImage("zoomfit.svg");
  m_thumbnail.SetBackgroundColor(CZR_Color(StandardColor::White));
  const CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  // Offered only if there is a current page and it has a background picture to trace.
  m_background.Show(page && ZR_FindBackgroundPicture(*page));
  m_lowPassRadius.Show(false);
  m_staleNotice.Show(false);
}

void Dialog::UpdateControlsFromData() {
  m_mode.SetCurSel(int(m_settings.m_nMode));
  // The size must be in its box before OnBrushChanged below, which reads it back from there.
  m_brushSize.SetInt(m_memory.brushSize);
  m_highPassRadius.SetInt(m_settings.m_nHighPassRadius);
  m_lowPassRadius.SetInt(m_settings.m_nLowPassRadius);
  m_doubleLines.SetInt(m_settings.m_nDoubleLineTolerance);
  m_transparency.SetPos(m_settings.m_nOverlayAlpha);
  m_preview.SetOverlayAlpha(m_settings.m_nOverlayAlpha / 100.0);
  ShowValues(m_settings);
  OnBrushChanged();
  ShowSource();
  After({}, [this] { ShowFirstPreview(); });  // once the window is there
}

// The three boxes that Restore brings back.
void Dialog::ShowValues(Settings settings) {
  // The settings come as a copy, so the mode can be replaced without harm. GetModeValue then
  // answers for the mode now chosen: if the dialog opened in Monochrome and now shows ColorLayers,
  // the box gets the colour count from the start, such as 5, and not the threshold level of 127.
  settings.m_nMode = m_settings.m_nMode;
  m_value.SetInt(settings.GetModeValue());
  m_valueSlider.SetPos(settings.GetModeValue());
  m_corner.SetInt(settings.GetCornerThresholdPercent());
  // The box runs the other way from the setting: a size of 2 shows as 98, and TakeDespeckleSize
  // turns 98 back into 2.
  m_despeckle.SetInt(100 - settings.m_nDespeckleSize);
}

// Puts the old values into the boxes, then takes them from there as if they had been typed.
// Settings without one of these boxes, such as the mode and the switches, keep their present
// state.
void Dialog::Restore() {
  ShowValues(m_settingsAtStart);
  if (UpdateDataFromControls() && RefreshProcessing()) MarkPreviewStale();
}

// Fits the value controls, the mask button and the edit modes to the current mode. Ranges are set
// before values, so that a value meets the limits of its own mode. Editing and colour picking end
// here, as the new mode may not offer them.
void Dialog::ApplyModeLayout() {
  const ModeRow& row = RowOf(m_settings);
  m_valueLabel.SetText(CZR_String(row.valueLabel));
  m_value.SetRange(row.least, row.most);
  m_value.SetInt(m_settings.GetModeValue());
  m_valueSlider.SetRange(row.least, row.most);
  m_valueSlider.SetPos(m_settings.GetModeValue());
  m_updateMask.SetText(CZR_String(row.maskButton));
  std::vector<CZR_String> edits{CZR_String(Text::kNone), CZR_String(Text::kEditCrop)};
  // Selections are cast straight to Preview::EditMode, so the entries must keep its order. The
  // mask comes last, and leaving it out does not shift the others.
  if (row.hasMask) edits.emplace_back(Text::kEditMask);
  m_editMode.SetItems(edits);
  m_preview.SetEditMode(Preview::EditMode::None);
  ShowColorPicking(false);
}

// Shows, enables, ticks and selects the controls as the settings say.
void Dialog::UpdateControlStates() {
  const ModeRow& row = RowOf(m_settings);
  using Controls = std::initializer_list<CZR_Control*>;
  for (const Switch& each : GetSwitches()) each.box.SetCheck(each.value);
  for (CZR_Control* control : Controls{&m_valueLabel, &m_value, &m_valueSlider}) {
    // Foreground has no setter, so its value controls are greyed out.
    control->Enable(row.setValue);
    // While a colour is being picked, the hint and the hovered colour take the place of the value
    // controls.
    control->Show(!m_isPicking);
  }
  for (CZR_Control* control : Controls{&m_pickHint, &m_hoveredColor, &m_hoveredRgb}) control->Show(m_isPicking);
  for (CZR_Control* control : Controls{&m_brushLabel, &m_brushSize, &m_maskKind})
    control->Show(Preview::EditMode(m_editMode.GetCurSel()) == Preview::EditMode::DrawMask);
  m_highPassRadius.Enable(m_settings.m_bHighPass);
  m_lowPassRadius.Enable(m_settings.m_bLowPass);
  m_chooseFile.Enable(!m_isPicking && m_gathered.IsEmpty());
  m_updateMask.Show(row.hasMask);
  m_useAlpha.Show(row.offersAlpha);
  m_paletteFrame.Show(m_settings.m_nMode == TraceMode::ColorLayers);
  m_matchColor.Show(m_settings.m_nMode == TraceMode::SingleColor);
  m_matchColor.SetColor(CZR_Color(m_settings.m_nMatchColor));
  // The distance from the start of the array is the entry's index. The percent must be one from
  // the array; any other would give 4, one past the last entry.
  m_resample.SetCurSel(int(std::ranges::find(kSamplingPercents, m_settings.m_nSamplingPercent) - kSamplingPercents));
}

// The default threshold of 1 shows as 75, but storing 75 percent would make it 0.99975. Comparing
// percents first keeps the exact value when the box was not changed. An empty box counts as 0.
bool Dialog::TakeCornerThreshold() {
  const long percent = m_corner.GetInt().value_or(0);
  // The default lies between two percents, and stays what it is until another one is typed.
  return percent == m_settings.GetCornerThresholdPercent() ||
         AcceptOrTell(m_settings.SetCornerThreshold(percent), Text::kBadCorner);
}

bool Dialog::TakeDespeckleSize() {
  return AcceptOrTell(m_settings.SetDespeckleSize(100 - m_despeckle.GetInt().value_or(0)), Text::kBadDespeckle);
}

// Takes the boxes into the settings before a trace or after Restore. False means that a message
// has been shown and the caller should stop.
bool Dialog::UpdateDataFromControls() {
  const auto setValue = RowOf(m_settings).setValue;
  // An empty box becomes -1, which every setter refuses. In a mode without a setter, isValue is
  // false and that is no error.
  const bool isValue = setValue && (m_settings.*setValue)(m_value.GetInt().value_or(-1));
  // Only a bad colour count is reported. In the other modes a refused value is dropped, and the
  // next line puts the stored one back into the box.
  if (m_settings.m_nMode == TraceMode::ColorLayers && !AcceptOrTell(isValue, Text::kBadColorCount)) return false;
  m_value.SetInt(m_settings.GetModeValue());
  m_settings.m_nDoubleLineTolerance = m_doubleLines.GetInt().value_or(0);
  // Stops at the first refusal, so at most one message appears, and the despeckle size is not
  // taken after a bad corner threshold.
  return TakeCornerThreshold() && TakeDespeckleSize();
}

// The value and the filter radii shape the bitmap, so they run the processing again. The corner,
// despeckle and double line boxes matter only from the bitmap to the paths, so they just mark the
// preview as stale.
void Dialog::OnEditEnd(CZR_Control& control) {
  if (&control == &m_value) {
    m_valueSlider.SetPos(m_value.GetInt().value_or(0));
    OnValueChanged();
  } else if (&control == &m_corner) {
    if (TakeCornerThreshold()) MarkPreviewStale();
  } else if (&control == &m_despeckle) {
    if (TakeDespeckleSize()) MarkPreviewStale();
  } else if (&control == &m_doubleLines) {
    m_settings.m_nDoubleLineTolerance = m_doubleLines.GetInt().value_or(0);
    MarkPreviewStale();
  } else if (&control == &m_highPassRadius || &control == &m_lowPassRadius) {
    // Both radii are read whichever box was left; an empty one keeps its former radius.
    m_settings.m_nHighPassRadius = m_highPassRadius.GetInt().value_or(m_settings.m_nHighPassRadius);
    m_settings.m_nLowPassRadius = m_lowPassRadius.GetInt().value_or(m_settings.m_nLowPassRadius);
    RefreshProcessing();
  } else if (&control == &m_brushSize) {
    OnBrushChanged();
  }
}

// Tries the switches first, then the table of commands, and leaves what neither knows to the base
// class.
bool Dialog::OnCommand(Code command) {
  for (const Switch& row : GetSwitches()) {
    if (row.code != command) continue;
    // Stored before UpdateControlStates, which ticks the boxes from the settings and would
    // otherwise undo the click.
    row.value = row.box.GetCheck();
    UpdateControlStates();
    m_preview.Refresh();
    if (row.shapesBitmap) RefreshProcessing();
    return true;
  }
  // The lambdas capture nothing, so they convert to plain function pointers and the table can be
  // constexpr. Each gets the dialog as its argument instead.
  static constexpr std::pair<Code, void (*)(Dialog&)> kCommands[] = {
      {"bAui"_code, [](Dialog& d) { d.ChooseSourceFile(); }},
      {"bBkg"_code, [](Dialog& d) { d.TracePageBackground(); }},
      {"bAup"_code, [](Dialog& d) { d.StartPreviewTrace(); }},
      {"bAus"_code, [](Dialog& d) { d.ChooseSvgFile(); }},
      {Answer::kOk, [](Dialog& d) { d.StartFinalTrace(); }},
      {"bDef"_code, [](Dialog& d) { d.Restore(); }},
      {"bCol"_code, [](Dialog& d) { d.ShowColorPicking(!d.m_isPicking); }},
      {"bMsk"_code,
       [](Dialog& d) {
         // This button changes no setting, so the run is marked dirty before the processing is
         // asked for again.
         d.m_run.MarkDirty();
         d.RefreshProcessing();
       }},
      {"bZmf"_code, [](Dialog& d) { d.m_preview.Zoom(Preview::ZoomKind::Fit); }},
      {"bZmi"_code, [](Dialog& d) { d.m_preview.Zoom(Preview::ZoomKind::In); }},
      {"bZmo"_code, [](Dialog& d) { d.m_preview.Zoom(Preview::ZoomKind::Out); }},
      {"lAlp"_code, [](Dialog& d) { d.m_preview.SetOverlayAlpha(d.m_transparency.GetPos() / 100.0); }},
      {"lAub"_code, [](Dialog& d) { d.OnSliderMoved(); }},
      {"mEdt"_code, [](Dialog& d) { d.OnEditModeChanged(); }},
      {"mMod"_code, [](Dialog& d) { d.OnModeChanged(); }},
      {"mMsk"_code, [](Dialog& d) { d.OnBrushChanged(); }},
      {"mSmp"_code, [](Dialog& d) { d.OnResampleChanged(); }},
  };
  const auto found = std::ranges::find(kCommands, command, [](const auto& row) { return row.first; });
  if (found == std::end(kCommands)) return CZR_Dialog::OnCommand(command);
  found->second(*this);
  return true;
}

void Dialog::OnModeChanged() {
  const auto mode = TraceMode(m_mode.GetCurSel());
  // Stores the new mode and compares it with the old one in one step. Choosing the same mode again
  // does nothing, so an edit in progress is not ended.
  if (std::exchange(m_settings.m_nMode, mode) == mode) return;
  ApplyModeLayout();
  ShowFirstPreview();
}

void Dialog::OnEditModeChanged() {
  m_preview.SetEditMode(Preview::EditMode(m_editMode.GetCurSel()));
  // The brush controls are visible only while a mask is drawn, so they follow the edit mode.
  UpdateControlStates();
}

void Dialog::OnResampleChanged() {
  m_settings.m_nSamplingPercent = kSamplingPercents[m_resample.GetCurSel()];
  RefreshProcessing();
}

// A value that is missing or out of range leaves both the setting and the bitmap alone, without a
// message.
void Dialog::OnValueChanged() {
  const auto setValue = RowOf(m_settings).setValue;
  if (setValue && (m_settings.*setValue)(m_value.GetInt().value_or(-1))) RefreshProcessing();
}

// If the new bitmap takes a job, it is made only once the slider rests.
void Dialog::OnSliderMoved() {
  m_value.SetInt(m_valueSlider.GetPos());
  if (!m_run.NeedsWorker()) return OnValueChanged();
  // Each move takes the next number and its delayed call keeps it. If three moves in quick
  // succession get 5, 6 and 7, only the call holding 7 still matches when it runs, so the bitmap
  // is made once.
  After(kSliderRest, [this, move = ++m_sliderMoves] {
    if (move == m_sliderMoves) OnValueChanged();
  });
}

void Dialog::OnBrushChanged() {
  // An empty box or a zero keeps the last usable size, which is then what the preview gets.
  if (const long size = m_brushSize.GetInt().value_or(0); size > 0) m_memory.brushSize = size;
  m_preview.SetBrush(m_memory.brushSize, m_maskKind.GetCurSel() == 0);
}

// Starts or ends colour picking; also called with false on each change of mode, when picking may
// not have been on. The flag is set first because UpdateControlStates reads it.
void Dialog::ShowColorPicking(bool isPicking) {
  const bool wasPicking = std::exchange(m_isPicking, isPicking);
  m_preview.SetPicking(isPicking);
  // Puts the chosen colour back in place of the one last hovered over.
  OnColorHovered(m_settings.m_nMatchColor);
  UpdateControlStates();
  if (isPicking) m_preview.SetFocus();
  // Returns the focus only if picking has really ended. The button's visibility was settled by
  // UpdateControlStates just above, so after a change to a mode without a match colour the focus
  // is not sent to a hidden button.
  if (wasPicking && !isPicking && m_matchColor.IsVisible()) m_matchColor.SetFocus();
}

void Dialog::OnColorHovered(unsigned color) {
  const ZR_RGBA rgb(color);
  m_hoveredRgb.SetText(ZR_FormatText("R: %d; G: %d; B: %d", rgb.red, rgb.green, rgb.blue));
  m_hoveredColor.SetColor(CZR_Color(color));
}

void Dialog::OnColorPicked(std::optional<unsigned> color) {
  // Keeps the three colour bytes and drops the top one: 0xFF2040C0 becomes 0x2040C0. Without a
  // colour the old one stays, but picking ends all the same.
  if (color) m_settings.m_nMatchColor = *color & 0xFFFFFF;
  ShowColorPicking(false);
  RefreshProcessing();
}
