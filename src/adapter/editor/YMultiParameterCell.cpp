/*
 * Shows one multiparameter as a header with a name button and a menu button, above the control
 * that moves it. Clicks on the header buttons end in OpenWindow or OpenMenu, and both ask
 * EndLearning first: while the multiparameter learns, a click only stops that. What is chosen in
 * the menu goes to Execute, which starts learning, moves the multiparameter to another place or
 * attaches a controller. The cell keeps no settings; Actualise reads them from the plug-in's list
 * by index.
 */
#include "adapter/editor/YMultiParameterCell.h"

#include "adapter/editor/YEditorWindows.h"
#include "adapter/editor/YMultiParameterControl.h"
#include "controls/YAnyWidth.h"
#include "controls/YButton.h"
#include "controls/YLayoutSide.h"
#include "lists/YMenu.h"
#include "windows/YMessageBox.h"

namespace {

constexpr char16_t kNameHelp[] =
    u"<name>Multiparameter button</name> displays settings of the multiparameter. Click on it using your right mouse "
    u"button or use the <reference><img icon=pencil> button</reference> to display additional menu with learning "
    u"capabilities - <reference>Learn</reference> activates the learning mode, <reference>Clear & Learn</reference> "
    u"also deletes all associated parameters and then activates the learning mode. After that every parameter you "
    u"touch will be associated with the multiparameter including the range you moved. Learning mode is then stopped by "
    u"clicking the button, which reads <reference>REC</reference> meanwhile.";
constexpr char16_t kValueHelp[] =
    u"<name>Multiparameter value</name> moves all parameters that the multiparameter controls. It is disabled until "
    u"there are some.";
constexpr char16_t kMenuHelp[] =
    u"<name><img icon=Pencil> button</name> shows a menu with <reference>Learn</reference>. You can also use right "
    u"mouse button. While it learns, the multiparameter does not work and rather records your actions. You can use "
    u"every automatable parameter and use it normally. When you change a parameter, the plug-in associates it with the "
    u"multiparameter and also records the interval of values you set.<p><example>For example, to make a multiparameter "
    u"control the attack from 1ms to 10ms, choose <reference>Learn</reference>, click the slider of the attack and "
    u"move it from 1ms to 10ms. Then click <reference>REC</reference> to end the learning.</example><p>The "
    u"multiparameter menu also contains items for reordering - this can be useful for creating active presets. Note "
    u"that this feature can cause problems when the multiparameter controls other multiparameters, these associations "
    u"won't be preserved.";

// Execute takes any id from kMoveTo upwards for a move, so a further command has to stay below 20.
// Moving to place 2 has the id 22.
enum Command { kLearn = 0, kClearAndLearn = 1, kAttachController = 10, kMoveTo = 20 };  // kMoveTo + the new place

// Indices count from 0 and the shown numbers from 1, so index 0 reads as 1.
YString GetNumberedName(int index) { return YFormat(YTranslate(u"Multiparameter {0}"), index + 1); }

}  // namespace

YMultiParameterCell::YMultiParameterCell(YControl* parent, YAudioEffectPluginToAudioPluginAdapter& plugin, int index)
    : YPanel(parent, YFormat(u"MultiParameter{0}", index), false), plugin_(plugin), index_(index) {
    auto& header = AddChild<YContainer>(u"header");
    AddLayout<YLayoutTop>().Add(header);
    auto& menu = header.AddChild<YButton>(u"Menu", YContentDataRef::FromPicture(YStdIcon::Pencil),
                                          [this](const YOnClickParams&) { OpenMenu(); });
    menu.ShowBackground(false);
    menu.SetHelp(YTranslate(kMenuHelp));
    menu.OnMouseClick(YMouseClick::Right).AddHandler(this, &YMultiParameterCell::OpenMenu);
    header.AddLayout<YLayoutRight>().Add(menu);
    name_ = &header.AddChild<YAnyWidth<YButton>>(YFormat(u"multiparam{0}", index), YContentDataRef(),
                                                 [this](const YOnClickParams&) { OpenWindow(); });
    name_->ShowBackground(false);
    name_->SetHelp(YTranslate(kNameHelp));
    name_->OnMouseClick(YMouseClick::Right).AddHandler(this, &YMultiParameterCell::OpenMenu);
    header.SetClientControl(name_);
    control_ = &AddChild<YMultiParameterControl>(u"Editors", GetMultiParameter(), YMultiParameterControl::Look::Slider);
    SetClientControl(control_);
    Actualise();
}

