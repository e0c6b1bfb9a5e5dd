#pragma once

#include "controls/YLayoutLoader.h"
#include "controls/YTabSet.h"
#include "controls/YWindow.h"
#include "io/YPath.h"

// One of each control. Whoever includes this file is compiled with the path of controls.xml.
inline YXMLItem YLoadControlsDocument() {
    YXMLItem document;
    document.LoadFile(YPathFromBytes(CONTROLS_DOCUMENT));
    return document;
}

// The first control with this name in a window.
template <class Control = YControl>
Control& YGetControl(YControl& window, std::u16string_view name) {
    const auto find = [&](const auto& self, YControl& control) -> YControl* {
        if (control.GetName() == name)
            return &control;
        for (const auto& child : control.GetChildren())
            if (YControl* found = self(self, *child))
                return found;
        return nullptr;
    };
    return dynamic_cast<Control&>(*find(find, window));
}

// Fills a window as a layout document says. Each of its tabs shows the page that has its place in the last layout.
inline void YFillWithControls(YControl& window, const YXMLItem& document) {
    YLayoutLoader::Load(window, document);
    auto& tabs = YGetControl<YTabSet>(window, u"tabs");
    int tab = 0;
    for (const auto& child : window.GetChildren())
        if (child->GetLayout() == window.GetLayouts().back().get())
            tabs.GetTab(tab++).page = child.get();
    tabs.Actualise();
}

class YControlsWindow : public YWindow {
public:
    explicit YControlsWindow(const YXMLItem& document) : YWindow(nullptr, {}, {}) {
        GetWindowOptions().savesFile = false;
        YFillWithControls(*this, document);
    }

    template <class Control = YControl>
    Control& Get(std::u16string_view name) {
        return YGetControl<Control>(*this, name);
    }
};
