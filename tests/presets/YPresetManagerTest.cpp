/*
 * Runs the preset manager on a real file in a temporary folder: storing, stepping, replacing,
 * damaged files, presets of the library, random settings and several processes at once. Many of
 * the tests load a preset, change the file behind the manager's back and then check which preset
 * it means now. The value of the target tells which preset was applied, and currentPresetIndex
 * where the manager stands. EditDocument hands a document to its callback and saves it only if
 * that returns true.
 */
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>
#include <zlib.h>

#include <map>
#include <set>
#include <sstream>

#include "core/YException.h"
#include "core/YRandom.h"
#include "io/YModule.h"
#include "io/YPath.h"
#include "presets/PresetFixture.h"

namespace {

using PresetManager = PresetFixture;
using testing::ElementsAre;
using testing::HasSubstr;

// Without any code of the library.
std::string Inflate(std::string_view digits) {
    // Takes two hex digits for each byte and gives the result to zlib itself, so a mistake shared
    // by the library's own reading and writing would show.
    std::string bytes;
    for (size_t i = 0; i + 1 < digits.size(); i += 2)
        bytes += static_cast<char>(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16));
    std::string text(100000, 0);
    // Goes in as the room that text offers and comes out as the length of what was unpacked. More
    // than 100000 bytes would make uncompress fail.
    uLongf size = text.size();
    EXPECT_EQ(uncompress(reinterpret_cast<Bytef*>(text.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()),
                         bytes.size()),
              Z_OK);
    text.resize(size);
    return text;
}

// Releases the module instance when the test is left, also through a failed assertion.
struct ModuleInUse {
    ModuleInUse() {
        YEnsureModuleInstance([] { return std::make_unique<YModule>(); });
    }
    ~ModuleInUse() { YReleaseModuleInstance(); }
};

}  // namespace

TEST_F(PresetManager, NewPresetsAreKeptCompressedAndCanBeStepped) {
    Store(1, u"One");
    Store(2, u"Zwei ü");
    Store(3, u"Three");
    EXPECT_THAT(GetNames(), ElementsAre("One", "Zwei ü", "Three"));

    const YXMLItem document = manager.ReadDocument();
    EXPECT_EQ(document.GetName(), u"Testpresets");
    const std::string digits = YCollectPresets(document)[1]->GetText().ToUtf8();
    // These are the two bytes of a zlib header, so Inflate can pass the digits on as they are.
    EXPECT_TRUE(digits.starts_with("78DA"));
    EXPECT_THAT(Inflate(digits), testing::AllOf(HasSubstr("Zwei ü"), HasSubstr("Value=\"2\"")));

    // The steps follow on from each other. After 3 the next one wraps to 1, and going back from
    // there wraps to 3. The last starts at index 1: 1 - 1000 = -999 is a multiple of 3, which
    // leads to index 0 and value 1.
    const struct {
        int step;
        int value;
    } steps[] = {{1, 1}, {1, 2}, {1, 3}, {1, 1}, {-1, 3}, {-1, 2}, {-1000, 1}};
    for (const auto& [step, value] : steps) {
        EXPECT_TRUE(manager.LoadPresetRelative(step));
        EXPECT_EQ(target.value, value) << step;
        EXPECT_EQ(manager.currentPresetIndex, value - 1) << step;
    }
}

TEST_F(PresetManager, TheFirstStepLeadsToEitherEnd) {
    for (int i = 1; i <= 3; i++)
        Store(i, YString::FromInteger(i));
    for (const auto& [step, value] : {std::pair(1, 1), {-1, 3}}) {
        // With no current preset, a step of -1 must give the last one. Plain counting from -1
        // would reach -2, which wraps to index 1 and so to value 2 instead of 3.
        manager.currentPresetIndex = -1;
        target.LoadPresetSettings(YXMLItem(u"preset"));  // a project that knows of none
        ASSERT_TRUE(manager.LoadPresetRelative(step));
        EXPECT_EQ(target.value, value);
    }
}

