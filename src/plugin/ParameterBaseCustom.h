#pragma once

#include <functional>

#include "plugin/ParameterMainBase.h"

// A parameter of the plug-in's own objects: multiparameters, controllers, preset triggers. A class whose texts depend
// on more than the record derives from it.
class ParameterBaseCustom : public ParameterMainBase {
public:
    using ParameterMainBase::ParameterMainBase;

    // Called after every change, on the thread that made it.
    std::function<void()> onChange;

    // Answers IsStored; without it nobody stores the parameter.
    std::function<bool()> isStored;

    bool IsStored() const override { return isStored && isStored(); }
    void Randomize(double amount) override;

private:
    void OnChanged() override;
};
