#pragma once

#include <xcb/xcb.h>

#include <memory>
#include <string>

#include "tools/host/YHostedEditor.h"

// A window around the editor of a plug-in.
class YHostWindow {
public:
    YHostWindow(YHostedEditor& editor, const std::string& title);  // throws when the editor can't open
    ~YHostWindow();
    YHostWindow(const YHostWindow&) = delete;
    YHostWindow& operator=(const YHostWindow&) = delete;

    bool Serve();  // for 20 ms; false once the user has closed it

    // What rude hosts do: the first destroys its window before the editor hears of it, the second never closes it.
    void DestroyFirst();
    void Forget() { isOpen_ = false; }

private:
    struct YDisconnect {
        void operator()(xcb_connection_t* connection) const { xcb_disconnect(connection); }
    };
    xcb_atom_t GetAtom(const char* name);
    void SetSize(YHostedEditor::YSize size);
    bool Handle(const xcb_generic_event_t& event);

    YHostedEditor& editor_;
    std::unique_ptr<xcb_connection_t, YDisconnect> connection_;
    xcb_window_t window_ = 0;
    xcb_atom_t closing_ = 0;
    YHostedEditor::YSize size_;
    bool isOpen_ = false;
};
