/*
 * Chooses a style package, has its definition loaded and answers questions about the layout of
 * controls from it. Configurations and resource streams change `next_`; LoadDefinition builds the
 * definition from that and, once this has worked, copies it to `present_`, which is what gets
 * stored and saved. Settings start from what the package says of itself, and the configuration
 * goes on top. While nothing has been shown yet, a package that fails is replaced by the built-in
 * one; later the failure goes to the caller. The layout methods read the definition, so
 * LoadDefinition must have run before them.
 */
#include "style/YTexturedStyle.h"

#include <cstdio>
#include <utility>

#include "controls/YCaptionButton.h"
#include "controls/YControl.h"
#include "io/YFile.h"
#include "io/YModule.h"
#include "io/YPath.h"
#include "windows/YCaptionBar.h"

// The package that the build makes; see tools/mkstyle.
extern "C" const std::byte style_package[], style_package_end[];

namespace {

// Both the name of a file in the folder of styles, "Default.yrf", and the name under which the
// library's own package is listed.
constexpr char16_t kStandardName[] = u"Default";

YStringList ListStyles(const YString& folder) {
    const YFileFilter filters[] = {{{}, {u"yrf"}}};
    return YFile::IsDirectory(folder) ? YFile::GetFileList(folder, {.relativeTo = folder, .filters = filters})
                                      : YStringList();
}

// Empty when the module isn't known; callers must test for that before they use it as a place.
YString GetLibraryFolder() {
    return YHasModuleInstance() ? YGetPathDirectory(YGetModuleInstance().GetFilePath()) : YString();
}

// A name from a settings file must not lead out of the folder of styles.
bool IsStyleName(const YString& name) {
    // The test for an empty name comes first because name[0] needs a character. A leading dot
    // rules out "..", while "My.Style" passes. Both separators are refused on every platform.
    return !name.IsEmpty() && name[0] != u'.' && name.FindChar(u'/') < 0 && name.FindChar(u'\\') < 0;
}

YString GetMainColorName(size_t index) { return YFormat(u"maincolor{0}", index); }

double ReadScale(const YXMLItem& item, std::u16string_view name) {
    constexpr double kSmallest = 0.25, kLargest = 8;
    const double scale = item.GetAttributeDouble(name, 1);
    return scale > 0 ? std::clamp(scale, kSmallest, kLargest) : 1;
}

// A missing factor becomes 1, whatever the settings held before, whereas ReadColors keeps a colour
// whose attribute is missing.
void ReadSize(const YXMLItem& item, YStyleSettings& settings) {
    settings.scaleX = ReadScale(item, u"ResizeX");
    settings.scaleY = ReadScale(item, u"ResizeY");
}

void ReadColors(const YXMLItem& item, YStyleSettings& settings) {
    for (size_t i = 0; i < settings.mainColors.size(); i++)
        if (const YString* text = item.FindAttribute(GetMainColorName(i)))
            settings.mainColors[i] = YParseHexColor(*text);
}

// Uses the names that ReadColors and ReadSize look for, so what is written here can be read back
// by them.
void WriteSettings(YXMLItem& item, const YStyleSettings& settings) {
    for (size_t i = 0; i < settings.mainColors.size(); i++)
        item.SetAttribute(GetMainColorName(i), settings.mainColors[i].ToText());
    item.SetAttributeDouble(u"ResizeX", settings.scaleX);
    item.SetAttributeDouble(u"ResizeY", settings.scaleY);
}

// What the package itself says.
YStyleSettings GetOwnSettings(YResourcePack& package) {
    YStyleSettings settings;
    // Must come before ReadColors, which leaves a colour alone that the package doesn't name: such
    // a colour is white.
    settings.mainColors.fill(YColor::Grey(255));
    ReadColors(package.GetIndex(), settings);
    ReadSize(package.GetIndex(), settings);
    return settings;
}

std::shared_ptr<YResourcePack> LoadPackageFile(const YString& path) {
    auto package = std::make_shared<YResourcePack>();
    package->LoadFile(path);
    return package;
}

// Needs no file, which is why it serves as the last resort when another package fails.
std::shared_ptr<YResourcePack> LoadBuiltInPackage() {
    auto package = std::make_shared<YResourcePack>();
    package->LoadFromMemory({style_package, style_package_end});
    return package;
}

// A file beside the library goes before what was built into it.
std::shared_ptr<YResourcePack> LoadStandardPackage() {
    const YString folder = GetLibraryFolder();
    const YString file = YCombinePath(folder, u"ystyle.yrf");
    // The folder is tested as well, since without one the combined path wouldn't point beside the
    // library.
    return !folder.IsEmpty() && YFile::Exists(file) ? LoadPackageFile(file) : LoadBuiltInPackage();
}

// Of this name, else the standard one, which the library has when no file does. Sets the name to that of what was
// taken.
std::shared_ptr<YResourcePack> LoadPackage(const YString& folder, YString& name) {
    if (folder.IsEmpty())
        return LoadStandardPackage();
    // Captures `name` by reference, so the path follows the change below: the first call may look
    // for "Blue.yrf" and the later ones for "Default.yrf".
    const auto getPath = [&] { return YCombinePath(folder, name + u".yrf"); };
    if (!YFile::Exists(getPath()))
        name = kStandardName;
    return YFile::Exists(getPath()) ? LoadPackageFile(getPath()) : LoadStandardPackage();
}

// Once is enough: every editor that opens would say the same.
void ReportUnusableStyle(const YString& name, const std::exception& failure) {
    // One flag for all styles of the process. The exchange returns the old value and sets the flag
    // in one step, so the first call prints and later ones don't.
    static bool isReported = false;
    if (!std::exchange(isReported, true))
        std::fprintf(stderr, "The style \"%s\" can't be used, the one of the library serves instead: %s\n",
                     name.ToUtf8().c_str(), failure.what());
}

}  // namespace

