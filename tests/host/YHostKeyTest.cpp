/*
 * Feeds host key codes and characters to YSendHostKey and checks what reaches an editor. A row
 * holds the host's pair first, then the virtual key and the character that the editor should hear.
 */
#include "host/YHostKey.h"

#include <gtest/gtest.h>

#include "platform/window/Keys.h"

namespace {

struct ListeningEditor : YAudioPluginEditor {
    bool AttachTo(uintptr_t) override { return true; }
    void Detach() override {}
    Size GetSize() override { return {}; }
    Size GetSmallestSize() override { return {}; }
    void SetSize(Size) override {}
    bool OnKey(bool, int virtualKey, char16_t character) override {
        heard = {virtualKey, character};
        return true;
    }
    void RunTurn() override {}
    int GetEventDescriptor() override { return -1; }

    std::pair<int, char16_t> heard;
};

}  // namespace

TEST(HostKey, IsUnderstoodHoweverAHostTellsIt) {
    struct {
        int hostKey;
        char16_t character;
        int key;
        char16_t written;
    } cases[] = {{0, u'a', 'A', u'a'},
                 {4, 0, native::kEnter, 0},
                 {4, u'\r', native::kEnter, 0},
                 {19, u'\r', native::kEnter, 0},
                 {7, 0, 0, u' '},
                 {24, 0, '0', u'0'},
                 {33, u'9', '9', u'9'},
                 {37, 0, 0, u'-'},
                 {0, 0xFFB5, '5', u'5'},  // number pad, as X11 counts keys
                 {0, 0xFFAE, 0, u'.'},
                 {0, 0xFFE1, 0, 0},  // Shift
                 {0, 0xFFBE, 0, 0},  // F1
                 {0, 0xFE03, 0, 0},
                 {40, 0, 0, 0}};
    for (const auto& [hostKey, character, key, written] : cases) {
        // Rows with 0 for both key and written, such as Shift, expect false and an untouched
        // editor. ListeningEditor answers true to whatever reaches it and its pair starts as
        // zeros, so a new one for each row keeps the previous row's key out of the comparison.
        ListeningEditor editor;
        const bool isUsed = YSendHostKey(editor, true, hostKey, character);
        EXPECT_EQ(isUsed, key || written) << hostKey << " " << int{character};
        EXPECT_EQ(editor.heard, std::pair(key, written)) << hostKey << " " << int{character};
    }
}
