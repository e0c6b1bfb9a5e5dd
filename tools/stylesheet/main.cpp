/*
 * Paints sheets of controls, pictures and rich text without showing them on a screen, and saves
 * one set of PNG files for each scale. main reads the folder and the percentages, holds the module
 * instance while all scales are written, and turns exceptions into an exit code. For each
 * percentage, Write prepares a style, lets a fill function populate a fresh Sheet, saves it, and
 * then passes the same configuration to WriteWindows. A Sheet places its children by hand in units
 * of scale 1, and Sample stands for a control whose state is dictated and not earned by input.
 */
#include <cstdio>
#include <functional>

#include "Windows.h"
#include "adapter/Module.h"
#include "controls/YButton.h"
#include "controls/YCaptionButton.h"
#include "controls/YSTML.h"
#include "controls/YStatic.h"
#include "controls/YWindowRecord.h"
#include "io/YFile.h"
#include "io/YPath.h"
#include "style/YTexturedStyle.h"

// Writes pictures of every control type in all its states, and of windows as a musician sees them, at each scale.

namespace {

// A control in a state that is set by hand.
class Sample : public YControlContent {
public:
    // The type and the content are set before the default size is applied, so that the style can
    // take both into account. Place later uses this size wherever a length of 0 is given.
    Sample(YControl* parent, YControlType type, YDrawState state, YControlLook look, const YString& text = {})
        : YControlContent(parent, {}), state_(state), look_(look) {
        SetControlType(type);
        YContentDataRef content = YContentDataRef::FromText(text);
        // Text is centred except in these three types, which keep the alignment that the content
        // starts with.
        if (type != YControlType::Edit && type != YControlType::CheckBox && type != YControlType::Knob)
            content.Edit().alignment = {YAlign::Centre, YAlign::Centre};
        SetContent(content);
        ApplyStyleDefaultSize();
    }
    // This override and the next replace what a live control would work out for itself, so a
    // sample can look clicked or focused without a pointer, a keyboard or a window on the screen.
    YControlLook GetLook() const override { return look_; }
    YDrawState GetDrawState() const override { return state_; }
    // Moves the text of a check box to the right by the width of its icon, which would otherwise
    // be covered by it. For other types both rectangles stay as they come in.
    void AddDecorationSize(YRect& content, YRect& client) override {
        if (GetControlType() == YControlType::CheckBox)
            content.left = client.left = GetStyle().GetMetric(YStdMetric::CheckBoxIconSize);
    }
    // With paintParts set, the callback draws the inside and the normal content is skipped, so the
    // text given to such a sample does not appear.
    void Paint(YDrawer& drawer) override {
        if (paintParts)
            paintParts(drawer, GetContentRect());
        else
            YControlContent::Paint(drawer);
    }

    // Empty by default, which means normal painting. It is called during painting, long after it
    // was set, so whatever it captures must live until the sheet is saved.
    std::function<void(YDrawer&, const YRect&)> paintParts;

private:
    YDrawState state_;
    YControlLook look_;
};

// The columns of the sheet of states, from left to right. Fields that are left out keep their
// defaults, so an entry names just what differs from the normal state.
const struct {
    YString name;
    YDrawState state;
} kStates[] = {
    {u"normal", {}},
    {u"highlighted", {.highlighted = true}},
    {u"focused", {.focused = true}},
    {u"focused, hl", {.focused = true, .highlighted = true}},
    {u"clicked", {.clicked = true}},
    {u"clicked, focused", {.focused = true, .clicked = true}},
    {u"disabled", {.enabled = false}},
};

// Owns a root control without a parent and everything placed on it. The order of use is construct,
// fill, Save. The style is only referred to and must outlive the sheet.
class Sheet {
public:
    explicit Sheet(YTexturedStyle& style, YSize size) : style_(style) {
        root_.SetStyle(&style);
        root_.SetControlType(YControlType::Window);
        root_.options.tabStop = false;
        root_.GetWindowOptions().savesFile = false;
        root_.placing.measuresItself = false;
        size_ = Scale(size);
    }

    // Each axis has its own factor. At 150 percent, 32 by 30 becomes 48 by 45.
    YSize Scale(YSize size) const { return {style_.ScaleX(size.width), style_.ScaleY(size.height)}; }

