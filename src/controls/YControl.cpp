#include "controls/YControl.h"

#include "controls/YCaptionButton.h"
#include "controls/YRenderer.h"
#include "controls/YWindowRecord.h"
#include "style/YStyle.h"
#include "windows/YWindows.h"

// The tree, and the state of a control.

YWindowReader::YWindowReader(const YControl& control) : lock_(control.GetWindowRecord().lock), guard_(lock_.get()) {}
YWindowWriter::YWindowWriter(const YControl& control) : lock_(control.GetWindowRecord().lock), guard_(lock_.get()) {}

YControl::YControl(YControl* parent, YString name)
    : name_(std::move(name)), parent_(parent), topLevel_(parent ? parent->topLevel_ : this) {
    if (!parent)
        window_ = std::make_unique<YWindowRecord>();
}

YControl::~YControl() {
    // Before the lock: another thread may have to finish what it does with this window.
    if (YWindows* windows = YWindows::Get(); windows && window_ && window_->isNative)
        windows->GetSystem().EndDialogs(*this);
    const YWindowWriter lock(*this);
    if (window_)
        EndWindow();
    KillTimer();
    ReleaseStyleData();
    layouts_.clear();
    extraCaptionButtons_.clear();
    while (!children_.empty())
        DeleteChild(*children_.front());
    Unlink();
    if (YWindows* windows = YWindows::Get())
        windows->GetSystem().Forget(*this);
}

void YControl::Unlink() {
    if (HasCapture())
        ReleaseMouse();
    if (layout_)
        layout_->Remove(*this);
    if (twin_)
        twin_->twinOf_ = nullptr;
    if (twinOf_)
        twinOf_->twin_ = nullptr;
    if (collapseGroup_)
        std::erase(*collapseGroup_, this);

    YWindowRecord& window = GetWindowRecord();
    if (window.focused == this)
        window.focused = nullptr;
    std::erase(window.fallbackHandlers, this);
    if (nextInRing_)
        nextInRing_->previousInRing_ = previousInRing_;
    if (previousInRing_)
        previousInRing_->nextInRing_ = nextInRing_;

    if (!parent_)
        return;
    for (YControl** link :
         {&parent_->hoverChild_, &parent_->captureChild_, &parent_->focusChild_, &parent_->clientControl_})
        if (*link == this)
            *link = nullptr;
}

void YControl::TakeChild(std::unique_ptr<YControl> child) {
    const YWindowWriter lock(*this);
    children_.push_back(std::move(child));
}

void YControl::DeleteChild(YControl& child) {
    const YWindowWriter lock(*this);
    const auto place = std::ranges::find(children_, &child, &std::unique_ptr<YControl>::get);
    if (place == children_.end())
        YRaise(u"Index out of range.");
    const std::unique_ptr<YControl> ends = std::move(*place);
    children_.erase(place);
}

bool YControl::DeleteChildren(int first) {
    const YWindowWriter lock(*this);
    const YControl* focused = GetWindowRecord().focused;
    clientControl_ = nullptr;
    layouts_.clear();
    if (first <= 0)
        ReleaseStyleData();
    for (size_t i = std::max(first, 0); i < children_.size();)
        if (first > 0 && children_[i]->options.staysWithParent)
            i++;
        else
            DeleteChild(*children_[i]);
    scrollOffset_ = {};
    return focused && !GetWindowRecord().focused;
}

YString YControl::GetNamePath(int lettersOfEach) const {
    YString path = parent_ ? parent_->GetNamePath(lettersOfEach) : YString();
    if (name_.IsEmpty())
        return path;
    if (!path.IsEmpty())
        path.AppendChar(u'_');
    return path.Append(name_.Mid(0, lettersOfEach));
}

bool YControl::IsIn(const YControl& ancestor) const {
    const YControl* control = this;
    while (control && control != &ancestor)
        control = control->parent_;
    return control;
}

YWindowRecord& YControl::GetWindowRecord() const { return *topLevel_->window_; }
YWindowOptions& YControl::GetWindowOptions() const { return GetWindowRecord().options; }

void YControl::SetControlType(YControlType type) { Change(controlType_, type); }

void YControl::SetFont(YStdFont font) { Change(font_, font); }

