#pragma once

#include <array>
#include <concepts>
#include <span>

#include "controls/YContentData.h"
#include "controls/YControlOptions.h"
#include "controls/YControlType.h"
#include "controls/YLayout.h"
#include "controls/YWindowLock.h"
#include "core/YKeyboardShortcut.h"
#include "core/YObjectSlots8.h"
#include "graphics/YDrawer.h"
#include "io/YXMLItem.h"
#include "windows/YSystemEvent.h"

class YCaptionButton;
class YRenderer;
class YStyle;
struct YDragEdges;
struct YWindowRecord;

// Which standard buttons a caption bar may show. Close, maximise and minimise are for windows only.
struct YCaptionButtons {
    bool close = true;
    bool maximise = true;
    bool minimise = true;
    bool help = true;
    bool operator==(const YCaptionButtons&) const = default;
};

enum class YMouseClick { Left, Right, Middle, LeftDouble, RightDouble, MiddleDouble };

// The base of every control and of every window: a window is the top control of a tree. A control owns its children,
// places them by its layouts, paints itself when it was invalidated and handles the events that reach it.
//
// A new kind of control overrides what it needs of these; YButton shows most of them at work:
//   MeasureContent, GetAdaptFlags           how much room it wants, and whether more is of use
//   Paint                                   its content; the style has painted the background of its type
//   ProcessSystemEvent                      mouse and keys
//   SaveState, RestoreState, LoadFromXml    what the user left behind, and what a layout document says
//
// Coordinates are pixels. Each control has its own, that begin at its upper left corner; events carry those of the
// window. A window's position is on the screen.
//
// Everything runs on the GUI thread. Only there windows open and end, captions change and texts are measured, as in a
// layout or in an open edit that gets a text. Another thread may read the rest of a tree while it holds a YWindowReader
// and change it while it holds a YWindowWriter; to have a control repainted it uses a YControlInvalidator. Operations
// take the lock themselves. Of all handlers only those of onRestored and onAfterPaint are called under it.
class YControl : public YEventTarget {
public:
    // Controls are made by AddChild, windows by MakeTopLevelWindow of a control without parent.
    explicit YControl(YControl* parent, YString name = {});
    ~YControl() override;
    YControl(const YControl&) = delete;
    YControl& operator=(const YControl&) = delete;

    // auto& title = panel.AddChild<YStatic>(u"title", content);
    template <class Control, class... Arguments>
    Control& AddChild(Arguments&&... arguments) {
        auto child = std::make_unique<Control>(this, std::forward<Arguments>(arguments)...);
        Control& added = *child;
        TakeChild(std::move(child));
        return added;
    }
    void DeleteChild(YControl& child);
    // Deletes all children from this one on, except those that stay with their parent, and all layouts. Answers
    // whether the focus went with them.
    bool DeleteChildren(int first = 0);

    const YString& GetName() const { return name_; }  // may be empty; saved states are found by it
    void SetName(YString name) { name_ = std::move(name); }
    YString GetNamePath(int lettersOfEach = INT32_MAX) const;  // from the window down, joined by "_"
    YControl* GetParent() const { return parent_; }
    std::span<const std::unique_ptr<YControl>> GetChildren() const { return children_; }  // later ones lie on top
    YControl& GetTopLevel() const { return *topLevel_; }
    bool IsTopLevel() const { return !parent_; }
    bool IsIn(const YControl& ancestor) const;  // or the same

    // Plain data for everybody. Whoever changes it in an open window asks for what the change needs: Invalidate,
    // RequestLayout or InvalidateMinimalSizes.
    YControlOptions options;
    YPlacing placing;
    // Whatever other parts of the library hang on a control; each has a tag of its own.
    YObjectSlots8 attachments;

    // Look.
    YControlType GetControlType() const { return controlType_; }
    void SetControlType(YControlType type);
    YStdFont GetFont() const { return font_; }
    void SetFont(YStdFont font);
    YStyle& GetStyle() const;      // the window's, else the default one
    void SetStyle(YStyle* style);  // of the whole window; null: the default one
    void ReleaseStyleData();       // what style and renderer keep for this control and those in it
    virtual YControlLook GetLook() const { return {}; }
    virtual YDrawState GetDrawState() const;
    YColor GetColor(YStdColor color) const;  // in the present draw state
    int ScaleX(int length) const;            // pixels at the size of the style
    int ScaleY(int length) const;
    bool IsContentInverted() const { return isContentInverted_; }  // light on dark became dark on light, or back
    void SetContentInverted(bool inverted) { isContentInverted_ = inverted; }  // the style decides it

