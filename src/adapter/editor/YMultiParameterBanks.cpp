/*
 * Keeps a row per bank in a scroller, with tools above it for the number, order and gains of the
 * banks. Most commands take one path: Rearrange changes the draft, sends it to the multiparameter,
 * applies that and notifies. Saving a bank and the auto-gain work on the multiparameter itself and
 * load the draft anew afterwards. The tracker for the number of banks only changes the draft and
 * notifies. ShowPosition lights up the rows around the present value, which it reads from the
 * multiparameter and not from the draft.
 */
#include "adapter/editor/YMultiParameterBanks.h"

#include <cmath>

#include "adapter/YArvenlabAudioEffectPlugin.h"
#include "adapter/editor/MultiParameterHelp.h"
#include "adapter/editor/YAutoGain.h"
#include "controls/YButton.h"
#include "controls/YLayoutClient.h"
#include "controls/YLayoutSide.h"
#include "controls/YScroller.h"
#include "controls/YStatic.h"
#include "controls/YTracker.h"
#include "core/YRandom.h"
#include "io/YValueNumber.h"
#include "lists/YMenu.h"

YMultiParameterBanks::YMultiParameterBanks(YControl* parent, YAudioEffectPluginToAudioPluginAdapter& plugin,
                                           YMultiParameterDraft& draft)
    : YPanel(parent, u"Banks"), plugin_(plugin), draft_(draft) {
    SetCaption(YTranslate(u"Banks"), YCaptionType::Normal);
    SetHelp(YTranslate(MultiParameterHelp::kBankControl));
    AddTools();
    auto& scroller = AddChild<YScroller>(u"scroller", YAxes{true, true}, YControlType::Empty);
    SetClientControl(&scroller);
    rows_ = &scroller.GetContainer().AddLayout<YLayoutVertical>();
    Actualise();
}

void YMultiParameterBanks::AddTools() {
    constexpr int kCountWidth = 120;
    auto& tools = AddChild<YContainer>(u"Tools");
    AddLayout<YLayoutTop>().Add(tools);
    auto& row = tools.AddLayout<YLayoutTop>();
    const YString title = YTranslate(u"Number of banks");
    row.Add(tools.AddChild<YStatic>(u"NumberOfBanksLabel", YContentDataRef::FromText(title)));
    auto& count = tools.AddChild<YTracker>(
        u"NumberOfBanks",
        std::make_unique<YValueNumber<int>>(draft_.Bind(&YMultiParameterSettings::bankCount),
                                            YMultiParameterSettings::kMinBanks, YMultiParameterSettings::kMaxBanks));
    count.placing.minimalClientSize.width = kCountWidth;
    count.SetHelp(YTranslate(MultiParameterHelp::kNumberOfBanks));
    count.onNotify.Forward(onNotify);
    row.Add(count);

    const auto add = [&](const YString& name, YContentDataRef content, const YString& help,
                         std::function<void(YMultiParameterSettings&)> change) {
        // The handler holds its own copy of change, since what add captures by reference ends with
        // AddTools.
        auto& button =
            tools.AddChild<YButton>(name, std::move(content), [=, this](const YOnClickParams&) { Rearrange(change); });
        button.SetHelp(YTranslate(help));
        button.placing.ratio.width = 0;
        row.Add(button);
    };
    const auto sort = [this](bool ascending) {
        return [=, this](YMultiParameterSettings& settings) {
            // The selection is read when the button is clicked, not when it is made, and nothing
            // is sorted if the settings at hand have no such target.
            if (const size_t target = draft_.GetSelected(); target < settings.targets.size())
                settings.SortBanks(target, ascending);
        };
    };
    add(u"SortUp", YContentDataRef::FromTextAndPicture(YTranslate(u"Sort banks"), YStdIcon::Up),
        MultiParameterHelp::kSortBanksUp, sort(true));
    add(u"SortDown", YContentDataRef::FromTextAndPicture(YTranslate(u"Sort banks"), YStdIcon::Down),
        MultiParameterHelp::kSortBanksDown, sort(false));
    add(u"Reverse", YContentDataRef::FromText(YTranslate(u"Reverse")), MultiParameterHelp::kReverse,
        [](YMultiParameterSettings& settings) { settings.ReverseBanks(); });

    auto& gain = tools.AddChild<YButton>(u"AutoGain", YContentDataRef::FromText(YTranslate(u"Auto-gain")),
                                         [this](const YOnClickParams&) { SetGains(); });
    gain.SetHelp(YTranslate(MultiParameterHelp::kAutoGain));
    gain.placing.ratio.width = 0;
    row.Add(gain);
}

void YMultiParameterBanks::Actualise() {
    const YMultiParameterSettings& settings = draft_.GetSettings();
    const int count = settings.HasBanks() ? settings.bankCount : 0;
    // Rows are added here but not deleted: when the count falls from 5 to 3, rows 3 and 4 are
    // hidden, and they come back when it rises again. So banks_[i] stays the row of bank i.
    while (static_cast<int>(banks_.size()) < count) {
        const int bank = static_cast<int>(banks_.size());
        auto& row = rows_->GetOwner().AddChild<YMultiParameterBank>(plugin_, draft_, bank,
                                                                    [=, this](Command command) { Act(bank, command); });
        row.onNotify.Forward(onNotify);
        rows_->Add(row);
        banks_.push_back(&row);
    }
    for (int i = 0; i < static_cast<int>(banks_.size()); i++) {
        banks_[i]->SetVisible(i < count);
        if (i < count)
            banks_[i]->Actualise();
    }
    ShowPosition();
}

