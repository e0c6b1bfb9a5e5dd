#pragma once

#include <string>

namespace native {

class Desktop;

// Tells something while no style can be painted: in a plain window that a click or a key closes, and on the error
// stream. Waits as Desktop::RunModal does; `owner` means the same there.
void ShowPlainMessage(Desktop& desktop, const void* owner, const std::string& title, const std::string& text);

}  // namespace native