    // Geometry. GetSize is the size on the screen: smaller than the full one while the control is collapsed.
    YPoint GetPosition() const { return position_; }
    void SetPosition(YPoint position) { position_ = position; }
    YSize GetSize() const;
    void SetSize(YSize size);
    YSize GetMinimalSize() const { return minimalSize_; }
    void SetMinimalSize(YSize size) { minimalSize_ = size; }
    YSize GetMaximalSize() const { return maximalSize_; }  // of a window that the user resizes
    void SetMaximalSize(YSize size) { maximalSize_ = size; }
    void ApplyStyleDefaultSize();                                    // for its type; constructors call it
    void SetScrollOffset(YPoint offset) { scrollOffset_ = offset; }  // moves the control against its position
    YPoint GetOffset() const;                                        // in the parent's coordinates
    YRect GetRectInParent() const;
    YPoint GetWindowPosition() const { return windowPosition_; }  // in the window's coordinates
    YRect GetRect() const { return GetSize().ToRect(); }
    YRect GetContentRect() const;                                       // where the control paints its own content
    const YRect& GetClientRect() const { return clientRect_; }          // what the layouts have left
    const YRect& GetFullClientRect() const { return fullClientRect_; }  // before the layouts
    const YRect& GetVisibleRect() const { return visibleRect_; }        // what its ancestors do not cut off

    bool IsVisible() const { return isVisible_; }
    void SetVisible(bool visible);
    bool IsShowing() const;  // with all its ancestors, and not empty
    bool IsEnabled() const;  // neither it nor something above it is disabled
    void SetEnabled(bool enabled);
    bool AreChildrenEnabled() const { return areChildrenEnabled_; }
    void SetChildrenEnabled(bool enabled);
    bool IsCollapsable() const { return isCollapsable_; }
    void SetCollapsable(bool collapsable) { isCollapsable_ = collapsable; }
    bool IsCollapsed() const { return isCollapsed_; }
    void SetCollapsed(bool collapsed);  // shows only its caption
    virtual void OnCollapsedChanged() {}
    // This one is shown, hidden, enabled and disabled together with that one.
    void SetTwin(YControl* twin);
    YControl* GetTwinOf() const { return twinOf_; }  // of a label: the control that it names
    // Controls that collapse together; a control is in one group at most.
    void CollapseTogether(YControl& other);

    YControl* ChildAt(YPoint inWindow) const;  // the first visible one there, or null
    YControl& FindDeepestChildAt(YPoint inWindow);
    bool HitTestShape(YPoint inWindow) const;

    // Layout.
    template <class Layout, class... Arguments>
    Layout& AddLayout(Arguments&&... arguments) {
        auto layout = std::make_unique<Layout>(*this, std::forward<Arguments>(arguments)...);
        Layout& added = *layout;
        layouts_.push_back(std::move(layout));
        return added;
    }
    std::span<const std::unique_ptr<YLayout>> GetLayouts() const { return layouts_; }  // the outermost first
    void MoveLayoutToFront(YLayout& layout);                                           // it becomes the outermost
    void ClearLayouts();
    YLayout* GetLayout() const { return layout_; }  // that places this control
    YControl* GetClientControl() const { return clientControl_; }
    void SetClientControl(YControl* control);  // fills what the layouts leave
    void RequestLayout();                      // places everything in it again
    void InvalidateMinimalSizes();             // and measures the whole window before

    // Measuring goes up the tree, arranging down.
    virtual YSize MeasureContent() { return {}; }                // what the own content needs, without borders
    virtual YSize GetAdaptedSize() { return MeasureContent(); }  // the same while AdaptSizes runs
    // With placing.isPlastic: how long the control must be along this axis when it has that length along the other one.
    virtual int ComputePlasticSize(YAxis axis, int otherLength);
    int GetPlasticExtent(YAxis axis, int otherLength);  // the same with borders
    virtual YAxes GetAdaptFlags() const;                // along which axes it can use more room
    // Takes from both what the control shows beside its content, such as a check mark or a scroll bar.
    virtual void AddDecorationSize(YRect& content, YRect& client);
    YSize GetMeasuredSize(YMeasure measure) const;  // with its layout border
    void ComputeMinimalSizes();                     // of everything in it, then its own
    void AdaptSizes();                              // grows every control to its present content
    void PlaceInRect(const YRect& cell);            // called by layouts
    void ArrangeChildren();
    virtual void UpdateVisibleRect();  // arranges its children
    void UpdateVisibleRects();         // of everything in it
    void PrepareShow();                // readies a window: its saved state, sizes, place on the screen

