/*
 * Offers the choices of a value as a window of buttons in columns or as a menu. The table is tried
 * first; it needs at least 20 choices, a family of five or more neighbours, and room on the
 * screen, else the menu is built. Both pass the index of the choice to onChosen when they close,
 * and the caller owns the control it gets back, which is already shown.
 */
#include "controls/YChoiceMenu.h"

#include "controls/YButton.h"
#include "controls/YLayoutSide.h"
#include "controls/YWindowRecord.h"
#include "io/YValue.h"
#include "lists/YMenu.h"
#include "windows/YWindowMenu.h"
#include "windows/YWindows.h"

namespace {

constexpr int kLeastForTable = 20, kLeastFamily = 5;

YString GetFirstWord(const YString& name) {
    // Only names that begin with an ASCII letter have a word: "Hall Large" gives "Hall", "2 Large"
    // gives nothing. The comparison with 0x80 also keeps the argument within what isalpha accepts.
    const bool isWord = !name.IsEmpty() && name[0] < 0x80 && std::isalpha(name[0]);
    const int end = name.FindChar(u' ');
    return !isWord ? YString() : end < 0 ? name : name.Mid(0, end);
}

// Neighbours that begin with the same word are a family; the others have an empty name for theirs.
std::vector<YString> FindFamilies(const YValue& value) {
    std::vector<YString> words;
    for (int i = 0; i < value.GetStepCount(); i++)
        words.push_back(GetFirstWord(value.GetTextForIndex(i)));
    // The bound on b covers the last name, which has no neighbour after it. The words Hall, Hall,
    // Room give the families Hall, Hall and an empty one.
    const auto isSame = [&](size_t a, size_t b) { return b < words.size() && YSameName(words[a], words[b]); };
    std::vector<YString> families(words.size());
    for (size_t i = 0; i < words.size(); i++)
        if (isSame(i, i + 1) || (i > 0 && isSame(i, i - 1)))
            families[i] = words[i];
    return families;
}

bool HasLargeFamily(const std::vector<YString>& families) {
    int size = 0;
    for (size_t i = 0; i < families.size(); i++) {
        // An empty name starts again at 1, so a run of names without a family never counts as a
        // large one.
        const bool goesOn = i > 0 && !families[i].IsEmpty() && YSameName(families[i], families[i - 1]);
        size = goesOn ? size + 1 : 1;
        if (size >= kLeastFamily)
            return true;
    }
    return false;
}

// Null when the value has too few choices, or too many for the screen; these stand in a menu, which has columns, too.
std::unique_ptr<YControl> MakeTable(YControl& owner, const YValue& value, const std::function<void(int)>& onChosen) {
    constexpr int kFirstResult = 100;
    const std::vector<YString> families = FindFamilies(value);
    if (value.GetStepCount() < kLeastForTable || !HasLargeFamily(families))
        return nullptr;
    auto table = std::make_unique<YWindowMenu>(YString(owner.GetName()).Append(u"Menu"));
    YLayout* column = nullptr;
    for (int i = 0; i < static_cast<int>(families.size()); i++) {
        auto& button =
            table->AddChild<YButton>(YString::FromInteger(i), YContentDataRef::FromText(value.GetTextForIndex(i)));
        // Choices start at 100 to stay clear of the named modal values: choice 3 closes the window
        // with 103, and the handler below turns it back into 3.
        button.modalValue = static_cast<YModalValue>(kFirstResult + i);
        // For the first button the column is null, so families[i - 1] isn't read. A change of
        // family begins a new column.
        if (!column || !YSameName(families[i], families[i - 1]))
            column = &table->AddLayout<YLayoutLeft>();
        column->Add(button);
        if (i == value.GetIndex())
            button.SetFocus();
    }
    table->SetOwner(&owner);
    // The size must be computed before it can be compared with the work area. A table that is too
    // large is destroyed here without having been shown.
    table->ComputeMinimalSizes();
    const YRect screen = owner.GetScreenWorkArea();
    if (table->GetSize().width > screen.Width() || table->GetSize().height > screen.Height())
        return nullptr;
    table->SetScreenPosition(YWindows::Get()->GetSystem().GetCursorPosition());
    // The handler refers to the window itself, which stays where it is while the unique_ptr passes
    // to the caller.
    YControl& window = *table;
    table->onClosed.AddHandler(&owner, [&window, onChosen](const YOnNotifyParams&) {
        if (const int result = window.GetWindowRecord().modalResult; result >= kFirstResult)
            onChosen(result - kFirstResult);
    });
    return table;
}

std::unique_ptr<YControl> MakeMenu(YControl& owner, const YValue& value, const std::function<void(int)>& onChosen) {
    auto menu = std::make_unique<YMenu>(&owner);
    std::vector<std::unique_ptr<YMenuItem>> items;
    // The index serves as the id, so the chosen id can go to onChosen as it is; a negative one is
    // not reported.
    for (int i = 0; i < value.GetStepCount(); i++)
        items.push_back(std::make_unique<YMenuItem>(YContentDataRef::FromText(value.GetTextForIndex(i)), i));
    menu->AddItems(std::move(items));
    menu->SetSelected(value.GetIndex());
    YMenu& shown = *menu;
    menu->onClosed.AddHandler(&owner, [&shown, onChosen](const YOnNotifyParams&) {
        if (shown.GetChosenId() >= 0)
            onChosen(shown.GetChosenId());
    });
    return menu;
}

}  // namespace

std::unique_ptr<YControl> YShowChoiceMenu(YControl& owner, const YValue& value, std::function<void(int)> onChosen) {
    // The handler of the table holds a copy of onChosen, so it is still there for the menu when
    // the table is turned down.
    if (std::unique_ptr<YControl> table = MakeTable(owner, value, onChosen)) {
        table->ShowModeless();
        return table;
    }
    std::unique_ptr<YControl> menu = MakeMenu(owner, value, onChosen);
    menu->ShowModeless();
    return menu;
}
