/*
 * Shows one effect's parameters and passes changes between the rows, the effect and those who
 * listen. UpdateControls tears down what stands and builds the areas, the main page and last the
 * effect's own editor; a second page, in its own window, comes with the first click on the
 * advanced button. A change by the user runs from a page's onChange, or from ChangeByUser, through
 * OnParameterControl to the other rows, the effect, the event and the virtual method, in this
 * order. A change from elsewhere takes UpdateParameterControl or Actualise, which spare held rows
 * and notify nobody.
 */
#include "plugin/editor/YPluginParameters.h"

#include "controls/YButton.h"
#include "controls/YLayoutSide.h"
#include "controls/YScroller.h"
#include "controls/YWindow.h"
#include "controls/YWindowRecord.h"
#include "plugin/editor/YParameterPage.h"
#include "presets/editor/YPresetButtons.h"

using Panel = YParameterInfo::Panel;

constexpr int kAdvancedWidth = 280;  // at least, for the window's title

YPluginParameters::YPluginParameters(YControl* parent, YString name, bool isFramed, bool isScrollable)
    : YPanel(parent, std::move(name), isFramed), isScrollable_(isScrollable) {}

// Done here, while the members and areas still exist that the effect's editor was built on.
YPluginParameters::~YPluginParameters() { Detach(); }

void YPluginParameters::UpdateControls(YPlugin* effect, YEditorMode mode) {
    // Without an effect before and after, the mode doesn't matter and isn't stored.
    if (effect == effect_ && (!effect || mode == mode_))
        return;
    // Sets effect_ to null, so the new one can only be stored afterwards.
    Detach();
    effect_ = effect;
    mode_ = mode;
    if (effect)
        Build();
    InvalidateMinimalSizes();
}

// The order matters: the effect's editor goes first, while the areas and rows it may use still
// stand. Then go the holders, whose functions may refer to that editor, and the pages before the
// controls they refer to. effect_ is null already when DestroyEditor runs, so a ChangeByUser from
// there does nothing, and a second Detach doesn't end the editor twice.
void YPluginParameters::Detach() {
    if (YPlugin* effect = std::exchange(effect_, nullptr))
        effect->DestroyEditor();
    holders_.clear();
    advancedPage_.reset();
    advancedWindow_.reset();
    page_.reset();
    groups_ = graphs_ = userArea_ = nullptr;
    DeleteChildren();
}

void YPluginParameters::Build() {
    YPluginDescription& description = effect_->GetDescription();
    {
        // The lock covers this block only and is gone before the effect builds its editor.
        const YWindowWriter lock(*this);
        // Has to come first: it sets groups_ and graphs_, which the button, the page and
        // CreateEditor take as their place.
        AddPlaces(AddArea(description), description.editorPlace);
        const auto isAdvanced = [](const YParameterInfo& record) { return record.panel != Panel::Main; };
        if (std::ranges::any_of(description.parameters, isAdvanced))
            AddAdvancedButton();
        page_ = std::make_unique<YParameterPage>(*groups_, description.parameters, mode_, Panel::Main);
        ListenTo(*page_);
        // Needs page_, since GetGroup searches it. Presets whose record has no group on the main
        // page get no buttons.
        for (int i = 0; i < static_cast<int>(description.parameters.size()); i++)
            if (YPresetManagerBase* presets = effect_->FindGroupPresets(i))
                if (YControl* header = GetGroup(i)) {
                    YAddRandomButton(*header, *presets);
                    YAddPresetButtons(*header, *presets, {.hasNavigation = false});
                }
    }
    // Comes last, so that GetGroup, GetControl and GetUserArea can answer when the effect's editor
    // asks.
    effect_->CreateEditor(graphs_, this);
}

YControl& YPluginParameters::AddArea(const YPluginDescription& description) {
    // It scrolls only if both the panel and the effect's description say so.
    if (!isScrollable_ || !description.scrollsPanel) {
        auto& area = AddChild<YContainer>(u"fillcontainer");
        SetClientControl(&area);
        return area;
    }
    auto& scroller = AddChild<YScroller>(u"container", YAxes{true, true}, YControlType::Empty);
    SetClientControl(&scroller);
    return scroller.GetContainer();
}

void YPluginParameters::AddPlaces(YControl& area, YEffectEditorPlace place) {
    // Rows and graphs share one container here, and userArea_ stays null, so GetUserArea has
    // nothing to give.
    if (place == YEffectEditorPlace::AmongGroups) {
        groups_ = graphs_ = &area;
        return;
    }
    graphs_ = &area.AddChild<YContainer>(u"right");
    // One side sits at an edge and the other is the client control: with RightEdge the rows' side
    // is the client, otherwise the graphs.
    if (place == YEffectEditorPlace::RightEdge)
        area.AddLayout<YLayoutRight>().Add(*graphs_);
    else
        area.SetClientControl(graphs_);

    YControl& left = area.AddChild<YContainer>(u"left");
    if (place == YEffectEditorPlace::RightEdge)
        area.SetClientControl(&left);
    else
        area.AddLayout<YLayoutLeft>().Add(left);
    userArea_ = &left.AddChild<YContainer>(u"user");
    // Stays hidden until GetUserArea is called.
    userArea_->SetVisible(false);
    if (place == YEffectEditorPlace::LastColumn)
        left.AddLayout<YLayoutRight>().Add(*userArea_);
    else
        left.AddLayout<YLayoutBottom>().Add(*userArea_);
    groups_ = &left.AddChild<YContainer>(u"standard");
    left.SetClientControl(groups_);
}