    // Painting. The drawer has the control's coordinates and style.
    virtual void PaintBackground(YDrawer& drawer);
    virtual void Paint(YDrawer&) {}
    void Invalidate();  // repaints it when the loop comes to it
    void InvalidateRect(const YRect& part);
    void RepaintNow();
    void UpdateWindowNow();                     // paints what was invalidated in the window
    virtual void Actualise() { Invalidate(); }  // takes its data anew from where they come from
    void PaintWindow(bool everything);          // brings the image of a window up to date; called by the window system

    // Events. Each answer tells whether the event was handled, so that nobody else gets it.
    bool SendSystemEvent(const YSystemEvent& event);                // to the right control in this tree
    bool ForwardSystemEvent(YControl& target, YSystemEvent event);  // to a control of any window
    // On the way down, before the controls below hear it; next is where it would go, or null.
    virtual bool PreviewSystemEvent(YControl* next, const YSystemEvent& event);
    virtual bool ProcessSystemEvent(const YSystemEvent& event);
    // Gets what no control of the window handled: the window itself moves and resizes, default buttons take Enter.
    virtual bool ProcessUnhandledEvent(const YSystemEvent& event);
    void AddFallbackHandler();
    void MakeDefault();  // of its window: bold, and a fallback handler
    bool IsDefault() const { return isDefault_; }
    bool IsPressed(native::Button button) const { return pressed_[static_cast<int>(button)]; }

    virtual void OnMouseEnter();
    virtual void OnMouseLeave();
    virtual void ClearHover();
    bool IsHovered() const { return isHovered_; }
    void CaptureMouse();  // hears the mouse alone until ReleaseMouse
    void ReleaseMouse();
    bool HasCapture() const;

    virtual YPointerShape GetCursorAt(YPoint point) const;
    void UpdatePointerShape();  // for the place where the pointer is
    void SetPointerShapeAt(YPoint point);
    YPoint GetPointerInWindow() const;
    YPoint GetPointerPosition() const;
    bool SetPointerPosition(YPoint point);  // false when the pointer stayed where it was
    void PreventDoubleClick();              // the press became a drag: the next one begins anew
    YModifiers GetKeyboardModifiers() const;
    YPoint GetScreenOrigin() const;

    // Focus. The tab ring holds the controls of a window in the order of the tree.
    void SetFocus();
    void FocusNext();
    void FocusPrevious();
    bool HasFocus() const;
    bool ContainsFocus() const;  // it or something in it
    bool CanTakeFocus() const;
    YControl* GetNextFocusable();
    YControl* GetPreviousFocusable();
    void RebuildTabOrder();
    bool LeavesKeysToHost() const;  // Home, End and Enter, which move in its song: after a click, until the next Tab
    // Something in it got the focus; a scroller brings that into view.
    virtual void OnFocusEntered(YControl&) {}

    // Timer: one for each control.
    void SetTimer(int milliseconds);
    void KillTimer();
    virtual void OnTimer() { RepaintNow(); }

    virtual bool DropFiles(std::span<const YString> files);  // the base asks the parent
    bool DropFilesAtPointer(std::span<const YString> files);

    // Mouse clicks inside the content rectangle, posted with the place in the window. The event is made at the first
    // use.
    YEvent<YOnClickParams>& OnMouseClick(YMouseClick click);
    YOnKeyboardShortcut onKeyboardShortcut;
    YEvent<YOnNotifyParams> onNotify;    // the user changed something
    virtual void Notify();               // calls its handlers now
    virtual void PostNotify();           // later, when the loop drains the events
    YEvent<YOnNotifyParams> onRestored;  // values and texts came back from a saved state
    YEvent<YOnNotifyParams> onClosed;
    YEvent<YOnNotifyParams> onAfterPaint;  // of it and everything in it; called inside the paint pass

    // Help.
    const YString& GetHelp() const { return help_; }
    void SetHelp(YString help);
    virtual bool HasBuiltInHelp() const { return false; }
    bool HasHelp() const;  // or something in it that its help page tells about
    virtual void WriteHelpInfo(YXMLItem& item) const;
    bool ShowHelp(YHelpRequest request);  // false when there is none

