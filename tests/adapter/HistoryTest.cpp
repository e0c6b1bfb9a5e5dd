/*
 * Takes a plugin through random steps, loads its saved state into a fresh one and requires both to
 * agree in level, parameters and spectrum. The steps are member functions listed in kSteps; they
 * share the fixture's random generator, so a seed fixes the whole sequence, and the messages print
 * the seed with the names of the steps. A little sound is played after each step, so that the next
 * one meets a plugin at work. Levels are compared rather than samples, because the effect's
 * processing steps need not fall on the same samples in both plugins.
 */
#include <gmock/gmock.h>

#include <numbers>
#include <random>

#include "adapter/FactoryLibrary.h"
#include "adapter/Player.h"

// Whatever a plug-in has gone through, it sounds and looks as a new one does that gets its state.

namespace {

class History : public testing::Test {
protected:
    int Draw(int count) { return static_cast<int>(random() % count); }
    // One of 1001 values from 0 to 1, so both ends of a parameter can be reached.
    double Draw01() { return Draw(1001) / 1000.0; }

    // Slow envelopes would remember the past for longer than a test lasts.
    double DrawPosition(const TestPlugin& plugin, int index) {
        static constexpr std::pair<std::u16string_view, double> kLongest[] = {{u"Dynamic detection - Attack", 0.4},
                                                                              {u"Dynamic detection - Release", 0.4},
                                                                              {u"Dynamic detection - Auto speed", 0.15},
                                                                              {u"Dynamic detection - Peak hold", 0.5}};
        const YString id = plugin.GetParameterID(index);
        const auto slow = std::ranges::find_if(kLongest, [&](const auto& entry) { return id == entry.first; });
        // The draw is scaled into the shorter range, not cut off: 0.5 becomes 0.2 for the attack
        // and stays 0.5 for a parameter that is not in the table.
        return Draw01() * (slow == std::end(kLongest) ? 1 : slow->second);
    }

    void Automate(TestPlugin& plugin) {
        // Counting down to zero inclusive makes one to four changes, never none.
        for (int i = Draw(4); i >= 0; i--) {
            const int index = Draw(plugin.GetParameterCount());
            plugin.SetParameter(index, DrawPosition(plugin, index));
        }
    }
    void AutomateTheSound(TestPlugin& plugin) {
        for (int i = Draw(4); i >= 0; i--) {
            // Drawing only from the first 30 parameters hits these more often than Automate does.
            const int index = Draw(30);
            plugin.SetParameter(index, DrawPosition(plugin, index));
        }
    }
    void ChangeQuality(TestPlugin& plugin) { plugin.SetParameter(0, Draw(3) * 0.5); }
    void Bypass(TestPlugin& plugin) {
        plugin.bypass = true;
        // Some sound passes while the bypass is on, so that the plugin goes through both
        // transitions. It always leaves this step with the bypass off.
        Play(plugin, 0.1);
        plugin.bypass = false;
    }
    void ChangeChannels(TestPlugin& plugin) {
        plugin.channelMode = std::array{YChannelMode::LeftRight, YChannelMode::Mid, YChannelMode::Left}[Draw(3)];
        plugin.InitProcessing();
    }
    void ListenToTheSideChain(TestPlugin& plugin) {
        GetEffect(plugin).sideChain = !GetEffect(plugin).sideChain;
        // The switch is set directly on the effect and not through a parameter, so the effect is
        // told to update.
        GetEffect(plugin).UpdateProcessing();
    }
    void TakeThePencil(TestPlugin& plugin) {
        GetEffect(plugin).customShapeOn = !GetEffect(plugin).customShapeOn;
        GetEffect(plugin).UpdateProcessing();
    }
    void DrawCurve(TestPlugin& plugin) {
        QuellformAudioEffectPlugin& effect = GetEffect(plugin);
        QuellformAudioEffectPlugin::Curve* curves[] = {&effect.customShape, &effect.equalizer, &effect.threshold};
        QuellformAudioEffectPlugin::Curve& curve = *curves[Draw(3)];
        {
            // The lock is held while the points change, and the braces release it before the
            // handlers are called.
            const YLockGuard guard(effect.GetLock());
            // A point moves by at most a sixth of the curve's range either way: between -60 and 0
            // that is up to 10. The clamp keeps points near the edge inside the range.
            for (YEnvelope::Point& point : curve.envelope.points)
                point.y = std::clamp(point.y + (Draw01() - 0.5) * (curve.envelope.maxY - curve.envelope.minY) / 3,
                                     curve.envelope.minY, curve.envelope.maxY);
            curve.envelope.NormalizePoints();
        }
        curve.onChange.CallHandlers({});
    }
    // One to three presets ahead, so a step always leads away from the current one.
    void LoadPreset(TestPlugin& plugin) { plugin.presetManager.LoadPresetRelative(1 + Draw(3)); }
    void ChangeState(TestPlugin& plugin) { plugin.SelectState(Draw(3)); }
    void Reload(TestPlugin& plugin) { plugin.Load(plugin.Save()); }
    void PressSwitch(TestPlugin& plugin) {
        YMultiParameter& multi = plugin.multiParameters[Draw(2)];
        multi.Edit([&](YMultiParameterSettings& settings) {
            settings.mode = Draw(2) ? YMultiParameterMode::Switch : YMultiParameterMode::Trigger;
            settings.switchTime = 0.3;
            // The target is parameter 7 or 8, so this switch can move a parameter that the
            // automation steps have changed before.
            settings.targets[0].Init(plugin, 7 + Draw(2));
            settings.targets[0].enabled = true;
        });
        multi.ToggleSwitch();
    }

