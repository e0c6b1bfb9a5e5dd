#pragma once

#include "controls/YControl.h"
#include "plugin/YAudioPlugin.h"

// The editor's window, which stands inside one of the host. Whoever draws an editor derives from it and fills it.
// It lives as long as its plug-in object: closing the editor only hides it. YMakeEditor puts it into hosts. GUI thread.
class YAudioPlugin::YEditor : public YControl {
public:
    explicit YEditor(YAudioPlugin& plugin);

    YAudioPlugin& GetPlugin() const { return plugin_; }
    // False as soon as the host begins to close it. Code that has waited for a dialog asks before it touches anything.
    bool IsAttached() const { return isAttached_; }

    // Makes the content anew, as another mode wants it, and asks the host for this size, or else for the one that fits
    // it. It happens later, so that the handler of a control that ends may call it.
    void RecreateEditor(YSize size = {});
    void RequestSize(YSize size);                        // from the host, which may refuse
    YSize GetWantedSize() const { return wantedSize_; }  // also where the screen has less room

protected:
    // Builds everything in it. The first time comes after the constructor.
    virtual void CreateContent() = 0;
    virtual void ForgetContent() {}                             // the content ends: nothing may point into it any more
    virtual YSize GetStartSize() const { return {1000, 731}; }  // at scale 1, when the user has chosen none
    virtual void FitInto(YSize) {}  // what the screen or the host leaves, when the content wants more

    // Every 50 ms while it is open, behind the plug-in object's own update.
    virtual void OnTick() {}
    virtual std::vector<int> GetHeldParameters() const { return {}; }  // that a hand holds, as the host counts them

private:
    friend class YEditorInHost;

    void OnTimer() final;
    void OnNativeResized(YSize before, YSize now) final;
    void BuildContent();
    void UpdateEdits();             // tells the host which controls are held
    void TellUserEdits();           // and what else the user has changed
    YSize ChooseSize();             // that it begins with
    YSize GetRoom() const;          // on the screen, inside the host's window
    void TakeHostSize(YSize size);  // never answered by a wish
    void HoldParameters(std::vector<int> parameters);

    YAudioPlugin& plugin_;
    bool isAttached_ = false;
    bool needsContent_ = true;
    bool isBuilding_ = false;          // sizes on the way are nobody's wish
    YSize nextSize_;                   // for the next content; nothing: what ChooseSize finds
    YSize wantedSize_;                 // by the user or the content
    YSize hostSize_;                   // of its place in the host's window
    int ticksToAnswer_ = 0;            // that the host has left, when it was asked for another size
    std::vector<int> heldParameters_;  // as the host was told
    uint32_t toldEdits_ = 0;
};