// Presets are added, moved and deleted between two openings of a project, also by other programs.
TEST_F(PresetManager, AProjectKnowsItsPresetByName) {
    const std::string a = R"(<preset name="A" Value="1"/>)", b = R"(<preset name="B" Value="2"/>)",
                      changed = R"(<preset name="B" Value="9"/>)", c = R"(<preset name="C" Value="3"/>)";
    const auto folder = [](const std::string& presets, const std::string& name = "F") {
        return "<Directory Name=\"" + name + "\">" + presets + "</Directory>";
    };
    // Two folders without a name, the first of them empty; B must be found in the second.
    const std::string nameless = "<Directory/><Directory>" + b + "</Directory>";
    // The indices count in the order of YCollectPresets, with the presets of a level before its
    // folders. For A and F/B followed by A, B, F/C and F/B, the preset loaded as 1 is expected at
    // 3, because the B at the top is in another folder. If F has gone, the B in G is taken for it,
    // but not if F is still there without it.
    const struct {
        std::string before, after;
        int loaded, marked;  // -1: none
    } cases[] = {
        {a + b + c, a + b + c, 1, 1},
        {a + b + c, c + a + b, 1, 2},
        {a + b + c, a + changed + c, 1, 1},
        {a + b + c, a + c, 1, -1},
        {a + b + changed, a + b + changed, 2, 2},
        {a + folder(b), a + c + folder(b), 1, 2},
        {a + folder(b), a + b + folder(c + b), 1, 3},
        {a + folder(b) + folder(b, "G"), folder(a) + folder(b) + folder(b, "G"), 2, 2},
        {a + folder(b), a + folder(b, "G"), 1, 1},
        {a + folder(b) + folder(b, "G"), a + folder("") + folder(b, "G"), 1, -1},
        {a + nameless, a + c + nameless, 1, 2},
    };
    for (const auto& [before, after, loaded, marked] : cases) {
        WriteDocument("<p>" + before + "</p>");
        ASSERT_TRUE(manager.LoadPresetByIndex(loaded));
        EXPECT_TRUE(manager.MakePreset(u"New").GetSubItems().empty()) << "presets don't know of each other";
        YXMLItem project(u"project"), older(u"project");
        target.StorePresetSettings(project);
        // A project of this kind knows only a number, so it means the first preset whatever the
        // document holds.
        older.SetAttributeInt(u"CurrentPresetIndex", 0);
        WriteDocument("<p>" + after + "</p>");
        for (const auto& [settings, expected] : {std::pair(&project, marked), {&older, 0}}) {
            target.LoadPresetSettings(*settings);
            YXMLItem document = manager.ReadDocument();
            const std::vector<YXMLItem*> presets = YCollectPresets(document);
            // The result points into this very reading, so it can only be looked up among presets
            // collected from the same document.
            const auto* found = manager.FindCurrentPreset(document);
            const auto place = found ? std::ranges::find(presets, found) - presets.begin() : -1;
            EXPECT_EQ(place, expected) << after;
        }
    }
}

TEST_F(PresetManager, ReplacingKeepsNameAndPlace) {
    Store(1, u"One");
    Store(2, u"Two");
    EXPECT_TRUE(manager.LoadPresetByIndex(0));
    // The second round has to recognise a preset whose content the first has just changed.
    for (const int value : {7, 8}) {
        target.value = value;
        EXPECT_TRUE(manager.ReplaceCurrentPreset());
    }
    // Loading the other preset first overwrites the value, so the 8 expected below can only come
    // from the file.
    EXPECT_TRUE(manager.LoadPresetByIndex(1));
    EXPECT_TRUE(manager.LoadPresetByIndex(0));
    EXPECT_EQ(target.value, 8);
    EXPECT_THAT(GetNames(), ElementsAre("One", "Two"));
}

