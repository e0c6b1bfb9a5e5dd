#pragma once

#include <functional>

#include "plugin/ParameterMainBase.h"

// A parameter of the plug-in's own objects: multiparameters, controllers, preset triggers. Whose texts depend on more
// than the record derives from it.
class ParameterBaseCustom : public ParameterMainBase {
public:
    using ParameterMainBase::ParameterMainBase;

    // Called after every change, on the thread that made it.
    std::function<void()> onChange;

    void Randomize(double amount) override;

private:
    void OnChanged() override;
};
