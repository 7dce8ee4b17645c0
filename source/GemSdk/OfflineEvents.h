#pragma once

#include "GemSdk/GemUserEvent.h"

namespace Kelvane::GemSdk {

// The device's copies of events: in the storage directory a file for each, named by its uuid. Where the device has
// changed one, what the service had last confirmed stays beside it in a folder of its own. Copies that cannot be read
// are logged and dropped, and a disk that takes nothing is only logged: the copies then last as long as the program.
class OfflineEvents {
public:
    // Others must not become the name of a file.
    static bool IsFileName(std::string_view uuid);

    // Of all that are there.
    std::vector<std::string> Uuids() const;
    // Or none. The same object each time, until another is written.
    GemUserEventPtr ReadEventFromLocalStorage(const std::string &uuid);
    // Whether the file says that very text.
    bool IsWritten(const std::string &uuid, std::string_view json);
    // What the service says. A Solo event has no copy.
    void WriteEventToLocalStorage(const GemUserEventPtr &evt);
    // What the service doesn't know yet.
    void WriteChange(const GemUserEventPtr &evt);
    // The service has taken this, but the event has been changed once more.
    void NoteConfirmed(const GemUserEvent &evt);
    bool IsChanged(const std::string &uuid);
    // What the service has last confirmed, or none. A new object each time.
    GemUserEventPtr LastConfirmed(const std::string &uuid);
    GemTime ConfirmedAt(const std::string &uuid);
    void Remove(const std::string &uuid);

private:
    struct Copy {
        // As the file has it.
        std::string json;
        // None until it is asked for.
        GemUserEventPtr evt;
        // What the service has confirmed, where that is something else.
        std::string confirmed;
        // When that was changed. None until it is asked for.
        GemTime confirmedAt;
    };

    Copy *Find(const std::string &uuid);
    static void Write(Copy &copy, const GemUserEventPtr &evt);
    static void KeepConfirmed(Copy &copy, const std::string &uuid, std::string json);

    std::map<std::string, Copy> eventCache;
};

}
