// The trace dialog. TraceRun does the work.
#pragma once

#include "trace/GatheredTraces.h"
#include "trace/dialogs/VyrnControlAutotrace4Palette.h"
#include "trace/dialogs/VyrnControlAutotrace4Preview.h"
#include "ui/Dialog.h"
#include "ui/color/ControlColorButton.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlImage.h"
#include "ui/controls/ControlSlider.h"
#include "ui/controls/ControlStaticText.h"
#include "workspace/Placing.h"

class CZR_VyrnWorkspaceUI;

struct TraceDialogMemory {  // kept from one opening of the dialog to the next
  CZR_VyrnTraceSettings settings{};
  bool continues = false;  // OK asks whether another part of the picture is to be traced, before all are added
  long brushSize = 10;
};

class CZR_VyrnAutotrace4Dialog : public CZR_Dialog {
 public:
  CZR_VyrnAutotrace4Dialog(CZR_VyrnWorkspaceUI& workspace, TraceDialogMemory& memory);

  bool Run();  // true: a trace was added to the page
  // Finds the picture that the window opens with: the selected one, or the page's background, or one
  // that the user now chooses.
  bool FindSource();
  CZR_VyrnControlAutotrace4Preview& GetPreview() { return m_preview; }

  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;
  void OnEditEnd(CZR_Control& control) override;

  // Controls and values (VyrnAutotrace4Dialog.cpp)
  struct Switch {
    Code code;
    CZR_ControlCheckBox& box;
    bool& value;
    bool shapesBitmap = false;
  };
  std::array<Switch, 9> GetSwitches();
  void ApplyModeLayout();
  void UpdateControlStates();
  void ShowValues(CZR_VyrnTraceSettings settings);
  void Restore();
  bool TakeCornerThreshold();
  bool TakeDespeckleSize();
  void OnModeChanged();
  void OnEditModeChanged();
  void OnResampleChanged();
  void OnValueChanged();
  void OnSliderMoved();
  void OnBrushChanged();
  void ShowColorPicking(bool isPicking);
  void OnColorHovered(unsigned color);
  void OnColorPicked(std::optional<unsigned> color);

  // Sources and traces (VyrnAutotrace4DialogRun.cpp)
  void ChooseSourceFile();
  void TracePageBackground();
  void TakeSource(std::optional<TraceSource> source);  // none: the last source stays
  void ShowSource();
  void ShowFirstPreview();   // of a new source or mode
  bool RefreshProcessing();  // false: these settings give no bitmap
  void MarkPreviewStale(bool canTrace = true);
  void StartPreviewTrace();
  void TracePreview();
  void StartFinalTrace();
  void AddInPlaceOfCut(ObjectPtr traced, Placing::Where where);
  void ChooseSvgFile();

  CZR_VyrnWorkspaceUI& m_workspace;
  TraceDialogMemory& m_memory;
  CZR_VyrnTraceSettings& m_settings;
  CZR_VyrnTraceSettings m_settingsAtStart;  // with the threshold that was found for the picture
  TraceRun m_run;
  GatheredTraces m_gathered;
  bool m_isPicking = false;
  long m_sliderMoves = 0;   // how often it has moved: only the last move has the bitmap made anew, once it rests
  bool m_isTraced = false;  // true: traced outlines are shown, and change with the settings
  TimerId m_retrace = 0;

  CZR_VyrnControlAutotrace4Preview m_preview{m_run};
  CZR_VyrnControlAutotrace4Palette m_palette{m_run};
  CZR_ControlScrollView m_paletteFrame;
  CZR_ControlImage m_thumbnail;
  struct : CZR_ControlColorButton {
    void OnClick() override { TellDialog(); }  // a click lets the user pick a colour from the picture
  } m_matchColor;
  Swatch m_hoveredColor;
  CZR_ControlStaticText m_sourceName, m_sourceSize, m_nodeCount, m_valueLabel, m_hoveredRgb, m_pickHint, m_brushLabel,
      m_staleNotice;
  CZR_ControlDropList m_mode, m_resample, m_editMode, m_maskKind;
  CZR_ControlSlider m_valueSlider, m_transparency;
  CZR_ControlEditBox m_value, m_corner, m_despeckle, m_doubleLines, m_highPassRadius, m_lowPassRadius, m_brushSize;
  CZR_ControlCheckBox m_showNodes, m_useAlpha, m_median, m_highPass, m_lowPass, m_breakApart, m_addImage, m_blackout,
      m_continue;
  CZR_ControlButton m_chooseFile, m_background, m_updateMask, m_zoomIn, m_zoomOut, m_zoomFit, m_updatePreview, m_save,
      m_ok;
};