YStyle* YControl::FindStyle() const {
    if (YStyle* own = GetWindowRecord().style)
        return own;
    YWindows* windows = YWindows::Get();
    return windows ? &windows->GetDefaultStyle() : nullptr;
}

YStyle& YControl::GetStyle() const {
    YStyle* style = FindStyle();
    if (!style)
        YRaise(YErrorCode::NotReady, u"Style resources have not been loaded.");
    return *style;
}

void YControl::SetStyle(YStyle* style) {
    const YWindowWriter lock(*this);
    if (style == GetWindowRecord().style)
        return;
    topLevel_->ReleaseStyleData();
    GetWindowRecord().style = style;
    InvalidateMinimalSizes();
}

void YControl::ReleaseStyleData() {
    const YWindowWriter lock(*this);
    for (const auto& child : children_)
        child->ReleaseStyleData();
    YStyle* style = isPrepared_ ? FindStyle() : nullptr;
    isPrepared_ = false;
    if (!style)
        return;
    style->GetRenderer().ReleaseControl(*this);
    style->ReleaseControl(*this);
}

YDrawState YControl::GetDrawState() const {
    return {.enabled = IsEnabled(),
            .focused = HasFocus(),
            .highlighted = isHovered_ && options.showsHover,
            .clicked = IsPressed(native::Button::Left) && options.showsPress};
}

YColor YControl::GetColor(YStdColor color) const { return GetStyle().GetColor(color, *this, GetDrawState()); }
int YControl::ScaleX(int length) const { return GetStyle().ScaleX(length); }
int YControl::ScaleY(int length) const { return GetStyle().ScaleY(length); }

YSize YControl::GetSize() const {
    if (!isCollapsed_)
        return size_;
    return {collapsedSize_.width ? collapsedSize_.width : size_.width,
            collapsedSize_.height ? collapsedSize_.height : size_.height};
}

void YControl::SetSize(YSize size) {
    const YWindowWriter lock(*this);
    if (size == size_)
        return;
    const YSize before = size_;
    if (parent_) {
        RepaintInParent();
        size_ = size;
        (isPlaced_ ? parent_ : this)->UpdateVisibleRects();
        RepaintInParent();
        return;
    }
    size_ = size;
    RequestLayout();
    if (window_->isNative) {
        YWindows::Get()->GetSystem().SetRect(*this, GetSize().ToRect().MovedBy(position_));
        OnNativeResized(before, size_);
    }
}

void YControl::ApplyStyleDefaultSize() {
    size_ = GetStyle().GetTypeDefaultSize(*this);
    minimalSize_ = {};
}

YPoint YControl::GetOffset() const {
    if (placing.isOverlay || (isPlaced_ && placing.ignoresScrolling))
        return position_;
    const YPoint client = isPlaced_ || !parent_ ? YPoint{} : parent_->clientRect_.TopLeft();
    return position_ + scrollOffset_ + client;
}

YRect YControl::GetRectInParent() const { return GetRect().MovedBy(GetOffset()); }

YRect YControl::GetContentRect() const {
    YRect content = contentRect_;
    GetStyle().AdjustContentRect(*this, content);
    return content;
}

// What the control covered is painted anew: its rectangle, or all of the parent when the layout moved others as well.
void YControl::RepaintInParent() {
    if (isPlaced_)
        parent_->Invalidate();
    else
        parent_->InvalidateRect(GetRectInParent());
}

void YControl::SetVisible(bool visible) {
    const YWindowWriter lock(*this);
    if (visible == isVisible_)
        return;
    const bool wasShowing = IsShowing();
    isVisible_ = visible;
    if (!visible && wasShowing)
        NotifyHidden();
    if (twin_)
        twin_->SetVisible(visible);
    if (!GetWindowRecord().isReady)
        return;
    if (!visible && ContainsFocus())
        FocusNext();
    if (!parent_)
        Invalidate();
    else if (parent_->IsShowing() && isPlaced_)
        parent_->RequestLayout();
    else if (parent_->IsShowing()) {
        UpdateVisibleRects();
        RepaintInParent();
    }
}

