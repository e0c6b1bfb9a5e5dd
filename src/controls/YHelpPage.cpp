#include "controls/YHelpPage.h"

#include "controls/YCaptionButton.h"
#include "controls/YManual.h"
#include "controls/YPanel.h"
#include "controls/YSTML.h"
#include "controls/YWindowRecord.h"
#include "io/YFile.h"
#include "lists/YFileDialog.h"
#include "windows/YMessageBox.h"
#include "windows/YPointerGuard.h"
#include "windows/YViewerWindow.h"
#include "windows/YWindows.h"

namespace {

// How help texts look: they mark what they speak of by these names.
constexpr YString kTags =
    u"<tagset name=\"name\"><b><cred></tagset><tagset name=\"shortcut\"><p><cgreen></tagset>"
    u"<tagset name=\"shortcutnop\"><cgreen></tagset><tagset name=\"control\"><cgreen></tagset>"
    u"<tagset name=\"value\"><cgreen></tagset><tagset name=\"reference\"><cred><i></tagset>"
    u"<tagset name=\"symbol\"><cgreen></tagset><tagset name=\"example\"><i></tagset>"
    u"<tagset name=\"range\"><cgreen></tagset>";
constexpr YString kNextPart = u"<justify><s/></justify>";

// Some help texts come with presets. One that can't be read is shown as it stands.
YString ReadableMarkup(const YString& text) {
    try {
        YSTML(kTags + text);
        return text;
    } catch (const YException&) {
        return YEscapeMarkup(text);
    }
}

YString Heading(const YString& text) {
    return u"<center invert=1 singleline=1><l2>" + YTranslate(text) + u"</l2></center>";
}

// A label explains what it names, and some parts leave their help to their parent. Answers who has told the last.
YControl& CollectInfo(YControl& asked, YXMLItem& info) {
    YControl* control = &asked;
    if (control->GetTwinOf() && control->GetHelp().IsEmpty() && !control->HasBuiltInHelp())
        control = control->GetTwinOf();
    for (; control->GetParent() && control->options.usesParentHelp; control = control->GetParent())
        control->WriteHelpInfo(info);
    control->WriteHelpInfo(info);
    return *control;
}

// What the parts of a control tell: its caption buttons and the controls in it. The switch of a group often tells what
// the group does.
YString CollectParts(const YControl& control, const YString& told) {
    const YWindowReader lock(control);
    YString text;
    if (!control.options.collectsHelp)
        return text;
    const auto add = [&](const YString& part) {
        if (!part.IsEmpty() && part != told)
            text.Append(kNextPart).Append(ReadableMarkup(part));
    };
    for (const auto& button : control.GetExtraCaptionButtons())
        if (button->isVisible)
            add(button->help);
    for (const auto& child : control.GetChildren())
        if (child->IsVisible() && child->options.inHelp && child->options.isHelpSection) {
            text.Append(CollectParts(*child, told));
        } else if (child->IsVisible() && child->options.inHelp) {
            YXMLItem info;
            child->WriteHelpInfo(info);
            add(info.GetAttribute(u"info"));
        }
    return text;
}

YString DescribeMeaning(const YControl& control, const YXMLItem& info) {
    const YString own = info.GetAttribute(u"info");
    YString text = own.IsEmpty() ? YString() : kNextPart + ReadableMarkup(own);
    if (const YString parts = CollectParts(control, own); !parts.IsEmpty()) {
        text.Append(parts).Append(u"<p/><p><i><cgreen>");
        text.Append(
            YTranslate(u"Move mouse cursor on a control and press F1 to get detailed info about it. If the F1 "
                       u"key is captured by another application, try using Ctrl+F1, Shift+F1 or another "
                       u"combination."));
        text.Append(u"</cgreen></i></p>");
    }
    return text;
}

YString DescribeUse(const YXMLItem& info) {
    const YString* description = info.FindAttribute(u"control");
    if (!description && !info.HasSubItem(u"controlitem"))
        return {};
    YString text = Heading(u"General control usage") + u"<tr><td><justify></justify>";
    if (description)
        text.Append(*description);
    for (const auto& line : info.GetSubItems())
        if (YSameName(line->GetName(), u"controlitem"))
            text.Append(u"<li>").Append(line->GetText()).Append(u"</li>");
    return text.Append(u"</td></tr>");
}

struct Page {
    YControl* explained;
    YString text;
};

Page MakePage(YControl& asked) {
    YXMLItem info;
    YControl& control = CollectInfo(asked, info);
    const YString meaning = DescribeMeaning(control, info), use = DescribeUse(info);
    if (!meaning.IsEmpty() && !use.IsEmpty())
        return {&control, kTags + Heading(u"Control meaning") + meaning + u"<p/>" + use};
    if (!meaning.IsEmpty() || !use.IsEmpty())
        return {&control, kTags + meaning + use};
    // Panels are often nothing but places for others.
    const bool isPlace = dynamic_cast<YPanel*>(&control) && control.GetParent();
    return isPlace ? MakePage(*control.GetParent()) : Page{&control, {}};
}

bool Holds(const YControl& tree, const YControl* wanted) {
    return &tree == wanted ||
           std::ranges::any_of(tree.GetChildren(), [&](const auto& child) { return Holds(*child, wanted); });
}

// Answers whether the reader wants the page in his browser, with pictures.
bool ShowPage(YControl& window, const YString& page, bool hasPictures) {
    constexpr int kSmallestWidth = 400;
    const YPointerGuard pointer;
    YContentDataRef content =
        page.IsEmpty() ? YContentDataRef::FromText(YTranslate(u"Sorry, no help is defined for this control."))
                       : YContentDataRef::FromMarkup(page);
    YViewerWindow viewer(&window, u"help", std::move(content));
    viewer.GetWindowOptions().savesFile = false;
    viewer.placing.minimalClientSize.width = kSmallestWidth;
    if (hasPictures) {
        auto& browse =
            viewer.AddChild<YButton>(u"Generate", YContentDataRef::FromText(YTranslate(u"View in web browser")));
        browse.modalValue = YModalValue::Yes;
        browse.SetHelp(YTranslate(
            u"<name>View in web browser button</name> generates the documentation as HTML and opens it in your web "
            u"browser. This has a few advantages. First you can control the layout, font sizes etc., the same way you "
            u"are used to in your browser. Second, you can browse it offline, thus without having the software open, "
            u"on your mobile for instance."));
        viewer.buttons.layout.Remove(viewer.buttons.ok);
        viewer.buttons.layout.Add(browse);
        viewer.buttons.layout.Add(viewer.buttons.ok);
    }
    return viewer.ShowModal() == static_cast<int>(YModalValue::Yes);
}

// The host may have closed the window while the user read or chose.
bool IsThere(YControl& window, const YControl* control) {
    return YWindows::Get()->IsRegisteredWindow(&window) && Holds(window, control);
}

void OpenPage(YControl& window, const Page& page) {
    const bool hasPictures = !page.text.IsEmpty() && IsThere(window, page.explained);
    if (ShowPage(window, page.text, hasPictures) && IsThere(window, page.explained))
        YShowFailure(window, [&] { YFile::ExecuteWWW(YWriteManualOf(*page.explained)); });
}

// Waits at the window that a page will stand over, and goes when the window goes.
struct Opening : YEventTarget {
    YEvent<YOnNotifyParams> start;
};

}  // namespace

