#pragma once

#include "io/YValueRef.h"
#include "modulators/YSignalGenerator.h"

// Others may use a generator while its editor is open, so its settings are read and written under its lock.

template <class T>
T YReadSetting(const YSignalGenerator& generator, const T& setting) {
    const YLockGuard lock(generator.GetLock());
    return setting;
}

// For the value of a control.
template <class T>
YValueRef<T> YBindSetting(const YSignalGenerator& generator, T& setting) {
    return {[&generator, &setting] { return YReadSetting(generator, setting); },
            [&generator, &setting](T value) {
                const YLockGuard lock(generator.GetLock());
                setting = std::move(value);
            }};
}