void YMultiParameterCell::Actualise() {
    const bool isLearning = GetMultiParameter().IsLearning();
    // A copy that has to last for the whole method, because own refers into it.
    const YMultiParameterSettings settings = GetMultiParameter().GetSettings();
    const YString& own = settings.name;
    // REC goes before the multiparameter's own name, and that before the numbered one, so a named
    // multiparameter also shows REC while it learns.
    YContentDataRef content = YContentDataRef::FromText(isLearning      ? YTranslate(u"REC")
                                                        : own.IsEmpty() ? GetNumberedName(index_)
                                                                        : own);
    if (isLearning)
        content.Edit().textColor = YStdColor::Red;
    content.Edit().font = YStdFont::Bold;
    name_->SetContent(std::move(content));
    // Set on the control as a whole: its value and its switch both use their parent's help.
    control_->SetHelp(settings.info.IsEmpty() ? YTranslate(kValueHelp) : settings.info);
    control_->Actualise();
}

// Refreshes the cell only when there was learning to stop. The result tells OpenWindow and
// OpenMenu that the click has been used up, so that they open nothing.
bool YMultiParameterCell::EndLearning() {
    if (!GetMultiParameter().IsLearning())
        return false;
    GetMultiParameter().EndLearning();
    Actualise();
    return true;
}

// Whoever doesn't see "REC" takes the multiparameter for broken.
bool YMultiParameterCell::ProcessSystemEvent(const YSystemEvent& event) {
    // Hiding ends the learning but doesn't use up the event; the base class still gets it.
    if (event.kind == YSystemEvent::Kind::Hidden)
        EndLearning();
    return YPanel::ProcessSystemEvent(event);
}

void YMultiParameterCell::OpenWindow() {
    if (!EndLearning())
        YShowMultiParameterEditor(*this, plugin_, index_);
}

void YMultiParameterCell::OpenMenu() {
    if (EndLearning())
        return;
    YMenu menu(this, u"MultiParameterMenu");
    const auto add = [&](const YString& title, const YString& description, int command) {
        // The title is escaped after it is translated, because it may hold characters that mean
        // something in markup, like the & in Clear & Learn.
        menu.AddItem(std::make_unique<YMenuItem>(YEscapeMarkup(YTranslate(title)), YTranslate(description),
                                                 std::nullopt, command));
    };
    add(u"Learn", u"Records any parameters including ranges.", kLearn);
    add(u"Clear & Learn", u"Clears current parameters and then records parameters.", kClearAndLearn);
    menu.AddSeparator();
    add(u"Attach MIDI controller", u"Opens MIDI settings, selects a free parameter and activates MIDI learn.",
        kAttachController);
    menu.AddSeparator();
    // The cell's own place is listed too but can't be chosen, so the menu has the same entries in
    // every cell.
    for (int i = 0; i < YMultiParameters::kCount; i++)
        menu.AddItem(std::make_unique<YMenuItem>(YFormat(YTranslate(u"Reorder -> {0}"), GetNumberedName(i)),
                                                 std::nullopt, kMoveTo + i))
            .isEnabled = i != index_;
    // Closing the menu without a choice has to end here, since Execute would take any id it
    // doesn't know below kMoveTo for learning.
    if (menu.ShowModal() == 1)
        Execute(menu.GetChosenId());
}

void YMultiParameterCell::Execute(int command) {
    // The order of the tests matters. The controller and the moves leave early, and whatever
    // remains is treated as learning, where kClearAndLearn alone decides whether the present
    // targets are dropped first.
    if (command == kAttachController)
        return AttachController();
    if (command >= kMoveTo) {
        // The cell keeps its index_, as it stands for a place in the list: after the move it shows
        // whichever multiparameter has come to that place.
        plugin_.multiParameters.Move(index_, command - kMoveTo);
        plugin_.userEdits.Raise();
        plugin_.stateLoads.Raise();  // the others have changed, too
        return;
    }
    YCloseMultiParameterEditor(*this, index_);
    GetMultiParameter().StartLearning(command == kClearAndLearn);
    Actualise();
}

void YMultiParameterCell::AttachController() {
    YShowFailure(*this, [this] {
        // The controller is attached by the ID of the parameter that holds the multiparameter's
        // value, not by one of its targets.
        const YString name = plugin_.GetParameterID(GetMultiParameter().GetValueParameter().GetFirstIndex());
        // The callback fills this in by reference, so it has to run before SendChangesToHost
        // returns. The controller window then opens with the number that Attach gave.
        int controller = 0;
        plugin_.SendChangesToHost([&] { controller = plugin_.controllers.Attach(name); });
        YShowControllerEditor(*this, plugin_, controller);
    });
}
