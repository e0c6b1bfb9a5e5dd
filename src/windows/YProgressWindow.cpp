/*
 * Shows up to four nested rows of progress with time estimates, and keeps the program alive while
 * a loop works. In a loop, a report limits the value, updates the bars and now and then runs a
 * short modal loop, a turn, which OnTimer ends. With onTick set there are no turns: the timer
 * calls the work instead. A cancel is kept in isCancelled_; for a loop it becomes an exception at
 * a report, for the other way the caller learns of it by onCancel or IsCancelled.
 */
#include "windows/YProgressWindow.h"

#include "controls/YButton.h"
#include "controls/YLayoutClient.h"
#include "controls/YLayoutOccupyBorder.h"
#include "controls/YLayoutSide.h"
#include "controls/YPanel.h"
#include "controls/YProgressBar.h"
#include "controls/YRenderer.h"
#include "controls/YStaticMultiLine.h"
#include "controls/YWindowRecord.h"
#include "core/YDateTime.h"
#include "style/YStyle.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

constexpr int kWidth = 340;
constexpr int kTickMs = 50;
// Counted from the end of a turn, so the work gets 100 ms for each turn of about 10 ms, unless a
// dialog makes the turn longer.
constexpr int kBetweenTurnsMs = 100;
constexpr int kTurnMs = 10;
// Must differ from 0, with which OnTimer ends a normal turn.
constexpr int kClosed = 2;  // how a loop ends whose window was closed

YWindowSystem& GetSystem() { return YWindows::Get()->GetSystem(); }

// The path of a file may be longer than the screen is wide.
YContentDataRef WrapText(YContentDataRef text) {
    if (text->textFlags == YContentDataRef::kLine)
        text.Edit().textFlags = YTextFlags::Middle;
    return text;
}

}  // namespace

YProgressWindow::YProgressWindow(YControl* owner, const YProgressRequest& request)
    : YWindow(owner, {}, request.caption.IsEmpty() ? YTranslate(u"Wait please...") : request.caption),
      startMs_(GetSystem().GetTimeMs()) {
    constexpr int kBorder = 8;
    SetCaptionButtons({.close = false, .maximise = false, .minimise = false, .help = false});
    YWindowOptions& window = GetWindowOptions();
    window.closesOnEscape = window.savesFile = window.movesByDragArea = false;
    window.thinBorder = true;
    placing.minimalClientSize.width = kWidth;

    const int besideX = ScaleX(kBorder), besideY = ScaleY(kBorder);
    AddLayout<YLayoutOccupyBorder>(besideX, besideY, besideX, besideY);
    if (request.canCancel)
        AddCancelButton();
    AddStatistics();
    AddRows(request);
    // Needs AddStatistics and AddRows before it. Controls for all four rows exist by now, and the
    // count only shows or hides them.
    SetRowCount(request.rows);
    UpdateBars();
}

void YProgressWindow::AddCancelButton() {
    auto& button =
        AddChild<YButton>(u"cancel", YContentDataRef::FromTextAndPicture(YTranslate(u"Cancel"), YStdIcon::Cancel),
                          [this](const YOnClickParams&) { AskToCancel(); });
    AddLayout<YLayoutBottom>().Add(button);
}

void YProgressWindow::AddStatistics() {
    auto& box = AddChild<YContainer>(u"StatisticsContainer");
    AddLayout<YLayoutBottom>().Add(box);
    auto& row = box.AddLayout<YLayoutHorizontal>();
    auto& image = box.AddChild<YStatic>(u"image", YContentDataRef::FromPicture(YStdBitmap::Notice));
    image.placing.ratio.width = 0;
    row.Add(image);
    const auto add = [&](const YString& name) {
        auto& text = box.AddChild<YStatic>(name, YContentDataRef(), true);
        row.Add(text);
        return &text;
    };
    statistics_ = add(u"Statistics");
    customStatistics_ = add(u"CustomStatistics");
    customStatistics_->SetVisible(false);
    statisticsBox_ = &box;
}

