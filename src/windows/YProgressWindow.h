#pragma once

#include "controls/YWindow.h"

class YButton;
class YProgressBar;
class YStatic;

// What a user is told about long work.
struct YProgressRequest {
    YContentDataRef text;  // of the first row
    double minimum = 0;    // of every bar, until SetRange gives it another range
    double maximum = 100;
    double value = 0;
    bool canCancel = true;
    int rows = 1;  // 1 to 4
    YString caption = {};
};

// Shows how far long work has come, how long it takes and a button that cancels it, in one of two ways:
//
// A loop shows it by OpenModeless and reports by SetProgress, AddProgress or SetItemText. Every 100 ms such a report
// lets everything else go on for a moment, also a host that waits for this call. After Cancel, or when the window was
// closed together with its owner, each further report raises.
//
// Work on another thread or in small steps sets onTick, shows it by ShowModal or ShowModeless and ends it by
// CloseWindow. Its reports come back at once and raise nothing.
class YProgressWindow : public YWindow {
public:
    YProgressWindow(YControl* owner, const YProgressRequest& request);

    void SetProgress(double value, int row = 0);  // the rows below begin anew
    void AddProgress(double amount, int row = 0);
    void SetItemText(YContentDataRef text, int row = 0);

    void SetRowCount(int count);
    void SetRange(double minimum, double maximum, int row);
    void SetWeight(double weight, int row) { rows_[row].weight = weight; }  // what the row below adds when it is full
    void SetStatisticsText(YString text);                                   // beside the times
    void ShowStatistics(bool show);

    std::function<void()> onTick;    // every 50 ms, but not while the user is asked
    std::function<void()> onCancel;  // confirmed by the user
    bool IsCancelled() const { return isCancelled_; }

    YAxes GetAdaptFlags() const override { return {}; }  // nobody needs to resize it
    int ShowModal() override;
    void ShowModeless() override;
    void OnClosed() override;
    void OnTimer() override;

private:
    static constexpr int kMostRows = 4;
    struct Row {
        YStatic* info = nullptr;
        YProgressBar* bar = nullptr;
        double value = 0;
        double weight = 1;

        double Limit(double wish) const;  // to the range of its bar
    };

    void AddCancelButton();
    void AddStatistics();
    void AddRows(const YProgressRequest& request);
    void AskToCancel();

    bool WorksInSteps() const { return onTick != nullptr; }
    void ThrowIfCancelled() const;
    void Report();  // everything else goes on when it is time for it
    void UpdateBars();
    void UpdateStatistics();

    std::array<Row, kMostRows> rows_;
    int rowCount_ = 1;
    YControl* statisticsBox_ = nullptr;
    YStatic* statistics_ = nullptr;
    YStatic* customStatistics_ = nullptr;

    int64_t startMs_;
    int64_t nextTurnMs_ = 0;
    bool isInTurn_ = false;
    bool isCancelled_ = false;
};
