/*
 * Tests the module instance that a process shares, and what hangs on it: release callbacks,
 * services, translations, data folders, help texts and configuration files; the clipboard comes
 * last. Users of the module are counted, so a test must give back each use it takes or the module
 * would live on into the next test. Tests that touch files create a TestHome first and the module
 * after it, so that the home outlives the module.
 */
#include "io/YModule.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

#include <stdexcept>

#include "core/YTranslation.h"
#include "io/YClipboard.h"
#include "io/YConfiguration.h"
#include "io/YLibraryHostRecord.h"
#include "io/YLoadedLibrary.h"
#include "io/YPath.h"
#include "support/TestHome.h"

namespace {

// Fails only after the base class has been initialized, so the cleanup has a half-started module
// to deal with.
class TestModule : public YModule {
public:
    explicit TestModule(bool fails) : fails_(fails) {}
    void Initialize() override {
        YModule::Initialize();
        if (fails_)
            YRaise(u"No module.");
    }

private:
    bool fails_;
};

// Takes one use of the module. The factory runs only if there is no instance yet, so fails has no
// effect on a module that already lives.
YModule& EnsureModule(bool fails = false) {
    return YEnsureModuleInstance([=] { return std::make_unique<TestModule>(fails); });
}

// Holds one use for a scope, so that the module is given back even if the test leaves early.
class ModuleInUse {
public:
    ModuleInUse() { EnsureModule(); }
    ~ModuleInUse() { YReleaseModuleInstance(); }
};

}  // namespace

TEST(Module, LivesUntilItsLastUserHasGone) {
    std::vector<int> released;
    // The second round shows that a released module can be started anew and that no callback of
    // the first round is left over.
    for (int round = 0; round < 2; round++) {
        YModule& module = EnsureModule();
        EXPECT_EQ(&EnsureModule(true), &module);
        module.AtRelease([&] { released.push_back(1); });
        module.AtRelease([&] { throw std::runtime_error("not the others' fault"); });
        // Callbacks run in reverse order, and this one adds another while the release is going on.
        // So 3 comes first, then the new callback with 2, then the one that throws, whose
        // exception is swallowed, and 1 at the end. The module must still be reachable through
        // YGetModuleInstance at this time.
        module.AtRelease([&] {
            released.push_back(3);
            YGetModuleInstance().AtRelease([&] { released.push_back(2); });
        });
        // Two uses were taken, so the first release must leave the module and its callbacks alone.
        YReleaseModuleInstance();
        EXPECT_EQ(&YGetModuleInstance(), &module);
        EXPECT_THAT(released, testing::IsEmpty());
        YReleaseModuleInstance();
        EXPECT_THROW(YGetModuleInstance(), YException);
        EXPECT_THAT(released, testing::ElementsAre(3, 2, 1));
        released.clear();
    }
}

TEST(Module, AFailedStartLeavesNothingBehind) {
    EXPECT_THROW(EnsureModule(true), YException);
    EXPECT_THROW(YGetModuleInstance(), YException);
    // A failed start must not count as a use: one release is enough to end this module again.
    EnsureModule();
    YReleaseModuleInstance();
    EXPECT_THROW(YGetModuleInstance(), YException);
}

TEST(Module, AHostProgramKeepsItForGood) {
    const auto isKept = [] {
        // It is static because a lambda without captures is needed to make a plain function
        // pointer, and such a lambda can still reach a static variable.
        static int locked = 0;
        const YLibraryLock lock{nullptr, [](void*) { locked++; }, [](void*) {}};
        const YLibraryHostRecord record{&YGetAllocationFunctions(), &lock, u"", 0};
        const auto create = [] { return std::make_unique<TestModule>(false); };
        const auto fail = [] { return std::make_unique<TestModule>(true); };
        // A start that fails gives the host a null pointer instead of an exception, and the next
        // call may try again.
        const bool hasFailed = YInitializeFromHost(record, fail) == nullptr;
        const YModule* module = YInitializeFromHost(record, create);
        // This pair would end the module if the host's own use didn't count.
        EnsureModule();
        YReleaseModuleInstance();
        const YGlobalLockGuard guard;
        // Once the module exists, the host gets the same one again and the failing factory isn't
        // called. The counter shows that the lock function of the record was used.
        return hasFailed && module && YInitializeFromHost(record, fail) == module && &YGetModuleInstance() == module &&
               locked > 0;
    };
    // Runs in a child process, because a module that is kept for good would disturb the other
    // tests. _exit leaves without running the destructors of static objects.
    EXPECT_EXIT(_exit(isKept() ? 0 : 1), testing::ExitedWithCode(0), "");
}

