#pragma once

#include <array>
#include <atomic>
#include <memory>
#include <mutex>

#include "io/YModule.h"

// Tables that the whole process shares, by number. The first who asks for one makes it; afterwards any thread gets it
// without waiting. A static object of this kind goes with the library, unless plug-ins are still there: then a host has
// ended its process while it plays.
template <class Table, int kCount>
class YSharedTables {
public:
    YSharedTables() = default;
    YSharedTables(const YSharedTables&) = delete;
    YSharedTables& operator=(const YSharedTables&) = delete;
    ~YSharedTables() {
        for (const std::atomic<const Table*>& table : tables_)
            if (!YHasModuleInstance())
                delete table.load();
    }

    // Make answers a std::unique_ptr. Only one is made at a time.
    template <class Make>
    const Table& Get(int number, Make make) {
        if (const Table* table = tables_[number].load(std::memory_order_acquire))
            return *table;
        const std::lock_guard lock(making_);
        if (!tables_[number])
            tables_[number].store(make().release(), std::memory_order_release);
        return *tables_[number];
    }

private:
    std::mutex making_;
    std::array<std::atomic<const Table*>, kCount> tables_{};
};