YString YTexturedStyle::GetStyleFolder() const {
    // Taken without a look inside. If it holds no style, LoadPackage falls back to the standard
    // package.
    if (!ownFolder.IsEmpty())
        return ownFolder;
    constexpr char16_t kFolder[] = u"YTexturedStyles";
    // The user's own folder goes before the shared one, and that before the library's. A folder
    // without any package file is passed over, so an empty one doesn't hide the next.
    for (const YString& place : {YFile::GetSystemPath(YSystemFolder::UserData),
                                 YFile::GetSystemPath(YSystemFolder::Data), GetLibraryFolder()}) {
        const YString folder = YCombinePath(place, kFolder);
        if (!place.IsEmpty() && ListStyles(folder).GetCount() > 0)
            return folder;
    }
    return {};
}

YStringList YTexturedStyle::GetStyleNames() const {
    const YString folder = GetStyleFolder();
    YStringList names;
    for (const YString& file : ListStyles(folder))
        names.Add(YRemoveFileExtension(file));
    // The standard name can be chosen without a file, because LoadPackage then takes the library's
    // package. With no files at all the list stays empty.
    if (names.GetCount() > 0 && !YFile::Exists(YCombinePath(folder, YString(kStandardName) + u".yrf")))
        names.AddSorted(kStandardName, YNameLess());
    return names;
}

YComponentDescription YTexturedStyle::GetDescription() const {
    return {u"YTexturedStyle", u"Universal textured style using XML definition"};
}

// Changes `next_` alone; what is shown stays until LoadDefinition. A name that is missing or not
// allowed is treated as the standard one.
void YTexturedStyle::ApplyConfiguration(const YXMLItem& configuration) {
    YString name = configuration.GetAttribute(u"Style");
    if (!IsStyleName(name))
        name = kStandardName;
    try {
        UsePackage(LoadPackage(GetStyleFolder(), name));
    } catch (const YException& failure) {
        // UsePackage changes `next_` after the package has been loaded and its settings read, so a
        // failure up to here leaves the earlier choice in place.
        if (present_.package)
            throw;
        ReportUnusableStyle(name, failure);
        UsePackage(LoadBuiltInPackage());
    }
    // Set after LoadPackage, which may have changed the name to the standard one. When the
    // built-in package had to step in, the name is still that of the package that failed.
    next_.name = name;
    // Must follow UsePackage, which resets colours and size to the package's own.
    ApplyColorsAndSize(configuration);
}

