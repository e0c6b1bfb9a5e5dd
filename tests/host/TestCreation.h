#pragma once

#include "adapter/TestPlugin.h"
#include "host/YCreateAudioPlugin.h"

inline YOwnedAudioPlugin CreatePlugin() { return YCreateAudioPlugin(kFullEdition, &CallEffect<kFullEdition>); }

inline intptr_t FailingEffect(void*, int32_t, YPluginNotifyParams*) { return 0; }
