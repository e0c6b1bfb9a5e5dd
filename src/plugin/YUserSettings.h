#pragma once

#include <optional>

#include "io/YXMLItem.h"
#include "plugin/YAudioPluginEditor.h"
#include "plugin/YEditorMode.h"

// What the user has chosen for all projects. Every call reads or writes the user's files, so all instances agree.
// Writing raises when it fails; reading gives the default.
namespace YUserSettings {

// For all products of the maker.
bool GetSurround();  // plug-ins have buses of eight channels
void SetSurround(bool on);
bool GetConfirmationEnabled();  // questions before something is replaced
void SetConfirmationEnabled(bool on);
bool GetTabletMode();  // controls never move the mouse pointer
void SetTabletMode(bool on);
bool GetOnlinePresetExchange();  // who has never chosen finds it off in the file
void SetOnlinePresetExchange(bool on);

// For this product.
YEditorMode GetEditorMode();
void SetEditorMode(YEditorMode mode);
YAudioPluginEditor::Size GetDefaultEditorSize(const YString& productName);  // 0 x 0: none was chosen
void SetDefaultEditorSize(const YString& productName, YAudioPluginEditor::Size size);
void ResetDefaultEditorSize(const YString& productName);
std::optional<YXMLItem> GetDefaultSettings();  // the state that new instances start with
void SetDefaultSettings(const YXMLItem& state);

}  // namespace YUserSettings