    // Three tones: loud for a while, then quiet, and so on; or steady.
    Sound Play(TestPlugin& plugin, double seconds, bool isSteady = false) {
        // Rounded down to whole blocks, so the result can be a little shorter than the time asked
        // for.
        const int end = static_cast<int>(seconds * kRate) / kBlock * kBlock;
        Sound output;
        for (int start = 0; start < end; start += kBlock) {
            std::array<float, kBlock> sound, left, right;
            for (int i = 0; i < kBlock; i++) {
                // Time is in radians of a 1 Hz wave, so the factors below are frequencies in
                // hertz.
                const double time = double{2 * std::numbers::pi} * (start + i) / kRate;
                // The loud half is 20 times, or 26 dB, above the quiet one, so the envelopes have
                // to move both ways. The count starts at zero in each call, which gives two
                // plugins the same pattern whatever they played before.
                const double level = isSteady || (start + i) % kPeriod < kPeriod / 2 ? 0.2 : 0.01;
                sound[i] = static_cast<float>(
                    level * (std::sin(250 * time) + std::sin(1000 * time) + 0.3 * std::sin(7000 * time)));
            }
            std::array<const float*, 16> in{sound.data(), sound.data()};
            // The side chain gets the same sound as the main input, so listening to it gives the
            // effect a signal in either case.
            in[TestPlugin::kBusStride] = in[TestPlugin::kBusStride + 1] = sound.data();
            std::array<float*, 16> out{left.data(), right.data()};
            plugin.ProcessBlock(in.data(), out.data(), kBlock, true);
            output.insert(output.end(), left.begin(), left.end());
        }
        return output;
    }
    // Not a whole number of the steps in which the effect looks at the sound, which begin anywhere.
    static constexpr int kPeriod = 17389;

    // In decibels, for each part of the period, above what nobody hears.
    static std::array<double, 8> GetLevels(const Sound& sound, size_t start) {
        std::array<double, 8> levels{};
        // Positions count from the start of the sound and not from where measuring begins, so the
        // parts stay in line with the loud and quiet halves that Play makes. Position 8000 gives
        // 8000 * 8 / 17389 = 3, still loud, and 9000 gives 4, already quiet.
        for (size_t i = start; i < sound.size(); i++)
            levels[i % kPeriod * levels.size() / kPeriod] += double{sound[i]} * sound[i];
        // An average count: parts can get slightly different numbers of samples when the length is
        // not a whole number of periods. Sounds of equal length share that error, so comparing
        // them still works.
        const double count = static_cast<double>(sound.size() - start) / static_cast<double>(levels.size());
        // The added 1e-7 puts silence at -70 dB instead of minus infinity and makes differences
        // far below that vanish.
        for (double& level : levels)
            level = 10 * std::log10(level / count + 1e-7);
        return levels;
    }

