#pragma once

#include <optional>

class YAudioPlugin;
class YControl;

// Lets the user choose one of all parameters that the host sees, by its place in the host's list. Nothing when he
// doesn't. Where `present` is no parameter, none is selected at first.
std::optional<int> YSelectParameter(const YAudioPlugin& plugin, YControl& owner, int present);
