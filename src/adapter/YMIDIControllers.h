#pragma once

#include <array>
#include <functional>
#include <optional>

#include "adapter/YMIDIControllerRecord.h"
#include "adapter/YNoteControllerRecord.h"
#include "plugin/YChangeCounter.h"

class YAudioEffectPluginToAudioPluginAdapter;

// The 32 controllers and 32 note controllers that let MIDI move parameters.
class YMIDIControllers {
public:
    static constexpr int kCount = 32;
    static constexpr int kAftertouch = 128;  // sources behind the 128 MIDI controllers
    static constexpr int kPitchBend = 129;
    static constexpr int kVelocity = 130;
    static constexpr int kVelocityOn = 131;

    explicit YMIDIControllers(YAudioEffectPluginToAudioPluginAdapter& plugin) : plugin_(plugin) {}

    // Any thread changes them; the names of targets only under the state lock.
    std::array<YMIDIControllerRecord, kCount> controllers;
    std::array<YNoteControllerRecord, kCount> noteControllers;
    YRelaxed<bool> controllersEnabled = false;
    YRelaxed<bool> noteControllersEnabled = false;

    // Finds a controller for a parameter, or gives it a free one, and switches it on; raises when all are in use. One
    // that was taught and then switched off is taken last.
    int Attach(const YString& parameterName);
    void PrepareForMultiParameters();  // sets up free controllers, still off, for those that have a name
    // Loads what the user has chosen or copied. Where none was on before, the loaded ones work at once.
    void TakeOver(const std::function<void()>& load);

    // What was played last, for windows that learn it.
    class LastPlayed {
    public:
        struct Message {
            int channel;  // 1 to 16
            int number;   // of the source or the note
            bool operator==(const Message&) const = default;
        };
        void Set(Message message) {
            message_ = message;
            count.Raise();
        }
        Message Get() const { return message_; }

        YChangeCounter count;

    private:
        YRelaxed<Message> message_;
    };
    LastPlayed lastController;
    LastPlayed lastNote;

    void AddParameters();                          // to the host's list, while the object is made
    void FindTargets();                            // the list has changed; under the state lock
    void SerializeSwitches(YXMLArchive& archive);  // whether both kinds are on; not part of presets
    void Serialize(YXMLArchive& archive);          // saving copies first; loading comes with all locks held
    void ForgetNotes() { heldNotes_ = 0; }         // under the state lock

    // Audio thread, before the block, under the state lock. Channels count from 0.
    void ProcessController(int channel, int source, double value);  // 0 to 1
    void ProcessPitchBend(int channel, double bend);                // -1 to 1; only for the note controllers
    void ProcessNote(const YMIDINoteEvent& event);
    void PassTime(int samples);  // at the rate of the processing

private:
    void LearnController(LastPlayed::Message played, double value);
    void Move(int channel, int source, double value);
    void FollowFrequency(int channel, double bend);

    YAudioEffectPluginToAudioPluginAdapter& plugin_;
    double finePartWait_ = 0;         // seconds in which the last controller's fine part may come
    std::optional<double> finePart_;  // that has come since the last coarse one
    int heldNotes_ = 0;
    int lastNote_ = 0;
};