YString YGetHelpPage(YControl& asked) { return MakePage(asked).text; }

bool YShowHelpPage(YControl& asked, YHelpRequest request) {
    const Page page = MakePage(asked);
    if (page.text.IsEmpty() && request == YHelpRequest::Key)
        return false;

    // A menu closes as soon as something else opens.
    YControl* owner = &asked.GetTopLevel();
    while (owner->GetWindowOptions().isMenu && owner->GetWindowRecord().owner)
        owner = owner->GetWindowRecord().owner;
    YControl& window = *owner;
    auto opening = std::make_unique<Opening>();
    opening->start.AddHandler(opening.get(), [&window, page](const YOnNotifyParams&) { OpenPage(window, page); });
    opening->start.Post(YGlobalEventProcessor());
    window.attachments.SetOwned(YTag("HELP"), std::move(opening));
    return !page.text.IsEmpty();
}

void YSaveHelpPage(YControl& control) {
    YControl& window = control.GetTopLevel();
    YString path;
    {
        YFileDialog dialog(&window, u"generatedocumentation", YFileDialog::Mode::Save,
                           YTranslate(u"Generate documentation"), {{YTranslate(u"HTM files"), {u"htm"}}});
        dialog.SetCurrentDirectory(YGetManualFolder());
        if (dialog.ShowModal() != static_cast<int>(YModalValue::Ok))
            return;
        path = dialog.GetFilePath();
    }
    if (IsThere(window, &control))
        YShowFailure(window, [&] { YWriteManual(control, path); });
}