void YTexturedStyle::UsePackage(std::shared_ptr<YResourcePack> package) {
    // Read before the pointer is moved away in the next line. Colours and size from an earlier
    // configuration are dropped here.
    next_.settings = GetOwnSettings(*package);
    next_.package = std::move(package);
}

void YTexturedStyle::ApplyColorsAndSize(const YXMLItem& configuration) {
    // Without a package there would be no settings of its own to start from, so the standard one
    // is taken when none has been chosen.
    if (!next_.package)
        UsePackage(LoadStandardPackage());
    ReadColors(configuration, next_.settings);
    ReadSize(configuration, next_.settings);
}

// Stores what is shown: a choice that LoadDefinition hasn't taken over yet is not written.
void YTexturedStyle::StoreConfiguration(YXMLItem& configuration) const {
    WriteSettings(configuration, present_.settings);
    configuration.SetAttribute(u"Style", present_.name);
}

void YTexturedStyle::LoadDefinition(YWindows&) { LoadDefinition(); }

void YTexturedStyle::LoadDefinition() {
    try {
        if (!next_.package)
            UsePackage(LoadStandardPackage());
        // If Load raises, the assignment doesn't happen, and the old definition stays in use.
        definition_ = YStyleDefinition::Load(*next_.package, next_.settings);
    } catch (const std::exception& failure) {
        if (present_.package) {
            // Drops the failed choice, so that the next LoadDefinition doesn't try it again.
            next_ = present_;
            throw;
        }
        ReportUnusableStyle(next_.name, failure);
        // Only the package is replaced: the name, colours and size that were chosen stay. If the
        // built-in package fails too, the exception goes to the caller.
        next_.package = LoadBuiltInPackage();
        definition_ = YStyleDefinition::Load(*next_.package, next_.settings);
    }
    // Comes last, so `present_` never names a package whose definition couldn't be loaded.
    present_ = next_;
}

void YTexturedStyle::LoadResources(YStream& stream) {
    auto package = std::make_shared<YResourcePack>();
    package->LoadFromStream(stream);
    // Reached after the whole stream has been read, so a broken one leaves `next_` unchanged. The
    // name stays as it was.
    UsePackage(std::move(package));
}

void YTexturedStyle::SaveResources(YStream& stream) const {
    if (!present_.package)
        YRaise(YErrorCode::NotReady, u"Style resources have not been loaded.");
    // Writes into the index of the package in memory, so its own settings are the present ones
    // from now on, also for `next_` when it shares the package.
    WriteSettings(present_.package->GetIndex(), present_.settings);
    present_.package->Save(stream);
}

// Null for a type that has no captioned element, such as a button. The pointer leads into the
// definition, so don't keep it beyond the next LoadDefinition.
const YStyleCaptionedElement* YTexturedStyle::GetCaptionedElement(const YControl& control) const {
    switch (control.GetControlType()) {
        case YControlType::Window:
            return &definition_->window;
        case YControlType::Panel:
            return &definition_->panel;
        case YControlType::Control:
        case YControlType::ListBox:
        case YControlType::TreeControl:
            return &definition_->control;
        case YControlType::Menu:
            return &definition_->menu;
        case YControlType::Edit:
        case YControlType::Switcher:
            return &definition_->edit;
        default:
            return nullptr;
    }
}

const YStyleCaption* YTexturedStyle::GetCaption(const YControl& control) const {
    const YStyleCaptionedElement* element = GetCaptionedElement(control);
    return element ? element->GetCaption(control.GetCaptionType()) : nullptr;
}

