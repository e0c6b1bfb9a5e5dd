#pragma once

#include <array>
#include <atomic>
#include <thread>
#include <vector>

#include "core/YRelaxed.h"
#include "host/YHostTime.h"

// Parameter changes on their way between the plug-in and its host. Edits, which come from the plug-in or its user, wait
// here until the host hears of them. Ardour 7 and Carla then hand each one back some blocks later: its echo, which must
// not replace a newer value. And with VST 3, JUCE and Ardour send a value twice: with the block in which it counts, and
// later for what their windows show. So this is what a value of the host does:
//
//   the host sends                      while                                         it counts
//   ----------------------------------  --------------------------------------------  -------------------------------
//   any value                           none of the following                         at once
//   the last edit                       its echo is due, or a hand holds the control  no, and no echo is due any more
//   an edit before that                 the same                                      never
//   another value                       the same                                      when neither is so any more
//   any value, on the same thread       it is being told of an edit                   never
//   a value for its windows             blocks bring values                           0.5 s after the last of these
//   an automation's last one, for them  a hand has just taken over                    never
//
// An echo is due for half a second at most. A value that has to wait is forgotten when something newer comes: an edit,
// the last edit's echo or a value that counts at once.
class YHostEdits {
public:
    enum class Source { None, Sound, User };

    explicit YHostEdits(int parameters) : parameters_(parameters) {}

    // From the plug-in, on any thread. Of each parameter's edits the newest counts.
    void Add(int index, double position, Source source);
    void Hold(int index, bool isHeld);  // a hand takes the control, or lets it go

    // To the host, on its GUI thread: calls begin(index), move(index, position) and end(index) for all edits that wait.
    // A control that is held stays one gesture through many calls.
    template <class Begin, class Move, class End>
    void Send(Begin begin, Move move, End end);
    // To the host, on the audio thread: calls move(index, position, isHeld) for what the sound has moved.
    template <class Move>
    void SendSound(Move move);

    // From the host, on any thread. Hear and HearForWindow answer whether the value counts at once.
    void BeginBlock() { blocks_ = blocks_ + 1; }
    void HearAutomation(int index, double position);  // before Hear, for a value that comes with a block
    bool Hear(int index, double position);
    bool HearForWindow(int index, double position);

    // Values of the host that didn't count at once: calls apply(index, position) for each that counts by now. `soon`:
    // without waiting for echoes, which then count when they come.
    bool HasHeard() const { return hasHeard_; }
    template <class Apply>
    void TakeHeard(bool soon, Apply apply);

    void ExpectNoEcho(int index);          // what the host says next is news
    void ForgetHeardForWindow(int index);  // the host has read a newer one
    void Forget();                         // the host has loaded a state: what still waits was meant for another one

private:
    // The newest position that came from the plug-in, and the gesture around it.
    struct YEdit {
        YRelaxed<double> position;
        std::atomic<Source> source{Source::None};  // None: the host has been told
        YRelaxed<bool> isHeld = false;             // by a hand
        YRelaxed<bool> hasBegun = false;           // the gesture, for the host
    };

    // What the host has been told, and may hand back.
    struct YEcho {
        bool IsDue() const;
        bool IsOfEdit(double position) const;  // one of the last

        std::atomic<std::thread::id> teller;   // the thread that tells the host of an edit right now
        std::array<YRelaxed<float>, 16> sent;  // the last positions, in a ring
        YRelaxed<unsigned> sentCount = 0;
        YRelaxed<std::int64_t> dueUntil = 0;  // 0: that of the newest position has come, or none is expected
        YRelaxed<bool> counts = false;        // another value of the host was taken before it
    };

    // The host's last value that didn't count at once.
    struct YHeard {
        void Set(double value, bool isWindowValue, unsigned presentBlock);

        YRelaxed<double> position;
        YRelaxed<bool> isForWindow = false;
        YRelaxed<unsigned> block = 0;  // in which it came
        std::atomic<bool> waits{false};
    };

