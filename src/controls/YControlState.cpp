/*
 * A window's state is written to a tree of XML items that follows the tree of controls, and is
 * read back from it. SaveState and RestoreState each handle their own control and then go through
 * the children with ForEachSavedChild, which gives both the same element names. RestoreWindowRect
 * turns a saved place and size into ones that suit the present owner, scale and screen.
 * SaveStateToFile and RestoreWindowState do the same with a file that is named after the window.
 */
#include <cmath>

#include "controls/YCaptionButton.h"
#include "controls/YControl.h"
#include "controls/YWindowRecord.h"
#include "io/YFile.h"
#include "io/YMLParser.h"
#include "io/YPath.h"
#include "style/YStyle.h"
#include "windows/YWindows.h"

// Saving and restoring how the user left a window.

namespace {

// Calls back with every child that has a state, and the name of its element. Whoever hears that one was restored may
// add and delete others.
template <class Visit>
void ForEachSavedChild(const YControl& control, Visit&& visit) {
    if (!control.options.savesChildren)
        return;
    int place = 0;
    for (size_t i = 0; i < control.GetChildren().size();) {
        YControl* const child = control.GetChildren()[i].get();
        if (child->options.savesState) {
            const bool isNamed = YMLParser::IsName(child->GetName());
            // The number counts every child that saves its state, named or not: an unnamed one
            // behind a single named one is "control1". Adding or reordering such children
            // therefore changes which state an unnamed one finds.
            visit(*child, isNamed ? child->GetName() : YFormat(u"control{0}", place));
            place++;
        }
        const auto now = control.GetChildren();
        const auto found = std::ranges::find(now, child, &std::unique_ptr<YControl>::get);
        // The visit may have deleted the child, so its pointer is only compared here and not
        // followed. If the child is gone, its successor has moved to place i, which stays; if a
        // new child was put before the one at place 2, that one is found at 3 and the loop goes on
        // at 4.
        i = found == now.end() ? i : found - now.begin() + 1;
    }
}

bool HasState(const YCaptionButton& button) { return button.switchable && YMLParser::IsName(button.name); }

constexpr int kFullSize = 1000;  // of a saved scale

// Shortens the length to the area first and then shifts the start, so the result lies inside the
// area. In 0 to 1919, a start of 1800 with length 400 becomes 1520 to 1919. The sums are in 64
// bits because start and length may come from a file.
YSpan PullInto(YSpan area, int64_t first, int64_t length) {
    length = std::min<int64_t>(length, area.Length());
    first = std::max<int64_t>(area.first, std::min(first, int64_t{area.last} - length + 1));
    return {static_cast<int>(first), static_cast<int>(first + length - 1)};
}

}  // namespace

bool YControl::SaveState(YXMLItem& item) const {
    const YWindowReader lock(*this);
    bool hasState = isCollapsable_;
    if (isCollapsable_)
        item.SetAttributeInt(u"collapsed", isCollapsed_);
    for (const auto& button : extraCaptionButtons_)
        if (HasState(*button)) {
            item.SetAttributeInt(button->name, button->switched.Get());
            hasState = true;
        }
    if (window_ && window_->options.savesPosition) {
        const YPoint owner = window_->owner ? window_->owner->GetScreenOrigin() : YPoint{};
        const YPoint opened = owner + window_->fromOwner;
        // Where an edge of the screen has kept the window from its place, there may be room the next time.
        const bool isUnmoved = window_->isNative && PullIntoScreen(opened) == position_;
        // The wanted place is saved in preference to the one the screen allowed; otherwise each
        // save at an edge would make the shift permanent.
        const YPoint place = isUnmoved ? opened : position_;
        item.SetAttributeInt(u"windowposx", place.x);
        item.SetAttributeInt(u"windowposy", place.y);
        if (window_->owner) {
            item.SetAttributeInt(u"ownerposx", owner.x);
            item.SetAttributeInt(u"ownerposy", owner.y);
        }
        hasState = true;
    }
    if (window_ && window_->options.savesSize && IsMaximized()) {
        item.SetAttributeInt(u"maximized", 1);
    } else if (window_ && window_->options.savesSize) {
        // The item may still hold the mark from an earlier save, and RestoreWindowRect would then
        // maximize the window and ignore the size.
        item.RemoveAttribute(u"maximized");
        item.SetAttributeInt(u"windowsizex", size_.width);
        item.SetAttributeInt(u"windowsizey", size_.height);
        // Saves what 1000 units come to at the present scale, so that a later start with another
        // scale can convert the size.
        item.SetAttributeInt(u"windowscalex", ScaleX(kFullSize));
        item.SetAttributeInt(u"windowscaley", ScaleY(kFullSize));
    }
    ForEachSavedChild(*this, [&](const YControl& child, const YString& name) {
        const bool isNew = !item.HasSubItem(name);  // children of the same name share one
        YXMLItem& state = item.GetOrAddSubItem(name);
        if (child.SaveState(state))
            hasState = true;
        else if (isNew)
            state.Delete();
    });
    return hasState;
}

void YControl::RestoreState(const YXMLItem& item) {
    const YWindowWriter lock(*this);
    if (isCollapsable_)
        SetCollapsed(item.GetAttributeInt(u"collapsed") != 0);
    if (options.savesChildren)
        for (const auto& button : extraCaptionButtons_)
            if (HasState(*button))
                button->RestoreState(item);
    if (window_ && window_->isNative && (window_->options.savesPosition || window_->options.savesSize))
        RestoreWindowRect(item);
    ForEachSavedChild(*this, [&](YControl& child, const YString& name) {
        if (const YXMLItem* state = item.FindSubItem(name))
            child.RestoreState(*state);
    });
}

