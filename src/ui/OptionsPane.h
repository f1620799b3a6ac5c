// A tab of the options window. It shows its own copies of settings: Load takes them from the stored settings or from
// the defaults, and Store gives them back at OK.
#pragma once

#include "core/settings/VyrnAppSettings.h"
#include "ui/FieldsDialog.h"

class OptionsPane : public FieldsDialog {
 public:
  using Settings = AppSettingsValues;
  using FieldsDialog::FieldsDialog;

  // A pane with controls that are not fields shows those in UpdateControlsFromData, and reads them in Store.
  void Load(const Settings& settings) {
    for (Option& option : m_options) option.load(settings);
    UpdateControlsFromData();
  }
  virtual void Store(Settings& settings) const {
    for (const Option& option : m_options) option.store(settings);
  }

 protected:
  // Gives the pane's own copy of the setting.
  template <class Shown, class Group, class Stored>
  Shown& Bind(Stored Group::*setting) {
    const auto shown = std::make_shared<Shown>();
    m_options.push_back({[=](const Settings& settings) { *shown = Shown(settings.*setting); },
                         [=](Settings& settings) { settings.*setting = Stored(*shown); }});
    return *shown;
  }
  bool& BindOpposite(bool Settings::*setting) {
    const auto shown = std::make_shared<bool>();
    m_options.push_back({[=](const Settings& settings) { *shown = !(settings.*setting); },
                         [=](Settings& settings) { settings.*setting = !*shown; }});
    return *shown;
  }
  void AddChecks(std::initializer_list<std::pair<Code, bool Settings::*>> rows) {
    for (const auto& [code, setting] : rows) AddCheck(code, Bind<bool>(setting));
  }

 private:
  struct Option {
    std::function<void(const Settings&)> load;
    std::function<void(Settings&)> store;
  };
  std::vector<Option> m_options;
};