TEST_F(PresetManager, ChangesPresetsThatOtherProgramsHaveWritten) {
    manager.EditDocument([](YXMLItem& document) {
        YXMLItem& preset = document.AddSubItem(u"preset");
        preset.SetAttribute(u"name", u"Theirs");
        preset.SetAttributeInt(u"compressed", 1);
        // The packed element has a name other than preset, and the manager must read and replace
        // it all the same.
        preset.WriteBinary(std::as_bytes(std::span(std::string_view("<settings/>"))), true);
        return true;
    });
    ASSERT_TRUE(manager.LoadPresetByIndex(0));
    // With a callback, the content of the preset is changed directly instead of being taken from
    // the target.
    manager.ReplaceCurrentPreset([](YXMLItem& content) { content.SetAttributeInt(u"Value", 7); });
    ASSERT_TRUE(manager.LoadPresetByIndex(0));
    EXPECT_EQ(target.value, 7);
}

// Another host may have stored, moved or deleted presets since this one was loaded.
TEST_F(PresetManager, ReplacesOnlyThePresetThatWasLoaded) {
    const std::string p1 = R"(<preset name="P1" Value="1"/>)", p2 = R"(<preset name="P2" Value="2"/>)",
                      p3 = R"(<preset name="P3" Value="3"/>)", p3Changed = R"(<preset name="P3" Value="33"/>)";
    const auto folder = [](const std::string& presets, const std::string& name = "F") {
        return "<Directory Name=\"" + name + "\">" + presets + "</Directory>";
    };
    const auto document = [](const std::string& content) { return "<p>" + content + "</p>"; };
    const std::string before = document(folder(p1 + p2 + p3));
    // Index 2 is loaded, which is P3 in its folder. With P1 added at the top, it is expected at 3.
    // Next to a changed P3, the one with the loaded content is chosen; a single changed one is
    // accepted, but of two changed ones neither is. A P3 outside the folder doesn't count. In the
    // last case both P3 are equal, and the one at the old place is taken.
    const struct {
        std::string before, after;
        int replaced;  // -1: none
    } cases[] = {
        {before, document(p1 + folder(p1 + p2 + p3)), 3},
        {before, document(folder(p3 + p1 + p2) + folder(p3, "G")), 0},
        {before, document(folder(p1 + p2 + p3Changed)), 2},
        {before, document(folder(p1 + p3Changed + p3)), 2},
        {before, document(folder(p1 + p3Changed + p3Changed)), -1},
        {before, document(p3 + folder(p1 + p2)), -1},
        {before, document(p1), -1},
        {document(folder(p1) + folder(p2 + p3)), document(folder(p3) + folder(p2 + p3)), 2},
    };
    for (const auto& [first, second, replaced] : cases) {
        WriteDocument(first);
        ASSERT_TRUE(manager.LoadPresetByIndex(2));
        WriteDocument(second);
        target.value = 7;
        EXPECT_EQ(manager.ReplaceCurrentPreset().isSaved, replaced >= 0) << second;
        const YXMLItem now = manager.ReadDocument();
        const std::vector<YXMLItem*> presets = YCollectPresets(now);
        // Goes through all presets, so a value written to a wrong one is noticed too; for -1 none
        // may hold the 7.
        for (size_t i = 0; i < presets.size(); i++)
            EXPECT_EQ(YGetPresetContent(*presets[i]).GetAttributeInt(u"Value") == 7, static_cast<int>(i) == replaced)
                << second << " " << i;
    }
    ASSERT_TRUE(manager.LoadPresetByIndex(0));
    target.LoadPresetSettings(target.settings);  // a project was opened
    // A project only tells which preset it used. Until that is loaded through the manager again,
    // nothing may be overwritten.
    EXPECT_FALSE(manager.ReplaceCurrentPreset());
}

