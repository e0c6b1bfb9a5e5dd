#pragma once

#include <functional>
#include <memory>

#include "core/YString.h"

class YControl;
class YValue;
class YXMLItem;

// Builds controls and layouts from the elements of a document:
//   <panel caption="Gate"><top><knob id="size"><value type="volume"/></knob></top></panel>
// A control inside a layout element is placed by that layout; directly inside another control it stands free. What no
// element is known for is skipped. GUI thread.
class YLayoutLoader {
public:
    // The control reads the attributes of the element and gets everything that stands below it.
    static void Load(YControl& control, const YXMLItem& element);

    // The value that an element describes by its type and settings; null for a type that nobody knows.
    static std::unique_ptr<YValue> CreateValue(const YXMLItem& element);

    // For controls of other folders, which add their tags when the library starts.
    using MakeControl = std::function<YControl&(YControl& parent)>;
    static void Register(const YString& tag, MakeControl make);
};
