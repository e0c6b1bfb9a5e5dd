#include "platform/window/PlainMessage.h"

#include <cstdio>
#include <vector>

#include "platform/window/Desktop.h"

namespace native {

namespace {

constexpr std::size_t kLongestLine = 80;
constexpr int kWidth = 540, kLineHeight = 16, kMargin = 24;

std::vector<std::string> Lines(std::string text) {
    std::vector<std::string> lines;
    while (!text.empty()) {
        std::size_t end = std::min(text.find('\n'), text.size());
        if (end > kLongestLine) {
            const std::size_t space = text.rfind(' ', kLongestLine);
            end = space == std::string::npos || space == 0 ? kLongestLine : space;
        }
        lines.push_back(text.substr(0, end));
        text.erase(0, end + (end < text.size() && (text[end] == ' ' || text[end] == '\n')));
    }
    return lines;
}

}  // namespace

void ShowPlainMessage(Desktop& desktop, const void* owner, const std::string& title, const std::string& text) {
    std::fprintf(stderr, "%s: %s\n", title.c_str(), text.c_str());

    const std::vector<std::string> lines = Lines(text);
    const int height = static_cast<int>(lines.size()) * kLineHeight + 2 * kMargin;
    const Rect area = desktop.Screens()[0].workArea;
    const int left = area.left + (area.Width() - kWidth) / 2, top = area.top + (area.Height() - height) / 2;
    const WindowId window = desktop.Create(nullptr, title, {left, top, left + kWidth, top + height});
    bool ended = false;
    desktop.SetProcedure(window, [&](Message& message) {
        if (message.kind == Kind::Paint)
            desktop.GetBackend().DrawLines(window, lines, {kMargin, kMargin}, kLineHeight);
        ended |= message.kind == Kind::Close || message.kind == Kind::MouseUp || message.kind == Kind::KeyDown;
        return 1;
    });
    desktop.Show(window, ShowAs::Normal);
    desktop.Activate(window);
    desktop.RunModal(
        owner, [&] { return ended; }, [] {});
    desktop.Destroy(window);
}

}  // namespace native
