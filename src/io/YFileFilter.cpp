/*
 * Decides whether a file name's extension is accepted by at least one filter, where an empty
 * extension list or no filters at all accept everything.
 */
#include "io/YFileFilter.h"

bool YMatchesFilters(const YString& fileName, std::span<const YFileFilter> filters) {
    const YString extension = YGetFileExtension(fileName);
    const auto accepts = [&](const YFileFilter& filter) {
        const auto isSame = [&](const YString& accepted) { return YSameName(accepted, extension); };
        return filter.extensions.IsEmpty() || std::ranges::any_of(filter.extensions, isSame);
    };
    return filters.empty() || std::ranges::any_of(filters, accepts);
}
