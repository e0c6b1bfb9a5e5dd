/*
 * Lets the user change the main colours of a textured style and see the result in all windows that
 * use it. Buttons and presets write into colors_ and call RequestChange; after a short rest the
 * timer leads through FinishChange to ApplyChoice, and ShowStyle reloads the style and repaints.
 * Loading a definition file goes to ShowStyle directly. The configuration from the opening is kept
 * in before_, so that Cancel can put it back.
 */
#include "windows/YBaseStyleConfiguration.h"

#include "controls/YButton.h"
#include "controls/YLayoutClient.h"
#include "controls/YLayoutGrid.h"
#include "controls/YWindowRecord.h"
#include "io/YStdFileStream.h"
#include "lists/YFileDialog.h"
#include "presets/editor/YPresetButtons.h"
#include "style/YTexturedStyle.h"
#include "windows/YColorPicture.h"
#include "windows/YColorSelectButton.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

constexpr std::u16string_view kColorNames[] = {u"General control background", u"Control title background",
                                               u"Background of editors", u"Highlight of selectors"};

std::optional<YString> AskForPackage(YControl& owner, YFileDialog::Mode mode, const YString& caption) {
    YFileDialog dialog(&owner, u"BaseStyleLoadDialog", mode, YTranslate(caption),
                       {{YTranslate(u"Style definition files"), {u"yrf"}}});
    if (dialog.ShowModal() != static_cast<int>(YModalValue::Ok))
        return {};
    return dialog.GetFilePath();
}

}  // namespace

// Keeps what Cancel and ScaleWindows need later: the configuration, and the sizes of the other
// windows in this style, before anything changes. Embedded windows are left out. The controls are
// added by the other constructor.
YBaseStyleConfiguration::YBaseStyleConfiguration(YControl* owner, YTexturedStyle& style, Empty)
    : YWindow(owner, u"YBaseStyleConfiguration", YTranslate(u"Style configuration")), style_(style) {
    options.savesChildren = false;
    SetCaptionButtons({.maximise = false, .minimise = false});
    style_.StoreConfiguration(before_);
    for (YControl* window : YWindows::Get()->GetWindows())
        if (window != this && &window->GetStyle() == &style_ && !window->GetWindowRecord().isEmbedded)
            windowsBefore_.emplace_back(window, window->GetSize());
    YBaseStyleConfiguration::ShowPresent(before_);
}

YBaseStyleConfiguration::YBaseStyleConfiguration(YControl* owner, YTexturedStyle& style)
    : YBaseStyleConfiguration(owner, style, Empty()) {
    AddColors(*this);
    YLayout& row = AddLayout<YLayoutHorizontal>();
    const auto add = [&](const YString& name, const YString& text, const YString& help, std::function<void()> action) {
        auto& button = AddChild<YButton>(name, YContentDataRef::FromText(text),
                                         [action = std::move(action)](const YOnClickParams&) { action(); });
        button.SetHelp(YTranslate(help));
        button.placing.ratio.height = 0;
        row.Add(button);
    };
    add(u"loaddef", u"Load definition", u"<name>Load definition button</name> loads style resource from a file.",
        [this] { LoadPackage(); });
    add(u"savedef", u"Save definition",
        u"<name>Save definition button</name> saves current style resource into a file.", [this] { SavePackage(); });
    AddOkAndCancel(row);
}

