/*
 * Writes a help page in HTML about a window and the controls in it, with pictures cut from the
 * window's image. YWriteManualOf chooses folder and name, YWriteManual creates a Writer and stores
 * its finished page. The Writer first removes the pictures of the old page, then walks the tree of
 * controls, appends text to one string and saves pictures on the way. It remembers which
 * paragraphs were told, which control types were described and which file names were used, so one
 * Writer serves one page. YSaveWindowPicture stands apart and only saves an image of the window.
 */
#include "controls/YManual.h"

#include <map>
#include <set>

#include "controls/YButton.h"
#include "controls/YCaptionButton.h"
#include "controls/YHelpToHtml.h"
#include "controls/YPanel.h"
#include "controls/YWindowRecord.h"
#include "io/YFile.h"
#include "io/YModule.h"
#include "io/YPath.h"
#include "io/YStdFileStream.h"
#include "style/YStyle.h"
#include "windows/YPointerGuard.h"

namespace {

// Names of controls become names of files and addresses.
YString SafeName(const YString& name) {
    // Keeps ASCII letters, digits and hyphens: "Gate 1/2" becomes "Gate_1_2". Different names can
    // end up the same, which SaveFile sorts out by numbers.
    YString safe;
    for (const char16_t c : name.View())
        safe.AppendChar(
            (c >= u'0' && c <= u'9') || (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z') || c == u'-' ? c : u'_');
    return safe;
}

YString ProductName() {
    YString name = YGetModuleInstance().GetModuleName();
    name.ReplaceAllNoCase(u"Arvenlab ", {});
    return name;
}

// Finds the first start and the first end behind it, in any case of letters. Without either of
// them the answer is empty.
YString TextBetween(const YString& text, const YString& start, const YString& end) {
    const int from = text.FindNoCase(start);
    const int to = from < 0 ? -1 : text.FindNoCase(end, from);
    return to < 0 ? YString() : text.Mid(from + start.GetLength(), to - from - start.GetLength());
}

class Writer {
public:
    explicit Writer(const YString& path) : folder_(YCombinePath(YGetPathDirectory(path), u"images")) {
        // Comes before any new picture, because SaveFile avoids names that exist on disk.
        // Otherwise writing the same page again would give every picture another number.
        DeleteOldPictures(path);
        YFile::CreatePath(YCombinePath(folder_, u"controls"));
    }

    void Write(YControl& control, std::span<YControl* const> furtherWindows) {
        const YModule& module = YGetModuleInstance();
        YXMLItem info;
        control.WriteHelpInfo(info);
        Line(u"<!DOCTYPE HTML PUBLIC \"-//W3C//DTD HTML 4.01 Transitional//EN\">");
        Line(u"<html xmlns=\"http://www.w3.org/1999/xhtml\">");
        Line(u"<head>");
        Line(u"<meta http-equiv=\"Content-Type\" content=\"text/html; charset=utf-8\" />");
        Line(u"<title>" + YHelpToHtml(GetTitle(control, info.GetAttribute(u"info"))) + u"</title>");
        Line(module.LoadDocumentation(u"DTAGS"));
        Line(u"<link rel=\"stylesheet\" href=\"styles.css\" type=\"text/css\" />");
        Line(u"</head>");
        Line(u"<body>");
        // Whoever asks about a single control doesn't want the chapters about the product.
        const bool isWhole = IsMainEditor(control);
        const auto addChapter = [&](const YString& name) {
            if (isWhole)
                Line(module.LoadDocumentation(name));
        };
        addChapter(u"GENDOC_INTRO");
        Line(module.LoadDocumentation(u"DBEGIN"));
        addChapter(u"DBEGINMAIN");
        // A byte offset into the page. It stays right because text is only appended until
        // AddContents runs at the very end.
        const size_t contents = page_.size();
        WriteWindow(control);
        addChapter(u"GENDOC_MULTIPARAM");
        addChapter(u"GENDOC_MIDI");
        for (YControl* window : furtherWindows)
            WriteWindow(*window);
        for (int i = 1; i <= 9; i++)
            addChapter(YFormat(u"GENDOC_{0}", i));
        // Comes after all windows, since their sections fill types_. A window that belongs to
        // another one goes without this chapter.
        if (!control.GetTopLevel().GetWindowRecord().owner)
            WriteControlTypes();
        Line(module.LoadDocumentation(u"DEND"));
        addChapter(u"GENDOC_OUTRO");
        Line(u"</body>");
        Line(u"</html>");
        if (isWhole)
            AddContents(contents);
    }

    const std::string& GetPage() const { return page_; }

private:
    // What the old page at this place refers to. Its folder may hold pictures of other pages, and of people.
    void DeleteOldPictures(const YString& path) {
        if (!YFile::Exists(path))
            return;
        const std::string page = YStdFileStream(path, YStdFileStream::Mode::Read).ReadAllAsText(true).ToUtf8();
        constexpr std::string_view kStart = "<img src=\"images/";
        for (size_t at = page.find(kStart); at != std::string::npos; at = page.find(kStart, at + 1)) {
            const size_t from = at + kStart.size();
            const YString name(std::string_view(page).substr(from, page.find('"', from) - from));
            const bool isOfType = name.FindNoCase(u"controls/") == 0;
            // 9 is the length of "controls/".
            const YString plain = isOfType ? name.Mid(9, name.GetLength()) : name;
            const YString picture = YCombinePath(isOfType ? YCombinePath(folder_, u"controls") : folder_, plain);
            // Only names that SafeName could have made are deleted. One with a space, or with a
            // slash that leads to another folder, doesn't match its own cleaned form and stays.
            if (SafeName(YRemoveFileExtension(plain)) + u".png" == plain && YFile::Exists(picture))
                YFile::Delete(picture);
        }
    }

    void Line(const YString& text) { page_ += text.ToUtf8() + "\n"; }

    static bool IsMainEditor(const YControl& control) {
        return control.IsTopLevel() && control.GetWindowRecord().isEmbedded;
    }

    // A list of the chapters that follow this place.
    void AddContents(size_t place) {
        constexpr std::string_view kStart = "<h1>", kEnd = "</h1>";
        std::string contents = "<ul class=\"contents\">\n";
        // Each heading gets an anchor in front of it. That moves the text behind it, so the search
        // goes on at the old end of the heading plus the length of the anchor, which is where its
        // closing tag stands now.
        for (size_t at = page_.find(kStart, place), count = 1; at != std::string::npos; count++) {
            const std::string name = "chapter" + std::to_string(count);
            const size_t from = at + kStart.size(), to = page_.find(kEnd, from);
            contents += "<li><a href=\"#" + name + "\">" + page_.substr(from, to - from) + "</a></li>\n";
            const std::string target = "<a id=\"" + name + "\"></a>\n";
            page_.insert(at, target);
            at = page_.find(kStart, to + target.size());
        }
        // Inserted last, as it would shift the offsets that the loop works with.
        page_.insert(place, contents + "</ul>\n");
    }

    void WriteWindow(YControl& control) {
        // SavePicture cuts from the image of the window, so that has to be drawn first.
        control.UpdateWindowNow();
        WriteSection(control);
    }

    void WriteSection(YControl& control) {
        const YWindowReader lock(control);
        // A control that is hidden or kept out of the help takes everything inside it along.
        if (!control.options.inHelp || !control.IsVisible())
            return;
        YXMLItem info;
        control.WriteHelpInfo(info);
        const YString help = info.GetAttribute(u"info");
        const YString title = GetTitle(control, help);
        const YString news = TakeNews(help, &control.GetTopLevel());
        // Help that was already told gives no entry at all, while a control without help still
        // gets one for its title.
        if (!news.IsEmpty() || (help.IsEmpty() && !title.IsEmpty()))
            WriteText(control, title, news);
        if (control.GetCaptionType() != YCaptionType::None)
            for (const auto& button : control.GetExtraCaptionButtons())
                if (const YString help = button->isVisible ? TakeNews(button->help, nullptr) : YString();
                    !help.IsEmpty())
                    WriteEntry(TextBetween(help, u"<name>", u"</name>"), help, SaveCaptionButton(control, *button));
        // Runs even if the text above was left out, so that a type is described although its first
        // control had nothing new to say.
        DescribeType(control, info);
        for (const auto& child : control.GetChildren())
            WriteSection(*child);
    }

    // What several controls of a window share is told at the first of them, and what the caption bars of all windows
    // have, only once. Answers the paragraphs that are new, or nothing when the first one isn't.
    YString TakeNews(const YString& help, const YControl* window) {
        static constexpr YString kNextParagraph = u"<p>";
        YString news;
        // Goes from one paragraph tag to the next; a negative position marks the last paragraph.
        // If one control tells A and B, a second one in the same window with A and D gets nothing,
        // and a third with C and B gets only C.
        for (int from = 0, to = 0; to >= 0; from = to + kNextParagraph.GetLength()) {
            to = help.FindNoCase(kNextParagraph, from);
            const YString paragraph = help.Mid(from, (to < 0 ? help.GetLength() : to) - from);
            std::set<const YControl*>& windows = told_[paragraph.ToUtf8()];
            const bool isTold = window ? windows.contains(window) : !windows.empty();
            windows.insert(window);
            // Leaves before the further paragraphs are recorded, so these still count as new when
            // another control brings them.
            if (from == 0 && isTold)
                return {};
            // A range is repeated even if another control had the same one, unless it is the first
            // paragraph.
            const bool isRange = paragraph.FindNoCase(u"<range>") == 0;  // of this control
            if (!isTold || isRange)
                news.Append(from == 0 ? YString() : kNextParagraph).Append(paragraph);
        }
        return news;
    }

    // Sections get a heading of level 1 or 2 in WriteText, other controls at most level 3.
    static bool IsSection(const YControl& control) {
        const YControlType type = control.GetControlType();
        return control.options.isHelpSection || type == YControlType::Window || type == YControlType::Panel ||
               type == YControlType::Control;
    }

    // A control is called as its help says, else as its caption. Small captions are only labels within a section.
    static YString GetTitle(const YControl& control, const YString& help) {
        // The answer is markup: the name from the help is taken as it stands, caption and control
        // name are escaped. Only a top-level control falls back to its name.
        YString title = TextBetween(help, u"<name>", u"</name>");
        if (title.IsEmpty() && control.GetCaptionType() != YCaptionType::Small)
            title = YEscapeMarkup(control.GetCaption());
        return title.IsEmpty() && control.IsTopLevel() ? YEscapeMarkup(control.GetName()) : title;
    }

    void WriteText(const YControl& control, const YString& title, const YString& help) {
        constexpr int kSmallest = 7;       // pixels
        constexpr YSize kInLine{300, 40};  // what is larger stands below its heading; before scaling
        const YString picture = SavePicture(control, folder_, GetBaseName(control));
        const YSize size = control.GetSize();
        // At an unscaled size, a button of 200 by 30 becomes an entry with the picture in its
        // heading, and one of 200 by 60 gets the picture below. A section goes below at any size,
        // unless neither side is longer than kSmallest.
        const bool isSection = IsSection(control) && std::max(size.width, size.height) > kSmallest;
        if (!isSection && size.width <= control.ScaleX(kInLine.width) && size.height <= control.ScaleY(kInLine.height))
            return WriteEntry(title, help, picture);
        const YString level = !isSection ? u"h3" : control.IsTopLevel() ? u"h1" : u"h2";
        Line(u"\n<" + level + u">" + YHelpToHtml(title, Image(picture)) + u"</" + level + u">");
        if (!picture.IsEmpty())
            Line(u"<img src=\"images/" + picture + u"\" alt=\"\" />");
        WriteParagraphs(help);
    }

    void WriteEntry(const YString& title, const YString& help, const YString& picture) {
        // A title with an image tag of its own gets no second picture in front.
        const bool holdsPicture = title.FindNoCase(u"<img") >= 0;
        const YString text = YHelpToHtml(title, Image(picture));
        if (!text.IsEmpty() || !picture.IsEmpty())
            Line(u"\n<h3>" + (holdsPicture ? YString() : Image(picture) + u" ") + text + u"</h3>");
        WriteParagraphs(help);
    }

    void WriteParagraphs(const YString& help) {
        YString text = YHelpToHtml(help);
        // Relies on YHelpToHtml writing its line breaks in exactly this form.
        text.ReplaceAllNoCase(u"<br />", u"</p>\n<p>");  // with some room between them
        if (!text.IsEmpty())
            Line(u"<p>" + text + u"</p>");
    }

    static YString Image(const YString& file) {
        return file.IsEmpty() ? YString() : u"<img src=\"images/" + file + u"\" alt=\"\" />";
    }

    // Each kind of control is explained once, behind everything else.
    void DescribeType(const YControl& control, const YXMLItem& info) {
        // The first control of a type that the walk meets provides the picture for all of its
        // kind. Nothing is written to the page yet: WriteControlTypes does that later, sorted by
        // name because types_ is a map.
        const YString type = info.GetAttribute(u"controlname");
        if (type.IsEmpty() || types_.contains(type.ToUtf8()))
            return;
        const YString picture = SavePicture(control, YCombinePath(folder_, u"controls"), SafeName(type));
        YString text = u"<h2>" + YEscapeMarkup(type) + u"</h2>\n";
        if (!picture.IsEmpty())
            text.Append(u"<img src=\"images/controls/" + picture + u"\" alt=\"\" />\n");
        text.Append(u"<div class=\"controltypeinfo\">" + YHelpToHtml(info.GetAttribute(u"control")) +
                    u"</div>\n<ul>\n");
        for (const auto& line : info.GetSubItems())
            text.Append(u"<li>" + YHelpToHtml(line->GetText()) + u"</li>\n");
        types_[type.ToUtf8()] = text + u"</ul>\n";
    }

    void WriteControlTypes() {
        Line(u"\n\n<h1>Control specification</h1>\n");
        Line(
            YTranslate(u"<p>Here we will discuss the general properties of all application controls. As the most "
                       u"important rule you should note that you can always use any question mark button or F1 key "
                       u"with mouse cursor at a specified control to get detailed information about what it does and "
                       u"how to use it. If the F1 key does not work, it is possible that some other application is "
                       u"using it, so please try holding Ctrl, Alt, Shift or any combination.</p>"));
        for (const auto& [type, text] : types_)
            Line(text);
    }

    static YString GetBaseName(const YControl& control) {
        constexpr int kLettersOfEach = 56, kLongest = 180;
        // The cut leaves room for what is added later, such as the name of a caption button, a
        // number and the extension, below the 255 characters that Windows allows for a file name.
        return SafeName(control.GetNamePath(kLettersOfEach)).Mid(0, kLongest);
    }

    // In a column panels are often higher than what is in them.
    static YRect CutEmptyEnd(const YControl& control, const YRect& part) {
        constexpr int kBorder = 8;
        if (!dynamic_cast<const YPanel*>(&control))
            return part;
        // If the lowest visible child ends at 120, an unscaled panel is cut at 128. Intersect can
        // only make the part smaller, and a panel without visible children stays whole.
        int end = 0;
        for (const auto& child : control.GetChildren())
            if (child->IsVisible() && !child->placing.isOverlay)
                end = std::max(end, child->GetWindowPosition().y + child->GetSize().height);
        return end == 0 ? part : part.Intersect({part.left, part.top, part.right, end + control.ScaleY(kBorder)});
    }

    // Cuts out what the window shows of the control. Answers the name of the file, or nothing when that is nothing.
    YString SavePicture(const YControl& control, const YString& folder, const YString& baseName) {
        // All controls of a window share one image, so the visible part is moved to window
        // coordinates first and then limited to what the image holds.
        const YBitmap& window = control.GetWindowRecord().image;
        const YRect part = CutEmptyEnd(
            control, control.GetVisibleRect().MovedBy(control.GetWindowPosition()).Intersect(window.GetBounds()));
        if (part.IsEmpty() || !control.IsShowing())
            return {};
        YBitmap picture(part.Width(), part.Height());
        picture.BitBlt(picture.GetBounds(), window, part.TopLeft(), 255, YColorOp::Copy);
        return SaveFile(picture, folder, baseName);
    }

    YString SaveCaptionButton(YControl& control, const YCaptionButton& button) {
        // The button is drawn by the style; if that has no control for it, the entry goes without
        // a picture.
        if (const YButton* shown = control.GetStyle().GetCaptionButtonControl(control, button))
            return SavePicture(*shown, folder_, GetBaseName(control) + u"_" + SafeName(button.name));
        return {};
    }

    YString SaveFile(const YBitmap& picture, const YString& folder, const YString& baseName) {
        // Tries Gate.png, then Gate0.png, Gate1.png and so on, until a name is neither used in
        // this run nor present on disk. The caller has to refer to the returned name, which may
        // differ from the one it asked for.
        YString name = baseName + u".png";
        for (int i = 0;
             !used_.insert(YCombinePath(folder, name).ToUtf8()).second || YFile::Exists(YCombinePath(folder, name));
             i++)
            name = YFormat(u"{0}{1}.png", baseName, i);
        picture.SavePNGFile(YCombinePath(folder, name));
        return name;
    }

    const YString folder_;
    std::string page_;
    // The finished HTML for each type.
    std::map<std::string, YString> types_;
    std::map<std::string, std::set<const YControl*>> told_;  // paragraphs, and in which windows
    // Full paths, so the same name may occur in both picture folders.
    std::set<std::string> used_;
};

}  // namespace

YString YGetManualFolder() { return YCombinePath(YGetModuleInstance().GetModuleDataPath(), u"Documentations"); }

void YWriteManual(YControl& control, const YString& path, std::span<YControl* const> furtherWindows) {
    // Has to come before the file is opened for replacing: the constructor reads the old page to
    // find its pictures.
    Writer writer(path);
    writer.Write(control, furtherWindows);
    YStdFileStream file(path, YStdFileStream::Mode::Replace);
    file.Write(writer.GetPage().data(), writer.GetPage().size());
    file.Close();
}

YString YWriteManualOf(YControl& control) {
    YString name = control.GetName();
    name.ReplaceAllNoCase(u"Arvenlab ", {});
    // A control without a name is filed under the name of the product. "Gate" gives a folder Gate
    // with Gate_documentation.htm in it, and the pictures go into a folder images beside that
    // page.
    name = SafeName(name.IsEmpty() ? ProductName() : name);
    const YString folder = YCombinePath(YGetManualFolder(), name);
    YFile::CreatePath(folder);
    const YString path = YCombinePath(folder, name + u"_documentation.htm");
    YWriteManual(control, path);
    return path;
}

void YSaveWindowPicture(YControl& control) {
    constexpr int kMostPictures = 100;
    const YPointerGuard before;
    YWindows::Get()->SetForcedPointer(YStdCursor::Wait);
    control.UpdateWindowNow();
    YFile::CreatePath(YGetManualFolder());
    YString path;
    // Takes the first free number from 00 to 99. When all are taken, path is left at 99 and the
    // picture is saved under that name.
    for (int i = 0; i < kMostPictures; i++) {
        path =
            YCombinePath(YGetManualFolder(), SafeName(ProductName()) + YString::FromInteger(i, 10, 2, u'0') + u".png");
        if (!YFile::Exists(path))
            break;
    }
    control.GetWindowRecord().image.SavePNGFile(path);
}