    // Caption.
    YString GetCaption() const;  // of a window also its title
    YCaptionType GetCaptionType() const { return captionType_; }
    YCaptionButtons GetCaptionButtons() const { return captionButtons_; }  // "?" also needs some help
    void SetCaption(const YString& text, YCaptionType type);
    void SetCaptionType(YCaptionType type);
    void SetCaptionButtons(YCaptionButtons buttons);
    void SetCaptionContent(const YContentDataRef& content);  // in place of the text, until the next SetCaption
    YContentDataRef GetCaptionContent() const;
    YCaptionButton& AddCaptionButton(std::unique_ptr<YCaptionButton> button);
    std::span<const std::unique_ptr<YCaptionButton>> GetExtraCaptionButtons() const { return extraCaptionButtons_; }
    void ClearCaptionButtons();
    void OnCloseButton();
    void OnMaximizeButton();
    void OnMinimizeButton();
    void OnCollapseButton();

    // Makes a control without parent a window, hidden and in no host. The size is scaled.
    void MakeTopLevelWindow(YControl* owner, const YString& caption, YPoint position = {}, YSize size = {1, 1});
    YWindowRecord& GetWindowRecord() const;  // of the whole tree
    YWindowOptions& GetWindowOptions() const;
    void SetOwner(YControl* owner);  // the window above which this one stays
    void ShowWindow();
    void HideWindow();
    // Shows the window as a dialog over its owner. ShowModal returns when the dialog has ended, and answers how: 2 when
    // it was closed without an answer.
    virtual int ShowModal();
    virtual void ShowModeless();
    void OpenModeless();  // in front, and painted at once
    void CloseWindow(int result);
    void CloseTree();           // with the windows that it owns
    void CloseAll();            // the same; dialogs end with 2
    virtual bool QueryClose();  // false keeps it open
    virtual void OnClosed();
    void ActivateWindow();              // or the dialog that blocks it
    YControl* FindShownDialog() const;  // that the window or one of its windows has opened
    YControl* FindBlockingDialog() const;
    bool IsBlocked() const { return FindBlockingDialog() != nullptr; }
    bool IsWindowVisible() const;
    bool IsMaximized() const;
    void Maximize();
    void Restore();
    void Minimize();
    bool CanMinimize() const;
    void ProcessWindowMessages();  // keeps the window alive during long work

    void SetScreenPosition(YPoint position);  // moves it there, but inside the work area
    void SetWindowPosition(YPoint position);
    void SetWindowRect(const YRect& rect);
    void CenterOverOwner();                      // or on the screen when it has none
    YRect GetScreenWorkArea() const;             // of the screen where it is or will open
    void SetNativeParent(uintptr_t hostWindow);  // 0 takes it out again
    void SyncWithNativeWindow(bool takeSize);
    virtual void ApplyWindowSize(YSize size);  // the native window has this size now
    virtual void OnNativeResized(YSize before, YSize now);
    YSize GetTrackSizeLimit() const;  // the largest size that the user may give it

    // The user moves or resizes the window; points are those of the pointer in it.
    virtual YDragEdges HitTestBorder(YPoint point) const;
    virtual void BeginResize(YPoint point, YDragEdges edges);
    virtual void BeginMove(YPoint point);
    bool TrackWindowDrag(YPoint point);
    bool EndWindowDrag(YPoint point);

    void AddOkCancelRow(bool noDefault);                                     // two icon buttons at the bottom
    YControl& AddLabeledRow(const YContentDataRef& label, YControl& child);  // answers the label

    // State. Derived controls call the base first and answer true whenever anything was written.
    virtual bool SaveState(YXMLItem& item) const;
    virtual void RestoreState(const YXMLItem& item);
    YString GetWindowStateFileName() const;  // empty for a window without name
    bool SaveStateToFile() const;            // false when it could not be written
    bool RestoreWindowState();               // false when there was nothing to restore

    // The attributes of its element in a layout document; the loader makes what stands below it.
    virtual void LoadFromXml(const YXMLItem& item);

protected:
    // How a setter stores what it is given: under the window's lock, and repainted when it is new. Answers whether it
    // is; a setter whose value counts in the size then calls InvalidateMinimalSizes.
    template <class Field, class Value>
    bool Change(Field& field, Value&& value) {
        const YWindowWriter lock(*this);
        if constexpr (std::equality_comparable_with<Field, Value>)
            if (field == value)
                return false;
        field = std::forward<Value>(value);
        Invalidate();
        return true;
    }

private:
    friend class YLayout;  // tells it where it is placed

