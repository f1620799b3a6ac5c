// The engraver and its connection, the kind of job, and the presets.
#pragma once

#include "cutting/dialogs/cut/PortControls.h"
#include "cutting/dialogs/setup/CutterChoosers.h"
#include "engrave/dialogs/EngravePane.h"

class CZR_VyrnEngraveSettingsPane_General : public EngravePane {
 public:
  using EngravePane::EngravePane;
  bool OnCommand(Code command) override;
  bool CanSend() const override;

 private:
  void InitControls() override;
  void ShowRules() override;
  Preset OnlyUsedPens(Preset preset) const;
  bool BurnsJobAlike(const Preset& a, const Preset& b) const;
  // Presets by which this job may have been burnt before: the project's, the user's of that name as it is now, and that
  // of the last job. Those that burn it alike are one. Each has the text that offers it.
  std::vector<std::pair<TextId, ChosenPreset>> ListPresetsBefore() const;
  void ShowPresetsBefore();
  CZR_String DescribePens(const std::set<std::size_t>& pens) const;
  void ShowPens();
  void Tell(const CZR_String& text);
  void Offer(const CZR_String& text, std::function<void(CutPlan&)> change);  // what a click does
  void TellOfMat();
  void TellOfStamp();
  void TellOfLostLetters();
  void TellOfAreas(const EngraveJob& job);
  void TellOfLines(const EngraveJob& job);
  void TellOfThickLines(const EngraveJob& job);
  bool CanCut() const;
  void SwitchPart(std::size_t part);
  void TakeOtherPreset();
  void OnAddPreset();
  void OnRemovePreset();
  void OnOpenPreset();

  PortControls m_ports{m_owner.GetCutter()};
  CutterList m_cutters;
  CZR_ControlDropList m_model, m_presets;
  CZR_ControlCheckBox m_selectionOnly;
  CZR_Control m_twoPresets, m_takeOther;
  std::vector<LabelPart> m_parts;                         // of the owner's outlook
  std::vector<std::function<void(CutPlan&)>> m_switches;  // what a click on each part changes; empty: nothing
  std::vector<CZR_String> m_presetNames;
};
