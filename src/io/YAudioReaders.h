#pragma once

#include "io/YAudioSample.h"
#include "io/YStream.h"

// Each reads one file from the stream's position on, or raises. They stand in source files of their own, so that only
// programs that load sounds need the libraries that decode them.
YAudioSample YReadWAV(YStream& stream);
YAudioSample YReadAIFF(YStream& stream);
YAudioSample YReadYAF(YStream& stream);  // the maker's own format
YAudioSample YReadFLAC(YStream& stream);
YAudioSample YReadMPEG(YStream& stream);  // layers I to III, also inside of RIFF and of system streams