    // Sizes and places are those at scale 1; a length of 0 is the style's own.
    template <class Control>
    Control& Place(Control& control, YRect place) {
        // The rectangle is used as position and size: right and bottom hold width and height, not
        // edges. So {10, 10, 32, 30} is a control of 32 by 30 at (10, 10), and at 200 percent it
        // becomes 64 by 60 at (20, 20).
        const YSize wanted = Scale({place.right, place.bottom}), own = control.GetSize();
        const YSize corner = Scale({place.left, place.top});
        YRect content, client;  // positions count from the client area
        style_.ComputeClientRects(*control.GetParent(), content, client);
        // The given corner counts from the parent's outer edge, so the start of the client area is
        // taken off. If that area begins at (4, 4), a corner of (10, 10) turns into the position
        // (6, 6).
        control.SetPosition(YPoint{corner.width, corner.height} - client.TopLeft());
        // Width and height are decided separately, so a control can have a fixed width and keep
        // the height that the style gave it.
        control.SetSize({wanted.width ? wanted.width : own.width, wanted.height ? wanted.height : own.height});
        return control;
    }
    // Without a parent the label goes onto the root. The font is set before Place, which reads the
    // label's own size wherever a length is 0.
    void Text(YRect place, const YString& text, YStdFont font = YStdFont::Normal, YControl* parent = nullptr) {
        YStatic& label = (parent ? *parent : root_).AddChild<YStatic>(YString(), YContentDataRef::FromText(text));
        label.SetFont(font);
        Place(label, place);
    }
    Sample& Add(YControl& parent, YRect place, YControlType type, YDrawState state = {}, YControlLook look = {},
                const YString& text = {}) {
        return Place(parent.AddChild<Sample>(type, state, look, text), place);
    }

    // Comes last, when all children are in place: the image is read from the window record only
    // after the root has its final size and has been painted.
    void Save(const YString& path) {
        root_.PrepareShow();
        root_.SetSize(size_);
        root_.PaintWindow(true);
        root_.GetWindowRecord().image.SavePNGFile(path);
    }