// Each button edits its element of colors_ in place and then asks for a change. kColorNames is
// indexed alongside, so colors_ must not have more elements than it.
void YBaseStyleConfiguration::AddColors(YControl& panel) {
    constexpr int kColumns = 4, kHeight = 32;
    const auto makePicture = [](const YXMLItem& preset, const YControl& shownBy) {
        std::array<YColor, 4> colors;
        // Reads value0 to value3, the names under which StorePresetSettings writes the colours.
        for (size_t i = 0; i < colors.size(); i++)
            colors[i] = YParseHexColor(preset.GetAttribute(YFormat(u"value{0}", i)));
        return YMakeColorPicture(colors, shownBy);
    };
    YAddPresetButtons(panel, presetManager_, {.look = {.makePicture = makePicture}});

    panel.AddLayout<YLayoutGrid>(kColumns);
    for (size_t i = 0; i < colors_.size(); i++) {
        auto& button = panel.AddChild<YColorSelectButton>(YFormat(u"maincoloreditor{0}", i), &colors_[i]);
        button.SetCaption(YFormat(YTranslate(u"Main color {0}"), i + 1), YCaptionType::Normal);
        button.SetHelp(YTranslate(u"<name>Color button</name> shows a color editor to configure particular color."));
        button.placing.minimalClientSize.height = kHeight;
        button.onNotify.AddHandler(this, [this](const YOnNotifyParams&) { RequestChange(); });
        panel.AddLabeledRow(YContentDataRef::FromText(YTranslate(YString(kColorNames[i]))), button);
    }
}

void YBaseStyleConfiguration::AddOkAndCancel(YLayout& row) {
    auto& ok = AddChild<YButton>(u"ok", YContentDataRef::FromPicture(YStdIcon::Ok));
    ok.modalValue = YModalValue::Ok;
    ok.SetHelp(YTranslate(u"<name><img icon=ok> button</name> accepts the settings and closes the window."));
    ok.MakeDefault();
    auto& cancel = AddChild<YButton>(u"cancel", YContentDataRef::FromPicture(YStdIcon::Cancel),
                                     [this](const YOnClickParams&) { Cancel(); });
    cancel.SetHelp(YTranslate(u"<name><img icon=cancel> button</name> cancels any changes."));
    for (YButton* button : {&ok, &cancel}) {
        button->placing.ratio.height = 0;
        row.Add(*button);
    }
}

// A style takes a while to load: a hand that moves through colours and sizes must not wait for each of them.
void YBaseStyleConfiguration::RequestChange() {
    constexpr int kRestMs = 100;
    isWaiting_ = true;
    SetTimer(kRestMs);
}

// While IsHeld, the timer is left running, so a later tick tries again; FinishChange is what stops
// it.
void YBaseStyleConfiguration::OnTimer() {
    if (!IsHeld())
        FinishChange(*this);
}

// The mark is cleared before the change is applied, so one that fails is not tried again. With
// nothing waiting, this merely stops the timer.
void YBaseStyleConfiguration::FinishChange(YControl& shown) {
    KillTimer();
    if (std::exchange(isWaiting_, false))
        YShowFailure(shown, [this] { ApplyChoice(); });
}

// Lays the choice over the style's present configuration. While the Style attribute stays the
// same, applying colours and size is enough; otherwise the whole configuration is applied.
void YBaseStyleConfiguration::ApplyChoice() {
    YXMLItem present;
    style_.StoreConfiguration(present);
    YXMLItem wanted = present;
    WriteChoice(wanted);
    const auto getValue = &YAttribute::value;
    // Values are compared as text, one by one; this works because wanted began as a copy of
    // present.
    if (std::ranges::equal(wanted.GetAttributes(), present.GetAttributes(), {}, getValue, getValue))
        return;  // a colour's editor was opened and cancelled
    try {
        if (wanted.GetAttribute(u"Style") == present.GetAttribute(u"Style"))
            style_.ApplyColorsAndSize(wanted);
        else
            style_.ApplyConfiguration(wanted);
        ShowStyle();
    } catch (const YException&) {
        // Puts the buttons back to the colours from before the attempt, then passes the failure on
        // to YShowFailure in FinishChange.
        ShowPresent(present);
        throw;
    }
}

void YBaseStyleConfiguration::ShowStyle() {
    // Must be read before LoadDefinition, or a change of scale would go unnoticed below.
    const YSize before = GetScale();
    style_.LoadDefinition();
    // From here on Cancel has something to take back.
    isChanged_ = true;
    YXMLItem present;
    style_.StoreConfiguration(present);
    ShowPresent(present);
    YWindows::Get()->ReapplyStyle(style_);
    if (before != GetScale())
        ScaleWindows();
}

