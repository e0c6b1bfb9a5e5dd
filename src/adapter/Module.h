#pragma once

#include "io/YModule.h"

// The library as the plug-ins use it: the host adapters keep it with YEnsureModuleInstance(CreateModuleInstance).
class Module : public YModule {
public:
    void Initialize() override;
};

std::unique_ptr<YModule> CreateModuleInstance();
