#pragma once

#include <memory>

#include "core/YEdition.h"
#include "plugin/YPlugin.h"

// The effect alone, with the editor that it shows beside its parameters.
std::unique_ptr<YPlugin> YCreateEffect(const YEdition& edition);
