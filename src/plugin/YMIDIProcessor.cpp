#include "plugin/YMIDIProcessor.h"

bool YMIDIProcessor::ProcessMIDIEvent(int, std::span<const uint8_t>) { return false; }
void YMIDIProcessor::ProcessNote(const YMIDINoteEvent&) {}
void YMIDIProcessor::ProcessAllNotesOff(int, double) {}
void YMIDIProcessor::ProcessMonoMode(int, double, int) {}
void YMIDIProcessor::ProcessAftertouch(int, double, int, int, double) {}
void YMIDIProcessor::ProcessProgramChange(int, double, int, int) {}
void YMIDIProcessor::ProcessVolume(int, double, int, double) {}
void YMIDIProcessor::ProcessPan(int, double, int, double) {}
void YMIDIProcessor::ProcessPitchBend(int, double, int, double) {}
bool YMIDIProcessor::ProcessMIDIController(int, double, int, int, double) { return false; }
void YMIDIProcessor::SendNote(int, int, int, double, bool) {}
void YMIDIProcessor::AddChild(YMIDIProcessor&, uint32_t) {}
