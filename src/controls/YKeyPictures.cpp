#include "controls/YKeyPictures.h"

#include "graphics/YDrawerToYBitmap.h"
#include "style/YStyle.h"

namespace {

// Pixels at scale 1.
constexpr int kKeyboardWidth = 19, kKeyboardHeight = 11;
constexpr int kEnterWidth = 24, kEnterHeight = 12;
constexpr int kBackspaceWidth = 20, kBackspaceHeight = 5;

class Pen {
public:
    Pen(const YStyle& style, int width, int height) : style_(style) {
        bitmap_.Create(ScaleX(width), ScaleY(height));
        bitmap_.Fill(YColor(255, 255, 255, 0));
    }
    // Corners of pixels at scale 1.
    void Fill(int left, int top, int right, int bottom) {
        bitmap_.FillRectangle({ScaleX(left), ScaleY(top), ScaleX(right) - 1, ScaleY(bottom) - 1}, YColor(255, 255, 255),
                              YColorOp::Copy);
    }
    // An arrow to the left whose middle is the line between top and bottom.
    void Head(int length, int top, int bottom) {
        const int middle = (ScaleY(top) + ScaleY(bottom) - 1) / 2;
        for (int x = 0; x < ScaleX(length); x++)
            bitmap_.FillRectangle({x, middle - x / 2, x, middle + x / 2}, YColor(255, 255, 255), YColorOp::Copy);
    }
    std::shared_ptr<const YAlphaMask> Finish() const {
        auto mask = std::make_shared<YAlphaMask>();
        mask->Create(bitmap_.GetWidth(), bitmap_.GetHeight());
        for (int y = 0; y < mask->GetHeight(); y++)
            for (int x = 0; x < mask->GetWidth(); x++)
                mask->GetRow(y)[x] = bitmap_.GetRow(y)[x].alpha;
        return mask;
    }

private:
    // Smaller ones would lose their lines of one pixel.
    int ScaleX(int length) const { return std::max(length, style_.ScaleX(length)); }
    int ScaleY(int length) const { return std::max(length, style_.ScaleY(length)); }

    const YStyle& style_;
    YBitmap bitmap_;
};

}  // namespace

std::shared_ptr<const YAlphaMask> YMakeKeyPicture(YKeyPicture picture, const YStyle& style) {
    switch (picture) {
        case YKeyPicture::Keyboard: {
            Pen pen(style, kKeyboardWidth, kKeyboardHeight);
            pen.Fill(0, 0, kKeyboardWidth, 1);
            pen.Fill(0, kKeyboardHeight - 1, kKeyboardWidth, kKeyboardHeight);
            pen.Fill(0, 0, 1, kKeyboardHeight);
            pen.Fill(kKeyboardWidth - 1, 0, kKeyboardWidth, kKeyboardHeight);
            for (const int row : {2, 4, 6})
                for (int key = 2; key < kKeyboardWidth - 2; key += 2)
                    pen.Fill(key, row, key + 1, row + 1);
            pen.Fill(5, 8, 14, 9);  // the space bar
            return pen.Finish();
        }
        case YKeyPicture::Enter: {
            Pen pen(style, kEnterWidth, kEnterHeight);
            pen.Fill(2, 7, kEnterWidth, 9);
            pen.Fill(kEnterWidth - 2, 0, kEnterWidth, 9);
            pen.Head(7, 7, 9);
            return pen.Finish();
        }
        case YKeyPicture::Backspace:
            break;
    }
    Pen pen(style, kBackspaceWidth, kBackspaceHeight);
    pen.Fill(2, 2, kBackspaceWidth, 3);
    pen.Head(5, 2, 3);
    return pen.Finish();
}