    static QuellformAudioEffectPlugin& GetEffect(TestPlugin& plugin) {
        return static_cast<QuellformAudioEffectPlugin&>(plugin.GetEffect());
    }

    using Step = void (History::*)(TestPlugin& plugin);
    static constexpr std::pair<const char*, Step> kSteps[] = {
        {"automation", &History::Automate},     {"automation of the sound", &History::AutomateTheSound},
        {"quality", &History::ChangeQuality},   {"bypass", &History::Bypass},
        {"channels", &History::ChangeChannels}, {"side chain", &History::ListenToTheSideChain},
        {"pencil", &History::TakeThePencil},    {"curve", &History::DrawCurve},
        {"preset", &History::LoadPreset},       {"state", &History::ChangeState},
        {"reload", &History::Reload},           {"switch", &History::PressSwitch},
    };

    std::minstd_rand random;
    FactoryLibrary library;
};

}  // namespace

TEST_F(History, LeavesNoTraceInSoundAndPicture) {
    for (int seed = 1; seed <= 26; seed++) {
        // Reseeding makes each round independent of how many numbers the previous ones have drawn,
        // so a failing seed can be run alone.
        random.seed(seed);
        TestPlugin old, fresh;
        for (TestPlugin* plugin : {&old, &fresh}) {
            plugin->SetChannelCounts(2, 2);
            plugin->SetSampleRate(kRate);
            plugin->Start();
            plugin->SetEditorOpen(true);
            plugin->isOffline = true;  // what automation asks of other threads comes at once
        }
        Compress(old);
        std::string history = std::to_string(seed);
        for (int i = 0; i < 8; i++) {
            const auto& [name, step] = kSteps[Draw(std::size(kSteps))];
            history += std::string(", ") + name;
            (this->*step)(old);
            Play(old, 0.03);
        }
        // The state is saved while the old plugin may still be moving from its last step; the
        // fresh one knows nothing but this document.
        fresh.Load(old.Save());

        // Plays 3.5 seconds and measures the last two, after the envelopes of both plugins have
        // had 1.5 seconds to forget where they started.
        const auto listen = [this](TestPlugin& plugin) {
            constexpr double kSettling = 1.5;
            return GetLevels(Play(plugin, kSettling + 2), static_cast<size_t>(kSettling * kRate));
        };
        EXPECT_THAT(listen(old), testing::Pointwise(testing::DoubleNear(1), listen(fresh))) << history;
        for (int i = 0; i < old.GetParameterCount(); i++)
            EXPECT_NEAR(old.GetParameter(i), fresh.GetParameter(i), 1e-6) << old.GetParameterID(i) << ", " << history;

        QuellformAudioEffectPlugin::Display shown, wanted;
        for (const auto& [plugin, display] : {std::pair(&old, &shown), std::pair(&fresh, &wanted)}) {
            // A steady level is played here, since a picture taken during the loud and quiet
            // pattern would depend on the moment of copying.
            Play(*plugin, 1, true);
            GetEffect(*plugin).CopyDisplay(*display);
        }
        // Added to both sides of the ratio, this keeps faint bands from deciding the result. With
        // a loudest band of 0.1 it is 0.01, so bands of 0.0001 and 0.0002 differ by less than 0.1
        // dB instead of 6.
        const float lowest = std::max(std::ranges::max(wanted.output) / 10, 1e-4f);  // between the tones it never rests
        float difference = 0;
        for (int i = 0; i < YBandGains::kBands; i++)
            difference = std::max(difference,
                                  std::abs(20 * std::log10((shown.output[i] + lowest) / (wanted.output[i] + lowest))));
        EXPECT_LT(difference, 1) << "dB in the picture, " << history;
    }
}
