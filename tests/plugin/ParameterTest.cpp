/*
 * Checks what a plug-in object does with its parameters: their order and ids, the way from a
 * position between 0 and 1 to a value and back, their texts, the gradual change of a value within
 * a block, and the search by name. Parameters come from adapters handed to AddAutomationAdapter,
 * and AssignParameterIndices follows before a test uses an index. Where values matter, the adapter
 * works on a record that the test holds and can look into.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "plugin/FakePlugin.h"
#include "plugin/ParameterBaseCustom.h"

using testing::Each;
using testing::ElementsAre;

namespace {

constexpr std::u16string_view kChoices[] = {u"Low", u"Middle", u"High"};

YParameterInfo MakeReal(double minimum, double maximum, YParameterInfo::Scale scale = YParameterInfo::Scale::Linear) {
    YParameterInfo record;
    record.SetFloat(u"Real", u"real", u"", minimum, maximum, minimum, YUnit::Percent, scale);
    return record;
}

class Numbers : public YAudioPluginAutomation {
public:
    Numbers(YAudioPlugin& plugin, char16_t name, int count, int key)
        : YAudioPluginAutomation(plugin, YString::FromChar(name), count, key) {}
    void SetParameter(int, double) override {}
    double GetParameter(int) const override { return 0; }
    YString GetParameterName(int place) const override { return YString::FromInteger(place); }
    YString GetParameterValueNameFrom01(int, double) const override { return {}; }
    std::optional<double> ParseParameterValueName(int, const YString&) const override { return 0; }
};

}  // namespace

TEST(Parameters, StandByOrderKeyAndThenAsTheyWereAdded) {
    FakePlugin plugin;
    plugin.AddAutomationAdapter(std::make_unique<Numbers>(plugin, u'a', 2, 5));
    plugin.AddAutomationAdapter(std::make_unique<Numbers>(plugin, u'b', 3, 1));
    plugin.AddAutomationAdapter(std::make_unique<Numbers>(plugin, u'c', 1, 1));
    plugin.AssignParameterIndices();
    std::vector<std::string> ids;
    // Goes one step past both ends, as indices there must be answered too. Equal keys keep the
    // order of adding: b and c share 1, so b comes first, and a with 5 is last.
    for (int i = -1; i <= plugin.GetParameterCount(); i++)
        ids.push_back(plugin.GetParameterID(i).ToUtf8());
    EXPECT_THAT(ids, ElementsAre("", "b - 0", "b - 1", "b - 2", "c - 0", "a - 0", "a - 1", ""));
}

TEST(Parameters, PositionsBecomeValuesByKind) {
    YParameterInfo integer = MakeReal(1, 4);
    integer.kind = YParameterInfo::Kind::Integer;
    YParameterInfo choice;
    choice.SetChoice(u"Choice", u"choice", u"", kChoices, 0);
    YParameterInfo onOff;
    onOff.SetBool(u"Switch", u"switch", u"", false);
    // Square gives 0.5 * 0.5 * 100 = 25. An integer from 1 to 4 is rounded: 0.5 means 2.5 and
    // becomes 3, which reads back as 2 / 3. A choice takes equal parts instead: 0.3 * 3 = 0.9 is
    // still in the first of three, 0.4 * 3 = 1.2 in the second.
    const struct {
        // A reference, to which the temporaries in the braces are bound, so they live as long as
        // the array.
        const YParameterInfo& record;
        double position;
        double value;
        double answer;
    } cases[] = {
        {MakeReal(0, 100, YParameterInfo::Scale::Square), 0.5, 25, 0.5},
        {MakeReal(0, 100, YParameterInfo::Scale::FourthPower), 0.5, 6.25, 0.5},
        {MakeReal(-1, 1), 2, 1, 1},
        {MakeReal(-1, 1), -7, -1, 0},
        {integer, 0.5, 3, 2 / 3.0},
        {integer, 0.16, 1, 0},
        {choice, 0.3, 0, 0},
        {choice, 0.4, 1, 0.5},
        {choice, 1, 2, 1},
        {onOff, 0.5, 1, 1},
        {onOff, 0.49, 0, 0},
    };
    for (const auto& [original, position, value, answer] : cases) {
        FakePlugin plugin;
        // Setting a parameter writes into the record, so each case works on a copy.
        YParameterInfo record = original;
        plugin.AddAutomationAdapter(std::make_unique<ParameterBaseCustom>(plugin, record, u"", 0));
        plugin.AssignParameterIndices();
        plugin.SetParameter(0, position);
        EXPECT_DOUBLE_EQ(record.value, value) << record.name << " " << position;
        // Neither a NaN nor an index outside the list may change the value; 0 is the only valid
        // index here.
        plugin.SetParameter(0, NAN);
        plugin.SetParameter(1, 0.9);
        plugin.SetParameter(-1, 0.9);
        EXPECT_DOUBLE_EQ(plugin.GetParameter(0), answer) << record.name << " " << position;
    }
}

TEST(Parameters, AskingForTextsChangesNothing) {
    FakePlugin plugin;
    YParameterInfo record;
    record.SetChoice(u"Choice", u"choice", u"", kChoices, 2);
    int changes = 0;
    plugin.AddAutomationAdapter(std::make_unique<ParameterBaseCustom>(plugin, record, u"Group", 0)).onChange = [&] {
        changes++;
    };
    plugin.AssignParameterIndices();
    EXPECT_EQ(plugin.ParseParameterValueName(0, u"middle"), 0.5);
    EXPECT_EQ(plugin.GetParameterValueNameFrom01(0, 0), u"Low");
    EXPECT_EQ(plugin.GetParameterValueName(0), u"High");
    EXPECT_EQ(changes, 0);
    // Too near to the present 1 to count as a change, so the handler mustn't be called.
    plugin.SetParameterIfChanged(0, 1 + 1e-8);
    EXPECT_EQ(changes, 0);
    plugin.SetParameterIfChanged(0, 0.5);
    EXPECT_EQ(changes, 1);
}

TEST(Parameters, AreLedToNewValuesWithinALongBlock) {
    FakePlugin plugin;
    YParameterInfo record = MakeReal(0, 1);
    record.interpolated = true;
    plugin.AddAutomationAdapter(std::make_unique<ParameterBaseCustom>(plugin, record, u"", 0));
    plugin.AssignParameterIndices();
    plugin.InitProcessing();
    const FakePlugin::Channels sound(2, std::vector<float>(1024));
    // The first block settles the value at 0.2. The next one reaches the effect in four pieces,
    // and the value goes a quarter of the way to 0.6 with each, 0.1 at a time, so the last piece
    // sees 0.5 and 0.6 is reached only behind the block.
    plugin.SetParameter(0, 0.2);
    plugin.Run(sound);
    plugin.SetParameter(0, 0.6);
    std::vector<double> values;
    plugin.onPiece = [&] { values.push_back(record.GetValueInUse()); };
    plugin.Run(sound);
    EXPECT_THAT(values, ElementsAre(testing::DoubleNear(0.2, 1e-9), testing::DoubleNear(0.3, 1e-9),
                                    testing::DoubleNear(0.4, 1e-9), testing::DoubleNear(0.5, 1e-9)));
    EXPECT_EQ(record.GetValueInUse(), 0.6);

    plugin.SetParameter(0, 0.9);
    plugin.Run(FakePlugin::Channels(2, std::vector<float>(16)));
    // Drops what the short block recorded, so that only the long one is judged.
    values.clear();
    plugin.Run(sound);
    EXPECT_THAT(values, Each(0.9)) << "led back behind a short block";
}

TEST(Parameters, AreFoundByOldAndNewNames) {
    YParameterNames names;
    names.Build({u"General - Input gain", u"Gate - Threshold", u"Processor 1 - Threshold", u"Band 1 - Gain",
                 u"Shape - Shape - Shape - Point"});
    const struct {
        YString text;
        int exact;
        int found;
    } cases[] = {
        {u"", 0, 0},
        {u"processor 1 - THRESHOLD", 2, 2},
        {u"Threshold (Gate)", -1, 1},
        {u"Processor 1 Threshold", -1, 2},
        {u"(Gate) Threshold", -1, 1},
        {u"old Threshold of Gate", -1, 1},
        {u"Gate (", -1, 1},
        {u"nothing like it", -1, -1},
    };
    // FindExact forgives no more than upper and lower case, while Find also copes with changed
    // order, brackets and extra words; -1 means no hit. "Processor 1 Threshold" has to lead to 2,
    // although the name at 1 ends with the same word.
    for (const auto& [text, exact, found] : cases) {
        EXPECT_EQ(names.FindExact(text), exact) << text;
        EXPECT_EQ(names.Find(text), found) << text;
    }
}
