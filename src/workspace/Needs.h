// What most rows share: what a command needs of the current document, and switches of the settings.
#pragma once

#include "core/settings/Settings.h"
#include "workspace/Command.h"
#include "workspace/VyrnWorkspaceUI.h"

inline bool NeedsDocument(const CommandState& state) { return state.documents > 0; }
inline bool NeedsPage(const CommandState& state) { return state.pages > 0; }
inline bool NeedsSelection(const CommandState& state) { return state.objects > 0; }
inline bool NeedsSeveral(const CommandState& state) { return state.objects > 1; }
// Just two selected objects, as for Intersect and Exclude. A folder counts as one, but when it is alone, its members
// count.
inline bool NeedsTwo(const CommandState& state) {
  return state.objects > 1 && (state.items == 2 || (state.items == 1 && state.objects == 2));
}
inline bool NeedsAnything(const CommandState& state) { return state.items > 0; }  // also an empty folder
inline bool NeedsTexts(const CommandState& state) { return state.objects > 0 && state.texts == state.objects; }

template <class Group, class Value>
Value& SettingOf(Value Group::*setting) {
  return ZR_Settings<Group>().*setting;
}

template <auto kSetting>
void Switch(CZR_VyrnWorkspaceUI& workspace, long) {
  bool& value = SettingOf(kSetting);
  value = !value;
  workspace.Changed(Change::Settings);
}

template <auto kSetting>
bool IsOn(CZR_VyrnWorkspaceUI&, long) {
  return SettingOf(kSetting);
}

template <auto kSetting>
constexpr Command SwitchRow(Code code, bool (*enabled)(const CommandState& state) = nullptr) {
  return {.code = code, .run = Switch<kSetting>, .enabled = enabled, .checked = IsOn<kSetting>, .isSwitch = true};
}

// Switches for a setting of which one value holds at a time: the row's `arg`.
template <auto kSetting>
void Choose(CZR_VyrnWorkspaceUI& workspace, long value) {
  auto& setting = SettingOf(kSetting);
  setting = std::remove_reference_t<decltype(setting)>(value);
  workspace.Changed(Change::Settings);
}

template <auto kSetting>
bool IsChosen(CZR_VyrnWorkspaceUI&, long value) {
  return long(SettingOf(kSetting)) == value;
}

template <TextId kText>
CZR_String TextOf(CZR_VyrnWorkspaceUI&, long) {
  return CZR_String(kText);
}

// For codes that are taken, though nothing sends them.
inline void DoNothing(CZR_VyrnWorkspaceUI&, long) {}
