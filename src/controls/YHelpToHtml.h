#pragma once

#include "core/YString.h"

// Turns a help text into a part of a web page. Marks of help become elements that the page's style knows; whatever else
// the text holds is shown as text and never becomes part of the page. A picture becomes the given element, or else a
// word that keeps the sentence whole.
YString YHelpToHtml(const YString& help, const YString& picture = {});
