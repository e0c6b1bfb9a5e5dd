#include "plugin/YParameterNames.h"

#include <mutex>
#include <optional>

namespace {

constexpr char16_t kFirstBand[] = u"Band 1 ";  // what older documents leave out

// The start of the last word before `end` that begins with a capital letter; 0 when there is none.
int FindCapitalisedWord(const YString& text, int end) {
    for (int i = end - 1; i > 0; i--)
        if (text[i - 1] <= u' ' && text[i] >= u'A' && text[i] <= u'Z')
            return i;
    return 0;
}

// Older documents say "name (group)" where the group now stands in front.
YString PutGroupsInFront(YString text) {
    for (;;) {
        const int open = text.FindChar(u'(');
        const int close = open < 0 ? -1 : text.FindChar(u')', open);
        if (close < 0)
            return text;
        const YString group = text.Mid(open + 1, close - open - 1);
        const int start = open > 0 ? open - 1 : 0;  // with the space before it
        text.Remove(start, close + 1 - start);
        text.Insert(FindCapitalisedWord(text, start), group + u" ");
    }
}

std::optional<int> LookUp(const YStringMap<int>& map, const YString& id) {
    const int* index = map.Find(id);
    if (!index)
        index = map.Find(YString(kFirstBand) + id);
    return index ? std::optional(*index) : std::nullopt;
}

}  // namespace

// Done once: it would take most of the time in which a plug-in object is made, and the list is the same for all.
void YParameterNames::Build(const YStringList& ids) {
    static std::mutex lock;
    static YParameterNames last;
    const std::lock_guard guard(lock);
    if (ids == last.ids_) {
        *this = last;
        return;
    }
    ids_ = ids;
    exact_.Clear();
    older_.Clear();
    for (int i = ids.GetCount() - 1; i >= 0; i--) {  // of two equal names the first one counts
        exact_.Set(ids[i], i);
        YString older = ids[i];
        older.ReplaceAllNoCase(u"- Shape - Shape", u"Shape");
        older.ReplaceAllNoCase(u" - ", u" ");
        older_.Set(older, i);
    }
    last = *this;
}

int YParameterNames::FindExact(const YString& id) const { return id.IsEmpty() ? 0 : LookUp(exact_, id).value_or(-1); }

int YParameterNames::Find(const YString& id) const {
    if (const int exact = FindExact(id); exact >= 0)
        return exact;
    constexpr int kLongestName = 1000;  // longer ones only cost time
    if (id.GetLength() > kLongestName)
        return -1;
    const YString older = PutGroupsInFront(id);
    if (const std::optional<int> found = LookUp(older_, older))
        return *found;
    int best = -1;
    int bestScore = 0;
    for (int i = 1; i < ids_.GetCount(); i++) {
        const int score = YString::WordMatchScore(older, ids_[i]);
        if (score > bestScore) {
            best = i;
            bestScore = score;
        }
    }
    return best;
}
