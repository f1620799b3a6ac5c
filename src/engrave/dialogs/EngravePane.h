// A page of the engrave dialog: rows that tie its controls to values of the current preset, or of one of its pens.
#pragma once

#include <map>
#include <set>

#include "core/Unit.h"
#include "cutting/jobs/VyrnCutJobList.h"
#include "engrave/PresetFile.h"
#include "engrave/VyrnEngravePresetManager.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlEditBoxMeasure.h"
#include "ui/controls/ControlSlider.h"
#include "ui/controls/ControlStaticParts.h"

class CZR_VyrnDocument;
struct EngraveJob;

using PenColors = std::map<std::size_t, std::set<unsigned>>;  // see ZR_ListPenColors

// What the panes need of their dialog.
class EngravePaneOwner {
 public:
  virtual CZR_VyrnCutter& GetCutter() const = 0;
  virtual CZR_VyrnDocument& GetDocument() const = 0;
  virtual CZR_VyrnCutJobList& GetJobs() const = 0;
  virtual CZR_VyrnEngravePresetManager& GetPresets() = 0;                 // of the cutter's model
  virtual const std::vector<ChosenPreset>& GetPresetsBefore() const = 0;  // see ZR_FindPresetsBefore
  virtual PenColors GetPenColors() const = 0;                             // of the job
  // The job as the preview has it, without powers and speeds. Null: none yet.
  virtual const EngraveJob* GetJob() const = 0;
  // Inches: the size of the mat before the job went around a piece.
  virtual std::optional<Point> GetFlatField() const = 0;
  virtual Unit GetUnit() const = 0;
  virtual CZR_ControlStaticParts& GetOutlook() = 0;  // below all panes: what will be burnt, and with which pen
  virtual TextId SayWhyNothing() const = 0;          // why the job is empty
  virtual void OnPresetEdited() = 0;                 // this and the next three refresh all panes and the preview
  virtual void OnPresetChosen() = 0;                 // the preset takes its field from the document's mat
  virtual void OnModelChanged() = 0;                 // the mat becomes the model's bed
  virtual void OnOtherObjects() = 0;                 // all are engraved now, or only the selected ones
  virtual void OnOtherCutter(Code other) = 0;        // see CutSession

 protected:
  ~EngravePaneOwner() = default;
};

class EngravePane : public CZR_Dialog {
 public:
  explicit EngravePane(EngravePaneOwner& owner) : m_owner(owner) {}

  void Refresh();  // from the current preset and model
  bool OnCommand(Code command) override;
  virtual bool CanSend() const { return true; }  // to the laser; to save a file is always possible

 protected:
  using Preset = CZR_VyrnEngravePreset;
  using Pen = CZR_VyrnEngravePen;

  // A member of the preset or of the shown pen: of the one whose class it belongs to. A change may bring others with
  // it.
  struct Value {
    template <class Owner, class T>
    Value(T Owner::*member, std::function<void(Preset&, Pen&)> after = {})
        : get([member](const Preset& preset, const Pen& pen) {
            return double(std::get<const Owner&>(std::tie(preset, pen)).*member);
          }),
          set([member, after](Preset& preset, Pen& pen, double value) {
            std::get<Owner&>(std::tie(preset, pen)).*member = T(value);
            if (after) after(preset, pen);
          }) {}

    std::function<double(const Preset&, const Pen&)> get;
    std::function<void(Preset&, Pen&, double)> set;
  };

  // Length (kept in inches) and LengthInMillimetres are shown in the document's unit.
  enum class Measure { None, Millimetres, Length, LengthInMillimetres };
  struct Number {
    Code box, slider;  // the second may be 0
    Value value;
    EngraveLimits range{0, 1};  // of slider and arrows
    int decimals = 0;
    double step = 1, sliderStep = 1;
    Measure measure = Measure::None;
  };
  using Choices = std::vector<std::pair<CZR_String, long>>;  // texts, and the values that they stand for

  // To be called in InitControls.
  void AddNumber(Number number);
  void AddLength(Code box, Value value, int decimals);
  void AddCheck(Code code, Value value, long off = 0, long on = 1);
  void AddList(Code code, Value value, std::function<Choices()> choices);
  void AddList(Code code, Value value, TextId first, long count);
  static Choices ListTexts(TextId first, long count);  // numbered one after the other; they stand for 0 and up

  // Shows, enables and limits controls by the preset's values, with the functions below. Refresh calls it first.
  virtual void ShowRules() = 0;
  void ShowIf(bool isShown, std::initializer_list<Code> codes);
  void EnableIf(bool isEnabled, std::initializer_list<Code> codes);
  void SetRange(Code box, EngraveLimits range) { m_numbers.at(box).row.range = range; }

  virtual std::size_t GetPenIndex() const { return 0; }
  CZR_VyrnEngravePresetManager& GetPresets() const { return m_owner.GetPresets(); }
  const EngraverModel& GetModel() const { return GetPresets().GetModel(); }
  const Preset& GetPreset() const { return GetPresets().GetCurrent(); }
  const Pen& GetPen() const { return GetPreset().pens[GetPenIndex()]; }
  void Store(const Value& value, double number);

  void UpdateControlsFromData() override { Refresh(); }
  void OnEditEnd(CZR_Control& control) override;

  EngravePaneOwner& m_owner;

 private:
  struct NumberRow {
    explicit NumberRow(Number number) : row(std::move(number)) {}
    Number row;
    std::unique_ptr<CZR_ControlEditBox> box;
    CZR_ControlSlider slider;
  };
  struct CheckRow {
    Value value;
    long off, on;
    std::unique_ptr<CZR_ControlCheckBox> box = std::make_unique<CZR_ControlCheckBox>();
  };
  struct ListRow {
    Value value;
    std::function<Choices()> choices;
    Choices shown{};
    std::unique_ptr<CZR_ControlDropList> list = std::make_unique<CZR_ControlDropList>();
  };

  double Get(const Value& value) const { return value.get(GetPreset(), GetPen()); }
  double GetFactor(const Number& number) const;
  void Attach(Code code, CZR_Control& control);
  CZR_Control& Need(Code code);
  void ShowNumber(NumberRow& number);

  std::map<Code, NumberRow> m_numbers;  // by their boxes
  std::map<Code, CheckRow> m_checks;
  std::map<Code, ListRow> m_lists;
  std::map<Code, CZR_Control> m_others;  // controls that are only shown and hidden
  std::map<Code, CZR_Control*> m_all;
};
