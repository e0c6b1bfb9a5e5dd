#pragma once

#include <memory>

#include "io/YAudioSample.h"

class YControl;

struct YChosenSample {
    YString path;
    std::shared_ptr<const YAudioSample> sample;  // null: the user has changed his mind, or the window has gone
};

// Asks for a sound file over a window and loads it. Raises when it can't be loaded.
YChosenSample YChooseSample(YControl& window, const YString& caption);
