#pragma once

#include "core/YLock.h"

// The locks of one plug-in object. Whoever needs several takes them in this order; a window's own lock comes before
// them, and the library-wide one after them.
struct YAudioPluginLocks {
    YLock settings;  // held while the sound begins anew; a block that finds it taken stays silent
    YLock editor;    // held while the whole state changes or is saved, and while the editor is made or ends
    YLock state;     // guards what processing uses; every block holds it, and the effect uses the same one
};

// Held while everything that plays is emptied.
class YStartGuard {
public:
    explicit YStartGuard(YAudioPluginLocks& locks)
        : settings_(locks.settings), editor_(locks.editor), state_(locks.state) {}

private:
    YLockGuard settings_;
    YLockGuard editor_;
    YLockGuard state_;
};

// Held by whatever plays. It waits while settings change, but never while the sound begins anew: then it holds
// nothing, and nothing plays.
class YPlayGuard {
public:
    explicit YPlayGuard(YAudioPluginLocks& locks) : locks_(locks), holds_(locks.settings.Lock(0)) {
        if (holds_)
            locks_.state.Lock();  // sleeps instead of spinning: the holder may need this very core
    }
    ~YPlayGuard() {
        if (!holds_)
            return;
        locks_.state.Unlock();
        locks_.settings.Unlock();
    }
    YPlayGuard(const YPlayGuard&) = delete;
    YPlayGuard& operator=(const YPlayGuard&) = delete;

    explicit operator bool() const { return holds_; }

private:
    YAudioPluginLocks& locks_;
    bool holds_;
};