void YProgressWindow::AddRows(const YProgressRequest& request) {
    constexpr YSize kInfoBorder{10, 10}, kBarBorder{3, 3};
    constexpr int kInfoHeight = 40;
    // Four texts at this limit fill half of the work area. With a height of 1040 it is 130: a text
    // of 200 gets 130 and is cut off, one of 20 gets the 40 of kInfoHeight, before scaling.
    const int mostHeight = GetScreenWorkArea().Height() / (2 * kMostRows);
    const auto drawer = GetStyle().GetRenderer().LendDrawer(*this);
    auto& column = AddLayout<YLayoutVertical>();
    for (Row& row : rows_) {
        const bool isFirst = &row == rows_.data();
        row.info = &AddChild<YStaticMultiLine>(u"info", WrapText(isFirst ? request.text : YContentDataRef()));
        row.info->placing.border = kInfoBorder;
        row.info->placing.measuresItself = false;  // a long text wraps and is cut off in the end
        const int width = ScaleX(kWidth) - 2 * kInfoBorder.width;
        const int height = row.info->GetContent()->GetSizeForWidth(*drawer, width).height;
        row.info->SetMinimalSize({1, std::max(ScaleY(kInfoHeight), std::min(height, mostHeight))});
        row.bar = &AddChild<YProgressBar>(u"progress", request.minimum, request.maximum);
        row.bar->placing.border = kBarBorder;
        // Limit reads the range from the bar, so the bar must have been made before.
        row.value = isFirst ? row.Limit(request.value) : request.minimum;
        column.Add(*row.info);
        column.Add(*row.bar);
    }
}

double YProgressWindow::Row::Limit(double wish) const {
    return std::max(std::min(wish, bar->GetMaximum()), bar->GetMinimum());
}

void YProgressWindow::SetRange(double minimum, double maximum, int row) {
    rows_[row].bar->SetRange(minimum, maximum);
    // A value outside the new range moves to its edge: 80 becomes 50 when the range is now 0 to
    // 50.
    rows_[row].value = rows_[row].Limit(rows_[row].value);
    UpdateBars();
}

void YProgressWindow::SetRowCount(int count) {
    const YWindowWriter lock(*this);
    // A count of 0 shows one row, a count of 9 shows four.
    rowCount_ = std::clamp(count, 1, kMostRows);
    for (int i = 0; i < kMostRows; i++) {
        rows_[i].info->SetVisible(i < rowCount_);
        rows_[i].bar->SetVisible(i < rowCount_);
    }
    InvalidateMinimalSizes();
}

void YProgressWindow::SetStatisticsText(YString text) {
    customStatistics_->SetVisible(!text.IsEmpty());
    customStatistics_->SetContent(YContentDataRef::FromText(std::move(text), YTextFlags::Middle));
}

void YProgressWindow::ShowStatistics(bool show) {
    statisticsBox_->SetVisible(show);
    InvalidateMinimalSizes();
}

void YProgressWindow::SetProgress(double value, int row) {
    ThrowIfCancelled();
    value = rows_[row].Limit(value);
    if (value == rows_[row].bar->GetMinimum())
        startMs_ = GetSystem().GetTimeMs();
    // Repeating a value neither redraws nor resets the rows below, but still reaches Report, so
    // the program stays alive.
    if (value != rows_[row].value) {
        rows_[row].value = value;
        // Hidden rows are reset too, so they begin at their minimum when SetRowCount shows them
        // later.
        for (int below = row + 1; below < kMostRows; below++)
            rows_[below].value = rows_[below].bar->GetMinimum();
        UpdateBars();
    }
    Report();
}

void YProgressWindow::AddProgress(double amount, int row) { SetProgress(rows_[row].value + amount, row); }

void YProgressWindow::SetItemText(YContentDataRef text, int row) {
    ThrowIfCancelled();
    rows_[row].info->SetContent(WrapText(std::move(text)));
    Report();
}