    YControl& GetRoot() { return root_; }
    YTexturedStyle& GetStyle() { return style_; }

private:
    YTexturedStyle& style_;
    YControl root_{nullptr, u"root"};
    // Already scaled, unlike the size given to the constructor.
    YSize size_;
};

// Draws four list rows into a sample, one for each row state, for list boxes, menus and trees
// alike. The two arrays run in parallel, so a row's state and its name must stay at the same
// index.
void PaintRows(const Sample& sample, YDrawer& drawer, const YRect& rect) {
    const YStyle& style = sample.GetStyle();
    const int height = style.GetMetric(YStdMetric::ListBoxItemHeight);
    const YStyle::RowState rows[] = {{}, {.isSelected = true}, {.isCurrent = true}, {.isEnabled = false}};
    const YString names[] = {u"Warm tape", u"Selected", u"Current", u"Disabled"};
    for (int i = 0; i < 4; i++) {
        // The bottom edge is inclusive, hence the -1: with a height of 20 the rows cover 0 to 19,
        // 20 to 39 and so on, without overlapping.
        const YRect row{rect.left, rect.top + i * height, rect.right, rect.top + (i + 1) * height - 1};
        // Kept so that the end of the loop can restore it; otherwise the disabled row's state
        // would leak into whatever is drawn next.
        const YDrawState before = drawer.GetState();
        style.PaintListItemBackground(sample, drawer, row, rows[i]);
        YDrawState state = before;
        // A row counts as enabled only if the whole sample is too, so in the disabled column all
        // four names are drawn as disabled.
        state.enabled = before.enabled && rows[i].isEnabled;
        drawer.SetState(state);
        const int mark = style.GetMetric(YStdMetric::ListBoxItemCheckBoxSize), left = row.left + style.ScaleX(4);
        // Centres the mark in the row: with a height of 24 and a mark of 14, it starts 5 pixels
        // down.
        const int top = row.top + (height - mark) / 2;
        const bool hasMark = sample.GetControlType() != YControlType::TreeControl;
        // The index itself serves as the check box state, so the first three rows show three
        // different states and the fourth has no mark.
        if (hasMark && i < 3)
            style.PaintCheckBoxIcon(drawer, YRect::At({left, top}, mark, mark), static_cast<YCheckBoxState>(i));
        // Rows 0 and 2 pass true and rows 1 and 3 pass false, so both forms of the expander
        // appear.
        if (!hasMark)
            style.PaintTreeExpander(drawer, YRect::At({left, top}, mark, mark), i % 2 == 0);
        // The space for the mark is left free even where none is drawn, so the names line up.
        drawer.AlignedTextOut(drawer.GetFont(YStdFont::Normal),
                              {left + mark + style.ScaleX(5), row.top, row.right, row.bottom}, names[i],
                              YContentDataRef::kLine, drawer.GetColor(YStdColor::Text));
        drawer.SetState(before);
    }
}

// Draws three items next to each other, as tabs or as entries of a menu bar depending on the
// sample's type. The middle one gets the true flag in both cases.
void PaintTabs(const Sample& sample, YDrawer& drawer, const YRect& rect) {
    const YStyle& style = sample.GetStyle();
    const YString names[] = {u"Curve", u"Detector", u"Mix"};
    int left = rect.left;
    for (int i = 0; i < 3; i++) {
        YFont* font = drawer.GetFont(YStdFont::Normal);
        // The text plus the same margin on either side. With a text of 40 and a margin of 10 the
        // item is 60 wide, covers 0 to 59, and the next one starts at 60.
        const int width = font->GetTextWidth(names[i]) + 2 * style.GetMetric(YStdMetric::TabSetLeftSize);
        const YRect tab{left, rect.top, left + width - 1, rect.bottom};
        if (sample.GetControlType() == YControlType::TabSet)
            style.PaintTabItem(drawer, tab, i == 1);
        else
            style.PaintMenuBarItem(drawer, tab, i == 1, i != 2);
        drawer.AlignedTextOut(font, tab, names[i], YContentDataRef::kLine | YTextFlags::Centre,
                              drawer.GetColor(YStdColor::Text));
        left += width;
    }
}

// Fills a table with one row for each entry below and one column for each entry of kStates.
void AddStates(Sheet& sheet) {
    // The height is the distance to the next row, not the height of the control, and a width of 0
    // leaves the style's own. The heights add up to 1128, so with the head of 30 the table ends at
    // 1158, within the 1190 that Write gives this sheet. A new row may need a taller sheet.
    const struct {
        YControlType type;
        int height;
        YControlLook look;
        YString text;
        int width = 0;
    } rows[] = {
        {YControlType::Empty, 22, {}, u"empty", 110},
        {YControlType::NoBackground, 22, {}, u"nobackground", 110},
        {YControlType::Window, 34, {}, u"Window", 150},
        {YControlType::Panel, 34, {}, u"Panel", 150},
        {YControlType::Control, 34, {}, u"Control", 150},
        {YControlType::Static, 24, {}, u"Static text", 110},
        {YControlType::Button, 34, {}, u"Learn"},
        {YControlType::CaptionButton, 26, {}, u"?"},
        {YControlType::CheckBox, 26, {.check = YCheckBoxState::Off}, u"Off", 110},
        {YControlType::CheckBox, 26, {.check = YCheckBoxState::On}, u"On", 110},
        {YControlType::CheckBox, 26, {.check = YCheckBoxState::Grayed}, u"Grayed", 110},
        {YControlType::CheckBox, 26, {.check = YCheckBoxState::Off, .isRadio = true}, u"Radio off", 110},
        {YControlType::CheckBox, 26, {.check = YCheckBoxState::On, .isRadio = true}, u"Radio on", 110},
        {YControlType::Tracker, 30, {.to = 0.62, .hasValueButton = true}, u"-18.0 dB"},
        {YControlType::Tracker, 30, {.from = 0.3, .to = 0.8}, u"30 .. 80 %"},
        {YControlType::Rotator, 90, {.to = 0.3}, u"2.0 : 1"},
        {YControlType::Knob, 46, {.to = 0.75}, u"12 ms"},
        {YControlType::HScrollBar, 20, {.thumb = {0, 0}}, u"", 150},
        {YControlType::VScrollBar, 90, {.thumb = {0, 0}}, u""},
        {YControlType::Edit, 30, {}, u"Bright vocal", 150},
        {YControlType::Switcher, 30, {}, u"Linear phase", 150},
        {YControlType::ProgressBar, 26, {.to = 0.45}, u"45 %", 150},
        {YControlType::ListBox, 104, {}, u"", 150},
        {YControlType::TreeControl, 104, {}, u"", 150},
        {YControlType::TabSet, 34, {}, u"", 178},
        {YControlType::Menu, 104, {}, u"", 150},
        {YControlType::MenuBar, 30, {}, u"", 178},
    };
    YControl& root = sheet.GetRoot();
    // Seven columns of 184 after the left margin of 110 end at 1398, just inside the sheet's width
    // of 1404. Another state needs a wider sheet.
    constexpr int kLeft = 110, kColumn = 184, kHead = 30;
    for (int column = 0; const auto& [name, state] : kStates)
        sheet.Text({kLeft + kColumn * column++, 8, 150, 0}, name, YStdFont::Bold);
    int y = kHead;
    for (const auto& row : rows) {
        sheet.Text({10, y, 95, 0}, YEnumName(row.type), YStdFont::Small);
        for (int column = 0; const auto& [name, state] : kStates) {
            // Copied because a thumb is measured in real pixels and depends on the scale, which
            // the table cannot know. The entries for scroll bars therefore hold zeros that are
            // replaced here: at 150 percent, 34 and 80 become 51 and 120.
            YControlLook look = row.look;
            if (row.type == YControlType::HScrollBar)
                look.thumb = {sheet.GetStyle().ScaleX(34), sheet.GetStyle().ScaleX(80)};
            if (row.type == YControlType::VScrollBar)
                look.thumb = {sheet.GetStyle().ScaleY(20), sheet.GetStyle().ScaleY(50)};
            // Only the vertical scroll bar and the rows higher than 100 get a height of their own,
            // 8 less than the row to leave a gap: 90 gives 82 and 104 gives 96. The others pass 0
            // and keep the style's height.
            const int height = row.type == YControlType::VScrollBar || row.height > 100 ? row.height - 8 : 0;
            // Picks out Window, Panel and Control, which get a height of 28. The button also has a
            // row of 34 but no width, and the tab set is excluded by name, so both keep the
            // style's height.
            const bool isFrame = row.width && row.height == 34 && row.type != YControlType::TabSet;
            Sample& sample = sheet.Add(root, {kLeft + kColumn * column++, y, row.width, isFrame ? 28 : height},
                                       row.type, state, look, row.text);
            // Holds for the list box, the tree and the menu. The callback refers to the child
            // control itself, which belongs to the sheet's root and is still there when Save
            // paints it.
            if (row.height > 100)
                sample.paintParts = [&](YDrawer& drawer, const YRect& rect) { PaintRows(sample, drawer, rect); };
            if (row.type == YControlType::TabSet || row.type == YControlType::MenuBar)
                sample.paintParts = [&](YDrawer& drawer, const YRect& rect) { PaintTabs(sample, drawer, rect); };
        }
        y += row.height;
    }
}

// Icons, the pictures of messages, the pointer's shapes and the fonts.
void AddPictures(Sheet& sheet) {
    YControl& root = sheet.GetRoot();
    // The bitmap is copied into shared storage, so the picture on the sheet does not depend on the
    // one the style holds. Position and size are given at scale 1, as Place scales them.
    const auto add = [&](int x, int y, YSize size, const YBitmap& bitmap) {
        auto& picture = root.AddChild<YControlContent>(
            YString(), YContentDataRef::FromPicture(std::make_shared<const YBitmap>(bitmap)));
        picture.SetControlType(YControlType::NoBackground);
        sheet.Place(picture, {x, y, size.width, size.height});
    };
    const YTexturedStyle& style = sheet.GetStyle();
    // Eighteen icons to a row: icon 20 falls in column 2 of row 1, at (82, 44). Three rows, or 54
    // icons, fit above the message pictures that start at 120.
    for (int i = 0; i < YEnumCount<YStdIcon>; i++)
        add(10 + i % 18 * 36, 10 + i / 18 * 34, {32, 30}, *style.GetIcon(static_cast<YStdIcon>(i)));
    for (int i = 0; i < YEnumCount<YStdBitmap>; i++)
        add(10 + i * 70, 120, {64, 56}, *style.GetBitmap(static_cast<YStdBitmap>(i)));
    for (int i = 0; i < YEnumCount<YStdCursor>; i++)
        add(10 + i * 46, 185, {42, 40}, style.GetCursor(static_cast<YStdCursor>(i))->GetImage());
    for (int i = 0, y = 235; i < YEnumCount<YStdFont>; i++) {
        const auto font = static_cast<YStdFont>(i);
        // The font's line height is already scaled, and Place will scale again, so it is first
        // brought back to scale 1. At 150 percent a line of 30 becomes 20, plus 2 to spare, and
        // the next font starts 26 further down.
        const int height = static_cast<int>(style.GetFont(font)->GetLineHeight() * 100.0 / style.ScaleY(100)) + 2;
        sheet.Text({10, y, 600, height}, YEnumName(font) + u" Threshold 18.4 dB", font);
        y += height + 4;
    }
}

// Shows the same markup on two backgrounds, a panel 290 wide and an edit field 180 wide, so the
// text also has to wrap at two widths.
void AddRichText(Sheet& sheet) {
    const YString text =
        u"<p><l2>Threshold</l2><p><b><cred>Threshold</cred></b> defines the level above which a tone is held back. "
        u"Press <cgreen>Ctrl</cgreen> for <i>fine</i> steps, or click <img icon=pencil> to draw.<hline>"
        u"<li>Tones that ring are calmed, each by itself, and everything beside them stays as it was played.</li>"
        u"<li>Hiss is left alone.</li><p><center>What <ci> stands out </ci>, in the middle<left>"
        u"<tr border=1 borderalpha=60 cellspaces=4 padding=3><td width=30% fillalpha=30>Low</td>"
        u"<td valign=center><indicator height=12 width=100% value=0.7 middle=0.5 color=71B8E8 bordercolor=9AA4AA>"
        u"</td><td invert=1 width=20%>High</td></tr><p><s>small</s> normal <l1>large</l1> <cblue>blue</cblue>";
    for (int i = 0; i < 2; i++) {
        // A new drawer is made on each pass because the content takes ownership of it. It then
        // replaces the empty text that Sample's constructor had set.
        YContentDataRef content = YContentDataRef::FromDrawer(std::make_unique<YSTML>(text));
        const YControlType type = i == 0 ? YControlType::Panel : YControlType::Edit;
        sheet.Add(sheet.GetRoot(), {10 + 300 * i, 10, i == 0 ? 290 : 180, 410}, type).SetContent(content);
    }
}

// Produces all files of one scale. The configuration is complete before the style applies it, and
// the style loads its definition before any sheet uses it.
void Write(int percent, const YString& folder) {
    YXMLItem configuration;
    // What a musician sees at the first start.
    configuration.SetAttribute(u"Style", u"Silver");
    configuration.SetAttribute(u"maincolor0", u"5072877C");
    configuration.SetAttribute(u"maincolor1", u"407392FF");
    configuration.SetAttribute(u"maincolor2", u"81B7E7DC");
    configuration.SetAttribute(u"maincolor3", u"E3B312FF");
    // Dividing by 100.0 keeps the fraction: 125 gives 1.25, where whole numbers would give 1.
    configuration.SetAttributeDouble(u"ResizeX", percent / 100.0);
    configuration.SetAttributeDouble(u"ResizeY", percent / 100.0);
    YTexturedStyle style;
    style.ApplyConfiguration(configuration);
    style.LoadDefinition();
    // Sizes are at scale 1, and each must hold all that its fill function places, since nothing
    // enlarges a sheet to fit.
    const struct {
        const char16_t* name;
        YSize size;
        void (*fill)(Sheet&);
    } sheets[] = {{u"controls", {1404, 1190}, AddStates},
                  {u"pictures", {680, 480}, AddPictures},
                  {u"text", {500, 430}, AddRichText}};
    for (const auto& [name, size, fill] : sheets) {
        // Each pass has a sheet of its own, destroyed before the next one begins, while the style
        // is shared by all three.
        Sheet sheet(style, size);
        fill(sheet);
        const YString file = YFormat(u"{0}-{1}.png", YString(std::u16string_view(name)), percent);
        sheet.Save(YCombinePath(folder, file));
    }
    // The configuration is handed over, not the style: WriteWindows builds its own style from it.
    // The percentage must be the one used for the two resize attributes above.
    WriteWindows(configuration, folder, percent);
}

}  // namespace

// Returns 0 on success, 1 when something fails and 2 when the folder is missing from the command
// line.
int main(int argc, char** argv) {
    constexpr char kUsage[] = "Usage: stylesheet FOLDER [PERCENT...]\n";
    if (argc < 2) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    // Recognised only as the first argument. fputs returns a negative number on failure, so the
    // comparison gives 0 if the usage was printed and 1 if not.
    if (std::string_view(argv[1]) == "--help")
        return std::fputs(kUsage, stdout) < 0;
    try {
        const YString folder = YMakeAbsolutePath(YPathFromBytes(argv[1]));
        YFile::CreatePath(folder);
        // With the folder alone the range is empty, and the four standard scales take its place.
        std::vector<std::string> percents(argv + 2, argv + argc);
        if (percents.empty())
            percents = {"100", "125", "150", "200"};
        // Must come before the first style or control, and the instance is released only after the
        // last scale has been written.
        YEnsureModuleInstance(CreateModuleInstance);
        // stoi throws if an argument does not begin with a number; the handler below then prints
        // the message and returns 1. Files of the scales before it stay on the disk.
        for (const std::string& percent : percents)
            Write(std::stoi(percent), folder);
        YReleaseModuleInstance();
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