TEST_F(PresetManager, StepsLeadOnFromTheLoadedPresetWhereverItStandsNow) {
    // The value of each preset is the character code of its name, A being 65, so the value of the
    // target can be turned back into the name.
    const auto document = [](std::string_view names) {
        std::string presets;
        for (const char name : names)
            presets += std::string("<preset name=\"") + name + "\" Value=\"" + std::to_string(name) + "\"/>";
        return "<p>" + presets + "</p>";
    };
    // B is always loaded from ABCD at index 1. In BCD it stands at 0, so one back wraps to D. In
    // ACD it is missing and its old place lies between A and C: forward leads to C at index 1,
    // back to A at 0.
    const struct {
        std::string now;
        int step;
        char expected;
    } cases[] = {
        {"ABCD", 1, 'C'}, {"BCD", 1, 'C'}, {"BCD", -1, 'D'}, {"XYABCD", 1, 'C'}, {"ACD", 1, 'C'},
        {"ACD", -1, 'A'}, {"A", 1, 'A'},   {"A", -1, 'A'},   {"BCD", 2, 'D'},
    };
    for (const auto& [now, step, expected] : cases) {
        WriteDocument(document("ABCD"));
        ASSERT_TRUE(manager.LoadPresetByIndex(1));
        WriteDocument(document(now));
        ASSERT_TRUE(manager.LoadPresetRelative(step));
        EXPECT_EQ(static_cast<char>(target.value), expected) << now << " " << step;
    }
    WriteDocument(R"(<p><preset name="A" Value="1"/><Directory Name="F"><preset name="B" Value="2"/></Directory></p>)");
    ASSERT_TRUE(manager.LoadPresetByIndex(1));
    WriteDocument(R"(<p><preset name="A" Value="1"/><Directory Name="G"><preset name="B" Value="2"/></Directory></p>)");
    ASSERT_TRUE(manager.LoadPresetRelative(1));
    // B was recognised in G, so the step wraps from the end to A. Had it counted as deleted, the
    // step would have stopped at its old index 1 and given 2.
    EXPECT_EQ(target.value, 1);
}

TEST_F(PresetManager, AnIndexOutsideTheDocumentChangesNothing) {
    // A document without presets isn't an error for either method; they just report that nothing
    // was loaded.
    EXPECT_FALSE(manager.LoadPresetRelative(1));
    EXPECT_FALSE(manager.LoadRandomPreset());
    EXPECT_EQ(manager.CountPresets(), 0);
    Store(1, u"One");
    const std::string before = user.ReadFile(file);
    for (int index : {-1, 1, 1000}) {
        target.value = 5;
        EXPECT_FALSE(manager.LoadPresetByIndex(index));
        // Sets the index directly, past the checks of the manager, so the replacement must notice
        // by itself that it leads nowhere.
        manager.currentPresetIndex = index;
        EXPECT_FALSE(manager.ReplaceCurrentPreset());
        EXPECT_EQ(target.value, 5);
    }
    EXPECT_EQ(user.ReadFile(file), before);
}

TEST_F(PresetManager, ADamagedDocumentIsKeptBesideWhatCouldBeRead) {
    for (int i = 0; i < 10; i++)
        Store(i, YString::FromInteger(i));
    const std::string whole = user.ReadFile(file);
    // Half of the file still yields the 5 presets that end before the cut. Without the closing tag
    // of the root all 10 are there, and of the last text only A is complete.
    const struct {
        std::string content;
        int left;
    } cases[] = {{whole.substr(0, whole.size() / 2), 5},
                 {whole.substr(0, whole.rfind("</")), 10},
                 {"Notes of my own", 0},
                 {"<presets><preset name=\"A\"/><preset name=\"B\" <", 1}};
    std::string backup = file + ".bak";
    for (const auto& [content, left] : cases) {
        WriteDocument(content);
        EXPECT_EQ(manager.CountPresets(), left);
        // Reading alone, and an edit that declines to save, must leave the damaged file byte for
        // byte as it was.
        EXPECT_FALSE(manager.EditDocument([](YXMLItem&) { return false; }));
        EXPECT_EQ(user.ReadFile(file), content);
        const YPresetFile::Outcome outcome = manager.StoreNewPreset(u"New");
        EXPECT_EQ(outcome.backup.ToUtf8(), user / backup);
        EXPECT_EQ(user.ReadFile(backup), content);
        EXPECT_EQ(manager.CountPresets(), left + 1);
        // The first storing has written a whole document again, so the second has no reason to
        // keep a copy.
        EXPECT_TRUE(manager.StoreNewPreset(u"Next").backup.IsEmpty());
        backup = file + ".bak" + std::to_string(&content - &cases[0].content + 2);
    }
}

