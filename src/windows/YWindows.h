#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "controls/YHelpPage.h"
#include "core/YString.h"
#include "style/YStyle.h"
#include "windows/YWindowSystem.h"

class YLoadedLibrary;
class YModule;

// The root of everything that is shown: the window system, the style of all windows without one of their own, and the
// list of windows. There is one while the user interface is in use.
class YWindows : public YObject {
public:
    YWindows(std::unique_ptr<YWindowSystem> system, std::unique_ptr<YStyle> defaultStyle);
    ~YWindows() override;
    static YWindows* Get();  // null when there is none; any thread

    // A program and the libraries of the same maker that it loads share one YWindows: the program hands its own to each
    // library, which takes it by a service of its module unless it has one already.
    static void ShareWith(const YLoadedLibrary& library);
    static void AddServices(YModule& module);

    YWindowSystem& GetSystem() { return *system_; }
    YStyle& GetDefaultStyle() { return *defaultStyle_; }
    void ReapplyStyle(const YStyle& style);  // measures all windows that use it anew

    void AddWindow(YControl& window) { windows_.push_back(&window); }
    void RemoveWindow(YControl& window) { std::erase(windows_, &window); }
    bool IsRegisteredWindow(const YControl* window) const;
    const std::vector<YControl*>& GetWindows() const { return windows_; }

    // Has posted events delivered and marked controls repainted soon. Any thread; never waits.
    void RequestUpdate();
    // Delivers the events now, and repaints marked controls unless it has just done so: then it comes back for them.
    // The window system calls it after its messages.
    void ProcessPending();

    // One shape for all windows, such as Wait during long work.
    std::optional<YStdCursor> GetForcedPointer() const { return forcedPointer_; }
    void SetForcedPointer(std::optional<YStdCursor> shape);

    // False within 100 ms after a window was hidden: the click that closed a menu must not reach what lies below.
    bool IsClickGuardOver() const;
    void StartClickGuard();
    void EndClickGuard() { clickGuardEndMs_ = INT64_MIN; }  // when no click hid the window

    YRect GetScreenWorkArea(const YControl* control) const;  // of the screen where it is; null: the main screen

    bool tabletMode = false;     // nobody moves the pointer then
    bool asksBeforeLoss = true;  // whether the user wants YConfirmLoss to ask
    YString stateFolder;         // for the state files of windows; empty: nothing is saved or restored
    std::function<bool(YControl&, YHelpRequest)> showHelp = YShowHelpPage;  // answers whether there is any

private:
    class Registration;

    std::unique_ptr<YWindowSystem> system_;
    std::unique_ptr<YStyle> defaultStyle_;
    std::vector<YControl*> windows_;
    std::optional<YStdCursor> forcedPointer_;
    int64_t clickGuardEndMs_ = INT64_MIN;
    int64_t nextRepaintMs_ = INT64_MIN;
    std::unique_ptr<Registration> registration_;  // ends first
};