void YMultiParameterBanks::ShowPosition() {
    constexpr double kStrongest = 255;
    const YMultiParameterSettings& settings = draft_.GetSettings();
    // Puts the value on a scale where bank i lies at i. With 5 banks and a value of 0.3 the place
    // is 1.2, so bank 1 gets 204, bank 2 gets 51 and the others 0.
    const double place = (settings.bankCount - 1) * draft_.GetOriginal().GetValueParameter().GetRecord().value.Get();
    for (int i = 0; i < std::min<int>(settings.bankCount, static_cast<int>(banks_.size())); i++) {
        const double nearness = std::max(0.0, 1 - std::abs(place - i));
        banks_[i]->SetHighlight(static_cast<uint8_t>(std::lround(nearness * kStrongest)));
    }
}

void YMultiParameterBanks::Rearrange(const std::function<void(YMultiParameterSettings&)>& change,
                                     std::optional<int> load) {
    // The change runs on the draft at once and a second time on the multiparameter's settings in
    // Send, so it has to work from the settings it is given. Send comes before Apply, because
    // until then the multiparameter still has the old banks.
    draft_.Change([=](YMultiParameterSettings& settings) {
        change(settings);
        // Turns a bank into the value at which it lies: bank 2 of 5 gives 2 / 4 = 0.5. The number
        // of banks is read after the change has run, and the limit of 1.0 holds if there are fewer
        // banks by then.
        if (load)
            settings.value = std::min(1.0, static_cast<double>(*load) / (settings.bankCount - 1));
    });
    draft_.Send();
    draft_.GetOriginal().Apply();
    Notify();
}

void YMultiParameterBanks::Act(int bank, Command command) {
    switch (command) {
        case Command::Load:
            // The banks stay as they are; only the value moves.
            return Rearrange([](YMultiParameterSettings&) {}, bank);
        case Command::Save:
            // Waiting changes have to go first: StoreBank works on the multiparameter, and the
            // Load after it forgets whatever still waits in the draft.
            draft_.Send();
            draft_.GetOriginal().StoreBank(bank);
            draft_.Load();
            return Notify();
        case Command::Randomize:
            return Randomize(bank);
        case Command::Move:
            return Move(bank);
    }
}

// An object of its own draws, which nobody hears.
void YMultiParameterBanks::Randomize(int bank) {
    // The second plug-in starts from a copy of the present settings, so parameters that the draw
    // leaves alone keep their present positions.
    YXMLItem present;
    plugin_.StorePresetSettings(present);
    YArvenlabAudioEffectPlugin drawer;
    drawer.Initialize(plugin_.GetEdition(), plugin_.GetEffectInterface());
    drawer.RestoreSettings(std::move(present));
    const int mixed = drawer.GenerateRandomSettingsSmart();
    // Testing for 0 first keeps the remainder from dividing by zero. With mixed at 1 the second
    // draw follows in any case, with 4 only when the number drawn is divisible by 4.
    if (mixed == 0 || YRandom::Draw() % mixed == 0)
        drawer.GenerateRandomSettings(1);
    std::vector<float> positions;
    for (const YMultiParameterParameter& target : draft_.GetSettings().targets)
        positions.push_back(static_cast<float>(drawer.GetParameter(target.index)));
    Rearrange(
        [=](YMultiParameterSettings& settings) {
            // Positions were collected in the draft's order of targets, but the multiparameter may
            // have another number of them when the change gets there, so the shorter list sets the
            // end.
            for (size_t i = 0; i < std::min(positions.size(), settings.targets.size()); i++)
                settings.targets[i].banks[bank] = positions[i];
        },
        bank);
}

void YMultiParameterBanks::SetGains() {
    // Works on the multiparameter directly, so the draft shows the result only after it has
    // loaded.
    YSetBankGains(plugin_, draft_.GetOriginal(), *this);
    draft_.Load();
    Notify();
}

void YMultiParameterBanks::Move(int bank) {
    YMenu menu(this, u"PresetProcessMenu");
    // The ids are bank indices from 0 while the texts count from 1, so the chosen id serves as the
    // destination without conversion.
    for (int i = 0; i < draft_.GetSettings().bankCount; i++)
        menu.AddItem(std::make_unique<YMenuItem>(YTranslate(u"Move to bank ") + YString::FromInteger(i + 1),
                                                 std::nullopt, i))
            .isEnabled = i != bank;
    if (menu.ShowModal() != 1)
        return;
    // The destination is loaded as well, so the value follows the bank that was moved.
    Rearrange(
        [bank, to = menu.GetChosenId()](YMultiParameterSettings& settings) {
            // The settings at hand may have fewer banks than the menu offered, so both ends are
            // checked before the move.
            if (std::max(bank, to) < settings.bankCount)
                settings.MoveBank(bank, to);
        },
        menu.GetChosenId());
}