TEST_F(PresetManager, ADocumentThatTheSystemCannotReadStays) {
    std::filesystem::create_directories(user / file);  // nobody reads a folder as a file
    EXPECT_THROW(manager.StoreNewPreset(u"New"), YException);
    EXPECT_THROW(manager.ReadDocument(), YException);
    // Stepping reports false where the methods above throw, as it does for a document without
    // presets.
    EXPECT_FALSE(manager.LoadPresetRelative(1));
    EXPECT_TRUE(std::filesystem::is_directory(user / file));
}

// The system can't tell what is behind a link that leads in circles, as it can't for a disk that doesn't answer.
TEST_F(PresetManager, ADiskThatDoesNotAnswerCostsNoPreset) {
    namespace fs = std::filesystem;
    fs::create_directory(user / "Arvenlab");
    // The link points to itself. Taking the failed lookup for a missing file would lead to a new
    // document in its place and cost the link.
    fs::create_symlink("Testpresets.xml", user / file);
    EXPECT_THROW(manager.StoreNewPreset(u"New"), YException);
    EXPECT_THROW(manager.ReadDocument(), YException);
    EXPECT_TRUE(fs::is_symlink(user / file));

    fs::remove(user / file);
    // This link leads into a folder that doesn't exist yet. It is resolved from the folder of the
    // link, hence the two dots.
    fs::create_symlink("../disk/mine.xml", user / file);
    EXPECT_THROW(manager.StoreNewPreset(u"New"), YException);
    fs::create_directory(user / "disk");
    Store(1, u"New");
    // Saving goes through the link to the file behind it; a new file simply renamed to this path
    // would have replaced the link.
    EXPECT_TRUE(fs::is_symlink(user / file));
    EXPECT_THAT(user.ReadFile("disk/mine.xml"), HasSubstr("New"));
}

TEST_F(PresetManager, NothingIsSavedThatCannotBeReadAgain) {
    Store(1, u"One");
    const std::string before = user.ReadFile(file);
    EXPECT_THROW(manager.EditDocument([](YXMLItem& document) {
        YXMLItem* folder = &document;
        // Together with the root this makes one level more than kMaxDepth. The callback agrees to
        // save, so it is the saving itself that has to refuse, before it touches the file.
        for (int level = 0; level < YXMLItem::kMaxDepth; level++) {
            folder = &folder->AddSubItem(u"Directory");
            folder->SetAttribute(u"Name", u"F");
        }
        return true;
    }),
                 YException);
    EXPECT_EQ(user.ReadFile(file), before);
}

TEST_F(PresetManager, StartsWithThePresetsOfTheLibrary) {
    const std::string presets = R"(<any><Directory Name="F"><preset name="A" Value="5"/></Directory></any>)";
    user.WriteFile("presets", presets);
    YXMLItem index(u"solution");
    YXMLItem& resource = index.AddSubItem(u"resources").AddSubItem(u"resource");
    resource.SetAttribute(u"id", u"ypresets");
    resource.SetAttribute(u"filename", u"presets");
    // Must come before the next line, which needs the instance, and keeps it to the end of the
    // test.
    const ModuleInUse module;
    YGetModuleInstance().GetResources().Build(index, YPathFromBytes(user / ""));

    EXPECT_EQ(manager.CountPresets(), 0);
    manager.factoryResource = u"ypresets";
    EXPECT_TRUE(manager.LoadPresetRelative(1));
    EXPECT_EQ(target.value, 5);
    // Reading the presets of the library creates no file; only the first storing writes them out
    // together with the new one.
    EXPECT_FALSE(std::filesystem::exists(user / file));
    Store(1, u"Own");
    EXPECT_THAT(GetNames(), ElementsAre("Own", "A"));
    const YXMLItem document = manager.ReadDocument();
    EXPECT_FALSE(YCollectPresets(document)[0]->HasAttribute(u"ExchangeIndex"));
    // Presets of the library get the index 0 when they are copied, while an own one has no such
    // attribute, which keeps the two apart.
    EXPECT_EQ(YCollectPresets(document)[1]->GetAttribute(u"ExchangeIndex"), u"0");
    manager.EditDocument([](YXMLItem& all) { return all.RemoveAllSubItems(), true; });
    // An emptied document counts as one. The presets of the library don't return once the user has
    // a file.
    EXPECT_EQ(manager.CountPresets(), 0);
}

