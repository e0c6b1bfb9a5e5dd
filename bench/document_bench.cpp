// rooms: io
// How long documents take beside the compression that they need anyway. The counter "ratio" is the result: loading
// should stay below 5, saving below 2.
#include <benchmark/benchmark.h>
#include <zlib.h>

#include <chrono>
#include <random>

#include "io/YMemoryStream.h"
#include "io/YXMLItem.h"

namespace {

// 5 MB of presets: each with 20 attributes and 900 points, all numbers random with 12 digits.
YXMLItem MakeDocument() {
    // The fixed seed gives the same document in each run with the same standard library, so
    // results can be compared.
    std::mt19937 random(1);
    // From 0.1 up, so that no number begins with zeros after the point.
    std::uniform_real_distribution<double> uniform(0.1, 1);
    YXMLItem root(u"settings");
    // 105 presets with 900 points of two attributes are 189,000 numbers, and the presets' own
    // attributes add 2,100.
    for (int i = 0; i < 105; i++) {
        YXMLItem& preset = root.AddSubItem(u"Preset");
        for (int j = 0; j < 20; j++)
            preset.SetAttributeDouble(YString(u"Value") + YString::FromInteger(j), uniform(random));
        for (int j = 0; j < 900; j++) {
            YXMLItem& point = preset.AddSubItem(u"Point");
            point.SetAttributeDouble(u"Position", uniform(random));
            point.SetAttributeDouble(u"Level", uniform(random));
        }
    }
    return root;
}

// One document in three forms: as items, as compact text and as that text deflated. The document
// is initialised first, as the constructor saves it to get the text and then deflates this.
struct Sample {
    YXMLItem document = MakeDocument();
    std::vector<Bytef> plain;
    std::vector<Bytef> compressed;

    Sample() {
        YMemoryStream text;
        document.Save(text, YXMLLayout::Compact);
        const auto* bytes = reinterpret_cast<const Bytef*>(text.Span().data());
        // Copied, because the stream ends with the constructor.
        plain.assign(bytes, bytes + text.Span().size());
        compressed.resize(compressBound(plain.size()));
        Deflate();
    }

    size_t Deflate() {
        // Holds the capacity before the call and the written length after it. compressBound is
        // zlib's worst case, so even text that does not shrink fits.
        uLongf size = compressBound(plain.size());
        compressed.resize(size);
        compress2(compressed.data(), &size, plain.data(), plain.size(), 9);
        // Cut to the real length, which Inflate passes to zlib as its input and Compare uses for
        // the counter "compressed".
        compressed.resize(size);
        return size;
    }
    size_t Inflate() {
        // The text before compression had exactly this size, so the output fits. It overwrites
        // plain with the same bytes, so rounds can follow one another.
        uLongf size = plain.size();
        uncompress(plain.data(), &size, compressed.data(), compressed.size());
        return size;
    }
};

template <class Action>
double Seconds(Action action) {
    const auto start = std::chrono::steady_clock::now();
    // The action has to return a value, as void could not be held here.
    [[maybe_unused]] const auto result = action();  // freed after the clock has stopped
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Takes turns, so that a busy machine slows both.
template <class Base, class Whole>
void Compare(benchmark::State& state, Sample& sample, Base base, Whole whole) {
    double baseSeconds = 0;
    double wholeSeconds = 0;
    for (auto _ : state) {
        baseSeconds += Seconds(base);
        const double seconds = Seconds(whole);
        wholeSeconds += seconds;
        // Reports the time of the whole operation alone; that of the base goes into the ratio and
        // nowhere else. This needs UseManualTime at the registration.
        state.SetIterationTime(seconds);
    }
    // A ratio of sums, not a mean of ratios: with 10 and 20 ms for the base and 40 and 60 ms for
    // the whole, it is 100 / 30 = 3.33 and not 3.5.
    state.counters["ratio"] = wholeSeconds / baseSeconds;
    state.counters["MB"] = static_cast<double>(sample.plain.size()) / 1e6;
    state.counters["compressed"] =
        static_cast<double>(sample.compressed.size()) / static_cast<double>(sample.plain.size());
}

void LoadCompressed(benchmark::State& state) {
    Sample sample;
    Compare(
        state, sample, [&] { return sample.Inflate(); },
        [&] {
            YMemoryStream stream(std::as_bytes(std::span(sample.compressed)));
            YXMLItem loaded;
            loaded.LoadCompressed(stream);
            // Returned rather than dropped here, so that freeing the loaded items stays out of the
            // measured time.
            return loaded;
        });
}
BENCHMARK(LoadCompressed)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(30);

void SaveCompressed(benchmark::State& state) {
    Sample sample;
    Compare(
        state, sample, [&] { return sample.Deflate(); },
        [&] {
            YMemoryStream stream;
            sample.document.SaveCompressed(stream);
            return stream;
        });
}
// The count is fixed because the manual time leaves out the base runs, which the library would not
// see when choosing a count itself.
BENCHMARK(SaveCompressed)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace

BENCHMARK_MAIN();
