#include "windows/YWindows.h"

#include "controls/YControl.h"

namespace {
std::atomic<YWindows*> theWindows;
}

YWindows::YWindows(std::unique_ptr<YWindowSystem> system, std::unique_ptr<YStyle> defaultStyle)
    : system_(std::move(system)), defaultStyle_(std::move(defaultStyle)) {
    theWindows = this;
    system_->Initialize(*this);
    defaultStyle_->LoadDefinition(*this);
}

YWindows::~YWindows() { theWindows = nullptr; }
YWindows* YWindows::Get() { return theWindows; }
