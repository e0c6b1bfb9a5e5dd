#pragma once

#include <string>

#include "tools/host/YHostedPlugin.h"

// A wish such as "Processor 1 - Threshold=-30 dB".
struct YParameterSetting {
    std::string name;
    std::string text;

    // Throws when there is no equals sign.
    static YParameterSetting Parse(const std::string& argument);

    // Throws when the plug-in has no such parameter or can't read the text.
    void Apply(YHostedPlugin& plugin) const;
};

// Takes the whole name, or an ending of it that only one parameter has. Throws when that isn't so.
int FindParameter(YHostedPlugin& plugin, const std::string& name);
