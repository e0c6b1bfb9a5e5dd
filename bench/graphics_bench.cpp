// rooms: graphics PkgConfig::PIXMAN
#include <benchmark/benchmark.h>
#include <pixman.h>

#include <bit>
#include <cmath>

#include "graphics/YDrawerToYBitmap.h"
#include "graphics/YFont.h"

namespace {

// A round glossy button on nothing, as most pictures of a style are: opaque, empty and half transparent pixels.
YBitmap MakePicture(int size) {
    YBitmap picture(size, size);
    YDrawerToYBitmap drawer(picture);
    // For a size of 48 this is a circle around (24, 24) with radius 16. The translucent rectangle
    // then covers the lower half, circle and surroundings alike, and the corners above stay empty.
    drawer.FillCircle({size / 2, size / 2}, size / 3, {90, 140, 200}, YColorOp::Copy);
    drawer.FillRectangle({0, size / 2, size - 1, size - 1}, {20, 20, 20, 120}, YColorOp::Overlay);
    return picture;
}

// Every pixel half transparent in its own way.
YBitmap MakeMist(int size) {
    YBitmap picture(size, size);
    uint32_t random = 1;
    for (YColor& pixel : picture.GetPixels()) {
        // Unsigned arithmetic wraps at 32 bits, which the sequence relies on. The start value is
        // fixed, so both libraries get the same pixels.
        random = random * 1664525 + 1013904223;
        // Alpha comes from the random bits like the colours. YColor has to be 32 bits wide for
        // this cast to compile.
        pixel = std::bit_cast<YColor>(random);
    }
    return picture;
}

// Wraps the pixels for pixman without a copy, so the bitmap has to outlive the image and keep its
// pixels where they are. The stride is in bytes, 2048 for a width of 512. The const is cast away
// because pixman takes a mutable pointer, and the target is indeed written through it.
pixman_image_t* Share(const YSysBitmap& bitmap) {
    auto* bits = reinterpret_cast<uint32_t*>(const_cast<YColor*>(bitmap.pixels.data()));
    return pixman_image_create_bits(PIXMAN_a8r8g8b8, bitmap.width, bitmap.height, bits, bitmap.width * 4);
}

void Ours(benchmark::State& state, YBitmap (*make)(int), YBitmap::Kind kind, YColorOp op) {
    const int size = static_cast<int>(state.range(0));
    const YBitmap source = make(size);
    YBitmap target(size, size, kind);
    target.Fill({240, 240, 240});
    YDrawerToYBitmap drawer(target);
    for (auto _ : state) {
        // The target is not filled again between rounds, so a blend meets the result of the one
        // before.
        drawer.BitBlt(target.GetBounds(), source, {}, 255, op);
        benchmark::ClobberMemory();
    }
    // Items are pixels, 262,144 a round at size 512 and 256 at size 16, which makes the rates of
    // both sizes comparable.
    state.SetItemsProcessed(state.iterations() * size * size);
}

void Pixman(benchmark::State& state, YBitmap (*make)(int), pixman_op_t op) {
    const int size = static_cast<int>(state.range(0));
    const YBitmap source = make(size);
    YBitmap target(size, size);
    target.Fill({240, 240, 240});
    // The OVER operator of pixman expects colours already multiplied by alpha. The conversion is
    // requested before the loop and so is not timed.
    pixman_image_t* from = Share(source.GetPremultiplied());
    pixman_image_t* to = Share(target.GetDrawable());
    for (auto _ : state) {
        pixman_image_composite32(op, from, nullptr, to, 0, 0, 0, 0, 0, 0, size, size);
        benchmark::ClobberMemory();
    }
    // Frees pixman's own record; the pixels still belong to the bitmaps.
    pixman_image_unref(from);
    pixman_image_unref(to);
    state.SetItemsProcessed(state.iterations() * size * size);
}

constexpr auto kPlain = YBitmap::Kind::Plain, kSystem = YBitmap::Kind::System;

// Gives both libraries the same two sizes: at 512 the pixels dominate, at 16 the cost of the call
// shows.
#define SIZES ->Arg(512)->Arg(16)
// A case of Ours and one of Pixman with the same name belong together. The cases ending in OnPlain
// repeat a blend on the other kind of target.
BENCHMARK_CAPTURE(Ours, Copy, MakeMist, kSystem, YColorOp::Copy) SIZES;
BENCHMARK_CAPTURE(Pixman, Copy, MakeMist, PIXMAN_OP_SRC) SIZES;
BENCHMARK_CAPTURE(Ours, BlendPicture, MakePicture, kSystem, YColorOp::Alphablend) SIZES;
BENCHMARK_CAPTURE(Ours, BlendPictureOnPlain, MakePicture, kPlain, YColorOp::Alphablend) SIZES;
BENCHMARK_CAPTURE(Pixman, BlendPicture, MakePicture, PIXMAN_OP_OVER) SIZES;
BENCHMARK_CAPTURE(Ours, BlendMist, MakeMist, kSystem, YColorOp::Alphablend) SIZES;
BENCHMARK_CAPTURE(Ours, BlendMistOnPlain, MakeMist, kPlain, YColorOp::Alphablend) SIZES;
BENCHMARK_CAPTURE(Pixman, BlendMist, MakeMist, PIXMAN_OP_OVER) SIZES;

// What an editor of 700 x 500 paints when its window is shown: 60 rectangles, 40 pictures, 60 short texts and 4 curves
// of 1000 points.
void Repaint(benchmark::State& state) {
    YFont font;
    font.LoadFromFile(u"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
    font.SetSize(12);
    const YBitmap button = MakePicture(48);
    // All run from x = 0 to 699.3 and stay between y = 40 and 200, as the waves add up to 80
    // around 120. The index shifts the phase, so the four differ.
    std::vector<YPointF> curves[4];
    for (int i = 0; i < 4; i++)
        for (int x = 0; x < 1000; x++)
            curves[i].push_back({x * 0.7, 120 + 60 * std::sin(x * 0.01 + i) + 20 * std::sin(x * 0.1)});

    YBitmap window(700, 500, YBitmap::Kind::System);
    YDrawerToYBitmap bitmapDrawer(window);
    YDrawer& drawer = bitmapDrawer;
    for (auto _ : state) {
        drawer.FillRectangle(window.GetBounds(), {44, 48, 54});
        for (int i = 0; i < 60; i++) {
            // Ten columns and six rows with gaps of 4 and 8 pixels: number 37 is in column 7 of
            // row 3, at (490, 240). The last cell ends at (696, 472), inside the window.
            const YRect cell = YRect::At({i % 10 * 70, i / 10 * 80}, 66, 72);
            if (i % 2)
                drawer.FillRectangle(cell, {90, 160, 220, 60});
            else
                drawer.Rectangle(cell, {230, 180, 80, 120});
            // The first four rows get a picture, above the rectangle and below the text.
            if (i < 40)
                drawer.DrawNinePatch(cell, button, button.GetBounds(), {.corner = {8, 8}});
            drawer.AlignedTextOut(&font, cell, u"\u221218.5 dB", YTextFlags::Centre | YTextFlags::Middle,
                                  {225, 228, 232});
        }
        for (const auto& curve : curves)
            drawer.DrawPolyline(curve, {120, 220, 140});
        benchmark::ClobberMemory();
    }
}
BENCHMARK(Repaint)->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
    // Registered at run time, one for each operation from value 1 on, so a new enumerator is
    // measured without a line here. This has to happen before the benchmarks are run, hence a main
    // of its own.
    for (int op = 1; op < YEnumCount<YColorOp>; op++)
        benchmark::RegisterBenchmark(("Operation/" + YEnumName(YColorOp(op)).ToUtf8()).c_str(), Ours, MakeMist, kPlain,
                                     YColorOp(op))
            ->Arg(512);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
