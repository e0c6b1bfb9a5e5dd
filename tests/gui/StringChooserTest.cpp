/*
 * Checks a window that offers strings, some of them in groups, and answers the value of the one
 * taken. Chooser builds it from paths whose last part is the string and whose earlier parts are
 * groups. Tests then set values or press keys and look at the rows and the result.
 */
#include "gui/TestDesktop.h"
#include "lists/YStringListBoxWithTree.h"

namespace {

struct Chooser : YStringListBoxWithTreeWindow {
    // Values count up from 10 in the order of the paths, so the third path has the value 12.
    explicit Chooser(std::initializer_list<std::vector<YString>> paths)
        : YStringListBoxWithTreeWindow(nullptr, u"chooser", u"Select parameter", u"Global") {
        int value = 10;
        for (const auto& path : paths)
            AddString(path, value++);
    }
    YString GetShown() const {
        YString shown;
        for (const auto& row : *GetList().GetRows())
            shown.Append(row->GetText());
        return shown;
    }
};

}  // namespace

TEST(StringChooser, ShowsGroupsOnlyWhenThereAreSome) {
    TestDesktop desk;
    // "A" and "a" are one group despite their case: choosing 13 shows "y" and "w" together, both
    // from its subgroup "B".
    Chooser flat({{u"x"}, {u"y"}}), grouped({{u"A", u"x"}, {u"a", u"B", u"y"}, {u"z"}, {u"A", u"B", u"w"}});
    for (Chooser* chooser : {&flat, &grouped})
        chooser->ShowModeless();
    desk.Pump();
    EXPECT_EQ(flat.GetList().GetName(), u"listsingle");
    EXPECT_TRUE(flat.GetList().IsShowing());
    EXPECT_EQ(flat.GetShown(), u"xy");
    EXPECT_EQ(grouped.GetList().GetName(), u"list");
    EXPECT_TRUE(grouped.GetList().IsShowing());
    EXPECT_EQ(grouped.GetShown(), u"z");
    grouped.SetValue(13);
    EXPECT_EQ(grouped.GetShown(), u"yw");
    EXPECT_EQ(grouped.GetValue(), 13);
    // The four paths have the values 10 to 13, so 14 belongs to none.
    EXPECT_THROW(grouped.SetValue(14), YException);
}

TEST(StringChooser, AnswersWhatWasTaken) {
    TestDesktop desk;
    // Without any key the value is 12, the first string outside the groups. Escape keeps that
    // value, so only the result tells that nothing was taken.
    const struct {
        std::vector<int> keys;
        int result;
        std::optional<int> value;
    } cases[] = {
        {{native::kEnter}, 1, 12},
        {{native::kEscape}, 2, 12},
        {{native::kDown, native::kEnter}, 1, 13},
    };
    for (const auto& [keys, result, value] : cases) {
        Chooser chooser({{u"A", u"x"}, {u"B", u"y"}, {u"z"}, {u"w"}});
        // ShowModal returns only once the window has closed, so the keys must be arranged
        // beforehand.
        desk.user.WhenIdle([&] {
            for (const int key : keys)
                desk.user.Key(key);
        });
        EXPECT_EQ(chooser.ShowModal(), result);
        EXPECT_EQ(chooser.GetValue(), value);
    }
}
