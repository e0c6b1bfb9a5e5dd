#pragma once

#include "controls/YButton.h"
#include "controls/YScrollBar.h"

struct YZoomButtons {
    bool zoomIn = true;
    bool zoomOut = true;
    bool showAll = true;
};

// Chooses the part of a range that is in view, such as one axis of a graph. A scroll bar moves the view and buttons
// zoom; the user's changes are told by onNotify.
class YZoomer : public YControl {
public:
    // It starts with everything in view.
    YZoomer(YControl* parent, YString name, YAxis axis = YAxis::Y, double minimum = 0, double maximum = 1,
            YZoomButtons buttons = {}, double minimalPage = 0.1);

    double GetMinimum() const { return minimum_; }
    double GetMaximum() const { return maximum_; }
    double GetStart() const { return start_; }  // of the view
    double GetPage() const { return page_; }    // how much of the range is in view
    double GetEnd() const { return start_ + page_; }

    // What the view shares with others: they take its start and its end after every change.
    YValueRef<double> shownStart;
    YValueRef<double> shownEnd;
    YControl* zoomed = nullptr;  // repainted after a change that is notified; it outlives the zoomer

    // The view is kept inside the range. With notify, onNotify is raised, as when the user zooms.
    void SetRange(double minimum, double maximum, double start, double page, bool notify = false);
    void SetView(double start, double page, bool notify = false);
    void ZoomIn(bool notify = false) { ZoomInAt(GetCentre(), notify); }
    void ZoomOut(bool notify = false) { ZoomOutAt(GetCentre(), notify); }
    void ZoomInAt(double place, bool notify = false);  // which stays where it is
    void ZoomOutAt(double place, bool notify = false);
    void ShowAll(bool notify = false) { SetView(minimum_, maximum_ - minimum_, notify); }
    void ShowFraction(double fraction, bool notify = false);  // of the range, around the present centre

    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;
    void LoadFromXml(const YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;

private:
    double GetCentre() const { return start_ + page_ / 2; }
    void Build(YAxis axis, YZoomButtons buttons);
    YButton& AddButton(const YString& name, YStdIcon icon, void (YZoomer::*act)(bool));
    double FitPage(double page) const;
    void ZoomTo(double page, double place, bool notify);
    void ScrollByBar();
    void Update(bool notify);

    YScrollBar* bar_ = nullptr;
    YButton* zoomIn_ = nullptr;  // null: not wanted
    YButton* zoomOut_ = nullptr;
    YButton* showAll_ = nullptr;
    double minimum_;
    double maximum_;
    double minimalPage_;
    double start_;
    double page_;
};