bool YControl::IsShowing() const {
    if (GetSize().IsEmpty())
        return false;
    const YControl* control = this;
    while (control && control->isVisible_)
        control = control->parent_;
    return !control;
}

void YControl::SetEnabled(bool enabled) {
    const YWindowWriter lock(*this);
    if (enabled == isEnabled_)
        return;
    isEnabled_ = enabled;
    Invalidate();
    if (twin_)
        twin_->SetEnabled(enabled);
    if (!enabled && ContainsFocus())
        FocusNext();
}

void YControl::SetChildrenEnabled(bool enabled) {
    const YWindowWriter lock(*this);
    if (enabled == areChildrenEnabled_)
        return;
    areChildrenEnabled_ = enabled;
    Invalidate();
    if (!enabled && ContainsFocus())
        FocusNext();
}

bool YControl::IsEnabled() const {
    const YWindowReader lock(*this);
    for (const YControl* control = this; control; control = control->parent_) {
        if (!control->isEnabled_)
            return false;
        if (control->parent_ && !control->parent_->areChildrenEnabled_ && !control->options.ignoresParentEnabled)
            return false;
    }
    return true;
}

void YControl::SetCollapsed(bool collapsed) {
    const YWindowWriter lock(*this);
    if (collapsed == isCollapsed_)
        return;
    const YSize before = GetSize();
    isCollapsed_ = collapsed;
    OnCollapsedChanged();
    if (collapseGroup_)
        for (YControl* other : *collapseGroup_)
            other->isCollapsed_ = collapsed;
    if (!GetWindowRecord().isReady)
        return;

    SendSystemEvent({.kind = YSystemEvent::Kind::CollapsedChanged});
    if (parent_) {
        parent_->UpdateVisibleRects();
        parent_->Invalidate();
        return;
    }
    RequestLayout();
    if (window_->isNative) {
        YWindows::Get()->GetSystem().SetRect(*this, GetRect().MovedBy(position_));
        OnNativeResized(before, GetSize());
    }
}

void YControl::SetTwin(YControl* twin) {
    const YWindowWriter lock(*this);
    if (twin_)
        twin_->twinOf_ = nullptr;
    if (twin && twin->twinOf_)
        twin->twinOf_->twin_ = nullptr;
    twin_ = twin;
    if (twin)
        twin->twinOf_ = this;
}

void YControl::CollapseTogether(YControl& other) {
    if (!collapseGroup_)
        collapseGroup_ = std::make_shared<std::vector<YControl*>>(1, this);
    if (other.collapseGroup_)
        std::erase(*other.collapseGroup_, &other);
    other.collapseGroup_ = collapseGroup_;
    collapseGroup_->push_back(&other);
}

YControl* YControl::ChildAt(YPoint inWindow) const {
    const YWindowReader lock(*this);
    for (const auto& child : children_)
        if (child->isVisible_ && child->HitTestShape(inWindow))
            return child.get();
    return nullptr;
}

YControl& YControl::FindDeepestChildAt(YPoint inWindow) {
    const YWindowReader lock(*this);
    YControl* deepest = this;
    while (YControl* child = deepest->ChildAt(inWindow))
        deepest = child;
    return *deepest;
}

bool YControl::HitTestShape(YPoint inWindow) const {
    const YWindowReader lock(*this);
    return GetStyle().HitTestShape(*this, inWindow - windowPosition_);
}

YEvent<YOnClickParams>& YControl::OnMouseClick(YMouseClick click) {
    auto& event = mouseClicks_[static_cast<int>(click)];
    if (!event)
        event = std::make_unique<YEvent<YOnClickParams>>();
    return *event;
}

void YControl::Notify() { onNotify.CallHandlers({.sender = this}); }
void YControl::PostNotify() { onNotify.Post(YGlobalEventProcessor(), {.sender = this}); }

void YControl::WriteHelpInfo(YXMLItem& item) const {
    if (!help_.IsEmpty())
        item.SetAttribute(u"info", help_);
}

bool YControl::ShowHelp(YHelpRequest request) {
    YWindows* windows = YWindows::Get();
    return windows && windows->showHelp && windows->showHelp(*this, request);
}

void YControlList::ActualiseAll() const {
    for (YControl* control : *this)
        control->Actualise();
}
