/*
 * Sets up an equalizer with its editor in a window, on a desktop that exists in memory, and offers
 * the gestures of a user on it. Each gesture goes to the backend and is followed by Pump, so its
 * effects are there when the call returns. Places are given in hertz and dB and turned into screen
 * pixels by At. The processor, the automation and the editor share one lock.
 */
#pragma once

#include <cmath>

#include "gui/TestDesktop.h"
#include "plugin/FakePlugin.h"
#include "sixbands/editor/YEqualizerEditor.h"

// An equalizer in a window, its user, and a host that moves its bands, too.
struct EqualizerFixture {
    struct Host : FakePlugin {
        void SendAutomation(int index, double position) override { sent.emplace_back(index, position); }
        std::vector<std::pair<int, double>> sent;
    };

    // The casts hold because the window system and its backend are made here with just these
    // types. system and user refer into windows, so windows has to be declared before them.
    explicit EqualizerFixture(std::unique_ptr<YStyle> style = std::make_unique<PlainStyle>())
        : windows(std::make_unique<YWindowSystemNative>(std::make_unique<native::MemoryBackend>()), std::move(style)),
          system(static_cast<YWindowSystemNative&>(windows.GetSystem())),
          user(static_cast<native::MemoryBackend&>(system.GetDesktop().GetBackend())) {
        equalizer.SetRate(48000);
        window.emplace();
        editor = &window->AddChild<YEqualizerEditor>(u"equalizer", equalizer, lock, &automation);
        window->SetClientControl(editor);
        window->SetWindowRect(YRect::At({100, 50}, 700, 400));
        window->Open();
    }

    void Pump() { system.ProcessPendingMessages(); }
    // Numbered from 1, as on the screen.
    YBandPoint& Band(int number) { return equalizer.bands.points[number - 1]; }
    YPoint At(double hertz, double dB) const {  // on the screen
        const YRect& plot = editor->GetPlot();
        // Shares of the plot: 20 Hz is 0 and 20 kHz is 1 from the left, 24 dB is 0 and -24 dB is 1
        // from the top. So 200 Hz at 12 dB gives 1/3 and 1/4.
        const double x = std::log10(hertz / 20) / 3, y = (24 - dB) / 48;
        return editor->GetScreenOrigin() + YPoint{static_cast<int>(std::lround(std::lerp(plot.left, plot.right, x))),
                                                  static_cast<int>(std::lround(std::lerp(plot.top, plot.bottom, y)))};
    }
    YPoint At(const YBandPoint& band) const { return At(band.GetFrequency(), band.y); }

    void Press(YPoint place, native::Button button = native::Button::Left) {
        user.MoveTo({place.x, place.y});
        user.Press(button);
        Pump();
    }
    void Move(YPoint place) {
        user.MoveTo({place.x, place.y});
        Pump();
    }
    void Release(native::Button button = native::Button::Left) {
        user.Release(button);
        Pump();
    }
    void Drag(YPoint from, YPoint distance) {
        Press(from);
        Move(from + distance);
        Release();
    }
    void DoubleClick(YPoint place) {
        for (int i = 0; i < 2; i++) {
            Press(place);
            Release();
        }
        // Without this, the next click could count as part of this double click.
        user.Advance(1000);
    }
    // Of one band, opened by the user, who moves it beside the equalizer.
    YControl& OpenBandWindow(int number) {
        user.Advance(1000);  // no click counts for a moment after another window has closed
        Press(At(Band(number)), native::Button::Right);
        Release(native::Button::Right);
        // The window opened last is at the back of the list.
        YControl& opened = *windows.GetWindows().back();
        opened.SetScreenPosition({1000, 600});
        Pump();
        return opened;
    }
    // Filters in a row multiply their magnitudes. With no section the product stays 1, which is 0
    // dB.
    double GetResponse(double hertz) const {  // dB
        double magnitude = 1;
        for (const YAudioFilters::Filter& section : equalizer.GetSections())
            magnitude *= section.GetMagnitude(hertz, equalizer.GetSampleRate());
        return 20 * std::log10(magnitude);
    }

    YWindows windows;
    YWindowSystemNative& system;
    native::MemoryBackend& user;
    YLock lock;
    YEqualizerProcessor equalizer;
    Host host;
    YEqualizerAutomation automation{host, equalizer, lock};
    // Optional, so that a test can close the window early. Declared after what the editor refers
    // to, so that it is destroyed first.
    std::optional<TestWindow> window;
    // Belongs to the window and is gone once that is reset.
    YEqualizerEditor* editor;
};
