#pragma once

#include <algorithm>
#include <atomic>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "core/YEventProcessor.h"
#include "core/YEventTarget.h"
#include "core/YGlobalLockGuard.h"
#include "core/YString.h"

// What every handler is given. The processor is set when the call was posted.
struct YOnNotifyParams {
    YEventProcessor* processor = nullptr;
    YObject* sender = nullptr;
};
struct YOnClickParams : YOnNotifyParams {
    int x = 0;
    int y = 0;
};
struct YOnStringParams : YOnNotifyParams {
    YString text;
};
template <class T>
struct YOnItemParams : YOnNotifyParams {
    T item{};
};

// The usual filter: the handlers hear every call.
struct YEveryCall {
    static constexpr bool Hears(const YOnNotifyParams&) { return true; }
};

// Tells others that something happened. An event is a member of the object that raises it; others add handlers.
// Handlers run in the order in which they were added, never under a lock, and may add and remove handlers, post, and
// destroy the event, the target or the sender. Call CancelPending before you delete an item that posted calls carry. A
// filter is given together with a handler and picks the calls that this handler hears.
template <class Params, class Filter = YEveryCall>
class YEvent : public YEventTarget {
public:
    YEvent() = default;
    YEvent(const YEvent&) : YEvent() {}  // a copy has no handlers
    YEvent& operator=(const YEvent&) { return *this; }
    ~YEvent() override { state_->Close(); }

    void AddHandler(YEventTarget* target, std::function<void(const Params&)> handler, Filter filter = {}) {
        state_->Add({target, std::move(handler), filter});
        target->AttachEvent(state_);
    }
    template <class Target, class Class>
    void AddHandler(Target* target, void (Class::*method)(const Params&), Filter filter = {}) {
        const auto call = [=](const Params& params) { (target->*method)(params); };
        AddHandler(target, std::function<void(const Params&)>(call), filter);
    }
    template <class Target, class Class>
    void AddHandler(Target* target, void (Class::*method)(), Filter filter = {}) {
        const auto call = [=](const Params&) { (target->*method)(); };
        AddHandler(target, std::function<void(const Params&)>(call), filter);
    }
    // Passes every call on, posted ones posted and direct ones direct.
    void Forward(YEvent& other) {
        AddHandler(&other, std::function<void(const Params&)>([&other](const Params& params) {
            if (params.processor)
                other.Post(*params.processor, params);
            else
                other.CallHandlers(params);
        }));
    }
    void RemoveHandlersOf(const YEventTarget* target) { state_->RemoveHandlersOf(target); }
    bool HasHandlers(const Params& params = {}) const { return state_->HasHandlers(params); }  // any that hears this

    // Calls the handlers now; true when there was one. This event may be gone afterwards.
    bool CallHandlers(Params params = {}) {
        params.processor = nullptr;
        const std::shared_ptr<State> keep = state_;
        return keep->Call(params);
    }
    // Calls the handlers later, on the thread that drains the processor; false, and nothing queued, without a handler.
    bool Post(YEventProcessor& processor, Params params = {}) {
        if (!HasHandlers(params))
            return false;
        params.processor = &processor;
        const int epoch = state_->GetEpoch();
        processor.Enqueue([state = std::weak_ptr<State>(state_), epoch, params = std::move(params)] {
            if (const auto keep = state.lock(); keep && keep->GetEpoch() == epoch)
                keep->Call(params);
        });
        return true;
    }
    void CancelPending() { state_->StartEpoch(); }

private:
    struct Handler {
        const YEventTarget* target;
        std::function<void(const Params&)> call;
        Filter filter;
        bool alive = true;  // under the library-wide lock
        std::shared_ptr<Handler> nextDead;

        bool Hears(const Params& params) const { return alive && filter.Hears(params); }
    };

    class State : public YEventState {
    public:
        void Add(Handler handler) {
            auto shared = std::make_shared<Handler>(std::move(handler));
            YGlobalLockGuard guard;
            handlers_.push_back(std::move(shared));
            isDeaf_ = false;
        }
        void RemoveHandlersOf(const YEventTarget* target) override {
            Kill([=](const Handler& handler) { return handler.target == target; });
        }
        void Close() {
            Kill([](const Handler&) { return true; });
        }
        bool HasHandlers(const Params& params) const {
            if (isDeaf_)
                return false;
            YGlobalLockGuard guard;
            return std::ranges::any_of(handlers_, [&](const auto& handler) { return handler->Hears(params); });
        }
        int GetEpoch() const { return epoch_; }
        void StartEpoch() { epoch_++; }

        bool Call(const Params& params) {
            if (isDeaf_)
                return false;
            bool called = false;
            YGlobalLockGuard guard;
            calls_++;
            struct Leave {
                State& state;
                YGlobalLockGuard& guard;
                ~Leave() {
                    guard.Acquire();
                    if (--state.calls_ == 0)
                        state.Sweep(guard);
                }
            } leave{*this, guard};
            for (size_t i = 0; i < handlers_.size(); i++) {
                const std::shared_ptr<Handler> handler = handlers_[i];
                if (!handler->Hears(params))
                    continue;
                called = true;
                guard.Release();
                handler->call(params);
                guard.Acquire();
            }
            return called;
        }

    private:
        template <class Matches>
        void Kill(Matches matches) {
            YGlobalLockGuard guard;
            for (const auto& handler : handlers_)
                if (matches(*handler))
                    handler->alive = false;
            if (calls_ == 0)
                Sweep(guard);
        }
        // Takes dead handlers out; their functions end without the lock, since they may hold objects. Destructors call
        // this, so it allocates nothing.
        void Sweep(YGlobalLockGuard& guard) {
            const auto isAlive = [](const auto& handler) { return handler->alive; };
            const auto firstDead = std::stable_partition(handlers_.begin(), handlers_.end(), isAlive);
            std::shared_ptr<Handler> dead;
            for (auto i = handlers_.end(); i != firstDead;) {
                (*--i)->nextDead = std::move(dead);
                dead = std::move(*i);
            }
            handlers_.erase(firstDead, handlers_.end());
            isDeaf_ = handlers_.empty();
            guard.Release();
            while (dead)
                dead = std::exchange(dead->nextDead, nullptr);
        }

        std::vector<std::shared_ptr<Handler>> handlers_;
        std::atomic<bool> isDeaf_ = true;  // no handler, so no lock: most events, and those of the audio thread
        std::atomic<int> epoch_ = 0;       // calls posted in an earlier one were cancelled
        int calls_ = 0;                    // running ones; the list only shrinks when there is none
    };

    std::shared_ptr<State> state_ = std::make_shared<State>();
};