void YProgressWindow::UpdateBars() {
    double below = 0;  // how far the row below has come
    // Goes from the lowest visible row upwards, since each bar adds the share of the row below.
    // With row 1 half full, a weight of 1 and a value of 3, the bar of row 0 stands at 3.5. The
    // value itself stays 3, so these shares never add up over several calls.
    for (int i = rowCount_ - 1; i >= 0; i--) {
        rows_[i].bar->SetValue(rows_[i].value + rows_[i].weight * below);
        below = std::clamp(rows_[i].bar->GetProgress(), 0.0, 1.0);
    }
    UpdateStatistics();
}

void YProgressWindow::UpdateStatistics() {
    if (!statisticsBox_->IsVisible())
        return;
    const double done = std::clamp(rows_[0].bar->GetProgress(), 0.0, 1.0);
    const int64_t elapsed = (GetSystem().GetTimeMs() - startMs_) / 1000;
    YString estimated, remaining;
    // Near zero there is no estimate, and the division is avoided. After 30 s with a quarter done,
    // the total is 120 s and 90 s remain.
    if (done > 1e-8) {
        const auto total = static_cast<int64_t>(static_cast<double>(elapsed) / done);
        estimated = YFormatTimeSpan(total);
        remaining = YFormatTimeSpan(total - elapsed);
    }
    const YString text = YFormat(YTranslate(u"Elapsed: {0}\nEstimated: {1}\nRemaining: {2}"), YFormatTimeSpan(elapsed),
                                 estimated, remaining);
    // The times change once a second at most while the progress stands still, so an equal text
    // isn't set again.
    if (text != statistics_->GetContent()->GetText())
        statistics_->SetContent(YContentDataRef::FromText(text, YTextFlags::Middle));
}

void YProgressWindow::ThrowIfCancelled() const {
    if (isCancelled_ && !WorksInSteps())
        YRaise(u"Processing has been cancelled.");
}

// Only a modal loop lets the host go on behind the window, whose own timer ends that loop.
void YProgressWindow::Report() {
    // A report that comes from within a turn must not start a second loop. A hidden window gets no
    // turns either.
    if (WorksInSteps() || isInTurn_ || !IsVisible() || GetSystem().GetTimeMs() < nextTurnMs_)
        return;
    UpdateStatistics();
    UpdateWindowNow();
    // Set before the loop starts, because OnTimer and OnClosed end the loop only when they see it.
    isInTurn_ = true;
    SetTimer(kTurnMs);
    GetSystem().RunModalLoop(*this);
    KillTimer();
    isInTurn_ = false;
    // The cancel button may have set the flag during the turn, which then ended with 0; the |=
    // keeps that.
    isCancelled_ |= GetWindowRecord().modalResult == kClosed;
    nextTurnMs_ = GetSystem().GetTimeMs() + kBetweenTurnsMs;
    // Asked again, so a cancel during this turn raises now and not at the next report.
    ThrowIfCancelled();
}

void YProgressWindow::OnTimer() {
    if (FindShownDialog())  // the work waits for the answer, too
        return;
    // The time of the turn is over; the 0 tells Report that the window wasn't closed.
    if (isInTurn_)
        return GetSystem().EndModal(*this, 0);
    UpdateStatistics();
    if (onTick)
        onTick();
}

void YProgressWindow::AskToCancel() {
    const YString question = YTranslate(u"Are you sure you want to cancel the operation?");
    // After a confirmed cancel the user isn't asked again. Unless the answer is Yes, no member is
    // touched after the box.
    if (isCancelled_ || !YMessageBoxQuestion(YContentDataRef::FromText(question), this, false))
        return;  // and this window may be gone
    // Set before the handler runs, so that IsCancelled is already true in it.
    isCancelled_ = true;
    if (onCancel)
        onCancel();
}

int YProgressWindow::ShowModal() {
    // Started first, because the base call returns only when the window has closed.
    SetTimer(kTickMs);
    return YWindow::ShowModal();
}

void YProgressWindow::ShowModeless() {
    SetTimer(kTickMs);
    YWindow::ShowModeless();
}

void YProgressWindow::OnClosed() {
    KillTimer();
    // Lets the loop in Report return, which takes this result as a cancel.
    if (isInTurn_)
        GetSystem().EndModal(*this, kClosed);
    YWindow::OnClosed();
}