// With a caption of 20, a top border of 2, a border of 8 for this control and 3 for its type, the
// result is 20 + 2 + 8 - 3 = 27. Where the two borders are equal, they cancel out. A top-level
// window with a thin border gets the bare 20.
int YTexturedStyle::GetCaptionHeight(const YControl& control) const {
    const YStyleCaption* caption = GetCaption(control);
    if (!caption)
        return 0;
    if (control.IsTopLevel() && control.GetWindowOptions().thinBorder)
        return caption->height;
    // A dialog has as much more room below its caption as at its other sides.
    return caption->height + caption->topBorder + GetBorder(control).height - TypeOf(control).border.height;
}

YSize YTexturedStyle::GetCollapsedSize(const YControl& control) const {
    const YStyleCaption* caption = GetCaption(control);
    const int border = TypeOf(control).border.height;
    // With a caption of 20 and a border of 3 this is 23, as the caption takes the place of the
    // upper border; without a caption both borders remain, which makes 6.
    return {0, caption ? caption->height + border : 2 * border};
}

void YTexturedStyle::ComputeClientRects(const YControl& control, YRect& content, YRect& client) const {
    const YRect whole = control.GetRect();
    const YSize border = GetBorder(control);
    const YRect button = GetTrackerValueButtonRect(control);
    // The caption height already contains the room for the upper border, so it replaces the border
    // at the top instead of adding to it.
    client = {border.width, GetCaption(control) ? GetCaptionHeight(control) : border.height, whole.right - border.width,
              whole.bottom - border.height};
    if (control.GetControlType() == YControlType::Rotator)
        client = whole;
    else if (!button.IsEmpty())
        client = button;
    // Moves the rectangle whichever way it was found, also for a rotator or a value button. Both
    // results are the same here; AdjustContentRect shifts the content of a pressed button.
    content = client = client.MovedBy(TypeOf(control).contentOffset);
}

// Moves the content for as long as the button is pressed; other types keep their rectangle.
void YTexturedStyle::AdjustContentRect(const YControl& control, YRect& content) const {
    const YControlType type = control.GetControlType();
    if ((type == YControlType::Button || type == YControlType::CaptionButton) && control.GetDrawState().clicked)
        content = content.MovedBy(
            (type == YControlType::Button ? definition_->button : definition_->captionButton).contentMove);
}

// Also serves a control whose caption has changed or gone. Without a caption Find is used, which
// gives null when there is no bar, and a bar left from before is told that it has no caption.
void YTexturedStyle::PrepareControl(YControl& control) {
    YBaseStyle::PrepareControl(control);
    if (const YStyleCaption* caption = GetCaption(control))
        YCaptionBar::Get(control).Update(caption);
    else if (YCaptionBar* bar = YCaptionBar::Find(control))
        bar->Update(nullptr);
}

void YTexturedStyle::ReleaseControl(YControl& control) { YCaptionBar::Delete(control); }

YButton* YTexturedStyle::GetCaptionButtonControl(const YControl& control, const YCaptionButton& button) const {
    const YCaptionBar* bar = YCaptionBar::Find(control);
    const auto buttons = control.GetExtraCaptionButtons();
    // Compares addresses, so `button` must be the very object in the control's list and not a
    // copy. Its index there is used for the bar as well, which must therefore keep the same order.
    const auto place = std::ranges::find(buttons, &button, &std::unique_ptr<YCaptionButton>::get);
    // Null when the control has no bar or the button isn't one of its extra ones.
    return bar && place != buttons.end() ? bar->GetExtraButton(place - buttons.begin()) : nullptr;
}

// Any type but VScrollBar takes the horizontal definition. The sizes come from the definition
// alone, so all bars of one direction share them.
YStyle::ScrollBarSizes YTexturedStyle::GetScrollBarSizes(const YControl& scrollBar) const {
    const bool isVertical = scrollBar.GetControlType() == YControlType::VScrollBar;
    const YStyleScrollBar& bar = isVertical ? definition_->vScrollBar : definition_->hScrollBar;
    return {bar.arrowSize, bar.thumb.GetSize().height};
}
