/*
 * Implements a tree of named items with text, attributes and sub-items. An item owns its
 * sub-items, and they point back to it through parent_, which adding, detaching and moving keep up
 * to date. Attributes stay sorted by name regardless of case, so they are found by binary search;
 * sub-items stand in the order of adding and may share a name. CrossOver mixes another tree into
 * this one at random and uses up part of that tree.
 */
#include "io/YXMLItem.h"

#include <cmath>
#include <map>
#include <set>

#include "core/YRandom.h"
#include "core/YStringList.h"

namespace {

bool ComesBefore(const YAttribute& attribute, std::u16string_view name) {
    return YString::CompareNoCase(attribute.name, name) < 0;
}

}  // namespace

// Copies the whole tree below. Each copy goes through AddSubItem so that its parent_ points into
// the new tree; the item's own parent and attached_ are not taken over.
YXMLItem::YXMLItem(const YXMLItem& other) : name_(other.name_), text_(other.text_), attributes_(other.attributes_) {
    items_.reserve(other.items_.size());
    for (const auto& item : other.items_)
        AddSubItem(std::make_unique<YXMLItem>(*item));
}

// The full copy is made before anything here changes, so the source may stand below this item, and
// a copy that throws leaves this item as it was.
YXMLItem& YXMLItem::operator=(const YXMLItem& other) { return *this = YXMLItem(other); }

YXMLItem::YXMLItem(YXMLItem&& other) noexcept { *this = std::move(other); }

YXMLItem& YXMLItem::operator=(YXMLItem&& other) noexcept {
    // Taken out first: the other item may stand below this one.
    auto items = std::move(other.items_);
    auto attributes = std::move(other.attributes_);
    name_ = std::move(other.name_);
    text_ = std::move(other.text_);
    attributes_ = std::move(attributes);
    // The swap leaves the former sub-items in the local vector, alive until the return. The other
    // item may be one of them, and its attached_ is still read below.
    items_.swap(items);
    for (const auto& item : items_)
        item->parent_ = this;
    if (other.attached_)
        attached_ = std::move(other.attached_);
    return *this;
}

YXMLItem::~YXMLItem() = default;

std::vector<YAttribute>::iterator YXMLItem::FindPlace(std::u16string_view name) {
    return std::lower_bound(attributes_.begin(), attributes_.end(), name, ComesBefore);
}

const YString* YXMLItem::FindAttribute(std::u16string_view name) const {
    // This finds the first name that doesn't come before the wanted one, which may be a neighbour:
    // looking for "b" among "a" and "c" yields "c". Hence the second comparison.
    const auto place = std::lower_bound(attributes_.begin(), attributes_.end(), name, ComesBefore);
    return place != attributes_.end() && YSameName(place->name, name) ? &place->value : nullptr;
}

YString YXMLItem::GetAttribute(std::u16string_view name, const YString& fallback) const {
    const YString* value = FindAttribute(name);
    return value ? *value : fallback;
}

const YString& YXMLItem::GetRequiredAttribute(std::u16string_view name) const {
    const YString* value = FindAttribute(name);
    if (!value)
        YRaise(u"Could not find required attribute ({0}).", name);
    return *value;
}

int64_t YXMLItem::GetAttributeInt(std::u16string_view name, int64_t fallback) const {
    const YString* value = FindAttribute(name);
    return value ? value->ToInt64() : fallback;
}

double YXMLItem::GetAttributeDouble(std::u16string_view name, double fallback) const {
    const YString* text = FindAttribute(name);
    const double value = text ? text->ToDouble() : fallback;
    // Text that reads as infinite or NaN counts as missing.
    return std::isfinite(value) ? value : fallback;
}

void YXMLItem::SetAttribute(std::u16string_view name, YString value) {
    const auto place = FindPlace(name);
    if (place != attributes_.end() && YSameName(place->name, name))
        place->value = std::move(value);
    else
        attributes_.insert(place, {YString(name), std::move(value)});
}

void YXMLItem::SetAttributeInt(std::u16string_view name, int64_t value) {
    SetAttribute(name, YString::FromInteger(value));
}

void YXMLItem::SetAttributeUInt64(std::u16string_view name, uint64_t value) {
    SetAttribute(name, YString::FromUInt64(value));
}

void YXMLItem::SetAttributeFloat(std::u16string_view name, float value) {
    SetAttribute(name, YString::FromDouble(value, 6));
}

void YXMLItem::SetAttributeDouble(std::u16string_view name, double value) {
    SetAttribute(name, YString::FromDouble(value, 12));
}

void YXMLItem::RemoveAttribute(std::u16string_view name) {
    const auto place = FindPlace(name);
    if (place != attributes_.end() && YSameName(place->name, name))
        attributes_.erase(place);
}

