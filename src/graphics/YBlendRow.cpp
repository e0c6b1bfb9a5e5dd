#include "graphics/YBlendRow.h"

#include "graphics/YPixelOp.h"

#ifdef __SSE2__
#include <emmintrin.h>
#endif

namespace {

constexpr int DivideBy255(int value) { return (value + 128 + ((value + 128) >> 8)) >> 8; }

void BlendPremultiplied(YColor& below, YColor source, int opacity) {
    const auto fade = [=](int channel) { return DivideBy255(channel * opacity); };
    const int rest = 255 - fade(source.alpha);
    const auto blend = [=](int s, int d) { return std::min(255, fade(s) + DivideBy255(d * rest)); };
    below = {blend(source.red, below.red), blend(source.green, below.green), blend(source.blue, below.blue),
             blend(source.alpha, below.alpha)};
}

#ifdef __SSE2__
// Four pixels are four words; for products, two of them are spread to eight 16-bit lanes.
__m128i Low(__m128i pixels) { return _mm_unpacklo_epi8(pixels, _mm_setzero_si128()); }
__m128i High(__m128i pixels) { return _mm_unpackhi_epi8(pixels, _mm_setzero_si128()); }

__m128i MultiplyBy255ths(__m128i lanes, __m128i share) {
    const __m128i product = _mm_add_epi16(_mm_mullo_epi16(lanes, share), _mm_set1_epi16(128));
    return _mm_mulhi_epu16(product, _mm_set1_epi16(257));  // (x + (x >> 8)) >> 8
}

// The alpha of each pixel in all its four lanes.
__m128i SpreadAlpha(__m128i lanes) {
    return _mm_shufflehi_epi16(_mm_shufflelo_epi16(lanes, _MM_SHUFFLE(3, 3, 3, 3)), _MM_SHUFFLE(3, 3, 3, 3));
}
#endif

}  // namespace

void YBlendPremultipliedRow(YColor* below, const YColor* source, int count, int opacity) {
    int i = 0;
#ifdef __SSE2__
    const __m128i fade = _mm_set1_epi16(static_cast<short>(opacity)), full = _mm_set1_epi16(255);
    const __m128i alphas = _mm_set1_epi32(static_cast<int>(0xFF000000));
    for (; i + 4 <= count; i += 4) {
        __m128i pixels = _mm_loadu_si128(reinterpret_cast<const __m128i*>(source + i));
        if (opacity != 255)
            pixels = _mm_packus_epi16(MultiplyBy255ths(Low(pixels), fade), MultiplyBy255ths(High(pixels), fade));
        auto* place = reinterpret_cast<__m128i*>(below + i);
        const __m128i alpha = _mm_and_si128(pixels, alphas);
        if (_mm_movemask_epi8(_mm_cmpeq_epi32(alpha, alphas)) == 0xFFFF) {
            _mm_storeu_si128(place, pixels);
            continue;
        }
        if (_mm_movemask_epi8(_mm_cmpeq_epi32(pixels, _mm_setzero_si128())) == 0xFFFF)
            continue;
        const __m128i old = _mm_loadu_si128(place);
        const __m128i low = MultiplyBy255ths(Low(old), _mm_sub_epi16(full, SpreadAlpha(Low(pixels))));
        const __m128i high = MultiplyBy255ths(High(old), _mm_sub_epi16(full, SpreadAlpha(High(pixels))));
        _mm_storeu_si128(place, _mm_adds_epu8(pixels, _mm_packus_epi16(low, high)));
    }
#endif
    for (; i < count; i++)
        BlendPremultiplied(below[i], source[i], opacity);
}

void YAlphablendRow(YColor* below, const YColor* source, int count, int opacity) {
    int i = 0;
#ifdef __SSE2__
    const __m128i fade = _mm_set1_epi16(static_cast<short>(opacity)), full = _mm_set1_epi16(255);
    const __m128i colors = _mm_set1_epi32(0x00FFFFFF);
    const auto blend = [&](__m128i s, __m128i d) {
        const __m128i alpha = SpreadAlpha(s);
        const __m128i share = _mm_srli_epi16(_mm_add_epi16(_mm_mullo_epi16(alpha, fade), fade),
                                             8);  // (opacity * (alpha + 1)) >> 8 fits 16 bits
        return _mm_srli_epi16(_mm_add_epi16(_mm_mullo_epi16(s, share), _mm_mullo_epi16(d, _mm_sub_epi16(full, share))),
                              8);
    };
    for (; i + 4 <= count; i += 4) {
        const __m128i pixels = _mm_loadu_si128(reinterpret_cast<const __m128i*>(source + i));
        auto* place = reinterpret_cast<__m128i*>(below + i);
        const __m128i old = _mm_loadu_si128(place);
        const __m128i blended = _mm_packus_epi16(blend(Low(pixels), Low(old)), blend(High(pixels), High(old)));
        _mm_storeu_si128(place, _mm_or_si128(_mm_and_si128(colors, blended), _mm_andnot_si128(colors, old)));
    }
#endif
    const YSourcePixelOp<YColorOp::Alphablend> pixelOp{opacity};
    for (; i < count; i++)
        pixelOp.Apply(below[i], source[i]);
}
