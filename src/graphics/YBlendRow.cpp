/*
 * Blends rows of pixels, with AVX2 where the processor has it and with a plain loop elsewhere. The
 * three row functions pick the way; BlendEights walks the row and leaves the arithmetic to
 * PremultipliedBlend or StraightBlend. Both ways must give the same bytes, so a change to a
 * formula has to be made in the vector code and in the pixel operations alike.
 */
#include "graphics/YBlendRow.h"

#include "graphics/YPixelOp.h"

#ifdef __x86_64__
#include <immintrin.h>
#endif

namespace {

#ifdef __x86_64__
// Eight pixels at a time, with the same results as above and in YCombine.
#define AVX2 [[gnu::target("avx2")]] inline

// Products need 16 bits, so four of the pixels are worked on at once.
AVX2 __m256i Low(__m256i pixels) { return _mm256_unpacklo_epi8(pixels, _mm256_setzero_si256()); }
// Unpacking works within each 128-bit half: Low takes pixels 0, 1, 4, 5 and High takes 2, 3, 6, 7.
// Packing goes by halves as well and restores the order.
AVX2 __m256i High(__m256i pixels) { return _mm256_unpackhi_epi8(pixels, _mm256_setzero_si256()); }

AVX2 __m256i MultiplyBy255ths(__m256i channels, __m256i shares) {
    // The largest sum, 255 * 255 + 128 = 65153, still fits 16 unsigned bits. Adding 128 rounds to
    // the nearest: 200 * 128 gives 25728 and in the end 100.
    const __m256i product = _mm256_add_epi16(_mm256_mullo_epi16(channels, shares), _mm256_set1_epi16(128));
    return _mm256_mulhi_epu16(product, _mm256_set1_epi16(257));  // (x + (x >> 8)) >> 8
}

AVX2 __m256i SpreadAlpha(__m256i pixels) {  // to all channels of its pixel
    const __m128i alphaOf = _mm_set_epi8(15, 15, 15, 15, 11, 11, 11, 11, 7, 7, 7, 7, 3, 3, 3, 3);
    return _mm256_shuffle_epi8(pixels, _mm256_broadcastsi128_si256(alphaOf));
}

struct PremultipliedBlend {
    AVX2 static __m256i Apply(__m256i below, __m256i source, __m256i opacity) {
        const __m256i full = _mm256_set1_epi8(-1);
        // Multiplying by 255 of 255 changes nothing, so a full opacity skips it.
        if (!_mm256_testc_si256(opacity, _mm256_set1_epi16(255)))
            source =
                _mm256_packus_epi16(MultiplyBy255ths(Low(source), opacity), MultiplyBy255ths(High(source), opacity));
        // Flipping all bits of a byte is 255 minus it, here the share that is left to the pixel
        // below.
        const __m256i rest = _mm256_xor_si256(SpreadAlpha(source), full);
        return _mm256_adds_epu8(source, _mm256_packus_epi16(MultiplyBy255ths(Low(below), Low(rest)),
                                                            MultiplyBy255ths(High(below), High(rest))));
    }
};

// Divides by 256, unlike the premultiplied blend. Alpha 127 at opacity 255 gives the share 128 *
// 255 >> 8 = 127; 200 over 100 is then (200 * 127 + 100 * 128) >> 8 = 149.
struct StraightBlend {
    AVX2 static __m256i Apply(__m256i below, __m256i source, __m256i opacity) {
        const __m256i alphas = SpreadAlpha(source);
        const __m256i blended = _mm256_packus_epi16(Blend(Low(below), Low(source), Low(alphas), opacity),
                                                    Blend(High(below), High(source), High(alphas), opacity));
        // The alpha byte stays that of the pixel below.
        return _mm256_blendv_epi8(blended, below, _mm256_set1_epi32(static_cast<int>(0xFF000000)));
    }
    AVX2 static __m256i Blend(__m256i below, __m256i source, __m256i alpha, __m256i opacity) {
        const __m256i share = _mm256_srli_epi16(_mm256_add_epi16(_mm256_mullo_epi16(alpha, opacity), opacity), 8);
        const __m256i rest = _mm256_sub_epi16(_mm256_set1_epi16(255), share);
        return _mm256_srli_epi16(_mm256_add_epi16(_mm256_mullo_epi16(source, share), _mm256_mullo_epi16(below, rest)),
                                 8);
    }
};

template <class Blend>
AVX2 void BlendEights(YColor* below, const YColor* source, int sourceStep, int count, int opacity) {
    const __m256i opacities = _mm256_set1_epi16(static_cast<short>(opacity));
    // A sourceStep of 0 reads the same eight pixels again and again, for a single colour.
    for (; count >= 8; count -= 8, below += 8, source += sourceStep) {
        auto* place = reinterpret_cast<__m256i*>(below);
        const __m256i pixels = _mm256_loadu_si256(reinterpret_cast<const __m256i*>(source));
        _mm256_storeu_si256(place, Blend::Apply(_mm256_loadu_si256(place), pixels, opacities));
    }
    if (count == 0)
        return;
    // Marks the lanes below count, so 3 left over pixels use lanes 0 to 2. The masked load and
    // store do not touch memory past the end of the row.
    const __m256i rest = _mm256_cmpgt_epi32(_mm256_set1_epi32(count), _mm256_set_epi32(7, 6, 5, 4, 3, 2, 1, 0));
    auto* place = reinterpret_cast<int*>(below);
    const __m256i pixels = _mm256_maskload_epi32(reinterpret_cast<const int*>(source), rest);
    _mm256_maskstore_epi32(place, rest, Blend::Apply(_mm256_maskload_epi32(place, rest), pixels, opacities));
}
#undef AVX2

// Must be tested before the vector code is entered, as its instructions would stop a processor
// that lacks them.
const bool kHasAvx2 = __builtin_cpu_supports("avx2");
#endif

}  // namespace

void YBlendPremultipliedRow(YColor* below, const YColor* source, int count, int opacity) {
#ifdef __x86_64__
    if (kHasAvx2)
        return BlendEights<PremultipliedBlend>(below, source, 8, count, opacity);
#endif
    for (int i = 0; i < count; i++)
        YBlendPremultiplied(below[i], source[i], opacity);
}

void YAlphablendRow(YColor* below, const YColor* source, int count, int opacity) {
#ifdef __x86_64__
    if (kHasAvx2)
        return BlendEights<StraightBlend>(below, source, 8, count, opacity);
#endif
    for (int i = 0; i < count; i++)
        YSourcePixelOp<YColorOp::Alphablend>{opacity}.Apply(below[i], source[i]);
}

void YAlphablendRow(YColor* below, YColor color, int count) {
#ifdef __x86_64__
    if (kHasAvx2) {
        const YColor eight[8] = {color, color, color, color, color, color, color, color};
        // At opacity 255 the share equals the colour's own alpha: ((128 + 1) * 255) >> 8 = 128.
        return BlendEights<StraightBlend>(below, eight, 0, count, 255);
    }
#endif
    for (int i = 0; i < count; i++)
        YSolidPixelOp<YColorOp::Alphablend>{color}.Apply(below[i], 255);
}
