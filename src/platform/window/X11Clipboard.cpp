/*
 * Lends copied data to other programs through the X11 selection protocol, and fetches what they
 * have copied. Offer stores the items and claims the selection, then a thread in Serve answers
 * requests until it is told to end, the connection fails, or it is on its own with nothing left to
 * give. Short data goes out in one property, longer data waits in transfers_ and moves on each
 * time the receiver deletes a piece. Both threads use the connection and its atom cache under
 * lock_, and the event descriptor wakes the sleeping one. Pasting works on a separate connection
 * for each call and has time limits throughout.
 */
#include "platform/window/X11Clipboard.h"

#include <dlfcn.h>
#include <link.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace native {

namespace {

constexpr std::size_t kPiece = 64 * 1024;
constexpr std::chrono::seconds kPatience{2};  // for a program that does not answer
// For one paste as a whole, across every type and piece, while kPatience limits a single wait.
constexpr std::chrono::seconds kLongestPaste{10};
constexpr std::chrono::milliseconds kLookAround{20};  // whether somebody still waits for it
// Compared before the next piece is awaited, so the last piece may carry a paste somewhat beyond
// it.
constexpr std::size_t kLargestPaste = 256 << 20;

// The window is not mapped; it serves as an address for selections. The property mask matters for
// pasting: without it no notice would come that the next piece of a long transfer has been
// written.
xcb_window_t MakeHiddenWindow(X11Connection& connection) {
    const xcb_window_t window = xcb_generate_id(connection);
    const std::uint32_t events = XCB_EVENT_MASK_PROPERTY_CHANGE;
    xcb_create_window(connection, XCB_COPY_FROM_PARENT, window, connection.Root(), -10, -10, 1, 1, 0,
                      XCB_WINDOW_CLASS_INPUT_ONLY, XCB_COPY_FROM_PARENT, XCB_CW_EVENT_MASK, &events);
    return window;
}

// Answers false when the host may take this code away from under a thread. A program stays anyway.
bool KeepLibraryLoaded() {
    // The address of this variable lies within the binary that holds this code, which lets dladdr1
    // find that binary.
    static const int here = 0;
    Dl_info file{};
    link_map* library = nullptr;
    if (!dladdr1(&here, &file, reinterpret_cast<void**>(&library), RTLD_DL_LINKMAP) || !library)
        return false;
    // An empty name is the main program, which needs no hold. For a library, RTLD_NOLOAD loads
    // nothing new but adds a reference, and since the handle is not closed, the code stays mapped
    // for a detached thread.
    return !*library->l_name || dlopen(library->l_name, RTLD_LAZY | RTLD_NOLOAD);
}

// For a request without an answer. Who answers later writes to the window that has asked, and many programs end when it
// has gone. So the window stays with its connection, as long as the process and longer than this library.
std::nullopt_t LeaveOpen(std::unique_ptr<X11Connection> connection) {
    static std::mutex lock;
    // Made with new and not deleted, so that no destructor closes these connections when static
    // objects are torn down.
    static auto& left = *new std::vector<std::unique_ptr<X11Connection>>;
    const std::lock_guard guard(lock);
    left.push_back(std::move(connection));
    return std::nullopt;
}

}  // namespace

