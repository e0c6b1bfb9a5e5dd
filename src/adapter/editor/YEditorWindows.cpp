/*
 * Holds the windows that are open beside an editor in one object attached to the top-level window
 * of the owner. The object is made on first use, whichever function comes first. Showing a window
 * closes and destroys its predecessor in the same slot before a new one is built and opened. The
 * calls made with each tick go through VisitShown to the visible windows.
 */
#include "adapter/editor/YEditorWindows.h"

#include "adapter/editor/ControllerEditor.h"
#include "adapter/editor/MultiParameterEditor.h"

namespace {

using Plugin = YAudioEffectPluginToAudioPluginAdapter;

// The windows of one editor. Attached to the editor's own window, they end with it.
struct OpenWindows : YObject {
    std::unique_ptr<YEditorWindow> controllers;
    std::array<std::unique_ptr<YEditorWindow>, YMultiParameters::kCount> multiParameters;

    template <class Visit>
    void VisitShown(const Visit& visit) const {
        // A slot may be empty or hold a window that isn't visible. Neither is followed, and
        // nothing counts as held there.
        if (controllers && controllers->IsVisible())
            visit(*controllers);
        for (const auto& window : multiParameters)
            if (window && window->IsVisible())
                visit(*window);
    }
};

constexpr uint32_t kTag = YTag("EdWn");

OpenWindows& GetWindows(const YControl& owner) {
    // Goes by the top level, so that any control inside the editor leads to the same windows.
    YObjectSlots8& attachments = owner.GetTopLevel().attachments;
    if (!attachments.Has(kTag))
        attachments.SetOwned(kTag, std::make_unique<OpenWindows>());
    return *attachments.Get<OpenWindows>(kTag);
}

// The old one closes first, so that the new one finds the place where the user left it.
void Close(std::unique_ptr<YEditorWindow>& window) {
    if (window)
        window->CloseAll();
    window.reset();
}

}  // namespace

void YShowControllerEditor(YControl& owner, Plugin& plugin, std::optional<int> controller) {
    std::unique_ptr<YEditorWindow>& window = GetWindows(owner).controllers;
    Close(window);
    window = std::make_unique<Plugin::ControllerEditor>(owner, plugin, controller);
    window->Open();
}

void YShowMultiParameterEditor(YControl& owner, Plugin& plugin, int index) {
    // The index isn't checked; it has to be from 0 to YMultiParameters::kCount - 1.
    std::unique_ptr<YEditorWindow>& window = GetWindows(owner).multiParameters[index];
    Close(window);
    window = std::make_unique<Plugin::MultiParameterEditor>(owner, plugin, index);
    window->Open();
}

void YCloseMultiParameterEditor(YControl& owner, int index) { Close(GetWindows(owner).multiParameters[index]); }

void YFollowEditorWindows(const YControl& owner) {
    GetWindows(owner).VisitShown([](YEditorWindow& window) { window.Follow(); });
}

std::vector<int> YGetHeldInEditorWindows(const YControl& owner) {
    std::vector<int> held;
    GetWindows(owner).VisitShown([&](const YEditorWindow& window) {
        const std::vector<int> inWindow = window.GetHeldParameters();
        // The lists are simply joined, so a parameter held in two windows appears twice.
        held.insert(held.end(), inWindow.begin(), inWindow.end());
    });
    return held;
}
