/*
 * Calls an effect as a host does, through the function pointers in its record, and checks what
 * comes back through the C interface. The effect and the editor here are made to be awkward: their
 * texts and sizes are too large, and several of their methods throw. An exception that got through
 * to the caller would fail the test, so some calls stand without a check of their own. What
 * reaches the editor is gathered in a log that belongs to the test.
 */
#include "platform/vst2/YPluginBase.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <stdexcept>

using namespace Vst2;

namespace {

class TestEditor final : public YEffectEditor {
public:
    // The log must outlive the effect, which owns the editor; the test declares it first.
    explicit TestEditor(std::string& log) : log_(log) {}

    // The height is more than a signed 16-bit number holds.
    YEditorSize GetSize() override { return {700, 40000}; }
    bool Open(std::uintptr_t parent) override { return log_ += "open " + std::to_string(parent) + ";", true; }
    void Close() override { log_ += "close;"; }
    void Idle() override { throw std::runtime_error("A window is gone"); }
    bool OnKeyDown(const VstKeyCode& key) override {
        log_ += "key " + std::to_string(key.character) + " " + std::to_string(key.virtualKey) + ";";
        return true;
    }

private:
    std::string& log_;
};

// An effect whose names are too long for any host, and whose state can't be made.
class TestEffect final : public YPluginBase {
public:
    explicit TestEffect(Dispatcher host = nullptr) : YPluginBase(host) { SetParameterCount(1); }
    using YPluginBase::SetEditor;

    // Hands the record over twice, as hosts do: once to find the function and once as its first
    // argument.
    std::intptr_t Call(EffectOpcode opcode, int index = 0, std::intptr_t value = 0, void* pointer = nullptr) {
        return Record()->dispatcher(Record(), static_cast<int>(opcode), index, value, pointer, 0);
    }

private:
    void Process(const float* const*, float* const*, int, bool) override { throw std::runtime_error("No sound"); }
    // One byte and 100 characters of two bytes each, 201 bytes in all, so that a cut at an even
    // length falls inside a character.
    std::string GetParameterName(int) override { return "a" + Repeat("\u00E9", 100); }
    std::string GetParameterLabel(int) override { return std::string(200, 'x'); }
    std::string GetParameterDisplay(int) override { throw std::runtime_error("No text"); }
    bool GetInputProperties(int channel, VstPinProperties& properties) override {
        properties.flags = 1;
        return channel == 0;
    }
    std::vector<std::byte> SaveState() override { throw std::runtime_error("No state"); }

    static std::string Repeat(const std::string& text, int times) {
        return times == 0 ? "" : text + Repeat(text, times - 1);
    }
};

}  // namespace

TEST(Vst2Effect, CutsLongTextsBetweenCharacters) {
    TestEffect effect;
    char name[256];
    effect.Call(EffectOpcode::GetParamLabel, 0, 0, name);
    EXPECT_EQ(std::string(name).size(), 24u);
    effect.Call(EffectOpcode::GetParamName, 0, 0, name);
    // One more character would end at byte 65; half of it must not be written.
    EXPECT_EQ(std::string(name).size(), 63u);  // one letter and 31 accented ones
    // Now index 0 is out of range, and the name of before has to be cleared.
    effect.Record()->numParams = 0;
    effect.Call(EffectOpcode::GetParamName, 0, 0, name);
    EXPECT_STREQ(name, "");
}

TEST(Vst2Effect, AnswersFailureWhenSomethingIsThrown) {
    TestEffect effect;
    // The old text shows whether the buffer is emptied when no new text can be made.
    char text[256] = "old";
    effect.Call(EffectOpcode::GetParamDisplay, 0, 0, text);
    EXPECT_STREQ(text, "");
    void* state = nullptr;
    EXPECT_EQ(effect.Call(EffectOpcode::GetChunk, 0, 0, &state), 0);
    EXPECT_EQ(state, nullptr);
    float sample = 0;
    float* channels[] = {&sample, &sample};
    effect.Record()->processReplacing(effect.Record(), channels, channels, 1);
}

TEST(Vst2Effect, ShowsItsEditorInTheHostsWindow) {
    std::string log;
    TestEffect effect;
    ERect* rect = nullptr;
    EXPECT_EQ(effect.Call(EffectOpcode::EditGetRect, 0, 0, &rect), 0);
    // Any pointer that isn't null will do as a window here, as there is no editor to open.
    EXPECT_EQ(effect.Call(EffectOpcode::EditOpen, 0, 0, &log), 0);
    EXPECT_FALSE(effect.Record()->flags & kHasEditor);

    effect.SetEditor(std::make_unique<TestEditor>(log));
    EXPECT_TRUE(effect.Record()->flags & kHasEditor);
    EXPECT_EQ(effect.Call(EffectOpcode::EditGetRect, 0, 0, &rect), 1);
    EXPECT_EQ(rect->right - rect->left, 700);
    // The height of 40000 is held at the largest 16-bit value instead of turning negative.
    EXPECT_EQ(rect->bottom - rect->top, 32767);
    EXPECT_EQ(effect.Call(EffectOpcode::EditOpen, 0, 0, reinterpret_cast<void*>(0x1400007)), 1);
    // Idle() throws here; the log at the end shows that the editor still hears keys and closes.
    effect.Call(EffectOpcode::EditIdle);
    EXPECT_EQ(effect.Call(EffectOpcode::EditKeyDown, 233, 4), 1);
    // TestEditor has no answer of its own for released keys, so the key stays with the host.
    EXPECT_EQ(effect.Call(EffectOpcode::EditKeyUp, 233, 4), 0);
    effect.Call(EffectOpcode::EditClose);
    // 20971527 is 0x1400007, the window's number from above.
    EXPECT_EQ(log, "open 20971527;key 233 4;close;");
}

TEST(Vst2Effect, WritesNothingBehindTheShorterPinRecordOfSomeHosts) {
    constexpr std::size_t kShorter = 80;
    // The filling shows which bytes were written: the first 80 may hold no 'x' any more, and all
    // behind them must still be one.
    std::vector<char> record(sizeof(VstPinProperties), 'x');
    TestEffect effect;
    EXPECT_EQ(effect.Call(EffectOpcode::GetInputProperties, 0, 0, record.data()), 1);
    EXPECT_EQ(reinterpret_cast<VstPinProperties*>(record.data())->flags, 1);
    EXPECT_EQ(std::count(record.begin(), record.end(), 'x'), record.size() - kShorter);
    EXPECT_EQ(effect.Call(EffectOpcode::GetInputProperties, 1, 0, record.data()), 0);
}
