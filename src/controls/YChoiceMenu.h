#pragma once

#include <functional>
#include <memory>

class YControl;
class YValue;

// Shows all choices of a value at the pointer. The owner keeps the answered window as long as it may be open; the
// callback hears which one the user picked. Many choices whose names begin alike, such as "Hall 1" and "Hall 2", stand
// in a table with a column for each family.
std::unique_ptr<YControl> YShowChoiceMenu(YControl& owner, const YValue& value, std::function<void(int)> onChosen);