TEST_F(PresetManager, ADamagedPresetIsSteppedOver) {
    WriteDocument(R"(<p><preset name="A" Value="1"/><preset name="B" compressed="1">78DA00</preset>)"
                  R"(<preset name="C" Value="3"/></p>)");
    EXPECT_TRUE(manager.LoadPresetByIndex(0));
    EXPECT_THROW(manager.LoadPresetRelative(1), YException);
    EXPECT_EQ(target.value, 1);
    // The failed step has moved the place on although the target kept its value, so the next one
    // starts from B and reaches C. Otherwise every step forward would end at B again.
    EXPECT_TRUE(manager.LoadPresetRelative(1));
    EXPECT_EQ(target.value, 3);
}

// Each program adds, replaces and deletes presets of its own in the document of all.
TEST_F(PresetManager, ProgramsThatWorkAtTheSameTimeLoseNothing) {
    constexpr int programs = 4, steps = 40;
    const auto findOwn = [](const YXMLItem& document, const YString& name) {
        return document.FindSubItemWithAttribute(u"preset", u"name", name);
    };
    for (int program = 0; program < programs; program++) {
        // The parent only starts the next process; the rest of the loop body is run by the child
        // and ends in _exit.
        if (fork() != 0)
            continue;
        YRandom::SetSeed(static_cast<uint32_t>(program + 1));
        // What this process expects to find of its own at the end: the name of each preset and the
        // value it was last given.
        std::map<std::string, int> own;
        for (int i = 0; i < steps; i++) {
            const int action = own.empty() ? 0 : YRandom::Draw() % 3;
            // Program and step together make each new name unique, so no process touches a preset
            // of another. Other actions take the first of its own, as a copy that survives the
            // erase below.
            const YString name = action == 0 ? YFormat(u"{0} {1}", program, i) : YString(own.begin()->first);
            if (action == 0) {
                Store(i, name);
            } else if (action == 1) {
                const YXMLItem document = manager.ReadDocument();
                manager.LoadPreset(*findOwn(document, name));
                // Tells the manager which preset the replacement means. Its index may be out of
                // date by then, since other processes add and delete at the same time.
                manager.SetCurrentPreset(*findOwn(document, name));
                target.value = i;
                manager.ReplaceCurrentPreset();
            } else {
                manager.EditDocument([&](YXMLItem& document) { return findOwn(document, name)->Delete(), true; });
            }
            own.erase(name.ToUtf8());
            // A deleted preset stays erased; one that was added or replaced now has the value i.
            if (action != 2)
                own[name.ToUtf8()] = i;
        }
        std::string list;
        for (const auto& [name, value] : own)
            list += name + "=" + std::to_string(value) + "\n";
        user.WriteFile("own" + std::to_string(program), list);
        // Leaves without running destructors or the rest of the test program, so the fixture and
        // its folder remain the business of the parent.
        _exit(0);
    }
    // Collects each child until wait finds none left. A status other than 0 tells of a crash or a
    // failed exit.
    for (int status = 0; wait(&status) > 0;)
        EXPECT_EQ(status, 0);
    const YXMLItem document = manager.ReadDocument();
    // A multiset, so that a preset found twice is noticed as well as one that is missing.
    std::multiset<std::string> expected, found;
    for (int program = 0; program < programs; program++) {
        std::istringstream list(user.ReadFile("own" + std::to_string(program)));
        for (std::string line; std::getline(list, line);)
            expected.insert(line);
    }
    for (const YXMLItem* preset : YCollectPresets(document))
        found.insert(YGetPresetCaption(*preset).ToUtf8() + "=" +
                     YGetPresetContent(*preset).GetAttribute(u"Value").ToUtf8());
    // Two empty lists would be equal too; this makes sure that there was something to compare.
    EXPECT_GT(found.size(), 10u);
    EXPECT_EQ(found, expected);
}