    void TakeChild(std::unique_ptr<YControl> child);
    void Unlink();                                   // nothing in the window points at this control any more
    void EndWindow();                                // closes the windows that this one owns, and its native window
    void BeginDrag(YPoint point, YDragEdges edges);  // without edges it moves
    void RestoreWindowRect(const YXMLItem& item);
    YPoint PullIntoScreen(YPoint place) const;  // on which the middle of the window lies
    YStyle* FindStyle() const;
    void RepaintInParent();

    // YControlLayout.cpp
    YSize ComputeOuterSize(YMeasure measure);
    YSize GetNeedsOfClientControl(YSize inner, YMeasure measure) const;
    YSize FitPlasticSize(YSize inner);
    YSpan PlaceAlongAxis(YAxis axis, YSpan cell, int length) const;
    void ApplyClientDefaultSizes();
    void UpdateClientRect();
    void UpdateCollapsedSizes();  // of its children
    void UpdateWindowPosition();

    // YControlPaint.cpp
    bool MarkDirty(const YRect& part);
    void PropagateDirtyRects(const YRect* fromParent);
    void PaintTree();

    // YControlInput.cpp
    bool RouteMouse(const YSystemEvent& event);
    bool RouteKey(const YSystemEvent& event);
    bool Process(const YSystemEvent& event);
    void BeforeProcessing(const YSystemEvent& event);
    void AfterProcessing(const YSystemEvent& event);
    bool FireKeyboardShortcut(const YSystemEvent& event, bool preview);
    void ShowFeedback();
    void SendHoverEvent(YSystemEvent::Kind kind);
    void UpdateHover(YPoint point, YControl* child);
    void SetHoverChild(YControl* child);
    void CaptureChild(YControl& child);
    YControl& LinkTabRing(YControl& previous);
    void NotifyHidden();

    YString name_;
    YControl* parent_;
    YControl* topLevel_;
    std::vector<std::unique_ptr<YControl>> children_;
    std::unique_ptr<YWindowRecord> window_;  // top controls only

    YControlType controlType_ = YControlType::Control;
    YStdFont font_ = YStdFont::Normal;
    YString help_;
    YString caption_;
    YContentDataRef captionContent_;
    YCaptionType captionType_ = YCaptionType::None;
    YCaptionButtons captionButtons_;
    std::vector<std::unique_ptr<YCaptionButton>> extraCaptionButtons_;

    YPoint position_;
    YSize size_;
    YSize minimalSize_;
    YSize maximalSize_{INT32_MAX, INT32_MAX};
    YSize collapsedSize_;  // 0: the full one along that axis
    YPoint scrollOffset_;
    YPoint windowPosition_;
    YRect contentRect_;
    YRect clientRect_;
    YRect fullClientRect_;
    YRect visibleRect_;

    std::vector<std::unique_ptr<YLayout>> layouts_;
    YLayout* layout_ = nullptr;
    YControl* clientControl_ = nullptr;
    YControl* twin_ = nullptr;
    YControl* twinOf_ = nullptr;
    std::shared_ptr<std::vector<YControl*>> collapseGroup_;

    bool isVisible_ = true;
    bool isEnabled_ = true;
    bool areChildrenEnabled_ = true;
    bool isCollapsable_ = false;
    bool isCollapsed_ = false;
    bool isPlaced_ = false;    // by a layout or as the client control
    bool isPrepared_ = false;  // the style keeps data for it
    bool isContentInverted_ = false;
    bool isDefault_ = false;
    bool hasTimer_ = false;

    // Under the window's dirtyLock. The first is what changed since the last paint pass, the second what the present
    // pass paints.
    struct Dirty {
        bool isSet = false;
        YRect rect;

        bool Add(const YRect& part);  // false when it was dirty already
    };
    Dirty dirty_;
    Dirty painting_;

    std::array<bool, 3> pressed_{};  // by native::Button
    bool isHovered_ = false;
    YControl* hoverChild_ = nullptr;  // on the way to the control under the pointer
    YControl* captureChild_ = nullptr;
    YControl* focusChild_ = nullptr;
    YControl* nextInRing_ = nullptr;
    YControl* previousInRing_ = nullptr;
    std::array<std::unique_ptr<YEvent<YOnClickParams>>, 6> mouseClicks_;
};

// Controls that are taken anew from their data together.
struct YControlList : YList<YControl*> {
    void ActualiseAll() const;
};
