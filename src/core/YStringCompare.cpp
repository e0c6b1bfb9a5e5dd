/*
 * Compares, hashes and scores names by their folded characters. CompareNoCase and HashNoCase use
 * the same FoldNoCase, so names that compare equal also hash equally; a change to one fold must
 * reach both. WordMatchScore cuts its names into words first.
 */
#include "core/YCharFilter.h"
#include "core/YStringList.h"

namespace {

char16_t FoldNoCase(char16_t c) {
    if (c >= 192)
        c = YFoldAccent(c);
    return c >= u'A' && c <= u'Z' ? c + 32 : c;
}

// Folds only where the characters differ. The sign of the result gives the order, and a text that
// the other one begins with comes first.
template <class Fold>
int CompareFolded(std::u16string_view a, std::u16string_view b, Fold fold) {
    const size_t common = std::min(a.size(), b.size());
    for (size_t i = 0; i < common; i++) {
        if (a[i] == b[i])
            continue;
        const int difference = fold(a[i]) - fold(b[i]);
        if (difference)
            return difference;
    }
    return a.size() == b.size() ? 0 : a.size() < b.size() ? -1 : 1;
}

// The words of an identifier; a number belongs to the word before it.
YStringList CleanWords(std::u16string_view text) {
    YStringList words;
    for (YString word : YSplit(YString(text), u' ')) {
        word.Filter(YCharFilter::AlphaStrictFilter);
        if (word.IsEmpty())
            continue;
        // A number at the very front has no word to join and becomes a word itself.
        if (word.IsAllDigits() && !words.IsEmpty())
            words[words.GetCount() - 1].Append(u" ").Append(word);
        else
            words.Add(word);
    }
    return words;
}

}  // namespace

int YString::Compare(std::u16string_view a, std::u16string_view b) { return CompareFolded(a, b, YFoldAccent); }

int YString::CompareNoCase(std::u16string_view a, std::u16string_view b) { return CompareFolded(a, b, FoldNoCase); }

uint32_t YString::HashNoCase(std::u16string_view text) {
    uint32_t hash = 2166136261u;
    for (char16_t c : text)
        hash = (hash ^ FoldNoCase(c)) * 16777619u;
    return hash;
}

int YString::WordMatchScore(std::u16string_view a, std::u16string_view b) {
    const YStringList wordsA = CleanWords(a);
    const YStringList wordsB = CleanWords(b);
    const int countA = wordsA.GetCount();
    const int countB = wordsB.GetCount();
    const auto isInB = [&](const YString& word) {
        return std::ranges::any_of(wordsB, [&](const YString& other) { return Compare(word, other) == 0; });
    };
    const int found = static_cast<int>(std::ranges::count_if(wordsA, isInB));
    // This also holds when either text has no words.
    if (found >= countA || found >= countB)
        return INT32_MAX;

    int score = 0;  // runs of equal words count by the square of their length
    // For "red big car" against "big car blue", "big" starts a run of 2 and adds 4, then "car"
    // adds 1 by itself: 5 in all.
    for (int i = 0; i < countA; i++) {
        for (int j = 0; j < countB;) {
            int run = 0;
            while (i + run < countA && j + run < countB && YSameName(wordsA[i + run], wordsB[j + run]))
                run++;
            score += run * run;
            j += std::max(run, 1);
        }
    }
    return score;
}