    // What comes with blocks, in hosts that also send values for their windows.
    struct YAutomation {
        bool IsRunning() const;
        bool TakeRepetition(double value);

        YRelaxed<std::int64_t> runsUntil = 0;
        // What the host's windows said last while none ran; -1: none. pedalboard says each value so, then the same with
        // a block, and for the next file another one, which must count at once.
        YRelaxed<double> windowPosition = -1;

        // For JUCE, whose timer repeats an automation's last value up to 16 ms late.
        YRelaxed<double> position = -1;           // the last one that no hand has set
        YRelaxed<bool> mayRepeat = false;         // no window has repeated it yet
        YRelaxed<std::int64_t> repeatsUntil = 0;  // after a hand has ended the automation
    };

    struct YParameter {
        void EndEcho();
        bool CountsNow(bool soon, unsigned presentBlock) const;  // what was heard

        YEdit edit;
        YEcho echo;
        YHeard heard;
        YAutomation automation;
    };

    bool Has(int index) const { return index >= 0 && index < static_cast<int>(parameters_.size()); }
    template <class Move>
    static void SendOne(YParameter& parameter, Move move);

    std::vector<YParameter> parameters_;
    std::atomic<bool> hasNews_{false};       // for Send
    std::atomic<bool> hasSoundNews_{false};  // for SendSound
    std::atomic<bool> hasHeard_{false};
    YRelaxed<unsigned> blocks_ = 0;
};

template <class Begin, class Move, class End>
void YHostEdits::Send(Begin begin, Move move, End end) {
    if (!hasNews_ || !hasNews_.exchange(false))
        return;
    for (int i = 0; i < static_cast<int>(parameters_.size()); i++) {
        YEdit& edit = parameters_[i].edit;
        const bool hasMoved = edit.source != Source::None && edit.source.exchange(Source::None) != Source::None;
        if ((hasMoved || edit.isHeld) && !edit.hasBegun.Exchange(true))
            begin(i);
        if (hasMoved)
            SendOne(parameters_[i], [&](double position) { move(i, position); });
        if (!edit.isHeld && edit.hasBegun.Exchange(false))
            end(i);
    }
}

template <class Move>
void YHostEdits::SendSound(Move move) {
    if (!hasSoundNews_ || !hasSoundNews_.exchange(false))
        return;
    for (int i = 0; i < static_cast<int>(parameters_.size()); i++) {
        YEdit& edit = parameters_[i].edit;
        Source expected = Source::Sound;
        if (edit.source == expected && edit.source.compare_exchange_strong(expected, Source::None))
            SendOne(parameters_[i], [&](double position) { move(i, position, edit.hasBegun.Get()); });
    }
}

// Qtractor's scanner and JUCE answer an edit by setting the same parameter at once, to whatever value. What a host has
// said before it hears of the edit no longer counts.
template <class Move>
void YHostEdits::SendOne(YParameter& parameter, Move move) {
    YEcho& echo = parameter.echo;
    parameter.heard.waits = false;
    const double position = parameter.edit.position;
    echo.sent[echo.sentCount % echo.sent.size()] = static_cast<float>(position);
    echo.sentCount = echo.sentCount + 1;
    echo.teller = std::this_thread::get_id();
    move(position);
    echo.teller = std::thread::id();
}

template <class Apply>
void YHostEdits::TakeHeard(bool soon, Apply apply) {
    if (!hasHeard_.exchange(false))
        return;
    for (int i = 0; i < static_cast<int>(parameters_.size()); i++) {
        YParameter& parameter = parameters_[i];
        if (!parameter.heard.waits)
            continue;
        if (!parameter.CountsNow(soon, blocks_))
            hasHeard_ = true;
        else if (parameter.heard.waits.exchange(false)) {
            parameter.echo.counts = parameter.echo.IsDue();
            apply(i, parameter.heard.position.Get());
        }
    }
}
