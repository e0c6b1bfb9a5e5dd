#pragma once

#include "controls/YLayoutLoader.h"
#include "controls/YTabSet.h"
#include "controls/YWindow.h"

// The window that a layout document describes. Each tab shows the page that has its place in the last layout.
class YControlsWindow : public YWindow {
public:
    explicit YControlsWindow(const YXMLItem& document) : YWindow(nullptr, {}, {}) {
        GetWindowOptions().savesFile = false;
        YLayoutLoader::Load(*this, document);
        auto& tabs = Get<YTabSet>(u"tabs");
        int tab = 0;
        for (const auto& child : GetChildren())
            if (child->GetLayout() == GetLayouts().back().get())
                tabs.GetTab(tab++).page = child.get();
        tabs.Actualise();
    }

    template <class Control = YControl>
    Control& Get(std::u16string_view name) {
        return dynamic_cast<Control&>(*Find(*this, name));
    }

private:
    static YControl* Find(YControl& control, std::u16string_view name) {
        if (control.GetName() == name)
            return &control;
        for (const auto& child : control.GetChildren())
            if (YControl* found = Find(*child, name))
                return found;
        return nullptr;
    }
};