YXMLItem* YXMLItem::FindSubItem(std::u16string_view name) const {
    const auto found = std::ranges::find_if(items_, [&](const auto& item) { return YSameName(item->name_, name); });
    return found == items_.end() ? nullptr : found->get();
}

YXMLItem& YXMLItem::GetRequiredSubItem(std::u16string_view name) const {
    YXMLItem* item = FindSubItem(name);
    if (!item)
        YRaise(u"Could not find required subitem ({0}).", name);
    return *item;
}

YXMLItem& YXMLItem::GetOrAddSubItem(std::u16string_view name) {
    YXMLItem* item = FindSubItem(name);
    return item ? *item : AddSubItem(YString(name));
}

YXMLItem* YXMLItem::FindSubItemWithAttribute(std::u16string_view name, std::u16string_view attribute,
                                             std::u16string_view value) const {
    for (const auto& item : items_) {
        const YString* found = YSameName(item->name_, name) ? item->FindAttribute(attribute) : nullptr;
        if (found && YSameName(*found, value))
            return item.get();
    }
    return nullptr;
}

YXMLItem& YXMLItem::AddSubItem(YString name) { return AddSubItem(std::make_unique<YXMLItem>(std::move(name))); }

// Takes ownership; the item must not be null. The reference returned stays valid when further
// items are added, since the vector holds pointers.
YXMLItem& YXMLItem::AddSubItem(std::unique_ptr<YXMLItem> item) {
    item->parent_ = this;
    return *items_.emplace_back(std::move(item));
}

// Looks at direct sub-items only and throws for others. The caller owns the result, and dropping
// it destroys the item with all below it.
std::unique_ptr<YXMLItem> YXMLItem::Detach(YXMLItem& subItem) {
    const auto place = std::ranges::find(items_, &subItem, &std::unique_ptr<YXMLItem>::get);
    if (place == items_.end())
        throw YException(u"Index out of range.");
    std::unique_ptr<YXMLItem> item = std::move(*place);
    items_.erase(place);
    item->parent_ = nullptr;
    return item;
}

void YXMLItem::Delete() {
    if (!parent_)
        throw YException(u"Only an item below another one can be deleted.");
    // The returned pointer is dropped, which destroys this very item, so nothing may use it after
    // this call.
    parent_->Detach(*this);
}

void YXMLItem::RemoveSubItemsNamed(std::u16string_view name) {
    RemoveSubItemsIf([&](const YXMLItem& item) { return YSameName(item.name_, name); });
}

void YXMLItem::Clear() {
    text_.Clear();
    attributes_.clear();
    items_.clear();
}

// Visits the items below this one, each before its own sub-items; a false from the visitor ends
// the whole walk. The visitor may delete the item it is given, but not one above it, whose list is
// still in use.
bool YXMLItem::Walk(const std::function<bool(YXMLItem&)>& visit) const {
    for (size_t i = 0; i < items_.size();) {
        YXMLItem* const item = items_[i].get();
        // Compares only the pointer, as the item may be gone. If the first of three is deleted,
        // the second moves to index 0, so i must stay.
        const auto isThere = [&] { return i < items_.size() && items_[i].get() == item; };
        if (!visit(*item) || (isThere() && !item->Walk(visit)))
            return false;
        if (isThere())
            i++;
    }
    return true;
}

void YXMLItem::CrossOver(YXMLItem& other, bool recursive) {
    const auto coin = [] { return (YRandom::Draw() & 1) != 0; };
    if (coin())
        text_ = other.text_;
    std::multimap<std::u16string_view, YXMLItem*, YNameLess> unused;  // those of one name in their order
    for (const auto& item : other.items_)
        unused.emplace(item->name_, item.get());
    std::set<const YXMLItem*> used;
    for (const auto& item : items_) {
        // The first unused item of that name is taken, so the second "a" here meets the second "a"
        // there.
        const auto next = unused.lower_bound(item->name_);
        if (next == unused.end() || !YSameName(next->first, item->name_))
            continue;
        YXMLItem& match = *next->second;
        // Of eight outcomes, 1 copies the match with everything below it, 0 changes nothing, and 2
        // to 7 mix the two further down if recursive is set.
        const int die = YRandom::Draw() & 7;
        if (die == 1)
            *item = match;
        else if (die > 1 && recursive)
            item->CrossOver(match, true);
        used.insert(&match);
        unused.erase(next);
    }
    // Matched items are removed only now, as the loop above still read them. What remains in the
    // other item had no partner here, and about half of it is added below.
    other.RemoveSubItemsIf([&](const YXMLItem& item) { return used.contains(&item); });
    for (const auto& item : other.items_) {
        if (!coin())
            continue;
        YXMLItem& added = AddSubItem(item->name_);  // without what stands below it
        added.text_ = item->text_;
        added.attributes_ = item->attributes_;
    }
    for (const YAttribute& attribute : other.attributes_)
        if (coin())
            SetAttribute(attribute.name, attribute.value);
}