TEST(Module, OffersServicesAndTakesTheTranslationAlong) {
    const YTranslation table[] = {{u"Cancel", u"", u"Abbrechen"}};
    {
        const ModuleInUse use;
        YModule& module = YGetModuleInstance();
        module.AddService(u"YDouble", [](void* value) { return 2 * *static_cast<int*>(value); });
        int value = 4;
        // Service names are found without regard to case, and an unknown one gives -1 instead of
        // an exception.
        EXPECT_EQ(module.CallService("ydouble", &value), 8);
        EXPECT_EQ(module.CallService("YTriple", &value), -1);
        YInstallTranslations(table);
        EXPECT_EQ(YTranslate(u"Cancel"), u"Abbrechen");
    }
    // The translations went with the module, so the text comes back as it was passed in.
    EXPECT_EQ(YTranslate(u"Cancel"), u"Cancel");
    EXPECT_THROW(YLoadedLibrary(u"/none.so"), YException);
    EXPECT_THROW(YLoadedLibrary(YPathFromBytes(LOOKUP_LIBRARY)).CallService("YDouble", nullptr), YException);
}

TEST(Module, KnowsItsFileAndItsFolders) {
    const TestHome home;
    const ModuleInUse use;
    const YModule& module = YGetModuleInstance();
    EXPECT_EQ(module.GetModuleName(), u"io_tests");
    EXPECT_TRUE(std::filesystem::exists(YPathToBytes(module.GetFilePath())));
    EXPECT_EQ(module.GetModuleDataPath(), YPathFromBytes(home / "home/.local/share/Arvenlab/io_tests"));
    EXPECT_TRUE(std::filesystem::is_directory(home / "home/.local/share/Arvenlab/io_tests"));
}

TEST(Module, TheUsersHelpTextComesBeforeTheBuiltInOne) {
    const TestHome home;
    home.WriteFile("help", "built in");
    YXMLItem index(u"solution");
    YXMLItem& resource = index.AddSubItem(u"resources").AddSubItem(u"resource");
    resource.SetAttribute(u"id", u"Intro.txt");
    resource.SetAttribute(u"filename", u"help");
    YResourcePack pack;
    pack.Build(index, YPathFromBytes(home / ""));
    YMemoryStream package;
    pack.Save(package);
    // A span owns nothing, so the package has to stay in scope until the empty registration at the
    // end takes its place.
    YRegisterResourcePackage(package.Span());
    {
        const ModuleInUse use;
        const YModule& module = YGetModuleInstance();
        EXPECT_EQ(module.LoadDocumentation(u"Intro"), u"built in");
        EXPECT_EQ(module.LoadDocumentation(u"None"), u"");
        std::filesystem::create_directories(home / "home/.local/share/Arvenlab/Data/Doc");
        // The module is already running and has answered once from the package, so the user's file
        // must be looked for again on the next call.
        home.WriteFile("home/.local/share/Arvenlab/Data/Doc/Intro.txt", "m\xC3\xA9in");
        EXPECT_EQ(module.LoadDocumentation(u"Intro"), u"méin");
    }
    YRegisterResourcePackage({});
}

TEST(Configuration, ChangesOneSettingAndKeepsTheRest) {
    const TestHome home;
    const ModuleInUse use;
    YSaveGlobalConfiguration([](YXMLItem& settings) { settings.SetAttribute(u"A", u"1"); });
    // The callback gets the settings as stored, so A survives although only B is set. The new name
    // given to the root element doesn't last.
    YSaveGlobalConfiguration([](YXMLItem& settings) {
        settings.SetAttribute(u"B", u"2");
        settings.SetName(u"other");
    });
    YXMLItem settings = YLoadGlobalConfiguration();
    EXPECT_EQ(settings.GetName(), u"Configuration");
    EXPECT_EQ(settings.GetAttribute(u"A") + settings.GetAttribute(u"B"), u"12");
    EXPECT_TRUE(YLoadPluginConfiguration().GetAttributes().empty());
}