// The windows grow by themselves with what they show, but never shrink.
void YBaseStyleConfiguration::ScaleWindows() {
    const auto resize = [](YControl& window, YSize size) {
        if (window.IsMaximized())
            return;
        const YPoint corner = window.GetPosition();
        // The minimal size comes last, so it wins even where it is larger than the work area.
        size = size.Limited(window.GetTrackSizeLimit().Limited(YSizeOf(window.GetScreenWorkArea())))
                   .Raised(window.GetMinimalSize());
        window.SetWindowRect(size.ToRect().MovedBy(corner));
        window.SetScreenPosition(corner);
    };
    // An empty size is raised to the minimum, so this window becomes as small as it may be.
    resize(*this, {});
    const YSize scale = GetScale();
    // Sizes are worked out from those at the opening, so rounding does not add up over several
    // changes: 800 wide at scale 100 becomes 1200 at 150, and 800 again at 100. Windows closed
    // meanwhile are passed over.
    for (const auto& [window, size] : windowsBefore_)
        if (YWindows::Get()->IsRegisteredWindow(window))
            resize(*window,
                   {size.width * scale.width / scaleBefore_.width, size.height * scale.height / scaleBefore_.height});
}

// The counterpart of ShowPresent, which reads the same maincolor attributes. Presets name theirs
// value0 and so on, so the two are not interchangeable.
void YBaseStyleConfiguration::WriteChoice(YXMLItem& configuration) const {
    for (size_t i = 0; i < colors_.size(); i++)
        configuration.SetAttribute(YFormat(u"maincolor{0}", i), colors_[i].ToText());
}

void YBaseStyleConfiguration::ShowPresent(const YXMLItem& configuration) {
    for (size_t i = 0; i < colors_.size(); i++)
        colors_[i] = YParseHexColor(configuration.GetAttribute(YFormat(u"maincolor{0}", i)));
    Invalidate();
}

// A waiting change is dropped first, or the timer could apply it after the old configuration is
// back.
void YBaseStyleConfiguration::Cancel() {
    KillTimer();
    isWaiting_ = false;
    if (isChanged_)
        YShowFailure(*this, [this] {
            style_.ApplyConfiguration(before_);
            ShowStyle();
        });
    // This window may have gone while the style was put back or a failure was shown.
    if (YWindows::Get() && YWindows::Get()->IsRegisteredWindow(this))
        CloseWindow(static_cast<int>(YModalValue::Cancel));
}

void YBaseStyleConfiguration::LoadPackage() {
    const std::optional<YString> path = AskForPackage(*this, YFileDialog::Mode::Open, u"Load style definition");
    if (!path)
        return;
    YShowFailure(*this, [&] {
        try {
            YStdFileStream file(*path, YStdFileStream::Mode::Read);
            style_.LoadResources(file);
            // Also brings the loaded style's colours into colors_, so the buttons match the new
            // definition.
            ShowStyle();
        } catch (const YException&) {
            YRaise(YTranslate(u"Error loading specified style definition."));
        }
    });
}

void YBaseStyleConfiguration::SavePackage() {
    const std::optional<YString> path = AskForPackage(*this, YFileDialog::Mode::Save, u"Save style definition");
    if (!path)
        return;
    YShowFailure(*this, [&] {
        YStdFileStream file(*path, YStdFileStream::Mode::Replace);
        style_.SaveResources(file);
        // Closed within YShowFailure, so that a failure in closing is shown too.
        file.Close();
    });
}

void YBaseStyleConfiguration::StorePresetSettings(YXMLItem& preset) {
    for (size_t i = 0; i < colors_.size(); i++)
        preset.SetAttribute(YFormat(u"value{0}", i), colors_[i].ToText());
}

// A colour that the preset lacks keeps its present value. The change then waits for the timer like
// one made by hand, and ApplyChoice drops it if nothing differs.
void YBaseStyleConfiguration::LoadPresetSettings(const YXMLItem& preset) {
    for (size_t i = 0; i < colors_.size(); i++)
        if (const YString* color = preset.FindAttribute(YFormat(u"value{0}", i)))
            colors_[i] = YParseHexColor(*color);
    RequestChange();
}
