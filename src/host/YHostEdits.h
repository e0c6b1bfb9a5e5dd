#pragma once

#include <array>
#include <atomic>
#include <thread>
#include <vector>

#include "core/YRelaxed.h"
#include "host/YHostTime.h"

// The parameters between the plug-in and its host: what the plug-in moved by itself and its host hasn't heard yet, and
// what the host says while it may not know that.
//
// Ardour 7 and Carla hand every edit back some blocks later. Such an old value must not replace a newer one. So while a
// hand holds a control, and until the last value that went out has come home, half a second at most, other values of
// the host are only remembered.
//
// With VST 3, JUCE and Ardour say each value twice: with the block where it counts, and for their windows, which follow
// later. What is said for a window is only remembered while blocks bring values, and half a second longer.
class YHostEdits {
public:
    enum class Source { None, Sound, User };

    explicit YHostEdits(int parameters) : edits_(parameters) {}

    // Any thread; the newest position of each parameter counts.
    void Add(int index, double position, Source source);
    void Hold(int index, bool isHeld);
    void Forget();  // the host has loaded a state: what still waits was meant for another one

    // Answers whether what the host says counts now. Any thread.
    bool Hear(int index, double position);
    bool HearForWindow(int index, double position);
    void Play(int index, double position);  // a block brings a value
    void BeginBlock() { blocks_ = blocks_ + 1; }
    void ComeHome(int index);                    // the host knows the newest position, and means what it says
    void ForgetWindow(int index);                // the host has read what its windows show now
    bool HasHeard() const { return hasHeard_; }  // what it remembers
    // Calls apply(index, position) for what was remembered and counts by now; `soon`: also for what may still come
    // home.
    template <class Apply>
    void TakeHeard(bool soon, Apply apply);

    // Calls begin(index), move(index, position) and end(index) for everything that waits. A control that is held stays
    // one edit through many calls. The host's GUI thread.
    template <class Begin, class Move, class End>
    void Send(Begin begin, Move move, End end);

    // Calls move(index, position, isHeld) for what the sound has moved. Audio thread.
    template <class Move>
    void SendSound(Move move);

private:
    struct YEdit {
        bool Waits() const;
        bool WentOut(double value) const;
        void ComeHome();
        bool Plays() const;
        void Remember(double value, bool forWindow, unsigned block);
        bool Counts(bool soon, unsigned block) const;  // what was remembered

        YRelaxed<double> position;  // the newest
        std::atomic<Source> source{Source::None};
        YRelaxed<bool> isHeld = false;
        YRelaxed<bool> hasBegun = false;       // for the host
        std::atomic<std::thread::id> sender;   // that is telling the host right now
        std::array<YRelaxed<float>, 16> sent;  // the last ones, in a ring
        YRelaxed<unsigned> sentCount = 0;
        YRelaxed<std::int64_t> waitsUntil = 0;  // 0: the newest position has come home
        YRelaxed<bool> isOverruled = false;     // by what was remembered; it counts again when it comes home

        YRelaxed<double> heard;
        YRelaxed<bool> isForWindow = false;
        YRelaxed<unsigned> heardInBlock = 0;
        std::atomic<bool> hasHeard{false};
        YRelaxed<std::int64_t> playsUntil = 0;
        // What the host's windows said last while nothing played; -1: none. For pedalboard in a pool of threads.
        YRelaxed<double> inWindow = -1;

        // For JUCE, whose timer repeats a curve's last value up to 16 ms late.
        YRelaxed<double> automated = -1;          // the last value that no hand has set
        YRelaxed<bool> mayRepeat = false;         // no window has said it since
        YRelaxed<std::int64_t> repeatsUntil = 0;  // by when one may, though a hand has ended the automation
    };

    bool Has(int index) const { return index >= 0 && index < static_cast<int>(edits_.size()); }
    template <class Move>
    static void SendOne(YEdit& edit, Move move);

    std::vector<YEdit> edits_;
    std::atomic<bool> hasNews_{false};
    std::atomic<bool> hasSoundNews_{false};
    std::atomic<bool> hasHeard_{false};
    YRelaxed<unsigned> blocks_ = 0;
};

template <class Apply>
void YHostEdits::TakeHeard(bool soon, Apply apply) {
    if (!hasHeard_.exchange(false))
        return;
    for (int i = 0; i < static_cast<int>(edits_.size()); i++) {
        YEdit& edit = edits_[i];
        if (!edit.hasHeard)
            continue;
        if (!edit.Counts(soon, blocks_))
            hasHeard_ = true;
        else if (edit.hasHeard.exchange(false)) {
            edit.isOverruled = edit.Waits();
            apply(i, edit.heard.Get());
        }
    }
}

// Qtractor's scanner and JUCE answer an edit by setting the same parameter at once, to whatever value. What a host has
// said before it hears of the edit no longer counts.
template <class Move>
void YHostEdits::SendOne(YEdit& edit, Move move) {
    edit.hasHeard = false;
    const double position = edit.position;
    edit.sent[edit.sentCount % edit.sent.size()] = static_cast<float>(position);
    edit.sentCount = edit.sentCount + 1;
    edit.sender = std::this_thread::get_id();
    move(position);
    edit.sender = std::thread::id();
}

template <class Begin, class Move, class End>
void YHostEdits::Send(Begin begin, Move move, End end) {
    if (!hasNews_ || !hasNews_.exchange(false))
        return;
    for (int i = 0; i < static_cast<int>(edits_.size()); i++) {
        YEdit& edit = edits_[i];
        const bool hasMoved = edit.source != Source::None && edit.source.exchange(Source::None) != Source::None;
        if ((hasMoved || edit.isHeld) && !edit.hasBegun.Exchange(true))
            begin(i);
        if (hasMoved)
            SendOne(edit, [&](double position) { move(i, position); });
        if (!edit.isHeld && edit.hasBegun.Exchange(false))
            end(i);
    }
}

template <class Move>
void YHostEdits::SendSound(Move move) {
    if (!hasSoundNews_ || !hasSoundNews_.exchange(false))
        return;
    for (int i = 0; i < static_cast<int>(edits_.size()); i++) {
        YEdit& edit = edits_[i];
        Source expected = Source::Sound;
        if (edit.source == expected && edit.source.compare_exchange_strong(expected, Source::None))
            SendOne(edit, [&](double position) { move(i, position, edit.hasBegun.Get()); });
    }
}
