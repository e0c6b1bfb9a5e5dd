#pragma once

#include <optional>

class YAudioPlugin;
class YControl;

// Lets the user choose one of all parameters that the host sees, by its place in the host's list. Nothing when he
// doesn't. A present one that isn't there is no choice yet.
std::optional<int> YSelectParameter(const YAudioPlugin& plugin, YControl& owner, int present);
