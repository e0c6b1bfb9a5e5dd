/*
 * Puts message boxes together from one local window class and runs them modally on the calling
 * thread. Each box first restores normal pointers, then makes the window, adds its buttons and the
 * text, and shows it; the button's modal value is the answer. YConfirmLoss and YShowFailure are
 * built on these boxes. YAddMessageText also serves other dialogs that need a text of unknown
 * length.
 */
#include "windows/YMessageBox.h"

#include "controls/YAnyWidth.h"
#include "controls/YButton.h"
#include "controls/YLayoutSide.h"
#include "controls/YRenderer.h"
#include "controls/YViewer.h"
#include "controls/YWindow.h"
#include "platform/window/Keys.h"
#include "style/YStyle.h"
#include "windows/YPointerGuard.h"
#include "windows/YWindows.h"

namespace {

// A picture at the left, the text, and buttons below.
class YMessageDialogWindow : public YWindow {
public:
    // An empty caption is replaced by the usual one, which is translated here. A caption from the
    // caller is taken as it is, so it must be translated already.
    YMessageDialogWindow(YControl* owner, const YString& caption, const YString& usualCaption, YStdBitmap picture)
        : YWindow(owner, {}, caption.IsEmpty() ? YTranslate(usualCaption) : caption),
          buttons_(AddLayout<YLayoutBottom>()) {
        GetWindowOptions().savesFile = false;
        SetCaptionButtons({.minimise = false});
        placing.minimalClientSize.width = GetWidth();
        auto& image = AddChild<YStatic>(u"Image", YContentDataRef::FromPicture(picture));
        AddLayout<YLayoutLeft>().Add(image);
    }

    void AddButton(YContentDataRef face, YModalValue answer, bool isDefault) {
        auto& button = AddChild<YButton>(u"Button", std::move(face));
        button.modalValue = answer;
        buttons_.Add(button);
        if (isDefault) {
            button.MakeDefault();
            button.SetFocus();
        }
    }

    // Other dialogs leave Space to the host, which plays. Here it is meant as an answer.
    bool PreviewSystemEvent(YControl* next, const YSystemEvent& event) override {
        // Only Space going down ends here, without asking the base class. Its release and all
        // other events take the usual way.
        return (event.kind == YSystemEvent::Kind::KeyDown && event.key == native::kSpace) ||
               YWindow::PreviewSystemEvent(next, event);
    }

private:
    // A quarter of the screen, but no more than lines that are pleasant to read. Unscaled.
    int GetWidth() const {
        constexpr int kPleasant = 480;
        // A work area 1280 wide gives 320; from 1920 on it stays at 480.
        return std::min(GetScreenWorkArea().Width() / 4, kPleasant);
    }

    YLayout& buttons_;
};

YContentDataRef FaceOf(const YString& text, YStdIcon icon) {
    return YContentDataRef::FromTextAndPicture(YTranslate(text), icon);
}

}  // namespace

YControl& YAddMessageText(YControl& dialog, YContentDataRef text) {
    constexpr YSize kBorder{10, 10};
    // Only a text with the plain flags of one line is changed to wrap; flags that the caller chose
    // otherwise stay.
    if (text->textFlags == YContentDataRef::kLine)
        text.Edit().textFlags = YTextFlags::Middle;
    text.Edit().alignment = {YAlign::Centre, YAlign::Centre};

    const YSize screen = YSizeOf(dialog.GetScreenWorkArea());
    const auto drawer = dialog.GetStyle().GetRenderer().LendDrawer(dialog);
    // Measured before the text is moved into a control. In a work area of 1920 x 1040 the text is
    // laid out 480 wide: up to 520 high it is shown plainly, from 521 on it gets the viewer.
    const bool isLong = text->GetSizeForWidth(*drawer, screen.width / 4).height > screen.height / 2;
    YControl* shown;
    if (isLong) {
        auto& viewer = dialog.AddChild<YViewer>(u"Info", std::move(text), true);
        viewer.SetControlType(YControlType::NoBackground);
        shown = &viewer;
    } else {
        shown = &dialog.AddChild<YAnyWidth<YStaticMultiLine>>(u"Info", std::move(text));
        shown->placing.isPlastic = true;
    }
    shown->placing.border = kBorder;
    // A dialog that wants another client control must set it after this call.
    dialog.SetClientControl(shown);
    return *shown;
}

void YMessageBoxInformation(const YContentDataRef& text, YControl* owner, const YString& caption) {
    const YPointerGuard pointer;
    YMessageDialogWindow box(owner, caption, u"Information", YStdBitmap::Notice);
    box.AddButton(YContentDataRef::FromPicture(YStdIcon::Ok), YModalValue::Ok, true);
    YAddMessageText(box, text);
    box.ShowModal();
}

void YMessageBoxError(const YContentDataRef& text, YControl* owner, const YString& caption) {
    const YPointerGuard pointer;
    YMessageDialogWindow box(owner, caption, u"Error", YStdBitmap::Exclamation);
    box.AddButton(FaceOf(u"Close", YStdIcon::Close), YModalValue::Ok, true);
    YAddMessageText(box, text);
    box.ShowModal();
}

bool YMessageBoxQuestion(const YContentDataRef& text, YControl* owner, bool yesIsDefault, const YString& caption) {
    const YPointerGuard pointer;
    YMessageDialogWindow box(owner, caption, u"Question", YStdBitmap::Question);
    // Escape is no answer to a question. The other two boxes keep the window's default for it.
    box.GetWindowOptions().closesOnEscape = false;
    box.AddButton(FaceOf(u"Yes", YStdIcon::Ok), YModalValue::Yes, yesIsDefault);
    box.AddButton(FaceOf(u"No", YStdIcon::Close), YModalValue::No, !yesIsDefault);
    YAddMessageText(box, text);
    // Whatever else ends the box, also closing it without a button, counts as No.
    return box.ShowModal() == static_cast<int>(YModalValue::Yes);
}

bool YConfirmLoss(const YString& question, YControl* owner, bool yesIsDefault) {
    // When the user doesn't want to be asked, no box is made at all.
    return !YWindows::Get()->asksBeforeLoss ||
           YMessageBoxQuestion(YContentDataRef::FromText(YTranslate(question)), owner, yesIsDefault);
}

// The box runs other things on this thread, so the exception must have ended before.
void YShowFailure(YControl& owner, const std::function<void()>& action) {
    // Looked up before the action runs, because the action may delete the owner.
    YControl& window = owner.GetTopLevel();
    YString message;
    try {
        // Success leaves the function here; what follows the handlers is for failures only.
        return action();
    } catch (const std::bad_alloc&) {
        // Must stand before std::exception, its base class, which would otherwise catch it too.
        // Whatever isn't derived from std::exception goes on to the caller.
        message = YTranslate(u"There is not enough memory.");
    } catch (const std::exception& failure) {
        message = YString(failure.what());
    }
    // The order matters: the pointer may be stale, so it is looked up among the registered windows
    // before IsVisible uses it.
    if (YWindows::Get() && YWindows::Get()->IsRegisteredWindow(&window) && window.IsVisible())
        YMessageBoxError(YContentDataRef::FromText(message), &window);
}