void YPluginParameters::AddAdvancedButton() {
    auto& button =
        groups_->AddChild<YButton>(u"AdvancedButton", YContentDataRef::FromText(YTranslate(u"Advanced settings")),
                                   [this](const YOnClickParams&) { ShowAdvanced(); });
    groups_->AddLayout<YLayoutTop>().Add(button);
}

// Most musicians never open it, so it is made at the first click.
void YPluginParameters::ShowAdvanced() {
    // Later clicks show the same window again until Detach ends it, so its page fits the current
    // effect and mode.
    if (!advancedWindow_) {
        advancedWindow_ =
            std::make_unique<YWindow>(&GetTopLevel(), GetName() + u"Advanced", YTranslate(u"Advanced settings"));
        advancedWindow_->options.savesChildren = false;  // the values are the project's
        advancedWindow_->placing.minimalClientSize.width = kAdvancedWidth;
        auto& place = advancedWindow_->AddChild<YContainer>(u"standard");
        advancedWindow_->SetClientControl(&place);
        advancedPage_ =
            std::make_unique<YParameterPage>(place, effect_->GetDescription().parameters, mode_, Panel::Advanced);
        ListenTo(*advancedPage_);
    }
    advancedWindow_->ShowWindow();
    advancedWindow_->ActivateWindow();
}

void YPluginParameters::ListenTo(YParameterPage& page) {
    page.onChange = [this](int index, YControl& control) { OnParameterControl(index, &control); };
}

// The record holds the new value already; this only spreads it. The control that was moved is left
// out. Null, from ChangeByUser, matches no row, so each row with this index is refreshed. The
// index must lie within the effect's list.
void YPluginParameters::OnParameterControl(int index, YControl* control) {
    for (YParameterPage* page : GetPages())
        if (YParameterRow* row = page->Find(index); row && &row->GetControl() != control)
            row->Actualise();
    effect_->OnParameterChange(index);
    if (effect_->GetDescription().parameters[index].needsUpdate)
        effect_->RequestUpdate();
    onParameterChange.Post(YGlobalEventProcessor(), {{.sender = this}, control, index});
    OnParameterChanged(index);
}

// The advanced page is included only once its window has been made. The list holds no null, so
// loops over it need no test.
std::vector<YParameterPage*> YPluginParameters::GetPages() const {
    std::vector<YParameterPage*> pages;
    for (YParameterPage* page : {page_.get(), advancedPage_.get()})
        if (page)
            pages.push_back(page);
    return pages;
}

// Searches the main page only: a group in the advanced window gives null even while that window is
// open.
YControl* YPluginParameters::GetGroup(int index) const {
    YParameterRow* row = page_ ? page_->Find(index) : nullptr;
    return row && row->IsGroup() ? &row->GetControl() : nullptr;
}

// A switch in a caption bar isn't a group by its kind, so for it this returns the group that
// carries it.
YControl* YPluginParameters::GetControl(int index) const {
    YParameterRow* row = page_ ? page_->Find(index) : nullptr;
    return row && !row->IsGroup() ? &row->GetControl() : nullptr;
}

// Asking is what makes the area visible, so ask only when something goes into it.
YControl* YPluginParameters::GetUserArea() {
    if (userArea_)
        userArea_->SetVisible(true);
    return userArea_;
}

// The caller writes the record first; no value is taken here.
void YPluginParameters::ChangeByUser(int index) {
    if (effect_)
        OnParameterControl(index, nullptr);
}

// The function is called at each query until Detach drops it, so what it captures has to live that
// long.
void YPluginParameters::AddHolder(int index, std::function<bool()> isHeld) {
    holders_.push_back({index, std::move(isHeld)});
}

// An index can occur twice: if row 3 and a holder for 3 are both held, the list is 3, 3. So test
// it for presence, not by its size.
std::vector<int> YPluginParameters::GetHeldParameters() const {
    std::vector<int> held;
    for (YParameterPage* page : GetPages())
        for (const auto& [index, row] : page->GetRows())
            if (row.IsHeld())
                held.push_back(index);
    for (const Holder& holder : holders_)
        if (holder.isHeld())
            held.push_back(holder.index);
    return held;
}

bool YPluginParameters::IsHeld(int index) const { return std::ranges::count(GetHeldParameters(), index) > 0; }

void YPluginParameters::UpdateParameterControl(int index) {
    // Asks the holders too. The row's own check knows just its own control, and would let it move
    // while a graph line for the same record is dragged.
    if (IsHeld(index))
        return;
    for (YParameterPage* page : GetPages())
        if (YParameterRow* row = page->Find(index))
            row->Actualise();
}

void YPluginParameters::Actualise() {
    // Asked once before the loop, since each query runs through all rows and holders.
    const std::vector<int> held = GetHeldParameters();
    for (YParameterPage* page : GetPages())
        for (auto& [index, row] : page->GetRows())
            if (std::ranges::count(held, index) == 0)
                row.Actualise();
}

// Reaches the rows only; a holder can be asked but not told to stop.
void YPluginParameters::EndDrags() {
    for (YParameterPage* page : GetPages())
        for (auto& [index, row] : page->GetRows())
            row.EndDrag();
}