TEST_F(PresetManager, PresetsOfOlderVersionsMoveIntoTheDocument) {
    user.WriteFile("Testpresets.xml", R"(<p><preset name="one" Value="8"/><preset name="Old" Value="9"/></p>)");
    EXPECT_EQ(manager.CountPresets(), 0);  // the old file waits until there is a new one
    Store(1, u"One");
    // The old preset one has a namesake in One, as case is ignored, so only Old is moved.
    EXPECT_THAT(GetNames(), ElementsAre("One", "Old"));
    EXPECT_TRUE(manager.LoadPresetByIndex(1));
    EXPECT_EQ(target.value, 9);
    EXPECT_FALSE(std::filesystem::exists(user / "Testpresets.xml"));
    // The old file is renamed rather than deleted, which keeps the value 8 that didn't make it
    // into the document.
    EXPECT_THAT(user.ReadFile("Testpresets.xml.bak"), HasSubstr(R"(Value="8")"));
}

TEST_F(PresetManager, RandomSettingsAreBredFromTheFoldersForIt) {
    // A carries an index of its own. It mustn't reach the manager, whose 7 is expected to be
    // unchanged after each run.
    const std::string two = R"(<preset name="A" Value="1" CurrentPresetIndex="0"/><preset name="B" Value="2" Y="1"/>)";
    const std::string single = R"(<Directory Name="randomizer">)" + two + "</Directory>";
    const std::string multi =
        R"(<Directory Name="Randomizer Multi">)" + two + R"(<preset name="C" Value="3"/></Directory>)";
    const std::string other = R"(<preset name="No" Value="99"/>)";
    // Several results are listed where chance chooses between two folders. A folder for random
    // settings shuts out the presets elsewhere, so the 99 may only have an influence when there is
    // none.
    const struct {
        std::string presets;
        std::vector<int> results;
        bool usesOthers;
    } cases[] = {
        {"", {0}, false},
        {other, {0}, false},
        {two + other, {3}, true},
        {single + other, {2}, false},
        {multi + other, {9}, false},
        {single + multi + other, {2, 9}, false},
    };
    for (const auto& [presets, results, usesOthers] : cases) {
        WriteDocument("<presets>" + presets + "</presets>");
        for (uint32_t seed = 0; seed < 30; seed++) {
            // Fixed seeds make a failure repeatable, and thirty of them give chance room to take
            // different ways.
            YRandom::SetSeed(seed * 12345);
            target.value = 0;
            manager.currentPresetIndex = 7;
            const int result = manager.GenerateRandomPreset();
            EXPECT_EQ(manager.currentPresetIndex, 7);
            EXPECT_THAT(results, testing::Contains(result)) << presets;
            // Nothing was generated, so the target has no settings to check.
            if (result == 0)
                continue;
            EXPECT_TRUE(target.value > 0 && (usesOthers || target.value <= 3)) << presets;
            // Generated settings are marked as edited, since they match no stored preset.
            EXPECT_EQ(target.settings.GetRequiredSubItem(u"ActivePreset").GetAttribute(u"Edit"), u"1");
        }
    }
}

TEST_F(PresetManager, TellsOthersOnTheGUIThreadThatAPresetWasApplied) {
    struct : YEventTarget {
        int calls = 0;
    } editor;
    manager.onPresetLoaded.AddHandler(&editor, [&](const YOnNotifyParams& params) {
        EXPECT_EQ(params.sender, &manager);
        editor.calls++;
    });
    Store(1, u"One");
    const YEventProcessor::Loop loop(YGlobalEventProcessor());
    manager.LoadPresetByIndex(0);
    // Loading only queues the call, so handlers don't run in the middle of it. ProcessPending
    // delivers it: one call for the load and none for the storing before.
    EXPECT_EQ(editor.calls, 0);
    YGlobalEventProcessor().ProcessPending();
    EXPECT_EQ(editor.calls, 1);
}