// The system can't tell what is behind a link that leads in circles, as it can't for a disk that doesn't answer.
TEST(Configuration, ADiskThatDoesNotAnswerCostsNoSetting) {
    const TestHome home;
    const std::string folder = home / "home/.local/share/Arvenlab/";
    std::filesystem::create_directories(folder);
    std::filesystem::create_symlink("YPluginConfiguration.xml", folder + "YPluginConfiguration.xml");
    // If the unreadable file passed for a missing one, saving would start from empty settings and
    // replace it. So the callback must not even be called.
    EXPECT_THROW(YSavePluginConfiguration([](YXMLItem&) { FAIL() << "changes what it can't read"; }), YException);
    EXPECT_TRUE(std::filesystem::is_symlink(folder + "YPluginConfiguration.xml"));
}

TEST(Configuration, ADamagedFileIsKeptAside) {
    const TestHome home;
    std::filesystem::create_directories(home / "home/.local/share/Arvenlab");
    const std::string path = "home/.local/share/Arvenlab/YPluginConfiguration.xml";
    const std::string damages[] = {"<Configuration A=\"1\"><b></c>", "<Configuration A=\"1\"><b/>", "My own notes"};
    for (const std::string& damaged : damages) {  // two that can be read in part
        home.WriteFile(path, damaged);
        YSavePluginConfiguration([](YXMLItem& settings) { settings.SetAttribute(u"B", u"2"); });
        // The first two texts begin with "<" and yield A before the damage is met; the notes yield
        // nothing. B is saved in each case.
        EXPECT_EQ(YLoadPluginConfiguration().HasAttribute(u"A"), damaged[0] == '<');
        EXPECT_EQ(YLoadPluginConfiguration().GetAttribute(u"B"), u"2");
    }
    // Each damaged file gets a name of its own, so a later one doesn't overwrite an earlier one.
    EXPECT_EQ(home.ReadFile(path + ".bak"), damages[0]);
    EXPECT_EQ(home.ReadFile(path + ".bak2"), damages[1]);
    EXPECT_EQ(home.ReadFile(path + ".bak3"), damages[2]);
}

TEST(Configuration, SurvivesAMomentWithoutFileDescriptors) {
    const TestHome home;
    YSavePluginConfiguration([](YXMLItem& settings) { settings.SetAttribute(u"A", u"1"); });
    EXPECT_THROW(YRaise(u"once before"), YException);  // the sanitizer needs a pipe when it meets a class first
    rlimit limit;
    getrlimit(RLIMIT_NOFILE, &limit);
    // dup returns the lowest free descriptor. If that is 5, a limit of 5 leaves none to open and a
    // limit of 6 leaves just one.
    const int next = dup(0);
    close(next);
    for (const int free : {0, 1}) {  // one is enough for the lock
        const rlimit few{static_cast<rlim_t>(next + free), limit.rlim_max};
        setrlimit(RLIMIT_NOFILE, &few);
        EXPECT_THROW(YSavePluginConfiguration([](YXMLItem&) { FAIL() << "changes what it can't read"; }), YException);
        // The limit must be back before anything else opens a file, such as the load below.
        setrlimit(RLIMIT_NOFILE, &limit);
    }
    EXPECT_EQ(YLoadPluginConfiguration().GetAttribute(u"A"), u"1");
}

TEST(Clipboard, HoldsTheLastCopyOnly) {
    YClipboard& clipboard = YClipboard::Get();
    YXMLItem copied(u"YColor"), pasted(u"before");
    copied.SetText(u"FF00FF");
    clipboard.SetText(u"text");
    // Asking for a kind of content that isn't there throws and leaves both the clipboard and the
    // target item as they were.
    EXPECT_THROW(clipboard.GetDocument(u"ArvenlabColor", pasted), YException);
    EXPECT_EQ(clipboard.GetText(), u"text");
    clipboard.SetDocument(u"ArvenlabColor", copied);
    EXPECT_THROW(clipboard.GetText(), YException);
    EXPECT_THROW(clipboard.GetDocument(u"EqBand", pasted), YException);
    EXPECT_EQ(pasted.GetName(), u"before");
    // Empty data doesn't replace the content: the color can still be pasted afterwards.
    clipboard.SetData(u"EqBand", {});
    clipboard.GetDocument(u"ArvenlabColor", pasted);
    EXPECT_EQ(pasted.GetText(), u"FF00FF");
}
