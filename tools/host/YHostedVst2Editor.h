/*
 * Presents the editor of a VST 2 plug-in; it holds just a reference, so the plug-in must outlive
 * it.
 */
#pragma once

#include "platform/vst2/Interface.h"
#include "tools/host/YHostedEditor.h"

class YHostedVst2Plugin;

class YHostedVst2Editor final : public YHostedEditor {
public:
    explicit YHostedVst2Editor(YHostedVst2Plugin& plugin) : plugin_(plugin) {}

    YSize GetSize() override;
    bool Open(std::uintptr_t window) override;
    void Close() override;
    void Serve() override;
    // YHostWindow sets its window back to the size answered here.
    YSize Resize(YSize) override { return GetSize(); }  // only the editor itself can do it

private:
    YHostedVst2Plugin& plugin_;
};
