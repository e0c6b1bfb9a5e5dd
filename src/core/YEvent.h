#pragma once

#include <algorithm>
#include <functional>

#include "core/YEventProcessor.h"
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

// Tells others that something happened. An event is a member of the object that raises it; others add handlers.
// Handlers run in the order in which they were added, never under a lock, and may add and remove handlers, post,
// and destroy the event, the target or the sender. Whoever deletes an item that posted calls carry calls
// CancelPending first.
template <class Params>
class YEvent : public YEventTarget {
public:
    YEvent() = default;
    YEvent(const YEvent&) : YEvent() {}  // a copy has no handlers
    YEvent& operator=(const YEvent&) { return *this; }
    ~YEvent() override {
        CancelPending();
        state_->Close();
    }

    void AddHandler(YEventTarget* target, std::function<void(const Params&)> handler) {
        state_->Add(target, std::move(handler));
        target->AttachEvent(state_);
    }
    template <class Target, class Class>
    void AddHandler(Target* target, void (Class::*method)(const Params&)) {
        AddHandler(target,
                   std::function<void(const Params&)>([=](const Params& params) { (target->*method)(params); }));
    }
    template <class Target, class Class>
    void AddHandler(Target* target, void (Class::*method)()) {
        AddHandler(target, std::function<void(const Params&)>([=](const Params&) { (target->*method)(); }));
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
    bool HasHandlers() const { return state_->HasHandlers(); }

    // Calls the handlers now; true when there was one. This event may be gone afterwards.
    bool CallHandlers(Params params = {}) {
        params.processor = nullptr;
        const std::shared_ptr<State> keep = state_;
        return keep->Call(params);
    }
    // Calls them later, on the thread that drains the processor; false and nothing queued when there is none.
    bool Post(YEventProcessor& processor, Params params = {}) {
        if (!HasHandlers())
            return false;
        params.processor = &processor;
        state_->SetProcessor(&processor);
        processor.Enqueue(state_, [state = std::weak_ptr<State>(state_), params = std::move(params)] {
            if (const auto keep = state.lock())
                keep->Call(params);
        });
        return true;
    }
    void CancelPending() {
        if (YEventProcessor* processor = state_->GetProcessor())
            processor->RemoveEvent(state_.get());
    }

private:
    struct Handler {
        const YEventTarget* target;
        std::function<void(const Params&)> call;
        bool alive = true;  // under the library-wide lock
    };

    class State : public YEventState {
    public:
        void Add(const YEventTarget* target, std::function<void(const Params&)> call) {
            auto handler = std::make_shared<Handler>(Handler{target, std::move(call)});
            YGlobalLockGuard guard;
            handlers_.push_back(std::move(handler));
        }
        void RemoveHandlersOf(const YEventTarget* target) override {
            Kill([=](const Handler& handler) { return handler.target == target; });
        }
        void Close() {
            Kill([](const Handler&) { return true; });
        }
        bool HasHandlers() const {
            YGlobalLockGuard guard;
            return std::ranges::any_of(handlers_, [](const auto& handler) { return handler->alive; });
        }
        void SetProcessor(YEventProcessor* processor) {
            YGlobalLockGuard guard;
            processor_ = processor;
        }
        YEventProcessor* GetProcessor() const {
            YGlobalLockGuard guard;
            return processor_;
        }

        bool Call(const Params& params) {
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
                if (!handler->alive)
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
        // Takes dead handlers out; their functions end without the lock, since they may hold objects.
        void Sweep(YGlobalLockGuard& guard) {
            std::vector<std::shared_ptr<Handler>> dead;
            const auto firstDead = std::stable_partition(handlers_.begin(), handlers_.end(),
                                                         [](const auto& handler) { return handler->alive; });
            dead.assign(firstDead, handlers_.end());
            handlers_.erase(firstDead, handlers_.end());
            guard.Release();
        }

        std::vector<std::shared_ptr<Handler>> handlers_;
        YEventProcessor* processor_ = nullptr;
        int calls_ = 0;  // running ones; the list only shrinks when there is none
    };

    std::shared_ptr<State> state_ = std::make_shared<State>();
};