X11ClipboardOwner::X11ClipboardOwner()
    : window_(MakeHiddenWindow(connection_)), wakeUp_(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {
    // The first question for an atom waits for the server. Asked here, the names are in the cache
    // before the thread needs them, and nobody else uses the cache yet.
    for (const char* name : {"CLIPBOARD", "TARGETS", "INCR", "ATOM"})
        connection_.Atom(name);
    // Started last, when each member that Run touches is ready.
    thread_ = std::thread([this] { Run(); });
}

X11ClipboardOwner::~X11ClipboardOwner() {
    {
        std::lock_guard lock(lock_);
        ends_ = true;
    }
    eventfd_write(wakeUp_, 1);
    // Not joinable when Run deletes its own object after LeaveAlone, where a join would make the
    // thread wait for itself. Otherwise the descriptor must stay open until the thread has stopped
    // polling it.
    if (thread_.joinable())
        thread_.join();
    close(wakeUp_);
}

// Needs an owner that is not null. If there is nothing worth keeping, or the library can't be
// held, the owner is destroyed on return in the usual way, after the lock is released.
void X11ClipboardOwner::LeaveAlone(std::unique_ptr<X11ClipboardOwner> owner) {
    std::lock_guard lock(owner->lock_);
    if (!owner->OwnsClipboard() || !KeepLibraryLoaded())
        return;
    // The thread can't see this flag before the lock is free, and by then it is detached and the
    // pointer released. So just one side deletes the object.
    owner->isAlone_ = true;
    owner->thread_.detach();
    eventfd_write(owner->wakeUp_, 1);  // as in Offer
    owner.release();
}

void X11ClipboardOwner::Offer(std::vector<ClipboardItem> items) {
    std::lock_guard lock(lock_);
    for (const ClipboardItem& item : items)
        connection_.Atom(item.type);
    // A new vector instead of a change to the old one, because running transfers still read from
    // the items they began with.
    items_ = std::make_shared<const std::vector<ClipboardItem>>(std::move(items));
    xcb_set_selection_owner(connection_, window_, connection_.Atom("CLIPBOARD"), XCB_CURRENT_TIME);
    // The claim itself has no answer, so asking who owns the selection now is the way to learn
    // whether it worked.
    const bool isOurs = OwnsClipboard();
    eventfd_write(wakeUp_, 1);  // waiting for the answer may have read events that belong to the thread
    if (!isOurs)
        throw std::runtime_error("Another program keeps the clipboard.");
}

// Call it with lock_ held. It waits for the server, and a missing answer counts as not owning.
bool X11ClipboardOwner::OwnsClipboard() {
    const auto cookie = xcb_get_selection_owner(connection_, connection_.Atom("CLIPBOARD"));
    const Reply<xcb_get_selection_owner_reply_t> reply(xcb_get_selection_owner_reply(connection_, cookie, nullptr));
    return reply && reply->owner == window_;
}

void X11ClipboardOwner::Run() {
    Serve();
    std::unique_lock lock(lock_);
    // Copied to a local so that the mutex, a member, can be released before the object is deleted.
    // Nothing of the object may be touched after that.
    const bool isAlone = isAlone_;
    lock.unlock();
    if (isAlone)
        delete this;
}

void X11ClipboardOwner::Serve() {
    pollfd inputs[] = {{connection_.Descriptor(), POLLIN, 0}, {wakeUp_, POLLIN, 0}};
    while (!xcb_connection_has_error(connection_)) {
        {
            std::lock_guard lock(lock_);
            if (ends_)
                return;
            // Empties the whole queue before sleeping, since events that xcb has already read no
            // longer make the descriptor readable.
            while (const Reply<xcb_generic_event_t> event{xcb_poll_for_event(connection_)}) {
                const void* data = event.get();
                switch (EventType(*event)) {
                    case XCB_SELECTION_REQUEST:
                        Answer(*static_cast<const xcb_selection_request_event_t*>(data));
                        break;
                    case XCB_PROPERTY_NOTIFY:
                        Continue(*static_cast<const xcb_property_notify_event_t*>(data));
                        break;
                    case XCB_SELECTION_CLEAR:
                        // Drops just this reference; transfers under way hold their own and can
                        // finish.
                        if (!OwnsClipboard())  // the clipboard may have come back since
                            items_.reset();
                        break;
                    case XCB_DESTROY_NOTIFY: {
                        const auto gone = static_cast<const xcb_destroy_notify_event_t*>(data)->window;
                        // A window that is gone takes no more pieces, so its transfers would
                        // otherwise stay for good and keep a lone thread from ending.
                        std::erase_if(transfers_, [=](const Transfer& transfer) { return transfer.requestor == gone; });
                        break;
                    }
                }
            }
            // Answers may still sit in the buffer of xcb, and the thread is about to sleep without
            // a limit.
            xcb_flush(connection_);
            if (isAlone_ && !items_ && transfers_.empty())
                return;
        }
        // Outside the lock, so that Offer and the destructor can get in. A wake-up that comes just
        // before this is not lost, because the counter stays above zero until it is read.
        poll(inputs, 2, -1);
        eventfd_t count;
        // Sets the counter back to zero, or poll would return at once from then on. The descriptor
        // doesn't block, so this is harmless when an X event was the cause.
        eventfd_read(wakeUp_, &count);
    }
}

void X11ClipboardOwner::Answer(const xcb_selection_request_event_t& request) {
    // Old programs may leave the property empty; by convention the target's name then serves as
    // the property.
    const xcb_atom_t property = request.property ? request.property : request.target;
    xcb_selection_notify_event_t answer{};
    answer.response_type = XCB_SELECTION_NOTIFY;
    answer.time = request.time;
    answer.requestor = request.requestor;
    answer.selection = request.selection;
    answer.target = request.target;
    // Deliver reads items_ without a check, so the test comes first. It also writes the property
    // before the notice is sent, so the data is there when the other program looks. No property in
    // the notice means a refusal.
    answer.property = items_ && Deliver(request, property) ? property : static_cast<xcb_atom_t>(XCB_ATOM_NONE);
    xcb_send_event(connection_, 0, request.requestor, 0, reinterpret_cast<const char*>(&answer));
}

bool X11ClipboardOwner::Deliver(const xcb_selection_request_event_t& request, xcb_atom_t property) {
    if (request.target == connection_.Atom("TARGETS")) {
        // Lists itself, then one atom for each item: two items give three atoms.
        std::vector<std::uint32_t> targets{request.target};
        for (const ClipboardItem& item : *items_)
            targets.push_back(connection_.Atom(item.type));
        xcb_change_property(connection_, XCB_PROP_MODE_REPLACE, request.requestor, property, XCB_ATOM_ATOM, 32,
                            static_cast<std::uint32_t>(targets.size()), targets.data());
        return true;
    }
    const auto item = std::ranges::find_if(
        *items_, [&](const ClipboardItem& candidate) { return connection_.Atom(candidate.type) == request.target; });
    if (item == items_->end())
        return false;
    const auto size = static_cast<std::uint32_t>(item->bytes.size());
    if (size <= kPiece) {
        xcb_change_property(connection_, XCB_PROP_MODE_REPLACE, request.requestor, property, request.target, 8, size,
                            item->bytes.data());
        return true;
    }
    // Selected before INCR is written, so that its deletion can't be missed. The structure events
    // report when the window is destroyed.
    const std::uint32_t events = XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_STRUCTURE_NOTIFY;
    xcb_change_window_attributes(connection_, request.requestor, XCB_CW_EVENT_MASK, &events);
    xcb_change_property(connection_, XCB_PROP_MODE_REPLACE, request.requestor, property, connection_.Atom("INCR"), 32,
                        1, &size);
    // The copy of items_ keeps the bytes behind the span alive even when Offer replaces them.
    transfers_.push_back({request.requestor, property, request.target, items_, item->bytes});
    return true;
}

// The other program takes a piece away and so asks for the next one. An empty piece is the end.
void X11ClipboardOwner::Continue(const xcb_property_notify_event_t& event) {
    const auto transfer = std::ranges::find_if(transfers_, [&](const Transfer& candidate) {
        return candidate.requestor == event.window && candidate.property == event.atom;
    });
    // Our own writes are reported as well, as new values, and must not trigger a piece.
    if (event.state != XCB_PROPERTY_DELETE || transfer == transfers_.end())
        return;
    // For 150000 bytes the calls send 65536, 65536, 18928 and then 0 bytes, which ends the
    // transfer.
    const std::span<const std::byte> piece = transfer->rest.first(std::min(kPiece, transfer->rest.size()));
    xcb_change_property(connection_, XCB_PROP_MODE_REPLACE, event.window, event.atom, transfer->type, 8,
                        static_cast<std::uint32_t>(piece.size()), piece.data());
    transfer->rest = transfer->rest.subspan(piece.size());
    if (piece.empty())
        transfers_.erase(transfer);
}

std::optional<ClipboardItem> PasteFromX11(std::span<const std::string> types, const std::stop_token& stop) {
    auto opened = std::make_unique<X11Connection>();
    X11Connection& connection = *opened;
    const xcb_window_t window = MakeHiddenWindow(connection);
    const xcb_atom_t clipboard = connection.Atom("CLIPBOARD"), property = connection.Atom("QUELLFORM_PASTE");
    const auto end = std::chrono::steady_clock::now() + kLongestPaste;
    // Drops events that don't match. Null means that time ran out, a stop was asked for or the
    // connection broke.
    const auto wait = [&](int type, auto isWanted) {
        // A wait that begins nine seconds into the paste gets one second, not two.
        const auto until = std::min(std::chrono::steady_clock::now() + kPatience, end);
        while (std::chrono::steady_clock::now() < until && !stop.stop_requested() &&
               !xcb_connection_has_error(connection)) {
            Reply<xcb_generic_event_t> event = connection.NextEvent(std::chrono::steady_clock::now() + kLookAround);
            if (event && EventType(*event) == type && isWanted(event.get()))
                return event;
        }
        return Reply<xcb_generic_event_t>();
    };
    // Reading with removal causes notices of deletion, which are not pieces. The notice for INCR
    // itself comes before the selection's answer, so the earlier wait has already dropped it.
    const auto isNewPiece = [&](const void* event) {
        const auto& change = *static_cast<const xcb_property_notify_event_t*>(event);
        return change.atom == property && change.state == XCB_PROPERTY_NEW_VALUE;
    };

    for (const std::string& type : types) {
        xcb_convert_selection(connection, window, clipboard, connection.Atom(type), property, XCB_CURRENT_TIME);
        const auto answer = wait(XCB_SELECTION_NOTIFY, [](const void*) { return true; });
        // Other types are not tried after silence: the wait takes whichever answer comes, so a
        // late one would pass for that of the next type.
        if (!answer)
            return LeaveOpen(std::move(opened));
        if (!reinterpret_cast<const xcb_selection_notify_event_t*>(answer.get())->property)
            continue;
        // Removal matters here, as deleting INCR tells the owner to send the first piece.
        X11Connection::Property content = connection.GetProperty(window, property, true);
        if (content.type != connection.Atom("INCR"))
            return ClipboardItem{type, std::move(content.bytes)};
        std::vector<std::byte> pieces;
        do {
            if (pieces.size() > kLargestPaste || !wait(XCB_PROPERTY_NOTIFY, isNewPiece))
                return LeaveOpen(std::move(opened));
            content = connection.GetProperty(window, property, true);
            pieces.insert(pieces.end(), content.bytes.begin(), content.bytes.end());
        } while (!content.bytes.empty());
        return ClipboardItem{type, std::move(pieces)};
    }
    return {};
}

}  // namespace native
