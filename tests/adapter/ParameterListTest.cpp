/*
 * Compares the parameter IDs of a plugin, in their order, with a list built here by hand, once for
 * each edition. ListParameters starts from the fixed names of the effect and appends the numbered
 * groups, and the one thing that depends on the edition is where the members of the first
 * MultiParameter group stand. A parameter that is added, renamed or moved fails the test.
 */
#include <gmock/gmock.h>

#include <set>

#include "adapter/TestPlugin.h"

namespace {

using Names = std::vector<std::string>;

const Names kEffect = {
    "Spectrum - Quality",
    "Spectrum - Resolution",
    "Spectrum - Smoothness",
    "Spectrum - Naturality",
    "Spectrum - Slope",
    "Spectrum - Use maximum frequency",
    "General parameters - Input gain",
    "General parameters - Output gain",
    "General parameters - Temp gain",
    "General parameters - Dry/wet",
    "General parameters - Mode",
    "Dynamic detection - Attack",
    "Dynamic detection - Release",
    "Dynamic detection - Release mode",
    "Dynamic detection - Auto speed",
    "Dynamic detection - Peak hold",
    "Dynamic detection - RMS length",
    "Dynamic detection - Look-ahead",
    "Gate - Gate",
    "Gate - Threshold",
    "Gate - Size",
    "Gate - Knee",
    "Gate - Bottom",
    "Processor 1 - Processor 1",
    "Processor 1 - Threshold",
    "Processor 1 - Ratio",
    "Processor 1 - Knee size",
    "Processor 1 - Range",
    "Processor 2 - Processor 2",
    "Processor 2 - Threshold",
    "Processor 2 - Ratio",
    "Processor 2 - Knee size",
    "Processor 2 - Range",
};

// Projects store parameters by their numbers, so this list never changes.
Names ListParameters(bool reduced) {
    Names names = kEffect;
    // Puts nothing between group and member, so the members bring their own space or dash: "Custom
    // shape - Point 1" and " X" give "Custom shape - Point 1 X".
    const auto add = [&](const std::string& group, const Names& members) {
        for (const std::string& member : members)
            names.push_back(group + member);
    };
    const auto forEach = [](int count, auto call) {
        for (int i = 1; i <= count; i++)
            call(std::to_string(i));
    };
    const Names targets = {" - Value", " - MaxValue", " - Range", " - Switch time"};
    // The reduced edition lists each MultiParameter with its four members behind it, the full one
    // lists the four first and all their members after them. After the 33 names of the effect,
    // "MultiParameter 2" thus has index 34 in the full edition and 38 in the reduced one. Both
    // orders take 20 places, so from index 53 on the editions agree again.
    forEach(4, [&](const std::string& i) {
        names.push_back("MultiParameter " + i);
        if (reduced)
            add("MultiParameter " + i, targets);
    });
    if (!reduced)
        forEach(4, [&](const std::string& i) { add("MultiParameter " + i, targets); });
    forEach(5, [&](const std::string& i) {
        add("Custom shape - Point " + i, {" X", " Y", " curvature", " smoothness"});
    });
    forEach(4, [&](const std::string& i) {
        for (const char* target : {"2", "3", "4"})
            add("MultiParameter " + i + " - Parameter " + target, {" Value", " MaxValue", " Range"});
    });
    forEach(32, [&](const std::string& i) {
        add("MIDI controllers - Controller " + i, {" Enabled", " Value", " MaxValue", " Range", " Invert"});
    });
    forEach(32, [&](const std::string& i) {
        add("MIDI note controllers - Note controller " + i, {" Enabled", " Value", " MaxValue"});
    });
    add("Preset trigger", {" - previous", " - next"});
    return names;
}

}  // namespace

TEST(ParameterList, IsTheSameForEverAndInBothEditions) {
    TestLibrary library;
    for (const YEdition* edition : {&kFullEdition, &kReducedEdition}) {
        TestPlugin plugin(*edition);
        Names names;
        for (int i = 0; i < plugin.GetParameterCount(); i++)
            names.push_back(plugin.GetParameterID(i).ToUtf8());
        EXPECT_EQ(names, ListParameters(edition->reduced)) << edition->productName;
        // 33 of the effect, 20 and 36 for the MultiParameters, 20 for the shape, 32 * 5 = 160
        // controllers, 32 * 3 = 96 notes and 2 triggers make 367.
        EXPECT_EQ(names.size(), 367u);
        EXPECT_EQ(std::set(names.begin(), names.end()).size(), names.size()) << "two parameters share a name";
    }
}