void YControl::RestoreWindowRect(const YXMLItem& item) {
    const bool isMaximized = item.GetAttributeInt(u"maximized") != 0;
    if (!isMaximized && !item.HasAttribute(u"windowposx"))
        return;
    // The minimal size is the lower limit for the restored size further down, so it has to be
    // valid by then.
    if (!window_->minimalSizesValid) {
        ApplyClientDefaultSizes();
        ComputeMinimalSizes();
    }
    if (isMaximized) {
        CenterOverOwner();  // on whose screen it is large, and where "Restore" finds it
        Maximize();
        window_->positionRestored = true;
        return;
    }
    // The window goes along with its owner: each of two editors side by side has its windows over itself.
    const auto getPlace = [&item](std::u16string_view window, std::u16string_view owner, int present,
                                  int presentOwner) {
        const auto get = [&item](std::u16string_view name, int otherwise) {
            return int64_t{YClampCoordinate(item.GetAttributeInt(name, otherwise))};
        };
        // The saved distance from the owner is applied to where the owner is now: saved at 500
        // with the owner at 300, the window goes to 1000 when the owner is at 800. If no owner
        // position was saved, the present one stands in for it and the saved place is used as it
        // is.
        return get(window, present) + presentOwner - get(owner, presentOwner);
    };
    const YPoint owner = window_->owner ? window_->owner->GetScreenOrigin() : YPoint{};
    const int64_t x = getPlace(u"windowposx", u"ownerposx", position_.x, owner.x);
    const int64_t y = getPlace(u"windowposy", u"ownerposy", position_.y, owner.y);
    const auto getLength = [&item](std::u16string_view size, std::u16string_view scale, int present, int presentScale) {
        // A width of 400 saved with scale 1000 becomes 600 where the scale is now 1500. The lower
        // limit of 1 prevents a division by zero, and the size is clamped before it is multiplied,
        // so a damaged file cannot overflow the rounding.
        const double growth = presentScale / std::max(1.0, item.GetAttributeDouble(scale, presentScale));
        return std::llround(std::clamp(item.GetAttributeDouble(size, present), 0.0, 1e6) * growth);
    };
    const int64_t width = std::max<int64_t>(getLength(u"windowsizex", u"windowscalex", size_.width, ScaleX(kFullSize)),
                                            minimalSize_.width);
    const int64_t height = std::max<int64_t>(
        getLength(u"windowsizey", u"windowscaley", size_.height, ScaleY(kFullSize)), minimalSize_.height);

    // A place that lies far off every screen is not worth keeping.
    const YPoint middle{YClampCoordinate(x + width / 2), YClampCoordinate(y + height / 2)};
    const YRect area = YWindows::Get()->GetSystem().GetWorkArea(middle);
    const YSpan areaColumns = YAlong(area, YAxis::X), areaRows = YAlong(area, YAxis::Y);
    const auto isNear = [](YSpan screen, int64_t first, int64_t length) {
        const int64_t reach = screen.Length();
        // The window may reach at most one screen length beyond either end. On a screen from 0 to
        // 1919 it has to start at -1920 or later and end by 3840.
        return first >= screen.first - reach && first + length <= screen.first + 2 * reach;
    };
    if (!isNear(areaColumns, x, width) || !isNear(areaRows, y, height))
        return;
    const YSpan columns = PullInto(areaColumns, x, width);
    const YSpan rows = PullInto(areaRows, y, height);
    // fromOwner keeps the wanted place while position_ gets the one pulled onto the screen.
    // SaveState compares the two to tell whether the user has moved the window.
    window_->fromOwner = YPoint{YClampCoordinate(x), YClampCoordinate(y)} - owner;
    position_ = {columns.first, rows.first};
    size_ = {columns.Length(), rows.Length()};
    if (isCollapsed_)
        collapsedSize_ = GetStyle().GetCollapsedSize(*this);
    SetWindowPosition(position_);
    window_->positionRestored = true;
}

YString YControl::GetWindowStateFileName() const {
    const YWindowReader lock(*this);
    const YWindows* windows = YWindows::Get();
    if (!windows || windows->stateFolder.IsEmpty() || name_.IsEmpty())
        return {};
    std::u16string file(name_.View());
    // Replaces what would make the name a path or start it with a dot, so the file stays directly
    // in stateFolder: "../x" becomes "_._x.winstate".
    for (size_t i = 0; i < file.size(); i++)
        if (file[i] == u'/' || file[i] == u'\\' || (file[i] == u'.' && i == 0))
            file[i] = u'_';
    return YCombinePath(windows->stateFolder, YFormat(u"{0}.winstate", YString(std::u16string_view(file))));
}

bool YControl::SaveStateToFile() const {
    const YString file = GetWindowStateFileName();
    if (file.IsEmpty())
        return false;
    return YGuard("YControl::SaveStateToFile", false, [&] {
        YXMLItem state(u"ControlState");
        // The result is not needed here: the file is written even if no control had a state.
        SaveState(state);
        state.SaveFile(file, YXMLLayout::Indented);
        return true;
    });
}

bool YControl::RestoreWindowState() {
    const YString file = GetWindowStateFileName();
    // Without a file, as at the first start, the window is left as it is and the caller gets
    // false.
    if (file.IsEmpty() || !YFile::Exists(file))
        return false;
    return YGuard("YControl::RestoreWindowState", false, [&] {
        YXMLItem state;
        state.LoadFile(file);
        RestoreState(state);
        return true;
    });
}
