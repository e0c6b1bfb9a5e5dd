/*
 * Declares the editor of a VST 3 plug-in, which borrows the controller and creates its view on
 * demand; the controller must outlive it.
 */
#pragma once

#include <memory>

#include "platform/vst3/Controller.h"
#include "platform/vst3/View.h"
#include "platform/vst3/YRef.h"
#include "tools/host/YHostedEditor.h"

class YHostedVst3Editor final : public YHostedEditor {
public:
    explicit YHostedVst3Editor(Vst3::IEditController& controller);
    ~YHostedVst3Editor() override;

    YSize GetSize() override;
    bool Open(std::uintptr_t window) override;
    void Close() override;
    void Serve() override;
    YSize Resize(YSize wish) override;

private:
    class YFrame;
    bool MakeView();

    Vst3::IEditController& controller_;
    Vst3::YRef<YFrame> frame_;
    /* Declared after the frame, so the view is released first. */
    Vst3::YRef<Vst3::IPlugView> view_;
};
